#pragma once

#include <deque>
#include <functional>

#include "engine/widget/ListView.h"
#include "src/state/social/ChatHistory.h"
#include "src/ui/common/chat/ChatLines.h"

namespace game {

/// The lines of one channel in the chat screen's list: no more than the history holds, however long
/// the screen stays open, but for whoever reads further up.
class ChatList {
public:
    using NameTapped = std::function<void(const ChatMessage& line, engine::Widget& name)>;
    using WriteAgain = std::function<void(const ChatHistory::Line& line)>;

    /// `vacancy` is shown while there are no lines.
    ChatList(engine::ListView& list, engine::Widget& vacancy, NameTapped nameTapped,
             WriteAgain writeAgain)
        : mList(list),
          mVacancy(vacancy),
          mNameTapped(std::move(nameTapped)),
          mWriteAgain(std::move(writeAgain)) {}

    /// These in place of all others, rolled to the end.
    void show(const ChatHistory::Lines& lines);
    /// A list that stood at its end stays there.
    void append(const ChatHistory::Line& line);
    /// One that is shown.
    void remove(const ChatHistory::Line& line);
    /// Shows anew what has become of it.
    void refresh(const ChatHistory::Line& line);
    void scrollToEnd() { mList.jumpToBottom(); }

private:
    struct Shown {
        ChatHistory::Line line;
        ChatRows rows;
    };
    ChatRows rowsOf(const ChatHistory::Line& line) const;
    bool isAtEnd() const;
    void addRows(const ChatHistory::Line& line);

    engine::ListView& mList;
    engine::Widget& mVacancy;
    const NameTapped mNameTapped;
    const WriteAgain mWriteAgain;
    std::deque<Shown> mShown;
};

}  // namespace game
