/*
 * Tests the life of a skill from the cast through its blow and cool-downs to its end, and the
 * choices around it: the next attack of a chain, the target, a rush, a rune in a slot. Rows are
 * written into the tables first, then roles are made, and Step moves the clock, so the times in
 * the tests are sums of the steps since the cast. Faulty rows have to show as errors without
 * blocking the caster. The last part defines a small skill script and runs it as a trial, to test
 * the base class that such scripts build on.
 */
#include "world/skills/RoleSkill.h"

#include "base/Random.h"
#include "base/Text.h"
#include "engine/core/Time.h"
#include "support/game/Trials.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleWeapon.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/skills/PlayerSkill.h"
#include "world/skills/RoleClientFuWen.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/skills/SkillLogicBasePro.h"

using base::Vec3;

namespace {

// Reach 3 and an angle of 90 decide who is hit in the tests that use this row.
const std::string Sector = R"("animationName": "attack", "attackRange": 3, "attackAngle": 90)";

class RoleSkillTest : public testing::Test, public Fight {
protected:
    void TearDown() override { EXPECT_EQ(TakeErrors(), Names()); }

    // The events are kept as bare numbers in the order they come; for a cast, the ID of the skill
    // goes into the second list as well.
    void Note(Role& role, std::initializer_list<EventNotify> types) {
        for (const EventNotify type : types)
            role.AddEvent(type, [this](EventNotify told, Role&, const RoleEventParam* param) {
                events.push_back(static_cast<int>(told));
                if (told == EventNotify::ActiveSkill) used.push_back(param->ObjectParam.As<RoleSkillInstance>()->ID());
            });
    }
    // The ID is the key of the table row, while the row text names its own id field; the two have
    // to agree, as the callers see to.
    static ClientFuWenData Rune(int id, const std::string& row) {
        AddToTable<SkillConfig>(R"({"fuWenData2": {")" + std::to_string(id) + R"(": {)" + row + "}}}");
        ClientFuWenData rune;
        rune.SetInfo({.uiSkillRuneID = static_cast<std::uint32_t>(id), .uiSkillRuneLevel = 1});
        return rune;
    }

    std::vector<int> events, used;
};

} // namespace

TEST_F(RoleSkillTest, ACastStrikesAheadAtItsFirePointAndThenCoolsDown) {
    AddSkill(301, "SkillAreaAttack", Sector, R"("targetType": 3, "coolDownTime": 5, "publicCoolDownTime": 1)");
    Role& player = SpawnPlayer({}, {.attack = 1000});
    Role& ahead = SpawnMonster({0, 0, 2}, {.hp = 5000, .armor = 1000});
    Role& behind = SpawnMonster({0, 0, -2}, {.hp = 5000, .armor = 1000});
    RoleSkill& skills = *player.Skill();
    skills.AddSpecialSkill(301);
    Step(0.1f);
    Note(player,
         {EventNotify::ActiveSkill, EventNotify::EndSkill, EventNotify::EndSpellAni, EventNotify::SkillStartCoolDown});

    ASSERT_TRUE(skills.UseSkillByID(301, {}));
    // The exchange empties the list, so the comparison further down holds just what comes after
    // the cast.
    EXPECT_EQ(std::exchange(events, {}), (std::vector{9, 12}));
    // With the next random draws fixed, the blow takes exactly 500.
    base::Random::SetNext({0.5, 0.5});
    // The blow falls between 0.36 and 0.5 seconds after the cast. The monster behind stands within
    // reach but outside the angle.
    Step(0.36f);
    EXPECT_EQ(ahead.HP(), 5000);
    Step(0.14f);
    EXPECT_EQ(ahead.HP(), 4500);
    EXPECT_EQ(behind.HP(), 5000);
    EXPECT_FALSE(skills.UseSkillByID(301, {}));
    EXPECT_FALSE(skills.IsSkillAvalible());

    // Four seconds after the cast the public cool-down of 1 second is over and the skill's own of
    // 5 has 1 left. The last step takes the clock to 5.04, and the skill can be cast again.
    Step(3.5f);
    // The order of the two remaining events is left open.
    std::ranges::sort(events);
    EXPECT_EQ(events, (std::vector{10, 11}));
    EXPECT_TRUE(skills.IsSkillAvalible()) << "the public cool-down is over";
    EXPECT_FALSE(skills.UseSkillByID(301, {}));
    EXPECT_NEAR(skills.GetSkillInstance(301)->LeftCoolDownTime(), 1, 0.03f);
    Step(1.04f);
    EXPECT_TRUE(skills.UseSkillByID(301, {}));
}

