/*
 * Follows the main player's path events and asks the server to use the equipped horse once a walk
 * has lasted long enough. The events only set a flag; the timing and the request happen in
 * HeartBeat. Ride can also be called directly and makes the same checks through CanRide.
 */
#include "presentation/characters/CharacterHorseLogic.h"

#include "logic/modules/items/HorseLogic.h"
#include "logic/modules/items/ItemLogic.h"
#include "presentation/stages/EventManager.h"
#include "presentation/stages/WorldAccess.h"

namespace Client {

using enum GLOBAL_EVENT_TYPE;

namespace {
// All state here is read from entry 0, so the list must not be empty.
const ClientLogic::HorseIntensify& Horse() {
    return LogicModule<ClientLogic::HorseLogic>().GetHorseBox().IntensifyList[0];
}
} // namespace

bool CharacterMainPlayerHorseLogic::Init() {
    // The flag keeps a repeated Init from registering the handler twice, and CleanUp from removing
    // one that was never added.
    if (!std::exchange(m_EventRegisted, true))
        for (const auto event : {PLAYER_START_PATH, PLAYER_STOP_RUN})
            EventManager::Instance().Register(event, {this, &CharacterMainPlayerHorseLogic::OnRunChange});
    return true;
}

void CharacterMainPlayerHorseLogic::CleanUp() {
    if (std::exchange(m_EventRegisted, false))
        for (const auto event : {PLAYER_START_PATH, PLAYER_STOP_RUN})
            EventManager::Instance().Deregister(event, {this, &CharacterMainPlayerHorseLogic::OnRunChange});
    m_IsPathing = m_AutoRideTriggered = m_RecordStart = false;
}

void CharacterMainPlayerHorseLogic::OnRunChange(const base::ObjectRef& /*sender*/, Com::Event::EventParam& args) {
    // Both events arrive here: a path start sets the flag and a stop clears it.
    m_IsPathing = args.EventType() == static_cast<int>(PLAYER_START_PATH);
}

void CharacterMainPlayerHorseLogic::HeartBeat(std::uint32_t tick) {
    constexpr std::uint32_t MountAfter = 3000;
    if (!m_IsPathing) {
        m_AutoRideTriggered = m_RecordStart = false;
        return;
    }
    // The timer starts with the first beat on the path, not with the event.
    if (!std::exchange(m_RecordStart, true)) m_RecordTimer.Reset();
    if (m_AutoRideTriggered || !m_RecordTimer.IsTimeout(tick, MountAfter, true)) return;
    // Set even if Ride then refuses, so a walk through an AREA_NO_RIDING area is not tried again
    // until a beat finds the player off the path.
    m_AutoRideTriggered = true;
    Ride();
}

bool CharacterMainPlayerHorseLogic::IsInRide() { return Horse().UseHorseID != -1; }

bool CharacterMainPlayerHorseLogic::CanRide() const {
    return !GetOwner<CharacterMainPlayer>()->ContainsAreaMask(AREA_NO_RIDING) && !IsInRide() &&
           Horse().TransferHorse != -1;
}

void CharacterMainPlayerHorseLogic::Ride() const {
    if (!CanRide()) return;
    LogicModule<ClientLogic::ItemLogic>().OnGetItemUse_Request(
        {ClientLogic::ItemBoxType::Equip, ClientLogic::PLAYER_EQUIP_HORSE}, nullptr, 0, INVALID_ID, 0, true, 1, -1);
}

} // namespace Client
