/*
 * Plays action stages on an avatar, or on the magic objects it creates, in a scene whose tables
 * the test writes itself, and checks positions, events and the objects made. Begin has to come
 * first: it opens the scene with the given rows and creates the avatar that Player and Tick use.
 * Tick moves just the avatar, Step the scene with its magic objects, and Advance the clock.
 * Distances, angles and speeds in a row's params are in thousandths, so 2000 is 2 units a second.
 */
#include "engine/playback/Animator.h"
#include "engine/render/Renderer.h"
#include "presentation/avatar/AvatarAnimation.h"
#include "presentation/objects/ComMotion.h"
#include "presentation/scene/CsMagic.h"
#include "support/game/AvatarEvents.h"
#include "support/game/TestScene.h"
#include "world/actions/ActionPool.h"

using namespace Com::GameAction;
using base::Vec3;
using Engine::Scene::CsObject::CsMagic;

namespace {

// The type numbers that the rows carry. The player picks an action by them, so they must match
// those it knows; 9999 in a test below is one it does not know.
enum Kind {
    PlayAni = 1,
    Wait = 2,
    PlayOther = 3,
    Hold = 50,
    Hide = 51,
    ToPoint = 102,
    AtSpeed = 103,
    ReturnBack = 104,
    Magic = 105,
    Forward = 106,
    Rain = 107,
    Float = 108,
    SetTarget = 109,
    ToTarget = 110,
    TargetMaster = 111,
    AtMaster = 112,
    Turn = 113,
    Leap = 115,
    ChangeSpeed = 117,
    Bullet = 123,
    Follow = 126,
    Grow = 128
};

struct StageListener final : base::Tracked, IActionEvent {
    base::Life Life() const override { return Tracked::Life(); }
    void OnActionEvent(ActionBase::EVENT_TYPE type, ActionBase*) override {
        heard += type == ActionBase::EVENT_TYPE::END ? "end " : "finish ";
    }
    std::string heard;
};

/// An avatar at the origin that faces +z, and is ticked by hand.
class ActionStageTest : public testing::Test, protected TestScene {
protected:
    void Begin(const std::vector<ActionRow>& rows) {
        Add("MagicObj", "INT INT INT INT INT\nID PrefabID BornAction IdleAction DieAction\n1 0 0 90 0");
        std::vector<ActionRow> all = rows;
        // Magic object 1 above idles in action 90, so that row has to exist in each test.
        all.push_back({90, Wait});
        Open(all);
        avatar = scene->CreateAvatar(42, TestModels::Hero);
        Settle();
        avatar->Tick(0);
    }
    ActionController& Player() { return avatar->ActionPlayer(); }
    /// Where the avatar is afterwards.
    Vec3 Tick(float seconds, int times = 1) {
        for (int i = 0; i < times; ++i) avatar->Tick(seconds);
        return avatar->GetPosition();
    }
    bool Runs(int id) { return std::ranges::count(RunningStages(*avatar), id) > 0; }
    std::vector<CsMagic*> Magics() {
        std::vector<CsMagic*> found;
        for (const auto& [id, object] : *scene->GetObjList(Engine::Scene::SCENE_OBJ_MAGIC))
            found.push_back(static_cast<CsMagic*>(object));
        return found;
    }

    base::Ref<CsAvatar> avatar;
    base::LogRecorder log;
};

} // namespace