TEST_F(RoleSkillTest, ABadRowCostsOneUseAndALineInTheLog) {
    AddSkill(1, "SkillAreaAttack", Sector);
    AddSkill(2, "SkillAreaAttack", R"("class": "SkillRushData")");
    AddSkill(3, "BuffDaze", R"("class": "SkillAreaAttackData")");
    AddSkill(4, "SkillMultipleStageAttack", R"("animationName": ["attack"])");
    AddSkill(5, "SKillMultipleAttack",
             R"("animationName": "attack", "attackTime": [0.2], "attackRange": [3], "attackAngle": [90])");
    AddSkill(6, "SkillAreaAttack", Sector);
    // The script is replaced in the finished row by a name that has no script. Rows 2 and 3 pair a
    // script with data of another kind, and 4 and 5 have lists of unequal length.
    SkillConfig::Instance().GetData(1)->scriptType = {"SkillThatNobodyWrote"};
    LineUp(false, {{0, 0, 2}});
    Step(0.1f);
    Remember();
    const std::string told[] = {"skill 1", "skill 2", "skill 3", "effectID is shorter than animationName (0 and 1)",
                                "hitTypeTemp is shorter than attackTime (0 and 1)"};
    for (int id = 1; id <= 5; ++id) {
        SCOPED_TRACE(id);
        // The result is not checked; what counts is that the skill is over within half a second
        // and has left its error.
        Use(Caster(), id, &Enemy());
        Step(0.5f);
        EXPECT_FALSE(IsUsing(Caster(), id));
        EXPECT_NE(base::Join(TakeErrors(), "\n").find(told[id - 1]), std::string::npos);
        Step(1);
        // Taking the errors above emptied the log, so whatever a second of further frames adds
        // would show here.
        EXPECT_EQ(TakeErrors(), Names()) << "once, not in every frame";
        EXPECT_EQ(LeftBehind(), Names());
    }
    // After five failures the caster must still be able to use a good skill and hit with it.
    EXPECT_TRUE(Use(Caster(), 6, &Enemy()));
    Step(1);
    EXPECT_EQ(HitsOn(enemies[0]), 1);
}

TEST_F(RoleSkillTest, AMissingListOfARowIsNamed) {
    // Each pair holds the expected message and a row that lacks one list: the first and last leave
    // it out by a count of 0 in Stages, the middle two give an empty one.
    const std::string rows[][2] = {{"hitType: index 0", Stages(1, 0, R"("attackRange": [3], "attackAngle": [90])")},
                                   {"attackRange: index 0", Stages(1, 1, R"("attackRange": [])")},
                                   {"attackAngle: index 0", Stages(1, 1, R"("attackAngle": [])")},
                                   {"animationName: index 0", Stages(0, 1)}};
    LineUp(false, {{0, 0, 2}});
    Step(0.1f);
    int id = 0;
    for (const auto& [told, row] : rows) {
        AddSkill(++id, "SkillNormalOnceAttack", row);
        Use(Caster(), id, &Enemy());
        Step(1.5f);
        EXPECT_NE(base::Join(TakeErrors(), "\n").find(told), std::string::npos) << told;
    }
}

TEST_F(RoleSkillTest, AttacksFollowEachOtherUntilThePlayerRests) {
    for (const int id : {101, 102, 103}) AddSkill(id, "SkillAreaAttack", Sector, R"("isNormalAttack": true)");
    Role& player = SpawnPlayer({}, {.attacks = {101, 102, 103}});
    AddMonster({0, 0, 2});
    Note(player, {EventNotify::ActiveSkill});
    // Returns whether the attack was accepted after waiting; the refused one starts nothing and
    // doesn't move the chain on.
    const auto attackAfter = [&](float seconds) {
        Step(seconds);
        return player.Skill()->TryAttack({});
    };
    EXPECT_TRUE(attackAfter(0.1f));
    EXPECT_FALSE(attackAfter(0.3f)) << "the blow has not fallen yet";
    EXPECT_TRUE(attackAfter(0.4f));
    EXPECT_TRUE(attackAfter(1.5f));
    EXPECT_TRUE(attackAfter(0.7f));
    EXPECT_TRUE(attackAfter(2));
    // The chain goes 101, 102, 103 and begins again. A wait of 1.5 seconds still led from 102 to
    // 103, but after 2 seconds of rest the last attack is 101 once more, not 102.
    EXPECT_EQ(used, (std::vector{101, 102, 103, 101, 101}));
}

