#pragma once

#include "base/Error.h"
#include "base/Numbers.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <span>
#include <string>
#include <type_traits>
#include <vector>

namespace base {
class Variant;
}

namespace ClientLogic {

/// Invalid ids, ranges, narrowing and byte packing: the small rules that messages, records and modules share.
class ValueHelper {
public:
    /// What an id field of the type holds when it names nothing: all bits set for integers, 0 for floats and bools,
    /// null for pointers.
    template<class T>
    static constexpr T INVALID_ID() {
        if constexpr (std::is_pointer_v<T>)
            return nullptr;
        else if constexpr (std::is_floating_point_v<T> || std::is_same_v<T, bool>)
            return T();
        else {
            static_assert(std::is_integral_v<T>, "no invalid id is defined for this type");
            return static_cast<T>(-1);
        }
    }
    template<class T>
    static constexpr bool IS_VALID(T x) {
        return x != INVALID_ID<T>();
    }
    template<class T>
    static constexpr bool IS_INVALID_ID(T x) {
        return x == INVALID_ID<T>();
    }
    /// Whether the two differ, in kind or in value.
    static bool IS_INVALID_ID(const base::Variant& src1, const base::Variant& src2);

    /// The lower bound is tested first, so it wins where the bounds cross.
    template<class T>
    static constexpr T FIX_VALUE(T x, std::type_identity_t<T> min, std::type_identity_t<T> max) {
        return x <= min ? min : x > max ? max : x;
    }
    /// src3 itself is outside.
    template<class T>
    static constexpr bool Between(T src1, std::type_identity_t<T> src2, std::type_identity_t<T> src3) {
        return src2 <= src1 && src1 < src3;
    }
    static constexpr int32_t MAX(int32_t x1, int32_t x2) { return x1 > x2 ? x1 : x2; }
    static constexpr int32_t MIN(int32_t x1, int32_t x2) { return x1 < x2 ? x1 : x2; }
    static constexpr bool FLOAT_IS_ZERO(float ft) { return -0.001f < ft && ft < 0.001f; }
    /// The nearest integer; halves go away from zero.
    static int32_t UpperBound(float x) { return base::ToInt32(x >= 0 ? x + 0.5f : x - 0.5f); }
    static constexpr float fabs(float src) { return src <= 0 ? 0 - src : src; }

    // Each keeps the low bits.
    static constexpr uint64_t INT64_TO_UINT64(int64_t x) { return static_cast<uint64_t>(x); }
    static constexpr int64_t UINT64_TO_INT64(uint64_t x) { return static_cast<int64_t>(x); }
    static constexpr int32_t UINT_TO_INT(uint32_t x) { return static_cast<int32_t>(x); }
    static constexpr int16_t USHORT_TO_SHORT(uint16_t x) { return static_cast<int16_t>(x); }
    static constexpr uint16_t SHORT_TO_USHORT(int16_t x) { return static_cast<uint16_t>(x); }
    static constexpr uint32_t INT_TO_UINT(int32_t x) { return static_cast<uint32_t>(x); }
    static constexpr int32_t INT64_TO_INT(int64_t x) { return static_cast<int32_t>(x); }
    static constexpr uint32_t INT64_TO_UINT(int64_t x) { return static_cast<uint32_t>(x); }
    static constexpr int32_t UINT64_TO_INT(uint64_t x) { return static_cast<int32_t>(x); }
    static constexpr uint32_t UINT64_TO_UINT(uint64_t x) { return static_cast<uint32_t>(x); }
    static constexpr uint8_t INT64_TO_BYTE(int64_t x) { return static_cast<uint8_t>(x); }
    static constexpr uint8_t SHORT_TO_BYTE(int16_t x) { return static_cast<uint8_t>(x); }
    static constexpr uint8_t USHORT_TO_BYTE(uint16_t x) { return static_cast<uint8_t>(x); }
    static constexpr uint16_t INT64_TO_USHORT(int64_t x) { return static_cast<uint16_t>(x); }
    static constexpr int16_t INT64_TO_SHORT(int64_t x) { return static_cast<int16_t>(x); }
    static constexpr uint8_t INT_TO_BYTE(int32_t x) { return static_cast<uint8_t>(x); }
    static constexpr int16_t INT_TO_SHORT(int32_t x) { return static_cast<int16_t>(x); }
    static constexpr uint16_t INT_TO_USHORT(int32_t x) { return static_cast<uint16_t>(x); }

