/*
 * Plays single moments of a fight with the test as the server, which decides when an answer
 * arrives and what happens before it. The constructor fills the tables of models, skills and
 * horses; Begin enters the map and teaches the player the seven skills. From then on the tests
 * send messages through Confirm, Strike, Walk and PutMate, let frames pass with Step, and look at
 * what the client shows or asks for. Asked and Sent both consume the client's messages, so a test
 * often calls one of them just to drop old requests before it looks for new ones.
 */
#include "common/framework/Man.h"
#include "engine/core/Layers.h"
#include "engine/device/Input.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/protocol/player/MoveMessages.h"
#include "logic/protocol/player/ObjectMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/protocol/social/TeamMessages.h"
#include "presentation/avatar/AvatarRider.h"
#include "presentation/characters/CharacterMoveLogic.h"
#include "presentation/combat/CharacterAutoCombatLogic.h"
#include "presentation/combat/CharacterCombatLogic.h"
#include "presentation/combat/CharacterUseSkillLogic.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "support/engine/TestScreen.h"
#include "support/game/AvatarEvents.h"
#include "support/game/TestScene.h"
#include "support/game/TestWorld.h"
#include "world/body/RoleModelInfo.h"

using namespace Client;
using namespace ClientLogic;
using base::Vec3;

namespace {

/// Fights on the server's maps, as players play there: with answers that take their time.
class ServerFightsTest : public testing::Test, protected TestWorld {
protected:
    enum Skill : std::uint32_t {
        Slash = 1001,
        Heal = 1002,
        Bless = 1003,
        Throw = 1004,
        Stab = 1005,
        Shot = 1006,
        Whirl = 1007
    };
    static constexpr std::uint32_t Mate = 101, Wolf = 201, Alpha = 202;
    // Both repeat numbers from the tables below: 40 stands in the DieAction column, 72 in CDID1 of
    // Heal's template.
    static constexpr int Collapse = 40, HealCD = 72;

