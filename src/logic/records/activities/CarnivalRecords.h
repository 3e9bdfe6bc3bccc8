#pragma once

#include "logic/wire/Record.h"

namespace ClientLogic {

/// Names one holding of a carnival: its row in the table "Carnival" in the low half, when it began in the high half.
class CarnivalKey : public Record<CarnivalKey> {
public:
    uint64_t m_CarnivalID = INVALID_ID;

    CarnivalKey() = default;
    explicit CarnivalKey(uint64_t carnival_id) : m_CarnivalID(carnival_id) {}
    bool IsValid() const { return m_CarnivalID != INVALID_ID; }
    uint32_t GetCarnivalIndex() const { return static_cast<uint32_t>(m_CarnivalID); }

    template<class V>
    void Fields(V& v) {
        v("m_CarnivalID", m_CarnivalID);
    }
};

/// How far the main player is in a carnival.
class CarnivalInfo : public Record<CarnivalInfo> {
public:
    uint64_t CarnivalID = INVALID_ID;
    uint8_t FinishCount = INVALID_ID;
    uint8_t CompleteState = 0;
    CArray<uint8_t, 10> CarnivalFlag;

    bool IsValid() const { return CarnivalID != INVALID_ID; }
    /// False between two that name nothing: the place of a carnival in a list is never free.
    bool Equals(const CarnivalInfo& other) const { return IsValid() && CarnivalID == other.CarnivalID; }
    uint32_t GetCarnivalIndex() const { return static_cast<uint32_t>(CarnivalID); }
    uint32_t GetCarnivalTime() const { return static_cast<uint32_t>(CarnivalID >> 32); }

    template<class V>
    void Fields(V& v) {
        v("CarnivalID", CarnivalID);
        v("FinishCount", FinishCount);
        v("CompleteState", CompleteState);
        v("CarnivalFlag", CarnivalFlag);
    }
};

class CarnivalThing : public Record<CarnivalThing> {
public:
    uint32_t FirstActiveTime = INVALID_ID;
    uint32_t FinishCount = 0;

    static bool IsValid() { return true; }

    template<class V>
    void Fields(V& v) {
        v("FirstActiveTime", FirstActiveTime);
        v("FinishCount", FinishCount);
    }
};

/// Whether a carnival is being held.
class CarnivalStatus : public Record<CarnivalStatus> {
public:
    CarnivalKey CarnivalID;
    uint32_t ActiveTime = 0;
    uint32_t CloseTime = 0;
    CustomBitArray<1> StatusFlag; // it is
    uint8_t ClientStatus = INVALID_ID;

    bool IsValid() const { return CarnivalID.IsValid(); }

    template<class V>
    void Fields(V& v) {
        v("CarnivalID", CarnivalID);
        v("ActiveTime", ActiveTime);
        v("CloseTime", CloseTime);
        v("StatusFlag", StatusFlag);
        v("ClientStatus", ClientStatus);
    }
};

/// What the player missed of an activity and can still have.
class RetrieveInfo : public Record<RetrieveInfo> {
public:
    uint16_t RetrieveID = INVALID_ID;
    uint16_t LastFreeCount = INVALID_ID;
    uint16_t LastAccCount = INVALID_ID;
    uint8_t FreeCount = 0;
    uint8_t AccCount = 0;
    uint32_t LastResetTime = INVALID_ID;
    CustomBitArray<2> FlagList;
    // the last seven days, all of them also in a clean record
    CustomArrayValue<uint8_t, 7> DayFreeCountList;
    CustomArrayValue<uint8_t, 7> DayAccCountList;
    uint16_t TotalLastFreeCount = 0;
    uint16_t TotalLastAccCount = 0;

    RetrieveInfo() { CleanUp(); }
    void CleanUp();
    bool IsValid() const { return RetrieveID != INVALID_ID; }
    /// False between two that name nothing, as with CarnivalInfo.
    bool Equals(const RetrieveInfo& other) const { return IsValid() && RetrieveID == other.RetrieveID; }

