/*
 * Runs the AI scripts of monsters, bosses, companions and the player in small scenes and checks
 * what they cast, in which order, which states they pass and what they announce. The fixture
 * registers simple blows and quick time events and listens to the world, filling casts, messages,
 * told and qtes. Start sets the usual scene: a script row as rule 5, the player, and a watched
 * monster with that rule. Tests then move the player or strike the caster and let time pass
 * through Casts, NextCasts or Reaches. At the end TearDown stops the script and requires that it
 * leaves neither raised states nor errors.
 */
#include "base/Format.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "logic/objects/ClientPlayer.h"
#include "support/game/Fight.h"
#include "support/game/RoleChecks.h"
#include "world/ai/BaseAI.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/Battle.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleMotion.h"
#include "world/buffs/BuffInfo.h"
#include "world/qte/QTEBase.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/Player.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RolePartner.h"
#include "world/roles/RoleUIElement.h"
#include "world/scene/PathPoints.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/story/StoryManager.h"

using base::Ref;
using base::Vec3;
using Ids = std::vector<int>;
using Value = RoleStateValue;

namespace {

// Lies outside the fixture because the events are made through the registry and know nothing of
// the test; the fixture empties it in its constructor.
Ids qtes;

/// Over as soon as it has begun.
class Moment : public QTEBaseT<QTEConfigItem> {
    void Play() override {
        QTEBase::Play();
        qtes.push_back(GetData().ID);
    }
    // Stops at the first update, so a script that waits for the event goes on almost at once and
    // the tests see just that it was played.
    void Update() override { Stop(); }
    bool Finished() const override { return IsStopped(); }
};

/// A monster in the origin, and the player. Skill 1 is an attack; 2 to 6 cool down for 3 s; 7 to 9 reach far.
class AIScriptsTest : public testing::Test, public Fight, public base::Tracked {
protected:
    // The scripts of fliers and bosses name a looping "fly" animation, which the body of this
    // fight therefore gets as an extra.
    AIScriptsTest() : Fight({{.name = "fly", .loop = true}}) {
        // The cool down of 3 s holds for 7 to 9 as well; blow 1 alone has none, so it fills the
        // gaps between the others.
        for (int id = 1; id <= 9; ++id) AddBlow(id, id == 1 ? 0 : 3, id >= 7 ? 50 : 2);
        RegisterQTE<Moment>("Test.Moment", "");
        // Format takes doubled braces for single ones, so each round adds a row such as {"data":
        // {"1": {...}}}.
        for (int id = 1; id <= 6; ++id)
            AddToTable<QTEConfig>(
                base::Format(R"({{"data": {{"{0}": {{"ID": {0}, "scriptType": "Test.Moment"}}}}}})", id));
        qtes.clear();
        // A message written as "Stage(3)" in a row arrives with 3 as its first value. The list
        // holds the plain numbers in the order of their sending, so tests can check order and
        // repetition together.
        Man::Event().Register(EventDefine::Stage, [this](EventDefine, const base::VariantList& values) {
            messages.push_back(std::stoi(values.at(0).Print()));
        });
        // A space follows each value, also the last, which is why the expected texts end in one.
        Man::Event().Register(EventDefine::SceneObject, [this](EventDefine, const base::VariantList& values) {
            for (const base::Variant& value : values) told += value.Print() + " ";
        });
    }
    void TearDown() override {
        // Whatever a script has raised ends with it.
        if (caster && !caster->IsDead()) {
            // A script that is stopped has to lower whatever it raised, such as Invincible or
            // Busy. After 2 s no counter of the role may be left, so each test with a living
            // caster checks the clean-up of its script in passing.
            caster->AI().Stop();
            Step(2);
            EXPECT_EQ(SetCounters(*caster), "");
        }
        EXPECT_EQ(TakeErrors(), std::vector<std::string>());
    }

    static void AddBlow(int id, int coolDown, int reach) {
        // The reach is given as spellDistance, which tells from how far the blow is cast; the area
        // that it strikes stays the same for all of them.
        AddSkill(id, "SkillAreaAttack", R"("animationName": "attack", "attackRange": 3, "attackAngle": 90)",
                 base::Format(R"("coolDownTime": {0}, "spellDistance": {1})", coolDown, reach));
    }
    static std::string Fighting(const std::string& row) {
        // Gives a fighter the distances it needs. A row may name one of them again to have its
        // own, as the path test does with a findTargetDis of 3.
        return MergeFields(
            R"("findTargetDis": 20, "lostTargetDis": 30, "choseTargetDis": 5, "followDis": 2, "remoteFollowDis": 3)",
            row);
    }
    Role& Watch(Role& role) {
        // Only roles that went through here show up in casts, so a caster that is made anew must
        // be passed through again.
        role.AddEvent(EventNotify::ActiveSkill, [this](EventNotify, Role&, const RoleEventParam* param) {
            casts.push_back(param->ObjectParam.As<RoleSkillInstance>()->ID());
        });
        return role;
    }
    // The script row comes first, as the monster refers to it by AIRule 5; a monster added later
    // with the same rule shares the script. Attack 1 is given to all, and skills is the inside of
    // a list, such as "2, 3".
    Role& Start(const std::string& script, const std::string& row, Vec3 playerAt = {0, 0, 2},
                const std::string& skills = "") {
        AddScript<AIConfigX>(5, script, row);
        player = &AddPlayer(playerAt);
        caster = &Watch(AddMonster({}, R"("AIRule": 5, "AttackID": [1], "SkillID": [)" + skills + "]"));
        EXPECT_TRUE(caster->AI().CurrentAI());
        return *caster;
    }
    bool Casts(int id, float seconds = 10) {
        // Forgets earlier casts, so Casts(2) && Casts(1) asks for a 2 and then for a later 1.
        // Other casts may come in between; NextCasts is the one that is strict about the order.
        casts.clear();
        return StepUntil([&] { return std::ranges::count(casts, id) > 0; }, seconds);
    }
    Ids NextCasts(std::size_t count) {
        casts.clear();
        // Gives up after 30 s and returns what there is, so a script that stalls shows as a list
        // that is too short.
        StepUntil([&] { return casts.size() >= count; }, 30);
        return casts;
    }
    bool Reaches(std::string_view state, const Role* role = nullptr) {
        // The states are known by the names that the scripts give them. A name that no state bears
        // makes this wait the full 20 s and fail.
        return StepUntil([&] { return (role ? *role : *caster).AI().StateMachine().CurrentStateName() == state; }, 20);
    }
    /// A blow that would kill.
    /// A story takes everybody while the role is in that state.
    void CutOff(std::string_view state) {
        // An ASSERT in a helper leaves the helper and not the test, so the caller goes on even
        // when the state was not reached.
        ASSERT_TRUE(Reaches(state)) << state;
        // Some way into the state, so that the story breaks into something that has already begun.
        Step(0.3f);
        Man::Story()->StartStory(404);
        // Returns when the story is over, from where the script has to find its way by itself.
        ASSERT_TRUE(StepUntil([] { return !Man::Story()->IsRuning(); }));
    }
    /// The furnace boss, whose partner tells of his stays by the messages 3 and 6.
    void StartWithPartner(const std::string& times) {
        // The partner runs rule 6 while the boss has rule 5 from Start. The caller adds the times,
        // on which the tests with this scene depend.
        AddScript<AIConfigX>(6, "AIBossQuark",
                             Fighting(MergeFields(R"j("msgs": ["Stage(3)", "Stage(6)"], "upAction": "attack",
            "downAction": "attack", "bottomPos": [30, 0, 0], "topPos": [0, 0, 4])j",
                                                  times)));
        Start("AIBossGuLuSi", Fighting(R"("stateHP": [0.8, 0.4], "quarkID": 50, "aniName": ["attack", "fly", "attack"],
            "comaTime": [0.1, 0.1], "furnaceAction": "attack")"),
              {0, 0, 2}, "2, 3");
        // The partner is made from role row 50, the number that the boss has as quarkID.
        Man::Roles()->CreatRole(AddRoleRow({.row = R"("AIRule": 6)"}, 50), true);
    }
    float Smash() {
        // Twice the full HP kills from any health, so what remains is the share at which the
        // script holds its role, for instance 0.7 at a first threshold of 0.7.
        Strike(nullptr, *caster, 2 * HP);
        return caster->HPPecent();
    }
    float Gap() const { return base::Distance(caster->Position(), player->Position()); }