TEST_F(ActionStageTest, PlaysItsRowsInTheirWindows) {
    Begin({{.id = 7001, .type = Wait, .length = 1, .main = true},
           {.id = 7001, .type = Forward, .params = "2000", .start = 0.25f, .end = 0.75f},
           {.id = 7002, .type = Wait, .length = 1, .main = true},
           {.id = 7002, .type = Forward, .params = "2000", .start = 0.25f, .end = 0.75f, .mask = POV}});
    const struct {
        int id;
        float speed;
        std::vector<float> z;
    } cases[] = {{7001, 1, {0.5f, 1, 1, 1}}, {7001, 2, {1, 1}}, {7002, 1, {0, 0, 0, 0}}};
    // The move's window lasts 0.5 seconds, so it covers 2 * 0.5 = 1. At speed 2 the stage is
    // through in two ticks and the distance stays the same. The row masked with POV does not move
    // the avatar, though its stage runs its full second.
    for (const auto& [id, speed, places] : cases) {
        StageListener listener;
        Player().OnActionEnd = [&](int ended) { listener.heard += std::to_string(ended); };
        avatar->SetPosition({});
        Player().PlayStage(id, 0, speed, &listener, false);
        for (const float z : places) {
            EXPECT_EQ(listener.heard, "");
            EXPECT_TRUE(IsNear(Tick(0.25f), {0, 0, z})) << id << " at " << speed;
        }
        // The listener is told before OnActionEnd, and both in the last tick.
        EXPECT_EQ(listener.heard, "end finish " + std::to_string(id));
    }
}

TEST_F(ActionStageTest, EndsByItsRows) {
    // The longest row decides: 2.5 seconds are 10 ticks of 0.25, or 2 ticks when started at 2. A
    // Wait without a length keeps its stage alive, and three loops of 1 second take 12 ticks. A
    // negative length or an end before the start is over after one tick. Row 7 has an unknown
    // type, but its second still counts.
    Begin({{1, Wait, "", 1},
           {1, Wait, "", 2.5f},
           {2, Wait, "", 1},
           {2, Wait},
           {.id = 3, .type = Wait, .length = 1, .loop = true, .loopCount = 3},
           {.id = 4, .type = Wait, .end = 0.75f, .autoEnd = true},
           {5, Wait, "", -1},
           {.id = 6, .type = Wait, .length = 2, .start = 1, .end = 0.5f},
           {7, 9999, "", 1},
           {.id = 8, .type = Forward, .autoEnd = true}});
    constexpr int Never = 40;
    const struct {
        int id;
        float from;
        int ticks;
    } cases[] = {{1, 0, 10}, {1, 2, 2}, {2, 0, Never}, {3, 0, 12}, {3, 2.25f, 3}, {4, 0, 3},
                 {5, 0, 1},  {6, 0, 1}, {7, 0, 4},     {8, 0, 1},  {404, 0, 0}};
    for (const auto& [id, from, ticks] : cases) {
        // True also for 404, which has no rows and starts nothing, while the id 0 is refused
        // below.
        EXPECT_TRUE(Player().PlayAction(id, from));
        int taken = 0;
        for (; Runs(id) && taken < Never; ++taken) Tick(0.25f);
        EXPECT_EQ(taken, ticks) << id << " from " << from;
    }
    EXPECT_FALSE(Player().PlayAction(0));
    EXPECT_TRUE(log.Texts(base::LogType::Exception).empty());
    EXPECT_TRUE(log.Contains("创建action脚本失败，脚本类型9999"));
    EXPECT_TRUE(log.Contains("action参数错误，action类型ActionMoveForward,stageID:8"));
}

TEST_F(ActionStageTest, AStageTakesThePlaceOfThoseOnItsLayer) {
    // The fifth value is the layer. Stages 1 and 2 share layer 2, so 2 ends 1; stages 3 and 4 name
    // no layer and run side by side.
    Begin({{1, Wait, "", 0, 2}, {2, Wait, "", 0, 2}, {3, Wait}, {4, Wait}});
    std::vector<int> ended;
    Player().OnActionEnd = [&](int id) { ended.push_back(id); };
    StageListener listener;
    Player().PlayAction(1, 0, &listener);
    for (const int id : {3, 4, 2}) Player().PlayAction(id);
    EXPECT_EQ(listener.heard, "end ");
    EXPECT_EQ(RunningStages(*avatar), (std::vector<int>{TestModels::Idle, 3, 4, 2}));
    Player().StopAction(4);
    // The listener hears of an end at once, without a finish for a stage that was replaced.
    // OnActionEnd waits for the next tick.
    EXPECT_TRUE(ended.empty());
    Tick(0);
    EXPECT_EQ(ended, (std::vector{1, 4}));
}

