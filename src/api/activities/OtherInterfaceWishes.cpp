/*
 * Gives scripts the player's wishes, the counters of the games of chance, the lists of wins and
 * the notices, and passes on requests for festival rewards and a change of name. The state is
 * spread over modules: wishes and the player's own wins come from ItemLogic, other wins from
 * CarnivalLogic, and the counters from the box in BaseLogic. Readers fill tables passed in by the
 * script; where two are taken, the second gets a list of bits.
 */
#include "api/activities/ActivityFacades.h"
#include "logic/modules/activities/CarnivalLogic.h"
#include "logic/modules/activities/OtherLogic.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/protocol/player/SceneEventMessages.h"

// Wishes, the games of chance and who won there, the notice board, and the rewards of festivals.

namespace LuaInterfaces::Facade {

namespace {

const DWishBox& Wishes() { return LogicModule<ItemLogic>().GetWishBox(); }

void GetWishInfo(uint16_t wishId, LuaTable& table) {
    const WishInfo& wish = Wishes().FindWish(wishId);
    // FindWish gives a reference in any case, so a wish that isn't there shows as an invalid one
    // and leaves the table as it was.
    if (!wish.IsValid()) return;
    table.Push("Bless", wish.Bless);
    table.Push("Quility", wish.Quality);
    table.Push("Star", wish.Star);
}

/// Up to the first empty slot.
void GetOpenWishList(LuaTable& table) {
    int key = 0;
    for (const WishSlotInfo& slot : Wishes().WishSlotList) {
        // Keys start at 1 because of the increment before use. Slots with 7, 9, INVALID_ID and 4
        // give 7 and 9; the 4 behind the gap is not reached.
        if (slot.WishID == INVALID_ID) return;
        table.Push(++key, slot.WishID);
    }
}

void GetFortuneData(LuaTable& table, LuaTable& drawn) {
    const FortuneData& fortune = Counters().Fortune;
    table.Push("Score", fortune.Score);
    table.Push("DayAccCount", fortune.DayAccCount);
    table.Push("DayAccMoney", fortune.DayAccMoney);
    table.Push("WeekAccCount1", fortune.WeekAccCount[0]);
    table.Push("WeekAccCount2", fortune.WeekAccCount[1]);
    table.Push("WeekAccMoney1", fortune.WeekAccMoney[0]);
    table.Push("WeekAccMoney2", fortune.WeekAccMoney[1]);
    table.Push("LotteryCount", fortune.LotteryCount);
    table.Push("WeekTotalScore", fortune.WeekTotalScore);
    table.Push("WeekTotalCostMoney", fortune.WeekTotalCostMoney);
    PushBits(drawn, fortune.LotteryList);
}

// Fits any type with GambCount, LuckNum and RewardList, here Gamb and the entries of
// GambNormalList.
template<class Gamble>
void PushGamble(const Gamble& gamble, LuaTable& table, LuaTable& rewards) {
    table.Push("GambCount", gamble.GambCount);
    table.Push("LuckNum", gamble.LuckNum);
    PushBits(rewards, gamble.RewardList);
}

void GetGambDataExInfo(int32_t idx, LuaTable& table, LuaTable& rewards) {
    const auto& gambles = Counters().GambEx.GambNormalList;
    // An index outside the list leaves both tables untouched.
    if (idx >= 0 && idx < gambles.GetSize()) PushGamble(gambles[idx], table, rewards);
}

/// Under the winners' names, unless one is given.
void PushWins(const CustomArray<PDGambItemMsg>* wins, const std::optional<std::string>& name, LuaTable& table) {
    if (!wins) return;
    PushTables(table, *wins, [&](const PDGambItemMsg& win, LuaTable& entry) {
        // A given name goes into each entry in place of the one in the message.
        entry.Push("CharName", name.value_or(win.CharName.GetString()));
        entry.Push("ItemGUID", win.ItemGUID);
        entry.Push("ItemID", win.ItemID);
        entry.Push("SkillID", win.SkillID);
    });
}
void GetMyGambItemExList(int32_t type, LuaTable& table) {
    // The player's own name is put on these wins, whatever CharName holds.
    PushWins(LogicModule<ItemLogic>().GetGambItemList(type), LogicPlayer().GetName(), table);
}
void GetOtherGambItemExList(int32_t type, LuaTable& table) {
    // The empty braces mean no name, so the entries keep the names of their winners.
    PushWins(LogicModule<CarnivalLogic>().GetGambItemList(type), {}, table);
}

void GetPDBoard(const PDBoard& board, LuaTable& table) {
    table.Push("BoardType", OrMinusOne(board.BoardType));
    table.Push("Priority", OrMinusOne(board.Priority));
    table.Push("Times", OrMinusOne(board.Times));
    table.Push("Words", board.Words.GetString());
    table.Push("BoardID", OrMinusOne(board.BoardID));
}

} // namespace

void BindWishes(script::Module& facade) {
    // Slot numbers count from 0 here and must lie within WishSlotList, while GetOpenWishList has
    // its keys from 1: key 1 there is slot 0 here.
    facade.Function("GetWishInfo", &GetWishInfo)
        .Function("GetOpenWishList", &GetOpenWishList)
        .Function("GetWishSlotNUm", [] { return Wishes().WishSlotList.GetSize(); })
        .Function("IsSlotInfoActive", [](int slot_idx) { return Wishes().WishSlotList[slot_idx].IsActive; })
        .Function("GetCurSlotIndex_wishID", [](int slot_idx) { return Wishes().WishSlotList[slot_idx].WishID; })
        .Function("GetWishSlotIndex", [](uint16_t wishId) { return Wishes().FindWishSlotIndex(wishId); });

    // GetMyGambItemList and GetOtherGambItemList are the Ex functions with type 0.
    facade.Function("GetFortuneData", &GetFortuneData)
        .Function("GetGambDataInfo",
                  [](LuaTable& table, LuaTable& rewards) { PushGamble(Counters().Gamb, table, rewards); })
        .Function("GetGambDataExInfo", &GetGambDataExInfo)
        .Function("GetMyRefundFlag", [] { return Counters().RefundFlag; })
        .Function("GetMyGambItemList", [](LuaTable& table) { GetMyGambItemExList(0, table); })
        .Function("GetMyGambItemExList", &GetMyGambItemExList)
        .Function("GetOtherGambItemList", [](LuaTable& table) { GetOtherGambItemExList(0, table); })
        .Function("GetOtherGambItemExList", &GetOtherGambItemExList)
        .Function("GetPDBoard", &GetPDBoard);

    // Despite their names the first four return nothing: they hand their number to OtherLogic as a
    // request.
    facade.Function("GetFestivalLoginReward", [](int day) { Other().GetFestivalLoginReward(day); })
        .Function("GetFestivalChargeReward", [](int id) { Other().GetFestivalChargeReward(id); })
        .Function("GetFestivalHotReward", [](int id) { Other().GetFestivalHotReward(id); })
        .Function("GetLimitChargeReward", [](int id) { Other().GetLimitlChargeReward(id); })
        .Function("SweepCarnival",
                  [](int carnival_id, int sweep_time) { Other().SweepCarnival(carnival_id, sweep_time); })
        .Function("OnExchangePlayerName", [](const std::string& userName, bool isuseItem) {
            LogicModule<BaseLogic>().ReCharName_Request(userName, isuseItem);
        });
}

} // namespace LuaInterfaces::Facade
