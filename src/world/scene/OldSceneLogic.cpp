/*
 * Puts the steps common to all kinds of scene before the hook of each kind: music before OnEnter,
 * the end of fight and music before OnExit.
 */
#include "world/scene/OldSceneLogic.h"

#include "common/framework/Man.h"
#include "media/sound/MusicController.h"
#include "presentation/stages/StageManager.h"
#include "world/roles/RoleManager.h"
#include "world/scene/ScenesManager.h"

void OldSceneLogic::Enter() {
    if (!Client::StageManager::Instance().IsServerMap()) {
        MusicController::Instance().Stop();
        if (const ScenesManager* scenes = Man::Scene())
            MusicController::Instance().PlayBG(scenes->mapInfo.BgSound, true);
    }
    OnEnter();
}

void OldSceneLogic::Exit() {
    // Leaving must also work without a role manager or a main player.
    const RoleManager* roles = Man::Roles();
    if (roles && roles->Current()) roles->Current()->StopFight();
    MusicController::Instance().Stop();
    OnExit();
}
