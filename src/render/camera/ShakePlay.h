#pragma once

#include "base/Tracked.h"
#include "common/time/PassClock.h"
#include "common/time/TimeActionBase.h"

namespace engine {
class Node;
}
struct ShakePlayData;

/// Starts the shakes of a configured sequence as the time that it is told passes them.
class ShakePlay final : public TimeActionBase {
public:
    base::Ref<engine::Node> shakeSource; // where the shakes that fade with distance come from

    /// An id without rows leaves it empty.
    void Init(int playID, float _length, bool _loop);
    /// With `autoLoop`, `t` is the time since the start, which goes on over all passes (see PassClock); else it is one
    /// on the time line.
    void SetTime(float t, bool autoLoop = true);
    void Update() override;
    /// Stops the shakes that would outlast it, and empties it.
    void End();
    void LoopEnd();

private:
    struct PlayData {
        std::shared_ptr<const ShakePlayData> logicData;
        bool isStartPlay = false;
        int shakeID = 0;
    };

    std::vector<PlayData> playData;
    PassClock clock_;
};
