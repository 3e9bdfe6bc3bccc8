#include "api/items/ItemInterface.h"
#include "base/Statics.h"
#include "logic/records/player/GameProperties.h"

// The lists of properties that the screens show for items and equipment slots.

namespace LuaInterfaces::Facade {

void PropertyList::Merge(int32_t id, int32_t value) {
    const auto found = std::ranges::find(entries_, id, &std::pair<int32_t, int32_t>::first);
    if (found != entries_.end())
        found->second += value;
    else if (value > 0)
        Add(id, value);
}

void PropertyList::Output(LuaTable& table) const {
    PushTables(table, entries_, [](const auto& property, LuaTable& entry) {
        PushValues(entry, std::array{property.first, property.second, 0});
    });
}

int32_t PropertyList::Fighting() const {
    LogicClientConfig::Map<int32_t, int32_t> sum;
    for (const auto& [id, value] : entries_) sum[id] += value;
    return Config().PropListFighting(sum);
}

PropertyList& PropertyList::Merged() {
    static base::StaticSlot<PropertyList, base::ResetStage::Scripts> list;
    return list.Get();
}
PropertyList& PropertyList::Raw() {
    static base::StaticSlot<PropertyList, base::ResetStage::Scripts> list;
    return list.Get();
}

void MergeSlotProps(PropertyList& list, const DBCList& props, int32_t times) {
    for (const DBCKeyValue& prop : props)
        if (prop.KeyInt == LogicPlayer().GetRole()) list.Merge(prop.IntValue, times * prop.GetArg(0, 0));
}

namespace {

/// Begins one of the two lists anew, and takes properties in the way of that list.
class Gathering {
public:
    enum Kind { Merging, Raw };
    explicit Gathering(Kind kind)
        : kind_(kind), list_((kind == Merging ? PropertyList::Merged() : PropertyList::Raw()).Cleared()) {}

