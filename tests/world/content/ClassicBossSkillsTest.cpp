/*
 * Runs boss and hero skill scripts in a small arena and checks whom a cast hits, how long it
 * lasts, where the caster ends and which events it raises. A SkillCase holds one cast as data:
 * prepare sets up the arena, play acts while the cast runs, check looks at the result, and TRIALS
 * turns a list of cases into tests. Scenes that need several casts or casters are written out as
 * plain tests. Skill rows refer to buffs, magic objects and roles by number, so these must be
 * registered before the cast that names them.
 */
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/render/Lighting.h"
#include "media/effects/EffectManager.h"
#include "support/game/Trials.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/Battle.h"
#include "world/behaviour/HitStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/buffs/RoleBuff.h"
#include "world/content/skills/Places.h"
#include "world/magic/MagicObjectConfig.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RolePartner.h"
#include "world/scene/EventArguments.h"
#include "world/skills/RoleSkill.h"

using base::Vec3;

namespace {

// The rows below name these by their numbers.
constexpr int Buff = 900, Magic = 700, Minion = 9500;

// The unused Fight lets this serve directly as a case's prepare step, which is called with the
// fight. AddArea and AddLine take theirs for the same reason.
void AddBuff(Fight&) { Fight::AddBuff(Buff, "BuffOneEffect", {2}); }
// Registers the role row only and puts nobody in the arena. A skill that calls 9500, or a test
// that creates one, needs this to have run first.
void AddMinionRow(Fight& fight) { fight.AddRoleRow({.hp = Fight::HP}, Minion); }
/// Strikes once, 1 m around.
void AddArea(Fight&) {
    Fight::AddScript<MagicObjectConfig>(Magic, "MagicArea",
                                        R"("areaTime": 0.2, "useRadius": true, "radiusuCorrect": 1, "checkTimes": 1)");
}
// Shares number 700 with AddArea, so a case registers one or the other. What 700 means in a row
// depends on the case's own prepare step.
void AddLine(Fight&) {
    Fight::AddScript<MagicObjectConfig>(Magic, "MagicLine", R"("connectCostTime": 0.2, "lineEffect": 9101)");
}

bool HasBuff(Role& role) { return role.Ele<RoleBuff>()->GetRunningBuffByID(Buff); }
// Asks for both states together, so a caster who can't be hurt but can still be aimed at doesn't
// pass.
bool IsOutOfReach(const Role& role) {
    return role.GetStateValue(RoleStateValue::Invincible) && role.GetStateValue(RoleStateValue::Not_Targetable);
}
// The half metre is measured in all three axes, so a difference in height counts too. That is why
// places on the floor go through OnGround before they are compared.
void ExpectAt(Vec3 place, Vec3 expected) {
    EXPECT_LT(base::Distance(place, expected), 0.5f) << place.x << ", " << place.y << ", " << place.z;
}
/// The caster hasn't got it a moment before.
FightStep GetsBuffAfter(float seconds) {
    // Brackets the moment from both sides. For 0.5 the fight runs to 0.4 s, where the buff must be
    // missing, and then to 0.6 s, where it must be there. A buff that comes too early fails as
    // surely as one that comes late. Seconds must be more than 0.1, or the first step would not go
    // forward.
    return [seconds](Fight& fight) {
        fight.Step(seconds - 0.1f);
        EXPECT_FALSE(HasBuff(fight.Caster()));
        fight.Step(0.2f);
        EXPECT_TRUE(HasBuff(fight.Caster()));
    };
}
FightStep HasMinionsAt(std::vector<Vec3> places) {
    return [places](Fight& fight) {
        // Minions are matched with places by index, so the places must be listed in the order in
        // which the search returns the roles.
        const auto minions = Man::Roles()->FindRolesByStaticID(Minion);
        // An ASSERT leaves the lambda at once, which keeps the loop below from indexing past the
        // end when too few minions came.
        ASSERT_EQ(minions.size(), places.size());
        for (std::size_t i = 0; i < places.size(); ++i) {
            ExpectAt(minions[i]->Position(), fight.OnGround(places[i]));
            // Called minions must fight on the caster's side, not merely stand in the right spot.
            EXPECT_EQ(minions[i]->Group(), fight.Caster().Group());
        }
    };
}

/// The first parameters of the events of one kind, for as long as it lives.
class Heard : public base::Tracked {
public:
    // Listening starts here, so events sent before the object was made are not in the list. Make
    // it before the step that should raise them.
    explicit Heard(EventDefine kind) : kind_(kind) { Man::Event().Register(kind_, {this, &Heard::Note}); }
    // Must name the same object and method as the registration. Without it the event manager would
    // go on calling Note on an object that is gone.
    ~Heard() { Man::Event().Deregister(kind_, {this, &Heard::Note}); }

    std::vector<int> ids;

private:
    void Note(EventDefine, const base::VariantList& parameters) {
        // An event whose first parameter is no integer is kept as -1. It still lengthens the list
        // and so fails a comparison, where skipping it would hide it.
        ids.push_back(IntArgument(parameters, 0).value_or(-1));
    }

