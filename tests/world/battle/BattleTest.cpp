/*
 * Checks how harm is worked out, how blows, cures and buffs change a role, and how areas notice
 * who is inside. The first tests feed fixed numbers into the formulas; the others use a fight with
 * one enemy before the caster and one behind. Harm, cures and blows act at once, so their results
 * are read straight away, while buffs running out and collider contacts need time to pass in
 * steps. Errors left in the log at the end of a fight fail its test, so bad data must be answered
 * for where it is used.
 */
#include "world/battle/Battle.h"

#include "base/Random.h"
#include "engine/physics/Collider.h"
#include "support/game/RoleChecks.h"
#include "support/game/Trials.h"
#include "world/battle/AttCalculate.h"
#include "world/battle/CheckTargetArea.h"
#include "world/battle/RoleBattle.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/HitStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/buffs/BuffBase.h"
#include "world/buffs/RoleBuff.h"
#include "world/roles/RoleAttribute.h"

using base::Vec3;

// The rows follow harm = (attack * skillRate + skilladd * skillLevel + skillvalue) * attack /
// (attack + arm - armbreak). A critical hit multiplies this by 1.2 + 0.5 * critHarm /
// (critesistHarm + 50). With critHarm 50 and no resistance that is 1.2 + 0.5, so 100 becomes 170.
// The last three rows bring a divisor to 0, and the harm must then be 0 rather than infinite or
// not a number.
TEST(HarmFormulaTest, GivesWhatIsWorkedOutByHand) {
    // Two numbers are drawn for a blow. The first makes it critical if it falls within the chance,
    // and 0 does so even without any crit. The second spreads the harm from 0.95 to 1.05 times its
    // value, with 0.5 leaving it as it is.
    constexpr double Plain = 0.99, Critical = 0, Middle = 0.5;
    const struct {
        const char* what;
        AttCalculate::Blow blow;
        double luck, spread;
        float harm;
    } cases[] = {
        {"as much armour as attack", {.attack = 1000, .skillRate = 1, .arm = 1000}, Plain, Middle, 500},
        {"the least of the spread", {.attack = 1000, .skillRate = 1, .arm = 1000}, Plain, 0, 475},
        {"the most of the spread", {.attack = 1000, .skillRate = 1, .arm = 1000}, Plain, 1, 525},
        {"level and fixed value: (600 + 7 * 10 + 30) * 300 / 400",
         {.attack = 300, .armbreak = 50, .skillLevel = 10, .skillRate = 2, .skillvalue = 30, .skilladd = 7, .arm = 150},
         Plain,
         Middle,
         525},
        {"more break than armour", {.attack = 100, .armbreak = 50, .skillRate = 1}, Plain, Middle, 200},
        {"the least critical hit", {.attack = 100, .skillRate = 1}, Critical, Middle, 120},
        {"just within a chance of 0.17",
         {.attack = 100, .crit = 50, .critHarm = 50, .skillRate = 1},
         0.169,
         Middle,
         170},
        {"just beyond it", {.attack = 100, .crit = 50, .critHarm = 50, .skillRate = 1}, 0.171, Middle, 100},
        {"resisted: 100 / 200 * 0.5 + 1.2",
         {.attack = 100, .critHarm = 100, .skillRate = 1, .critesistHarm = 150},
         Critical,
         Middle,
         145},
        {"nothing against nothing", {.skillRate = 1, .skillvalue = 10}, Plain, Middle, 0},
        {"a defence of exactly 0", {.attack = 100, .armbreak = 100, .skillRate = 1}, Plain, Middle, 0},
        {"a resistance of -50",
         {.attack = 100, .critHarm = 1, .skillRate = 1, .critesistHarm = -50},
         Critical,
         Middle,
         0},
    };
    for (const auto& [what, blow, luck, spread, harm] : cases) {
        // The order counts: luck is drawn first, the spread second.
        base::Random::SetNext({luck, spread});
        bool isCritical = false;
        EXPECT_NEAR(AttCalculate::CalculateSkillHarmValue(isCritical, blow), harm, 0.01f) << what;
    }
}

