/*
 * Holds the unsent chat line and measures it by characters, marks and bytes. Edits go through the
 * units of `chatUnits`, so a mark such as "/05/" goes as a whole.
 */
#include "src/ui/chat/ChatDraft.h"

#include <algorithm>

#include "src/state/social/ChatText.h"

namespace game {

namespace {

constexpr std::size_t MostDraftBytes = 60;
constexpr int LongestDraft = 40;
constexpr int MostExpressions = 3;

/// How many bytes of a long text the box shows. Narrow letters among them make it fewer.
std::size_t tailBytes(std::string_view text) {
    constexpr std::size_t Most = 40, Fewest = 27;
    const std::string_view end = text.substr(text.size() - std::min(text.size(), Most));
    // Bytes below 128 are single ASCII characters in UTF-8. Four of them among the last 40 bytes
    // leave 1, so the limit is 27 + 1 = 28.
    const auto odd = std::ranges::count_if(end, [](unsigned char byte) { return byte < 128; }) % 3;
    return odd == 0 ? Most : Fewest + odd;
}

}  // namespace

std::string ChatDraft::tail() const {
    if (countChar(mText) <= LongestDraft) return mText;
    const std::size_t most = tailBytes(mText);
    std::string_view rest = mText;
    for (const std::string_view unit : chatUnits(mText)) {
        // Once the rest fits, it stays as it is: 60 bytes of three-byte characters lose seven
        // units and end at 39.
        if (rest.size() > most) rest.remove_prefix(unit.size());
    }
    return std::string(rest);
}

std::optional<std::string> ChatDraft::fault() const {
    const int marks = countExpression(mText);
    if (mText.empty()) return "未输入任何聊天内容";
    if (marks > MostExpressions) return "输入表情不要超过3个";
    // Marks do not use up the 40 characters: each raises the limit by its own length.
    if (countChar(mText) > LongestDraft + marks * static_cast<int>(MarkLength))
        return "输入字符不要超过" + std::to_string(LongestDraft) + "个";
    return {};
}

void ChatDraft::take(const std::string& typed) {
    mText = cutChat(typed, MostDraftBytes);
}

bool ChatDraft::pick(const std::string& digits) {
    // Some may have been deleted since.
    if (mPicked >= MostExpressions) mPicked = countExpression(mText);
    // After three picks and one deletion the recount gives 2, and another pick is allowed.
    if (mPicked >= MostExpressions) return false;
    mText += "/" + digits + "/";
    ++mPicked;
    return true;
}

void ChatDraft::deleteLast() {
    if (!mText.empty()) mText.resize(mText.size() - chatUnits(mText).back().size());
}

}  // namespace game
