#pragma once

#include "common/objects/EventParam.h"
#include "common/objects/StateMachine.h"

// The frame of a player that logs in, chooses a character and plays by itself. Its stages do nothing, and nobody makes
// one.

namespace Client {

enum class AUTO_STAGE { LOGIN = 1, SELECT = 2, GAME = 3 };

class AutoStageController : public Com::State::StateMachine {
public:
    void Init() override {}
};

/// For the missions of the game stage.
class AutoGameController final : public Com::State::StateMachine {
public:
    int m_CurrentMissionID = 0;

    void Init() override {}
    void StartAutoMission() {}
};

template<AUTO_STAGE Stage>
class AutoStage : public Com::State::SateBaseT<AutoStageController> {
public:
    using SateBaseT::SateBaseT;
    int GetStateType() const override { return static_cast<int>(Stage); }
    void Init() override {}
    void Tick(float /*deltaTime*/) override {}
    /// No stage has that number, so none ends by itself.
    int CheckTransition() override { return 0; }
};

class AutoStageLogin final : public AutoStage<AUTO_STAGE::LOGIN>, public base::Tracked {
public:
    using AutoStage::AutoStage;
    void Enter() override;
    void Exit() override;

private:
    void OnEnterGameStage(const base::ObjectRef& /*sender*/, Com::Event::EventParam& /*args*/) {}
};

using AutoStageSelect = AutoStage<AUTO_STAGE::SELECT>;

class AutoStageGame final : public AutoStage<AUTO_STAGE::GAME> {
public:
    using AutoStage::AutoStage;
    void Init() override { m_MissionController = std::make_unique<AutoGameController>(); }
    void Tick(float deltaTime) override { base::Deref(m_MissionController).Tick(deltaTime); }
    void Exit() override;
    void Release() override;

private:
    std::unique_ptr<AutoGameController> m_MissionController;
};

} // namespace Client
