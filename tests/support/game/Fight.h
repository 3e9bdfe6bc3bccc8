#pragma once

#include "base/Log.h"
#include "support/game/Arena.h"
#include "support/game/Traces.h"

/// An arena with somebody who acts and his enemies, which notes every harm, and tells what has been left behind.
///
/// Everybody has an attack of 1000, no armour, 100000 HP and no critical hits: so a skill with a share of 1 takes 1000,
/// give or take 5 %. Rows are given as the fields of a JSON object, without its braces.
class Fight : public Arena {
public:
    static constexpr float Attack = 1000, HP = 100000;
    /// A clip of 1 s. It fires at 0.4, may be left from 0.6, and swings back from 0.8.
    static constexpr const char* Clip = "attack";

    explicit Fight(std::vector<ArenaClip> clips = {});

    // Roles face along z. `row` has what differs in their row of the role table.
    Role& AddPlayer(base::Vec3 position = {}, const std::string& row = {});
    Role& AddMonster(base::Vec3 position, const std::string& row = {});
    /// A monster on the side of the player.
    Role& AddAlly(base::Vec3 position, const std::string& row = {});
    /// The caster in the origin, and its enemies. The first enemy of a monster is the main player.
    void LineUp(bool byPlayer, const std::vector<base::Vec3>& enemyPlaces, const std::string& casterRow = {});
    Role& Caster() const { return *caster; }
    Role& Enemy(std::size_t index = 0) const { return *enemies.at(index); }

    /// Its row is of the class that is named like the script with "Data", unless it names a "class" itself. `base` has
    /// what differs from an animated skill that reaches 3 and has a share of 1 for each harm index.
    static void AddSkill(int id, const std::string& script, const std::string& row, const std::string& base = {});
    /// The first value is its life. `look` belongs to its kind, which has the same id.
    static void AddBuff(int id, const std::string& script, const std::vector<float>& values,
                        const std::string& row = {}, const std::string& look = {});
    /// An entry in the map "data" of a table whose rows name their scripts.
    template<class Table>
    static void AddScript(int id, const std::string& script, const std::string& row) {
        AddToTable<Table>(ScriptEntry(id, script, row));
    }
    /// The row of a script on SKillLogicBase: so many stages that play Clip, and so many hits that reach 3 ahead.
    static std::string Stages(int stages, int hits, const std::string& more = {});

    /// Gives the role the skill if it lacks it, and uses it on the target, or straight ahead.
    static bool Use(Role& role, int skillID, Role* target);
    static bool IsUsing(const Role& role, int skillID);
    /// A fixed harm.
    static void Strike(Role* source, Role& target, float harm, int skillID = 0);

    struct Harm {
        float time; // since the fight began
        base::Life target;
        float amount;
    };
    std::vector<Harm> harms;
    int HitsOn(const base::Ref<Role>& role) const;
    float HarmOn(const base::Ref<Role>& role) const;

    /// Errors and exceptions that were logged since the last call.
    std::vector<std::string> TakeErrors();
    /// Notes how things are, for LeftBehind.
    void Remember();
    /// The names of what differs from then: traces of roles that still live, and of the world, where there are more.
    std::vector<std::string> LeftBehind() const;
    /// The places of those whom gravity should hold on the ground, but who are in it or above it.
    std::vector<std::string> OffTheGround() const;

    base::Ref<Role> caster;
    std::vector<base::Ref<Role>> enemies;

private:
    static std::string ScriptEntry(int id, const std::string& script, const std::string& row);
    Role& Enlist(Role& role);

    base::LogRecorder log_;
    float start_;
    std::vector<std::pair<base::Ref<Role>, Traces>> roles_;
    Traces world_;
};

/// The fields of `changes` over those of `fields`.
std::string MergeFields(const std::string& fields, const std::string& changes);