    template<class V>
    void Fields(V& v) {
        v("RetrieveID", RetrieveID);
        v("LastFreeCount", LastFreeCount);
        v("LastAccCount", LastAccCount);
        v("FreeCount", FreeCount);
        v("AccCount", AccCount);
        v("LastResetTime", LastResetTime);
        v("FlagList", FlagList);
        v("DayFreeCountList", DayFreeCountList);
        v("DayAccCountList", DayAccCountList);
        v("TotalLastFreeCount", TotalLastFreeCount);
        v("TotalLastAccCount", TotalLastAccCount);
    }
};

/// All that the server keeps of the main player's carnivals.
class DCarnivalBox : public Record<DCarnivalBox> {
public:
    int32_t CarnivalLiveness = INVALID_ID;
    CustomBitArray<10> LivenessReward;
    // by carnival, whatever the counts
    CustomArray<CarnivalInfo, 256, uint16_t> CarnivalList;
    CustomArray<CarnivalThing, 256, uint16_t> CarnivalThingList;
    CustomArray<RetrieveInfo, 256, uint16_t> RetrieveList;
    // the day and the week in which the retrievable counts were last brought forward, and over how many
    uint32_t LastRetrieveTime = INVALID_ID;
    uint32_t LastRetrieveWeekTime = INVALID_ID;
    uint8_t RetrieveDays = 0;
    uint8_t RetrieveWeeks = 0;

    /// Null beyond the list; a carnival that the player never joined has an invalid entry.
    const CarnivalInfo* FindCarnival(uint16_t carnival_id) const {
        return carnival_id < CarnivalList.GetMaxNum() ? &CarnivalList[carnival_id] : nullptr;
    }
    /// When the holding began in which the player has a part; 0 without one.
    uint32_t GetCarnivalTime(uint16_t carnival_id) const {
        const uint32_t time = CarnivalList[carnival_id].GetCarnivalTime();
        return time == INVALID_ID ? 0 : time;
    }
    /// An invalid one when there is none.
    const RetrieveInfo& FindRetrieve(uint16_t retrieve_id) const;

    template<class V>
    void Fields(V& v) {
        v("CarnivalLiveness", CarnivalLiveness);
        v("LivenessReward", LivenessReward);
        v("CarnivalList", CarnivalList);
        v("CarnivalThingList", CarnivalThingList);
        v("RetrieveList", RetrieveList);
        v("LastRetrieveTime", LastRetrieveTime);
        v("LastRetrieveWeekTime", LastRetrieveWeekTime);
        v("RetrieveDays", RetrieveDays);
        v("RetrieveWeeks", RetrieveWeeks);
    }
};

/// A duel of the ladder.
class Carnival1v1RecordInfo : public Record<Carnival1v1RecordInfo> {
public:
    uint32_t CreateTime = INVALID_ID;
    uint8_t IsWin = 0;
    uint64_t SrcGUID = INVALID_ID;
    uint64_t TarGUID = INVALID_ID;
    uint16_t SrcRank = INVALID_ID;
    uint16_t OldSrcRank = INVALID_ID;
    uint16_t TarRank = INVALID_ID;

    bool IsValid() const { return SrcGUID != INVALID_ID && TarGUID != INVALID_ID; }

    template<class V>
    void Fields(V& v) {
        v("CreateTime", CreateTime);
        v("IsWin", IsWin);
        v("SrcGUID", SrcGUID);
        v("TarGUID", TarGUID);
        v("SrcRank", SrcRank);
        v("OldSrcRank", OldSrcRank);
        v("TarRank", TarRank);
    }
};

/// Who killed whom for honour.
class KillHonorRecordInfo : public Record<KillHonorRecordInfo> {
public:
    uint32_t CreateTime = INVALID_ID;
    uint64_t KillerGUID = INVALID_ID;
    uint64_t TarGUID = INVALID_ID;

    bool IsValid() const { return KillerGUID != INVALID_ID && TarGUID != INVALID_ID; }

    template<class V>
    void Fields(V& v) {
        v("CreateTime", CreateTime);
        v("KillerGUID", KillerGUID);
        v("TarGUID", TarGUID);
    }
};

} // namespace ClientLogic
