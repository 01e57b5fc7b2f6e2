#include "practice/server/Line.h"

#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <cerrno>

namespace practice {

namespace {

constexpr std::size_t LongestBody = 0xffff;

bool mayGoOn() {
    return errno == EAGAIN || errno == EWOULDBLOCK || errno == EINTR;
}

std::size_t byteAt(std::string_view bytes, std::size_t at) {
    return static_cast<unsigned char>(bytes[at]);
}

}  // namespace

Line::~Line() {
    if (mSocket >= 0) close(mSocket);
}

std::vector<std::string> Line::read() {
    std::array<char, 4096> chunk;
    ssize_t count = 0;
    while ((count = recv(mSocket, chunk.data(), chunk.size(), MSG_DONTWAIT)) > 0) {
        mIn.append(chunk.data(), static_cast<std::size_t>(count));
    }
    if (count == 0 || !mayGoOn()) mOver = true;

    std::vector<std::string> bodies;
    std::size_t at = 0;
    while (mIn.size() >= at + 2) {
        const std::size_t length = byteAt(mIn, at) << 8 | byteAt(mIn, at + 1);
        if (mIn.size() < at + 2 + length) break;
        bodies.push_back(mIn.substr(at + 2, length));
        at += 2 + length;
    }
    mIn.erase(0, at);
    return bodies;
}

bool Line::write(std::string_view body) {
    const bool fits = hold(body);
    flush();
    return fits;
}

bool Line::hold(std::string_view body) {
    if (body.size() > LongestBody) return false;
    mOut += static_cast<char>(body.size() >> 8);
    mOut += static_cast<char>(body.size() & 0xff);
    mOut += body;
    return true;
}

void Line::flush() {
    while (!mOut.empty() && !mOver) {
        const ssize_t count = send(mSocket, mOut.data(), mOut.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
        if (count < 0) {
            if (!mayGoOn()) mOver = true;
            return;
        }
        mOut.erase(0, static_cast<std::size_t>(count));
    }
}

}  // namespace practice
