#pragma once

#include "logic/records/items/ItemRecords.h"
#include "logic/support/SafeID.h"

namespace ClientLogic {

/// What a box holds, as positions name it. Some of these are no boxes: their items lie with other modules.
struct ItemBoxType {
    enum : uint8_t {
        Equip = 1,
        Bag = 2,
        OtherEquip = 3, // of the player who was looked at last
        ChatLinks = 4,
        RuneBag = 6,
        RuneMine = 10,
        Chests = 11,
        SpiritBag = 12, // to 15, one for each spirit
        Horse = 16,
        Horse2 = 17, // moves know it, but there is no such box
        Quest = 18,
        Mail = 19,
        Notice = 100, // to 249, by the type of the notice; all of them name the same box
        End = 251
    };
};

/// Names one slot of one item box. A new position is all zero and a clean one invalid; neither names a slot.
class BOX_POS : public Record<BOX_POS> {
public:
    uint32_t BoxIndex = 0;
    uint8_t BoxType = 0;

    BOX_POS() = default;
    BOX_POS(uint8_t type, uint32_t idx) : BoxIndex(idx), BoxType(type) {}
    /// Whether it may name a slot: there may still be no such box, or a smaller one.
    bool IsValid() const { return BoxType >= 1 && BoxType < ItemBoxType::End && BoxIndex != INVALID_ID; }
    friend bool operator==(const BOX_POS& a, const BOX_POS& b) {
        return a.BoxIndex == b.BoxIndex && a.BoxType == b.BoxType;
    }
    bool Equals(const BOX_POS& other) const { return *this == other; }
    bool IsHole() const { return *this == BOX_POS(); }

    // It travels as a structure of 8 bytes, the last three unused.
    static uint32_t GetPacketSize() { return 8; }
    void Read(PacketStream& stream);
    void Write(PacketStream& stream) const;

    template<class V>
    void Fields(V& v) {
        v("BoxIndex", BoxIndex, base::ResetTo(INVALID_ID));
        v("BoxType", BoxType, base::ResetTo(INVALID_ID));
    }
};

/// Slots with their items.
using ItemSlotList = std::vector<CPair<uint32_t, const DItem*>>;

/// A fixed number of slots. Each has a place for one item, and numbers of its own that stay when items come and go:
/// until when it may be used, and how far it was enhanced. In a clean box no slot may be used.
///
/// Items are copied in, and a slot's item stays where it is as long as the box lives.
class DItemBox {
public:
    explicit DItemBox(int32_t max_num);

    int32_t GetMaxNum() const { return m_Item.GetMaxNum(); }
    /// The item of a slot, valid or not; null outside the box.
    DItem* Get(uint32_t pos) { return Has(pos) ? &m_Item[pos] : nullptr; }
    const DItem* Get(uint32_t pos) const { return Has(pos) ? &m_Item[pos] : nullptr; }
    /// Outside the box it is an empty item that the box does not keep.
    DItem& GetRef(uint32_t pos) { return m_Item[pos]; }

    /// Only into a slot that is empty and may be used now.
    void Add(const DItem& item, uint32_t pos);
    /// Into the first such slot, whose index it answers; else the invalid id.
    uint32_t Add(const DItem& item);
    /// With a GUID, only if the slot holds that item.
    bool Remove(uint32_t idx, uint64_t item_guid);
    bool Update(uint32_t idx, const DItem& item);

    bool IsValidIdx(uint32_t box_idx, uint32_t new_time) const {
        return Has(box_idx) && m_ValidTime[box_idx] >= new_time;
    }
    uint16_t GetValidNum() const;
    /// Slots that may be used now and are empty.
    int32_t GetIdleNum() const;
    /// Slots that may be used now.
    int32_t GetSlotNum() const;

    int32_t GetExp(uint32_t box_idx) const { return m_Exp[box_idx]; }
    uint16_t GetLevel(uint32_t box_idx) const { return m_Level[box_idx]; }
    uint16_t GetStar(uint32_t box_idx) const { return m_Star[box_idx]; }
    uint16_t GetStage(uint32_t box_idx) const { return m_Stage[box_idx]; }
    void SetValidTime(uint32_t box_idx, uint32_t time) { m_ValidTime[box_idx] = time; }
    void SetExp(uint32_t box_idx, int32_t exp) { m_Exp[box_idx] = exp; }
    void SetLevel(uint32_t box_idx, uint16_t level) { m_Level[box_idx] = level; }
    void SetStar(uint32_t box_idx, uint16_t star) { m_Star[box_idx] = star; }
    void SetStage(uint32_t box_idx, uint16_t stage) { m_Stage[box_idx] = stage; }
    /// Stage and star in one number, of which the system uses 8 bits.
    uint16_t GetMixStar(uint32_t box_idx) const {
        return static_cast<uint8_t>(GetStage(box_idx) * 5 + GetStar(box_idx));
    }

    /// Appends the slots that hold an item of this id.
    void FindGroup(uint32_t item_id, ItemSlotList& output) const;
    /// Over all stacks.
    int32_t GetItemCount(uint32_t item_id) const;

