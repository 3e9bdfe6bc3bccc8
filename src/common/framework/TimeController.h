#pragma once

#include "base/Variant.h"
#include "common/framework/EventDefine.h"
#include "common/objects/Singleton.h"

/// The only one that sets the time scale of the game: the product of a general change, a hit stop and the pauses. A
/// change lasts for real time, however slow the game runs.
class TimeController : public Common::Singleton<TimeController>, public base::Tracked {
public:
    TimeController();
    /// From now on the text event "TimeScale(seconds,scale)" replaces the general change.
    void Register();
    void OnTimeScale(EventDefine eveID, const base::VariantList& param);
    /// What such an event has set ends with its map, unless something else has taken its place.
    void LeaveMap();

    /// False when a change of higher priority is in force. A duration of 0 or less lasts until the next change.
    bool ChangeTimeScale(float time, float scale, int priority);
    /// Starts a hit stop, unless one of higher priority is in force. It multiplies with the general change.
    void AddHitTimeScaleChange(float time, float scale, int priority);
    /// Ends both changes.
    void RecoverTimeScale();
    /// Ends the general change, but keeps its priority.
    void RocoverGlobeScale();
    /// The general change that was accepted last, for EndChange.
    unsigned LastChange() const { return changes; }
    /// Ends that one with its priority, unless another has taken its place.
    void EndChange(unsigned change);
    void PauseTime(bool pause);
    /// Stops the time, beside PauseTime, for something that hides the whole game from the player.
    void CoverGame(bool isCovered);

private:
    struct TimeScaleChanger {
        bool Start(float time, float scale, int priority);
        void Recover() { *this = {}; }
        void Update();

        int _priority = 0;
        float currentScale = 1;
        float keeptime = 0;
        float startTime = 0;
    };

    void Update();
    void Apply() const;

    TimeScaleChanger globleChanger, hitChanger;
    unsigned changes = 0;              // general ones so far
    std::optional<unsigned> mapChange; // the last one of a text event
    float pauseValue = 1, coverValue = 1;
};
