/*
 * Times the client's messaging without a network, together with its start-up, its lookups and its
 * clock. Client installs a Mirror as the socket, starts the LogicClient singleton and gives it
 * CountingGraphics; what the client writes to the Mirror is read back on a later beat and ends in
 * OnTouchObjResult, where it is counted. The singleton is shared state, so Client's destructor and
 * StartOfTheClient reset the statics.
 */
#include "base/Socket.h"
#include "base/Statics.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/LogicObjBox.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/session/LogicClient.h"
#include "support/bench/Allocations.h"
#include "support/logic/TestSecrets.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <malloc.h>

using namespace ClientLogic;

namespace {

/// Brings back to the client what it sends.
class Mirror : public base::Socket {
public:
    void BeginConnect(const base::EndPoint&, ConnectDone done) override { done(base::SocketError::None); }
    // Hands out at most size bytes and keeps the rest for the next call. With 10 bytes held and a
    // size of 4, the calls give 4, 4 and 2, and the next one gives 0 with WouldBlock, which means
    // empty rather than closed.
    Result Receive(char* buffer, std::size_t size) override {
        const std::size_t count = std::min(size, bytes_.size() - read_);
        std::copy_n(bytes_.data() + read_, count, buffer);
        read_ += count;
        if (read_ == bytes_.size()) {
            // clear keeps the capacity, so a warm buffer takes the next frame without allocating.
            bytes_.clear();
            read_ = 0;
        }
        return {count, count ? base::SocketError::None : base::SocketError::WouldBlock};
    }
    Result Send(const char* data, std::size_t size) override {
        bytes_.insert(bytes_.end(), data, data + size);
        return {size, base::SocketError::None};
    }
    bool PollWritable(int) override { return true; }

private:
    std::vector<char> bytes_;
    std::size_t read_ = 0;
};

struct CountingGraphics : GraphicInterface {
    int64_t touches = 0;
    void OnTouchObjResult(const PDTouchObjResult&) override { ++touches; }
};

struct Client {
    CountingGraphics graphics;
    LogicClient& client;

    // Start runs in the initialiser, so the socket maker is set before the singleton is fetched
    // and started.
    Client() : client(Start()) {
        client.Init(graphics);
        client.Start("127.0.0.1", 1, "account", "secret", 0, 0, 0, RELOGIN_MODE_NONE);
        client.HeartBeat();
    }
    // Runs before graphics is destroyed, so the singleton does not outlive the object it was
    // given.
    ~Client() { base::Statics::Reset(); }
    static LogicClient& Start() {
        SetTestSecrets();
        base::Socket::SetMaker([] { return std::make_unique<Mirror>(); });
        return LogicClient::GetSingleton();
    }
};

/// There and back: framed and compressed, then found, unpacked, read and handed to its module.
void SmallMessages(benchmark::State& state) {
    Client session;
    constexpr int perFrame = 1000;
    const auto frame = [&] {
        for (int i = 0; i < perFrame; ++i) {
            Request<PDTouchObjResult> message;
            message->ObjID = static_cast<uint32_t>(i);
            session.client.SendPacket(std::move(message));
        }
        session.client.HeartBeat();
    };
    // Brings buffers and pools to their working size, and leaves 1000 messages in the mirror for
    // the first timed beat.
    for (int i = 0; i < 10; ++i) frame();
    const std::size_t before = allocations;
    // Cleared after the warm-up: three timed frames then count 3000, the first 1000 of them sent
    // by the warm-up, while the last 1000 sent are still under way.
    session.graphics.touches = 0;
    for (auto _ : state) frame();
    const std::size_t allocated = allocations - before;
    // Each beat receives what the one before has sent.
    if (session.graphics.touches != state.iterations() * perFrame) return state.SkipWithError("messages were lost");
    if (session.client.GetNetHandler().GetSocket().GetCompressSavedSize() <= 0)
        return state.SkipWithError("nothing was compressed");
    state.SetItemsProcessed(session.graphics.touches);
    state.counters["allocations"] = static_cast<double>(allocated);
}

void StartOfTheClient(benchmark::State& state) {
    GraphicInterface graphics;
    double memory = 0;
    base::Statics::Reset(); // so that the first round, too, makes everything
    for (auto _ : state) {
        const auto before = mallinfo2();
        LogicClient::GetSingleton().Init(graphics);
        const auto after = mallinfo2();
        // uordblks counts the heap's blocks in use and hblkhd the mapped ones, so large blocks are
        // included. Only the last round's figure is reported.
        memory = static_cast<double>(after.uordblks + after.hblkhd - before.uordblks - before.hblkhd);
        state.PauseTiming();
        base::Statics::Reset();
        state.ResumeTiming();
    }
    state.counters["MB"] = memory / 1e6;
}

void GetSingleton(benchmark::State& state) {
    Client session;
    for (auto _ : state) benchmark::DoNotOptimize(&LogicClient::GetSingleton(-1));
}

void FindModule(benchmark::State& state) {
    Client session;
    for (auto _ : state) benchmark::DoNotOptimize(session.client.GetLogicBox().GetLogic<BaseLogic>());
}

void FindMessage(benchmark::State& state) {
    Client session;
    uint16_t id = 0;
    // The remainder keeps the id below MAX_PACKET_ID, also after the 16-bit counter has wrapped.
    for (auto _ : state)
        benchmark::DoNotOptimize(PacketPool::GetSingleton().GetRegisterInfo(++id % NetDefine::MAX_PACKET_ID));
}

void FindObject(benchmark::State& state) {
    Client session;
    LogicObjBox& box = session.client.GetObjBox();
    for (uint32_t id = 0; id < 300; ++id) {
        const auto obj = box.NewClientObj(OBJ_MONSTER);
        obj->SetObjID(id * 7);
        box.RegisterClientObj(obj);
    }
    uint32_t id = 0;
    for (auto _ : state) {
        benchmark::DoNotOptimize(box.GetClientObj(id));
        // Steps through registered ids only: 1995 leads to 2002, which is 7 * 286, and from there
        // it goes back to 0.
        id = id < 2000 ? id + 7 : 0;
    }
}

void SteadyClock(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(std::chrono::steady_clock::now());
}
void GetTick(benchmark::State& state) {
    TimeAPI::Init();
    for (auto _ : state) benchmark::DoNotOptimize(TimeAPI::GetTick());
}

} // namespace

BENCHMARK(SmallMessages);                                   // aim: a million a second, no allocations
BENCHMARK(StartOfTheClient)->Unit(benchmark::kMillisecond); // aim: under 100 ms and 100 MB
BENCHMARK(GetSingleton);                                    // aim: single nanoseconds, here and below
BENCHMARK(FindModule);
BENCHMARK(FindMessage);
BENCHMARK(FindObject);
BENCHMARK(SteadyClock); // what GetTick may cost
BENCHMARK(GetTick);