    EventDefine kind_;
};

FightStep BeginsStages(std::vector<int> stages, float within) {
    // The list is copied into the step, because the step runs long after the call that made it has
    // returned.
    return [=](Fight& fight) {
        const Heard heard(EventDefine::Stage);
        fight.Step(within);
        // Compares the whole list, so order, repeats and extra events all matter. An empty list of
        // stages asserts that none began within the time.
        EXPECT_EQ(heard.ids, stages);
    };
}

// A fragment of a row, not a whole one: cases append their own fields to it with a leading comma,
// so it must not end in one. The count of 3 is the three hits that SkillHanBingBaoPo expects.
const std::string Strikes = R"("animationName": "attack", "bindEffect": 9101, "effect1": 9102, "effect2Time": 0.2,
    "effect2": 9102, "effect3Time": 0.5, "effect3": 9102, "attackRange": 1, "deltaTime": 0.6, "count": 3)";

// The areaBuff is the number of Buff, so a case that uses this row also has to run AddBuff.
const std::string Zone = R"("areaStartEffectID": 9102, "areaLoopEffectID": 9101, "areaLoopEffectCreatTime": 0.5,
    "areaTime": 1, "areaRadius": 11, "areaBuff": 900)";

// The two SkillFlame cases show the two limits. With an enemy 5 m ahead, inside FindRadius 6, the
// flame burns for the full 2 s, and at one harm every 0.5 s that makes 4 hits. With nobody caught
// it stops after 0.6 s. The expected durations differ by just that: 3.45 - 2.05 = 2 - 0.6 = 1.4 s.
const std::string Breath =
    R"("LiftUpClipName": "attack", "LiftUpEffectID": 9101, "IdleClipName": "idle", "IdleTime": 0.2,
    "FlameEffectID": 9101, "WaitFlameTime": 0.2, "FlameDistance": 3, "RotateSpeed": 360, "MinFlameTime": 0.6,
    "MaxFlameTime": 2, "FindRadius": 6, "FindAngle": 60, "HarmInterval": 0.5)";

const std::string Sector = R"("animationName": "attack", "attackRange": 3, "attackAngle": 90, "harmTime": 0.5)";

// Holds two blows: a narrow one, 2 m and 90 degrees, then one all around, 8 m and 360 degrees. An
// enemy in front takes both and one behind takes only the second, hence the hits of 2 and 1. The
// row has no rushLength, so cases that should travel add it.
const std::string StepAndSlash = R"("startAnimation": "attack", "rushAnimation": "run", "endAnimation": "attack",
    "rushTime": 0.5, "attackRange": 2, "attackAngle": 90, "attackRange2": 8, "attackAngle2": 360)";

// The j in the raw string's delimiter is needed, because the message ends in a bracket and a
// quote, which would close a plain raw string in the middle of the row.
const std::string Stone = R"j("flyUpAction": "attack", "stayAction": "idle", "downAction": "attack", "fireTime": 0.3,
    "effectID": 9101, "message": "Stage(7,Active)", "radius": 3, "hitDistance": 2, "bossID": 9500, "triggerID": 8,
    "bossStartAction": "attack", "bossAction": "idle", "bossEndAction": "attack")j";

// To be called while a cast of the Stone row is under way. It checks the waiting phase and then
// releases it, but it doesn't wait for the landing; the caller has to step on for that.
void LetStoneDown(Fight& fight) {
    // Both listeners have to stand before the step, during which the skill sends its events.
    const Heard stages(EventDefine::Stage), objects(EventDefine::SceneObject);
    fight.Step(3);
    EXPECT_TRUE(IsOutOfReach(fight.Caster()));
    // The 7 comes from the row's message, Stage(7,Active), and the 8 below from its triggerID.
    // Each must have been sent exactly once.
    EXPECT_EQ(stages.ids, std::vector{7});
    EXPECT_EQ(objects.ids, std::vector{8});
    // The stone stays up until this event arrives. It is sent after the checks above, since those
    // describe the caster while he is still away.
    Man::Event().Send(EventDefine::Boss_Stage_Active, {});
}

// The stage is begun once for each of the 3 hits, so a full cast is heard as 5, 5, 5. The distance
// of 4 is a lower limit: an enemy at 6 m is spat at, and in the TooNear case no stage begins.
const std::string Spitting =
    R"("animationName": "attack", "stageID": 5, "delyTime": 0.5, "hitCount": 3, "distance": 4)";
// The leftOffset of 6 bounds how far to the side a target may be. One at x 3 makes the caster turn
// to a yaw of 90, while one at x 9 leaves him facing 0.
const std::string Turning =
    R"("leftAniName": "attack", "rightAniName": "attack", "leftOffset": 6, "forwardOffset": -3)";

FightStep Faces(float yaw) {
    return [yaw](Fight& fight) { EXPECT_NEAR(fight.Caster().RotationEuler().y, yaw, 1); };
}

/// The arena's clips have no motion of their own. This gives some to those of casts.
void MoveWithClips(Fight& fight) {
    Role& role = fight.Caster();
    // The limit of 500 frames keeps a cast that never ends from hanging the test. It ends sooner
    // as soon as the skill is no longer in use.
    for (int frame = 0; frame < 500 && Fight::IsUsing(role, SkillCase::ID); ++frame) {
        RoleMotion& motion = role.Motion();
        // Plays the part of the clip's root motion: it offers 0.1 m forward each frame and moves
        // by whatever the callback makes of it, so the skill can change the step. The callback is
        // asked only while it is live, since a cast need not have one bound at every moment.
        if (motion.OnBeforeDeltaMove.IsLive()) motion.Move(motion.OnBeforeDeltaMove(role.Body().Forward() * 0.1f));
        fight.Step();
    }
}

