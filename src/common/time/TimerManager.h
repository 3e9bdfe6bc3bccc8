#pragma once

#include "engine/core/Component.h"

#include <memory>
#include <vector>

namespace Utils {

class Timer;

/// Beats all running timers once per frame, in the order in which they were started. A timer that fails is logged and
/// keeps none of the others from their beat.
class TimerManager final : public engine::Component {
public:
    TimerManager();
    ~TimerManager() override;
    static TimerManager& Instance();
    /// Nothing; calling it early makes the manager early.
    void Init() {}
    void __SetTimer(std::shared_ptr<Timer> tr);

private:
    void OnFrame() override;

    struct Entry {
        std::shared_ptr<Timer> timer;
        bool wasDead; // when this pass came to it
    };
    std::vector<Entry> btimers;
};

} // namespace Utils