    ServerFightsTest() {
        actions = {{Collapse, 1, "die;0", 2, 1}, {41, 1, "attack;0", 0.5f, 2}};
        Add("CharacterModel", R"(
            INT INT      SET                  SET
            ID  PrefabID Weapon1              DieAction
            7   501      1=1001;2=1002        1=1004
            8   502      1=1001;2=1002;3=1004 1=1004;2=40
            9   503      1=1001;2=1002        2=40)");
        // The tests lean on the differences between these rows. Slash, Stab, Throw, Shot and Whirl
        // have TargetFriendly -1 or 0, Heal has 1. Whirl has TargetSelectType 0 and so picks no
        // target itself, and Shot can be cast while walking. Heal is the one with a cooldown.
        Add("SkillTemplate", R"(
            INT INT INT              INT            FLOAT   FLOAT   INT     INT   SET
            ID  Pos TargetSelectType TargetFriendly MaxDist FindDis BusyFPS CDID1 Option
            1   3   2                -1             3       10      400     -1    -
            2   4   2                1              3       10      400     72    -
            3   5   2                0              3       10      400     -1    -
            4   5   1                0              3       10      400     -1    -
            6   5   2                -1             9       10      0       -1    C_MOVE_CAST=1
            7   6   0                -1             3       10      400     -1    -)");
        Add("Skill", R"(
            INT  INT        SET       INT
            ID   TemplateID SkillAction NoTargetDist
            1001 1          1=0(1003) 0
            1002 2          1=0(1003) 0
            1003 3          1=0(1003) 0
            1004 4          1=0(1003) 800
            1005 1          1=0(1003) 0
            1006 6          1=0(41)   0
            1007 7          1=0(1003) 0)");
        Add("Horse", "INT INT SET SET\nID Model BindInfo RiderAction\n1 8 0=7;1=0(0,250,0);2=0(0,0,0) 1=1001;2=1002");
    }
    void Begin(Vec3 place = {20.5f, 0, 20.5f}) {
        Enter(place);
        Learn({Slash, Heal, Bless, Throw, Stab, Shot, Whirl});
    }
    /// The next skill that the player has asked for, and its target.
    std::pair<std::uint32_t, std::uint32_t> Asked() {
        constexpr int MostOthers = 4; // such as the lock of a new target
        // Receive throws when the next message is of another kind. Four such failures are passed
        // over and the fifth is thrown on, so a request that was never sent fails the test instead
        // of looping forever.
        for (int others = 0;; ++others) try {
                const auto request = Receive<PDUseSkill>();
                return {request.SkillID, request.TargetID};
            } catch (const std::runtime_error&) {
                if (others == MostOthers) throw;
            }
    }
    void Confirm(std::uint32_t skill, std::uint32_t target, std::uint32_t caster = PlayerID) {
        PDUseSkillResult cast;
        std::tie(cast.CasterID, cast.SkillID, cast.TargetID) = std::tuple(caster, skill, target);
        Tell(cast);
    }
    void Strike(std::uint32_t id, POS landing) {
        PDHurtBack blow;
        std::tie(blow.SrcID, blow.TargetID, blow.GotoType, blow.Pos) = std::tuple(PlayerID, id, 3, landing);
        Tell(blow);
    }
    // The walk starts where the logic object is, which is the position from the server's messages
    // and may differ from where the avatar is drawn.
    void Walk(std::uint32_t id, POS goal) { Tell(WalkOf(id, Character::GetClientLogicObj(id)->GetPos(), goal)); }
    /// He comes there with the team's records.
    void PutMate(POS place, bool fights) {
        // Tells the same place twice, as the mate's own position and in the team's list, so that a
        // follower finds one answer whichever he goes by. The third message says whether the mate
        // is fighting, and its update bits are set for both values, so that the end of a fight is
        // told too.
        PDGotoPos order;
        std::tie(order.ObjID, order.Pos) = std::tuple(Mate, place);
        Tell(order);
        PDTeamInfoSC team;
        std::tie(team.Team.TeamID, team.Team.TeamType) = std::tuple(8, 0);
        MemberInfo self, mate;
        self.MemberID = LogicPlayer().GetCharGUID();
        std::tie(mate.MemberID, mate.ObjID, mate.SceneID, mate.RealInfo.Pos) = std::tuple(Mate, Mate, 10, place);
        team.Team.MemberList.Add(self);
        team.Team.MemberList.Add(mate);
        Tell(team);
        PDLogicObjBaseInfo info;
        info.ObjID = Mate;
        info.BehaviorFlag.Set(BEHAVIOR_IN_COMBAT, fights);
        for (const int bit : {0, 11}) info.UpdateFlag.Set(bit, true);
        Tell(info);
    }
    static float Yaw(std::uint32_t id) { return FindChar(id)->BoundAvatar()->GetTrans()->EulerAngles().y; }
    static Vec3 PlaceOf(std::uint32_t id) { return FindChar(id)->GetPosition(true); }
};

} // namespace

