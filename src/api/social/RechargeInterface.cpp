/*
 * Shows scripts the player's charges, VIP state and month cards, and sends the requests that go
 * with them. What the player has comes from the PlayerDBVipBox of OtherLogic, and what can be
 * bought comes from the charge table of the configuration. Purchases and exchanges go out through
 * NpcService and return nothing to the script, which has to read the state again to see a change.
 */
#include "api/social/SocialFacades.h"
#include "logic/modules/activities/OtherLogic.h"

// What was charged, the VIP membership and the month cards. Paying is the publisher's business.

namespace LuaInterfaces::Facade {

namespace {

const PlayerDBVipBox& Vip() { return LogicModule<OtherLogic>().GetVipBox(); }

// Guards the index into MonthCardList as well: with three cards, 0 to 2 pass, while -1 and 3 do
// not.
bool IsCardType(int32_t type) { return type >= 0 && type < Vip().MonthCardList.GetSize(); }

void MonthCardInfo2Lua(int32_t card_type, const MonthCardInfo& card, LuaTable& table) {
    table.Push("DayFlag", card.DayFlag);
    table.Push("ActiveTime", card.ActiveTime);
    table.Push("LastRewardTime", card.LastRewardTime);
    // For a type outside the list the key stays absent, which a script reads as nil and not as
    // false.
    if (IsCardType(card_type)) table.Push("IsActive", card.IsValid());
}

// Without a charge table this is an empty span, so the count is 0 and no index finds a row.
std::span<const RowPtr> Charges() {
    const TablePtr table = Config().GetChargeTB();
    return table ? table->AllData() : std::span<const RowPtr>();
}

// The ID is a place in the table, counted from 0. With ten rows, 0 to 9 give a row, and -1 or 10
// give null.
RowPtr GetChargeByIndex(int32_t ID) {
    return ID >= 0 && ID < std::ssize(Charges()) ? base::At(Charges(), ID) : nullptr;
}

} // namespace

void BindRechargeInterface(script::State& state) {
    // GetChargeFlag and GetChargeFlagByIndex read two different lists, ChargeFlag and ChargedFlag.
    // ExchangeGold and ExchangeAcc use the same service and differ only in its second argument, 0
    // or 1.
    state.GetModule("LuaInterfaces.RechargeInterface")
        .Function("GetChargeFlag", [](int flag) { return Vip().ChargeFlag[flag]; })
        .Function("GetChargeFlagByIndex", [](int index) { return Vip().ChargedFlag[index]; })
        .Function("GetGiftFlag", [](int vipLevel) { return Vip().GiftFlag[vipLevel]; })
        .Function("GetFirstChargeTime", [] { return static_cast<int32_t>(Vip().FirstCharge.FirstChargeTime); })
        .Function("GetLastFirstChargeRewardTime",
                  [] { return static_cast<int32_t>(Vip().FirstCharge.LastFirstChargeRewardTime); })
        .Function("GetLastFirstChargeRewardIndex",
                  [] { return static_cast<int32_t>(Vip().FirstCharge.LastFirstChargeRewardIndex); })
        .Function("GetVipMemberTimeout", [] { return Vip().VipMember.Timeout; })
        .Function("GetVipMemberLeftTime", [] { return Vip().VipMember.GetLeftTime(); })
        .Function("GetIsVipTestOver", [] { return Vip().VipMember.FlagList[0]; })
        .Function("GetMonthCardInfoByID",
                  [](int ID, LuaTable& table) {
                      if (IsCardType(ID)) MonthCardInfo2Lua(ID, Vip().MonthCardList[ID], table);
                  })
        .Function("MonthCardInfo2Lua", &MonthCardInfo2Lua)
        .Function("GetVipDataByVipLevel", [](int level) { return Config().GetVipDataByVipLevel(level); })
        .Function("GetChargeTableCount", [] { return static_cast<int>(Charges().size()); })
        .Function("GetChargeByIndex", &GetChargeByIndex)
        .Function("BuyVipPresent", [](int level) { NpcService(NPC_SERVICE_VIP_GIFT, 0, {level}); })
        .Function("MonthCardSign", [](int type) { NpcService(NPC_SERVICE_MONTH_CARD_SIGN, 0, {type}); })
        .Function("ExchangeGold", [] { NpcService(NPC_SERVICE_EXCHANGE_GOLD, 0); })
        .Function("ExchangeAcc", [] { NpcService(NPC_SERVICE_EXCHANGE_GOLD, 1); })
        .Function("GetFirstChargeReward", [] { LogicModule<OtherLogic>().GetFirstChargeReward_Request(); });
}

} // namespace LuaInterfaces::Facade
