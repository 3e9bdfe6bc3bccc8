/*
 * Lets skills call, convert and raise roles, or deal with dead ones, and checks the state in which
 * they leave them. The fixture is itself the fight: a test writes the table rows it needs, places
 * the parties, has the caster use a skill and steps the clock until the result is due. Models
 * marked late add an order of their own, since such a role lives and takes its values before it is
 * rendered. The last tests do without skills and look at how monsters land, how large they are and
 * when they stay in the air.
 */
#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "support/game/Fight.h"
#include "world/ai/BaseAI.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/level/MobSpawnTrigger.h"
#include "world/magic/MagicObjectConfig.h"
#include "world/magic/MagicObjectManager.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/SkillAttObject.h"

#include <gtest/gtest.h>
#include <regex>

// What becomes of those who are called, and of the dead.

namespace {

using base::Ref;
using base::Vec3;

class SummonsTest : public testing::Test, public Fight {
protected:
    // The JSON rows below repeat these numbers as plain text (701, 501, 9200), so a change here
    // has to be made there as well.
    enum { ID = 301, Blow = 300, Buff = 900, Summon = 701, Prop = 501, LateModel = 9200 };

    // The fixed numbers fill the front of attValue, so what is passed in always begins behind
    // them. A skill's own values are thus given as "2, 0.5" without counting places.
    static std::string OwnValues(const std::string& values) {
        return R"("attValue": [1, 2, 3, 1, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, )" + values + "]";
    }
    /// One that is weak by itself. With a model of its own it isn't shown until that is delivered.
    void AddSummon(int id = Summon, int model = Model) {
        // The shared Model is left alone here; a different one is registered as late and stays
        // away until a test calls assets.Deliver with its number.
        if (model != Model) AddModel(model, TestAssets::Late);
        // 50 health and 7 attack are what the role has if nobody lends it anything, which is how a
        // test tells lent values from its own.
        AddRoleRow({.hp = 50, .attack = 7, .skills = {Blow}, .row = R"("mModel": )" + std::to_string(model)}, id);
    }
    // Asks the role manager anew at each call, so a result is a snapshot. References that have
    // become null are dropped along with the dead, hence callers may use front() as soon as the
    // list isn't empty.
    std::vector<Ref<Role>> Living(int row = Summon) {
        auto roles = Man::Roles()->FindRolesByStaticID(row);
        std::erase_if(roles, [](const auto& role) { return !role || role->IsDead(); });
        return roles;
    }
    // AddSummon names Blow in the row it writes, so the skill has to exist before a test begins.
    void SetUp() override { AddSkill(Blow, "SkillNormalMAttack", Stages(1, 1)); }
    // An error logged on the way fails the test even if its own expectations hold.
    void TearDown() override { EXPECT_EQ(TakeErrors(), std::vector<std::string>()); }
};

} // namespace

