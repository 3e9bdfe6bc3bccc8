#pragma once

#include "logic/wire/Record.h"

namespace ClientLogic {

/// The days on which the player signed in, for the calendars of thirty and of seven days.
class PlayerDBSignData : public Record<PlayerDBSignData> {
public:
    CustomBitArray<30> ThirtySignList;
    CustomBitArray<30> ThirtyVipSignList;
    CustomBitArray<5> FullSignList; // rewards taken
    CustomBitArray<7> SevenSignList;
    uint32_t UnlockTime = INVALID_ID;
    uint32_t ThirtyResetTime = 0;
    uint32_t SevenResetTime = 0;

    /// The day after the last signed one of the seven; -1 when that was the seventh.
    int32_t GetNextSevenThiry() const;

    template<class V>
    void Fields(V& v) {
        v("ThirtySignList", ThirtySignList);
        v("ThirtyVipSignList", ThirtyVipSignList);
        v("FullSignList", FullSignList);
        v("SevenSignList", SevenSignList);
        v("UnlockTime", UnlockTime);
        v("ThirtyResetTime", ThirtyResetTime);
        v("SevenResetTime", SevenResetTime);
    }
};

/// Rewards taken for reaching a level. Those for fighting power and for time online are alike.
class LevelSign : public Record<LevelSign> {
public:
    CustomBitArray<32> SignList;

    template<class V>
    void Fields(V& v) {
        v("SignList", SignList);
    }
};
class FightSign : public LevelSign {};
class OnlineSign : public LevelSign {};

/// How far a further bag slot is, which time online earns. A new one is all zero.
class PlayerBagStartInfo : public Record<PlayerBagStartInfo> {
public:
    uint32_t BaseTime = 0; // when the current count started
    uint16_t BagSlotIndex = 0;
    uint32_t BagSlotTime = 0; // seconds earned before

    void SetBagSlotTime(uint16_t slot_idx, uint32_t new_time) {
        BagSlotIndex = slot_idx;
        BagSlotTime = new_time;
    }

    template<class V>
    void Fields(V& v) {
        v("BaseTime", BaseTime, base::ResetTo(INVALID_ID));
        v("BagSlotIndex", BagSlotIndex, base::ResetTo(INVALID_ID));
        v("BagSlotTime", BagSlotTime);
    }
};

/// What time offline earns.
class HangUpReward : public Record<HangUpReward> {
public:
    uint32_t OfflineTime = 0;
    uint8_t Rewarded = 0;
    uint32_t MaxOfflineTime = 0;
    uint32_t SceneTime = 0; // when the player entered the scene for it

    template<class V>
    void Fields(V& v) {
        v("OfflineTime", OfflineTime);
        v("Rewarded", Rewarded);
        v("MaxOfflineTime", MaxOfflineTime);
        v("SceneTime", SceneTime);
    }
};

/// The funds that the player bought, and the rewards taken from each type.
class FundBox : public Record<FundBox> {
public:
    CArrayEx<CustomBitArray<30>, 4> FundList;
    CustomBitArray<4> FundTypeList;

    /// The highest type bought, or 255.
    uint8_t GetCurFundType() const;

    template<class V>
    void Fields(V& v) {
        v("FundList", FundList);
        v("FundTypeList", FundTypeList);
    }
};

class PlayerDBWelfare : public Record<PlayerDBWelfare> {
public:
    LevelSign Level;
    FightSign Fight;
    OnlineSign Online;
    uint32_t OneDayTime = 0; // seconds online today, before the current login
    PlayerBagStartInfo BagInfo;
    HangUpReward HangUp;
    FundBox Fund;

    PlayerDBWelfare() { BagInfo.CleanUp(); }
    void OnDaliyReset();

    template<class V>
    void Fields(V& v) {
        v("Level", Level);
        v("Fight", Fight);
        v("Online", Online);
        v("OneDayTime", OneDayTime);
        v("BagInfo", BagInfo);
        v("HangUp", HangUp);
        v("Fund", Fund);
    }
};

} // namespace ClientLogic
