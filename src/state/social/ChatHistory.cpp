#include "src/state/social/ChatHistory.h"

#include "src/state/role/DTRole.h"
#include "src/state/social/ChatMgr.h"

namespace game {

namespace {

void keepNewest(ChatHistory::Lines& lines, ChatHistory::Line line) {
    if (lines.size() == ChatMgr::MostLines) lines.pop_front();
    lines.push_back(std::move(line));
}

}  // namespace

void ChatHistory::belongTo(std::int64_t role) {
    if (role != mWhose) *this = {};
    mWhose = role;
}

void ChatHistory::takeOver(ChatMgr& chat) {
    using enum ChatChannel;
    belongTo(engine::the<DTRole>().mPlayerID);
    for (const ChatChannel channel : {World, System, Guild, Private, Voice}) {
        for (const ChatMessage& line : chat.getCacheMsg(channel)) {
            keepNewest(mChannels[channel], std::make_shared<ChatMessage>(line));
            setUnread(channel, true);
        }
    }
    for (const ChatMessage& line : chat.getCacheAllMsg()) {
        keepNewest(mAll, std::make_shared<ChatMessage>(line));
    }
    chat.clearCacheMsg();
}

ChatHistory::Line ChatHistory::add(const ChatMessage& message) {
    const Line line = std::make_shared<ChatMessage>(message);
    keepNewest(mChannels[message.channel], line);
    keepNewest(mAll, line);
    return line;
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
