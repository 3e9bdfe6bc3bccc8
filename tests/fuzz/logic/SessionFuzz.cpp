#include "FeedingSocket.h"
#include "base/Clock.h"
#include "base/Log.h"
#include "logic/net/FrameHeader.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/LogicObjBox.h"
#include "logic/session/LogicClient.h"
#include "support/logic/TestSecrets.h"

using namespace ClientLogic;

namespace {

Feed feed;

/// The input is a row of messages: two bytes that choose the id, one for a length, and so many bytes. These are cut or
/// filled with zeros to what the message reads, since a body of another size only ends the connection.
std::vector<uint8_t> Frames(std::span<const uint8_t> data) {
    std::vector<uint8_t> frames;
    while (data.size() >= 3) {
        const auto id = static_cast<uint16_t>(502 + (data[0] | data[1] << 8) % 373);
        const auto given = data.subspan(3, std::min<std::size_t>(data[2], data.size() - 3));
        data = data.subspan(3 + given.size());

        std::array<uint8_t, 4096> body{};
        std::copy(given.begin(), given.end(), body.begin());
        PacketStream stream;
        stream.Init(body);
        if (const PacketPtr pack = PacketPool::GetSingleton().NewPacket(id)) pack->Read(stream);

        uint8_t header[NetDefine::FRAME_HEADER_LEN] = {'$', '$', '$', 0};
        const FrameHeader frame{.PacketID = id, .PacketSize = static_cast<uint32_t>(stream.GetReadSize())};
        ValueHelper::UIntToByte(std::span(header).subspan(4), frame.ToWord());
        frames.insert(frames.end(), std::begin(header), std::end(header));
        frames.insert(frames.end(), body.begin(), body.begin() + stream.GetReadSize());
    }
    return frames;
}

} // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    static GraphicInterface graphics;
    base::Clock::SetManual(0, 1'700'000'000'000);
    SetTestSecrets();
    FeedingSocket::Use(feed);
    LogicClient::GetSingleton().Init(graphics);
    return 0;
}

/// Messages that can be read, but may say anything, meet the client with all its modules.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, std::size_t size) {
    LogicClient& client = LogicClient::GetSingleton();
    const std::vector<uint8_t> frames = Frames({data, size});
    feed = {.rest = frames, .isHeld = true}; // until the player stands in a scene
    client.Start("127.0.0.1", 1, "account", "secret", 0, 0, 0, RELOGIN_MODE_NONE);
    client.HeartBeat(); // connects
    client.OnEnterScene(1, {}, {}, 1);
    client.GetMainPlayer().SetObjID(1);
    client.GetObjBox().RegisterClientObj(client.GetMainPlayer().shared_from_this());
    client.GetMainPlayer().OnEnterSceneComplete();
    feed.isHeld = false;
    for (int frame = 0; frame < 100 && client.GetNetHandler().IsConnected(); ++frame) {
        base::Clock::Advance(2000);
        base::Guard("frame", [&] { client.HeartBeat(); }); // errors end the frame, as in the game
    }
    client.Stop();
    return 0;
}
