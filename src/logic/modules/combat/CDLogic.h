#pragma once

#include "base/OrderedMap.h"
#include "logic/session/ClientLogicBase.h"
#include "logic/support/TimeAPI.h"

namespace ClientLogic {

/// A cool-down that skills or items share, running or over. Type 1 counts seconds of the server's time, every other
/// type milliseconds of the clock.
class CD {
public:
    int32_t ID = INVALID_ID;
    uint8_t TimerType = 0;
    uint32_t TotalTime = 0;
    uint32_t Timeout = 0; // when it ends

    bool IsValid() const { return ID != INVALID_ID; }
    void Init(int32_t id, uint32_t totaltime, uint8_t timer_type);
    void Update(uint32_t remain_tick) { Timeout = Now() + remain_tick; }
    bool IsTimeout() const { return Now() >= Timeout; }
    uint32_t GetLeftTime() const;

private:
    uint32_t Now() const { return TimerType == 1 ? TimeAPI::GetTime() : TimeAPI::GetTick(); }
};

/// The main player's cool-downs. The server starts and corrects them; only the global one, which holds back every
/// skill, is started here. They stay as they are when the player leaves the scene, or the game, until another one
/// plays.
class CDLogic : public ClientLogicBase {
public:
    static constexpr int GetLogicType() { return 13; }
    void RegisterPacketEventList() override;

    /// Null for one that has never run. The others stay where they are, running or not.
    const CD* FindCD(int32_t cd_id) const { return CDList.Find(cd_id); }
    /// Whether it is running.
    bool IsCD(int32_t cd_id) const;
    void SetGlobalCD(uint32_t global_tick);
    bool IsGlobalCD() const { return IsCD(GlobalCD); }

    /// Another character has cool-downs of its own.
    void OnOtherCharacter() { CDList.clear(); }

private:
    static constexpr int32_t GlobalCD = 0x7FFFFFFE;

    void InitCD(const PDCDInfo& cd_info);
    void UpdateCD(const PDCDInfoUpdate& cd_info);
    void CDList_OnResult(const PDCDList& input);
    /// Tells who shows it on items and on skill slots.
    void TellItemsAndSkills(const CD& cd);

    base::OrderedMap<int32_t, CD> CDList;
};

} // namespace ClientLogic
