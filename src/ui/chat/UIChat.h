#pragma once

#include <optional>
#include <string>

#include "src/state/social/ChatMgr.h"
#include "src/ui/chat/ChatList.h"
#include "src/ui/common/chat/UIItemSelect.h"
#include "src/ui/common/lists/TabGroup.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The chat: what was said on each channel, and a line to write in. What the player sends is shown
/// from his own copy, with what has become of it.
///
/// A touch beside the expressions or a player's menu closes them and does what else it is for.
class UIChat : public UIBase, public ChatScreen, public WhisperScreen {
public:
    enum Tab { All = 1, World, System, Guild, Private, Voice };

    /// {channel: a `Tab`, name: whom to whisper to}; both may be left out.
    explicit UIChat(const engine::Value& arguments);

    void updateMsg(const ChatMessage& message) override;
    void onFate(const ChatHistory::Line& line) override;
    void onAnswered(const ChatHistory::Line& line, const engine::Value& answer) override;
    void whisperTo(const std::string& name) override;
    void close() override;

protected:
    void onEnter() override;
    void onExit() override;

private:
    void initBtns();
    Tab curChannel() const { return static_cast<Tab>(mTabs->current() + All); }
    void updateChannelShow();
    void showUnreadMarks();
    void onNameTapped(const ChatMessage& line, engine::Widget& name);

    /// Whether what stands in the box was written, or written on, on the private tab.
    bool isWhisper() const;
    /// Keeps what stands in the box for when its channel, or that friend, is chosen again, behind
    /// what waits there already.
    void putAside();
    /// Puts what was kept for the chosen channel or friend into the box.
    void goOnWriting();
    /// Whether a button is there that goes on with what is written: the keys stay at a tap on it.
    bool isOnHelper(engine::Point place) const;
    void pickExpression(const std::string& digits);
    void showExpressionView();

    std::optional<std::string> whyNotSent() const;
    engine::Value packMsgData() const;
    void sendMsg();
    void show(const ChatHistory::Line& line);
    void writeAgain(const ChatHistory::Line& line);
    void speakCD();

    const Tab mRequested;
    const std::string mRequestedName;
    ChatHistory& mHistory = engine::the<ChatHistory>();
    std::optional<TabGroup> mTabs;
    /// The tab on which what stands in the box was last shown.
    Tab mWrittenOn = All;
    /// What came along to the private tab. As long as it isn't changed there, it is no whisper.
    std::string mBrought;
    /// To whom he has whispered last, unless that name has gone since.
    std::string mTalkedWith;
    std::optional<ChatList> mLines;
    engine::EditBox* mMessageBox = nullptr;
    engine::EditBox* mNameBox = nullptr;
    engine::Node* mExpressions = nullptr;
    engine::Timer mCoolDown;
};

}  // namespace game
