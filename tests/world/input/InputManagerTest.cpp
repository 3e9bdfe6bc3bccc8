/*
 * Checks how the input manager creates, replaces, switches off and updates the control schemes
 * listed in its table. A recording scheme appends a word to one shared string for every call it
 * gets, and the tests compare that string, so order and repetition count as much as the calls
 * themselves. The constructor registers the scheme and fills the table before the framework is
 * initialised, then enters the world stage, without which no scheme is updated. The last test
 * needs none of this and looks at the button states by themselves.
 */
#include "world/input/InputManager.h"

#include "common/framework/Framework.h"
#include "common/framework/GlobleMessage.h"
#include "common/framework/Man.h"
#include "logic/objects/ClientPlayer.h"
#include "presentation/stages/StageManager.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/LogicSession.h"
#include "world/Register.h"
#include "world/input/InputState.h"
#include "world/roles/RoleManager.h"
#include "world/scene/ScenesManager.h"

namespace {

std::string calls;
// Reads and empties the log in one go, so each expectation covers just what has happened since the
// last.
std::string Take() { return std::exchange(calls, {}); }

// The spaces belong to the words and appear in the expected strings. OnInit writes the type name
// from its row, which tells scheme 1 from scheme 2 although both are of this class.
struct Scheme : InputState {
    void OnInit() override { calls += configData->GetString("ScriptType").value_or("none"); }
    void OnUpdate() override {
        calls += " update";
        // Switches to another scheme in the middle of its own update. What follows still has to
        // run, though OnRelease has been called by then.
        if (replaces) Man::Input()->SetCurrentInput(2);
        calls += replaces ? " still here" : "";
    }
    void OnEnable(bool on) override { calls += on ? " on" : " off"; }
    void OnRelease() override { calls += " released "; }
    void OnLoadControlTarget(const base::ObjectRef& target) override {
        calls += target.As<Player>() ? " +player" : " +?";
    }
    void OnUnloadControlTarget(const base::ObjectRef&) override { calls += " -player"; }
    void OnSceneEnter(const MapInfo& info) override { calls += " enter" + std::to_string(info.ID); }
    void OnSceneExit(const MapInfo& info) override { calls += " exit" + std::to_string(info.ID); }
    // Static because the manager creates the schemes and a test has none of its own to set it on.
    // The constructor of the fixture puts it back to false for the next test.
    static inline bool replaces = false;
};

class InputManagerTest : public testing::Test {
protected:
    InputManagerTest() {
        RegisterWorldFramework();
        base::ClassRegistry::Register<Scheme>("Test.Scheme").Base<InputState>();
        // Row 2 finds the same class by its short name. Row 3 names a type that is no InputState,
        // for the switch that must fail.
        tables.Add("InputController", R"(
            INT STRING
            ID  ScriptType
            1   Test.Scheme
            2   Scheme
            3   RoleManager)");
        Framework::Instance().OnInitialize();
        Client::StageManager::Instance().ChangeStage(Client::STAGE_WORLD, true);
        Scheme::replaces = false;
        // Drops whatever starting up may have logged.
        calls.clear();
    }
    static void LoadScene(SCENE_LOAD_STATE state, bool isLineChange = false) {
        auto args = Man::Message().argsCreator.CreatArgs<ArgsSceneLoad>(GlobleMSGType::SceneLoad);
        args->SetData(state, isLineChange);
        Man::Message().Send({}, std::move(args));
    }

    LogicSession session;
    ConfigTables tables;
    InputManager& Input() { return *Man::Input(); }
    MainPlayer player;
};

} // namespace

