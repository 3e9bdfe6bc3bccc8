/*
 * Times a table of 10,000 rows and 30 columns: its conversion from packed bytes, and the reading
 * of single cells by column name or by id. TableFile packs the table once and keeps the bytes.
 * Store clears the shared store and gives it those bytes, and the first GetRow after that does the
 * conversion.
 */
#include "base/ObjectGraph.h"
#include "base/Text.h"
#include "logic/Register.h"
#include "logic/config/LogicClientConfig.h"
#include "support/bench/Allocations.h"

#include <benchmark/benchmark.h>

using namespace ClientLogic;

namespace {

constexpr int rows = 10'000, columns = 30;

std::string ColumnName(int column) { return "SomeColumn" + std::to_string(column); }

/// The packed bytes of a table of numbers.
const std::string& TableFile() {
    static const std::string bytes = [] {
        RegisterLogic();
        std::vector<Common::ConfigBase::ValueInfo> infos;
        for (int i = 0; i < columns; ++i)
            infos.push_back(
                {ColumnName(i), base::StringHash(ColumnName(i)), i, Common::ConfigBase::ConfigDataType::INT});
        base::OrderedMap<std::int32_t, RowList> data;
        // A cell holds an index into the pool that Store sets with SetIntData, not the number
        // itself. Row 77 holds 77 thirty times, and each of them reads as 5. The pool has one
        // entry per row, so the largest key, 9,999, is still a valid index.
        for (int key = 0; key < rows; ++key)
            data.Set(key, {std::make_shared<RowData>(std::vector<std::int32_t>(columns, key),
                                                     std::vector<RowData::ObjectCell>())});
        ConfigTable table;
        table.name = "Sample";
        table.SetIntKeyData({}, infos, std::move(data));
        return base::WriteObjectGraph(base::ToVariant(std::make_shared<ConfigTable>(std::move(table))));
    }();
    return bytes;
}

/// A store with that table, its pool of numbers and its column ids.
LogicClientConfig& Store() {
    LogicClientConfig::Instance();
    LogicClientConfig::CleanUp();
    LogicClientConfig& store = *LogicClientConfig::Instance();
    // Has to be the hash that gave the columns their ids in TableFile, or names and ids would no
    // longer meet.
    store.HandleConvertStringKey = base::StringHash;
    store.SetIntData(std::vector<std::int32_t>(rows, 5));
    store.AddSourceTable("Sample", TableFile());
    return store;
}

void Convert(benchmark::State& state) {
    // Packs the bytes before the loop. Each round then resets the store with the clock stopped, so
    // the timed GetRow finds an unconverted table again.
    TableFile();
    for (auto _ : state) {
        state.PauseTiming();
        LogicClientConfig& store = Store();
        state.ResumeTiming();
        benchmark::DoNotOptimize(store.GetRow("Sample", 1));
    }
}

void ReadCells(benchmark::State& state, const std::vector<Common::ConfigBase::Column>& names) {
    // Converts the table here, before the allocations are counted.
    const RowPtr row = Store().GetRow("Sample", 77);
    const std::int64_t before = allocations;
    std::size_t next = 0;
    for (auto _ : state) {
        benchmark::DoNotOptimize(row->GetInt(names[next], -1));
        if (++next == names.size()) next = 0;
    }
    // A total and not an average, so even one allocation in the whole run shows.
    state.counters["allocations"] = static_cast<double>(allocations - before);
}
void CellByName(benchmark::State& state) {
    std::vector<std::string> texts;
    for (int i = 0; i < columns; ++i) texts.push_back(ColumnName(i));
    ReadCells(state, {texts.begin(), texts.end()});
}
void CellById(benchmark::State& state) {
    std::vector<Common::ConfigBase::Column> ids;
    for (int i = 0; i < columns; ++i) ids.emplace_back(base::StringHash(ColumnName(i)));
    ReadCells(state, ids);
}

} // namespace

BENCHMARK(Convert)->Unit(benchmark::kMillisecond); // aim: under 30 ms
BENCHMARK(CellByName);                             // aim: under 60 ns, no allocations
BENCHMARK(CellById);                               // aim: under 30 ns, no allocations
