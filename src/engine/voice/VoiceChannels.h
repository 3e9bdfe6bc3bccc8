#pragma once

#include "engine/voice/VoiceService.h"

#include <map>

namespace engine {

/// The service for live voice. Nobody is heard here, so all that it is told is kept as values.
class VoiceChannels {
public:
    enum class Role { Listener = 3, Host = 5 };
    struct Settings {
        bool usesMobileNetwork = false, isPaused = false;
        bool isMicrophoneMute = true, isSpeakerMute = true, holdsMicrophone = true;
        bool releasesMicrophoneWhenMute = false, leavesCallModeForHeadset = false;
        std::uint32_t volume = 100;
        int musicVolume = 100;
    };
    struct OtherUser {
        bool isMicrophoneMute = false, isSpeakerMute = false, isHeard = true;
    };
    struct Music {
        std::string path;
        bool loops = false;
    };
    struct Channel {
        std::string user;
        Role role;
        std::vector<std::string> messages; // that were sent there
        std::map<std::string, int> kicked; // users, and for how long
    };
    using Text = const std::string&;

    static VoiceChannels& Get();

    VoiceResult Init(Text appKey, Text appSecret, int region, Text regionName);
    /// Everything is as before the start.
    VoiceResult UnInit();
    /// Leaves the channel before, and speaks to this one. Over a mobile network only where that is allowed.
    VoiceResult JoinChannelSingleMode(Text user, Text channel, Role role, bool checksRoom);
    VoiceResult LeaveChannel(Text channel);
    VoiceResult LeaveAllChannels();
    // In a channel that the user has joined.
    VoiceResult SpeakToChannel(Text channel);
    VoiceResult KickOtherFromChannel(Text user, Text channel, int time);
    VoiceResult SendMessage(Text channel, Text text);

    const std::map<std::string, Channel>& Joined() const { return channels_; }
    const std::string& SpokenTo() const { return spokenTo_; }

    Settings settings;
    std::map<std::string, OtherUser> others;
    std::optional<Music> music;

private:
    bool isStarted_ = false;
    std::map<std::string, Channel> channels_;
    std::string spokenTo_;
};

} // namespace engine