/// One of the scripts that only wait.
SkillCase Idle(const char* script) {
    return {.script = script,
            .row = "",
            .base = R"("hasAnimation": false)",
            .play =
                [](Fight& fight) {
                    // Two seconds pass and the skill must still be in use, which shows that it
                    // doesn't end by itself in that time. Stopping it by hand then lets the trial
                    // finish.
                    fight.Step(2);
                    EXPECT_TRUE(Fight::IsUsing(fight.Caster(), SkillCase::ID));
                    fight.Caster().Skill()->StopAllSkill();
                },
            .hits = {0, 0}};
}

} // namespace

TEST(ClassicBossSkills, ALandingStoneLeavesItsPartnersOwnCastAlone) {
    constexpr int Blow = 302;
    Fight fight;
    AddMinionRow(fight);
    fight.LineUp(false, {{8, 0, 2}});
    // Created from the role whose number is the stone's bossID, and 2 m from the enemy, so that
    // its own blow with a range of 3 can reach him.
    Role& partner = *Man::Roles()->CreatRole(Minion, {8, 0, 0}, {}, true);
    Fight::AddSkill(SkillCase::ID, "SkillBossStone", Stone);
    Fight::AddSkill(Blow, "SkillAreaAttack", R"("animationName": "attack", "attackRange": 3, "attackAngle": 90)");
    ASSERT_TRUE(Fight::Use(fight.Caster(), SkillCase::ID, nullptr));
    LetStoneDown(fight);
    // Lets the landing get under way, so that the partner's cast overlaps the end of the caster's.
    fight.Step(0.8f);
    ASSERT_TRUE(Fight::Use(partner, Blow, &fight.Enemy()));
    fight.Step(1.5f);
    EXPECT_FALSE(Fight::IsUsing(fight.Caster(), SkillCase::ID));
    // The one hit shows that the partner's blow ran through to its strike. Had the end of the
    // stone stopped the partner's skills too, there would be none.
    EXPECT_EQ(fight.HitsOn(fight.enemies[0]), 1);
    EXPECT_FALSE(Fight::IsUsing(partner, Blow));
}

TEST(ClassicBossSkills, TheFogLiftsOnceHoweverOftenItCame) {
    constexpr int Fog = 301, Return = 302;
    Fight fight;
    Fight::AddSkill(Fog, "SkillAnYingLongZhao", "");
    Fight::AddSkill(Return, "SkillAnYingEnd", R"("jiangluoAction": "attack", "chaofengAction": "attack", "radius": 3)");
    fight.LineUp(false, {{0, 0, 9}});
    fight.Caster().SetStateValue(RoleStateValue::Invincible, true); // somebody else's
    fight.Step(0.1f);
    for (const int skill : {Fog, Fog, Return}) {
        EXPECT_TRUE(Fight::Use(fight.Caster(), skill, nullptr));
        // Each cast has to be over before the next starts. The second fog therefore comes when the
        // first has already hidden the caster, which is the situation under test.
        EXPECT_TRUE(fight.StepUntil([&] { return !Fight::IsUsing(fight.Caster(), skill); }));
    }
    // Two fogs and one return must balance. If each fog added a hold of its own and the return
    // took away one, the caster would stay untargetable here.
    EXPECT_FALSE(fight.Caster().GetStateValue(RoleStateValue::Not_Targetable));
    // The hold set before the casts has to survive the return, so the skill may give back only
    // what it took. The single release below must then be enough to clear the state.
    EXPECT_TRUE(fight.Caster().GetStateValue(RoleStateValue::Invincible));
    fight.Caster().SetStateValue(RoleStateValue::Invincible, false);
    EXPECT_FALSE(fight.Caster().GetStateValue(RoleStateValue::Invincible));
}

TEST(ClassicBossSkills, TheDeadAreNotHealed) {
    constexpr int Blast = 301, Orb = 302;
    Fight fight;
    AddLine(fight);
    Fight::AddSkill(Blast, "SkillZiBao", Fight::Stages(1, 1, R"("radius": 3, "waitTime": 0.2)"),
                    R"("attValue": [1, 1, 1, 1, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 500])");
    Fight::AddSkill(Orb, "SkillZhiLiaoZhiQiu", R"("lineID": 700, "cureTime": 0.5, "cureValue": 100)",
                    R"("hasAnimation": false)");
    fight.LineUp(false, {{0, 0, 2}});
    Role& orb = fight.AddAlly({3, 0, 0});
    // The orb heals its leader, so this makes the caster the one who is cured while he also casts
    // the blast.
    orb.Partner().SetLeader(fight.caster);
    fight.Step(0.1f);
    EXPECT_TRUE(Fight::Use(orb, Orb, nullptr));
    EXPECT_TRUE(Fight::Use(fight.Caster(), Blast, &fight.Enemy()));
    fight.Step(0.5f);
    // Twice the full health kills him whatever he has been healed by up to now.
    Fight::Strike(nullptr, fight.Caster(), 2 * Fight::HP);
    // One second is two of the orb's cureTimes of 0.5, so cures fall due while he is dead. His
    // health must remain at 0 through them.
    fight.Step(1);
    EXPECT_EQ(fight.Caster().HP(), 0);
}

