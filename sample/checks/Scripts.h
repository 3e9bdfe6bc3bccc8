#pragma once

#include "base/Files.h"
#include "sample/checks/Mistakes.h"

#include <map>
#include <set>

namespace sample {

/// The buttons of each panel that scripts can open, by their paths in it.
using PanelButtons = std::map<std::string, std::set<std::string>>;

/// Reads the scripts of a folder and rehearses their screens, without a game behind them: each opens once, so that it
/// names its buttons.
void CheckScripts(const base::Path& folder, const PanelButtons& panels, Mistakes& mistakes);

} // namespace sample
