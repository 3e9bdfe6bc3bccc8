/*
 * Boots the application with a small Lua script and checks recording, playing, chat rooms and live
 * channels through the chat interface. Callbacks and three registered events write into one log in
 * the scripts, which After returns once time has been moved on and a few frames have run. The
 * clock is set by hand, so recordings and playback last exactly as long as a test says. Service
 * objects of the engine are also used directly, to bring in messages or to look at what the
 * scripts have set.
 */
#include "app/boot/BootTest.h"
#include "base/Clock.h"
#include "engine/voice/VoiceChannels.h"
#include "engine/voice/VoiceMessaging.h"
#include "engine/voice/VoiceRecordings.h"

using engine::InstantMessage;
using engine::VoiceMessaging;

namespace {

/// `Told` notes its arguments in the scripts' log.
class VoiceTest : public BootTest {
protected:
    // The cache folder and the script bundle must be in place before Boot, which loads them. The
    // clock stops only after that, at its current values, so that time doesn't jump for what has
    // already started.
    void SetUp() override {
        engine::Application::Get().cacheFolder = root / "private/Cache";
        Write("package/Android/AssetBundles/Lua/Lua.vexa3d", BundleOf({{"Main.lua.bytes", R"(
            Log, Chat = '', LuaInterfaces.ChatInterface
            function Told(...)
                for _, value in ipairs({...}) do Log = Log .. tostring(value) .. '|' end
            end
            local function Hear()
                local arguments = __UI_EVENTS_ARG_TABLE[__UI_EVENTS_ARG_TABLE.arg_list_index]
                Told(unpack(arguments, 1, arguments.tab_num))
            end
            function Main() for _, event in ipairs({12, 419, 422}) do RegisterEvent(event, Hear) end end)"}}));
        ASSERT_TRUE(Boot());
        base::Clock::SetManual(base::Clock::SteadyMilliseconds(), base::Clock::UtcMilliseconds());
    }
    // The clock is shared by the whole process, so it has to run by itself again before other
    // tests use it.
    void TearDown() override { base::Clock::SetAutomatic(); }
    /// What the scripts are told when they do that, and so much time passes.
    static std::string After(const std::string& text, int milliseconds = 0) {
        // The text runs before time moves on, so a recording begun in it lasts the given
        // milliseconds, while a value read in it belongs to the moment before.
        Script(text);
        base::Clock::Advance(milliseconds);
        // Three frames without time of their own let results that pass through more than one frame
        // reach the log.
        for (int i = 0; i < 3; ++i) engine::Frame::Step(0);
        return Heard();
    }
};

} // namespace

// One recording goes the whole way. The id from the upload is kept in the script global file,
// which the later playback needs.
TEST_F(VoiceTest, AMessageIsRecordedUploadedFetchedAndPlayed) {
    EXPECT_EQ(After("Chat.StartRecord() Chat.StopRecord() Chat.UploadRecordedFile(Told)"), "") << "before the start";
    After("Chat.VoiceInit('server', 'id', 'key', false)");
    // The time is read right at the start and is 0; the 2500 ms pass afterwards.
    EXPECT_EQ(After("Chat.StartRecord() Told(Chat.GetRecordTime())", 2500), "0|");
    // GetRecordTime gives milliseconds and GetRecordLength seconds.
    EXPECT_EQ(After("Chat.StopRecord() Told(Chat.GetRecordTime(), Chat.GetRecordLength())"), "2500|2.5|");
    After("Chat.UploadRecordedFile(function(id) file = id end)");
    // Nothing is told when playing starts. The callback comes at the end, after the full 2500 ms,
    // or at once with false if the file can't be fetched.
    EXPECT_EQ(After("Chat.StartPlay(file, Told)"), "");
    EXPECT_EQ(After("", 2500), "21|true|");
    EXPECT_EQ(After("Chat.StartPlay('unknown', Told)"), "999|false|");
    // Uploading the same recording twice answers both callbacks in order.
    EXPECT_EQ(After("for i = 1, 2 do Chat.UploadRecordedFile(function() Told(i) end) end"), "1|2|");

    // Without a network the callbacks are not called at all, so a script must not wait for them.
    engine::Application::Get().reachability = engine::Reachability::None;
    EXPECT_EQ(After("Chat.UploadRecordedFile(Told)"), "");
    EXPECT_EQ(After("Chat.StartPlayAudio('../1', Told)"), "");
}

TEST_F(VoiceTest, AMessageThatIsStoppedWhileItLoadsStaysSilent) {
    // Both kinds of recording run over the same 2000 ms, so the audio message '1' and the file
    // have equal length and can share the checks below.
    After("Chat.VoiceInit('server', 'id', 'key', false) Chat.VoiceLive_IMInit('key', 'secret') "
          "Chat.VoiceLive_UserLogin('me', 'password', nil) Chat.VoiceLive_JoinChatRoom('room', nil) "
          "Chat.SendAudioMessage('room') Chat.StartRecord()",
          2000);
    After("Chat.StopAudioMessage(1) Chat.StopRecord() Chat.UploadRecordedFile(function(id) file = id end)");
    // Joins what is told at once with what is told over the length of the message, so a late
    // callback can't go unnoticed.
    const auto during = [](const std::string& text) { // the message, which lasts two seconds
        const std::string atOnce = After(text);
        return atOnce + After("", 2000);
    };
    // Runs the same checks on StartPlay and StopPlay with the uploaded file and on StartPlayAudio
    // and StopPlayAudio with message '1'.
    for (const std::string way : {"", "Audio"}) {
        SCOPED_TRACE(way);
        Script("message = '" + way + "' == '' and file or '1' start, stop = Chat.StartPlay" + way + ", Chat.StopPlay" +
               way);
        EXPECT_EQ(during("start(message, Told) stop()"), "");
        EXPECT_EQ(After("start('404', Told) stop()"), "") << "nor is he told that it failed";
        const std::string end = way.empty() ? "21|true|" : "1|true|";
        for (const char* before : {"start(message, Told)", "start('404', Told)"}) {
            // A new start follows a stopped one in the same step. Silence at 1900 ms and one
            // report at 2000 show that the new message plays in full, and that the stopped one
            // neither reports nor cuts it short.
            After(before + std::string(" stop() start(message, function(...) Told('new', ...) end)"));
            EXPECT_EQ(After("", 1900), "") << before;
            EXPECT_EQ(After("", 100), "new|" + end) << before;
        }
        EXPECT_EQ(After("start(message, Told)"), "");
        EXPECT_EQ(during("stop()"), "") << "while it plays";
        EXPECT_EQ(during("start(message, Told)"), end);
    }

    // A service may answer two requests for a file at once.
    auto& service = engine::VoiceRecordings::Get();
    // Wraps the old handler and swallows the second notice, so two requests for one file get a
    // single answer. The counter lives in the lambda and runs on through both checks below.
    service.onDownload = [tell = service.onDownload, answers = 0](auto code, const auto& path, const auto& id) mutable {
        if (++answers != 2) tell(code, path, id);
    };
    // The single answer must serve the second start, although the first was stopped.
    EXPECT_EQ(during("Chat.StartPlay(file, Told) Chat.StopPlay() Chat.StartPlay(file, Told)"), "21|true|");
    // A later playback must still work, so the swallowed answer may leave nothing waiting.
    EXPECT_EQ(during("Chat.StartPlay(file, Told)"), "21|true|");
}

TEST_F(VoiceTest, ARoomTellsOfTextsGiftsAndItsMembers) {
    After("Chat.VoiceLive_IMInit('key', 'secret') Chat.VoiceLive_UserLogin('me', 'password', nil)");
    EXPECT_EQ(After("Chat.VoiceLive_JoinChatRoom('room', Told)"), "0|");
    VoiceMessaging& service = VoiceMessaging::Get();
    InstantMessage message;
    message.sender = "you";
    message.content = "hello";
    message.anchor = "A";
    message.giftId = 7;
    message.giftCount = 3;
    // One message is sent in three types with all fields filled, so the result shows which fields
    // each type uses.
    for (const auto type : {InstantMessage::Type::Text, InstantMessage::Type::Image, InstantMessage::Type::Gift}) {
        message.type = type;
        service.Receive(message);
    }
    // A text gives its content, a gift gives anchor, gift and count joined by ^, and an image
    // tells the scripts nothing.
    EXPECT_EQ(After(""), "1|you|hello||2|you||A^7^3|");
    service.otherMembers["room"] = 4;
    // The player counts too: 4 others make 5.
    EXPECT_EQ(After("Chat.VoiceLive_GetRoomMemberCount('room')"), "room|5|");

    // The level is cut to a whole number, 12.7 to 12.
    After("Chat.VoiceLive_SendGift('A', 'room', 1, 2, {PlayerName = 'Mira', PlayerLevel = 12.7})");
    ASSERT_EQ(service.sent.size(), 1u);
    EXPECT_EQ(service.sent[0].giftSender.value().level, 12);

    // Live channels need their own start; the one for messages isn't enough.
    After("Chat.VoiceLive_Init('key', 'secret') Chat.VoiceLive_SetUseMobileNetworkEnabled(true) "
          "Chat.VoiceLive_JoinChannelSingleModeHost('me', 'live', nil)");
    EXPECT_EQ(engine::VoiceChannels::Get().Joined().at("live").role, engine::VoiceChannels::Role::Host);
}

TEST_F(VoiceTest, ALinkRaisesAnEvent) {
    // A link must be exactly an event number and one argument: '12,5' raises event 12 with 5.
    // Three parts, a name instead of a number or an empty text raise nothing.
    EXPECT_EQ(After("for _, link in ipairs({'12,5', '12,6,7', 'x,12', ''}) do Chat.SendUIEvent(link) end"), "5|");
}

TEST_F(VoiceTest, ARoomCarriesAudioMessagesAndHoldsWhatItIsAskedTo) {
    After("Chat.VoiceLive_IMInit('key', 'secret') Chat.VoiceLive_UserLogin('me', 'password', nil) "
          "Chat.VoiceLive_JoinChatRoom('room', nil)");
    VoiceMessaging& service = VoiceMessaging::Get();
    EXPECT_EQ(After("Chat.SendAudioMessage('room')", 1500), "");
    // Stopping sends the message, which can then be played by its id '1'.
    EXPECT_EQ(After("Chat.StopAudioMessage(1) Chat.StartPlayAudio('1', Told)"), "");
    EXPECT_EQ(After("", 1500), "1|true|");
    // After a cancel there is nothing for the stop to send, so '2' is unknown and the count of
    // sent messages stays at 1.
    EXPECT_EQ(After("Chat.SendAudioMessage('room') Chat.CancleAudioMessage() Chat.StopAudioMessage(1) "
                    "Chat.StartPlayAudio('2', Told)"),
              "999|false|");
    EXPECT_EQ(service.sent.size(), 1u);

    service.filteredWords = {"fool"};
    EXPECT_EQ(After("Told(Chat.VoiceLive_GetFilterTextLevel('a fool'), Chat.VoiceLive_GetFilterText('a fool'), "
                    "Chat.VoiceLive_GetFilterTextLevel('a friend'))"),
              "1|a ***|0|");
    // Receives a message after the script has run, so the result shows whether that script let it
    // through.
    const auto told = [&](const std::string& text) {
        Script(text);
        service.Receive({.sender = "you", .content = "hello"});
        return After("");
    };
    EXPECT_EQ(told("Chat.VoiceLive_BlockUser('you', true)"), "");
    // A pause holds the message back, and the resume delivers it. It comes once, so the one from
    // the blocked user was dropped and not kept.
    EXPECT_EQ(told("Chat.VoiceLive_UnBlockAllUser() Chat.VoiceLive_OnPause(true)"), "");
    EXPECT_EQ(After("Chat.VoiceLive_OnResume()"), "1|you|hello||");
    // Leaving a room twice answers 0 and then 5, as the second time he is no longer in it.
    EXPECT_EQ(After("Chat.VoiceLive_SendTextMessage('room', 'hi', 'more') Chat.VoiceLive_LeaveChatRoom('room', Told) "
                    "Chat.VoiceLive_LeaveChatRoom('room', Told) Chat.VoiceLive_UserLogOut(Told)"),
              "0|5|0|");
    EXPECT_EQ(service.sent.back().content + service.sent.back().attachParam, "himore");
}

TEST_F(VoiceTest, ALiveChannelIsToldOfEverySetting) {
    EXPECT_EQ(After("Chat.VoiceLive_JoinChannelSingleMode('me', 'live', Told)"), "1|") << "before the start";
    After("Chat.VoiceLive_Init('key', 'secret')");
    // Going through true, false and true shows that the getter follows each change and isn't fixed
    // to either value.
    for (const std::string name : {"MicrophoneMute", "SpeakerMute", "UseMobileNetworkEnabled"})
        EXPECT_EQ(After("for _, on in ipairs({true, false, true}) do Chat.VoiceLive_Set" + name +
                        "(on) Told(Chat.VoiceLive_Get" + name + "()) end"),
                  "true|false|true|")
            << name;
    EXPECT_EQ(After("Chat.VoiceLive_SetVolume(55) Told(Chat.VoiceLive_GetVolume()) "
                    "Chat.VoiceLive_JoinChannelSingleMode('me', 'live', Told)"),
              "55|0|");
    After("Chat.VoiceLive_SetBackgroundMusicVolume(44) Chat.VoiceLive_SetReleaseMicWhenMute(true) "
          "Chat.VoiceLive_SetExitCommModeWhenHeadsetPlugin(true) Chat.VoiceLive_PauseChannel() "
          "Chat.VoiceLive_ReleaseMicSync() Chat.VoiceLive_PlayMusic('song', true) "
          "Chat.VoiceLive_SetOtherMicMute('you', true) Chat.VoiceLive_SetOtherSpeakerMute('him', true) "
          "Chat.VoiceLive_SetListenOtherVoice('her', false) Chat.VoiceLive_SendMessage('live', 'hi') "
          "Chat.VoiceLive_KickOtherFromChannel('you', 'live', 30) Chat.VoiceLive_SpeakToChannel('none')");
    engine::VoiceChannels& live = engine::VoiceChannels::Get();
    EXPECT_EQ(live.settings.musicVolume, 44);
    EXPECT_TRUE(live.settings.releasesMicrophoneWhenMute && live.settings.leavesCallModeForHeadset);
    EXPECT_TRUE(live.settings.isPaused && !live.settings.holdsMicrophone);
    EXPECT_TRUE(live.music && live.music->loops);
    EXPECT_TRUE(live.others["you"].isMicrophoneMute && live.others["him"].isSpeakerMute && !live.others["her"].isHeard);
    // One message sent plus a kick of 30 make 31.
    EXPECT_EQ(live.Joined().at("live").messages.size() + live.Joined().at("live").kicked.at("you"), 31u);
    // A channel that hasn't been joined can't be spoken to, so 'none' leaves the choice at 'live'.
    EXPECT_EQ(live.SpokenTo(), "live");

    // Reverses the pause, the released microphone and the music set above, so both directions of
    // these switches are covered.
    After("Chat.VoiceLive_ResumeChannel() Chat.VoiceLive_ResumeMicSync() Chat.VoiceLive_StopPlayMusic()");
    EXPECT_TRUE(!live.settings.isPaused && live.settings.holdsMicrophone && !live.music);
    // Leaving all channels answers 0 even though the only one has just been left.
    EXPECT_EQ(After("Chat.VoiceLive_LeaveChannelMultiMode('live', Told) Chat.VoiceLive_LeaveAllChannel(Told) "
                    "Chat.VoiceLive_UnInit(Told)"),
              "0|0|0|");
}
