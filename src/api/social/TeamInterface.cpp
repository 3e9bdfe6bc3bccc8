/*
 * Answers scripts' questions about the player's team or group and passes their team requests to
 * TeamLogic. The team type chooses between the two, and lookups go through Team, which puts a
 * blank record in place of a missing one, or through GetTeamData of TeamLogic where a missing team
 * must be told apart. Larger answers are written into a table that the script supplies, and that
 * table stays untouched when there is nothing to tell. Following and the check for a dead player
 * also reach into the main character on this client.
 */
#include "api/logic/Whole.h"
#include "api/social/SocialFacades.h"
#include "logic/modules/social/TeamLogic.h"
#include "presentation/characters/CharacterMainPlayer.h"
#include "presentation/combat/CharacterAutoCombatLogic.h"
#include "presentation/stages/WorldAccess.h"
#include "script/host/UIEventManager.h"

// The player's team (type 0) and group (1), their members, and following one of them.

namespace LuaInterfaces::Facade {

// Stands outside the unnamed namespace because the recruiting functions call it too, through
// SocialFacades.h.
TeamLogic& Teams() { return LogicModule<TeamLogic>(); }

namespace {

/// One without members for a type that the player has none of.
const TeamData& Team(uint8_t team_type) {
    // HaveTeam is asked before the pointer is dereferenced. Callers can then read fields and walk
    // MemberList without a null check.
    return Teams().HaveTeam(team_type) ? *Teams().GetTeamData(team_type) : ClientLogic::detail::Clean<TeamData>();
}

void GetTeamData(uint8_t team_type, LuaTable& table) {
    const TeamData* team = Teams().GetTeamData(team_type);
    // The pointer is used here instead of Team, so that a script without a team gets no keys at
    // all and not those of a blank record.
    if (!team) return;
    table.Push("CreateTime", team->CreateTime);
    table.Push("LeaderPos", team->LeaderPos);
    table.Push("MapID", team->MapID);
    table.Push("MaxMemberNum", team->MaxMemberNum);
    table.Push("TeamID", team->TeamID);
    table.Push("TeamType", team->TeamType);
    table.Push("TeamKey", Live(team->TeamKey));
    table.Push("IsCrossTeam", team->IsCrossTeam);
}

bool IsTeamFull(uint8_t team_type) {
    const TeamData* team = Teams().GetTeamData(team_type);
    // No team counts as not full. With a MaxMemberNum of 5, four valid members give false and five
    // give true.
    return team && team->GetValidNum() >= team->MaxMemberNum;
}

// Both tests have to hold, so a matching guid is not enough in a team that is not valid.
// OwnerIsLeader comes here with the player's own guid.
bool IsLeader(uint8_t team_type, uint64_t guid) { return Team(team_type).IsValid() && Team(team_type).IsLeader(guid); }

// Slots without a valid member are skipped, so a place in the table is not a place in MemberList:
// a member, a gap and a member give two entries.
void GetOwnerTeamMemberInfo(uint8_t team_type, LuaTable& table) {
    for (const MemberInfo& member : Team(team_type).MemberList)
        if (member.IsValid()) Append(table, Live(member));
}

/// The record may be a script's own.
void GetMemberInfo(const std::optional<Whole<MemberInfo>>& record, LuaTable& table) {
    if (!record) return;
    const Whole<MemberInfo>& member = *record;
    const MemberRealInfo& real = member->RealInfo;
    table.Push("MemberID", member->MemberID);
    table.Push("CharRole", OrMinusOne(member->CharRole));
    table.Push("CharSex", OrMinusOne(member->CharSex));
    table.Push("CharName", member->CharName.GetString());
    table.Push("CharLevel", member->CharLevel);
    // RealInfo goes out as a part of its record. The single values below, such as HP and Pos_X,
    // are copies that do not follow later changes, so a script has to ask again for fresh ones.
    table.Push("RealInfo", member.Part(real));
    table.Push("Param", member->Param);
    table.Push("IsRobot", member->IsRobot());
    table.Push("PVPLevel", member->PVPLevel);
    table.Push("PVPStar", member->PVPStar);
    table.Push("Fighting", real.Fighting);
    table.Push("HP", real.HP);
    table.Push("MaxHP", real.MaxHP);
    table.Push("HPPct", real.GetHPPct());
    table.Push("StoreHP", real.StoreNum);
    table.Push("MaxStoreHP", real.MaxStoreNum);
    table.Push("RealHP", real.GetRealHP());
    table.Push("MaxRealHP", real.GetRealMaxHP());
    table.Push("VipLevel", real.VipLevel);
    table.Push("SceneID", member->SceneID);
    table.Push("Pos_X", real.Pos.X);
    table.Push("Pos_Y", real.Pos.Y);
    table.Push("Pos_Z", real.Pos.Z);
    table.Push("ObjID", static_cast<int32_t>(member->ObjID));
    table.Push("SercetZoneLevel", real.EternalLevel);
    table.Push("Branch", member->Branch);
    table.Push("EquipList", member.Part(member->EquipList));
    table.Push("FashionInfoList", member.Part(member->FashionInfoList));
    table.Push("WorldID", OrMinusOne(member->WorldID));
}

/// A robot follows without having agreed.
bool IsTeamMeberFollow(uint8_t team_type, uint64_t char_guid) {
    const MemberInfo* member = Team(team_type).FindMemberInfo(char_guid);
    // The count has to be exactly 1: with 0 or 2 the answer is false, as it is for a guid that is
    // not in the team.
    return member && member->MemberState.GetValidNum() == 1;
}

void TeamEnterScene_Request(uint8_t team_type) {
    const auto& character = Client::MainCharacter();
    // A dead player gets the death event in place of the request. Without a main character the
    // test stops at its first half, LogicPlayer is not asked, and the request still goes out.
    if (character && LogicPlayer().IsDie())
        Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_PLAYER_ONDIE, 1);
    else
        Teams().TeamEnterScene_Request(team_type);
}

void Follow(uint64_t target_id) {
    // Without a main character the call does nothing, and the script is not told.
    if (const auto& player = Client::MainCharacter()) player->AutoCombatLogic().Follow(target_id);
}

uint64_t GetReqTeleportCharGUID() {
    // Looks only at the team of the prior type. Without such a team the answer is 0, so scripts
    // have to take 0 as nobody.
    const TeamHelper* team = Teams().GetTeam(static_cast<uint8_t>(Teams().GetPriorTeamType()));
    return team ? team->GetReqTeleport().CharGUID : 0;
}

} // namespace

