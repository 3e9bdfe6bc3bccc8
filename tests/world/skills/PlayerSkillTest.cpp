/*
 * Tests which skills, levels and strengths a player has while his weapon, his body, his runes and
 * the server's reports change. The server speaks of skills by its own numbers: a slot message says
 * which of them lies in a slot, and the list sent by Learn gives their levels. The client's skills
 * 201 to 203 get their levels through the slots of the weapon in hand, once UpdateLocalSkill, a
 * weapon change or a call of the bridge makes the player read them. Runes and transformations lay
 * something over this for a time, and the tests look at what is left when it ends.
 */
#include "world/skills/PlayerSkill.h"

#include "base/Random.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "presentation/bridge/LogicGraphicInterface.h"
#include "support/game/HeardEvents.h"
#include "support/game/Trials.h"
#include "world/battle/Battle.h"
#include "world/body/RoleWeapon.h"
#include "world/skills/RoleClientFuWen.h"
#include "world/skills/RoleSkillInstance.h"

using ClientLogic::PDSkillSlotChange;

namespace {

/// The player has two weapons: the first with the skills 201 and 202, the second with 202 and 203. The server knows the
/// slots of each, and with it he holds the first one all the time.
class PlayerSkillTest : public testing::Test, public Fight {
protected:
    // Slot 3 belongs to the first skill of the first weapon, 201. Slot 9 belongs to the first of
    // the second weapon, 202, and the one after it to 203.
    static constexpr int Blow = 101, OtherBlow = 102, FirstSlot = 3, SecondSlot = 9;

    PlayerSkillTest() {
        const std::string sector = R"("animationName": "attack", "attackRange": 3, "attackAngle": 90)";
        for (const int id : {Blow, OtherBlow}) AddSkill(id, "SkillAreaAttack", sector, R"("isNormalAttack": true)");
        for (const int id : {201, 202, 203}) AddSkill(id, "SkillAreaAttack", sector, R"("coolDownTime": 4)");
        // It goes before that of the arena.
        tables.Add("WeaponAttack", R"(
            INT SET       SET     STRING  STRING SET     SET
            ID  Model     Attach  IdleAni RunAni Attack  Skill
            1   1=0(9003) 1=0(13) idle    run    1=0(101) 1=0(201,202)
            2   1=0(9003) 1=0(13) idle    run    1=0(102) 1=0(202,203))");
        LineUp(true, {{0, 0, 2}}, R"("SkillID": [202])"); // as bodies of heroes have them
        Step(5.1f);                                       // so long he keeps his first weapon
    }
    // An error that a test has not taken itself makes it fail here, even if its own checks passed.
    void TearDown() override { EXPECT_EQ(TakeErrors(), Names()); }

    PlayerSkill& Skills() const { return *Caster().Ele<PlayerSkill>(); }
    // The check inside makes a refused change fail at once, not later as a wrong list of skills.
    // With two weapons, a second call goes back to the first.
    void ChangeWeapon() const {
        const int before = Skills().CurrentSkillWeaponType();
        static_cast<Player&>(Caster()).Weapons().ChangeWeapon();
        EXPECT_NE(Skills().CurrentSkillWeaponType(), before);
    }
    static PDSkillSlotChange Slot(int slot, std::uint32_t skill) {
        PDSkillSlotChange change;
        change.Slot = static_cast<std::uint8_t>(slot);
        change.Skill.SkillID = skill;
        change.Skill.IsActive = 1;
        return change;
    }
    // The numbers are the server's, 7 and 8 in these tests. A level given here shows on one of the
    // client's skills once a slot message has tied the two together.
    void Learn(std::initializer_list<std::pair<std::uint32_t, std::uint16_t>> levels) {
        ClientLogic::PDGetSkillsResult list;
        for (const auto& [id, level] : levels) {
            ClientLogic::SkillInfo skill;
            skill.SkillID = id;
            skill.Level = level;
            list.Skills.SkillList.Add(skill);
        }
        session.Tell(list);
    }
};

} // namespace