    // References and not pointers, as roles are destroyed in the middle of tests; an emptied one
    // tests as false.
    Ref<Role> player;
    // casts is emptied by each Casts and NextCasts, while messages grows through the whole test
    // unless the test clears it.
    Ids casts, messages;
    std::string told;
};

} // namespace

// The player stands 12 away and blow 2 reaches 2, so the monster has to come up before it can
// cast. With 9 s between skills and 1 s between attacks, the cast after the skill must be an
// attack.
TEST_F(AIScriptsTest, TheUsualMonsterFollowsCastsAttacksAndRests) {
    Start(
        "AIEnemyJZ",
        Fighting(
            R"("randomAttackTimeMin": 1, "randomAttackTimeMax": 1, "randomSkillTimeMin": 9, "randomSkillTimeMax": 9)"),
        {0, 0, 12}, "2");
    EXPECT_EQ(NextCasts(2), (Ids{2, 1}));
    EXPECT_LT(Gap(), 3);
    ASSERT_TRUE(Reaches("focus"));
    player->SetPosition({0, 0, -5});
    EXPECT_TRUE(Reaches("follow"));
    EXPECT_TRUE(Casts(1));
    // Lets the last blow land. Skill 2 and two attacks make the three hits.
    Step(1);
    EXPECT_GE(HitsOn(player), 3);
    // Far beyond the lostTargetDis of 30, so the monster gives him up.
    player->SetPosition({80, 0, 0});
    EXPECT_TRUE(Reaches("idle"));
}

// The rows carry fields that the scripts do not use; reading them must neither fail nor raise an
// error.
TEST_F(AIScriptsTest, ScriptsWithoutFieldsOfTheirOwnTakeAnyRowOfAFighter) {
    Start("AITower", Fighting(R"("class": "AICommonData", "data": ["1"])"));
    EXPECT_TRUE(Casts(1));
    // Each script gets a row of its own from 6 on and is played by the same caster, which has to
    // take up the player as its target within 0.1 s.
    for (int id = 6; const char* script :
                     {"AIEnemyJZ", "AISkyStandShooter", "AIPlayerFight", "AIPlayerFlagPvP", "AIPlayerFlagPvPPro"}) {
        AddScript<AIConfigX>(id, script, Fighting(R"("class": "AICommonData")"));
        caster->AI().Play(id++);
        Step(0.1f);
        EXPECT_EQ(caster->AI().CurrentTarget(), player.Get()) << script;
    }
}

TEST_F(AIScriptsTest, WhoHasNoRushSkillRunsUpToItsEnemy) {
    // He is 6 away and the attack reaches 2. Without a rush the way can only be run.
    Start("AIPlayerFight", Fighting(""), {0, 0, 6});
    EXPECT_TRUE(Casts(1));
}

// At 4 the player is outside the reach of 2 and nothing may be cast, as a static role cannot come
// nearer. At 2 both the skill and the attack must follow.
TEST_F(AIScriptsTest, WhoeverCannotMoveStrikesAtWhomItReaches) {
    struct {
        const char *script, *row;
    } const fighters[] = {{"AIEnemyJZ", ""},
                          {"AIHPEnemyJZ", ""},
                          {"AIHPBomber", ""},
                          {"AIMoFaShenDianStone", ""},
                          {"AIYingLingDianBoss", ""},
                          {"AIBossGuLuSi", R"("skills1": [2])"},
                          {"AITargetLowHP", R"("range": 10, "stopDis": 2, "followDistance": 4, "transDis": 12)"},
                          {"AIBomber", R"("explodeDis": 9, "explodeSkill": 2, "yuanSkill": 1)"}};
    player = &AddPlayer();
    for (int id = 10; const auto& [script, row] : fighters) {
        AddScript<AIConfigX>(++id, script, Fighting(row));
        caster = &Watch(
            AddMonster({}, base::Format(R"("AIRule": {0}, "IsStatic": true, "AttackID": [1], "SkillID": [2])", id)));
        // Made its own leader, so that a script that stays with its leader has nowhere to go.
        caster->Partner().SetLeader(caster);
        player->SetPosition({0, 0, 4});
        EXPECT_FALSE(Casts(1, 3) || Casts(2, 3)) << script;
        player->SetPosition({0, 0, 2});
        EXPECT_TRUE(Casts(2) && Casts(1)) << script;
        caster->Destroy();
        Step(0.1f);
    }
}

TEST_F(AIScriptsTest, ASkillWithoutALimitOfItsReachIsCastInAnyFight) {
    // A reach of 0 means no limit here, and not that the target must be on the spot.
    AddBlow(20, 0, 0);
    Start("AIBomber", Fighting(R"("explodeDis": 9, "explodeSkill": 20)"), {0, 0, 6});
    caster->Destroy();
    // A static bomber without attacks or skills, so blow 20 can come from the row of its script
    // alone. The player at 6 is inside the explodeDis of 9.
    caster = &Watch(AddMonster({}, R"("AIRule": 5, "IsStatic": true)"));
    EXPECT_TRUE(Casts(20)) << "a mine, from where it lies";
    caster->Destroy();

    AddScript<AIConfigX>(100, "AIPlayerFight", Fighting(""));
    auto& hero = static_cast<MainPlayer&>(Watch(*player));
    hero.Skill()->AddNormalAttack(1);
    hero.Skill()->AddNormalSkill(20);
    // Cannot die, or the fight would be over before the second cast.
    AddMonster({0, 0, 8}).SetStateValue(Value::Cant_Dead, true);
    hero.SetAutoGame(true);
    EXPECT_TRUE(Casts(20) && Casts(20, 6)) << "also between his blows";
}

// From 12 away it rushes, as that is more than rushMinDis. Afterwards it stands close: the rush
// has cooled down after 3 s, yet within 5 s it must not come again.
TEST_F(AIScriptsTest, OneRushesOnlyFromAfar) {
    Start("AIEnemyWithOneRushSkill",
          Fighting(R"("attackID": 1, "rushSkillID": 7, "rushMinDis": 6, "otherSkillID": [2])"), {0, 0, 12});
    EXPECT_EQ(NextCasts(3), (Ids{7, 2, 1}));
    EXPECT_FALSE(Casts(7, 5));
}

// The player at 2 is closer than keepDis 4, so after its shot the archer flees towards a distance
// of 7. By the next shot it must have got beyond 5.
TEST_F(AIScriptsTest, AnArcherBacksAwayWhileItCoolsDown) {
    AddScript<AIConfigX>(5, "AIEnemyYCSimple", Fighting(R"("keepDis": 4, "fleeStopDis": 7)"));
    player = &AddPlayer({0, 0, 2});
    caster = &Watch(AddMonster({}, R"("AIRule": 5, "AttackID": [7])"));
    EXPECT_TRUE(Casts(7));
    EXPECT_TRUE(Reaches("flee"));
    EXPECT_TRUE(Casts(7));
    EXPECT_GT(Gap(), 5);
}

