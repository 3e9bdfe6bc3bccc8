/*
 * Tests the services around the game: stored preferences, the installation key, input and the
 * bridge to the native side. Each test works in its own folder, and Restart imitates a new run of
 * the program by resetting the statics and keeping the folder. Input and native messages are
 * queued and become visible when Frame::Step runs, so the tests feed events first, step, and then
 * look.
 */
#include "base/ClassRegistry.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/Statics.h"
#include "engine/core/Frame.h"
#include "engine/core/Node.h"
#include "engine/device/Application.h"
#include "engine/device/Input.h"
#include "engine/device/KeyStore.h"
#include "engine/device/NativeBridge.h"
#include "engine/device/Preferences.h"

using namespace engine;

namespace {

class Services : public testing::Test {
protected:
    void SetUp() override {
        // The process id keeps test processes that run at the same time out of each other's
        // folder.
        folder_ = std::filesystem::temp_directory_path() / ("services" + std::to_string(getpid()));
        std::filesystem::create_directories(folder_);
        Restart();
    }
    void TearDown() override {
        // The reset comes first because it may still write preferences into the folder that is
        // removed next.
        base::Statics::Reset();
        std::filesystem::remove_all(folder_);
    }
    // The reset also clears the Application, so the folder has to be set again before a service
    // reads or writes its files.
    void Restart() {
        base::Statics::Reset();
        Application::Get().persistentFolder = folder_;
    }
    base::Path folder_;
};

// Writes finger, phase, x and the change of x, such as "3 moved 17+7; ". The phase names are
// indexed by the enum's value and must keep its order. Only x is shown, cut to a whole number.
std::string Describe(const std::vector<Touch>& touches) {
    static const char* const phases[] = {"began", "moved", "stationary", "ended", "canceled"};
    std::string text;
    for (const Touch& touch : touches) {
        text += std::to_string(touch.fingerId) + " " + phases[static_cast<int>(touch.phase)] + " " +
                std::to_string(static_cast<int>(touch.position.x)) + "+" +
                std::to_string(static_cast<int>(touch.delta.x)) + "; ";
    }
    return text;
}

} // namespace

TEST_F(Services, PreferencesOutliveTheProgram) {
    Preferences::Get().SetInt("SysSet_Sound", 7);
    Preferences::Get().SetFloat("ratio", 1);
    Preferences::Get().SetText("角色/..\"", "甲\n");
    Preferences::Get().SetInt("gone", 1);
    Preferences::Get().Delete("gone");
    Frame::Step(0.1f);
    EXPECT_TRUE(base::ReadFile(folder_ / "preferences.json").has_value()) << "written by the frame";
    Preferences::Get().SetInt("late", -1); // written when the program ends

    Restart();
    const Preferences& read = Preferences::Get();
    EXPECT_EQ(read.GetInt("SysSet_Sound"), 7);
    EXPECT_EQ(read.GetFloat("ratio"), 1);
    EXPECT_EQ(read.GetText("角色/..\""), "甲\n");
    EXPECT_EQ(read.GetInt("late"), -1);
    EXPECT_FALSE(read.Has("gone"));
    // The value was stored as a float, so reading it as an int gives the default and converts
    // nothing.
    EXPECT_EQ(read.GetInt("ratio", 5), 5) << "another kind";
    EXPECT_EQ(read.GetText("absent", "default"), "default");

    Preferences::Get().DeleteAll();
    Restart();
    EXPECT_FALSE(Preferences::Get().Has("SysSet_Sound"));
}

TEST_F(Services, PreferencesThatCouldNotBeWrittenAreTriedAgainAtTheEnd) {
    base::LogRecorder log;
    Preferences::Get().SetInt("level", 7);
    // A folder of the same name makes the write fail. Three frames must log one entry between
    // them, and once the folder is gone the reset inside Restart has to write the value that was
    // still waiting.
    std::filesystem::create_directory(folder_ / "preferences.json"); // stands in the way
    for (int i = 0; i < 3; ++i) Frame::Step(0.01f);
    EXPECT_EQ(log.Entries().size(), 1u) << "not in every frame";
    std::filesystem::remove(folder_ / "preferences.json");
    Restart();
    EXPECT_EQ(Preferences::Get().GetInt("level"), 7);
}

