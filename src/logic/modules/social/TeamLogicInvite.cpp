/*
 * Keeps three lists of shared entries: invitations into a team, requests to form one, and
 * applications to the player's own. The server's messages add or renew entries, remove them or
 * replace a whole list, and the graphic interface is told afterwards. An answer by the player goes
 * out as a packet, and its entry leaves the list at once, without waiting for the server. The
 * flags for automatic acceptance work differently: a request leaves them as they are, and the
 * server's result sets them.
 */
#include "logic/modules/social/TeamLogic.h"
#include "logic/notices/GraphicInterface.h"

namespace ClientLogic {

namespace {

// Hands out a copy of the shared pointer, not a reference into the list, so an erase can take the
// result as its value while the elements move. The condition gets the entry itself, so the list
// must hold no null.
template<class T, class Condition>
base::Shared<T> FindFirst(const std::vector<base::Shared<T>>& list, Condition condition) {
    const auto found = std::ranges::find_if(list, [&](const base::Shared<T>& info) { return condition(*info); });
    return found == list.end() ? nullptr : *found;
}

/// A new entry, unless this one is renewed.
template<class T>
void Store(std::vector<base::Shared<T>>& list, const base::Shared<T>& known, const T& info) {
    // Renewing in place keeps the entry's position, and a script that holds it sees the new
    // content.
    if (known)
        known->CopyFrom(info);
    else
        list.push_back(std::make_shared<T>(info));
}

} // namespace

base::Shared<PDInviteInfo> TeamLogic::FindInvite(uint64_t team_id) const {
    return FindFirst(m_InviteList, [=](const PDInviteInfo& info) { return info.TeamID == team_id; });
}

base::Shared<PDInviteInfo> TeamLogic::FindCombine(uint64_t char_guid, uint8_t team_type) const {
    // One character may ask for a team and for a group: type 0 and type 1 from the same sender are
    // two entries.
    return FindFirst(m_CombineList,
                     [=](const PDInviteInfo& info) { return info.SrcGUID == char_guid && info.TeamType == team_type; });
}

base::Shared<PDJoinInfo> TeamLogic::FindAskJoin(uint64_t char_guid) const {
    return FindFirst(m_JoinList, [=](const PDJoinInfo& info) { return info.SrcGUID == char_guid; });
}

void TeamLogic::DelInvite(int64_t team_id) {
    // Without such an invitation the value is null, which equals no entry, and the list stays as
    // it is.
    std::erase(m_InviteList, FindInvite(ValueHelper::INT64_TO_UINT64(team_id)));
}

void TeamLogic::RemoveAskJoin(uint64_t char_guid) {
    // An applicant who isn't in the list causes no update of the interface.
    if (std::erase(m_JoinList, FindAskJoin(char_guid)) > 0) GetGraphicInterface().TeamJoinUpdate();
}

void TeamLogic::TeamInvite_Request(uint64_t target_guid, uint64_t team_id) {
    if (team_id == INVALID_ID) return;
    Request<PDTeamInvite> request;
    request->TarGUID = target_guid;
    request->TeamID = team_id;
    SendPacket(std::move(request));
}

void TeamLogic::TeamCombine_Request(uint64_t target_guid, uint8_t team_type, const TEAM_KEY& team_key) {
    // GetTeam is null from type 2 on, so it serves as the range check; the player needn't have a
    // team.
    if (!GetTeam(team_type) || target_guid == INVALID_ID) return;
    Request<PDTeamInvite> request;
    request->TarGUID = target_guid;
    request->TeamType = team_type;
    request->TeamKey = team_key;
    SendPacket(std::move(request));
}

void TeamLogic::ComInvite_Request(uint64_t target_guid, uint8_t team_type, const TEAM_KEY& team_key) {
    // HaveTeam checks the type too, so the index below is in range. Type 2 counts as having no
    // team and goes to TeamCombine_Request, which drops it.
    if (HaveTeam(team_type))
        TeamInvite_Request(target_guid, m_TeamInfo[team_type].m_TeamInfo.TeamID);
    else
        TeamCombine_Request(target_guid, team_type, team_key);
}

void TeamLogic::TeamInviteReturn_Request(uint64_t team_id, bool accept) {
    if (team_id == INVALID_ID) return;
    Request<PDTeamInviteReturn> request;
    request->TeamID = team_id;
    request->Result = accept;
    SendPacket(std::move(request));
    std::erase(m_InviteList, FindInvite(team_id));
    GetGraphicInterface().TeamInviteDelete();
}

void TeamLogic::TeamCombineReturn_Request(uint64_t char_guid, uint8_t team_type, bool accept,
                                          const TEAM_KEY& team_key) {
    if (!GetTeam(team_type) || char_guid == INVALID_ID) return;
    Request<PDTeamInviteReturn> request;
    request->CharGUID = char_guid;
    request->TeamType = team_type;
    request->Result = accept;
    request->TeamKey = team_key;
    SendPacket(std::move(request));
    std::erase(m_CombineList, FindCombine(char_guid, team_type));
    GetGraphicInterface().TeamInviteDelete();
}

void TeamLogic::TeamJoinReturn_Request(uint64_t char_guid, uint64_t team_id, bool accept) {
    if (char_guid == INVALID_ID) return;
    Request<PDTeamJoinReturn> request;
    request->TeamID = team_id;
    request->SrcGUID = char_guid;
    request->Result = accept;
    SendPacket(std::move(request));
    RemoveAskJoin(char_guid);
}

void TeamLogic::InviteChat_Request(uint8_t team_type) {
    if (!GetTeam(team_type)) return;
    Request<PDInviteChat> request;
    request->TeamType = team_type;
    SendPacket(std::move(request));
}

void TeamLogic::SetAutoAccept_Request(uint8_t auto_type, bool is_auto_accept) {
    Request<PDAutoAccept> request;
    request->AutoType = auto_type;
    request->IsAutoAccept = is_auto_accept;
    SendPacket(std::move(request));
}

void TeamLogic::TeamInviteSC_OnResult(const PDTeamInviteSC& input) {
    const PDInviteInfo& info = input.InviteInfo;
    // Without a team id, sender and type are the key. With one, the id alone is: a second member
    // who invites into the same team renews the first one's entry.
    if (info.TeamID == INVALID_ID)
        Store(m_CombineList, FindCombine(info.SrcGUID, info.TeamType), info);
    else
        Store(m_InviteList, FindInvite(info.TeamID), info);
    GetGraphicInterface().TeamInviteSC(info);
}

void TeamLogic::TeamJoinSC_OnResult(const PDTeamJoinSC& input) {
    if (input.Info.SrcGUID == INVALID_ID) return;
    Store(m_JoinList, FindAskJoin(input.Info.SrcGUID), input.Info);
    GetGraphicInterface().OnJoinTeam(input.Info);
    GetGraphicInterface().TeamJoinUpdate();
}

void TeamLogic::TeamApplyListResult_OnResult(const PDApplyListResult& input) {
    m_JoinList.clear();
    // Known applicants get new objects as well, so entries that a script kept from before are no
    // longer those of the list.
    for (const PDJoinInfo& info : input.ApplyList) m_JoinList.push_back(std::make_shared<PDJoinInfo>(info));
    GetGraphicInterface().TeamJoinUpdate();
}

void TeamLogic::TeamApplyOpt_OnResult(const PDApplyOpt& input) {
    if (input.Opt == PDApplyOpt::RemoveOne) return RemoveAskJoin(input.CharGUID);
    if (input.Opt != PDApplyOpt::RemoveAll) return;
    m_JoinList.clear();
    GetGraphicInterface().TeamJoinUpdate();
}

void TeamLogic::AutoAcceptResult_OnResult(const PDAutoAcceptResult& input) {
    // Another type changes neither flag, yet the interface still hears of the result.
    if (input.AutoType == PDAutoAccept::Join) m_IsAutoJoin = input.IsAutoAccept != 0;
    if (input.AutoType == PDAutoAccept::Invite) m_IsAutoInvite = input.IsAutoAccept != 0;
    GetGraphicInterface().OnAutoAcceptUpdate(input);
}

} // namespace ClientLogic
