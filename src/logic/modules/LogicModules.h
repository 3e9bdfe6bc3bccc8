#pragma once

#include "logic/net/LogicBox.h"

namespace ClientLogic {

/// Which module stands in which slot of the logic client. A test may put its own in before the client is made.
LogicBox::Factories& LogicModules();

} // namespace ClientLogic
