/*
 * Holds the player's friends, black list and kill list as the server reports them. Requests change
 * nothing here; a full list replaces the data, FriendInfoCmd_OnResult adds single entries, and
 * FriendCmd_OnResult removes them or switches their online state. The interface is told after the
 * data has changed, and about a removal or a switch only if an entry was really affected.
 */
#include "logic/modules/social/FriendLogic.h"

#include "logic/notices/GraphicInterface.h"

namespace ClientLogic {

void FriendLogic::RegisterPacketEventList() {
    RegisterPacketEvent(&FriendLogic::FriendCmd_OnResult);
    RegisterPacketEvent(&FriendLogic::FriendInfoList_OnResult);
    RegisterPacketEvent(&FriendLogic::FriendInfoCmd_OnResult);
    RegisterRelay(&GraphicInterface::FriendRandList);
}

bool FriendLogic::Init() {
    // The lists are asked for when the player first enters a scene, without any call from outside.
    RegisterEvent(MainPlayerEvent::EnterSceneFirst, &FriendLogic::FriendList_OnRequest);
    return true;
}

void FriendLogic::OnLeaveScene(int flag) {
    if (flag == 1) CleanUp();
}

void FriendLogic::OnFriendCmdRequest(const PDFriendCmd& input) {
    Request<PDFriendCmd> request;
    // Copied, because the request is given away on sending while the input stays with the caller.
    request->CopyFrom(input);
    SendPacket(std::move(request));
}

void FriendLogic::FriendList_OnRequest() {
    Request<PDFriendCmd> request;
    request->Cmd = PDFriendCmd::GetLists;
    // Tells the server which version of the lists the client holds.
    request->SetArg(0, m_FriendData.Version);
    SendPacket(std::move(request));
}

void FriendLogic::FriendInfoList_OnResult(const PDFriendInfoListResult& input) {
    m_FriendData.CopyFrom(input);
    GetGraphicInterface().OnFriendInfoList();
}

void FriendLogic::FriendInfoCmd_OnResult(const PDFriendInfoResult& input) {
    const uint64_t char_guid = input.FriendData.Relation.CharGUID;
    // A Cmd other than these three adds nothing and announces nothing.
    switch (input.Cmd) {
    case PDFriendInfoResult::Friends:
        m_FriendData.FriendList.Add(input.FriendData);
        return GetGraphicInterface().OnFriendAddFriend(char_guid);
    case PDFriendInfoResult::BlackList:
        m_FriendData.BlackList.Add(input.FriendData);
        return GetGraphicInterface().OnFriendAddBlack(char_guid);
    case PDFriendInfoResult::KillList:
        m_FriendData.KillList.Add(input.FriendData);
        return GetGraphicInterface().OnFriendAddKill(char_guid);
    }
}

bool FriendLogic::SetOnLine(uint64_t char_guid, bool is_online) {
    CustomArray<DFriendRelationClient>* const lists[] = {&m_FriendData.FriendList, &m_FriendData.BlackList,
                                                         &m_FriendData.KillList};
    bool isListed = false;
    // Goes through all three lists to the end, since one character can stand in several, for
    // example as a friend and on the kill list. The result is true if at least one entry matched.
    for (CustomArray<DFriendRelationClient>* list : lists)
        for (DFriendRelationClient& relation : *list) {
            if (!relation.IsValid() || relation.Relation.CharGUID != char_guid) continue;
            relation.IsOnLine = is_online;
            isListed = true;
        }
    return isListed;
}

void FriendLogic::FriendCmd_OnResult(const PDFriendCmdResult& input) {
    GraphicInterface& graphics = GetGraphicInterface();
    // Read ahead of the switch because each command below carries the character in argument 0.
    const uint64_t char_guid = ValueHelper::INT64_TO_UINT64(input.GetArg_INT64(0));
    switch (input.Cmd) {
    case PDFriendCmdResult::FriendRemoved: {
        // The name has to be copied before the deletion, as the notice needs it when the entry is
        // already gone.
        const std::string name = m_FriendData.GetFriendRelationClient(char_guid).CharName.GetString();
        // If no such friend was there, nothing is announced.
        if (m_FriendData.DelFriendRelation(char_guid)) graphics.OnFriendDelFriend(char_guid, name);
        return;
    }
    case PDFriendCmdResult::RemovedFromBlackList: {
        const std::string name = m_FriendData.GetBlockRelationClient(char_guid).CharName.GetString();
        if (m_FriendData.DelBlockRelation(char_guid)) graphics.OnFriendDelBlack(char_guid, name);
        return;
    }
    case PDFriendCmdResult::RemovedFromKillList: {
        const std::string name = m_FriendData.GetKillRelationClient(char_guid).CharName.GetString();
        if (m_FriendData.DelKillRelation(char_guid)) graphics.OnFriendDelKill(char_guid, name);
        return;
    }
    case PDFriendCmdResult::CameOnline:
        // A character in several lists is still announced once, and one in no list not at all.
        if (SetOnLine(char_guid, true)) graphics.OnFriendCharLogin(char_guid);
        return;
    case PDFriendCmdResult::WentOffline:
        if (SetOnLine(char_guid, false)) graphics.OnFriendCharLogout(char_guid);
        return;
    case PDFriendCmdResult::AddedBy: {
        // Three values are packed into one argument: 0x01020003 gives 1 from the top byte, 2 from
        // the next and 3 from the lower 16 bits. It is made unsigned first, so that the shift
        // brings in no sign bits.
        const auto looks = static_cast<uint32_t>(input.GetArg(2));
        return graphics.OnFriendByAddFriend(char_guid, static_cast<uint8_t>(looks >> 24),
                                            static_cast<uint8_t>(looks >> 16), static_cast<uint16_t>(looks),
                                            input.GetArg(4), input.GetArg_INT64(3), input.StrArg.GetString(), 0);
    }
    case PDFriendCmdResult::BecameFriends:
        // Only a notice with both character ids; no list changes here.
        return graphics.OnFriendBothFriend(char_guid, ValueHelper::INT64_TO_UINT64(input.GetArg_INT64(1)));
    }
}

} // namespace ClientLogic