TEST_F(ActionStageTest, MasksAndVisibilityHoldActionsBack) {
    Begin({{.id = 1, .type = Magic, .params = "1;0;0;0", .mask = PVE | POV},
           {.id = 2, .type = Magic, .params = "1;0;0;0", .mask = PVP | FORCE_ACTIVE},
           {.id = 3, .type = Magic, .params = "1;0;0;0", .mask = -5}});
    const auto acts = [&](int id) {
        // A magic row that acts leaves a new object in the scene, so a count that grew shows that
        // the row was not held back.
        const std::size_t before = Magics().size();
        Player().PlayAction(id);
        return Magics().size() > before;
    };
    EXPECT_FALSE(acts(1));
    EXPECT_TRUE(acts(3));
    Player().AddLocalMask(POV);
    EXPECT_TRUE(acts(1));
    avatar->ActiveRender(false);
    EXPECT_FALSE(acts(1));
    // FORCE_ACTIVE lets a row act on an avatar that is not drawn.
    EXPECT_TRUE(acts(2));
    avatar->ActiveRender(true);
    Tick(0.1f);
    EXPECT_EQ(Magics().size(), 3u) << "what was skipped is not made up for";
}

TEST_F(ActionStageTest, KeepsTheSixtyLatestStages) {
    std::vector<ActionRow> rows;
    for (int id = 1; id <= 61; ++id) rows.push_back({id, Wait, "", 1});
    Begin(rows);
    // 61 stages are one more than the pool keeps. Each is over before the next begins, so one
    // instance can serve them in turn.
    for (int id = 1; id <= 61; ++id) {
        Player().PlayAction(id);
        Tick(1);
    }
    EXPECT_EQ(ActionPool::Instance().StagePool().Count(), 60);
    EXPECT_EQ(ActionPool::Instance().InstancePool().Count(), 1);
    EXPECT_EQ(ActionPool::Instance().ActorActionPool().Count(), 1);
}

TEST_F(ActionStageTest, SurvivesWhatItsListenersAndRowsDoToIt) {
    Begin({{1, Wait, "", 1}, {2, Wait, "", 5}, {3, PlayOther, "3"}});
    struct Replaces final : base::Tracked, IActionEvent {
        base::Life Life() const override { return Tracked::Life(); }
        void OnActionEvent(ActionBase::EVENT_TYPE, ActionBase*) override { act(); }
        std::function<void()> act;
    } listener;
    // The same avatar and the same stage come out of their pools again while the old tick is still under way.
    CsAvatar* const object = avatar.Get();
    listener.act = [&] {
        avatar->DestroyMyself();
        avatar = scene->CreateAvatar(43, TestModels::Hero);
        // Player() is now the new avatar's. Without the listener, this stage does not set off
        // another replacement.
        Player().PlayAction(1);
    };
    Player().PlayAction(1, 0, &listener);
    Player().PlayAction(2);
    object->Tick(1);
    ASSERT_EQ(avatar, object);
    // Stage 2 went with the old avatar, and the rest of the old tick must add no time to the new
    // stage.
    EXPECT_EQ(RunningStages(*avatar), std::vector{1});
    EXPECT_EQ(Player().StageLst()[0]->RuningTime(), 0);

    // Row 3 plays its own stage, a chain that would have no end by itself.
    Player().PlayAction(3);
    EXPECT_TRUE(log.Contains("too long a chain"));
}

