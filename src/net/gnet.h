#pragma once

#include <cstdint>
#include <string>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"
#include "engine/net/TcpSocket.h"

namespace game {

/// The line to the game server: one TCP connection at a time that carries frames, each a length of
/// two bytes, the higher first, and one packed message. It knows nothing of what the messages mean.
/// Nothing here waits, apart from connecting.
class gnet {
public:
    using OnMessage = engine::Callback<const engine::Value&>;
    using OnClose = engine::Callback<>;

    /// The largest frame that is sent, its length bytes included.
    static constexpr std::size_t LargestFrame = 65499;

    /// Connects to this address; a connection that is open is closed first. With an empty host
    /// there is no attempt. `onClose` is called when the line ends in any other way than by
    /// `close`.
    void init(std::string host, int port, OnMessage onMessage, OnClose onClose);
    /// Connects to the same address again; does nothing while connected.
    void connect();
    bool isconnect() const { return mSocket.isOpen(); }
    void close();

    /// Reads what has arrived and hands on every complete message, in order. A broken message or an
    /// error in its handler is reported and costs that message alone.
    void update();
    /// Whether the whole message was written.
    bool send(const engine::Value& message);

private:
    void deliver();
    void lose();
    bool writeAll(std::string_view frame);

    std::string mHost;
    int mPort = -1;
    OnMessage mOnMessage;
    OnClose mOnClose;
    engine::TcpSocket mSocket;
    std::string mReceived;
    /// Counts connections: tells whether a handler has closed or replaced the one it was called
    /// from.
    std::int64_t mConnection = 0;
};

}  // namespace game
