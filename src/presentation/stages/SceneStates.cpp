/*
 * Takes a scene from loading to running. The preparing state ticks a queue of steps; once the
 * queue stops, or an error has cut it short, the machine's callback is fired and the running state
 * follows. The server gets its confirmation on the way out or right after an error, and
 * m_MessageSended keeps that to one attempt per load. The running state starts the culler and then
 * measures the frame rate in windows of five seconds.
 */
#include "presentation/stages/SceneStates.h"

#include "base/Log.h"
#include "engine/core/Time.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "platform/SystemSetting.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/scene/SceneCuller.h"
#include "presentation/stages/Scene.h"
#include "presentation/stages/StageManager.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/LoadingPanel.h"
#include "ui/panels/PanelManager.h"
#include "world/login/NetworkInterface.h"

namespace Client {

void SceneStateMachine::Init() {
    SetDefaultState(PREPARE);
    const auto add = [this](auto state) {
        state->Init();
        AddState(std::move(state));
    };
    add(std::make_unique<SceneStatePrepare>(this));
    add(std::make_unique<SceneStateRuning>(this));
}

void SceneStatePrepare::Init() {
    Scene* scene = m_Controller->GetScene();
    m_SceneHangle.push_back(std::make_unique<SceneProcessOld>(scene));
    m_SceneHangle.push_back(std::make_unique<SceneProcessLoadTable>(scene));
    m_SceneHangle.push_back(std::make_unique<SceneProcessCreatWorldFram>(scene));
    // The queue only refers to the steps, which m_SceneHangle owns. Release therefore clears these
    // references.
    for (const auto& process : m_SceneHangle) m_PrepareAction.Add(*process);
}

void SceneStatePrepare::Release() {
    SateBaseT::Release();
    m_PrepareAction.DeActive();
    m_PrepareAction.ClearRefrence();
}

void SceneStatePrepare::Enter() {
    SateBaseT::Enter();
    m_MessageSended = false;
    // The load before this one may have been broken off: its close would come in the middle of this one.
    if (LoadingPanel* loading = PanelManager::LoadingIfAny()) loading->ClearDelay();
    // An error ends the load as well: SendEndMessage sets the flag that CheckTransition takes as a
    // reason to move on.
    if (!base::Guard("start of a scene load", [this] { m_PrepareAction.Active(); })) SendEndMessage();
}

void SceneStatePrepare::Tick(float deltaTime) {
    // The server waits for the player, also where a part of its map is missing.
    if (!base::Guard("scene load", [&] { m_PrepareAction.Tick(deltaTime); })) SendEndMessage();
}

int SceneStatePrepare::CheckTransition() {
    if (m_PrepareAction.IsRuning() && !m_MessageSended) return Com::State::INVALID_STATE;
    // Fired before the new state is returned, so the scripts hear of the loaded scene before Exit
    // closes the loading panel.
    m_Controller->OnScenePrepared();
    return SceneStateMachine::RUNING;
}

void SceneStatePrepare::Exit() {
    SateBaseT::Exit();
    m_PrepareAction.DeActive();
    CharacterManager& characters = CharacterManager::Instance();
    // Must be worked out before ClearNextMapMainPlayerInfo, since it relies on the announced map.
    const bool isAwaited =
        characters.GetNextMapID() == m_Controller->GetScene()->GetMapID() && StageManager::Instance().IsServerMap();
    if (!isAwaited) delayTime = 2;
    if (PanelManager* panels = PanelManager::Current()) panels->CloseLoading(delayTime);
    // The delay outlives the load. After a load where nobody was awaited it is 2; the next awaited
    // one still closes with 2, and later ones with 1.
    if (isAwaited) delayTime = 1;
    characters.ClearNextMapMainPlayerInfo();
    if (m_Controller->GetScene()->IsValid()) SendEndMessage(); // or the map was closed before the player was in
}

void SceneStatePrepare::SendEndMessage() {
    if (m_MessageSended) return;
    // Marked before the check below, so a confirmation that is held back isn't tried again during
    // this load.
    m_MessageSended = true;
    // Whoever has lost the connection on the way is in no scene until the server lets him in again.
    const std::uint32_t scene = m_Controller->GetScene()->SendSceneID();
    if (StageManager::Instance().GetStageWorld() && ClientLogic::LogicPlayer().GetSceneID() == scene)
        NetworkManager::Instance().NetInterface.EnterSceneConfirm_Request(scene);
}

void SceneStateRuning::Enter() {
    SateBaseT::Enter();
    if (auto* culler = m_Controller->GetScene()->GetCuller()) {
        culler->AddSceneTableObj();
        culler->Start();
    }
    m_StartCheckFram = false;
    m_CheckFramTimeCount = 0;
    m_FramCount = m_LowCount = 0;
}

bool SceneStateRuning::IsWatching() {
    const SystemSetting& setting = SystemSetting::Instance();
    if (setting.CloseLowerRenderQuality || setting.IsSavePower()) return false;
    const int stage = StageManager::Instance().GetStageTypeValue();
    return stage != STAGE_NONE && stage != STAGE_LOGIN && stage != STAGE_CHAR;
}

void SceneStateRuning::Tick(float /*deltaTime*/) {
    constexpr float Window = 5; // seconds
    constexpr int LowRate = 15;
    // A pause in watching freezes the counters without resetting them, and the window goes on
    // where it stopped.
    if (!IsWatching()) return;
    m_CheckFramTimeCount += engine::Time::UnscaledDelta();
    if (m_StartCheckFram) ++m_FramCount;
    if (m_CheckFramTimeCount < Window) return;
    if (m_StartCheckFram) {
        // The cast cuts off the fraction: 74 frames in 5 seconds are 14.8, taken as 14 and thus
        // low, while 75 frames give 15 and pass.
        const int rate = static_cast<int>(static_cast<float>(m_FramCount) / m_CheckFramTimeCount);
        // One good window sets the count back to 0, so the three low ones must follow each other
        // directly.
        m_LowCount = rate < LowRate ? m_LowCount + 1 : 0;
        if (m_LowCount == 3) {
            m_LowCount = 0;
            if (SystemSetting::Instance().RenderQuality() != RENDER_QUALITY::LOW)
                Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_FRAM_LOW);
        }
    }
    m_StartCheckFram = true;
    m_CheckFramTimeCount = 0;
    m_FramCount = 0;
}

} // namespace Client
