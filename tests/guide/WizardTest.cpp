/*
 * Plays tutorial guides from small JSON tables and checks what they show, hold, send and unlock. A
 * test hands its table to Begin, in some cases after SetProgress has set which guide the player's
 * records have as done, then reports conditions through WizardManager::Report or a script and
 * steps frames. Results are read from the events gathered by Hear and Said, from the session's
 * messages, and from global state such as the time scale and the AI pause. Said and the session
 * give what has come since they were last asked, so the order of the checks matters.
 */
#include "guide/Wizard.h"

#include "base/Format.h"
#include "common/framework/EventManager.h"
#include "common/gestures/TouchAndMouseInput.h"
#include "engine/canvas/Canvas.h"
#include "engine/core/Time.h"
#include "guide/WizardConfig.h"
#include "guide/WizardManager.h"
#include "guide/WizardOperationBase.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/protocol/items/ItemMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "logic/protocol/quests/QuestMessages.h"
#include "logic/session/LogicClient.h"
#include "resources/tables/OtherConfig.h"
#include "script/host/UI_EVENT_TYPE.h"
#include "support/game/GuideTest.h"
#include "support/game/TestAssets.h"
#include "ui/hud/ControlPanel.h"
#include "world/ai/AIManager.h"
#include "world/content/dungeons/CheckpointLonghaihuangdi1.h"
#include "world/level/CheckpointManager.h"
#include "world/mission/MissionManager.h"

using namespace ClientLogic;
using enum WizardConditionType;

namespace {

// Adds to the guide fixture a compact reading of guide records, so that a run of messages can be
// compared with a single string.
class WizardTest : public GuideTest {
protected:
    /// What the next messages tell the server of guides: "10000:3,-1".
    std::string Records(int count) const {
        std::string told;
        while (count-- > 0) {
            // Each pass takes one message from the session, so count has to cover the records sent
            // since the last reading. The three arguments are the guide's id and two numbers: 3
            // and -1 when guide 10000 starts, 4 and 1 when it has ended.
            const auto record = session->Receive<PDClientToPlayerCS>();
            EXPECT_EQ(record.CmdID, PDClientToPlayerCS::WizardData);
            told +=
                base::Format("{0}:{1},{2} ", record.GetArg_INT64(0), record.GetArg_INT64(1), record.GetArg_INT64(2));
        }
        // The loop leaves a blank after the last record. Trimming it lets expected strings be
        // written with single blanks between records.
        return std::string(base::Trim(told));
    }
};

// Despite the name there are four entries: the main guides 10000, 10001 and 10002, chained by
// nextID, and guide 20, which 10000 lists in commonTrigIDs. A guide's wizardID picks its list of
// steps in mContent, so 10000 and 10002 share list 1. mParams ties a button to the guide that
// unlocks it, and mRedDotList leads from a red dot to such a button.
constexpr const char* TwoGuides = R"json({"mWizard": {
    "10000": {"id": 10000, "type": 1, "nextID": 10001, "sceneTypeID": [0], "triggerID": ["OnOpenUI$MainPanel"],
              "wizardID": 1, "commonTrigIDs": [20]},
    "10001": {"id": 10001, "type": 1, "nextID": 10002, "sceneTypeID": [0], "triggerID": ["OnStoryEnd$7"], "wizardID": 2,
              "conditionID": ["LevelMoreEqualThan$5"], "preActions": ["ControlTimeContinue(0)"],
              "interruptCondition": ["OnCloseUI$BagPanel"], "interruptAction": ["ChangeMainUI$back"]},
    "10002": {"id": 10002, "type": 1, "sceneTypeID": [0], "triggerID": ["OnStoryEnd$99"], "wizardID": 1},
    "20": {"id": 20, "type": 3, "sceneTypeID": [0], "triggerID": ["OnMonsterDie$5"], "wizardID": 3}},
  "mContent": {
    "1": [{"id": 1, "finishCondition": "OnClickUI$Bag"}],
    "2": [{"id": 2, "wizard": ["ChangeMainUI$first"], "finishCondition": "OnClickUI$Item"},
          {"id": 2, "preCondition": "[职业]=9", "wizard": ["ChangeMainUI$others"], "finishCondition": "OnClickUI$Never"},
          {"id": 2, "trigCondition": "OnOpenUI$Tips", "wizard": ["ChangeMainUI$second"], "finishCondition": "OnClickUI$Use",
           "exitActions": ["ControlTimeContinue(1)"]}],
    "3": [{"id": 3, "wizard": ["DelayTimeWithingContent$0.5"], "finishCondition": "NoCondition"}]},
  "mParams": {"MainPanel_Bag": "10001", "MainPanel_Pet": "20"}, "mRedDotList": {"bag": "MainPanel_Bag"}})json";

