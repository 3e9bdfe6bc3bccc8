#include "world/content/skills/Summons.h"

#include "world/battle/RoleBattle.h"
#include "world/roles/RoleAttribute.h"
#include "world/skills/RoleSkill.h"

void KillAll(Roles& roles) {
    for (const base::Ref<Role>& role : std::exchange(roles, {}))
        if (role && !role->IsDead() && role->Ele<RoleBattle>()) role->Die();
}

void LendAttributes(const Role& from, const Role& to, float share) {
    to.Attribute().SetBaseAttrs(from.Attribute().GetBaseAttrs() * share);
}

std::vector<float> ValuesLedBy(std::size_t index, std::vector<float> values) {
    if (!values.empty()) values[0] = index < values.size() ? values[index] : 0;
    return values;
}

void LendValuesToAttacks(const Role& role, const std::vector<float>& values) {
    RoleSkill* skills = role.Skill();
    for (std::size_t i = 0; skills && i < skills->NormalAttacks().size(); ++i)
        skills->SetSkillAtt(skills->NormalAttacks()[i], ValuesLedBy(i, values));
}
