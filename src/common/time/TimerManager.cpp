/*
 * Keeps started timers in a list and beats the running ones each frame. Dead ones are marked
 * during the pass and erased after it, so the indices stay valid while callbacks add timers.
 */
#include "common/time/TimerManager.h"

#include "base/Log.h"
#include "common/time/FramePriority.h"
#include "common/time/Timer.h"
#include "engine/core/Node.h"

#include <utility>

namespace Utils {

TimerManager::TimerManager() {
    Wants(EachFrame);
    SetPriority(static_cast<std::int16_t>(FramePriority::Timers));
}

TimerManager& TimerManager::Instance() {
    static base::Ref<TimerManager> instance;
    if (!instance) {
        engine::Node* node = engine::Node::Create("_Timer_");
        node->KeepAcrossSceneLoads();
        instance = node->Add<TimerManager>();
    }
    return *instance;
}

TimerManager::~TimerManager() {
    for (const Entry& entry : btimers) {
        // Others may still hold these timers; stopped and unlisted, they can be started again and
        // enter a new manager's list.
        entry.timer->Cleanup();
        entry.timer->isListed = false;
    }
}

void TimerManager::__SetTimer(std::shared_ptr<Timer> tr) {
    // A timer stopped and restarted before the next pass is still in the list and must not be
    // beaten twice a frame.
    if (std::exchange(tr->isListed, true)) return;
    btimers.push_back({std::move(tr), false});
}

void TimerManager::OnFrame() {
    bool isAnyDead = false;
    // Callbacks may start timers, which belong to this pass too.
    for (std::size_t i = 0; i < btimers.size(); ++i) {
        // Refers to the timer itself, not to the entry, which push_back may move during the
        // callback.
        Timer& timer = *btimers[i].timer;
        if (timer.IsRunning())
            base::Guard("timer", [&] { timer.__HeartBeat(); });
        else if (timer.IsDead())
            isAnyDead = btimers[i].wasDead = true;
    }
    if (!isAnyDead) return;
    std::erase_if(btimers, [](Entry& entry) {
        // One that was started again meanwhile keeps its place.
        if (!std::exchange(entry.wasDead, false) || !entry.timer->IsDead()) return false;
        entry.timer->isListed = false;
        return true;
    });
}

} // namespace Utils