TEST_F(WizardTest, TheFirstGuideStartsWithThePlayersRecordsAndTellsTheServerOfItsEnd) {
    // The numbers only select which events are gathered. Said lists them in the order in which
    // they were sent, here 180, 181, 177.
    Hear({177, 180, 181});
    Begin(TwoGuides);
    EXPECT_EQ(Said(), "180() 181() 177()");
    // No OnOpenUI has been reported by the test, yet the start of guide 10000 is already recorded
    // when Begin returns.
    EXPECT_EQ(Records(1), "10000:3,-1");
    // The step waits for a click on Bag. A click on another button must neither end it nor send
    // anything.
    WizardManager::Report(OnClickUI, "Map");
    EXPECT_EQ(session->Sent(), "");
    // The script gives the condition as a bare number. With 'Bag' it ends the step whose
    // finishCondition is OnClickUI$Bag, so 13 has to remain the number of OnClickUI.
    Run("Other.SendCondition(13, 'Bag')");
    EXPECT_EQ(Records(2), "10000:4,-1 10000:4,1");
    EXPECT_EQ(session->Receive<PDClientDataUserGuide>().KeyVal.Value, 10000);
    EXPECT_EQ(Guide().MainWizardID(), 10001);
}

TEST_F(WizardTest, AnotherCharacterHearsNothingOfThemUntilHisRecordsCome) {
    // The progress names the last guide that is done, not the one to play: with 10001 done, its
    // nextID makes 10002 the main guide.
    SetProgress(10001);
    Begin(TwoGuides);
    ASSERT_EQ(Guide().MainWizardID(), 10002);
    // The guides are set up again without OnInitWizardData, which brings in the records.
    // OnStoryEnd with 99 is exactly the trigger of 10002, so nothing but the missing records keeps
    // it from starting.
    Guide().InitAllWizard();
    WizardManager::Report(OnStoryEnd, 99);
    EXPECT_FALSE(Guide().IsOnWizard(10002));
    EXPECT_EQ(session->Sent(), "");
}

TEST_F(WizardTest, TheConsoleSetsThem) {
    SetProgress(10000);
    Begin(TwoGuides);
    base::LogRecorder log;
    // Console commands go through the script function for chat commands, marked by "!!". Each must
    // leave the script's output empty, so a script error shows up here.
    const auto type = [this](const std::string& line) { EXPECT_EQ(Run("Other.GMCommond('!!" + line + "')"), ""); };
    type("wizard");
    // The Chinese log line counts one loose guide, which is guide 20, the only entry outside the
    // main chain.
    EXPECT_TRUE(log.Contains("共有 1 个零散引导"));
    type("wizard 10002");
    EXPECT_EQ(Guide().MainWizardID(), 10002);
    type("finshwizard");
    EXPECT_TRUE(Guide().IsOnFinished(20));
    // Choosing a guide that counts as finished takes that mark away again, so it can be played
    // once more.
    type("wizard 20");
    EXPECT_FALSE(Guide().IsOnFinished(20));
    // The console may go back behind the player's progress. It only selects the guide, whose own
    // trigger still has to be reported before it runs.
    type("wizard 10000");
    WizardManager::Report(OnOpenUI, "MainPanel");
    ASSERT_TRUE(Guide().IsOnWizard(10000));
    type("interruptwizard");
    EXPECT_FALSE(Guide().IsOnWizard(10000));
    // After the reset the main guide follows from the progress again: 10000 is done, so 10001 is
    // next, whatever the console had chosen before.
    type("resetwizard");
    Step(3);
    EXPECT_EQ(Guide().MainWizardID(), 10001);
}

