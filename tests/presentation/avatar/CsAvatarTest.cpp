/*
 * Drives a CsAvatar through loading, body changes, attachments, riding and pooling, and checks
 * what a caller can observe afterwards. The fixture's constructor fills the tables and assets that
 * the tests refer to by number, then opens the scene. A test creates an avatar, issues requests
 * and lets frames pass with Step or Settle, because bodies and props arrive some frames after they
 * are asked for. Destroyed avatars return to a pool and the same object is handed out again, so
 * tests hold a base::Ref to an avatar when they need to see that its life has ended.
 */
#include "common/nodes/PrefabInfo.h"
#include "common/objects/SceneComponents.h"
#include "presentation/avatar/AvatarAddMaterial.h"
#include "presentation/avatar/AvatarAnimation.h"
#include "presentation/avatar/AvatarAttach.h"
#include "presentation/avatar/AvatarBehavior.h"
#include "presentation/avatar/AvatarBone.h"
#include "presentation/avatar/AvatarLookTarget.h"
#include "presentation/avatar/AvatarRider.h"
#include "presentation/avatar/AvatarSoul.h"
#include "presentation/avatar/AvatarWing.h"
#include "presentation/objects/PrefabInstanceCreator.h"
#include "presentation/scene/CsMagic.h"
#include "support/game/AvatarEvents.h"
#include "support/game/TestScene.h"
#include "world/body/RoleModelInfo.h"

using namespace Engine;
using base::Vec3;
using Scene::CsObject::CsMagic;

namespace {

class CsAvatarTest : public testing::Test, protected TestScene {
protected:
    // The first four are asset ids; Ride, Linger and Flash are action ids, which the tables in the
    // constructor name by their bare numbers 20, 21 and 22. Change both places together.
    enum { Sword = 600, Glass = 601, Controller = 602, Naked = 603, Ride = 20, Linger = 21, Flash = 22 };

    CsAvatarTest() {
        // Offsets and scales are in thousandths. Mount 1 has Scale 2000, so it is doubled, and its
        // CameraPos height of 3000 becomes 3 times 2, the 6 that the riding test expects of the
        // look target.
        Add("Horse", R"(
            INT INT   SET                                     SET           SET    SET
            ID  Model BindInfo                                CameraPos     Scale  RiderAction
            1   8     0=7;1=0(0,250,0);2=0(0,90000,0)         0=0(0,3000,0) 1=2000 1=20;2=20
            2   8     -                                       -             -      1=20)");
        // A Scale of 500 halves the wing: on a wearer scaled to 3 it measures 1.5 in the world.
        Add("Wing", "INT INT SET SET\nID Model PosOffset Scale\n1 9 1=0(0,500,0) 1=500");
        Add("Bag", "INT INT\nID Model\n1 9");
        // Magic 1 idles in Linger and magic 2 in Flash. The soul test relies on 2 running out by
        // itself within 1.5 seconds.
        Add("MagicObj", "INT INT INT INT INT\nID PrefabID BornAction IdleAction DieAction\n1 0 0 21 0\n2 0 0 22 0");
        TestModels::AddProp(*assets, Sword);
        glass = assets->Asset<engine::Material>(Glass);
        Open({{Ride, 2, "", 0, 1}, {Linger, 2}, {Flash, 2, "", 1}});
    }
    static engine::Animator& AnimatorOf(const CsAvatar& avatar) { return *avatar.GetTrans()->Get<engine::Animator>(); }
    // Gives null when nothing is attached to the right hand, so a test can ask for the weapon
    // without checking first.
    static engine::Node* Weapon(const CsAvatar& avatar) {
        const PrefabInstance* weapon = avatar.Attach().GetAttached(CHILD_ARM_POINT::RIGHT_HAND);
        return weapon ? weapon->GO() : nullptr;
    }
    std::size_t Count(Scene::SCENE_OBJ_TYPE type) const { return scene->GetObjList(type)->size(); }

    engine::Material* glass;
};

} // namespace

