/*
 * Stores chat lines for one role at a time, per channel and all together, with both stores sharing
 * a line that add() brings, and leaves the trimming to ChatMgr::keepNewest.
 */
#include "src/state/social/ChatHistory.h"

#include "engine/base/Services.h"
#include "src/state/role/DTRole.h"
#include "src/state/social/ChatMgr.h"

namespace game {

bool ChatHistory::belongTo(std::int64_t role) {
    if (role == 0 || role == mWhose) return true;
    *this = {};
    // Must follow the reset, which sets mWhose back to 0 along with emptying the lines and unread
    // marks.
    mWhose = role;
    return false;
}

void ChatHistory::takeOver(ChatMgr& chat) {
    using enum ChatChannel;
    // Comes first, so that lines of another role are gone before new ones are added.
    belongTo(engine::the<DTRole>().mPlayerID);
    for (const ChatChannel channel : {World, System, Guild, Private, Voice}) {
        for (const ChatMessage& line : chat.getCacheMsg(channel)) {
            ChatMgr::keepNewest(mChannels[channel], std::make_shared<ChatMessage>(line));
            setUnread(channel, true);
        }
    }
    for (const ChatMessage& line : chat.getCacheAllMsg()) {
        ChatMgr::keepNewest(mAll, std::make_shared<ChatMessage>(line));
    }
    chat.clearCacheMsg();
}

void ChatHistory::add(const Line& line) {
    ChatMgr::keepNewest(mChannels[line->channel], line);
    ChatMgr::keepNewest(mAll, line);
}

void ChatHistory::remove(const Line& line) {
    std::erase(mChannels[line->channel], line);
    std::erase(mAll, line);
}

void ChatHistory::setUnread(ChatChannel channel, bool isUnread) {
    if (isUnread) {
        mUnread.insert(channel);
    } else {
        mUnread.erase(channel);
    }
}

}  // namespace game
