/*
 * Records what the SDK wrapper asks of the native bridge and answers in the native side's place.
 * Calls go out with the activity's name, a method name and a list of arguments; answers come back
 * converted, or as an empty result and a warning when they fail. The tests empty the record
 * between steps, because earlier calls would otherwise mix into the next comparison.
 */
#include "platform/PelwinSdk.h"

#include "api/Register.h"
#include "platform/ImeSdk.h"
#include "script/binding/State.h"
#include "support/game/ClientFolders.h"

namespace {

constexpr const char* Activity = "com.example.androidnative.Player.currentActivity";

class PelwinSdkTest : public testing::Test, protected ClientFolders {
protected:
    using Call = engine::NativeBridge::Call;
    /// What the native side has heard since the last time.
    static std::vector<Call> Heard() { return std::exchange(engine::NativeBridge::Get().Calls(), {}); }

    PelwinSdk& sdk = PelwinSdk::Instance();
    base::LogRecorder log;
};

} // namespace

TEST_F(PelwinSdkTest, CallsOnceTheActivityIsKnown) {
    // The activity isn't known yet, so the payment is dropped without a call or a log line.
    sdk.Pay("sword", "1", "sku", "order", "text");
    EXPECT_TRUE(Heard().empty());
    EXPECT_TRUE(log.Texts().empty());

    // Asking for the UID looks up the activity, and from here on calls get through. No answer is
    // set, hence nullopt.
    EXPECT_EQ(sdk.GetSdkUID(), std::nullopt);
    Heard();
    sdk.Pay("sword", "1", "sku", "order", "text");
    sdk.InitUserTrack("Name", "7", 1700000000123);
    sdk.ReStartGame(3);
    sdk.CallSDKFunc("Do", "");
    // An empty argument is left out here, while CallSDKFunc above passes it on as one empty text.
    sdk.CallBoolFunc("Ask", "");
    sdk.CallBoolFunc("Ask", "this");
    EXPECT_EQ(Heard(), (std::vector<Call>{{Activity, "SdkPay", {"sword", "1", "sku", "order", "text"}},
                                          {Activity, "InitUserTrack", {"Name", "7", std::int64_t{1700000000123}}},
                                          {Activity, "DoRestartApp", {3}},
                                          {Activity, "Do", {""}},
                                          {Activity, "Ask", {}},
                                          {Activity, "Ask", {"this"}}}));
}

TEST_F(PelwinSdkTest, AFailureOnTheNativeSideIsToldAndGivesNothing) {
    auto& bridge = engine::NativeBridge::Get();
    bridge.SetAnswer(Activity, "GetDeviceUniqueID",
                     [](const auto&) -> base::Variant { throw base::InvalidOperation("no device"); });
    // A text that isn't a number fails like the exception above: the result is 0, and each failure
    // adds one warning, two in all.
    bridge.SetAnswer(Activity, "Level", [](const auto&) { return base::Variant("many"); });
    EXPECT_EQ(sdk.GetDeviceUniqueID(), std::nullopt);
    EXPECT_EQ(sdk.CallIntFunc("Level", ""), 0);
    EXPECT_EQ(log.Texts(base::LogType::Warning).size(), 2u);
    EXPECT_TRUE(log.Contains("no device"));
}

TEST_F(PelwinSdkTest, InitReadiesThePopupAndForgetsTheLogin) {
    sdk.SetIsLoginSuccess(true);
    EXPECT_TRUE(sdk.IsLoginSuccess());
    sdk.Init();
    EXPECT_FALSE(sdk.IsLoginSuccess());
    Heard();
    ImeSdk::Instance().ShowIme("abc");
    EXPECT_EQ(Heard(), (std::vector<Call>{{ImeSdk::CLASS_NAME, "new", {}}, {ImeSdk::CLASS_NAME, "OnShow", {"abc"}}}));
}

TEST_F(PelwinSdkTest, ScriptsUseItByItsNames) {
    script::State state;
    RegisterScripts(state);
    engine::NativeBridge::Get().SetAnswer(Activity, "GetGameChannel",
                                          [](const auto&) { return base::Variant("store"); });
    state.Globals().Push("Sdk", &sdk);
    state.RunText("Sdk:RegisterCallbackFunc(function(text) Text = text end) Channel = Sdk:GetGameChannel()");
    sdk.CallGameFunc("result");
    EXPECT_EQ(state.Globals().GetString("Text"), "result");
    EXPECT_EQ(state.Globals().GetString("Channel"), "store");
    sdk.SetDebugServer(true);
    state.RunText("assert(PelwinSdk.IsReviewServer == true) PelwinSdk.IsReviewServer = false");
    EXPECT_FALSE(sdk.GetDebugServer());
    // Closing the state takes the registered function with it, and the call after it must do no
    // harm.
    state.Close();
    sdk.CallGameFunc("late");
}