// The player at 60 is out of sight at first, so the knight, role 50, is the sole target. With the
// knight dead it stops casting, until the player comes near and it fights him like any other
// monster.
TEST_F(AIScriptsTest, OneAttacksTheKnightUntilItHasAnEnemy) {
    Role& knight = *Man::Roles()->CreatRole(AddRoleRow({}, 50), {0, 0, 5}, {}, true);
    Start("AIEnemyYCAttackKnight", Fighting(R"("targetID": 50, "targetSkill": 7)"), {60, 0, 0}, "7");
    EXPECT_TRUE(Casts(7));
    knight.Die();
    EXPECT_FALSE(Casts(7, 5));
    player->SetPosition({0, 0, -2});
    EXPECT_TRUE(Casts(1));
    EXPECT_TRUE(Casts(7)) << "it is a skill of its row, too";
}

// Attack 1 reaches 2 and the player is 10 away, yet it is cast too: the tower goes through its
// casts where it stands and does not walk up to him.
TEST_F(AIScriptsTest, ATowerNeverMoves) {
    Start("AITower", Fighting(""), {0, 0, 10}, "7");
    EXPECT_EQ(NextCasts(2), (Ids{7, 1}));
    EXPECT_TRUE(IsAt(*caster, {}));
}

// Three distances in turn: at 10 it shoots, at 4, which is inside keepDis 5, it backs away, and at
// 1.5 it explodes with skill 2.
TEST_F(AIScriptsTest, ABomberShootsBacksAwayAndExplodes) {
    Start("AIBomber", Fighting(R"("keepDis": 5, "explodeDis": 1.5, "explodeSkill": 2, "yuanSkill": 7)"), {0, 0, 10});
    EXPECT_TRUE(Casts(7));
    player->SetPosition({0, 0, 4});
    ASSERT_TRUE(Reaches("flee"));
    ASSERT_TRUE(Reaches("focus") || Reaches("spell"));
    EXPECT_TRUE(StepUntil([&] {
        // The player is moved along with the bomber in each step, since it would otherwise flee
        // out of explodeDis again.
        player->SetPosition(caster->Position() + Vec3{0, 0, 1.5f});
        // There is a last cast to look at, because Casts(7) has left one in the list and nothing
        // has emptied it since.
        return casts.back() == 2;
    }));
}

// The first shot comes after the warning of 0.5 s, the second a full attackTime of 2 s later, at
// 2.5 s from the start. With the target 50 away the clock brings no further shot.
TEST_F(AIScriptsTest, OneShootsAtItsOnlyTargetByTheClock) {
    Start("AIEnemyOneTarget", Fighting(R"("targetID": 9000, "attackTime": 2, "beforeWarningTime": 0.5)"), {0, 0, 10});
    const float start = engine::Time::Now();
    ASSERT_TRUE(Casts(1));
    EXPECT_NEAR(engine::Time::Now() - start, 0.5, 0.1);
    ASSERT_TRUE(Casts(1));
    EXPECT_NEAR(engine::Time::Now() - start, 2.5, 0.15);
    player->SetPosition({50, 0, 0});
    EXPECT_FALSE(Casts(1, 5));
}

TEST_F(AIScriptsTest, TwoSkillsTakeTurnsAndEachIsAnnouncedOnce) {
    // The text needs a delimiter of its own, here j, because the )" in "Stage(1)" would otherwise
    // end the raw string.
    Start("AIEnemyUseSkillThenDestroy",
          Fighting(R"j("specifiedSkillID1": 2, "msg1": "Stage(1)", "specifiedSkillID2": 3, "msg2": "Stage(2)")j"));
    EXPECT_EQ(NextCasts(4), (Ids{2, 3, 2, 3}));
    // Four casts and two messages: the second round of the same skills is silent.
    EXPECT_EQ(messages, (Ids{1, 2}));
    EXPECT_TRUE(session.Player().GetSetting().CommonFlag.Get(2));
}

TEST_F(AIScriptsTest, PhasesHoldTheHPAndEndInvincible) {
    Start("AIHPEnemyJZ",
          Fighting(R"j("triggerHP": [0.7, 0.25], "msg": ["Stage(1)"], "waitTime": [2], "skills": [2, 3])j"));
    EXPECT_EQ(NextCasts(2), (Ids{1, 1}));
    EXPECT_NEAR(Smash(), 0.7, 1e-4);
    ASSERT_TRUE(Reaches("waitWhile"));
    // Together with the next Casts this pins the wait: nothing for 1.8 s, then the skill within
    // another second.
    EXPECT_FALSE(Casts(2, 1.8f));
    EXPECT_EQ(messages, Ids{1});
    EXPECT_TRUE(Casts(2, 1));
    EXPECT_NEAR(Smash(), 0.25, 1e-4);
    EXPECT_TRUE(Casts(3));
    EXPECT_NEAR(Smash(), 0.25, 1e-4);
}