TEST_F(PlayerSkillTest, ASkillThatIsLentForAWhileIsNoneOfTheHerosOwn) {
    // A normal attack comes between two loans of 203, so each loan has to take the place of the
    // last without leaving it among the player's own skills.
    for (const int id : {203, Blow, 203}) {
        Skills().SetTempSkill(id);
        EXPECT_EQ(Skills().AllSkills(), (std::vector{201, 202})) << id;
    }
    Skills().RemoveTempSkill(false);
    EXPECT_FALSE(Skills().ContainsSkill(203));
}

TEST_F(PlayerSkillTest, HisListenersGetTheSkillsOfTheOtherWeapon) {
    std::vector<std::vector<int>> told;
    for (const auto event : {EventNotify::CurrentSkillChange, EventNotify::CurrentAttackChange})
        Caster().AddEvent(event, [&](EventNotify, Role&, const RoleEventParam* param) {
            std::vector<int>& ids = told.emplace_back();
            // An emptied button arrives as null and is noted as 0, so the list keeps its length
            // and the places of the others.
            for (const auto& skill : *param->ObjectParam.As<RoleSkill::Instances>())
                ids.push_back(skill ? skill->ID() : 0);
        });
    ChangeWeapon();
    Skills().RemoveNormalSkill(0);
    // The weapon change tells the skills first and then the attacks; taking away the skill at
    // index 0 tells the skills once more, with a gap in front.
    EXPECT_EQ(told, (std::vector<std::vector<int>>{{202, 203}, {OtherBlow}, {0, 203}}));
}

TEST_F(PlayerSkillTest, EachWeaponHasTheLevelsOfItsOwnSlots) {
    Learn({{7, 3}, {8, 9}});
    session.Tell(Slot(FirstSlot, 7));
    // Two slots may hold the same server skill, so both skills of the second weapon get level 9.
    for (const int slot : {SecondSlot, SecondSlot + 1}) session.Tell(Slot(slot, 8));
    Skills().UpdateLocalSkill();
    EXPECT_EQ(Skills().GetSkillInstance(201)->Level(), 3);
    // The skill 202 is on both weapons, but the first weapon's slot for it was never filled. The
    // same skill becomes usable after the change, through slot 9.
    EXPECT_FALSE(Skills().IsSpellAvalible(202)) << "it isn't learned";
    ChangeWeapon();
    EXPECT_EQ(Skills().GetSkillInstance(203)->Level(), 9);
    EXPECT_TRUE(Skills().IsSpellAvalible(202));
    EXPECT_TRUE(Skills().IsSpellAvalible(203));
    // The normal attack has the level of its weapon's slots, too.
    EXPECT_EQ(Skills().GetCurrentAttackInstanceByIndex(0)->Level(), 9);
}

TEST_F(PlayerSkillTest, ASkillOfBothWeaponsCoolsDownOnTheButtonOfThePresentOne) {
    HeardEvents heard;
    // The number after the bracket is the button: 202 is the second skill of the first weapon and
    // the first of the other, and the weapon changes after each round.
    for (const char* shown : {"119(2,", "119(1,", "119(2,"}) {
        // Throws away what was heard before, such as the events of the weapon change.
        heard.Take();
        Skills().ForceUseSkillByID(202, {});
        EXPECT_NE(heard.Take().find(shown), std::string::npos) << shown;
        // This outlasts the cool-down of 4 seconds and is also the time the fixture waits before a
        // weapon may be changed.
        Step(5.1f);
        ChangeWeapon();
    }
    EXPECT_EQ(Skills().GetNormalSkillUiInfo().At(1).at(1).index, 2);
    EXPECT_EQ(Skills().GetNormalSkillUiInfo().At(2).at(0).index, 1);
}

