#pragma once

#include "support/game/Fight.h"

#include <gtest/gtest.h>
#include <optional>

// The one way to test the classes that tables choose by name. A row for each class says what it must have done:
//
//     TRIALS(BossSkills,
//            SkillCase{.script = "SkillSlam", .row = Fight::Stages(1, 1, R"("radius": 4)"), .hits = {1, 1}},
//            SkillCase{.script = "SkillLeap", …});
//
// Each row is played to its end and checked. Then it is played again and again: broken at several moments, and with the
// caster, the enemies or the map taken away in the middle. A buff is also given again while it runs, and a magic object
// is taken out of its pool once more. No run may log an error or leave anything behind (see Fight::LeftBehind) but what
// the row names.

using FightStep = std::function<void(Fight&)>;
using Names = std::vector<std::string>;

/// Anything that begins and ends in a fight. Skills and buffs have shorter forms below.
struct Trial {
    std::string name;
    FightStep prepare; // tables and roles
    FightStep start;
    std::function<bool(Fight&)> isOver;
    FightStep stop;             // breaks it off; only while there is a caster
    FightStep again = {};       // gives it once more while it runs
    FightStep play = {};        // what happens after the start, in the undisturbed run
    FightStep check = {};       // of that run, at its end
    FightStep checkAfter = {};  // and when all has settled
    float settles = 3;          // seconds until what outlasts it is over
    Names stays = {};           // may be left after any run
    Names staysAfterBreak = {}; // may be left after a disturbed one
    std::vector<ArenaClip> clips = {};
    bool startsAgain = false; // after a break it is started once more, and has to end
    bool isPooled = false;    // after its end it comes out of its pool, and does the same
};

/// A step for a caster who can't be seen for a while.
void Vanishes(Fight& fight);

struct SkillCase {
    static constexpr int ID = 301;

    std::string script;
    std::string variant = {}; // tells the rows of one script apart
    std::string row;
    std::string base = {}; // see Fight::AddSkill
    bool byPlayer = false;
    std::vector<ArenaClip> clips = {};
    std::vector<base::Vec3> enemies = {{0, 0, 2}, {0, 0, -2}}; // the first one is the target
    FightStep prepare = {};                                    // further rows and roles; the others stand already
    FightStep play = {};                                       // after the start

    // What it must have done when all has settled.
    std::vector<int> hits;                 // on each enemy
    std::optional<float> harm = {};        // to the first one in all, within 6 %
    std::optional<float> takes = {};       // seconds, within 0.15
    std::optional<base::Vec3> endsAt = {}; // the caster, within 0.3
    FightStep check = {};
    float settles = 3;
    Names stays = {}, staysAfterBreak = {};

    operator Trial() const;
};

/// The first enemy puts it on the caster, a monster.
struct BuffCase {
    static constexpr int ID = 900;

    std::string script;
    std::string variant = {};
    std::vector<float> values;
    std::string row = {}, look = {}; // see Fight::AddBuff
    std::vector<base::Vec3> enemies = {{0, 0, 2}, {0, 0, -8}};
    FightStep prepare = {};
    FightStep play = {};  // after the start: what it does while it lasts
    FightStep check = {}; // at its end
    Names stays = {};

    /// Its source has this skill, and names it.
    static constexpr int SkillID = 390;
    /// Puts it on, or on again.
    static void Apply(Fight& fight);
    operator Trial() const;
};

/// The skills of all trials of the program, with the files that hold them.
struct TriedSkills {
    std::string file; // whose rows come now
    std::vector<std::pair<std::string, SkillCase>> skills;
};
TriedSkills& Tried();

class Trials : public testing::TestWithParam<Trial> {
public:
    static std::string NameOf(const testing::TestParamInfo<Trial>& info);
};

#define TRIALS(group, ...)                                                                                             \
    INSTANTIATE_TEST_SUITE_P(                                                                                          \
        group, Trials, (Tried().file = __FILE__, testing::ValuesIn(std::vector<Trial>{__VA_ARGS__})), Trials::NameOf)
