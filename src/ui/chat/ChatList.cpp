#include "src/ui/chat/ChatList.h"

#include <algorithm>

#include "src/state/social/ChatMgr.h"

namespace game {

using namespace engine;

void ChatList::show(const ChatHistory::Lines& lines, bool isRewrapped) {
    mIsRewrapped = isRewrapped;
    mShown.clear();
    mList.removeAllItems();
    mVacancy.setVisible(true);
    for (const ChatHistory::Line& line : lines) addRows(line);
    scrollToEnd();
}

void ChatList::append(const ChatHistory::Line& line) {
    if (std::ranges::count(mShown, line, &Shown::line) > 0) return;
    const bool isAtEnd =
        mList.percent() > 99 || mList.innerSize().height <= mList.contentSize().height;
    if (mShown.size() == ChatMgr::MostLines) remove(mShown.front().line);
    addRows(line);
    if (isAtEnd && !mList.isHeld()) scrollToEnd();
}

void ChatList::remove(const ChatHistory::Line& line) {
    const auto found = std::ranges::find(mShown, line, &Shown::line);
    if (found == mShown.end()) return;
    for (const auto& row : found->rows) mList.removeItem(mList.indexOf(row.get()));
    mShown.erase(found);
    mVacancy.setVisible(mShown.empty());
}

void ChatList::addRows(const ChatHistory::Line& line) {
    const auto tapped = [tell = mNameTapped, line](Widget& name) { tell(*line, name); };
    mShown.push_back({line, packChatMsg(*line, mIsRewrapped, tapped)});
    for (const auto& row : mShown.back().rows) mList.append(row);
    mVacancy.setVisible(false);
}

}  // namespace game
