/*
 * Plays story films, chat lines, missions and the login scene in a small arena and compares the
 * events they send. Rows go into the config tables as JSON, a film is started by an event, a
 * server message or a direct call, and arena.Step() moves time on. events.Take() returns what was
 * heard since the last call and empties the list, so an extra Take() or a changed step time alters
 * what the next expectation sees. In these lists 56(n) marks the beginning of film n and 57(n) its
 * end. Steps are timed to fall between the boundaries that the rows' storyTime values set. The
 * last two tests read text rows without the arena.
 */
#include "app/boot/AppFacade.h"
#include "base/Format.h"
#include "base/Text.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "logic/modules/quests/QuestLogic.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "presentation/bridge/LogicGraphicInterface.h"
#include "render/camera/CameraManager.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/effects/CamPostEffects.h"
#include "render/paths/GoPathConfig.h"
#include "resources/storage/GameConst.h"
#include "resources/tables/LangConfig.h"
#include "support/engine/TestScreen.h"
#include "support/game/Fight.h"
#include "support/game/HeardEvents.h"
#include "support/game/TestMedia.h"
#include "support/game/TestScene.h"
#include "support/game/UiTemplates.h"
#include "ui/panels/PanelManager.h"
#include "world/ai/AiStateMachine.h"
#include "world/ai/BaseAI.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleModelInfo.h"
#include "world/body/RoleMotion.h"
#include "world/buffs/RoleBuff.h"
#include "world/input/InputManager.h"
#include "world/level/CheckpointManager.h"
#include "world/level/MarkSceneObject.h"
#include "world/level/NPCControl.h"
#include "world/login/LoginManager.h"
#include "world/mission/Mission.h"
#include "world/mission/MissionManager.h"
#include "world/scene/SceneLogics.h"
#include "world/story/ChatManager.h"
#include "world/story/ChatStoryConfig.h"
#include "world/story/StoryInfo.h"
#include "world/story/StoryManager.h"

using namespace ClientLogic;
using Engine::Camera::GameCamera;

namespace {

// Fixture with one player, one accepted quest and two small films that many tests share.
// Googletest builds it anew for each test, so rows and roles added in one test don't reach the
// next through its members.
class Stories : public testing::Test {
protected:
    // Skill 301 and buff 900 are there for the step types that use them, and role row 5001 is the
    // actor whom the films bring in.
    Stories() {
        arena.session.EnterScene();
        Fight::AddSkill(301, "SkillOnceAttack", R"("animationName": "slash")");
        Fight::AddBuff(900, "BuffOneEffect", {99});
        arena.AddRoleRow({.skills = {301}}, 5001);
        // Film 100 is the chain 100, 101, 102, 103. Its opening row takes no time, the actor and
        // camera rows take one second each, so it ends after about 2 seconds and then sends
        // Mission(77). Row 201 names itself as the next one, so film 200 never ends by itself; a
        // skip leads to film 100 through jumpStoryID.
        AddToTable<StoryConfig>(R"json({"StoryIdList": [
            {"id": 100, "storyType": 1, "storyTime": 0, "nextStoryID": 101, "isJump": true},
            {"id": 101, "storyType": 4, "storyTime": 1, "nextStoryID": 102, "isEnter": true, "int_0": 5001, "vPos": {"_x": 1, "_z": 2}},
            {"id": 102, "storyType": 3, "storyTime": 1, "nextStoryID": 103, "cameraType": 3},
            {"id": 103, "storyType": 12, "messages": ["Mission(77)"]},
            {"id": 200, "storyType": 1, "storyTime": 0, "nextStoryID": 201, "isJump": true, "jumpStoryID": 100},
            {"id": 201, "storyType": 3, "storyTime": 1, "nextStoryID": 201, "cameraType": 1},
            {"id": 998, "storyType": 2}]})json");
        // The quest shows a panel each time that it is started.
        arena.tables.Add("Quest", R"(
            INT INT SET                  SET                 SET        SET
            ID  Type HookEvent           SubmitCheck         Condition  HookEventSelected
            77  0    -                   -                   -          1=7(8,9)
            78  1    1=12(31);2=3(20)    1=0(0,5);2=0(1,1)   -          -)");
        // Gives the kill condition of quest 78 a name to show: its HookEvent names 31, which is
        // Wolf here.
        arena.tables.Add("Monster", "INT STRING\nID Name\n31 Wolf");
        // The quest has to be in the box before any film sends Mission(77). The event 151(8,9,77)
        // that the tests look for is made of the arguments in 7(8,9) and the quest's ID.
        Accept(77);
        arena.SpawnPlayer({-5, 0, 0});
        // Lets the arrival of the player settle; what it caused is then thrown away, so that a
        // test's first Take() holds nothing but its own events.
        arena.Step();
        events.Take();
        arena.session.Sent();
    }
    // Puts a quest into the player's box as if the server had sent it. The reference returned is
    // to the record within the box, so a test can change Flag or Status later and the mission code
    // reads the new values.
    static DBQuest& Accept(std::uint16_t id) {
        // The quest box is handed out as const, and the cast is what lets a test write to it.
        auto& box = const_cast<DPlayerQuestBox&>(MissionManager::mQuest()->GetQuestBox());
        DBQuest quest;
        quest.QuestID = id;
        quest.Status = QS_ACCEPTED;
        box.DoingQuest.Add(quest);
        return *box.GetDoingQuest(id);
    }
    // Starts film 100 through an event and stops half a second in, during row 101, when the actor
    // stands at its vPos (1, 0, 2) and the player's input is off. It empties the event list, so
    // callers hear only what follows.
    void Begin() {
        Man::Event().Send("Story(100)");
        arena.Step(0.5f);
        EXPECT_EQ(events.Take(), "56(100) 53(1)");
        EXPECT_FALSE(Man::Input()->IsInputEnabled());
        // The lines below dereference the actor. A failed ASSERT leaves only this helper, and the
        // calling test goes on.
        ASSERT_TRUE(Actor());
        EXPECT_NEAR(Actor()->Position().x, 1, 0.01f);
        EXPECT_NEAR(Actor()->Position().z, 2, 0.01f);
    }
    /// With path 7 for the camera.
    static PanelManager& AddPanelsAndFlight() {
        UseTestScreen();
        AddUiTemplates();
        AppFacade::Instance().AddManager<CameraManager>(ManagerConst::Camera);
        AppFacade::Instance().AddManager<PanelManager>(ManagerConst::Panel);
        // The flight goes from x = 50 to x = 60 and lasts 9, longer than the story steps that use
        // it, so those steps end in the middle of it.
        AddToTable<GoPathConfig>(R"({"dataList": [{"ID": 7, "paths": [
            {"class": "GoTweenConfigItem", "duration": 9, "Positions": [{"_x": 50}, {"_x": 60}]}]}]})");
        // Current() is asked only after the manager has been added above.
        PanelManager& panels = *PanelManager::Current();
        panels.Init();
        return panels;
    }
    // Looks the actor up anew at each call and gives null when there is none. A pointer kept
    // across steps could outlive the role, since films remove actors.
    static Role* Actor() { return Man::Roles()->FindRoleByStaticID(5001); }
    bool HasSent(const char* body) { return arena.session.Sent().find(body) != std::string::npos; }

    // Declared before the events, so it is built first and destroyed last, and the listener lives
    // entirely within the arena's life.
    Arena arena{{{.name = "slash", .length = 5}}};
    HeardEvents events;
};

} // namespace