    Gathering& Take(int32_t id, int32_t value) {
        kind_ == Merging ? list_.Merge(id, value) : list_.Add(id, value);
        return *this;
    }
    template<class Props>
    Gathering& TakeRolled(const Props& props) {
        for (int32_t i = 0; i < props.GetPropMaxNum(); ++i) Take(props.IDList[i], props.ValList[i]);
        return *this;
    }
    Gathering& TakeConfigured(const RowData& item) {
        for (const DBCKeyValue& prop : item.GetDBCList("ItemProperty")) Take(prop.KeyInt, prop.IntValue);
        for (const DBCKeyValue& prop : item.GetDBCList("RoleItemProperty"))
            if (prop.KeyInt == LogicPlayer().GetRole()) Take(prop.IntValue, prop.GetArg(0, 0));
        return *this;
    }
    void Output(LuaTable& table) const { list_.Output(table); }

private:
    Kind kind_;
    PropertyList& list_;
};

void GetConfiguredProp(int32_t item_id, LuaTable& table) {
    if (const RowPtr row = Config().GetItemConfig(static_cast<uint32_t>(item_id)))
        Gathering(Gathering::Merging).TakeConfigured(*row).Output(table);
}

template<Gathering::Kind Kind>
void GetBaseProp(int32_t box_type, int32_t box_index, LuaTable& table, Param1 param1) {
    const DItem* item = ItemAt(box_type, box_index, param1);
    if (!item) return;
    Gathering list(Kind);
    list.TakeRolled(item->CommonProp);
    if (const RowPtr row = Config().GetItemConfig(item->ItemID)) list.TakeConfigured(*row).Output(table);
}

template<auto Props>
void GetRolledProp(int32_t box_type, int32_t box_index, LuaTable& table, Param1 param1) {
    if (const DItem* item = ItemAt(box_type, box_index, param1))
        Gathering(Gathering::Raw).TakeRolled(item->*Props).Output(table);
}

void GetItemLockerProp(int32_t box_type, int32_t box_index, LuaTable& table, Param1 param1) {
    const DItem* item = ItemAt(box_type, box_index, param1);
    if (!item) return;
    Gathering list(Gathering::Raw);
    for (int32_t lock = 0; lock < item->Locker.LockFlag.GetMaxNum(); ++lock) list.Take(lock, item->Locker.IsLock(lock));
    list.Output(table);
}

const EquipExtProp* SlotExtProp(uint32_t box_idx) {
    return Items().GetPlayerEquipBox().GetExtProp(static_cast<int32_t>(box_idx));
}

void GetSlotProp(const char* column, int32_t box_idx, int32_t times, LuaTable& table) {
    const RowPtr row = times >= 0 ? Config().GetRow("EquipSlot", box_idx) : nullptr;
    const DBCList props = row ? row->GetDBCList(column) : DBCList();
    if (!props) return;
    MergeSlotProps(PropertyList::Merged().Cleared(), props, times);
    PropertyList::Merged().Output(table);
}

/// The name of each rolled property, and "%" or nothing.
void GetItemPropIDLst(int32_t box_type, int32_t item_id, LuaTable& table) {
    if (item_id < 0 || !Items().GetItemBox(box_type)) return;
    const DItem* item = Items().GetItemFirst(static_cast<uint8_t>(box_type), static_cast<uint32_t>(item_id));
    if (!item) return;
    const EquipCommonProp& props = item->CommonProp;
    for (int32_t i = 0; i < props.GetPropMaxNum() && props.IDList[i] != INVALID_ID; ++i) {
        const auto* info = GamePropertyHelper::GetBasePropertyInfoByInt(props.IDList[i]);
        if (!info) return;
        table.Push(2 * i + 1, info->Name);
        table.Push(2 * i + 2, props.PercentList[i] + static_cast<uint16_t>(props.ValList[i]) > 0 ? "%" : "");
    }
}

} // namespace

void BindItemProperties(script::Module& facade) {
    facade.Function("GetItemBaseProp", &GetConfiguredProp, &GetBaseProp<Gathering::Merging>)
        .Function("GetRawItemBaseProp", &GetBaseProp<Gathering::Raw>)
        .Function("GetItemCommonProp", &GetRolledProp<&DItem::CommonProp>)
        .Function("GetItemBaseExtProp", &GetRolledProp<&DItem::ExtProp>)
        .Function("GetItemLockerProp", &GetItemLockerProp)
        .Function("GetOtherProp",
                  [](int32_t box_type, int32_t box_index, Param1 param1) {
                      const DItem* item = ItemAt(box_type, box_index, param1);
                      return item ? item->OtherProp.FashionEvolve : 0;
                  })
        .Function("GetItemPropIDLst", &GetItemPropIDLst)
        .Function("OutputTmpProp", [](LuaTable& table) { PropertyList::Merged().Output(table); })
        .Function("OutputBaseTmpProp", [](LuaTable& table) { PropertyList::Raw().Output(table); });

    facade
        .Function("GetItemExtProp",
                  [](uint8_t /*box_type*/, uint32_t box_idx, LuaTable& table) {
                      if (const auto* props = SlotExtProp(box_idx))
                          Gathering(Gathering::Merging).TakeRolled(*props).Output(table);
                  })
        .Function("GetItemExtPropSize",
                  [](uint8_t /*box_type*/, uint32_t box_idx) {
                      const auto* props = SlotExtProp(box_idx);
                      return props ? props->GetPropMaxNum() : 0;
                  })
        .Function("GetBoxLevelProp",
                  [](int32_t box_type, int32_t box_idx, LuaTable& table) {
                      if (const DItemBox* box = Items().GetItemBox(box_type))
                          GetSlotProp("LevelupProp", box_idx, box->GetLevel(static_cast<uint32_t>(box_idx)) + 1, table);
                  })
        .Function("GetBoxStarProp",
                  [](int32_t box_type, int32_t box_idx, LuaTable& table) {
                      if (const DItemBox* box = Items().GetItemBox(box_type))
                          GetSlotProp("RefineProp", box_idx, box->GetMixStar(static_cast<uint32_t>(box_idx)), table);
                  })
        .Function("GetBoxLevelPropByLevel", [](int32_t box_idx, int32_t level,
                                               LuaTable& table) { GetSlotProp("LevelupProp", box_idx, level, table); })
        .Function("GetBoxStarPropByMixStar", [](int32_t box_idx, int32_t mix_star, LuaTable& table) {
            GetSlotProp("RefineProp", box_idx, mix_star, table);
        });
}

} // namespace LuaInterfaces::Facade
