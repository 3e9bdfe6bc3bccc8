/*
 * Declares the messages for rankings of players and guilds, their rewards and the praise of
 * players. A request carries a RankType and a LastUpdateTime, and the ranking and reward results
 * repeat that pair ahead of their list, so an answer shows which ranking it holds and from when.
 * The lines of a list keep their place in RankData. Praise has its own path: small commands with
 * numbered arguments, and one result with the players and their counts.
 */
#pragma once

#include "logic/protocol/CommandArgs.h"
#include "logic/records/activities/RankRecords.h"
#include "logic/records/items/FashionRecords.h"

namespace ClientLogic {

/// 711: asks for a ranking, if it is newer than the client's.
class PDRank : public Message<PDRank> {
public:
    uint8_t RankType = INVALID_ID;
    // The time of the ranking that the client already has; the results carry a field of the same
    // name.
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
    // Holds the place in the ranking. IsValid and GetRanking both ask it, so a line without a
    // valid RankData counts as empty even if the name is filled in.
    InputRankValue RankData;
    CustomBitArray<4> UpdateFlag; // which of the last four fields come
    uint8_t StimulateTimes = 0;
    uint16_t CampID = INVALID_ID;
    int32_t HonorLevel = 1;
    int32_t Fight = 0;
    int64_t GuildID = INVALID_ID;
    CustomArrayByte<65> GuildName;
    uint16_t GuildLevel = 1;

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
        // Must be visited before the four optional fields, since a reader needs the bits to know
        // which of them follow.
        v("UpdateFlag", UpdateFlag);
        // This field and the next two have no bit and are visited unconditionally, although they
        // come after the flags.
        v("StimulateTimes", StimulateTimes);
        v("CampID", CampID);
        v("HonorLevel", HonorLevel);
        // Bits 0 to 3 stand for Fight, GuildID, GuildName and GuildLevel in this order. If only
        // bits 0 and 2 are set, Fight and GuildName come and the two others don't. Whoever fills
        // in one of these fields must set its bit too.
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

/// A guild's line in a ranking.
class GuildRankClientData : public Record<GuildRankClientData> {
public:
    CustomArrayByte<56> CharName;
    CustomArrayByte<65> GuildName;
    int32_t TotalFighting = 0;
    // Differs from the GuildLevel in a player's line, which is a uint16_t and starts at 1.
    int32_t GuildLevel = 0;
    uint8_t MemberNum = 0;
    InputRankValue RankData;

    bool IsValid() const { return RankData.IsValid(); }
    uint16_t GetRanking() const { return RankData.Ranking; }

    template<class V>
    void Fields(V& v) {
        v("CharName", CharName);
        v("GuildName", GuildName);
        v("TotalFighting", TotalFighting);
        v("GuildLevel", GuildLevel);
        v("MemberNum", MemberNum);
        v("RankData", RankData);
    }
};
/// 811
class PDGuildRankResult : public Message<PDGuildRankResult> {
public:
    uint8_t RankType = INVALID_ID;
    uint32_t LastUpdateTime = INVALID_ID;
    // Has the same name as the RankData inside each line, but this one is the list of lines.
    CustomArray<GuildRankClientData, 100> RankData;

    template<class V>
    void Fields(V& v) {
        v("RankType", RankType);
        v("LastUpdateTime", LastUpdateTime);
        v("RankData", RankData);
    }
};

/// 812
class PDRankCmd_Client : public Message<PDRankCmd_Client>, public CommandArgs<3> {
public:
    enum Command : uint8_t {
        // The notes list what Args holds for each command, in order. The meaning of an argument
        // depends on Cmd, so Cmd has to be checked before Args is read.
        PraiseTimes = 1, // the praised player, how often by now, who praised
        PraiseWinner = 2 // character, how often; StrArg is its name
    };
    // Starts at 0, which is none of the commands above, so a message whose command was never set
    // matches neither.
    uint8_t Cmd = 0;
    FixedString<uint8_t, 32> StrArg;

    template<class V>
    void Fields(V& v) {
        v("Cmd", Cmd);
        // Args comes from the CommandArgs base, which doesn't visit it by itself in this list;
        // without this line the arguments would be left out.
        v("Args", Args);
        v("StrArg", StrArg);
    }
};
/// 813
class PDRankCmd_WorldClient : public Message<PDRankCmd_WorldClient>, public CommandArgs<3> {
public:
    enum Command : uint8_t { GetPraise = 1 };
    // Here too 0 is no command. This message has arguments but no text, unlike PDRankCmd_Client.
    uint8_t Cmd = 0;

    template<class V>
    void Fields(V& v) {
        v("Cmd", Cmd);
        v("Args", Args);
    }
};

/// A player's line in a ranking that also shows the player.
class PlayerRankClientData : public Record<PlayerRankClientData, PlayerRankClientDataBase> {
public:
    EquipModelList EquipList;
    ClientFashionInfoList FashionInfoList;

    template<class V>
    void Fields(V& v) {
        // Fields of this class hides the one of the base, so the base's has to be called by its
        // full name. It runs first, which puts the common part of the line, with its UpdateFlag,
        // ahead of the two lists.
        PlayerRankClientDataBase::Fields(v);
        v("EquipList", EquipList);
        v("FashionInfoList", FashionInfoList);
    }
};
/// How often a player was praised.
class RankDataPraise : public Record<RankDataPraise> {
public:
    uint64_t UniqueID = 0;
    uint16_t Times = 0;

    // The mark of an empty entry is INVALID_ID and not 0.
    bool IsValid() const { return UniqueID != INVALID_ID; }
    // Times is left out, so an entry can be found by player while its count changes.
    bool Equals(const RankDataPraise& other) const { return UniqueID == other.UniqueID; }

    template<class V>
    void Fields(V& v) {
        // Gives the visitor INVALID_ID as the value to reset to, the very value that IsValid takes
        // for empty. The member's own start value is 0, so without the option a reset could not
        // rely on it.
        v("UniqueID", UniqueID, base::ResetTo(INVALID_ID));
        v("Times", Times);
    }
};
/// 814: the players who can be praised.
class PDPlayerRankPraiseResult : public Message<PDPlayerRankPraiseResult> {
public:
    CustomArray<PlayerRankClientData, 18> PlayerClientList;
    // Each entry has its own UniqueID. Nothing here ties its place to that of a player in
    // PlayerClientList, so match them by id.
    CustomArray<RankDataPraise, 18> PraiseList;
    bool IsPraise = false; // the main player has praised somebody
    uint32_t PraiseEndTime = 0;

    template<class V>
    void Fields(V& v) {
        v("PlayerClientList", PlayerClientList);
        v("PraiseList", PraiseList);
        v("IsPraise", IsPraise);
        v("PraiseEndTime", PraiseEndTime);
    }
};

/// 867
class PDGetRankReward : public PDRank {};
/// 868
class PDGetRankRewardResult : public Message<PDGetRankRewardResult> {
public:
    uint8_t RankType = INVALID_ID;
    uint32_t LastUpdateTime = INVALID_ID;
    // Holds reward records, not the lines of players or guilds that the other results carry.
    CustomArray<PDRankRewardInfo, 10> RankData;

    template<class V>
    void Fields(V& v) {
        v("RankType", RankType);
        v("LastUpdateTime", LastUpdateTime);
        v("RankData", RankData);
    }
};

} // namespace ClientLogic
