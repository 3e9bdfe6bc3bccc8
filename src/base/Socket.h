#pragma once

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
    WouldBlock = 10035,
    Reset = 10054,
    TimedOut = 10060,
    Refused = 10061,
    Other = 10000
};

/// A non-blocking TCP client socket.
class TcpSocket {
public:
    /// Runs exactly once, on a worker thread, also when the socket is closed meanwhile.
    using ConnectDone = std::function<void(SocketError)>;

    /// Null when no socket can be had.
    static std::unique_ptr<TcpSocket> Create(bool v6);
    ~TcpSocket();

    void BeginConnect(const EndPoint& endPoint, ConnectDone done);
    /// The state after the last operation.
    bool IsConnected() const;
    bool PollReadable(int microseconds);
    bool PollWritable(int microseconds);
    /// Bytes that wait to be read. Readable with none available means that the peer closed.
    std::size_t Available() const;

    struct Result {
        std::size_t count = 0;
        SocketError error = SocketError::None;
    };
    Result Receive(char* buffer, std::size_t size);
    Result Send(const char* data, std::size_t size);
    void ShutdownReceive();
    void Close();

private:
    struct State;
    explicit TcpSocket(std::shared_ptr<State> state);
    Result Finish(std::ptrdiff_t count);
    std::shared_ptr<State> state_;
};

} // namespace base
