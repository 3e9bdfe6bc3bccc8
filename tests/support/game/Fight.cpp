/*
 * Stages fights in an arena and keeps the evidence. Rows for skills and buffs are merged from
 * usual values and the caller's fields, then put into the tables, which must happen before a role
 * uses them. Each role that is added passes through Enlist, which makes its fights predictable and
 * hooks its harm event, so harms fill up while the arena steps. Remember takes a snapshot of roles
 * and world, and LeftBehind later compares the present state with it.
 */
#include "support/game/Fight.h"

#include "base/Format.h"
#include "base/Random.h"
#include "common/framework/Man.h"
#include "engine/assets/Json.h"
#include "engine/core/Time.h"
#include "world/battle/Battle.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleMotion.h"
#include "world/buffs/BuffConfig.h"
#include "world/roles/HurtRuleConfig.h"
#include "world/roles/RoleAttribute.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"

using base::Vec3;
using engine::Json;

namespace {

// Fields of the text replace those of the same name. The row is a copy, so the caller's stays as
// it was, and an empty text changes nothing.
Json With(Json row, const std::string& fields) {
    row.update(engine::ParseJson("{" + fields + "}"));
    return row;
}

// Entry("data", 7, row) gives {"data": {"7": row}}, with the ID as a text because it is a key.
std::string Entry(const char* map, int id, const Json& row) { return Json{{map, {{std::to_string(id), row}}}}.dump(); }

std::vector<ArenaClip> WithCast(std::vector<ArenaClip> clips) {
    // At the front, so that a clip of the same name from the caller comes later and wins in
    // AddClips.
    clips.insert(clips.begin(), {.name = Fight::Clip, .fire = 0.4f, .wait = 0.6f, .back = 0.8f});
    return clips;
}

ArenaRole Fighter(const std::string& row) { return {.hp = Fight::HP, .attack = Fight::Attack, .row = row}; }

} // namespace

std::string MergeFields(const std::string& fields, const std::string& changes) {
    const std::string object = With(With(Json::object(), fields), changes).dump();
    // Cuts off the outer braces, so the result can be passed on as fields again. Two empty texts
    // give an empty one.
    return object.substr(1, object.size() - 2);
}

Fight::Fight(std::vector<ArenaClip> clips) : Arena(WithCast(std::move(clips))), start_(engine::Time::Now()) {
    // A fixed seed makes the random numbers of each fight repeat from run to run.
    base::Random::Seed(1);
    AddToTable<HurtRuleConfig>(R"({"dataList": [{"id": 100, "lastHitType": 1, "disScale": 1},
        {"id": 200, "lastHitType": 2, "disScale": 1}, {"id": 300, "lastHitType": 3, "disScale": 1}]})");
}

// Every role must pass here, or its harms would be missing from the notes.
Role& Fight::Enlist(Role& role) {
    constexpr float NeverCritical = -50;
    role.Attribute().SetBaseAttr(EnumComAttr_CRIT, NeverCritical);
    role.Behavior().Stop(false); // no birth
    // Notes the life of the harmed role and not a pointer, so a note can still be matched after
    // the role has ended.
    role.AddEvent(EventNotify::GetHarm, [this](EventNotify, Role& harmed, const RoleEventParam* param) {
        harms.push_back({engine::Time::Now() - start_, harmed.Life(), param->FloatParam});
    });
    return role;
}

Role& Fight::AddPlayer(Vec3 position, const std::string& row) { return Enlist(SpawnPlayer(position, Fighter(row))); }
Role& Fight::AddMonster(Vec3 position, const std::string& row) { return Enlist(SpawnMonster(position, Fighter(row))); }

Role& Fight::AddAlly(Vec3 position, const std::string& row) {
    Role& ally = AddMonster(position, row);
    ally.SetGroup(GroupType::Player);
    return ally;
}

void Fight::LineUp(bool byPlayer, const std::vector<Vec3>& enemyPlaces, const std::string& casterRow) {
    caster = byPlayer ? &AddPlayer({}, casterRow) : &AddMonster({}, casterRow);
    // For a monster as caster, three places give the main player, then two allies of his. The list
    // is added to, not cleared, so a second call finds it filled and brings no other player.
    for (const Vec3 place : enemyPlaces)
        enemies.push_back(byPlayer ? &AddMonster(place) : enemies.empty() ? &AddPlayer(place) : &AddAlly(place));
}

// The class and script come first, so a "class" in the row replaces the derived one.
std::string Fight::ScriptEntry(int id, const std::string& script, const std::string& row) {
    return Entry("data", id, With({{"class", script + "Data"}, {"id", id}, {"scriptType", script}}, row));
}

// A skill needs two entries under one ID in the same table: "data" for its script and "baseData"
// for targets, reach and shares.
void Fight::AddSkill(int id, const std::string& script, const std::string& row, const std::string& base) {
    AddScript<SkillConfig>(id, script, row);
    const Json usual = {{"id", id},
                        {"targetType", 2},
                        {"useType", 1},
                        {"spellDistance", 3},
                        {"spellAngle", 180},
                        {"hasAnimation", true},
                        {"attValue", {1, 1, 1, 1, 1}}};
    AddToTable<SkillConfig>(Entry("baseData", id, With(usual, base)));
}

