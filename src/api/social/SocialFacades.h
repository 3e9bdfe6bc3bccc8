#pragma once

#include "api/logic/Facade.h"

namespace ClientLogic {
class DGuild;
class GuildLogic;
class TeamLogic;
} // namespace ClientLogic

namespace LuaInterfaces::Facade {

ClientLogic::GuildLogic& Guilds();
const ClientLogic::DGuild& Guild();
ClientLogic::TeamLogic& Teams();

// Each makes a table of LuaInterfaces, or adds a part to one.
void BindChatInterface(script::State& state);
void BindChatVoice(script::State& state);
void BindTeamInterface(script::State& state);
void BindTeamRecruiting(script::State& state);
void BindGuildInterface(script::State& state);
void BindGuildActivities(script::State& state);
void BindFriendInterface(script::State& state);
void BindMailInterface(script::State& state);
void BindRechargeInterface(script::State& state);

/// A line of chat that stands for a recording, which the voice service keeps under that id.
void SendVoice(uint8_t channel, const std::string& msg, const std::string& file_id, uint32_t milliseconds,
               uint64_t guid);
void GuildCommand(uint8_t command, std::initializer_list<int64_t> args = {}, std::string_view text = {});

} // namespace LuaInterfaces::Facade
