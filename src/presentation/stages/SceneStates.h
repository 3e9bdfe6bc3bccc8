#pragma once

#include "base/Delegate.h"
#include "common/objects/StateMachine.h"
#include "presentation/stages/SceneProcess.h"

#include <memory>
#include <vector>

namespace Client {

class Scene;

/// First the scene loads its map, then it runs.
class SceneStateMachine final : public Com::State::StateMachine {
public:
    enum STATE_TYPE { PREPARE = 0, RUNING = 1 };

    SceneStateMachine(Scene& scene, base::Delegate<void()> onPrepared)
        : OnScenePrepared(std::move(onPrepared)), m_Scene(&scene) {}
    void Init() override;
    Scene* GetScene() const { return m_Scene; }

    base::Delegate<void()> OnScenePrepared;

private:
    Scene* m_Scene;
};

/// Runs the steps of a load one after another, then tells the server that the player is in.
class SceneStatePrepare final : public Com::State::SateBaseT<SceneStateMachine> {
public:
    using SateBaseT::SateBaseT;
    int GetStateType() const override { return SceneStateMachine::PREPARE; }
    void Init() override;
    void Release() override;
    void Enter() override;
    void Tick(float deltaTime) override;
    void Exit() override;
    int CheckTransition() override;

private:
    void SendEndMessage();

    Com::GameAction::ActionQueue m_PrepareAction;
    std::vector<std::unique_ptr<SceneProcessBase>> m_SceneHangle; // the steps
    bool m_MessageSended = false;
    float delayTime = 1; // of the loading panel
};

/// Tells the scripts when the device can't keep up: after three times five seconds below 15 frames per second. The
/// first five seconds don't count.
class SceneStateRuning final : public Com::State::SateBaseT<SceneStateMachine> {
public:
    using SateBaseT::SateBaseT;
    int GetStateType() const override { return SceneStateMachine::RUNING; }
    void Init() override {}
    void Enter() override;
    void Tick(float deltaTime) override;
    int CheckTransition() override { return Com::State::INVALID_STATE; }

private:
    static bool IsWatching();

    bool m_StartCheckFram = false;
    float m_CheckFramTimeCount = 0;
    int m_FramCount = 0;
    int m_LowCount = 0;
};

} // namespace Client
