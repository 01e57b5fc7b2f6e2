#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/data/Value.h"

namespace game {

enum class ChatChannel { World, System, Guild, Private, Voice };

/// One line of chat. Its texts are whole UTF-8 on one line and of bounded length, whoever wrote
/// them.
struct ChatMessage {
    ChatChannel channel = ChatChannel::System;
    /// Who said it.
    std::string name{};
    int vip = 0;
    /// May hold expression marks, see `ChatText.h`.
    std::string message{};
    /// To whom a private line was said.
    std::string chat_name{};
    /// Of the sender: 0 in a guild's notice, none in the player's own copy of what he sent.
    std::optional<std::int64_t> player_id{};
    /// What has become of the player's own copy, see `ChatOutbox`.
    enum class Fate { Said, OnItsWay, Undelivered };
    Fate fate = Fate::Said;

    /// From a push, or from the request that sends a line. Any other number is the system's.
    static ChatMessage of(const engine::Value& message);
    bool isOwn() const;
    bool operator==(const ChatMessage&) const = default;
};

}  // namespace game
