/*
 * Shows scripts where the player stands in a festival and what he can still retrieve, and sends
 * his requests to retrieve it. Festival data comes from the festival box of CarnivalLogic, while
 * the current day and the retrievals come from the carnival box. Most functions fill a table that
 * the script brings; where a week, a day or a record isn't there, they leave it as it was.
 */
#include "api/activities/ActivityFacades.h"
#include "logic/modules/activities/CarnivalLogic.h"

// The parts of a festival, and what the player missed on earlier days and can still have.

namespace LuaInterfaces::Facade {

namespace {

using Week = FestivalFirstAccMoneyWeekData;
using Weeks = FestivalFirstAccMoney;

const DFestivalBox& Festival() { return Carnivals().GetFestivalBox(); }

// Gathers fields of several parts of the box in one flat table. The two charge records have the
// same fields, so those of the second get a 2 at the end of their names.
void GetFestivalCarnivalData(LuaTable& table) {
    const DFestivalBox& festival = Festival();
    table.Push("SignData", Live(festival.SignInfo.FlagList));
    table.Push("ChargeData", Live(festival.AccMoney.FlagList));
    table.Push("ChargeMoney", festival.AccMoney.AccMoneyCount);
    table.Push("ChargeData2", Live(festival.AccMoney2.FlagList));
    table.Push("ChargeMoney2", festival.AccMoney2.AccMoneyCount);
    table.Push("GambRollCount", festival.GambBox.RollCount);
    table.Push("GambPoolIndex", festival.GambBox.PoolIndex);
    table.Push("HotSpotRewardFlagList", Live(festival.HotSpotBox.RewardFlagList));
}

void GetFestivalCarnivalHotSpotProgress(int32_t hot_spot_id, int32_t idx, LuaTable& table) {
    // The id is cut to 16 bits for the search, so 65537 would look for 1. Comparing the find with
    // the full id afterwards turns such a match away.
    const FestivalHotSpot& spot = Festival().HotSpotBox.FindQuest(static_cast<uint16_t>(hot_spot_id));
    if (spot.IsValid() && spot.HotSpotID == hot_spot_id)
        PushValues(table, std::array<int32_t, 2>{spot.State, spot.FlagList[idx]});
}

void GetCurDay(LuaTable& table) {
    // Both begin at -1, so that is what the script sees for a value that the helper doesn't set.
    int32_t day = -1, delay = -1;
    FestivalFirstAccMoneyHelper::GetCurDay(CarnivalBox(), day, delay);
    table.Push("outCurDay", day);
    table.Push("outDelayDay", delay);
}

void FestivalFirstAccMoneyWeekData2Lua(const Week* week, LuaTable& table) {
    if (!week) return;
    table.Push("WeekAccMoneyCount", week->WeekAccMoneyCount);
    LuaTable rewards = table.AddTable("WeekRewardList"), days = table.AddTable("DayDataList");
    PushBits(rewards, week->WeekRewardList);
    // Each day becomes a table of its own with its reward bits in another one inside, so that the
    // bits of different days stay apart.
    PushTables(days, week->DayDataList, [](const FestivalFirstAccMoneyDayData& day, LuaTable& entry) {
        entry.Push("AccMoneyCount", day.AccMoneyCount);
        LuaTable ofDay = entry.AddTable("RewardList");
        PushBits(ofDay, day.RewardList);
    });
}

// The flat form of a week: the reward bits go straight into the given table, beside the money, and
// the days are left out. FestivalFirstAccMoneyWeekData2Lua puts the same bits into an inner
// WeekRewardList.
void FestivalWeekRewardList(const Week* week, LuaTable& table) {
    if (!week) return;
    PushBits(table, week->WeekRewardList);
    table.Push("WeekAccMoneyCount", week->WeekAccMoneyCount);
}

// The index counts from 0, unlike keys in Lua: with seven days, 0 to 6 are taken, while -1 and 7
// leave the table as it was.
void FestivalDayRewardList(const Week* week, int32_t index, LuaTable& table) {
    if (!week || index < 0 || index >= week->DayDataList.GetSize()) return;
    PushBits(table, week->DayDataList[index].RewardList);
    table.Push("AccMoneyCount", week->DayDataList[index].AccMoneyCount);
}

/// The first week and the running one have the same operations.
template<Week Weeks::*Which>
void BindWeek(script::Module& facade, const std::string& name) {
    // The week is looked up at each call, so nothing here holds on to an old box. Being static,
    // the lambda can be used by those below without a capture. It gives the address of a member,
    // never null; the tests for null matter for weeks that scripts pass themselves.
    static constexpr auto week = [] { return &(Festival().FirstAccMoney.*Which); };
    // The name goes into the middle of each function's name: "FirstWeek" makes
    // GetFirstWeekAccData, for one. That function has two forms: without an argument it returns
    // the week through Live, with a table it fills that.
    facade
        .Function(
            "Get" + name + "AccData", [] { return Live(*week()); },
            [](LuaTable& table) { FestivalFirstAccMoneyWeekData2Lua(week(), table); })
        .Function("Get" + name + "FestivalWeekRewardList",
                  [](LuaTable& table) { FestivalWeekRewardList(week(), table); })
        .Function("Get" + name + "FestivalDayRewardList",
                  [](int index, LuaTable& table) { FestivalDayRewardList(week(), index, table); });
}

void PushRetrieve(const RetrieveInfo& info, LuaTable& table) {
    table.Push("RetrieveID", info.RetrieveID);
    table.Push("LastAccCount", info.LastAccCount);
    table.Push("LastFreeCount", info.LastFreeCount);
    table.Push("TotalLastFreeCount", info.TotalLastFreeCount);
    table.Push("TotalLastAccCount", info.TotalLastAccCount);
}

void BindRetrieving(script::Module& facade) {
    facade
        .Function("GetRetrieveUpdate",
                  [](const PDRetrieveUpdate* input, LuaTable& table) {
                      if (input) PushRetrieve(input->Info, table);
                  })
        .Function("GetRetrieveInfoList",
                  [](LuaTable& table) {
                      int key = 0;
                      // The key is raised before it is used, so the first id lands at key 1, where
                      // Lua's lists begin.
                      for (const RetrieveInfo& info : CarnivalBox().RetrieveList) table.Push(++key, info.RetrieveID);
                  })
        .Function("GetRetrieveInfo",
                  [](uint16_t retrieveid, LuaTable& table) {
                      // The search returns a reference, which can't be null, so whether something
                      // was found is asked of the record itself.
                      if (const RetrieveInfo& info = CarnivalBox().FindRetrieve(retrieveid); info.IsValid())
                          PushRetrieve(info, table);
                  })
        .Function("IsRetrieveActive",
                  [](uint16_t retrieveid) {
                      const RetrieveInfo& info = CarnivalBox().FindRetrieve(retrieveid);
                      // Both of the first two flags have to be set; one alone isn't enough.
                      return info.IsValid() && info.FlagList[0] && info.FlagList[1];
                  })
        .Function("GetRetrieveDays", [] { return CarnivalBox().RetrieveDays; })
        .Function("RetrieveReward",
                  [](uint8_t cmdid, uint16_t retrieveId, int rewardCount) {
                      NpcService(NPC_SERVICE_RETRIEVE_REWARD, cmdid, {retrieveId, rewardCount});
                  })
        .Function("RetrieveRewardFree", [](uint8_t cmdid, uint16_t retrieveId, int rewardCount, int type) {
            // Goes to the same service as RetrieveReward; the type as a third value is what sets
            // the two requests apart.
            NpcService(NPC_SERVICE_RETRIEVE_REWARD, cmdid, {retrieveId, rewardCount, type});
        });
}

} // namespace

void BindFestivals(script::Module& facade) {
    facade.Function("GetFestivalCarnivalId", [](uint8_t type) { return Config().GetFestivalCarnivalId(type); })
        .Function("GetFestivalCarnivalData", &GetFestivalCarnivalData)
        .Function("GetFestivalCarnivalHotSpotProgress", &GetFestivalCarnivalHotSpotProgress)
        .Function("GetFestivalGambData", [](LuaTable&) {}) // GetFestivalCarnivalData has all of it
        .Function("GetWorldRollCountRequest", [] { Carnivals().GetWorldRollCount_OnRequest(); })
        .Function("GetCurDay", &GetCurDay)
        .Function("FestivalFirstAccMoneyWeekData2Lua", &FestivalFirstAccMoneyWeekData2Lua)
        .Function("FestivalWeekRewardList", &FestivalWeekRewardList)
        .Function("FestivalDayRewardList", &FestivalDayRewardList);
    // The same functions for two weeks of one type; only the name tells them apart for scripts, as
    // in GetFirstWeekAccData and GetWeekAccData.
    BindWeek<&Weeks::FirstWeekData>(facade, "FirstWeek");
    BindWeek<&Weeks::WeekData>(facade, "Week");

    facade.Function("GetFestivalRaffleCount", [] { return Festival().Raffle.RaffleCount; })
        .Function("GetFestivalRaffleFlag", [](int index) { return Festival().Raffle.RaffleFlag[index]; })
        .Function("GetFestivalRaffleAccRewardFlag",
                  [](int index) { return Festival().Raffle.RaffleAccRewardFlag[index]; })
        .Function("GetFestivalRaffleListSize", [] { return Festival().Raffle.RaffleList.GetSize(); })
        .Function("GetFestivalRaffleList", [](int index) {
            const auto& prizes = Festival().Raffle.RaffleList;
            // 255 stands for no entry: with ten in the list, index 9 gives the last one and 10
            // gives 255.
            return index < prizes.GetSize() ? prizes[index] : 255;
        });
    BindRetrieving(facade);
}

} // namespace LuaInterfaces::Facade