TEST_F(RoleSkillTest, TheFirstAttackRushesAtAnEnemyOutOfReach) {
    AddSkill(101, "SkillAreaAttack", Sector, R"("isNormalAttack": true)");
    AddSkill(110, "SkillRush", R"("animationName": "run", "rushSpeed": 20)");
    Role& player = SpawnPlayer({}, {.attacks = {101}, .row = R"("RushSkillID": 110)"});
    const base::Ref<Role> enemy = &AddMonster({9, 0, 0});
    Step(0.1f);
    EXPECT_TRUE(player.Skill()->TryAttack({}));
    EXPECT_TRUE(StepUntil([&] { return HitsOn(enemy) == 1; }, 2));
    // The monster stands 9 away and the blow reaches 3, so the rush has to bring him near: he ends
    // about 3.2 short of it, still close enough to hit.
    EXPECT_NEAR(player.Position().x, 5.8f, 0.1f);
}

TEST_F(RoleSkillTest, ChoosesWhatLiesAheadBeforeWhatIsCloser) {
    LineUp(true, {{0, 0, 6}, {0, 0, -2}, {30, 0, 0}});
    const RoleSkill& skills = *Caster().Skill();
    // Within 8, the enemy ahead at 6 goes before the one behind at 2. With the last flag set, the
    // closer one is taken.
    EXPECT_EQ(skills.Findtarget(8, Vec3::Forward, false, false), &Enemy(0));
    EXPECT_EQ(skills.Findtarget(8, Vec3::Forward, false, true), &Enemy(1));
    // To the right there is just the enemy at 30, out of range, so the choice falls back on the
    // one behind. The first flag forbids that, and nobody is found.
    EXPECT_EQ(skills.Findtarget(8, Vec3::Right, false, false), &Enemy(1));
    EXPECT_EQ(skills.Findtarget(8, Vec3::Right, true, false), nullptr);
}

TEST_F(RoleSkillTest, ARuneTakesOverTheSlotAndItsCoolDownUntilTheMapIsLeft) {
    for (const int id : {201, 202, 250}) AddSkill(id, "SkillAreaAttack", Sector, R"("coolDownTime": 4)");
    const ClientFuWenData rune = Rune(
        7, R"("id": 7, "useType": 1, "cost": 60, "weaponType": 1, "skillIndex": 2, "skillID": 250, "NewSkillID": 70)");
    MainPlayer& player = SpawnPlayer({}, {.skills = {201, 202}});
    RoleSkill& skills = *player.Skill();
    ASSERT_EQ(skills.NormalSkills(), (std::vector{201, 202}));
    auto& runes = *player.Ele<RoleClientFuWen>();
    const int weapon = player.Weapons().WeaponType();
    runes.AddRuneData(weapon, 1, rune);
    std::vector<const ClientLogic::SkillInfo*> offered;
    EXPECT_EQ(runes.RandomRunePos(offered), 1);
    EXPECT_EQ(offered.size(), 1u);
    // The cool-down of 4 seconds starts on 202 and runs for 1, so that 3 are left when the rune
    // puts 250 in its place.
    skills.GetSkillInstance(202)->StartCoolDown();
    Step(1);

    // The cost is 60, so 59 is too little. The store is cut off at 100, an unknown skill number
    // costs nothing, and a use empties the store instead of leaving 40.
    runes.UpdateEnergy(59);
    EXPECT_FALSE(runes.UseFuWen(70));
    runes.UpdateEnergy(1000);
    EXPECT_EQ(runes.Energy(), 100);
    EXPECT_FALSE(runes.UseFuWen(71));
    ASSERT_TRUE(runes.UseFuWen(70));
    EXPECT_EQ(runes.Energy(), 0);
    EXPECT_EQ(skills.NormalSkills(), (std::vector{201, 250}));
    // Index 4 is the button of the second skill; an index below the range gives 0.
    EXPECT_EQ(skills.GetCurrentSkillIDByIndex(4), 250);
    EXPECT_EQ(skills.GetCurrentSkillIDByIndex(-1), 0);
    EXPECT_NEAR(skills.GetSkillLeftCDByIndex(4), 3, 0.03f);

    LeaveMap();
    EnterMap();
    // The new role has his old skills again, and the cool-down that was running did not come
    // along.
    RoleSkill& anew = *SpawnPlayer().Skill();
    EXPECT_EQ(anew.NormalSkills(), (std::vector{201, 202}));
    EXPECT_FALSE(anew.ContainsSkill(250));
    EXPECT_EQ(anew.GetSkillLeftCDByIndex(4), 0);
}