// Each script runs twice, with a model that is there and with one that comes late, and the same
// values are expected of both.
TEST_F(SummonsTest, WhatIsLentHoldsAlsoWhenTheModelComesLate) {
    struct Case {
        const char* script;
        std::string row;
        float attack, health;
        float buffed = 0; // of the attack, for half a second
    };
    // OwnValues gives each of these skills 2 and 0.5. The halves of Attack and HP go with the 0.5.
    // The last script takes 0.5 as the health itself and leaves the attack at the 7 of the row,
    // while the first is expected to give the full Attack and HP.
    const Case cases[] = {
        {"SkillJuLongHaoJiao", R"("callCount": 2, "dragonID": 701, "dragonLifetime": 5, "attackRange": [5])", Attack,
         HP},
        {"SkillSiWangQiShi", R"("totalTime": 5, "fireTime": 0.1, "monsterNums": 4, "monsterId": 701, "distance": 4,
            "delayTime": 0.1, "buffID": 900)",
         Attack / 2, HP / 2, 500},
        {"SkillWangZheShiJieSiShen", R"("roleID": 701, "roleRadius": 0.5, "roleNum": 2, "fireTime": 0.1,
            "distance": 4, "buffID": 900)",
         Attack / 2, HP / 2, 500},
        {"SkillBingJingYongCu", R"("monsterID": 701, "distance": 1, "totalTime": 1, "intervalTime": 0.5)", 7, 0.5f},
    };
    // Adds 500 for half a second, the same 500 that two of the cases expect as buffed.
    AddBuff(Buff, "BuffAttChangeOnce", {0.5f, 500}, R"("reserveValueArry": [2])");
    LineUp(false, {{0, 0, 18}});
    // Both counters are declared once for the two passes and rise before they are used, so the
    // eight runs have summons 702 to 709 and skills 302 to 309. No run finds a row, a model or a
    // role left by another.
    for (int id = ID, summon = Summon; const bool isLate : {false, true}) {
        for (const Case& each : cases) {
            SCOPED_TRACE(std::string(each.script) + (isLate ? ", late" : ""));
            ++summon;
            AddSummon(summon, isLate ? LateModel + summon : Model);
            // Puts the number of this run in place of 701, wherever that appears. A row must
            // therefore not contain these three digits in any other sense.
            const std::string row = std::regex_replace(each.row, std::regex("701"), std::to_string(summon));
            AddSkill(++id, each.script, Stages(1, 1, row), OwnValues("2, 0.5"));
            ASSERT_TRUE(Use(Caster(), id, &Enemy()));
            ASSERT_TRUE(StepUntil([&] { return !Living(summon).empty(); }, 3));
            const Ref<Role> role = Living(summon).front();
            // Living but not yet rendered is the state in which the values are lent to a late one;
            // they have to outlast the delivery below.
            EXPECT_EQ(role->IsRender(), !isLate);
            if (isLate) assets.Deliver(LateModel + summon);
            ASSERT_TRUE(StepUntil([&] { return role->IsRender(); }, 1));
            const RoleAttribute& attributes = role->Attribute();
            // Read as soon as the role is rendered, while the buff still runs: the second case
            // expects Attack / 2 + 500 here and Attack / 2 after the 0.6 s below.
            EXPECT_EQ(attributes.GetAttrByIndex(EnumComAttr_ATTACK), each.attack + each.buffed);
            EXPECT_EQ(role->HP(), each.health);
            // The maximum has to be lent together with the health. With 0.5 health out of the
            // row's 50 this would be 0.01.
            EXPECT_EQ(role->HPPecent(), 1);
            Step(0.6f);
            EXPECT_EQ(attributes.GetAttrByIndex(EnumComAttr_ATTACK), each.attack);
            // The skill is stopped before the summons are destroyed, as it might otherwise call
            // more of them into the next run.
            Caster().Skill()->StopAllSkill();
            for (const auto& other : Living(summon)) other->Destroy();
            Step(1);
        }
    }
}

TEST_F(SummonsTest, LateSummonsFightWithTheSkillOfTheirCaller) {
    AddSummon(Summon, LateModel);
    LineUp(false, {{0, 0, 18}});
    AddSkill(ID, "SkillJuLongHaoJiao", Stages(1, 1, R"("callCount": 1, "dragonID": 701, "dragonLifetime": 5,
        "attackRange": [5])"),
             OwnValues("0"));
    ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
    ASSERT_TRUE(StepUntil([&] { return !Living().empty(); }, 2));
    // The summon is already alive at this point, so its skill has to be set up rightly although
    // the model was missing when it was called.
    assets.Deliver(LateModel);
    ASSERT_TRUE(StepUntil([&] { return Living().front()->IsRender(); }, 1));
    const std::vector<float> values = base::Deref(Living().front()->Skill()->GetSkillAtt(Blow)).Values();
    // The caller's attValue begins with 1, 2, 3, so a plain copy of it wouldn't pass.
    EXPECT_EQ(std::vector(values.begin(), values.begin() + 3), (std::vector<float>{1, 3, 3}));
}