    void CleanUp();
    /// As many slots as both have.
    void CopyFrom(const DItemBox& src);
    uint32_t GetPacketSize() const;
    /// Slots without an item stay as they are: boxes are cleaned before they are read.
    void Read(PacketStream& stream);
    void Write(PacketStream& stream) const;

private:
    bool Has(uint32_t pos) const { return pos < static_cast<uint32_t>(GetMaxNum()); }
    /// Shows the lists of the slots' numbers, in the order in which they travel.
    template<class Visit>
    static void EachNumberList(Visit visit);

    CustomArray<DItem> m_Item; // made as far as slots were reached; its count is not used
    CArray<uint32_t> m_ValidTime;
    CArray<int32_t> m_Exp;
    CArray<uint16_t> m_Level, m_Star, m_Stage;
};

/// Slots of the equipment box.
enum PLAYER_EQUIP_SLOT : int32_t {
    PLAYER_EQUIP_INVALID = -1,
    PLAYER_EQUIP_WEAPON1 = 0,
    PLAYER_EQUIP_WEAPON2,
    PLAYER_EQUIP_WEAPON3,
    PLAYER_EQUIP_HEAD,
    PLAYER_EQUIP_CHEST,
    PLAYER_EQUIP_HAND,
    PLAYER_EQUIP_BOOT,
    PLAYER_EQUIP_BELT,
    PLAYER_EQUIP_RING,
    PLAYER_EQUIP_FU,
    PLAYER_EQUIP_END = 10,
    EQUIP_BOX_COUNT = PLAYER_EQUIP_END,

    PLAYER_EQUIP_FASHION_BEGIN = 10,
    PLAYER_EQUIP_FASHION_WEAPON1 = PLAYER_EQUIP_FASHION_BEGIN,
    PLAYER_EQUIP_FASHION_WEAPON2,
    PLAYER_EQUIP_FASHION_BODY,
    PLAYER_EQUIP_FASHION_END = 13,

    PLAYER_EQUIP_HORSE_BEGIN = 13,
    PLAYER_EQUIP_HORSE = PLAYER_EQUIP_HORSE_BEGIN,
    PLAYER_EQUIP_WING,
    PLAYER_EQUIP_SOUL,
    PLAYER_EQUIP_HOLY,
    PLAYER_EQUIP_BABY,
    PLAYER_EQUIP_RESERVE_1,
    PLAYER_EQUIP_HORSE_END = 19,

    PLAYER_EQUIP_HORSE_INVALID = 20,
    PLAYER_EQUIP_HORSE_EQUIP_BEGIN = PLAYER_EQUIP_HORSE_INVALID,
    PLAYER_EQUIP_HORSE_WEAPON1,
    PLAYER_EQUIP_HORSE_WEAPON2,
    PLAYER_EQUIP_HORSE_WEAPON3,
    PLAYER_EQUIP_HORSE_HEAD,
    PLAYER_EQUIP_HORSE_CHEST,
    PLAYER_EQUIP_HORSE_HAND,
    PLAYER_EQUIP_HORSE_BOOT,
    PLAYER_EQUIP_HORSE_BELT,
    PLAYER_EQUIP_HORSE_RING,
    PLAYER_EQUIP_HORSE_FU,
    PLAYER_EQUIP_HORSE_EQUIP_END = 31,

    PLAYER_EQUIP_WING_INVALID = 31,
    PLAYER_EQUIP_WING_EQUIP_BEGIN = PLAYER_EQUIP_WING_INVALID,
    PLAYER_EQUIP_WING_WEAPON1,
    PLAYER_EQUIP_WING_WEAPON2,
    PLAYER_EQUIP_WING_WEAPON3,
    PLAYER_EQUIP_WING_HEAD,
    PLAYER_EQUIP_WING_CHEST,
    PLAYER_EQUIP_WING_HAND,
    PLAYER_EQUIP_WING_BOOT,
    PLAYER_EQUIP_WING_BELT,
    PLAYER_EQUIP_WING_RING,
    PLAYER_EQUIP_WING_FU,
    PLAYER_EQUIP_WING_EQUIP_END = 42,

    PLAYER_EQUIP_HORSE_BEGIN2 = 45,
    PLAYER_EQUIP_BAG = PLAYER_EQUIP_HORSE_BEGIN2,
    PLAYER_EQUIP_HORSE_END2 = 55,
    PLAYER_ALL_EQUIP_SLOT_NUM = PLAYER_EQUIP_HORSE_END2,
};

/// What a player wears. The first ten slots, weapons and armour, have further properties.
class PlayerEquipBoxAll : public Record<PlayerEquipBoxAll> {
public:
    CustomArray<EquipExtProp, EQUIP_BOX_COUNT> ExtPropList;
    DItemBox EquipBoxInfo{PLAYER_ALL_EQUIP_SLOT_NUM};
    CArray<uint32_t, EQUIP_BOX_COUNT> RandCountList;

    static bool IsValid() { return true; }
    /// Null for the other slots.
    EquipExtProp* GetExtProp(int32_t idx) { return idx >= 0 && idx < EQUIP_BOX_COUNT ? &ExtPropList[idx] : nullptr; }

    template<class V>
    void Fields(V& v) {
        v("ExtPropList", ExtPropList, Uncounted());
        v("EquipBoxInfo", EquipBoxInfo);
        v("RandCountList", RandCountList);
    }
};

} // namespace ClientLogic
