/*
 * Keeps `mShown` and the list widget in step: one entry for each chat line, with the rows that
 * draw it, in the same order. Changes first ask whether the list stands at its end, because adding
 * or removing rows alters the answer, and roll down again only if it did.
 */
#include "src/ui/chat/ChatList.h"

#include <algorithm>

#include "src/state/social/ChatMgr.h"

namespace game {

using namespace engine;

void ChatList::show(const ChatHistory::Lines& lines) {
    mShown.clear();
    mList.removeAllItems();
    mVacancy.setVisible(true);
    for (const ChatHistory::Line& line : lines) addRows(line);
    scrollToEnd();
}

void ChatList::append(const ChatHistory::Line& line) {
    const bool wasAtEnd = isAtEnd();
    // Those that he reads further up would move with each that goes.
    while (wasAtEnd && mShown.size() >= ChatMgr::MostLines) remove(mShown.front().line);
    addRows(line);
    if (wasAtEnd) scrollToEnd();
}

bool ChatList::isAtEnd() const {
    // A list that fits its box cannot be scrolled, so it counts as being at the end whatever its
    // percentage.
    const bool isShort = mList.innerSize().height <= mList.contentSize().height;
    return (mList.percent() > 99 || isShort) && !mList.isHeld();
}

void ChatList::remove(const ChatHistory::Line& line) {
    const auto found = std::ranges::find(mShown, line, &Shown::line);
    // The index is looked up for each row, as every removal shifts those behind it.
    for (const auto& row : found->rows) mList.removeItem(mList.indexOf(row.get()));
    mShown.erase(found);
    mVacancy.setVisible(mShown.empty());
}

void ChatList::refresh(const ChatHistory::Line& line) {
    const auto found = std::ranges::find(mShown, line, &Shown::line);
    if (found == mShown.end()) return;
    const bool wasAtEnd = isAtEnd();
    // Taken before the rows go. The new ones may differ in number: two rows at 7 and 8 can become
    // three at 7, 8 and 9.
    int place = mList.indexOf(found->rows.front().get());
    for (const auto& row : found->rows) mList.removeItem(mList.indexOf(row.get()));
    found->rows = rowsOf(line);
    for (const auto& row : found->rows) mList.insert(row, place++);
    if (wasAtEnd) scrollToEnd();
}

ChatRows ChatList::rowsOf(const ChatHistory::Line& line) const {
    // The handlers hold their own copies of callback and line, so they do not depend on this
    // object or its entries.
    return packChatMsg(
        *line, [tell = mNameTapped, line](Widget& name) { tell(*line, name); },
        [again = mWriteAgain, line] { again(line); });
}

void ChatList::addRows(const ChatHistory::Line& line) {
    mShown.push_back({line, rowsOf(line)});
    for (const auto& row : mShown.back().rows) mList.append(row);
    mVacancy.setVisible(false);
}

}  // namespace game
