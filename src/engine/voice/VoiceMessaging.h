#pragma once

#include "base/Tracked.h"
#include "engine/voice/VoiceService.h"

#include <map>
#include <set>

namespace engine {

struct GiftSender {
    std::string nickName, serverArea, location;
    int level = 0, vipLevel = 0;
};

struct InstantMessage {
    enum class Type { Text = 1, Custom = 2, Image = 4, Voice = 5, Gift = 8 };
    Type type = Type::Text;
    std::string sender, receiver;
    std::string content, attachParam; // of a text
    std::string anchor;               // who gets a gift
    int giftId = 0, giftCount = 0;
    std::optional<GiftSender> giftSender;
};

/// What the messaging service tells, at the start of a frame.
class MessagingListener {
public:
    using Text = const std::string&;

    virtual base::Life Life() const = 0;
    virtual void OnLogin(VoiceResult, Text /*user*/) {}
    virtual void OnLogout() {}
    virtual void OnRecvMessage(const InstantMessage&) {}
    virtual void OnJoinRoom(VoiceResult, Text /*room*/) {}
    virtual void OnLeaveRoom(VoiceResult, Text /*room*/) {}
    virtual void OnGetRoomMemberCount(VoiceResult, Text /*room*/, std::uint32_t /*count*/) {}

protected:
    ~MessagingListener() = default;
};

/// The service for instant messages: rooms with text and gifts, and audio messages that are fetched by their id.
class VoiceMessaging {
public:
    enum class ChatType { Private = 1, Room = 2 };
    struct Filtered {
        std::string text;
        int level = 0; // 0: nothing was masked
    };
    using Text = const std::string&;
    using Done = std::function<void(VoiceResult)>;

    static VoiceMessaging& Get();
    VoiceMessaging();
    void SetListener(base::Ref<MessagingListener> listener) { listener_ = listener; }

    VoiceResult Init(Text appKey, Text appSecret, int zone);
    VoiceResult Login(Text user, Text password, Text token);
    VoiceResult Logout();
    /// While the program is in the background. What comes meanwhile may be held back until it returns.
    void OnPause(bool holdsMessages) { holdsMessages_ = holdsMessages; }
    void OnResume() { holdsMessages_ = false; }

    VoiceResult JoinChatRoom(Text room);
    VoiceResult LeaveChatRoom(Text room);
    void GetRoomMemberCount(Text room);
    VoiceResult SendTextMessage(Text receiver, ChatType type, Text content, Text attachParam);
    VoiceResult SendGift(Text anchor, Text room, int giftId, int giftCount, const std::optional<GiftSender>& sender);
    void BlockUser(Text user, bool isBlocked);
    void UnBlockAllUser() { blocked_.clear(); }
    Filtered Filter(Text text) const;

    /// Begins to record. The id names the message from then on.
    VoiceResult SendAudioMessage(Text receiver, ChatType type, std::uint64_t& requestId);
    /// Ends the recording and sends it.
    VoiceResult StopAudioMessage(Text extra);
    VoiceResult CancelAudioMessage();
    void DownloadAudioFile(std::uint64_t requestId, const base::Path& path, Done done);
    void PlayAudio(const base::Path& path, float volume, Done done);
    VoiceResult StopPlayAudio() { return outbox_.StopPlaying() ? VoiceResult::Success : VoiceResult::NotFound; }

    // The other side.
    /// Arrives unless its sender is blocked.
    void Receive(InstantMessage message);
    std::vector<InstantMessage> sent;
    std::map<std::string, std::uint32_t> otherMembers; // by room
    std::vector<std::string> filteredWords;

private:
    struct Recording {
        InstantMessage message;
        std::uint64_t id;
        std::int64_t start;
    };

    VoiceResult Readiness() const;
    VoiceResult Send(InstantMessage message, ChatType type);
    void Tell(std::function<void(MessagingListener&)> notice);
    void Deliver();

    voice::Outbox outbox_;
    base::Ref<MessagingListener> listener_;
    bool isStarted_ = false, holdsMessages_ = false;
    std::string user_; // empty while nobody is logged in
    std::set<std::string> rooms_, blocked_;
    std::vector<InstantMessage> inbox_;
    std::optional<Recording> recording_;
    std::uint64_t lastRequestId_ = 0;
    std::map<std::uint64_t, std::string> audio_;
};

} // namespace engine
