#include "api/player/PropertyInterface.h"

#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"

namespace LuaInterfaces {

namespace {
const ClientLogic::ClientMainPlayer& Player() { return ClientLogic::LogicClient::GetSingleton().GetMainPlayer(); }
} // namespace

std::uint64_t PropertyInterface::GetMainPlayerGUID() { return Player().GetCharGUID(); }
std::uint16_t PropertyInterface::GetMainPlayerLevel() { return Player().GetLevel(); }
std::string PropertyInterface::GetMainPlayerName() { return Player().GetName(); }
std::uint8_t PropertyInterface::GetMainPlayerRole() { return Player().GetRole(); }
std::uint8_t PropertyInterface::GetMainPlayerBranch() { return Player().GetBranch(); }

} // namespace LuaInterfaces
