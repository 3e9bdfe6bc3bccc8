/*
 * Makes the activity functions known to the script state under two modules, OtherInterface and
 * CarnivalInterface. The record types are added first, then each module goes through the Bind
 * functions that fill it.
 */
#include "api/Register.h"
#include "api/activities/ActivityFacades.h"
#include "api/logic/Records.h"
#include "logic/protocol/activities/CarnivalMessages.h"
#include "logic/protocol/activities/CarnivalNewsMessages.h"
#include "logic/protocol/activities/RankMessages.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/records/activities/FestivalRecords.h"
#include "logic/records/activities/GoalRecords.h"
#include "logic/records/activities/WelfareRecords.h"
#include "logic/records/player/PlayerOtherBox.h"

void RegisterActivityFacades(script::State& state) {
    using namespace LuaInterfaces::Facade;
    Records records(state);
    // Bit arrays of different sizes are different types, so a new size handed to scripts needs its
    // own place in this list.
    records.Add<CustomBitArray<3>, CustomBitArray<4>, CustomBitArray<5>, CustomBitArray<7>, CustomBitArray<10>,
                CustomBitArray<30>, CustomBitArray<32>>();
    // Objects that scripts can get from one function and pass to another, such as the fund list
    // for GetFundRewardState.
    records.Add<decltype(FundBox::FundList), decltype(EachDailyQuest::QuestList), TimeGift, CommonGoal>();
    records.Add<PlayerRankClientDataBase, PlayerRankClientData, GuildRankClientData, PDBoard>();
    records.Add<PDKillBossRecordMsg, PDCarnival1v1RecordMsg, PDCarnival1v1AllRecordMsg, PDKillHonorRecordMsg,
                PDDieHonorRecordMsg, PDRetrieveUpdate, FestivalFirstAccMoneyWeekData>();

    script::Module other = state.GetModule("LuaInterfaces.OtherInterface");
    BindWelfare(other);
    BindRankings(other);
    BindWishes(other);
    script::Module carnival = state.GetModule("LuaInterfaces.CarnivalInterface");
    BindCarnivals(carnival);
    BindFestivals(carnival);
}
