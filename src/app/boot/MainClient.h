#pragma once

#include "common/objects/BaseKemoBehaviour.h"

#include <memory>

namespace Utils {
class DelayTimer;
class Timer;
} // namespace Utils

/// The engine's first call into the client.
struct AppStartUp {
    /// Once the first scene is there. A scene may bring its own main component.
    static void StartUp();
};

/// The main component of the client, on the node "Main": sets up configuration and log, starts the managers, and leaves
/// the server when the player stays away for too long.
class MainClient final : public Com::Base::BaseKemoBehaviour {
public:
    /// Seconds of game time that the client may be paused before it leaves the server.
    static constexpr float FocusIntervalTime = 10;

    /// Null before the start.
    static MainClient* Instance() { return instance_.Get(); }
    bool GetIsPause() const { return m_IsPause; }
    bool GetIsFocus() const { return !m_IsPause; }

private:
    void OnAdded() override;
    void OnFirstFrame() override;
    void OnPaused(bool paused) override;

    void Init();
    void InitDebug();
    void OnFinish();
    void OnPause();
    void OnResume();
    void OnDelayLifeEnd(Utils::Timer& timer);

    static inline base::Ref<MainClient> instance_;
    std::shared_ptr<Utils::DelayTimer> m_FocusInterval; // running or fired
    bool m_IsPause = false;
};
