/*
 * Puts simulated fingers and button calls into the input schemes and checks what the player's role
 * does in answer. The fixture builds the role with its skills, shows the controls and selects the
 * fighting scheme. A test then touches or presses, lets frames pass with Step, and reads the
 * behaviour state, the position or the list of casts that an event handler fills. Touches and
 * presses take effect in the frames that follow, so a check needs a Step before it. Several tests
 * take the role, the map or the input away halfway to see what outlives them.
 */
#include "common/framework/Man.h"
#include "common/gestures/TouchController.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "logic/support/TimeAPI.h"
#include "platform/SystemSetting.h"
#include "presentation/stages/JobsManager.h"
#include "presentation/stages/StageManager.h"
#include "presentation/stages/StageWorld.h"
#include "support/game/Fight.h"
#include "support/game/HeardEvents.h"
#include "support/game/Joystick.h"
#include "support/game/RoleChecks.h"
#include "ui/hud/ControlPanel.h"
#include "ui/panels/PanelManager.h"
#include "world/ai/AiStateMachine.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/ChuJueConfig.h"
#include "world/battle/ChuJueStates.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/HitStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/input/InputManager.h"
#include "world/input/PlayerFightInput.h"
#include "world/roles/RoleDataElement.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/skills/SkillConfig.h"

using base::Vec2;
using base::Vec3;
using engine::Node;
using Ids = std::vector<int>;

namespace {

/// The player in the origin, with a chain of three attacks that reach 2, and a joystick whose radius is 100 pixels.
class PlayerInputTest : public testing::Test, public Fight {
protected:
    // These are the IDs of the rows that the constructor adds to the InputController table, so
    // both have to change together: 1 leads to PlayerFightInput.
    enum Scheme { Fighting = 1, Riding = 2, Town = 3 };
    static constexpr Vec2 Stick{150, 120};

    PlayerInputTest() {
        AddJoystick(*this);
        tables.Add("InputController",
                   "INT STRING\nID ScriptType\n1 PlayerFightInput\n2 PlayerSkyRiderInput\n3 PlayerTownInput");

        // IDs below 10 become normal attacks with a spellDistance of 2; 11 and 12 become skills
        // without one.
        for (const int id : {1, 2, 3, 11, 12})
            AddSkill(id, "SkillAreaAttack", R"("animationName": "attack", "attackRange": 3, "attackAngle": 90)",
                     id < 10 ? R"("spellDistance": 2, "isNormalAttack": true)" : "");
        // The player's row names this one as RushSkillID, for enemies out of reach.
        AddSkill(20, "SkillRush", R"("animationName": "run", "rushSpeed": 10)");
        player = &SpawnPlayer({}, {.attacks = {1, 2, 3}, .skills = {11, 12}, .row = R"("RushSkillID": 20)"});
        // The casts are noted in the order in which they are announced, so that a test can compare
        // the whole sequence.
        player->AddEvent(EventNotify::ActiveSkill, [this](EventNotify, Role&, const RoleEventParam* param) {
            casts.push_back(param->ObjectParam.As<RoleSkillInstance>()->ID());
        });
        for (const auto& skill : player->Skill()->NormalSkillInstance()) skill->SetSkillValid(true);
        Step(0.2f);
        PanelManager::Current()->ShowControl(true);
        Choose(Fighting);
    }
    void Choose(Scheme scheme) {
        Man::Input()->SetCurrentInput(scheme);
        Man::Input()->SetControlObject(player->Owner());
    }
    // The cast to a reference throws std::bad_cast under the riding or town scheme, so this works
    // only while Fighting is chosen.
    PlayerFightInput& Buttons() { return dynamic_cast<PlayerFightInput&>(*Man::Input()->CurrentInputState()); }
    // The frame between down and move lets the touch begin at its starting point. Finger 1 stays
    // down afterwards, so that a test can go on moving it or has to call LetGo.
    void Push(Vec2 from, Vec2 by) {
        fingers.TouchDown(1, from);
        Step();
        fingers.TouchMove(1, from + ThumbWay(by));
        Step(0.06f);
    }
    // Lifts finger 1 at the stick's place, wherever it was put down or moved to.
    void LetGo() {
        fingers.TouchUp(1, Stick);
        Step(0.1f);
    }
    /// It waits for its finisher after a deadly blow.
    Role& AddFinishable() {
        // The IDs link the rows: the monster's ChuJueID 1 finds this one, and its playerChuJueBev
        // leads to behaviour 5, which is added next.
        AddToTable<ChuJueConfig>(R"({"data": {"1": {"id": 1, "scriptType": "ChuJueWaitNormal", "lowBloodRate": 0.3,
            "triggerRate": 1, "clipName": "xuanyun", "playerChuJueBev": {"0": 5}, "stayTime": 60}}})");
        AddScript<BehaviourConfig>(5, "ChuJueBevExplodeTarget",
                                   R"("rushSpeed": 10, "stopDis": 2, "playerAni": "attack")");
        return AddMonster({0, 0, 4}, R"("ChuJueID": 1)");
    }
    void Tap() {
        Buttons().StartAttack();
        Step();
        Buttons().EndAttack();
    }
    // The leading colons are needed because testing::Test has a member called Run, which would be
    // found first.
    bool Runs() const { return player->Behavior().IsState<::Run>(); }

    engine::Input& fingers = engine::Input::Get();
    // It turns false when the role is destroyed, which lets a test see that it needs a new one.
    base::Ref<MainPlayer> player;
    Ids casts;
};

} // namespace

