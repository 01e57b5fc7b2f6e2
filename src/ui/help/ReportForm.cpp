/*
 * Moves a problem text between an edit box and a plain text and sends it through `ReportCoolDown`,
 * which outlives the form and knows the wait and whether a report is under way. `chooseType`,
 * `onEdit` and the timer's `updateCDTime` all set the submit button, so a change to one must fit
 * the others. Unsent words leave as a draft and return in the next form's constructor.
 */
#include "src/ui/help/ReportForm.h"

#include "src/base/NumberHelpers.h"
#include "src/net/msgno.h"
#include "src/net/results.h"
#include "src/state/service/ReportCoolDown.h"
#include "src/state/social/ChatText.h"
#include "src/ui/common/Drafts.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

constexpr int ProblemTypes = 4;

Button& typeButton(const Widget& panel, int type) {
    return *partOf<Button>(&panel, "BtnType" + std::to_string(type));
}

void tellReporter(const std::string& text) {
    constexpr double Seconds = 2;
    showRedNotice(text, Seconds);
}

}  // namespace

ReportForm::ReportForm(Widget& panel)
    : mPanel(panel),
      editBox(*partOf<EditBox>(&panel, "EditProblem")),
      mDescription(*partOf<Text>(&panel, "TextProblem")),
      mSubmit(part("BtnSubmit")) {
    for (int type = 1; type <= ProblemTypes; ++type) {
        addCallBackToGUIButton(&typeButton(panel, type),
                               [this, type](Widget&) { chooseType(type); });
    }
    // The measure must be set before the draft goes in, because `onEdit` asks at once whether the
    // text is too long.
    editBox.setMeasure(countChar);
    editBox.setText(draftOf("report"));
    // Plays the end of an edit, so that the draft moves to the description; one that is too long
    // stays in the box.
    onEdit(EditEvent::Return);
    editBox.setEditListener(whileAlive(this, [this](EditBox&, EditEvent event) { onEdit(event); }));
    addCallBackToGUIButton(&mSubmit, callback<&ReportForm::reqSubmitProblem>(this));
    // The form before may have closed without its answer: a wait begins with it, or he may try again.
    constexpr double LookEvery = 0.1;
    mWatch.start([this](double) { updateCDTime(); }, LookEvery);
    updateCDTime();
}

Widget& ReportForm::part(const char* name) const {
    return *partOf(&mPanel, name);
}

void ReportForm::chooseType(int type) {
    curProblemType = type;
    // The chosen kind's own button is disabled and gold, the others can be tapped. With 0 all four
    // are open.
    for (int each = 1; each <= ProblemTypes; ++each) {
        Button& button = typeButton(mPanel, each);
        setBtnState(&button, each != type);
        button.setTitleColor(each == type ? colors::OldGold : colors::White);
    }
    const bool isChosen = type != 0;
    editBox.endWriting();
    offer(editBox, isChosen);
    mDescription.setVisible(isChosen);
    part("PanelTouchControl").setTouchEnabled(!isChosen);
    part("TextPoint").setVisible(!isChosen);
    const bool isWritten = !mDescription.text().empty() || !editBox.text().empty();
    part("TextPoint2").setVisible(isChosen && !isWritten);
    offer(mSubmit, isChosen && isWritten && the<ReportCoolDown>().secondsLeft() == 0);
    // While a report is under way the button may be seen but not pressed.
    if (the<ReportCoolDown>().isSending()) setBtnState(&mSubmit, false);
}

void ReportForm::keepWritten() const {
    // The box goes first because it holds the text during an edit or when it is too long;
    // otherwise it is empty and the description has the words.
    keepDraft("report", editBox.text().empty() ? mDescription.text() : editBox.text());
}

void ReportForm::onEdit(EditEvent event) {
    part("TextPoint2").setVisible(false);
    if (event == EditEvent::Began) {
        // Only an empty box is filled, so a text that stayed there for its length is not
        // overwritten by the empty description.
        if (editBox.text().empty()) editBox.setText(mDescription.text());
        mDescription.setText("");
    } else if (event == EditEvent::Return && !editBox.isTooLong()) {
        mDescription.setText(editBox.text());
        editBox.setText("");
    } else if (event == EditEvent::Changed && the<ReportCoolDown>().secondsLeft() == 0) {
        mSubmit.setVisible(true);
        setBtnState(&mSubmit, !the<ReportCoolDown>().isSending());
    }
}

void ReportForm::reqSubmitProblem() {
    constexpr int Shortest = 20;
    editBox.endWriting();
    // This check must come before the next one: a text that is too long never reached the
    // description, which is then empty and would be called too short.
    if (editBox.isTooLong()) return tellReporter("问题描述超过200个字");
    // A count of 19 is refused, 20 passes.
    if (countChar(mDescription.text()) < Shortest) return tellReporter("问题描述少于20个字");
    const std::string sent = mDescription.text();
    const std::function<void(bool)> follow =
        whileAlive(this, [this, sent](bool isTaken) { reqSubmitProblemCallback(sent, isTaken); });
    // Whoever has closed the form since is told too, and his words are not kept for the next one.
    const auto answered = [sent, follow](const Value& answer) {
        const bool isTaken = whole(answer["r"]) == msgno::SUCCESS;
        if (!isUnanswered(answer)) tellReporter(isTaken ? "问题提交成功" : "问题提交失败");
        // The draft is cleared only if it is still what was sent; words written since then are
        // kept.
        if (isTaken && draftOf("report") == sent) keepDraft("report", "");
        follow(isTaken);
    };
    // The button is disabled only when the report was really sent; the answer or the timer enables
    // it again.
    if (the<ReportCoolDown>().send(curProblemType, sent, answered)) setBtnState(&mSubmit, false);
}

void ReportForm::reqSubmitProblemCallback(const std::string& sent, bool isTaken) {
    if (!isTaken) return setBtnState(&mSubmit, true);
    // He may have written on meanwhile.
    if (mDescription.text() == sent) mDescription.setText("");
    updateCDTime();
}

void ReportForm::updateCDTime() {
    const int left = the<ReportCoolDown>().secondsLeft();
    // With no wait and no countdown on show only the enabled state is refreshed, so the visibility
    // set by `chooseType` or `onEdit` stands. When the wait has just run out, the countdown is
    // still visible, and one pass goes on below to hide it and bring back the button if a kind is
    // chosen.
    if (left == 0 && !part("coolDown").isVisible()) {
        return setBtnState(&mSubmit, !the<ReportCoolDown>().isSending());
    }
    setText(&mPanel, "TextCountDown", minutesText(left));
    part("coolDown").setVisible(left > 0);
    const bool isOffered = left == 0 && curProblemType != 0;
    mSubmit.setVisible(isOffered);
    setBtnState(&mSubmit, isOffered);
}

}  // namespace game