// Swapping the prefab must carry over what was set on the old body: place, tag, layers, running
// action and attachments.
TEST_F(CsAvatarTest, ChangesItsBodyInPlace) {
    CsAvatar& avatar = NewAvatar(TestModels::Hero, {1, 2, 3});
    avatar.SetTag("Player");
    avatar.SetLayer(11);
    avatar.SetRenderLayer(9);
    avatar.PlayActionByType(ACTION_TYPE::RUN, 0);
    avatar.AttachGO(CHILD_ARM_POINT::RIGHT_HAND, Sword, {0, 0, 1});
    // Taken from the first body on purpose: the same object must point at the wolf's head after
    // the change, so whoever holds it need not ask again.
    const base::Ref<Common::ITransformObject> head = avatar.Bone().GetEffectTrans(CHILD_EFFECT_POINT::HEAD);
    Settle();
    // Holding the node itself lets the parent check below tell a moved sword from a freshly loaded
    // one.
    const base::Ref<engine::Node> sword = Weapon(avatar);

    avatar.ChangeBodyByPrefabID(TestModels::WolfBody);
    Settle();
    ASSERT_EQ(avatar.GetModelID(), TestModels::WolfBody);
    const engine::Node& body = *avatar.GetTrans();
    EXPECT_EQ(body.Position(), Vec3(1, 2, 3));
    EXPECT_EQ(body.Tag(), "Player");
    EXPECT_EQ(body.Layer(), 11);
    EXPECT_EQ(body.FindChild("skin")->Layer(), 9);
    EXPECT_EQ(body.Get<Common::MarkObject>()->owner.As<CsAvatar>(), &avatar);
    EXPECT_EQ(AnimatorOf(avatar).CurrentState(), base::StringHash("run"));
    EXPECT_EQ(head->GetTrans(), body.FindChild("head"));
    EXPECT_EQ(sword->Parent(), body.FindChild("hand")) << "moved, not loaded again";
    // Less the body's position (1, 2, 3) this is (0.5, 1, 1), where the 1 in z is the offset given
    // to AttachGO.
    EXPECT_TRUE(IsNear(sword->Position(), {1.5f, 3, 4}));

    avatar.RecoverBody();
    Settle();
    EXPECT_EQ(avatar.GetModelID(), TestModels::HeroBody);
}

// Late assets stay pending until Deliver. One avatar asks for another body in the meantime, the
// other dies and is reused, and neither may receive what was ordered earlier.
TEST_F(CsAvatarTest, AModelThatComesTooLateReachesNobody) {
    TestModels::AddBody(*assets, 700, TestAssets::Late);
    TestModels::AddBody(*assets, 701, TestAssets::Late);
    TestModels::AddProp(*assets, 702, TestAssets::Late);
    CsAvatar &fickle = NewAvatar(), &gone = NewAvatar();
    fickle.ChangeBodyByPrefabID(700);
    gone.ChangeBodyByPrefabID(701);
    gone.AttachGO(CHILD_ARM_POINT::RIGHT_HAND, 702);
    Step(0.1f, 2);

    fickle.ChangeBodyByPrefabID(TestModels::WolfBody);
    gone.DestroyMyself();
    const CsAvatar& next = *scene->CreateLocalAvatar(TestModels::Hero);
    // The test proves something only if the pool hands out the same object, since a late result
    // could then reach the new life through the old address.
    ASSERT_EQ(&next, &gone);
    for (const int id : {700, 701, 702}) assets->Deliver(id);
    Step(0.1f, 6);
    EXPECT_EQ(fickle.GetModelID(), TestModels::WolfBody);
    EXPECT_EQ(next.GetModelID(), TestModels::HeroBody);
    EXPECT_EQ(Weapon(next), nullptr);
    // One renderer belongs to the wolf body and one to the hero body. A late instance left
    // standing unowned would raise the count.
    EXPECT_EQ(engine::Node::FindAll<engine::MeshRenderer>().size(), 2u) << "nothing else stands in the scene";
}