TEST_F(Services, AnInstallationHasOneKey) {
    const std::string key = KeyStore::InstallationKey();
    EXPECT_EQ(key.size(), 32u);
    Restart();
    EXPECT_EQ(KeyStore::InstallationKey(), key);
    using std::filesystem::perms;
    // Whatever the key store leaves in the folder must give no rights to the group or to others.
    for (const auto& file : std::filesystem::directory_iterator(folder_))
        EXPECT_EQ(file.status().permissions() & (perms::group_all | perms::others_all), perms::none);
    // With the folder gone there is no key to read back, so the next call has to make a different
    // one.
    std::filesystem::remove_all(folder_);
    Restart();
    EXPECT_NE(KeyStore::InstallationKey(), key) << "another installation";
}

TEST_F(Services, DamagedPreferencesAreKeptAside) {
    // The closing brace is missing, so the text can't be parsed. It must survive unchanged under
    // another name when the new preferences are written.
    base::WriteFile(folder_ / "preferences.json", "{\"SysSet_Sound\": 7");
    base::LogRecorder log;
    EXPECT_FALSE(Preferences::Get().Has("SysSet_Sound"));
    EXPECT_EQ(log.Texts(base::LogType::Warning).size(), 1u);
    Preferences::Get().SetInt("new", 1);
    Restart();
    EXPECT_EQ(Preferences::Get().GetInt("new"), 1);
    EXPECT_EQ(base::ReadFile(folder_ / "preferences.json.damaged"), "{\"SysSet_Sound\": 7");
}

TEST_F(Services, TouchesLoseNoChange) {
    Input& input = Input::Get();
    const auto frame = [&] {
        Frame::Step(0.1f);
        return Describe(input.Touches());
    };
    input.TouchDown(3, {10, 0});
    // Touches keeps showing the state of the last frame, and an event waits for the next step.
    EXPECT_EQ(Describe(input.Touches()), "") << "not inside the frame that reports it";
    EXPECT_EQ(frame(), "3 began 10+0; ");
    EXPECT_EQ(frame(), "3 stationary 10+0; ");
    input.TouchMove(3, {15, 0});
    input.TouchMove(3, {17, 0});
    input.TouchDown(1, {50, 0});
    input.TouchUp(1, {50, 0});
    input.TouchDown(1, {60, 0});
    // The two moves of finger 3 are merged: from 10 to 17 gives a change of 7. Finger 1 went down,
    // up and down again, and since a finger shows one phase per frame, these take three frames:
    // began at 50, ended at 50, began at 60.
    EXPECT_EQ(frame(), "3 moved 17+7; 1 began 50+0; ");
    EXPECT_EQ(frame(), "3 stationary 17+0; 1 ended 50+0; ");
    input.TouchCancel(3, {17, 0});
    input.TouchMove(8, {1, 1}); // never went down
    EXPECT_EQ(frame(), "3 canceled 17+0; 1 began 60+0; ");
    EXPECT_EQ(frame(), "1 stationary 60+0; ");

    // A finger that has landed and moved within a long frame is first seen where it landed, and then all its way.
    input.TouchDown(2, {10, 0});
    for (const float x : {20.0f, 30.0f, 40.0f}) input.TouchMove(2, {x, 0});
    EXPECT_EQ(frame(), "1 stationary 60+0; 2 began 10+0; ");
    // The moves to 20, 30 and 40 were held back while the landing was reported. Together with this
    // one they give 50 - 10 = 40.
    input.TouchMove(2, {50, 0});
    EXPECT_EQ(frame(), "1 stationary 60+0; 2 moved 50+40; ");
    input.TouchUp(1, {60, 0});
    input.TouchUp(2, {50, 0});
    // Takes the frame that reports both endings, so that the next ones start without touches.
    frame();
    input.TouchDown(4, {10, 0});
    input.TouchMove(4, {20, 0});
    input.TouchUp(4, {30, 0});
    EXPECT_EQ(frame(), "4 began 10+0; ");
    // The move to 20 and the lift at 30 arrive as one ending, with a change of 30 - 10 = 20.
    EXPECT_EQ(frame(), "4 ended 30+20; ");
    EXPECT_EQ(frame(), "");
}

