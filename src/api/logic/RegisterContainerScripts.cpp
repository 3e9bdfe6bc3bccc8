/*
 * Binds byte arrays, bit arrays, fixed strings and value lists to scripts, in the form whose
 * capacity is chosen at construction. The helpers open a container through OpenContainer, which
 * gives it the packet functions, and then chain on what is particular to it. The classes opened
 * here are also the bases under which Records.h registers containers of a fixed capacity, so a
 * function changed here changes for the fields of records too.
 */
#include "api/logic/LogicScripts.h"
#include "logic/wire/Record.h"

// The containers of values. An instance of a template has its type behind its name: CArray_int, FixedString_byte.

namespace ClientLogic {

namespace {

using script::Over;

// GetPacketSize, Read and Write must each name a single function in C, because their addresses are
// taken here without picking an overload. The class is returned so that the caller can go on
// adding to it.
template<class C>
script::ClassModule<C> OpenContainer(script::State& state, const std::string& name) {
    auto container = OpenClass<C>(state, name);
    container.Function("GetPacketSize", &C::GetPacketSize).Function("Read", &C::Read).Function("Write", &C::Write);
    return container;
}

// T has to be named by the caller, since it cannot be deduced from C. The index goes to operator[]
// as the script gave it, with no shift and no range check here; reading uses the constant operator
// and writing assigns through the other one.
template<class C, class T>
void AddValueOperations(script::ClassModule<C>& container) {
    container
        .Indexer([](const C& list, int32_t index) { return list[index]; },
                 [](C& list, int32_t index, T value) { list[index] = value; })
        .Function("GetSize", &C::GetSize)
        .Function("Add", &C::Add)
        .Function("Find", &C::Find)
        .Function("Remove", &C::Remove)
        .Function("Compare", &C::Compare)
        .Function("CopyFrom", &C::CopyFrom);
}

/// All comparers of a type say the same, so the containers that scripts make have no need to keep theirs.
template<class T>
void RegisterValueContainers(script::State& state, const std::string& type, const std::string& comparerName) {
    using Comparer = ComparerCustomArrayValue<T>;
    // The comparer's name ends in comparerName, not in type: CArray_uint goes with
    // ComparerCustomArrayValueUInt. The const_cast is there because ProcessWide takes a reference
    // that is not constant.
    OpenClass<Comparer>(state, "ComparerCustomArrayValue" + comparerName)
        .New()
        .Function("GetStaticIns", [] { return ProcessWide(const_cast<Comparer&>(Comparer::GetStaticIns())); })
        .Function("Compare", &Comparer::Compare);

    using Fixed = CArray<T>;
    auto array = OpenContainer<Fixed>(state, "CArray_" + type);
    AddValueOperations<Fixed, T>(array);
    // The comparer holds the second place among the arguments and is not passed on, so the default
    // value is the third.
    array
        .Constructor([](int32_t max_num, const Comparer&, T default_val) {
            return std::make_shared<Fixed>(max_num, default_val);
        })
        .Function("GetBuf", &Fixed::GetBuf)
        .Function("GetMaxSize", &Fixed::GetMaxSize)
        .Function("Set", &Fixed::Set)
        .Function("IsEmpty", &Fixed::IsEmpty)
        .Function("IsFull", &Fixed::IsFull)
        .Function("CleanUp", &Fixed::CleanUp);

    using Counted = CustomArrayValue<T>;
    auto list = OpenContainer<Counted>(state, "CustomArrayValue_" + type);
    AddValueOperations<Counted, T>(list);
    // The second form has the name of the count's type between the capacity and the comparer. Set
    // takes its index as a byte and so names slots 0 to 255, while the indexer takes an int32_t.
    // CleanUp accepts an argument and ignores it.
    list.Constructor(
            [](int32_t max_num, const Comparer&) { return std::make_shared<Counted>(max_num); },
            [](int32_t max_num, std::string_view countType, const Comparer&) {
                // The comparison is exact: "byte" gives 1, "ushort" gives 2, and any other text,
                // "int" or "Byte" for instance, gives 4 without an error.
                return std::make_shared<Counted>(max_num, countType == "byte" ? 1 : countType == "ushort" ? 2 : 4);
            })
        .Function("GetMaxNum", &Counted::GetMaxNum)
        .Function("SetSize", &Counted::SetSize)
        .Function("ToArray", &Counted::ToArray)
        .Function("Set", [](Counted& values, uint8_t vIdx, T var) { values.Set(vIdx, var); })
        .Function("CleanUp", [](Counted& values, std::optional<int32_t> /*memset_val*/) { values.CleanUp(); });
}

// Zero is let through and a negative number throws: Capacity(0) returns 0, Capacity(-1) reports "a
// capacity of -1".
int32_t Capacity(int32_t max_num) {
    if (max_num < 0) throw base::Overflow("a capacity of " + std::to_string(max_num));
    return max_num;
}

template<class Length>
void RegisterFixedString(script::State& state, const std::string& type) {
    using Text = FixedString<Length>;
    OpenContainer<Text>(state, "FixedString_" + type)
        .Constructor([](int32_t max_num) { return std::make_shared<Text>(Capacity(max_num)); })
        .Function(
            "SetString",
            [](Text& text, std::optional<std::string_view> value) { text.SetString(base::Deref(value, "the text")); })
        .Function("GetString", &Text::GetString)
        .Function("CleanUp", &Text::CleanUp)
        .Function("CopyFrom", &Text::CopyFrom);
}

void RegisterBytesAndBits(script::State& state) {
    using Bytes = CustomArrayByte<>;
    OpenContainer<Bytes>(state, "CustomArrayByte")
        .New<int32_t>()
        .Function("GetMaxNum", &Bytes::GetMaxNum)
        .Function("SetString", &Bytes::SetString)
        .Function("GetString", &Bytes::GetString)
        .Function("Compare", &Bytes::Compare)
        .Function("CopyTo", &Bytes::CopyTo)
        .Function("CopyFrom", Over<void(const Bytes&)>(&Bytes::CopyFrom),
                  Over<void(std::span<const uint8_t>)>(&Bytes::CopyFrom))
        .Function("GetBuf", Over<std::span<uint8_t>()>(&Bytes::GetBuf))
        .Function("CleanUp", [](Bytes& bytes, std::optional<int32_t> /*memset_val*/) { bytes.CleanUp(); });

    using Bits = CustomBitArray<>;
    // Compare is bound a second time as __eq, the name of Lua's metamethod for ==. Get without a
    // default value uses false, and CleanUp takes either no arguments or two numbers.
    OpenContainer<Bits>(state, "CustomBitArray")
        .Constructor([](int32_t max_num) { return std::make_shared<Bits>(Capacity(max_num)); })
        .Indexer(&Bits::operator[], &Bits::Set)
        .Function("Get", [](const Bits& bits, int32_t idx,
                            std::optional<bool> defaultval) { return bits.Get(idx, defaultval.value_or(false)); })
        .Function("Set", &Bits::Set)
        .Function("GetMaxNum", &Bits::GetMaxNum)
        .Function("GetValidNum", &Bits::GetValidNum)
        .Function("GetData", &Bits::GetData)
        .Function("CopyFrom", &Bits::CopyFrom)
        .Function("Compare", &Bits::Compare)
        .Function("__eq", &Bits::Compare)
        .Function("CleanUp", Over<void()>(&Bits::CleanUp), Over<void(int32_t, int32_t)>(&Bits::CleanUp));
}

} // namespace

// The suffixes are names for scripts, not C++ types: "long" is int64_t on every platform. A CArray
// or CustomArrayValue of another value type in a record needs its class of any capacity opened as
// well, because Records::Derive gives the fixed one a base and no functions of its own.
void RegisterContainerScripts(script::State& state) {
    RegisterBytesAndBits(state);
    RegisterFixedString<uint8_t>(state, "byte");
    RegisterFixedString<uint16_t>(state, "ushort");
    RegisterFixedString<int32_t>(state, "int");
    RegisterValueContainers<uint8_t>(state, "byte", "Byte");
    RegisterValueContainers<int16_t>(state, "short", "Short");
    RegisterValueContainers<uint16_t>(state, "ushort", "Ushort");
    RegisterValueContainers<int32_t>(state, "int", "Int");
    RegisterValueContainers<uint32_t>(state, "uint", "UInt");
    RegisterValueContainers<int64_t>(state, "long", "Long");
    RegisterValueContainers<uint64_t>(state, "ulong", "ULong");
}

} // namespace ClientLogic
