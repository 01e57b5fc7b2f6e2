#pragma once

#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <string>
#include <string_view>

/// The other end of a line, driven by hand from inside a test: it listens on the loopback address
/// and does only what it is told. Its calls wait for the socket, never for time to pass.
class LoopbackServer {
public:
    LoopbackServer() : mListener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        bind(mListener, reinterpret_cast<sockaddr*>(&address), sizeof address);
        socklen_t size = sizeof address;
        getsockname(mListener, reinterpret_cast<sockaddr*>(&address), &size);
        mPort = ntohs(address.sin_port);
        listen(mListener, 16);
    }
    ~LoopbackServer() {
        hangUp();
        ::close(mListener);
    }

    int port() const { return mPort; }

    /// Takes the next connection in place of the one before.
    void accept() {
        hangUp();
        mLine = ::accept(mListener, nullptr, nullptr);
    }

    void send(std::string_view bytes) { ::send(mLine, bytes.data(), bytes.size(), MSG_NOSIGNAL); }

    /// Exactly so many bytes; fewer when the line ends.
    std::string receive(std::size_t count) {
        std::string bytes(count, '\0');
        const ssize_t got = recv(mLine, bytes.data(), count, MSG_WAITALL);
        bytes.resize(got > 0 ? static_cast<std::size_t>(got) : 0);
        return bytes;
    }

    /// Everything up to and with `end`.
    std::string receiveUntil(std::string_view end) {
        std::string bytes;
        while (!bytes.ends_with(end)) {
            const std::string one = receive(1);
            if (one.empty()) break;
            bytes += one;
        }
        return bytes;
    }

    /// Whether the other side has sent something that was not received yet.
    bool hasMail() const {
        pollfd ready{mLine, POLLIN, 0};
        return ::poll(&ready, 1, 0) > 0;
    }

    void hangUp() {
        if (mLine >= 0) ::close(mLine);
        mLine = -1;
    }

    /// Ends the line as a crashed machine does.
    void reset() {
        const linger now{1, 0};
        setsockopt(mLine, SOL_SOCKET, SO_LINGER, &now, sizeof now);
        hangUp();
    }

private:
    int mListener;
    int mPort = 0;
    int mLine = -1;
};
