#pragma once

namespace ClientLogic {

/// For the one who runs the program: from here on nothing switches the log off, neither the build nor the update
/// server. What is posted stays as they say.
void KeepWholeLog();

} // namespace ClientLogic
