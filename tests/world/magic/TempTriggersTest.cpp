/*
 * Checks when zones and a bullet hurt two enemies, at z 5 and z 9, by counting hits while time is
 * stepped. Each test puts a trigger component on a fresh sphere and sets its fields before the
 * first step. The counts then follow from who is inside and how much time the steps add up to.
 */
#include "world/magic/areas/TempTriggers.h"

#include "engine/core/Layers.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "support/game/Fight.h"

#include <gtest/gtest.h>

namespace {

class TempTriggers : public testing::Test, protected Fight {
protected:
    TempTriggers() { LineUp(false, {{0, 0, 5}, {0, 0, 9}}); }
    /// On a sphere that the first enemy stands in.
    template<class T>
    T& Place(base::Vec3 position = {0, 1, 5}) {
        engine::Node& node = *engine::Node::Create("zone");
        node.SetPosition(position);
        node.SetLayer(static_cast<int>(engine::Layer::TargetArea));
        node.Add<engine::SphereCollider>()->SetTrigger(true);
        node.Add<engine::Rigidbody>()->SetUseGravity(false);
        return *node.Add<T>();
    }
    static HarmInfo::Ptr Blow() { return HurtInfoConfigItem{.harm = 10}.CreateHarmInfo(); }
    std::pair<int, int> Hits() const { return {HitsOn(enemies[0]), HitsOn(enemies[1])}; }
};

TEST_F(TempTriggers, ABulletHurtsTheEnemiesOfItsOwner) {
    // From z -2 at speed 10 it reaches z 5 after 0.7 and z 9 after 1.1, within its lifetime, so
    // the first hit must not stop it.
    auto& bullet = Place<TempBullet>({0, 1, -2});
    bullet.owner = caster, bullet.info = Blow(), bullet.speed = 10, bullet.lifeTime = 2;
    Step(2);
    EXPECT_EQ(Hits(), std::pair(1, 1));
    EXPECT_EQ(HitsOn(caster), 0);
}

TEST_F(TempTriggers, ZonesHurtThoseInsideOnTime) {
    auto& again = Place<TempIntervalHurt>();
    again.group = GroupType::Player, again.harmInfo = Blow(), again.interval = 1, again.isEnable = true;
    auto& once = Place<TempTimepointHurt>({0, 1, 9});
    once.group = GroupType::Player, once.harmInfo = Blow(), once.fHurtTime = engine::Time::Now() + 2;
    // The interval zone hits on entry and again at 1. The other waits for its moment at 2, which
    // the second step reaches.
    Step(1.5f);
    EXPECT_EQ(Hits(), std::pair(2, 0));
    Enemy().SetPosition({5, 0, 0});
    Step(3);
    EXPECT_EQ(Hits(), std::pair(2, 1));
}

TEST_F(TempTriggers, AZoneThatBlinksBurnsOnTimeWhoeverStaysAndNobodyElse) {
    auto& fire = Place<TempIntervalHurt>();
    fire.group = GroupType::Player, fire.harmInfo = Blow(), fire.interval = 1, fire.isEnable = true;
    for (int i = 0; i < 15; ++i) {
        // The zone is off for the five steps where i is 0, 3, 6, 9 or 12. Two hits are what an
        // unbroken 1.5 would give, so no gap may restart the interval.
        fire.GetNode()->SetActive(false);
        fire.GetNode()->SetActive(i % 3 != 0); // also within a frame
        Step(0.1f);
    }
    EXPECT_EQ(HitsOn(enemies[0]), 2);
    fire.GetNode()->SetActive(false);
    Enemy().SetPosition({5, 0, 0});
    Step(0.1f);
    fire.GetNode()->SetActive(true);
    Step(3);
    EXPECT_EQ(HitsOn(enemies[0]), 2) << "who has left unseen";
    Enemy().SetPosition({0, 0, 5});
    Step(1.5f);
    EXPECT_EQ(HitsOn(enemies[0]), 4);
}

TEST_F(TempTriggers, WhoeverChangesHisBodyInAZoneBurnsNoFasterAndNoLonger) {
    auto& fire = Place<TempIntervalHurt>();
    fire.group = GroupType::Player, fire.harmInfo = Blow(), fire.interval = 1, fire.isEnable = true;
    // Bodies change at 0.2, 0.4 and 0.6, yet by 0.8 there is one hit; the second falls due at 1.
    for (const int body : {OtherModel, Model, OtherModel}) {
        Step(0.2f);
        Enemy().ChangeBody(body);
    }
    Step(0.2f);
    EXPECT_EQ(HitsOn(enemies[0]), 1);
    Step(0.6f);
    EXPECT_EQ(HitsOn(enemies[0]), 2);
    fire.interval = 0.04f;
    Step(0.1f);
    const int hits = HitsOn(enemies[0]);
    EXPECT_GT(hits, 2);
    Enemy().ChangeBody(Model);
    Enemy().SetPosition({5, 0, 0});
    Step(3);
    EXPECT_EQ(HitsOn(enemies[0]), hits);
    // An interval of 9 outlasts all three visits, so each new hit comes from entering, and the
    // change of body during a stay adds none.
    fire.interval = 9;
    for (int visit = 1; visit <= 3; ++visit) {
        Enemy().SetPosition({0, 0, 5});
        Step(0.1f);
        EXPECT_EQ(HitsOn(enemies[0]), hits + visit) << "at once, as each who comes";
        Enemy().ChangeBody(visit % 2 == 1 ? OtherModel : Model);
        Step(0.1f);
        Enemy().SetPosition({5, 0, 0});
        Step(0.1f);
    }
}

TEST_F(TempTriggers, AreasTellWhoIsInsideUntilTheirEnd) {
    std::string told;
    auto& area = Place<TempTargetArea>();
    area.lifeTime = 2;
    area.OnEnterRole = [&](Role&) { told += "in "; };
    area.OnExitRole = [&](Role&) { told += "out "; };
    auto& rounds = Place<TempRoleFrequencyAra>();
    rounds.lifeTime = 1, rounds.frequency = 0.6f;
    rounds.OnHandleRole = [&](Role&) { told += "round "; };
    // Rounds fall at 0 and 0.6; the next, at 1.2, is past the lifetime of 1. The enemy stays put,
    // so "out" comes from the area's own end at 2.
    Step(4);
    EXPECT_EQ(told, "in round round out ");
}

} // namespace
