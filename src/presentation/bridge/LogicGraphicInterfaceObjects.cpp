#include "common/framework/Man.h"
#include "common/geometry/ClientTools.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "presentation/avatar/CsCharacterManager.h"
#include "presentation/bridge/LogicGraphicInterface.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/scene/CsScene.h"
#include "presentation/stages/StageManager.h"
#include "presentation/stages/StageWorld.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/effects/ShadowManager.h"
#include "script/host/UIEventManager.h"

namespace Client {

using ClientLogic::ClientMainPlayer;
using ClientLogic::ClientObj;
using ClientLogic::ClientPlayer;
using Com::Manager::UIEventManager;
using enum Com::Define::UI_EVENT_TYPE;

namespace {

/// The character of the main player under its present id: the one that came along from another line of the map, or a
/// new one.
CharacterMainPlayer* TakeMainPlayer(std::uint32_t unique_id, int model_id) {
    CharacterManager& characters = CharacterManager::Instance();
    if (CharacterMainPlayer* player = characters.GetMainPlayer().Get()) {
        player->SetUniqueID(unique_id);
        Engine::Characters::CsCharacterManager::Instance().AddCharacter(unique_id, player);
        return player;
    }
    characters.CreateChar(unique_id, model_id, CCHAR_MAIN_PLAYER);
    return characters.GetMainPlayer().Get();
}

void Follow(const CharacterMainPlayer& player) {
    const auto* avatar = player.GetAvatar();
    if (!avatar) return;
    Engine::Render::ShadowManager::Instance().SetFollowTrans(avatar->GetTrans());
    const CamerasManager* cameras = Man::Cameras();
    Engine::Camera::GameCamera* camera = cameras ? cameras->Cam() : nullptr;
    if (!camera) return;
    camera->SetTarget([target = base::Ref<const Engine::Scene::CsObject::CsAvatar>(avatar)] {
        return target ? target->GetPosition() : base::Vec3();
    });
    const base::Vec3 angle = player.GetEulerAngles();
    if (camera->IsFreeState()) camera->SetRigAngle(30, angle.y, angle.z);
}

} // namespace

void LogicGraphicInterface::OnNewMainPlayerModel(const ClientPlayer& player) {
    UIEventManager::Raise(UI_EVENT_NEW_MAIN_PLAYER);
    StageManager& stages = StageManager::Instance();
    StageWorld* world = stages.GetStageWorld();
    if (!world || !stages.IsServerMap()) return;
    ClientMainPlayer& logic = ClientLogic::LogicClient::GetSingleton().GetMainPlayer();
    if (CharacterMainPlayer* character = TakeMainPlayer(logic.GetObjID(), player.GetInitModelID())) {
        character->SetPosition(world->GetClientPosition(logic.GetPos()), true, false);
        character->SetDirection(logic.GetDir(), true);
        character->UpdateMoveSpeed();
        if (world->GetTransmissionID() != -1) {
            character->DoEvent(CHARACTGER_EVENT::CHARACTER_TRANSMISSION_END, base::ObjectRef(&logic),
                               world->GetTransmissionID(), static_cast<std::uint64_t>(world->GetTransmissionType()));
            world->SetTransmissionID(-1, 0xFFFF);
        }
        Follow(*character);
    }
    RouteManager& routes = world->GetRouteManager();
    if (!routes.DoPrePathInfo(true, true)) routes.WorldRoute_ContinueGoto();
    UIEventManager::Raise(UI_EVENT_MAIN_PLAYER_TRANSMISSION_END);
}

void LogicGraphicInterface::OnNewPlayerModel(const ClientPlayer& player) {
    if (StageManager::Instance().GetStageWorld()) UIEventManager::Raise(UI_EVENT_NEW_PLAYER, player.GetObjID());
}

void LogicGraphicInterface::OnDeleteObj(const ClientObj& obj) {
    StageWorld* world = StageManager::Instance().GetStageWorld();
    if (!world) return;
    world->DestroyCharactor(obj.GetObjID());
    UIEventManager::Raise(UI_EVENT_DELETE_OBJ, obj.GetObjID());
}

} // namespace Client
