#pragma once

#include "base/Files.h"
#include "sample/checks/Mistakes.h"

#include <map>
#include <set>

namespace sample {

/// The components of panels, each with its path: "button Bag/Close".
using PanelParts = std::map<std::string, std::set<std::string>>;

/// Reads the scripts of a folder and rehearses their screens, without a game behind them: each opens once, so that it
/// names its widgets.
void CheckScripts(const base::Path& folder, const PanelParts& panels, Mistakes& mistakes);

} // namespace sample