    // Little-endian bytes to values and back. A wrong length reads as 0; the writers need room for the value.
    static uint16_t ToUShort(std::span<const uint8_t> b) { return Value<uint16_t>(b); }
    static uint32_t ToUInt(std::span<const uint8_t> b) { return Value<uint32_t>(b); }
    static uint64_t ToULong(std::span<const uint8_t> b) { return Value<uint64_t>(b); }
    static void UShortToByte(std::span<uint8_t> b, uint16_t u) { Store(b, u); }
    static void UIntToByte(std::span<uint8_t> b, uint32_t u) { Store(b, u); }
    static void ULongToByte(std::span<uint8_t> b, uint64_t u) { Store(b, u); }

    /// Empty unless the bytes are a whole number of values.
    template<class T>
    static std::vector<T> BytesTo(std::span<const uint8_t> bytes) {
        if (bytes.size() % sizeof(T) != 0) return {};
        std::vector<T> values(bytes.size() / sizeof(T));
        if (!values.empty()) std::memcpy(values.data(), bytes.data(), bytes.size());
        return values;
    }
    template<class T>
    static std::vector<uint8_t> ToBytes(std::span<const T> values) {
        const auto* bytes = reinterpret_cast<const uint8_t*>(values.data());
        return {bytes, bytes + values.size_bytes()};
    }
    static std::vector<uint32_t> BytesToUints(std::span<const uint8_t> bytes) { return BytesTo<uint32_t>(bytes); }
    static std::vector<int32_t> BytesToInts(std::span<const uint8_t> bytes) { return BytesTo<int32_t>(bytes); }
    static std::vector<uint8_t> UintsToBytes(std::span<const uint32_t> uints) { return ToBytes(uints); }
    static std::vector<uint8_t> IntsToBytes(std::span<const int32_t> ints) { return ToBytes(ints); }

    /// The size of a value in native structures, 4 for a bool. No message size is built from it: on the wire, and in
    /// the sizes that messages report, a bool counts 1.
    template<class T>
    static constexpr int32_t SizeOf(const T& = T()) {
        static_assert(std::is_trivially_copyable_v<T>);
        return std::is_same_v<T, bool> ? 4 : static_cast<int32_t>(sizeof(T));
    }
    /// The value that the first `size` bytes hold in native layout. ArgumentError when they are too few for it, or more
    /// than there are.
    template<class T>
    static T GetByteToObject(std::span<const uint8_t> data, int32_t size) {
        if (size < SizeOf<T>() || size > std::ssize(data)) throw base::ArgumentError("too few bytes for the value");
        Native<T> value;
        std::memcpy(&value, data.data(), sizeof(value));
        return static_cast<T>(value);
    }
    /// The native layout of a value, with zeros where it has padding.
    template<class T>
    static std::vector<uint8_t> GetObjectToByte(const T& obj) {
        Native<T> value = obj;
        std::vector<uint8_t> bytes(SizeOf(obj));
        const auto copy = [&](const char*, const auto& member, const auto&...) {
            const auto offset = reinterpret_cast<const char*>(&member) - reinterpret_cast<const char*>(&value);
            std::memcpy(bytes.data() + offset, &member, sizeof member);
        };
        if constexpr (std::is_class_v<Native<T>>)
            value.Fields(copy);
        else
            copy("", value);
        return bytes;
    }

