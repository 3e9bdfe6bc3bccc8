#pragma once

#include "logic/config/ConfigFwd.h"
#include "logic/records/items/ItemBox.h"

namespace ClientLogic {

/// One fashion: as the player owns it, or as the configuration offers it. The look-ups in the configuration row answer
/// for the latter only; elsewhere they give -1, 255, no text or no list.
class FashionInfo : public Record<FashionInfo> {
public:
    static constexpr int32_t FASHION_EFFECT_MAX = 3;

    int32_t FashionID = INVALID_ID;
    uint32_t Timeout = INVALID_ID;
    uint8_t UseEffectIndex = INVALID_ID;
    CustomBitArray<FASHION_EFFECT_MAX> EffectFlag; // the unlocked effects
    uint8_t Star = 0;
    int32_t Exp = 0;

    FashionInfo() = default;
    explicit FashionInfo(RowPtr config) : m_config(std::move(config)) {}

    bool IsValid() const { return FashionID != INVALID_ID; }
    bool Equals(const FashionInfo& other) const { return FashionID == other.FashionID; }
    std::string ToString() const;

    int32_t GetFashionID() const { return GetInt("FashionID"); }
    int32_t GetIcon() const { return GetInt("Icon"); }
    int32_t GetTimeout() const { return GetInt("Timeout"); }
    int32_t GetIntensifyID() const { return GetInt("IntensifyID"); }
    int32_t GetEquipID() const { return GetInt("EquipID"); }
    int32_t GetWeaponID1() const { return GetInt("WeaponID1"); }
    int32_t GetWeaponID2() const { return GetInt("WeaponID2"); }
    int32_t GetEffectID1() const { return GetInt("EffectID1"); }
    int32_t GetEffectID2() const { return GetInt("EffectID2"); }
    int32_t GetEffectID3() const { return GetInt("EffectID3"); }
    std::string_view GetDescription() const;
    uint8_t GetRoleType() const;
    DBCList GetPropSet() const;
    DBCList GetLcokConditionSet() const;
    /// The number of levels that this fashion can reach.
    int32_t GetMaxLevel() const;

    template<class V>
    void Fields(V& v) {
        v("FashionID", FashionID);
        v("Timeout", Timeout);
        v("UseEffectIndex", UseEffectIndex);
        v("EffectFlag", EffectFlag);
        v("Star", Star);
        v("Exp", Exp);
    }

private:
    int32_t GetInt(const char* column) const;

    RowPtr m_config;
};

/// The fashions that the player owns, and the one in use of each type.
class DFashionBox : public Record<DFashionBox> {
public:
    CustomArray<FashionInfo, 200, uint16_t> FashionList;
    CArray<int32_t, 2> UseFashionList{INVALID_ID};

    /// An invalid one when the player doesn't own it.
    const FashionInfo& FindFashionInfo(int32_t fashion_id) const;
    /// The player's fashion, to be changed, or null.
    FashionInfo* GetOwned(int32_t fashion_id);
    int32_t AddFashionInfo(const FashionInfo& src) { return FashionList.Add(src); }
    void RemoveFashionInfo(int32_t fashion_id);

    template<class V>
    void Fields(V& v) {
        v("FashionList", FashionList);
        v("UseFashionList", UseFashionList);
    }
};

/// A fashion as others see it.
class ClientFashionInfo : public Record<ClientFashionInfo> {
public:
    int32_t FashionID = INVALID_ID;
    uint8_t UseEffectIndex = INVALID_ID;

    friend bool operator==(const ClientFashionInfo& a, const ClientFashionInfo& b) {
        return a.FashionID == b.FashionID && a.UseEffectIndex == b.UseEffectIndex;
    }

    template<class V>
    void Fields(V& v) {
        v("FashionID", FashionID);
        v("UseEffectIndex", UseEffectIndex);
    }
};
class ClientFashionInfoList : public Record<ClientFashionInfoList> {
public:
    CArrayEx<ClientFashionInfo, 2> FashionList;

    friend bool operator==(const ClientFashionInfoList& a, const ClientFashionInfoList& b) {
        return std::equal(a.FashionList.begin(), a.FashionList.end(), b.FashionList.begin());
    }

    template<class V>
    void Fields(V& v) {
        v("FashionList", FashionList);
    }
};

/// What shows of one piece of equipment: the item id, and in the upper four bits how far it evolved. Only pieces that
/// are there travel.
class EquipModel : public Record<EquipModel> {
public:
    CustomBitArray<1> UpdateFlag;
    uint32_t Info = INVALID_ID;

    bool IsValid() const { return Info != INVALID_ID; }
    uint32_t GetItemID() const { return IsValid() ? Info & ItemBits : Info; }
    uint8_t GetEvovle() const { return IsValid() ? Info >> 28 : 255; }
    void SetItemID(uint32_t item_id) { Info = item_id + (Info & ~ItemBits); }
    void SetEvolve(uint8_t evolve) { Info = (Info & ItemBits) | uint32_t{evolve} << 28; }
    /// An invalid item changes nothing.
    void Init(const DItem& item);
    /// Flags the entry when it differs from an empty one, or from the given one.
    void CreateUpdateFlag() { CreateUpdateFlag(EquipModel()); }
    void CreateUpdateFlag(const EquipModel& _default) { UpdateFlag.Set(0, Info != _default.Info); }
    friend bool operator==(const EquipModel& a, const EquipModel& b) {
        return a.Info == b.Info && a.UpdateFlag == b.UpdateFlag;
    }

    // The flag is brought up to date before it travels.
    uint32_t GetPacketSize() const { return Flagged().Record::GetPacketSize(); }
    void Write(PacketStream& stream) const { Flagged().Record::Write(stream); }

    template<class V>
    void Fields(V& v) {
        v("UpdateFlag", UpdateFlag);
        v("Info", Info, OnBit(UpdateFlag, 0));
    }

private:
    static constexpr uint32_t ItemBits = 0x0FFFFFFF;
    EquipModel Flagged() const {
        EquipModel model = *this;
        model.CreateUpdateFlag();
        return model;
    }
};
/// What shows of a character's equipment, slot by slot.
class EquipModelList : public Record<EquipModelList> {
public:
    CustomArray<EquipModel, PLAYER_ALL_EQUIP_SLOT_NUM> Model;

    /// Empty slots leave their entries as they are.
    void Init(const PlayerEquipBoxAll& eqbox);
    /// A list for whoever needs one for a moment.
    static EquipModelList& GetStaticEquipModelList();
    friend bool operator==(const EquipModelList& a, const EquipModelList& b);

    template<class V>
    void Fields(V& v) {
        v("Model", Model, Uncounted());
    }
};

} // namespace ClientLogic
