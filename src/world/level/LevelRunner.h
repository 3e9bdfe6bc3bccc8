#pragma once

#include "common/objects/CallBack.h"
#include "common/objects/CleanupFunc.h"
#include "resources/tables/Float3.h"

class Role;
namespace engine {
class Node;
}
namespace Utils {
class Timer;
}

/// Carries out one item of a level script. Items are plain values, and a runner has a copy of its own. Those that name
/// marked objects look them up when they are made, so make them in a checkpoint's `Init` or later.
///
/// Callbacks may clean up or destroy the runner that calls them.
class LevelRunner : public base::Tracked, public ICleanup {
public:
    LevelRunner() = default;
    LevelRunner(const LevelRunner&) = delete;
    LevelRunner& operator=(const LevelRunner&) = delete;
    ~LevelRunner() override { StopTimers(); }

protected:
    // In game time. They end with the runner.
    void After(float seconds, CallBack call);
    void EachFrame(CallBack call);
    void StopTimers();

private:
    void Keep(std::shared_ptr<Utils::Timer> timer);

    std::vector<std::shared_ptr<Utils::Timer>> timers_;
};

/// Calls back at given times, for checkpoints that keep their own order of events.
class TimelineWrap final : public LevelRunner {
public:
    void AddTimepoint(float length, CallBack callback) { After(length, std::move(callback)); }
    void Active() override {}
    void Cleanup() override { StopTimers(); }
};

/// Takes the input and the automatic fight from the player, for as long as it is held.
class InputLock {
public:
    /// False when nothing changes: both are harmless when repeated.
    bool Hold();
    bool Release();

private:
    bool isHeld_ = false;
};

/// Makes the player's role invincible and no target as well.
class PlayerLock {
public:
    void Hold();
    void Release();

private:
    InputLock input_;
    base::Ref<Role> role_;
};

struct TranConfigItem {
    Float3 Pos, Rot;

    template<class V>
    void Fields(V& v) {
        v("Pos", Pos);
        v("Rot", Rot);
    }
};

/// A pose in the world.
struct Tran {
    float PosX = 0, PosY = 0, PosZ = 0, RotX = 0, RotY = 0, RotZ = 0;

    static Tran Of(const engine::Node& node);
    base::Vec3 GetPos() const { return {PosX, PosY, PosZ}; }
    base::Vec3 GetRot() const { return {RotX, RotY, RotZ}; }
    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("PosX", PosX);
        v("PosY", PosY);
        v("PosZ", PosZ);
        v("RotX", RotX);
        v("RotY", RotY);
        v("RotZ", RotZ);
    }
};