TEST_F(ActionStageTest, MovesWaitForTheirTarget) {
    Begin({{1, ToPoint, "0;1", 2}, {2, AtSpeed, "2000", 10}, {3, SetTarget, "1;(0,5000,4000)", 1}});
    scene->height = [](Vec3 pos) { return pos.x / 2; };
    Player().PlayAction(1);
    EXPECT_TRUE(avatar->IsWaitMove());
    // Without a target it stays, but its time runs on: after the next tick, at 1 of 2 seconds, it
    // is half way to 4. ToPoint ignores the ground, which would be 1 high there.
    EXPECT_EQ(Tick(0.5f), Vec3());
    avatar->SetTargetPos({4, 0, 0});
    EXPECT_TRUE(IsNear(Tick(0.5f), {2, 0, 0}));
    EXPECT_TRUE(IsNear(avatar->GetEulerAngle(), {0, 90, 0}));
    Player().StopAction(1);
    EXPECT_TRUE(IsNear(avatar->GetPosition(), {4, 0, 0})) << "stopped early, it is there at once";
    EXPECT_FALSE(avatar->IsWaitMove());

    Player().PlayAction(3);
    // The point lies 4 ahead, which is +x after the turn to 90 degrees, so x is 4 + 4. The height
    // is that of the ground, 8 / 2, and not the row's 5.
    EXPECT_TRUE(IsNear(avatar->Motion().GetTargetPos(), {8, 4, 0}));
    Player().PlayAction(2);
    // 2 a second for half a second, now along the ground: y is 5 / 2.
    EXPECT_TRUE(IsNear(Tick(0.5f), {5, 2.5f, 0}));
    EXPECT_EQ(avatar->Motion().GetTargetPos(), Vec3());
    // Three ticks would do for the 3 units left; the other three must not carry it past the goal.
    EXPECT_TRUE(IsNear(Tick(0.5f, 6), {8, 4, 0}));
}

TEST_F(ActionStageTest, WhoIsSentElsewhereOnTheWayGoesThereInTheTimeThatIsLeft) {
    Begin({{1, ToPoint, "0", 4}, {2, Leap, "0;2000", 4}});
    for (const int stage : {1, 2}) {
        avatar->SetPosition({});
        avatar->SetTargetPos({8, 0, 0});
        Player().PlayAction(stage);
        EXPECT_NEAR(Tick(0.5f, 4).x, 4, 1);
        const float before = avatar->GetPosition().x;
        avatar->Motion().RedirectTo({before, 0, 8});
        Tick(0.5f);
        // After this tick 2.5 of the 4 seconds are gone. Its 0.5 seconds are measured against the
        // 1.5 that are left and so cover a third of the 8 units.
        EXPECT_NEAR(avatar->GetPosition().z, 8 / 3.0f, 0.01f) << stage;
        Tick(0.5f, 4);
        EXPECT_TRUE(IsNear(avatar->GetPosition(), {before, 0, 8}));
    }
}

