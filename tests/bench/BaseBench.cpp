/*
 * Times reading a graph of 10,000 row objects back from bytes, and raising an event with no
 * handler or with one. Each table benchmark registers its types, builds and writes the graph once
 * and repeats only the read. Both row types carry thirty numbers, one in an array and the other in
 * thirty named members, so the gap between their times is the price of the layout.
 */
#include "base/Delegate.h"
#include "base/ObjectGraph.h"

#include <benchmark/benchmark.h>

using namespace base;

namespace {

struct Row {
    std::vector<std::int32_t> cells;
    template<class V>
    void Fields(V& v) {
        v("ushortValues", cells, StoredArray());
    }
};
/// A row that keeps its 30 values as members.
struct WideRow {
    std::int32_t values[30]{};
    template<class V>
    void Fields(V& v) {
        // Built once, on the first visit, so reading 10,000 rows doesn't make 300,000 strings. One
        // index serves both arrays: "column7" is values[7].
        static const auto names = [] {
            std::array<std::string, 30> list;
            for (std::size_t i = 0; i < list.size(); ++i) list[i] = "column" + std::to_string(i);
            return list;
        }();
        for (std::size_t i = 0; i < names.size(); ++i) v(names[i].c_str(), values[i]);
    }
};
template<class R>
struct Table {
    std::vector<std::shared_ptr<R>> data;
    template<class V>
    void Fields(V& v) {
        v("data", data);
    }
};

template<class R>
void ReadTable(benchmark::State& state) {
    ClassRegistry::Register<R>(std::string("Bench.") + typeid(R).name());
    ClassRegistry::Register<Table<R>>(std::string("Bench.Table") + typeid(R).name());
    auto table = std::make_shared<Table<R>>();
    for (int i = 0; i < 10'000; ++i) {
        table->data.push_back(std::make_shared<R>());
        // A WideRow already has its thirty zeros, but a Row starts empty. Row 7 gets thirty cells
        // of 7.
        if constexpr (std::is_same_v<R, Row>) table->data.back()->cells.assign(30, i);
    }
    const std::string bytes = WriteObjectGraph(ToVariant(table));
    for (auto _ : state) benchmark::DoNotOptimize(ReadObjectGraphAs<Table<R>>(bytes));
}

void RaiseWithoutHandlers(benchmark::State& state) {
    EventList<int, const std::string&> event;
    const std::string text = "argument";
    for (auto _ : state) {
        event.Raise(1, text);
        // Makes the compiler treat memory as read and changed here, so the raise can't be
        // optimised away.
        benchmark::ClobberMemory();
    }
}

struct Listener : Tracked {
    int sum = 0;
    void Hear(int n) { sum += n; }
};
void RaiseToOneHandler(benchmark::State& state) {
    Listener listener;
    EventList<int> event;
    event.Add({&listener, &Listener::Hear});
    for (auto _ : state) {
        event.Raise(1);
        benchmark::ClobberMemory();
    }
}

} // namespace

BENCHMARK(ReadTable<Row>)->Unit(benchmark::kMillisecond);     // aim: under 30 ms
BENCHMARK(ReadTable<WideRow>)->Unit(benchmark::kMillisecond); // the same
BENCHMARK(RaiseWithoutHandlers);                              // aim: under 20 ns
BENCHMARK(RaiseToOneHandler);