TEST_F(PlayerInputTest, TheJoystickListensOnlyInItsCorner) {
    // The push heads for the stick but begins far to the right of it; where the touch begins
    // decides.
    Push({600, 120}, {-450, 0});
    EXPECT_FALSE(Runs());
    LetGo();
    Push(Stick, {30, 0});
    Step(1);
    EXPECT_TRUE(IsAt(*player, {Speed, 0, 0}, 0.5f)) << "at full speed, however far the stick is pushed";
    // The finger is still on the stick, so it is the loss of input that has to end the run.
    Man::Input()->EnableInput(false);
    Step(0.1f);
    EXPECT_FALSE(Runs());
}

TEST_F(PlayerInputTest, AnAttackRushesAtAnEnemyOutOfReach) {
    Role& wolf = AddMonster({0, 0, 6});
    // The wolf stands 6 away and the attacks reach 2, so the tap has to start with the rush.
    Tap();
    EXPECT_EQ(player->AI().StateMachine().CurrentStateName(), "d_rushA");
    EXPECT_TRUE(StepUntil([&] { return HitsOn(&wolf) == 1; }, 3));
    // The rush and its blow have to be over before the list is cleared, or their casts would count
    // below.
    Step(2);
    casts.clear();
    player->SetPosition({});
    // 2.5 is a little more than the spellDistance of 2, yet he strikes at once: the list holds
    // attack 1 and no rush skill 20.
    wolf.SetPosition({0, 0, 2.5f});
    Tap();
    EXPECT_EQ(casts, Ids{1});
    EXPECT_EQ(player->Data().CurrentSkillTarget, &wolf);
}