TEST_F(ActionStageTest, WhoeverMeetsSomebodyLateSeesNothingThatIsOver) {
    const char* magic = "1;0;0;0";
    Begin({{1, Wait, "", 9},
           {.id = 1, .type = PlayAni, .params = "attack;0", .length = 1},
           {.id = 1, .type = Hold, .end = 1},
           {.id = 1, .type = Forward, .params = "2000", .end = 1},
           {.id = 1, .type = Magic, .params = magic, .end = 1},
           {.id = 1, .type = Magic, .params = magic, .length = 1},
           {.id = 1, .type = Magic, .params = magic, .length = 3, .start = 1, .end = 1.5f},
           {.id = 1, .type = ToPoint, .params = "0", .length = 1},
           {2, Wait, "", 9},
           {.id = 2, .type = Magic, .params = magic, .length = 2, .end = 1, .loop = true},
           {3, Wait, "", 9},
           {.id = 3, .type = Magic, .params = magic, .length = 1, .loop = true, .loopCount = 3},
           {4, Wait, "", 9},
           {.id = 4, .type = Hide, .params = "0", .length = 1}});
    // At 2 seconds the windows of all rows but the Wait are over; the third magic row closed at
    // 1.5 although its length is 3.
    Player().PlayAction(1, 2);
    EXPECT_NE(avatar->GetTrans()->Get<engine::Animator>()->CurrentState(), base::StringHash("attack"));
    EXPECT_FALSE(avatar->IsWaitMove());
    EXPECT_EQ(Tick(0.5f, 4), Vec3());
    EXPECT_FALSE(avatar->IsAnimationForbid());
    EXPECT_EQ(Magics().size(), 0u);

    const struct {
        int stage;
        float from;
        std::vector<std::size_t> magics; // in all, at the start and after each half second
    } loops[] = {{2, 3.5f, {0, 1, 1, 1, 1, 2}}, {2, 4.5f, {3, 3, 3, 4}}, {3, 2.5f, {5, 5, 5}}, {3, 3, {5, 5, 5}}};
    // Stage 2 repeats every 2 seconds with a window of 1. From 3.5 it is outside the window, so
    // the first object comes at 4, one half second later, and the next at 6. From 4.5 it is inside
    // and one comes at once. Stage 3 is in its last round at 2.5 and done at 3. Objects outlive
    // the stop of their stage, so the counts add up.
    for (const auto& [stage, from, magics] : loops) {
        Player().PlayAction(stage, from);
        for (std::size_t half = 0; half < magics.size(); ++half) {
            if (half > 0) Tick(0.5f);
            EXPECT_EQ(Magics().size(), magics[half]) << stage << " from " << from << " after " << half;
        }
        Player().StopAction(stage);
    }

    Player().PlayAction(4, 5);
    EXPECT_FALSE(avatar->GetRendererList().at(0)->IsEnabled()) << "but who has vanished is gone";
}

TEST_F(ActionStageTest, WhoFloatsDoesSoAlsoForWhoeverComesWhenItsActionIsOver) {
    Begin({{1, Wait, "", 9}, {1, Float, "1500", 1}, {2, Float, "1500", 1}});
    // At 5 seconds stage 1 still waits while stage 2 is over; the height of 1.5 has to be reached
    // either way.
    for (const int stage : {1, 2})
        for (const float elapsed : {0.0f, 5.0f}) {
            avatar->SetPosition({2, 0, 2});
            Player().PlayAction(stage, elapsed);
            EXPECT_TRUE(IsNear(Tick(0.1f, 20), {2, 1.5f, 2})) << stage << " after " << elapsed;
            Player().StopAction(stage);
        }
}

TEST_F(ActionStageTest, ChargesAndComesBack) {
    Begin({{1, ReturnBack, "0;0;250;250", 2}});
    Player().SetParam(0, {0, 0, 4}, {});
    Player().PlayAction(1);
    // It is out after half a second, stays for another half and is back after 1.5. Until the row's
    // 2 seconds are full it stands there and faces the way it came back.
    for (const float z : {2, 4, 4, 4, 2, 0, 0}) EXPECT_TRUE(IsNear(Tick(0.25f), {0, 0, z}));
    EXPECT_TRUE(IsNear(avatar->GetTrans()->Forward(), {0, 0, -1}));
    Tick(0.25f);
    EXPECT_TRUE(IsNear(avatar->GetTrans()->Forward(), {0, 0, 1}));

    // No tick is needed: at 1.25 it is placed where the run above was after its fifth tick.
    Player().PlayAction(1, 1.25f);
    EXPECT_TRUE(IsNear(avatar->GetPosition(), {0, 0, 2})) << "started on its way back";
}

TEST_F(ActionStageTest, GoesNoFartherThanItsRowAllows) {
    Begin({{1, Forward, "-2000", 1.5f}, {2, Forward, "1000;1", 1}});
    Player().PlayAction(1);
    // Five ticks of 0.4 are 2 seconds, but the row ends at 1.5, so the move is cut to 2 * 1.5 = 3.
    EXPECT_TRUE(IsNear(Tick(0.4f, 5), {0, 0, -3}));
    avatar->ActionParams().MoveSpeed = 10;
    Player().PlayAction(2);
    // At 10 a second it could go 10 units; the row lets it go 1, from -3 to -2.
    EXPECT_TRUE(IsNear(Tick(0.25f, 4), {0, 0, -2}));
}

