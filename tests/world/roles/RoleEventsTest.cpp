/*
 * Checks that events sent as text reach the right roles and do what they say. Send passes the text
 * to the event manager and then steps the world a little, so the checks that follow look at roles
 * that have had time to react. In these events 0 means the main player, and another number the row
 * a role was made from. Much of the code follows a rider and its mount through unbinding, death,
 * removal and revival: the two can end separately, and the rider's gravity, height and parent node
 * have to come right afterwards.
 */
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "media/effects/EffectObject.h"
#include "support/game/Arena.h"
#include "support/game/RoleChecks.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/body/RoleModelInfo.h"
#include "world/body/RoleMotion.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RolePartner.h"

using base::Ref;

namespace {

/// What level scripts say about the player and the monster of the row 50.
class RoleEventsTest : public testing::Test, public Arena {
protected:
    void Send(std::string_view event) {
        Man::Event().Send(event);
        Step(0.06f);
    }
    MainPlayer& player = SpawnPlayer();
    Role& wolf = *Man::Roles()->CreatRole(AddRoleRow({}, 50), {0, 0, 5}, {}, true);
};

} // namespace

TEST_F(RoleEventsTest, SwitchesOfARole) {
    Send("AI(50,-1)");
    EXPECT_TRUE(wolf.AI().IsPauseAI());
    Send("RoleStateValue(50,0,1)");
    EXPECT_EQ(SetCounters(wolf), "Invincible");
    Send("ChangeGroup(50,1)");
    EXPECT_TRUE(player.IsFriendly(wolf));
    Send("HideRoleWeapon(0,0)");
    EXPECT_TRUE(player.GetTrans()->AllBelow<WeaponInfo>().empty());
    Send("AI(0,-1)");
    player.Die();
    // Sent while the player lies dead: it has to take effect then, as nothing sends it again after
    // a revival.
    Send("AI(0,-2)");
    EXPECT_FALSE(player.AI().IsPauseAI()) << "it is to fight on after a revival";
}

TEST_F(RoleEventsTest, AQuickTimeEventIsNamedForTwoJobsOrThree) {
    for (const char* event : {"PlayQTE(0,50,7,7)", "PlayQTE(0,50,7,7,7)"}) {
        // Made anew for each form of the event, so that the message of the first cannot satisfy
        // the check of the second.
        const base::LogRecorder log;
        Send(event);
        EXPECT_TRUE(log.Contains("id:7,")) << "no row has it";
    }
}

TEST_F(RoleEventsTest, OneRoleRidesOnAnother) {
    Send("BindRoleToRole(50,0,1,5)");
    player.SetPosition({4, 0, 0});
    EXPECT_TRUE(IsAt(wolf, {4, 1, 0}));
    Send("BindRoleToRole(50,0,0)");
    player.SetPosition({-9, 0, 0});
    EXPECT_GT(wolf.Position().x, 2);
    EXPECT_TRUE(wolf.Motion().UseGravity());
}

TEST_F(RoleEventsTest, ARiderLandsOnItsFeetHoweverItsRideEnds) {
    // Becomes empty when the mount is destroyed, which is how the loop knows to make another of
    // row 50. The ends use it rather than wolf, which is destroyed in the second round.
    Ref<Role> mount = &wolf;
    const std::pair<const char*, std::function<void()>> ends[]{{"unbound", [&] { Send("BindRoleToRole(0,50,0)"); }},
                                                               {"without a mount", [&] { mount->Destroy(); }},
                                                               {"of a dead mount", [&] { mount->Die(); }}};
    for (const auto& [how, end] : ends) {
        SCOPED_TRACE(how);
        Send("BindRoleToRole(0,50,1,5,0,7,0,0,0,0)");
        EXPECT_GT(player.Position().y, 5);
        end();
        Step(0.1f);
        EXPECT_TRUE(player.Motion().UseGravity());
        // A free fall of 0.1 s covers only about 0.05, far less than the 7 of the seat, so the
        // rider must have been set down and not just dropped.
        EXPECT_NEAR(player.Position().y, 0, 0.1f);
        EXPECT_EQ(player.GetTrans()->Parent(), Man::Roles()->RoleRoot());
        if (!mount) mount = Man::Roles()->CreatRole(50, {0, 0, 5}, {}, true);
    }
}

