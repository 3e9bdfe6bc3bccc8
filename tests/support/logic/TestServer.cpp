/*
 * Lets a test play the server's side of a connection: messages are packed into frames for the
 * client, and the client's bytes are cut back into frames, ids and bodies. The framing is shared
 * and rests on Write and Read, which each transport supplies; Read appends to received_, and
 * TakeFrame removes complete frames from its front. MemoryServer passes bytes through two vectors
 * and a socket class it installs for the client, while LoopbackServer uses TCP sockets and needs
 * Accept before bytes can flow. Closing a connection empties received_, so leftovers don't reach
 * the next one.
 */
#include "support/logic/TestServer.h"

#include "logic/net/FrameHeader.h"
#include "logic/net/QCompress.h"

#include <netinet/in.h>
#include <poll.h>
#include <stdexcept>
#include <sys/socket.h>
#include <unistd.h>

using namespace ClientLogic;

namespace {

// Limits each single wait of LoopbackServer, not a whole exchange: every chunk that arrives starts
// it anew.
constexpr int PatienceMs = 5000;

std::string Hex(std::span<const uint8_t> bytes, const char* separator = "") {
    std::string text;
    for (const uint8_t byte : bytes) {
        if (!text.empty()) text += separator;
        text += base::ToHex({reinterpret_cast<const char*>(&byte), 1}, true);
    }
    return text;
}

FrameHeader HeaderOf(std::span<const uint8_t> frame) {
    return FrameHeader::UnPackHeader(ValueHelper::ToUInt(frame.subspan(4, 4)));
}

} // namespace

// The size is known only once the body is written, so the body goes in behind room left for the
// header. A body of 4 bytes gives PacketSize 4 and a frame of FRAME_HEADER_LEN + 4 bytes; the rest
// of the buffer isn't sent.
void TestServer::Send(uint16_t id, const IPacket& message) {
    std::vector<uint8_t> frame(NetDefine::FRAME_HEADER_LEN + NetDefine::MAX_PACKET_SIZE);
    PacketStream stream;
    stream.Init(std::span(frame).subspan(NetDefine::FRAME_HEADER_LEN));
    message.Write(stream);
    const FrameHeader header{.PacketID = id, .PacketSize = static_cast<uint32_t>(stream.GetWriteSize())};
    std::ranges::copy(NetDefine::SplitChars, frame.begin());
    ValueHelper::UIntToByte(std::span(frame).subspan(4, 4), header.ToWord());
    Write(std::span<const uint8_t>(frame).first(NetDefine::FRAME_HEADER_LEN + header.PacketSize));
}

uint16_t TestServer::Frame::Id() const { return HeaderOf(bytes).PacketID; }

std::vector<uint8_t> TestServer::Frame::Body() const {
    const auto body = std::span(bytes).subspan(NetDefine::FRAME_HEADER_LEN);
    if (HeaderOf(bytes).CompressMode != CM_MERGE_SAME_CHAR) return {body.begin(), body.end()};
    // The unpacked length isn't known beforehand, so the buffer starts at the largest packet size
    // and is cut to what Decompress returns.
    std::vector<uint8_t> whole(NetDefine::MAX_PACKET_SIZE);
    whole.resize(QCompress::Decompress(body, whole));
    return whole;
}

TestServer::Frame TestServer::TakeFrame(bool mayWait) {
    constexpr std::size_t headerSize = NetDefine::FRAME_HEADER_LEN;
    for (;;) {
        // The first test has to come first, as HeaderOf reads bytes 4 to 7. With a header of 8
        // bytes, a PacketSize of 4 and 20 bytes received, 12 are taken and 8 stay for the next
        // call.
        if (received_.size() >= headerSize && received_.size() >= headerSize + HeaderOf(received_).PacketSize) {
            const auto end =
                received_.begin() + static_cast<std::ptrdiff_t>(headerSize + HeaderOf(received_).PacketSize);
            Frame frame{{received_.begin(), end}};
            received_.erase(received_.begin(), end);
            return frame;
        }
        // A partial frame stays in received_ when nothing more comes, so a later call can complete
        // it.
        if (Read(received_, mayWait)) continue;
        if (mayWait) throw std::runtime_error("the client has sent nothing");
        return {};
    }
}

std::string TestServer::ReceiveFrame() { return Hex(TakeFrame(true).bytes, " "); }

std::string TestServer::Received() {
    std::string text;
    for (Frame frame = TakeFrame(false); !frame.bytes.empty(); frame = TakeFrame(false)) {
        const auto body = frame.Body();
        text += (text.empty() ? "" : " ") + std::to_string(frame.Id()) + (body.empty() ? "" : ":" + Hex(body));
    }
    return text;
}

std::vector<int> TestServer::ReceiveIds() {
    std::vector<int> ids;
    for (Frame frame = TakeFrame(false); !frame.bytes.empty(); frame = TakeFrame(false)) ids.push_back(frame.Id());
    return ids;
}

void TestServer::Receive(uint16_t id, IPacket& message) {
    const Frame frame = TakeFrame(true);
    if (frame.Id() != id) throw std::runtime_error("the client has sent " + std::to_string(frame.Id()));
    auto body = frame.Body();
    PacketStream stream;
    stream.Init(body);
    message.Read(stream);
    // Bytes left over count as a misfit too, which catches a message class that reads less than
    // the client wrote.
    if (stream.IsFail() || stream.GetReadSize() != std::ssize(body)) throw std::runtime_error("the body doesn't fit");
}