TEST_F(WizardTest, AllMainGuidesCountAsFinishedOnceTheConsoleHasFinishedThem) {
    SetProgress(10000);
    Begin(R"({"mWizard": {"10000": {"id": 10000, "type": 1, "nextID": 10001}, "10001": {"id": 10001, "type": 1},
                          "65000": {"id": 65000, "type": 1}}})");
    EXPECT_FALSE(Guide().IsOnFinished(10001));
    Guide().FinshAllWizard();
    // Id 64999 has no entry in the table and lies just below the entry 65000. It is expected to
    // count as finished too, although nothing could have been played under that id.
    EXPECT_TRUE(Guide().IsOnFinished(10001) && Guide().IsOnFinished(64999));
}

TEST_F(WizardTest, StepsFollowEachOtherAndAnInterruptionBeginsAnew) {
    SetProgress(10000);
    Begin(TwoGuides);
    Hear({static_cast<int>(Com::Define::UI_EVENT_TYPE::UI_EVENT_SHOW_UI)});
    // Cuts the event's number off and keeps its arguments, so "(first)" can be compared without
    // knowing the number. An empty result is returned as it is, because substr would throw on the
    // npos that find gives for it.
    const auto shown = [&] {
        const std::string said = Said();
        return said.empty() ? said : said.substr(said.find('('));
    };
    WizardManager::Report(OnStoryEnd, 7);
    EXPECT_FALSE(Guide().IsOnWizard(10001)) << "the player's level is too low";
    session->Player().SetLevel(5);
    // The condition is judged when the trigger arrives. Raising the level does not start the guide
    // by itself here, so the trigger is reported a second time.
    WizardManager::Report(OnStoryEnd, 7);
    EXPECT_EQ(shown(), "(first)");
    Step();
    EXPECT_EQ(engine::Time::Scale(), 0);
    // MainPanel_Bag belongs to guide 10001 in mParams. While that guide is running, the plain
    // question is answered with False, and the one with the extra true with True.
    Expect({{"return Other.IsUIUnlock('MainPanel', 'Bag'), Other.IsUIUnlock('MainPanel', 'Bag', true)", "False|True"}});

    // The first step is still open, and the ControlTimeContinue(1) in the table stands in the
    // exitActions of the last one. The time scale therefore returns to 1 because the interruption
    // gives it back, not because an action sets it.
    WizardManager::Report(OnCloseUI, "BagPanel");
    EXPECT_EQ(shown(), "(back)");
    Step();
    EXPECT_EQ(engine::Time::Scale(), 1);
    EXPECT_FALSE(Guide().IsOnWizard(10001));

    WizardManager::Report(OnStoryEnd, 7);
    EXPECT_EQ(shown(), "(first)");
    // The click on Item ends the first step. The second asks for profession 9 and is passed over,
    // and the third waits for OnOpenUI$Tips, so the click on Use comes too early and has to be
    // repeated below.
    WizardManager::Report(OnClickUI, "Item");
    WizardManager::Report(OnClickUI, "Use");
    EXPECT_EQ(shown(), "") << "one step is for another profession, and the next waits for its panel";
    WizardManager::Report(OnOpenUI, "Tips");
    EXPECT_EQ(shown(), "(second)");
    WizardManager::Report(OnClickUI, "Use");
    Step();
    EXPECT_EQ(engine::Time::Scale(), 1);
    // The guide's end is seen in three ways: directly, through the button that mParams ties to
    // 10001, and through the red dot "bag", which leads to the same button.
    Expect({{"return Other.IsOnFinished(10001), Other.IsUIUnlock('MainPanel', 'Bag'), Other.IsRedDotUnlock('bag')",
             "True|True|True"}});
}

