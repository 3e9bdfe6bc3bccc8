/*
 * Answers look-ups in configuration tables: a table finds its rows by number, a row finds its
 * cells by column, and the pool index in a scalar cell is turned into a value. A table is filled
 * and given its pools first; its first look-up runs InitDic, which fixes column places and pools
 * in one TableColumns object that the rows share. GetRow, GetRows and AllData pass rows through
 * RowData::Init before handing them out; until then the getters find no columns. Set cells are
 * searched by FindEntry, and ShareEntry turns a found entry into one that the caller can keep.
 */
#include "logic/config/ConfigTable.h"

#include <bit>

namespace ClientLogic::ConfigBase {

// More than half of the slots stay free, so the search in SlotOf ends: 3 ids ask for 7 slots and
// get 8, no ids get 1.
ColumnIds::ColumnIds(std::span<const std::int32_t> ids, std::span<const std::int32_t> places)
    : slots_(std::bit_ceil(2 * ids.size() + 1)) {
    for (std::size_t i = 0; i < ids.size(); ++i)
        if (Slot& slot = slots_[SlotOf(ids[i])]; slot.place < 0) slot = {ids[i], places[i]};
}

std::size_t ColumnIds::SlotOf(std::int32_t id) const {
    const std::size_t last = slots_.size() - 1;
    // The mask needs a size that is a power of two. With 8 slots, ids 13 and 21 both start at slot
    // 5, so the second goes to slot 6; after slot 7 the search wraps to 0. An unknown id ends at a
    // free slot, whose negative place tells Find's caller so.
    std::size_t i = static_cast<std::uint32_t>(id) & last;
    while (slots_[i].place >= 0 && slots_[i].id != id) i = (i + 1) & last;
    return i;
}

std::int32_t TableColumns::Find(const Column& column) const {
    if (column.byId_) return byId.Find(column.id_);
    const auto found = byName.find(column.name_);
    return found == byName.end() ? -1 : found->second;
}

void RowData::Init(std::int32_t key, const std::shared_ptr<const TableColumns>& columns) {
    // Look-ups come here again for rows already handed out; the first key and columns stay.
    if (columns_) return;
    key_ = key;
    columns_ = columns;
    for (const ObjectCell& cell : objectValues_) {
        const auto* set = std::get_if<base::SharedArray<DBCKeyValue>>(&cell);
        // Pools mark a set that is done. Numbering it again after the erase below would close the
        // gaps in its places.
        if (!set || !*set || (*set)->empty() || (*set)->front().pools_) continue; // another row may share the array
        std::int32_t place = 0;
        // Left-out entries are counted but keep their -1: with the middle one of three left out,
        // the last gets place 2 though it ends up at index 1.
        for (DBCKeyValue& entry : **set) {
            entry.pools_ = columns->pools;
            if (entry.place_ != -1) entry.place_ = place;
            ++place;
        }
        std::erase_if(**set, [](const DBCKeyValue& entry) { return entry.place_ == -1; });
    }
}

// The places come from a file, so they are tested against the row's own cells.
const std::int32_t* RowData::FindScalar(const Column& column) const {
    const std::int32_t index = columns_ ? columns_->Find(column) : -1;
    if (index < 0 || static_cast<std::size_t>(index) >= ushortValues_.size()) return nullptr;
    return &ushortValues_[static_cast<std::size_t>(index)];
}

const RowData::ObjectCell* RowData::FindObject(const Column& column) const {
    const std::int32_t index = columns_ ? columns_->Find(column) : -1;
    if (index < 0 || static_cast<std::size_t>(index) >= objectValues_.size()) return nullptr;
    return &objectValues_[static_cast<std::size_t>(index)];
}

// The default serves both for a missing cell and for an index outside the pool. GetFloat, GetBool
// and GetByte read 0 in the second case.
std::int32_t RowData::GetInt(Column column, std::int32_t defaultValue) const {
    const std::int32_t* cell = FindScalar(column);
    return cell ? columns_->pools->GetInt(*cell, defaultValue) : defaultValue;
}

// Floats lie in the integer pool as their bit pattern: 1065353216 reads as 1.0.
float RowData::GetFloat(Column column, float defaultValue) const {
    const std::int32_t* cell = FindScalar(column);
    return cell ? std::bit_cast<float>(columns_->pools->GetInt(*cell, 0)) : defaultValue;
}

bool RowData::GetBool(Column column, bool defaultValue) const {
    const std::int32_t* cell = FindScalar(column);
    return cell ? columns_->pools->GetInt(*cell, 0) == 1 : defaultValue;
}

std::uint8_t RowData::GetByte(Column column, std::uint8_t defaultValue) const {
    const std::int32_t* cell = FindScalar(column);
    return cell ? static_cast<std::uint8_t>(columns_->pools->GetInt(*cell, 0)) : defaultValue;
}

ConfigText RowData::GetString(Column column) const {
    const std::int32_t* cell = FindScalar(column);
    return cell ? columns_->pools->GetString(*cell) : std::nullopt;
}

template<class P>
const DBCKeyValue* RowData::FindEntry(const Column& column, P&& fits) const {
    const ObjectCell* cell = FindObject(column);
    const auto* set = cell ? std::get_if<base::SharedArray<DBCKeyValue>>(cell) : nullptr;
    if (!set || !*set) return nullptr;
    for (const DBCKeyValue& entry : **set)
        if (fits(entry)) return &entry;
    return nullptr;
}

template<class P>
DBCPtr RowData::ShareEntry(const Column& column, P&& fits) const {
    const DBCKeyValue* entry = FindEntry(column, fits);
    if (!entry) return nullptr;
    // Points at the entry but owns the whole array, so the entry outlives its row. The cell must
    // hold a set, since FindEntry found the entry there.
    return {std::get<base::SharedArray<DBCKeyValue>>(*FindObject(column)), entry};
}

DBCPtr RowData::GetSubFirstDBC(Column column) const {
    // Tests the place, not the front: when the first entry was left out, the result is null and
    // not the second entry.
    return ShareEntry(column, [](const DBCKeyValue& entry) { return entry.Place() == 0; });
}
std::vector<std::int32_t> FirstNumbers(const RowPtr& row, Column column) {
    const DBCPtr entry = row ? row->GetSubFirstDBC(column) : nullptr;
    return entry ? entry->IntArray : std::vector<std::int32_t>();
}
DBCPtr RowData::GetSubDBC(Column column, ConfigText subKey) const {
    // A subKey without a text fits the first entry whose key has none either; "" is a different
    // key.
    return ShareEntry(column, [&](const DBCKeyValue& entry) { return entry.KeyStr() == subKey; });
}
DBCPtr RowData::GetSubDBC(Column column, std::int32_t subKey) const {
    return ShareEntry(column, [&](const DBCKeyValue& entry) { return entry.KeyInt == subKey; });
}
DBCPtr RowData::GetSubDBC(Column column, std::int32_t subKey, ConfigText subValue) const {
    return ShareEntry(column,
                      [&](const DBCKeyValue& entry) { return entry.KeyInt == subKey && entry.StrValue() == subValue; });
}
DBCPtr RowData::GetSubDBCByValueStr(Column column, ConfigText value) const {
    return ShareEntry(column, [&](const DBCKeyValue& entry) { return entry.StrValue() == value; });
}
DBCPtr RowData::GetSubDBCByValue(Column column, std::int32_t value) const {
    return ShareEntry(column, [&](const DBCKeyValue& entry) { return entry.IntValue == value; });
}

std::int32_t RowData::GetSubInt(Column column, ConfigText subKey, std::int32_t defaultValue) const {
    const DBCKeyValue* entry = FindEntry(column, [&](const DBCKeyValue& e) { return e.KeyStr() == subKey; });
    return entry ? entry->IntValue : defaultValue;
}
std::int32_t RowData::GetSubInt(Column column, std::int32_t subKey, std::int32_t defaultValue) const {
    const DBCKeyValue* entry = FindEntry(column, [&](const DBCKeyValue& e) { return e.KeyInt == subKey; });
    return entry ? entry->IntValue : defaultValue;
}
std::uint32_t RowData::GetSubUINT(Column column, ConfigText subKey, std::uint32_t defaultValue) const {
    return static_cast<std::uint32_t>(GetSubInt(column, subKey, static_cast<std::int32_t>(defaultValue)));
}
bool RowData::GetSubDBC_BOOL(Column column, ConfigText subKey, bool defaultValue) const {
    // The default becomes 1 or 0 and takes the same test as a stored value: true stays true, while
    // an entry with 2 gives false.
    return GetSubInt(column, subKey, defaultValue) == 1;
}
std::int32_t RowData::GetSubDBC_Int(Column column, ConfigText subKey, std::int32_t defaultValue) const {
    return GetSubInt(column, subKey, defaultValue);
}
std::span<const std::int32_t> RowData::GetSubIntArray(Column column, ConfigText subKey) const {
    const DBCKeyValue* entry = FindEntry(column, [&](const DBCKeyValue& e) { return e.KeyStr() == subKey; });
    return entry ? std::span<const std::int32_t>(entry->IntArray) : std::span<const std::int32_t>();
}

std::int32_t RowData::FirstInt() const {
    return columns_ && !ushortValues_.empty() ? columns_->pools->GetInt(ushortValues_.front(), 0) : 0;
}
ConfigText RowData::FirstString() const {
    return columns_ && !ushortValues_.empty() ? columns_->pools->GetString(ushortValues_.front()) : std::nullopt;
}

void ConfigTable::SetIntKeyData(std::string keyName, std::span<const ValueInfo> columns,
                                base::OrderedMap<std::int32_t, RowList> rows) {
    InitKeyData(std::move(keyName), columns);
    isIntKey_ = true;
    for (auto& [key, list] : rows) {
        dataKeyInt_.push_back(key);
        data_.push_back(std::make_shared<RowList>(std::move(list)));
    }
}

void ConfigTable::SetStringKeyData(std::string keyName, std::span<const ValueInfo> columns,
                                   base::OrderedMap<std::string, RowList> rows) {
    InitKeyData(std::move(keyName), columns);
    // isIntKey_ stays false, so InitDic leaves dataDic_ empty and the rows are reached through
    // AllData.
    for (auto& [key, list] : rows) {
        dataKeyStr_.push_back(key);
        data_.push_back(std::make_shared<RowList>(std::move(list)));
    }
}

void ConfigTable::InitKeyData(std::string keyName, std::span<const ValueInfo> columns) {
    keyName_ = std::move(keyName);
    for (const ValueInfo& column : columns) {
        valueKey_.push_back(column.valueName);
        valueIntKey_.push_back(column.valueHash);
        valueIndex_.push_back(column.valueIndex);
    }
}

// Lists that do not match in length come from a damaged file; what they would give stays empty.
void ConfigTable::InitDic() {
    // Runs once, so pools set after the first look-up do not reach this table's rows.
    if (columns_) return;
    auto columns = std::make_shared<TableColumns>();
    columns->pools = pools_ ? pools_ : std::make_shared<ConfigPools>();
    if (valueKey_.size() == valueIndex_.size())
        for (std::size_t i = 0; i < valueKey_.size(); ++i) columns->byName.emplace(valueKey_[i], valueIndex_[i]);
    if (valueIntKey_.size() == valueIndex_.size()) columns->byId = ColumnIds(valueIntKey_, valueIndex_);
    columns_ = std::move(columns);

    for (auto& rows : data_) {
        // Missing lists become empty and null rows go, so the look-ups can dereference both
        // without a test.
        if (!rows) rows = std::make_shared<RowList>();
        std::erase(*rows, nullptr);
    }
    if (!isIntKey_ || dataKeyInt_.size() != data_.size()) return;
    dataDic_.reserve(data_.size());
    for (std::size_t i = 0; i < data_.size(); ++i) dataDic_.emplace(dataKeyInt_[i], i);
}

RowPtr ConfigTable::GetRow(std::int32_t key) {
    InitDic();
    const auto found = dataDic_.find(key);
    // A key can be left with an empty list once null rows are gone; GetRows returns that list, not
    // null.
    if (found == dataDic_.end() || data_[found->second]->empty()) return nullptr;
    const RowPtr& row = data_[found->second]->front();
    row->Init(key, columns_);
    return row;
}

const RowList* ConfigTable::GetRows(std::int32_t key) {
    InitDic();
    const auto found = dataDic_.find(key);
    if (found == dataDic_.end()) return nullptr;
    const RowList& rows = *data_[found->second];
    for (const RowPtr& row : rows) row->Init(key, columns_);
    return &rows;
}

const RowList& ConfigTable::AllData() {
    if (dataLst_) return *dataLst_;
    InitDic();
    dataLst_.emplace();
    dataLst_->reserve(data_.size());
    for (std::size_t i = 0; i < data_.size(); ++i) {
        // Rows beyond the end of a key list that is too short get key 0, like rows keyed by text.
        const std::int32_t key = isIntKey_ && i < dataKeyInt_.size() ? dataKeyInt_[i] : 0;
        for (const RowPtr& row : *data_[i]) {
            row->Init(key, columns_);
            dataLst_->push_back(row);
        }
    }
    return *dataLst_;
}

} // namespace ClientLogic::ConfigBase
