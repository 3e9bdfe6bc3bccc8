/*
 * Answers live voice calls from values held in memory. Joining puts the channel into the map, and
 * speaking, kicking and sending then look it up there. A join replaces the whole map, so at most
 * one channel is held at a time. Init has to come before a join, which otherwise gives NotStarted.
 */
#include "engine/voice/VoiceChannels.h"

#include "base/Statics.h"
#include "engine/device/Application.h"

namespace engine {

using enum VoiceResult;

VoiceChannels& VoiceChannels::Get() {
    static base::StaticSlot<VoiceChannels, base::ResetStage::Engine> slot;
    return slot.Get();
}

VoiceResult VoiceChannels::Init(Text appKey, Text appSecret, int /*region*/, Text /*regionName*/) {
    if (appKey.empty() || appSecret.empty()) return InvalidArgument;
    isStarted_ = true;
    return Success;
}

// A fresh object takes the place of this one, so settings, others and music are reset along with
// the channels. The result comes from the old object, hence a second call gives NotStarted.
VoiceResult VoiceChannels::UnInit() { return std::exchange(*this, {}).isStarted_ ? Success : NotStarted; }

VoiceResult VoiceChannels::JoinChannelSingleMode(Text user, Text channel, Role role, bool checksRoom) {
    if (!isStarted_) return NotStarted;
    if (user.empty() || channel.empty()) return InvalidArgument;
    const bool isMobile = Application::Get().reachability == Reachability::Carrier;
    if (!voice::IsOnline() || (isMobile && !settings.usesMobileNetwork)) return NoNetwork;
    // With checksRoom the channel must be the joined one already, so this has to look before the
    // map is replaced.
    if (checksRoom && !channels_.contains(channel)) return NotFound;
    channels_ = {{channel, {user, role}}};
    return SpeakToChannel(channel);
}

VoiceResult VoiceChannels::LeaveChannel(Text channel) {
    if (!isStarted_) return NotStarted;
    if (spokenTo_ == channel) spokenTo_.clear();
    return channels_.erase(channel) != 0 ? Success : NotFound;
}

VoiceResult VoiceChannels::LeaveAllChannels() {
    // Clears even before the start; just the result differs.
    channels_.clear();
    spokenTo_.clear();
    return isStarted_ ? Success : NotStarted;
}

VoiceResult VoiceChannels::SpeakToChannel(Text channel) {
    if (!channels_.contains(channel)) return NotFound;
    spokenTo_ = channel;
    return Success;
}

VoiceResult VoiceChannels::KickOtherFromChannel(Text user, Text channel, int time) {
    if (!channels_.contains(channel)) return NotFound;
    channels_.at(channel).kicked[user] = time;
    return Success;
}

VoiceResult VoiceChannels::SendMessage(Text channel, Text text) {
    if (!channels_.contains(channel)) return NotFound;
    channels_.at(channel).messages.push_back(text);
    return Success;
}

} // namespace engine