// Follows film 100 over its last boundary. Begin() has used 0.5 seconds, 1.4 more make 1.9, just
// short of the 2 seconds of rows, so nothing may be heard yet; one more second passes the end.
TEST_F(Stories, OneIsPlayedToItsEnd) {
    Begin();
    CamerasManager::ShowGameCamera(false); // panels hide no story
    arena.Step(1.4f);
    // The camera was switched off for panels a moment ago, yet it must still see into the distance
    // while a film runs.
    EXPECT_GT(CamerasManager::Current()->EngineCamera()->farPlane, 1);
    EXPECT_EQ(events.Take(), "");
    arena.Step(1);
    EXPECT_EQ(events.Take(), "57(100) 151(8,9,77)");
    EXPECT_TRUE(HasSent(":016400000001000000FFFFFFFF"));
    EXPECT_TRUE(Man::Input()->IsInputEnabled());
    // An actor stays in the scene after a film that was played to its end, unlike after
    // ExitStory().
    EXPECT_TRUE(Actor());
}

// Of three events only the last starts a film. Story(0) and the three numbers without rows start
// none for this player, and from Story(999,100) the second number is taken.
TEST_F(Stories, AnEventNamesOneForEachKindOfPlayer) {
    for (const char* event : {"Story(0)", "Story(1,2,3)", "Story(999,100)"}) Man::Event().Send(event);
    arena.Step(0.1f);
    EXPECT_EQ(events.Take(), "56(100) 53(1)");
}

// Films asked for by events queue behind the running one. Asking for the same film again while it
// runs or waits adds nothing.
TEST_F(Stories, AnEventsStoryWaitsForAnotherToEnd) {
    // Sends both names twice, yet only film 100 may begin within 0.3 seconds; 998 waits. Used
    // again below to bring about the same state for other ways of ending.
    const auto hear = [&] {
        for (const char* event : {"Story(100)", "Story(998)", "Story(100)", "Story(998)"}) Man::Event().Send(event);
        arena.Step(0.3f);
        EXPECT_EQ(events.Take(), "56(100) 53(1)");
    };
    hear();
    // A skip still carries out the closing message of the film, so 151(8,9,77) is heard, and then
    // lets the waiting film begin.
    Man::Story()->JumpStory();
    arena.Step(3);
    EXPECT_EQ(events.Take(), "57(100) 151(8,9,77) 56(998) 53(1) 57(998)") << "once, and not the same one again";

    // Film 200 is replaced by 100 when skipped, and the replacement goes before the waiting 998.
    // It begins with 53(0) although row 100 has isJump set: a film that stands in for a skipped
    // one can't be skipped itself.
    Man::Event().Send("Story(200)");
    arena.Step(0.1f);
    Man::Event().Send("Story(998)");
    arena.Step(0.1f);
    Man::Story()->JumpStory();
    arena.Step(6);
    EXPECT_EQ(events.Take(), "56(200) 53(1) 57(200) 56(100) 53(0) 57(100) 151(8,9,77) 56(998) 53(1) 57(998)")
        << "after the one that stands for the skipped one";

    // ExitStory() and EndStory() drop the queue and the closing message: neither 998 nor
    // 151(8,9,77) follows within 3 seconds.
    for (void (StoryManager::*end)() : {&StoryManager::ExitStory, &StoryManager::EndStory}) {
        hear();
        (Man::Story()->*end)();
        arena.Step(3);
        EXPECT_EQ(events.Take(), "57(100)") << "the level is over";
    }
}

// Scenarios from the server queue up like those from events. While 998 waits behind 100 the actor
// of film 100 must stay, so a request that only waits may not clear the stage.
TEST_F(Stories, TheServersNextOneWaitsAndLeavesTheActorsOnTheStage) {
    Client::LogicGraphicInterface notices;
    PDPlayScenario scenario;
    for (const int id : {100, 998}) {
        scenario.ScenarioID = id;
        notices.OnPlayerScenario(scenario);
        arena.Step(0.5f);
        EXPECT_TRUE(Actor());
    }
    arena.Step(3);
    EXPECT_EQ(events.Take(), "56(100) 53(1) 57(100) 151(8,9,77) 56(998) 53(1) 57(998)");
    // Now nothing is running, so the film starts at once and the former actor is gone without a
    // single step.
    scenario.ScenarioID = 998;
    notices.OnPlayerScenario(scenario);
    EXPECT_FALSE(Actor()) << "nobody of the last one is left";
}

// A thousand requests at once must not lock the player out for long. Without rows (5000 to 5999)
// they are all over within 1.2 seconds, although a single film without a row lasts a second; with
// rows (6000 to 6999) the limit is 9 seconds.
TEST_F(Stories, ManyThatTheServerAsksForHoldNobodyUp) {
    Client::LogicGraphicInterface notices;
    PDPlayScenario scenario;
    for (const int first : {5000, 6000}) {
        // Rows are added for the second lot only, so the first one meets numbers that the table
        // doesn't know.
        if (first == 6000)
            for (int id = first; id < first + 1000; ++id)
                AddToTable<StoryConfig>(R"({"StoryIdList": [{"storyType": 2, "id": )" + std::to_string(id) + "}]}");
        for (int id = first; id < first + 1000; ++id) {
            scenario.ScenarioID = id;
            notices.OnPlayerScenario(scenario);
        }
        EXPECT_TRUE(StoryManager::IsTelling());
        arena.Step(first == 5000 ? 1.2f : 9);
        EXPECT_FALSE(StoryManager::IsTelling());
        EXPECT_TRUE(Man::Input()->IsInputEnabled());
    }
}

// The end of the film is announced within JumpStory() itself, before any step. Its closing message
// follows only as time goes on, which is why 151(8,9,77) belongs to the second Take().
TEST_F(Stories, OneIsSkipped) {
    Begin();
    Man::Story()->JumpStory();
    EXPECT_EQ(events.Take(), "57(100)");
    EXPECT_TRUE(HasSent(":A68601006400000000000000FFFFFFFFFFFFFFFF"));
    arena.Step(3);
    EXPECT_EQ(events.Take(), "151(8,9,77)");
    EXPECT_TRUE(Man::Input()->IsInputEnabled());
}