TEST_F(RoleEventsTest, ARiderWhoHasChangedMountsStaysUpWhenTheFirstOneLetsGoOrDies) {
    Role& bear = *Man::Roles()->CreatRole(AddRoleRow({}, 51), {9, 0, 5}, {}, true);
    Send("BindRoleToRole(0,50,1,5,0,7,0,0,0,0)");
    Send("BindRoleToRole(0,51,1,5,0,7,0,0,0,0)");
    // Names the wolf, which the player has already left for the bear, so it must change nothing.
    Send("BindRoleToRole(0,50,0)");
    EXPECT_FALSE(player.Motion().UseGravity());
    wolf.Die();
    Step(0.1f);
    EXPECT_GT(player.Position().y, 5);
    EXPECT_TRUE(player.GetTrans()->IsBelow(bear.GetTrans()));
}

TEST_F(RoleEventsTest, WhoIsRevivedOnADeadMountGetsOff) {
    for (const bool isMountDead : {false, true}) {
        SCOPED_TRACE(isMountDead);
        Send("BindRoleToRole(0,50,1,5,0,7,0,0,0,0)");
        player.Die();
        // The mount dies after its rider, so there is no living rider to let down at that moment;
        // the revival has to notice the dead mount.
        if (isMountDead) wolf.Die();
        Step(0.5f);
        player.Resurrection();
        Step(0.1f);
        EXPECT_EQ(player.GetTrans()->IsBelow(wolf.GetTrans()), !isMountDead);
        EXPECT_EQ(player.Motion().UseGravity(), isMountDead);
    }
    EXPECT_NEAR(player.Position().y, 0, 0.1f);
    wolf.Resurrection();
    Step(0.1f);
    EXPECT_FALSE(player.GetTrans()->IsBelow(wolf.GetTrans()));
}

TEST_F(RoleEventsTest, ACorpseBuriesNobodyWhoGetsOnIt) {
    wolf.Die();
    Send("BindRoleToRole(0,50,1,5,0,7,0,0,0,0)");
    Step(5);
    EXPECT_EQ(player.GetTrans()->Parent(), Man::Roles()->RoleRoot());
    EXPECT_NEAR(player.Position().y, 0, 0.1f);
}

TEST_F(RoleEventsTest, OfSeveralTheLivingOneIsMeant) {
    wolf.Die();
    Role& next = *Man::Roles()->CreatRole(50, {0, 0, 9}, {}, true);
    Send("BindRoleToRole(0,50,1,5)");
    EXPECT_TRUE(player.GetTrans()->IsBelow(next.GetTrans()));
}

TEST_F(RoleEventsTest, AnEffectRidesOnARole) {
    AddEffect(700);
    const int id = Man::Effect()->CreatEffect(700, {9, 0, 9});
    Step(0.1f);
    const engine::Node& fire = *FindEffect(id)->Trans();
    // Finds the effect by its row 700, not by the id that CreatEffect gave.
    Send("BindEffectToRole(700,50,1,5,0,1,0,0,90,0)");
    wolf.SetPosition({4, 0, 0});
    Step();
    EXPECT_TRUE(fire.IsBelow(wolf.GetTrans()));
    EXPECT_EQ(fire.LocalPosition(), (base::Vec3{0, 1, 0}));
    Send("BindEffectToRole(700,50,0)");
    EXPECT_FALSE(fire.IsBelow(wolf.GetTrans()));
}

TEST_F(RoleEventsTest, MonstersAreMadeAroundARoleAndDieWithTheirCluster) {
    AddRoleRow({}, 51);
    Send("CreatMonsterRoundRole(50,51,3,4)");
    const auto pack = Man::Roles()->FindRolesByStaticID(51);
    ASSERT_EQ(pack.size(), 4u);
    for (const Ref<Role>& role : pack) {
        EXPECT_TRUE(IsAt(*role, wolf.Position(), 3.6f));
        role->Data().ClusterID = RoleManager::StringToClusterID("pack");
    }
    Send("DeleteRole(pack)");
    for (const Ref<Role>& role : pack) EXPECT_TRUE(!role || role->IsDead());
    EXPECT_FALSE(wolf.IsDead());
}

TEST_F(RoleEventsTest, ChildrenDieWithTheirOwner) {
    // Held by a Ref because the owner's death may destroy the child at once or leave it dead for a
    // while; either will do.
    const Ref<Role> cub = wolf.Partner().CreatChild(AddRoleRow(), {3, 0, 5}, {}, true);
    wolf.Partner().CreatChild(AddRoleRow(), {-3, 0, 5}, {}, true)->Die();
    EXPECT_EQ(wolf.Partner().ChildCount(), 1);
    wolf.Die();
    EXPECT_TRUE(!cub || cub->IsDead());
}