void BindTeamInterface(script::State& state) {
    script::Module facade = state.GetModule("LuaInterfaces.TeamInterface");
    // Several of these accept a missing key. The create type and value are then -1, while
    // GetTeamMapID goes on with a default TEAM_KEY.
    facade.Function("CreateTeamKey", [](uint8_t create_type, uint16_t value) { return TEAM_KEY(create_type, value); })
        .Function("ToString", [](const TEAM_KEY& key) { return key.ToString(); })
        .Function("GetTeamCreateType",
                  [](const TEAM_KEY* key) { return key ? OrMinusOne(key->GetTeamCreateType()) : -1; })
        .Function("GetTeamCreateValue", [](const TEAM_KEY* key) { return key ? OrMinusOne(key->GetValue()) : -1; })
        .Function("GetTeamMapID", [](const TEAM_KEY* key) { return Teams().GetRecruitMapID(key ? *key : TEAM_KEY()); });

    facade.Function("HaveTeam", [](uint8_t team_type) { return Teams().HaveTeam(team_type); })
        .Function("GetPriorTeamType", [] { return Teams().GetPriorTeamType(); })
        .Function("GetTeamID", [](uint8_t team_type) { return Team(team_type).TeamID; })
        .Function("IsTeamFull", &IsTeamFull)
        .Function("GetTeamData", &GetTeamData)
        .Function("OwnerIsLeader", [](uint8_t team_type) { return IsLeader(team_type, LogicPlayer().GetCharGUID()); })
        .Function("IsLeader", &IsLeader)
        .Function("GetOwnerTeamMaxNum", [](uint8_t team_type) { return Team(team_type).MaxMemberNum; })
        .Function("GetOwnerTeamLeaderGUID", [](uint8_t team_type) { return Team(team_type).GetLeaderGUID(); })
        .Function("GetTeamValidNum", [](uint8_t team_type) { return Team(team_type).GetValidNum(); });

    // HaveMember takes a 32-bit object id, whereas the other lookups take a 64-bit guid.
    // FindMemberInfo is called with either, so changing the width of a parameter may change what
    // is searched for.
    facade.Function("GetOwnerTeamMemberInfo", &GetOwnerTeamMemberInfo)
        .Function("GetMemberInfo", &GetMemberInfo,
                  [](uint8_t type, uint64_t guid, LuaTable& table) {
                      // This second form finds the member by guid and then calls the first, so
                      // both fill the same keys. A guid that is not found leaves the table as it
                      // was.
                      if (const MemberInfo* member = Team(type).FindMemberInfo(guid))
                          GetMemberInfo(Whole<MemberInfo>(Live(*member)), table);
                  })
        .Function("IsTeamMeberFollow", &IsTeamMeberFollow)
        .Function("HaveMember",
                  [](uint8_t type, uint32_t obj_id) { return Team(type).FindMemberInfo(obj_id) != nullptr; });

    facade.Function("TeamLeave_Request", [](uint8_t team_type) { Teams().TeamLeave_Request(team_type); })
        .Function("TeamEnterScene_Request", &TeamEnterScene_Request)
        .Function("TeamKick_Request",
                  [](uint8_t type, uint64_t member_id) { Teams().TeamKick_Request(type, member_id); })
        .Function("InviteChat_Request", [](uint8_t team_type) { Teams().InviteChat_Request(team_type); });

    // IsSelfFollow and Follow concern this client's own character. The other functions here go to
    // TeamLogic.
    facade.Function("IsSelfFollow", [] { return Client::Command().IsOpenFollow(); })
        .Function("Follow", &Follow)
        .Function("IsAgreeFollowTeam", [](uint8_t type, bool isagree) { Teams().AgreeTeamFollow(type, isagree); })
        .Function("RequestTeamFollw", [](uint8_t team_type) { Teams().TeamFollow_Request(team_type); })
        .Function("RecruitRetTeleport_Request",
                  [](uint8_t team_type, bool result) { Teams().RecruitRetTeleport_Request(team_type, result); })
        .Function("GetReqTeleportCharGUID", &GetReqTeleportCharGUID);
}

} // namespace LuaInterfaces::Facade
