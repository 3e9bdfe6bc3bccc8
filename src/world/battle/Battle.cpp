#include "world/battle/Battle.h"

#include "common/framework/Man.h"
#include "world/scene/ScenesManager.h"

bool Battle::IsPVPBattle() {
    const ScenesManager* scenes = Man::Scene();
    return scenes && scenes->mapInfo.IsServerMap;
}