// A float above 16,777,216 cannot hold every whole number: near 48,996,000 its steps are 4, near
// 85,464,000 they are 8. The HP left after a blow and a quarter of the maximum may therefore
// differ by rounding, and the phase has to begin all the same.
TEST_F(AIScriptsTest, ABossWithManyMillionsOfHPReachesItsLastPhaseToo) {
    AddScript<AIConfigX>(5, "AIHPEnemyJZ", Fighting(R"("triggerHP": [0.25], "skills": [2])"));
    player = &AddPlayer({0, 0, 2});
    for (const float hp : {1'000.0f, 48'996'000.0f, 56'630'400.0f, 85'464'000.0f}) {
        SCOPED_TRACE(hp);
        if (caster) caster->Destroy();
        caster = &Watch(SpawnMonster({}, {.hp = hp, .attacks = {1}, .row = R"("AIRule": 5)"}));
        Step(0.1f);
        Strike(nullptr, *caster, hp);
        EXPECT_TRUE(Casts(2));
        Strike(nullptr, *caster, hp);
        EXPECT_NEAR(caster->HPPecent(), 0.25, 1e-5);
    }
}

TEST_F(AIScriptsTest, AfterAMessageItFightsOnAlsoWithoutACastToWaitFor) {
    // Registers blow 2 anew without an animation, so there is no cast whose end the script could
    // wait for. The other round has skill 0, which is no skill at all.
    AddSkill(2, "SkillAreaAttack", R"("animationName": "attack", "attackRange": 3, "attackAngle": 90)",
             R"("coolDownTime": 3, "hasAnimation": false)");
    for (const char* skill : {"2", "0"}) {
        SCOPED_TRACE(skill);
        if (caster) caster->Destroy();
        if (player) player->Destroy();
        Start("AIHPEnemyJZ",
              Fighting(base::Format(R"("triggerHP": [0.7], "msg": ["0"], "waitTime": [1], "skills": [{0}])", skill)));
        player->SetStateValue(Value::Cant_Dead, true);
        casts.clear();
        Smash();
        EXPECT_TRUE(Reaches("waitWhile"));
        // Emptied when the wait has begun, so the 8 s that follow count only what comes after the
        // message.
        casts.clear();
        Step(8);
        // The comparison gives true or false, which counts as 1 or 0: skill 2 is cast exactly
        // once, and in the round with "0" not at all.
        EXPECT_EQ(std::ranges::count(casts, 2), skill == std::string("2"));
        EXPECT_GT(std::ranges::count(casts, 1), 0);
    }
}

// The player stands beside the monster all the time, so when it comes back to life nobody newly
// enters its sight. The script must take up the enemy that is there already.
TEST_F(AIScriptsTest, AScriptThatBeginsInAFightHearsOfTheEnemy) {
    Start("AIEnemyOneTarget", Fighting(R"("targetID": 9000, "attackTime": 2, "beforeWarningTime": 0.5)"));
    EXPECT_TRUE(Casts(1));
    caster->Die();
    Step(0.5f);
    caster->Resurrection();
    EXPECT_TRUE(Casts(1));
}

// The player is 60 away, so the bomber takes its steps without an enemy. Each threshold holds the
// HP, sends its message and sets off its trigger.
TEST_F(AIScriptsTest, ABomberAndAStoneTakeAStepAtEachThreshold) {
    Start(
        "AIHPBomber",
        Fighting(
            R"j("explodeHP": [0.7, 0.3], "explodeSkill": [7], "triggerId": [11, 12], "messages": ["Stage(1)", "Stage(2)"])j"),
        {60, 0, 0});
    EXPECT_NEAR(Smash(), 0.7, 1e-4);
    Step(2);
    EXPECT_NEAR(Smash(), 0.3, 1e-4);
    Step(0.1f);
    EXPECT_EQ(messages, (Ids{1, 2}));
    EXPECT_EQ(told, "11 Active 12 Active ");

    player->SetPosition({0, 0, 2});
    // The same role changes its script and keeps its HP of 0.3, so the thresholds of the stone
    // have to lie below that.
    AddScript<AIConfigX>(6, "AIMoFaShenDianStone",
                         Fighting(R"j("explodeHP": [0.2, 0.1], "skills": [8, 9], "messages": ["Stage(3)"])j"));
    caster->AI().Play(6);
    Step();
    EXPECT_NEAR(Smash(), 0.2, 1e-4);
    EXPECT_TRUE(Casts(8));
    ASSERT_TRUE(StepUntil([&] { return !caster->GetStateValue(Value::Busy); }));
    EXPECT_EQ(messages, (Ids{1, 2, 3}));
}

// A threshold of 1 is met at full health, so skill 2 comes at once, before any attack. The second
// skill has to follow the blow within 1 s, although attacks are 5 s apart.
TEST_F(AIScriptsTest, AHatcheryCastsItsFirstSkillAtOnce) {
    Start("AIFuHuaZhiYuan",
          Fighting(R"("triggerHP": [1, 0.5], "skills": [2, 3], "randomAttackTimeMin": 5, "randomAttackTimeMax": 5)"));
    EXPECT_EQ(NextCasts(2), (Ids{2, 1}));
    Step(2);
    EXPECT_NEAR(Smash(), 0.5, 1e-4);
    EXPECT_TRUE(Casts(3, 1));
    EXPECT_EQ(NextCasts(2), (Ids{1, 1})) << "it goes on when it has rested";
}

// Four thresholds and three skills, of which the second is 0, so the second and fourth steps have
// nothing to cast.
TEST_F(AIScriptsTest, AStoneBreaksItsAttackOffForTheSkillsOfItsSteps) {
    Start("AIMoFaShenDianStone", Fighting(R"("explodeHP": [0.7, 0.5, 0.3, 0.1], "skills": [8, 0, 9])"));
    for (const int step : {8, 0, 9, 0}) {
        ASSERT_TRUE(Casts(1));
        Step(0.1f);
        Smash();
        // The blow falls 0.1 s into the attack, and the skill has to begin within another 0.1 s,
        // which is possible only if the attack is broken off.
        EXPECT_EQ(Casts(step, 0.1f), step != 0) << step;
        EXPECT_TRUE(caster->GetStateValue(Value::Busy)) << "a step without a skill lets the attack go on";
    }
}

TEST_F(AIScriptsTest, TempleBossesGoOutOfReachAndTakeTurns) {
    // Role 50 is the one named in bossIDs, which dies when the event comes.
    const Ref<Role> doomed = Man::Roles()->CreatRole(AddRoleRow({}, 50), {9, 0, 0}, {}, true);
    Start("AIYingLingDianBoss", Fighting(R"j("eventHP": 0.5, "msgs": ["Stage(1)"], "bossIDs": [50])j"), {0, 0, 2}, "7");
    // Has the same rule, so both run the same script. It is not watched: casts tells of the caster
    // alone.
    Role& twin = AddMonster({0, 0, 4}, R"("AIRule": 5, "SkillID": [7])");
    Step(0.1f);
    Strike(nullptr, twin, HP);
    EXPECT_NEAR(Smash(), 0.5, 1e-4);
    Step(2);
    EXPECT_TRUE(!doomed || doomed->IsDead());
    EXPECT_TRUE(caster->GetStateValue(Value::Not_Targetable));
    casts.clear();
    // The two may not be casting skill 7 at the same time at any moment of the wait, while the
    // list below shows that the caster did not simply stand idle.
    EXPECT_FALSE(StepUntil([&] { return IsUsing(*caster, 7) && IsUsing(twin, 7); }));
    EXPECT_FALSE(casts.empty());
    EXPECT_EQ(std::ranges::count(casts, 1), 0);
}

// From 12 away it opens with skill 7, then come the skill of the first stage and the attack. A
// blow of 0.6 leaves 0.4, below the 0.5 at which skill 4 leads to the second stage. The last blow
// may not kill him before the final event.
TEST_F(AIScriptsTest, ABossOfTwoStagesEndsEachInAQuickTimeEvent) {
    Start(
        "AIJiaoHuan",
        Fighting(
            R"("attackID": [1], "normalFirstStageSkills": [2], "normalSecondStageSkills": [3], "yuanSkillID": 7, "yuanSkillMinDis": 6,
        "middleSkillID": 4, "lastSkillID": 5, "useMiddleSkillHPPecent": 0.5, "useLastSkillHPPecent": 0.1, "middleQTEID": [1, 2], "endQTEID": [3, 4])"),
        {0, 0, 12}, "4, 5");
    EXPECT_EQ(NextCasts(3), (Ids{7, 2, 1}));
    Strike(nullptr, *caster, HP * 0.6f);
    EXPECT_TRUE(Casts(4));
    EXPECT_TRUE(Casts(3));
    Smash();
    EXPECT_TRUE(Casts(5));
    Step(3);
    EXPECT_FALSE(caster->IsDead());
    // Of each pair in the row the second event is the one that is played.
    EXPECT_EQ(qtes, (Ids{2, 4}));
}

// Skill 2002006 comes before 2002001 but not before 20, so two skills in turn give the pattern of
// three that is expected below.
TEST_F(AIScriptsTest, TheScorpionOpensSomeSkillsWithAnother) {
    for (const int id : {2002001, 2002006}) AddBlow(id, 0, 50);
    AddBlow(20, 0, 50);
    Start("AIScorpion",
          Fighting(R"("attackID": [1], "normalFirstStageSkills": [2], "normalSecondStageSkills": [2002001, 20],
        "useLastSkillHPPecent": 0.1, "endQTEID": [1, 2], "stageID": 8)"),
          {0, 0, 2}, "2002006");
    EXPECT_EQ(NextCasts(2), (Ids{2, 1}));
    // In the first stage no blow takes anything from it. That changes with the event for stage 2.
    EXPECT_EQ(Smash(), 1);
    Man::Event().Send(EventDefine::Boss_Stage_Active, {2});
    EXPECT_EQ(NextCasts(5), (Ids{2002006, 2002001, 20, 2002006, 2002001}));
    Smash();
    Step(5);
    EXPECT_EQ(messages, (Ids{8, 8}));
    EXPECT_EQ(qtes, Ids{2});
}

// A blow of 0.4 leaves 0.6, under the 70 percent at which the dragon takes off with skill 21. In
// the air it is invincible and casts 7, it comes down with 22 and can be hurt again, and the cycle
// begins anew.
TEST_F(AIScriptsTest, TheDragonFightsOnTheGroundAndInTheAirInTurn) {
    for (const int id : {21, 22, 23}) AddBlow(id, id == 23 ? 20 : 0, 50);
    Start("AIBossFightBlueDragon",
          Fighting(R"j("fightAction": ["attack"], "groundSkills": [1], "zhuaJiSkill": [1, 6], "moNengSkill": [2, 3],
        "percent70SkySkill": 7, "percent30SkySkill": 8, "skySkillCD": 4, "triggerId": 11, "startTriggerTime": 1, "magicAreaSkill": 23,
        "QTE": [1, 2, 3, 4, 5, 6], "flyAction": ["attack", "fly"], "transitionSkill": [21, 22], "messages": ["Stage(1)", "0"])j"));
    // The fight takes minutes, which the player has to survive.
    player->SetStateValue(Value::Invincible, true);
    EXPECT_TRUE(Casts(3));
    EXPECT_EQ(qtes, Ids{2});
    Strike(nullptr, *caster, HP * 0.4f);
    EXPECT_TRUE(Casts(21));
    EXPECT_TRUE(caster->GetStateValue(Value::Invincible));
    EXPECT_TRUE(Casts(7, 20));
    EXPECT_TRUE(Casts(22, 50));
    EXPECT_FALSE(caster->GetStateValue(Value::Invincible));
    EXPECT_TRUE(Casts(2, 20));
    EXPECT_EQ(NextCasts(1), Ids{3}) << "the thorn follows the grip";
    EXPECT_EQ(qtes, (Ids{2, 4}));
    // The trigger is made usable, set off and locked again, in this order and once.
    EXPECT_EQ(told, "11 SetCanUse True 11 Active 11 SetCanUse False ");
    EXPECT_TRUE(Casts(21, 100));
    EXPECT_EQ(messages, Ids{1});
}

// The boss falls into a coma at 0.5 and can't be a target, while its partner comes from its
// waiting place to fight and goes back. The five messages are numbered in the order in which the
// two scripts have to send them, so a step out of turn shows at once.
TEST_F(AIScriptsTest, TheFurnaceBossFaintsWhileItsPartnerFights) {
    AddScript<AIConfigX>(
        6, "AIBossQuark",
        Fighting(R"j("showTime": [3], "msgs": ["Stage(3)"], "upAction": "attack", "downAction": "attack",
        "delayTime": 1, "bottomPos": [30, 0, 0], "topPos": [0, 0, 4], "downMsg": "Stage(2)")j"));
    Start(
        "AIBossGuLuSi",
        Fighting(
            R"j("stateHP": [0.5], "quarkID": 50, "aniName": ["attack", "fly", "attack"], "comaTime": [4], "closeMsg": "Stage(1)",
        "AfterShiHunMsg": ["Stage(4)"], "openMsg": "Stage(5)", "furnaceAction": "attack", "furnaceTime": 0.5, "skills1": [2], "skills2": [3])j"),
        {0, 0, 2}, "2, 3");
    Role& quark = *Man::Roles()->CreatRole(AddRoleRow({.attacks = {1}, .row = R"("AIRule": 6)"}, 50), true);
    EXPECT_EQ(NextCasts(2), (Ids{2, 1}));
    EXPECT_TRUE(IsAt(quark, {30, 0, 0}));
    EXPECT_NEAR(Smash(), 0.5, 1e-4);
    EXPECT_TRUE(Reaches("spell", &quark));
    EXPECT_FALSE(caster->IsTargetAvailable());
    EXPECT_TRUE(Casts(3));
    EXPECT_TRUE(IsAt(quark, {30, 0, 0}));
    EXPECT_EQ(messages, (Ids{1, 2, 3, 4, 5}));
}

TEST_F(AIScriptsTest, BossesTakeUpAgainWhatAStoryHasCutOff) {
    // Begins a new scene under the same rule number: the old roles go, a step lets them vanish,
    // and the lists are emptied, as messages and qtes would otherwise still hold those of the
    // scene before.
    const auto next = [&](const char* script, const std::string& row, const char* skills) {
        if (caster) caster->Destroy();
        if (player) player->Destroy();
        Step(0.1f);
        casts.clear(), messages.clear(), qtes.clear();
        Start(script, Fighting(row), {0, 0, 2}, skills);
        player->SetStateValue(Value::Cant_Dead, true);
    };
    next("AIHPEnemyJZ", R"j("triggerHP": [0.7], "msg": ["Stage(1)"], "waitTime": [2], "skills": [2])j", "2");
    Smash();
    CutOff("waitWhile");
    EXPECT_TRUE(Casts(2));

    next("AIJiaoHuan", R"("attackID": [1], "lastSkillID": 5, "useLastSkillHPPecent": 0.1, "endQTEID": [3, 4])", "5");
    Smash();
    CutOff("lastSkill");
    // The story took the cast of the last skill away, but the event that closes the fight has to
    // come nevertheless.
    EXPECT_TRUE(StepUntil([] { return !qtes.empty(); })) << "AIJiaoHuan";

    // With useLastSkillHPPecent at 1 the last skill is due at full health, so no blow is needed
    // first.
    next("AIScorpion",
         R"("attackID": [1], "normalSecondStageSkills": [5], "useLastSkillHPPecent": 1, "endQTEID": [1, 2])", "5");
    CutOff("lastSkill");
    EXPECT_TRUE(StepUntil([] { return !qtes.empty(); })) << "AIScorpion";

    // Each state between falling into the coma and closing the furnace is cut off in a fight of
    // its own. Wherever that happens, the boss must end as a target again, cast skill 3 and send
    // its opening message once.
    for (const char* state : {"coma", "comaing", "wakeup", "idleAfterShihun", "furnaceAction"}) {
        next("AIBossGuLuSi",
             R"j("stateHP": [0.5], "aniName": ["attack", "fly", "attack"], "comaTime": [1], "openMsg": "Stage(5)",
            "shihunWaitTime": [0, 1], "furnaceAction": "attack", "furnaceTime": 0.8, "skills2": [3])j",
             "3");
        Smash();
        CutOff(state);
        Step(0.1f);
        // The plate of the role and whether it can be a target must go together, also right after
        // the story.
        EXPECT_EQ(caster->UI().RenderEnable(), caster->IsTargetAvailable()) << state << ": its plate";
        EXPECT_TRUE(Casts(3, 15)) << state;
        EXPECT_TRUE(caster->IsTargetAvailable()) << state;
        EXPECT_EQ(messages, Ids{5}) << state;
    }

    for (const int id : {21, 22}) AddBlow(id, 0, 50);
    Man::Roles()->CreatRole(AddRoleRow({}, 51), {9, 0, 0}, {}, true);
    next("AIKenruis", R"("stage1HP": 0.8, "stage2HP1": 0.6, "connectRoleID1": 51, "stage2ChangeSkill": 21,
        "stage2SuccessSKill": 22)",
         "21, 22");
    // The first blow holds at 0.8 and the second, after the change of stage, at 0.6, where the
    // chain to role 51 begins.
    Smash();
    Step(2);
    Smash();
    CutOff("chainSkill1");
    EXPECT_TRUE(Casts(22)) << "the chain is closed";

    for (const char* state : {"flyUpAction", "skillAnyingStart", "skillAnyingEnd"}) {
        next("AIBossFightBlueDragon",
             R"j("fightAction": ["attack"], "groundSkills": [1], "moNengSkill": [2, 3], "percent70SkySkill": 7,
            "percent30SkySkill": 8, "skySkillCD": 4, "flyAction": ["attack", "fly"], "transitionSkill": [21, 22])j",
             "");
        EXPECT_TRUE(Casts(3));
        Strike(nullptr, *caster, HP * 0.4f);
        // Waits up to 60 s, since some of these states come late in the flight, longer than the 20
        // s that Reaches inside CutOff allows.
        EXPECT_TRUE(StepUntil([&] { return caster->AI().StateMachine().CurrentStateName() == state; }, 60));
        CutOff(state);
        // By the last of the states skill 7 is already behind the dragon, so it is not awaited
        // again there.
        if (state != std::string("skillAnyingEnd")) {
            EXPECT_TRUE(Casts(7, 20)) << state;
        }
        EXPECT_TRUE(Casts(2, 70)) << state;
        EXPECT_FALSE(caster->GetStateValue(Value::Invincible)) << state;
    }
}

