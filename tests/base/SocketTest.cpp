/*
 * Runs TcpSocket against real sockets on the loopback address. Server supplies the other end on a
 * port the system picks, and Connect turns the callback of an attempt into a result the test can
 * wait for. The tests cover a conversation up to the peer's reset, attempts that are refused or
 * closed while waiting, and addresses that can't be used.
 */
#include "base/Socket.h"

#include "base/Error.h"

#include <arpa/inet.h>
#include <future>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

using namespace base;

namespace {

/// A listening socket on the loopback address; `backlog` connections wait to be accepted.
struct Server {
    explicit Server(int backlog = 4) : fd(socket(AF_INET, SOCK_STREAM, 0)) {
        // Port 0 lets the system choose a free one, which getsockname then tells, so parallel runs
        // don't collide.
        sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
        socklen_t size = sizeof address;
        bind(fd, reinterpret_cast<sockaddr*>(&address), size);
        getsockname(fd, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
        // With a backlog of 0 the port is bound but nobody listens, and the system refuses
        // connections to it.
        if (backlog) listen(fd, backlog);
    }
    ~Server() { close(fd); }
    int fd;
    int port;
};

SocketError Connect(TcpSocket& socket, int port) {
    const auto result = std::make_shared<std::promise<SocketError>>(); // the thread may still hold it after the answer
    // The promise takes one answer; a second call of the callback would throw from set_value.
    socket.BeginConnect(EndPoint::Parse("127.0.0.1", port), [result](SocketError error) { result->set_value(error); });
    return result->get_future().get();
}

} // namespace

TEST(Socket, TalksAndNoticesTheEnd) {
    Server server;
    // False asks for IPv4; an IPv6 address on such a socket throws, as a later test shows.
    const auto client = TcpSocket::Create(false);
    EXPECT_FALSE(client->IsConnected());
    ASSERT_EQ(Connect(*client, server.port), SocketError::None);
    EXPECT_TRUE(client->IsConnected());
    const int peer = accept(server.fd, nullptr, nullptr);

    char buffer[16];
    // Nothing has been sent yet, and Receive reports that instead of waiting.
    EXPECT_EQ(client->Receive(buffer, sizeof buffer).error, SocketError::WouldBlock);
    EXPECT_FALSE(client->PollReadable(1000));
    EXPECT_EQ(client->Send("ping", 4).count, 4u);
    EXPECT_EQ(read(peer, buffer, sizeof buffer), 4);
    EXPECT_EQ(write(peer, "pong!", 5), 5);
    // Receive doesn't wait, so the poll gives the bytes time to arrive.
    EXPECT_TRUE(client->PollReadable(1'000'000));
    EXPECT_EQ(client->Available(), 5u);
    EXPECT_EQ(client->Receive(buffer, sizeof buffer).count, 5u);

    std::string flood(1 << 24, 'x');
    TcpSocket::Result sent;
    // Send may take part of the text. What it took is cut off at the end rather than the front,
    // which is fine because the bytes are all alike. If the system swallowed all 16 MiB, the error
    // would stay None and the check below would fail.
    while (!flood.empty() && (sent = client->Send(flood.data(), flood.size())).error == SocketError::None)
        flood.resize(flood.size() - sent.count);
    EXPECT_EQ(sent.error, SocketError::WouldBlock) << "a peer that doesn't read holds nobody up";
    EXPECT_TRUE(client->IsConnected());

    const linger reset{1, 0}; // closes with a reset
    setsockopt(peer, SOL_SOCKET, SO_LINGER, &reset, sizeof reset);
    close(peer);
    // A reset makes the socket readable as well, so a caller that polls first still gets to hear
    // of it from Receive.
    EXPECT_TRUE(client->PollReadable(1'000'000));
    EXPECT_EQ(client->Receive(buffer, sizeof buffer).error, SocketError::Reset);
    EXPECT_FALSE(client->IsConnected());
    client->Close();
    EXPECT_EQ(client->Send("x", 1).error, SocketError::Other);
}

TEST(Socket, EndsEveryAttemptOnce) {
    const Server deaf(0);
    EXPECT_EQ(Connect(*TcpSocket::Create(false), deaf.port), SocketError::Refused);

    // A full queue leaves the next attempt waiting until it is closed.
    Server busy(1);
    std::vector<std::unique_ptr<TcpSocket>> waiting;
    // Shared with the callbacks, which may still run after the test has given up waiting.
    const auto ended = std::make_shared<std::atomic<int>>(0);
    for (int i = 0; i < 6; ++i) {
        waiting.push_back(TcpSocket::Create(false));
        waiting.back()->BeginConnect(EndPoint::Parse("127.0.0.1", busy.port), [ended](SocketError) { ++*ended; });
    }
    // Destroying the sockets must end the attempts still under way, and their callbacks must run
    // too.
    waiting.clear();
    // Waits up to 500 * 10 ms = 5 s. A count above 6 would mean that an attempt was reported
    // twice.
    for (int i = 0; i < 500 && *ended < 6; ++i) usleep(10'000);
    EXPECT_EQ(*ended, 6);
}

TEST(Socket, ThrowsWhenItCannotEvenTry) {
    const auto socket = TcpSocket::Create(false);
    // A throw takes the place of the callback; both together would report one failure twice.
    EXPECT_THROW(socket->BeginConnect(EndPoint::Parse("::1", 80), [](SocketError) { ADD_FAILURE(); }), SocketException)
        << "an address of the other family";
}

TEST(Socket, TakesNumericAddressesOnly) {
    EXPECT_FALSE(EndPoint::Parse("10.0.0.1", 65535).isV6);
    EXPECT_TRUE(EndPoint::Parse("2001:db8::1", 80).isV6);
    // A host name would need a lookup, and shortened or padded forms are refused rather than
    // interpreted.
    for (const char* address : {"localhost", "1.2.3", "1.2.3.4.5", "", "1.2.3.4 ", "::g"})
        EXPECT_THROW(EndPoint::Parse(address, 80), FormatError) << address;
    EXPECT_THROW(EndPoint::Parse("10.0.0.1", 65536), FormatError);
}
