#include "logic/support/ValueHelper.h"

#include "base/Variant.h"

#include <cmath>
#include <limits>
#include <utility>

namespace ClientLogic {

namespace {

template<class T>
T Parsed(const std::optional<T>& value) {
    if (!value) throw base::FormatError("the text is no value of the type");
    return *value;
}

template<class T, class Integer>
T Narrowed(Integer value) {
    if (!std::in_range<T>(value)) throw base::Overflow("the type can't hold " + std::to_string(value));
    return static_cast<T>(value);
}

template<class T>
T Rounded(double value) {
    const double rounded = std::nearbyint(value);
    // The first number past the range is a power of two, which a double holds exactly; the last one in it need not be.
    const double end = std::ldexp(1.0, std::numeric_limits<T>::digits);
    if (!(rounded >= static_cast<double>(std::numeric_limits<T>::min()) && rounded < end))
        throw base::Overflow("the type can't hold " + base::NumberText(value));
    return static_cast<T>(rounded);
}

} // namespace

bool ValueHelper::IS_INVALID_ID(const base::Variant& src1, const base::Variant& src2) { return !(src1 == src2); }

template<class T>
T ValueHelper::GetValue(const base::Variant& value, T defaultvalue) {
    using Kind = base::Variant::Kind;
    if (value.IsNone()) return defaultvalue;
    if constexpr (std::is_same_v<T, bool>) {
        return value.IsText() ? Parsed(base::ParseBool(value.ToText())) : value.ToBool();
    } else if constexpr (std::is_floating_point_v<T>) {
        return static_cast<T>(value.IsText() ? Parsed(base::ParseDouble(value.ToText())) : value.ToDouble());
    } else {
        switch (value.GetKind()) {
        case Kind::Text:
            if (const auto positive = base::ParseUInt64(value.ToText())) return Narrowed<T>(*positive);
            return Narrowed<T>(Parsed(base::ParseInt64(value.ToText())));
        case Kind::Float:
        case Kind::Double:
            return Rounded<T>(value.ToDouble());
        case Kind::UInt64:
            return Narrowed<T>(value.ToUInt64());
        default:
            return Narrowed<T>(value.ToInt64());
        }
    }
}

template bool ValueHelper::GetValue(const base::Variant&, bool);
template uint8_t ValueHelper::GetValue(const base::Variant&, uint8_t);
template int16_t ValueHelper::GetValue(const base::Variant&, int16_t);
template uint16_t ValueHelper::GetValue(const base::Variant&, uint16_t);
template int32_t ValueHelper::GetValue(const base::Variant&, int32_t);
template uint32_t ValueHelper::GetValue(const base::Variant&, uint32_t);
template int64_t ValueHelper::GetValue(const base::Variant&, int64_t);
template uint64_t ValueHelper::GetValue(const base::Variant&, uint64_t);
template float ValueHelper::GetValue(const base::Variant&, float);
template double ValueHelper::GetValue(const base::Variant&, double);

bool ValueHelper::Memcmp_Byte(std::span<const uint8_t> src1, int32_t src_offset1, std::span<const uint8_t> src2,
                              int32_t src_offset2, int32_t count) {
    const auto inside = [count](std::span<const uint8_t> bytes, int32_t offset) {
        return offset >= 0 && int64_t{offset} + count <= static_cast<int64_t>(bytes.size());
    };
    if (!inside(src1, src_offset1) || !inside(src2, src_offset2)) return false;
    return count <= 0 || std::memcmp(src1.data() + src_offset1, src2.data() + src_offset2, count) == 0;
}

} // namespace ClientLogic

std::string Common::Base::Float3::ToString() const {
    return '(' + base::NumberText(_x) + ',' + base::NumberText(_y) + ',' + base::NumberText(_z) + ')';
}
