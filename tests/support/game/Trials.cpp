/*
 * Plays each trial once undisturbed, then again with breaks, deaths and removals, each time in a
 * new Fight, and checks what stays behind. SkillCase and BuffCase convert themselves into a Trial
 * by filling its steps with lambdas, and the two tests know nothing but those steps. Begin brings
 * a fight to its start, PlayThrough and Disturb take it to its end, and ExpectClean judges it. The
 * length that PlayThrough measures sets the moments at which Disturb steps in.
 */
#include "support/game/Trials.h"

#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "support/base/Seed.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/Battle.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleMotion.h"
#include "world/buffs/RoleBuff.h"
#include "world/roles/RoleDataElement.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/story/StoryManager.h"

namespace {

// Most steps of a trial are optional, and calling an empty std::function would throw.
void Do(const FightStep& step, Fight& fight) {
    if (step) step(fight);
}

/// Trials that aren't played on a hillside, as they depend on more than the ground.
constexpr std::string_view ForLevelGround[] = {
    "AISkyMoveStandShooter",                   // flies straight on, into the hill
    "SkillMiWuZhiZhuaBlack",                   // comes from 28 m behind at the height of its caster
    "SkillShanXianTuXi_ThroughACrowd",         // long frames take one of its hits
    "SkillTiankongRushBomb_HeldUpForAMoment"}; // its way leads over the brow

/// The caster runs aside and back, and faces his enemy again.
void TakeARun(Fight& fight) {
    Role& runner = fight.Caster();
    const base::Vec3 start = runner.Position();
    for (const auto& [side, seconds] : {std::pair(1.0f, 0.3f), {-1.0f, 0.1f}}) { // the second run ends as he turns
        runner.Data().CurrentDirection = {side, 0, 0};
        runner.Behavior().Start<Run>();
        fight.Step(seconds);
    }
    // The two runs differ in length and don't cancel out, so place and rotation are put back by
    // hand for the trial to start where it expects to.
    runner.Data().CurrentDirection = {};
    runner.SetPosition(start);
    runner.SetRotationEuler({});
}

// Remember comes after prepare, so that tables and roles aren't taken for leftovers, and before
// the run and the start, so that whatever those leave is noticed.
void Begin(const Trial& trial, Fight& fight, bool fromRun = false) {
    trial.prepare(fight);
    fight.Step(0.1f);
    fight.Remember();
    if (fromRun) TakeARun(fight);
    trial.start(fight);
}

void ExpectClean(const Trial& trial, Fight& fight, const Names& alsoStays = {}) {
    Names left = fight.LeftBehind();
    // These names may be left but don't have to be: erasing one that isn't there does nothing.
    for (const Names& allowed : {trial.stays, alsoStays})
        for (const std::string& name : allowed) std::erase(left, name);
    EXPECT_EQ(left, Names()) << "was left behind";
    // Errors aren't filtered, so no row can allow one.
    EXPECT_EQ(fight.TakeErrors(), Names());
}

/// On a hillside frames are uneven, too.
void Lay(Fight& fight, std::optional<int> ground) {
    constexpr float Clearing = 20;
    if (!ground) return;
    fight.LayGround(*ground, Clearing);
    // One number goes into both the ground and the frames, so the number in a failure's trace
    // stands for both.
    fight.MakeFramesUneven(*ground);
}

/// How long it took.
float PlayThrough(const Trial& trial, std::optional<int> ground = {}, bool fromRun = false) {
    Fight fight(trial.clips);
    Lay(fight, ground);
    Begin(trial, fight, fromRun);
    // The clock starts after the trial's start and before play, so the length includes what play
    // does, but not the time to settle.
    const float start = engine::Time::Now();
    Do(trial.play, fight);
    EXPECT_TRUE(fight.StepUntil([&] { return trial.isOver(fight); }, 120)) << "it doesn't end";
    const float length = engine::Time::Now() - start;
    Do(trial.check, fight);
    fight.Step(trial.settles);
    Do(trial.checkAfter, fight);
    ExpectClean(trial, fight);
    if (trial.isPooled) {
        SCOPED_TRACE("from its pool");
        // The same checkAfter judges the second round, so the harm of the first must not be
        // counted in it.
        fight.harms.clear();
        // The tables, the roles and the remembered state of the first round are kept. Only the
        // start is repeated, without play and check.
        trial.start(fight);
        EXPECT_TRUE(fight.StepUntil([&] { return trial.isOver(fight); }, 120)) << "it doesn't end";
        fight.Step(trial.settles);
        Do(trial.checkAfter, fight);
        ExpectClean(trial, fight);
    }
    EXPECT_EQ(fight.OffTheGround(), Names());
    return length;
}

void Disturb(const Trial& trial, const char* how, float when, const FightStep& disturbance,
             std::optional<int> ground = {}) {
    SCOPED_TRACE(testing::Message() << how << " after " << when << " s");
    Fight fight(trial.clips);
    Lay(fight, ground);
    Begin(trial, fight);
    // At 0 no frame passes between the start and the disturbance.
    if (when > 0) fight.Step(when);
    disturbance(fight);
    // Some wait for ever for an enemy that has gone.
    if (!fight.StepUntil([&] { return trial.isOver(fight); }) && fight.caster) trial.stop(fight);
    fight.Step(trial.settles);
    ExpectClean(trial, fight, trial.staysAfterBreak);
    if (ground) EXPECT_EQ(fight.OffTheGround(), Names());
}

// The script comes first, so ForLevelGround can name all variants of a script by its beginning.
std::string Join(const std::string& script, const std::string& variant) {
    return variant.empty() ? script : script + "_" + variant;
}

} // namespace

