#pragma once

#include "base/Shared.h"
#include "common/time/PassClock.h"
#include "common/time/TimeActionBase.h"

namespace Common {
class ITransformObject;
}
namespace Utils {
class Timer;
}
struct SoundPlayData;

/// A sound on the time line of its owner, who calls SetTime and Update in each frame. The first row of its id says when
/// it starts, whether it loops, and when a loop is cut. On a time line that loops it comes again in each pass.
class SoundPlay : public TimeActionBase {
public:
    /// The sound follows the root, which may be null. An unknown id plays nothing.
    void Init(int playID, float length, bool loop, base::Ref<Common::ITransformObject> soundRoot);
    /// With `autoLoop`, `t` is the time since the start, which goes on over all passes (see PassClock); else it is one
    /// on the time line.
    void SetTime(float t, bool autoLoop = true);
    void Update() override;
    /// A loop fades out; a single sound plays to its end unless its row says otherwise.
    void End();
    /// A single sound may start again.
    void LoopEnd();
    /// Without fade or callback.
    void DestroySound();

private:
    struct Slot {
        base::Shared<SoundPlayData> playData;
        int playerid = -1;
        bool isStartPlay = false, isEndPlay = false;
    };
    enum class Shape { Nothing, Once, Loop };

    void StartOnce();
    void StartLoop();
    void LetGoOnce();
    void LetGoLoop();

    PassClock clock_;
    base::Ref<Common::ITransformObject> RootObj;
    Shape shape = Shape::Nothing;
    Slot oncePlay, loopPlay;
};

enum class SoundPlayExState { None = 0, Running = 1, Ending = 2 };

/// A sound whose owner has no time line: it runs by itself, in game time from its start.
class SoundPlayEx final : public SoundPlay {
public:
    ~SoundPlayEx() override { StopTimers(); }

    /// The sound ends by itself after a total time above 0.
    void Init(float totalTime, int playID, float length, bool loop, base::Ref<Common::ITransformObject> soundRoot);
    void Init(int playID, float length, bool loop, base::Ref<Common::ITransformObject> soundRoot) {
        Init(-1, playID, length, loop, soundRoot);
    }
    void Start();
    void Stop();

    SoundPlayExState State = SoundPlayExState::None;

private:
    void OnStep(Utils::Timer& timer);
    void InternalEnd(Utils::Timer&) { Stop(); }
    void StopTimers();

    std::shared_ptr<Utils::Timer> timer1, timer2; // each step, and the end
};
