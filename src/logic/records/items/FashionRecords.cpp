/*
 * Finds and empties the player's fashions by id, reads the columns of a fashion's configuration
 * row, and packs worn items into the numbers that others see. The row getters depend on the row
 * given to the constructor and fall back to a default without one. Equipment goes from the item
 * box through the list's Init to each entry's Init, which leaves an entry alone when its slot is
 * empty.
 */
#include "logic/records/items/FashionRecords.h"

#include "base/Format.h"
#include "base/Statics.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/records/RecordKey.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

std::string FashionInfo::ToString() const {
    return base::Format("fashion_id:{0} timeout:{1} UseEffectIndex:{2} Star:{3} Exp:{4} ", FashionID, Timeout,
                        UseEffectIndex, Star, Exp);
}

const FashionInfo& DFashionBox::FindFashionInfo(int32_t fashion_id) const {
    return FashionList.FindItem(KeyOf(&FashionInfo::FashionID, fashion_id));
}

FashionInfo* DFashionBox::GetOwned(int32_t fashion_id) {
    const int32_t index = FashionList.Find(KeyOf(&FashionInfo::FashionID, fashion_id));
    return index >= 0 ? &FashionList[index] : nullptr;
}

// The entry is cleaned where it stands, so the others keep their indexes. An id that isn't owned
// changes nothing.
void DFashionBox::RemoveFashionInfo(int32_t fashion_id) {
    if (FashionInfo* fashion = GetOwned(fashion_id)) fashion->CleanUp();
}

void EquipModel::Init(const DItem& item) {
    // Id 0x1234 with evolve 3 gives 0x30001234. Only four bits are left for evolve, so 17 would
    // arrive as 1.
    if (item.IsValid()) Info = (item.ItemID & ItemBits) | uint32_t{item.OtherProp.FashionEvolve} << 28;
}

EquipModelList& EquipModelList::GetStaticEquipModelList() {
    static base::StaticSlot<EquipModelList, base::ResetStage::Logic> slot;
    return slot.Get();
}

void EquipModelList::Init(const PlayerEquipBoxAll& eqbox) {
    // Get answers null outside the box and isn't checked here: list and box must both keep
    // PLAYER_ALL_EQUIP_SLOT_NUM slots.
    for (int32_t i = 0; i < Model.GetMaxNum(); ++i) Model[i].Init(*eqbox.EquipBoxInfo.Get(i));
}

bool operator==(const EquipModelList& a, const EquipModelList& b) {
    for (int32_t i = 0; i < a.Model.GetMaxNum(); ++i)
        if (a.Model[i] != b.Model[i]) return false;
    return true;
}

int32_t FashionInfo::GetInt(const char* column) const { return m_config ? m_config->GetInt(column, -1) : -1; }

std::string_view FashionInfo::GetDescription() const {
    return m_config ? m_config->GetString("Description").value_or("") : "";
}

uint8_t FashionInfo::GetRoleType() const { return m_config ? m_config->GetByte("Role", 255) : 255; }

DBCList FashionInfo::GetPropSet() const { return m_config ? m_config->GetDBCList("PropSet") : DBCList(); }

DBCList FashionInfo::GetLcokConditionSet() const { return m_config ? m_config->GetDBCList("ConditionSet") : DBCList(); }

// Goes by the FashionID field and not by the row, so it also works for owned fashions.
int32_t FashionInfo::GetMaxLevel() const {
    const auto* levels = Config().GetFashionLevelList(FashionID);
    return levels ? static_cast<int32_t>(levels->size()) : 0;
}

template class Record<FashionInfo>;
template class Record<DFashionBox>;
template class Record<ClientFashionInfo>;
template class Record<ClientFashionInfoList>;
template class Record<EquipModel>;
template class Record<EquipModelList>;

} // namespace ClientLogic