// Runs one-row films, one for each kind of step. Each lasts 9 seconds and is looked at after 1.5,
// so the effect is seen while the step is still going on. The order matters, as several checks
// build on what an earlier film has left behind.
TEST_F(Stories, EachKindOfStepDoesItsThing) {
    AddTestSound(arena.assets, 17, 5, R"("loop": true)");
    AddToTable<LangConfig>(R"({"key": [1], "value": ["hello"]})");
    AddToTable<ChatStoryConfig>(R"({"dataList": [
        {"id": 1, "sRoleStaticIDs": "-1", "sChatTxt": 1, "sNextIDs": "-1", "fNextIDTime": 9},
        {"id": 2, "sRoleStaticIDs": "5001,77", "nSound": "17,17,17", "sActionName": "attack", "sNextIDs": "-1"}]})");
    auto& door = *engine::Node::Create("door")->Add<MarkSceneObject>();
    door.ID = 4;
    // Registered so that steps and messages can find the object by its number 4.
    Man::Checkpoint()->RegisterObject(door);
    int id = 1000;
    // Adds a film with a fresh number, plays 1.5 seconds of it and returns what was heard. The
    // film's own 56(number) and 53(1) are cut out, so what remains is the effect of the step
    // alone.
    const auto play = [&](const std::string& row) {
        const std::string number = std::to_string(++id);
        AddToTable<StoryConfig>(R"({"StoryIdList": [{"id": )" + number + ", " + row + "}]}");
        // Drops whatever the film before has sent since the last Take(); otherwise it would end up
        // in this film's result.
        events.Take();
        Man::Story()->StartStory(id);
        arena.Step(1.5f);
        return std::string(
            base::Trim(base::Replace(base::Replace(events.Take(), "56(" + number + ")", ""), "53(1)", "")));
    };
    // Skips the film and gives its aftermath time to pass before the next one starts.
    const auto end = [&] {
        Man::Story()->JumpStory();
        arena.Step(1.5f);
    };
    // Plays a step for actor 5001, where variant is the roleCtrlType and more holds further JSON
    // fields, beginning with a comma.
    const auto control = [&](int variant, const char* more = "") {
        play(base::Format(R"("storyType": 4, "storyTime": 9, "int_0": 5001, "roleCtrlType": {0}{1})", variant, more));
    };
    // Variant 1 sends the actor away. Asked for while he isn't there, it still holds against the
    // arrival right after it; four seconds later he may come.
    control(1); // before it comes
    end();
    control(0);
    EXPECT_TRUE(!Actor() || Actor()->IsDead());
    end();
    arena.Step(4);
    control(0);
    ASSERT_TRUE(Actor());
    end();
    // Variant 2 makes him walk to vPos. The tolerance is wide because the check is made on the way
    // or just after, 1.5 seconds into the step.
    control(2, R"(, "vPos": {"_x": 4})");
    EXPECT_NEAR(Actor()->Position().x, 4, 0.7f);
    end();
    // Here vRot is a direction to look in: (0, 0, -1) means a turn of 180 degrees. For variant 0
    // below, vRot holds angles instead, so _y = 90 gives 90 degrees.
    control(5, R"(, "vRot": {"_z": -1})");
    EXPECT_NEAR(Actor()->RotationEuler().y, 180, 2);
    end();
    control(3, R"(, "string_value": "attack", "bool_value": false)");
    EXPECT_TRUE(Actor()->Behavior().IsState<PlayAnimation>());
    end();
    control(0, R"(, "vPos": {"_x": 2}, "vRot": {"_y": 90})");
    EXPECT_NEAR(Actor()->Position().x, 2, 0.1f);
    EXPECT_NEAR(Actor()->RotationEuler().y, 90, 2);
    end();
    control(4, R"(, "int_2": 301)");
    EXPECT_TRUE(Fight::IsUsing(*Actor(), 301));
    end();
    // Giving comes before taking. The other way round, the second case would look for a buff that
    // nobody had given and prove nothing.
    for (const bool gives : {true, false}) {
        control(6, gives ? R"(, "int_2": 900, "bool_value": true)" : R"(, "int_2": 900, "bool_value": false)");
        EXPECT_EQ(Actor()->Ele<RoleBuff>()->GetRunningBuffByID(900) != nullptr, gives);
        end();
    }
    // Variant 7 removes the actor entirely, whereas variant 1 may leave him in the scene as dead,
    // which is why that check accepts both.
    control(7);
    EXPECT_FALSE(Actor());
    end();
    control(0);
    end();
    control(1);
    EXPECT_TRUE(!Actor() || Actor()->IsDead());
    end();
    arena.Step(4);
    control(0);
    end();

    play(R"("storyType": 5, "storyTime": 9, "int_0": 9101)");
    EXPECT_EQ(Man::Effect()->LiveCount(), 1);
    end();
    // The same effect number with effectType 1 takes the effect away instead of showing it.
    play(R"("storyType": 5, "storyTime": 9, "int_0": 9101, "effectType": 1)");
    EXPECT_EQ(Man::Effect()->LiveCount(), 0);
    end();
    // Sounds are counted against what was already playing, so the checks don't depend on other
    // sounds in the arena.
    const int quiet = Man::Media()->LiveCount();
    play(R"("storyType": 6, "storyTime": 9, "int_0": 17, "soundType": 0, "bool_value": false)");
    EXPECT_EQ(Man::Media()->LiveCount(), quiet + 1);
    end();
    EXPECT_EQ(Man::Media()->LiveCount(), quiet) << "one that loops ends with its story";
    // Switches the door off first, so that the message in the next film has something to change.
    play(R"("storyType": 11, "storyTime": 9, "int_0": 4, "bool_value": false)");
    EXPECT_FALSE(door.GetNode()->ActiveSelf());
    end();
    // A message that nobody understands must not keep the one behind it from being sent.
    play(R"json("storyType": 10, "storyTime": 9, "messages": ["Nonsense", "MarkObj(4,SetActive,1)"])json");
    EXPECT_TRUE(door.GetNode()->ActiveSelf());
    end();
    EXPECT_EQ(play(R"("storyType": 9, "storyTime": 9, "int_0": 7)"), "414(1,7)");
    end();
    // The values after the first come straight from the row: fadeAphla gives 2 and 0, the missing
    // _y counting as zero, and color gives 1, 0, 0.
    EXPECT_EQ(
        play(
            R"("storyType": 3, "storyTime": 9, "cameraType": 4, "fadeAphla": {"_x": 2}, "color": {"_x": 1, "_y": 0, "_z": 0})"),
        "55(1,2,0,1,0,0)");
    end();
    EXPECT_EQ(play(R"("storyType": 8, "storyTime": 9, "int_0": 1)"), "52(hello,0)");
    end();
    // Three sounds are listed, yet only one more than before may be playing.
    play(R"("storyType": 8, "storyTime": 9, "int_0": 2, "dialogueType": 2)");
    EXPECT_EQ(Man::Media()->LiveCount(), quiet + 1) << "a call";
    end();
}

// Unlike a skip, ExitStory() doesn't send the closing Mission(77), and it takes the actor away
// too.
TEST_F(Stories, OneIsTornDown) {
    Begin();
    Man::Story()->ExitStory();
    arena.Step(3);
    EXPECT_EQ(events.Take(), "57(100)");
    EXPECT_FALSE(Actor());
    EXPECT_TRUE(Man::Input()->IsInputEnabled());
}

