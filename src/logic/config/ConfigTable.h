#pragma once

#include "base/ClassRegistry.h"
#include "base/OrderedMap.h"
#include "base/Shared.h"
#include "logic/config/ConfigFwd.h"
#include "logic/support/ValueHelper.h"

#include <concepts>
#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <variant>
#include <vector>

namespace ClientLogic::ConfigBase {

// Tables, rows and the entries of set cells are shared objects that nobody changes once they are handed out. Each keeps
// alive what it reads (its table's columns, the value pools): hold one as long as you like, also after its table was
// removed or the store was replaced. A text lives as long as the row or entry that gave it.

/// A text of the string pool; none differs from "".
using ConfigText = std::optional<std::string_view>;

/// The distinct values of all tables. A scalar cell holds no value, only an index into one of these lists.
struct ConfigPools {
    std::deque<std::string> strings; // entry 0 stands for no text; texts stay where they are while more are added
    std::vector<std::int32_t> ints;

    std::int32_t GetInt(std::int32_t index, std::int32_t defaultValue) const {
        return static_cast<std::uint32_t>(index) < ints.size() ? ints[static_cast<std::uint32_t>(index)] : defaultValue;
    }
    ConfigText GetString(std::int32_t index) const {
        if (index <= 0 || static_cast<std::uint32_t>(index) >= strings.size()) return std::nullopt;
        return strings[static_cast<std::uint32_t>(index)];
    }
};

/// One entry of a set cell: "key=value(arguments)".
class DBCKeyValue {
public:
    std::int32_t KeyInt = 0;
    std::int32_t KeyStrIndex = 0;
    std::int32_t IntValue = 0;
    std::int32_t StrValueIndex = 0;
    std::uint8_t IsPecent = 0; // 1: the value was written as a percentage
    std::vector<std::int32_t> IntArray;

    /// The entry's place in the cell, counted from 0. A data file may leave out others before it.
    std::int32_t Place() const { return place_; }
    ConfigText KeyStr() const { return pools_ ? pools_->GetString(KeyStrIndex) : std::nullopt; }
    ConfigText StrValue() const { return pools_ ? pools_->GetString(StrValueIndex) : std::nullopt; }
    /// An argument; the default where it is missing or -1.
    std::int32_t GetArg(std::int32_t index, std::int32_t defaultValue) const {
        if (index < 0 || static_cast<std::size_t>(index) >= IntArray.size()) return defaultValue;
        const std::int32_t argument = IntArray[static_cast<std::size_t>(index)];
        return argument == -1 ? defaultValue : argument;
    }

    void OnLeftOut() { place_ = -1; }
    template<class V>
    void Fields(V& v) {
        v("KeyInt", KeyInt);
        v("KeyStrIndex", KeyStrIndex);
        v("IntValue", IntValue);
        v("StrValueIndex", StrValueIndex);
        v("IsPecent", IsPecent);
        v("IntArray", IntArray, base::StoredArray());
    }

private:
    friend class RowData;
    std::int32_t place_ = 0; // -1: left out
    std::shared_ptr<const ConfigPools> pools_;
};
using DBCPtr = base::Shared<const DBCKeyValue>;

/// The elements of an array or set cell. An empty cell is false and has no elements.
template<class T>
class ConfigArray {
public:
    ConfigArray() = default;
    explicit ConfigArray(std::shared_ptr<const std::vector<T>> elements) : elements_(std::move(elements)) {}

    explicit operator bool() const { return elements_ != nullptr; }
    std::size_t size() const { return elements_ ? elements_->size() : 0; }
    bool empty() const { return size() == 0; }
    const T* begin() const { return elements_ ? elements_->data() : nullptr; }
    const T* end() const { return begin() + size(); }
    const T& operator[](std::size_t index) const { return base::At(base::Deref(elements_), index); }
    /// One element, to keep.
    base::Shared<const T> Share(std::size_t index) const { return {elements_, &(*this)[index]}; }
    /// Whether both are the same array, not whether they hold the same.
    friend bool operator==(const ConfigArray&, const ConfigArray&) = default;

private:
    std::shared_ptr<const std::vector<T>> elements_;
};
using DBCList = ConfigArray<DBCKeyValue>;

/// Names a column: by its name, or by the id that scripts use (LogicClientConfig::HandleConvertStringKey).
class Column {
public:
    template<std::convertible_to<std::string_view> T>
    Column(const T& name) : name_(name) {}
    Column(std::int32_t id) : id_(id), byId_(true) {}

private:
    friend struct TableColumns;
    std::string_view name_;
    std::int32_t id_ = 0;
    bool byId_ = false;
};

/// The places of columns by their ids. Scripts name the column of nearly every cell so, hence a table that needs no
/// division: as many slots as a power of two, half of them free, and an id at the slot of its low bits or soon after.
class ColumnIds {
public:
    ColumnIds() : ColumnIds({}, {}) {}
    /// Side by side; the first of equal ids counts.
    ColumnIds(std::span<const std::int32_t> ids, std::span<const std::int32_t> places);
    std::int32_t Find(std::int32_t id) const { return slots_[SlotOf(id)].place; }

private:
    struct Slot {
        std::int32_t id = 0, place = -1; // -1: free
    };
    std::size_t SlotOf(std::int32_t id) const;
    std::vector<Slot> slots_;
};

/// What the rows of one table share: where the cell of each column lies. Scalar and array cells are numbered apart.
struct TableColumns {
    std::unordered_map<std::string, std::int32_t, base::detail::KeyHash<std::string>, std::equal_to<>> byName;
    ColumnIds byId;
    std::shared_ptr<const ConfigPools> pools;

