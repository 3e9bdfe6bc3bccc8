/*
 * Runs AI scripts on a role in a simulated fight and checks the names of the states they pass
 * through. Script turns a script name, a configuration row and a list of states into a Trial, and
 * the TRIALS tables group these. AIPhasesTest drives the same kind of fight by hand where exact
 * times, HP or reuse of a role matter. Both ways register the skills and the script row before the
 * line-up, and start the script by its id last.
 */
#include "base/Format.h"
#include "engine/core/Time.h"
#include "support/game/Trials.h"
#include "world/ai/BaseAI.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/roles/RoleAttribute.h"

namespace {

// Id under which a script row is added and then played, so AddScript and Play have to agree on it.
constexpr int AI = 5;

/// Skill 1 is an attack; 2 and 3 cool down; 7 and 8 reach far as well.
void AddBlows() {
    for (const int id : {1, 2, 3, 7, 8})
        Fight::AddSkill(id, "SkillAreaAttack", R"("animationName": "attack", "attackRange": 3, "attackAngle": 90)",
                        base::Format(R"("coolDownTime": {0}, "spellDistance": {1})", id == 1 ? 0 : 3, id < 7 ? 2 : 50));
}

// Distances shared by most rows, merged with the fields of the single script. Scripts that need
// none of them pass their row without this call.
std::string Fighting(const std::string& row = {}) {
    return MergeFields(
        R"("findTargetDis": 20, "lostTargetDis": 30, "choseTargetDis": 5, "followDis": 2, "remoteFollowDis": 3)", row);
}

// Steps until the state machine of the caster is in that state and returns false if 20 runs out
// first. The caster has to exist for as long as this waits.
bool Reaches(Fight& fight, std::string_view state) {
    return fight.StepUntil([&] { return fight.Caster().AI().StateMachine().CurrentStateName() == state; }, 20);
}

/// A monster loses half of its HP as its script begins, and has to go through those states in their order.
Trial Script(const std::string& name, const std::string& row, Names states, Names stays = {}) {
    // The lambdas capture by copy because they run after this function has returned and its
    // reference parameters may be gone.
    return {.name = name,
            .prepare =
                [=](Fight& fight) {
                    AddBlows();
                    Fight::AddScript<AIConfigX>(AI, name, row);
                    fight.LineUp(false, {{0, 0, 6}}, R"("AttackID": [1], "SkillID": [2, 3, 7, 8])");
                },
            .start =
                [](Fight& fight) {
                    fight.Caster().AI().Play(AI);
                    EXPECT_TRUE(fight.Caster().AI().CurrentAI());
                    // The blow comes after Play so that the script is already running when HP
                    // drops. Half of the HP lies below the 0.7 that many rows use as their
                    // threshold.
                    Fight::Strike(nullptr, fight.Caster(), Fight::HP / 2);
                },
            .isOver = [](Fight& fight) { return !fight.caster || !fight.caster->AI().CurrentAI(); },
            .stop = [](Fight& fight) { fight.Caster().AI().Stop(); },
            .play =
                [=](Fight& fight) {
                    // Each search goes on from where the last one ended, with a fresh limit of 20.
                    // A name listed again after another, as in idle, spell, idle, spell, therefore
                    // asks for a return to that state.
                    for (const std::string& state : states) EXPECT_TRUE(Reaches(fight, state)) << state;
                    fight.Step(1);
                    // The script may have removed its own role by now, so the pointer is tested
                    // before use.
                    if (fight.caster) fight.caster->AI().Stop();
                },
            .stays = std::move(stays),
            .clips = {{.name = "fly", .loop = true}}};
}

} // namespace

TRIALS(MeleeAIs, Script("AIEnemyJZ", Fighting(), {"idleAWhile", "spell"}),
       Script("AIEnemyWithOneRushSkill", Fighting(R"("attackID": 1, "rushSkillID": 7, "rushMinDis": 3)"), {"spell"}),
       Script("AIHPEnemyJZ", Fighting(R"("triggerHP": [0.7], "msg": ["0"], "waitTime": [1], "skills": [2])"),
              {"waitWhile", "spell"}),
       Script("AIHPBomber", Fighting(R"("explodeHP": [0.7], "explodeSkill": [7])"), {"spell"}),
       Script("AIMoFaShenDianStone", Fighting(R"("explodeHP": [0.7], "skills": [7])"), {"spell"}),
       Script("AIFuHuaZhiYuan", Fighting(R"("triggerHP": [1, 0.7], "skills": [2, 3])"), {"spell"}),
       Script("AIYingLingDianBoss", Fighting(R"("eventHP": 0.7)"), {"InvincibleSpell", "InvincibleIdle"}));