// Piles up as much state as possible on one avatar, destroys it, and takes the same object and
// body out of the pools to look for leftovers.
TEST_F(CsAvatarTest, BringsNothingOfItsLastLifeIntoTheNext) {
    CsAvatar& avatar = NewAvatar();
    AvatarEvents events(avatar, {AVATAR_EVENT_TYPE::BEHAVIOR_START});
    avatar.SetTag("Player");
    avatar.SetRenderLayer(9);
    avatar.AttachGO(CHILD_ARM_POINT::RIGHT_HAND, Sword);
    avatar.AddAvatarMaterial(Glass);
    avatar.Wing().AttachWing(1, 1);
    avatar.Bag().AttachBag(1, 1);
    avatar.Soul().Play(1);
    avatar.Horse().CreatHorse(1, 1);
    avatar.Scale().SetScaleOnce(3);
    avatar.EyeLook().StartLookAt({5, 2, 0});
    avatar.SwitchBevStyle(1);
    avatar.PlayEquipAction(Linger, 0);
    avatar.ActionPlayer().AddLocalMask(Com::GameAction::POV);
    // Gives the parts time to load and the look weight time to rise before animation is paused and
    // rendering switched off.
    Step(0.1f, 8);
    avatar.Animation().PauseAnimation(true);
    avatar.SetAnimationForbidMove(true);
    avatar.SetAvatarComponentRenderMask(~0);
    avatar.ActiveDetail(false);
    avatar.ActiveRender(false);
    const base::Ref<engine::Node> body = avatar.GetTrans();
    const base::Ref<Common::ITransformObject> head = avatar.Bone().GetEffectTrans(CHILD_EFFECT_POINT::HEAD);
    ASSERT_GT(AnimatorOf(avatar).lookAt.weight, 0);
    // The avatar itself, its wing, its bag and its horse; the soul is counted among the magics
    // instead.
    ASSERT_EQ(Count(Scene::SCENE_OBJ_AVATAR), 4u);

    avatar.DestroyMyself();
    // Clearing after the destruction means that anything heard from here on could come only from
    // the next life.
    events.heard.clear();
    EXPECT_EQ(Count(Scene::SCENE_OBJ_AVATAR) + Count(Scene::SCENE_OBJ_MAGIC), 0u);
    ASSERT_EQ(&NewAvatar(), &avatar);
    Step(0.1f, 3);
    // The body must be the same node too, or the clean tag, scale and renderers below would merely
    // describe a new instance.
    ASSERT_EQ(avatar.GetTrans(), body.Get());

    EXPECT_FALSE(head) << "what followed the old head doesn't follow the new one";
    EXPECT_TRUE(events.heard.empty());
    EXPECT_EQ(body->Tag(), "");
    EXPECT_EQ(body->LossyScale(), Vec3::One);
    EXPECT_EQ(Weapon(avatar), nullptr);
    EXPECT_FALSE(avatar.HaveWingOrSoul() || avatar.Horse().HaveHorse() || avatar.IsPOV() || avatar.IsAnimationForbid());
    EXPECT_EQ(RunningStages(avatar), std::vector<int>{TestModels::Idle});
    EXPECT_EQ(AnimatorOf(avatar).speed, 1);
    EXPECT_EQ(AnimatorOf(avatar).lookAt.weight, 0);
    // One renderer with one material means that sword and wing no longer hang below the body and
    // that Glass has been taken off.
    const auto renderers = body->AllBelow<engine::Renderer>(true);
    ASSERT_EQ(renderers.size(), 1u);
    EXPECT_TRUE(renderers[0]->IsEnabled());
    EXPECT_EQ(renderers[0]->GetNode()->Layer(), 0);
    EXPECT_EQ(renderers[0]->SharedMaterials().size(), 1u);

    // Some leftovers would show only on new parts: a remembered render mask or hidden state would
    // disable the feathers, and a remembered Glass would add a second material to them.
    avatar.Wing().AttachWing(1, 1);
    avatar.PlayEquipAction(Linger, 0);
    Settle();
    const engine::Renderer* feathers = avatar.Wing().GetRendererList().at(0);
    EXPECT_TRUE(feathers->IsEnabled());
    EXPECT_EQ(feathers->SharedMaterials().size(), 1u);
    EXPECT_EQ(RunningStages(avatar).back(), Linger);
}