TEST_F(PlayerSkillTest, WhatHeLearnsInADungeonCanBeUsedAtOnce) {
    Client::LogicGraphicInterface bridge;
    EXPECT_FALSE(Skills().IsSpellAvalible(201));
    // The session has to know the new slot before the bridge reports it. No UpdateLocalSkill is
    // needed afterwards, and the same goes for the level below.
    session.Tell(Slot(FirstSlot, 7));
    bridge.OnSkillSlotChange(Slot(FirstSlot, 7), {});
    EXPECT_TRUE(Skills().IsSpellAvalible(201));
    Learn({{7, 5}});
    bridge.OnSkillChange(0, 7);
    EXPECT_EQ(Skills().GetSkillInstance(201)->Level(), 5);
}

TEST_F(PlayerSkillTest, ATransformationKeepsItsStrengthWhateverTheServerReports) {
    constexpr int Change = 301, OtherBody = 702;
    AddRoleRow({}, OtherBody);
    AddSkill(Change, "SkillWangZheFuShen", Stages(1, 1, R"("totalTime": 1, "monsterId": 702)"),
             R"("attValue": [7, 1, 1, 1, 1, 0])");
    const auto strength = [&] { return Skills().GetSkillAtt(Blow)->GetHarmPecent(0); };
    // The second use shows that the first one gave everything back.
    for (int use = 0; use < 2; ++use) {
        ASSERT_TRUE(Use(Caster(), Change, nullptr));
        Step(0.5f);
        EXPECT_EQ(strength(), 7);
        // Reading the server's levels in the middle of the change must not overwrite the lent 7,
        // the first number of attValue.
        Skills().UpdateLocalSkill();
        EXPECT_EQ(strength(), 7);
        ASSERT_TRUE(StepUntil([&] { return !IsUsing(Caster(), Change); }));
        Step(1);
        EXPECT_EQ(strength(), 1) << "it was only lent";
    }
}

TEST_F(PlayerSkillTest, AWeaponThatComesInAnotherBodyStrikesOnceHeIsHimselfAgain) {
    constexpr int Claw = 103, Beast = 702;
    AddSkill(Claw, "SkillAreaAttack", R"("animationName": "attack")", R"("isNormalAttack": true)");
    AddRoleRow({.row = R"("AttackID": [103])"}, Beast);
    Learn({{8, 9}});
    session.Tell(Slot(SecondSlot, 8));
    Caster().ChangeToOtherRole(Beast);
    Step(0.5f);
    // The weapon is changed while he wears the other body, so the claw of that body stays his
    // attack. Once he is himself again he has the attack of the new weapon, with the level 9 of
    // slot 9.
    ChangeWeapon();
    EXPECT_EQ(Skills().NormalAttacks(), std::vector{Claw});
    Caster().RecoverOldBody();
    Step(0.5f);
    EXPECT_EQ(Skills().NormalAttacks(), std::vector{OtherBlow});
    EXPECT_EQ(Skills().GetCurrentAttackInstanceByIndex(0)->Level(), 9);
}

TEST_F(PlayerSkillTest, ATransformationEndsWithTheNextOne) {
    constexpr int First = 301, Second = 302, LateModel = 9005;
    // This model arrives when the test delivers it, so the first transformation is still without
    // its body when the second is cast.
    AddModel(LateModel, TestAssets::Late);
    AddRoleRow({.row = R"("mModel": 9005)"}, 702);
    AddRoleRow({.row = R"("mModel": 9002)"}, 703);
    AddSkill(First, "SkillWangZheFuShen", Stages(1, 1, R"("totalTime": 2, "monsterId": 702)"),
             R"("attValue": [7, 1, 1, 1, 1, 0])");
    AddSkill(Second, "SkillJuShiFuShen", Stages(2, 1, R"("totalTime": 4, "monsterId": 703, "hitTimeCount": 9)"),
             R"("attValue": [8, 1, 1, 1, 1, 0])");
    const auto strength = [&] { return Skills().GetSkillAtt(Blow)->GetHarmPecent(0); };
    const auto body = [&] { return Caster().GetTrans()->Name(); };
    const std::string own(body());
    Remember();
    ASSERT_TRUE(Use(Caster(), First, nullptr));
    Step(0.2f);
    ASSERT_TRUE(Use(Caster(), Second, nullptr)) << "the body hasn't come";
    Step(0.2f);
    // The first body comes after the second cast has begun. Up to here the strength is still the 7
    // of the first; two seconds later it must be the 8 of the second.
    assets.Deliver(LateModel);
    Step(0.1f);
    EXPECT_EQ(strength(), 7);
    Step(2);
    EXPECT_FALSE(IsUsing(Caster(), First));
    EXPECT_EQ(strength(), 8);
    EXPECT_NE(body(), own);
    Step(6);
    EXPECT_EQ(body(), own);
    // Neither the late body nor the second one may remain in the scene.
    EXPECT_EQ(LeftBehind(), Names());
}

