#include "api/player/PVPInterface.h"

#include "presentation/bridge/LogicGraphicInterface.h"

namespace LuaInterfaces {

void PVPInterface::UpdateTeamInfo() { Client::LogicGraphicInterface::UpdateTeamInfo(); }

} // namespace LuaInterfaces
