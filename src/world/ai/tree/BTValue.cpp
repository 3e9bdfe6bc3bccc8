/*
 * Compares and converts the typed values of behaviour trees, and looks up the names offered to
 * their editors. BTValue operands may read from a target while BTProperty values stand alone, yet
 * both go through CompareValues and then Holds, so they share one set of rules. BTObjectEditorInfo
 * fills its lists in Load, and its lookups go by value type and position.
 */
#include "world/ai/tree/BTValue.h"

#include "base/Text.h"
#include "logic/config/ConfigTable.h"

#include <algorithm>

namespace OBT {

namespace {

template<class T>
bool Holds(COMPARE_TYPE type, T left, T right) {
    if (type == COMPARE_TYPE::EQUAL) return left == right;
    if (type == COMPARE_TYPE::NOT_EQUAL) return left != right;
    // Bools and vectors have no order here, so LESS between two bools is false, and the ordering
    // operators aren't even compiled for Vec3.
    if constexpr (std::is_same_v<T, int> || std::is_same_v<T, float>) {
        if (type == COMPARE_TYPE::LESS) return left < right;
        if (type == COMPARE_TYPE::LESS_EQUAL) return left <= right;
        if (type == COMPARE_TYPE::GREATER) return left > right;
        if (type == COMPARE_TYPE::GREATER_EQUAL) return left >= right;
    }
    return false;
}

// The target pack is empty for BTProperty and holds one object for BTValue. Operands of different
// types fail even NOT_EQUAL: int 1 against float 2 gives false.
template<class Value, class... Target>
bool CompareValues(COMPARE_TYPE type, const Value& left, const Value& right, Target&... target) {
    if (left.ValueType() != right.ValueType()) return false;
    switch (left.ValueType()) {
    case BTVALUE_TYPE::INT:
        return Holds(type, left.GetInt(target...), right.GetInt(target...));
    case BTVALUE_TYPE::FLOAT:
        return Holds(type, left.GetFloat(target...), right.GetFloat(target...));
    case BTVALUE_TYPE::BOOL:
        return Holds(type, left.GetBool(target...), right.GetBool(target...));
    case BTVALUE_TYPE::VECTOR3:
        return Holds(type, left.GetVector3(target...), right.GetVector3(target...));
    }
    return false;
}

BTObjectEditorInfo::Names ReadNames(const ClientLogic::RowPtr& row, const char* column) {
    BTObjectEditorInfo::Names result;
    for (const auto& entry : row->GetObject<ClientLogic::Common::ConfigBase::DBCKeyValue>(column)) {
        result.keys.push_back(entry.IntValue);
        // A missing text becomes an empty name, so that names and keys stay in step by position.
        result.names.emplace_back(entry.KeyStr().value_or(""));
    }
    return result;
}

} // namespace

int OBTTools::ConvertStringID(std::string_view name) { return base::StringHash(name); }

std::vector<float> BTValue::ToFloatArray() const {
    // A bound value gives its key whatever its type: after SetKey(VECTOR3, 7) the result is {7},
    // not three numbers.
    if (useBTObjectValue || valueType == BTVALUE_TYPE::INT) return {static_cast<float>(i)};
    if (valueType == BTVALUE_TYPE::FLOAT) return {f};
    if (valueType == BTVALUE_TYPE::BOOL) return {b ? 1.0f : 0.0f};
    return {vector3Value.x, vector3Value.y, vector3Value.z};
}

bool BTValue::Compare(IBTObject& target, COMPARE_TYPE type, const BTValue& left, const BTValue& right) {
    return CompareValues(type, left, right, target);
}

void BTProperty::SetName(std::string value) {
    name = std::move(value);
    id = OBTTools::ConvertStringID(name);
}

bool BTProperty::Compare(const BTProperty& left, const BTProperty& right, COMPARE_TYPE type) {
    return CompareValues(type, left, right);
}

void BTObjectEditorInfo::Load(const ClientLogic::RowPtr& row) {
    // The columns must follow the order of BTVALUE_TYPE, since Of uses the enum's number as the
    // index: BOOL is 2 and finds BoolName.
    std::ranges::transform(std::array{"IntName", "FloatName", "BoolName", "Vector3Name"}, values_,
                           [&](const char* column) { return ReadNames(row, column); });
    conditions = ReadNames(row, "ConditionName");
    actions = ReadNames(row, "ActionName");
}

const BTObjectEditorInfo::Names& BTObjectEditorInfo::Of(BTVALUE_TYPE type) const {
    // Static, because the getters hand out references into it.
    static const Names none;
    const auto index = static_cast<std::size_t>(type);
    return index < std::size(values_) ? values_[index] : none;
}

int BTObjectEditorInfo::Find(int key, BTVALUE_TYPE type) const {
    const std::vector<int>& keys = Of(type).keys;
    const auto found = std::ranges::find(keys, key);
    return found == keys.end() ? -1 : static_cast<int>(found - keys.begin());
}

std::string BTObjectEditorInfo::GetValueName(int key, BTVALUE_TYPE type) const {
    const int index = Find(key, type);
    return index < 0 ? std::string() : base::At(Of(type).names, index);
}

int BTObjectEditorInfo::GetValueKeyByIndex(int index, BTVALUE_TYPE type) const {
    const std::vector<int>& keys = Of(type).keys;
    return index >= 0 && index < std::ssize(keys) ? base::At(keys, index) : 0;
}

// GetValueKeyByIndex gives 0 outside the list; turning 0 away here keeps that answer from matching
// an entry.
int BTObjectEditorInfo::GetIndexByKey(int key, BTVALUE_TYPE type) const { return key < 1 ? -1 : Find(key, type); }

} // namespace OBT
