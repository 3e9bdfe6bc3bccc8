/*
 * Indexes the tables for spirits, property display, fighting factors and shops, and computes a
 * fighting value from a set of properties. The loaders empty their part of m_Index before they
 * look at a table, so a failed load leaves no old rows behind. The getters call TryInitGetFunc and
 * then read the index, and the ones that want a single row build on the getter for the whole list.
 */
#include "base/Numbers.h"
#include "logic/config/ConfigIndexes.h"

namespace ClientLogic {

bool LogicClientConfig::OnLoadSpirit() {
    Indexes::Spirits& index = m_Index->spirits = {};
    const TablePtr table = GetSpiritTB();
    if (!table) return false;
    for (const RowPtr& row : table->AllData()) {
        const std::int32_t type = row->GetInt("Type", -1), level = row->GetInt("Level", -1);
        const std::int32_t slots = row->GetInt("LimitNum", -1);
        index.m_SpiritList[type].Set(level, row);
        // Keeps the level of the first row that has this slot count, so the rows of a type must
        // stand in rising level order for this to be the unlock level. With levels 1, 2, 3 and
        // LimitNum 2, 2, 3, two slots give level 1 and three slots give level 3.
        if (slots != -1) index.m_SpiritUnlockList.try_emplace(Indexes::Pair(type, slots), level);
    }
    return true;
}

const LogicClientConfig::Map<std::int32_t, RowPtr>* LogicClientConfig::GetSpiritList(std::int32_t type) {
    TryInitGetFunc(GET_FUNC::GetSpiritList);
    return Indexes::Find(m_Index->spirits.m_SpiritList, type);
}
RowPtr LogicClientConfig::GetSpiritConf(std::int32_t type, std::int32_t level) {
    const auto* levels = GetSpiritList(type);
    const RowPtr* row = levels ? levels->Find(level) : nullptr;
    return row ? *row : nullptr;
}
std::int32_t LogicClientConfig::GetSpiritUnlockLevel(std::int32_t type, std::int32_t num) {
    TryInitGetFunc(GET_FUNC::GetSpiritUnlockLevel);
    // The count must match a LimitNum exactly. A count between two listed ones gives -1, not the
    // next higher level.
    return Indexes::Get(m_Index->spirits.m_SpiritUnlockList, Indexes::Pair(type, num), -1);
}

bool LogicClientConfig::OnLoadPropertyShow() {
    auto& index = m_Index->m_PropertyShowList;
    index.clear();
    const TablePtr table = GetPropertyShowTB();
    // Rows are nested by group, then property, then quality, where 255 stands for a row without a
    // quality.
    for (const RowPtr& row : CountedRows(table))
        index[row->GetInt("GroupID", -1)][row->GetInt("PropID", -1)].Set(row->GetByte("Quality", 255), row);
    return table != nullptr;
}

const LogicClientConfig::Map<std::uint8_t, RowPtr>* LogicClientConfig::GetProperShowList(std::int32_t group,
                                                                                         std::int32_t propId) {
    TryInitGetFunc(GET_FUNC::GetProperShowList);
    const auto* properties = Indexes::Find(m_Index->m_PropertyShowList, group);
    return properties ? properties->Find(propId) : nullptr;
}
RowPtr LogicClientConfig::GetProperShowConf(std::int32_t group, std::uint8_t quality, std::int32_t propId) {
    const auto* qualities = GetProperShowList(group, propId);
    const RowPtr* row = qualities ? qualities->Find(quality) : nullptr;
    return row ? *row : nullptr;
}
// The index has quality innermost, so this walks the whole group and builds a new map from
// property to row. An unknown group gives an empty optional, while a known group without that
// quality gives an empty map. As quality is compared at full width, 258 matches nothing and is not
// cut to 2.
std::optional<LogicClientConfig::Map<std::int32_t, RowPtr>>
LogicClientConfig::GetProperShowListByQuality(std::int32_t group, std::int32_t quality) {
    TryInitGetFunc(GET_FUNC::GetProperShowListByQuality);
    const auto* properties = Indexes::Find(m_Index->m_PropertyShowList, group);
    if (!properties) return {};
    Map<std::int32_t, RowPtr> found;
    for (const auto& [property, qualities] : *properties)
        for (const auto& [rowQuality, row] : qualities)
            if (rowQuality == quality) found.Set(property, row);
    return found;
}

bool LogicClientConfig::OnLoadFighting() {
    auto& index = m_Index->m_FightingFactorList;
    index.clear();
    const TablePtr table = GetTable("Fighting");
    for (const RowPtr& row : CountedRows(table)) index.Set(row->GetInt("PropID", -1), row->GetFloat("Factor", 0));
    return table != nullptr;
}

// Sums factor times value over the properties that have both; a property without a factor adds
// nothing. Each product becomes an integer before it is added, so the result can differ from
// converting the total: two properties with factor 0.5 and value 1 add two equal integers and can
// never give 1.
std::int32_t LogicClientConfig::PropListFighting(const Map<std::int32_t, std::int32_t>& props) {
    TryInitGetFunc(GET_FUNC::PropListFighting);
    std::int32_t sum = 0;
    for (const auto& [property, factor] : m_Index->m_FightingFactorList)
        if (const std::int32_t* value = props.Find(property)) sum += base::ToInt32(factor * static_cast<float>(*value));
    return sum;
}

bool LogicClientConfig::OnLoadShop() {
    Indexes::Shops& index = m_Index->shops = {};
    // The two tables are handled independently. Random shops are indexed even if the shop table is
    // missing, but the result depends on the shop table alone.
    const TablePtr shops = GetShopTB(), random = GetRandShopTB();
    if (shops) {
        for (const RowPtr& row : shops->AllData()) {
            const std::int32_t id = row->GetInt("ID", -1);
            if (id == -1) continue;
            // The first row with an id wins here, yet a repeated id still adds its row to the list
            // of its item.
            index.m_ShopConfList.try_emplace(id, row);
            index.m_ShopItemConfList[row->GetInt("ItemID", -1)].push_back(row);
        }
    }
    if (random) {
        for (const RowPtr& row : random->AllData()) {
            const auto type = static_cast<std::uint8_t>(row->GetInt("ShopType", -1));
            // A missing ShopType of -1 becomes 255 in the byte, so this test drops those rows.
            if (type == 255) continue;
            RowList& rows = index.m_RandShopConfList[type];
            // An empty list means that the type is new. Testing before the push puts each type in
            // m_RandShopList once, in order of first appearance.
            if (rows.empty()) index.m_RandShopList.push_back(type);
            rows.push_back(row);
        }
    }
    return shops != nullptr;
}

RowPtr LogicClientConfig::GetShopConf(std::int32_t id) {
    TryInitGetFunc(GET_FUNC::GetShopConf);
    return Indexes::Get(m_Index->shops.m_ShopConfList, id);
}
const RowList* LogicClientConfig::GetShopItemConf(std::int32_t itemId) {
    TryInitGetFunc(GET_FUNC::GetShopItemConf);
    return Indexes::Find(m_Index->shops.m_ShopItemConfList, itemId);
}
const RowList* LogicClientConfig::GetRandShopConf(std::uint8_t shopType) {
    TryInitGetFunc(GET_FUNC::GetRandShopConf);
    return Indexes::Find(m_Index->shops.m_RandShopConfList, shopType);
}
RowPtr LogicClientConfig::GetFirstRandShopConf(std::uint8_t shopType) {
    const RowList* rows = GetRandShopConf(shopType);
    // The loader adds a row as soon as it makes a type's list, so a list that is found has a
    // front.
    return rows ? rows->front() : nullptr;
}
const std::vector<std::uint8_t>& LogicClientConfig::GetRandShopList() {
    TryInitGetFunc(GET_FUNC::GetRandShopList);
    return m_Index->shops.m_RandShopList;
}

} // namespace ClientLogic