// Ends a film in four ways at three moments and expects camera, panels, input and depth of field
// to be as before each time.
TEST_F(Stories, PanelsAndCameraComeBackHoweverOneEnds) {
    PanelManager& panels = AddPanelsAndFlight();
    // The moments used below fall into different rows: 0.5 is in row 300, 1.5 in the flight of row
    // 301 and 3.5 in the fixed shot of row 302, which lasts from 2 to 4 seconds.
    AddToTable<StoryConfig>(R"json({"StoryIdList": [
        {"id": 300, "storyType": 3, "storyTime": 1, "nextStoryID": 301, "cameraType": 8, "vPos": {"_x": 5}},
        {"id": 301, "storyType": 3, "storyTime": 1, "nextStoryID": 302, "cameraType": 0, "int_0": 7},
        {"id": 302, "storyType": 3, "storyTime": 2, "nextStoryID": 303, "cameraType": 1, "vPos": {"_x": 70}},
        {"id": 303, "storyType": 12, "messages": ["Nonsense(1)", "Mission(77)"]}]})json");
    MainPlayer& player = *Man::Roles()->Current();
    GameCamera& camera = *CamerasManager::Current();
    // The camera follows the player and has a second to settle, so that the state to come back to
    // is known and checked before the first film.
    camera.SetTarget(&player);
    camera.SetCameraMod(Engine::Camera::CAMERA_MOD::AUTO, true);
    arena.Step(1);
    // All three must hold, so one of them being upset is enough for the check during the film,
    // while the check after it needs all of them restored.
    const auto isOverThePlayer = [&] {
        return Distance(camera.CameraTrans()->Position(), player.Position()) < 20 &&
               panels.MiddleParent()->LocalPosition().z == 0 && Man::Input()->IsInputEnabled();
    };
    ASSERT_TRUE(isOverThePlayer());
    // "played" does nothing: the 5 seconds after it are enough for the rest of the film, at most
    // 3.5 seconds.
    const std::pair<const char*, void (*)()> ends[] = {{"played", [] {}},
                                                       {"skipped", [] { Man::Story()->JumpStory(); }},
                                                       {"torn down", [] { Man::Story()->ExitStory(); }},
                                                       {"ended", [] { Man::Story()->EndStory(); }}};
    for (const float moment : {0.5f, 1.5f, 3.5f})
        for (const auto& [way, end] : ends) {
            Man::Story()->StartStory(300);
            arena.Step(moment);
            EXPECT_FALSE(isOverThePlayer());
            // Path 7 lasts 9 but its step only 1, so the flight is cut short. Its offset sits on
            // the camera's parent and must be gone, or the fixed shot at x = 70 would be displaced
            // by it.
            if (moment > 2) {
                EXPECT_EQ(camera.GetRigPosition().x, 70) << "in the fixed shot";
                EXPECT_TRUE(camera.CameraFatherTrans()->LocalPosition() == base::Vec3())
                    << "without the flight before it";
            }
            end();
            arena.Step(5);
            EXPECT_TRUE(isOverThePlayer()) << way << " after " << moment;
            EXPECT_EQ(camera.DOF().GetState(), Engine::Camera::CamPostEffectBase::State::NONE);
        }
}

// The 2 seconds of the film count from the moment the loading screen closes. By 1.9 seconds after
// that, 3.4 have passed since the start and the film must still run; at 2.2 it must be over.
TEST_F(Stories, AFlightOverAWholeOneWaitsForTheLoadingScreenToGoToo) {
    PanelManager& panels = AddPanelsAndFlight();
    AddToTable<StoryConfig>(R"({"StoryIdList": [{"id": 300, "storyType": 1, "storyTime": 2, "int_0": 7}]})");
    panels.ShowLoading();
    Man::Story()->StartStory(300);
    arena.Step(1.5f);
    panels.CloseLoading(0);
    arena.Step(1.9f);
    EXPECT_TRUE(StoryManager::IsTelling());
    arena.Step(0.3f);
    EXPECT_FALSE(StoryManager::IsTelling());
}

// Film 300 turns the camera to 90 degrees for a second and then holds a cameraType 6 step for
// another. Who controls the view in that second step depends on whether the camera has a target.
TEST_F(Stories, AViewFromElsewhereLastsAsLongAsItsStep) {
    AddToTable<StoryConfig>(R"json({"StoryIdList": [
        {"id": 300, "storyType": 3, "storyTime": 1, "nextStoryID": 301, "cameraType": 1, "vRot": {"_y": 90}},
        {"id": 301, "storyType": 3, "storyTime": 1, "cameraType": 6}]})json");
    GameCamera& camera = *CamerasManager::Current();
    // Without a target nothing claims the camera, so the angle remains for all 4 seconds, well
    // past the film's 2.
    camera.SetTarget(nullptr);
    Man::Story()->StartStory(300);
    for (int second = 0; second < 4; ++second) {
        arena.Step(1);
        EXPECT_NEAR(camera.GetRigAngle().y, 90, 0.1f) << "at the choice of a character nothing else takes it";
    }

    // With a target and the AUTO mode the angle set here, 30 about x, is what the camera returns
    // to. It is back at 1.3 seconds, within the second row, and stays so after the end.
    camera.SetTarget(Man::Roles()->Current());
    camera.SetCameraMod(Engine::Camera::CAMERA_MOD::AUTO, true);
    camera.SetLookAngle({30, 0, 0}, 0);
    Man::Story()->StartStory(300);
    arena.Step(0.8f);
    EXPECT_NEAR(camera.GetRigAngle().y, 90, 0.1f);
    arena.Step(0.5f);
    EXPECT_NEAR(camera.GetRigAngle().x, 30, 0.1f);
    arena.Step(2);
    EXPECT_NEAR(camera.GetRigAngle().x, 30, 0.1f);
}

// Film 200 circles in row 201, so after 3 seconds it is still running and only a skip can end it.
TEST_F(Stories, OneThatGoesRoundIsSkippedForAnotherThatCannotBe) {
    int ends = 0;
    Man::Story()->StartStory(200, [&] { ++ends; });
    arena.Step(3);
    Man::Story()->JumpStory();
    // The second skip meets film 100, which began with 53(0), and has no effect: no 57(100) is
    // heard.
    Man::Story()->JumpStory();
    EXPECT_EQ(events.Take(), "56(200) 53(1) 57(200) 56(100) 53(0)");
    arena.Step(3);
    // The callback given for film 200 runs once for the pair, not once for the skipped film and
    // again for its replacement.
    EXPECT_EQ(ends, 1);
    EXPECT_TRUE(Man::Input()->IsInputEnabled());

    // Starts a film from within the end callback of another. The manager must be ready for a new
    // film by the time it calls back, and must not clear the new one afterwards.
    Man::Story()->StartStory(999, [&] { Man::Story()->StartStory(998); });
    EXPECT_TRUE(arena.StepUntil([] { return !Man::Story()->IsRuning(); }, 2.2f)) << "one without a row lasts a second";
    EXPECT_TRUE(Man::Input()->IsInputEnabled());
}

