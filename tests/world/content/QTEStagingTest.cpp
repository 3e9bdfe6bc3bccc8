// What quick-time events do with the things around the two roles.

#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "engine/playback/Animator.h"
#include "engine/render/Lighting.h"
#include "render/paths/GoPathConfig.h"
#include "support/game/RoleChecks.h"
#include "support/game/Trials.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/HitStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/qte/QTEBase.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/RolePartner.h"
#include "world/roles/RoleUIElement.h"
#include "world/story/StoryManager.h"

using base::Vec3;
using engine::Node;
using Ids = std::vector<int>;

namespace {

// Base for events played out among several roles. A test lines up its roles, calls Play with the
// fields of its row and waits with Ends; the camera node and path config are there from the
// constructor.
class QTEStagingTest : public testing::Test, public Fight {
protected:
    QTEStagingTest() {
        Node::Create("Camera001", assets.Template(600, "rig", TestAssets::Soon));
        AddToTable<GoPathConfig>(R"({"dataList": [{"ID": 0}]})");
    }
    // Every test here also fails on errors that were logged and not taken by the test itself.
    void TearDown() override { EXPECT_EQ(TakeErrors(), Names()); }

    // The row holds only the fields that differ, without braces; class, ID and scriptType are put
    // before it. The ID is 1 on every call, so a test plays one event at a time. A failed
    // assertion leaves Play, not the test that called it.
    void Play(const std::string& script, const std::string& row) {
        AddToTable<QTEConfig>(R"({"data": {"1": {"class": ")" + script + R"(ConfigItem", "ID": 1, "scriptType": ")" +
                              script + "\", " + row + "}}}");
        Step(0.1f);
        ASSERT_TRUE(Caster().QTE()->PlayQte(1, &Enemy()));
    }
    // Goes through the caster on every step, so the caster has to outlive the wait.
    bool Ends() {
        return StepUntil([&] { return !Caster().QTE()->IsQting(); }, 30);
    }
    static bool IsAtHeadOf(const Node& thing, const Role& role) {
        return base::Distance(thing.Position(), role.Body().GetEffectTrans(CHILD_EFFECT_POINT::HEAD)->Position()) <
               0.1f;
    }
};

} // namespace

// The first round lets the event run out, the second cuts it off with Daze. Both must give the
// rider back its seat and clear Under_Control, and in both the boss is gone afterwards.
TEST_F(QTEStagingTest, RidersPlayAlongAndAreGivenBack) {
    for (const bool isCutOff : {false, true}) {
        // The roles of the round before have to go first, so that enemies[0] is the boss of this
        // round.
        if (caster) caster->Destroy();
        enemies.clear();
        LineUp(true, {{0, 0, 3}});
        Role& rider = AddAlly({5, 0, 5});
        Role& other = AddMonster({5, 0, -5});
        Caster().Partner().SetRider(&rider);
        Enemy().Partner().SetRider(&other);
        // Read after SetRider and in local terms, so it can be compared again wherever the caster
        // stands by then.
        const Vec3 seat = rider.GetTrans()->LocalPosition();
        Play("QTETiankong", R"("cameraID": 600, "stepStartClip": "attack", "step1Clip": "attack")");
        ASSERT_TRUE(StepUntil([&] { return rider.Animation().IsPlaying("attack"); }));
        EXPECT_TRUE(other.Animation().IsPlaying("attack"));
        EXPECT_TRUE(IsAt(rider, Caster().Position()));
        EXPECT_EQ(SetCounters(rider), "Under_Control");

        if (isCutOff) Caster().Behavior().Start<Daze>();
        ASSERT_TRUE(Ends());
        Step(0.1f);
        EXPECT_FALSE(enemies[0]) << "it goes with the event";
        EXPECT_EQ(SetCounters(rider), "");
        EXPECT_EQ(rider.GetTrans()->LocalPosition(), seat);
    }
}

TEST_F(QTEStagingTest, AWaveCountsWhomAnEventHasTakenWithoutAMessage) {
    for (const bool hasMessage : {false, true}) {
        if (caster) caster->Destroy();
        enemies.clear();
        LineUp(true, {{0, 0, 3}});
        int deaths = 0;
        Enemy().AddEvent(EventNotify::Death, [&](EventNotify, Role&, const RoleEventParam*) { ++deaths; });
        // The first piece leaves the quote of endMsg open. The second closes it, either behind
        // Stage(1) or at once, which gives an empty message.
        Play("QTETiankong", std::string(R"j("cameraID": 600, "stepStartClip": "attack", "endMsg": ")j") +
                                (hasMessage ? "Stage(1)\"" : "\""));
        ASSERT_TRUE(Ends());
        Step(0.1f);
        EXPECT_FALSE(enemies[0]);
        // The boss disappears in both rounds, but its Death is told once without a message and not
        // at all with one.
        EXPECT_EQ(deaths, !hasMessage);
    }
}

