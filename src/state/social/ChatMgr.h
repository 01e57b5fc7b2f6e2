#pragma once

#include <deque>
#include <map>

#include "engine/base/Callback.h"
#include "src/state/social/ChatHistory.h"

namespace game {

/// The open chat screen, "UIChat".
class ChatScreen {
public:
    virtual ~ChatScreen() = default;
    virtual void updateMsg(const ChatMessage& line) = 0;
    /// It is known what has become of one of the player's own lines.
    virtual void onFate(const ChatHistory::Line& line) = 0;
    virtual void onAnswered(const ChatHistory::Line& line, const engine::Value& answer) = 0;
};

/// Hears all chat. A line goes to the chat screen while that is open; otherwise the newest of each
/// channel are kept until the screen takes them over.
class ChatMgr : public engine::Owner {
public:
    /// Oldest first.
    using Lines = std::deque<ChatMessage>;
    static constexpr std::size_t MostLines = 30;

    /// Told when `hasUnread` has changed.
    static constexpr const char* UNREAD = "onChatUnread";
    /// A line of the system or of a horn is for the marquee. The data is its message.
    static constexpr const char* MARQUEE = "onChatMarquee";

    /// Puts `line` behind the others, of which the oldest goes when there are too many.
    template <class Deque>
    static void keepNewest(Deque& lines, typename Deque::value_type line) {
        if (lines.size() == MostLines) lines.pop_front();
        lines.push_back(std::move(line));
    }

    void registerMsg();

    Lines getCacheMsg(ChatChannel channel) const;
    /// The newest of all channels together.
    const Lines& getCacheAllMsg() const { return mAll; }
    void clearCacheMsg();
    /// At a logout: what has come unread waits in the history for the same role.
    void putAside();

    /// Whether a line of the guild or a private one has come since the chat was last open.
    bool hasUnread() const { return mHasUnread; }
    void setUnread(bool hasUnread);

private:
    void recvLine(const engine::Value& message);
    void onRoleEntered();

    std::map<ChatChannel, Lines> mChannels;
    Lines mAll;
    bool mHasUnread = false;
};

}  // namespace game