// A skip has to bring about the state that the remaining rows would have led to, even for rows
// that haven't been reached.
TEST_F(Stories, WhoeverComesOrGoesInASkippedOneIsAsAfterIt) {
    // Film 400 fades in row 400 and back in row 403, with an actor coming and going between. Film
    // 410 places the actor at x = 5, sends him to x = 15 and then holds for 9 seconds.
    AddToTable<StoryConfig>(R"json({"StoryIdList": [
        {"id": 400, "storyType": 3, "storyTime": 1, "nextStoryID": 401, "cameraType": 4, "fadeAphla": {"_y": 1}},
        {"id": 401, "storyType": 4, "storyTime": 1, "nextStoryID": 402, "int_0": 5001},
        {"id": 402, "storyType": 4, "storyTime": 1, "nextStoryID": 403, "isEnter": true, "int_0": 5001, "roleCtrlType": 1},
        {"id": 403, "storyType": 3, "storyTime": 1, "cameraType": 4, "fadeAphla": {"_x": 1}},
        {"id": 410, "storyType": 4, "storyTime": 0.2, "nextStoryID": 411, "int_0": 5001, "vPos": {"_x": 5}},
        {"id": 411, "storyType": 4, "storyTime": 0.2, "nextStoryID": 412, "int_0": 5001, "roleCtrlType": 2, "vPos": {"_x": 15}},
        {"id": 412, "storyType": 3, "storyTime": 9, "cameraType": 3}]})json");
    Man::Story()->StartStory(400);
    arena.Step(0.5f);
    events.Take();
    // Skipped at 0.5 seconds, in the first row, yet the fade of row 403 is the first thing heard:
    // from 1 to 0, as its fadeAphla says.
    Man::Story()->JumpStory();
    EXPECT_EQ(events.Take().find("55(1,1,0,"), 0u) << "the picture is there again";
    arena.Step(0.5f);

    // At 0.8 seconds the actor is on his way from 5 to 15. The skip puts him at his goal; if he
    // flies he keeps his height of 5, otherwise he is on the ground.
    for (const bool flies : {false, true}) {
        Man::Story()->StartStory(410);
        arena.Step(0.8f);
        ASSERT_TRUE(Actor() && !Actor()->IsDead());
        if (flies) {
            Actor()->Motion().SetUseGravity(false);
            Actor()->SetPosition({8, 5, 0});
        }
        Man::Story()->JumpStory();
        EXPECT_NEAR(Actor()->Position().x, 15, 0.1f);
        EXPECT_NEAR(Actor()->Position().y, flies ? 5 : 0, 0.1f);
    }
    // Undone before he dies, so that the corpse case below starts from an ordinary actor.
    Actor()->Motion().SetUseGravity(true);

    // A dead actor doesn't count as present, so the film creates another with the same static ID
    // while the body still lies there.
    Actor()->Die();
    arena.Step(0.1f);
    Man::Story()->StartStory(410);
    arena.Step(0.1f);
    EXPECT_EQ(Man::Roles()->FindRolesByStaticID(5001).size(), 2u) << "beside the corpse";
    arena.Step(0.6f);
    // Actor() returns just one of the two and might give the corpse, so the whole list is searched
    // for a living one who has left his starting place at x = 5.
    const RoleManager::RoleList actors = Man::Roles()->FindRolesByStaticID(5001);
    EXPECT_TRUE(
        std::ranges::any_of(actors, [](const auto& actor) { return !actor->IsDead() && actor->Position().x > 5.5f; }));
}

// A film borrows a character who has a life of his own: his AI pauses while it directs him and
// resumes afterwards, and a walk that the level has ordered is finished too.
TEST_F(Stories, AVillagerGoesWhereHeIsSentAndOnWithHisLifeAfterwards) {
    Fight::AddScript<AIConfigX>(6, "AINPCRelax", R"("clipName": "attack")");
    const auto add = [&](float z) {
        const int row = arena.AddRoleRow({.row = R"("mRoleType": 2)"}, 5002);
        return base::Ref<Role>(Man::Roles()->CreatRole(row, {0, 0, z}, {}, true));
    };
    AddToTable<StoryConfig>(R"json({"StoryIdList": [
        {"id": 440, "storyType": 4, "storyTime": 5, "int_0": 5002, "roleCtrlType": 2, "vPos": {"_x": 18, "_z": 6}},
        {"id": 441, "storyType": 4, "storyTime": 1, "int_0": 5002, "roleCtrlType": 5, "vRot": {"_x": 1}},
        {"id": 442, "storyType": 4, "storyTime": 1, "int_0": 5002, "roleCtrlType": 3, "string_value": "attack"}]})json");
    // Both share static ID 5002. The film directs one of them, and the other's AI must not be
    // paused along with his.
    const auto villager = add(6), other = add(-6);
    for (const auto& role : {villager, other}) role->AI().Play(6);
    arena.Step(1);
    Man::Story()->StartStory(440);
    // Looked at half a second before the film's 5 seconds are over, when he has arrived and is
    // still in its hands.
    arena.Step(4.5f);
    EXPECT_NEAR(villager->Position().x, 18, 0.5f);
    EXPECT_TRUE(villager->AI().IsPauseAI());
    EXPECT_FALSE(other->AI().IsPauseAI());
    arena.Step(1);
    EXPECT_TRUE(arena.StepUntil([&] { return villager->AI().StateMachine().CurrentStateName() == "relax"; }));

    // Interrupts a walk to x = -9 with each film in turn: one that sends him the other way to x =
    // 18, one that turns him and one that plays an animation. The SCOPED_TRACE names the film if a
    // check fails.
    for (const int film : {440, 441, 442}) {
        SCOPED_TRACE(film);
        villager->SetPosition({0, 0, 6});
        NPCControlConfigItemFunc control({NPCControl::MoveTo, {{-9, 0, 6}}});
        int ends = 0;
        control.SetRole(villager.Get());
        control.SetOnEnd([&] { ++ends; });
        // The role and the callback are set before the walk is started, and a second passes so
        // that the film catches him on his way.
        control.Active();
        arena.Step(1);
        Man::Story()->StartStory(film);
        EXPECT_TRUE(arena.StepUntil([] { return !StoryManager::IsTelling(); }));
        // The film must not be taken for the end of the walk: the callback may run only when he
        // reaches x = -9 afterwards.
        EXPECT_EQ(ends, 0) << "on his way for a level";
        arena.Step(7);
        EXPECT_EQ(ends, 1);
        EXPECT_NEAR(villager->Position().x, -9, 0.6f);
    }
}

// A row without int_0 directs the player. Three monsters around the goal keep him from reaching
// it, so he is still running at 2.9 seconds; soon after the film's 3 seconds he must be idle and
// not push on forever.
TEST_F(Stories, TheHeroStandsStillAfterOneHoweverManyStoodInHisWay) {
    AddToTable<StoryConfig>(R"json({"StoryIdList": [
        {"id": 450, "storyType": 4, "storyTime": 3, "roleCtrlType": 2, "vPos": {"_x": 5}}]})json");
    for (const float z : {-1.f, 0.f, 1.f}) arena.SpawnMonster({5, 0, z});
    arena.Step(0.5f);
    Man::Story()->StartStory(450);
    arena.Step(2.9f);
    const MainPlayer& player = *Man::Roles()->Current();
    EXPECT_TRUE(player.Behavior().IsState<RunToPointAfterIdle>());
    arena.Step(0.5f);
    EXPECT_TRUE(player.Behavior().IsState<Idle>());
}

TEST_F(Stories, ALongerGlobalStepInTheMiddleLeadsOn) {
    AddToTable<StoryConfig>(R"json({"StoryIdList": [
        {"id": 470, "storyType": 9, "storyTime": 0.3, "nextStoryID": 471, "int_0": 7},
        {"id": 471, "storyType": 1, "storyTime": 1, "nextStoryID": 472},
        {"id": 472, "storyType": 9, "storyTime": 0.3, "int_0": 8}]})json");
    Man::Story()->StartStory(470);
    arena.Step(1.8f);
    EXPECT_EQ(events.Take(), "56(470) 414(1,7) 53(1) 414(1,8) 57(470)");
}

