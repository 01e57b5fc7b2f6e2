/*
 * Turns a message of the wire, pushed or about to be sent, into a ChatMessage: the number under
 * "m" picks the channel, the table under "p" fills the fields. The texts pass through `tamed`
 * here, so whoever shows or keeps the line need not bound them again.
 */
#include "src/state/social/ChatMessage.h"

#include "engine/base/Services.h"
#include "src/base/NumberHelpers.h"
#include "src/net/protocolno.h"
#include "src/state/role/DTRole.h"
#include "src/state/social/ChatText.h"

namespace game {

using namespace engine;

namespace {

constexpr std::size_t LongestChatLine = 200;

ChatChannel channelOf(int number) {
    using namespace protocolno;
    switch (number) {
        case CHAT_WORLD:
        case CHAT_WORLD_PUBLISH: return ChatChannel::World;
        case CHAT_SOCIATY:
        case CHAT_SOCIATY_PUBLISH: return ChatChannel::Guild;
        case CHAT_PRIVATE:
        case CHAT_PRIVATE_PUBLISH: return ChatChannel::Private;
        case CHAT_VOICE:
        case CHAT_VOICE_PUBLISH: return ChatChannel::Voice;
        default: return ChatChannel::System;
    }
}

}  // namespace

ChatMessage ChatMessage::of(const Value& message) {
    const Value& line = message["p"];
    const Value& sender = line["player_id"];
    return {.channel = channelOf(whole(message["m"])),
            .name = tamed(line["name"].text(), LongestName),
            .vip = countOf(line["vip"]),
            .message = tamed(line["message"].text(), LongestChatLine),
            .chat_name = tamed(line["chat_name"].text(), LongestName),
            .player_id = sender.isNothing() ? std::nullopt : std::optional(sender.whole())};
}

bool ChatMessage::isOwn() const {
    // Goes by the name, since the player's own copy carries no id. A system line is not own even
    // under the role's name.
    return channel != ChatChannel::System && name == the<DTRole>().name;
}

}  // namespace game