TEST_F(ServerFightsTest, ATapChoosesTheFirstWhoCanBeChosenThere) {
    UseTestScreen();
    // Gives both bodies a capsule to be tapped on, from the feet up to 1.8 with its centre at 0.9,
    // the height that the taps below aim at. This comes before Begin, so that characters made
    // later have it.
    for (const int body : {501, 502}) {
        engine::Node* model = TestModels::AddBody(*assets, body);
        engine::Node* hurt = engine::Node::Create("hurt", model);
        hurt->SetLayer(static_cast<int>(engine::Layer::Hurt));
        auto* shape = hurt->Add<engine::CapsuleCollider>();
        shape->SetCenter({0, 0.9f, 0});
        shape->SetRadius(0.4f);
        shape->SetHeight(1.8f);
        model->Get<RoleModelInfo>()->hurtCollider = shape;
    }
    Begin();
    AddEnemy(Wolf, {25.5f, 0, 20.5f});
    AddEnemy(Alpha, {40.5f, 0, 40.5f});
    Tell(PlayerAt(Mate, {50, 0, 50}));
    Step(40);
    // Returns whom a short tap at that place selects. The pixel is worked out before ten frames
    // pass, so the camera must stand still, and the tests freeze it first. The old target is
    // cleared, or a tap that hits nobody would seem to have chosen it.
    const auto tap = [&](Vec3 place) {
        constexpr int Finger = 3;
        const Vec3 pixel = Man::Cameras()->ManCam()->WorldToScreen(place);
        Hero().CombatLogic().SetTargetID(INVALID_ID);
        Step(10);
        engine::Input::Get().TouchDown(Finger, {pixel.x, pixel.y});
        Step();
        engine::Input::Get().TouchUp(Finger, {pixel.x, pixel.y});
        Step();
        return Hero().CombatLogic().GetCurrentTargetID();
    };
    const Vec3 chest = Vec3::Up * 0.9f, self = PlaceOf(PlayerID) + chest, enemy = PlaceOf(Wolf) + chest;
    const auto look = [&](float height) {
        const Vec3 eye = self + Vec3{-7, height, 0};
        CamerasManager::Current()->FrozenCamera(eye, base::Quat::Look(self + Vec3{4, 0, 0} - eye).EulerAngles());
        Step(4);
        return eye;
    };
    for (const float height : {1.5f, 4.0f, 6.0f}) {
        SCOPED_TRACE(height);
        const Vec3 eye = look(height);
        EXPECT_EQ(tap(enemy), Wolf) << "straight ahead";
        // 0.9 aside is well outside the capsule's radius of 0.4, so a near miss has to count,
        // while 4 aside must not.
        EXPECT_EQ(tap(enemy + Vec3{0, 0, 0.9f}), Wolf) << "beside it";
        EXPECT_EQ(tap(self), INVALID_ID);
        EXPECT_EQ(tap(enemy + Vec3{0, 0, 4}), INVALID_ID);
        for (const float ahead : {0.0f, 0.7f}) {
            // The mate is hung 2.3 below the eye, wherever that is: at height 6 his feet float 0.9
            // + 6 - 2.3 = 4.6 above the player's. What matters is that he is close to the camera.
            FindChar(Mate)->SetPosition(eye + Vec3{ahead, -2.3f, 0}, true, false);
            EXPECT_EQ(tap(enemy), Wolf) << "a mate touches the camera";
            EXPECT_EQ(tap(enemy + Vec3{0, 0, 0.9f}), Wolf);
            EXPECT_EQ(tap(enemy + Vec3{0, 0, 4}), INVALID_ID);
        }
        FindChar(Mate)->SetPosition(PlaceOf(PlayerID) + Vec3{0, 0, 0.9f}, true, false);
        EXPECT_EQ(tap(enemy), Wolf) << "a mate stands beside the player";
        FindChar(Mate)->SetPosition({50, 0, 50}, true, false);
    }
    // From 2 units away instead of about 12, the same 0.9 covers some six times as many pixels, so
    // a margin fixed in pixels would miss here.
    CamerasManager::Current()->FrozenCamera(enemy - Vec3{0, 0, 2}, {});
    Step(4);
    EXPECT_EQ(tap(enemy + Vec3{0.9f, 0, 0}), Wolf) << "the camera is close to him";
    look(1.5f);
    // The camera looks along x, so Alpha now covers Wolf. Once dead, it must let the tap through
    // to the one behind.
    FindChar(Alpha)->SetPosition(PlaceOf(Wolf) - Vec3{1.5f, 0, 0}, true, false);
    EXPECT_EQ(tap(enemy), Alpha) << "it stands before the other";
    FindChar(Alpha)->CombatLogic().DoDie();
    EXPECT_EQ(tap(enemy), Wolf);
    FindChar(Wolf)->SetPosition({50, 0, 50}, true, false);
    EXPECT_EQ(tap(PlaceOf(Alpha) + chest), INVALID_ID) << "a corpse";
}

