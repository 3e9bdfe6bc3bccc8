/*
 * Declares the messages with which players ask for items, give them and like a gift.
 * PDGetDonateResult nests the data three deep: a list of DonateInfo, one for each request, and in
 * each of them a list of DonateChipInfo, one for each giver. The messages that act on a request
 * carry only numbers and ids, not these records.
 */
#pragma once

#include "logic/protocol/player/CommandMessages.h"

namespace ClientLogic {

// Players ask others for a number of one item. Each may give some of them, and the one who asked may like a gift.

/// 604
class PDGetDonate : public Message<PDGetDonate> {
public:
    uint32_t DonateCount = INVALID_ID;
    uint32_t Num = 0;
    uint64_t CharGUID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("DonateCount", DonateCount);
        v("Num", Num);
        v("CharGUID", CharGUID);
    }
};

/// What one player gave.
class DonateChipInfo : public Record<DonateChipInfo> {
public:
    uint64_t DonaterID = INVALID_ID;
    // How many items this giver gave, not how many were asked for; that is the ItemNum of
    // DonateInfo.
    int32_t ItemNum = 0;
    uint8_t Favor = 0; // 1: liked

    bool IsValid() const { return DonaterID != INVALID_ID; }
    // The giver alone decides, so an entry of donor 7 with 3 items equals one of donor 7 with 5. A
    // search by Equals finds a giver whatever the amount or the like.
    bool Equals(const DonateChipInfo& other) const { return DonaterID == other.DonaterID; }
    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("DonaterID", DonaterID);
        v("ItemNum", ItemNum);
        v("Favor", Favor);
    }
};

class DonateInfo : public Record<DonateInfo> {
public:
    uint32_t Count = INVALID_ID; // numbers the requests
    uint32_t Time = INVALID_ID;
    uint64_t RequesterID = INVALID_ID;
    uint32_t ItemID = INVALID_ID;
    int32_t ItemNum = 0;
    // How many of the ItemNum wanted have been received. With an ItemNum of 10 and a GiveNum of 4,
    // 6 are still to come.
    int32_t GiveNum = 0;
    // The number of likes in the whole request; the Favor of a chip tells which gift got one.
    int32_t FavorNum = 0;
    CustomArray<DonateChipInfo, 20> DonateChipList;

    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("Count", Count);
        v("Time", Time);
        v("RequesterID", RequesterID);
        v("ItemID", ItemID);
        v("ItemNum", ItemNum);
        v("GiveNum", GiveNum);
        v("FavorNum", FavorNum);
        // The only field here that is visited with the Kept option. Visitors can treat it
        // differently from the seven before it, so the option must stay with it.
        v("DonateChipList", DonateChipList, Kept());
    }
};

/// 605
class PDGetDonateResult : public Message<PDGetDonateResult> {
public:
    // One id for the whole list; each request in it also names its own RequesterID.
    uint64_t CharGUID = INVALID_ID;
    CustomArray<DonateInfo, 30> DonateList;

    template<class V>
    void Fields(V& v) {
        v("CharGUID", CharGUID);
        v("DonateList", DonateList);
    }
};

/// 606: asks what happened while the player was away.
class PDGetOfflineDonate : public PDCommonCmd {};

/// 607: somebody asks for an item.
class PDRequestDonate : public Message<PDRequestDonate> {
public:
    uint32_t ItemID = INVALID_ID;
    int32_t ItemNum = 0;

    template<class V>
    void Fields(V& v) {
        v("ItemID", ItemID);
        v("ItemNum", ItemNum);
    }
};

/// 608
class PDDonate : public Message<PDDonate> {
public:
    uint32_t DonateCount = INVALID_ID;
    // Signed like the ItemNum and GiveNum of DonateInfo, so amounts can be compared without mixing
    // signs.
    int32_t ItemNum = 0;

    template<class V>
    void Fields(V& v) {
        v("DonateCount", DonateCount);
        v("ItemNum", ItemNum);
    }
};

/// 609
class PDDonateFavor : public Message<PDDonateFavor> {
public:
    // Unlike PDDonate, a like names a player as well as a DonateCount.
    uint64_t DstCharGUID = INVALID_ID;
    uint32_t DonateCount = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("DstCharGUID", DstCharGUID);
        v("DonateCount", DonateCount);
    }
};

} // namespace ClientLogic
