/*
 * Moves bytes between a socket and three buffers without ever blocking: input not yet cut into
 * bodies, framed output ready to go, and framed output held back until release(). Failures and
 * overfull buffers merely mark the line as over; its owner has to ask isOver() and drop it, and
 * the destructor closes the socket.
 */
#include "practice/server/Line.h"

#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <utility>

namespace practice {

namespace {

constexpr std::size_t LongestBody = 0xffff;
/// The game sends a few hundred bytes a step, and reads all it is told with the next.
constexpr std::size_t MostUnserved = 1 << 20;
constexpr std::size_t MostUnread = 4 << 20;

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

std::vector<std::string> Line::read(std::size_t most) {
    std::array<char, 4096> chunk;
    ssize_t count = 1;
    while (count > 0 && mIn.size() <= MostUnserved) {
        count = recv(mSocket, chunk.data(), chunk.size(), MSG_DONTWAIT);
        if (count > 0) mIn.append(chunk.data(), static_cast<std::size_t>(count));
    }
    // A count of 0 means that the other side has closed, a positive one that too much input lies
    // unserved. Bodies that are already whole are still returned below.
    if (count >= 0 || !mayGoOn()) mOver = true;

    std::vector<std::string> bodies;
    std::size_t at = 0;
    while (bodies.size() < most && mIn.size() >= at + 2) {
        // The bytes 00 03 61 62 63 00 give the body "abc" and leave the last 00 for the next call.
        const std::size_t length = byteAt(mIn, at) << 8 | byteAt(mIn, at + 1);
        if (mIn.size() < at + 2 + length) break;
        bodies.push_back(mIn.substr(at + 2, length));
        at += 2 + length;
    }
    mIn.erase(0, at);
    return bodies;
}

bool Line::write(std::string_view body) {
    if (!frame(body, mOut)) return false;
    flush();
    return true;
}

bool Line::hold(std::string_view body) {
    return frame(body, mHeld);
}

void Line::release() {
    mOut += std::exchange(mHeld, {});
    flush();
}

bool Line::frame(std::string_view body, std::string& into) {
    if (body.size() > LongestBody) return false;
    if (mOut.size() + mHeld.size() + body.size() > MostUnread) mOver = true;
    // A line that is over drops the body but reports true, as false is kept for bodies too long to
    // frame.
    if (mOver) return true;
    into += static_cast<char>(body.size() >> 8);
    into += static_cast<char>(body.size() & 0xff);
    into += body;
    return true;
}

void Line::flush() {
    while (!mOut.empty() && !mOver) {
        // Without MSG_NOSIGNAL, writing to a closed connection would raise SIGPIPE and could end
        // the process.
        const ssize_t count = send(mSocket, mOut.data(), mOut.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
        if (count < 0) {
            if (!mayGoOn()) mOver = true;
            return;
        }
        mOut.erase(0, static_cast<std::size_t>(count));
    }
}

}  // namespace practice