    std::int32_t Find(const Column& column) const; // -1: no such column
};

/// One row. A column that is missing, or that holds another kind of cell, reads as the given default.
class RowData {
public:
    /// An array cell. Cells that were written alike share one array.
    using ObjectCell = std::variant<std::monostate, base::SharedArray<std::int32_t>, base::SharedArray<std::uint8_t>,
                                    base::SharedArray<std::uint16_t>, base::SharedArray<DBCKeyValue>>;

    RowData() = default;
    RowData(std::vector<std::int32_t> scalars, std::vector<ObjectCell> objects)
        : ushortValues_(std::move(scalars)), objectValues_(std::move(objects)) {}

    /// The key under which the table keeps the row; 0 in tables keyed by text.
    std::int32_t Key() const { return key_; }

    std::int32_t GetInt(Column column, std::int32_t defaultValue) const;
    float GetFloat(Column column, float defaultValue) const;
    /// True only for 1.
    bool GetBool(Column column, bool defaultValue) const;
    /// The low 8 bits.
    std::uint8_t GetByte(Column column, std::uint8_t defaultValue) const;
    ConfigText GetString(Column column) const;
    /// T is what the array holds: int32_t, uint8_t, uint16_t or DBCKeyValue.
    template<class T>
    ConfigArray<T> GetObject(Column column) const {
        const ObjectCell* cell = FindObject(column);
        const auto* array = cell ? std::get_if<base::SharedArray<T>>(cell) : nullptr;
        return array ? ConfigArray<T>(*array) : ConfigArray<T>();
    }

    // Set cells. Each look-up takes the first entry that fits.
    DBCList GetDBCList(Column column) const { return GetObject<DBCKeyValue>(column); }
    DBCPtr GetSubFirstDBC(Column column) const;
    DBCPtr GetSubDBC(Column column, ConfigText subKey) const;
    DBCPtr GetSubDBC(Column column, std::int32_t subKey) const;
    DBCPtr GetSubDBC(Column column, std::int32_t subKey, ConfigText subValue) const;
    DBCPtr GetSubDBCByValueStr(Column column, ConfigText value) const;
    DBCPtr GetSubDBCByValue(Column column, ConfigText value) const { return GetSubDBCByValueStr(column, value); }
    DBCPtr GetSubDBCByValue(Column column, std::int32_t value) const;
    std::int32_t GetSubInt(Column column, ConfigText subKey, std::int32_t defaultValue) const;
    std::int32_t GetSubInt(Column column, std::int32_t subKey, std::int32_t defaultValue) const;
    std::uint32_t GetSubUINT(Column column, ConfigText subKey, std::uint32_t defaultValue) const;
    bool GetSubDBC_BOOL(Column column, ConfigText subKey, bool defaultValue) const;
    std::int32_t GetSubDBC_Int(Column column, ConfigText subKey, std::int32_t defaultValue) const;
    /// Three floats, always zero: no table keeps such cells.
    static Common::Base::Float3 GetFloat3(std::string_view /*column*/) { return {}; }
    /// The arguments of an entry; they live as long as the row.
    std::span<const std::int32_t> GetSubIntArray(Column column, ConfigText subKey) const;

    /// The first scalar cell: the key, where the table names no other column for it.
    std::int32_t FirstInt() const;
    ConfigText FirstString() const;
    /// The column's place among the cells of its kind; -1 when the table has no such column.
    std::int32_t GetIndex(Column column) const { return columns_ ? columns_->Find(column) : -1; }

