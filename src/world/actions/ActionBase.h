#pragma once

#include "common/objects/EventHubs.h"
#include "logic/config/ConfigFwd.h"

namespace Com::GameAction {

class ActionEventSender;
class IActionEvent;

class IAction {
public:
    virtual ~IAction() = default;
    virtual void Active() = 0;
    virtual void DeActive() = 0;
};

struct ConstAction {
    /// Rows hold fractions as thousandths.
    static constexpr float INT_PARAM_TO_FLOAT = 0.001f;
    /// Seconds for which the sound of an action stays loaded.
    static constexpr float SoundKeepTime = 60;
};

/// Something that takes time: its owner starts and ticks it until it ends, by itself or because somebody stops it.
/// Listeners hear END whenever it stops running, and then FINISH when it ended by itself.
class ActionBase : public base::Tracked, public IAction {
public:
    enum class State { Idle = 0, Runing = 1, Success = 2, Failure = 3 };
    enum class EVENT_TYPE { FINISH = 0, END = 1, NUM = 2 };

    ActionBase();
    ~ActionBase() override;
    ActionBase(const ActionBase&) = delete;
    ActionBase& operator=(const ActionBase&) = delete;

    /// Without it the action stands at its total time until it is stopped.
    bool AutoFinish = true;

    /// Starts it afresh, unless it runs.
    void Active() override { Active(0); }
    void Active(float time);
    void Tick(float deltaTime) {
        if (IsRuning()) TickLocal(deltaTime * localTimeScale);
    }
    void TickLocal(float localDelta);
    /// Jumps to that running time.
    void SetPlayTime(float t);
    /// Stops it without a result.
    void DeActive() override;
    void FinishMyself();
    void BreakMySelf();

    bool IsRuning() const { return state == State::Runing; }
    bool End() const { return !IsRuning(); }
    bool Success() const { return state == State::Success; }
    State GetState() const { return state; }
    float StartTime() const { return startTime; }
    float RuningTime() const { return runingTime; }
    void SetRuningTime(float time) { runingTime = time; }
    /// At which it finishes; 0 for never.
    float TotalTime() const { return totalTime; }
    void SetTotalTime(float time) { totalTime = std::max(time, 0.0f); }
    /// After which it fails; 0 for never.
    void SetProtecTime(float time) { protecTime = time; }
    float BaseLocalScale() const { return localTimeScale; }
    void SetLocalTimeScale(float scale) { localTimeScale = scale; }
    /// Of the present tick; the last one covers just the time that was left.
    float DeltaTime() const { return deltaTimeLocal; }

    void AddEvent(IActionEvent* listener);
    void RemoveEvent(IActionEvent* listener);
    void ClearCallBack();

    virtual void ControllerTimeScaleChange(float /*scale*/) {}
    /// Drops all that it points to, before it goes back to a pool.
    virtual void ClearRefrence() { ClearCallBack(); }

protected:
    virtual void OnActive() {}
    virtual void OnTick() {}
    virtual void OnDeActive() {}
    /// Whether the action has placed itself at that time; else it gets a tick there.
    virtual bool OnSetPlayTime(float /*t*/) { return false; }

    bool finish = false; // ends it at the end of the present tick

private:
    /// False when a listener has sent the action back to its pool, where it may have been taken again.
    bool StopAs(State result);

    State state = State::Idle;
    float startTime = 0, runingTime = 0, deltaTimeLocal = 0;
    float localTimeScale = 1;
    float protecTime = 0, totalTime = 0;
    std::unique_ptr<ActionEventSender> eventCenter;
};

class IActionEvent {
public:
    virtual ~IActionEvent() = default;
    virtual base::Life Life() const = 0;
    virtual void OnActionEvent(ActionBase::EVENT_TYPE type, ActionBase* action) = 0;
};

class ActionEventSender final : public Event::SingleEventT<IActionEvent> {
public:
    void OnEvent(ActionBase::EVENT_TYPE type, ActionBase* action) { Raise(&IActionEvent::OnActionEvent, type, action); }
};

/// Runs the actions of others one after another. An action gets its first tick in the frame after the one before it has
/// ended; one that fails holds up nobody.
class ActionQueue final : public ActionBase {
public:
    /// With the index of each action that has ended.
    base::Delegate<void(int index)> OnStageEnd;

    void Add(ActionBase& action) { m_ActionList.emplace_back(&action); }
    void ClearRefrence() override;

private:
    void OnActive() override;
    void OnTick() override;
    void OnDeActive() override;
    void HandleStageEnd(int index) const { OnStageEnd(index); }
    /// Null beyond the list.
    ActionBase* Current() const;

    std::size_t m_CurrentIndex = 0;
    std::vector<base::Ref<ActionBase>> m_ActionList;
};

namespace detail {
/// The total time from "Length", the protect time from "MaxLength".
void LoadTimes(ActionBase& action, const ClientLogic::RowPtr& row);
} // namespace detail

/// An action of one actor, without whom it fails.
template<class T>
class ActionT : public ActionBase {
public:
    /// None, when the object is no T.
    template<class U>
    void SetActor(U* obj) {
        actor = dynamic_cast<T*>(obj);
    }
    virtual void LoadRow(const ClientLogic::RowPtr& row) { detail::LoadTimes(*this, row); }

protected:
    void OnActive() override {
        if (!actor) BreakMySelf();
    }

    base::Ref<T> actor;
};

} // namespace Com::GameAction
