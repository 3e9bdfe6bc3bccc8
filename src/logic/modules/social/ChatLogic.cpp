/*
 * Sends chat lines, keeps the latest ones and fetches items that were linked in them. Lines from
 * the server pass Chat_OnResult and then AddMsg, where scripts come in directly; AddMsg filters,
 * numbers and stores a line before it announces it. A channel's list and the common list share one
 * object per line, which GetChat finds by its number. Items go another way: a callback waits in
 * m_ChatItemReqList until the answer puts the item into m_ChatItemBox, and HeartBeat empties both
 * from time to time.
 */
#include "logic/modules/social/ChatLogic.h"

#include "base/Text.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/config/StringChecker.h"
#include "logic/modules/activities/OtherLogic.h"
#include "logic/modules/social/FriendLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"

namespace ClientLogic {

namespace {

// What sets the channels apart.
constexpr uint8_t CampChannel = 7; // heard in one's own camp only
// Channels 3 and 8 keep their text as it was sent.
constexpr bool IsFiltered(uint8_t chat_type) { return chat_type != 3 && chat_type != 8; }
// Just the message id differs; the body is filled in as a PDChat either way.
constexpr uint16_t MessageOf(uint8_t chat_type) {
    return chat_type == 0 || chat_type == 4 ? MessageId<PDChat> : MessageId<PDChat2>;
}

void Append(ChatLogic::ChatList& list, const std::shared_ptr<const PDChat>& chat) {
    constexpr std::size_t capacity = 40;
    // At 40 lines the oldest goes before the new one is added, so a list never grows beyond 40.
    if (list.size() == capacity) list.erase(list.begin());
    list.push_back(chat);
}

/// What a click on it plays. The line's own text follows on the next line.
std::string VoiceLink(const PDChat& chat, const std::string& unit) {
    // Needs the line's final number, as the link carries it. The length is cut, not rounded: a
    // time of 5900 shows as 5.
    return "<link=\"4," + std::to_string(chat.Index) + "\"><x=115></link>" + std::to_string(chat.Voice.Time / 1000) +
           unit + (chat.GetMsg().empty() ? "" : "\n" + chat.GetMsg());
}

} // namespace

void ChatLogic::RegisterPacketEventList() {
    RegisterPacketEvent(&ChatLogic::Chat_OnResult);
    RegisterRelay(&GraphicInterface::OnChatNofity);
    RegisterPacketEvent(&ChatLogic::OnGetItemResult_OnResult);
}

void ChatLogic::HeartBeat(uint32_t tick) {
    // Callbacks still waiting are dropped without being called. Places handed out earlier lose
    // their meaning, as the box fills again from 0.
    if (!m_ChatItemTimeout.IsTimeout(tick, 600000, true)) return;
    m_ChatItemBox.clear();
    m_ChatItemReqList.clear();
}

void ChatLogic::OnLeaveScene(int flag) {
    if (flag != 1) return;
    CleanUp();
    m_ChatItemReqList.clear(); // their answers were for this session
}

void ChatLogic::CleanUp() {
    // Goes together with emptying the lists: if old lines stayed, GetChat could find two with the
    // same number.
    m_CurrentChatIndex = 0;
    for (ChatList& list : m_ChatListByType) list.clear();
    m_ChatList.clear();
}

void ChatLogic::OnChat_Request(uint8_t chat_type, const std::string& chat_msg, uint64_t target_guid,
                               const std::string& char_name, const std::string& target_name, const VoiceInfo* voice) {
    const ClientMainPlayer& player = GetMainPlayer();
    // Such a line never goes out as chat. From an account without rights it is silently dropped;
    // otherwise "!! abc " becomes the command "abc".
    if (chat_msg.starts_with("!!")) {
        if (player.GetAccountAuth() != 0) OnGMCmd_Request(std::string(base::Trim(chat_msg.substr(2))));
        return;
    }
    Request<PDChat> request(MessageOf(chat_type));
    request->ChatType = chat_type;
    request->CharName.SetString(char_name.empty() ? player.GetName() : char_name);
    request->TargetCharName.SetString(target_name);
    request->SetMsg(chat_msg);
    request->TargetCharGUID = target_guid;
    request->OwnerCharGUID = player.GetCharGUID();
    request->CharLevel = player.GetLevel();
    request->CharVipLevel = GetLogic<OtherLogic>().GetFixVipLevel();
    request->CharRole = player.GetRole();
    request->CharSex = player.GetSex();
    request->WorldID = player.GetLocalWorldID();
    if (voice) request->Voice.CopyFrom(*voice);
    SendPacket(std::move(request));
}

void ChatLogic::OnGMCmd_Request(const std::string& cmdstr) {
    // A command with this text anywhere in it isn't sent.
    if (cmdstr.find("fashionput") != std::string::npos) return;
    Request<PDGMCmd> request;
    request->CmdStr.SetString(cmdstr);
    SendPacket(std::move(request));
}

void ChatLogic::Chat_OnResult(const PDChatToClient& input) {
    // For other channels the camp isn't looked at.
    if (input.ChatType == CampChannel && input.CampID != GetMainPlayer().GetCampID()) return;
    AddMsg(input);
}

void ChatLogic::AddMsg(const PDChat& input) {
    // Also guards the index into m_ChatListByType further down. Lines turned away here or by the
    // black list use up no number.
    if (!GetChatList(input.ChatType)) return;
    if (GetLogic<FriendLogic>().GetFriendData().GetBlockRelationClient(input.OwnerCharGUID).IsValid()) return;

    // Works on a copy, because the text is changed below and the input belongs to the caller.
    const auto chat = std::make_shared<PDChat>();
    chat->CopyFrom(input);
    if (IsFiltered(chat->ChatType) && chat->ShowType != 1) {
        std::string text = chat->GetMsg();
        StringChecker::Instance().CheckAndReplace(CHK_CHAT_CONT, text);
        chat->SetMsg(text);
    }
    // Comes before VoiceLink, which writes the number into the text. The link in turn is built
    // after the filter, so its markup isn't run through it.
    chat->Index = m_CurrentChatIndex++;
    if (!chat->Voice.GetFileID().empty())
        chat->SetMsg(VoiceLink(*chat, GetClientConfig()->VoiceString().value_or("秒")));

    Append(m_ChatListByType[chat->ChatType], chat);
    // With ShowPos 1 a line appears in its channel only.
    if (chat->ShowPos != 1) Append(m_ChatList, chat);
    GetGraphicInterface().OnRecvChatMessage(*chat);
}

void ChatLogic::RemoveMsg(const std::string& msg) {
    const auto isMeant = [&](const base::Shared<const PDChat>& chat) {
        // Compares the stored text, which is the filtered one and for voice includes the link. An
        // empty msg is found in every line that has text.
        return !chat->GetMsg().empty() && chat->GetMsg().find(msg) != std::string::npos;
    };
    for (ChatList& list : m_ChatListByType) std::erase_if(list, isMeant);
    std::erase_if(m_ChatList, isMeant);
}

base::Shared<const PDChat> ChatLogic::GetChat(int32_t index) const {
    const auto findIn = [index](const ChatList& list) -> base::Shared<const PDChat> {
        const auto found = std::ranges::find(list, index, [](const auto& chat) { return chat->Index; });
        return found == list.end() ? nullptr : *found;
    };
    base::Shared<const PDChat> chat = findIn(m_ChatList);
    for (const ChatList& list : m_ChatListByType)
        if (!chat) chat = findIn(list); // busy channels push lines out of the common list, but not of these
    return chat;
}

void ChatLogic::GetChatItem_Request(uint64_t item_id, ReqChatItemCallBack callback_func) {
    if (!callback_func || item_id == INVALID_ID) return;
    const auto cached = std::ranges::find(m_ChatItemBox, item_id, [](const auto& item) { return item->ItemGUID; });
    // Already at hand: the callback runs before this method returns, and nothing is sent.
    if (cached != m_ChatItemBox.end())
        return callback_func(static_cast<uint32_t>(cached - m_ChatItemBox.begin()), *cached);
    // What was asked for over an earlier connection, or without one, isn't answered any more.
    NetHandler& net = GetLogicClient().GetNetHandler();
    const uint32_t connection = net.IsConnected() ? net.GetSocket().GetSocketID() : INVALID_ID;
    // Stores the present connection and compares the former one in a single step. Without this, an
    // entry whose answer got lost would make the next line refuse the item until the lists are
    // emptied.
    if (std::exchange(m_Connection, connection) != connection) m_ChatItemReqList.clear();
    // An item already waited for isn't requested twice; the later callback is dropped.
    if (!m_ChatItemReqList.try_emplace(item_id, std::move(callback_func)).second) return;
    Request<PDGetChatItem> request;
    request->OwnerCharGUID = GetMainPlayer().GetCharGUID();
    request->ItemGUID = item_id;
    SendPacket(std::move(request));
}

// Callbacks are taken out first: they may ask for the same item again.

void ChatLogic::OnGetItemResult_OnResult(const PDGetChatItemResult& input) {
    const auto waiting = m_ChatItemReqList.extract(input.ItemInfo.ItemGUID);
    // An answer that nobody waits for isn't cached.
    if (!waiting) return;
    // Stored before the callback runs, so asking for the same item again from there finds it in
    // the box.
    m_ChatItemBox.push_back(std::make_shared<DItem>(input.ItemInfo));
    waiting.mapped()(static_cast<uint32_t>(m_ChatItemBox.size() - 1), m_ChatItemBox.back());
}

void ChatLogic::OnGetChatItemResult_Error(uint64_t item_guid) {
    const auto waiting = m_ChatItemReqList.extract(item_guid);
    // The item isn't cached as missing, so a later request asks the server again.
    if (waiting) waiting.mapped()(INVALID_ID, nullptr);
}

// The pointer isn't an owning one: it can go stale when HeartBeat empties the box.
const DItem* ChatLogic::GetChatItemByIndex(uint32_t box_idx) const {
    return box_idx < m_ChatItemBox.size() ? m_ChatItemBox[box_idx].get() : nullptr;
}

} // namespace ClientLogic