TEST_F(SummonsTest, AConvertIsTheStrongerForEachEnemyAlsoWhenItsModelComesLate) {
    // Written out instead of using AddSummon, because the result is reckoned from 1000 health;
    // 9200 is LateModel.
    AddRoleRow({.hp = 1000, .row = R"("mModel": 9200)"}, Summon);
    AddModel(LateModel, TestAssets::Late);
    AddScript<MagicObjectConfig>(Prop, "MagicTraceBullet",
                                 R"("lifeTime": 2, "speed": 20, "angleRotateScale": 100, "bulletEffectID": 9101)");
    AddSkill(ID, "SkillVehicleAreaConvert", Stages(1, 1, R"("bulletID": 501, "callMonsterID": 701)"), OwnValues("0.1"));
    LineUp(false, {{0, 0, 2}, {8, 0, 1}, {8, 0, -1}});
    // Has to be set before the skill is used. The point lies between the two enemies at x = 8, a
    // metre from each.
    Caster().Data().CurrentSkillTargetPoint = {8, 0, 0};
    ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
    ASSERT_TRUE(StepUntil([&] { return !Living().empty(); }, 3));
    assets.Deliver(LateModel);
    ASSERT_TRUE(StepUntil([&] { return Living().front()->IsRender(); }, 1));
    // The row's 1000 and the skill's 0.1 make 1000 * 1.1 = 1100.
    EXPECT_NEAR(Living().front()->HP(), 1100, 1);
}

TEST_F(SummonsTest, CrystalsGoOffOneAfterTheOther) {
    AddRoleRow({.hp = 1}, Summon);
    // The second of the own values, 50, becomes the health of a crystal in place of the 1 in its
    // row.
    AddSkill(ID, "SkillBingJingYongCu", Stages(1, 1, R"("monsterID": 701, "distance": 1, "explodeRadius": 3,
        "harmRadius": 4, "totalTime": 2, "intervalTime": 0.2, "delayTime": 0.3)"),
             OwnValues("30, 50"));
    LineUp(false, {{0, 0, 18}});
    ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
    for (std::size_t count = 1; count <= 3; ++count) {
        ASSERT_TRUE(StepUntil([&] { return Living().size() == count; }, 3));
        EXPECT_EQ(Living().back()->HP(), 50);
        // Two metres are more than the row's distance of 1, and they set the crystals apart for
        // the chain below.
        Caster().SetPosition(Caster().Position() + Vec3{0, 0, 2});
    }
    // Without this a fourth crystal could come up while the others are being counted.
    Caster().Skill()->StopAllSkill();
    Living().front()->Die();
    // Neighbours are about 2 m apart, within the explodeRadius of 3, but the first and the third
    // are about 4 m apart. One crystal thus sets off the next, and as a step of 0.32 s is just
    // over the delayTime of 0.3, the count goes 2, 1, 0.
    for (const std::size_t left : {2u, 1u, 0u}) {
        EXPECT_EQ(Living().size(), left);
        Step(0.32f);
    }
}

TEST_F(SummonsTest, CorpsesAreNoMonsters) {
    AddSummon();
    LineUp(false, {{0, 0, 8}});
    // The corpse has the very row that the skill calls, and it must not be taken for a monster
    // that is already there. Living() leaves it out, so the one counted below is newly called.
    Role& corpse = *Man::Roles()->CreatRole(Summon, {3, 0, 0}, {}, true);
    corpse.Die();
    AddSkill(ID, "SkillMonsterZhaoHuan", Stages(1, 1, R"("callID": 701, "callPos": [{"_x": 5}], "callAngle": [{}])"));
    ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
    EXPECT_TRUE(StepUntil([&] { return Living().size() == 1; }, 1));
}

TEST_F(SummonsTest, NobodyEatsACorpse) {
    AddSummon();
    LineUp(false, {{0, 0, 8}});
    // Names the row of the corpse as a mob of the trigger, so the corpse is what a search by that
    // row would find.
    engine::Node::Create("trigger")->Add<MobSpawnTrigger>()->MobRoles.emplace_back().RoleStaticID = Summon;
    Man::Roles()->CreatRole(Summon, {3, 0, 0}, {}, true)->Die();
    AddScript<MagicObjectConfig>(Prop, "MagicTraceObject", R"("lifeTime": 2, "speed": 1, "objectEffectID": 9101)");
    AddSkill(ID, "SkillShiHun", Stages(1, 1, R"("magicObjID": 501, "percent": 2, "triggerIDs": [0])"));
    ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
    Step(0.6f);
    // A magic object in flight would mean that the skill had taken the corpse for its prey.
    EXPECT_EQ(Man::Magic()->Count(), 0);
}

