/*
 * Declares the data exchanged when items are used or locked, equipment slots grow, and the side
 * boxes are loaded or changed. Each message lists its fields once in Fields, and the shared record
 * code takes size, reading and writing from that list and its order. Fashions and horses use one
 * class for request and result, where Opt selects the operation and so decides which of the other
 * fields count. List entries carry an IsValid of their own, keyed on the slot.
 */
#pragma once

#include "logic/records/items/HorseRecords.h"
#include "logic/records/items/RuneMineRecords.h"
#include "logic/records/player/Positions.h"

namespace ClientLogic {

// The use of items, the slots of the equipment box, and the boxes beside the bag: runes, fashions, horses, wings.

/// 612. Its size counts three bytes that don't travel.
class PDItemLockInfo : public Message<PDItemLockInfo> {
public:
    // Signed here but unsigned in PDUseItem; both take eight bytes, so convert before comparing
    // the two.
    int64_t ItemGUID = INVALID_ID;
    uint8_t LockType = INVALID_ID;
    uint32_t Time = INVALID_ID;
    bool IsLock = false;

    template<class V>
    void Fields(V& v) {
        v("ItemGUID", ItemGUID);
        v("LockType", LockType);
        v("Time", Time);
        // The fields count as 8 + 1 + 4 + 4 = 17 bytes while 14 travel, as IsLock goes out as one
        // byte. Without CountsAs(4) the size would come to 14.
        v("IsLock", IsLock, CountsAs(4));
    }
};

/// 617
class PDEquipSlotPropertyUpdate : public Message<PDEquipSlotPropertyUpdate> {
public:
    uint32_t SlotIndex = INVALID_ID;
    int32_t Val = 0; // experience

    template<class V>
    void Fields(V& v) {
        v("SlotIndex", SlotIndex);
        v("Val", Val);
    }
};

// A line of PDEquipSlotLevel, not a packet: its Record has no IPacket base.
class EquipSlotLevel_Info : public Record<EquipSlotLevel_Info> {
public:
    uint32_t SlotIndex = INVALID_ID;
    uint16_t Level = 0;

    // Looks at the slot alone, so level 0 is a valid entry.
    bool IsValid() const { return SlotIndex != INVALID_ID; }

    template<class V>
    void Fields(V& v) {
        v("SlotIndex", SlotIndex);
        v("Level", Level);
    }
};

/// 618
class PDEquipSlotLevel : public Message<PDEquipSlotLevel> {
public:
    CustomArray<EquipSlotLevel_Info, PLAYER_ALL_EQUIP_SLOT_NUM> SlotLevelList;

    template<class V>
    void Fields(V& v) {
        v("SlotLevelList", SlotLevelList);
    }
};

/// 619
class PDThroneSlotPropertyUpdate : public Message<PDThroneSlotPropertyUpdate> {
public:
    uint32_t SlotIndex = INVALID_ID;
    // One byte, where EquipSlotLevel_Info uses two, so the layouts can't stand in for each other.
    uint8_t Level = 0;
    int32_t Exp = 0;

    template<class V>
    void Fields(V& v) {
        v("SlotIndex", SlotIndex);
        v("Level", Level);
        v("Exp", Exp);
    }
};

class EquipBoxStar_Info : public Record<EquipBoxStar_Info> {
public:
    uint32_t SlotIndex = INVALID_ID;
    uint16_t Star = 0;
    uint16_t Stage = 0;
    int32_t Exp = 0;

    // Star, Stage and Exp may all be 0 in a valid entry; the slot decides.
    bool IsValid() const { return SlotIndex != INVALID_ID; }

    template<class V>
    void Fields(V& v) {
        v("SlotIndex", SlotIndex);
        v("Star", Star);
        v("Stage", Stage);
        v("Exp", Exp);
    }
};

/// 620
class PDEquipBoxStar : public Message<PDEquipBoxStar> {
public:
    CustomArray<EquipBoxStar_Info, PLAYER_ALL_EQUIP_SLOT_NUM> BoxStarList;

    template<class V>
    void Fields(V& v) {
        v("BoxStarList", BoxStarList);
    }
};

/// 688
class PDUseItem : public Message<PDUseItem> {
public:
    uint64_t ItemGUID = INVALID_ID;
    BOX_POS ItemPos{INVALID_ID, INVALID_ID};
    uint32_t Target = INVALID_ID;
    POS TargetPos;
    float TargetDir = 0;
    uint8_t UseIndex = INVALID_ID;
    uint8_t UseNum = INVALID_ID;
    int32_t UseArg = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("ItemGUID", ItemGUID);
        v("ItemPos", ItemPos);
        v("Target", Target);
        v("TargetPos", TargetPos);
        v("TargetDir", TargetDir);
        v("UseIndex", UseIndex);
        v("UseNum", UseNum);
        v("UseArg", UseArg);
    }
};

