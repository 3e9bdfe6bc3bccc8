#pragma once

#include "logic/records/activities/CarnivalRecords.h"
#include "logic/records/activities/FestivalRecords.h"

namespace ClientLogic {

// Carnivals are the world's activities. Where the server names one by a small number, it is the row of its
// configuration.

/// 751
class PDCarnivalQuery : public Message<PDCarnivalQuery> {
public:
    enum CARNIVAL_QUERY_TYPE : uint8_t { CQT_OWNER_LIST = 0, CQT_CAN_JOIN_LIST = 1 };
    uint8_t QueryType = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("QueryType", QueryType);
    }
};
/// 752: where the player stands with all of them.
class PDCarnivalResult : public Message<PDCarnivalResult> {
public:
    DCarnivalBox CarnivalList;

    template<class V>
    void Fields(V& v) {
        v("CarnivalList", CarnivalList);
    }
};
/// 753
class PDCarnivalLivenessUpdate : public Message<PDCarnivalLivenessUpdate> {
public:
    int32_t CarnivalLiveness = 0;

    template<class V>
    void Fields(V& v) {
        v("CarnivalLiveness", CarnivalLiveness);
    }
};
/// 754
class PDCarnivalLivenessRewardFlagUpdate : public Message<PDCarnivalLivenessRewardFlagUpdate> {
public:
    CustomBitArray<10> LivenessReward;

    template<class V>
    void Fields(V& v) {
        v("LivenessReward", LivenessReward);
    }
};
/// 755
class PDCarnivalOpr : public Message<PDCarnivalOpr> {
public:
    enum CARNIVAL_OPR_TYPE : uint8_t { COT_BEGIN = 1, COT_JOIN = 1, COT_REWARD = 2, COT_END = 3 };
    uint64_t OprID = INVALID_ID; // the carnival's id
    uint8_t OprType = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("OprID", OprID);
        v("OprType", OprType);
    }
};
/// 756: rewards that the player missed and can still get.
class PDRetrieveUpdate : public Message<PDRetrieveUpdate> {
public:
    RetrieveInfo Info;

    template<class V>
    void Fields(V& v) {
        v("Info", Info);
    }
};

/// 765: a carnival begins (the old state names none) or ends (the new one doesn't).
class PDCarnivalStatus : public Message<PDCarnivalStatus> {
public:
    CarnivalStatus OldStatus;
    CarnivalStatus NewStatus;

    template<class V>
    void Fields(V& v) {
        v("OldStatus", OldStatus);
        v("NewStatus", NewStatus);
    }
};
/// 766
class PDCarnivalStatusList : public Message<PDCarnivalStatusList> {
public:
    CustomArray<CarnivalStatus, 256, uint16_t> StatusList;

    template<class V>
    void Fields(V& v) {
        v("StatusList", StatusList);
    }
};
/// 767: how far the player has come in one.
class PDCarnivalPlayerStatus : public Message<PDCarnivalPlayerStatus> {
public:
    uint16_t CarnivalID = INVALID_ID;
    CarnivalInfo Data;
    CarnivalThing ThingInfo;

    template<class V>
    void Fields(V& v) {
        v("CarnivalID", CarnivalID);
        v("Data", Data);
        v("ThingInfo", ThingInfo);
    }
};

/// 844
class PDGetFestivalBoxResult : public Message<PDGetFestivalBoxResult> {
public:
    DFestivalBox FestivalBox;

    template<class V>
    void Fields(V& v) {
        v("FestivalBox", FestivalBox);
    }
};
/// 845
class PDHotSpotUpdate : public Message<PDHotSpotUpdate> {
public:
    FestivalHotSpot HotSpot;

    template<class V>
    void Fields(V& v) {
        v("HotSpot", HotSpot);
    }
};
/// 866: what the player won in the festival's raffle.
class PDRaffleList : public Message<PDRaffleList> {
public:
    CustomArrayValue<uint8_t, 24> RaffleList;

    template<class V>
    void Fields(V& v) {
        v("RaffleList", RaffleList);
    }
};

} // namespace ClientLogic