TRIALS(RangedAIs, Script("AIEnemyYCSimple", Fighting(R"("keepDis": 4, "fleeStopDis": 7)"), {"spell"}),
       Script("AIEnemyYCAttackKnight", R"("targetID": 9000, "targetSkill": 7)", {"spell", "idle"}),
       Script("AITower", Fighting(), {"spell"}),
       Script("AIBomber", Fighting(R"("keepDis": 6, "explodeDis": 1, "explodeSkill": 2, "yuanSkill": 7)"),
              {"flee", "spell", "focus"}),
       Script("AIEnemyOneTarget", Fighting(R"("targetID": 9000, "attackTime": 2, "beforeWarningTime": 0.5)"),
              {"idle", "spell", "idle", "spell"}),
       Script("AIEnemyUseSkillThenDestroy", Fighting(R"("specifiedSkillID1": 2, "specifiedSkillID2": 3)"),
              {"spellSkillA", "spellSkillB"}));

// The action names in these rows refer to clips: "attack" is the animation of the skills from
// AddBlows, "fly" the looping clip that Script adds.
TRIALS(BossAIs,
       Script("AIJiaoHuan", Fighting(R"("attackID": [1], "middleSkillID": 7, "useMiddleSkillHPPecent": 0.7)"),
              {"middleSpell", "spell"}),
       Script("AIScorpion", Fighting(R"("attackID": [1], "normalFirstStageSkills": [7])"), {"spell"}),
       Script("AIBossFightBlueDragon", Fighting(R"("groundSkills": [1], "moNengSkill": [2, 3], "percent70SkySkill": 7,
                  "percent30SkySkill": 7, "skySkillCD": 1, "flyAction": ["attack", "fly"], "transitionSkill": [8, 8])"),
              {"flyUpAction", "skillAnyingStart", "spellSkySkill"}),
       Script("AIBossGuLuSi", Fighting(R"("stateHP": [0.7], "aniName": ["attack", "fly", "attack"], "comaTime": [1],
                  "furnaceAction": "attack")"),
              {"coma", "comaing", "wakeup", "furnaceAction", "spell"}),
       Script("AIBossQuark", Fighting(R"("bottomPos": [9, 0, 0])"), {"idlehide"}),
       Script("AIMoFaShenDianBoss", Fighting(R"("spellNum": -1, "flyupAction": "attack")"), {"flyUpAction"}),
       Script("AIKenruis", Fighting(R"("stage1Skills": [7], "stage1SkillMinDis": [7], "stage1AutoBack": [true])"),
              {"fleeToSpell", "normalSkill", "combo"}));

TRIALS(FlyingAIs,
       Script("AIFlyMonster",
              Fighting(R"("monsterNum": 1, "flyidleAction": "fly", "flyToTargetSkillID": 7, "skillIDs": [8])"),
              {"FlyToTarget", "UseSkill", "FlyIdle"}),
       Script("AIFlyThenDie", R"("flyAction": "fly", "speed": 1, "distance": 5)", {"FlyToPos"},
              {"Invincible", "Not_Targetable"}),
       Script("AISkyShooter", Fighting(R"("shootSkillID": 7)"), {"shoot", "move"}),
       Script("AISkyBomber", Fighting(R"("bombSkillID": 7)"), {"bomb", "move"}),
       Script("AISkyStandShooter", Fighting(), {"shoot"}),
       Script("AISkyMoveStandShooter", Fighting(R"("stopDisMin": 3, "stopDisMax": 3)"), {"move", "spell"}));

// With an empty list of states the play step only advances the fight once and stops the script.
TRIALS(PlayerAIs, Script("AIPlayerFight", Fighting(), {"attack"}), Script("AIPlayerFlagPvP", Fighting(), {}),
       Script("AIPlayerFlagPvPPro", Fighting(), {}));

// Pairs such as [1, 1] have equal ends, so a value drawn between them is fixed and the waits stay
// well within the limit of Reaches.
TRIALS(CompanionAIs, Script("AITargetLowHP", Fighting(R"("range": 10)"), {"idle"}),
       Script("AINPCFollow", "", {"runto", "idle"}), Script("AINPCRelax", R"("clipName": "fly")", {"relax", "idle"}),
       Script("AIOtherPlayerPatrol", R"("Radius": [12, 12], "IdleTime": [1, 1])", {"runto", "idle"}),
       Script("AIRandomPatrolSkill",
              R"("idleTime": [1, 1], "Radius": [3, 3], "skillTime": [8, 8], "skillTriggerRate": 1, "skillID": 7)",
              {"spell", "runto"}));