TEST_F(WizardTest, AGuideGivesBackWhatItHoldsWhenAnotherTakesItsPlace) {
    Begin(R"json({"mWizard": {"10000": {"id": 10000, "type": 1, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"],
                                        "preActions": ["PauseAI(0)", "StopPlayerMissionAI(0)", "SetContol10202(1,0)",
                                                       "ControlTimeContinue(0.2,1,0.5)"], "wizardID": 1},
                              "10001": {"id": 10001, "type": 1, "wizardID": 1}},
              "mContent": {"1": [{"id": 1, "finishCondition": "OnClickUI$Bag"},
                                 {"id": 1, "wizard": ["WizardInterruptRollBack(1,10001)"]}]}})json");
    Hear({174});
    // ResId 3 has to match the template number below, since that is how the panel finds its node.
    // The template must be complete before OnInitialize builds the panels.
    tables.Add("UIRes", "INT STRING INT INT\nSystemID Name ResId InsAmount\n11800 ControlPanel 3 1");
    TestAssets assets;
    engine::Node* stick = assets.Template(3, "ControlPanel");
    stick->Add<engine::RectTransform>();
    stick->Add<ControlPanel>();
    panels->OnInitialize();
    Step(3);
    const ControlPanel& control = base::Deref(panels->Control());
    // Three ways to take a running guide away. The order matters: the first two leave 10000 as the
    // main guide, so OnStoryEnd can start it again, while the rollback moves on to 10001 and must
    // come last.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"the records come again",
         [] {
             Guide().OnInitWizardData();
             Step(3);
         }},
        {"the console sets another", [] { Guide().ResetMainWizard(10000); }},
        {"it rolls back", [] { WizardManager::Report(OnClickUI, "Bag"); }}};
    for (const auto& [name, way] : ways) {
        SCOPED_TRACE(name);
        WizardManager::Report(OnStoryEnd);
        Step();
        ASSERT_TRUE(Guide().IsOnWizard(10000));
        EXPECT_EQ(engine::Time::Scale(), 0.2f);
        EXPECT_TRUE(Man::AI().PauseAllAI);
        EXPECT_FALSE(control.Touch().OnStart);
        // Drops the events of the guide's start, so that the check below sees only what the way of
        // ending it has sent.
        Said();
        base::LogRecorder log;
        way();
        EXPECT_EQ(Said(), "174(false)");
        EXPECT_TRUE(log.Contains("SetMissionCanStart:True"));
        EXPECT_TRUE(control.Touch().OnStart) << "the joystick";
        // The mission event and the joystick are given back at once. The time scale and the AI are
        // read only after 15 frames of 0.1, which is 1.5 in all.
        Step(15, 0.1f);
        EXPECT_EQ(engine::Time::Scale(), 1);
        EXPECT_FALSE(Man::AI().PauseAllAI);
    }
    EXPECT_EQ(Guide().MainWizardID(), 10001);
}

