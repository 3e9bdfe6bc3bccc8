#include "support/logic/TestServer.h"

#include "logic/net/NetDefine.h"
#include "support/logic/WireBytes.h"

#include <netinet/in.h>
#include <poll.h>
#include <stdexcept>
#include <sys/socket.h>
#include <unistd.h>

using namespace ClientLogic;

namespace {

constexpr int PatienceMs = 5000;

bool IsReadable(int socket, int milliseconds) {
    pollfd entry{socket, POLLIN, 0};
    return poll(&entry, 1, milliseconds) > 0;
}

std::string SpacedHex(std::span<const uint8_t> bytes) {
    std::string text;
    for (const uint8_t byte : bytes) {
        if (!text.empty()) text += ' ';
        text += base::ToHex({reinterpret_cast<const char*>(&byte), 1}, true);
    }
    return text;
}

} // namespace

TestServer::TestServer() : listener_(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    if (bind(listener_, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(listener_, 8) != 0 ||
        getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size) != 0)
        throw std::runtime_error("the test server can't listen");
    port_ = ntohs(address.sin_port);
}

TestServer::~TestServer() {
    Close();
    close(listener_);
}

void TestServer::Accept() {
    Close();
    if (!IsReadable(listener_, PatienceMs)) throw std::runtime_error("no client has connected");
    connection_ = accept(listener_, nullptr, nullptr);
}

void TestServer::Close() {
    if (connection_ != -1) {
        // With unread input a close would reset the connection, not end it.
        while (Fill(0)) {
        }
        close(connection_);
    }
    connection_ = -1;
    received_.clear();
}

void TestServer::Send(std::span<const uint8_t> bytes) {
    while (!bytes.empty()) {
        const ssize_t count = send(connection_, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (count <= 0) throw std::runtime_error("the client takes no bytes");
        bytes = bytes.subspan(static_cast<std::size_t>(count));
    }
}

void TestServer::Send(std::string_view hex) { Send(std::span<const uint8_t>(Bytes(hex))); }

void TestServer::Send(uint16_t id, const IPacket& message) {
    std::vector<uint8_t> frame(NetDefine::FRAME_HEADER_LEN + NetDefine::MAX_PACKET_SIZE);
    PacketStream stream;
    stream.Init(std::span(frame).subspan(NetDefine::FRAME_HEADER_LEN));
    message.Write(stream);
    const auto size = static_cast<uint32_t>(stream.GetWriteSize());
    const uint32_t word = uint32_t{id} << 20 | size;
    std::fill_n(frame.begin(), 3, '$');
    std::memcpy(&frame[4], &word, sizeof word);
    Send(std::span<const uint8_t>(frame).first(NetDefine::FRAME_HEADER_LEN + size));
}

/// False when the client has closed or nothing has come.
bool TestServer::Fill(int milliseconds) {
    if (!IsReadable(connection_, milliseconds)) return false;
    uint8_t buffer[65536];
    const ssize_t count = recv(connection_, buffer, sizeof buffer, 0);
    if (count <= 0) return false;
    received_.insert(received_.end(), buffer, buffer + count);
    return true;
}

std::vector<uint8_t> TestServer::TakeFrame() {
    constexpr std::size_t header = NetDefine::FRAME_HEADER_LEN;
    if (received_.size() < header) return {};
    uint32_t word = 0;
    std::memcpy(&word, &received_[4], sizeof word);
    const std::size_t size = header + (word & 0x3FFFF);
    if (received_.size() < size) return {};
    const auto end = received_.begin() + static_cast<std::ptrdiff_t>(size);
    std::vector<uint8_t> frame(received_.begin(), end);
    received_.erase(received_.begin(), end);
    return frame;
}

std::string TestServer::ReceiveFrame() {
    for (;;) {
        const auto frame = TakeFrame();
        if (!frame.empty()) return SpacedHex(frame);
        if (!Fill(PatienceMs)) throw std::runtime_error("the client has sent nothing");
    }
}

std::vector<int> TestServer::ReceiveIds() {
    while (Fill(20)) {
    }
    std::vector<int> ids;
    for (auto frame = TakeFrame(); !frame.empty(); frame = TakeFrame()) ids.push_back(frame[6] >> 4 | frame[7] << 4);
    return ids;
}

bool TestServer::IsClosedByClient() {
    while (IsReadable(connection_, PatienceMs))
        if (!Fill(0)) return true;
    return false;
}