TEST_F(PlayerInputTest, WhoeverIsBusyOutOfARunFacesWhatHeIsBusyWith) {
    // He starts with his back to where the stick sends him, so that facing forward afterwards
    // proves a turn. The finger stays on the stick.
    const auto runAhead = [&] {
        player->Behavior().Stop(true);
        player->SetPosition({});
        player->SetRotationEuler({0, 180, 0});
        Push(Stick, {0, 80});
    };
    const auto faces = [&](Vec3 direction) { return Angle(player->Body().Forward(), Horizontal(direction)) < 2; };
    runAhead();
    LetGo();
    Step(1);
    EXPECT_TRUE(faces(Vec3::Forward)) << "a short tap turns him all the way";

    Role& wolf = AddMonster({4, 0, 5});
    runAhead();
    Tap();
    EXPECT_TRUE(StepUntil([&] { return HitsOn(&wolf) == 1; }, 3));
    // The direction is taken from where both stand now, since the rush has moved him.
    EXPECT_TRUE(faces(wolf.Position() - player->Position()));
    LetGo();
    Step(1);

    runAhead();
    // The blow goes forward, so he has to end up facing backwards, towards where it came from,
    // although the stick still points ahead.
    player->Behavior().Start<HitBack>(HitBack::CreatParam(1, Vec3::Forward));
    Step(0.6f);
    EXPECT_TRUE(faces(-Vec3::Forward));
}

TEST_F(PlayerInputTest, AHeldButtonGoesThroughTheChainAndRunningEndsIt) {
    AddMonster({0, 0, 2});
    // The button is held until five casts are counted: three for the chain and two more to show
    // that it begins again.
    Buttons().StartAttack();
    ASSERT_TRUE(StepUntil([&] { return casts.size() == 5; }));
    EXPECT_EQ(casts, (Ids{1, 2, 3, 1, 2}));
    Buttons().EndAttack();
    Push(Stick, {80, 0});
    ASSERT_TRUE(StepUntil([&] { return Runs(); }, 1));
    EXPECT_FALSE(player->Data().CurrentSkillTarget);
    // After 1, 2, 3, 1, 2 the next attack would be 3. That it is 1 shows that the run has reset
    // the chain.
    Tap();
    EXPECT_EQ(casts.back(), 1);
}

TEST_F(PlayerInputTest, ASkillButtonCountsOnlyInTheFrameOfItsPress) {
    // The argument is an index into the skills {11, 12}, so 1 casts 12 and 0 casts 11.
    Buttons().StartSkill(1);
    Step();
    Buttons().StartSkill(0);
    Step(3);
    EXPECT_EQ(casts, Ids{12}) << "the other was pressed while he was busy";
    // This time a blow keeps him busy and not his own skill, and the press is kept until he can
    // act.
    player->Behavior().Start<HitBack>(HitBack::CreatParam(0, Vec3::Forward));
    Buttons().StartSkill(0);
    Step(1.5f);
    EXPECT_EQ(casts, (Ids{12, 11})) << "a press outlasts the loss of control";
}

TEST_F(PlayerInputTest, ASwipeDownFinishesAMonsterThatWaitsForIt) {
    Role& wolf = AddFinishable();
    // The swipe begins away from the stick and goes 200 down. LetGo gives the finisher 0.1 s to
    // start before the state is read.
    const auto swipe = [&] {
        Push({600, 500}, {0, -200});
        LetGo();
        return player->Behavior().IsState<ChuJue>();
    };
    // The monster is still unhurt, so there is nothing to finish.
    EXPECT_FALSE(swipe());
    Strike(nullptr, wolf, HP);
    Step(0.1f);
    EXPECT_TRUE(swipe());
    EXPECT_TRUE(StepUntil([&] { return wolf.IsDead(); }));
    Step(2);
    Push(Stick, {80, 0});
    EXPECT_TRUE(Runs()) << "the joystick is back";
}

TEST_F(PlayerInputTest, SteeringIsNoSwipeAndHidesNone) {
    Strike(nullptr, AddFinishable(), HP);
    Step(0.1f);
    // The steering finger also moves down by 90 but belongs to the stick. It stays there while
    // finger 2 makes the real swipe.
    Push(Stick, {0, -90});
    Step(0.2f);
    EXPECT_FALSE(player->Behavior().IsState<ChuJue>());
    fingers.TouchDown(2, {600, 500});
    Step();
    fingers.TouchMove(2, {600, 300});
    Step(0.06f);
    EXPECT_TRUE(player->Behavior().IsState<ChuJue>());
}