TEST_F(WizardTest, AGuideThatHasBeenReplacedHoldsNothingMore) {
    // Several lists call WizardInterruptRollBack and then go on to another action. Guide 10004
    // shows that those later actions still run: its ManualAct(next) is the only thing that can
    // trigger 10005. What matters is who holds the result, so a pause asked for by a guide already
    // gone must not stay.
    Begin(R"json({"mWizard": {
        "10000": {"id": 10000, "type": 1, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"], "wizardID": 1},
        "10001": {"id": 10001, "type": 1, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"], "wizardID": 2},
        "10002": {"id": 10002, "type": 1, "nextID": 10003, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"], "wizardID": 3},
        "10003": {"id": 10003, "type": 1, "assistID": [30]},
        "10004": {"id": 10004, "type": 1, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"], "wizardID": 5},
        "10005": {"id": 10005, "type": 1, "sceneTypeID": [0], "triggerID": ["OnManualAct$next"], "wizardID": 6},
        "30": {"id": 30, "type": 2, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"], "wizardID": 4}},
      "mContent": {
        "1": [{"id": 1, "preActions": ["WizardInterruptRollBack(0)"], "wizard": ["PauseAI(0)"]}],
        "2": [{"id": 1, "wizard": ["WizardInterruptRollBack(0)", "PauseAI(0)"]}],
        "5": [{"id": 1, "wizard": ["WizardInterruptRollBack(1,10005)", "ManualAct(next)"]}],
        "6": [{"id": 1, "wizard": ["PauseAI(0)"]}],
        "3": [{"id": 1, "wizard": ["SynWizardIDToServer"], "finishCondition": "OnClickUI$Bag"},
              {"id": 1, "wizard": ["WizardInterruptRollBack(0)"]}],
        "4": [{"id": 1, "wizard": ["PauseAI(0)", "ControlTimeContinue(0)"]}]}})json");
    for (const int id : {10000, 10001}) {
        SCOPED_TRACE(id);
        // The rollback happens inside the report itself, in the step's preActions for 10000 and in
        // its main actions for 10001, so no frame is stepped before the checks.
        Guide().UpdateMainWizard(id);
        WizardManager::Report(OnStoryEnd);
        EXPECT_FALSE(Guide().IsOnWizard(id));
        EXPECT_FALSE(Man::AI().PauseAllAI);
    }
    Guide().UpdateMainWizard(10004);
    WizardManager::Report(OnStoryEnd);
    EXPECT_TRUE(Guide().IsOnWizard(10005));
    EXPECT_TRUE(Man::AI().PauseAllAI) << "the next one holds it";

    // Also one that the server has as done is begun anew.
    Guide().UpdateMainWizard(10002);
    WizardManager::Report(OnStoryEnd);
    SetProgress(10002);
    // Plays the server's answer that 10002 is done while it is still running. The click then leads
    // to WizardInterruptRollBack(0), which has to keep 10002 as the main guide instead of moving
    // on to 10003.
    Guide().OnWizardID();
    WizardManager::Report(OnClickUI, "Bag");
    EXPECT_EQ(Guide().MainWizardID(), 10002);
    EXPECT_FALSE(Guide().IsOnWizard(10002));

    // Guide 10003 has no trigger and no steps of its own. What pauses the AI and stops time is
    // guide 30, which assists it, and EndRunning has to release that as well.
    Guide().UpdateMainWizard(10003);
    WizardManager::Report(OnStoryEnd);
    Step();
    EXPECT_TRUE(Man::AI().PauseAllAI);
    EXPECT_EQ(engine::Time::Scale(), 0);
    Guide().EndRunning();
    Step();
    EXPECT_FALSE(Man::AI().PauseAllAI);
    EXPECT_EQ(engine::Time::Scale(), 1);
    WizardManager::Report(OnStoryEnd);
    EXPECT_TRUE(Man::AI().PauseAllAI) << "it may begin anew";
}

TEST_F(WizardTest, AGuideEndsWithThoseThatAssistIt) {
    Begin(R"json({"mWizard": {
        "10000": {"id": 10000, "type": 1, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"], "assistID": [30], "wizardID": 1},
        "10001": {"id": 10001, "type": 1, "wizardID": 1},
        "30": {"id": 30, "type": 2, "sceneTypeID": [0], "triggerID": ["OnMonsterDie$5"], "preActions": ["PauseAI(0)"],
               "wizardID": 2}},
      "mContent": {"1": [{"id": 1, "finishCondition": "OnClickUI$Bag"}],
                   "2": [{"id": 1, "finishCondition": "OnClickUI$Map", "exitActions": ["WizardInterruptRollBack(1,10001)"]}]}
      })json");
    // Guide 30 may run as soon as 10000 is the main guide, even before 10000 itself has started.
    // It holds the AI until OnStoryEnd starts 10000.
    WizardManager::Report(OnMonsterDie, 5);
    EXPECT_TRUE(Man::AI().PauseAllAI);
    WizardManager::Report(OnStoryEnd);
    EXPECT_FALSE(Man::AI().PauseAllAI) << "nothing reaches them while it runs";

    Guide().UpdateMainWizard(10000);
    WizardManager::Report(OnMonsterDie, 5);
    EXPECT_TRUE(Man::AI().PauseAllAI);
    // Ends the assisting guide, whose exit action rolls back to 10001. The main guide is replaced
    // by its assistant's action, and the assistant's own pause is released with it.
    WizardManager::Report(OnClickUI, "Map");
    EXPECT_EQ(Guide().MainWizardID(), 10001);
    EXPECT_FALSE(Man::AI().PauseAllAI);
}

TEST_F(WizardTest, ATriggerGuideWaitsForTheMainOneAndRunsOnce) {
    Begin(TwoGuides);
    WizardManager::Report(OnMonsterDie, 5);
    EXPECT_FALSE(Guide().IsOnWizard(20));
    Run("Other.JumpWizard()");
    EXPECT_EQ(Guide().MainWizardID(), 10001);
    // Guide 10002 has no nextID, so jumping ends it and leaves it as the main guide. Only then is
    // guide 20 free to start.
    Guide().UpdateMainWizard(10002);
    WizardManager::Report(OnStoryEnd, 99);
    Guide().JumpWizard();
    EXPECT_EQ(Guide().MainWizardID(), 10002) << "the last one";
    session->Sent();

    WizardManager::Report(OnMonsterDie, 5);
    // The step of guide 20 waits 0.5: after four frames of 0.1 it is still running, and after
    // seven it is over.
    Step(4, 0.1f);
    EXPECT_TRUE(Guide().IsOnWizard(20));
    Step(3, 0.1f);
    EXPECT_FALSE(Guide().IsOnWizard(20));
    EXPECT_EQ(Records(3), "20:3,-1 20:4,-1 20:4,1");
    WizardManager::Report(OnMonsterDie, 5);
    EXPECT_FALSE(Guide().IsOnWizard(20));

    // The next login knows it from the server.
    session->Player().GetSetting().CommonFlag.Set(20, true);
    // The progress makes 10001 the main guide again, so guide 20 is kept back by the flag of its
    // id, and its button Pet counts as unlocked.
    SetProgress(10000);
    Guide().OnInitWizardData();
    Step(2);
    WizardManager::Report(OnMonsterDie, 5);
    Expect({{"return Other.IsOnWizard(20), Other.IsUIUnlock('MainPanel', 'Pet')", "False|True"}});
}

TEST_F(WizardTest, EveryQuestThatIsTakenMayBeginOne) {
    tables.Add("Quest", "INT INT\nID Type\n7 0\n8 6");
    Begin(R"({"mWizard": {"10000": {"id": 10000, "type": 1, "nextID": 10001, "sceneTypeID": [0], "wizardID": 1,
                                    "triggerID": ["OnStartMission$7"]},
                          "10001": {"id": 10001, "type": 1, "sceneTypeID": [0], "wizardID": 1,
                                    "triggerID": ["OnStartMission$8"]}},
              "mContent": {"1": [{"id": 1, "finishCondition": "OnClickUI$Bag"}]}})");
    Hear({28, 67});
    // Quest 7 has type 0 and is announced by event 28, quest 8 has type 6 and is announced by
    // event 67. Both must also reach the guides as OnStartMission. The click on Bag at the end
    // finishes 10000, which makes 10001 ready for the second pass.
    for (const auto& [quest, guide, event] : {std::tuple(7, 10000, "28(7)"), std::tuple(8, 10001, "67(8)")}) {
        EXPECT_FALSE(Guide().IsOnWizard(guide));
        Man::Mission()->OnAcceptQuest(static_cast<std::uint32_t>(quest));
        EXPECT_EQ(Said(), event);
        EXPECT_TRUE(Guide().IsOnWizard(guide));
        WizardManager::Report(OnClickUI, "Bag");
    }
}