TEST_F(PlayerSkillTest, HisBlowsKeepTheStrengthOfTheGiantUntilTheyAreReadAnew) {
    const auto strength = [&] { return Skills().GetSkillAtt(Blow)->GetHarmPecent(0); };
    // One giant has no attack of its own, the other brings the player's own blow 101; both must
    // end the same way.
    const std::pair<int, std::string> giants[] = {{702, ""}, {703, R"("AttackID": [101])"}};
    for (const auto& [body, chain] : giants) {
        const int change = 1000 + body;
        AddRoleRow({.row = chain}, body);
        AddSkill(change, "SkillJuShiFuShen",
                 Stages(2, 1, R"("totalTime": 1, "hitTimeCount": 9, "monsterId": )" + std::to_string(body)),
                 R"("attValue": [8, 1, 1, 1, 1, 0])");
        ASSERT_TRUE(Use(Caster(), change, nullptr));
        Step(0.7f);
        EXPECT_EQ(strength(), 8);
        // The same call has two results: during the change it leaves the 8 untouched, even past
        // the end of the skill, and after the change it brings back 1.
        Skills().UpdateLocalSkill();
        ASSERT_TRUE(StepUntil([&] { return !IsUsing(Caster(), change); }));
        Step(1);
        EXPECT_EQ(strength(), 8) << body;
        Skills().UpdateLocalSkill();
        EXPECT_EQ(strength(), 1);
    }
}

TEST_F(PlayerSkillTest, ARuneMayLendASkillOfTheOtherWeapon) {
    // This fills the slot of 203 on the second weapon, so there the skill is his own as well as
    // lent.
    session.Tell(Slot(SecondSlot + 1, 8));
    AddToTable<SkillConfig>(R"({"fuWenData2": {"8": {"id": 8, "skillID": 203, "NewSkillID": 80}}})");
    ClientFuWenData rune;
    rune.SetInfo({.uiSkillRuneID = 8, .uiSkillRuneLevel = 1});
    auto& runes = *Caster().Ele<RoleClientFuWen>();
    const auto lend = [&] {
        runes.AddRuneData(0, 0, rune);
        runes.UpdateEnergy(100);
        EXPECT_TRUE(runes.UseFuWen(80));
    };
    const auto use = [&] {
        EXPECT_TRUE(Skills().ForceUseSkillByID(203, {}));
        EXPECT_EQ(Skills().CommonSkill(), 0);
        Step(5.1f);
    };
    lend();
    // In the first round the loan is used with the second weapon, which keeps 203 afterwards. In
    // the second round he goes back to the first weapon with the loan still open, and there using
    // it takes 203 away.
    ChangeWeapon();
    use();
    EXPECT_TRUE(Skills().IsSpellAvalible(203)) << "it is one of this weapon's, too";
    lend();
    ChangeWeapon();
    EXPECT_EQ(Skills().CommonSkill(), 203);
    use();
    EXPECT_FALSE(Skills().ContainsSkill(203));
    // Using up the loan must not have cost the second weapon its own 203.
    ChangeWeapon();
    EXPECT_TRUE(Skills().IsSpellAvalible(203));
}

