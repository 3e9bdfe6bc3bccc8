/*
 * Plays an instant message service within the process. Calls that need a login ask Readiness
 * first, change the rooms or the sent messages at once and return their result. What the listener
 * or a Done callback hears goes through the outbox and comes in the Deliver stage of a frame. An
 * audio message goes from SendAudioMessage, which gives its id, to StopAudioMessage, which sends
 * it, and is then fetched by that id.
 */
#include "engine/voice/VoiceMessaging.h"

#include "base/Clock.h"
#include "base/Statics.h"
#include "base/Text.h"
#include "engine/core/Frame.h"

namespace engine {

using enum VoiceResult;

VoiceMessaging& VoiceMessaging::Get() {
    static base::StaticSlot<VoiceMessaging, base::ResetStage::Engine> slot;
    return slot.Get();
}

// Joining the frame here makes the deliveries run by themselves, whereas VoiceRecordings has to be
// polled.
VoiceMessaging::VoiceMessaging() { Frame::Join(FrameStage::Deliver, {this, &VoiceMessaging::Deliver}); }

// The inbox is posted before the outbox delivers, so its messages arrive in this same frame, after
// the notices that were already waiting. While messages are held they stay in the inbox, but other
// notices still go out.
void VoiceMessaging::Deliver() {
    if (!holdsMessages_)
        for (const InstantMessage& message : std::exchange(inbox_, {}))
            Tell([message](MessagingListener& listener) { listener.OnRecvMessage(message); });
    outbox_.Deliver();
}

// The listener is looked up at delivery, not here: one set in between hears the notice, and
// without one it is dropped. Notices outlive the call that made them, so they must capture their
// texts by value.
void VoiceMessaging::Tell(std::function<void(MessagingListener&)> notice) {
    outbox_.Post([this, notice = std::move(notice)] {
        if (listener_) notice(*listener_);
    });
}

// The first obstacle in this order is the one reported. Logout relies on the user being checked
// before the network.
VoiceResult VoiceMessaging::Readiness() const {
    if (!isStarted_) return NotStarted;
    if (user_.empty()) return NotLoggedIn;
    return voice::IsOnline() ? Success : NoNetwork;
}

VoiceResult VoiceMessaging::Init(Text appKey, Text appSecret, int /*zone*/) {
    if (appKey.empty() || appSecret.empty()) return InvalidArgument;
    isStarted_ = true;
    return Success;
}

VoiceResult VoiceMessaging::Login(Text user, Text /*password*/, Text /*token*/) {
    if (!isStarted_) return NotStarted;
    if (user.empty()) return InvalidArgument;
    if (!voice::IsOnline()) return NoNetwork;
    user_ = user;
    Tell([user](MessagingListener& listener) { listener.OnLogin(Success, user); });
    return Success;
}

VoiceResult VoiceMessaging::Logout() {
    // Without a user Readiness can't be Success here: it gives NotStarted or NotLoggedIn. Logging
    // out needs no network. Blocked users and the audio already sent outlast the login.
    if (user_.empty()) return Readiness();
    user_.clear();
    rooms_.clear();
    recording_.reset();
    Tell(&MessagingListener::OnLogout);
    return Success;
}

VoiceResult VoiceMessaging::JoinChatRoom(Text room) {
    if (Readiness() != Success) return Readiness();
    rooms_.insert(room);
    Tell([room](MessagingListener& listener) { listener.OnJoinRoom(Success, room); });
    return Success;
}

VoiceResult VoiceMessaging::LeaveChatRoom(Text room) {
    if (Readiness() != Success) return Readiness();
    if (rooms_.erase(room) == 0) return NotFound;
    Tell([room](MessagingListener& listener) { listener.OnLeaveRoom(Success, room); });
    return Success;
}

void VoiceMessaging::GetRoomMemberCount(Text room) {
    const VoiceResult result = Readiness();
    // The user counts as one more member: 4 others and a joined user give 5. A room that wasn't
    // joined can be asked for too, and an unknown one gets an entry of 0.
    const std::uint32_t count = result == Success ? otherMembers[room] + rooms_.contains(room) : 0;
    Tell([=](MessagingListener& listener) { listener.OnGetRoomMemberCount(result, room, count); });
}

VoiceResult VoiceMessaging::Send(InstantMessage message, ChatType type) {
    if (Readiness() != Success) return Readiness();
    // A private receiver isn't checked at all.
    if (type == ChatType::Room && !rooms_.contains(message.receiver)) return NotFound;
    message.sender = user_;
    sent.push_back(std::move(message));
    return Success;
}

VoiceResult VoiceMessaging::SendTextMessage(Text receiver, ChatType type, Text content, Text attachParam) {
    return Send({.receiver = receiver, .content = content, .attachParam = attachParam}, type);
}

VoiceResult VoiceMessaging::SendGift(Text anchor, Text room, int giftId, int giftCount,
                                     const std::optional<GiftSender>& sender) {
    return Send({.type = InstantMessage::Type::Gift,
                 .receiver = room,
                 .anchor = anchor,
                 .giftId = giftId,
                 .giftCount = giftCount,
                 .giftSender = sender},
                ChatType::Room);
}

void VoiceMessaging::BlockUser(Text user, bool isBlocked) {
    if (isBlocked)
        blocked_.insert(user);
    else
        blocked_.erase(user);
}

void VoiceMessaging::Receive(InstantMessage message) {
    // Blocking is decided on arrival, so a message already in the inbox still comes when its
    // sender is blocked later.
    if (!blocked_.contains(message.sender)) inbox_.push_back(std::move(message));
}

VoiceMessaging::Filtered VoiceMessaging::Filter(Text text) const {
    std::string masked = text;
    for (const std::string& word : filteredWords) masked = base::Replace(masked, word, "***");
    // The comparison becomes the level: 1 when any word was masked, otherwise 0.
    return {masked, masked != text};
}

VoiceResult VoiceMessaging::SendAudioMessage(Text receiver, ChatType type, std::uint64_t& requestId) {
    if (Readiness() != Success) return Readiness();
    if (type == ChatType::Room && !rooms_.contains(receiver)) return NotFound;
    // Counted up before use, so the first id is 1. When the call fails, requestId keeps the
    // caller's value.
    requestId = ++lastRequestId_;
    // A recording still running is replaced without being sent, and its id will find no audio.
    recording_ = {
        {.type = InstantMessage::Type::Voice, .receiver = receiver}, requestId, base::Clock::SteadyMilliseconds()};
    return Success;
}

VoiceResult VoiceMessaging::StopAudioMessage(Text extra) {
    // Taken out before sending, so the recording is over even when Send fails, and a second stop
    // gives NotFound.
    std::optional<Recording> recording = std::exchange(recording_, std::nullopt);
    if (!recording) return NotFound;
    recording->message.attachParam = extra;
    // Private passes by the room check in Send, so the message goes out even if the user has left
    // the room while recording.
    const VoiceResult result = Send(recording->message, ChatType::Private); // its room was checked at the start
    // Audio is kept just for a message that was sent. A stop 1500 ms after the start stores 3000
    // bytes.
    if (result == Success) audio_[recording->id] = voice::Silence(base::Clock::SteadyMilliseconds() - recording->start);
    return result;
}

VoiceResult VoiceMessaging::CancelAudioMessage() {
    return std::exchange(recording_, std::nullopt) ? Success : NotFound;
}

void VoiceMessaging::DownloadAudioFile(std::uint64_t requestId, const base::Path& path, Done done) {
    const auto found = audio_.find(requestId);
    VoiceResult result = Readiness();
    // The file is written inside this condition, and only when the service is ready and the id is
    // known. An unknown id and a failed write both give NotFound.
    if (result == Success && (found == audio_.end() || !base::WriteFile(path, found->second))) result = NotFound;
    outbox_.Post([=] { done(result); });
}

void VoiceMessaging::PlayAudio(const base::Path& path, float /*volume*/, Done done) {
    const auto length = voice::LengthOf(path);
    // An unreadable file plays for 0 ms, so its failure is told by the next delivery and not
    // inside this call.
    outbox_.Play(length.value_or(0), [=] { done(length ? Success : NotFound); });
}

} // namespace engine