TEST_F(ServerFightsTest, AimsAlongTheGroundHoweverSteeplyThePlayerLooks) {
    Begin();
    AddEnemy(Wolf, PlaceOf(PlayerID) + Vec3{0, 0, 5});
    Step(4);
    const auto aim = [](std::uint32_t skill) {
        SkillInstance instance;
        instance.Init(skill);
        Hero().UseSkillLogic().SkillTarget(skill, instance);
        return instance;
    };
    // The pitch mustn't shorten the aim. At 80 degrees the direction's level part is cos 80 =
    // 0.17, which would drop the throw at 1.4 units instead of the 8 that NoTargetDist 800 gives.
    // Wolf stands straight ahead, so steering aside by 40 still finds him and by 65 doesn't.
    for (const float pitch : {0.0f, 40.0f, 60.0f, 80.0f})
        for (const float aside : {0.0f, 40.0f, 65.0f}) {
            SCOPED_TRACE(testing::Message() << "looking down by " << pitch << ", steering aside by " << aside);
            Command().SetMotionDirection(base::Quat::Euler(pitch, aside, 0) * Vec3::Forward);
            EXPECT_EQ(aim(Slash).FirstTarget != nullptr, aside < 45);
            EXPECT_TRUE(IsNear(aim(Throw).TargetPos,
                               PlaceOf(PlayerID) + base::Quat::Euler(0, aside, 0) * Vec3::Forward * 8, 0.01f));
        }
}

TEST_F(ServerFightsTest, AWaitingPressFindsItsTargetWhomeverTheLastBlowHasStruck) {
    Begin();
    AddEnemy(Wolf, PlaceOf(PlayerID) + Vec3{1, 0, 0});
    AddEnemy(Alpha, PlaceOf(PlayerID) + Vec3{0, 0, 2});
    Tell(PlayerAt(Mate, PlaceOf(PlayerID) + Vec3{0, 0, -2}));
    Step(4);
    /// Right after a blow at the wolf, whose answer takes 150 ms.
    const auto press = [&](
                           std::uint32_t skill, std::uint32_t target, const std::function<void()>& incident = [] {}) {
        // The 20 frames let the previous cast run out. The second UseSkill returns false because
        // Slash is still unanswered, but the press is kept and goes out by itself after the
        // answer. incident runs between the two, so it can change what the press finds.
        Step(20);
        EXPECT_TRUE(Command().UseSkill(Slash, Wolf, true));
        Asked();
        EXPECT_FALSE(Command().UseSkill(skill, target, true));
        Step(3);
        Confirm(Slash, Wolf);
        incident();
        Step(14);
        return Asked();
    };
    using Request = std::pair<std::uint32_t, std::uint32_t>;
    // Whom he heals is left open here; what counts is that an attack's target doesn't keep the
    // heal from going out.
    EXPECT_EQ(press(Heal, INVALID_ID).first, Heal);
    EXPECT_EQ(press(Heal, Mate), Request(Heal, Mate));
    EXPECT_EQ(press(Whirl, INVALID_ID), Request(Whirl, Wolf)) << "an attack, though it never chooses a target";
    EXPECT_EQ(press(Throw, INVALID_ID), Request(Throw, Wolf)) << "it may be aimed at anybody";
    EXPECT_EQ(press(Stab, INVALID_ID, [] { FindChar(Alpha)->SetPosition(PlaceOf(PlayerID), true, false); }),
              Request(Stab, Wolf))
        << "it lives, though another is nearer";
    EXPECT_EQ(press(Stab, INVALID_ID, [] { Hero().CombatLogic().SetTargetID(Alpha); }), Request(Stab, Alpha))
        << "the player has chosen another meanwhile";
    const Vec3 place = PlaceOf(PlayerID);
    FindChar(Alpha)->SetPosition(place + Vec3{0, 0, 2}, true, false);
    // Wolf stands to the right and Alpha ahead, so the stick picks between them. Behind him there
    // is just the mate, who can't be attacked, and the press falls back on Wolf, whom the last
    // blow struck.
    for (const auto& [stick, target] : {std::pair{Vec3::Right, Wolf}, {Vec3::Forward, Alpha}, {-Vec3::Forward, Wolf}}) {
        Hero().SetPosition(place, true, false);
        Hero().CombatLogic().SetTargetID(INVALID_ID);
        EXPECT_EQ(press(Stab, INVALID_ID, [&] { Command().SetMotionDirection(stick); }), Request(Stab, target))
            << "he steers there, or at nobody";
        // Lets go of the stick and drops what was sent meanwhile, so that the next Asked sees its
        // own request.
        Command().SetMotionDirection({});
        Step(4);
        Sent();
    }
    Hero().SetPosition(place, true, false);
    // This has to come last, since Wolf stays dead.
    EXPECT_EQ(press(Stab, INVALID_ID, [] { FindChar(Wolf)->CombatLogic().DoDie(); }), Request(Stab, Alpha));
}

