/*
 * Covers the parts a role is made of: its controllers and clips, its model, feet and stance,
 * runes, hit points and buffs, together with how server and level scripts steer them. Roles are
 * spawned into a fight, and assets are delivered at moments the tests choose, so that late
 * arrivals can be provoked. Callbacks write into a shared string that is compared as a whole. Many
 * steps build on the state left by the one before, so their order matters.
 */
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/physics/Collider.h"
#include "engine/playback/Animator.h"
#include "logic/objects/ClientMonster.h"
#include "logic/objects/ClientPlayer.h"
#include "support/game/Fight.h"
#include "support/game/RoleChecks.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/behaviour/DieStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/AnimationConfig.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleModelInfo.h"
#include "world/buffs/RoleBuff.h"
#include "world/roles/MonsterFuWen.h"
#include "world/roles/RoleDataElement.h"
#include "world/scene/ScenesManager.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/SkillConfig.h"

using base::Vec3;
using engine::AnimatorController;
using engine::Node;

namespace {

class RoleElementsTest : public testing::Test, public Fight {
protected:
    std::string heard;
};

} // namespace

TEST_F(RoleElementsTest, ABorrowedControllerGoesBackAndNeverStaysWithTheModel) {
    enum { First = 71, Second = 72, Late = 73, OfTheMap = 74, OfTheNext = 75, NeverThere = 76 };
    assets.Asset<AnimatorController>(First, TestAssets::Soon);
    assets.Asset<AnimatorController>(Second, TestAssets::Soon);
    for (const int id : {Late, OfTheMap}) assets.Asset<AnimatorController>(id, TestAssets::Late);
    Role& wolf = SpawnMonster();
    RoleAnimation& animation = wolf.Animation();
    const base::Ref<engine::Animator> animator = wolf.Body().Animation();
    // The controller the model came with. It must be back in place whenever nothing is borrowed or
    // set, and finally when the role is gone.
    const AnimatorController* own = animator->Controller();
    const auto borrow = [&](int id) {
        // Writes the name of the controller in use when the loan arrives. A loan that never
        // arrives, or comes after its return, leaves no entry.
        animation.UseTempController(id, [&] { heard += animation.CurrentController()->Name() + " "; });
        Step(0.2f);
    };
    borrow(First);
    borrow(Second);
    // The borrowed controller has no states, so the clip has no length under it.
    EXPECT_EQ(animation.GetAnimationLength("attack"), 0);
    // Two loans were taken, yet one return leads straight back to the model's own controller and
    // not to the first loan.
    animation.RecoverController();
    EXPECT_EQ(animator->Controller(), own);
    EXPECT_FLOAT_EQ(animation.GetAnimationLength("attack"), 1);

    borrow(Late);
    animation.RecoverController();
    // The loan was given back before it arrived, so its late delivery must change nothing.
    assets.Deliver(Late);
    Step(0.2f);
    EXPECT_EQ(animator->Controller(), own);

    animation.SetController(OfTheMap);
    borrow(First);
    animation.RecoverController();
    // This one was set and not borrowed. Returning the other loan doesn't cancel it, so it takes
    // its place on arrival.
    assets.Deliver(OfTheMap);
    EXPECT_EQ(animator->Controller()->Name(), "74") << "it was still to come";

    assets.Asset<AnimatorController>(OfTheNext, TestAssets::Late);
    borrow(First);
    animation.SetController(OfTheNext);
    Step(0.1f);
    // It arrives during a loan. The borrowed controller stays in use, and the new one waits for
    // the return.
    assets.Deliver(OfTheNext);
    EXPECT_EQ(animator->Controller()->Name(), "71");
    animation.RecoverController();
    EXPECT_EQ(animator->Controller()->Name(), "75") << "it has come meanwhile";

    borrow(First);
    // The change of body happens during a loan. The loan belongs to the old body, so a controller
    // set now takes effect at once on the new one.
    wolf.ChangeToOtherRole(AddRoleRow({.row = R"("mModel": )" + std::to_string(OtherModel)}));
    Step(0.2f);
    animation.SetController(OfTheMap);
    Step(0.2f);
    EXPECT_EQ(wolf.Body().Animation()->Controller()->Name(), "74") << "the new body has borrowed none";
    wolf.RecoverOldBody();
    Step(0.2f);
    animation.RecoverController();

    animation.SetController(OfTheNext);
    Step(0.1f);
    assets.Deliver(OfTheNext);
    EXPECT_EQ(animator->Controller()->Name(), "75");
    assets.Asset<AnimatorController>(NeverThere, TestAssets::Late);
    // Nothing is ever delivered for this loan, so its return must leave the controller that was
    // set last.
    borrow(NeverThere);
    animation.RecoverController();
    EXPECT_EQ(animator->Controller()->Name(), "75") << "not the one of the map before";

    borrow(First);
    // The model outlives its role, so a loan still running has to be undone here or the next
    // wearer would inherit it.
    wolf.Destroy();
    EXPECT_EQ(animator->Controller(), own);
    // Four of the later loans were of controller 71 and arrived, which gives its four last
    // entries. The late loan and the one that never came have none.
    EXPECT_EQ(heard, "71 72 71 71 71 71 ");
}

