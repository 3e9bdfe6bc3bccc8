/*
 * Keeps the player's festival data and applies the numbered notices that change it.
 * OnPropertyUpdate_Carnival reads the type, changes the matching part of m_FestivalBox and tells
 * the interface; types it doesn't know go on to OnFirstAccMoneyNotice, which takes 58 to 65 and
 * ignores the rest. A part is active when the carnival that runs it is, so IsFestivalActive goes
 * through the configuration to the status list. The part of the first charges is kept twice, for
 * its first week and for the present one, and GetCurDay tells which day of it today is.
 */
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/activities/CarnivalLogic.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "logic/records/RecordKey.h"
#include "logic/session/LogicBox.h"

namespace ClientLogic {

bool CarnivalLogic::IsFestivalActive(uint8_t festival_type) const {
    const int32_t carnival_id = GetClientConfig()->GetFestivalCarnivalId(festival_type);
    // This has to come before the cast, which would turn -1 into 65535.
    if (carnival_id == -1) return false;
    const CarnivalStatus* status = FindCarnivalStatus(static_cast<uint16_t>(carnival_id));
    // A valid status isn't enough: its flag 0 must be set as well.
    return status && status->IsValid() && status->StatusFlag[0];
}

void CarnivalLogic::GetFestivalBox_Request() { SendPacket(Request<PDGetFestivalBox>()); }
void CarnivalLogic::GetWorldRollCount_OnRequest() {
    GetLogic<BaseLogic>().SendPlayerCommand(PDClientToPlayerCS::GetWorldRollCount, {});
}

void CarnivalLogic::OnHotSpotUpdate_OnResult(const PDHotSpotUpdate& input) {
    // Store hands back the former entry, so the interface can compare the old and the new state.
    const FestivalHotSpot before = Store(m_FestivalBox.HotSpotBox.HotSpotList, input.HotSpot);
    GetGraphicInterface().OnHotSpotUpdate(input.HotSpot.HotSpotID, input.HotSpot, before);
}

/// Empties what the player has of a part that begins anew. False when there is no such part.
bool CarnivalLogic::ResetFestival(int32_t festival_id) {
    DFestivalBox& box = m_FestivalBox;
    switch (festival_id) {
    case FestivalPart::Sign:
        box.SignInfo.OnReset();
        return true;
    case FestivalPart::AccMoney:
        box.AccMoney.OnReset();
        return true;
    case FestivalPart::HotSpot:
        box.HotSpotBox.OnReset();
        return true;
    case FestivalPart::Firework:
    case FestivalPart::Monster:
        return true; // nothing is kept of these
    case FestivalPart::Shop:
        // What was bought in the festival shop is kept by ItemLogic, and the fortune further down
        // by BaseLogic, so those two parts are reset outside m_FestivalBox.
        GetLogic<ItemLogic>().Shop_ResetFestival(FestivalPart::Shop);
        return true;
    case FestivalPart::Gamb:
        // Without the configured table the box keeps its contents, yet the part exists, so the
        // reset is still announced.
        if (GetClientConfig()->GetGambTB()) box.GambBox.OnReset();
        return true;
    case FestivalPart::AccMoney2:
        box.AccMoney2.OnReset();
        return true;
    case FestivalPart::GuildSubject:
        box.GuildSubjectInfo.OnReset();
        return true;
    case FestivalPart::FirstAccMoney:
        box.FirstAccMoney.OnReset();
        return true;
    case FestivalPart::Raffle:
        box.Raffle.OnReset();
        return true;
    case FestivalPart::Fortune:
        GetLogic<BaseLogic>().GetOtherBox().Fortune.OnReset();
        return true;
    default:
        return false;
    }
}

// Notices that name a part, day or reward that doesn't exist change nothing, and nobody is told.

void CarnivalLogic::OnPropertyUpdate_Carnival(const PDPlayerToClientSC& input) {
    const int32_t val = input.Val, val2 = input.Val2;
    // In the reward notices Val says which reward and Val2 whether it is taken. Only 1 sets the
    // flag; other values clear it.
    const bool flag = val2 == 1;
    DFestivalBox& box = m_FestivalBox;
    GraphicInterface& graphics = GetGraphicInterface();
    switch (input.Type) {
    case 47:
        // Set reports whether the index was accepted, and a refused one ends here without a call
        // to the interface.
        if (box.SignInfo.FlagList.Set(val, flag)) graphics.OnRewardFestivalSign(val, flag);
        return;
    case 48:
        if (ResetFestival(val)) graphics.OnFestivalReset(val);
        return;
    case 49:
        box.AccMoney.AccMoneyCount = val;
        return graphics.OnUpdateFestivalAccMoneyCount(val);
    case 50:
        if (box.AccMoney.FlagList.Set(val, flag)) graphics.OnRewardFestivalAccMoney(val, flag);
        return;
    case 51:
        if (box.HotSpotBox.RewardFlagList.Set(val, flag)) graphics.OnRewardFestivalHotSpot(val, flag);
        return;
    case 52:
        // The box keeps only Val2; Val is passed on to the interface and not stored. The interface
        // gets the narrowed count, the same number as the box holds.
        box.GambBox.RollCount = static_cast<uint16_t>(val2);
        return graphics.OnGambRollCountUpdate(val, box.GambBox.RollCount);
    case 53:
        box.GambBox.PoolIndex = static_cast<uint8_t>(val2);
        return graphics.OnGambPoolIndexUpdate(val, box.GambBox.PoolIndex);
    case 54: // the answer to GetWorldRollCount
        box.GambBox.RollCount = static_cast<uint16_t>(val);
        box.GambBox.PoolIndex = static_cast<uint8_t>(val2);
        return graphics.OnGetWorldRollCount(val, val2);
    case 55:
        box.AccMoney2.AccMoneyCount = val;
        return graphics.OnUpdateFestivalAccMoneyCount2(val);
    case 56:
        if (box.AccMoney2.FlagList.Set(val, flag)) graphics.OnRewardFestivalAccMoney2(val, flag);
        return;
    // There is a single reward here, so flag 0 is set whatever the notice carries.
    case 57:
        box.GuildSubjectInfo.FlagList.Set(0, true);
        return graphics.OnRewardFestivalGuildSubject();
    case 66:
        // The flag comes first: when the index is refused, the count must stay as it was too.
        if (!box.Raffle.RaffleFlag.Set(val, true)) return;
        box.Raffle.RaffleCount = val2;
        return graphics.OnFestivalRaffleLotteryHit(val);
    case 67:
        if (box.Raffle.RaffleAccRewardFlag.Set(val, true)) graphics.OnFestivalRaffleAccReward(val);
        return;
    case 68:
        box.Raffle.AccMoneyCount = val;
        return graphics.OnFestivalRaffleAccMoneyUpdate();
    default:
        OnFirstAccMoneyNotice(input);
    }
}

/// 58 to 61 are about the festival's first week, 62 to 65 say the same of the present one.
void CarnivalLogic::OnFirstAccMoneyNotice(const PDPlayerToClientSC& input) {
    const int32_t val = input.Val, val2 = input.Val2;
    // Each first-week type has its partner four higher, 58 with 62 and 61 with 65, so one
    // comparison picks the data and the cases can be shared.
    const bool isFirst = input.Type < 62;
    auto& week = isFirst ? m_FestivalBox.FirstAccMoney.FirstWeekData : m_FestivalBox.FirstAccMoney.WeekData;
    // For the day notices Val is an index into the day list. In the weekly ones it is an amount or
    // a reward, so the check is made here but used only where a day is meant.
    const bool isDay = val >= 0 && val < week.DayDataList.GetSize();
    GraphicInterface& graphics = GetGraphicInterface();
    switch (input.Type) {
    case 58:
    case 62:
        if (!isDay) return;
        week.DayDataList[val].AccMoneyCount = val2;
        return isFirst ? graphics.OnFestivalFirstAccMoneyDayCountUpdateFirstWeek(val, val2)
                       : graphics.OnFestivalFirstAccMoneyDayCountUpdate(val, val2);
    case 59:
    case 63:
        week.WeekAccMoneyCount = val;
        return isFirst ? graphics.OnFestivalFirstAccMoneyWeekCountUpdateFirstWeek(val)
                       : graphics.OnFestivalFirstAccMoneyWeekCountUpdate(val);
    case 60:
    case 64:
        // The day is tested before it indexes the list, and the reward is set only if the day
        // exists.
        if (!isDay || !week.DayDataList[val].RewardList.Set(val2, true)) return;
        return isFirst ? graphics.OnFestivalFirstAccMoneyDayRewardedFirstWeek(val, val2)
                       : graphics.OnFestivalFirstAccMoneyDayRewarded(val, val2);
    case 61:
    case 65:
        if (!week.WeekRewardList.Set(val, true)) return;
        return isFirst ? graphics.OnFestivalFirstAccMoneyWeekRewardedFirstWeek(val)
                       : graphics.OnFestivalFirstAccMoneyWeekRewarded(val);
    }
}

void CarnivalLogic::OnResetWeek_Carnival() {
    if (!IsFestivalActive(FestivalPart::FirstAccMoney)) return;
    // Both may stay unset here because GetCurDay writes -1 to them before anything else.
    int32_t day, days_since;
    FestivalFirstAccMoneyHelper::GetCurDay(m_CarnivalBox, day, days_since);
    // During the first seven days the present week still counts from the start, so a weekly reset
    // on day 4 changes nothing, while one on day 11 empties the week. The -1 for an unknown start
    // ends here too. FirstWeekData is never emptied by this.
    if (days_since < 7) return;
    m_FestivalBox.FirstAccMoney.WeekData.OnResetWeek();
    GetGraphicInterface().OnFestivalFirstAccMoneyWeekReset();
}

void FestivalFirstAccMoneyHelper::GetCurDay(const DCarnivalBox& carnival_box, int32_t& out_cur_day,
                                            int32_t& out_delta_day) {
    // These stay when the carnival isn't configured, the player has no entry for it or the entry
    // has no time.
    out_cur_day = out_delta_day = -1;
    const int32_t carnival_id = Config().GetFestivalCarnivalId(FestivalPart::FirstAccMoney);
    if (carnival_id == -1) return;
    const CarnivalInfo* info = carnival_box.FindCarnival(static_cast<uint16_t>(carnival_id));
    if (!info || info->GetCarnivalTime() == INVALID_ID) return;

    // Day numbers are subtracted, not seconds, so a start late yesterday already gives 1.
    out_delta_day = static_cast<int32_t>(TimeAPI::GetDaily(0) - TimeAPI::GetDaily(info->GetCarnivalTime(), 0));
    // From day 7 on the weekday counts. DayOfWeek starts at Sunday, 0, and the shift moves Monday
    // to 0: Friday, 5, gives 11 % 7 = 4, and Sunday gives 6. A start that lies ahead leaves the
    // day at -1 while the difference is negative.
    if (out_delta_day > 6)
        out_cur_day = (TimeAPI::GetDateTimeBySeconds(TimeAPI::GetTime()).DayOfWeek() + 6) % 7;
    else if (out_delta_day >= 0)
        out_cur_day = out_delta_day;
}

} // namespace ClientLogic