// Whether a sound stops at a skip depends on the flag of the row that started it, not on the rows
// after it.
TEST_F(Stories, ASkipEndsTheSoundsWhoseOwnStepsSaySo) {
    // Sounds of length 30 don't run out within the 10 seconds that the test steps in all, so a
    // lower count can only come from a skip.
    AddTestSound(arena.assets, 18, 30);
    AddTestSound(arena.assets, 19, 30);
    const int quiet = Man::Media()->LiveCount();
    for (const bool ends : {true, false}) {
        const auto sound = [&](int id, int type, int music, bool flag, int next) {
            return base::Format(
                R"({"id": {0}, "storyType": 6, "storyTime": 1, "soundType": {1}, "int_0": {2}, "bool_value": {3}, "nextStoryID": {4}})",
                id, type, music, flag ? "true" : "false", next);
        };
        const int first = ends ? 480 : 490;
        // The second and third rows carry the opposite flag to the first. If a skip went by one of
        // theirs, the count would be wrong in both passes.
        AddToTable<StoryConfig>(R"({"StoryIdList": [)" + sound(first, 0, 18, ends, first + 1) + "," +
                                sound(first + 1, 2, 0, !ends, first + 2) + "," + sound(first + 2, 0, 19, !ends, 0) +
                                "]}");
        // Skips once during the first row and once during the second. The third row isn't reached
        // either time, and its sound 19 must not be started by the skip, or the count would rise.
        for (const float moment : {0.5f, 1.5f}) {
            SCOPED_TRACE(moment);
            Man::Story()->StartStory(first);
            arena.Step(moment);
            const int playing = Man::Media()->LiveCount();
            Man::Story()->JumpStory();
            arena.Step(1.5f);
            EXPECT_EQ(Man::Media()->LiveCount(), ends ? playing - 1 : playing);
        }
    }
    EXPECT_GT(Man::Media()->LiveCount(), quiet);
}

// Being placed by a later step cancels the player's run: he must neither go on to x = 15 nor be
// put there by the skip.
TEST_F(Stories, TheHeroStaysWhereAStepHasPutHimOnHisWay) {
    AddToTable<StoryConfig>(R"json({"StoryIdList": [
        {"id": 465, "storyType": 4, "storyTime": 0.4, "roleCtrlType": 2, "vPos": {"_x": 15}, "nextStoryID": 466},
        {"id": 466, "storyType": 4, "storyTime": 0.2, "vPos": {"_x": 1, "_z": 2}, "nextStoryID": 467},
        {"id": 467, "storyType": 3, "storyTime": 9, "cameraType": 3},
        {"id": 468, "storyType": 4, "storyTime": 0.4, "roleCtrlType": 2, "vPos": {"_x": 15}}]})json");
    const MainPlayer& player = *Man::Roles()->Current();
    // In the first pass the run and the placing belong to one film. In the second, film 468 is
    // over after 0.4 seconds, he is still running at 0.6, and film 466 then places him.
    for (const bool isEarlier : {false, true}) { // also when another film has sent him
        Man::Story()->StartStory(isEarlier ? 468 : 465);
        arena.Step(isEarlier ? 0.6f : 0.8f);
        if (isEarlier) Man::Story()->StartStory(466);
        arena.Step(0.1f);
        Man::Story()->JumpStory();
        arena.Step(2);
        EXPECT_TRUE(IsNear(player.Position(), {1, 0, 2}, 0.1f)) << player.Position().ToString();
        EXPECT_TRUE(player.Behavior().IsState<Idle>());
    }
}

// For an actor it is the other way round from the player: placed at (9, 3) after 0.4 seconds,
// while running, he carries on from there to x = 15.
TEST_F(Stories, AnActorGoesOnFromWhereAStepHasPutHimOnHisWay) {
    AddToTable<StoryConfig>(R"json({"StoryIdList": [
        {"id": 430, "storyType": 4, "storyTime": 0.2, "int_0": 5001, "nextStoryID": 431},
        {"id": 431, "storyType": 4, "storyTime": 0.2, "int_0": 5001, "roleCtrlType": 2, "vPos": {"_x": 15}, "nextStoryID": 432},
        {"id": 432, "storyType": 4, "storyTime": 4, "int_0": 5001, "vPos": {"_x": 9, "_z": 3}}]})json");
    Man::Story()->StartStory(430);
    arena.Step(3);
    EXPECT_NEAR(Actor()->Position().x, 15, 0.5f);
}

// A run outlasts the film that ordered it. The player starts at x = -5; after the 1 second of film
// 460 he is still short of x = 12, and he arrives and becomes idle with nothing directing him.
TEST_F(Stories, TheHeroArrivesAlsoAfterTheFilmThatHasSentHim) {
    AddToTable<StoryConfig>(R"json({"StoryIdList": [
        {"id": 460, "storyType": 4, "storyTime": 1, "roleCtrlType": 2, "vPos": {"_x": 15}},
        {"id": 461, "storyType": 4, "storyTime": 4, "roleCtrlType": 2, "vPos": {"_x": 5}, "nextStoryID": 462},
        {"id": 462, "storyType": 4, "storyTime": 0.2, "roleCtrlType": 2, "vPos": {"_x": 15, "_z": 15}},
        {"id": 463, "storyType": 4, "storyTime": 0.1, "roleCtrlType": 2}]})json");
    const MainPlayer& player = *Man::Roles()->Current();
    Man::Story()->StartStory(460);
    arena.Step(1.2f);
    EXPECT_FALSE(StoryManager::IsTelling());
    EXPECT_LT(player.Position().x, 12);
    arena.Step(5);
    EXPECT_NEAR(player.Position().x, 15, 0.5f);
    EXPECT_TRUE(player.Behavior().IsState<Idle>());

    // Whoever is put on a mount on his way doesn't run in the saddle.
    Role& mount = arena.SpawnMonster({12, 0, 0});
    // Row 463 has no vPos, so he is sent from x = 15 towards the origin and is still running when
    // he is put on the mount.
    Man::Story()->StartStory(463);
    arena.Step(0.2f);
    mount.Body().AttachRole(*Man::Roles()->Current(), CHILD_EFFECT_POINT::TOP, {}, {});
    arena.Step(0.1f);
    EXPECT_TRUE(player.Behavior().IsState<Idle>());
    // Taken off before the mount is destroyed, since he is attached to its body and is needed for
    // the next case.
    mount.Body().DetachRole(*Man::Roles()->Current());
    mount.Destroy();

    // Others stand in his way, until he is sent elsewhere right before the end.
    for (const float z : {-1.f, 0.f, 1.f}) arena.SpawnMonster({5, 0, z});
    // Blocked at x = 5 for 4 seconds, he gets a new goal in a row of just 0.2 seconds. The new
    // goal must replace the old one and be reached after the film has ended.
    Man::Story()->StartStory(461);
    arena.Step(10);
    EXPECT_LT(Distance(player.Position(), {15, 0, 15}), 0.6f);
}

// Sending away an actor who isn't there is remembered and keeps him from coming in the next film,
// but only on the same map: after LeaveMap() he appears.
TEST_F(Stories, WhoeverWasToGoBeforeHeCameMayComeToTheNextMap) {
    AddToTable<StoryConfig>(R"({"StoryIdList": [
        {"id": 430, "storyType": 4, "storyTime": 0.2, "int_0": 5001, "roleCtrlType": 1},
        {"id": 431, "storyType": 4, "storyTime": 0.2, "int_0": 5001}]})");
    for (const bool isNextMap : {false, true}) {
        Man::Story()->StartStory(430);
        arena.Step(0.5f);
        if (isNextMap) Man::Story()->LeaveMap();
        Man::Story()->StartStory(431);
        arena.Step(0.5f);
        EXPECT_EQ(Actor() && !Actor()->IsDead(), isNextMap);
        // Waits before the next pass, so that what the first one has left in force has time to
        // lapse.
        arena.Step(4);
    }
}

