#include "world/scene/OldSceneLogic.h"

#include "common/framework/Man.h"
#include "media/sound/MusicController.h"
#include "world/battle/Battle.h"
#include "world/roles/RoleManager.h"
#include "world/scene/ScenesManager.h"

void OldSceneLogic::Enter() {
    if (!Battle::IsPVPBattle()) {
        MusicController::Instance().Stop();
        if (const ScenesManager* scenes = Man::Scene())
            MusicController::Instance().PlayBG(scenes->mapInfo.BgSound, true);
    }
    OnEnter();
}

void OldSceneLogic::Exit() {
    const RoleManager* roles = Man::Roles();
    if (roles && roles->Current()) roles->Current()->StopFight();
    MusicController::Instance().Stop();
    OnExit();
}