std::string Trials::NameOf(const testing::TestParamInfo<Trial>& info) {
    std::string name = info.param.name;
    // GoogleTest doesn't accept a dot in the name of a parameter. It also wants the names within a
    // group to differ, which is what variants are for.
    std::erase(name, '.');
    return name;
}

TEST_P(Trials, DoesWhatItsRowSaysAndLeavesNothingBehind) {
    const Trial& trial = GetParam();
    const float length = PlayThrough(trial);
    // After a failure the length may mean nothing, and the moments below are shares of it.
    if (HasFailure()) return;

    // A trial of 2 s is broken at 0, 0.6, 1.2 and 1.8 s. Only the second of these breaks is
    // followed by another start.
    for (const float share : {0.0f, 0.3f, 0.6f, 0.9f})
        Disturb(trial, "broken", length * share, [&](Fight& fight) {
            if (!fight.caster) return;
            trial.stop(fight);
            if (!trial.startsAgain || share != 0.3f) return;
            fight.Step(0.1f);
            // The wait may have cost the caster or his target. Trials of skills without enemies
            // don't get here, as startsAgain is false for them, so front() has something to
            // return.
            if (fight.caster && !fight.caster->IsDead() && fight.enemies.front()) trial.start(fight);
        });
    for (const float share : {0.2f, 0.7f}) {
        Disturb(trial, "the caster taken away", length * share, [](Fight& fight) {
            if (fight.caster) fight.caster->Destroy();
        });
        Disturb(trial, "the enemies taken away", length * share, [](Fight& fight) {
            for (const auto& enemy : fight.enemies)
                if (enemy) enemy->Destroy();
        });
    }
    if (trial.again) Disturb(trial, "given again", length / 2, trial.again);
    Disturb(trial, "the caster killed", length / 2, [](Fight& fight) {
        if (fight.caster) fight.caster->Die();
        fight.Step(1); // a player dies in slow motion
    });
    Disturb(trial, "the caster raised again", length / 2, [](Fight& fight) {
        if (fight.caster) fight.caster->Die();
        fight.Step(0.6f);
        if (fight.caster) fight.caster->Resurrection();
    });
    Disturb(trial, "a story told", length / 2, [](Fight& fight) {
        Man::Story()->StartStory(404); // an empty one
        fight.Step(0.5f);
    });
    Disturb(trial, "the map left", length / 2, [](Fight& fight) { fight.LeaveMap(); });
}

TEST_P(Trials, GoesOnAHillsideAsOnTheLevel) {
    const Trial& trial = GetParam();
    // Compares beginnings, so a bare script name excludes all its variants, and one with a variant
    // only that.
    if (std::ranges::any_of(ForLevelGround, [&](std::string_view name) { return trial.name.starts_with(name); }))
        return;
    for (int i = 0; i < 4; ++i) {
        // Each seed has its own numbers: seed 1 plays on 8 to 11, seed 2 on 16 to 19.
        const int ground = Seed() * 8 + i; // up and down along z
        SCOPED_TRACE(testing::Message() << "ground " << ground);
        // The four rounds mix the cases: 0 is also broken, 1 comes from a run, 2 has both, and 3
        // neither. The broken fight itself starts without a run.
        const float length = PlayThrough(trial, ground, i == 1 || i == 2);
        if (i % 2 != 0) continue;
        Disturb(
            trial, "broken", length / 2,
            [&](Fight& fight) {
                if (fight.caster) trial.stop(fight);
            },
            ground);
    }
}

TriedSkills& Tried() {
    // Built at the first call, so it doesn't depend on the order in which the files' own statics
    // are set up.
    static TriedSkills tried;
    return tried;
}

void Vanishes(Fight& fight) {
    // Without this, a caster who was hidden from the beginning would pass the wait below at once.
    EXPECT_FALSE(IsHidden(fight.Caster()));
    EXPECT_TRUE(fight.StepUntil([&] { return IsHidden(fight.Caster()); }, 5));
}