TEST_F(CsAvatarTest, BehavesInItsStyleAndFallsBackToIdle) {
    CsAvatar& avatar = NewAvatar();
    AvatarEvents events(avatar, {AVATAR_EVENT_TYPE::BEHAVIOR_START});
    avatar.PlayActionByType(ACTION_TYPE::RUN, 0);
    avatar.PlayActionByType(ACTION_TYPE::RUN, 0);
    avatar.PlayActionByType(ACTION_TYPE::SLEEP, 0);
    // Three requests, one event: neither the repeated RUN nor SLEEP starts a behaviour here.
    EXPECT_EQ(events.heard.size(), 1u);
    avatar.SwitchBevStyle(1);
    EXPECT_EQ(RunningStages(avatar), std::vector<int>{TestModels::ArmedRun});

    avatar.PlayAction(TestModels::Attack, 0);
    // The attack lasts until the second quarter second. Afterwards the avatar idles in its current
    // style and does not take up the earlier run again.
    Step(0.25f);
    EXPECT_FALSE(avatar.IsAnimationEnded());
    Step(0.25f);
    EXPECT_TRUE(avatar.IsAnimationEnded());
    EXPECT_EQ(RunningStages(avatar), std::vector<int>{TestModels::ArmedIdle});

    avatar.ChangeBody(TestModels::Wolf);
    EXPECT_EQ(RunningStages(avatar), std::vector<int>{TestModels::Idle}) << "a model without a second style";
    events.heard.clear();
    // A dying avatar starts its death once, so three requests of differing types give a single
    // event.
    for (const int type : {2, 1, 1}) avatar.PlayDieAction(type, 0);
    EXPECT_EQ(events.heard.size(), 1u);
    EXPECT_EQ(avatar.Behavior().CurrenActionType(), ACTION_TYPE::DIE);
}

TEST_F(CsAvatarTest, FitsAnimationsIntoTheirTime) {
    CsAvatar& avatar = NewAvatar();
    AvatarAnimation& animation = avatar.Animation();
    const engine::Animator& animator = AnimatorOf(avatar);
    // The numbers are fitted to the 4 seconds asked for: speed 0.5 stretches a 2 second clip, a
    // start at 1 gives progress 1/4, and a blend of 0.4 becomes 0.4/4 = 0.1.
    animation.PlayAnimation("die", 4, 1, 0.4f);
    EXPECT_FLOAT_EQ(animator.speed, 0.5f);
    EXPECT_FLOAT_EQ(animator.Progress(), 0.25f);
    EXPECT_FLOAT_EQ(animator.LastBlend(), 0.1f);
    animation.PlayAnimation("dance");
    animation.SetAnimationSpeed(2);
    animation.PauseAnimation(true);
    EXPECT_EQ(animator.speed, 0);
    // Five steps make 1.25 seconds and the sixth 1.5, where the dance counts as finished although
    // the animator stood at speed 0.
    Step(0.25f, 5);
    EXPECT_TRUE(animation.IsPlaying());
    Step(0.25f);
    EXPECT_TRUE(animation.IsFinishPlay()) << "the clock runs on during a pause";
    animation.PlayAnimation("run");
    // These 2.25 seconds exceed the 1.5 that ended the dance, yet the run still counts as playing.
    Step(0.25f, 9);
    EXPECT_TRUE(animation.IsPlaying());
}

TEST_F(CsAvatarTest, ALoadedControllerServesBodiesWithoutTheirOwn) {
    // Edits the registered prefab before an avatar uses it. Its controller is fetched first and
    // then removed, so that it can arrive separately as a late asset.
    auto* blank = TestModels::AddBody(*assets, Naked)->Get<engine::Animator>();
    engine::AnimatorController* moves = blank->Controller();
    assets->Add(Controller, moves, TestAssets::Late);
    blank->SetController(nullptr);
    CsAvatar& avatar = NewAvatar();
    avatar.ChangeBodyByPrefabID(Naked);
    // Requested while the body has no controller; the state must be entered once the controller is
    // delivered.
    avatar.PlayActionByType(ACTION_TYPE::RUN, 0);
    Settle();
    avatar.Animation().StartLoadController(Controller);
    Step(0.1f);
    assets->Deliver(Controller);
    Step(0.1f);
    const engine::Animator& animator = AnimatorOf(avatar);
    EXPECT_EQ(animator.Controller(), moves);
    EXPECT_EQ(animator.CurrentState(), base::StringHash("run"));
    avatar.RecoverBody();
    Settle();
    // The reference still means the Naked instance, which is pooled and not destroyed. A borrowed
    // controller must not stay on it for the next user.
    EXPECT_EQ(animator.Controller(), nullptr) << "it is back in the pool";
}

