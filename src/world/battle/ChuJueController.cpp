/*
 * Keeps track of which waiting monsters lie nearest to the current role. Monsters enter through
 * Add and leave through Remove, while the repeated Update rebuilds the nearest ones and the list
 * in reach from nothing, using flat distances.
 */
#include "world/battle/ChuJueController.h"

#include "common/time/KemoUpdate.h"
#include "presentation/stages/WorldAccess.h"
#include "world/battle/Battle.h"
#include "world/roles/RoleManager.h"

ChuJueController::ChuJueController() { KemoUpdate::Creat({this, &ChuJueController::Update}, "ChuJueController"); }

void ChuJueController::Add(Role& role) { waitRole.push_back(&role); }

void ChuJueController::Remove(Role& role) {
    std::erase(waitRole, &role);
    std::erase(inAreaRole, &role);
    // Chooses again at once, so that the removed monster doesn't stay the reachable choice until
    // the next tick.
    if (closetAvailableRole == &role) Update();
}

void ChuJueController::Update() {
    const Role* player = Client::CurrentRole();
    if (!player || Battle::IsPVPBattle()) return;
    std::erase(waitRole, nullptr);
    inAreaRole.clear();
    closetAvailableRole = closetRole = nullptr;
    constexpr float OutOfSight = 100;
    float best = OutOfSight, bestAvailable = OutOfSight;
    for (const base::Ref<Role>& role : waitRole) {
        const float distance = Horizontal(role->Position() - player->Position()).Length();
        if (distance < best) best = distance, closetRole = role;
        // Reach counts from the rim: with a target radius of 2, a monster qualifies up to a
        // distance of 10.
        if (distance > role->GetTargetRadius() + Reach) continue;
        if (distance < bestAvailable) bestAvailable = distance, closetAvailableRole = role;
        inAreaRole.push_back(role);
    }
}
