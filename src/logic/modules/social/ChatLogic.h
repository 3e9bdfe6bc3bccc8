#pragma once

#include "base/Shared.h"
#include "logic/protocol/social/ChatMessages.h"
#include "logic/session/ClientLogicBase.h"
#include "logic/session/GameplayModules.h"
#include "logic/support/TimeAPI.h"

#include <array>
#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

namespace ClientLogic {

/// Gets an item and its place among the cached ones; an invalid place and no item when nobody has it.
using ReqChatItemCallBack = std::function<void(uint32_t box_idx, const base::Shared<const DItem>& item)>;

/// What was said, and the items that players have linked. Scripts keep lines and items, so these are shared.
class ChatLogic : public ClientLogicBase, public IChatLogic {
public:
    static constexpr int GetLogicType() { return 1; }
    /// The latest lines, the oldest first.
    using ChatList = std::vector<base::Shared<const PDChat>>;

    void RegisterPacketEventList() override;
    void HeartBeat(uint32_t tick) override;
    void OnLeaveScene(int flag) override;
    /// Linked items stay.
    void CleanUp();

    /// Sends a line, or what follows "!!" as the command of a game master. Without char_name it is the player's own;
    /// target_guid may be invalid and voice null.
    void OnChat_Request(uint8_t chat_type, const std::string& chat_msg, uint64_t target_guid,
                        const std::string& char_name, const std::string& target_name, const VoiceInfo* voice);
    void OnGMCmd_Request(const std::string& cmdstr);

    /// Numbers a line and keeps it, unless its sender is on the black list. Scripts add lines of their own, too.
    void AddMsg(const PDChat& input);
    /// Removes the lines that contain the text.
    void RemoveMsg(const std::string& msg);
    /// Null for a channel outside 0 to 10.
    const ChatList* GetChatList(uint8_t char_type) const {
        return char_type < m_ChatListByType.size() ? &m_ChatListByType[char_type] : nullptr;
    }
    /// All channels.
    const ChatList& GetChatList() const { return m_ChatList; }
    /// By number; null when no list holds it any more.
    base::Shared<const PDChat> GetChat(int32_t index) const;

    /// Calls back at once, or when the server has answered. Of several callbacks for one item only the first is kept.
    /// Every ten minutes the items and the callbacks are dropped.
    void GetChatItem_Request(uint64_t item_id, ReqChatItemCallBack callback_func);
    void OnGetChatItemResult_Error(uint64_t item_guid) override;
    const DItem* GetChatItemByIndex(uint32_t box_idx) const override;

private:
    void Chat_OnResult(const PDChatToClient& input);
    void OnGetItemResult_OnResult(const PDGetChatItemResult& input);

    std::array<ChatList, 11> m_ChatListByType;
    ChatList m_ChatList;
    int32_t m_CurrentChatIndex = 0;

    std::unordered_map<uint64_t, ReqChatItemCallBack> m_ChatItemReqList;
    uint32_t m_Connection = 0; // over which these were asked for
    std::vector<base::Shared<const DItem>> m_ChatItemBox;
    TickTimer m_ChatItemTimeout;
};

} // namespace ClientLogic
