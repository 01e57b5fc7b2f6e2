/*
 * Runs the chat screen, where the chosen tab decides which lines are listed, which send button
 * shows and which draft stands in the box. A change of tab, a tapped name and closing move unsent
 * text between the message box and the drafts, through putAside and goOnWriting. To send, sendMsg
 * checks the text, packs it and hands it to the outbox, then shows the line it gets back; lines
 * from others come in through updateMsg. Both end in show, which also keeps track of the friend
 * last whispered with. onEnter has to set up the list and both boxes before it chooses a tab.
 */
#include "src/ui/chat/UIChat.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/text/Font.h"
#include "engine/text/Utf8.h"
#include "src/base/NumberHelpers.h"
#include "src/rules/items/ItemCatalogue.h"
#include "src/state/role/DTRole.h"
#include "src/state/service/CacheMall.h"
#include "src/state/social/ChatOutbox.h"
#include "src/state/social/ChatText.h"
#include "src/tables/Screening.h"
#include "src/ui/common/Asking.h"
#include "src/ui/common/Drafts.h"
#include "src/ui/common/Notices.h"

namespace game {

using namespace engine;

namespace {

struct ChatTab {
    const char* button;
    const char* label;
    /// What it sends on.
    ChatChannel channel;
    int request;
};
// Has to stay in the order of UIChat::Tab, because chatTab finds an entry by its place and
// initBtns hands the buttons to the TabGroup in this order. 全部 and 世界 share the World channel, so
// a search by channel stops at 全部.
constexpr std::array<ChatTab, 6> ChatTabs{{
    {"BtnAll", "全部", ChatChannel::World, protocolno::CHAT_WORLD},
    {"BtnWorld", "世界", ChatChannel::World, protocolno::CHAT_WORLD},
    {"BtnSystem", "系统", ChatChannel::System, protocolno::CHAT_SYSTEM},
    {"BtnSociaty", "公会", ChatChannel::Guild, protocolno::CHAT_SOCIATY},
    {"BtnPrivateChat", "私聊", ChatChannel::Private, protocolno::CHAT_PRIVATE},
    {"BtnAcoustic", "传音", ChatChannel::Voice, protocolno::CHAT_VOICE},
}};

constexpr int MostExpressions = 3;

const ChatTab& chatTab(UIChat::Tab tab) {
    // Tabs count from 1 and the table from 0: Private is 5 and finds entry 4. at() throws for a
    // tab outside the table.
    return ChatTabs.at(tab - UIChat::All);
}

/// With whom he has whispered last, or begun to.
constexpr const char* LatestWhisper = "whisper";

// The friend is the other party: the addressee of the player's own line, the speaker of anyone
// else's. Each call overwrites the name noted before.
void noteWhisper(const ChatMessage& line) {
    if (line.channel == ChatChannel::Private)
        keepDraft(LatestWhisper, line.isOwn() ? line.chat_name : line.name);
}

/// What was meant for one must not wait where all would read it, or under another's name.
std::string draftName(UIChat::Tab tab, const std::string& name = "") {
    // World gives "chat2"; Private with the name "Li" gives "chat5Li", and without a name "chat5".
    return "chat" + std::to_string(tab) + name;
}

void offerSending(Button& button, bool isOn, const std::string& title = "发  送") {
    constexpr Color Ready{198, 254, 255};
    setBtnState(&button, isOn);
    button.setTitle(title);
    button.setTitleColor(isOn ? Ready : colors::Dim);
}

/// `tapped` hears the two digits of an expression.
std::shared_ptr<Widget> makeExpressionPanel(std::function<void(const std::string&)> tapped) {
    constexpr int Columns = 6;
    const auto panel = createImage("res/ui/Chat/bgExpression.png");
    panel->setAnchor({0, 0});
    panel->setPosition({217, 100});
    panel->setTouchEnabled(true);
    for (int index = 0; index < ExpressionCount; ++index) {
        // Two digits in every case: index 0 gives "01", index 8 "09" and index 9 "10".
        const std::string digits = (index < 9 ? "0" : "") + std::to_string(index + 1);
        Button* face = panel->add(make<Button>(expressionPicture(digits)));
        face->setName(digits);
        // Rows of six, filled from the top left: index 7 is column 1 of row 1 and lands at x 122,
        // y 210.
        face->setPosition({static_cast<float>(40 + 82 * (index % Columns)),
                           static_cast<float>(270 - 60 * (index / Columns))});
        // Both are captured by copy, since the tap comes after this function has returned.
        addCallBackToGUIButton(face, [tapped, digits](Widget&) { tapped(digits); });
    }
    return panel;
}

}  // namespace

// Only remembers what was asked for, as there are no widgets yet; onEnter applies it. Where
// wholeIn yields no value, the chat opens on All.
UIChat::UIChat(const Value& arguments)
    : mRequested(static_cast<Tab>(wholeIn(arguments["channel"], All, Voice).value_or(All))),
      mRequestedName(arguments["name"].text()) {}

void UIChat::onEnter() {
    UIBase::onEnter();
    mLines.emplace(
        *widget<ListView>("ListViewMsgShow"), *widget("noLines"),
        [this](const ChatMessage& line, Widget& name) { onNameTapped(line, name); },
        [this](const ChatHistory::Line& line) { writeAgain(line); });
    mMessageBox = widget<EditBox>("EditMessage");
    mMessageBox->setMeasure(countSpoken);
    mMessageBox->setUnits(writtenUnits);
    mMessageBox->setHelper([this](Point place) { return isOnHelper(place); });
    mNameBox = widget<EditBox>("EditName");
    mNameBox->setNext(mMessageBox);
    mNameBox->setMeasure(countInChinese);
    // Comes before the tab is chosen: with a name in the box, goOnWriting looks for that friend's
    // draft and doesn't fill in the latest one.
    mNameBox->setText(mRequestedName);
    initBtns();
    UIItemSelect::closeAtTouchOn(*this);
    mHistory.takeOver(the<ChatMgr>());
    // What has come since the chat was closed.
    if (mHistory.isUnread(ChatChannel::Private)) {
        // Every line overwrites the name noted by the one before, so the last in the list remains.
        // This has to happen before the tab is chosen, as opening the private tab clears the
        // unread mark that is asked for here.
        for (const auto& line : mHistory.of(ChatChannel::Private)) noteWhisper(*line);
    }
    // Comes last, because updateChannelShow needs the list, both boxes and the history.
    mTabs->choose(mRequested - All);
}

void UIChat::onExit() {
    // mTabs is filled after the boxes have been looked up, so once it is there putAside can use
    // them.
    if (mTabs) putAside();
    UIBase::onExit();
}

void UIChat::initBtns() {
    whenTapped("BtnBack", [this] { close(); });
    whenTapped("BtnExpression", [this] { showExpressionView(); });
    whenTapped("BtnDelete", [this] { mMessageBox->edit(EditKey::Backspace, {}); });
    for (const char* button : {"BtnSendWithCD", "BtnSendWithoutCD"}) {
        offerSending(*widget<Button>(button), true);
        whenTapped(button, [this] { sendMsg(); });
    }
    std::vector<TabGroup::Tab> tabs;
    for (const ChatTab& tab : ChatTabs) tabs.push_back({tab.button});
    // The index isn't needed: updateChannelShow asks mTabs through curChannel.
    mTabs.emplace(root, tabs, [this](int) { updateChannelShow(); });
}

void UIChat::close() {
    UIItemSelect::closeSelectView();
    UIBase::close();
}

// Reading

void UIChat::updateChannelShow() {
    const Tab tab = curChannel();
    const ChatChannel channel = chatTab(tab).channel;
    // All sends on World too, so both tabs show the button with the countdown.
    widget("PanelWithCDBtn")->setVisible(channel == ChatChannel::World);
    widget("PanelWithoutCDBtn")->setVisible(channel != ChatChannel::World);
    // The system channel can be read but not written on.
    offerSending(*widget<Button>("BtnSendWithoutCD"), tab != System);

    setText(root, "TextChannelShow", std::string(chatTab(tab).label) + "频道")
        ->setVisible(tab != Private);
    widget("PanelNameBg")->setVisible(tab == Private);
    offer(*mNameBox, tab == Private);

    // A whisper stays with its friend, all else goes along.
    if (tab != Private && isWhisper()) putAside();
    // Has to run while mWrittenOn still names the tab before. "hi" begun on World is noted here
    // when Private opens: left as it is, it goes along to the next tab; changed to "hi!", it is a
    // whisper and is put aside for the friend.
    if (tab == Private && mWrittenOn != Private) mBrought = mMessageBox->text();
    mWrittenOn = tab;
    // After mBrought has been set, so that a draft fetched on the private tab differs from it and
    // counts as a whisper.
    if (mMessageBox->text().empty()) goOnWriting();

    // All clears only the mark of World; those of the guild and of whispers stay until their own
    // tab is opened.
    mHistory.setUnread(channel, false);
    showUnreadMarks();
    mLines->show(tab == All ? mHistory.all() : mHistory.of(channel));
}

void UIChat::showUnreadMarks() {
    widget("IconSociatyCue")->setVisible(mHistory.isUnread(ChatChannel::Guild));
    widget("IconPrivateChatCue")->setVisible(mHistory.isUnread(ChatChannel::Private));
}

void UIChat::updateMsg(const ChatMessage& message) {
    // The history and the list share this one copy.
    const auto line = std::make_shared<ChatMessage>(message);
    mHistory.add(line);
    show(line);
    // On All the line is listed as well, but it still counts as unread and the list isn't scrolled
    // to it.
    if (curChannel() != All && chatTab(curChannel()).channel == message.channel)
        return mLines->scrollToEnd();
    mHistory.setUnread(message.channel, true);
    showUnreadMarks();
}

/// If its channel is before the player.
void UIChat::show(const ChatHistory::Line& line) {
    // Has to come first, since the name box is compared with the latest friend below. If the box
    // names A and B whispers, B is now the latest and A's name may go; if it names B already, it
    // stays.
    noteWhisper(*line);
    // He reads it and answers in 私聊, where the friend before would still stand. On that tab only
    // one with whom he has talked goes, and not while he writes.
    const bool isOver =
        mNameBox->text() == mTalkedWith && !mNameBox->isWriting() && mMessageBox->isEmpty();
    if (line->channel == ChatChannel::Private && (curChannel() != Private || isOver) &&
        mNameBox->text() != draftOf(LatestWhisper)) {
        mNameBox->setText("");
        mTalkedWith.clear();
    }
    if (curChannel() == All || chatTab(curChannel()).channel == line->channel) mLines->append(line);
}

void UIChat::onNameTapped(const ChatMessage& line, Widget& name) {
    // A whisper that the server sends back has the speaker's own id, and not that of the name.
    const auto id = line.isOwn() ? std::nullopt : line.player_id;
    // The position is measured within the parent, so the parent has to convert it.
    UIItemSelect::showSelectView({id, name.shownText()}, name.parent()->toWorld(name.position()));
}

void UIChat::whisperTo(const std::string& name) {
    // What was begun without a name is for whoever is chosen.
    if (isWhisper() && !mNameBox->text().empty()) putAside();
    // The name goes in before the tab is chosen, as the draft is looked up under it.
    mNameBox->setText(name);
    mTabs->choose(Private - All);
}

// Writing

bool UIChat::isWhisper() const {
    return mWrittenOn == Private && mMessageBox->text() != mBrought;
}

void UIChat::putAside() {
    const std::string written = mMessageBox->text();
    // Asked before the box is emptied, because isWhisper compares the text in the box with
    // mBrought.
    const bool isForOne = isWhisper();
    mMessageBox->setText("");
    mBrought.clear();
    if (written.empty()) return;
    // Text that was only brought to the private tab belongs to no friend, so it waits under All
    // and not under a name.
    std::string draft = draftName(mWrittenOn == Private ? All : mWrittenOn);
    if (isForOne) {
        draft = draftName(Private, mNameBox->text());
        // Lets goOnWriting put this name back when the private tab is opened with an empty name
        // box.
        keepDraft(LatestWhisper, mNameBox->text());
    }
    keepDraft(draft, draftOf(draft) + written);
}

void UIChat::goOnWriting() {
    const auto take = [this](const std::string& draft) {
        // The first draft that isn't empty wins, and a later call leaves its own draft untouched.
        // What is taken is cleared from the drafts, so that putAside, which appends, doesn't
        // double it.
        if (!mMessageBox->text().empty()) return;
        mMessageBox->setText(draftOf(draft));
        keepDraft(draft, "");
    };
    if (curChannel() == Private) {
        const std::string latest = draftOf(LatestWhisper);
        const bool isWaiting = !draftOf(draftName(Private, latest)).empty();
        // The latest friend's name returns only when something written to him is waiting.
        if (mNameBox->text().empty() && isWaiting) mNameBox->setText(latest);
        take(draftName(Private, mNameBox->text()));
    }
    // On the private tab this is the whisper begun without a name, which is taken only if the
    // friend's own draft was empty.
    take(draftName(curChannel()));
}

bool UIChat::isOnHelper(Point place) const {
    // The first child of mExpressions is the panel that showExpressionView puts there.
    const auto isHit = [place](const Node* node) { return node->isHit(place); };
    // Both buttons for sending lie on that panel.
    return isHit(widget("BtnExpression")) || isHit(widget("BtnDelete")) ||
           isHit(widget("PanelWithCDBtn")) ||
           std::ranges::any_of(ChatTabs,
                               [&](const ChatTab& tab) { return isHit(widget(tab.button)); }) ||
           (mExpressions != nullptr && isHit(mExpressions->children().front().get()));
}

void UIChat::pickExpression(const std::string& digits) {
    // Refuses at three already, since one more would be added; whyNotSent judges the finished text
    // and refuses only from four.
    if (countExpression(mMessageBox->text()) >= MostExpressions)
        return showRedNotice("最多输入3个表情");
    mMessageBox->write("/" + digits + "/");
}

void UIChat::showExpressionView() {
    if (mExpressions != nullptr) return;
    the<Touches>().missSecondTap();
    mExpressions = add(make<Node>());
    the<Touches>().add(mExpressions, [this](const Touch& touch) {
        // The member is cleared together with the removal, so that isOnHelper never asks a node
        // that has gone and the next tap can open a new one.
        std::exchange(mExpressions, nullptr)->removeFromParent();
        // The button would open them again.
        const bool isOnButton = widget("BtnExpression")->isHit(touch.place);
        if (isOnButton) the<Touches>().missSecondTap();
        return isOnButton;
    });
    mExpressions->add(
        makeExpressionPanel([this](const std::string& digits) { pickExpression(digits); }));
}

// Sending

std::optional<std::string> UIChat::whyNotSent() const {
    // The first reason that applies is returned; an empty result means that the line may go out.
    const DTRole& role = the<DTRole>();
    const std::string& written = mMessageBox->text();
    // A horn is blown for words only.
    constexpr auto Blanks = U" \u3000\uFE0F";
    // Decoded first, because the wide space and the variation selector take three bytes each in
    // UTF-8 and whole characters have to be compared. Empty text ends here too.
    if (decodeUtf8(written).find_first_not_of(Blanks) == std::u32string::npos)
        return "未输入任何聊天内容";
    if (countExpression(written) > MostExpressions) return "输入表情不要超过3个";
    if (mMessageBox->isTooLong()) return "输入字符不要超过40个";
    if (!canBeDrawn(written)) return "有的字符别人看不见，请换一个";
    if (curChannel() == Guild && role.guildID == 0) return "请先加入一个公会";
    if (curChannel() == Private && mNameBox->text().empty()) return "请输入私聊对象名称";
    if (curChannel() == Private && mNameBox->text() == role.name) return "不能和自己聊天";
    return {};
}

Value UIChat::packMsgData() const {
    const DTRole& role = the<DTRole>();
    Value line = Value::table({{"name", role.name},
                               {"vip", role.vip},
                               {"message", getScreeningMsg(mMessageBox->text()).text}});
    if (curChannel() == Private) line.set("chat_name", mNameBox->text());
    return line;
}

void UIChat::sendMsg() {
    if (const auto reason = whyNotSent()) return showRedNotice(*reason);
    const auto line = the<ChatOutbox>().say(chatTab(curChannel()).request, packMsgData());
    // Without a line the text stays in the box and no countdown begins.
    if (line == nullptr) return;
    mMessageBox->setText("");
    // If this kept its old text, the emptied box would differ from it and pass for a whisper on
    // the private tab.
    mBrought.clear();
    if (line->channel == ChatChannel::World) speakCD();
    if (line->channel == ChatChannel::Private) mTalkedWith = line->chat_name;
    show(line);
    mLines->scrollToEnd();
}

void UIChat::onFate(const ChatHistory::Line& line) {
    mLines->refresh(line);
}

void UIChat::onAnswered(const ChatHistory::Line& line, const Value& answer) {
    if (line->channel != ChatChannel::Voice || isUnanswered(answer)) return;
    // The line's fate has to be settled before this call, as it decides between the offer to buy
    // and the notice of what is left.
    if (line->fate == ChatMessage::Fate::Undelivered) {
        return askThen(this, "没有传音道具，是否去商城购买？",
                       [] { the<CacheMall>().sendGetGoods(Horn); });
    }
    if (const Value& left = answer["p"]["num"]; !left.isNothing())
        showRedNotice("今日剩余免费次数 " + std::to_string(countOf(left)));
}

/// What stands in the box already stays behind it; behind a whisper only what is for that friend.
void UIChat::writeAgain(const ChatHistory::Line& line) {
    mHistory.remove(line);
    mLines->remove(line);
    // For a World line this finds All, which lists it as well. The index fits mTabs because the
    // buttons were added in the order of the table.
    const auto tab = std::ranges::find(ChatTabs, line->channel, &ChatTab::channel);
    if (line->channel == ChatChannel::Private) {
        // Empties the box first, so that whisperTo brings back only what waits for this friend.
        putAside();
        whisperTo(line->chat_name);
    } else if (chatTab(curChannel()).channel != line->channel) {
        mTabs->choose(static_cast<int>(tab - ChatTabs.begin()));
    }
    mMessageBox->setText(line->message + mMessageBox->text());
}

void UIChat::speakCD() {
    constexpr double Seconds = 4;
    const auto show = [this, began = the<Clock>().processClock()](double) {
        // Rounded up, so the count starts at 4 and ends at 1: after 0.5 seconds it shows 4, after
        // 3.2 it shows 1, and at 4 the button is offered again and the timer stopped.
        const int left =
            static_cast<int>(std::ceil(Seconds - (the<Clock>().processClock() - began)));
        Button& button = *widget<Button>("BtnSendWithCD");
        if (left > 0) return offerSending(button, false, "发  送(" + std::to_string(left) + ")");
        offerSending(button, true);
        mCoolDown.stop();
    };
    // Dims the button at once, without waiting for the timer's first call.
    show(0);
    mCoolDown.start(show, 0);
}

}  // namespace game