/// The client's socket, for as long as the client keeps it.
class MemoryServer::ClientEnd : public base::Socket {
public:
    explicit ClientEnd(MemoryServer& server) : server_(&server) {
        // Detaches the end before this one. A client may build its new socket before it drops the
        // old, whose destructor must then leave the new connection alone.
        server.Close();
        server.client_ = this;
    }
    // Leaves toServer_ as it is, so a test can still read what the client sent before closing.
    ~ClientEnd() override {
        if (!server_) return;
        server_->client_ = nullptr;
        server_->isConnected_ = false;
    }
    void Forget() { server_ = nullptr; }

    // Calls `done` before returning, with the server's state already set. StopReading lasts only
    // until the next connect.
    void BeginConnect(const base::EndPoint&, ConnectDone done) override {
        server_->isConnected_ = !server_->isRefusing_;
        server_->isReading_ = true;
        done(server_->isConnected_ ? base::SocketError::None : base::SocketError::Refused);
    }
    // With 10 bytes waiting and a size of 4, 4 are handed over and 6 stay. WouldBlock stands for
    // an open connection with nothing to read, unlike the plain Result after the server has
    // closed.
    Result Receive(char* buffer, std::size_t size) override {
        if (!server_) return {};
        auto& bytes = server_->toClient_;
        const std::size_t count = std::min(size, bytes.size());
        std::copy_n(bytes.begin(), count, buffer);
        bytes.erase(bytes.begin(), bytes.begin() + static_cast<std::ptrdiff_t>(count));
        return {count, count ? base::SocketError::None : base::SocketError::WouldBlock};
    }
    Result Send(const char* data, std::size_t size) override {
        if (!server_) return {0, base::SocketError::Reset};
        if (!server_->isReading_) return {0, base::SocketError::WouldBlock};
        server_->toServer_.insert(server_->toServer_.end(), data, data + size);
        return {size, base::SocketError::None};
    }
    // True after the server has closed as well, so that a client goes on to Send and gets Reset
    // there.
    bool PollWritable(int) override { return !server_ || server_->isReading_; }

private:
    MemoryServer* server_; // null once it has closed
};

MemoryServer::MemoryServer() {
    base::Socket::SetMaker([this] { return std::make_unique<ClientEnd>(*this); });
}
MemoryServer::~MemoryServer() {
    // The client's socket may outlive the server, so it has to lose its pointer here; the maker
    // holds `this` and has to go too.
    Close();
    base::Socket::SetMaker(nullptr);
}

void MemoryServer::Close() {
    if (client_) std::exchange(client_, nullptr)->Forget();
    isConnected_ = false;
    toClient_.clear();
    toServer_.clear();
    received_.clear();
}

void MemoryServer::Write(std::span<const uint8_t> bytes) {
    if (!isConnected_) throw std::runtime_error("no client is connected");
    toClient_.insert(toClient_.end(), bytes.begin(), bytes.end());
}

// Ignores whether it may wait: all that the client has sent is already in toServer_.
bool MemoryServer::Read(std::vector<uint8_t>& received, bool) {
    received.insert(received.end(), toServer_.begin(), toServer_.end());
    return !std::exchange(toServer_, {}).empty();
}

namespace {
// Also true at the end of the stream, so only recv can tell whether there are bytes.
bool IsReadable(int socket, int milliseconds) {
    pollfd entry{socket, POLLIN, 0};
    return poll(&entry, 1, milliseconds) > 0;
}
} // namespace

LoopbackServer::LoopbackServer() : listener_(socket(AF_INET, SOCK_STREAM, 0)) {
    // The port stays 0, which lets the system pick a free one; getsockname then tells which.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    if (bind(listener_, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(listener_, 8) != 0 ||
        getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size) != 0)
        throw std::runtime_error("the test server can't listen");
    port_ = ntohs(address.sin_port);
}

LoopbackServer::~LoopbackServer() {
    Close();
    close(listener_);
}

void LoopbackServer::Accept() {
    Close();
    // Without this limit accept would block for as long as no client comes. A client may connect
    // before this call, since the listener queues it.
    if (!IsReadable(listener_, PatienceMs)) throw std::runtime_error("no client has connected");
    connection_ = accept(listener_, nullptr, nullptr);
}

void LoopbackServer::Close() {
    if (connection_ != -1) {
        // With unread input a close would reset the connection, not end it.
        while (Read(received_, false)) {
        }
        close(connection_);
    }
    connection_ = -1;
    received_.clear();
}

void LoopbackServer::Write(std::span<const uint8_t> bytes) {
    while (!bytes.empty()) {
        // send may take only a part, so the loop goes on with the rest. MSG_NOSIGNAL turns a
        // closed connection into an error here instead of a SIGPIPE that would end the test
        // process.
        const ssize_t count = send(connection_, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (count <= 0) throw std::runtime_error("the client takes no bytes");
        bytes = bytes.subspan(static_cast<std::size_t>(count));
    }
}

bool LoopbackServer::Read(std::vector<uint8_t>& received, bool mayWait) {
    // Even without leave to wait, 20 ms are granted for bytes still on their way through the
    // loopback.
    if (!IsReadable(connection_, mayWait ? PatienceMs : 20)) return false;
    uint8_t buffer[65536];
    const ssize_t count = recv(connection_, buffer, sizeof buffer, 0);
    if (count <= 0) return false;
    received.insert(received.end(), buffer, buffer + count);
    return true;
}

// Bytes that arrive before the end are kept in received_ for later calls. Read fails on a readable
// socket when the stream has ended or broken.
bool LoopbackServer::IsClosedByClient() {
    while (IsReadable(connection_, PatienceMs))
        if (!Read(received_, false)) return true;
    return false;
}
