#include "src/state/social/ChatMessage.h"

#include <algorithm>

#include "engine/base/Services.h"
#include "engine/text/Utf8.h"
#include "src/base/NumberHelpers.h"
#include "src/net/protocolno.h"
#include "src/state/role/DTRole.h"

namespace game {

using namespace engine;

namespace {

constexpr std::size_t LongestChatName = 20;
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

std::string tamed(const Value& text, std::size_t mostCharacters) {
    std::u32string characters = decodeUtf8(text.text()).substr(0, mostCharacters);
    std::ranges::replace_if(
        characters, [](char32_t character) { return character < U' '; }, U' ');
    return encodeUtf8(characters);
}

}  // namespace

ChatMessage ChatMessage::of(const Value& message) {
    const Value& line = message["p"];
    const Value& sender = line["player_id"];
    return {.channel = channelOf(whole(message["m"])),
            .name = tamed(line["name"], LongestChatName),
            .vip = countOf(line["vip"]),
            .message = tamed(line["message"], LongestChatLine),
            .chat_name = tamed(line["chat_name"], LongestChatName),
            .player_id = sender.isNothing() ? std::nullopt : std::optional(sender.whole())};
}

bool ChatMessage::isOwn() const {
    return channel != ChatChannel::System && name == the<DTRole>().name;
}

}  // namespace game
