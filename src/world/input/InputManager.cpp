/*
 * Holds the current input scheme, replaces it by table row, and runs it once per update while the
 * stage is ready. Whether input counts is kept in enableSwitch, which reports its changes to the
 * scheme through OnEnableInput. Scene messages are passed to the scheme, and an entry also resets
 * that switch.
 */
#include "world/input/InputManager.h"

#include "common/framework/GlobleMessage.h"
#include "common/framework/Man.h"
#include "common/objects/NewObject.h"
#include "logic/config/ConfigTable.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "presentation/stages/StageManager.h"
#include "resources/tables/GameTable.h"
#include "world/battle/Battle.h"
#include "world/input/InputState.h"
#include "world/roles/RoleManager.h"
#include "world/scene/ScenesManager.h"
#include "world/story/StoryManager.h"

InputManager::InputManager() = default;
InputManager::~InputManager() = default;

int InputManager::OnCreate() {
    SetUpdate(true);
    Man::Message().Register(GlobleMSGType::SceneLoad, {this, &InputManager::OnMessageSceneLoad});
    return 1;
}

void InputManager::SetCurrentInput(int id) {
    // Asked before the ids are compared, so that a changed table rebuilds the scheme even if the
    // id is the same.
    const bool isStale = tables_.HaveChanged();
    if (id == currentID && !isStale) return;
    const ClientLogic::RowPtr row = GameTable::Instance().GetRow("InputController", id);
    if (!row) return;
    const std::string_view scriptType = row->GetString("ScriptType").value_or("");
    auto next = Common::NewObject<InputState>(base::ClassRegistry::Find(scriptType));
    if (!next) throw base::InvalidOperation("no input scheme is named " + std::string(scriptType));
    // The new scheme is configured before the old one goes, so a missing class leaves the current
    // scheme in place.
    next->LoadConfig(row);
    ChangeInputState(std::move(next));
    // Only now, since ChangeInputState sets the id to 0 by way of ClearInput. A scheme set without
    // a row keeps that 0.
    currentID = id;
    // A fresh scheme starts enabled, so only the disabled case has to be passed on.
    if (!enableSwitch.IsEnable()) currentInputState->EnableInput(false);
}

void InputManager::ChangeInputState(std::unique_ptr<InputState> next) {
    ClearInput();
    currentInputState = std::move(next);
    if (currentInputState) currentInputState->Init();
}

void InputManager::ClearInput() {
    currentID = 0;
    if (!currentInputState) return;
    // It may be the caller.
    const std::unique_ptr<InputState, void (*)(InputState*)> last(currentInputState.release(), &base::Retire);
    // The member is already empty here, so whatever Destroy calls back finds no current scheme.
    // The scheme is handed to Retire when this scope ends.
    last->Destroy();
}

void InputManager::SetControlObject(const base::ObjectRef& obj) {
    if (currentInputState) currentInputState->SetControlTarget(obj);
    currentControlTarget = obj;
}

void InputManager::RecoverPlayerTarget() {
    const RoleManager* roles = Man::Roles();
    currentControlTarget = roles ? base::ObjectRef(roles->Current()) : base::ObjectRef();
}

void InputManager::OnEnableInput(bool enable) {
    if (currentInputState) currentInputState->EnableInput(enable);
}

// Nothing is read without a scheme or a stage world, and in a PVP battle not before the player is
// connected and has entered the scene.
int InputManager::OnUpdate() {
    if (!currentInputState || !Client::StageManager::Instance().GetStageWorld()) return 1;
    if (Battle::IsPVPBattle()) {
        const auto& player = ClientLogic::LogicPlayer();
        if (!player.GetIsConnected() || !player.GetIsEnterScene()) return 1;
    }
    currentInputState->UpdateInput();
    return 1;
}

void InputManager::OnMessageSceneLoad(const base::ObjectRef&, MSGArgs& args) {
    const auto& load = dynamic_cast<ArgsSceneLoad&>(args);
    // Every state other than ENTER is treated as leaving the scene.
    const bool isEntry = load.State() == SCENE_LOAD_STATE::ENTER;
    if (currentInputState) {
        const ScenesManager* scenes = Man::Scene();
        const MapInfo map = scenes ? scenes->mapInfo : MapInfo();
        isEntry ? currentInputState->OnSceneEnter(map) : currentInputState->OnSceneExit(map);
    }
    if (!isEntry) return;
    // Drops requests to disable input that were left over from the last scene. If a story is being
    // told across a line change, one false is put back, to match the true that the story will
    // send.
    enableSwitch.ResetToDefault();
    // A story goes on on another line, and gives back what it has taken.
    if (load.IsLineChange() && StoryManager::IsTelling()) return enableSwitch.Enable(false);
    if (currentInputState) currentInputState->EnableInput(true);
}
