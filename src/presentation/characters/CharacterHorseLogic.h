#pragma once

#include "presentation/characters/CharacterObjLogic.h"

namespace Com::Event {
class EventParam;
}

namespace Client {

/// Mounts the main player's horse: when asked to, and once on each longer walk along a path.
class CharacterMainPlayerHorseLogic final : public CharacterObjLogic {
public:
    using CharacterObjLogic::CharacterObjLogic;
    bool Init() override;
    void CleanUp() override;
    void HeartBeat(std::uint32_t tick) override;

    /// Asks the server, if it can.
    void Ride() const;
    bool CanRide() const;
    static bool IsInRide();

private:
    void OnRunChange(const base::ObjectRef& sender, Com::Event::EventParam& args);

    bool m_IsPathing = false, m_AutoRideTriggered = false, m_RecordStart = false;
    ClientLogic::TickTimer m_RecordTimer;
    bool m_EventRegisted = false;
};

} // namespace Client
