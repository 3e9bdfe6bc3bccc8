#include "app/boot/BootTest.h"
#include "base/Clock.h"
#include "engine/voice/VoiceChannels.h"
#include "engine/voice/VoiceMessaging.h"

using engine::InstantMessage;
using engine::VoiceMessaging;

namespace {

/// `Told` notes its arguments in the scripts' log.
class VoiceTest : public BootTest {
protected:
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
    void TearDown() override { base::Clock::SetAutomatic(); }
    /// What the scripts are told when they do that, and so much time passes.
    static std::string After(const std::string& text, int milliseconds = 0) {
        Script(text);
        base::Clock::Advance(milliseconds);
        for (int i = 0; i < 3; ++i) engine::Frame::Step(0);
        return Heard();
    }
};

} // namespace

TEST_F(VoiceTest, AMessageIsRecordedUploadedFetchedAndPlayed) {
    EXPECT_EQ(After("Chat.StartRecord() Chat.StopRecord() Chat.UploadRecordedFile(Told)"), "") << "before the start";
    After("Chat.VoiceInit('server', 'id', 'key', false)");
    EXPECT_EQ(After("Chat.StartRecord() Told(Chat.GetRecordTime())", 2500), "0|");
    EXPECT_EQ(After("Chat.StopRecord() Told(Chat.GetRecordTime(), Chat.GetRecordLength())"), "2500|2.5|");
    After("Chat.UploadRecordedFile(function(id) file = id end)");
    EXPECT_EQ(After("Chat.StartPlay(file, Told)"), "");
    EXPECT_EQ(After("", 2500), "21|true|");
    EXPECT_EQ(After("Chat.StartPlay('unknown', Told)"), "999|false|");

    engine::Application::Get().reachability = engine::Reachability::None;
    EXPECT_EQ(After("Chat.UploadRecordedFile(Told)"), "");
    EXPECT_EQ(After("Chat.StartPlayAudio('../1', Told)"), "");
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
    for (const auto type : {InstantMessage::Type::Text, InstantMessage::Type::Image, InstantMessage::Type::Gift}) {
        message.type = type;
        service.Receive(message);
    }
    EXPECT_EQ(After(""), "1|you|hello||2|you||A^7^3|");
    service.otherMembers["room"] = 4;
    EXPECT_EQ(After("Chat.VoiceLive_GetRoomMemberCount('room')"), "room|5|");

    After("Chat.VoiceLive_SendGift('A', 'room', 1, 2, {PlayerName = 'Mira', PlayerLevel = 12.7})");
    ASSERT_EQ(service.sent.size(), 1u);
    EXPECT_EQ(service.sent[0].giftSender.value().level, 12);

    After("Chat.VoiceLive_Init('key', 'secret') Chat.VoiceLive_SetUseMobileNetworkEnabled(true) "
          "Chat.VoiceLive_JoinChannelSingleModeHost('me', 'live', nil)");
    EXPECT_EQ(engine::VoiceChannels::Get().Joined().at("live").role, engine::VoiceChannels::Role::Host);
}

TEST_F(VoiceTest, ALinkRaisesAnEvent) {
    EXPECT_EQ(After("for _, link in ipairs({'12,5', '12,6,7', 'x,12', ''}) do Chat.SendUIEvent(link) end"), "5|");
}