TEST_F(QTEStagingTest, WhoeverLandsBesideAnEventKnocksNobodyOutOfIt) {
    AddSkill(1, "SkillAnYingEnd", R"("jiangluoAction": "attack", "chaofengAction": "attack", "radius": 5,
        "fireTime": 0.5, "hitDistance": 1)");
    LineUp(true, {{0, 0, 3}});
    // Two units from the origin, well within the skill's radius of 5.
    Role& bystander = AddMonster({2, 0, 0});
    Play("QTETiankong", R"("cameraID": 600, "stepStartClip": "attack", "step1Clip": "attack")");
    ASSERT_TRUE(StepUntil([&] { return Caster().Animation().IsPlaying("attack"); }));
    ASSERT_TRUE(Use(bystander, 1, &Caster()));
    // Long enough for the landing to strike, as fireTime is 0.5.
    Step(0.7f);
    EXPECT_FALSE(Caster().Behavior().IsState<HitDown>());
    EXPECT_TRUE(Caster().QTE()->IsQting());
}

TEST_F(QTEStagingTest, ChainsHangOnTheMonsterAndThenOnThePlayerUntilTheyAreCut) {
    // The row named by monsterID has model 9002, which the boss wears while the event runs; at the
    // end it shows model9001 again.
    const int mask = AddRoleRow({.row = R"("mModel": 9002)"});
    for (const char* chain : {"chain1", "chain2"}) Node::Create(chain)->Add<engine::Animator>();
    // References are enough for the whole test, because a chain that is put away is only moved
    // below y -900 and not destroyed.
    const Node &first = *Node::Find("chain1"), &second = *Node::Find("chain2");
    LineUp(true, {{0, 0, 3}});
    Play("QTESiWangLingZhu1", R"("cameraID1": 600, "cameraID2": 600, "chain1Node": "chain1", "chain2Node": "chain2",
        "chain1BindType": 1, "chain2BindType": 1, "stepStartClip": "attack", "step1Clip": "attack",
        "step4Clip": "attack", "chainCutTime": 0.5, "monsterID": )" +
                                  std::to_string(mask));
    ASSERT_TRUE(StepUntil([&] { return IsAtHeadOf(first, Enemy()); }));
    EXPECT_EQ(Enemy().GetTrans()->Name(), "model9002");
    // The change from one chain to the other: when the second reaches the player's head, the first
    // must already be away.
    ASSERT_TRUE(StepUntil([&] { return IsAtHeadOf(second, Caster()); }));
    EXPECT_LT(first.Position().y, -900);
    ASSERT_TRUE(Ends());
    EXPECT_LT(second.Position().y, -900);
    EXPECT_EQ(Enemy().GetTrans()->Name(), "model9001");
}

// The two messages and the cutting of the chain are still waiting on their delays when Daze ends
// the event. They must come all the same, unless the player they belong to has been destroyed.
TEST_F(QTEStagingTest, WhatHasBegunBeforeAnEventIsCutOffComesAllTheSame) {
    Ids heard;
    Man::Event().Register(EventDefine::Stage, [&](EventDefine, const base::VariantList& values) {
        heard.push_back(std::stoi(values.at(0).Print()));
    });
    Node::Create("chain")->Add<engine::Animator>();
    const Node& chain = *Node::Find("chain");
    for (const bool isOver : {false, true}) { // with its player
        SCOPED_TRACE(isOver);
        if (caster) caster->Destroy();
        enemies.clear();
        // The listener is registered once for both rounds, so its list has to be emptied between
        // them.
        heard.clear();
        LineUp(true, {{0, 0, 3}});
        Play("QTESiWangLingZhu1", R"j("cameraID1": 600, "cameraID2": 600, "monsterID": 9000, "chain2Node": "chain",
            "stepStart1Delay": 9, "stepStart1Msg": "Stage(1)", "step2Delay": 9, "step2Msg": "Stage(2)",
            "step4Clip": "attack", "chainCutTime": 3)j");
        // attack is the clip of step 4, so by now the event has come past the steps that set off
        // both messages.
        ASSERT_TRUE(StepUntil([&] { return Caster().Animation().IsPlaying("attack"); }, 20));
        Step(0.2f);
        Caster().Behavior().Start<Daze>();
        Step(0.1f);
        ASSERT_FALSE(Caster().QTE()->IsQting());
        AddToTable<QTEConfig>(R"({"data": {}})");
        // Only about 0.3 seconds of the chainCutTime of 3 have passed, so the chain still hangs.
        EXPECT_GT(chain.Position().y, -900);
        if (isOver) Caster().Destroy();
        // Outlasts the longest delay, 9, even when that is counted from here.
        Step(12);
        EXPECT_EQ(heard, isOver ? Ids() : (Ids{1, 2}));
        EXPECT_EQ(chain.Position().y < -900, !isOver);
    }
}