TEST(RuneEnergyTest, IsSplitIntoNoMoreBallsThanAllowed) {
    using Balls = std::vector<Battle::EnergyBall>;
    EXPECT_EQ(Battle::SplitEnergy(47, 10), (Balls{{6202, 20}, {6202, 20}, {6201, 6}, {6200, 1}}));
    // With no room for a fourth ball the third takes the whole rest, 47 - 40 = 7, and keeps the id
    // it had with 6.
    EXPECT_EQ(Battle::SplitEnergy(47, 3), (Balls{{6202, 20}, {6202, 20}, {6201, 7}}));
    // Nothing to share, or less than nothing, gives no balls at all.
    EXPECT_EQ(Battle::SplitEnergy(0, 3), Balls());
    EXPECT_EQ(Battle::SplitEnergy(-5, 3), Balls());
}

namespace {

class BattleTest : public testing::Test, public Fight {
protected:
    // Enemy 0 stands 2 m before the caster and enemy 1 2 m behind; Enemy() without a number is the
    // first one.
    BattleTest() { LineUp(true, {{0, 0, 2}, {0, 0, -2}}); }
    void TearDown() override { EXPECT_EQ(TakeErrors(), Names()); }

    RoleBuff& Buffs() { return *Enemy().Ele<RoleBuff>(); }
    void Put(int id, Role* source = nullptr) { Buffs().TryAddBuff(BuffInfo(id, base::ObjectRef(source))); }
    std::vector<int> Running() {
        std::vector<int> ids;
        // The list may still hold buffs that are no longer active, so these are left out.
        for (const auto& buff : Buffs().RunningBuff())
            if (buff->IsActive()) ids.push_back(buff->BuffData().id);
        return ids;
    }
    float Armour() { return Enemy().Attribute().GetAttrByIndex(EnumComAttr_ARMOR); }
    // The first value is how long the buff lasts, the second how much armour it gives;
    // reserveValueArry names the attribute to change.
    static void AddArmourBuff(int id, std::vector<float> values, const std::string& more = {}) {
        AddBuff(id, "BuffAttChangeOnce", values,
                MergeFields(R"("reserveValueArry": [)" + std::to_string(EnumComAttr_ARMOR) + "]", more));
    }
};

} // namespace

TEST_F(BattleTest, APureHarmIsItsValueAndAShareOfTheMaximum) {
    std::vector<float> told;
    const HarmInfo::Ptr info = Caster().CreatHarmInfo();
    info->harm = 100;
    info->harmPer = 0.1f;
    info->OnLastHarm = [&](HarmInfo&, float harm) { told.push_back(harm); };
    Enemy(1).SetStateValue(RoleStateValue::Invincible, true);
    Battle::Harm(info, {enemies[0], enemies[1]});
    // The maximum is 100000, so 100 + 0.1 * 100000 = 10100. The invincible second enemy loses
    // nothing, and the callback is not told of it either.
    EXPECT_EQ(Enemy(0).HP(), HP - 10100);
    EXPECT_EQ(Enemy(1).HP(), HP);

    // The handler pushes the harm far below zero. It is held at 0, so it cannot heal; the callback
    // still hears the 0, but no harm event follows.
    Enemy().ValueCenter().AddValueHandle(RoleValueType::LastHarm, ValueHandleType::AddChange,
                                         [](Role&, float, float, std::span<const base::Variant>) { return -1e6f; });
    Battle::Harm(info, {enemies[0]});
    EXPECT_EQ(told, (std::vector<float>{10100, 0}));
    EXPECT_EQ(HitsOn(enemies[0]), 1) << "no harm, no event";
}

TEST_F(BattleTest, AHarmThatEndsOneTargetStillReachesTheNext) {
    // The target vanishes in the middle of its own harm event, while the list of targets is still
    // being worked through.
    Enemy(0).AddEvent(EventNotify::GetHarm, [](EventNotify, Role& role, const RoleEventParam*) { role.Destroy(); });
    const HarmInfo::Ptr info = Caster().CreatHarmInfo();
    info->harm = HP;
    // The first enemy is named twice: its second entry finds nobody and must neither count as a
    // hit nor keep the blow from the third entry.
    Battle::Harm(info, {enemies[0], enemies[0], enemies[1]});
    EXPECT_EQ(HitsOn(enemies[0]), 1);
    EXPECT_EQ(HitsOn(enemies[1]), 1);
    EXPECT_TRUE(Enemy(1).IsDead());
}

