/*
 * Records the player's wispers and the pieces of them. PlayerDBWisper keeps the two kinds in
 * separate lists, and no field here links a piece to its wisper, so that relation has to come from
 * elsewhere. Ids serve as keys in both lists.
 */
#pragma once

#include "logic/wire/Record.h"

namespace ClientLogic {

/// A part of a wisper, earned by itself.
class WisperPiece : public Record<WisperPiece> {
public:
    uint16_t PieceID = INVALID_ID;
    uint8_t IsActive = INVALID_ID;
    uint8_t State = INVALID_ID; // 2: finished
    CArray<int32_t, 5> FlagList;

    bool IsValid() const { return PieceID != INVALID_ID; }
    // Equal by id alone, so two states of the same piece match whatever State and FlagList hold.
    bool Equals(const WisperPiece& other) const { return PieceID == other.PieceID; }

    template<class V>
    void Fields(V& v) {
        v("PieceID", PieceID);
        v("IsActive", IsActive);
        v("State", State);
        v("FlagList", FlagList);
    }
};

class WisperInfo : public Record<WisperInfo> {
public:
    uint16_t WisperID = INVALID_ID;
    uint8_t IsActive = INVALID_ID;

    bool IsValid() const { return WisperID != INVALID_ID; }
    bool Equals(const WisperInfo& other) const { return WisperID == other.WisperID; }

    template<class V>
    void Fields(V& v) {
        v("WisperID", WisperID);
        v("IsActive", IsActive);
    }
};

class PlayerDBWisper : public Record<PlayerDBWisper> {
public:
    CustomArray<WisperPiece, 100> PieceList;
    CustomArray<WisperInfo, 20> WisperList;

    // Having no pieces and no wispers is a proper state, so even a fresh box is valid.
    static bool IsValid() { return true; }
    // An invalid one when there is none.
    const WisperPiece& FindPiece(uint16_t piece_id) const;
    // Gives a reference, so test the result with its IsValid; there is no null to compare with.
    const WisperInfo& FindWisper(uint16_t wisper_id) const;

    template<class V>
    void Fields(V& v) {
        v("PieceList", PieceList);
        v("WisperList", WisperList);
    }
};

} // namespace ClientLogic
