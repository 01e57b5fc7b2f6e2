/*
 * Opens a TCP connection within a time limit and then moves bytes without waiting. connect() looks
 * the host up and tries its addresses in turn, the lookup and the attempts sharing one deadline.
 * After that, read() and write() answer Fine also when nothing can move at the moment, so the
 * caller has to come back later. mSocket is -1 while there is no connection.
 */
#include "engine/net/TcpSocket.h"

#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <chrono>
#include <future>
#include <memory>
#include <thread>

namespace engine {
namespace {

using SteadyClock = std::chrono::steady_clock;
using Addresses = std::shared_ptr<addrinfo>;

// The list is freed as a whole with the last shared_ptr, so `ai_next` may be followed while one is
// held.
Addresses lookUp(const std::string& host, int port, int flags) {
    addrinfo wanted{};
    wanted.ai_socktype = SOCK_STREAM;
    wanted.ai_flags = flags | AI_NUMERICSERV;
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found) != 0) return {};
    return {found, freeaddrinfo};
}

// The system's lookup knows no time limit. One that takes too long is left to end by itself.
Addresses lookUpUntil(const std::string& host, int port, SteadyClock::time_point deadline) {
    if (Addresses numeric = lookUp(host, port, AI_NUMERICHOST)) return numeric;
    std::promise<Addresses> promise;
    std::future<Addresses> answer = promise.get_future();
    // The thread owns copies, so it may outlast this call. The future of a promise does not wait
    // when it is destroyed, as one from std::async would.
    std::thread([promise = std::move(promise), host, port]() mutable {
        promise.set_value(lookUp(host, port, 0));
    }).detach();
    return answer.wait_until(deadline) == std::future_status::ready ? answer.get() : Addresses();
}

bool connectUntil(int socket, const addrinfo& address, SteadyClock::time_point deadline) {
    if (::connect(socket, address.ai_addr, address.ai_addrlen) == 0) return true;
    if (errno != EINPROGRESS) return false;
    // Rounded up, so that 0.4 ms become 1 and not 0. A negative number would let poll() wait
    // without end, hence the test below.
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(deadline - SteadyClock::now());
    pollfd ready{socket, POLLOUT, 0};
    if (left.count() <= 0 || ::poll(&ready, 1, static_cast<int>(left.count())) != 1) return false;
    // A failed attempt ends the wait too; SO_ERROR tells it from a connection.
    int error = 0;
    socklen_t size = sizeof error;
    return getsockopt(socket, SOL_SOCKET, SO_ERROR, &error, &size) == 0 && error == 0;
}

bool isOnlyLater(int error) {
    return error == EAGAIN || error == EWOULDBLOCK || error == EINTR;
}

}  // namespace

TcpSocket::~TcpSocket() {
    close();
}

bool TcpSocket::connect(const std::string& host, int port, double seconds) {
    close();
    const auto deadline = SteadyClock::now() + std::chrono::duration_cast<SteadyClock::duration>(
                                                   std::chrono::duration<double>(seconds));
    const Addresses addresses = lookUpUntil(host, port, deadline);
    for (const addrinfo* one = addresses.get(); one != nullptr; one = one->ai_next) {
        mSocket =
            ::socket(one->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, one->ai_protocol);
        if (mSocket < 0) continue;
        // One that never answers leaves half of the time to those behind it.
        const auto now = SteadyClock::now();
        // With 8 seconds left and three silent addresses, the first gets 4, the second 2 and the
        // last the remaining 2.
        const bool isLast = one->ai_next == nullptr;
        if (connectUntil(mSocket, *one, isLast ? deadline : now + (deadline - now) / 2)) {
            // Messages are small and wanted at once.
            const int on = 1;
            setsockopt(mSocket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
            return true;
        }
        close();
    }
    return false;
}

// Setting -1 keeps a second call from closing a number that the system has given out again.
void TcpSocket::close() {
    if (mSocket >= 0) ::close(mSocket);
    mSocket = -1;
}

// Reads until nothing is left and appends to `into`, without clearing it.
TcpSocket::State TcpSocket::read(std::string& into) {
    std::array<char, 16384> buffer;
    bool hasRead = false;
    for (;;) {
        const ssize_t count = ::recv(mSocket, buffer.data(), buffer.size(), 0);
        if (count > 0) {
            into.append(buffer.data(), static_cast<std::size_t>(count));
            hasRead = true;
        } else {
            // An end that follows the last bytes is told by the next call.
            const bool isFine = hasRead || (count < 0 && isOnlyLater(errno));
            return isFine ? State::Fine : State::Closed;
        }
    }
}

// May send a part; what lies beyond `written` is left to the caller. A full buffer is Fine with 0
// written. Without MSG_NOSIGNAL, writing to a closed connection could end the program by SIGPIPE.
TcpSocket::State TcpSocket::write(std::string_view bytes, std::size_t& written) {
    const ssize_t count = ::send(mSocket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
    written = count > 0 ? static_cast<std::size_t>(count) : 0;
    return count >= 0 || isOnlyLater(errno) ? State::Fine : State::Closed;
}

}  // namespace engine