TEST_F(SummonsTest, ADeadBossDoesNotStandUpForHisScene) {
    enum { Boss = 702, Dragon = 703 };
    LineUp(false, {{0, 0, 8}});
    for (const int id : {Boss, Dragon}) Man::Roles()->CreatRole(AddRoleRow({}, id), {5, 0, 5}, {}, true);
    AddSkill(ID, "SkillSWLZShengMingZhiXi", Stages(2, 0, R"("skillDelay": 0.2, "dragonID": 703, "bossID": 702)"));
    // Fetched while he is still alive and kept, so the checks below don't depend on finding a dead
    // role by its number.
    const Ref<Role> boss = Man::Roles()->FindRoleByStaticID(Boss);
    boss->Die();
    ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
    // Looks once before the skillDelay of 0.2 s is over and, after the next step, once behind it
    // at 0.4 s. The scene must not replace his death at either time, and the skill has to end by
    // itself.
    Step(0.1f);
    EXPECT_TRUE(boss->Animation().IsPlaying("die"));
    Step(0.3f);
    EXPECT_TRUE(boss->Animation().IsPlaying("die"));
    EXPECT_FALSE(IsUsing(Caster(), ID));
}

TEST_F(SummonsTest, LateBulletsFlyAheadWhenTheirTargetIsDead) {
    AddScript<MagicObjectConfig>(Prop, "MagicTraceBullet",
                                 R"("lifeTime": 2, "speed": 20, "angleRotateScale": 100, "bulletEffectID": 9101)");
    AddSkill(ID, "SkillFireBulletMultiple", Stages(1, 1, R"("fireBulletTime": [0.5], "firePointType": [0],
        "posOffset": [[0, 1, 0]], "fireAngleOffset": [0], "fireBulletID": [501])"));
    LineUp(false, {{0, 0, 2}});
    ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
    Step(0.3f);
    // The shot is due at 0.5 s, so at 0.3 s the target dies before there is a bullet.
    Enemy().Die();
    EXPECT_TRUE(StepUntil(
        [] {
            // The bullet is found by its effect, which is null until it has been fired. The enemy
            // stood at z = 2, so beyond 4 the bullet has flown past that place and not stopped
            // there.
            const EffectObject* bullet = Man::Effect()->GetEffectByID(LoopingEffect);
            return bullet && bullet->Trans()->Position().z > 4;
        },
        2));
}

TEST_F(SummonsTest, WhoIsToBeRaisedLiesUntilThen) {
    AddSkill(ID, "SkillFuHuo", Stages(1, 1, R"("radius": 8, "HPper": 0.5, "delayTime": 4, "attackRange": [3])"));
    for (const bool casterDies : {false, true}) {
        LineUp(false, {{0, 0, 18}});
        // Held by a Ref and not by a plain reference, since the corpse may be removed during the
        // test and the Ref then turns null.
        const Ref<Role> friendOfHis = &AddMonster({-5, 0, 0});
        friendOfHis->Die();
        ASSERT_TRUE(Use(Caster(), ID, nullptr));
        Step(3.5f);
        // Half a second before the delay of 4 s is over he must still lie there, neither removed
        // nor raised.
        ASSERT_TRUE(friendOfHis && friendOfHis->IsDead());
        if (casterDies) Caster().Die();
        Step(1.2f);
        EXPECT_EQ(friendOfHis && !friendOfHis->IsDead(), !casterDies);
        // By 4.7 s a corpse whose healer has died is expected to be gone altogether, not just left
        // lying.
        if (casterDies) EXPECT_FALSE(friendOfHis);
    }
}

TEST_F(SummonsTest, TheDeadAreRaisedInTimeAlsoAfterTheirHealerHasDied) {
    AddSkill(ID, "SkillFuHuo", Stages(1, 1, R"("radius": 8, "HPper": 0.5, "delayTime": 1, "attackRange": [3])"));
    LineUp(false, {{0, 0, 18}});
    const Ref<Role> friendOfHis = &AddMonster({-5, 0, 0});
    friendOfHis->Die();
    ASSERT_TRUE(Use(Caster(), ID, nullptr));
    Step(0.6f);
    // 0.4 s remain of the delay. Unlike in the test above, where the wait is 4 s, the healer's
    // death isn't expected to undo the raising.
    Caster().Die();
    Step(1);
    EXPECT_TRUE(friendOfHis && !friendOfHis->IsDead());
}

TEST_F(SummonsTest, WhoeverHasLandedWhereAnotherIsShownLeavesHim) {
    SpawnPlayer({0, 0, -15});
    struct Case {
        float first, second; // heights
    };
    // The second comes down on the first, the first on the second, or both come down together, 0.3
    // m apart to the side.
    for (const Case& each : {Case{0, 2}, Case{2, 0}, Case{2, 2}}) {
        SCOPED_TRACE(std::to_string(each.first) + ", " + std::to_string(each.second));
        Role &one = AddMonster({5, each.first, 0}), &other = AddMonster({5.3f, each.second, 0});
        Step(1);
        // The distance counts height too, so one standing on the other could pass here; the check
        // of both heights rules that out.
        EXPECT_GT(base::Distance(one.Position(), other.Position()), 2 * Radius);
        for (Role* role : {&one, &other}) {
            EXPECT_NEAR(role->Position().y, 0, 0.05f);
            role->Destroy();
        }
    }
}

TEST_F(SummonsTest, ABossIsAsWideAsItLooks) {
    SpawnPlayer({0, 0, -9});
    for (const float scale : {1.f, 4.f}) {
        // The first boss isn't removed, so the distance grows with the scale: they stand at 9 and
        // 36 and don't touch.
        const Role& boss = AddMonster({0, 0, 9 * scale}, R"("Scale": )" + std::to_string(scale));
        EXPECT_FLOAT_EQ(boss.GetTargetRadius(), Radius * scale);
        EXPECT_FLOAT_EQ(boss.Body().BodyHeight(), Height * scale);
    }
}

TEST_F(SummonsTest, FliersStayUpUntilTheirWillIsAnother) {
    SpawnPlayer({0, 0, -15});
    AddScript<AIConfigX>(6, "AIFlyMonster", R"("flyidleAction": "run")");
    AddScript<AIConfigX>(7, "AIFlyThenDie", R"("flyAction": "run", "speed": 0, "distance": 9)");
    AddScript<AIConfigX>(8, "AINPCRelax", R"("clipName": "run")");
    AddScript<AIConfigX>(9, "AISkyStandShooter", R"("findTargetDis": 1)");
    // These three wills keep a role in the air. Rule 8 is the one that brings it down and is used
    // for that below.
    for (const int will : {6, 7, 9}) {
        SCOPED_TRACE(will);
        const std::string row = R"("AIRule": )" + std::to_string(will);
        const Ref<Role> dies = &AddMonster({5, 6, 0}, row), lives = &AddMonster({-5, 6, 0}, row);
        EXPECT_EQ(dies->Position().y, 6);
        Step(0.1f);
        dies->Die();
        // Changes from one flying will to another (6 to 7, the others to 6), which must not make
        // him drop in between.
        lives->AI().Play(will == 6 ? 7 : 6);
        Step(0.3f);
        ASSERT_TRUE(dies);
        EXPECT_EQ(dies->Position().y, 6);
        EXPECT_EQ(lives->Position().y, 6);
        // He has to be on the ground after 0.1 s. Falling from rest would take him down only about
        // 5 cm in that time, so he is set down and doesn't fall the 6 m.
        lives->AI().Play(8);
        Step(0.1f);
        EXPECT_NEAR(lives->Position().y, 0, 0.05f);
        lives->Destroy();
        dies->Destroy();
    }
    Role& lifted = AddMonster({0, 3, 0});
    // No step has been made since he was added: without a flying will he is put on the ground
    // while being placed.
    EXPECT_NEAR(lifted.Position().y, 0, 0.05f) << "at once";
    lifted.Motion().SetUseGravity(false);
    lifted.SetPosition({0, 4, 0});
    Step(0.1f);
    lifted.Motion().SetUseGravity(true);
    Step(0.1f);
    // Being set down belongs to his arrival. Gravity that is turned off and on again later doesn't
    // repeat it.
    EXPECT_EQ(lifted.Position().y, 4) << "once";
}
