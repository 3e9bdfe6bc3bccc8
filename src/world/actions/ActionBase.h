#pragma once

#include <vector>

namespace Com::GameAction {

/// Something that takes time: its owner starts and ticks it until it ends, by itself or because somebody breaks it.
class ActionBase {
public:
    enum class State { Idle = 0, Runing = 1, Success = 2, Failure = 3 };

    virtual ~ActionBase() = default;
    /// Starts it afresh, unless it runs.
    void Active();
    void Tick(float deltaTime);
    /// Stops it without a result.
    void DeActive();
    void FinishMyself();
    void BreakMySelf();

    bool IsRuning() const { return state == State::Runing; }
    bool Success() const { return state == State::Success; }
    float RuningTime() const { return runingTime; }

protected:
    virtual void OnActive() {}
    virtual void OnTick() {}
    virtual void OnDeActive() {}
    /// Of the present tick.
    float DeltaTime() const { return deltaTimeLocal; }

private:
    State state = State::Idle;
    float runingTime = 0;
    float deltaTimeLocal = 0;
};

/// Runs the actions of others one after another. An action gets its first tick in the frame after the one before it has
/// ended; one that fails holds up nobody.
class ActionQueue final : public ActionBase {
public:
    void Add(ActionBase& action) { m_ActionList.push_back(&action); }
    void ClearRefrence() { m_ActionList.clear(); }

private:
    void OnActive() override;
    void OnTick() override;
    void OnDeActive() override;

    std::size_t m_CurrentIndex = 0;
    std::vector<ActionBase*> m_ActionList;
};

} // namespace Com::GameAction
