#pragma once

#include "logic/config/ConfigTable.h"
#include "logic/records/items/ItemRecords.h"

namespace ClientLogic::ObjClient {

/// An item together with its row in the configuration and the rule that the row names. It reads the item where that
/// lies, so it is made for the moment. While one of the three is missing the view is invalid: then its numbers are the
/// invalid ones of their types.
class ClientItem {
public:
    ClientItem() = default;
    explicit ClientItem(const DItem* ditem) { Init(ditem); }
    /// Answers whether the view is valid now.
    bool Init(const DItem* ditem);
    bool IsValid() const { return m_Rule != nullptr; }

    uint64_t GetItemGUID() const { return IsValid() ? m_DItem->ItemGUID : uint64_t{INVALID_ID}; }
    uint32_t GetItemID() const { return IsValid() ? m_DItem->ItemID : uint32_t{INVALID_ID}; }
    int32_t GetStackNum() const { return IsValid() ? m_DItem->StackCount : 0; }
    int32_t GetMaxStackNum() const { return GetInt("MaxStackNum", 0); }
    /// 0 is equipment.
    uint8_t GetType() const { return GetByte("Type"); }
    uint8_t GetSubType1() const { return GetByte("SubType1"); }
    uint8_t GetSubType2() const { return GetByte("SubType2"); }
    uint8_t GetRole() const { return GetByte("Role"); }
    uint8_t GetLevel() const { return GetByte("Level"); }
    uint8_t GetQuality() const { return GetByte("Quality"); }
    /// A PLAYER_EQUIP_SLOT; 0 for an invalid view.
    uint8_t GetEquipSlot() const { return IsValid() ? GetByte("EquipSlot") : 0; }
    int32_t GetNeedLevel() const { return GetInt("NeedLevel", -1); }
    int32_t GetNeedSituation() const { return GetInt("NeedSituation", -1); }
    bool IsCheckRule(Common::ConfigBase::Column key) const { return IsValid() && m_Rule->GetBool(key, false); }
    bool IsStack() const { return IsCheckRule("CanStack"); }

    // These need a row only.
    DBCList GetItemProperty() const { return GetList("ItemProperty"); }
    DBCList GetRoleItemProperty() const { return GetList("RoleItemProperty"); }
    // These need an item only; without one NullReference.
    const EquipCommonProp& GetItemCommonProp() const { return base::Deref(m_DItem).CommonProp; }
    const EquipExtProp& GetItemExtProp() const { return base::Deref(m_DItem).ExtProp; }

    /// The type must be equal, whatever it is. Of the others 255, or -1 for the required level, stands for any; the
    /// item has to require at least req_lv.
    bool IsMatchItem(uint8_t item_type, uint8_t sub_type1 = 255, uint8_t sub_type2 = 255, uint8_t quality = 255,
                     uint8_t role = 255, int32_t req_lv = -1, uint8_t it_lv = 255) const;

    /// The fighting power that the item gives to a role. Its star level counts only when asked for.
    int32_t GetFighting(int32_t rote_type, bool is_use_equip_lv) const {
        return GetFighting_BaseProp(rote_type, is_use_equip_lv) + GetFighting_ExtProp();
    }
    int32_t GetFighting_BaseProp(int32_t rote_type, bool is_use_equip_lv) const;
    int32_t GetFighting_ExtProp() const;

    /// The type of the box that holds such items; 255 when there is none.
    static uint8_t GetDefaultBoxType(uint32_t item_id);

private:
    uint8_t GetByte(const char* column) const { return IsValid() ? m_Config->GetByte(column, 255) : 255; }
    int32_t GetInt(const char* column, int32_t none) const { return IsValid() ? m_Config->GetInt(column, none) : none; }
    DBCList GetList(const char* column) const { return m_Config ? m_Config->GetDBCList(column) : DBCList(); }
    int32_t StarPercent() const;

    const DItem* m_DItem = nullptr;
    RowPtr m_Config;
    RowPtr m_Rule;
};

} // namespace ClientLogic::ObjClient