TEST_F(CsAvatarTest, AttachmentsWaitForABodyAndHideOnOneWithoutTheirPoint) {
    // Without arm points this body offers the sword nothing to hang on.
    TestModels::AddBody(*assets, Naked)->Get<RoleModelInfo>()->armPoints.Clear();
    CsAvatar& avatar = *scene->CreateLocalAvatar(TestModels::Hero);
    avatar.AttachGO(CHILD_ARM_POINT::RIGHT_HAND, Sword);
    // Added twice, so the later checks need two removals before it is gone. The first leaves Glass
    // in place, even after the change of body.
    avatar.MaterialAdder().AddMaterial(Glass, true);
    avatar.MaterialAdder().AddMaterial(Glass, false);
    // Loading depends on frames and not on time, so ten frames of zero length are enough.
    Step(0, 10);
    ASSERT_TRUE(Weapon(avatar));
    EXPECT_TRUE(Weapon(avatar)->ActiveInHierarchy());
    EXPECT_EQ(Weapon(avatar)->Get<engine::Renderer>()->SharedMaterials().size(), 1u);

    avatar.ChangeBodyByPrefabID(Naked);
    Settle();
    // The sword is kept but hidden, which lets it reappear when the hero body returns.
    EXPECT_FALSE(Weapon(avatar)->ActiveInHierarchy());
    const engine::Renderer* skin = avatar.GetRendererList().at(0);
    avatar.MaterialAdder().RemoveMaterial(Glass);
    EXPECT_EQ(skin->SharedMaterials().back(), glass);
    avatar.MaterialAdder().RemoveMaterial(Glass);
    EXPECT_EQ(skin->SharedMaterials().size(), 1u);

    avatar.RecoverBody();
    Settle();
    EXPECT_TRUE(Weapon(avatar)->ActiveInHierarchy());
    avatar.DetachGO(CHILD_ARM_POINT::RIGHT_HAND);
    EXPECT_EQ(scene->OtherGOCreator().PoolCount(), 1);
}

TEST_F(CsAvatarTest, RidesAMountThatTakesOverItsPlace) {
    CsAvatar& rider = NewAvatar(TestModels::Hero, {4, 9, 5});
    rider.AttachGO(CHILD_ARM_POINT::RIGHT_HAND, Sword);
    rider.Horse().CreatHorse(2, 1);
    // The second mount replaces the first: the count below is two, the rider and one horse.
    rider.Horse().CreatHorse(1, 1);
    Settle();
    const base::Ref<CsAvatar> horse = rider.Horse().Horse();
    EXPECT_EQ(Count(Scene::SCENE_OBJ_AVATAR), 2u);
    EXPECT_EQ(horse->GetRiderUniqueID(), rider.GetUniqueID());
    EXPECT_FALSE(Weapon(rider)->ActiveInHierarchy());
    EXPECT_EQ(RunningStages(rider), std::vector<int>{Ride});

    // While mounted, a position given to the rider moves the horse, and the rider's base follows
    // at the height of the seat. The rider's own scale stays one although the mount is doubled.
    rider.SetPosition({6, 0, 7});
    EXPECT_EQ(horse->GetPosition(), Vec3(6, 0, 7));
    EXPECT_TRUE(IsNear(rider.GetBasePosition(), {6, 2.5f, 7})) << "on a mount of twice the size";
    EXPECT_TRUE(IsNear(rider.GetTrans()->LossyScale(), Vec3::One));
    EXPECT_TRUE(IsNear(rider.GetLookTargetPosition(), {6, 6, 7}));
    // Running goes to the horse, while the request is remembered for the rider and shows when the
    // horse is gone.
    rider.PlayActionByType(ACTION_TYPE::RUN, 0);
    rider.ActionParams().MoveSpeed = 7;
    Step(0.1f);
    EXPECT_EQ(RunningStages(*horse), std::vector<int>{TestModels::Run});
    EXPECT_EQ(horse->ActionParams().MoveSpeed, 7);

    // Dismounting keeps the heading of 30 but drops the pitch of 10, and puts the rider where the
    // horse stood instead of at seat height.
    rider.SetEulerAngles({10, 30, 0});
    rider.Horse().DestroyHorse();
    EXPECT_FALSE(horse);
    EXPECT_TRUE(IsNear(rider.GetPosition(), {6, 0, 7}));
    EXPECT_TRUE(IsNear(rider.GetEulerAngle(), {0, 30, 0}));
    EXPECT_TRUE(Weapon(rider)->ActiveInHierarchy());
    EXPECT_EQ(RunningStages(rider), std::vector<int>{TestModels::Run});
}

