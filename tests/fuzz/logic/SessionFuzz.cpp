#include "base/Log.h"
#include "base/Socket.h"
#include "logic/net/GraphicInterface.h"
#include "logic/net/LogicClient.h"
#include "logic/net/PacketPacker.h"
#include "logic/objects/LogicObjBox.h"
#include "support/logic/TestSecrets.h"

#include <algorithm>

using namespace ClientLogic;

namespace {

std::vector<uint8_t> input;
bool isPlaying = false;

/// A server that sends the input once the player stands in a scene, in pieces, and then closes.
class Server : public base::Socket {
public:
    void BeginConnect(const base::EndPoint&, ConnectDone done) override { done(base::SocketError::None); }
    Result Receive(char* buffer, std::size_t size) override {
        if (!isPlaying) return {0, base::SocketError::WouldBlock};
        const std::size_t count = std::min({size, input.size() - read_, std::size_t{1000}});
        std::copy_n(input.begin() + static_cast<std::ptrdiff_t>(read_), count, buffer);
        read_ += count;
        return {count, base::SocketError::None};
    }
    Result Send(const char*, std::size_t size) override { return {size, base::SocketError::None}; }
    bool PollWritable(int) override { return true; }

private:
    std::size_t read_ = 0;
};

/// Inputs that begin with 0 are bytes as they travel. Others are messages: two bytes that choose the id, one for the
/// length of the body, and the body.
void SetInput(std::span<const uint8_t> data) {
    input.clear();
    if (data.empty()) return;
    const bool isRaw = data[0] == 0;
    data = data.subspan(1);
    if (isRaw) {
        input.assign(data.begin(), data.end());
        return;
    }
    while (data.size() >= 3) {
        const auto id = static_cast<uint16_t>(502 + (data[0] | data[1] << 8) % 373);
        const auto size = std::min<std::size_t>(data[2], data.size() - 3);
        uint8_t header[NetDefine::FRAME_HEADER_LEN] = {'$', '$', '$', 0};
        const FrameHeader frame{id, CM_MERGE_SAME_CHAR, static_cast<uint32_t>(size)};
        ValueHelper::UIntToByte(std::span(header).subspan(4), frame.ToWord());
        input.insert(input.end(), std::begin(header), std::end(header));
        input.insert(input.end(), data.begin() + 3, data.begin() + 3 + static_cast<std::ptrdiff_t>(size));
        data = data.subspan(3 + size);
    }
}

} // namespace

/// What the server sends meets the client with all its modules.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, std::size_t size) {
    static GraphicInterface graphics;
    static LogicClient& client = [] -> LogicClient& {
        SetTestSecrets();
        base::Socket::SetMaker([] { return std::make_unique<Server>(); });
        LogicClient::GetSingleton().Init(graphics);
        return LogicClient::GetSingleton();
    }();
    SetInput({data, size});
    client.Start("127.0.0.1", 1, "account", "secret", 0, 0, 0, RELOGIN_MODE_NONE);
    isPlaying = false;
    client.HeartBeat(); // connects
    client.OnEnterScene(1, {}, {}, 1);
    client.GetMainPlayer().SetObjID(1);
    client.GetObjBox().RegisterClientObj(client.GetMainPlayer().shared_from_this());
    client.GetMainPlayer().OnEnterSceneComplete();
    isPlaying = true;
    for (int frame = 0; frame < 100 && client.GetNetHandler().IsConnected(); ++frame)
        base::Guard("frame", [] { client.HeartBeat(); }); // errors end the frame, as in the game
    client.Stop();
    return 0;
}