TEST_F(PlayerSkillTest, ARuneThatChangesTheOtherWeaponLeavesThePresentOneAlone) {
    // Takes the place of the fixture's row for 203 and gives it a public cool-down, whose event is
    // counted below.
    AddSkill(203, "SkillAreaAttack", R"("animationName": "attack")", R"("publicCoolDownTime": 1)");
    AddToTable<SkillConfig>(R"({"fuWenData2": {"7": {"id": 7, "skillID": 203}, "8": {"id": 8, "skillID": 201}}})");
    ClientFuWenData lent, other;
    lent.SetInfo({.uiSkillRuneID = 7, .uiSkillRuneLevel = 1});
    other.SetInfo({.uiSkillRuneID = 8, .uiSkillRuneLevel = 1});
    // The arguments are the weapon, the button and the rune. First 203 goes to button 1 of the
    // present weapon, then 201 takes the place of 203 on button 2 of the other.
    ASSERT_TRUE(Skills().ReplaceSkill(1, 1, lent));
    ASSERT_TRUE(Skills().ReplaceSkill(2, 2, other)) << "which had the same skill";
    HeardEvents heard;
    EXPECT_TRUE(Skills().ForceUseSkillByID(203, {}));
    const std::string events = heard.Take(), publicCoolDown = "126(";
    EXPECT_NE(events.find(publicCoolDown), std::string::npos);
    // The first and the last find are at the same place, so the event was sent exactly once.
    EXPECT_EQ(events.find(publicCoolDown), events.rfind(publicCoolDown)) << events;
}

TEST_F(PlayerSkillTest, WhatARuneHasMovedIsOnItsOwnButtonInTheNextScene) {
    AddToTable<SkillConfig>(R"({"fuWenData2": {"8": {"id": 8, "skillID": 201}}})");
    ClientFuWenData rune;
    rune.SetInfo({.uiSkillRuneID = 8, .uiSkillRuneLevel = 1});
    // Moves 201 from button 1 to button 2, where 202 was. The reset has to bring back both.
    ASSERT_TRUE(Skills().ReplaceSkill(1, 2, rune));
    EXPECT_EQ(Skills().GetSkillInstance(201)->Index(), 2);
    Skills().ResetWeaponSkill();
    EXPECT_EQ(Skills().GetSkillInstance(201)->Index(), 1);
    EXPECT_EQ(Skills().GetSkillInstance(202)->Index(), 2);
}

TEST_F(PlayerSkillTest, ASkillThatWasPutAwayStrikesWithItsOwnLevel) {
    Learn({{7, 3}});
    session.Tell(Slot(FirstSlot, 7));
    Skills().UpdateLocalSkill();
    session.Player().SetLevel(60);
    const auto harm = [&] {
        const HarmInfo::Ptr info = Caster().CreatHarmInfo();
        info->harmType = HarmType::Skill;
        info->skillID = 201;
        info->skillAtt = Skills().GetSkillAtt(201);
        info->skilladd = 100;
        // Old harms are cleared and the seed is the same each time, so two calls differ only if
        // the values of the skill do.
        harms.clear();
        base::Random::Seed(1);
        Battle::Harm(info, {enemies[0]});
        return HarmOn(enemies[0]);
    };
    const float before = harm();
    EXPECT_GT(before, 0);
    // After the change 201 is no longer among his skills, yet its values must still be those of
    // level 3, as for a blow that lands late.
    ChangeWeapon();
    ASSERT_FALSE(Skills().ContainsSkill(201));
    EXPECT_EQ(harm(), before);
}

TEST_F(PlayerSkillTest, OnlySkillsThatCanBeCastAreReady) {
    AddSkill(311, "SkillAreaAttack", "", R"("useType": 3)");
    // The monster has both skills, but the one with useType 3 must not be offered.
    Role& monster = SpawnMonster({9, 0, 0}, {.skills = {311, 201}});
    EXPECT_EQ(monster.Skill()->GetAvaiableSkill(), std::vector{201});
}