// The blow that starts the coma falls while the cyclone of 1 s still holds the boss. The control
// must not swallow the steps of the script: it wakes, casts skill 3 and sends its message once.
TEST_F(AIScriptsTest, ACycloneDoesNotKeepABossInItsComa) {
    constexpr int Cyclone = 900;
    AddBuff(Cyclone, "BuffCyclone", {1, 5, 3, 0, 0});
    Start("AIBossGuLuSi",
          Fighting(R"j("stateHP": [0.5], "aniName": ["attack", "fly", "attack"], "comaTime": [1], "openMsg": "Stage(5)",
        "furnaceAction": "attack", "furnaceTime": 0.5, "skills2": [3])j"),
          {0, 0, 2}, "3");
    player->SetStateValue(Value::Cant_Dead, true);
    Step(0.1f);
    Battle::AddBuff(BuffInfo(Cyclone, player->Owner()), {caster});
    Smash(); // while it is drawn away
    EXPECT_TRUE(Casts(3));
    EXPECT_TRUE(caster->IsTargetAvailable());
    EXPECT_EQ(messages, Ids{5});
}

// One kill is enough to bring the mage, but at that moment the player cannot be a target. The kill
// has to be remembered, and the casts follow when he can be one again.
TEST_F(AIScriptsTest, TheTempleMageWaitsUntilThePlayerIsATarget) {
    Start("AIMoFaShenDianBoss",
          Fighting(R"j("spellNum": 1, "message": "Stage(1)", "skillID": 7, "flashSkillB": 8, "talkNum": -1,
        "flyNum": -1)j"));
    Step(0.5f);
    player->SetStateValue(Value::Not_Targetable, true); // as he is while he finishes somebody off
    Strike(player.Get(), AddMonster({-5, 0, 0}), 2 * HP);
    EXPECT_FALSE(Casts(8, 2));
    player->SetStateValue(Value::Not_Targetable, false);
    EXPECT_EQ(NextCasts(2), (Ids{8, 7}));
}

// The first stay of the partner would last 20 s, so it has told nothing when the boss is struck
// again. The second call has to close it with message 3 at once and then run its own stay: 0.2 s
// of delay and 1 s of show fit into the 2 s before message 6.
TEST_F(AIScriptsTest, CalledAgainThePartnerOfTheFurnaceBossStillTellsOfHisStay) {
    StartWithPartner(R"("showTime": [20, 1], "delayTime": 0.2)");
    Step(0.1f);
    Smash();
    Step(0.1f);
    // The boss cannot be hurt in its coma; a blow before this would be lost and start no phase.
    ASSERT_TRUE(StepUntil([&] { return !caster->GetStateValue(RoleStateValue::Invincible); }));
    EXPECT_EQ(messages, Ids());
    Smash();
    Step(0.1f);
    EXPECT_EQ(messages, Ids{3});
    Step(2);
    EXPECT_EQ(messages, (Ids{3, 6}));
}

// The partner takes 5 s to come and both calls fall before that. The 8 s at the end leave room for
// the delay and two stays of 1 s, each of which must send its own message.
TEST_F(AIScriptsTest, CalledTwiceBeforeHeComesThePartnerTellsOfBothStays) {
    StartWithPartner(R"("showTime": [1, 1], "delayTime": 5)");
    for (int phase = 0; phase < 2; ++phase) {
        Step(0.1f);
        Smash();
        Step(0.1f);
        ASSERT_TRUE(StepUntil([&] { return !caster->GetStateValue(RoleStateValue::Invincible); }));
    }
    Step(8);
    EXPECT_EQ(messages, (Ids{3, 6}));
}

TEST_F(AIScriptsTest, TheTempleMageCountsThePlayersKills) {
    Start("AIMoFaShenDianBoss",
          Fighting(R"j("spellNum": 1, "pointA": [5, 0, 5], "message": "Stage(1)", "skillID": 7, "flashSkillB": 8,
        "talkNum": 2, "storymsg": "Stage(2)", "flyNum": 2, "flyupAction": "attack")j"));
    const auto kill = [&] { Strike(player.Get(), AddMonster({-5, 0, 0}), 2 * HP); };
    // Without a kill the mage casts nothing and goes to pointA. The first kill meets spellNum 1,
    // the second meets both talkNum and flyNum 2.
    EXPECT_FALSE(Casts(8, 1));
    EXPECT_TRUE(IsAt(*caster, {5, 0, 5}));
    kill();
    EXPECT_EQ(NextCasts(2), (Ids{8, 7}));
    kill();
    EXPECT_TRUE(Reaches("flyUpAction"));
    Step(3);
    EXPECT_EQ(messages, (Ids{1, 2}));
}

TEST_F(AIScriptsTest, AChainHealsTheBossUntilItsOtherEndIsKilled) {
    // Skills 2401110 and 2401112 and the effect are in no field of the row: the script asks for
    // them by these numbers, so they have to be registered under them.
    for (const int id : {21, 22, 23, 24, 2401112}) AddBlow(id, 0, 50);
    AddBlow(2401110, 30, 50);
    AddEffect(911447420);
    Role& first = *Man::Roles()->CreatRole(AddRoleRow({}, 51), {9, 0, 0}, {}, true);
    Role& second = *Man::Roles()->CreatRole(AddRoleRow({}, 52), {-9, 0, 0}, {}, true);
    Start(
        "AIKenruis",
        Fighting(
            R"("stage1Skills": [7], "stage1SkillMinDis": [4], "stage1AutoBack": [true], "stage1HP": 0.8, "stage2ChangeSkill": 21,
        "stage2SuccessSKill": 22, "stage2FailSkill": 23, "stage2AddHPPecent": 0.1, "stage2HP1": 0.6, "connectRoleID1": 51, "stage2HP2": 0.3,
        "connectRoleID2": 52, "stage3ChangeSkill": 24)"),
        {0, 0, 2}, "7, 21, 22, 23, 24, 2401110");
    EXPECT_TRUE(Casts(7));
    EXPECT_GT(Gap(), 4);
    EXPECT_NEAR(Smash(), 0.8, 1e-4);
    Step(0.1f);
    // The change of stage plays a story, and the next blow has to wait until it is over.
    ASSERT_TRUE(StepUntil([] { return !Man::Story()->IsRuning(); }));
    EXPECT_NEAR(Smash(), 0.6, 1e-4);
    EXPECT_EQ(NextCasts(2), (Ids{21, 22}));
    // Nobody broke the chain, so skill 22 closes it and the boss gets stage2AddHPPecent back: 0.6
    // + 0.1.
    EXPECT_NEAR(caster->HPPecent(), 0.7, 1e-4);
    EXPECT_TRUE(first.GetStateValue(Value::Invincible));
    // Now each chain is broken by the death of its other end, first at 0.6 and then at 0.3.
    for (const auto& [end, share] : {std::pair{&first, 0.6}, {&second, 0.3}}) {
        EXPECT_NEAR(Smash(), share, 1e-4);
        ASSERT_TRUE(Casts(21));
        end->Die();
        // No step lies between the death and this check, so the failing skill has to begin in the
        // very call that kills.
        EXPECT_EQ(casts.back(), 23);
        Step(2);
    }
    Smash();
    EXPECT_EQ(NextCasts(2), (Ids{24, 2401110}));
    Step(2.1f);
    // For a while the player is lent a skill, which must be taken back when the boss is dead.
    EXPECT_EQ(player->Skill()->TempSkill(), 2401112);
    Smash();
    EXPECT_TRUE(caster->IsDead());
    EXPECT_TRUE(StepUntil([&] { return player->Skill()->TempSkill() == 0; }));
}

// With monsterNum 1 a single flier may fight at a time. The second one, under the same rule, stays
// in FlyWait until the first is destroyed, and the rider of the first goes with it.
TEST_F(AIScriptsTest, FliersWaitUntilThereIsRoomInTheFight) {
    Man::Roles()->CreatRole(AddRoleRow({}, 50), {0, 0, 15}, {}, true);
    AddRoleRow({}, 51);
    Start("AIFlyMonster",
          Fighting(
              R"j("qishouID": 51, "dragonID": 50, "monsterNum": 1, "distance": 3, "radius": 1, "flyidleAction": "fly",
        "flyWaitSkillID": 7, "flyToTargetSkillID": 8, "skillIDs": [9], "eventHP": [0.5], "msgs": ["Stage(1)"])j"),
          {0, 0, 2}, "7, 8, 9");
    const Ref<Role> rider = caster->Partner().Rider();
    ASSERT_TRUE(rider);
    EXPECT_EQ(NextCasts(2), (Ids{8, 9}));
    Role& next = AddMonster({5, 0, 0}, R"("AIRule": 5, "SkillID": [7, 8, 9])");
    EXPECT_TRUE(Reaches("FlyWait", &next));
    EXPECT_NEAR(Smash(), 0.5, 1e-4);
    Step(0.1f);
    EXPECT_EQ(messages, Ids{1});
    caster->Destroy();
    EXPECT_FALSE(rider);
    EXPECT_TRUE(Reaches("FlyToTarget", &next));
}

// At speed 10 a distance of 12 takes 1.2 s, so 1.4 s are enough. It is lifted to 5 first and must
// keep that height.
TEST_F(AIScriptsTest, OneFliesPastAndDies) {
    Start("AIFlyThenDie", R"("flyAction": "fly", "speed": 10, "distance": 12)", {20, 0, 0}).SetPosition({0, 5, 0});
    ASSERT_TRUE(StepUntil([&] { return caster->IsDead(); }, 1.4f));
    EXPECT_TRUE(IsAt(*caster, {0, 5, 12}));
}

TEST_F(AIScriptsTest, ShootersOfTheSkyFireWhileTheyAreSeen) {
    Start("AISkyShooter", Fighting(R"("shootSkillID": 7)"), {3, 0, 10}, "9");
    Step();
    EXPECT_FALSE(caster->Motion().UseGravity());
    EXPECT_TRUE(Casts(7, 1));
    const auto next = [&](int id, const char* script, const char* row) {
        // Gives the last skill its 3 s to cool down, then puts the shooter back to the origin
        // without a turn, so each script starts from the same place.
        Step(3);
        AddScript<AIConfigX>(id, script, Fighting(row));
        caster->SetPosition({});
        caster->SetRotationEuler({});
        caster->AI().Play(id);
    };
    next(6, "AISkyBomber", R"("bombSkillID": 8, "bombRandomTimeMin": 1, "bombRandomTimeMax": 1)");
    // Both bounds of the random time are 1, which takes chance out: nothing for 0.9 s, then the
    // bomb by 1.4 s.
    EXPECT_FALSE(Casts(8, 0.9f));
    EXPECT_TRUE(Casts(8, 0.5f));
    next(7, "AISkyStandShooter", "");
    EXPECT_TRUE(Casts(9));
    EXPECT_TRUE(IsAt(*caster, {}));
    next(8, "AISkyMoveStandShooter", R"("stopDisMin": 5, "stopDisMax": 5)");
    EXPECT_TRUE(Reaches("spell"));
    EXPECT_NEAR(Gap(), 5.5, 0.2);
}

// The weak enemy is three times as far away as the strong one, so a guard that chose by distance
// would hit the wrong one.
TEST_F(AIScriptsTest, AGuardGoesForTheWeakestAndJumpsAfterItsLeader) {
    Start("AITargetLowHP", Fighting(R"("range": 10, "stopDis": 2, "followDistance": 4, "transDis": 12)"))
        .SetGroup(GroupType::Player);
    Step(0.5f);
    caster->Partner().SetLeader(player);
    const Ref<Role> strong = &AddMonster({2, 0, 0}), weak = &AddMonster({-6, 0, 0});
    Strike(nullptr, *weak, 10);
    // More than one, because the blow that weakened it counts as a hit already.
    EXPECT_TRUE(StepUntil([&] { return HitsOn(weak) > 1; }));
    EXPECT_EQ(HitsOn(strong), 0);
    // Further than transDis 12, so the guard jumps instead of walking and lands 2 short of its
    // leader, which is its stopDis.
    player->SetPosition({15, 0, 15});
    EXPECT_TRUE(StepUntil([&] { return IsAt(*caster, {15, 0, 13}, 0.5f); }, 2));
}

TEST_F(AIScriptsTest, CompanionsLetThroughWhomTheyFollow) {
    for (const float x : {-1.5f, 1.5f}) AddWall({x, 0, 4}, 1, 10); // a dead end, 2 m wide
    AddWall({0, 0, 9.5f}, 4, 1);
    AddScript<AIConfigX>(6, "AINPCFollow", "");
    AddScript<AIConfigX>(7, "AITargetLowHP",
                         Fighting(R"("range": 10, "stopDis": 2, "followDistance": 4, "transDis": 12)"));
    AddBuff(8, "BuffDaze", {2});
    player = &AddPlayer();
    // Walks in a direction as if steered by hand, then stands for 2 s so that the companions can
    // settle.
    const auto walk = [&](float direction, float seconds) {
        player->Data().CurrentDirection = {0, 0, direction};
        player->AI().StartDirectionMove();
        Step(seconds);
        player->Data().CurrentDirection = {};
        player->AI().StartIdle();
        Step(2);
    };
    for (const int script : {6, 7}) {
        player->SetPosition({0, 0, -3});
        // Two side by side fill the way. caster is left pointing to the second, which the checks
        // below look at.
        for (const float x : {-0.6f, 0.6f}) {
            caster = &AddMonster({x, 0, -6}, R"("AIRule": )" + std::to_string(script));
            caster->SetGroup(GroupType::Player);
            caster->Partner().SetLeader(player);
        }
        Step(0.1f);
        walk(1, 3);
        EXPECT_GT(player->Position().z, 8);
        EXPECT_GT(caster->Position().z, 4);
        player->ChangeBody(OtherModel); // and is as free in another body
        // Dazed for 2 s, the companion cannot step aside, so the player gets out only if he may
        // pass through it.
        Battle::AddBuff(BuffInfo(8, player->Owner()), {caster});
        walk(-1, 3);
        EXPECT_LT(player->Position().z, -4) << script;
        EXPECT_LT(Gap(), 5) << script;

        // The last one turns against him, while he stands in it.
        player->SetPosition(caster->Position() + Vec3{0, 0, -0.2f});
        Step();
        // Whether its script stops or it changes sides, it no longer lets the player through, and
        // he has to be pushed out of it.
        script == 7 ? caster->AI().Stop() : caster->SetGroup(GroupType::BadGuy);
        Step(0.3f);
        EXPECT_GT(Gap(), 0.95f) << script;
        caster->AI().Stop();
        player->SetPosition(caster->Position() + Vec3{0, 0, -3});
        // Walks straight at the companion, which is now an obstacle and has to stop him.
        walk(1, 1);
        EXPECT_LT(player->Position().z, caster->Position().z - 0.9f) << script;
        // Goes through a copy of the list, as destroying a role may change the one that the
        // manager keeps.
        for (const auto& role : RoleManager::RoleList(Man::Roles()->Roles()))
            if (role && role != player) role->Destroy();
        Step(0.1f);
    }
    // Leaves TearDown no caster to examine; all the companions are gone.
    caster = nullptr;
}

// The leader stands between the guard and an enemy at 1.6, and blow 20 reaches just 1. In the open
// the guard must go round and keep off him; between the walls it may stand in him, but must fight
// as often.
TEST_F(AIScriptsTest, AGuardFightsBesideItsLeaderAndThroughHimOnlyWhereThereIsNoRoom) {
    AddBlow(20, 0, 1);
    AddScript<AIConfigX>(5, "AITargetLowHP",
                         Fighting(R"("range": 10, "stopDis": 2, "followDistance": 4, "transDis": 12)"));
    player = &AddPlayer();
    const Ref<Role> enemy = &AddMonster({0, 0, 1.6f}, R"("IsStatic": true)");
    for (const bool isNarrow : {false, true}) {
        if (isNarrow)
            for (const float x : {-1.5f, 1.5f}) AddWall({x, 0, 0}, 1, 16);
        caster = &AddAlly({0, 0, -3}, R"("AIRule": 5, "AttackID": [20])");
        caster->Partner().SetLeader(player);
        // The enemy lives through both rounds, so the hits of the first have to be left out of the
        // second.
        const int before = HitsOn(enemy);
        Step(6);
        EXPECT_GT(HitsOn(enemy), before + 5) << isNarrow;
        if (!isNarrow) EXPECT_GT(Gap(), 0.95f);
        caster->Destroy();
        Step(0.1f);
    }
}

// Two allies at the leader's sides close the short way round. Passing through him is allowed,
// staying is not: of 12 s, less than 2 may be spent within 0.9 of him.
TEST_F(AIScriptsTest, AGuardWhoHasGotThroughItsLeaderInTheOpenDoesNotFightInsideHim) {
    AddBlow(20, 0, 1);
    AddScript<AIConfigX>(5, "AITargetLowHP",
                         Fighting(R"("range": 10, "stopDis": 2, "followDistance": 4, "transDis": 12)"));
    player = &AddPlayer();
    const Ref<Role> enemy = &AddMonster({0, 0, 1.6f}, R"("IsStatic": true)");
    for (const float x : {-1.1f, 1.1f}) AddAlly({x, 0, 0}); // he has to go through him
    caster = &AddAlly({0, 0, -3}, R"("AIRule": 5, "AttackID": [20])");
    caster->Partner().SetLeader(player);
    float inside = 0;
    for (float time = 0; time < 12; time += FrameTime) {
        Step();
        inside += Gap() < 0.9f ? FrameTime : 0;
    }
    EXPECT_GT(HitsOn(enemy), 0);
    EXPECT_LT(inside, 2);
}

TEST_F(AIScriptsTest, ThePlayerFightsHisWayAlongThePath) {
    auto* path = engine::Node::Create("path")->Add<PathPoints>();
    path->ID = 1;
    path->points = {{0, 0, 0}, {0, 0, 10}, {10, 0, 10}}; // beside which his way ends, in the middle of a cell
    PathPoints::SetMainPath(1);
    AddScript<AIConfigX>(100, "AIPlayerFight", Fighting(R"("findTargetDis": 3)"));
    AddSkill(20, "SkillRush", R"("animationName": "run", "rushSpeed": 10)");
    MainPlayer& hero = SpawnPlayer({}, {.attacks = {1}, .row = R"("RushSkillID": 20)"});
    // Found only from within 3, so the hero has to walk most of the first leg before he meets it.
    const Ref<Role> wolf = &SpawnMonster({1, 0, 8}, {.hp = 150});
    // Allies stand on the last two points, so he cannot come to rest exactly there; hence the
    // tolerance of 1.2 at the end.
    for (const Vec3 point : {path->points[1], path->points[2]}) AddAlly(point); // who don't make room
    EXPECT_TRUE(hero.SetAutoGame(true));
    EXPECT_TRUE(StepUntil([&] { return wolf->IsDead(); }));
    const auto isThere = [&] { return IsAt(hero, path->LastPoint(), 1.2f); };
    EXPECT_TRUE(StepUntil(isThere));
    EXPECT_TRUE(Reaches("idle", &hero));
    Step(0.1f);
    // Having arrived he must stay idle for a whole second and not set out again towards the point
    // that is taken.
    EXPECT_FALSE(StepUntil([&] { return hero.AI().StateMachine().CurrentStateName() != "idle"; }, 1));
    hero.SetPosition({0, 0, 5});
    EXPECT_TRUE(StepUntil(isThere)) << "wherever he was put";
    for (const auto& [id, script] : {std::pair{6, "AIPlayerFlagPvP"}, {7, "AIPlayerFlagPvPPro"}}) {
        AddScript<AIConfigX>(id, script, Fighting(""));
        hero.AI().Play(id);
        Role& enemy = SpawnMonster({10, 0, 14});
        Step(0.1f);
        EXPECT_EQ(hero.AI().CurrentTarget(), &enemy);
        enemy.Destroy();
    }
}

TEST_F(AIScriptsTest, BystandersFollowRelaxAndWander) {
    Start("AIDefault", R"("class": "BaseFightAIData")");
    Step(3);
    EXPECT_TRUE(caster->Behavior().IsState<Idle>());
    EXPECT_EQ(caster->Position(), Vec3());
    caster->Destroy();

    Start("AINPCFollow", "", {0, 0, 10});
    ASSERT_TRUE(Reaches("runto") && Reaches("idle"));
    EXPECT_NEAR(Gap(), 2.9, 0.2);
    player->SetPosition(caster->Position() + Vec3{3.5f, 0, 0});
    Step(1);
    // He is now 3.5 away and the follower does not move: it starts again only at a greater
    // distance than the one at which it stops, which keeps it from twitching.
    EXPECT_NEAR(Gap(), 3.5, 0.01);

    AddScript<AIConfigX>(6, "AINPCRelax", R"("clipName": "fly")");
    caster->AI().Play(6);
    EXPECT_TRUE(Reaches("relax") && Reaches("idle") && Reaches("relax"));

    // Equal bounds make both the radius and the rest certain, so each leg has to end about 12 from
    // the origin.
    AddScript<AIConfigX>(7, "AIOtherPlayerPatrol", R"("Radius": [12, 12], "IdleTime": [1, 1])");
    caster->AI().Play(7);
    for (int leg = 0; leg < 2; ++leg) {
        ASSERT_TRUE(Reaches("runto") && Reaches("idle"));
        EXPECT_NEAR(caster->Position().Length(), 12, 0.6);
    }

    AddScript<AIConfigX>(
        8, "AIRandomPatrolSkill",
        R"("idleTime": [1, 1], "Radius": [3, 3], "skillTime": [8, 8], "skillTriggerRate": 1, "skillID": 20)");
    AddSkill(20, "SkillAreaAttack", R"("animationName": "attack")", R"("targetType": 0)");
    caster->AI().Play(8);
    // Holds as soon as the script is played, before any step.
    EXPECT_TRUE(caster->GetStateValue(Value::Invincible));
    ASSERT_TRUE(Reaches("runto") && Reaches("idle"));
    EXPECT_NEAR(caster->Position().Length(), 3, 0.6);
    EXPECT_TRUE(Casts(20));

    // The radius from 3 to 9 gives ways of different length and skillTime 99 keeps the skill out,
    // so what is measured is the rest alone: 2 s from arriving to setting out.
    AddScript<AIConfigX>(9, "AIRandomPatrolSkill", R"("idleTime": [2, 2], "Radius": [3, 9], "skillTime": [99, 99])");
    caster->AI().Play(9);
    for (int walk = 0; walk < 3; ++walk) {
        ASSERT_TRUE(Reaches("runto") && Reaches("idle"));
        const float start = engine::Time::Now();
        ASSERT_TRUE(Reaches("runto"));
        EXPECT_NEAR(engine::Time::Now() - start, 2, 0.1) << "it rests as long after a long way";
    }
}