/// 701
class PDGetRuneBagResult : public Message<PDGetRuneBagResult> {
public:
    DItemBox RuneBag{50};
    bool IsSort = false;

    template<class V>
    void Fields(V& v) {
        v("RuneBag", RuneBag);
        v("IsSort", IsSort);
    }
};

/// 702
class PDGetFashionBoxResult : public Message<PDGetFashionBoxResult> {
public:
    DItemBox FashionBox0{50};
    DItemBox FashionBox1{50};
    DItemBox FashionBox2{50};

    template<class V>
    void Fields(V& v) {
        v("FashionBox0", FashionBox0);
        v("FashionBox1", FashionBox1);
        v("FashionBox2", FashionBox2);
    }
};

/// 703
class PDItemFashion : public Message<PDItemFashion> {
public:
    // The numbers travel in Opt, so a new operation needs a new number and the present ones must
    // stay.
    enum Operation : uint8_t {
        Use = 0,
        Unuse = 1,
        Added = 2, // until Timeout; the server alone says this and the next
        Removed = 3,
        UnlockEffect = 4, // this and the following: Param
        UseEffect = 5,
        UnuseEffect = 6,
    };
    // A plain uint8_t, not an Operation, so a received value above 6 stays as it is and needs a
    // default case.
    uint8_t Opt = INVALID_ID;
    int32_t FashionID = INVALID_ID;
    int32_t Timeout = INVALID_ID;
    uint8_t Level = INVALID_ID;
    int32_t Param = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        // All five fields travel whatever Opt says; those it doesn't use hold just what the sender
        // left there.
        v("Opt", Opt);
        v("FashionID", FashionID);
        v("Timeout", Timeout);
        v("Level", Level);
        v("Param", Param);
    }
};
// Adds no fields, so a change to PDItemFashion alters request and result alike. The separate type
// lets it be registered as its own message.
class PDItemFashionResult : public PDItemFashion {}; // 704

/// 706
class PDGetHorseBoxResult : public Message<PDGetHorseBoxResult> {
public:
    DItemBox HorseBox0{100};
    // A uint8_t here and in the wing box, but a bool in the rune bag.
    uint8_t IsSort = 0;

    template<class V>
    void Fields(V& v) {
        v("HorseBox0", HorseBox0);
        v("IsSort", IsSort);
    }
};

/// 707
class PDGetWingBoxResult : public Message<PDGetWingBoxResult> {
public:
    DItemBox WingBox0{50};
    uint8_t IsSort = 0;

    template<class V>
    void Fields(V& v) {
        v("WingBox0", WingBox0);
        v("IsSort", IsSort);
    }
};

/// 708. Results change a horse, the type of horses in HorseType, or a fashion; the new value is Param.
class PDItemHorse : public Message<PDItemHorse> {
public:
    // The number 2 is unused by this enum; keep the gap, since the values go over the wire.
    enum Operation : uint8_t {
        Transfer = 0, // the horse lends its type its looks
        UnTransfer = 1,
        Unuse = 3,
        Added = 4, // until Timeout
        Removed = 5,
        TypeStar = 6,
        TypeHorse = 7,
        TypeBless = 8,
        TypeExp = 9,
        HorseExp = 10,
        HorseStar = 11,
        // With Opt 12, HorseID 7 and Param 3, fashion 7 now has star 3.
        FashionStar = 12, // HorseID is the fashion
        FashionExp = 13,
        SlotUsed = 14,
        TotalTime = 15,
    };
    uint8_t Opt = INVALID_ID;
    int32_t HorseID = INVALID_ID;
    int32_t Timeout = INVALID_ID;
    uint8_t HorseType = INVALID_ID;
    int32_t Param = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("Opt", Opt);
        v("HorseID", HorseID);
        v("Timeout", Timeout);
        v("HorseType", HorseType);
        v("Param", Param);
    }
};
// As with fashions, request and result share one layout.
class PDItemHorseResult : public PDItemHorse {}; // 709

/// 710
class PDHorseBoxResult : public Message<PDHorseBoxResult> {
public:
    // Holds a DHorseBox, whereas PDGetHorseBoxResult holds a DItemBox; the two can't be swapped.
    DHorseBox HorseBox;

    template<class V>
    void Fields(V& v) {
        v("HorseBox", HorseBox);
    }
};

/// 725
class PDRuneMineOpt : public Message<PDRuneMineOpt> {
public:
    uint8_t BoxType = INVALID_ID; // the operation, 1 to 4; 1 asks for the mine
    // Its meaning depends on the operation in BoxType.
    int32_t OptArg = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("BoxType", BoxType);
        v("OptArg", OptArg);
    }
};

/// 726
class PDGetRuneMineBoxResult : public Message<PDGetRuneMineBoxResult> {
public:
    DPlayerRuneMineBox RuneMineBox;

    template<class V>
    void Fields(V& v) {
        v("RuneMineBox", RuneMineBox);
    }
};

} // namespace ClientLogic
