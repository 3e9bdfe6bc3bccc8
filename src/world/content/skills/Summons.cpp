/*
 * Kills summoned roles and gives new ones their numbers. Lend acts at once on a role that is
 * already shown, and otherwise waits for its model; LendAttributes builds on it and works out the
 * share beforehand, while the lender is sure to exist.
 */
#include "world/content/skills/Summons.h"

#include "world/battle/RoleBattle.h"
#include "world/roles/RoleAttribute.h"
#include "world/skills/RoleSkill.h"

void KillAll(Roles& roles) {
    for (const base::Ref<Role>& role : std::exchange(roles, {}))
        if (role && !role->IsDead() && role->Ele<RoleBattle>()) role->Die();
}

void Lend(Role& to, std::function<void(Role&)> lend) {
    const auto give = [lend = std::move(lend)](Role& role) {
        lend(role);
        if (!role.IsDead()) role.Attribute().SetHP(role.Attribute().GetMaxHP());
    };
    if (to.IsRender()) return give(to);
    // The model can change more than once. The flag is shared by all copies of the handler, so the
    // gift is given a single time.
    to.AddEvent(EventNotify::ModelChange,
                [give, isGiven = std::make_shared<bool>(false)](EventNotify, Role& shown, const RoleEventParam*) {
                    if (!std::exchange(*isGiven, true)) give(shown);
                });
}

void LendAttributes(const Role& from, Role& to, float share, std::function<void(Role&)> more) {
    Lend(to, [set = from.Attribute().GetBaseAttrs() * share, more = std::move(more)](Role& role) {
        role.Attribute().SetBaseAttrs(set);
        if (more) more(role);
    });
}

std::vector<float> ValuesLedBy(std::size_t index, std::vector<float> values) {
    // With {1, 1.5, 2} an index of 2 gives {2, 1.5, 2}, and an index of 3 puts 0 in front.
    if (!values.empty()) values[0] = index < values.size() ? values[index] : 0;
    return values;
}

void LendValuesToAttacks(const Role& role, const std::vector<float>& values) {
    RoleSkill* skills = role.Skill();
    for (std::size_t i = 0; skills && i < skills->NormalAttacks().size(); ++i)
        skills->SetSkillAtt(skills->NormalAttacks()[i], ValuesLedBy(i, values));
}
