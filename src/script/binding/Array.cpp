/*
 * Offers scripts one array class for each integer type. OpenArray registers the class and then
 * binds its constructors and operations, which take spans and so work on the array's own values;
 * ToTable alone hands out a copy of them.
 */
#include "script/binding/Core.h"

namespace script {

namespace {

template<class T>
void OpenArray(State& state, const std::string& name) {
    base::ClassRegistry::Register<Array<T>>("LuaInterface." + name);
    // Equality compares address and length, not content: two arrays made separately from the table
    // 1, 2 are different.
    state.GetClass<Array<T>>(name)
        .Constructor(
            [](int count) {
                // Limits the size in bytes to what an int holds: for four-byte values the largest
                // count is 536870911. A negative count has to be stopped before the cast below
                // makes it huge.
                if (count < 0 || count > std::numeric_limits<int>::max() / static_cast<int>(sizeof(T)))
                    throw base::Overflow("an array of " + std::to_string(count) + " values");
                return Array<T>(std::vector<T>(static_cast<std::size_t>(count)));
            },
            [](std::vector<T> values) { return Array<T>(std::move(values)); })
        .Indexer([](std::span<T> values, int index) { return base::At(values, index); },
                 [](std::span<T> values, int index, T value) { base::At(values, index) = value; })
        .Variable("Length", [](std::span<T> values) { return static_cast<int>(values.size()); })
        .Function("ToTable", [](std::span<T> values) { return std::vector<T>(values.begin(), values.end()); })
        .Function("__eq", [](std::span<T> a, std::span<T> b) { return a.data() == b.data() && a.size() == b.size(); });
}

} // namespace

void OpenArrays(State& state) {
    OpenArray<std::uint8_t>(state, "ByteArray");
    OpenArray<std::int16_t>(state, "ShortArray");
    OpenArray<std::uint16_t>(state, "UShortArray");
    OpenArray<std::int32_t>(state, "IntArray");
    OpenArray<std::uint32_t>(state, "UIntArray");
    OpenArray<std::int64_t>(state, "LongArray");
    OpenArray<std::uint64_t>(state, "ULongArray");
}

} // namespace script