TEST_F(RoleSkillTest, ACommonSkillGoesWhenItIsUsedAndStillRunsToItsEnd) {
    AddSkill(260, "SkillAreaAttack", Sector);
    const ClientFuWenData rune = Rune(8, R"("id": 8, "skillID": 260, "NewSkillID": 80)");
    LineUp(true, {{0, 0, 2}});
    auto& runes = *Caster().Ele<RoleClientFuWen>();
    runes.AddRuneData(0, 0, rune);
    ASSERT_TRUE(runes.UseFuWen(80));
    ASSERT_TRUE(Caster().Skill()->UseSkillByID(260, {}));
    // The loan ends at the cast itself, while the skill it lent is still running; the blow and the
    // end of the cast must come all the same.
    EXPECT_EQ(Caster().Ele<PlayerSkill>()->CommonSkill(), 0);
    Step(1.2f);
    EXPECT_EQ(HitsOn(enemies[0]), 1);
    EXPECT_TRUE(Caster().AI().IsFree());
}

TEST_F(RoleSkillTest, ShowingARoleAgainDoesNotLeaveItsSkillsForbidden) {
    AddSkill(301, "SkillAreaAttack", Sector, R"("publicCoolDownTime": 3)");
    LineUp(false, {{0, 0, 2}});
    Use(Caster(), 301, &Enemy());
    Step(1.2f);
    EXPECT_FALSE(Caster().Skill()->IsSkillAvalible());
    // Hiding and showing falls into the public cool-down of 3 seconds. At 3.2 seconds the lock
    // must be gone, even though the role was hidden in between.
    Caster().SetRender(false);
    Caster().SetRender(true);
    Step(2);
    EXPECT_TRUE(Caster().Skill()->IsSkillAvalible());
}

TEST(SkillAttObjectTest, ReadsItsLayoutAndZeroOutsideOfIt) {
    SkillAttObject values;
    // The first five values are harm factors, so index 5 gives 0 although a 7 stands there. The
    // tenth packs two numbers: 120003 is 120 thousands and a rest of 3. The second addition lies
    // past the end of the list and reads as 0.
    values.SetValue({0.5f, 2, 0, 0, 0, 7, 0, 0, 0, 120'003});
    EXPECT_EQ(values.GetHarmPecent(1), 2);
    EXPECT_EQ(values.GetHarmPecent(5), 0);
    EXPECT_EQ(values.GetHarmPecent(-1), 0);
    EXPECT_EQ(values.GetAddition(0).skillValue, 120);
    EXPECT_EQ(values.GetAddition(0).skilladd, 3);
    EXPECT_EQ(values.GetAddition(1).skillValue, 0);
}

namespace {

/// Winds up, walks after its target through a second cast, and strikes in the third.
class Whirl : public SkillLogicBasePro {
    void Active() override {
        SkillLogicBasePro::Active();
        ValueChanger.SetStateValue(RoleStateValue::BaTi, true);
        // Each stage names the method that follows it, so Active leads to Spin and Spin to Strike;
        // the last stage has no successor.
        NextStage(0).AtTarget().Then(&Whirl::Spin).Start();
    }
    void Spin() {
        OpenMove(1, 5, 720);
        // This goes on by itself every 0.3 seconds, independent of the stage, until Strike clears
        // the timers.
        Every(0.3f, [this] { Hit(); });
        NextStage(1).Then(&Whirl::Strike).Start();
    }
    void Strike() {
        CloseMove();
        // Without this the blows of the spin would go on during the last stage and add to the
        // number of hits.
        TimerCollection.CleanAllTimer();
        LastStage(2).AutoAll().OnFire(&Whirl::Hit).Start();
    }
    void Hit() {
        // The row has one hit entry, so the spin and the final blow share index 0 for both the
        // sector and the harm.
        for (const auto& enemy : EnemiesInSector(0)) enemy->Hurt(*CreatSkillHarmInfo(0));
    }
};

} // namespace

// The three stages of the row match the stage numbers 0 to 2 used by the script. Its one enemy
// stands 5.5 ahead, and the caster has to end at 4.2, moved there by the spin. The 3 hits count
// the spin and the final blow together. The script is registered in prepare because the row refers
// to it by name.
TRIALS(SkillBases, SkillCase{.script = "Test.Whirl",
                             .row = Fight::Stages(3, 1, R"("class": "SkillLogicBaseData")"),
                             .enemies = {{0, 0, 5.5f}},
                             .prepare = [](Fight&) { RegisterSkill<Whirl>("Test.Whirl"); },
                             .hits = {3},
                             .takes = 3,
                             .endsAt = {{0, 0, 4.2f}}});
