/*
 * Keeps the main player's teams, one for each team type, along with recruitment and automatic
 * matching. The first scene entry clears everything and asks for the player's own recruitment.
 * Server messages then fill or change m_TeamInfo and notify the interface. Handlers check the team
 * type before they use it as an index, and those that concern a single player go through
 * FindMember. Ending a team of type 0 also ends the recruitment, while a teleport request waits in
 * its team until the player answers it.
 */
#include "logic/modules/social/TeamLogic.h"

#include "logic/modules/player/BaseLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "logic/session/LogicBox.h"

namespace ClientLogic {

void TeamLogic::RegisterPacketEventList() {
    RegisterPacketEvent(&TeamLogic::TeamInfoResult_OnResult);
    RegisterPacketEvent(&TeamLogic::TeamAddMember_OnResult);
    RegisterPacketEvent(&TeamLogic::TeamNotice_OnResult);
    RegisterPacketEvent(&TeamLogic::TeamMemberFreshSceneID_OnResult);
    RegisterPacketEvent(&TeamLogic::TeamMemberFreshLevel_OnResult);
    RegisterPacketEvent(&TeamLogic::TeamKeyUpdate_OnResult);
    RegisterPacketEvent(&TeamLogic::TeamUpdateRealTimeInfo_OnResult);
    RegisterRelay(&GraphicInterface::TeamMultiCopySceneList);
    RegisterRelay(&GraphicInterface::TeamFightMessage);
    // Nobody asks for these details.
    RegisterPacketEvent(MessageId<PDMemberDetail>, nullptr);

    // Names the field of the message, the member it belongs to and the notification, so these two
    // messages need no handler of their own.
    RegisterCopy(&PDOwnerRecruitResult::OwnerRecruit, m_OwnerRecruit, &GraphicInterface::OwnerRecruitUpdate);
    RegisterPacketEvent(&TeamLogic::RecruitListResult_OnResult);
    RegisterCopy(&PDAutoMatcher::TeamKey, m_AutoMatcherTeamKey, &GraphicInterface::RecruitAutoMatchingUpdate);

    RegisterPacketEvent(&TeamLogic::TeamInviteSC_OnResult);
    RegisterPacketEvent(&TeamLogic::TeamJoinSC_OnResult);
    RegisterPacketEvent(&TeamLogic::TeamApplyListResult_OnResult);
    RegisterPacketEvent(&TeamLogic::TeamApplyOpt_OnResult);
    RegisterPacketEvent(&TeamLogic::AutoAcceptResult_OnResult);
}

bool TeamLogic::Init() {
    RegisterEvent(MainPlayerEvent::EnterSceneFirst, &TeamLogic::OnEenterSceneFirst);
    return true;
}

void TeamLogic::OnEenterSceneFirst() {
    // Clearing has to come before the query, since it also empties m_OwnerRecruit, which the
    // answer fills.
    CleanUp();
    QueryOwnerRecruit_Request();
}

void TeamLogic::OnLeaveScene(int flag) {
    if (flag == 1) CleanUp();
}

void TeamLogic::CleanUp() {
    for (TeamHelper& team : m_TeamInfo) team.CleanUp();
    m_OwnerRecruit.CleanUp();
    m_RecruitInfoList.clear();
    m_AutoMatcherTeamKey.CleanUp();
    // Both automatic settings start out as on, not off, until something changes them.
    m_IsAutoJoin = m_IsAutoInvite = true;
}

const MemberInfo* TeamLogic::GetTeamMemberInfo(uint8_t team_type, uint64_t char_guid) const {
    return HaveTeam(team_type) ? m_TeamInfo[team_type].m_TeamInfo.FindMemberInfo(char_guid) : nullptr;
}

// Shares the lookup with the const version. The cast is legitimate because this method isn't
// const, so the member belongs to an object that may be changed.
MemberInfo* TeamLogic::FindMember(uint8_t team_type, uint64_t char_guid) {
    return const_cast<MemberInfo*>(GetTeamMemberInfo(team_type, char_guid));
}

// Searches the types in ascending order, so for a player who is in several teams the one with the
// lowest type is returned.
const TeamData* TeamLogic::FindTeamByMemberID(uint64_t char_guid) const {
    for (uint8_t type = 0; type < m_TeamInfo.size(); ++type)
        if (GetTeamMemberInfo(type, char_guid)) return GetTeamData(type);
    return nullptr;
}

// The condition serves as the index. It is 1 only when there is no team 0 but there is a team 1;
// otherwise it is 0. Without any team the caller therefore gets the empty record of type 0 and has
// to check it.
const TeamData& TeamLogic::GetFirstTeamInfo() const { return m_TeamInfo[!HaveTeam(0) && HaveTeam(1)].m_TeamInfo; }

// Means a member of one of the player's teams; the friend list isn't consulted.
bool TeamLogic::IsFriend(uint64_t char_guid) const { return FindTeamByMemberID(char_guid) != nullptr; }

void TeamLogic::TeamJoin_Request(uint64_t team_id) {
    if (team_id == INVALID_ID) return;
    Request<PDTeamJoin> request;
    request->TeamID = team_id;
    SendPacket(std::move(request));
}

void TeamLogic::TeamKick_Request(uint8_t team_type, uint64_t char_guid) {
    if (!GetTeam(team_type) || char_guid == INVALID_ID) return;
    Request<PDTeamKick> request;
    request->TeamType = team_type;
    request->CharGUID = char_guid;
    SendPacket(std::move(request));
}

void TeamLogic::TeamLeave_Request(uint8_t team_type) {
    if (!GetTeam(team_type)) return;
    Request<PDTeamLeave> request;
    request->TeamType = team_type;
    SendPacket(std::move(request));
}

void TeamLogic::TeamEnterScene_Request(uint8_t team_type) {
    if (!GetTeam(team_type)) return;
    Request<PDTeamEnterScene> request;
    request->TeamType = team_type;
    SendPacket(std::move(request));
}

// Places in a team can be empty, and an invalid member has no name to register.
void TeamLogic::OnNewMemberName(const MemberInfo& member) {
    if (member.IsValid()) GetLogic<BaseLogic>().OnNewCharNameGUID(member.MemberID, member.CharName.GetString());
}

void TeamLogic::TeamInfoResult_OnResult(const PDTeamInfoSC& input) {
    const uint8_t team_type = input.Team.TeamType;
    // The type comes from the message, so it is checked before it indexes m_TeamInfo.
    if (!GetTeam(team_type)) return;
    m_TeamInfo[team_type].m_TeamInfo.CopyFrom(input.Team);
    GetGraphicInterface().TeamInfoUpdate(team_type);
    for (const MemberInfo& member : input.Team.MemberList) OnNewMemberName(member);
}

void TeamLogic::TeamAddMember_OnResult(const PDTeamAddMemberSC& input) {
    // A team has places 0 to 4; an index of 5 or more is dropped.
    if (!GetTeam(input.TeamType) || input.Index >= 5) return;
    m_TeamInfo[input.TeamType].m_TeamInfo.MemberList.Update(input.Index, input.Member);
    GetGraphicInterface().TeamInfoUpdate(input.TeamType);
    OnNewMemberName(input.Member);
}

void TeamLogic::TeamNotice_OnResult(const PDTeamNoticeSC& input) {
    const uint8_t team_type = input.TeamType;
    // Notices about a team that the player doesn't have are dropped, unlike
    // TeamInfoResult_OnResult, which is what brings a team in.
    if (!HaveTeam(team_type)) return;
    GraphicInterface& graphics = GetGraphicInterface();
    switch (input.Result) {
    case PDTeamNoticeSC::Entered:
        graphics.OnEnterTeam(team_type, input.CharGUID); // the member comes with a message of its own
        break;
    case PDTeamNoticeSC::Left:
    case PDTeamNoticeSC::Left2:
        OnMemberLeft(team_type, input.CharGUID);
        break;
    case PDTeamNoticeSC::NewLeader:
        m_TeamInfo[team_type].m_TeamInfo.LeaderPos = m_TeamInfo[team_type].FindMemberPos(input.CharGUID);
        graphics.OnNewLeader(team_type, input.CharGUID);
        break;
    case PDTeamNoticeSC::Dismissed:
        // The interface is told twice: before the team is emptied, while its data can still be
        // read, and again once it is gone.
        graphics.OnDismissTeam(team_type);
        OnTeamEnd(team_type);
        graphics.OnDismissTeamEnd(team_type);
        break;
    }
    // These two go out for every result, also for one that the switch doesn't handle.
    graphics.TeamInfoUpdate(team_type);
    graphics.TeamNotice(team_type, input.CharGUID, input.Result, input.Param);
}

void TeamLogic::OnMemberLeft(uint8_t team_type, uint64_t char_guid) {
    // A copy, because the member or the whole team is about to be removed and OnLeaveTeamEnd still
    // has to receive the team as it was. OnLeaveTeam comes while the data is untouched. If the
    // player is the one who left, the whole team ends here.
    const TeamData old_team_data = m_TeamInfo[team_type].m_TeamInfo;
    GetGraphicInterface().OnLeaveTeam(team_type, char_guid);
    if (char_guid == GetMainPlayer().GetCharGUID())
        OnTeamEnd(team_type);
    else
        m_TeamInfo[team_type].m_TeamInfo.DelMember(char_guid);
    GetGraphicInterface().OnLeaveTeamEnd(old_team_data, team_type, char_guid);
}

void TeamLogic::OnTeamEnd(uint8_t team_type) {
    m_TeamInfo[team_type].CleanUp();
    // The recruitment belongs to the team of type 0 alone; the end of another team leaves it as it
    // is.
    if (team_type != 0) return;
    m_OwnerRecruit.CleanUp();
    GetGraphicInterface().OwnerRecruitUpdate();
}

void TeamLogic::TeamMemberFreshSceneID_OnResult(const PDTeamMemberFreshSceneID& input) {
    // The same player can be in teams of more than one type, so the search doesn't stop at the
    // first match. Each team that is changed gets its own update.
    for (uint8_t type = 0; type < m_TeamInfo.size(); ++type)
        if (MemberInfo* member = FindMember(type, input.CharGUID)) {
            member->SceneID = input.SceneID;
            member->ObjID = input.ObjID;
            GetGraphicInterface().TeamInfoUpdate(type);
        }
}

void TeamLogic::TeamMemberFreshLevel_OnResult(const PDTeamMemberFreshLevel& input) {
    for (uint8_t type = 0; type < m_TeamInfo.size(); ++type)
        if (MemberInfo* member = FindMember(type, input.CharGUID)) {
            member->CharLevel = input.Level;
            GetGraphicInterface().TeamInfoUpdate(type);
        }
}

void TeamLogic::TeamKeyUpdate_OnResult(const PDTeamMapUpdate& input) {
    if (!GetTeam(input.TeamType)) return;
    TeamData& team = m_TeamInfo[input.TeamType].m_TeamInfo;
    team.MapID = input.MapID;
    team.TeamKey = input.TeamKey;
    GetGraphicInterface().TeamInfoUpdate(input.TeamType);
}

void TeamLogic::TeamUpdateRealTimeInfo_OnResult(const PDTeamUpdateRealTimeInfo& input) {
    for (uint8_t type = 0; type < m_TeamInfo.size(); ++type)
        if (MemberInfo* member = FindMember(type, input.CharGUID)) member->RealInfo.CopyFrom(input.RealInfo);
    // Sent once, after all teams, and even when none of them holds this player.
    GetGraphicInterface().OnUpdateTeamRealInfo(input);
}

void TeamLogic::TeamFollow_Request(uint8_t team_type) {
    GetLogic<BaseLogic>().SendWorldCommand(PDClientToWorldClientCS::TeamFollow, {team_type});
}

void TeamLogic::AgreeTeamFollow(uint8_t team_type, bool agree) {
    GetLogic<BaseLogic>().SendWorldCommand(PDClientToWorldClientCS::AgreeTeamFollow, {team_type, agree});
}

void TeamLogic::OnTeamFollow_OnResult(uint8_t team_type) {
    const TeamData* team = GetTeamData(team_type);
    // The leader is the one being followed, so the main player isn't asked when leading the team.
    if (team && team->GetLeaderGUID() != GetMainPlayer().GetCharGUID()) GetGraphicInterface().OnTeamFollow(team_type);
}

void TeamLogic::OnAgreeTeamFollow_OnResult(uint8_t team_type, int64_t member_id, bool agree) {
    if (!GetTeam(team_type)) return;
    const uint64_t char_guid = ValueHelper::INT64_TO_UINT64(member_id);
    MemberInfo* member = m_TeamInfo[team_type].m_TeamInfo.FindMemberInfo(char_guid);
    if (!member) return;
    // Only the one flag changes; the other states of the member stay.
    member->MemberState.Set(MemberInfo::AgreedToFollow, agree);
    GetGraphicInterface().OnTeamAgreeFollow(team_type, char_guid, agree);
}

void TeamLogic::RecruitReqTeleport_OnResult(const PDWorldClientToClientSC& input) {
    const uint8_t team_type = input.GetArg_BYTE(0);
    const uint64_t char_guid = ValueHelper::INT64_TO_UINT64(input.GetArg_INT64(1));
    if (!HaveTeam(team_type) || char_guid == INVALID_ID) return;
    // Each team remembers a single request, so a newer one replaces one that is still unanswered.
    m_TeamInfo[team_type].m_ReqTeleport.CharGUID = char_guid;
    GetGraphicInterface().OnRecruitReqTeleport(input);
}

// Does nothing unless a request is waiting. Accepting sends no reply to the one who asked but
// enters the team's scene; only a refusal goes back, with that player's id.
void TeamLogic::RecruitRetTeleport_Request(uint8_t team_type, bool accept) {
    if (!HaveTeam(team_type) || !m_TeamInfo[team_type].m_ReqTeleport.IsValid()) return;
    ReqTeleport& request = m_TeamInfo[team_type].m_ReqTeleport;
    if (accept)
        TeamEnterScene_Request(team_type);
    else
        GetLogic<BaseLogic>().SendWorldCommand(PDClientToWorldClientCS::RecruitRetTeleport,
                                               {ValueHelper::UINT64_TO_INT64(request.CharGUID)});
    // Last, because the refusal above still reads CharGUID from it. Once it is cleared, the same
    // request can't be answered a second time.
    request.CleanUp();
}

} // namespace ClientLogic