void Fight::AddBuff(int id, const std::string& script, const std::vector<float>& values, const std::string& row,
                    const std::string& look) {
    AddToTable<BuffDataConfig>(Entry("data", id, With({{"id", id}, {"type", id}, {"valueArray", values}}, row)));
    // The look is written once for each ID. A later call with that ID renews the values, but its
    // look is ignored.
    if (BuffLocalConfig::Instance().GetData(id)) return;
    AddToTable<BuffLocalConfig>(
        Json{{"dataList", Json::array({With({{"buffTypeID", id}, {"scriptType", script}}, look)})}}.dump());
}

// The lists run in parallel, so their lengths must match: Stages(2, 3) gives two clips and two
// zeros for each stage list, and three entries for each hit list. Lists in `more` replace these
// whole, so they need the right length themselves.
std::string Fight::Stages(int stages, int hits, const std::string& more) {
    Json row = {{"animationName", std::vector<std::string>(static_cast<std::size_t>(stages), Clip)}};
    const auto fill = [&](int count, int value, std::initializer_list<const char*> names) {
        for (const char* name : names) row[name] = std::vector(static_cast<std::size_t>(count), value);
    };
    fill(stages, 0, {"timeEventID", "effectPlay", "soundPlay", "shakePlay"});
    fill(hits, 0, {"hitType", "hitDistance", "vDis", "hitTimeScale", "timeLength", "hitShakeID"});
    fill(hits, 3, {"attackRange"});
    fill(hits, 90, {"attackAngle"});
    const std::string object = With(row, more).dump();
    return object.substr(1, object.size() - 2);
}

bool Fight::Use(Role& role, int skillID, Role* target) {
    RoleSkill& skills = *role.Skill();
    // Each step is tried only if the one before succeeded, so false may mean that the skill could
    // not be added, was not available or did not start.
    return skills.AddSpecialSkill(skillID) && skills.IsSpellAvalible(skillID) && skills.UseSkill(skillID, target, {});
}

bool Fight::IsUsing(const Role& role, int skillID) {
    const RoleSkill& skills = *role.Skill();
    // The instance is asked for only once the role is known to have the skill.
    return skills.ContainsSkill(skillID) && skills.GetSkillInstance(skillID)->HasRuningSkill();
}

void Fight::Strike(Role* source, Role& target, float harm, int skillID) {
    // Without a source the harm starts from a blank description, so it belongs to nobody.
    const HarmInfo::Ptr info = source ? source->CreatHarmInfo() : HarmInfo::CreatBlank();
    info->harm = harm;
    info->skillID = skillID;
    Battle::Harm(info, {&target});
}

int Fight::HitsOn(const base::Ref<Role>& role) const {
    // Counts notes, so a harm of 0 is a hit too.
    return static_cast<int>(std::ranges::count(harms, role.Life(), &Harm::target));
}

float Fight::HarmOn(const base::Ref<Role>& role) const {
    float sum = 0;
    for (const Harm& harm : harms)
        if (harm.target == role.Life()) sum += harm.amount;
    return sum;
}

std::vector<std::string> Fight::TakeErrors() {
    // Its manager asks the disk, and an arena has none.
    constexpr std::string_view NoGuide = "configuration file WizardConfig: the file is missing";
    std::vector<std::string> errors;
    for (const base::LogEntry& entry : log_.Entries())
        if (entry.type != base::LogType::Log && entry.type != base::LogType::Warning && entry.text != NoGuide)
            errors.push_back(entry.text);
    // Clearing makes the next call answer only what is logged after this one.
    log_.Clear();
    return errors;
}

void Fight::Remember() {
    // A second call replaces the first snapshot. Roles that arrive afterwards are not in it and
    // are not compared.
    roles_.clear();
    for (const base::Ref<Role>& role : Man::Roles()->Roles()) roles_.emplace_back(role, TracesOf(*role));
    world_ = TracesOfWorld();
}

std::vector<std::string> Fight::OffTheGround() const {
    constexpr float Slack = 0.15f; // for the edges of stairs
    std::vector<std::string> places;
    for (const auto& role : Man::Roles()->Roles()) {
        if (!role || role->IsDead() || !role->Motion().UseGravity()) continue;
        const Vec3 place = role->Position();
        // Feet may be between the ground and the height at which a body of this radius rests,
        // which differ on a slope. With 1 and 1.1 for these, heights from 0.85 to 1.25 pass.
        if (place.y < GroundAt(place) - Slack || place.y > RestAt(place) + Slack)
            places.push_back((role == caster ? "the caster at " : "somebody at ") + place.ToString());
    }
    return places;
}

// For a role a change in either direction counts; for the world only an increase, so 2 that became
// 3 is named and 3 that became 2 is not. The set names each trace once, in alphabetical order,
// however many roles show it.
std::vector<std::string> Fight::LeftBehind() const {
    constexpr float Rounding = 1e-4f;
    std::set<std::string> names;
    for (const auto& [role, before] : roles_)
        if (role && !role->IsDead())
            for (const auto& [name, value] : TracesOf(*role))
                if (std::abs(value - before.at(name)) > Rounding) names.insert(name);
    for (const auto& [name, value] : TracesOfWorld())
        if (value > world_.at(name) + Rounding) names.insert(name);
    return {names.begin(), names.end()};
}