    template<class V>
    void Fields(V& v) {
        v("ushortValues", ushortValues_, base::StoredArray());
        v("objectValues", objectValues_, base::StoredArray());
    }

private:
    friend class ConfigTable;
    /// A row learns its columns when its table first hands it out.
    void Init(std::int32_t key, const std::shared_ptr<const TableColumns>& columns);
    const std::int32_t* FindScalar(const Column& column) const;
    const ObjectCell* FindObject(const Column& column) const;
    template<class P>
    const DBCKeyValue* FindEntry(const Column& column, P&& fits) const;
    template<class P>
    DBCPtr ShareEntry(const Column& column, P&& fits) const;

    std::vector<std::int32_t> ushortValues_; // for each scalar column an index into a pool
    std::vector<ObjectCell> objectValues_;
    std::int32_t key_ = 0;
    std::shared_ptr<const TableColumns> columns_;
};
using RowPtr = base::Shared<RowData>;
using RowList = std::vector<RowPtr>;

/// The numbers in the first entry of a set cell. None without a row.
std::vector<std::int32_t> FirstNumbers(const RowPtr& row, Column column);

/// The cell types of text tables. Their names are data.
#define CONFIG_DATA_TYPES(X)                                                                                           \
    X(NONE, 0)                                                                                                         \
    X(INT, 1)                                                                                                          \
    X(FLOAT, 2)                                                                                                        \
    X(BOOL, 3)                                                                                                         \
    X(BYTE, 4)                                                                                                         \
    X(FLOAT3, 5)                                                                                                       \
    X(INT64, 6)                                                                                                        \
    X(CONST, 7)                                                                                                        \
    X(UINT16, 8)                                                                                                       \
    X(STRING, 10)                                                                                                      \
    X(ARRAYINT, 11)                                                                                                    \
    X(SET, 12)                                                                                                         \
    X(ARRAYBYTE, 13)                                                                                                   \
    X(ARRAYUINT16, 14)
BASE_ENUM(ConfigDataType, std::uint8_t, CONFIG_DATA_TYPES)

/// One column of a table that is read from text.
struct ValueInfo {
    std::string valueName;
    std::int32_t valueHash = 0; // the column's id
    std::int32_t valueIndex = 0;
    ConfigDataType valueType = ConfigDataType::NONE;
};

/// One table: rows by a number or by a text.
class ConfigTable {
public:
    std::string name;

    /// The number of distinct keys.
    std::size_t Count() const { return data_.size(); }
    /// The first row of a key; null when there is none, and in tables keyed by text.
    RowPtr GetRow(std::int32_t key);
    /// All rows of a key, or null.
    const RowList* GetRows(std::int32_t key);
    /// Every row, in the order of the file.
    const RowList& AllData();

    // Column names and ids, side by side.
    const std::vector<std::string>& ValueKey() const { return valueKey_; }
    const std::vector<std::int32_t>& ValueIntKey() const { return valueIntKey_; }

    // For the store, which builds tables: content, then the pools that its cells point into.
    void SetIntKeyData(std::string keyName, std::span<const ValueInfo> columns,
                       base::OrderedMap<std::int32_t, RowList> rows);
    void SetStringKeyData(std::string keyName, std::span<const ValueInfo> columns,
                          base::OrderedMap<std::string, RowList> rows);
    void SetPools(std::shared_ptr<const ConfigPools> pools) { pools_ = std::move(pools); }

    template<class V>
    void Fields(V& v) {
        v("name", name);
        v("keyName", keyName_);
        v("dataKeyStr", dataKeyStr_);
        v("dataKeyInt", dataKeyInt_);
        v("data", data_);
        v("valueKey", valueKey_);
        v("valueIntKey", valueIntKey_);
        v("valueIndex", valueIndex_);
        v("isIntKey", isIntKey_);
        v("flag", flag_);
    }

private:
    void InitKeyData(std::string keyName, std::span<const ValueInfo> columns);
    void InitDic();

    std::string keyName_, flag_;
    std::vector<std::string> dataKeyStr_; // keys, side by side with data_
    std::vector<std::int32_t> dataKeyInt_;
    std::vector<base::SharedArray<RowPtr>> data_; // several rows for one key only where the table allows it
    std::vector<std::string> valueKey_;
    std::vector<std::int32_t> valueIntKey_, valueIndex_;
    bool isIntKey_ = false;

    // Built when the first row is asked for.
    std::shared_ptr<const ConfigPools> pools_;
    std::shared_ptr<const TableColumns> columns_;
    std::unordered_map<std::int32_t, std::size_t> dataDic_;
    std::optional<RowList> dataLst_;
};
using TablePtr = base::Shared<ConfigTable>;

} // namespace ClientLogic::ConfigBase

namespace ClientLogic {
using ConfigBase::ConfigTable;
using ConfigBase::DBCKeyValue;
using ConfigBase::RowData;
using ConfigBase::RowList;
using ConfigBase::TablePtr;
} // namespace ClientLogic