TRIALS(FogSkills,
       SkillCase{.script = "SkillAnYingLongZhao",
                 .row = "",
                 .hits = {0, 0},
                 .takes = 2,
                 .check =
                     [](Fight& fight) {
                         // Checked when the cast is over: the hiding and the fog outlast it, and
                         // the stays list says so for the two states. SkillAnYingEnd is the skill
                         // that lifts them.
                         EXPECT_TRUE(IsOutOfReach(fight.Caster()));
                         EXPECT_FLOAT_EQ(engine::RenderSettings::Get().fogDensity, 0.05f);
                     },
                 .stays = {"Invincible", "Not_Targetable"}},
       SkillCase{.script = "SkillAnYingEnd",
                 .row = R"("jiangluoAction": "attack", "chaofengAction": "attack", "neiquanPos": {"_z": 5}, "radius": 3,
                     "yujingEffectID": 9101, "fireTime": 0.5, "hitDistance": 1)",
                 .base = R"("hasAnimation": false)",
                 .enemies = {{0, 0, 6}, {0, 0, -2}},
                 .play =
                     [](Fight& fight) {
                         // Just past the fireTime of 0.5. The landing is at z 5 with radius 3, so
                         // the enemy at z 6 is 1 m from it and goes down, while the one at z -2 is
                         // 7 m away and is spared.
                         fight.Step(0.6f);
                         EXPECT_TRUE(fight.Enemy().Behavior().IsState<HitDown>());
                     },
                 .hits = {1, 0},
                 .takes = 2.95f}, // until everybody is up again
       SkillCase{.script = "SkillAnYingEnd",
                 .variant = "InTheCastState",
                 .row = R"("jiangluoAction": "attack", "chaofengAction": "attack", "radius": 3)",
                 .hits = {1, 1}},
       SkillCase{.script = "SkillMiWuZhiZhua",
                 .row = R"("effectID": 9102, "distance": 4)",
                 .play =
                     [](Fight& fight) {
                         const EffectObject* claw = Man::Effect()->GetEffectByID(Arena::ShortEffect);
                         ASSERT_TRUE(claw);
                         // The row's distance is 4, so the claw has to appear 4 m from the enemy
                         // and face him. Going 4 m along its own forward must lead to where he
                         // stands.
                         ExpectAt(claw->Trans()->Position() + claw->Trans()->Forward() * 4, fight.Enemy().Position());
                     },
                 .hits = {0, 0}},
       SkillCase{.script = "SkillMiWuZhiZhuaBlack",
                 .row = R"("idleAni": "attack", "startFlyAni": "attack", "flyAni": "run", "flySpeed": 40, "flyDis": 40,
                     "hurtEffectID": 9101, "waringEffectID": 9101, "markEffectID": 9101)",
                 .enemies = {{0, 0, 5}, {10, 0, 0}},
                 .play =
                     [](Fight& fight) {
                         fight.Step(0.1f);
                         // The flight starts far behind. With a flyDis of 40 it leads from z -28
                         // to z 12, through the enemy at z 5 and 10 m past the other at the side.
                         // At speed 40 that takes a second, and afterwards the caster is back at
                         // the origin.
                         ExpectAt(fight.Caster().Position(), {0, 0, -28});
                     },
                 .hits = {1, 0},
                 .takes = 3.1f,
                 .endsAt = {{0, 0, 0}}});

