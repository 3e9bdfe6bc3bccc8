#pragma once

#include "base/Math.h"
#include "logic/config/ConfigTable.h"
#include "world/actions/ActionBase.h"

namespace Com::GameAction {

/// Reads the entries of a parameter list, which hold fractions as thousandths.
struct ActionTool {
    using Entry = ClientLogic::DBCKeyValue;

    static bool ConvertBool(int value) { return value == 1; }
    static float ConvertFloat(int value) { return static_cast<float>(value) * ConstAction::INT_PARAM_TO_FLOAT; }
    static bool ConvertBool(const Entry& entry) { return ConvertBool(entry.IntValue); }
    static int ConvertInt(const Entry& entry) { return entry.IntValue; }
    static float ConvertFloat(const Entry& entry) { return ConvertFloat(entry.IntValue); }
    /// Zero for fewer than three numbers.
    static base::Vec3 ConvertVector3(std::span<const int> numbers, float unit = ConstAction::INT_PARAM_TO_FLOAT) {
        if (numbers.size() < 3) return {};
        const auto at = [&](std::size_t i) { return static_cast<float>(numbers[i]) * unit; };
        return {at(0), at(1), at(2)};
    }
    static base::Vec3 ConvertVector3(const Entry& entry) { return ConvertVector3(entry.IntArray); }
    /// Zero for none.
    static base::Vec3 ConvertVector3(const ClientLogic::DBCPtr& entry) {
        return entry ? ConvertVector3(*entry) : base::Vec3();
    }

    // By their place in a list, which may be too short for them.
    using List = ClientLogic::DBCList;
    static int IntAt(const List& list, std::size_t i, int absent = 0) {
        return i < list.size() ? list[i].IntValue : absent;
    }
    static bool BoolAt(const List& list, std::size_t i, bool absent = false) {
        return ConvertBool(IntAt(list, i, absent));
    }
    static float FloatAt(const List& list, std::size_t i) { return ConvertFloat(IntAt(list, i)); }
    static base::Vec3 VectorAt(const List& list, std::size_t i) {
        return i < list.size() ? ConvertVector3(list[i]) : base::Vec3();
    }
};

} // namespace Com::GameAction
