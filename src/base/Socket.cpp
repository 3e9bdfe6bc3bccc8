/*
 * Runs TCP connections over non-blocking descriptors and translates errno into SocketError. The
 * descriptor lives in a state that the socket shares with the thread waiting for its connection,
 * and it is closed when the last holder lets go. BeginConnect starts the attempt, and a detached
 * thread waits for the outcome, records it and calls back. From then on Receive and Send report
 * WouldBlock rather than wait, and a harder error ends the connected state. Close gives up the
 * socket's share, after which BeginConnect throws and the other operations fail or report nothing.
 */
#include "base/Socket.h"

#include "base/Log.h"

#include <arpa/inet.h>
#include <atomic>
#include <cerrno>
#include <chrono>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace base {

namespace {

// Codes without a case become Other, among them the ECANCELED that BeginConnect's thread sets for
// a closed socket.
SocketError ErrorOf(int code) {
    switch (code) {
    case 0:
        return SocketError::None;
    case EAGAIN:
        return SocketError::WouldBlock;
    case ECONNRESET:
    case EPIPE:
        return SocketError::Reset;
    case ETIMEDOUT:
        return SocketError::TimedOut;
    case ECONNREFUSED:
        return SocketError::Refused;
    case ECONNABORTED:
        return SocketError::Aborted;
    case ENETDOWN:
    case ENETUNREACH:
        return SocketError::NetworkUnreachable;
    case EHOSTUNREACH:
        return SocketError::HostUnreachable;
    case EACCES:
    case EPERM:
        return SocketError::AccessDenied;
    case EINVAL:
        return SocketError::InvalidArgument;
    case EAFNOSUPPORT:
        return SocketError::FamilyNotSupported;
    case EADDRNOTAVAIL:
        return SocketError::AddressNotAvailable;
    default:
        return SocketError::Other;
    }
}

/// The system may know at once what it otherwise tells later.
bool IsAnswerOfNetwork(SocketError error) {
    return error == SocketError::Refused || error == SocketError::TimedOut ||
           error == SocketError::NetworkUnreachable || error == SocketError::HostUnreachable;
}

/// A signal doesn't cut the wait short; a negative one has no end.
bool Poll(int fd, short events, int microseconds) {
    using Steady = std::chrono::steady_clock;
    // The deadline is fixed before the loop, so an interrupted wait resumes with the rest only:
    // after 30 of 100 ms, the next round waits 70. Once it has passed, the rest is held at 0,
    // which makes one last look without waiting.
    const auto deadline = Steady::now() + std::chrono::microseconds(microseconds);
    for (;;) {
        const auto left = std::max<std::int64_t>(std::chrono::nanoseconds(deadline - Steady::now()).count(), 0);
        const timespec wait{left / 1'000'000'000, left % 1'000'000'000};
        pollfd entry{fd, events, 0};
        const int ready = ppoll(&entry, 1, microseconds < 0 ? nullptr : &wait, nullptr);
        // Errors and hang-ups count as ready too, since ppoll reports them unasked. A timeout
        // gives 0 and so false.
        if (ready >= 0 || errno != EINTR) return ready > 0;
    }
}

Socket::Maker& ChosenMaker() {
    // Never freed, so it can still be used while other statics are destroyed.
    static Socket::Maker& maker = *new Socket::Maker;
    return maker;
}

} // namespace

void Socket::SetMaker(Maker maker) { ChosenMaker() = std::move(maker); }
std::unique_ptr<Socket> Socket::Create(bool v6) {
    // A maker isn't told the address family. Setting an empty one brings the TCP socket back.
    if (ChosenMaker()) return ChosenMaker()();
    return TcpSocket::Create(v6);
}

/// Shared with the thread that waits for the connection, so that its descriptor can't be closed and given to another
/// socket meanwhile.
struct TcpSocket::State {
    explicit State(int f) : fd(f) {}
    ~State() { close(fd); }
    const int fd;
    std::atomic<bool> isConnected{false}, isClosed{false};
};

EndPoint EndPoint::Parse(std::string_view address, int port) {
    EndPoint result{std::string(address), static_cast<std::uint16_t>(port), false};
    in6_addr parsed; // the larger of the two
    // "::1" fails here and passes as IPv6 below; "localhost" fails both, as inet_pton looks up no
    // names.
    if (inet_pton(AF_INET, result.address.c_str(), &parsed) != 1) result.isV6 = true;
    // The port is checked as the int that came in, because the copy in `result` is already cut to
    // 16 bits: 65536 would look like 0.
    if ((result.isV6 && inet_pton(AF_INET6, result.address.c_str(), &parsed) != 1) || port < 0 || port > 65535)
        throw FormatError("no numeric address and port: " + result.address + " " + std::to_string(port));
    return result;
}

