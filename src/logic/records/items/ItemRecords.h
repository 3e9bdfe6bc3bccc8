#pragma once

#include "logic/wire/Record.h"

namespace ClientLogic {

/// The kinds of lock on an item, 0 to 17. Number 16 ends by itself.
class ItemLocker : public Record<ItemLocker> {
public:
    CustomBitArray<18> LockFlag;
    CArray<uint32_t, 1> LockTimeout{INVALID_ID};

    /// Without a time, the timed lock counts only if it ends in a far future.
    bool IsLock(int32_t idx, int32_t nowtime = 0x7FFFFFFF) const {
        return LockFlag[idx] && (idx != 16 || LockTimeout[0] >= static_cast<uint32_t>(nowtime));
    }
    bool Compare(const ItemLocker& src) const {
        return LockFlag.Compare(src.LockFlag) && LockTimeout.Compare(src.LockTimeout);
    }

    template<class V>
    void Fields(V& v) {
        v("LockFlag", LockFlag);
        v("LockTimeout", LockTimeout);
    }
};

/// Up to N properties, position by position.
template<class Self, int N, class Value>
class EquipProp : public Record<Self> {
public:
    CArray<uint8_t, N> IDList{INVALID_ID};
    CArray<int32_t, N> ValList;
    CArray<uint8_t, N> PercentList; // 1: the value is a percentage

    void SetPropertyValue(int32_t index, uint8_t pid, Value val, uint8_t is_percent) {
        IDList[index] = pid;
        ValList[index] = val;
        PercentList[index] = is_percent;
    }
    /// Up to the last position in use; those before it may be empty.
    uint8_t GetPropMaxNum() const {
        int32_t count = N;
        while (count > 0 && IDList[count - 1] == INVALID_ID) --count;
        return static_cast<uint8_t>(count);
    }

    template<class V>
    void Fields(V& v) {
        v("IDList", IDList);
        v("ValList", ValList);
        v("PercentList", PercentList);
    }
};
class EquipCommonProp : public EquipProp<EquipCommonProp, 5, uint16_t> {};
class EquipExtProp : public EquipProp<EquipExtProp, 8, int32_t> {};

class ItemOtherProp : public Record<ItemOtherProp> {
public:
    uint8_t FashionEvolve = 0;

    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("FashionEvolve", FashionEvolve);
    }
};

/// Passive skills.
class EquipSkill : public Record<EquipSkill> {
public:
    CArray<uint32_t, 2> SkillList{INVALID_ID};

    bool HaveSkill() const { return GetFirstValidSkill() != INVALID_ID; }
    uint32_t GetFirstValidSkill() const { return SkillList[0] != INVALID_ID ? SkillList[0] : SkillList[1]; }
    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("SkillList", SkillList);
    }
};

/// One item. It exists while its GUID is valid, whatever else the record holds.
class DItem : public Record<DItem> {
public:
    uint64_t ItemGUID = INVALID_ID;
    uint32_t ItemID = INVALID_ID;
    uint16_t StackCount = 0;
    uint32_t LifeTime = INVALID_ID;
    ItemLocker Locker;
    uint32_t StarExp = 0;
    uint8_t StarLevel = 0;
    EquipCommonProp CommonProp;
    EquipExtProp ExtProp;
    ItemOtherProp OtherProp;
    EquipSkill Skills;

    bool IsValid() const { return ItemGUID != INVALID_ID; }
    /// Only stacks whose locks are equal may merge.
    bool IsEqual(const ItemLocker& src) const { return Locker.Compare(src); }

    template<class V>
    void Fields(V& v) {
        v("ItemGUID", ItemGUID);
        v("ItemID", ItemID);
        v("StackCount", StackCount);
        v("LifeTime", LifeTime);
        v("Locker", Locker);
        v("StarExp", StarExp);
        v("StarLevel", StarLevel);
        v("CommonProp", CommonProp);
        v("ExtProp", ExtProp);
        v("OtherProp", OtherProp);
        v("Skills", Skills);
    }
};

} // namespace ClientLogic
