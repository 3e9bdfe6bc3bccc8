/*
 * Checks which roles the target searches return as monsters around a player are moved, killed or
 * flagged. The fixture spawns the player before a test's body runs, and a test then searches again
 * after each change to show which rule let a monster in or kept it out. The last test runs a
 * finder that remembers its enemy between searches.
 */
#include "support/game/Arena.h"
#include "world/targeting/TargetCollector.h"
#include "world/targeting/TargetFinder.h"

using base::Vec3;

namespace {

class TargetingTest : public testing::Test, public Arena {
protected:
    MainPlayer& player = SpawnPlayer();
    TargetCollector& targets = TargetCollector::Instance();
};

} // namespace

TEST_F(TargetingTest, ASearchReachesToTheRimOfATarget) {
    // With a reach of 5 the monster at 5.5 is found and the one at 5.6 is not, so the rim lies
    // between 0.5 and 0.6 from the centre.
    Monster &ahead = SpawnMonster({0, 0, 5.5f}), &behind = SpawnMonster({0, 0, -3}), &above = SpawnMonster({1, 0, 1});
    SpawnMonster({5.6f, 0, 0});
    above.SetPosition({1, 4, 1});
    // A height of 0 sets no limit; with 2 the monster 4 up drops out.
    EXPECT_EQ(targets.FindEnemy(player, 5, 0), (TargetList{&ahead, &behind, &above}));
    EXPECT_EQ(targets.FindEnemy(player, 5, 2), (TargetList{&ahead, &behind}));
    EXPECT_EQ(targets.FindEnemy(player, 5, Vec3::Forward, 30, 2), TargetList{&ahead});
    EXPECT_EQ(targets.FindEnemyTargetByRect(player, {}, -Vec3::Forward, 1, 4, 2), TargetList{&behind});
    // The third is the player, since ahead is out of reach.
    EXPECT_EQ(targets.FindAreaTarget({}, 3).size(), 3u) << "of any side";
    behind.Die();
    EXPECT_EQ(targets.FindEnemy(player, 5, 2), TargetList{&ahead});
    EXPECT_EQ(targets.FindDeadBody(player, {}, 5, CheckTargetType::Enemy, 0), TargetList{&behind});
}

TEST_F(TargetingTest, OfTwoAtTheSameDistanceTheEarlierIsTheClosest) {
    Monster &first = SpawnMonster({3, 0, 0}), &second = SpawnMonster({-3, 0, 0});
    const auto closest = [&] {
        return targets.FindClosestTargetableEnemy(player, 5, Vec3::Forward, TargetCollector::AnyDirection, 0);
    };
    EXPECT_EQ(closest(), &first);
    first.SetStateValue(RoleStateValue::Not_Targetable, true);
    EXPECT_EQ(closest(), &second);
}

TEST_F(TargetingTest, ThePhysicsFindHurtColliders) {
    Monster& wolf = SpawnMonster({0, 0, 4});
    Step();
    EXPECT_EQ(targets.FindTargetBySphere(player, {0, 1, 2}, 2, CheckTargetType::Enemy).at(0)->OwnerRole(), &wolf);
    EXPECT_EQ(targets.FindRayAreaEnemy(player, 6, 0.5f, {0, 1, 0}, Vec3::Forward).at(0)->OwnerRole(), &wolf);
    EXPECT_TRUE(targets.FindRayAreaEnemy(player, 6, 0.5f, {0, 1, 0}, Vec3::Right).empty());
}

TEST_F(TargetingTest, AFinderKeepsAnEnemyUntilItIsLost) {
    Monster& wolf = SpawnMonster({0, 0, 8});
    TargetFinder finder;
    int losses = 0;
    finder.Init(player);
    // An enemy is taken up within 5, kept up to 10 and is the best target only within 3. So 8 is
    // too far at first, but near enough once the wolf was seen at 2.
    finder.SetDis(5, 10, 0, 3);
    finder.OnLostAllEnemy = [&] { ++losses; };
    const auto seenAt = [&](float z) {
        wolf.SetPosition({0, 0, z});
        finder.FindEnemyTarget();
        return finder.ClosetEnemy() == &wolf;
    };
    EXPECT_FALSE(seenAt(8));
    EXPECT_TRUE(seenAt(2));
    EXPECT_EQ(finder.BestTarget(), &wolf);
    EXPECT_TRUE(seenAt(8));
    EXPECT_FALSE(finder.BestTarget());
    EXPECT_FALSE(seenAt(12));
    // A second search without the wolf must not report the loss again.
    EXPECT_FALSE(seenAt(12));
    EXPECT_EQ(losses, 1);
}