// Four ways for the last model to turn out: it comes late, it has no asset, its number is 0, or
// there is no role row at all. The boss waits for its place only in the first case; the player
// never waits.
TEST_F(QTEStagingTest, TheBossGoesToItsEndPlaceWithItsLastModelOrWhenThatDoesNotCome) {
    constexpr int Slow = 73, NoRow = 12345;
    AddModel(Slow, TestAssets::Late);
    const int slow = AddRoleRow({.row = R"("mModel": 73)"}), missing = AddRoleRow({.row = R"("mModel": 404)"}),
              empty = AddRoleRow({.row = R"("mModel": 0)"});
    for (const int last : {slow, missing, empty, NoRow}) {
        SCOPED_TRACE(last);
        if (caster) caster->Destroy();
        enemies.clear();
        LineUp(true, {{0, 0, 3}});
        Play("QTESiWangLingZhu1",
             R"("cameraID1": 600, "cameraID2": 600, "monsterID": 9000, "endBossPosition": {"_x": 30},
                "endRolePosition": {"_x": 9}, "monsterEndID": )" +
                 std::to_string(last));
        ASSERT_TRUE(Ends());
        EXPECT_TRUE(IsAt(Caster(), {9, 0, 0}, 1));
        Step(0.2f);
        // The slow model has not been delivered yet, so that boss alone is still elsewhere.
        EXPECT_EQ(IsAt(Enemy(), {30, 0, 0}, 2), last != slow);
        if (last == slow) assets.Deliver(Slow);
        Step(0.1f);
        EXPECT_TRUE(IsAt(Enemy(), {30, 0, 0}, 2));
    }
}

TEST_F(QTEStagingTest, TheFogComesBackUnlessTheLevelHasSetItMeanwhile) {
    // A reference to the live setting, so each read below sees what the event or the level has
    // done to it.
    bool& fog = engine::RenderSettings::Get().fog;
    LineUp(true, {{0, 0, 3}});
    for (const bool isCleared : {false, true}) {
        SCOPED_TRACE(isCleared);
        fog = true;
        Play("QTESiWangLingZhu1", R"("cameraID1": 600, "cameraID2": 600, "monsterID": 9000, "step1Clip": "attack")");
        ASSERT_TRUE(StepUntil([&] { return !fog; }));
        // Sent while the event holds the fog off. The level's word then stands, and the end must
        // not bring back the fog from before.
        if (isCleared) Man::Event().Send("FogSetting(0)");
        ASSERT_TRUE(Ends());
        EXPECT_EQ(fog, !isCleared);
    }
}

TEST_F(QTEStagingTest, WhoeverHangsOnTheBossLandsWhenTheEventIsCutOff) {
    LineUp(true, {{0, 0, 3}});
    Play("QTEBoss1004", R"("cameraID": 600, "stepStartClip": "attack", "step1Clip": "attack")");
    // Waits until the event has lifted the player off the ground, as there would be nothing to
    // land from before that.
    ASSERT_TRUE(StepUntil([&] { return Caster().Position().y > 0.5f; }));
    Caster().Behavior().Start<Daze>();
    Step(0.1f);
    EXPECT_FALSE(Caster().QTE()->IsQting());
    EXPECT_NEAR(Caster().Position().y, 0, 0.1f);
}

