/*
 * Registers the voice functions of the scripts' ChatInterface module and passes them on to three
 * services: a recorder for clips, a messaging service for audio messages and chat rooms, and a
 * service for live channels. Clips from StartRecord are uploaded and fetched by file id through
 * the recorder, while SendAudioMessage and StartPlayAudio use the messaging service and name files
 * by number. An audio message must begin with SendAudioMessage, since StopAudioMessage takes its
 * id and length from the state which that call leaves behind. Rooms and channels keep no state
 * here.
 */
#include "api/social/SocialFacades.h"
#include "base/Statics.h"
#include "common/framework/Man.h"
#include "engine/device/Application.h"
#include "engine/voice/VoiceChannels.h"
#include "engine/voice/VoiceMessaging.h"
#include "logic/support/Debug.h"
#include "media/sound/MediaManager.h"
#include "platform/VoiceMessageSdk.h"

// The voice of the chat: recorded messages by way of either service, rooms for text and gifts, and live channels.

namespace LuaInterfaces::Facade {

namespace {

using engine::VoiceChannels, engine::VoiceMessaging, engine::VoiceResult;
using Text = const std::string&;

constexpr int DownloadFailed = 999, AudioPlayed = 1; // what scripts are told

struct VoiceState {
    uint64_t m_iRequestID = 0; // of the last audio message
    uint32_t m_RecordTime = 0; // when it began
    uint32_t m_Tick = 0;       // of the last line of the profiler
    // Goes up in StopPlayAudio, not in StopAudioMessage. StartPlayAudio keeps a copy, and a copy
    // that no longer matches means that playing was stopped while the file was still on its way.
    int stops = 0;             // how often audio messages were stopped
};
base::StaticSlot<VoiceState, base::ResetStage::Scripts> voice;

VoiceMessageSdk& Recorder() { return *VoiceMessageSdk::Instance(); }
VoiceMessaging& Messaging() { return VoiceMessaging::Get(); }
VoiceChannels& Channels() { return VoiceChannels::Get(); }

/// The microphone mustn't hear the game.
void MuteMedia(bool is_mute) {
    if (MediaManager* media = Man::Media()) media->Mute(is_mute);
}

// Playing hangs on the download: its callback starts PlayReocrdedFile. The script function is
// captured by copy in both lambdas, because they may run after StartPlay has returned.
void StartPlay(Text file_id, LuaFunction lua_func) {
    // Without a function to tell, nothing is downloaded or played.
    if (!lua_func) return;
    Recorder().DownloadFile(file_id, [lua_func](bool isThere, Text) {
        if (!isThere) return lua_func.Call(DownloadFailed, false);
        Recorder().PlayReocrdedFile([lua_func](engine::VoiceCompletion code) { lua_func.Call(code, true); });
    });
}

void BindRecordings(script::Module& facade) {
    facade
        .Function("VoiceInit", [](Text url, Text app_id, Text app_key,
                                  bool is_log) { Recorder().Init(url, app_id, app_key, is_log); })
        .Function("StartRecord",
                  [] {
                      // Muted before the recorder starts, so that the beginning of the recording
                      // is free of game sound.
                      MuteMedia(true);
                      Recorder().StartRecord();
                  })
        .Function("StopRecord",
                  [] {
                      MuteMedia(false);
                      Recorder().StopRecord();
                  })
        .Function("GetRecordTime", [] { return Recorder().GetRecordTime(); })
        .Function("GetRecordLength", [] { return Recorder().GetFileParam().seconds; })
        .Function("UploadRecordedFile",
                  [](LuaFunction lua_func) {
                      // Without a function to take the file id the upload isn't started, as nobody
                      // would learn the id. The second value for the script is an empty text.
                      if (lua_func)
                          Recorder().UploadRecordedFile([lua_func](Text file_id) { lua_func.Call(file_id, ""); });
                  })
        .Function("StartPlay", &StartPlay)
        .Function("StopPlay",
                  [] {
                      MuteMedia(false);
                      // Downloads go first: one that finished in between would start
                      // PlayReocrdedFile after the player had been told to stop.
                      Recorder().StopDownloads();
                      Recorder().StopPlayFile();
                  })
        .Function("SetSpeakerVolume", [](int vol) { Recorder().SetSpeakerVolume(vol); })
        .Function("SetMicVolume", [](int vol) { Recorder().SetMicVolume(vol); })
        .Function("EnableSpeakerOn", [](bool is_enable) { Recorder().EnableSpeakerOn(is_enable); });
}

void SendAudioMessage(Text reciverID) {
    MuteMedia(true);
    VoiceState& state = voice.Get();
    state.m_RecordTime = TimeAPI::GetTick();
    Messaging().SendAudioMessage(reciverID, VoiceMessaging::ChatType::Room, state.m_iRequestID);
    Debug::Log("SendAudioMessage: ", state.m_iRequestID);
}

/// The chat tells of it only when there is a recording to be had.
void StopAudioMessage(uint8_t channel) {
    MuteMedia(false);
    const VoiceState& state = voice.Get();
    const VoiceResult result = Messaging().StopAudioMessage("");
    // The length is the difference of two ticks: begun at 5000 and stopped at 8200 gives 3200.
    // After another result nothing is sent to the chat, though the game is heard again in either
    // case.
    if (result == VoiceResult::Success)
        SendVoice(channel, "", std::to_string(state.m_iRequestID), TimeAPI::GetTick() - state.m_RecordTime, INVALID_ID);
    Debug::Log("StopAudioMessage: ", static_cast<int>(result));
}

// Id 12 gives the cache folder followed by /VoiceIMAudioCache/12.wav. It only builds the text and
// looks at no file; StartPlayAudio downloads to this same path.
std::string GetUniqAudioPath(Text RequestID) {
    return engine::Application::Get().cacheFolder.string() + "/VoiceIMAudioCache/" + RequestID + ".wav";
}

void StartPlayAudio(Text file_id, LuaFunction lua_func) {
    const auto id = base::ParseUInt64(file_id); // it comes from another player, and names a file
    // Text that isn't a number ends the call without telling the script.
    if (!id) return;
    // The path is built from the parsed number, not from the text received, so the name holds
    // nothing but digits before .wav.
    const std::string path = GetUniqAudioPath(std::to_string(*id));
    Debug::Log("StartPlayAudio: ", path);
    // The count of stops is captured as it is now. Taken at 3, and raised to 4 by StopPlayAudio
    // during the download, it differs on arrival and the callback returns.
    Messaging().DownloadAudioFile(*id, path, [path, lua_func, stops = voice.Get().stops](VoiceResult result) {
        // A stopped message is neither played nor reported to the script, whether its download
        // succeeded or not, which is why this test precedes the one for failure.
        if (voice.Get().stops != stops) return;
        if (result != VoiceResult::Success) return lua_func.Call(DownloadFailed, false);
        Messaging().PlayAudio(path, 1, [lua_func](VoiceResult) { lua_func.Call(AudioPlayed, true); });
    });
}

void ProfilerLog(Text name) {
    const uint32_t now = TimeAPI::GetTick();
    // Prints the ticks since the previous call and sets the new mark in the same step: 1000 and
    // then 1250 prints 250. The first call prints the tick itself, since the mark begins at 0.
    // Unsigned subtraction stays right when the counter wraps: from 4294967290 to 10 gives 16.
    Debug::Log("PROFILER_LOG:", name, ":", now - std::exchange(voice.Get().m_Tick, now));
}

void BindAudioMessages(script::Module& facade) {
    facade.Function("SendAudioMessage", &SendAudioMessage)
        .Function("StopAudioMessage", &StopAudioMessage)
        .Function("CancleAudioMessage",
                  [] {
                      MuteMedia(false);
                      // The cancelling happens inside the argument of the log call, so dropping
                      // this line as mere logging would also drop the cancel.
                      Debug::Log("CancleAudioMessage: ", static_cast<int>(Messaging().CancelAudioMessage()));
                  })
        .Function("GetUniqAudioPath", &GetUniqAudioPath,
                  [](uint64_t id) { return GetUniqAudioPath(std::to_string(id)); })
        .Function("StartPlayAudio", &StartPlayAudio)
        .Function("StopPlayAudio",
                  [] {
                      MuteMedia(false);
                      ++voice.Get().stops;
                      Debug::Log("StopPlayAudio: ", static_cast<int>(Messaging().StopPlayAudio()));
                  })
        .Function("MuteMedia", &MuteMedia)
        .Function("ProfilerLog", &ProfilerLog);
}

void SendGift(Text dj_id, Text room_id, int gift_id, int gift_num, LuaTable table) {
    // Stays empty when the script passes no table, so the gift goes out without a sender rather
    // than with blank names.
    std::optional<engine::GiftSender> sender;
    if (table)
        sender = {table.GetString("PlayerName"), table.GetString("ServerID"), table.GetString("ServerName"),
                  IntAt(table, "PlayerLevel"), IntAt(table, "VipLevel")};
    Messaging().SendGift(dj_id, room_id, gift_id, gift_num, sender);
}

// The functions that take told call it with the service's return value before they return, and
// don't keep it. The two filter functions run Filter separately, so asking for both level and text
// filters the message twice.
void BindRooms(script::Module& facade) {
    facade
        .Function("VoiceLive_IMInit",
                  [](Text app_key, Text app_secret) { return Messaging().Init(app_key, app_secret, 0); })
        .Function("VoiceLive_UserLogin", [](Text user_id, Text password,
                                            LuaFunction told) { told.Call(Messaging().Login(user_id, password, "")); })
        .Function("VoiceLive_UserLogOut", [](LuaFunction told) { told.Call(Messaging().Logout()); })
        .Function("VoiceLive_JoinChatRoom",
                  [](Text room, LuaFunction told) { told.Call(Messaging().JoinChatRoom(room)); })
        .Function("VoiceLive_LeaveChatRoom",
                  [](Text room, LuaFunction told) { told.Call(Messaging().LeaveChatRoom(room)); })
        .Function("VoiceLive_SendTextMessage",
                  [](Text room_id, Text msg, Text attach_param) {
                      Messaging().SendTextMessage(room_id, VoiceMessaging::ChatType::Room, msg, attach_param);
                  })
        .Function("VoiceLive_SendGift", &SendGift)
        .Function("VoiceLive_BlockUser", [](Text user_id, bool is_block) { Messaging().BlockUser(user_id, is_block); })
        .Function("VoiceLive_UnBlockAllUser", [] { Messaging().UnBlockAllUser(); })
        .Function("VoiceLive_GetFilterTextLevel", [](Text message) { return Messaging().Filter(message).level; })
        .Function("VoiceLive_GetFilterText", [](Text message) { return Messaging().Filter(message).text; })
        .Function("VoiceLive_GetRoomMemberCount", [](Text room_id) { Messaging().GetRoomMemberCount(room_id); })
        .Function("VoiceLive_OnPause", [](bool pauseReceiveMessage) { Messaging().OnPause(pauseReceiveMessage); })
        .Function("VoiceLive_OnResume", [] { Messaging().OnResume(); });
}

// The role is a template argument so that each role yields a plain function that can be registered
// by address; scripts choose it by the name they call.
template<VoiceChannels::Role Role>
void JoinChannel(Text user_id, Text room_id, LuaFunction told) {
    told.Call(Channels().JoinChannelSingleMode(user_id, room_id, Role, false));
}
// The setting is a pointer to a member, fixed at compile time: the setter for volume, called with
// 50, stores 50 without checking its range. Value has to be spelled out at registration, because
// the address alone gives nothing to deduce it from.
template<auto Setting, class Value>
void SetChannels(Value value) {
    Channels().settings.*Setting = value;
}
template<auto Setting>
auto GetChannels() {
    return Channels().settings.*Setting;
}

void BindChannels(script::Module& facade) {
    using Settings = VoiceChannels::Settings;
    // Paired names work on one flag: PauseChannel and ResumeChannel set isPaused to true and
    // false, ReleaseMicSync and ResumeMicSync set holdsMicrophone to false and true. Calls about
    // one other player address others by user id instead of the shared settings.
    facade
        .Function("VoiceLive_Init",
                  [](Text app_key, Text app_secret) { return Channels().Init(app_key, app_secret, 0, ""); })
        .Function("VoiceLive_UnInit", [](LuaFunction told) { told.Call(Channels().UnInit()); })
        .Function("VoiceLive_JoinChannelSingleMode", &JoinChannel<VoiceChannels::Role::Listener>)
        .Function("VoiceLive_JoinChannelSingleModeHost", &JoinChannel<VoiceChannels::Role::Host>)
        .Function("VoiceLive_SpeakToChannel", [](Text channel) { Channels().SpeakToChannel(channel); })
        .Function("VoiceLive_LeaveChannelMultiMode",
                  [](Text room, LuaFunction told) { told.Call(Channels().LeaveChannel(room)); })
        .Function("VoiceLive_LeaveAllChannel", [](LuaFunction told) { told.Call(Channels().LeaveAllChannels()); })
        .Function(
            "VoiceLive_KickOtherFromChannel",
            [](Text user, Text channel, int lastTime) { Channels().KickOtherFromChannel(user, channel, lastTime); })
        .Function("VoiceLive_SendMessage", [](Text room_id, Text msg) { Channels().SendMessage(room_id, msg); })
        .Function("VoiceLive_PlayMusic",
                  [](Text filePath, bool is_loop) {
                      Channels().music = {filePath, is_loop};
                  })
        .Function("VoiceLive_StopPlayMusic", [] { Channels().music.reset(); })
        .Function("VoiceLive_PauseChannel", [] { Channels().settings.isPaused = true; })
        .Function("VoiceLive_ResumeChannel", [] { Channels().settings.isPaused = false; })
        .Function("VoiceLive_ReleaseMicSync", [] { Channels().settings.holdsMicrophone = false; })
        .Function("VoiceLive_ResumeMicSync", [] { Channels().settings.holdsMicrophone = true; })
        .Function("VoiceLive_SetOtherMicMute",
                  [](Text user, bool mute) { Channels().others[user].isMicrophoneMute = mute; })
        .Function("VoiceLive_SetOtherSpeakerMute",
                  [](Text user, bool mute) { Channels().others[user].isSpeakerMute = mute; })
        .Function("VoiceLive_SetListenOtherVoice", [](Text user, bool isOn) { Channels().others[user].isHeard = isOn; })
        .Function("VoiceLive_SetUseMobileNetworkEnabled", &SetChannels<&Settings::usesMobileNetwork, bool>)
        .Function("VoiceLive_GetUseMobileNetworkEnabled", &GetChannels<&Settings::usesMobileNetwork>)
        .Function("VoiceLive_SetBackgroundMusicVolume", &SetChannels<&Settings::musicVolume, int>)
        .Function("VoiceLive_SetMicrophoneMute", &SetChannels<&Settings::isMicrophoneMute, bool>)
        .Function("VoiceLive_GetMicrophoneMute", &GetChannels<&Settings::isMicrophoneMute>)
        .Function("VoiceLive_SetSpeakerMute", &SetChannels<&Settings::isSpeakerMute, bool>)
        .Function("VoiceLive_GetSpeakerMute", &GetChannels<&Settings::isSpeakerMute>)
        .Function("VoiceLive_SetReleaseMicWhenMute", &SetChannels<&Settings::releasesMicrophoneWhenMute, bool>)
        .Function("VoiceLive_SetExitCommModeWhenHeadsetPlugin", &SetChannels<&Settings::leavesCallModeForHeadset, bool>)
        .Function("VoiceLive_SetVolume", &SetChannels<&Settings::volume, uint32_t>)
        .Function("VoiceLive_GetVolume", &GetChannels<&Settings::volume>);
}

} // namespace

void BindChatVoice(script::State& state) {
    script::Module facade = state.GetModule("LuaInterfaces.ChatInterface");
    BindRecordings(facade);
    BindAudioMessages(facade);
    BindRooms(facade);
    BindChannels(facade);
}

} // namespace LuaInterfaces::Facade