TRIALS(GroundStrikeSkills,
       SkillCase{.script = "SkillBossXielonghuoyan",
                 .row = Strikes + R"(, "residualHarm": 700)",
                 .base = R"("hasAnimation": false)",
                 .prepare = AddArea,
                 .play =
                     [](Fight& fight) {
                         fight.Step(0.8f);
                         fight.Enemy().SetPosition(fight.OnGround({6, 0, 0})); // out from under the second
                     },
                 .hits = {4, 0},
                 .takes = 1.75f},
       SkillCase{.script = "SkillHanBingBaoPo",
                 .row = Strikes + R"(, "buffID": 900)",
                 .base = R"("hasAnimation": false, "attValue": [1, 4, 1, 1, 1])",
                 .prepare = AddBuff,
                 .play = [](Fight& fight) { Battle::AddBuff(BuffInfo(Buff, {}), {fight.enemies[0]}); },
                 .hits = {3, 0},
                 .harm = 6000},
       SkillCase{.script = "BossMFJLBuWenDingQuYu",
                 .row = Zone + R"(, "callRoleID": 9500)",
                 .base = R"("hasAnimation": false)",
                 .prepare = [](Fight& fight) { AddBuff(fight), AddMinionRow(fight); },
                 .play =
                     [](Fight& fight) {
                         fight.Step(1);
                         // The enemy inside the zone has the buff and the caster, who stands in it
                         // as well, does not.
                         EXPECT_TRUE(HasBuff(fight.Enemy()));
                         EXPECT_FALSE(HasBuff(fight.Caster()));
                         fight.Step(0.7f);
                         // By now 1.7 s have passed, more than the 0.5 + 1 s of the row's loop
                         // effect and areaTime. The buff must go with the zone.
                         EXPECT_FALSE(HasBuff(fight.Enemy()));
                         EXPECT_EQ(fight.Caster().Partner().ChildCount(), 1);
                     },
                 .hits = {0, 0},
                 .stays = {"roles"}},
       SkillCase{.script = "SkillLuoShi",
                 .row = R"("animationName": "idle", "delayTime": 0.3, "areaID": 700, "firePosOffset": {"_z": 2},
                     "dropTime": 0.4, "hitTime": 1)",
                 .prepare =
                     [](Fight&) {
                         // Registers its own script under 700, because the rock needs an area that
                         // bursts 0.3 s into its life of 0.5 s, not the one from AddArea.
                         Fight::AddScript<MagicObjectConfig>(Magic, "MagicAreaDelayExplode",
                                                             R"("lifeTime": 0.5, "delayExplodeTime": 0.3,
                             "useRadius": true, "radiusuCorrect": 1, "checkTimes": 1)");
                     },
                 .hits = {3, 0},
                 .takes = 1.35f},
       SkillCase{.script = "SkillShaoRao",
                 .row = R"("spellName": "attack", "yujingEffect": 9102, "effectID": 9102, "length": 6, "width": 2)",
                 .enemies = {{0, 0, 5}, {0, 0, 7}, {4, 0, 5}},
                 .play =
                     [](Fight& fight) {
                         // Moved once the cast has begun. The strip keeps the direction it was
                         // aimed in, so the target escapes and the enemy who stood behind him on
                         // the same line is hit.
                         fight.Enemy().SetPosition(fight.OnGround({-4, 0, 5}));
                     },
                 .hits = {0, 1, 0},
                 .takes = 1});

// SkillArsonfeast works out as follows: the enemy is at z 6 and findRadius is 2, so the caster
// walks 4 m, which takes 0.8 s at speed 5. Of the 2.3 s, 1.5 s remain, and one harm every 0.5 s
// gives the 3 hits. The enemy behind him is never faced and takes none.
TRIALS(BurningSkills,
       SkillCase{.script = "SkillArsonfeast",
                 .row = R"("ContinusTime": 2.3, "MoveSpeed": 5, "moveAnimName": "run", "idleAnimName": "idle",
                     "effectID": 9101, "loseDist": 1, "findRadius": 2, "findAngle": 90, "harmInterval": 0.5)",
                 .enemies = {{0, 0, 6}, {0, 0, -4}},
                 .hits = {3, 0},
                 .takes = 2.3f,
                 .check = [](Fight& fight) { EXPECT_NEAR(fight.Caster().Position().z, 4, 0.6f); }},
       SkillCase{
           .script = "SkillFlame", .row = Breath, .enemies = {{0, 0, 5}, {0, 0, -2}}, .hits = {4, 0}, .takes = 3.45f},
       SkillCase{.script = "SkillFlame", .variant = "Escaped", .row = Breath, .hits = {0, 0}, .takes = 2.05f});

// SkillCallMonster has a callDis of 6 and its enemy at z 12, so the minion belongs at z 6.
// SkillBuffNoAni takes no step before its check, which means that the buff has to be there as soon
// as the cast begins.
TRIALS(SupportSkills,
       SkillCase{.script = "SkillBuffAni",
                 .row = R"("animationName": "attack", "effectPointTypes": [0, 1], "effectID": 9102, "bind": true,
                     "buffID": 900)",
                 .prepare = AddBuff,
                 .play = GetsBuffAfter(1),
                 .hits = {0, 0}},
       SkillCase{.script = "SkillBuffNoAni",
                 .row = R"("effectID": 9102, "buffID": [900])",
                 .base = R"("hasAnimation": false)",
                 .prepare = AddBuff,
                 .play = [](Fight& fight) { EXPECT_TRUE(HasBuff(fight.Caster())); },
                 .hits = {0, 0}},
       SkillCase{.script = "SkillShieldCounterattack", .row = R"("aniName": "attack")", .hits = {0, 0}, .takes = 1},
       SkillCase{.script = "SkillShiGuangCaoZong",
                 .row = R"("bindEffectID": 9102, "delayTime": 0.5, "buffID": 900)",
                 .base = R"("hasAnimation": false)",
                 .prepare = AddBuff,
                 .play = GetsBuffAfter(0.5f),
                 .hits = {0, 0}},
       SkillCase{.script = "SkillCallMonster",
                 .row = R"("animation": "attack", "callRoleID": 9500, "callDis": 6)",
                 .enemies = {{0, 0, 12}},
                 .prepare = AddMinionRow,
                 .hits = {0},
                 .check = HasMinionsAt({{0, 0, 6}}),
                 .stays = {"roles"}},
       SkillCase{.script = "SkillSkyCallMonster",
                 .row = R"("animation": "attack", "callRoleID": 9500, "callEffectID": 9102,
                     "callPos": [{"_x": 4, "_y": 0.8}, {"_x": -4, "_z": 1}])",
                 .prepare = AddMinionRow,
                 .play =
                     [](Fight& fight) {
                         const auto smoke = [] { return Man::Effect()->GetEffectByID(Arena::ShortEffect); };
                         // Stops at the first frame that shows the effect, which is why only the
                         // first callPos is compared. The effect keeps that place's height of 0.8,
                         // while the minions are later expected on the ground.
                         ASSERT_TRUE(fight.StepUntil([&] { return smoke(); }));
                         ExpectAt(smoke()->Trans()->Position(), {4, 0.8f, 0});
                     },
                 .hits = {0, 0},
                 .check = HasMinionsAt({{4, 0, 0}, {-4, 0, 1}}),
                 .stays = {"roles"}});

