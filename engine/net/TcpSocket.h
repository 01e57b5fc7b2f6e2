#pragma once

#include <string>
#include <string_view>

namespace engine {

/// One TCP connection. Connecting may take up to a second; after that nothing waits.
class TcpSocket {
public:
    TcpSocket() = default;
    ~TcpSocket();
    TcpSocket(const TcpSocket&) = delete;
    TcpSocket& operator=(const TcpSocket&) = delete;

    /// Name lookup included, within `seconds`; false leaves no socket.
    bool connect(const std::string& host, int port, double seconds = 1);
    void close();
    bool isOpen() const { return mSocket >= 0; }

    enum class State { Fine, Closed };
    /// Appends everything that has arrived. A reset or timed-out line counts as closed.
    State read(std::string& into);
    /// Writes what goes at once; `written` tells how many bytes that were.
    State write(std::string_view bytes, std::size_t& written);

private:
    int mSocket = -1;
};

}  // namespace engine
