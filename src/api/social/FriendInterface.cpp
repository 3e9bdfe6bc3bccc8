/*
 * Gives scripts the friend, black and kill lists as tables and sends their requests about other
 * players. Reading starts at the lists that FriendLogic holds: a whole list is turned into a table
 * of players, or one player is looked up by id. Changes go the other way, as a command handed to
 * FriendLogic, and tables already given to scripts stay as they were.
 */
#include "api/social/SocialFacades.h"
#include "logic/modules/social/FriendLogic.h"

// Friends, the black list and the kill list.

namespace LuaInterfaces::Facade {

namespace {

// A reference into FriendLogic, fetched anew by each binding that reads a list, so scripts see the
// lists as they are at the time of the call.
const PDFriendInfoListResult& Lists() { return LogicModule<FriendLogic>().GetFriendData(); }

void DFriendRelation2Lua(const DFriendRelation& relation, LuaTable& table) {
    table.Push("CharGUID", relation.CharGUID);
    table.Push("CreateTime", relation.CreateTime);
    table.Push("Role", relation.Role);
    table.Push("Sex", relation.Sex);
}

void DFriendRelationClient2Lua(const DFriendRelationClient& player, LuaTable& table) {
    table.Push("CampID", player.CampID);
    table.Push("CharName", player.CharName.GetString());
    table.Push("Fighting", player.Fighting);
    table.Push("GuildID", static_cast<int64_t>(player.GuildID));
    table.Push("GuildName", player.GuildName.GetString());
    table.Push("IsOnLine", player.IsOnLine);
    table.Push("Level", player.Level);
    table.Push("VipLevel", player.VipLevel);
    table.Push("Role", player.Role);
    table.Push("Sex", player.Sex);
    // The player's id isn't at the top level: scripts find CharGUID in this inner table, while
    // Role and Sex appear in both, from separate fields.
    LuaTable relation = table.AddTable("Relation");
    DFriendRelation2Lua(player.Relation, relation);
}

void PushAll(const CustomArray<DFriendRelationClient>& players, LuaTable& table) {
    PushTables(table, players, DFriendRelationClient2Lua);
}

void PushOne(const CustomArray<DFriendRelationClient>& players, uint64_t GUID, LuaTable& table) {
    const auto found = std::ranges::find(players, GUID, [](const auto& player) { return player.Relation.CharGUID; });
    // A player who isn't in the list leaves the table as it came, so scripts must be ready to find
    // no fields.
    if (found != players.end()) DFriendRelationClient2Lua(*found, table);
}

// Id and text are filled in for every command. Commands about one player carry the id, while
// GetRandomPlayers and AddByName go out with INVALID_ID, and AddByName alone carries a name.
void Send(PDFriendCmd::Command command, uint64_t GUID, std::string_view name = {}) {
    PDFriendCmd request;
    request.Cmd = command;
    request.CharGUID = GUID;
    request.StrArg.SetString(name);
    LogicModule<FriendLogic>().OnFriendCmdRequest(request);
}

} // namespace

void BindFriendInterface(script::State& state) {
    state.GetModule("LuaInterfaces.FriendInterface")
        .Function("GetFriendList", [](LuaTable& table) { PushAll(Lists().FriendList, table); })
        .Function("GetBlackList", [](LuaTable& table) { PushAll(Lists().BlackList, table); })
        .Function("GetKILLList", [](LuaTable& table) { PushAll(Lists().KillList, table); })
        .Function("GetFriendInfoByGUID",
                  [](uint64_t GUID, LuaTable& table) { PushOne(Lists().FriendList, GUID, table); })
        .Function("GetBlackInfoByGUID", [](uint64_t GUID, LuaTable& table) { PushOne(Lists().BlackList, GUID, table); })
        .Function("PDRandFriendInfoListResult2Lua",
                  [](const PDRandFriendInfoListResult& result, LuaTable& table) { PushAll(result.FriendList, table); })
        .Function("DFriendRelationClient2Lua", &DFriendRelationClient2Lua)
        .Function("DFriendRelation2Lua", &DFriendRelation2Lua)
        .Function("Request_AddFriend", [](uint64_t GUID) { Send(PDFriendCmd::AddFriend, GUID); })
        .Function("Request_RemoveFriend", [](uint64_t GUID) { Send(PDFriendCmd::RemoveFriend, GUID); })
        .Function("Request_AddblackList", [](uint64_t GUID) { Send(PDFriendCmd::AddToBlackList, GUID); })
        .Function("Request_RemoveBlackList", [](uint64_t GUID) { Send(PDFriendCmd::RemoveFromBlackList, GUID); })
        .Function("Request_RemoveKill", [](uint64_t GUID) { Send(PDFriendCmd::RemoveFromKillList, GUID); })
        .Function("Request_RandFriend", [] { Send(PDFriendCmd::GetRandomPlayers, INVALID_ID); })
        .Function("Request_FindFriend", [](std::string_view name) { Send(PDFriendCmd::AddByName, INVALID_ID, name); })
        .Function("FriendList_OnRequest", [] { LogicModule<FriendLogic>().FriendList_OnRequest(); });
}

} // namespace LuaInterfaces::Facade