TEST_F(BattleTest, ACureReachesTheDead) {
    Strike(nullptr, Enemy(), HP);
    ASSERT_TRUE(Enemy().IsDead());
    // The empty entry is passed over, and the dead enemy rises from 0 to exactly 100.
    Battle::Cure(100, {nullptr, enemies[0]});
    EXPECT_EQ(Enemy().HP(), 100);
}

TEST_F(BattleTest, BlowsMoveOnlyThoseWhoMayBeMoved) {
    const auto reactsTo = [&](HitType type, std::optional<RoleStateValue> state = {}) {
        // A fresh monster for each call, destroyed afterwards, so no state or movement carries
        // over from one case to the next.
        Role& victim = AddMonster({10, 0, 0});
        if (state) victim.SetStateValue(*state, true);
        victim.Ele<RoleBattle>()->HurtBehaviour(type, 2, 0, Vec3::Right);
        const RoleBehaviour& now = victim.Behavior();
        const std::string name = now.IsState<HitBack>() ? "back" : now.IsState<HitUp>() ? "up" : "none";
        victim.Destroy();
        return name;
    };
    EXPECT_EQ(reactsTo(HitType::None), "none");
    EXPECT_EQ(reactsTo(HitType::Normal), "back");
    EXPECT_EQ(reactsTo(HitType::Hit_Fly), "up");
    // One that is Stuck is not thrown up but still pushed back, so this state weakens the blow
    // while the three below cancel it.
    EXPECT_EQ(reactsTo(HitType::Hit_Fly, RoleStateValue::Stuck), "back");
    for (const auto state : {RoleStateValue::BaTi, RoleStateValue::Static, RoleStateValue::Under_Control})
        EXPECT_EQ(reactsTo(HitType::Normal, state), "none");
}

TEST_F(BattleTest, TheStunnedFlinchWhereTheyStand) {
    for (Role* victim : {&Enemy(), &Caster()}) { // a monster, and the player
        const Vec3 place = victim->Position();
        // A Hit_Fly throws up a monster that is not stunned; here it may only change the
        // animation.
        const auto strike = [&] { victim->Ele<RoleBattle>()->HurtBehaviour(HitType::Hit_Fly, 2, 1, Vec3::Right); };
        victim->Behavior().Start<Daze>();
        strike();
        EXPECT_TRUE(victim->Animation().IsPlaying("shouji_xuanyun"));
        // The flinch is over by now, and the stun goes on with its own animation at the same
        // place.
        Step(1.1f);
        EXPECT_TRUE(victim->Animation().IsPlaying("xuanyun"));
        EXPECT_TRUE(IsAt(*victim, place, 0.01f));
        // With BaTi even the flinch is left out, so the stun animation is not interrupted.
        victim->SetStateValue(RoleStateValue::BaTi, true);
        strike();
        EXPECT_TRUE(victim->Animation().IsPlaying("xuanyun"));
    }
}

TEST_F(BattleTest, BuffsStackBySourceAndYieldByClass) {
    // Lasts one second. At 0.6 the caster's buff is renewed and that of the other source is added,
    // which makes 2 * 10. At 1.2 the first would have run out had it not been renewed, and at 1.8
    // both are past their end at 1.6.
    AddArmourBuff(1001, {1, 10});
    Put(1001, &Caster());
    Step(0.6f);
    Put(1001, &Caster());
    Put(1001, &Enemy(1));
    EXPECT_EQ(Armour(), 20);
    Step(0.6f);
    EXPECT_EQ(Armour(), 20) << "the first one has begun anew";
    Step(0.6f);
    EXPECT_EQ(Armour(), 0);

    AddArmourBuff(1002, {5, 100}, R"("classType": 4, "classPriority": 1)");
    AddArmourBuff(1003, {5, 300}, R"("classType": 4, "classPriority": 2)");
    // 1003 drives out 1002, which has the lower priority in the same class, and 1002 is then
    // refused when it comes again.
    for (const int id : {1002, 1003, 1002}) Put(id);
    EXPECT_EQ(Running(), std::vector{1003});

    BuffInfo stronger(1003);
    // Value 1, the amount of armour, becomes 450 for this one buff; the row keeps its 300.
    stronger.AddCorrectValue(1, 450);
    Buffs().TryAddBuff(stronger);
    // The stronger one replaces the running one: 450, not 300 + 450. Removing it must take back
    // the corrected amount, or some armour would be left over.
    EXPECT_EQ(Armour(), 450);
    Buffs().RemoveBuff(1003);
    EXPECT_EQ(Armour(), 0);
}

