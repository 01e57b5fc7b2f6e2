/*
 * Builds rows of labels and pictures from a chat message, for the chat screen, a narrow strip and
 * the marquee. A `ChatLook` sets sizes and wrapping; `ChatRow` appends each part at its right
 * edge. `chatRows` must put the prefix in first, because its width tells `addNewLine` how much of
 * the first row is left; the rest goes into rows without a prefix. The marquee skips the wrapping,
 * and the chat screen adds the taps on names and the offer to write again.
 */
#include "src/ui/common/chat/ChatLines.h"

#include "engine/widget/Text.h"
#include "src/base/NodeHelpers.h"
#include "src/base/Tips.h"
#include "src/state/social/ChatText.h"

namespace game {

using namespace engine;

namespace {

constexpr Color ChatWhite{255, 255, 255};
constexpr Color ChatSystemInk{255, 255, 80};
constexpr Color ChatNameInk{0, 255, 255};
constexpr Color ChatVipInk{255, 80, 0};
constexpr Color ChatUnsaidInk{150, 150, 145};
constexpr Color ChatUndeliveredInk{255, 96, 72};
constexpr float ExpressionSize = 30;
constexpr const char* SpeakerLabel = "chatName";

struct ChatLook {
    float prefixSize;
    float textSize;
    float expressionScale;
    float height;
    float margin;
    float wrapWidth;
    /// For letters that stand on the scene itself.
    float outline = 0;
};
constexpr ChatLook OnChatScreen{22, 22, 1, 40, 10, 860};
constexpr ChatLook OnChatStrip{18, 15, 0.7f, 25, 0, 340};
// The wrap width of 0 is never read, since the marquee does not go through `chatRows`.
constexpr ChatLook OnMarquee{22, 22, 1, 50, 0, 0, 2};

TipLine channelLabel(ChatChannel channel) {
    switch (channel) {
        case ChatChannel::World: return {"【世界】", {255, 255, 0}};
        case ChatChannel::Guild: return {"【公会】", {0, 255, 0}};
        case ChatChannel::Private: return {"【私聊】", {255, 128, 128}};
        case ChatChannel::Voice: return {"【传音】", {255, 0, 255}};
        case ChatChannel::System: break;
    }
    return {"【系统】", {255, 0, 0}};
}

bool isGuildNotice(const ChatMessage& line) {
    return line.channel == ChatChannel::Guild && line.player_id == 0;
}

bool isOwnWhisper(const ChatMessage& line) {
    return line.channel == ChatChannel::Private && line.isOwn();
}

std::string shownName(const ChatMessage& line) {
    if (isGuildNotice(line)) return "公告";
    // In a whisper of the player's own, `name` is the sender, so the row shows `chat_name`, the
    // one spoken to, behind "您对".
    return isOwnWhisper(line) ? line.chat_name : line.name;
}

Color inkOf(const ChatMessage& line) {
    // The fate comes first, so a line not yet said is pale in whichever channel.
    if (line.fate != ChatMessage::Fate::Said) return ChatUnsaidInk;
    return line.channel == ChatChannel::System ? ChatSystemInk : ChatWhite;
}

/// Grows to the right with all that is put into it.
class ChatRow : public Widget {
public:
    explicit ChatRow(const ChatLook& look) : mLook(look) {
        setContentSize({look.margin, look.height});
    }

    // The margin is left out, so it does not count against the wrap width: a row of the chat
    // screen may reach 10 + 860.
    float used() const { return contentSize().width - mLook.margin; }

    void putPrefix(const ChatMessage& line) {
        const auto putRun = [this](const TipLine& run) {
            return putText(run.text, mLook.prefixSize, run.color);
        };
        putRun(channelLabel(line.channel));
        if (isOwnWhisper(line)) putRun({"您对", ChatWhite});
        if (line.vip > 0) putRun({"【VIP" + std::to_string(line.vip) + "】", ChatVipInk});
        // System lines end here without a speaker label, which is why `packChatMsg` has to allow
        // for finding none.
        if (line.channel == ChatChannel::System) return;
        putRun({shownName(line), ChatNameInk})->setName(SpeakerLabel);
        if (line.channel == ChatChannel::Private && !line.isOwn()) putRun({"对您", ChatWhite});
        putRun({": ", ChatNameInk});
    }

