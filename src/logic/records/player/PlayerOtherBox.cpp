/*
 * Instantiates the records of the player's activity counters and carries their daily and weekly
 * resets from DPlayerOtherBox down to its parts. Each part clears just the fields of the period
 * that ended, so what it leaves alone lives on.
 */
#include "logic/records/player/PlayerOtherBox.h"

#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<GambUnit>;
template class Record<GambData>;
template class Record<GambUnitNormal>;
template class Record<GambDataEx>;
template class Record<AccMoneyData>;
template class Record<AccCostData>;
template class Record<ResetFuncData>;
template class Record<HonorKillData>;
template class Record<FortuneData>;
template class Record<TimeGift>;
template class Record<TimeGiftData>;
template class Record<DPlayerOtherBox>;

void GambData::OnDailyReset() {
    for (GambUnit& unit : GambUnitList) unit.OnDailyReset();
}
void GambData::OnWeekReset() {
    // The units' BuyCount isn't touched here, as the daily reset clears it.
    GambCount = 0;
    RewardList.CleanUp();
}

void GambUnitNormal::OnWeekReset() {
    GambCount = 0;
    RewardList.CleanUp();
}
void GambDataEx::OnWeekReset() {
    for (GambUnitNormal& unit : GambNormalList) unit.OnWeekReset();
}

void AccMoneyData::OnDailyReset() {
    DailyAccCount = 0;
    DailyAccFlag.CleanUp();
    // ContDailyAccCount and its flags stay, so a run of days outlives the day's money.
    ContDailyAccMoney = 0;
}

void HonorKillData::OnDailyReset() {
    FlagList.CleanUp();
    // Must come before KillCount is zeroed, or the day before would read 0.
    LastKillCount = KillCount;
    KillCount = 0;
}

void FortuneData::OnDailyReset() {
    DayAccCount = 0;
    DayAccMoney = 0;
}
void FortuneData::OnWeekReset() {
    WeekAccCount.CleanUp(0);
    WeekAccMoney.CleanUp(0);
    LotteryCount = 0;
    LotteryList.CleanUp();
    WeekTotalCostMoney = 0;
    WeekTotalScore = 0;
}

void DPlayerOtherBox::OnDailyReset() {
    Gamb.OnDailyReset();
    AccMoney.OnDailyReset();
    HonorKill.OnDailyReset();
    Fortune.OnDailyReset();
}
void DPlayerOtherBox::OnWeekReset() {
    Fortune.OnWeekReset();
    Gamb.OnWeekReset();
    GambEx.OnWeekReset();
}

} // namespace ClientLogic
