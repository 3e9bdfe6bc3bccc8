/*
 * Lays out the request for a ranking and its answer, which carries up to 100 player lines. Each
 * class names its members to a visitor in Fields, and the order there is the order in which the
 * visitor meets them. Four members of a line depend on bits of UpdateFlag, so the flags have to be
 * visited before them.
 */
#pragma once

#include "logic/records/RankRecords.h"

namespace ClientLogic {

/// 711: asks for a ranking, if it is newer than the client's.
class PDRank : public Message<PDRank> {
public:
    uint8_t RankType = INVALID_ID;
    uint32_t LastUpdateTime = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("RankType", RankType);
        v("LastUpdateTime", LastUpdateTime);
    }
};

/// A player's line in a ranking.
class PlayerRankClientDataBase : public Record<PlayerRankClientDataBase> {
public:
    CustomArrayByte<56> CharName;
    uint8_t Role = INVALID_ID;
    uint8_t Sex = INVALID_ID;
    uint8_t Branch = INVALID_ID;
    uint16_t Level = 0;
    InputRankValue RankData;
    CustomBitArray<4> UpdateFlag; // which of the last four fields come
    uint8_t StimulateTimes = 0;
    uint16_t CampID = INVALID_ID;
    int32_t HonorLevel = 1;
    int32_t Fight = 0;
    int64_t GuildID = INVALID_ID;
    CustomArrayByte<65> GuildName;
    uint16_t GuildLevel = 1;

    // A line counts as valid by its RankData alone; the other members aren't looked at.
    bool IsValid() const { return RankData.IsValid(); }
    uint16_t GetRanking() const { return RankData.Ranking; }

    template<class V>
    void Fields(V& v) {
        v("CharName", CharName);
        v("Role", Role);
        v("Sex", Sex);
        v("Branch", Branch);
        v("Level", Level);
        v("RankData", RankData);
        v("UpdateFlag", UpdateFlag);
        v("StimulateTimes", StimulateTimes);
        v("CampID", CampID);
        v("HonorLevel", HonorLevel);
        // With bits 0 and 2 set, Fight and GuildName come, and GuildID and GuildLevel don't.
        v("Fight", Fight, OnBit(UpdateFlag, 0));
        v("GuildID", GuildID, OnBit(UpdateFlag, 1));
        v("GuildName", GuildName, OnBit(UpdateFlag, 2));
        v("GuildLevel", GuildLevel, OnBit(UpdateFlag, 3));
    }
};

/// 712
class PDPlayerRankResult : public Message<PDPlayerRankResult> {
public:
    uint8_t RankType = INVALID_ID;
    uint32_t LastUpdateTime = INVALID_ID;
    CustomArray<PlayerRankClientDataBase, 100> RankData;

    template<class V>
    void Fields(V& v) {
        v("RankType", RankType);
        v("LastUpdateTime", LastUpdateTime);
        v("RankData", RankData);
    }
};

} // namespace ClientLogic