namespace {

// Deriving from Fight as well lets the test bodies call its helpers directly.
class AIPhasesTest : public testing::Test, public Fight {
protected:
    void Start(const std::string& script, const std::string& row) {
        AddBlows();
        AddScript<AIConfigX>(AI, script, row);
        LineUp(false, {{0, 0, 8}}, R"("AttackID": [1])");
        Caster().AI().Play(AI);
    }
    // An error reported during a test fails it here, even if all its own checks passed.
    void TearDown() override { EXPECT_EQ(TakeErrors(), Names()); }
};

} // namespace

TEST_F(AIPhasesTest, AMonsterPausesWalksUpAndIsHeldAtItsThresholdUntilItHasThought) {
    // Every random time has the same minimum and maximum of 1, which makes the times checked below
    // predictable.
    Start("AIHPEnemyJZ", R"("findTargetDis": 20, "choseTargetDis": 20, "lostTargetDis": 20, "followDis": 2,
        "remoteFollowDis": 5, "remoteFollowTimeMin": 1, "remoteFollowTimeMax": 1, "randomAttackTimeMin": 1,
        "randomAttackTimeMax": 1, "randomSkillTimeMin": 1, "randomSkillTimeMax": 1, "triggerHP": [0.5], "skills": [2])");
    // The start time is captured once, here, so each call gives the engine time since the script
    // began.
    const auto seconds = [start = engine::Time::Now()] { return engine::Time::Now() - start; };
    ASSERT_TRUE(Reaches(*this, "idleAWhile"));
    EXPECT_LT(seconds(), 0.05f);
    ASSERT_TRUE(Reaches(*this, "follow"));
    EXPECT_NEAR(seconds(), 1, 0.07f);
    Step();
    EXPECT_EQ(Caster().AI().StateMachine().CurrentStateName(), "spell") << "there is nobody to follow yet";
    ASSERT_TRUE(StepUntil([&] { return IsUsing(Caster(), 1); }));
    // This is 2.5 short of the 8 given to LineUp, a little more than the spellDistance of 2 of
    // skill 1.
    EXPECT_NEAR(Caster().Position().z, 5.5f, 0.15f);
    EXPECT_NEAR(seconds(), 2.1f, 0.2f);

    // The first blow leaves 0.6 of the HP. The second would leave 0.3 but is held at the threshold
    // of 0.5, and the third changes nothing while the script has yet to answer with skill 2.
    Strike(nullptr, Caster(), HP * 0.4f);
    Strike(nullptr, Caster(), HP * 0.3f);
    Strike(nullptr, Caster(), HP * 0.1f);
    EXPECT_EQ(Caster().HP(), HP / 2);
    ASSERT_TRUE(StepUntil([&] { return IsUsing(Caster(), 2); }, 1.1f));
    // Once skill 2 is in use the hold is over, so the same blow of 0.1 now takes HP from 0.5 to
    // 0.4.
    Strike(nullptr, Caster(), HP * 0.1f);
    EXPECT_NEAR(Caster().HP(), HP * 0.4f, 1);
    // Lets the current use of skill 2 pass before looking for another. The 8 that follow outlast
    // its cooldown of 3, so the cooldown can't be what keeps it from being used again.
    Step(1.2f);
    EXPECT_FALSE(StepUntil([&] { return IsUsing(Caster(), 2); }, 8)) << "only once";
}

TEST_F(AIPhasesTest, AThresholdThatWaitsHoldsAgainstALowerOneThatIsListedBeforeIt) {
    Start("AIHPBomber", Fighting(R"("explodeHP": [0.3, 0.7])"));
    // This would leave 0.6, so HP is held at 0.7 although 0.3 comes first in the list. The next
    // blow would end at 0.1, below both thresholds, and still must not move it.
    Strike(nullptr, Caster(), HP * 0.4f);
    Strike(nullptr, Caster(), HP * 0.6f);
    EXPECT_NEAR(Caster().HPPecent(), 0.7f, 1e-4f);
}

TEST_F(AIPhasesTest, ARoleFromThePoolAsksAgainWhetherItMayMove) {
    Start("AIEnemyJZ", Fighting());
    const Role* first = &Caster();
    // Changes a setting on the first role, so that its next use starts from a state machine that
    // was altered.
    Caster().AI().StateMachine().UseValidCheck = false;
    Caster().Destroy();
    Step();
    Role& next = AddMonster({});
    // Only the address is compared, as the first role is already destroyed. Without the same
    // object coming back, the check below would say nothing about reuse.
    ASSERT_EQ(&next, first);
    next.SetStateValue(RoleStateValue::ForbiddenMove, true);
    EXPECT_FALSE(next.AI().MoveToPoint({5, 0, 0}));
}