TEST_F(CsAvatarTest, WingsFollowTheirWearerAndOutlastTheMap) {
    CsAvatar& avatar = *scene->CreateAvatar(1, TestModels::Hero);
    // Asked for before the body exists, so the wing has to be kept as a wish and attached when a
    // back is there.
    avatar.Wing().AttachWing(1, 1);
    EXPECT_FALSE(avatar.Wing().HaveWing()) << "no back yet";
    Step(0, 10);
    const base::Ref<CsAvatar> wing = avatar.Wing().WingAvatar();
    EXPECT_TRUE(IsNear(wing->GetPosition(), {0, 2, -0.25f}));
    avatar.Scale().SetScaleOnce(3);
    EXPECT_TRUE(IsNear(wing->GetTrans()->LossyScale(), Vec3::One * 1.5f));
    avatar.PlayActionByType(ACTION_TYPE::RUN, 0);
    EXPECT_EQ(RunningStages(*wing), std::vector<int>{TestModels::Run});

    avatar.SetAvatarComponentRenderMask(1 << COMPONENT_TYPE_WING);
    // Hiding is a state and not a count: two calls with false are undone by a single true.
    // Changing the mask in between does not bring the wing back.
    avatar.ActiveDetail(false);
    avatar.ActiveDetail(false);
    avatar.SetAvatarComponentRenderMask(0);
    EXPECT_FALSE(wing->IsRenderEnable());
    avatar.ActiveDetail(true);
    EXPECT_TRUE(wing->IsRenderEnable());

    scene->Close();
    EXPECT_TRUE(wing);
    // The Wing table has no row 404. The old wing must still go, even though nothing can replace
    // it.
    avatar.Wing().AttachWing(404, 1);
    EXPECT_FALSE(wing);
}

TEST_F(CsAvatarTest, ASoulThatHasEndedIsNotDeletedAgain) {
    CsAvatar& avatar = NewAvatar();
    avatar.Soul().Play(2);
    Step(0.5f, 3);
    EXPECT_FALSE(avatar.Soul().HaveSoul());
    const base::Ref<CsMagic> stranger = scene->CreatLocalMagic(1); // the same object, out of the pool
    // No time passes here, so soul 2 cannot run out. Stop(1) leaves soul 2 and the stranger, which
    // also shows that playing 1 twice left no second copy.
    for (const int id : {1, 2, 1}) avatar.Soul().Play(id);
    avatar.Soul().Stop(1);
    EXPECT_EQ(Count(Scene::SCENE_OBJ_MAGIC), 2u);
    avatar.Soul().Stop();
    EXPECT_EQ(Count(Scene::SCENE_OBJ_MAGIC), 1u);
    EXPECT_TRUE(stranger);
}

TEST_F(CsAvatarTest, LooksAtOthersInFrontAndBackAgain) {
    CsAvatar &avatar = NewAvatar(), &other = NewAvatar(TestModels::Hero, {0, -0.5f, -5});
    const auto& look = AnimatorOf(avatar).lookAt;
    avatar.EyeLook().StartLookAt(other.GetUniqueID(), {});
    Step(0.1f, 3);
    EXPECT_EQ(look.weight, 0) << "behind it";

    // Now at its side, the other is looked at with a weight growing by 0.2 per 0.1 seconds and
    // held at 1.
    other.SetPosition({5, -0.5f, 0});
    for (const float weight : {0.2f, 0.4f, 0.6f, 0.8f, 1.0f, 1.0f}) {
        Step(0.1f);
        EXPECT_NEAR(look.weight, weight, 1e-4);
    }
    // Measured from (0, 2, 0). A level result shows that the point looked at is also at height 2,
    // although the other stands at -0.5.
    const auto direction = [&] { return (look.position - Vec3{0, 2, 0}).Normalized(); };
    EXPECT_TRUE(IsNear(direction(), {1, 0, 0}));

    other.DestroyMyself();
    Step(0.1f);
    // The gaze swings back from 90 to 60 degrees in one step at full weight, and the weight fades
    // only later, which avoids a jump of the head.
    EXPECT_NEAR(Angle(direction(), Vec3::Forward), 60, 0.1);
    EXPECT_EQ(look.weight, 1);
    Step(0.1f, 14);
    EXPECT_EQ(look.weight, 0);
    EXPECT_EQ(avatar.EyeLook().State(), AvatarLookTarget::Focus_State::No_Target);
}
