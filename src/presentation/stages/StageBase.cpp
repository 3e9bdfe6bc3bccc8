/*
 * Holds what the stages have in common: access to the shared scene, events on opening and closing,
 * and the loading of a background map. The base conversion of positions is a fallback that logs an
 * error and returns a point at height 0.
 */
#include "presentation/stages/StageBase.h"

#include "common/framework/Man.h"
#include "logic/records/player/Positions.h"
#include "logic/support/Debug.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/stages/EventManager.h"
#include "presentation/stages/Scene.h"
#include "presentation/stages/StageManager.h"
#include "world/scene/ScenesManager.h"

namespace Client {

base::Vec3 StageBase::GetClientPosition(const ClientLogic::POS& input_pos) const {
    return GetClientPosition(input_pos.X, input_pos.Z);
}

base::Vec3 StageBase::GetClientPosition(float fx, float sz) const {
    ClientLogic::Debug::LogError("基类,没实现继承方法");
    return {fx, 0, sz};
}

Scene* StageBase::GetScene() const { return StageManager::Instance().GetScene(); }

void StageCommon::OnOpen() {
    EventManager::Instance().SendEvent(base::ObjectRef(this), GLOBAL_EVENT_TYPE::GAME_STAGE_ENTER, GetStageType());
}

void StageCommon::OnClose() {
    EventManager::Instance().SendEvent(base::ObjectRef(this), GLOBAL_EVENT_TYPE::GAME_STAGE_EXIT, GetStageType());
}

void StageCommon::ShowMap(int map_id) {
    if (ScenesManager* scenes = Man::Scene()) scenes->IsEnterLineScene = false;
    m_CurMapID = map_id;
    Scene* scene = GetScene();
    if (!scene) return;
    scene->PreInit(map_id);
    // The upper half is filled with ones, so map 12 becomes 0xFFFF000C. It has to be set before
    // Init, because the first loading step reads the ID as it starts.
    scene->SetChangeSceneValue(0xFFFF0000 | static_cast<std::uint16_t>(map_id), false);
    scene->Init();
    CharacterManager::Instance().SetScene(scene);
}

} // namespace Client