TEST_F(WizardTest, ScriptsJudgeConditionsOfTheirOwnAndTheirFailuresStayWithThem) {
    Begin(R"({"mWizard": {"10000": {"id": 10000, "type": 1, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"],
                                    "conditionID": ["OnRegister$rich"], "wizardID": 1}},
              "mContent": {"1": [{"id": 1, "finishCondition": "OnClickUI$Bag"}]}})");
    // The check at the top of a pass judges the answer of the pass before, and the last answer is
    // judged after the loop. Zero, an error and no value all count as not met, and the error must
    // not show in the output. The function receives "rich", the text after OnRegister$.
    for (const char* answer : {"return 0", "error('broken')", "return", "return data == 'rich' and 1"}) {
        EXPECT_FALSE(Guide().IsOnWizard(10000)) << answer;
        EXPECT_EQ(Run(std::string("Other.RegisterWizard(function(data) ") + answer + " end) Other.SendCondition(9)"),
                  "");
    }
    EXPECT_TRUE(Guide().IsOnWizard(10000));
}

TEST_F(WizardTest, ConditionsLookAtWhatThePlayerHasAndHasDone) {
    tables.Add("Item", "INT BYTE\nID DefaultBox\n700 2");
    tables.Add("Quest", "INT\nID\n32");
    Begin(TwoGuides);
    PDQuestList quests;
    quests.Data.DoneQuest.Set(30, true);
    DBQuest doing;
    doing.QuestID = 32;
    quests.Data.DoingQuest.Add(doing);
    session->Tell(quests);
    PDAddItem herbs;
    herbs.BoxPos = {2, 3};
    std::tie(herbs.Item.ItemID, herbs.Item.ItemGUID, herbs.Item.StackCount) = std::tuple(700, 1, 5);
    session->Tell(herbs);
    // The bounds are built around the level the player happens to have, so the cases hold for any
    // starting level.
    const int level = LogicPlayer().GetLevel();
    const base::VariantList grown = {"Fox", 3, 6};
    // Quest 30 is done and quest 32 is being done, which the second number of OnMissionState tells
    // apart as 2 and 1. A parameter that lacks its second number is not met. The growth of Fox
    // ends at 6, so asking for 3 or 6 is met and asking for 7 is not.
    for (const auto& [type, param, isMet] :
         {std::tuple{LevelMoreEqualAndLessThan, base::Format("{0},{1}", level, level + 10), true},
          {LevelMoreEqualAndLessThan, base::Format("{0},{1}", level + 1, level + 10), false},
          {LevelMoreEqualAndLessThan, "5", level == 0},
          {OnMissionState, "30,2", true},
          {OnMissionState, "30,1", false},
          {OnMissionState, "32,2", false},
          {OnMissionState, "32,1", true},
          {OnMissionState, "30", false},
          {GetItemNum, "700,5", true},
          {GetItemNum, "700,6", false},
          {GetItemNum, "700", false},
          {OnSpiritLevelUp, "Fox,3", true},
          {OnSpiritLevelUp, "Fox,6", true},
          {OnSpiritLevelUp, "Fox,7", false},
          {OnSpiritLevelUp, "Owl,4", false}})
        EXPECT_EQ(WizardConditionBase(type, param).IsMeet(grown), isMet) << param;
    EXPECT_FALSE(WizardConditionBase(OnSpiritLevelUp, "Fox,3").IsMeet({}));
}