TEST_F(PlayerInputTest, TheOfferOfAFinisherEndsWithWhoeverCouldTakeIt) {
    // The offer shows as a "touch checks" entry among what is left behind, so Remember has to run
    // before the blow that brings it.
    const auto isOffered = [this] { return std::ranges::count(LeftBehind(), "touch checks") > 0; };
    const std::pair<const char*, std::function<void()>> ends[] = {{"input", [] { Man::Input()->EnableInput(false); }},
                                                                  {"scheme", [this] { Choose(Town); }},
                                                                  {"map", [this] { LeaveMap(); }},
                                                                  {"death", [this] { player->Die(); }}};
    for (const auto& [name, end] : ends) {
        SCOPED_TRACE(name);
        // The round before may have taken the player with it, as leaving the map can.
        if (!player) {
            player = &SpawnPlayer();
            EnterMap();
        }
        // The first two rounds switch off the input and change the scheme, so both are restored
        // for the next.
        Man::Input()->EnableInput(true);
        Choose(Fighting);
        const base::Ref<Role> wolf = &AddFinishable();
        Step(0.1f);
        Remember();
        Strike(nullptr, *wolf, HP);
        Step(0.1f);
        EXPECT_TRUE(isOffered());
        end();
        Step(0.1f);
        EXPECT_FALSE(isOffered());
        if (wolf) wolf->Destroy();
        Step(0.1f);
    }
}

TEST_F(PlayerInputTest, ASchemeOutlivesItsRole) {
    // The attack button is not released until the end. The scheme has to keep the press while
    // there is no role and pass it to the next one, who attacks without a new press.
    Buttons().StartAttack();
    Man::Roles()->DestroyCurrentyMainPlayer();
    Step(0.1f);
    Buttons().StartRoll();
    Buttons().SwitchWeapon(0);
    player = &SpawnPlayer();
    Step(0.1f);
    EXPECT_TRUE(player->Behavior().IsState<AttackSpell>());
}

TEST_F(PlayerInputTest, InTownTheStickHasADeadZoneAndOnAMountNoEffect) {
    Choose(Town);
    // A push of 19 is still inside the dead zone and one of 22 is outside.
    Push(Stick, {19, 0});
    EXPECT_FALSE(Runs());
    fingers.TouchMove(1, Stick + ThumbWay({22, 0}));
    Step(0.06f);
    EXPECT_TRUE(Runs());
    // These lengths would not start a run, but they do not end one at once either. Only when the
    // finger has rested at 10 for another 0.1 s does he stop.
    for (const float x : {15.f, 12.f, 10.f}) {
        fingers.TouchMove(1, Stick + ThumbWay({x, 0}));
        Step();
        EXPECT_TRUE(Runs()) << "the finger slides";
    }
    Step(0.1f);
    EXPECT_FALSE(Runs());
    Push(Stick, {80, 0});
    ASSERT_TRUE(Runs());
    Man::Input()->EnableInput(false);
    Step(0.1f);
    EXPECT_FALSE(Runs()) << "his input was taken";
    Man::Input()->EnableInput(true);
    LetGo();
    Choose(Riding);
    Push(Stick, {80, 0});
    EXPECT_FALSE(Runs());
}

