#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace practice {

/// One accepted connection: cuts what arrives into message bodies and sends bodies back. A body
/// goes behind its length, two bytes with the high one first. Whoever sends without pause, or never
/// reads what he is told, is cut off before he costs the others anything.
class Line {
public:
    explicit Line(int socket) : mSocket(socket) {}
    ~Line();
    Line(const Line&) = delete;
    Line& operator=(const Line&) = delete;

    int socket() const { return mSocket; }
    /// The bodies that have become whole, but no more than so many; the others wait for the next
    /// call.
    std::vector<std::string> read(std::size_t most = 1000);
    /// False, and nothing is sent, for a body that no frame can hold.
    bool write(std::string_view body);
    /// The same, but it waits until it is released.
    bool hold(std::string_view body);
    void release();
    /// Sends what did not go at once.
    void flush();
    bool isWaiting() const { return !mOut.empty(); }
    /// Whether either side has ended the connection.
    bool isOver() const { return mOver; }
    void end() { mOver = true; }

private:
    bool frame(std::string_view body, std::string& into);

    int mSocket;
    std::string mIn;
    std::string mOut;
    std::string mHeld;
    bool mOver = false;
};

}  // namespace practice
