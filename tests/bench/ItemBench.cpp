/*
 * Times the item module with a bag of 300 items: counting one item, and taking over a whole bag
 * message. FullBag prepares the shared client once: the item table goes in first, then the client
 * starts, then a bag message arrives by the same path that ReceiveAndMirror times. Both benchmarks
 * work on that one client, and both report their allocations as a total.
 */
#include "base/ObjectGraph.h"
#include "logic/Register.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/net/NetDefine.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/session/LogicClient.h"
#include "support/bench/Allocations.h"

#include <benchmark/benchmark.h>

using namespace ClientLogic;

namespace {

// The bag holds the ids 500 to 799, all of which have a row in the table of 10,000.
constexpr uint32_t firstItem = 500, slots = 300;

/// A table of items that all lie in the bag.
void AddItemTable() {
    RegisterLogic();
    base::OrderedMap<int32_t, RowList> rows;
    // The single cell of each row is index 0 into the pool of numbers. The pool set below has one
    // entry, the bag, so all the items share it as their DefaultBox.
    for (uint32_t id = 0; id < 10'000; ++id)
        rows.Set(static_cast<int32_t>(id),
                 {std::make_shared<RowData>(std::vector<int32_t>{0}, std::vector<RowData::ObjectCell>())});
    ConfigTable table;
    table.name = "Item";
    const std::vector<Common::ConfigBase::ValueInfo> columns{
        {"DefaultBox", 1, 0, Common::ConfigBase::ConfigDataType::BYTE}};
    table.SetIntKeyData({}, columns, std::move(rows));
    LogicClientConfig& store = *LogicClientConfig::Instance();
    store.SetIntData({ItemBoxType::Bag});
    store.AddSourceTable("Item",
                         base::WriteObjectGraph(base::ToVariant(std::make_shared<ConfigTable>(std::move(table)))));
}

/// The message with a full bag, as it comes from the server.
std::vector<uint8_t> BagMessage() {
    PDGetBagResult result;
    for (uint32_t slot = 0; slot < slots; ++slot) {
        DItem item;
        item.ItemGUID = slot;
        item.ItemID = firstItem + slot;
        item.StackCount = 1;
        result.Bag.Update(slot, item);
    }
    // The length is known only after writing, so the buffer starts at the largest packet size and
    // is then cut to what was written. Without the cut a reader would get the unused rest as well.
    std::vector<uint8_t> bytes(NetDefine::MAX_PACKET_SIZE);
    PacketStream stream;
    stream.Init(bytes);
    result.Write(stream);
    bytes.resize(static_cast<std::size_t>(stream.GetWriteSize()));
    return bytes;
}

void ReceiveBag(std::vector<uint8_t>& bytes) {
    const PacketPtr packet = PacketPool::GetSingleton().NewPacket(MessageId<PDGetBagResult>);
    PacketStream stream;
    stream.Init(bytes);
    // Fills the packet's data, which has to be done before DoEvent hands the packet to the
    // modules.
    packet->Data->Read(stream);
    LogicClient::GetSingleton().GetLogicBox().DoEvent(packet->PacketID, packet.get(), nullptr);
}

ItemLogic& FullBag() {
    // The static reference makes the setup run on the first call only, whichever benchmark comes
    // first. The graphics object is static too, because the client still has it after the setup
    // returns.
    static ItemLogic& items = []() -> ItemLogic& {
        AddItemTable();
        static GraphicInterface graphics;
        LogicClient::GetSingleton().Init(graphics);
        std::vector<uint8_t> bytes = BagMessage();
        ReceiveBag(bytes);
        return LogicModule<ItemLogic>();
    }();
    return items;
}

void Count(benchmark::State& state) {
    ItemLogic& items = FullBag();
    // Asks for the last item, id 799 in slot 299, so a search that starts at the front gets no
    // lucky early hit. The check also shows that the bag has really arrived.
    if (items.GetItemNum(firstItem + slots - 1) != 1) return state.SkipWithError("the item isn't there");
    const std::int64_t before = allocations;
    for (auto _ : state) benchmark::DoNotOptimize(items.GetItemNum(firstItem + slots - 1));
    state.counters["allocations"] = static_cast<double>(allocations - before);
}

void ReceiveAndMirror(benchmark::State& state) {
    // The bag is full before the timing starts, so each message replaces 300 items by the same
    // 300, and the first fill isn't counted.
    FullBag();
    std::vector<uint8_t> bytes = BagMessage();
    const std::int64_t before = allocations;
    for (auto _ : state) ReceiveBag(bytes);
    state.counters["allocations"] = static_cast<double>(allocations - before);
}

} // namespace

BENCHMARK(Count);                                           // aim: under 1 µs, no allocations
BENCHMARK(ReceiveAndMirror)->Unit(benchmark::kMicrosecond); // aim: under 1 ms, no allocations
