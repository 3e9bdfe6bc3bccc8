/*
 * Keeps the wishes a player owns, the slots they are worn in and the levels of the suit slots. In
 * DWishBox only WishID joins the two lists: a slot stores the id, and FindWish leads from it to
 * the quality, star and bless values.
 */
#pragma once

#include "logic/wire/Record.h"

namespace ClientLogic {

/// A wish that the player owns.
class WishInfo : public Record<WishInfo> {
public:
    uint16_t WishID = INVALID_ID;
    uint8_t Quality = 0;
    uint8_t Star = 0;
    uint32_t Bless = 0;

    bool IsValid() const { return WishID != INVALID_ID; }
    bool Equals(const WishInfo& other) const { return WishID == other.WishID; }

    template<class V>
    void Fields(V& v) {
        v("WishID", WishID);
        v("Quality", Quality);
        v("Star", Star);
        v("Bless", Bless);
    }
};

/// A slot to wear a wish in.
class WishSlotInfo : public Record<WishSlotInfo> {
public:
    uint16_t WishID = INVALID_ID;
    uint8_t IsActive = 0;

    // A slot without a wish is still a valid entry, so look at WishID to see whether it is filled.
    static bool IsValid() { return true; }
    // Ignores IsActive; two slots without a wish are equal.
    bool Equals(const WishSlotInfo& other) const { return WishID == other.WishID; }

    template<class V>
    void Fields(V& v) {
        v("WishID", WishID);
        v("IsActive", IsActive);
    }
};

class DWishBox : public Record<DWishBox> {
public:
    CustomArray<WishInfo, 50> WishList;
    CustomArray<WishSlotInfo, 30> WishSlotList;

    static bool IsValid() { return true; }
    /// An invalid one when the player doesn't own it.
    const WishInfo& FindWish(uint16_t wish_id) const;
    /// The slot in which a wish is worn, or -1.
    int32_t FindWishSlotIndex(uint16_t wish_id) const;

    template<class V>
    void Fields(V& v) {
        v("WishList", WishList);
        v("WishSlotList", WishSlotList);
    }
};

class DSuitSlot : public Record<DSuitSlot> {
public:
    uint8_t Level = 0;
    uint32_t Exp = 0;

    static bool IsValid() { return true; }

    template<class V>
    void Fields(V& v) {
        v("Level", Level);
        v("Exp", Exp);
    }
};

class DSuitBox : public Record<DSuitBox> {
public:
    CArrayEx<DSuitSlot, 10> SuitSlotList;
    // Starts at 1, while the Level of each suit slot starts at 0.
    uint8_t ActiveLevel = 1;

    template<class V>
    void Fields(V& v) {
        v("SuitSlotList", SuitSlotList);
        v("ActiveLevel", ActiveLevel);
    }
};

} // namespace ClientLogic
