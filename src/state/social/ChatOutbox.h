#pragma once

#include <memory>
#include <vector>

#include "src/net/Requests.h"
#include "src/state/social/ChatHistory.h"

namespace game {

/// The player's own lines, until he knows what has become of them. The server answers a private line
/// and a horn's; what is said to the world or the guild has been said once it is sent. A line that is
/// refused or never answered stays in the history as not delivered, whether the chat is still open or
/// not.
class ChatOutbox {
public:
    /// What was on its way at the last logout has not arrived.
    void registerMsg();

    /// Sends a line and puts the own copy into the history. None, if nothing went out.
    ChatHistory::Line say(int request, const engine::Value& payload);

private:
    struct Letter {
        ChatHistory::Line line;
        Requests request;
    };

    void onAnswer(const ChatHistory::Line& line, const engine::Value& answer);
    void settle(const ChatHistory::Line& line, ChatMessage::Fate fate);

    std::vector<std::shared_ptr<Letter>> mLetters;
};

}  // namespace game
