/*
 * Keeps the store of configuration tables and runs the builders of the indexes made from them. Raw
 * data comes in through AddSourceTable and is parsed when GetTable first asks for it; FileTable
 * then ties the table to the shared pools and files it by name and by id. TryInitGetFunc runs the
 * builder that serves a look-up when it is first needed. Four sets of marks, numbered by position
 * in Builders, tell which builders are running, were tried, succeeded, or missed a table. A newly
 * added table clears the tried marks of those that missed one, so that they run again.
 */
#include "logic/config/LogicClientConfig.h"

#include "base/Statics.h"
#include "logic/config/ConfigIndexes.h"
#include "logic/config/TableWatch.h"
#include "logic/support/Debug.h"
#include "logic/support/EncryptAPI.h"

namespace ClientLogic {

using Common::ConfigBase::ConfigPools;

namespace {

// 64 MiB, or 67108864 bytes; a file of exactly this size still passes.
constexpr std::size_t maxTableSize = 64u << 20;

std::shared_ptr<LogicClientConfig>& Slot() {
    static std::shared_ptr<LogicClientConfig> slot;
    return slot;
}

} // namespace

const std::shared_ptr<LogicClientConfig>& LogicClientConfig::Instance() {
    if (!Slot()) {
        // Registered along with a new store. The handler empties the slot, so the first call after
        // a reset comes through here again.
        base::Statics::OnReset(base::ResetStage::Logic, [] { Slot().reset(); });
        Slot() = std::make_shared<LogicClientConfig>();
    }
    // Refers to the slot itself: after CleanUp the same reference shows the new store. Copy the
    // pointer to keep the old one.
    return Slot();
}

void LogicClientConfig::CleanUp() {
    // Replaces a store but does not create the first one; that is left to Instance, which also
    // registers the reset.
    if (Slot()) Slot() = std::make_shared<LogicClientConfig>();
    TableWatch::Raise();
}

LogicClientConfig::LogicClientConfig()
    : m_Pools(std::make_shared<ConfigPools>()), m_Index(std::make_unique<Indexes>()) {}
LogicClientConfig::~LogicClientConfig() = default;

// Fills the pool object in place, so tables that already point to it see the new texts.
void LogicClientConfig::SetStringData(std::vector<std::string> list) {
    m_Pools->strings.assign(std::make_move_iterator(list.begin()), std::make_move_iterator(list.end()));
}
void LogicClientConfig::SetIntData(std::vector<std::int32_t> list) { m_Pools->ints = std::move(list); }

std::int32_t LogicClientConfig::GetInt(std::int32_t index, std::int32_t defaultValue) const {
    return m_Pools->GetInt(index, defaultValue);
}
ConfigText LogicClientConfig::GetString(std::int32_t index) const { return m_Pools->GetString(index); }

std::int32_t LogicClientConfig::TryAddIntData(std::int32_t value) {
    // The size before the push is the index of a new value: in a pool of 3 it gets 3, and adding
    // it again returns 3.
    const auto [entry, isNew] = m_IntDataIndex.try_emplace(value, static_cast<std::int32_t>(m_Pools->ints.size()));
    if (isNew) m_Pools->ints.push_back(value);
    return entry->second;
}

std::int32_t LogicClientConfig::TryAddStringData(ConfigText value) {
    if (!value) return 0;
    if (m_Pools->strings.empty()) {
        // Takes up index 0, which GetString reads as no text; the first real text would be
        // unreadable there. Starting from an empty pool, "a" gets 1, while the text "null" gets 0
        // and reads back as no text.
        m_Pools->strings.emplace_back("null");
        m_StringDataIndex.emplace("null", 0);
    }
    if (const auto found = m_StringDataIndex.find(*value); found != m_StringDataIndex.end()) return found->second;
    const auto index = static_cast<std::int32_t>(m_Pools->strings.size());
    m_Pools->strings.emplace_back(*value);
    m_StringDataIndex.emplace(*value, index);
    return index;
}

// Rows that were handed out go on reading the old pools.
void LogicClientConfig::ClearTempData() {
    m_Pools = std::make_shared<ConfigPools>();
    // Both maps hold indexes into the old pools; if they stayed, new cells would point past the
    // end of the new pools.
    m_IntDataIndex.clear();
    m_StringDataIndex.clear();
}

std::int32_t LogicClientConfig::LocalStringConvert(std::string_view text) {
    return static_cast<std::int32_t>(EncryptAPI::CRC(text));
}

void LogicClientConfig::ReportTable(const std::string& name, const std::string& problem) const {
    Debug::LogErrorFormat("configuration table {0}: {1}", name, problem);
    if (HandleTableError) HandleTableError(name, problem);
}

void LogicClientConfig::AddSourceTable(const std::string& name, std::string data) {
    if (data.empty()) return ReportTable(name, "the file is missing");
    if (data.size() > maxTableSize) return ReportTable(name, "the file is too large");
    const std::int32_t id = LocalStringConvert(name);
    m_SourceTableCollection.TryAdd(id, SourceTable(name, id, std::move(data)));
    // With tried marks 0111 and lacking marks 0010, tried becomes 0101 and lacking is emptied.
    // This happens for whichever table arrives, not just the one that was missed. Refused data
    // returns earlier and changes no marks.
    m_Tried &= ~std::exchange(m_Lacking, {}); // it may be what they lack
    TableWatch::Raise();
}

SourceTable* LogicClientConfig::GetSourceTable(std::int32_t type) {
    SourceTable* source = m_SourceTableCollection.Find(type);
    // Marks the whole chain of running builders, since an outer one relies on what an inner one
    // finds. Outside a builder m_Running is empty and nothing is marked.
    if (!source) m_Lacking |= m_Running;
    return source;
}
SourceTable* LogicClientConfig::GetSourceTable(std::string_view name) {
    return GetSourceTable(LocalStringConvert(name));
}

void LogicClientConfig::ConvertSourceTable(std::int32_t type) {
    if (SourceTable* source = GetSourceTable(type)) {
        // The source data is dropped after the conversion, which works on it.
        source->Convert();
        source->ClearSourceData();
    }
}
void LogicClientConfig::ConvertSourceTable(std::string_view name) { ConvertSourceTable(LocalStringConvert(name)); }

TablePtr LogicClientConfig::GetTable(std::string_view name) {
    if (const TablePtr* table = tableCollection.Find(name)) return *table;
    SourceTable* source = GetSourceTable(name);
    return source ? FileTable(*source) : nullptr;
}

TablePtr LogicClientConfig::GetTable(std::int32_t type) {
    if (const auto found = tableCollectionIntKey.find(type); found != tableCollectionIntKey.end()) return found->second;
    SourceTable* source = GetSourceTable(type);
    return source ? FileTable(*source) : nullptr;
}

// Files a null table as well, so a damaged file is reported once and later look-ups get null
// without parsing again.
TablePtr LogicClientConfig::FileTable(SourceTable& source) {
    TablePtr table = AdoptTable(source.GetDataObject());
    source.ClearSourceData();
    if (!table) ReportTable(source.TableName(), "the file is damaged or holds no table");
    tableCollectionIntKey.emplace(source.TableID(), table);
    tableCollection.TryAdd(source.TableName(), table);
    return table;
}

// Gives the table this store's pools but files it nowhere, and returns null for bad data without a
// report.
TablePtr LogicClientConfig::ReadTable(std::string_view data) {
    return AdoptTable(SourceTable::DeserializeObject(data));
}

TablePtr LogicClientConfig::AdoptTable(const base::Variant& root) const {
    TablePtr table;
    if (root.GetKind() == base::Variant::Kind::Object) table = root.ToObject().AsShared<ConfigTable>();
    if (!table) return nullptr;
    // Must come before the first look-up in the table, which fixes its pools for good.
    table->SetPools(m_Pools);

    // Scripts compute the ids of columns: with another converter than the table's maker, they find nothing.
    const auto& names = table->ValueKey();
    const auto& ids = table->ValueIntKey();
    // Lengths count too: three names with two ids are a mismatch. The table is returned all the
    // same, as look-ups by name do not need the ids.
    if (HandleConvertStringKey && !ids.empty() &&
        !std::equal(names.begin(), names.end(), ids.begin(), ids.end(),
                    [this](const std::string& name, std::int32_t id) { return HandleConvertStringKey(name) == id; }))
        Debug::LogWarningFormat("the column ids of table {0} do not match its column names", table->name);
    return table;
}

RowPtr LogicClientConfig::GetRow(std::string_view tableName, std::int32_t key) {
    const TablePtr table = GetTable(tableName);
    return table ? table->GetRow(key) : nullptr;
}

// The source goes too, or GetTable would find it and try to file the table again. Tables already
// handed out live on, and indexes built from them are left as they are.
void LogicClientConfig::RemoveTable(std::string_view name) {
    const std::int32_t id = LocalStringConvert(name);
    tableCollection.Remove(name);
    tableCollectionIntKey.erase(id);
    m_SourceTableCollection.Remove(id);
}

void LogicClientConfig::InitIntKey() {
    // Takes a snapshot: one position means the same table in both lists, and tables added later
    // are missing until the next call.
    intKeyName.clear();
    stringKeyName.clear();
    for (const auto& [id, source] : m_SourceTableCollection) {
        intKeyName.push_back(id);
        stringKeyName.push_back(source.TableName());
    }
}

std::optional<std::string> LogicClientConfig::VoiceString() const {
    return m_VoiceString.empty() ? std::nullopt : std::optional(m_VoiceString);
}

// Pairs a build step with the look-ups that need its result. The step's return value ends up in
// m_Built.
struct LogicClientConfig::Builder {
    bool (LogicClientConfig::*build)();
    std::vector<GET_FUNC> serves;
};

const std::vector<LogicClientConfig::Builder>& LogicClientConfig::Builders() {
    using F = GET_FUNC;
    using C = LogicClientConfig;
    // A position here is the builder's number in the bit sets, which have room for 64.
    // OnHandleAllTable runs the builders in this order.
    static const std::vector<Builder> builders = {
        {&C::OnLoadSkillTemplate, {F::GetCDIDSkillTemplateList}},
        {&C::OnLoadSkill,
         {F::GetSkillTemplateSkillList, F::GetSkillSlotPosConf, F::FirstPreSkillID, F::GetPreSkill, F::GetNextSkill,
          F::GetRuneIDByRuneItemID, F::GetSkillTemplateConfBySkillID, F::HaveInitSkill, F::GetInitSkillByJobBranchPos,
          F::GetInitUsualSkillByJob, F::GetNormalRuneSkillByJob, F::GetRuneIDByJobBranchPos,
          F::GetRuneSkillIDByJobBranchPos, F::GetCommonSkills}},
        {&C::OnLoadEffect, {F::GetEffectID, F::GetEffectConf}},
        {&C::OnLoadStringCheckerNameTB, {F::GetLoadStringCheckerNameTB}},
        {&C::OnLoadStringCheckerContentTB, {F::GetLoadStringCheckerContentTB}},
        {&C::OnLoadNpcService, {F::GetNpcServiceGroup}},
        {&C::OnLoadPath, {F::GetPathConfigListByType, F::GetPathConfig, F::GetPathConf}},
        {&C::OnLoadTransmission,
         {F::GetTransmissionByMapID, F::GetTransmissionDoorByAreaID, F::GetTransmissionDoorTargetMapByMapID,
          F::GetTransmissionDoorByMapID}},
        {&C::OnLoadCamp, {F::GetCampRelation}},
        {&C::OnLoadQuest,
         {F::GetNpcCanAcceptQuestList, F::GetNpcCanSubmitQuestList, F::GetQuestGroupList,
          F::GetQuestListByKillMonsterTemplateID, F::GetKillMonsterByQuestList, F::GetMonsterByQuestList,
          F::GetSpecialObjByQuestList, F::GetQuestListByMonsterTemplateID, F::GetQuestListBySpecialObjID,
          F::GetQuestByDesignID}},
        {&C::OnLoadGameError, {F::GetGameErrorConf}},
        {&C::OnLoadFashion, {F::GetFashionLevelList, F::GetFashionItemByJob}},
        {&C::OnLoadShop, {F::GetShopItemConf, F::GetShopConf, F::GetRandShopList, F::GetRandShopConf}},
        {&C::OnLoadItem,
         {F::GetSpiritExtpropMaterialList, F::GetSpiritLevelupMaterial, F::GetExtpropCostItemList,
          F::GetItemIDByQuality, F::GetCdIDByItemID, F::GetItemIDListByCdID, F::GetCDTimeByItemID, F::GetAllHPItem}},
        {&C::OnLoadEquipStarup, {F::GetEquipStarupMaxStar, F::GetEquipStarupConf}},
        {&C::OnLoadHorseEquipStarup, {F::GetHorseEquipStarupMaxStar, F::GetHorseEquipStarupConf}},
        {&C::OnLoadPvpLevelConfig, {F::GetPvpLevelConfig}},
        {&C::OnLoadClientRoleTemplate, {F::GetClientRoleTemplateConf}},
        {&C::OnLoadAnimatorState, {F::GetAnimatorStateInfo}},
        {&C::OnLoadSpirit, {F::GetSpiritUnlockLevel, F::GetSpiritList}},
        {&C::OnLoadPropertyShow, {F::GetProperShowListByQuality, F::GetProperShowList, F::GetProperShowConf}},
        {&C::OnLoadFighting, {F::PropListFighting}},
        {&C::OnLoadGuildBuild, {F::GetGuildBuild}},
        {&C::OnLoadUIRes, {F::GetUIResConf}},
        {&C::OnLoadRandCopyMap, {F::GetRandCopyMapList}},
        {&C::OnLoadRank, {F::GetRandRewardList}},
        {&C::OnLoadHorse,
         {F::GetHorseMaxStar, F::GetItemHorseQualityConfList, F::GetHorseMaxQuality, F::GetHorseStarUpConf,
          F::GetItemHorseBaseConfig}},
        {&C::OnLoadEquipRandProp, {F::GetEquipRandPropConf}},
        {&C::OnLoadLevel,
         {F::GetEquipStarRandPropConf, F::GetMaxExchangeGoldCostCount, F::GetMaxExchangeAccCostCount,
          F::GetCampTitleUpLimit}},
        {&C::OnLoadDailyGrow, {F::GetDailyQuestList}},
        {&C::OnLoadGuildProp, {F::GetGuildPropIDList, F::GetGuildPropConfig}},
        {&C::OnLoadPlayer, {F::GetPlayerConfig}},
        {&C::OnLoadSuitIntensify, {F::GetSuitIntensifyConfig}},
        {&C::OnLoadEquipSuit, {F::GetEquipSuitConfig}},
        {&C::OnLoadFestivalCarnival, {F::GetFestivalCarnivalId}},
        {&C::OnLoadWishStarUp, {F::GetWishStarUpConf}},
        {&C::OnLoadReplaceName, {F::GetReplaceName}},
    };
    return builders;
}

void LogicClientConfig::TryInitGetFunc(GET_FUNC func) {
    static constexpr std::uint8_t none = 255;
    // Turns the list of builders round once, so that a look-up finds its builder's number by
    // index. Since 255 means that no builder serves it, builder numbers must stay below that.
    static const auto builderOf = [] {
        std::array<std::uint8_t, static_cast<std::size_t>(GET_FUNC::NUM)> table;
        table.fill(none);
        for (std::size_t i = 0; i < Builders().size(); ++i)
            for (const GET_FUNC served : Builders()[i].serves)
                table[static_cast<std::size_t>(served)] = static_cast<std::uint8_t>(i);
        return table;
    }();
    const std::uint8_t builder = base::At(builderOf, func);
    if (builder == none) return;
    if (!m_Tried[builder]) Build(builder);
    // A running builder that uses an incomplete index is incomplete itself. The inner builder may
    // have been tried long before, and then GetSourceTable had no chance to mark the outer one.
    if (m_Lacking[builder]) m_Lacking |= m_Running;
}

void LogicClientConfig::Build(std::size_t builder) {
    // Puts the running marks back at the end, also when a builder throws. If 0 is running and 3
    // starts, the marks are 0 and 3 during the build and 0 alone afterwards.
    const struct Stack {
        std::bitset<64>&running, outer = running;
        ~Stack() { running = outer; }
    } stack{m_Running};
    // Without the tried mark, a builder's own look-up would start it again without end.
    m_Tried[builder] = m_Running[builder] = true; // before it runs: builders use look-ups, their own among them
    m_Built[builder] = (this->*Builders()[builder].build)();
}

void LogicClientConfig::OnHandleAllTable(bool allowGameInit) {
    IsAllowInitGameTable = allowGameInit;
    // Does not ask m_Tried, so builders that failed get another run; with allowGameInit those that
    // succeeded run again too.
    for (std::size_t i = 0; i < Builders().size(); ++i)
        if (!m_Built[i] || allowGameInit) Build(i);
    IsAllowInitGameTable = true;
}

// Takes at most as many rows as the table has keys: 5 keys with 8 rows give the first 5 rows, and
// 5 keys with 4 rows give 4. The span points into the table's own list, so the caller must hold
// the table while using it.
std::span<const RowPtr> LogicClientConfig::CountedRows(const TablePtr& table) {
    if (!table) return {};
    const RowList& rows = table->AllData();
    return {rows.data(), std::min(rows.size(), table->Count())};
}

} // namespace ClientLogic
