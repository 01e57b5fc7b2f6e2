/*
 * Sends the player's own lines and follows what becomes of them. `say` builds the line, sends it
 * and adds it to the history; for a private line or a horn it also keeps a letter until `onAnswer`
 * hears the outcome and `settle` records it. The line is shared between letter, history and
 * callback, so a changed fate is seen by all of them.
 */
#include "src/state/social/ChatOutbox.h"

#include <algorithm>
#include <utility>

#include "src/base/NumberHelpers.h"
#include "src/base/Screens.h"
#include "src/base/Tips.h"
#include "src/net/GnetMgr.h"
#include "src/net/msgno.h"
#include "src/net/results.h"
#include "src/state/social/ChatMgr.h"

namespace game {

using engine::the;
using engine::Value;
using enum ChatMessage::Fate;

namespace {

void tellWhyNot(const Value& answer) {
    switch (whole(answer["r"])) {
        case msgno::CHAT_NOT_PEOPLE:
            return the<Tips>().showRoleTips({{"您所私聊的玩家不在线", colors::Red}});
        case msgno::SEND_MESSAGE_FREQUENTLY:
            return the<Tips>().showRoleTips({{"发送消息太频繁", colors::Red}});
        default: isCallbackSuccess(answer);
    }
}

}  // namespace

void ChatOutbox::registerMsg() {
    // The list is emptied at once, and the fates are set directly rather than through `settle`, so
    // neither screen nor unread flag hears of it.
    for (const auto& letter : std::exchange(mLetters, {})) letter->line->fate = Undelivered;
}

ChatHistory::Line ChatOutbox::say(int request, const Value& payload) {
    const auto line = std::make_shared<ChatMessage>(
        ChatMessage::of(Value::table({{"m", request}, {"p", payload}})));
    if (line->channel == ChatChannel::Private || line->channel == ChatChannel::Voice) {
        const auto letter = std::make_shared<Letter>(line);
        // The callback holds the line and not the letter, which owns the request and would
        // otherwise be able to keep itself alive.
        const bool isSent = letter->request.send(
            request, payload, [this, line](const Value& answer) { onAnswer(line, answer); });
        // Leaves before anything is stored, so an unsent line is neither in the history nor among
        // the letters.
        if (!isSent) return nullptr;
        line->fate = OnItsWay;
        mLetters.push_back(letter);
    } else if (!the<GnetMgr>().send(request, payload)) {
        return nullptr;
    }
    the<ChatHistory>().add(line);
    return line;
}

void ChatOutbox::onAnswer(const ChatHistory::Line& line, const Value& answer) {
    const bool isSaid = whole(answer["r"]) == msgno::SUCCESS;
    // Who has no horn is shown the way to one.
    if (!isSaid && line->channel != ChatChannel::Voice) tellWhyNot(answer);
    settle(line, isSaid ? Said : Undelivered);
    if (auto* chat = openScreen<ChatScreen>("UIChat")) chat->onAnswered(line, answer);
    // An answer that was given up may come all the same.
    if (isUnanswered(answer)) return;
    std::erase_if(mLetters, [&](const auto& letter) { return letter->line == line; });
}

void ChatOutbox::settle(const ChatHistory::Line& line, ChatMessage::Fate fate) {
    // The same fate twice is reported once.
    if (std::exchange(line->fate, fate) == fate) return;
    if (auto* chat = openScreen<ChatScreen>("UIChat")) return chat->onFate(line);
    // With the chat closed only a failure is worth a mark; a line that arrived needs none.
    if (fate != Undelivered) return;
    the<ChatHistory>().setUnread(line->channel, true);
    the<ChatMgr>().setUnread(true);
}

}  // namespace game