TEST_F(InputManagerTest, SwitchesBetweenTheSchemesOfItsTable) {
    // The table has no row 9, and this leaves no trace in the log.
    Input().SetCurrentInput(9);
    Input().SetCurrentInput(1);
    Input().SetControlObject(base::ObjectRef(&player));
    // Setting the same player twice is reported to the scheme once.
    Input().SetControlObject(base::ObjectRef(&player));
    EXPECT_EQ(Take(), "Test.Scheme +player");
    EXPECT_THROW(Input().SetCurrentInput(3), base::InvalidOperation);
    Input().SetCurrentInput(1);
    // The failed switch has left scheme 1 in place: it wasn't released, and choosing it again does
    // nothing.
    EXPECT_EQ(Take(), "");
    Scheme::replaces = true;
    Input().OnUpdate();
    EXPECT_EQ(Take(), " update -player released Scheme still here") << "a scheme may replace itself";

    // RecoverPlayerTarget goes back to the current player of the role manager, so one has to be
    // set first.
    Man::Roles()->SetCurrentPlayer(&player);
    Input().SetTempControlTarget({});
    EXPECT_FALSE(Input().CurrentControlObject());
    Input().RecoverPlayerTarget();
    EXPECT_EQ(Input().CurrentControlObject().As<Player>(), &player);
    EXPECT_EQ(Take(), "") << "the scheme is not told";
    // Scheme 2 is the current one already, and choosing it again would do nothing if it weren't
    // cleared first.
    Input().ClearInput();
    Input().SetCurrentInput(2);
    EXPECT_EQ(Take(), " released Scheme");
}

TEST_F(InputManagerTest, CountsWhoHoldsInputOff) {
    Input().SetCurrentInput(1);
    Input().EnableInput(false);
    Input().EnableInput(false);
    // Held off twice and let go once leaves one hold, so the update below doesn't reach the
    // scheme. It is told of the change alone, hence a single "off".
    Input().EnableInput(true);
    Input().OnUpdate();
    EXPECT_EQ(Take(), "Test.Scheme off");
    Input().SetCurrentInput(2);
    EXPECT_EQ(Take(), " released Scheme off") << "a new scheme begins as the input stands";
    Input().EnableInput(true);
    Input().OnUpdate();
    EXPECT_EQ(Take(), " on update");
    Man::Scene()->mapInfo.ID = 5;
    Input().EnableInput(false);
    // Two holds with no release: entering the scene has to set the count to zero, as taking off
    // one would leave the input off.
    Input().EnableInput(false);
    LoadScene(SCENE_LOAD_STATE::EXIT);
    LoadScene(SCENE_LOAD_STATE::ENTER);
    Input().OnUpdate();
    EXPECT_EQ(Take(), " off exit5 enter5 on update") << "a new scene forgets who held it off";
    Input().EnableInput(false);
    LoadScene(SCENE_LOAD_STATE::ENTER, true);
    EXPECT_EQ(Take(), " off enter5 on") << "and so does another line";
}

TEST_F(InputManagerTest, WaitsForTheWorldAndItsServer) {
    Input().SetCurrentInput(1);
    Take();
    // On a server map updates wait until the player is connected and has entered the scene.
    Man::Scene()->mapInfo.IsServerMap = true;
    Input().OnUpdate();
    EXPECT_EQ(Take(), "");
    session.Player().SetIsConnected(true);
    session.Player().SetIsEnterScene(true);
    Input().OnUpdate();
    EXPECT_EQ(Take(), " update");
    Client::StageManager::Instance().ChangeStage(Client::STAGE_LOGIN, true);
    Input().OnUpdate();
    EXPECT_EQ(Take(), "");
}

TEST(InputValue, TellsHeldButtonsFromNewPresses) {
    InputValue input;
    input.SetAmount(2);
    input.chuJue = input.attack = true;
    input.StartPress(1);
    // Letting go ends the holding but not the press, so a tap shorter than a frame can still be
    // noticed.
    input.EndPress(1);
    EXPECT_FALSE(input.IsPress(1));
    EXPECT_TRUE(input.IsPressTrigged(1));
    input.StartPress(0);
    // Clears the noted presses and keeps what is held, whereas Reset below clears the held buttons
    // and attack too but leaves chuJue as it is.
    input.ResetSkillStartValue();
    EXPECT_TRUE(input.IsPress(0));
    EXPECT_FALSE(input.IsPressTrigged(1));
    input.Reset();
    EXPECT_FALSE(input.IsPress(0));
    EXPECT_FALSE(input.attack);
    EXPECT_TRUE(input.chuJue);
    // With an amount of 2 the valid buttons are 0 and 1.
    EXPECT_THROW(input.StartPress(2), base::IndexOutOfRange);
}