    /// A number, bool or text as a T that is a number or a bool; `defaultvalue` for none. Fractions round to the
    /// nearest integer, halves to the even one. Overflow outside the range of T, FormatError for a text that spells no
    /// T, InvalidCast for other kinds.
    template<class T>
    static T GetValue(const base::Variant& value, T defaultvalue);

    /// Sets the values from offset_buf on; `size` is the index where it ends, not a count.
    template<class T>
    static void Memset(std::span<T> buf, std::type_identity_t<T> val, int32_t size, int32_t offset_buf) {
        const auto end = static_cast<int32_t>(std::min<std::size_t>(buf.size(), size < 0 ? 0 : size));
        for (int32_t i = offset_buf < 0 ? 0 : offset_buf; i < end; ++i) buf[i] = val;
    }
    /// False also when a range does not lie inside its array.
    static bool Memcmp_Byte(std::span<const uint8_t> src1, int32_t src_offset1, std::span<const uint8_t> src2,
                            int32_t src_offset2, int32_t count);
    /// arg1 in the low half, arg2 in the high one.
    static constexpr uint32_t ToMaskUint(uint16_t arg1, uint16_t arg2) { return arg1 | uint32_t{arg2} << 16; }

private:
    template<class T>
    using Native = std::conditional_t<std::is_same_v<T, bool>, int32_t, T>;

    template<class T>
    static T Value(std::span<const uint8_t> bytes) {
        T value = 0;
        if (bytes.size() == sizeof(T)) std::memcpy(&value, bytes.data(), sizeof(T));
        return value;
    }
    template<class T>
    static void Store(std::span<uint8_t> bytes, T value) {
        if (bytes.size() < sizeof(T)) base::ThrowIndexOutOfRange(sizeof(T), bytes.size());
        std::memcpy(bytes.data(), &value, sizeof(T));
    }
};

/// The invalid id of whatever type it meets: `uint32_t ObjID = INVALID_ID;`, `if (member.ObjID == INVALID_ID)`.
struct InvalidId {
    template<class T>
        requires std::is_arithmetic_v<T>
    constexpr operator T() const {
        return ValueHelper::INVALID_ID<T>();
    }
    template<class T>
        requires std::is_arithmetic_v<T>
    friend constexpr bool operator==(T id, InvalidId) {
        return ValueHelper::IS_INVALID_ID(id);
    }
};
inline constexpr InvalidId INVALID_ID;

/// Eight bytes that socket event arguments read and write as any scalar.
union AutoVar {
    constexpr AutoVar() : AVULong(0) {}
    explicit constexpr AutoVar(uint16_t arg) : AVULong(arg) {}
    explicit constexpr AutoVar(uint64_t arg) : AVULong(arg) {}
    /// The bits of var1, and those of var2 moved up.
    static AutoVar ToMask(AutoVar var1, AutoVar var2, uint8_t offset) {
        return AutoVar(var1.AVULong | var2.AVULong << (offset & 63));
    }

    bool AVBool;
    char16_t AVChar;
    uint8_t AVByte;
    int16_t AVShort;
    uint16_t AVUshort;
    int32_t AVInt;
    uint32_t AVUInt;
    int64_t AVLong;
    uint64_t AVULong;
    float AVFloat;
    double AVDouble;
};

} // namespace ClientLogic

namespace Common::Base {

/// Three floats of a configuration cell.
struct Float3 {
    float _x = 0, _y = 0, _z = 0;

    /// 0, 1 and 2 name the components; other indexes change nothing.
    void Set(int32_t index, float value) {
        if (index == 0) _x = value;
        if (index == 1) _y = value;
        if (index == 2) _z = value;
    }
    std::string ToString() const; // "(1,2.5,3)"
    friend bool operator==(const Float3&, const Float3&) = default;
};

} // namespace Common::Base

namespace ClientLogic {
namespace Common = ::Common;
}