std::unique_ptr<TcpSocket> TcpSocket::Create(bool v6) {
    // Non-blocking from the start, so that connect, recv and send return at once. Close-on-exec
    // keeps the descriptor out of programs that this process starts.
    const int fd = socket(v6 ? AF_INET6 : AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (fd < 0) return nullptr;
    // No lingering on close: the system sends what is left in the background, while lingering would hold up the caller.
    const int on = 1, idleSeconds = 5, intervalSeconds = 1, patienceMs = 30'000;
    setsockopt(fd, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on); // what a frame sends is gathered already
    // After 5 idle seconds the system probes the peer every second, so one that vanished without a
    // word is noticed even when nothing is sent.
    setsockopt(fd, SOL_SOCKET, SO_KEEPALIVE, &on, sizeof on);
    setsockopt(fd, IPPROTO_TCP, TCP_KEEPIDLE, &idleSeconds, sizeof idleSeconds);
    setsockopt(fd, IPPROTO_TCP, TCP_KEEPINTVL, &intervalSeconds, sizeof intervalSeconds);
    // No probe is sent while data waits to be acknowledged, and the system would repeat that for a quarter of an hour.
    setsockopt(fd, IPPROTO_TCP, TCP_USER_TIMEOUT, &patienceMs, sizeof patienceMs);
    return std::unique_ptr<TcpSocket>(new TcpSocket(std::make_shared<State>(fd)));
}

TcpSocket::TcpSocket(std::shared_ptr<State> state) : state_(std::move(state)) {}
TcpSocket::~TcpSocket() { Close(); }

void TcpSocket::BeginConnect(const EndPoint& endPoint, ConnectDone done) {
    if (!state_) throw ObjectDisposed("the socket is closed");
    sockaddr_in v4{AF_INET, htons(endPoint.port), {}, {}};
    sockaddr_in6 v6{AF_INET6, htons(endPoint.port), 0, {}, 0};
    inet_pton(AF_INET, endPoint.address.c_str(), &v4.sin_addr);
    inet_pton(AF_INET6, endPoint.address.c_str(), &v6.sin6_addr);
    // isV6 has to agree with the family the socket was created for, since the descriptor has only
    // one.
    const auto* address = endPoint.isV6 ? reinterpret_cast<sockaddr*>(&v6) : reinterpret_cast<sockaddr*>(&v4);
    const int result = connect(state_->fd, address, endPoint.isV6 ? sizeof v6 : sizeof v4);
    const int startError = result == 0 || errno == EINPROGRESS ? 0 : errno;
    // A refusal known at once travels into the thread as startError, so that `done` hears of it in
    // the same way as of a late one. EACCES, for example, throws here, before there is a thread.
    if (startError && !IsAnswerOfNetwork(ErrorOf(startError))) throw SocketException(ErrorOf(startError));

    std::thread([state = state_, done = std::move(done), startError] {
        int error = startError;
        if (!error) {
            // An attempt in progress makes the descriptor writable when it ends, whether it
            // succeeded or failed; SO_ERROR then tells which.
            while (!Poll(state->fd, POLLOUT, -1)) {
            }
            socklen_t size = sizeof error;
            getsockopt(state->fd, SOL_SOCKET, SO_ERROR, &error, &size);
        }
        if (state->isClosed) error = ECANCELED;
        // Set before the callback, which may already ask IsConnected.
        state->isConnected = error == 0;
        Guard("socket connected", [&] { done(ErrorOf(error)); });
    }).detach();
}

bool TcpSocket::IsConnected() const { return state_ && state_->isConnected; }
bool TcpSocket::PollReadable(int microseconds) { return state_ && Poll(state_->fd, POLLIN, microseconds); }
bool TcpSocket::PollWritable(int microseconds) { return state_ && Poll(state_->fd, POLLOUT, microseconds); }

std::size_t TcpSocket::Available() const {
    int count = 0;
    return state_ && ioctl(state_->fd, FIONREAD, &count) == 0 ? static_cast<std::size_t>(count) : 0;
}

TcpSocket::Result TcpSocket::Finish(std::ptrdiff_t count) {
    if (count >= 0) return {static_cast<std::size_t>(count), SocketError::None};
    const SocketError error = ErrorOf(errno);
    // WouldBlock is ordinary on a non-blocking socket and changes nothing. A peer's orderly close
    // arrives as a count of 0, so it leaves the flag set.
    if (error != SocketError::WouldBlock) state_->isConnected = false;
    return {0, error};
}
TcpSocket::Result TcpSocket::Receive(char* buffer, std::size_t size) {
    if (!state_) return {0, SocketError::Other};
    return Finish(recv(state_->fd, buffer, size, 0));
}
TcpSocket::Result TcpSocket::Send(const char* data, std::size_t size) {
    if (!state_) return {0, SocketError::Other};
    // MSG_NOSIGNAL turns the SIGPIPE of a broken connection, which would by default end the
    // process, into EPIPE and so into Reset. Fewer bytes than offered may be taken; the count
    // tells how many.
    return Finish(send(state_->fd, data, size, MSG_NOSIGNAL));
}

void TcpSocket::Close() {
    if (!state_) return;
    // Set before the shutdown that wakes the waiting thread, so that the thread finds it.
    state_->isClosed = true;
    // Wakes the thread that still waits for the connection. An established one sends its rest, and ends with the
    // descriptor.
    shutdown(state_->fd, state_->isConnected ? SHUT_RD : SHUT_RDWR);
    state_.reset();
}

} // namespace base