TEST_F(RoleElementsTest, GoesOnWithItsClipUnderANewController) {
    Role& wolf = SpawnMonster();
    const engine::Animator& animator = *wolf.Body().Animation();
    const AnimatorController& first = *animator.Controller();
    auto* next = assets.Asset<AnimatorController>(74, TestAssets::Late);
    next->SetName(first.Name());
    // The new controller gets the same states, so it knows the clip that is being played when it
    // takes over.
    next->states = first.states;
    wolf.Animation().SetController(74);
    Step(0.1f);
    wolf.Animation().PlayAnimation("run", 0, 1, true);
    ASSERT_TRUE(StepUntil([&] { return animator.CurrentState() == base::StringHash("run"); }, 1));
    // Delivered in the middle of the clip. The swap must neither leave the state nor make the role
    // believe that its clip has ended.
    assets.Deliver(74);
    ASSERT_EQ(animator.Controller(), next);
    EXPECT_EQ(animator.CurrentState(), base::StringHash("run"));
    EXPECT_TRUE(wolf.Animation().IsPlaying("run")) << "a quick-time event would end";
}

TEST_F(RoleElementsTest, AModelThatThePlayerHasWornDoesNotPassForHimOnAMonster) {
    MainPlayer& player = SpawnPlayer();
    const ArenaRole beast{.row = R"("mModel": )" + std::to_string(OtherModel)};
    player.ChangeToOtherRole(AddRoleRow(beast));
    Step(0.2f);
    const base::Ref<Node> worn = player.GetTrans();
    EXPECT_EQ(worn->Tag(), "MAIN_PLAYER");
    player.RecoverOldBody();
    Step(0.2f);
    EXPECT_EQ(player.GetTrans()->Tag(), "MAIN_PLAYER");
    // The monster must receive the very node the player wore, for otherwise the check of the tag
    // would prove nothing.
    ASSERT_EQ(SpawnMonster({0, 0, 5}, beast).GetTrans(), worn.Get());
    EXPECT_EQ(worn->Tag(), "") << "it would set off the triggers of the map";
}

TEST_F(RoleElementsTest, EachFootTouchesTheGroundOnceInARound) {
    const auto clip = RoleAnimation::GetAnimationData("run");
    clip->rightFootPoint = {0.2f};
    // One foot touches at 0.2 and the other at 0.7 of each round. In 2.5 seconds that gives
    // touches at 0.2, 0.7, 1.2, 1.7 and 2.2, hence "RLRLR".
    clip->leftFootPoint = {0.7f};
    Node* model = AddModel(77);
    // The feet are hung on the model before a role is spawned with it, and named so that the
    // handler can write down which one touched.
    model->Get<RoleModelInfo>()->rightFootTrans = {Node::Create("R", model)};
    model->Get<RoleModelInfo>()->leftFootTrans = {Node::Create("L", model)};
    Role& wolf = SpawnMonster({}, {.row = R"("mModel": 77)"});
    wolf.AI().ActiveAI(false);
    Step(0.1f);
    wolf.Animation().SetFootTouchHandle([&](Node* foot, SideType) { heard += foot->Name(); });
    wolf.Animation().PlayAnimation("run", {});
    Step(2.5f);
    EXPECT_EQ(heard, "RLRLR");
    wolf.Animation().PlayAnimation("idle", {});
    Step(1);
    // Idle has no touches, so nothing may be added once the run has been left.
    EXPECT_EQ(heard, "RLRLR");
}