TEST_F(PlayerInputTest, WhoHoldsTheStickIsNotIdle) {
    auto* battery = Client::StageManager::Instance().GetStageWorld()->GetJobsManager().GetJob(Client::JOBS_BATTERY);
    SystemSetting::Instance().Init();
    // Lets five minutes pass in steps of 60,000 ms and calls the battery job by hand after each,
    // then tells whether power saving is on.
    const auto dims = [&] {
        for (int minute = 0; minute < 5; ++minute) {
            session.clock.Advance(60'000);
            Step();
            battery->HeartBeat(ClientLogic::TimeAPI::GetTick());
        }
        return SystemSetting::Instance().IsSavePower();
    };
    fingers.TouchDown(2, {600, 500}); // who strikes before he steers
    Push(Stick, {30, 0});
    // Finger 2 came first and goes first; the stick is then held by finger 1 alone, without
    // moving, for five minutes.
    fingers.TouchUp(2, {600, 500});
    EXPECT_FALSE(dims());
    LetGo();
    EXPECT_TRUE(dims());
}

TEST_F(PlayerInputTest, ASwipeHasToBeLongEnoughAndKeepItsDirection) {
    int successes = 0;
    TouchController::Instance().StartSwipCheck([&] { ++successes; }, TouchDirection::Down);
    Push({600, 500}, {200, -100});
    // In the end the finger is 400 below its start and 200 beside it, so mostly down, but its
    // first stretch went more sideways and that has spoilt the swipe.
    fingers.TouchMove(1, {800, 100});
    LetGo();
    EXPECT_EQ(successes, 0) << "it has strayed";
    Push({600, 500}, {0, -5});
    EXPECT_EQ(successes, 0);
    // The 5 of before were too short but have not ended the check: the same finger goes on to 200
    // below its start and succeeds.
    fingers.TouchMove(1, {600, 300});
    Step();
    EXPECT_EQ(successes, 1);
}

TEST_F(PlayerInputTest, ATapCheckFailsWhenNoneComes) {
    std::string heard;
    const auto check =
        TouchController::Instance().StartTapOnceCheck([&] { heard += "+"; }, [&] { heard += "-"; }, 0.5f);
    Push({600, 500}, {});
    LetGo();
    // 0.6 s without a tap exceed the limit of 0.5 s and add the "-". StopCheck then keeps the next
    // second from adding more.
    Step(0.6f);
    TouchController::Instance().StopCheck(check);
    Step(1);
    EXPECT_EQ(heard, "+-");
}

TEST_F(PlayerInputTest, TheSkillBarHearsOfSlotsCoolDownsAndSilence) {
    SkillBaseData& row = *SkillConfig::Instance().GetBaseData(12);
    row.coolDownTime = 5;
    row.publicCoolDownTime = 2;
    HeardEvents heard;
    player->OnEvent(EventNotify::CurrentSkillChange);
    EXPECT_EQ(heard.Take(), "123(-1) 118(255,1,1) 119(1,0,0) 119(2,0,0)");
    for (const bool isSilent : {true, false}) {
        player->SetStateValue(RoleStateValue::ForbiddenSkill, isSilent);
        Step(0.04f);
        EXPECT_EQ(heard.Take(), isSilent ? "125(true)" : "125(false)");
    }
    ASSERT_TRUE(player->Skill()->UseSkillByID(12, Vec3::Forward));
    // The numbers come from the row changed above: a public cool-down of 2 s is told as 2000 ms,
    // and slot 2, which holds skill 12, gets its own 5 s.
    EXPECT_EQ(heard.Take(), "126(2000) 119(2,5,5)");

    const std::pair<const char*, std::function<void()>> ends[] = {{"he leaves", [] { Man::Input()->ClearInput(); }},
                                                                  {"he is gone", [this] {
                                                                       Man::Roles()->DestroyCurrentyMainPlayer();
                                                                       player = &SpawnPlayer();
                                                                       Step(0.1f);
                                                                   }}};
    for (const auto& [name, end] : ends) {
        SCOPED_TRACE(name);
        Choose(Fighting);
        player->SetStateValue(RoleStateValue::ForbiddenSkill, true);
        Step(0.04f);
        EXPECT_NE(heard.Take().find("125(true)"), std::string::npos);
        // The role is still silenced here, so the bar has to be freed by the end of the input or
        // of the role, not by a change of the flag.
        end();
        EXPECT_NE(heard.Take().find("125(false)"), std::string::npos);
        player->SetStateValue(RoleStateValue::ForbiddenSkill, false);
        Step(0.04f);
    }
}
