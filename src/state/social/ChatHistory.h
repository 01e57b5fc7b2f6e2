#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <set>

#include "src/state/social/ChatMessage.h"

namespace game {

class ChatMgr;

/// The newest lines of each channel that the chat screen has had. They outlast the screen and a
/// logout, but no other role gets to read them.
class ChatHistory {
public:
    /// Stands for that very line, also among others with the same words.
    using Line = std::shared_ptr<ChatMessage>;
    /// Oldest first.
    using Lines = std::deque<Line>;

    /// That role is in play, or none with 0. What another has left is forgotten, and then it gives
    /// false.
    bool belongTo(std::int64_t role);
    /// Adds what `chat` has kept for the role in play, and empties it there.
    void takeOver(ChatMgr& chat);
    void add(const Line& line);
    void remove(const Line& line);

    const Lines& all() const { return mAll; }
    const Lines& of(ChatChannel channel) { return mChannels[channel]; }

    bool isUnread(ChatChannel channel) const { return mUnread.contains(channel); }
    void setUnread(ChatChannel channel, bool isUnread);

private:
    std::int64_t mWhose = 0;
    Lines mAll;
    std::map<ChatChannel, Lines> mChannels;
    std::set<ChatChannel> mUnread;
};

}  // namespace game
