/*
 * Lets scripts read the objects of the scene and the characters of the account, and ask the server
 * about other players. Lookups answer at once, with a fixed value for an object or player that
 * isn't there. Questions to the server take a script function, which is called with the reply;
 * further functions then copy the fields of such a reply into a table. The last answer about
 * another player is also kept in CharacterManager, from where GetOtherPlayerName reads it.
 */
#include "api/player/PlayerFacades.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/protocol/player/OtherPlayerMessages.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "logic/protocol/social/ChatMessages.h"
#include "presentation/bridge/Raise.h"
#include "presentation/characters/MonsterOwnership.h"

// The objects of the scene, the account's characters, and what the server tells of other players.

namespace LuaInterfaces::Facade {

namespace {

/// -1 for an object that isn't there.
template<auto Getter>
auto OfObject(int32_t obj_id) {
    // Scripts hand over signed ids while the lookup wants unsigned ones, hence the cast. The
    // getter is a template argument, so this one body serves the six health functions bound below.
    const auto object = LogicObjects().GetClientObj(static_cast<uint32_t>(obj_id));
    // Unary * binds tighter than .*, so this reads as (*object).*Getter. The object is tested
    // first, as it may have left the scene.
    return object ? (*object.*Getter)() : -1;
}
// Same idea as OfObject, but found by GUID and for players only, with the result fixed to int32_t.
template<auto Getter>
int32_t OfPlayer(uint64_t guid) {
    const auto player = LogicObjects().GetClientPlayerByGUID(guid);
    return player ? (*player.*Getter)() : -1;
}

// Looks among monsters only, so the id of another kind of object gives -1 too.
int32_t GetMonsterTemplateID(int32_t obj_id) {
    const auto monster = LogicObjects().GetClientMonster(static_cast<uint32_t>(obj_id));
    return monster ? monster->GetTemplateID() : -1;
}
int32_t GetCurrentWorldID() { return LogicPlayer().GetWorldID(); }
int32_t GetLocalWorldID() { return LogicPlayer().GetLocalWorldID(); }
bool IsCorssServer() { return LogicPlayer().IsCrossServer(); }
// Compares the player's world with that of the main player. False may also mean that the player
// isn't in the scene.
bool IsPlayerCrossServer(uint64_t guid) {
    const auto player = LogicObjects().GetClientPlayerByGUID(guid);
    return player && player->GetWorldID() != LogicPlayer().GetWorldID();
}
// Any account authority other than 0 counts.
bool IsGM() { return LogicPlayer().GetAccountAuth() != 0; }
// The unsigned byte has no room for -1, so a missing player gives 0 here, unlike in the lookups
// above.
uint8_t GetSex(uint64_t charGUID) {
    const auto player = LogicObjects().GetClientPlayerByGUID(charGUID);
    return player ? player->GetSex() : 0;
}

int32_t GetCharModelNum() { return LogicPlayer().GetCharList().ValidNum; }

// Places 1 to 3 are the same for both functions that describe a character, so scripts can read
// either table alike.
void PushIdentity(const CharModel& model, LuaTable& table) {
    table.Push(1, model.CharGUID);
    table.Push(2, model.Name.GetString());
    table.Push(3, model.Level);
}
// The list hands out a reference even for an empty place, so IsValid decides. A table used again
// for an empty place still holds the former character.
void GetCharModelIndex(uint8_t index, LuaTable& table) {
    const CharModel& model = LogicPlayer().GetCharList().GetCharByIndex(index);
    if (!model.IsValid()) return;
    PushIdentity(model, table);
    table.Push(4, model.Role);
    table.Push(5, model.Branch);
    table.Push(6, model.Sex);
}
// Searches by role and not by place, and fills only 1 to 3. When no character has the role, the
// table is left alone.
void GetCharModel(uint8_t role, LuaTable& table) {
    if (const CharModel* model = LogicPlayer().GetCharList().GetCharByRole(role)) PushIdentity(*model, table);
}
void CharDelete_Request(uint64_t guid) { LogicModule<BaseLogic>().CharDelete_Request(guid); }

void RequestCharName(uint64_t guid, ReqCharNameCallBack handle) { Net().RequestCharName(guid, std::move(handle)); }

// An invalid GUID or a missing function ends the matter before anything is asked, and the script
// gets no call.
void GetOtherPlayerInfo(uint64_t char_guid, LuaFunction lua_func, uint8_t opt_type) {
    if (char_guid == INVALID_ID || !lua_func) return;
    // Captures by value, so the GUID and the script function remain usable after this function has
    // returned.
    LogicModule<ItemLogic>().OnOtherPlayerInfo_OnRequest(opt_type, char_guid, [=](const PDOtherPlayerInfoResult& info) {
        // Stored before the script is called, so that GetOtherPlayerName gives the new name from
        // inside lua_func.
        CharacterManager::Instance().SetOtherPlayerInfo(info);
        lua_func.Call(char_guid, Client::ToKeep(info));
    });
}
// Tells of the last reply that was stored, whichever player it was about; a request under way
// changes nothing until it is answered.
std::string GetOtherPlayerName() { return CharacterManager::Instance().GetOtherPlayerInfo().CharName.GetString(); }

// Fills named fields, with the GUID coming from the member called Value. A null input leaves the
// table as it was.
void PDOtherPlayerInfoResult2Lua(const PDOtherPlayerInfoResult* input, LuaTable table) {
    if (!input) return;
    table.Push("Branch", input->Branch);
    table.Push("CampID", input->CampID);
    table.Push("CharName", input->CharName.GetString());
    table.Push("Fighting", input->Fighting);
    table.Push("GuildID", input->GuildID);
    table.Push("GuildLevel", input->GuildLevel);
    table.Push("GuildName", input->GuildName.GetString());
    table.Push("HonorLevel", input->HonorLevel);
    table.Push("Level", input->Level);
    table.Push("PVPLevel", input->PVPLevel);
    table.Push("RoleID", input->RoleID);
    table.Push("Sex", input->Sex);
    table.Push("GUID", input->Value);
    table.Push("SkillSlotList", Client::ToKeep(input->SkillSlotList));
}

// Copies one slot per call, with index used as it stands and no shift to the counting from 1 that
// script tables use.
void ClientSkillSlotList2Lua(const ClientSkillSlotList* input, int32_t index, LuaTable& table) {
    if (!input) return;
    table.Push("RealSkillID", input->SkillSlotList[index].RealSkillID);
    table.Push("RuneLevel", input->SkillSlotList[index].RuneLevel);
}

// The script function gets only the reply, without the GUID that GetOtherPlayerInfo passes along.
// PlayerBaseInfo2Lua takes such a reply apart.
void RequestTargetBaseInfo(uint64_t GUID, LuaFunction lua_func, int64_t param1) {
    LogicModule<BaseLogic>().FindTargetBaseInfo_Request(
        GUID, [lua_func](const PDWorldClientToClientSC& reply) { lua_func.Call(Client::ToKeep(reply)); }, param1);
}

// Several fields share one 64-bit argument. A person of 0x0003003C00020001 gives sex 1 from the
// lowest byte, role 2 from bit 16, level 60 from bit 32 and camp 3 from bit 48. The narrowing
// casts cut off the neighbours, as well as the sign bits that a shift of a negative number brings
// in.
void PlayerBaseInfo2Lua(const PDWorldClientToClientSC& input, LuaTable& table) {
    const int64_t person = input.GetArg_INT64(1), presence = input.GetArg_INT64(3);
    table.Push("sex", static_cast<uint8_t>(person));
    table.Push("role", static_cast<uint8_t>(person >> 16));
    table.Push("level", static_cast<uint16_t>(person >> 32));
    table.Push("camp_id", static_cast<uint16_t>(person >> 48));
    table.Push("guild_id", input.GetArg_INT64(2));
    // The low 16 bits tell whether the player is online, and the upper 32 hold the fighting value:
    // 0x0000271000000001 means online with 10000.
    table.Push("is_online", static_cast<uint16_t>(presence) != 0);
    table.Push("fighting", static_cast<int32_t>(presence >> 32));
    table.Push("team_id", static_cast<uint64_t>(input.GetArg_INT64(4)));
    table.Push("guild_name", input.StrArg.GetString());
    table.Push("player_name", input.StrArg2.GetString());
}

// Flattens a notice into named fields, with the time cut to the signed 32 bits in which scripts
// count.
void GetChatNotify(const PDChatNotify& msg, LuaTable& table) {
    table.Push("CharGUID", msg.CharGUID);
    table.Push("CharName", msg.CharName.GetString());
    table.Push("CreateTime", static_cast<int32_t>(msg.CreateTime));
    table.Push("NotifyType", msg.NotifyType);
    // The two lists of numbers go into tables of their own inside the notice, apart from each
    // other because their arguments are separate arrays in the message.
    LuaTable numbers = table.AddTable("ArgInt"), longNumbers = table.AddTable("ArgInt2");
    PushValues(numbers, msg.ArgInt);
    PushValues(longNumbers, msg.ArgInt2);
    table.Push("ArgStr", msg.ArgStr.GetString());
    table.Push("WorldID", OrMinusOne(msg.WorldID));
}

} // namespace

void BindBaseInterfaceWorld(script::State& state) {
    constexpr uint8_t ByGuid = 1;
    // Where a name has two functions, the shorter form fills in the last argument: ByGuid for
    // GetOtherPlayerInfo and -1 for RequestTargetBaseInfo. JudgeOtherPlayerMonster also takes a
    // number, which is narrowed to 32 bits because FindChar looks up unique ids.
    state.GetModule("LuaInterfaces.BaseInterface")
        .Function("GetMonsterTemplateID", &GetMonsterTemplateID)
        .Function("GetObjCurHP", &OfObject<&ClientObj::GetCurHP>)
        .Function("GetObjMaxHP", &OfObject<&ClientObj::GetMaxHP>)
        .Function("GetObjStoreHP", &OfObject<&ClientObj::GetStoreHP>)
        .Function("GetObjMaxStoreHP", &OfObject<&ClientObj::GetMaxStoreHP>)
        .Function("GetObjRealHP", &OfObject<&ClientObj::GetRealHP>)
        .Function("GetObjRealMaxHP", &OfObject<&ClientObj::GetRealMaxHP>)
        .Function("GetObjWorldID", &OfPlayer<&ClientPlayer::GetWorldID>)
        .Function("GetObjLocalWorldID", &OfPlayer<&ClientPlayer::GetLocalWorldID>)
        .Function("GetCurrentWorldID", &GetCurrentWorldID)
        .Function("GetLocalWorldID", &GetLocalWorldID)
        .Function("IsCorssServer", &IsCorssServer)
        .Function("IsPlayerCrossServer", &IsPlayerCrossServer)
        .Function("IsGM", &IsGM)
        .Function("GetSex", &GetSex)
        .Function("GetCharModelNum", &GetCharModelNum)
        .Function("GetCharModelIndex", &GetCharModelIndex)
        .Function("GetCharModel", &GetCharModel)
        .Function("CharDelete_Request", &CharDelete_Request)
        .Function("JudgeOtherPlayerMonster", &Client::JudgeOtherPlayerMonster,
                  [](uint64_t guid) { return Client::JudgeOtherPlayerMonster(FindChar(static_cast<uint32_t>(guid))); })
        .Function("JudgeIsTeamMonsyer", &Client::JudgeIsTeamMonsyer)
        .Function("JudgeIsCampMonster", &Client::JudgeIsCampMonster)
        .Function("JudgeIsGuildMonster", &Client::JudgeIsGuildMonster)
        .Function("RequestCharName", &RequestCharName)
        .Function(
            "GetOtherPlayerInfo", [](uint64_t guid, LuaFunction call) { GetOtherPlayerInfo(guid, call, ByGuid); },
            &GetOtherPlayerInfo)
        .Function("GetOtherPlayerName", &GetOtherPlayerName)
        .Function("PDOtherPlayerInfoResult2Lua", &PDOtherPlayerInfoResult2Lua)
        .Function("ClientSkillSlotList2Lua", &ClientSkillSlotList2Lua)
        .Function(
            "RequestTargetBaseInfo", [](uint64_t guid, LuaFunction call) { RequestTargetBaseInfo(guid, call, -1); },
            &RequestTargetBaseInfo)
        .Function("PlayerBaseInfo2Lua", &PlayerBaseInfo2Lua)
        .Function("GetChatNotify", &GetChatNotify);
}

} // namespace LuaInterfaces::Facade
