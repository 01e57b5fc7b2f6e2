/*
 * Takes in the pushed lines of all five channels and hands each to the chat screen or, while that
 * is closed, to two caches: one per channel and one across channels. The unread flag follows the
 * guild and private lines that were cached and announces its changes through NotifyMgr. At a
 * logout the caches go to ChatHistory, and the next entering role decides whether they still count
 * as unread.
 */
#include "src/state/social/ChatMgr.h"

#include <utility>

#include "src/base/NotifyMgr.h"
#include "src/base/PlayerSettings.h"
#include "src/base/Screens.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/state/role/DTRole.h"
#include "src/state/social/ChatHistory.h"

namespace game {

using namespace engine;

void ChatMgr::registerMsg() {
    using namespace protocolno;
    for (const int push : {CHAT_WORLD_PUBLISH, CHAT_SYSTEM_PUBLISH, CHAT_SOCIATY_PUBLISH,
                           CHAT_PRIVATE_PUBLISH, CHAT_VOICE_PUBLISH}) {
        the<GnetMgr>().reg(push, callback<&ChatMgr::recvLine>(this));
    }
    // Dropping the old registration first keeps a repeated call from hearing ENTERED twice.
    the<NotifyMgr>().unregWithObj(this);
    the<NotifyMgr>().reg(DTRole::ENTERED, callback<&ChatMgr::onRoleEntered>(this));
}

void ChatMgr::onRoleEntered() {
    // What is kept here has come since the login.
    if (!the<ChatHistory>().belongTo(the<DTRole>().mPlayerID))
        setUnread(mChannels.contains(ChatChannel::Guild) ||
                  mChannels.contains(ChatChannel::Private));
}

ChatMgr::Lines ChatMgr::getCacheMsg(ChatChannel channel) const {
    const auto found = mChannels.find(channel);
    return found == mChannels.end() ? Lines() : found->second;
}

void ChatMgr::clearCacheMsg() {
    mChannels.clear();
    mAll.clear();
    setUnread(false);
}

void ChatMgr::putAside() {
    if (mAll.empty()) return;
    // `takeOver` gets this manager to change, so the flag is read before it and put back
    // afterwards.
    const bool hasUnread = mHasUnread;
    the<ChatHistory>().takeOver(*this);
    setUnread(hasUnread);
}

void ChatMgr::setUnread(bool hasUnread) {
    // Pushes only on a real change; setting the same value again is silent.
    if (std::exchange(mHasUnread, hasUnread) != hasUnread) the<NotifyMgr>().push(UNREAD);
}

void ChatMgr::recvLine(const Value& message) {
    using enum ChatChannel;
    const ChatMessage line = ChatMessage::of(message);
    auto* screen = openScreen<ChatScreen>("UIChat");
    if (line.channel == System || line.channel == Voice) {
        if (the<PlayerSettings>().isOpenRollShow) the<NotifyMgr>().push(MARQUEE, message);
    }
    // The history has had it since it was sent.
    if (line.isOwn() && line.channel != Private) return;
    // An open screen gets the line instead of the caches, and nothing becomes unread.
    if (screen != nullptr) return screen->updateMsg(line);
    if (line.channel == Guild || line.channel == Private) setUnread(true);
    // With 30 lines kept, the next one drops the oldest of its own deque, so a quiet channel may
    // still hold a line that `mAll` has lost.
    keepNewest(mChannels[line.channel], line);
    keepNewest(mAll, line);
}

}  // namespace game