TEST_F(ActionStageTest, LeapsOntoItsTarget) {
    Begin({{1, Leap, "0;2000", 1}});
    avatar->SetTargetPos({0, 0, 6});
    Player().PlayAction(1);
    Tick(0);
    // 64 steps of 1/128 are half of the row's second: the top of the leap, 2 high and half way.
    EXPECT_TRUE(IsNear(Tick(1 / 128.0f, 64), {0, 2, 3}, 0.05f));
    EXPECT_TRUE(IsNear(Tick(1 / 128.0f, 64), {0, 0, 6}));
}

TEST_F(ActionStageTest, ABulletGoesByTheClockAndFollowsTheServer) {
    Begin({{1, Bullet, "1"}, {2, Float, "1500"}});
    avatar->ActionParams().MoveSpeed = 4;
    Player().PlayStage(1, 0, 0.5f, nullptr, false);
    Player().PlayAction(2);
    avatar->SetTargetPos({10, 99, 0});
    Tick(0.1f);
    Advance(1000);
    // One second on the clock gives 4 units, although the ticks add up to 0.2 and the stage plays
    // at half speed. The height comes from Float, not from the target's 99.
    EXPECT_TRUE(IsNear(Tick(0.1f), {4, 1.5f, 0}));
    avatar->SetTargetPos({4, 0, 10});
    Advance(500);
    EXPECT_TRUE(IsNear(Tick(0.1f), {4, 1.5f, 2}));
    avatar->Motion().RedirectTo({14, 0, 2});
    Advance(500);
    EXPECT_TRUE(IsNear(Tick(0.1f), {6, 1.5f, 2})) << "also in the tick in which it is sent elsewhere";
}

TEST_F(ActionStageTest, MagicObjectsComeFromTheBodyAndFindTheirMaster) {
    Begin({{1, Magic, "1;1;(0,0,1000);(0,90000,0);1"},
           {2, TargetMaster, "1"},
           {2, ToTarget, "2000;(0,1000,0)"},
           {3, AtMaster, "0;7;(500,0,0)"},
           {4, Follow, "0;(1000,0,0)"},
           {.id = 5, .type = TargetMaster, .params = "1", .autoEnd = true},
           {6, ToTarget, "2000;(0,1000,0)"}});
    Player().PlayAction(1);
    CsMagic& magic = *Magics().at(0);
    // The 1 ahead and the turn by 90 degrees are the row's; the height of 2 is not, it belongs to
    // the place on the body where the object starts.
    EXPECT_TRUE(IsNear(magic.GetPosition(), {0, 2, 1}));
    EXPECT_TRUE(IsNear(magic.GetEulerAngle(), {0, 90, 0}));

    magic.ActionPlayer().PlayAction(3);
    EXPECT_TRUE(IsNear(magic.GetPosition(), {0.5f, 1, 0}));
    magic.ActionPlayer().PlayAction(2);
    Step(0.25f, 5);
    // The way from (0.5, 1, 0) is about 2.06 units. Five ticks at 2 a second allow 2.5, and it
    // stops at the goal.
    EXPECT_TRUE(IsNear(magic.GetPosition(), {0, 3, 0}));

    avatar->SetEulerAngles({0, 180, 0});
    magic.ActionPlayer().PlayAction(4);
    Step(0.1f);
    // The offset turns with the master: at 180 degrees +x becomes -x.
    EXPECT_TRUE(IsNear(magic.GetPosition(), {-1, 0, 0}));
    EXPECT_TRUE(IsNear(magic.GetTrans()->Forward(), {0, 0, -1}));

    Player().PlayAction(5);
    Tick(0);
    EXPECT_FALSE(Runs(5)) << "it has no master";
    avatar->SetPosition({5, 0, 0});
    Player().PlayAction(6);
    EXPECT_TRUE(IsNear(Tick(0.25f, 4), {5, 0, 0})) << "there is nothing to fly to";
}