TEST_F(WizardTest, ATableFullOfMistakesAndCirclesHangsNothing) {
    // Guide 10000 is its own successor and assistant, guides 20 and 21 name each other, ids 7 and
    // 8 and step list 9 do not exist, and the triggers and actions are malformed. The one real
    // step sends the very condition that finishes it, so the guide can go round in circles within
    // a single call.
    Begin(R"json({"mWizard": {
        "10000": {"id": 10000, "type": 1, "nextID": 10000, "assistID": [10000, 7], "commonTrigIDs": [20, 8],
                  "sceneTypeID": [0], "triggerID": ["OnOpenUI$MainPanel", "Nonsense", "a$b$c", ")("], "wizardID": 1,
                  "preActions": ["ShowWizard()", "UnlockUI$", "WizardInterruptRollBack(1)", "OnOpenUI$x", "ClearCD(x)"]},
        "20": {"id": 20, "type": 4, "commonTrigIDs": [21], "wizardID": 9},
        "21": {"id": 21, "type": 4, "commonTrigIDs": [20], "wizardID": 9}},
      "mContent": {"1": [null, {"id": 1, "wizard": ["ManualAct$go"], "finishCondition": "OnManualAct$go"}]}})json");
    // Runs over a range that starts below zero, so numbers without a condition of their own have
    // to be endured too.
    for (int type = -1; type < 70; type++) Guide().SendCondition(WizardConditionType{type});
    Guide().JumpWizard();
    Guide().TryInterruptWizard();
    Guide().PrintWizardInfo();
    Step(5);
    EXPECT_EQ(Guide().MainWizardID(), 10000);
}

