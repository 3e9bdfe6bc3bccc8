#pragma once

#include "engine/assets/Json.h"
#include "sample/checks/Scripts.h"

namespace sample {

/// Tells of guides in "WizardConfig" that point at a panel or a widget which nobody shows them: "ui=HudPanel,Quest".
/// `scripts` is the text of all scripts, whose screens name the widgets.
void CheckGuides(const std::string& file, const engine::Json& guides, const PanelParts& panels,
                 const std::string& scripts, Mistakes& mistakes);

} // namespace sample