TEST_F(BattleTest, ABuffThatComesRightAfterAllWereClearedRunsOnce) {
    AddBuff(1001, "BuffHarmRound", {1, 3, 0.4f, 0, 1});
    AddArmourBuff(1002, {1, 10});
    Put(1002);
    // The armour has to go at once and not on the next step, since the same buff returns right
    // after.
    Buffs().ClearAllBuff();
    EXPECT_EQ(Armour(), 0);
    Put(1002);
    // One entry means that the cleared buff has left the list; otherwise both would be updated
    // from here on.
    EXPECT_EQ(Buffs().RunningBuff().size(), 1u);
    Step(0.5f);
    EXPECT_EQ(Armour(), 10);
}

TEST_F(BattleTest, ABadBuffRowCostsALineInTheLog) {
    AddBuff(1001, "BuffCure", {1, 0.5f});
    AddBuff(1002, "BuffCure", {});
    AddBuff(1003, "BuffCure", {1, 1, 1});
    AddBuff(1004, "SkillRush", {1});
    // Changed after the row was added, so that only the name of the script is wrong and not its
    // values.
    BuffLocalConfig::Instance().GetData(1003)->scriptType = {"BuffThatNobodyWrote"};
    for (int id = 1001; id <= 1004; ++id) {
        Put(id);
        // Taking the errors also empties the log, so each row has to bring its own line and
        // TearDown finds none left.
        EXPECT_NE(TakeErrors(), Names()) << id;
        // A step follows, so that a half-made buff would show itself when it is updated.
        Step(0.1f);
        EXPECT_EQ(Running(), std::vector<int>());
    }
}

TEST_F(BattleTest, AnAreaTellsWhoComesAndGoesBetweenItsTwoRadii) {
    std::string told;
    CheckTargetSphereArea area;
    area.CenterPos = {10, 0, 0};
    // One enters by the first radius and leaves by the second, so that whoever stands at the edge
    // does not come and go on each update. The distances tried are 3 (not in), 2.4 (enters), 4
    // (stays), 5 (leaves) and 0 (enters again).
    area.SetCheckRadius(2, 4);
    area.OnEnter = [&](const TargetList& targets) { told += "+" + std::to_string(targets.size()); };
    area.OnExit = [&](const TargetList& targets) { told += "-" + std::to_string(targets.size()); };
    const auto standAt = [&](float x) {
        Enemy().SetPosition({x, 0, 0});
        area.CheckInUpdate();
        return std::exchange(told, {});
    };
    EXPECT_EQ(standAt(7), "");
    EXPECT_EQ(standAt(7.6f), "+1");
    EXPECT_EQ(standAt(6), "");
    EXPECT_EQ(standAt(5), "-1");
    EXPECT_EQ(standAt(10), "+1");
    Enemy(1).SetPosition({10, 0, 1});
    // Destroyed while inside: the update tells of the second enemy coming but not of the first one
    // going. Close then reports the one who is left.
    Enemy().Destroy();
    area.CheckInUpdate();
    area.Close();
    EXPECT_EQ(told, "+1-1") << "the dead go without a word";
}

