/*
 * Keeps a buff on roles for as long as they stand in an area. Entering takes a hold on each living
 * role before the buff itself is added, and leaving gives that hold back; in a PVP battle neither
 * does anything.
 */
#include "world/content/skills/BuffAreas.h"

#include "world/battle/Battle.h"
#include "world/buffs/RoleBuff.h"
#include "world/roles/Role.h"

RoleBuff* BuffsOf(const base::Ref<ITargetable>& target) {
    const Role* role = target && !target->IsDead() ? target->OwnerRole() : nullptr;
    return role ? role->Ele<RoleBuff>() : nullptr;
}

void EnterBuffArea(const BuffInfo& buff, const TargetList& targets) {
    if (Battle::IsPVPBattle()) return;
    for (const auto& target : targets)
        if (RoleBuff* buffs = BuffsOf(target)) buffs->Hold(buff);
    if (buff._source.As<Role>()) Battle::AddBuff(buff, targets);
}

void LeaveBuffArea(const BuffInfo& buff, const TargetList& targets) {
    if (Battle::IsPVPBattle()) return;
    for (const auto& target : targets)
        if (RoleBuff* buffs = BuffsOf(target)) buffs->LetGo(buff);
}