TEST_F(Stories, OneThatIsSkippedEndsOnlyItsOwnLines) {
    AddToTable<ChatStoryConfig>(R"json({"dataList": [
        {"id": 1, "sRoleStaticIDs": "-1", "fNextIDTime": 0.6, "sNextIDs": "2"},
        {"id": 2, "sRoleStaticIDs": "-1", "fNextIDTime": 0.6, "sNextIDs": "-1", "message": "Mission(77)"},
        {"id": 3, "sRoleStaticIDs": "-1", "fNextIDTime": 0.6, "sNextIDs": "-1", "message": "Mission(77)"}]})json");
    AddToTable<StoryConfig>(
        R"({"StoryIdList": [{"id": 420, "storyType": 8, "storyTime": 9, "dialogueType": 0, "int_0": 3}]})");
    // The level's talk starts before the film in one pass and after it in the other, so the skip
    // can't simply end the latest or the earliest talk. Either way its first line of 0.6 seconds
    // is still running at the skip.
    for (const bool isEarlier : {true, false}) {
        if (isEarlier) Man::Chat()->ShowChatBubbleStory(1, false);
        arena.Step(0.3f);
        Man::Story()->StartStory(420);
        if (!isEarlier) Man::Chat()->ShowChatBubbleStory(1, false);
        arena.Step(0.2f);
        Man::Story()->JumpStory();
        events.Take();
        arena.Step(2);
        EXPECT_EQ(events.Take(), "151(8,9,77)") << "of the level's own lines";
    }
}

// The end callback of a talk runs once when another tale replaces it or the panel is closed, and
// not at all once its map has been left.
TEST_F(Stories, ATalkEndsBeforeAnythingElseIsToldAndNotAtAllWithItsMap) {
    AddToTable<LangConfig>(R"({"key": [2], "value": ["bye"]})");
    AddToTable<ChatStoryConfig>(R"json({"dataList": [
        {"id": 1, "sRoleStaticIDs": "-1", "sChatTxt": 2, "fNextIDTime": 9, "sNextIDs": "-1"},
        {"id": 3, "sRoleStaticIDs": "31", "sChatTxt": 2, "fDuration": 1, "sNextIDs": "4"},
        {"id": 4, "sRoleStaticIDs": "31", "sChatTxt": 2, "fDuration": 1, "sNextIDs": "-1"}]})json");
    int ends = 0;
    const auto talk = [&] {
        Man::Chat()->ShowRoleChatStory(3, 0, [&] { ++ends; });
        arena.Step(0.1f);
        EXPECT_TRUE(events.Take().starts_with("50("));
    };
    talk();
    // The callback has run by the time this call returns, before any step. The events keep the
    // same order: 51() closes the talk before the new line appears.
    Man::Chat()->ShowChatStory(1, 0);
    EXPECT_EQ(ends, 1);
    arena.Step(0.1f);
    EXPECT_EQ(events.Take(), "51() 52(bye,0)");

    talk();
    Man::Chat()->CloseChatPanel();
    arena.Step(3);
    EXPECT_EQ(ends, 2);
    EXPECT_EQ(events.Take(), "51()") << "and not the next line as a tale";

    // Leaves the map in the middle of a talk. Neither a new film, nor its skip, nor taps on the
    // next map may wake the old callback, so the count stays at 2.
    talk();
    arena.LeaveMap();
    arena.EnterMap();
    arena.SpawnPlayer();
    Man::Story()->StartStory(100);
    arena.Step(0.5f);
    Man::Story()->JumpStory();
    for (int taps = 0; taps < 3; ++taps) Man::Chat()->OnClickNextChat();
    arena.Step(3);
    EXPECT_EQ(ends, 2);
}

// Compares told lines, which move on with time, with lines spoken by a role, which can wait for a
// tap.
TEST_F(Stories, LinesFollowByTimeOrByTaps) {
    // The text has three forms separated by bars, and this player is shown the first one.
    AddToTable<LangConfig>(R"({"key": [1, 2], "value": ["he|she|it", "bye"]})");
    AddToTable<ChatStoryConfig>(R"json({"dataList": [
        {"id": 1, "sRoleStaticIDs": "-1", "sChatTxt": 1, "fDuration": 3, "fNextIDTime": -1, "sNextIDs": "2", "TalkerName": "Ann"},
        {"id": 2, "sRoleStaticIDs": "-1", "sChatTxt": 2, "fDuration": 1, "fNextIDTime": 1, "sNextIDs": "-1"},
        {"id": 3, "sRoleStaticIDs": "31", "sChatTxt": 2, "fNextIDTime": -5, "sNextIDs": "-1", "TalkerName": "Wolf", "ang": "(1,2,3)"}]})json");
    Man::Event().Send("Chat_TXT_Delay(1)");
    arena.Step(1.1f);
    EXPECT_EQ(events.Take(), "52(<color=#cc8851>Ann：</color>he,3)");
    Man::Chat()->OnClickNextChat();
    arena.Step(2.9f);
    EXPECT_EQ(events.Take(), "");
    arena.Step(5);
    EXPECT_EQ(events.Take(), "52(bye,1)");

    int closed = 0;
    Man::Chat()->ShowRoleChatStory(3, 0, [&] { ++closed; });
    arena.Step(5);
    // Here the talker's name is a value of its own, whereas 52 has it coloured within the text.
    // The 1,2,3 comes from the row's ang.
    EXPECT_EQ(events.Take(), "50(bye,31,Wolf,0,0,0,0,1,2,3,0,3)");
    // With a negative fNextIDTime the line stays open for all 5 seconds until it is tapped. Of the
    // two taps below, just one closing is reported.
    EXPECT_EQ(closed, 0);
    for (int taps = 0; taps < 2; ++taps) Man::Chat()->OnClickNextChat();
    EXPECT_EQ(closed, 1);
}

// Changes the server's record of quest 78 step by step and checks which tips and updates follow.
TEST_F(Stories, AMissionFollowsTheServersCounts) {
    MissionManager& missions = *Man::Mission();
    // The quest has a table row but isn't in the player's box yet, so there is no mission for it.
    EXPECT_FALSE(missions.GetMission(78));
    DBQuest& record = Accept(78);
    // The count is set before the mission is first asked for, so 2 is what it begins with and
    // gives no tip.
    record.Flag[0] = 2;
    const auto mission = missions.GetMission(78);
    // An ASSERT, because the next line takes the first condition by index.
    ASSERT_EQ(mission->GetConfigNum(), 2);
    EXPECT_EQ(mission->Conditions[0]->Desc, "击败Wolf");
    EXPECT_EQ(events.Take(), "") << "no tip for what it begins with";
    record.Flag[0] = 3;
    missions.UpdateMissionInfo(78);
    EXPECT_EQ(events.Take(), "138(击败Wolf,3,5) 25(78)");
    EXPECT_FALSE(missions.IsKillMonsterCondition(78));
    // No update is called for this change: the condition reads the record directly, and 7 of the 5
    // needed is enough. The action index then moves from the first condition to the second, at
    // index 1.
    record.Flag[0] = 7;
    EXPECT_TRUE(missions.IsKillMonsterCondition(78));
    EXPECT_EQ(mission->GetActionIndex(), 1);
    record.Status = QS_COMPLETE;
    missions.UpdateMissionInfo(78);
    // The count shown is limited to what is needed: 5 of 5, although the record says 7.
    EXPECT_EQ(events.Take(), "138(击败Wolf,5,5) 27(78) 25(78)");
}