TEST_F(RoleElementsTest, WhoWalksOnFourFeetStandsSquareToASlope) {
    Node* slope = Node::Create("slope");
    slope->SetLayer(10);
    slope->SetPosition({0, 0, 20});
    slope->SetEulerAngles({-20, 0, 0});
    slope->Add<engine::BoxCollider>()->SetSize({40, 1, 12});
    AddModel(77)->Get<RoleModelInfo>()->Is4FootAnimal = true;
    // A four-footed beast shares the slope's upward axis, so the product is 1. Others stay
    // upright, and the product is the cosine of 20 degrees, about 0.94.
    for (const auto& [row, squareness] : {std::pair{R"("mModel": 77)", 1.0f}, {"", std::cos(20 * base::Pi / 180)}})
        for (const float yaw : {0.0f, 90.0f}) {
            // The yaw also shifts the place, to x = 0 or 9, so the two directions don't stand in
            // each other's way. The slope's surface is about 0.53 high here, and 0.6 puts the
            // beast just above it.
            Role& beast = SpawnMonster({yaw / 10, 0.6f, 20}, {.yaw = yaw, .row = row});
            beast.AI().ActiveAI(false);
            Step(1);
            EXPECT_NEAR(Dot(beast.GetTrans()->Up(), slope->Up()), squareness, 0.002f) << row << yaw;
            EXPECT_NEAR(beast.RotationEuler().y, yaw, 0.5f);
        }
}

TEST_F(RoleElementsTest, AMountIsOfferedRunesWhenItsEnergyFillsUpAndPaysForOne) {
    AddSkill(40, "SkillAreaAttack", R"("animationName": "attack")");
    for (const int id : {1, 2, 3, 4})
        AddToTable<SkillConfig>(R"({"fuWenData2": {")" + std::to_string(id) + R"(": {"cost": 60, "skillID": 40}}})");
    Role& mount = SpawnMonster();
    auto& runes = mount.AddElement<MonsterFuWen>();
    // Rune 99 has no row in the table and is dropped without disturbing the others.
    for (const int id : {1, 2, 3, 4, 99}) runes.AddFuWen(id);
    EXPECT_FALSE(runes.GetFuWenData(99));
    mount.AddEvent(EventNotify::FuWenEnergyUpdate, [&](EventNotify, Role&, const RoleEventParam* param) {
        heard += std::to_string(param->IntParam2) + " ";
    });
    runes.SetEnergy(95);
    // There is energy enough for the cost of 60, but runes are offered only once it is full.
    EXPECT_FALSE(runes.UseFuWen(1));
    runes.UpdateEnergy(10);
    // Energy stops at 100. The first 10 therefore add just 5, and the second add nothing and send
    // no event.
    runes.UpdateEnergy(10);
    EXPECT_EQ(runes.CurrentUseFuWen().size(), 3u);
    // Three of the four runes are offered, so index 2 is the last valid one.
    EXPECT_FALSE(runes.UseFuWenByIndex(3));
    ASSERT_TRUE(runes.UseFuWenByIndex(2));
    EXPECT_EQ(heard, "95 5 -60 ");
    // Paying for one rune withdraws the whole offer.
    EXPECT_FALSE(runes.HaveUseFuWen());

    // The paid rune turns into a skill in this slot, which is gone again after a single cast.
    ASSERT_TRUE(mount.Skill()->GetCurrentSkillInstanceByIndex(0));
    Step(0.1f);
    EXPECT_TRUE(mount.Skill()->UseSkillByID(40, Vec3::Forward));
    Step(2);
    EXPECT_FALSE(mount.Skill()->GetCurrentSkillInstanceByIndex(0)) << "it was good for one cast";
    EXPECT_EQ(SetCounters(mount), "");
}