// In SkillZiBao the enemies stand 2, 2 and 6 m away and the radius is 3, so two are hit. The
// caster's health is checked afterwards because the blast also heals him.
TRIALS(LinkSkills,
       SkillCase{
           .script = "SkillZiBao",
           .row = Fight::Stages(1, 1, R"("radius": 3, "explodeEffectID": 9102, "waitEffectID": 9101, "waitTime": 1)"),
           .base = R"("attValue": [1, 1, 1, 1, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 500])",
           .enemies = {{0, 0, 2}, {0, 0, -2}, {6, 0, 0}},
           .hits = {1, 1, 0},
           .takes = 1.5f,
           .check = [](Fight& fight) { EXPECT_NEAR(fight.Caster().HP(), 7000 + 500 + 2000, 150); }},
       SkillCase{.script = "SkillZhouShu",
                 .row = Fight::Stages(1, 1, R"("bulletID": 700, "firePointOffset": {"_y": 0.5}, "monsterID": 9500,
                     "distance": -4, "lifeTime": 2, "effectID": 9101)"),
                 .enemies = {{0, 0, 5}},
                 .prepare =
                     [](Fight& fight) {
                         AddMinionRow(fight);
                         Fight::AddScript<MagicObjectConfig>(Magic, "MagicBullet",
                                                             R"("maxMoveLength": 10, "radiusuCorrect": 0.3,
                             "bulletID": 9101, "moveSpeed": 20, "hitTargetDestroy": true, "isTrigger": true)");
                     },
                 .play =
                     [](Fight& fight) {
                         // Leaves time for the bullet, which covers the 5 m to the enemy in 0.25 s
                         // at speed 20, and for the puppet to appear, but stays within the
                         // puppet's lifeTime of 2 s.
                         fight.Step(1.2f);
                         Role* puppet = fight.Enemy().Partner().Puppet();
                         ASSERT_TRUE(puppet);
                         ExpectAt(puppet->Position(), fight.OnGround({0, 0, -4}));
                         // The blow goes to the puppet, yet the case expects the same 300 as harm
                         // to the enemy: what the puppet suffers is passed on to him. Once its
                         // time is up the puppet must be gone.
                         Fight::Strike(nullptr, *puppet, 300);
                     },
                 .hits = {1},
                 .harm = 300,
                 .check = [](Fight& fight) { EXPECT_FALSE(fight.Enemy().Partner().Puppet()); },
                 .settles = 10},
       SkillCase{.script = "SkillZhiLiaoZhiQiu",
                 .row = R"("lineID": 700, "cureTime": 0.5, "cureValue": 100)",
                 .base = R"("hasAnimation": false)",
                 .prepare =
                     [](Fight& fight) {
                         AddLine(fight);
                         // The orb cures its leader, here the second enemy. He is hurt first,
                         // since at full health a cure would leave nothing to measure.
                         fight.Caster().Partner().SetLeader(fight.enemies[1]);
                         Fight::Strike(nullptr, fight.Enemy(1), 1000);
                     },
                 .play =
                     [](Fight& fight) {
                         // Three cures of 100 fit in before the caster dies, so of the 1000 taken
                         // from the leader 700 are still missing at the end.
                         fight.Step(1.4f);
                         fight.Caster().Die();
                     },
                 .hits = {0, 1},
                 .check = [](Fight& fight) { EXPECT_EQ(fight.Enemy(1).HP(), Fight::HP - 700); }},
       SkillCase{.script = "SkillBossStone",
                 .row = Stone,
                 .prepare =
                     [](Fight& fight) {
                         AddMinionRow(fight);
                         // The row has to be registered before the child can be made from it. Its
                         // number is the stone's bossID, which makes it the partner in the skill;
                         // the Alone case runs the same script without one.
                         fight.Caster().Partner().CreatChild(Minion, fight.OnGround({8, 0, 0}), {}, true);
                     },
                 .play = LetStoneDown,
                 .hits = {0, 0},
                 .check =
                     [](Fight& fight) {
                         ExpectAt(fight.Enemy().Position(), fight.OnGround({0, 0, 4}));
                     }},
       SkillCase{.script = "SkillBossStone", .variant = "Alone", .row = Stone, .play = LetStoneDown, .hits = {0, 0}});

