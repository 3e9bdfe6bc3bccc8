/*
 * Adds recruiting to the team interface: scripts list the notices of other teams, post one of
 * their own, switch matching on or off, and answer invitations, combine requests and applications.
 * TeamLogic keeps all the lists and sends all the requests, while the code here only reshapes
 * them. Lists are appended to a table from the script as records, and a script then passes one
 * record to GetPDRecruitInfo, GetInviteInfo or GetApplyInfo to have its fields spread out. A null
 * record leaves the table untouched.
 */
#include "api/social/SocialFacades.h"
#include "logic/modules/social/TeamLogic.h"

// The ways to come to a team: notices, matching, invitations and applications.

namespace LuaInterfaces::Facade {

namespace {

// These are places in State and not bit masks: State[Teleport] reads entry 2. IsTeamInfoStage
// takes such a place from the script, so IsTeamInfoStage(1) says the same as IsAutoOpen, and
// changing the numbers would change what scripts get.
enum RecruitState { AutoOpen = 1, Teleport = 2 };

template<class List>
void AppendAll(LuaTable& table, const List& records) {
    // Nothing is cleared first, so a table that is used again keeps its old entries in front of
    // the new ones.
    for (const auto& record : records) Append(table, record);
}

void GetPDRecruitInfo(const PDRecruitInfo* recruit, LuaTable& table) {
    // The pointer comes from a script in one case and may be null. GetOwnerRecruit passes the
    // address of the player's own notice, which never is.
    if (!recruit) return;
    // The notice has two halves that end up in one flat table. Keys such as MinLevel and MaxFight
    // say who is wanted, while Level, Role and Sex describe the leader.
    const RecruitAttrib& wanted = recruit->Info.Attrib;
    const RecruitOwner& leader = recruit->Info.OwnerInfo;
    table.Push("CurNum", recruit->CurNum);
    table.Push("MaxNum", recruit->MaxNum);
    table.Push("State", recruit->Info.State);
    // The same entry is also within State. It has a key of its own so that scripts need not know
    // its place.
    table.Push("IsTeleport", recruit->Info.State[Teleport]);
    table.Push("Aim", wanted.Aim);
    table.Push("Enounce", wanted.Enounce.GetString());
    table.Push("ExcludeRole", wanted.ExcludeRole);
    table.Push("MinLevel", wanted.MinLevel);
    table.Push("MaxLevel", wanted.MaxLevel);
    table.Push("MinFight", wanted.MinFight);
    table.Push("MaxFight", wanted.MaxFight);
    // The key goes out whole, for use in later requests, and also split into its type and value,
    // for display or comparison.
    table.Push("TeamKey", wanted.TeamKey);
    table.Push("TeamCreateType", wanted.TeamKey.GetTeamCreateType());
    table.Push("TeamCreateValue", wanted.TeamKey.GetValue());
    table.Push("Level", leader.Level);
    table.Push("Role", leader.Role);
    table.Push("Sex", leader.Sex);
    table.Push("TeamID", leader.TeamID);
    table.Push("UserName", leader.UserName.GetString());
    table.Push("LeaderID", leader.LeaderID);
    table.Push("MapID", leader.MapID);
    // EternalLevel appears under the key SercetZoneLevel, as it does in GetMemberInfo. Scripts
    // find it by that exact spelling.
    table.Push("SercetZoneLevel", wanted.EternalLevel);
}

void OpenRecruit_Request(const TEAM_KEY& team_key, std::string_view enounce, uint8_t aim, uint16_t min_level,
                         uint16_t max_level, int32_t min_fight, int32_t max_fight,
                         std::optional<uint8_t> EternalLevel) {
    // The arguments are packed into one RecruitAttrib, the same type from which GetPDRecruitInfo
    // reads a notice back. Levels and fight values are passed on as given.
    RecruitAttrib wanted;
    wanted.TeamKey = team_key;
    wanted.Enounce.SetString(enounce);
    wanted.Aim = aim;
    wanted.MinLevel = min_level;
    wanted.MaxLevel = max_level;
    wanted.MinFight = min_fight;
    wanted.MaxFight = max_fight;
    // A script may leave out the last argument, which then counts as 0.
    wanted.EternalLevel = EternalLevel.value_or(0);
    Teams().OpenRecruit_Request(wanted);
}

/// What invitations and applications say alike.
template<class Info>
void GetSenderInfo(const Info* info, LuaTable& table) {
    // Works for each type that has these six fields under these names; here those are PDInviteInfo
    // and PDJoinInfo. A field renamed in one of them would stop this from compiling.
    if (!info) return;
    table.Push("SrcGUID", info->SrcGUID);
    table.Push("SrcName", info->SrcName.GetString());
    table.Push("SrcRole", info->SrcRole);
    table.Push("SrcSex", info->SrcSex);
    table.Push("SrcLevel", info->SrcLevel);
    table.Push("TeamID", info->TeamID);
}

void GetInviteInfo(const PDInviteInfo* invite, LuaTable& table) {
    // GetSenderInfo has a null check too, but that only ends GetSenderInfo. The lines after it
    // read the invitation themselves.
    if (!invite) return;
    GetSenderInfo(invite, table);
    table.Push("Enounce", invite->Enounce.GetString());
    table.Push("TeamType", invite->TeamType);
    table.Push("TeamKey", invite->TeamKey);
}

} // namespace

void BindTeamRecruiting(script::State& state) {
    script::Module facade = state.GetModule("LuaInterfaces.TeamInterface");
    // GetRecruitList reads what TeamLogic holds at the moment and sends nothing.
    // QueryRecruitList_Request is the call that asks for the notices of a key.
    facade
        .Function("GetRecruitList",
                  [](const TEAM_KEY& key, LuaTable& table) {
                      // A key without a board and a board without notices look the same to the
                      // script: nothing is appended.
                      if (const MapRecruit* board = Teams().GetRecruitList(key)) AppendAll(table, board->RecruitList);
                  })
        .Function("GetPDRecruitInfo", &GetPDRecruitInfo)
        .Function("GetOwnerRecruit", [](LuaTable& table) { GetPDRecruitInfo(&Teams().GetOwnerRecruit(), table); })
        .Function("IsAutoOpen", [] { return Teams().GetOwnerRecruit().Info.State[AutoOpen]; })
        .Function("IsTeamInfoStage", [](int type) { return Teams().GetOwnerRecruit().Info.State[type]; })
        .Function("QueryRecruitList_Request", [](const TEAM_KEY& key) { Teams().QueryRecruitList_Request(key, false); })
        .Function("OpenRecruit_Request", &OpenRecruit_Request)
        .Function("AskJoinRecruit_Request", [](uint64_t team_id) { Teams().AskJoinRecruit_Request(team_id); })
        .Function("TeamJoin_Request", [](uint64_t team_id) { Teams().TeamJoin_Request(team_id); });

    // The Is functions read the present state from TeamLogic and the Request functions ask it for
    // a change. None of the requests returns a result, so a script has to read the state again.
    facade.Function("IsAutoMatch", [] { return Teams().IsAutoMatch(); })
        .Function("GetAutoMatcherTeamKey", [] { return Live(Teams().GetAutoMatcherTeamKey()); })
        .Function("AutoMatchRecruit_Request", [](const TEAM_KEY& key) { Teams().AutoMatchRecruit_Request(key); })
        .Function("CancelAutoMatchRecruit_Request", [] { Teams().CancelAutoMatchRecruit_Request(); })
        .Function("IsAutoJoin", [] { return Teams().IsAutoJoin(); })
        .Function("IsAutoInvite", [] { return Teams().IsAutoInvite(); })
        .Function("SetAutoJoin_Request", [](bool is_auto) { Teams().SetAutoJoin_Request(is_auto); })
        .Function("SetAutoInvite_Request", [](bool is_auto) { Teams().SetAutoInvite_Request(is_auto); })
        .Function("SetAutoAccept_Request",
                  [](uint8_t type, bool is_auto) { Teams().SetAutoAccept_Request(type, is_auto); });

    // Invitations and combine requests are kept in separate lists, each with its own count and its
    // own answer. An invitation is answered by team id, a combine request by the guid of a
    // character together with a team type and a key.
    facade
        .Function("Invite_Request",
                  [](uint64_t target, uint64_t team_id) { Teams().TeamInvite_Request(target, team_id); })
        .Function("Combine_Request", [](uint64_t target, uint8_t type,
                                        const TEAM_KEY& key) { Teams().TeamCombine_Request(target, type, key); })
        .Function(
            "ComInvite_Request",
            [](uint64_t target, uint8_t type, const TEAM_KEY& key) { Teams().ComInvite_Request(target, type, key); },
            [](uint64_t target, uint8_t type) {
                // Without a key from the script, the request goes out with the type Free and the
                // value 0.
                Teams().ComInvite_Request(target, type, {TEAM_KEY::Free, 0});
            })
        .Function("GetInviteList", [](LuaTable& table) { AppendAll(table, Teams().GetInviteList()); })
        .Function("GetInviteNum", [] { return static_cast<int>(Teams().GetInviteList().size()); })
        .Function("GetInviteInfo", &GetInviteInfo)
        .Function("DelInvite", [](int64_t team_id) { Teams().DelInvite(team_id); })
        .Function("TeamInviteReturn_Request",
                  [](uint64_t team_id, bool result) { Teams().TeamInviteReturn_Request(team_id, result); })
        .Function("GetCombineList", [](LuaTable& table) { AppendAll(table, Teams().GetCombineList()); })
        .Function("GetCombineNum", [] { return static_cast<int>(Teams().GetCombineList().size()); })
        .Function("TeamCombineReturn_Request",
                  [](uint64_t char_guid, uint8_t team_type, bool result, const TEAM_KEY& key) {
                      Teams().TeamCombineReturn_Request(char_guid, team_type, result, key);
                  });

    // An application has no fields here beyond those of its sender, so GetApplyInfo is
    // GetSenderInfo itself. CleanApplyList stays callable for scripts but changes nothing.
    facade.Function("GetApplyList", [](LuaTable& table) { AppendAll(table, Teams().GetJoinList()); })
        .Function("GetApplyListCount", [] { return static_cast<int>(Teams().GetJoinList().size()); })
        .Function("GetApplyInfo", &GetSenderInfo<PDJoinInfo>)
        .Function("TeamJoinReturn_Request", [](uint64_t guid, uint64_t team_id,
                                               bool result) { Teams().TeamJoinReturn_Request(guid, team_id, result); })
        .Function("CleanApplyList", [] {}); // applications go when they are answered
}

} // namespace LuaInterfaces::Facade
