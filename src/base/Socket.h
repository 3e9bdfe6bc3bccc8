#pragma once

#include "base/Error.h"

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace base {

/// A numeric address and a port.
struct EndPoint {
    std::string address;
    std::uint16_t port = 0;
    bool isV6 = false;
    /// Numeric addresses only, IPv4 or IPv6; FormatError for anything else.
    static EndPoint Parse(std::string_view address, int port);
};

/// Numbers of the errors that the system's own disconnect reasons are built from.
enum class SocketError : int {
    None = 0,
    AccessDenied = 10013,
    InvalidArgument = 10022,
    WouldBlock = 10035,
    FamilyNotSupported = 10047,
    AddressNotAvailable = 10049,
    NetworkUnreachable = 10051,
    Aborted = 10053,
    Reset = 10054,
    TimedOut = 10060,
    Refused = 10061,
    HostUnreachable = 10065,
    Other = 10000
};

class SocketException : public Error {
public:
    explicit SocketException(SocketError cause)
        : Error("socket error " + std::to_string(static_cast<int>(cause))), error(cause) {}
    const SocketError error;
};

/// One connection of the client. Nothing here blocks for longer than it is told.
class Socket {
public:
    /// Runs exactly once, on any thread, also when the socket is closed meanwhile.
    using ConnectDone = std::function<void(SocketError)>;
    struct Result {
        std::size_t count = 0;
        SocketError error = SocketError::None;
    };

    virtual ~Socket() = default;
    /// SocketException when this machine can't even try; then `done` never runs. What the network answers goes to it.
    virtual void BeginConnect(const EndPoint& endPoint, ConnectDone done) = 0;
    /// No bytes and no error: the peer has closed.
    virtual Result Receive(char* buffer, std::size_t size) = 0;
    virtual Result Send(const char* data, std::size_t size) = 0;
    /// Waits for room to send.
    virtual bool PollWritable(int microseconds) = 0;

    /// A TCP socket, unless a test has put a server of its own behind it. Null when no socket can be had.
    static std::unique_ptr<Socket> Create(bool v6);
    using Maker = std::function<std::unique_ptr<Socket>()>;
    static void SetMaker(Maker maker);
};

class TcpSocket final : public Socket {
public:
    static std::unique_ptr<TcpSocket> Create(bool v6);
    ~TcpSocket() override;

    void BeginConnect(const EndPoint& endPoint, ConnectDone done) override;
    Result Receive(char* buffer, std::size_t size) override;
    Result Send(const char* data, std::size_t size) override;
    bool PollWritable(int microseconds) override;
    bool PollReadable(int microseconds);
    /// The bytes that wait to be received. None, though readable: the peer has gone.
    std::size_t Available() const;
    /// The state after the last operation.
    bool IsConnected() const;
    void Close();

private:
    struct State;
    explicit TcpSocket(std::shared_ptr<State> state);
    Result Finish(std::ptrdiff_t count);
    std::shared_ptr<State> state_;
};

} // namespace base