TEST_F(RoleElementsTest, OnAMapOfTheServerItsWordDecidesHitPointsAndDeath) {
    // Set before the roles are spawned, so they live under the server's rules from the beginning.
    Man::Scene()->mapInfo.IsServerMap = true;
    MainPlayer& player = SpawnPlayer();
    Role& wolf = SpawnMonster({0, 0, 5});
    Step(0.1f);
    for (Role* role : std::initializer_list<Role*>{&player, &wolf}) {
        role->ClientAttribute().SetMaxHP(400);
        // More than the maximum of 400, so the share has to stop at 1 instead of reaching 1.25.
        role->ClientAttribute().SetHP(500);
        EXPECT_EQ(role->HPPecent(), 1);
        role->ClientAttribute().SetHP(100);
        EXPECT_EQ(role->HPPecent(), 0.25f);
        role->ClientAttribute().SetHP(0);
    }
    // Zero hit points are enough to kill a monster here, while the player has to wait for PVPDie.
    EXPECT_TRUE(wolf.IsDead());
    EXPECT_FALSE(player.IsDead()) << "that takes a message of its own";

    player.PVPDie();
    Step(5);
    EXPECT_TRUE(player.Behavior().IsState<PVPPlayerDie>());
    player.Resurrection();
    EXPECT_EQ(player.HPPecent(), 1);
    EXPECT_EQ(SetCounters(player), "");
}

TEST_F(RoleElementsTest, AMonsterOfTheServerIsMirroredButNeitherListedNorKeptBeyondItsMap) {
    // Row 700 points to a role row that exists. Row 701 points to 404, which doesn't, so no
    // monster can be made from it.
    tables.Add("Monster", "INT INT\nID ModelID\n700 " + std::to_string(AddRoleRow()) + "\n701 404");
    Man::Scene()->mapInfo.IsServerMap = true;
    SpawnPlayer();
    const auto mirror = [&](int kind, std::uint32_t id) {
        // The session has to hear of the monster first, since the client object looked up in the
        // next line comes from that message.
        session.Tell(NewMonster(kind, id));
        return Man::Roles()->CreatMonster(*session.Objects().GetClientMonster(id));
    };
    EXPECT_FALSE(mirror(701, 8)) << "the role table lacks its model";
    const base::Ref<Monster> wolf = mirror(700, 7);
    ASSERT_TRUE(wolf && wolf->IsRender());
    EXPECT_EQ(wolf->ID(), 7u);
    EXPECT_EQ(wolf->GetTrans()->Layer(), 18);
    // The role table must not find it by its number, yet leaving the map below still has to
    // destroy it.
    EXPECT_FALSE(Man::Roles()->FindRole(7));
    LeaveMap();
    EXPECT_FALSE(wolf);
}

TEST_F(RoleElementsTest, LevelScriptsGiveAndTakeBuffsAndMakeRolesCast) {
    constexpr int Buff = 5;
    // The stun lasts 100 seconds, so a buff that disappears was removed by an event and didn't run
    // out.
    AddBuff(Buff, "BuffDaze", {100});
    AddSkill(40, "SkillAreaAttack", R"("animationName": "attack")");
    Role& player = SpawnPlayer();
    Role& wolf = *Man::Roles()->CreatRole(AddRoleRow({}, 50), {0, 0, 5}, {}, true);
    Step(0.1f);
    // Each row starts from the holders of the one before. A leading 0 addresses everybody, and 50
    // is the wolf's row. Buff 6 isn't registered, so giving it changes nothing.
    const std::pair<const char*, const char*> holdersAfter[]{
        {"AddBuff(0,5,50,x,77)", "wolf"},     {"AddBuff(0,5)", "player wolf"}, {"RemoveBuff(50,5)", "player "},
        {"eve_role_buff(50,6,1)", "player "}, {"RemoveBuff(0,5,77)", ""},      {"eve_role_buff(50,5,1)", "wolf"},
        {"eve_role_buff(50,5,0)", ""},        {"RoleUseSkill(50,40)", ""}};
    for (const auto& [event, holders] : holdersAfter) {
        Man::Event().Send(event);
        Step(0.1f);
        const auto holds = [](Role& role) { return role.Ele<RoleBuff>()->GetRunningBuffByID(Buff); };
        EXPECT_EQ(std::string(holds(player) ? "player " : "") + (holds(wolf) ? "wolf" : ""), holders) << event;
    }
    // Asked only 0.1 seconds after the last event, while the cast is still going on, so that event
    // has to stay at the end of the list.
    EXPECT_TRUE(IsUsing(wolf, 40));
}
