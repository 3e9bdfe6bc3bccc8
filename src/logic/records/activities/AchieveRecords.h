/*
 * Holds a player's achievements and titles as lists of small records that are told apart by id
 * alone. A blank record has the invalid id, so lookups can answer with one instead of failing, and
 * callers test IsValid.
 */
#pragma once

#include "logic/wire/Record.h"

namespace ClientLogic {

class AchieveInfo : public Record<AchieveInfo> {
public:
    uint16_t AchieveID = INVALID_ID;
    uint8_t State = 0;
    CArray<int32_t, 2> AchieveFlag;

    bool IsValid() const { return AchieveID != INVALID_ID; }
    // State and flags are left out, so a key with only AchieveID set finds the entry whatever its
    // progress.
    bool Equals(const AchieveInfo& other) const { return AchieveID == other.AchieveID; }

    template<class V>
    void Fields(V& v) {
        v("AchieveID", AchieveID);
        v("State", State);
        v("AchieveFlag", AchieveFlag);
    }
};

class PlayerDBAchieveBox : public Record<PlayerDBAchieveBox> {
public:
    CustomArray<AchieveInfo, 1200, uint16_t> AchieveList;

    /// An invalid one when there is none; null for the invalid id.
    const AchieveInfo* GetAchieve(uint16_t achieve_id) const;

    template<class V>
    void Fields(V& v) {
        v("AchieveList", AchieveList);
    }
};

class TitleInfo : public Record<TitleInfo> {
public:
    int32_t TitleID = INVALID_ID;
    uint32_t EndTime = INVALID_ID;

    bool IsValid() const { return TitleID != INVALID_ID; }
    // EndTime doesn't count: title 7 with two different end times is the same title.
    bool Equals(const TitleInfo& other) const { return TitleID == other.TitleID; }

    template<class V>
    void Fields(V& v) {
        v("TitleID", TitleID);
        v("EndTime", EndTime);
    }
};

/// The titles that the player owns, and the one shown.
class DPlayerTitleBox : public Record<DPlayerTitleBox> {
public:
    // InsertTitle and RemoveTitle don't change this; it is set separately from the list.
    int32_t NowTitleID = INVALID_ID;
    CustomArray<TitleInfo, 128> TitleList;

    void InsertTitle(int32_t title_id, uint32_t end_time);
    void RemoveTitle(int32_t title_id);
    // Doesn't look at EndTime, so a title counts as owned until its entry is removed.
    bool HasTitle(int32_t title_id) const { return GetTitleInfo(title_id).IsValid(); }
    /// An invalid one when the player doesn't own it.
    const TitleInfo& GetTitleInfo(int32_t title_id) const;

    template<class V>
    void Fields(V& v) {
        v("NowTitleID", NowTitleID);
        v("TitleList", TitleList);
    }
};

} // namespace ClientLogic