TEST_F(ServerFightsTest, ATapOnASkillThatStillCoolsHoldsUpNoOther) {
    Begin();
    AddEnemy(Wolf, PlaceOf(PlayerID) + Vec3{1, 0, 0});
    Step(4);
    for (const bool isCooling : {true, false}) {
        SCOPED_TRACE(isCooling);
        PDCDInfo coolDown;
        // The second round sends a total of 0 to end the cooldown that the first has started.
        std::tie(coolDown.ID, coolDown.TotalTime) = std::tuple(HealCD, isCooling ? 5'000 : 0);
        Tell(coolDown);
        EXPECT_TRUE(Command().UseSkill(Slash, Wolf, true));
        Asked();
        Confirm(Slash, Wolf);
        EXPECT_FALSE(Command().UseSkill(Heal, INVALID_ID, true));
        // The heal is requested in both rounds, even while it cools on the client. Sent empties
        // the list in each pass, so the loop ends in the frame in which the request goes out.
        for (int frames = 0; std::ranges::count(Sent(), MessageId<PDUseSkill>) == 0; ++frames) {
            ASSERT_LT(frames, 40) << "the server may have it ready by now";
            Step();
        }
        // A request for a skill that cools doesn't block the next one, so Stab goes out at once.
        // If the heal was ready, its answer is awaited and Stab has to wait.
        EXPECT_EQ(Command().UseSkill(Stab, Wolf, true), isCooling);
        Step(40);
        Sent();
    }
}

TEST_F(ServerFightsTest, HealsHimselfOnTheRunUnlessAMateIsAhead) {
    Begin();
    AddEnemy(Wolf, PlaceOf(PlayerID) + Vec3{2, 0, 0});
    Command().SetMotionDirection({0, 0, 1});
    const auto press = [&](std::uint32_t skill) {
        Step(10);
        Sent();
        EXPECT_TRUE(Command().UseSkill(skill, INVALID_ID, false));
        return Asked().second;
    };
    EXPECT_EQ(press(Heal), PlayerID);
    EXPECT_EQ(press(Bless), INVALID_ID);
    // The mate starts 8 ahead, within the heal's FindDis of 10, and so takes the player's place as
    // the target.
    Tell(PlayerAt(Mate, PlaceOf(PlayerID) + Vec3{0, 0, 8}));
    EXPECT_EQ(press(Heal), Mate);
}

TEST_F(ServerFightsTest, WhoCastsOnTheMoveSoonLooksAheadAgain) {
    Begin({5.5f, 0, 5.5f});
    // All three walk along x, at a yaw of 90. From the start Wolf lies at atan(7 / 35), about 11
    // degrees, so a turn towards him can't be mistaken for looking ahead.
    AddEnemy(Wolf, {12.5f, 0, 40.5f});
    AddEnemy(Alpha, {5.5f, 0, 7.5f});
    Tell(PlayerAt(Mate, {5.5f, 0, 9.5f}));
    Step(4);
    Walk(Alpha, {55.5f, 7.5f});
    Walk(Mate, {55.5f, 9.5f});
    World()->GetRouteManager().WorldRoute_FindPath(10, 55.5f, 5.5f, {}, true);
    Step(4);
    for (const bool isMoving : {true, false})
        for (const std::uint32_t id : {PlayerID, Mate, Alpha}) {
            SCOPED_TRACE(testing::Message() << id << (isMoving ? " walks" : " stands"));
            if (!isMoving) World()->GetRouteManager().WorldRoute_CleanUp(), FindChar(id)->MoveLogic().Halt();
            Confirm(Shot, Wolf, id);
            Step();
            const float aside = Yaw(id);
            EXPECT_GT(std::abs(base::DeltaAngle(aside, 90)), 30) << "it looks at its target";
            Step(15);
            EXPECT_NE(FindChar(id)->IsArrived(), isMoving);
            // Whoever still walks looks ahead again after 15 frames, while one who stands keeps
            // facing the target.
            EXPECT_NEAR(Yaw(id), isMoving ? 90 : aside, 2);
        }
    Hero().BoundAvatar()->Horse().CreatHorse(1, 0);
    Command().SetMotionDirection({1, 0, 0});
    Step(4);
    Confirm(Shot, Wolf);
    Step(15);
    EXPECT_NEAR(Hero().BoundAvatar()->GetEulerAngle().y, 90, 2) << "steered, on a horse";
}

TEST_F(ServerFightsTest, ARiderWhoStrikesTurnsWithHisHorse) {
    Begin();
    AddEnemy(Wolf, PlaceOf(PlayerID) - Vec3{4, 0, 0});
    Tell(PlayerAt(Mate, PlaceOf(PlayerID)));
    Step(10);
    // Wolf is on the side of negative x, at a yaw of 270, and both riders start facing 90. The
    // horse must have turned before any frame passes, and the rider must keep that heading once
    // the horse is gone. The rounds without a blow show that nothing else turns them.
    for (const std::uint32_t id : {PlayerID, Mate})
        for (const bool strikes : {true, false}) {
            auto& horse = FindChar(id)->BoundAvatar()->Horse();
            FindChar(id)->SetEulerAngles({0, 90, 0}, true);
            horse.CreatHorse(1, 0);
            Step(4);
            if (strikes) Confirm(Slash, Wolf, id);
            EXPECT_NEAR(horse.Horse()->GetEulerAngle().y, strikes ? 270 : 90, 1);
            horse.DestroyHorse(); // the server tells of it afterwards
            Step(2);
            EXPECT_NEAR(Yaw(id), strikes ? 270 : 90, 1);
            Step(20);
        }
}

TEST_F(ServerFightsTest, OnlyWhoFightsAroundAPlaceReturnsToWhereHeLetGoOfTheStick) {
    Begin();
    for (const auto mode : {AUTO_COMBAT_MOVE, AUTO_COMBAT_LOCAL, AUTO_COMBAT_QUEST}) {
        Command().SetAutoCombat(mode);
        Command().ControlFadeIn();
        Command().ControlFadeOut();
        // In AUTO_COMBAT_MOVE no place is kept and the result is the zero vector; the other two
        // modes take the place where the stick was released.
        EXPECT_EQ(Command().GetMainPlayerPosition(), mode == AUTO_COMBAT_MOVE ? Vec3() : PlaceOf(PlayerID)) << mode;
    }
}

TEST_F(ServerFightsTest, AJourneyOutlastsTheAnswerToABlowFromBeforeIt) {
    constexpr Vec3 Start{5.5f, 0, 5.5f};
    Begin(Start);
    AddEnemy(Wolf, Start + Vec3{1, 0, 0});
    Step(4);
    RouteManager& routes = World()->GetRouteManager();
    // The order decides. A blow struck on the way ends the journey, so nobody arrives, but a
    // journey begun after the blow must survive the late answer and arrive once. This has to hold
    // for answers after 1, 4 and 11 frames, and with a second press waiting behind the first.
    for (const bool isOnTheWay : {false, true})
        for (const int delay : {0, 3, 10})
            for (const bool isAnotherWaiting : {false, true}) {
                SCOPED_TRACE(testing::Message() << isOnTheWay << ", " << delay << " frames, " << isAnotherWaiting);
                Hero().SetPosition(Start, true, false);
                Step(20);
                int arrivals = 0;
                const auto setOut = [&] {
                    routes.WorldRoute_FindPath(
                        10, 25.5f, 5.5f, [&] { ++arrivals; }, true);
                };
                if (isOnTheWay) setOut();
                EXPECT_TRUE(Command().UseSkill(Slash, Wolf, true));
                if (isAnotherWaiting) Command().UseSkill(Stab, INVALID_ID, true);
                Step();
                if (!isOnTheWay) setOut();
                Step(delay);
                Confirm(Slash, Wolf);
                Sent();
                Step(12);
                if (std::ranges::count(Sent(), MessageId<PDUseSkill>) > 0) Confirm(Stab, Wolf);
                Step(150);
                EXPECT_EQ(arrivals, isOnTheWay ? 0 : 1);
                // The route's callback refers to arrivals, which ends with this round, so no route
                // may outlive it.
                routes.WorldRoute_CleanUp();
            }
    EXPECT_TRUE(Command().UseSkill(Slash, Wolf, true));
    // After 80 frames without an answer the first request no longer counts as pending. The
    // confirmation that follows is then taken for a new cast, which ends the journey.
    Step(80);
    routes.WorldRoute_FindPath(10, 5.5f, 5.5f, {}, true);
    Confirm(Slash, Wolf);
    EXPECT_FALSE(routes.WorldRoute_IsValid()) << "the first was refused: this one is of now";
}

TEST_F(ServerFightsTest, AFollowerStaysWithHisMateWhereverTheirFightLeads) {
    Begin({5.5f, 0, 5.5f});
    Tell(PlayerAt(Mate, {55.5f, 0, 5.5f}));
    PutMate({55.5f, 5.5f}, false);
    Hero().AutoCombatLogic().Follow(Mate);
    Step(250);
    ASSERT_TRUE(IsNear(PlaceOf(PlayerID), {55.5f, 0, 5.5f}, 1));
    std::uint32_t wolf = 300;
    // The fight moves 34 units away and then back. The wolf appears where the mate is going, so
    // the follower has to go along although he has just let go of the stick elsewhere, a place
    // that other modes would return him to.
    for (const auto& [from, to] : {std::pair(55.5f, 21.5f), {21.5f, 55.5f}}) {
        Command().ControlFadeIn();
        Command().ControlFadeOut();
        PutMate({from, 5.5f}, true);
        AddEnemy(++wolf, {to, 0, 7.5f});
        Step(100);
        PutMate({to, 5.5f}, true);
        Step(100);
        FindChar(wolf)->CombatLogic().DoDie();
        PutMate({to, 5.5f}, false);
        Step(100);
        EXPECT_TRUE(IsNear(PlaceOf(PlayerID), {to, 0, 5.5f}, 2));
    }
}

TEST_F(ServerFightsTest, AFollowerHelpsHisMateInACrowdToo) {
    Begin();
    // These 25 players fill the scene first, so the mate who comes after them gets no character of
    // his own. The follower has to find him and his fight through the server's records alone.
    for (std::uint32_t id = 400; id < 425; ++id) Tell(PlayerAt(id, {40, 0, 40}));
    Tell(PlayerAt(Mate, {22.5f, 0, 20.5f}));
    PutMate({22.5f, 20.5f}, true);
    AddEnemy(Wolf, {24.5f, 0, 20.5f});
    Step(4);
    ASSERT_FALSE(FindChar(Mate));
    Sent();
    Hero().AutoCombatLogic().Follow(Mate);
    Step(40);
    EXPECT_GT(std::ranges::count(Sent(), MessageId<PDUseSkill>), 0);
}

TEST_F(ServerFightsTest, WhoeverDiesFallsAsTheServerSaysWhateverItWasDoing) {
    Begin();
    const std::pair<const char*, std::function<void(std::uint32_t)>> deeds[]{
        {"standing", [](std::uint32_t) {}},
        {"walking",
         [this](std::uint32_t id) {
             Walk(id, {50, 20});
         }},
        {"striking", [this](std::uint32_t id) { Confirm(Slash, PlayerID, id); }},
        {"flying", [this](std::uint32_t id) {
             Strike(id, {28, 20});
         }}};
    std::uint32_t id = 300;
    // This makes 4 * 2 * 2 = 16 deaths, each of a new monster, so that no stage is left over from
    // the one before.
    for (const auto& [doing, act] : deeds)
        for (const bool isNamed : {true, false})
            for (const int model : {8, 9}) { // the second has no other fall
                SCOPED_TRACE(testing::Message() << doing << ", " << isNamed << ", model " << model);
                PDNewMonster monster = MonsterAt(++id, {24, 0, 20});
                monster.BaseInfo.ModelID = model;
                Tell(monster);
                Step(6);
                act(id);
                Step(2);
                PDDieAction fall;
                std::tie(fall.ObjID, fall.ActionID) = std::tuple(id, 2);
                // The fall has to be named before the death, which picks its action at once.
                if (isNamed) Tell(fall);
                FindChar(id)->CombatLogic().DoDie();
                Step(2);
                // A named fall plays Collapse on both models, whatever the monster was doing.
                // Without a name model 8 takes its usual fall, while model 9 has none and stays
                // idle.
                EXPECT_EQ(RunningStages(*FindChar(id)->BoundAvatar()),
                          std::vector{isNamed ? Collapse : int(model == 8 ? TestModels::Die : TestModels::Idle)});
            }
}

TEST_F(ServerFightsTest, WhoIsThrownIsStruckWhereTheServerHasHimAlready) {
    Begin();
    const Vec3 place = PlaceOf(PlayerID);
    AddEnemy(Wolf, place + Vec3{4, 0, 0});
    Step(6);
    Strike(Wolf, {place.x, place.z + 4});
    Step(2);
    EXPECT_TRUE(IsNear(FindChar(Wolf)->BoundAvatar()->GetPosition(), place + Vec3{4, 0, 0}, 0.2f)) << "it still flies";
    Confirm(Slash, Wolf);
    // Wolf is still drawn near x + 4, at a yaw of 90, but the server has him at z + 4 already,
    // which is 0. DeltaAngle lets 359.5 count as near 0.
    EXPECT_NEAR(base::DeltaAngle(Yaw(PlayerID), 0), 0, 1);
    Confirm(Slash, PlayerID, Wolf);
    // Seen from z + 4 the player lies straight back, at 180. From where Wolf is drawn it would be
    // 270.
    EXPECT_NEAR(Yaw(Wolf), 180, 1);
    Strike(Wolf, {place.x, place.z - 4});
    // A position told during the flight replaces the landing place, so after 40 frames Wolf must
    // stand at x - 4 and not at z - 4.
    PDGotoPos correction;
    std::tie(correction.ObjID, correction.Pos) = std::tuple(Wolf, POS(place.x - 4, place.z));
    Tell(correction);
    Step(40);
    EXPECT_TRUE(IsNear(PlaceOf(Wolf), place - Vec3{4, 0, 0}, 0.2f));
    Strike(Wolf, {place.x, place.z - 4});
    PDUseSkillResult dash;
    // The same holds for a cast that carries a GotoPos: the dash to x + 4 must win over the throw
    // to z - 4 that was begun before it.
    std::tie(dash.CasterID, dash.SkillID, dash.GotoPos) = std::tuple(Wolf, Shot, POS(place.x + 4, place.z));
    Tell(dash);
    Step(40);
    EXPECT_TRUE(IsNear(PlaceOf(Wolf), place + Vec3{4, 0, 0}, 0.2f)) << "it has cast while it flew";
}