// In SkillZhongYa the caster rushes 4 m and the area lies 3 m ahead of him, so it strikes at z 7,
// where the enemy stands. The variant swaps the loop clip for run and expects the same 4.1 s, so
// the length of the cast must not hang on that clip.
TRIALS(SlamSkills, SkillCase{.script = "HeroSkillYeHuo", .row = Sector, .byPlayer = true, .hits = {1, 0}, .harm = 1000},
       SkillCase{.script = "HeroSkillXinHongFengBao",
                 .row = Sector + R"(, "selfBuffTime": 0.3, "buffID": 900)",
                 .byPlayer = true,
                 .prepare = AddBuff,
                 .play = GetsBuffAfter(0.3f),
                 .hits = {1, 0}},
       SkillCase{.script = "SkillZhongYa",
                 .row = R"("readAni": "attack", "startAni": "attack", "loopAni": "attack", "endAni": "attack",
                     "rushLength": 4, "areaID": 700, "firePosOffset": {"_z": 3})",
                 .enemies = {{0, 0, 7}, {0, 0, -2}},
                 .prepare = AddArea,
                 .hits = {1, 0},
                 .takes = 4.1f,
                 .endsAt = {{0, 0, 4}}},
       SkillCase{.script = "SkillZhongYa",
                 .variant = "InALoopingClip",
                 .row = R"("readAni": "attack", "startAni": "attack", "loopAni": "run", "endAni": "attack",
                     "rushLength": 4, "areaID": 700, "firePosOffset": {"_z": 3})",
                 .enemies = {{0, 0, 7}},
                 .prepare = AddArea,
                 .hits = {1},
                 .takes = 4.1f},
       SkillCase{.script = "SkillTaQianZhan",
                 .row = StepAndSlash + R"(, "rushLength": 10)",
                 .base = R"("attValue": [1, 2, 1, 1, 1])",
                 .enemies = {{0, 0, 4}, {0, 0, -2}},
                 .hits = {2, 1},
                 .harm = 3000},
       SkillCase{.script = "SkillTaQianZhan",
                 .variant = "PastAFriend",
                 .row = StepAndSlash + R"(, "rushLength": 10)",
                 .enemies = {{0, 0, 8}, {0, 0, -4}},
                 .prepare =
                     [](Fight& fight) {
                         // He passes this one, 3 m ahead, but stops 1 m short of the next: 6.9 - 1
                         // = 5.9. From there the enemy at z -4 is 9.9 m away, outside the second
                         // blow's range of 8, and so takes no hit.
                         fight.AddMonster({0, 0, 3});
                         fight.AddMonster({0, 0, 6.9f}); // out of whom he doesn't go on through the enemy
                     },
                 .hits = {2, 0},
                 .endsAt = Vec3{0, 0, 5.9f}},
       SkillCase{.script = "SkillTaQianZhan", .variant = "OnTheSpot", .row = StepAndSlash, .hits = {2, 1}, .takes = 2},
       Idle("SkillWuDi"));

// The harm of a case is the sum over its hits: SkillJiaoHuanDaZhao does 100 three times, which
// makes 300. It blinks to x 8 first, so the enemy at {8, 0, 2} is within its range of 3 and the
// one near the origin is not.
TRIALS(BlinkSkills,
       SkillCase{.script = "SkillJiaoHuanShan",
                 .row = R"("animationName": "attack", "attackRange": 3, "attackAngle": 90,
                     "harm": 250, "firstAnimation": "attack", "slowAreaEffect": 9101,
                     "slowAreaStayTime": 1, "blinkAnimation": "attack", "blinkTime": 0.5, "blinkStayTime": 0.5,
                     "blinkEffect": 9102, "blinkToTargetDis": 1)",
                 .enemies = {{6, 0, 6}, {0, 0, 2}},
                 .play = Vanishes,
                 .hits = {1, 0},
                 .harm = 250,
                 .takes = 3.1f,
                 .check = [](Fight& fight) { EXPECT_LT(fight.Caster().Position().z, 5.5f); }},
       SkillCase{.script = "SkillJiaoHuanShanTuJi",
                 .row = R"("rushAnimation": ["attack"], "rushStartTime": [0.1], "rushEndTime": [0.9],
                     "rushPlayEffect": [0], "rushPlaySound": [0], "blinkAnimation": "attack", "blinkTime": 0.5,
                     "blinkDis": 1, "blinkEffect": 9102, "rushCount": 2, "attackRange": 3)",
                 .enemies = {{8, 0, 8}, {0, 0, -8}},
                 .play = MoveWithClips,
                 .hits = {2, 0}},
       SkillCase{.script = "SkillJiaoHuanDaZhao",
                 .row = R"("blinkAnimation": "attack", "blinkTime": 0.5, "blinkEffect": 9102, "blinkPos": {"_x": 8},
                     "spellStartAnimation": "attack", "spellStayAnimation": "idle", "stayTime": 1.5, "stayEffect": 9101,
                     "harm": 100, "harmRange": 3, "harmCount": 3, "xuRuoAnimation": "idle", "xuRuotime": 1, "stageID": 4)",
                 .enemies = {{8, 0, 2}, {0, 0, -2}},
                 .play = BeginsStages({4}, 3),
                 .hits = {3, 0},
                 .harm = 300,
                 .takes = 4.5f,
                 .endsAt = {{8, 0, 0}}});

