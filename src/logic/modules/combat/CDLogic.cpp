/*
 * Keeps one entry per cool-down id, storing the moment at which it ends instead of a time left, so
 * nothing has to count down. Single starts, the server's list and the locally started global one
 * all run through InitCD, while UpdateCD moves the end of an entry that exists. Both write the
 * entry first and then tell the interface, so a listener that asks back reads the new state.
 */
#include "logic/modules/combat/CDLogic.h"

#include "logic/config/LogicClientConfig.h"
#include "logic/modules/combat/CombatLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/session/LogicBox.h"

namespace ClientLogic {

void CD::Init(int32_t id, uint32_t totaltime, uint8_t timer_type) {
    ID = id;
    // Now() picks its clock by TimerType, so this must be set before Timeout is computed.
    TimerType = timer_type;
    TotalTime = totaltime;
    Timeout = Now() + totaltime;
}

uint32_t CD::GetLeftTime() const {
    const uint32_t now = Now();
    // The subtraction is unsigned: with an end of 1000 and a clock of 1005 it would wrap round to
    // 4294967291.
    return now >= Timeout ? 0 : Timeout - now;
}

void CDLogic::RegisterPacketEventList() {
    RegisterPacketEvent(&CDLogic::InitCD);
    RegisterPacketEvent(&CDLogic::UpdateCD);
    RegisterPacketEvent(&CDLogic::CDList_OnResult);
}

bool CDLogic::IsCD(int32_t cd_id) const {
    const CD* cd = FindCD(cd_id);
    return cd && !cd->IsTimeout();
}

void CDLogic::SetGlobalCD(uint32_t global_tick) {
    PDCDInfo info;
    info.ID = GlobalCD;
    info.TotalTime = global_tick;
    InitCD(info);
}

void CDLogic::InitCD(const PDCDInfo& cd_info) {
    if (!cd_info.IsValid()) return;
    CD& cd = CDList[cd_info.ID];
    cd.Init(cd_info.ID, cd_info.TotalTime, cd_info.TimerType);
    TellItemsAndSkills(cd);
    GetGraphicInterface().OnInitCD(cd);
}

void CDLogic::UpdateCD(const PDCDInfoUpdate& cd_info) {
    // A correction for an unknown id is dropped, as it brings just the time left and no type or
    // total to start from.
    CD* cd = CDList.Find(cd_info.ID);
    if (!cd) return;
    cd->Update(cd_info.RemainTick);
    TellItemsAndSkills(*cd);
    GetGraphicInterface().OnUpdateCD(*cd);
}

void CDLogic::CDList_OnResult(const PDCDList& input) {
    for (const PDCDInfo& info : input.CdList) InitCD(info);
}

void CDLogic::TellItemsAndSkills(const CD& cd) {
    if (GetClientConfig()->GetItemIDListByCdID(cd.ID)) GetGraphicInterface().OnItemCDChange(cd);
    const CombatLogic& combat = GetLogic<CombatLogic>();
    // Several slots may share one cool-down. The match is by address, so cd must be the entry
    // inside CDList and not a copy.
    for (uint8_t slot = 0; slot < CombatLogic::SlotNum; ++slot)
        if (combat.FindCDItem(slot) == &cd) GetGraphicInterface().OnSkillSlotCDChange(slot);
}

} // namespace ClientLogic
