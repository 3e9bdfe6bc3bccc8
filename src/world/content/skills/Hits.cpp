/*
 * Finds the enemies beside a role, pulls targets to a place and sets up areas that give buffs.
 * DragTo works through its targets one by one: it measures the way, lets EndMove take off the
 * running buff of the same id and source, and then adds the new one. PlaceBuffArea hands its list
 * of buffs to a handler on the area, which passes reports of targets on to EnterBuffArea or
 * LeaveBuffArea.
 */
#include "world/content/skills/Hits.h"

#include "world/body/RoleBody.h"
#include "world/buffs/BuffBase.h"
#include "world/buffs/RoleBuff.h"
#include "world/content/skills/BuffAreas.h"
#include "world/magic/areas/MagicAreas.h"
#include "world/roles/Role.h"
#include "world/targeting/TargetCollector.h"

TargetList EnemiesBeside(const Role& role, const SideBox& box, base::Vec3 start, bool isRight) {
    const base::Vec3 side = role.Body().TransObj().Right() * (isRight ? 1.0f : -1.0f);
    return TargetCollector::Instance().FindEnemyTargetByRect(role, start, side, box.width / 2, box.length, box.height);
}

void EndMove(const BuffInfo& move, const TargetList& targets) {
    if (Battle::IsPVPBattle()) return;
    for (const auto& target : targets) {
        RoleBuff* buffs = BuffsOf(target);
        if (!buffs || !buffs->IsBuffAvailable(move._buffID)) continue;
        // Walks a copy of the list, since RemoveBuff may change the one that the role holds.
        for (const auto& running : std::vector(buffs->RunningBuff()))
            if (running->BuffData().id == move._buffID && running->Source() == move._source)
                buffs->RemoveBuff(*running);
    }
}

void DragTo(base::Vec3 place, const TargetList& targets, BuffInfo drag) {
    for (const auto& target : targets) {
        if (!target) continue;
        const base::Vec3 way = place - target->Position();
        // For a target at (1, 0, 2) and a place at (4, 0, 0) the parts are 3, 0 and -2.
        for (int index = 1; const float part : {way.x, way.y, way.z}) drag.AddCorrectValue(index++, part);
        EndMove(drag, {target});
        Battle::AddBuff(drag, {target});
    }
}

MagicObject* PlaceBuffArea(Role& owner, int id, base::Vec3 position, CheckTargetType side,
                           std::vector<BuffInfo> buffs) {
    auto* area = dynamic_cast<MagicEnterExitArea*>(Man::Magic()->CreatMagicObject(&owner, id, position, {}));
    if (!area) return nullptr;
    area->SetCheckValue(owner.Group(), side);
    // Who walks out loses them also when the owner is gone.
    const auto onReport = [buffs = std::move(buffs)](MagicObject&, const EventMagicObjHandleTarget& event,
                                                     const base::VariantList&) {
        // Whatever isn't Enter counts as leaving.
        for (const BuffInfo& buff : buffs)
            (event.index == MagicEnterExitArea::Enter ? EnterBuffArea : LeaveBuffArea)(buff, event.targets);
    };
    area->AddTargetHandle(onReport);
    return area;
}