// The film is made at x 40 and the end place is x 7. Cut off in the middle, the player must still
// be brought to x 7, and stay in the Daze that cut the event off.
TEST_F(QTEStagingTest, NobodyStaysWhereAFilmThatIsCutOffWasMade) {
    for (const char* script : {"QTEBoss1000", "QTEBoss1002", "QTESiWangLingZhu1"}) {
        SCOPED_TRACE(script);
        if (caster) caster->Destroy();
        enemies.clear();
        LineUp(true, {{0, 0, 3}});
        // Compared as strings, since two const char pointers would be compared by address. The
        // scripts differ in their field names: QTEBoss1002 has startPos1 and endPosition where the
        // others have startCenterPos and endRolePosition.
        const bool isStrike = script == std::string("QTEBoss1002"),
                   isDouble = script == std::string("QTESiWangLingZhu1");
        Play(script,
             isStrike ? R"("startPos1": {"_x": 40}, "stepStartClip": "attack", "endPosition": {"_x": 7})"
             : isDouble
                 ? R"("cameraID1": 600, "monsterID": 9000, "startCenterPos": {"_x": 40}, "stepStartClip": "attack",
                                     "endRolePosition": {"_x": 7})"
                 : R"("cameraID": 600, "startCenterPos": {"_x": 40}, "stepStartClip": "attack",
                                     "endRolePosition": {"_x": 7})");
        ASSERT_TRUE(StepUntil([&] { return IsAt(Caster(), {40, 0, 0}, 1); }, 3));
        Caster().Behavior().Start<Daze>();
        EXPECT_TRUE(Ends());
        Step(0.1f);
        EXPECT_TRUE(IsAt(Caster(), {7, 0, 0}, 1));
        EXPECT_TRUE(Caster().Behavior().IsState<Daze>());
    }
}

// Nothing in the test strikes the extra monster, so its death comes from the event itself, and the
// story started by that death cuts the event off. The player must then be at the origin and not at
// x 40, where the film would be made.
TEST_F(QTEStagingTest, OneThatADeathHasCutOffAsItsFilmBeganGoesNoFurther) {
    for (const char* script : {"QTEBoss1000", "QTEBoss1002"}) {
        SCOPED_TRACE(script);
        if (caster) caster->Destroy();
        enemies.clear();
        LineUp(true, {{0, 0, 3}});
        AddMonster({9, 0, 9}).AddEvent(
            EventNotify::Death, [](EventNotify, Role&, const RoleEventParam*) { Man::Story()->StartStory(404); });
        Step(0.1f);
        // Taken once all roles stand and before Play, so that LeftBehind tells of the event and
        // not of the line-up.
        Remember();
        Play(script, script == std::string("QTEBoss1002") ? R"("startPos1": {"_x": 40})"
                                                          : R"("cameraID": 600, "startCenterPos": {"_x": 40})");
        EXPECT_TRUE(Ends());
        // Leaves time for anything of the film that was still to come.
        Step(3);
        Names left = LeftBehind();
        std::erase_if(left, [](const std::string& name) { return name == "Invincible" || name == "Not_Targetable"; });
        EXPECT_EQ(left, Names()) << "but for the boss of the second, who stays held";
        EXPECT_TRUE(IsAt(Caster(), {}));
    }
}

TEST_F(QTEStagingTest, OneEventKeepsOthersOutAndTheLogTellsHowFarItIs) {
    LineUp(true, {{0, 0, 3}});
    // Asks for the event that is already running, which must be refused, and returns the warnings
    // of this one attempt, because the recorder lives only as long as the call.
    const auto refused = [&] {
        const base::LogRecorder log;
        EXPECT_FALSE(Caster().QTE()->PlayQte(1, &Enemy()));
        return log.Texts(base::LogType::Warning);
    };
    Play("QTEBoss1003", R"("cameraID": 600, "step2Clip": "attack", "step2SlowFactor": 0.5, "step2SlowTime": 0.5)");
    EXPECT_EQ(refused(), Names{"CurrentQTE:QTEBoss1003[1]:Preparing,CurrentBeQTE:"});
    ASSERT_TRUE(StepUntil([&] { return Caster().Animation().IsPlaying("attack"); }));
    EXPECT_EQ(refused(), Names{"CurrentQTE:QTEBoss1003[1]:Step2,CurrentBeQTE:"});
    // The slow motion of step 2 lasts 0.5 seconds; with its end the state in the log moves on from
    // Step2 to Step2Endout.
    ASSERT_TRUE(StepUntil([] { return engine::Time::Scale() == 1; }));
    EXPECT_EQ(refused(), Names{"CurrentQTE:QTEBoss1003[1]:Step2Endout,CurrentBeQTE:"});
    ASSERT_TRUE(Ends());
}

