#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace practice {

/// One accepted connection: cuts what arrives into message bodies and sends bodies back. A body
/// goes behind its length, two bytes with the high one first.
class Line {
public:
    explicit Line(int socket) : mSocket(socket) {}
    ~Line();
    Line(const Line&) = delete;
    Line& operator=(const Line&) = delete;

    int socket() const { return mSocket; }
    /// The bodies that have become whole.
    std::vector<std::string> read();
    /// False, and nothing is sent, for a body that no frame can hold.
    bool write(std::string_view body);
    /// The same, but it waits for the next `flush`.
    bool hold(std::string_view body);
    /// Sends what was held, or did not go at once.
    void flush();
    bool isWaiting() const { return !mOut.empty(); }
    /// Whether either side has ended the connection.
    bool isOver() const { return mOver; }
    void end() { mOver = true; }

private:
    int mSocket;
    std::string mIn;
    std::string mOut;
    bool mOver = false;
};

}  // namespace practice
