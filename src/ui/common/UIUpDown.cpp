/*
 * Keeps a count between two bounds and shows it in an edit field, with the total price if one was
 * given. Stepping writes the field from `mCurrVal`, while typing reads `mCurrVal` back from the
 * text. `ok` passes the count on only when the text is legal, and otherwise corrects it and stays
 * open for a second look. The range and the count can be set only after `onEnter`, which finds the
 * field they write to.
 */
#include "src/ui/common/UIUpDown.h"

#include <algorithm>
#include <charconv>

#include "src/base/NodeHelpers.h"

namespace game {

using namespace engine;

namespace {

// Only plain digits count: "1.5" or "1e2" would order a count that nobody picked.
std::optional<int> readCount(const std::string& text) {
    const bool digits = !text.empty() && std::all_of(text.begin(), text.end(),
                                                     [](char c) { return c >= '0' && c <= '9'; });
    int count = 0;
    const char* end = text.data() + text.size();
    // The digit test also bars a minus sign; a number too big for an int, such as 99999999999,
    // fails in `from_chars` and counts as none.
    if (!digits || std::from_chars(text.data(), end, count).ec != std::errc()) return {};
    return count;
}

}  // namespace

UIUpDown::UIUpDown(std::optional<PriceLine> priceLine)
    : UIBase("res/ui/UIUpDown.json"), mPriceLine(std::move(priceLine)) {}

void UIUpDown::onEnter() {
    UIBase::onEnter();
    for (const char* name : {"btnAdd", "btnSub", "btnSure", "btnCancel"}) {
        whenTouched(widget(name),
                    [this](Widget& button, TouchPhase phase) { onButton(button, phase); });
    }
    mTextField = widget<EditBox>("txfValue");
    mTextField->setAlign(HorizontalAlign::Center);
    mTextField->setEditListener([this](EditBox&, EditEvent event) { onEdit(event); });
    goldNum = widget<Text>("text_content_gold");
    widget("text_content")->setVisible(mPriceLine.has_value());
    showCount();
}

void UIUpDown::setRange(int min, int max) {
    mMin = std::max(1, min);
    mMax = std::max(mMin, max);
    setInitVal(mMax);
}

void UIUpDown::setInitVal(int value) {
    mCurrVal = value;
    showCount();
}

bool UIUpDown::isLegal() const {
    const auto count = readCount(mTextField->text());
    return count && *count >= mMin && *count <= mMax;
}

void UIUpDown::setDefaultVal() {
    if (isLegal()) return;
    const auto count = readCount(mTextField->text());
    // With a range of 5 to 20, "3" becomes 5, while "50", an empty field and a number too big to
    // read become 20.
    setInitVal(count && *count < mMin ? mMin : mMax);
}

void UIUpDown::ok() {
    if (mTextField->text().empty()) return;
    // Nobody pays for a count that he has not seen.
    if (!isLegal()) return setDefaultVal();
    close();
    // The callback is taken out before it runs, so a second `ok` finds none to call.
    if (const auto chosen = std::exchange(mCallback, {})) chosen(mCurrVal);
}

void UIUpDown::cancel() {
    close();
}

void UIUpDown::onEdit(EditEvent event) {
    if (event != EditEvent::Inserted && event != EditEvent::Deleted) return;
    if (const auto count = readCount(mTextField->text())) mCurrVal = *count;
    // Deleting is left alone, so that the player can clear the field and write anew.
    if (event == EditEvent::Inserted) setDefaultVal();
    showPrice();
}

void UIUpDown::onButton(Widget& button, TouchPhase phase) {
    const std::string& name = button.name();
    if (phase == TouchPhase::Began) {
        if (name == "btnAdd") startHold(1);
        if (name == "btnSub") startHold(-1);
        return;
    }
    stopHold();
    if (phase != TouchPhase::Ended) return;
    if (name == "btnAdd") add();
    if (name == "btnSub") sub();
    if (name == "btnSure") ok();
    if (name == "btnCancel") cancel();
}

void UIUpDown::startHold(int direction) {
    constexpr double HoldSeconds = 0.5;
    constexpr double RepeatSeconds = 0.02;
    mSchLongPress.start(
        [this](double) {
            mIsLongPress = true;
            mSchLongPress.stop();
        },
        HoldSeconds);
    // Ticks from the press on, but steps only once the first timer has set `mIsLongPress`; a
    // shorter tap gets its one step from the release in `onButton`.
    mSchStep.start(
        [this, direction](double) {
            if (mIsLongPress) step(direction);
        },
        RepeatSeconds);
}

void UIUpDown::stopHold() {
    mSchLongPress.stop();
    mSchStep.stop();
    mIsLongPress = false;
}

void UIUpDown::stepChecked(int direction) {
    // A cleared field is filled first: with a range of 1 to 99 `add` puts 99 there, and the step
    // beyond is refused.
    setDefaultVal();
    step(direction);
}

void UIUpDown::step(int direction) {
    const int next = mCurrVal + direction;
    if (next >= mMin && next <= mMax) setInitVal(next);
}

void UIUpDown::showCount() {
    mTextField->setText(std::to_string(mCurrVal));
    showPrice();
}

void UIUpDown::showPrice() {
    if (!mPriceLine) return;
    const auto& [name, price, bundle] = *mPriceLine;
    // A bundle of 10 and a count of 3 read "x30", while the price is multiplied by the count of 3
    // alone.
    const std::string size = bundle == 1 ? "" : "x" + std::to_string(bundle * mCurrVal);
    widget<Text>("text_content_item")->setText(name + size);
    goldNum->setText(numberText(price * mCurrVal) + "元宝");
}

}  // namespace game