    void putWords(const std::string& words, Color ink) {
        for (const ChatPiece& piece : analyzeExpression(words)) {
            if (piece.img.empty()) {
                putText(piece.text, mLook.textSize, ink);
                continue;
            }
            const auto face = createImage(piece.img);
            const float size = ExpressionSize * mLook.expressionScale;
            face->setContentSize({size, size});
            put(face);
        }
    }

private:
    Widget* putText(const std::string& text, float size, Color color) {
        const auto label = createLabel(text, size, color);
        label->setOutline(mLook.outline);
        return put(label);
    }

    Widget* put(std::shared_ptr<Widget> part) {
        // With a margin of 10, a first part 60 wide has its middle at 40 and widens the row to 70,
        // where the next one begins.
        const float left = contentSize().width;
        const float width = part->contentSize().width;
        part->setAnchor({0.5f, 0.5f});
        part->setPosition({left + width / 2, mLook.height / 2});
        setContentSize({left + width, mLook.height});
        return add(std::move(part));
    }

    const ChatLook mLook;
};

ChatRows chatRows(const ChatMessage& line, const ChatLook& look, bool isRewrapped) {
    auto row = make<ChatRow>(look);
    row->putPrefix(line);
    WrappedText text = addNewLine(row->used(), line.message, look.wrapWidth, look.prefixSize);
    row->putWords(text.message, inkOf(line));
    ChatRows rows{row};
    while (!text.lastStr.empty()) {
        // The strip takes all that is left into its second row and ends the loop; the chat screen
        // wraps it again, the two leading blanks included.
        text = isRewrapped ? addNewLine(0, text.lastStr, look.wrapWidth, look.textSize)
                           : WrappedText{text.lastStr, ""};
        row = make<ChatRow>(look);
        row->putWords(text.message, inkOf(line));
        rows.push_back(row);
    }
    return rows;
}

std::shared_ptr<Widget> offerToWriteAgain(std::function<void()> writeAgain) {
    auto row = make<ChatRow>(OnChatScreen);
    row->putWords("　　没有送达，点这里重写", ChatUndeliveredInk);
    row->setName("btnWriteAgain");
    row->setTouchEnabled(true);
    // The tap calls this without a test, so whoever shows undelivered lines has to pass
    // `writeAgain`.
    addCallBackToGUIButton(row.get(), [again = std::move(writeAgain)](Widget&) { again(); });
    return row;
}

}  // namespace

WrappedText addNewLine(float used, const std::string& text, float width, float fontSize) {
    Text measure("", fontSize);
    std::size_t taken = 0;
    for (const std::string_view unit : chatUnits(text)) {
        measure.setText(std::string(unit));
        used += measure.contentSize().width;
        // With a width of 100 and 40 used, units 25 wide reach 65, 90 and 115: two stay and the
        // third begins `lastStr`. A row filled exactly still fits, and a prefix that leaves no
        // room gives an empty `message`.
        if (used > width) return {text.substr(0, taken), "  " + text.substr(taken)};
        taken += unit.size();
    }
    return {text, ""};
}

std::shared_ptr<Widget> getMarqueeWidget(const ChatMessage& line) {
    auto row = make<ChatRow>(OnMarquee);
    row->setAnchor({0.5f, 0.5f});
    row->putPrefix(line);
    row->putWords(line.message, inkOf(line));
    return row;
}

ChatRows getMsgWidgets(const ChatMessage& line) {
    return chatRows(line, OnChatStrip, false);
}

ChatRows packChatMsg(const ChatMessage& line, std::function<void(Widget&)> nameTapped,
                     std::function<void()> writeAgain) {
    ChatRows rows = chatRows(line, OnChatScreen, true);
    auto* name = findNodeByName<Text>(rows.front().get(), SpeakerLabel);
    // An own whisper shows the receiver, so the test there is whether one whispered to oneself;
    // elsewhere the name shown is the sender's.
    const bool isSomebodyElse = isOwnWhisper(line) ? line.chat_name != line.name : !line.isOwn();
    if (name != nullptr && !name->text().empty() && isSomebodyElse && !isGuildNotice(line)) {
        name->setTouchEnabled(true);
        addCallBackToGUIButton(name, std::move(nameTapped));
    }
    if (line.fate == ChatMessage::Fate::Undelivered)
        rows.push_back(offerToWriteAgain(std::move(writeAgain)));
    return rows;
}

}  // namespace game
