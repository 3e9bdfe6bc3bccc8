#include "world/ai/AIManager.h"

#include "common/framework/Man.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/roles/RoleManager.h"

void AIManager::SetAllAIActive(bool bActive) {
    PauseAllAI = !bActive;
    for (const base::Ref<Role>& role : RoleManager::RoleList(Man::Roles()->Roles()))
        if (role) role->AI().ActiveAI(bActive);
}