TEST_F(WizardTest, AStepLetsTheBossOfARunningStageCharge) {
    AddToTable<OtherConfig>(R"({"StageMap": {"1": 1}})");
    AddToTable<CheckpointConfig>(R"({"dataList": [{"mapID": 1, "Name": "level", "checkpoints": [
        {"class": "CheckpointLonghaihuangdi1_ConfigItem", "cpType": "CheckpointLonghaihuangdi1", "ID": 1, "Name": "sea",
         "isKongzhan": true, "IsUseYindao": true, "MonsterDelta": 0.1}]}]})");
    Man::Checkpoint()->LoadMapCp(1);
    const auto act = [](WizardOperationType type, const char* param) { WizardOperationBase(type, param).DoAction(); };
    // Adding energy is tried before the stage is active, and again after the map is unloaded. The
    // first attempt must not be kept for later, which the charge of 0 after ten frames shows.
    act(WizardOperationType::AddEnergy10204, "");
    Man::Event().Send("Stage(1,Active)");
    Step(10);
    // The reference belongs to the loaded stage, so it is not used after UnloadMapCp.
    const auto& stage = base::Deref(CheckpointLonghaihuangdi1::Instance());
    EXPECT_EQ(stage.BossCharge(), 0);
    act(WizardOperationType::AddEnergy10204, "");
    for (const char* param : {"0,1,0,5", "0", "1,0", "1,1", "1"}) act(WizardOperationType::SetContol10202, param);
    Step(20);
    EXPECT_GT(stage.BossCharge(), 2);
    Man::Checkpoint()->UnloadMapCp();
    act(WizardOperationType::AddEnergy10204, "");
}

TEST_F(WizardTest, AWaitLastsNoFrameLongerThanItsTime) {
    Begin("{}");
    for (const auto& [seconds, frame] : {std::pair{0.1f, 0.1f}, {0.3f, 0.1f}, {0.3f, 0.05f}, {1.0f, 0.02f}}) {
        for (int moment = 0; moment < 20; ++moment) {
            // An odd frame before each wait shifts the clock, so the waits begin at twenty
            // different times and rounding errors in the running sum get a chance to show.
            Step(1, 0.007f);
            bool isOver = false;
            const auto timer = Guide().Holds().Wait(seconds, [&] { isOver = true; });
            // Rounding keeps a quotient just below a whole number from losing a frame. For 0.3 in
            // frames of 0.05 it gives 6: after five frames the wait must still be open, and the
            // sixth must end it.
            const int frames = static_cast<int>(std::lround(seconds / frame));
            Step(frames - 1, frame);
            EXPECT_FALSE(isOver) << seconds << ", " << frame;
            Step(1, frame);
            EXPECT_TRUE(isOver) << seconds << ", " << frame;
        }
    }
}

} // namespace