TEST_F(QTEStagingTest, WhenItsMonsterGoesAsTheScreenIsBlackNothingBegins) {
    // Plays the event in a new fight and destroys the boss after the given time; the event must
    // then end by itself.
    const auto play = [&](float moment, const char* script, const char* row) {
        SCOPED_TRACE(moment);
        if (caster) caster->Destroy();
        enemies.clear();
        LineUp(true, {{0, 0, 3}});
        Play(script, row);
        Step(moment);
        Enemy().Destroy();
        EXPECT_TRUE(Ends());
    };
    // Tries every frame from 0.9 to 1.4 seconds, so that the boss is lost just before, during and
    // just after the change, whichever frame that falls on.
    for (float moment = 0.9f; moment < 1.4f; moment += FrameTime) play(moment, "QTEBoss1000", R"("cameraID": 600)");
    for (float moment = 0.9f; moment < 1.4f; moment += FrameTime) // before its second set-up
        play(moment, "QTESiWangLingZhu1", R"("cameraID1": 600, "cameraID2": 600, "monsterID": 9000)");
}

TEST_F(QTEStagingTest, WhenItsMonsterDiesOfBeingHeldThePlayerIsFreeAndTheLevelHearsOfTheEnd) {
    AddSkill(301, "SkillTiankongRushBomb", Stages(1, 1, R"("explodeEffect": 9102, "rushSpeed": 1)"));
    LineUp(true, {{0, 0, 9}});
    Step(0.1f);
    ASSERT_TRUE(Use(Enemy(), 301, caster.Get()));
    int ends = 0;
    Man::Event().Register(EventDefine::Stage, [&](EventDefine, const base::VariantList&) { ++ends; });
    Play("QTEBoss1000", R"j("cameraID": 600, "endMsg": "Stage(7)")j");
    // The boss was still there when Play handed it to PlayQte and is gone when Play returns. It
    // died inside that call, which nevertheless reported success, so the event has to finish
    // without its monster.
    EXPECT_FALSE(enemies.front());
    EXPECT_TRUE(Ends());
    Step(2);
    // The end message comes once, neither lost with the boss nor sent a second time.
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(SetCounters(Caster()), "");
}

TEST_F(QTEStagingTest, TheLastMessageOfAnEventMayAskForTheNextOne) {
    LineUp(true, {});
    // Created with row 5001, because the PlayQTE messages name the boss by that number.
    const Role& boss = *Man::Roles()->CreatRole(AddRoleRow({}, 5001), {0, 0, 3}, {}, true);
    AddToTable<QTEConfig>(R"json({"data": {
        "1": {"class": "QTEBoss1000ConfigItem", "ID": 1, "scriptType": "QTEBoss1000", "cameraID": 600,
              "endMsg": "PlayQTE(0,5001,2,2,2)"},
        "2": {"class": "QTEBoss1000ConfigItem", "ID": 2, "scriptType": "QTEBoss1000", "cameraID": 600}}})json");
    // 0 stands for no event, as the rows here begin at 1.
    const auto current = [&] {
        const QTEBase* event = Caster().QTE()->CurrentQTE();
        return event ? event->GetData().ID : 0;
    };
    Step(0.1f);
    // Event 1 asks for event 2 in its last message, so one request has to bring both in turn.
    // Repeating it shows that nothing of a round stops the next.
    for (int rounds = 0; rounds < 3; ++rounds) {
        Man::Event().Send("PlayQTE(0,5001,1,1,1)");
        for (const int id : {1, 2}) ASSERT_TRUE(StepUntil([&] { return current() == id; })) << rounds << ", " << id;
        ASSERT_TRUE(Ends());
        Step(1);
        EXPECT_EQ(SetCounters(Caster()), "");
        EXPECT_TRUE(boss.UI().RenderEnable());
    }

    // One that is asked for in the middle waits, but for the same one.
    for (const bool isCut : {false, true}) {
        // The first message starts event 2. The second asks for the same one and is dropped, and
        // the third waits, so 2 stays current throughout.
        for (const char* event : {"PlayQTE(0,5001,2,2,2)", "PlayQTE(0,5001,2,2,2)", "PlayQTE(0,5001,1,1,1)"}) {
            Man::Event().Send(event);
            Step(0.2f);
            EXPECT_EQ(current(), 2);
        }
        if (isCut) Man::Story()->StartStory(404);
        // The waiting event 1 follows even if a story cut event 2 off, and its end message brings
        // 2 once more. Had the repeated request been kept, another event would still be current at
        // the end.
        for (const int id : {1, 2}) ASSERT_TRUE(StepUntil([&] { return current() == id; })) << id;
        EXPECT_FALSE(Man::Story()->IsRuning());
        ASSERT_TRUE(Ends());
        Step(1);
        EXPECT_EQ(current(), 0);
    }
}