SkillCase::operator Trial() const {
    // The conversion has a side effect: it records the row under the file that TRIALS has set just
    // before. Converting a row twice would list it twice.
    Tried().skills.emplace_back(Tried().file, *this);
    // The lambdas are copied along with the trial, so start and check share the moment through a
    // pointer; a plain float would be a separate copy in each.
    const auto started = std::make_shared<float>();
    return {.name = Join(script, variant),
            .prepare =
                [*this](Fight& fight) {
                    // The row's own prepare finds the roles in their places, but runs before the
                    // skill is added and given to the caster.
                    fight.LineUp(byPlayer, enemies);
                    Do(prepare, fight);
                    Fight::AddSkill(ID, script, row, base);
                    fight.Caster().Skill()->AddSpecialSkill(ID);
                },
            .start =
                [started](Fight& fight) {
                    *started = engine::Time::Now();
                    // A trial without enemies casts at nobody.
                    Role* target = fight.enemies.empty() ? nullptr : &fight.Enemy();
                    // On a hillside it begins without a direction, as for those who fight by themselves.
                    EXPECT_TRUE(fight.HasUnevenFrames() ? fight.Caster().AI().StartSpell(ID, target, {})
                                                        : Fight::Use(fight.Caster(), ID, target));
                },
            .isOver = [](Fight& fight) { return !fight.caster || !Fight::IsUsing(*fight.caster, ID); },
            .stop =
                [](Fight& fight) {
                    fight.Caster().Skill()->StopAllSkill();
                    // The caster is looked at again, as ending his skills may have ended him, too.
                    if (fight.caster && !fight.caster->IsDead()) fight.caster->AI().StartIdle();
                },
            .play = play,
            .check =
                [started, takes = takes](Fight& fight) {
                    if (takes) {
                        // Measured from the moment that start noted, before the skill was used.
                        // Uneven frames get more leeway, since a long one can overshoot the end.
                        EXPECT_NEAR(engine::Time::Now() - *started, *takes, fight.HasUnevenFrames() ? 0.25f : 0.15f);
                    }
                },
            .checkAfter =
                [*this](Fight& fight) {
                    std::vector<int> counted;
                    for (const auto& enemy : fight.enemies) counted.push_back(fight.HitsOn(enemy));
                    // The whole lists are compared, so hits needs a number for each enemy: {1, 0}
                    // means one hit on the first and none on the second.
                    EXPECT_EQ(counted, hits) << "hits on each enemy";
                    if (harm) {
                        // For a harm of 50, anything from 47 to 53 passes.
                        EXPECT_NEAR(fight.HarmOn(fight.enemies.front()), *harm, *harm * 0.06f);
                    }
                    if (endsAt) {
                        base::Vec3 place = fight.Caster().Position();
                        // Turns the height into one above the ground, so that one endsAt holds on
                        // the level and on a hill: at 4.1 over ground at 4 he is at 0.1.
                        place.y -= fight.GroundAt(place);
                        const float leeway = fight.HasUnevenFrames() ? 0.6f : 0.3f; // the way of a long frame
                        EXPECT_LT(base::Distance(place, *endsAt), leeway)
                            << "it ends at " << place.x << ", " << place.y << ", " << place.z;
                    }
                    // For a skill the row's check comes after all has settled; for a buff it comes
                    // right at the end.
                    Do(check, fight);
                },
            .settles = settles,
            .stays = stays,
            .staysAfterBreak = staysAfterBreak,
            .clips = clips,
            .startsAgain = !enemies.empty()};
}

// Serves as both start and again, so a second call meets the buff while it runs. It needs at least
// one enemy, as the first is the source.
void BuffCase::Apply(Fight& fight) {
    BuffInfo info(ID, base::ObjectRef(fight.enemies.front()));
    info._skillID = SkillID;
    Battle::AddBuff(info, {fight.caster});
}

BuffCase::operator Trial() const {
    // A caster who is gone ends the trial, too, and has to be tested first, as the buff is looked
    // up on him.
    const auto isOver = [](Fight& fight) {
        return !fight.caster || !fight.caster->Ele<RoleBuff>()->GetRunningBuffByID(ID);
    };
    return {.name = Join(script, variant),
            .prepare =
                [*this](Fight& fight) {
                    Fight::AddBuff(ID, script, values, row, look);
                    Fight::AddSkill(SkillID, "SkillOnceAttack", "");
                    fight.LineUp(false, enemies);
                    // The source has to know the skill that Apply names, and the caster gets it as
                    // well.
                    for (Role* role : {&fight.Caster(), &fight.Enemy()}) role->Skill()->AddSpecialSkill(SkillID);
                    Do(prepare, fight);
                },
            .start =
                [isOver](Fight& fight) {
                    Apply(fight);
                    // A buff that never took hold would look the same as one that is over, and the
                    // trial would pass without having tried anything.
                    EXPECT_FALSE(isOver(fight)) << "it was refused";
                },
            .isOver = isOver,
            .stop = [](Fight& fight) { Battle::RemoveBuff({fight.caster}, ID); },
            .again = Apply,
            .play = play,
            .check = check,
            .stays = stays,
            .startsAgain = true};
}
