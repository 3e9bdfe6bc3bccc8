/*
 * Lets scripts read and write packet bytes and convert values between number types and raw bytes.
 * A script makes a ScriptStream, gives it a buffer through Init, and then uses the operations of
 * PacketStream on it; streams lent by the client offer the same operations on their own buffer.
 * Adapters turn nil, type names and arrays into what the typed C++ functions expect. Since script
 * numbers carry no width, the type comes from the name of the operation, from a type name handled
 * by WithType, or from the element type of an array.
 */
#include "api/logic/LogicScripts.h"
#include "logic/wire/PacketStream.h"

// PacketStream and ValueHelper. A plain number of a script has no width, so of the overloads that differ by width
// scripts reach those for booleans and 64-bit values; the others have names of their own.

namespace ClientLogic {

namespace {

using script::Array;
using Bytes = std::span<uint8_t>;

/// A stream that a script made. It keeps its buffer, and only it can be given another one: those that the client lends
/// stay on their message.
class ScriptStream : public PacketStream {
public:
    // Bound to scripts as Init. It may be called again to move the stream to another buffer.
    void Attach(const Array<uint8_t>& buffer, std::optional<int32_t> max_size) {
        // The stream works on the memory of the array, not on a copy. An array without an owner
        // cannot be kept alive from here, so it is refused before the stream changes.
        if (!buffer.Owner()) throw base::ArgumentError("the buffer may end before the stream");
        // Without max_size the largest int32_t, 2147483647, is passed, so the script sets no
        // smaller limit.
        Init(buffer.Values(), max_size.value_or(std::numeric_limits<int32_t>::max()));
        // Stored after Init, so the former buffer is let go only once the stream has moved to the
        // new one, and is kept if Init throws.
        buffer_ = buffer.Owner();
    }

private:
    // Held for its lifetime alone, hence void. The script may drop its array while the stream goes
    // on using the memory.
    std::shared_ptr<void> buffer_;
};

/// No values are no array.
template<class T>
std::optional<Array<T>> ArrayOrNone(std::vector<T> values) {
    // Scripts must therefore test the result for nil, not for a length of 0.
    if (values.empty()) return {};
    return Array<T>(std::move(values));
}

template<bool (PacketStream::*Write)(std::string_view)>
bool WriteText(PacketStream& stream, std::optional<std::string_view> value) {
    // An empty text is a text and gets written; a missing one is left to base::Deref, which is
    // given the name to report.
    return (stream.*Write)(base::Deref(value, "the text"));
}
template<bool (PacketStream::*Read)(std::string&)>
bool ReadText(PacketStream& stream, std::optional<std::string>& value) {
    // Read into a local first: on failure the function returns before the assignment, so the
    // script keeps its old value and never sees half a text.
    std::string text;
    if (!(stream.*Read)(text)) return false;
    value = std::move(text);
    return true;
}

/// The given array only says how many values to read; they come back in a new one.
template<class T, bool (PacketStream::*Read)(std::span<T>)>
std::optional<Array<T>> ReadArray(PacketStream& stream, std::span<const T> model) {
    // The vector is sized before the read because the length of the span tells Read how many
    // values to take. A model of 4 shorts gives 4 new ones; an empty model gives nil.
    std::vector<T> values(model.size());
    (stream.*Read)(values);
    return ArrayOrNone(std::move(values));
}

template<class T>
bool WriteValue(PacketStream& stream, T value) {
    // Naming T keeps the width that the overload stands for: the int64_t version takes 8 bytes,
    // however small the number.
    return stream.Write<T>(value);
}
template<class T>
bool ReadValue(PacketStream& stream, T& value) {
    // The variable passed in does two jobs: its type picks the overload, and the value read comes
    // back in it.
    return stream.Read(value);
}
/// Without this overload a plain number would pass for a 64-bit one, and take 8 bytes.
void RefuseNumber(PacketStream&, double) {
    // Thrown before the stream is touched, so a script that catches the error can go on from the
    // same position.
    throw base::ArgumentError("a number has no width: use an operation that names one, as WriteInt or ReadInt");
}

// Write and Read gather several operations under one name, each with RefuseNumber for plain
// numbers. Write(5) thus raises an error where WriteInt(5) works, while arrays find their overload
// by element type. The uint64_t form of Read accepts a further bool that has no effect.
void RegisterStream(script::State& state) {
    using Stream = PacketStream;
    // Each of these four is bound twice, under a name of its own and as an overload of Read, so
    // both always behave alike.
    constexpr auto readShorts = &ReadArray<int16_t, &Stream::ReadArrayShort>;
    constexpr auto readUShorts = &ReadArray<uint16_t, &Stream::ReadArrayUShort>;
    constexpr auto readInts = &ReadArray<int32_t, &Stream::ReadArrayInt>;
    constexpr auto readUInts = &ReadArray<uint32_t, &Stream::ReadArrayUInt>;

    auto stream = OpenClass<Stream>(state, "PacketStream");
    // Scripts know a single class, PacketStream. Registering its base lets a ScriptStream be used
    // wherever a PacketStream is expected.
    base::ClassRegistry::Register<ScriptStream>("ClientLogic.ScriptStream").Base<Stream>();
    // The constructor makes the derived class, because Init is a member of ScriptStream. A new
    // stream has no buffer yet, so Init comes before any read or write.
    stream.Constructor([] { return std::make_shared<ScriptStream>(); })
        .Function("Init", &ScriptStream::Attach)
        .Function("GetReadSize", &Stream::GetReadSize)
        .Function("GetWriteSize", &Stream::GetWriteSize)
        .Function("IsFail", &Stream::IsFail)
        .Function("WriteBool", &Stream::WriteBool)
        .Function("WriteByte", &Stream::WriteByte)
        .Function("WriteShort", &Stream::WriteShort)
        .Function("WriteUShort", &Stream::WriteUShort)
        .Function("WriteInt", &Stream::WriteInt)
        .Function("WriteUInt", &Stream::WriteUInt)
        .Function("WriteLong", &Stream::WriteLong)
        .Function("WriteULong", &Stream::WriteULong)
        .Function("WriteFloat", &Stream::WriteFloat)
        .Function("ReadBool", &Stream::ReadBool)
        .Function("ReadByte", &Stream::ReadByte)
        .Function("ReadShort", &Stream::ReadShort)
        .Function("ReadUShort", &Stream::ReadUShort)
        .Function("ReadInt", &Stream::ReadInt)
        .Function("ReadUInt", &Stream::ReadUInt)
        .Function("ReadLong", &Stream::ReadLong)
        .Function("ReadULong", &Stream::ReadULong)
        .Function("ReadFloat", &Stream::ReadFloat)
        .Function("WriteString", &WriteText<&Stream::WriteString>)
        .Function("WriteUShortString", &WriteText<&Stream::WriteUShortString>)
        .Function("WriteByteString", &WriteText<&Stream::WriteByteString>)
        .Function("ReadString", &ReadText<&Stream::ReadString>)
        .Function("ReadUShortString", &ReadText<&Stream::ReadUShortString>)
        .Function("ReadByteString", &ReadText<&Stream::ReadByteString>)
        .Function("WriteWriteSize", &Stream::WriteWriteSize)
        .Function("ReadReadSize", &Stream::ReadReadSize)
        .Function("WriteArrayByte", &Stream::WriteArrayByte)
        .Function("WriteArrayShort", &Stream::WriteArrayShort)
        .Function("WriteArrayUShort", &Stream::WriteArrayUShort)
        .Function("WriteArrayInt", &Stream::WriteArrayInt)
        .Function("WriteArrayUInt", &Stream::WriteArrayUInt)
        .Function("ReadArrayByte", &Stream::ReadArrayByte)
        .Function("ReadArrayShort", readShorts)
        .Function("ReadArrayUShort", readUShorts)
        .Function("ReadArrayInt", readInts)
        .Function("ReadArrayUInt", readUInts)
        .Function("Write", &RefuseNumber, &WriteValue<bool>, &WriteValue<int64_t>, &WriteValue<uint64_t>,
                  &Stream::WriteWriteSize, &Stream::WriteArrayByte, &Stream::WriteArrayShort, &Stream::WriteArrayUShort,
                  &Stream::WriteArrayInt, &Stream::WriteArrayUInt)
        .Function(
            "Read", &RefuseNumber, &ReadValue<bool>, &ReadValue<int64_t>,
            +[](Stream& from, uint64_t& value, std::optional<bool> /*convert*/) { return from.Read(value); },
            &Stream::ReadReadSize, &Stream::ReadArrayByte, readShorts, readUShorts, readInts, readUInts);
}

/// Scripts name a type where C++ gives a template argument.
template<class F>
base::Variant WithType(std::string_view type, F&& use) {
    // Calls use with a zero of the named type, from which the callback learns T. All branches are
    // compiled, so a callback must accept every type listed and return something that a Variant
    // can hold. Names must match exactly, including case.
    if (type == "bool") return use(bool());
    if (type == "byte") return use(uint8_t());
    if (type == "short") return use(int16_t());
    // A char is treated as a 16-bit unsigned number, so "char" and "ushort" give the same results
    // throughout.
    if (type == "ushort" || type == "char") return use(uint16_t());
    if (type == "int") return use(int32_t());
    if (type == "uint") return use(uint32_t());
    if (type == "long") return use(int64_t());
    if (type == "ulong") return use(uint64_t());
    if (type == "float") return use(float());
    // Other names, such as "double" or "Int", end here instead of falling back to some default
    // width.
    throw base::ArgumentError("'" + std::string(type) + "' is no type of value");
}

/// A plain number stands for an id of 32 bits, signed or not. Compare narrower ones with their INVALID_ID.
bool IsInvalidNumber(double id) {
    // A double holds every 32-bit integer exactly, so comparing with == is precise. That is not
    // true of 64 bits, which is why those ids have overloads of their own.
    return id == ValueHelper::INVALID_ID<int32_t>() || id == ValueHelper::INVALID_ID<uint32_t>();
}

template<auto Decode>
auto DecodeOrZero(std::optional<Bytes> bytes) {
    // Nil and an empty array look the same to Decode: both arrive as a span of length 0.
    return Decode(bytes.value_or(Bytes()));
}
template<class T>
std::optional<Array<T>> BytesTo(Bytes bytes) {
    // Goes through ArrayOrNone, so bytes that yield no values give nil.
    return ArrayOrNone(ValueHelper::BytesTo<T>(bytes));
}
template<class T>
Array<uint8_t> ToBytes(std::span<const T> values) {
    // Unlike BytesTo this returns an array even when there are no values. The bytes are a new
    // array, independent of the input.
    return Array<uint8_t>(ValueHelper::ToBytes(values));
}

void RegisterValueHelper(script::State& state) {
    using Helper = ValueHelper;
    using script::Over;
    // Helpers that are templates are listed once for each type that scripts can tell apart; the
    // double version serves plain numbers. Where the type cannot be seen from the arguments, as
    // for INVALID_ID or SizeOf, the script names it and WithType picks the version.
    state.GetModule("ClientLogic.ValueHelper")
        .Function(
            "INVALID_ID",
            [](std::string_view type) { return WithType(type, []<class T>(T) { return Helper::INVALID_ID<T>(); }); })
        .Function(
            "SizeOf",
            [](std::string_view type) { return WithType(type, [](auto value) { return Helper::SizeOf(value); }); })
        .Function(
            "IS_VALID", +[](double id) { return !IsInvalidNumber(id); }, &Helper::IS_VALID<bool>,
            &Helper::IS_VALID<int64_t>, &Helper::IS_VALID<uint64_t>)
        .Function("IS_INVALID_ID", &IsInvalidNumber, Over<bool(bool)>(&Helper::IS_INVALID_ID),
                  Over<bool(int64_t)>(&Helper::IS_INVALID_ID), Over<bool(uint64_t)>(&Helper::IS_INVALID_ID),
                  Over<bool(const base::Variant&, const base::Variant&)>(&Helper::IS_INVALID_ID))
        .Function("GetValue",
                  [](std::string_view type, const base::Variant& value, const base::Variant& defaultvalue) {
                      return WithType(type, [&]<class T>(T zero) {
                          // Works from the inside out: the default is converted first, with zero
                          // as its own fallback, and the result is the fallback for the value. For
                          // "int" with an unusable value and a default of 7 this gives 7; if
                          // neither can be used, 0.
                          return Helper::GetValue(value, Helper::GetValue(defaultvalue, zero));
                      });
                  })
        .Function("GetByteToObject",
                  [](std::string_view type, Bytes data, int32_t size) {
                      return WithType(type, [&]<class T>(T) { return Helper::GetByteToObject<T>(data, size); });
                  })
        .Function("GetObjectToByte",
                  [](std::string_view type, const base::Variant& obj) {
                      return WithType(type, [&]<class T>(T zero) {
                          // The object is first brought to type T, with zero as fallback, so the
                          // type name decides how many bytes come out. The array is held by a
                          // shared_ptr because it must outlive this call inside the Variant.
                          return base::ObjectRef(
                              std::make_shared<Array<uint8_t>>(Helper::GetObjectToByte(Helper::GetValue(obj, zero))));
                      });
                  })
        .Function("FIX_VALUE", &Helper::FIX_VALUE<double>, &Helper::FIX_VALUE<int64_t>, &Helper::FIX_VALUE<uint64_t>)
        .Function("Between", &Helper::Between<double>)
        .Function("MAX", &Helper::MAX)
        .Function("MIN", &Helper::MIN)
        .Function("FLOAT_IS_ZERO", &Helper::FLOAT_IS_ZERO)
        .Function("UpperBound", &Helper::UpperBound)
        .Function("fabs", &Helper::fabs)
        .Function("INT64_TO_UINT64", &Helper::INT64_TO_UINT64)
        .Function("UINT64_TO_INT64", &Helper::UINT64_TO_INT64)
        .Function("UINT_TO_INT", &Helper::UINT_TO_INT)
        .Function("USHORT_TO_SHORT", &Helper::USHORT_TO_SHORT)
        .Function("SHORT_TO_USHORT", &Helper::SHORT_TO_USHORT)
        .Function("INT_TO_UINT", &Helper::INT_TO_UINT)
        .Function("INT64_TO_INT", &Helper::INT64_TO_INT)
        .Function("INT64_TO_UINT", &Helper::INT64_TO_UINT)
        .Function("UINT64_TO_INT", &Helper::UINT64_TO_INT)
        .Function("UINT64_TO_UINT", &Helper::UINT64_TO_UINT)
        .Function("INT64_TO_BYTE", &Helper::INT64_TO_BYTE)
        .Function("SHORT_TO_BYTE", &Helper::SHORT_TO_BYTE)
        .Function("USHORT_TO_BYTE", &Helper::USHORT_TO_BYTE)
        .Function("INT64_TO_USHORT", &Helper::INT64_TO_USHORT)
        .Function("INT64_TO_SHORT", &Helper::INT64_TO_SHORT)
        .Function("INT_TO_BYTE", &Helper::INT_TO_BYTE)
        .Function("INT_TO_SHORT", &Helper::INT_TO_SHORT)
        .Function("INT_TO_USHORT", &Helper::INT_TO_USHORT)
        .Function("ToUShort", &DecodeOrZero<&Helper::ToUShort>)
        .Function("ToUInt", &DecodeOrZero<&Helper::ToUInt>)
        .Function("ToULong", &DecodeOrZero<&Helper::ToULong>)
        .Function("UShortToByte", &Helper::UShortToByte)
        .Function("UIntToByte", &Helper::UIntToByte)
        .Function("ULongToByte", &Helper::ULongToByte)
        .Function("BytesToUints", &BytesTo<uint32_t>)
        .Function("BytesToInts", &BytesTo<int32_t>)
        .Function("BytesTo",
                  [](std::string_view type, Bytes bytes) {
                      // The return type is spelled out because the branches differ: for bool and
                      // float the body only throws, and would otherwise be deduced as void, which
                      // WithType cannot return.
                      return WithType(type, [&]<class T>(T) -> base::Variant {
                          // Decided at compile time, so BytesTo is never instantiated for these
                          // two types. A script that names one gets the error when it calls.
                          if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, float>) {
                              throw base::ArgumentError("arrays hold integers");
                          } else {
                              // Nil has to pass through a second time here: values is empty when
                              // no integers came out, and an empty Variant stands for that.
                              // Otherwise the array moves into an object that scripts can hold.
                              const auto values = BytesTo<T>(bytes);
                              return values ? base::ObjectRef(std::make_shared<Array<T>>(*values)) : base::Variant();
                          }
                      });
                  })
        .Function("UintsToBytes", &ToBytes<uint32_t>)
        .Function("IntsToBytes", &ToBytes<int32_t>)
        .Function("ToBytes", &ToBytes<uint8_t>, &ToBytes<int16_t>, &ToBytes<uint16_t>, &ToBytes<int32_t>,
                  &ToBytes<uint32_t>)
        .Function("Memset", &Helper::Memset<uint8_t>, &Helper::Memset<int16_t>, &Helper::Memset<uint16_t>,
                  &Helper::Memset<int32_t>, &Helper::Memset<uint32_t>, &Helper::Memset<int64_t>,
                  &Helper::Memset<uint64_t>)
        .Function("Memcmp_Byte", &Helper::Memcmp_Byte)
        .Function("ToMaskUint", &Helper::ToMaskUint);
}

} // namespace

// Neither helper uses what the other registers, so their order is free.
void RegisterStreamScripts(script::State& state) {
    RegisterStream(state);
    RegisterValueHelper(state);
}

} // namespace ClientLogic