TEST(PlacesTest, WhoeverStandsAtAPlaceGoesToAnother) {
    const std::vector<Float3> places{{}, {9, 0, 0}};
    // The centimetre of height matters: an exact comparison wouldn't recognise the second place as
    // the one he stands at, and could then return it.
    const Vec3 standing{9, 0.01f, 0}; // as the ground holds him
    // Repeated because the choice may be random. A pick that ignored where he stands would be
    // right half the time, and 20 times in a row only about once in a million runs.
    for (int i = 0; i < 20; ++i) EXPECT_EQ(AnyPlaceBut(standing, places), Vec3());
}

// SkillZuanDi lists the origin and x 9. The caster starts at the origin, so x 9 is the only place
// left to go to and the end is certain. SkillMagicChongfeng takes its target from
// CurrentSkillTarget, which is therefore set before the cast.
TRIALS(TeleportSkills,
       SkillCase{.script = "SkillZuanDi",
                 .row = R"j("zuandiAction": "attack", "zuandiMsg": "Stage(1,Active)", "zuanchuAction": "attack",
                     "zuanchuMsg": "Stage(2,Active)", "totalTime": 1, "positions": [{}, {"_x": 9}])j",
                 .play =
                     [](Fight& fight) {
                         // The step is built and run on the spot, so that the check below it
                         // happens at 2.5 s. Both stages have begun by then, but the caster must
                         // still be out of reach, since the cast lasts 3.1 s.
                         BeginsStages({1, 2}, 2.5f)(fight);
                         EXPECT_TRUE(IsOutOfReach(fight.Caster()));
                     },
                 .hits = {0, 0},
                 .takes = 3.1f,
                 .endsAt = {{9, 0, 0}}},
       SkillCase{.script = "SkillSkyBlink",
                 .row = R"("blinkAni": "attack", "blinkEffect": 9102, "blinkStartTime": 0.3, "dispearTime": 0.5,
                     "blinkPos": [{"_x": 9}])",
                 .play = Vanishes,
                 .hits = {0, 0},
                 .takes = 1.5f,
                 .endsAt = {{9, 0, 0}}},
       SkillCase{.script = "SkillMagicChongfeng",
                 .row = R"("animationName": "attack", "effectID": [9102])",
                 .enemies = {{0, 0, 9}},
                 .prepare = [](Fight& fight) { fight.Caster().Data().CurrentSkillTarget = fight.enemies[0]; },
                 .hits = {0},
                 .takes = 0.3f,
                 .check = [](Fight& fight) { EXPECT_NEAR(fight.Caster().Position().z, 9, 1.2f); }});

// The Idle entries at the end cover the scripts that do nothing but hold the caster until they are
// stopped.
TRIALS(
    ScorpionSkills,
    SkillCase{.script = "SkillScorpionMagmaInjection",
              .row = Spitting,
              .enemies = {{0, 0, 6}},
              .play = BeginsStages({5, 5, 5}, 3),
              .hits = {0}},
    SkillCase{.script = "SkillScorpionMagmaInjection",
              .variant = "TooNear",
              .row = Spitting,
              .play = BeginsStages({}, 1),
              .hits = {0, 0}},
    SkillCase{.script = "SkillScorpionSweep",
              .row = R"("animationName": "attack", "hitRadius": 3, "hitAngle": 90)",
              .hits = {1, 0},
              .takes = 1},
    SkillCase{
        .script = "SkillScorpionTurnAround", .row = Turning, .enemies = {{3, 0, 0}}, .hits = {0}, .check = Faces(90)},
    SkillCase{.script = "SkillScorpionTurnAround",
              .variant = "TooFar",
              .row = Turning,
              .enemies = {{9, 0, 0}},
              .hits = {0},
              .check = Faces(0)},
    Idle("SkillScorpionBlastingSilo"), Idle("SkillScorpionStingerRaid"), Idle("SkillScorpionTailAttack"));

// The spots wander within 1 m of the origin, so they are sure to find a player who is near it.
TRIALS(LaserSkills, SkillCase{.script = "SkillShaoshe",
                              .row = R"j("effJiguangID1": 700, "effFanweiID1": 9101, "effJiguangID2": 700,
                                  "effFanweiID2": 9101, "effJiguangdaID": 9101, "effExplodID": 9102, "effManrole": 9101,
                                  "laserCount": 2, "laserRadius": 3.5, "radius": {"_x": 0.5, "_y": 1},
                                  "randomSpeeds": {"_x": 1, "_y": 2}, "messages": ["Stage(6,Active)"],
                                  "damageDelta": 0.4, "followTime": 1, "followSpeed": 0.01)j",
                              .base = R"("hasAnimation": false)",
                              .enemies = {{0, 0, 9}, {0, 0, -9}},
                              .prepare = AddLine,
                              .play =
                                  [](Fight& fight) {
                                      // With both enemies 9 m away the spots find nobody, and no
                                      // stage may begin. Only then is one enemy moved near the
                                      // origin, so the stage heard in the second half must be due
                                      // to him.
                                      BeginsStages({}, 3)(fight);
                                      fight.Enemy().SetPosition(fight.OnGround({0, 0, 2}));
                                      BeginsStages({6}, 3)(fight);
                                      // Brings the cast to its end, as the case doesn't wait for
                                      // the lasers to stop by themselves.
                                      fight.Caster().Die();
                                  },
                              .hits = {2, 0}});
