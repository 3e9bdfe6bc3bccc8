/*
 * Declares the messages that carry a player's collections. For fashions, wishes and whispers a
 * message with the whole box stands beside others with a single entry, so a receiver can fill its
 * copy once and then patch it; chests and suits have the whole box alone. The Fields lists name
 * what travels and in which order.
 */
#pragma once

#include "logic/records/activities/WishRecords.h"
#include "logic/records/items/FashionRecords.h"
#include "logic/records/social/WisperRecords.h"

namespace ClientLogic {

// What a player collects beside the bags: fashions, chests, suits, wishes and whispers. Each collection comes whole,
// then entry by entry.

/// 745
class PDFashionBoxResult : public Message<PDFashionBoxResult> {
public:
    DFashionBox FashionBox;

    template<class V>
    void Fields(V& v) {
        v("FashionBox", FashionBox);
    }
};
/// 746
class PDFashionBoxUpdate : public Message<PDFashionBoxUpdate> {
public:
    // Tells which entry is meant; the whole FashionInfo follows, not a change to it.
    uint8_t FashionIndex = INVALID_ID;
    FashionInfo Fashion;

    template<class V>
    void Fields(V& v) {
        v("FashionIndex", FashionIndex);
        v("Fashion", Fashion);
    }
};

/// 759
class PDGetChestsResult : public Message<PDGetChestsResult> {
public:
    DItemBox Bag{30};
    bool IsSort = false;

    template<class V>
    void Fields(V& v) {
        v("Bag", Bag);
        v("IsSort", IsSort);
    }
};

/// 842
class PDGetSuitBoxResult : public Message<PDGetSuitBoxResult> {
public:
    DSuitBox SuitBox;

    template<class V>
    void Fields(V& v) {
        v("SuitBox", SuitBox);
    }
};

/// 849
class PDGetWishBoxResult : public Message<PDGetWishBoxResult> {
public:
    DWishBox WishBox;

    template<class V>
    void Fields(V& v) {
        v("WishBox", WishBox);
    }
};
/// 850
class PDWishInfoUpdateSC : public Message<PDWishInfoUpdateSC> {
public:
    // No index comes with it, unlike PDFashionBoxUpdate, so the entry has to be found by the
    // record's own content.
    WishInfo Info;

    template<class V>
    void Fields(V& v) {
        v("Info", Info);
    }
};

/// 825
class PDGetWisperResult : public Message<PDGetWisperResult> {
public:
    PlayerDBWisper WisperBox;

    template<class V>
    void Fields(V& v) {
        v("WisperBox", WisperBox);
    }
};
/// 826
class PDWisperPieceUpdate : public Message<PDWisperPieceUpdate> {
public:
    // Pieces and whispers are updated apart: this message leaves WisperInfo to PDWisperUpdate.
    WisperPiece PieceInfo;

    template<class V>
    void Fields(V& v) {
        v("PieceInfo", PieceInfo);
    }
};
/// 827
class PDWisperUpdate : public Message<PDWisperUpdate> {
public:
    WisperInfo Wisper;

    template<class V>
    void Fields(V& v) {
        v("Wisper", Wisper);
    }
};

} // namespace ClientLogic