TEST_F(ActionStageTest, RainsOverItsTimeOrAllAtOnce) {
    const char* params = "1;3000;2000;10000;5;(0,0,8000);0";
    Begin({{1, Rain, params, 2}, {2, Rain, params}});
    Player().PlayAction(1);
    Tick(0.25f, 4);
    Player().StopAction(1);
    Tick(0.25f, 4);
    // One of the two seconds brings three of the five drops, and none follow after the stop.
    ASSERT_EQ(Magics().size(), 3u);
    for (const CsMagic* drop : Magics()) {
        const Vec3 goal = drop->Motion().GetTargetPos();
        EXPECT_LE(Distance(goal, {0, 0, 8}), 3.001f);
        EXPECT_GE(drop->GetPosition().y, 7);
        EXPECT_TRUE(IsNear(drop->GetTrans()->Forward(), (goal - drop->GetPosition()).Normalized()));
    }
    Player().PlayAction(2);
    // A row without a length drops its five at once: 3 + 5.
    EXPECT_EQ(Magics().size(), 8u);
}

TEST_F(ActionStageTest, GrowsHoldsAndShrinks) {
    Begin({{1, Grow, "1500;500", 3}, {2, Grow, "1500;500"}});
    Player().PlayAction(1);
    // Half a second up to 1.5, two seconds held and half a second down, so that the size is back
    // at 1 when the 3 seconds end.
    for (const auto& [ticks, scale] : {std::pair{1, 1.25f}, {1, 1.5f}, {8, 1.5f}, {1, 1.25f}, {1, 1.0f}}) {
        Tick(0.25f, ticks);
        EXPECT_FLOAT_EQ(avatar->GetTrans()->LocalScale().x, scale);
    }
    Player().PlayAction(2);
    Tick(0.25f, 20);
    EXPECT_FLOAT_EQ(avatar->GetTrans()->LocalScale().x, 1.5f) << "it has no end";
}

TEST_F(ActionStageTest, TheAnimationRunsAsFastAsItsStage) {
    Begin({{1, PlayAni, "run;0", 0, 1}, {1, ChangeSpeed, "4000"}, {2, PlayAni, "attack;0", 1, 1}});
    const auto* animator = avatar->GetTrans()->Get<engine::Animator>();
    avatar->ActionParams().MoveSpeed = 6;
    Player().PlayAction(1);
    Tick(0.1f);
    // 6 over the row's 4: who moves faster than the clip was set for plays it faster.
    EXPECT_FLOAT_EQ(animator->speed, 1.5f);
    Player().PlayStage(2, 0, 3, nullptr, false);
    EXPECT_FLOAT_EQ(animator->speed, 1.5f) << "half a second of clip in one, three times as fast";
    // At three times the speed this tick passes the end of the stage, and the animator returns to
    // idle at its normal speed.
    Tick(1);
    EXPECT_EQ(animator->CurrentState(), base::StringHash("idle"));
    EXPECT_FLOAT_EQ(animator->speed, 1);
}

TEST_F(ActionStageTest, HoldsAndHidesTheAvatarForItsWindow) {
    Begin({{1, Hold, "", 1}, {1, Hide, "", 1}, {1, Turn, "2000", 1}, {2, Hide, "0", 1}});
    const engine::Renderer* skin = avatar->GetRendererList().at(0);
    avatar->ActionParams().TargetDirection = {5, 1, 0};
    Player().PlayAction(1);
    Tick(0.25f);
    EXPECT_TRUE(avatar->IsAnimationForbid());
    EXPECT_FALSE(skin->IsEnabled());
    EXPECT_NEAR(avatar->GetEulerAngle().y, 45, 0.01);
    Tick(1);
    EXPECT_FALSE(avatar->IsAnimationForbid());
    EXPECT_TRUE(skin->IsEnabled());
    // Unlike the row without params above, a 0 leaves the avatar hidden when the second is over.
    Player().PlayAction(2);
    Tick(2);
    EXPECT_FALSE(skin->IsEnabled());
}
