#include "logic/config/ConfigIndexes.h"

namespace ClientLogic {

namespace {

const char* TableOfItem(std::uint32_t id) { return id >= 1000000 && id < 1999999 ? "Equip" : "Item"; }

std::uint32_t IdOf(const RowPtr& row) { return static_cast<std::uint32_t>(row->GetInt("ID", -1)); }

} // namespace

bool LogicClientConfig::OnLoadItem() {
    Indexes::Items& index = m_Index->items = {};
    const TablePtr items = GetTable("Item"), equips = GetTable("Equip");

    // Equipment comes second, so it wins where both tables have the same series and quality.
    const auto addToGroup = [&](const RowPtr& row) {
        const std::int32_t series = row->GetInt("Serier", -1);
        const std::uint8_t quality = row->GetByte("Quality", 255);
        if (series != -1 && quality != 255) index.m_ItemGroupList[Indexes::Pair(series, quality)] = IdOf(row);
    };
    if (items) {
        for (const RowPtr& row : items->AllData()) {
            const std::uint32_t id = IdOf(row);
            if (id == invalidId) continue;
            for (const DBCKeyValue& use : row->GetDBCList("SkillList1")) {
                const auto skillId = static_cast<std::uint32_t>(use.IntValue);
                const RowPtr skill = skillId == invalidId ? nullptr : GetSkillConf(skillId);
                const std::int32_t cd = skill ? GetCDIDBySkillID(skillId) : -1;
                if (cd == -1 || skill->GetInt("CD1Tick", -1) == -1) continue;
                index.m_CdIDToItemID[cd].push_back(id);
                index.m_CdIDByItemID[id].push_back(cd);
            }
            addToGroup(row);
            if (row->GetByte("Type", 255) != 1) continue;
            switch (row->GetByte("SubType1", 255)) {
            case 5:
                index.m_SpiritMaterialList.push_back(id);
                break;
            case 8:
                index.m_ExtpropCostItemList.push_back(id);
                break;
            case 10:
                index.m_SpiritExtpropMaterialList.push_back(id);
                break;
            }
        }
    }
    if (equips) {
        for (const RowPtr& row : equips->AllData())
            if (IdOf(row) != invalidId) addToGroup(row);
    }
    return items != nullptr;
}

RowPtr LogicClientConfig::GetItemConfig(std::uint32_t itemId) {
    return itemId == invalidId ? nullptr : GetRow(TableOfItem(itemId), static_cast<std::int32_t>(itemId));
}

const LogicClientConfig::IDList* LogicClientConfig::GetItemIDListByCdID(std::int32_t cdId) {
    TryInitGetFunc(GET_FUNC::GetItemIDListByCdID);
    return Indexes::Find(m_Index->items.m_CdIDToItemID, cdId);
}

const LogicClientConfig::IntList* LogicClientConfig::GetCdIDByItemID(std::uint32_t itemId) {
    TryInitGetFunc(GET_FUNC::GetCdIDByItemID);
    return Indexes::Find(m_Index->items.m_CdIDByItemID, itemId);
}

std::uint32_t LogicClientConfig::GetItemIDByQuality(std::uint32_t itemId, std::uint8_t quality) {
    TryInitGetFunc(GET_FUNC::GetItemIDByQuality);
    const RowPtr row = GetItemConfig(itemId);
    if (!row) return invalidId;
    return Indexes::Get(m_Index->items.m_ItemGroupList, Indexes::Pair(row->GetInt("Serier", -1), quality), invalidId);
}

const LogicClientConfig::IDList& LogicClientConfig::GetExtpropCostItemList() {
    TryInitGetFunc(GET_FUNC::GetExtpropCostItemList);
    return m_Index->items.m_ExtpropCostItemList;
}
const LogicClientConfig::IDList& LogicClientConfig::GetSpiritLevelupMaterial() {
    TryInitGetFunc(GET_FUNC::GetSpiritLevelupMaterial);
    return m_Index->items.m_SpiritMaterialList;
}
const LogicClientConfig::IDList& LogicClientConfig::GetSpiritExtpropMaterialList() {
    TryInitGetFunc(GET_FUNC::GetSpiritExtpropMaterialList);
    return m_Index->items.m_SpiritExtpropMaterialList;
}

RowList LogicClientConfig::GetItemListByType(std::uint8_t type, std::uint8_t subType1, std::uint8_t subType2) {
    const auto fits = [](const RowPtr& row, const char* column, std::uint8_t wanted) {
        return wanted == 255 || row->GetByte(column, 255) == wanted;
    };
    RowList found;
    for (const char* name : {"Equip", "Item"}) {
        const TablePtr table = GetTable(name);
        if (!table) continue;
        for (const RowPtr& row : table->AllData())
            if (fits(row, "Type", type) && fits(row, "SubType1", subType1) && fits(row, "SubType2", subType2))
                found.push_back(row);
    }
    return found;
}

std::uint32_t LogicClientConfig::GetItemIDByType(std::uint8_t type, std::uint8_t subType1, std::uint8_t subType2) {
    for (const char* name : {"Equip", "Item"}) {
        const TablePtr table = GetTable(name);
        if (!table) continue;
        for (const RowPtr& row : table->AllData())
            if (row->GetByte("Type", 255) == type && (subType1 == 255 || row->GetByte("SubType1", 255) == subType1) &&
                (subType2 == 255 || row->GetByte("SubType2", 255) == subType2))
                return IdOf(row);
    }
    return invalidId;
}

std::int32_t LogicClientConfig::GetVisualItemModel(std::uint32_t itemId, std::int32_t armPoint) {
    const RowPtr row = GetItemConfig(itemId);
    if (!row) return -1;
    for (const DBCKeyValue& model : row->GetDBCList("ModeLSet"))
        if (armPoint == -1 || model.IntValue == armPoint) return model.GetArg(0, -1);
    return -1;
}

std::int32_t LogicClientConfig::GetRuneIDByRuneItemID(std::int32_t itemId) {
    TryInitGetFunc(GET_FUNC::GetRuneIDByRuneItemID);
    return Indexes::Get(m_Index->skills.m_RuneItemID2SkillID, itemId, -1);
}

RowPtr LogicClientConfig::GetLotteryConf(std::int32_t id) { return GetRow("Lottery", id); }

} // namespace ClientLogic
