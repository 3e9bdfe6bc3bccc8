/*
 * Sends the requests around recruiting and matching, and keeps the notices that come back, one
 * list for each team key. A query carries the time of the list already held, and
 * RecruitListResult_OnResult joins the pieces of the answer. Starting or cancelling a match also
 * asks for the player's own notice. For carnivals, the configuration supplies the map and the kind
 * of match.
 */
#include "logic/config/LogicClientConfig.h"
#include "logic/config/StringChecker.h"
#include "logic/modules/social/TeamLogic.h"
#include "logic/notices/GraphicInterface.h"

namespace ClientLogic {

const MapRecruit* TeamLogic::GetRecruitList(const TEAM_KEY& team_key) const {
    const auto found = m_RecruitInfoList.find(team_key);
    return found == m_RecruitInfoList.end() ? nullptr : &found->second;
}

uint16_t TeamLogic::GetRecruitMapID(const TEAM_KEY& team_key) const {
    switch (static_cast<uint8_t>(team_key.GetTeamCreateType())) {
    case TEAM_KEY::Carnival: {
        // Goes from the carnival's row over its first TransmissionID to a row of Transmission,
        // which names the map. When one step finds nothing, the next isn't tried.
        const RowPtr carnival = GetClientConfig()->GetCarnivalConf(team_key.GetValue());
        const DBCPtr way = carnival ? carnival->GetSubFirstDBC("TransmissionID") : nullptr;
        const RowPtr row = way ? GetClientConfig()->GetRow("Transmission", way->IntValue) : nullptr;
        return row ? static_cast<uint16_t>(row->GetInt("MapID", -1)) : INVALID_ID;
    }
    case TEAM_KEY::PvpMap:
        return team_key.GetValue();
    default:
        return INVALID_ID;
    }
}

void TeamLogic::QueryOwnerRecruit_Request() { SendPacket(Request<PDQueryOwnerRecruit>()); }

void TeamLogic::OpenRecruit_Request(const RecruitAttrib& attrib) {
    Request<PDOpenRecruit> request;
    request->Attrib.CopyFrom(attrib);
    SendPacket(std::move(request));
}

void TeamLogic::QueryRecruitList_Request(const TEAM_KEY& team_key, bool is_force) {
    const MapRecruit* known = is_force ? nullptr : GetRecruitList(team_key);
    Request<PDQueryRecruitList> request;
    request->TeamKey = team_key;
    // Time 0 asks for the whole list, whether by force or because none is held.
    request->LastUpdateTime = known ? known->UpdateTime : 0;
    SendPacket(std::move(request));
}

void TeamLogic::AskJoinRecruit_Request(uint64_t team_id) {
    Request<PDAskJoinRecruit> request;
    request->TeamID = team_id;
    SendPacket(std::move(request));
}

void TeamLogic::AutoMatchRecruit_Request(const TEAM_KEY& team_key) {
    if (!team_key.IsValid()) return;
    Request<PDAutoMatchRecruit> request;
    request->TeamKey = team_key;
    request->Result = 1;
    SendPacket(std::move(request));
    QueryOwnerRecruit_Request();
}

void TeamLogic::CancelAutoMatchRecruit_Request() {
    Request<PDAutoMatchRecruit> request;
    // The same message as for the start, but Result keeps its initial value.
    request->TeamKey = m_AutoMatcherTeamKey;
    SendPacket(std::move(request));
    QueryOwnerRecruit_Request();
}

void TeamLogic::TeamMatchJoinCarnival_Request(int32_t carnival_id) {
    const RowPtr carnival = carnival_id == INVALID_ID ? nullptr : GetClientConfig()->GetCarnivalConf(carnival_id);
    // A missing row and a missing option both give -1, which lies below the range, so nothing is
    // sent.
    const int32_t match_type = carnival ? carnival->GetSubDBC_Int("Option", "[匹配类型]", -1) : -1;
    if (!ValueHelper::Between(match_type, 0, 3)) return;
    Request<PDTeamMatchJoin> request;
    request->MatchType = static_cast<uint8_t>(match_type);
    request->TeamKey.Init(TEAM_KEY::Carnival, static_cast<uint16_t>(carnival_id));
    SendPacket(std::move(request));
}

void TeamLogic::TeamMatchQuit_Request() { SendPacket(Request<PDTeamMatchQuit>()); }

void TeamLogic::RecruitListResult_OnResult(const PDRecruitListResult& input) {
    MapRecruit& recruits = m_RecruitInfoList[input.TeamKey];
    // Take a time of 500: the first piece stores it and is then reset to 0, so a query at this
    // point would send 0. The next piece stores 500 again, and it stays.
    recruits.UpdateTime = input.LastUpdateTime;
    // The time counts once a further piece has come: a list that broke off is asked for again.
    if (input.SendStatus == PDRecruitListResult::First) recruits = {};
    for (const PDRecruitInfo& received : input.RecruitInfoList) {
        // The text is filtered on a copy, while that can still be changed; the list holds it as
        // const.
        const auto recruit = std::make_shared<PDRecruitInfo>(received);
        std::string enounce = recruit->Info.Attrib.Enounce.GetString();
        StringChecker::Instance().CheckAndReplace(CHK_CHAT_CONT, enounce);
        recruit->Info.Attrib.Enounce.SetString(enounce);
        recruits.RecruitList.push_back(recruit);
    }
    if (input.SendStatus == PDRecruitListResult::Last) GetGraphicInterface().RecruitListUpdate(input.TeamKey);
}

} // namespace ClientLogic
