#pragma once

#include "engine/render/GizmoDrawer.h"
#include "resources/tables/ConfigResourceFinder.h"
#include "resources/tables/RangeValue.h"
#include "world/scene/SceneObject.h"

class SoundPlayer;

/// A sound that comes from a place of a map.
class SceneSoundBase : public SceneAction, public engine::GizmoDrawer {
public:
    int soundID = 0;
    float volume = 1, minDistance = 0, maxDistance = 0;

    void OnDrawGizmos() override;

    template<class V>
    void Fields(V& v) {
        SceneAction::Fields(v);
        v("soundID", soundID, ResourceMark);
        v("volume", volume);
        v("minDistance", minDistance);
        v("maxDistance", maxDistance);
    }

protected:
    /// In the place of the one before.
    void StartPlayer(bool loop);
    /// Null when there is none.
    SoundPlayer* Player() const;
    void OnRelease() override;

private:
    int playerid = -1;
};

/// Without end: a river, a fire.
class SceneLoopSound final : public SceneSoundBase {
private:
    void OnActive() override { StartPlayer(true); }
    void OnReset() override {
        if (!StartActive) OnRelease();
    }
};

/// Again and again, with pauses: a bird, a bell.
class SceneSound final : public SceneSoundBase {
public:
    SceneSound() { Wants(EachFrame); }

    RangeValue idleRange; // the pause
    float startDelay = 0;

    template<class V>
    void Fields(V& v) {
        SceneSoundBase::Fields(v);
        v("idleRange", idleRange);
        v("startDelay", startDelay);
    }

private:
    enum class State { Idle, Delay, Playing, Pause };

    void OnActive() override {
        if (state == State::Idle) state = State::Delay;
    }
    void OnReset() override;
    void OnFrame() override;

    State state = State::Idle;
    float timeCount = 0, idleTime = 0;
};
