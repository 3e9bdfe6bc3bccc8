#include "FeedingSocket.h"
#include "logic/net/NetHandler.h"

#include <cstdio>

using namespace ClientLogic;

namespace {

/// A message of any bytes, up to a limit that is a power of two.
struct AnyBytes : IPacket {
    explicit AnyBytes(int32_t most) : limit(most) {}
    const int32_t limit;
    std::string bytes;

    void CleanUp() override { bytes.clear(); }
    void Read(PacketStream& stream) override {
        // A stream doesn't tell how much is left.
        for (int32_t step = limit; step > 0; step /= 2)
            if (PacketStream ahead = stream; std::ssize(bytes) + step <= limit && ahead.Take(step))
                bytes.append(reinterpret_cast<const char*>(stream.Take(step)), step);
    }
    void Write(PacketStream& stream) const override { stream.WriteBytes(bytes.data(), std::ssize(bytes)); }
    uint32_t GetPacketSize() const override { return bytes.size(); }
};
template<int32_t Limit>
std::unique_ptr<IPacket> Build() {
    return std::make_unique<AnyBytes>(Limit);
}

/// Writes down all that a connection reports.
class Listener {
public:
    Listener() {
        FeedingSocket::Use(feed_);
        net_.Init();
        net_.Start(base::EndPoint::Parse("127.0.0.1", 1));
        net_.Event_RecvPacket = net_.Event_ConnectFail = net_.Event_Disconnect = std::bind_front(&Listener::Note, this);
    }

    std::string Hear(std::span<const uint8_t> stream, std::size_t piece) {
        feed_ = {stream, piece};
        net_.DoConnect();
        do net_.DoHeartBeat();
        while (net_.IsConnected());
        return std::exchange(heard_, {});
    }

private:
    int Note(uint32_t event, const Packet* pack, Args*) {
        heard_ += "event " + std::to_string(event) + ": ";
        if (pack) heard_ += std::to_string(pack->PacketID) + " " + pack->As<AnyBytes>().bytes;
        heard_ += '\n';
        return RET_SUCCESS;
    }

    Feed feed_;
    NetHandler net_;
    std::string heard_;
};

} // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    for (uint16_t id = 502; id < 875; ++id)
        PacketPool::GetSingleton().RegisterPacket(id, 1, 1, id % 2 ? Build<4> : Build<1 << 17>, 1);
    return 0;
}

/// Any bytes as they travel: what comes out must not depend on how they are cut. The first byte is the size of the
/// pieces; the second says how often the rest is repeated, so that short inputs fill the buffers too.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, std::size_t size) {
    static auto* const listener = new Listener;
    if (size < 2) return 0;
    const std::size_t times = data[1] < 250 ? 1 : 8u << (data[1] - 250) * 2;
    std::vector<uint8_t> stream;
    for (std::size_t i = 0; i < times && stream.size() < 300'000; ++i)
        stream.insert(stream.end(), data + 2, data + size);

    const std::string whole = listener->Hear(stream, stream.size());
    const std::string cut = listener->Hear(stream, (1 + data[0]) * times);
    // Whether much garbage overflows the buffer does depend on when it arrives.
    if (whole == cut || stream.size() >= NetDefine::MAX_PACKET_SIZE) return 0;
    std::fprintf(stderr, "at once:\n%s\nin pieces:\n%s\n", whole.c_str(), cut.c_str());
    std::abort();
}
