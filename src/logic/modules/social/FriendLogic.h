#pragma once

#include "logic/protocol/social/FriendMessages.h"
#include "logic/session/ClientLogicBase.h"

namespace ClientLogic {

/// The players that the main player is in some relation to: friends, the black list and the kill list.
class FriendLogic : public ClientLogicBase {
public:
    static constexpr int GetLogicType() { return 12; }
    void RegisterPacketEventList() override;
    bool Init() override;
    void OnLeaveScene(int flag) override;
    void CleanUp() { m_FriendData.CleanUp(); }

    const PDFriendInfoListResult& GetFriendData() const { return m_FriendData; }

    /// Callers fill PDFriendCmd::GetIns(), which is copied.
    void OnFriendCmdRequest(const PDFriendCmd& input);
    /// Asks for the lists, if there are newer ones.
    void FriendList_OnRequest();

private:
    void FriendCmd_OnResult(const PDFriendCmdResult& input);
    void FriendInfoList_OnResult(const PDFriendInfoListResult& input);
    void FriendInfoCmd_OnResult(const PDFriendInfoResult& input);
    /// Whether the player stands in any list.
    bool SetOnLine(uint64_t char_guid, bool is_online);

    PDFriendInfoListResult m_FriendData;
};

} // namespace ClientLogic
