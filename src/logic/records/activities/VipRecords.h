#pragma once

#include "logic/support/TimeAPI.h"
#include "logic/wire/Record.h"

namespace ClientLogic {

/// A card that pays out every day. A new one is all zero; the box cleans its cards.
class MonthCardInfo : public Record<MonthCardInfo> {
public:
    CustomBitArray<30> DayFlag;
    uint32_t ActiveTime = 0;
    uint32_t LastRewardTime = 0;

    bool IsValid() const { return ActiveTime != INVALID_ID; }

    template<class V>
    void Fields(V& v) {
        v("DayFlag", DayFlag);
        v("ActiveTime", ActiveTime, base::ResetTo(INVALID_ID));
        v("LastRewardTime", LastRewardTime, base::ResetTo(INVALID_ID));
    }
};

class FirstChargeInfo : public Record<FirstChargeInfo> {
public:
    uint32_t FirstChargeTime = INVALID_ID;
    uint32_t LastFirstChargeRewardTime = INVALID_ID;
    uint32_t LastFirstChargeRewardIndex = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("FirstChargeTime", FirstChargeTime);
        v("LastFirstChargeRewardTime", LastFirstChargeRewardTime);
        v("LastFirstChargeRewardIndex", LastFirstChargeRewardIndex);
    }
};

/// A membership, which ends at Timeout: 0 is none, all ones one without end.
class VipMemberInfo : public Record<VipMemberInfo> {
public:
    uint32_t Timeout = 0;
    uint32_t LastAddExpTime = 0;
    CustomBitArray<1> FlagList;

    bool IsVipMember() const { return !IsVipMemberTimeout(TimeAPI::GetTime()); }
    bool IsVipMemberTimeout(uint32_t cur_time) const { return Timeout <= cur_time; }
    uint32_t GetLeftTime() const;

    template<class V>
    void Fields(V& v) {
        v("Timeout", Timeout);
        v("LastAddExpTime", LastAddExpTime);
        v("FlagList", FlagList);
    }
};

class PlayerDBVipBox : public Record<PlayerDBVipBox> {
public:
    CustomBitArray<21> GiftFlag; // taken, by VIP level
    CArrayEx<MonthCardInfo, 3> MonthCardList;
    CustomBitArray<2> ChargeFlag;
    FirstChargeInfo FirstCharge;
    CustomBitArray<128> ChargedFlag; // by what can be bought
    VipMemberInfo VipMember;

    PlayerDBVipBox() { MonthCardList.CleanUp(); }

    template<class V>
    void Fields(V& v) {
        v("GiftFlag", GiftFlag);
        v("MonthCardList", MonthCardList);
        v("ChargeFlag", ChargeFlag);
        v("FirstCharge", FirstCharge);
        v("ChargedFlag", ChargedFlag);
        v("VipMember", VipMember);
    }
};

} // namespace ClientLogic