TEST_F(BattleTest, TheHeightOfAnAreaCountsForThoseWhoEnterIt) {
    CheckTargetSphereArea area;
    area.CenterPos = Enemy().Position();
    area.SetCheckRadius(1, 2);
    area.Height = 1;
    // The calls build on each other, as the area remembers who was inside at the last update.
    const auto isInside = [&](Vec3 place) {
        Enemy().SetPosition(area.CenterPos + place);
        area.CheckInUpdate();
        return area.InAreaTarget().size() == 1;
    };
    EXPECT_FALSE(isInside({0, 3, 0}));
    EXPECT_TRUE(isInside({0, 0.5f, 0}));
    // The height of 1 is tested on entering only, so a jump to 3 m does not put anyone out. Going
    // 9 m to the side does, since that is beyond the outer radius of 2.
    EXPECT_TRUE(isInside({0, 3, 0})) << "a jump";
    EXPECT_FALSE(isInside({9, 3, 0}));
}

TEST_F(BattleTest, AnAreaOfCollidersHoldsWhoeverTouchesOne) {
    CheckTargetColliderArea area;
    auto* box = engine::Node::Create("area")->Add<engine::BoxCollider>();
    box->SetSize({2, 2, 2});
    // The box reaches from z 1.5 to 3.5, so it holds the enemy at 2 but neither the caster at 0
    // nor the enemy at -2.
    area.SetArea(*box, {0, 1, 2.5f}, {});
    const auto inside = [&] {
        area.CheckInUpdate();
        // The list is read only after a step has followed the check, so that the colliders have
        // had time to meet or part.
        Step(0.1f);
        std::vector<Role*> roles;
        for (const auto& target : area.InAreaTarget()) roles.push_back(target->OwnerRole());
        return roles;
    };
    EXPECT_EQ(inside(), std::vector{&Enemy()});
    Enemy().SetPosition({10, 0, 0});
    EXPECT_EQ(inside(), std::vector<Role*>());
    area.Close();
}

TEST_F(BattleTest, AnAreaOfCollidersTakesBackWhoeverWasOutOfTheFightAndKeepsNoOldBody) {
    std::string told;
    CheckTargetColliderArea area;
    // A role may touch the box and still be refused. When it may fight again it has to be taken in
    // without having moved, so the touch must not be forgotten.
    area.Check = [](ITargetable& target) { return target.IsBattleTarget(); };
    area.OnEnter = [&](const TargetList& targets) { told += "+" + std::to_string(targets.size()); };
    area.OnExit = [&](const TargetList& targets) { told += "-" + std::to_string(targets.size()); };
    auto* box = engine::Node::Create("area")->Add<engine::BoxCollider>();
    box->SetSize({2, 2, 2});
    area.SetArea(*box, {0, 1, 2.5f}, {});
    const auto tells = [&](const std::function<void()>& act) {
        act();
        // Three rounds leave time for a change to be told, and would also show one that is told
        // twice.
        for (int i = 0; i < 3; ++i) {
            area.CheckInUpdate();
            Step(0.1f);
        }
        return std::exchange(told, {});
    };
    // The inner function copies the flag, because the parameter is gone by the time it is called.
    const auto sitOut = [&](bool out) { return [&, out] { Enemy().SetStateValue(RoleStateValue::IgnorFight, out); }; };
    EXPECT_EQ(tells(sitOut(true)), "");
    EXPECT_EQ(tells(sitOut(false)), "+1");
    EXPECT_EQ(tells(sitOut(true)), "-1");
    EXPECT_EQ(tells(sitOut(false)), "+1");
    EXPECT_EQ(tells([&] { Enemy().Body().SetActive(false); }), "-1");
    EXPECT_EQ(tells([&] { Enemy().Body().SetActive(true); }), "+1");
    // The old body leaves and the new one enters, though the role has not moved. If the old one
    // were kept, the count would be wrong from here on.
    EXPECT_EQ(tells([&] { Enemy().ChangeBody(OtherModel); }), "-1+1");
    // The body changes and the role goes away in the same moment: one leaving, and no entry for
    // the new body.
    EXPECT_EQ(tells([&] {
                  Enemy().ChangeBody(Model);
                  Enemy().SetPosition({10, 0, 0});
              }),
              "-1");
    area.Close();
}