// Goes through the choice and creation of a character, with films that have no rows here and
// camera paths of half a second.
TEST_F(Stories, AProfessionIsChosenAndSetsOut) {
    using enum RoleStage::STEP;
    using engine::Node;
    for (const char* path : {"-5339352", "-5432188", "-5555540", "-1823852", "-1818142"})
        AddToTable<GoPathConfig>(
            std::string(R"({"dataList": [{"ID": )") + path +
            R"(, "paths": [{"class": "GoTweenConfigItem", "duration": 0.5, "Positions": [{}, {"_x": 1}]}]}]})");
    // The inner calls run first, so Map is the root and WeiJin_0 the innermost node, giving the
    // path Map, Fashion_0, WeiJin, WeiJin_0.
    Node* model = Node::Create("WeiJin_0", Node::Create("WeiJin", Node::Create("Fashion_0", Node::Create("Map"))));
    model->Add<ModelComponent>();
    LoginManager& login = *Man::LoginMgr();
    CharModelList& characters = LogicPlayer().GetCharList();
    // With a character on the account, entering starts no film. Once the list is empty, the same
    // two calls start film 1001101.
    characters.Add(CharModel());
    login.UpdateRoleList();
    login.OnEnter();
    EXPECT_EQ(events.Take(), "");
    characters.CleanUp(); // another account
    login.UpdateRoleList();
    login.OnEnter();
    EXPECT_EQ(events.Take(), "56(1001101) 53(1)");
    login.ShowSelectRole(2, 0);
    // A model that isn't chosen is moved far below the scene rather than switched off, and comes
    // back to height 0 when chosen.
    EXPECT_EQ(model->LocalPosition().y, -20000);
    login.ShowSelectRole(1, 0);
    arena.Step(2);
    EXPECT_EQ(model->LocalPosition().y, 0);
    EXPECT_EQ(login.ActStep(), ChooseWeiJin);
    events.Take();

    PDCreateCharResult made;
    made.Result = 0;
    made.NewChar.CharGUID = 5;
    login.OnCreateRoleResult(made);
    arena.Step(2);
    // The 5 in the last event is the CharGUID of the new character; it is sent only after the film
    // has ended.
    EXPECT_EQ(events.Take(), "56(1001201) 53(1) 137(false) 57(1001201) 9(5)");
    EXPECT_EQ(login.ActStep(), Finish);

    // The connection is lost in the middle of another choice.
    login.ShowSelectRole(2, 0);
    // The path lasts 0.5 seconds, so the scene is left with the flight under way. If it weren't
    // stopped, the camera's parent would move on during the 0.2 seconds below.
    arena.Step(0.1f);
    CreateSceneLogic(EnumMapType_Role_Select)->Exit();
    const base::Vec3 place = CamerasManager::Current()->CameraFatherTrans()->Position();
    arena.Step(0.2f);
    EXPECT_EQ(CamerasManager::Current()->CameraFatherTrans()->Position(), place);
}

// Going back to the login tears the film down at once: its end is heard without a step, its
// closing message is not, and both actor and player are gone.
TEST_F(Stories, TheWayBackToTheLoginEndsThem) {
    LoginManager& login = *Man::LoginMgr();
    EXPECT_EQ(login.GetRadomName(), "");
    // Both rows hold the same names, so the result is known whichever of them is drawn. Without
    // the table the name is empty.
    arena.tables.Add("NickName", "INT STRING STRING\nID LastName FirstName\n1 Al Bo\n2 Al Bo");
    EXPECT_EQ(login.GetRadomName(), "AlBo");
    Begin();
    login.BackToLoginScene();
    EXPECT_EQ(events.Take(), "57(100) 174(false)");
    EXPECT_FALSE(Actor() || Man::Roles()->Current());
    arena.Step(1);
    EXPECT_TRUE(Man::Input()->IsInputEnabled());
}

// An unknown number also gives a list with one entry, but that entry holds no StoryInfo, so
// callers must check it and not the size.
TEST_F(Stories, EachStepIsAnEntryOfTheirTable) {
    AddToTable<StoryConfig>(R"({"StoryIdList": [{"id": 7, "storyTime": 3}]})");
    const auto entry = StoryConfig::Instance().GetInstanceData(7);
    ASSERT_EQ(entry.size(), 1u);
    EXPECT_EQ(entry[0].As<StoryInfo>()->storyTime, 3);
    EXPECT_FALSE(StoryConfig::Instance().GetInstanceData(8).at(0).As<StoryInfo>());
}

// The same object is read three times, and the type may be given as a name or as a number. The
// rows of five cells lack the flag column, so the data cell is the last one, not the one at a
// fixed place.
TEST(StoryInfo, HasATextForm) {
    StoryInfo row;
    row.ReadData(std::vector<std::string>{"7", "CAMERA", "2.5", "8", "True", "SHAKE|4"});
    EXPECT_EQ(std::tuple(row.id, row.storyTime, row.isEnter, row.int_1), std::tuple(7, 2.5f, true, 4));
    row.ReadData(std::vector<std::string>{"7", "6", "1", "0", "1|7|0.1"});
    // The cell has three parts, but SaveData() writes four: the one left out when reading is
    // spelled out.
    row.SaveData();
    EXPECT_EQ(row.strData, "1|7|0.1|1");
    // Within the cell a bar separates messages, so a comma inside a message is written as ~.
    // Reading turns Stage(1~Active) into Stage(1,Active), and saving turns it back.
    row.ReadData(std::vector<std::string>{"7", "END", "1", "0", "Stage(1~Active)|Story(2)"});
    EXPECT_EQ(row.messages, (std::vector<std::string>{"Stage(1,Active)", "Story(2)"}));
    row.SaveData();
    EXPECT_EQ(row.strData, "Stage(1~Active)|Story(2)");
}

// Checks how many cells a row needs and which column goes to which field. Seven cells are refused
// and nine are enough.
TEST(ChatBubbleData, IsReadFromTheCellsOfATextRow) {
    const std::vector<std::string> cells{"7",    "0,12",   "901", "wave", "31", "2.5", "8,9",     "-1",
                                         "Go()", "Cadric", "1.5", "3",    "2",  "-4",  "(1,2,3)", "6"};
    ChatBubbleData line;
    // Set beforehand to show that a short row leaves the fields of its missing columns as they
    // were.
    line.autoTime = 5;
    EXPECT_FALSE(line.ReadLine(std::span(cells).first(7)));
    // A refused row must leave the object untouched, so the id from its first cell isn't taken
    // over.
    EXPECT_EQ(line.id, 0);
    EXPECT_TRUE(line.ReadLine(std::span(cells).first(9)));
    EXPECT_EQ(line.message, "Go()");
    EXPECT_EQ(line.autoTime, 5) << "the later columns may be missing";
    EXPECT_TRUE(line.ReadLine(cells));
    EXPECT_EQ(std::tuple(line.id, line.sRoleStaticIDs, line.nSound, line.sActionName, line.sChatTxt, line.fDuration),
              std::tuple(7, "0,12", "901", "wave", 31, 2.5f));
    EXPECT_EQ(std::tuple(line.sNextIDs, line.fNextIDTime, line.TalkerName, line.bClickTimer),
              std::tuple("8,9", -1, "Cadric", 1.5f));
    // In the row, offsetY comes first, then sacal and then offsetX; the differing values 3, 2 and
    // -4 would reveal a mix-up.
    EXPECT_EQ(std::tuple(line.offsetY, line.sacal, line.offsetX, line.ang, line.autoTime),
              std::tuple(3, 2, -4, "(1,2,3)", 6));
}