TEST_F(Services, KeysAndMouse) {
    Input& input = Input::Get();
    input.KeyDown('B');
    input.KeyUp('B');
    input.KeyDown('A');
    input.MouseWheel(1);
    input.MouseWheel(2);
    Frame::Step(0.1f);
    // B was pressed and let go before the step, yet it counts as held for this whole frame and as
    // released only in the next, so a short tap isn't lost.
    EXPECT_TRUE(input.WasKeyPressed('B') && input.IsKeyHeld('B') && !input.WasKeyReleased('B'));
    EXPECT_EQ(input.KeyAxes(), base::Vec2(-1, 0));
    // The wheel adds up what came between two steps, 1 + 2, and starts from zero in the next
    // frame.
    EXPECT_EQ(input.Wheel(), 3);
    Frame::Step(0.1f);
    EXPECT_TRUE(!input.WasKeyPressed('B') && !input.IsKeyHeld('B') && input.WasKeyReleased('B'));
    EXPECT_TRUE(input.IsKeyHeld('A') && !input.WasKeyPressed('A'));
    EXPECT_EQ(input.Wheel(), 0);
    Frame::Step(0.1f);
    EXPECT_FALSE(input.WasKeyReleased('B'));
}

namespace {
class Receiver : public Component {
public:
    void OnSdkResult(const std::string& text) { received += text + ";"; }
    std::string received;
};
} // namespace

TEST_F(Services, TheNativeSideAnswersFailsAndSendsMessages) {
    NativeBridge& bridge = NativeBridge::Get();
    const NativeObject activity = NativeObject("app.Player").StaticObject("currentActivity");
    EXPECT_NO_THROW(activity.Call("Login")) << "a call that nobody answers succeeds";
    EXPECT_EQ(activity.Call<std::string>("GetSdkUID"), "");

    bridge.SetAnswer("app.Player.currentActivity", "Add",
                     [](const base::VariantList& a) { return a[0].ToInt32() + 1; });
    bridge.SetAnswer("app.Battery", "new",
                     [](const base::VariantList&) -> base::Variant { throw base::InvalidOperation("no such class"); });
    EXPECT_EQ(activity.Call<int>("Add", 4), 5);
    EXPECT_THROW(NativeObject("app.Battery").New(), base::InvalidOperation);
    const NativeBridge::Call add{"app.Player.currentActivity", "Add", {4}};
    // Three calls come before this one. Login and GetSdkUID are two of them, so obtaining the
    // activity object is recorded as well.
    EXPECT_EQ(bridge.Calls().at(3), add);

    base::ClassRegistry::Register<Receiver>("Test.Receiver").Operation("OnSdkResult", &Receiver::OnSdkResult);
    auto* receiver = Node::Create("GameManager")->Add<Receiver>();
    base::LogRecorder log;
    // The messages come from another thread, as they may from a native library. Joining it before
    // the check shows that sending alone delivers nothing: the component is called in the next
    // step, in the order of sending.
    std::thread([&] {
        bridge.SendMessage("GameManager", "OnSdkResult", "one");
        bridge.SendMessage("GameManager", "OnSdkResult", "two");
        bridge.SendMessage("GameManager", "Unknown", "");
        bridge.SendMessage("Nobody", "OnSdkResult", "");
    }).join();
    EXPECT_EQ(receiver->received, "");
    Frame::Step(0.1f);
    EXPECT_EQ(receiver->received, "one;two;");
    // One for the operation that the receiver doesn't have and one for the node that doesn't
    // exist.
    EXPECT_EQ(log.Texts(base::LogType::Warning).size(), 2u);
}
