#pragma once

#include "logic/wire/Record.h"

namespace ClientLogic {

/// The place of a player or guild in a ranking, and the values that earned it.
class InputRankValue : public Record<InputRankValue> {
public:
    int64_t UniqueID = INVALID_ID;
    uint8_t RankType = INVALID_ID;
    uint16_t Ranking = INVALID_ID;
    int64_t SortData = INVALID_ID;
    int64_t SubSortData = INVALID_ID;
    int64_t ExtendData = INVALID_ID;
    uint32_t UpdateTime = 0;
    int32_t RankMask = 0;

    bool IsValid() const { return UniqueID != INVALID_ID; }

    template<class V>
    void Fields(V& v) {
        v("UniqueID", UniqueID);
        v("RankType", RankType);
        v("Ranking", Ranking);
        v("SortData", SortData);
        v("SubSortData", SubSortData);
        v("ExtendData", ExtendData);
        v("UpdateTime", UpdateTime);
        v("RankMask", RankMask);
    }
};

/// A reward for a place in a ranking.
class PDRankRewardInfo : public Record<PDRankRewardInfo> {
public:
    uint32_t RewardTime = INVALID_ID;
    uint16_t Ranking = INVALID_ID;
    uint8_t Rewarded = 0;

    bool IsValid() const { return RewardTime != INVALID_ID; }
    bool Equals(const PDRankRewardInfo& other) const { return RewardTime == other.RewardTime; }

    template<class V>
    void Fields(V& v) {
        v("RewardTime", RewardTime);
        v("Ranking", Ranking);
        v("Rewarded", Rewarded);
    }
};

} // namespace ClientLogic
