/*
 * Keeps one TCP connection and translates between its byte stream and whole messages. Incoming
 * bytes gather in mReceived through update, and deliver cuts them into frames for the message
 * handler; send packs a table, puts its length in front and pushes it out through writeAll. A
 * callback may close or reconnect in the middle of either path, so lose and deliver compare
 * mConnection with the value they noted before it.
 */
#include "src/net/gnet.h"

#include <utility>
#include <vector>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/data/MessagePack.h"

namespace game {
namespace {

constexpr std::size_t HeaderSize = 2;
constexpr int MostContinuations = 999;
constexpr double ConnectSeconds = 1;

// The casts keep bytes above 127 from counting as negative where char is signed. The bytes 1 and
// 44 give 256 + 44 = 300. The header must hold two bytes, which the loop in deliver checks first.
std::size_t lengthAt(std::string_view header) {
    return static_cast<std::size_t>(static_cast<unsigned char>(header[0]) << 8 |
                                    static_cast<unsigned char>(header[1]));
}

}  // namespace

void gnet::init(std::string host, int port, OnMessage onMessage, OnClose onClose) {
    close();
    mHost = std::move(host);
    mPort = port;
    mOnMessage = std::move(onMessage);
    mOnClose = std::move(onClose);
    connect();
}

void gnet::connect() {
    if (isconnect()) {
        engine::log::debug("gnet>already connected, can NOT do connect()");
        return;
    }
    if (mHost.empty()) return;
    const std::string address = mHost + ":" + std::to_string(mPort);
    engine::log::debug("socket.connect: " + address);
    // Done even if the attempt then fails. Without the clearing, half a frame from the former line
    // would be read as the start of the new stream. A failure is only logged and does not call
    // mOnClose.
    ++mConnection;
    mReceived.clear();
    if (mSocket.connect(mHost, mPort, ConnectSeconds)) {
        engine::log::debug("gnet>connet OK [" + address + "]");
    } else {
        engine::log::debug("gnet>connet ERROR:" + address);
    }
}

void gnet::close() {
    ++mConnection;
    mSocket.close();
    mReceived.clear();
}

/// The server or the network has ended the line. The callback may already have opened the next one.
void gnet::lose() {
    const std::int64_t connection = mConnection;
    engine::the<engine::ErrorTrap>().run("line lost", [this] { mOnClose(); });
    if (mConnection == connection) close();
}

void gnet::update() {
    if (!isconnect()) return;
    if (mSocket.read(mReceived) == engine::TcpSocket::State::Closed) {
        engine::log::debug("gnet>closed by server");
        lose();
        return;
    }
    deliver();
}

void gnet::deliver() {
    // The bodies are copied and mReceived is shortened before a handler runs, since a handler may
    // call close or connect, which clear the buffer that rest points into. Of the bytes 0 3 a b c
    // 0 5, "abc" is handed on and 0 5 stays until its body is complete.
    std::vector<std::string> bodies;
    std::string_view rest = mReceived;
    while (rest.size() >= HeaderSize && rest.size() - HeaderSize >= lengthAt(rest)) {
        const std::size_t length = lengthAt(rest);
        bodies.emplace_back(rest.substr(HeaderSize, length));
        rest.remove_prefix(HeaderSize + length);
    }
    mReceived.erase(0, mReceived.size() - rest.size());

    const std::int64_t connection = mConnection;
    for (const std::string& body : bodies) {
        engine::the<engine::ErrorTrap>().run("message",
                                             [&] { mOnMessage(engine::unpackMessage(body)); });
        if (mConnection != connection) return;
    }
}

bool gnet::send(const engine::Value& message) {
    if (!message.isTable()) {
        engine::log::debug("gnet>send ERROR: data not a table");
        return false;
    }
    if (!isconnect()) {
        engine::log::debug("gnet>socket is not connect!!");
        return false;
    }
    const std::string body = engine::packMessage(message);
    if (HeaderSize + body.size() > LargestFrame) {
        // Afterwards, because the message may be the report of another error.
        const engine::Error error("gnet>send ERROR: message is too large");
        engine::the<engine::ErrorTrap>().afterwards([error] { throw error; });
        return false;
    }
    std::string frame;
    frame.reserve(HeaderSize + body.size());
    frame += static_cast<char>(body.size() >> 8);
    frame += static_cast<char>(body.size());
    frame += body;
    return writeAll(frame);
}

bool gnet::writeAll(std::string_view frame) {
    std::size_t written = 0;
    if (mSocket.write(frame, written) == engine::TcpSocket::State::Closed) {
        // The next poll finds the line closed and tells.
        engine::log::debug("gnet>send ERROR:disconnect in _send()");
        return false;
    }
    for (int i = 0; i < MostContinuations && written < frame.size(); ++i) {
        // The count in written covers the latest call alone, so those bytes are cut off first and
        // the final comparison is with what was then left.
        frame.remove_prefix(written);
        if (mSocket.write(frame, written) == engine::TcpSocket::State::Closed) {
            engine::log::debug("gnet>send ERROR:disconnect in __send_loop()");
            break;
        }
    }
    if (written == frame.size()) return true;
    // With half a frame out, whatever followed would be misread.
    engine::log::debug("gnet>__send_loop ERROR:the line takes no more");
    // Closed before lose, so that isconnect is already false in the callback and a connect made
    // there is not turned away.
    mSocket.close();
    lose();
    return false;
}

}  // namespace game
