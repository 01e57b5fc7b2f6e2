/*
 * Puts questions, notices and count dialogs on the screen through UIMgr and answers them by play
 * scripts or by raw touches. The dialogs report to the fixture's callbacks, which append to one
 * string, heard, so a test reads from it which answers came, how often and in what order. Raw
 * touches serve where timing matters, as with two taps a few frames apart or a finger held down.
 */
#include "src/ui/common/UIUpDown.h"
#include "src/ui/stack/UIConfirm.h"
#include "tests/play/ScreenTest.h"

using namespace engine;

namespace game {
namespace {

class DialogTest : public ScreenTest {
public:
    void ask(const std::string& text, const std::string& skipKey = "") {
        the<UIMgr>().openConfirm("", {.textContent = text}, callback<&DialogTest::onOk>(this),
                                 callback<&DialogTest::onCancel>(this), skipKey);
    }
    void onOk() {
        heard += "ok ";
        // Emptied before it runs, because the step may open a question whose yes arrives here
        // again; it must not run twice, even when it throws.
        if (then) std::exchange(then, nullptr)();
    }
    void onCancel() { heard += "cancel "; }
    void onCount(int count) { heard += std::to_string(count) + ' '; }

    UIUpDown* openCount(std::optional<UIUpDown::PriceLine> price = {}) {
        auto* dialog = the<UIMgr>().open<UIUpDown>(std::move(price));
        dialog->setFunc(callback<&DialogTest::onCount>(this));
        return dialog;
    }
    std::string field(const UIUpDown* dialog) const {
        return findNodeByName<EditBox>(dialog->root, "txfValue")->text();
    }
    Point middleOf(const UIUpDown* dialog, const char* name) const {
        const auto* button = findNodeByName(dialog->root, name);
        return button->toWorld({button->contentSize().width / 2, button->contentSize().height / 2});
    }

    std::string heard;
    std::function<void()> then;
};

TEST_F(DialogTest, AnAnswerMayAskTheNextQuestion) {
    ask("买吗？");
    then = [this] { ask("真的吗？"); };
    play(R"(
        tap BtnConfirm
        wait until gone text 买吗？
        expect text 真的吗？
        tap BtnCancel
        wait until gone UIConfirm
    )");
    EXPECT_EQ(heard, "ok cancel ");
    EXPECT_FALSE(the<UIMgr>().isExistConfirm());
}

TEST_F(DialogTest, ADoubleTapAnswersNoQuestionThatNobodyHasRead) {
    ask("买吗？");
    then = [this] { ask("真的吗？"); };
    const auto* button = findNodeByName(scene, "BtnConfirm");
    const Point place = button->toWorld({20, 20});
    the<Touches>().tap(place);
    // Two steps later a tap at the same place does not answer the second question; 0.4 seconds
    // further on it does.
    steps(2);
    the<Touches>().tap(place);
    EXPECT_EQ(heard, "ok ");
    passSeconds(0.4);
    the<Touches>().tap(place);
    EXPECT_EQ(heard, "ok ok ");
}

TEST_F(DialogTest, AnswersOnceAndClosesEvenAfterAnError) {
    ask("买吗？");
    then = [] { throw Error("broken"); };
    const auto* button = findNodeByName(scene, "BtnConfirm");
    const Point place = button->toWorld({20, 20});
    the<Touches>().tap(place);
    // Aimed at the same button after its callback has thrown; the question counts as answered all
    // the same, so ok is not heard again.
    the<Touches>().tap(place);
    EXPECT_EQ(heard, "ok ");
    EXPECT_EQ(std::exchange(errors, {}).size(), 1u);
    play("wait until gone UIConfirm");
}

TEST_F(DialogTest, ATimedNoticeClosesOnlyItself) {
    the<UIMgr>().openConfirm("",
                             {.textContent = "公告",
                              .isConfirmEnabled = false,
                              .isCancelEnabled = false,
                              .delayTime = 2},
                             {}, callback<&DialogTest::onCancel>(this));
    play("expect no BtnCancel\nexpect BtnConfirm");
    passSeconds(1.9);
    EXPECT_EQ(heard, "");
    passSeconds(0.2);
    EXPECT_EQ(heard, "cancel ");
    play("expect no UIConfirm");

    // This notice would end after 2 seconds, but a question follows after 1. At 3 seconds its time
    // is over, yet no second cancel is heard and the question still stands.
    the<UIMgr>().openConfirm("", {.delayTime = 2}, {}, callback<&DialogTest::onCancel>(this));
    passSeconds(1);
    ask("买吗？");
    passSeconds(2);
    EXPECT_EQ(heard, "cancel ");
    play("expect text 买吗？");
}

TEST_F(DialogTest, OnlyAYesIsRepeatedUnaskedTodayAndByTheSameRole) {
    ask("刷新？", "UITask");
    // Three rounds lead up to the silent yes: a yes without the tick and a tick with cancel are
    // both asked again, and only a tick with yes is remembered.
    play("tap BtnConfirm\nwait until gone UIConfirm");
    ask("刷新？", "UITask");
    play("tap isShowCheckBox\ntap BtnCancel\nwait until gone UIConfirm");
    ask("刷新？", "UITask");
    play("tap isShowCheckBox\ntap BtnConfirm\nwait until gone UIConfirm");
    heard.clear();
    ask("刷新？", "UITask");
    EXPECT_EQ(heard, "ok ");
    EXPECT_FALSE(the<UIMgr>().isExistConfirm());
    const auto role = std::exchange(the<DTRole>().mPlayerID, 77);
    ask("刷新？", "UITask");
    play("tap BtnCancel\nwait until gone UIConfirm");
    // Put back so that the next question tests the new day alone; another role would be asked in
    // any case.
    the<DTRole>().mPlayerID = role;
    // Today is over at midnight.
    clock->advance(24 * 3600);
    ask("刷新？", "UITask");
    play("expect isShowCheckBox\ntap BtnCancel\nwait until gone UIConfirm");
    ask("刷新？");
    play("expect UIConfirm\nexpect no isShowCheckBox");
}

TEST_F(DialogTest, CountsWithinItsRange) {
    struct Case {
        int min, max;
        const char *opens, *atLeast;
    };
    // A new range puts the field at its upper end. A min of 0 still leaves 1 as the least count,
    // and a max below the min gives way to it, so 7 to 3 allows only 7.
    for (const auto& [min, max, opens, atLeast] :
         {Case{0, 5, "5", "1"}, Case{7, 3, "7", "7"}, Case{2, 3, "3", "2"}}) {
        auto* dialog = openCount();
        EXPECT_EQ(field(dialog), "1");
        dialog->setRange(min, max);
        EXPECT_EQ(field(dialog), opens);
        for (int i = 0; i < 9; ++i) dialog->sub();
        EXPECT_EQ(field(dialog), atLeast);
        play("tap btnSure\nwait until gone UIUpDown");
        EXPECT_EQ(std::exchange(heard, ""), std::string(atLeast) + ' ');
    }
}

TEST_F(DialogTest, TakesTypedCounts) {
    const auto* dialog = openCount(UIUpDown::PriceLine{"翻牌次数", 10});
    play("expect text 翻牌次数\nexpect text 10元宝\ntap txfValue\npress backspace");
    EXPECT_EQ(field(dialog), "");
    // An empty field does not let btnSure close the dialog. A typed 0 is priced as one piece, 10,
    // and 12 as 120.
    play("tap btnSure\nexpect UIUpDown\ntap txfValue\ntype 0\nexpect text 10元宝");
    play("press backspace\ntype 12\nexpect text 120元宝\npress backspace");
    EXPECT_EQ(field(dialog), "1");
    // Three zeros after the 1 would make 1000; the count stops at 999, which costs 9990.
    play(
        "expect text 10元宝\ntype 000\nexpect text 9990元宝\ntap btnSure\nwait until gone "
        "UIUpDown");
    EXPECT_EQ(heard, "999 ");
}

TEST_F(DialogTest, OnlyAWholeCountIsLegal) {
    const auto* dialog = openCount();
    auto* written = findNodeByName<EditBox>(dialog->root, "txfValue");
    for (const char* text : {"1.5", "1e2", "0x10", "-3", "+3", " 3", "1000", "99999999999", ""}) {
        written->setText(text);
        EXPECT_FALSE(dialog->isLegal()) << text;
    }
    written->setText("007");
    EXPECT_TRUE(dialog->isLegal());
    // What it makes of another is seen before it counts.
    written->setText("1e2");
    // The first tap turns 1e2 into 999 and keeps the dialog open; the second gives the answer.
    play("tap btnSure\nexpect text 999\ntap btnSure\nwait until gone UIUpDown");
    EXPECT_EQ(heard, "999 ");
}

TEST_F(DialogTest, AHeldButtonRepeats) {
    const auto* dialog = openCount();
    const Point plus = middleOf(dialog, "btnAdd");
    auto& touches = the<Touches>();
    touches.began(0, plus);
    // Shorter than the delay before repeating, so nothing has been added yet; one second more
    // brings over 20 steps.
    passSeconds(0.45);
    EXPECT_EQ(field(dialog), "1");
    passSeconds(1);
    const int held = std::stoi(field(dialog));
    EXPECT_GT(held, 20);
    // Letting go over the button adds one more, the same step a short tap makes.
    touches.ended(0, plus);
    EXPECT_EQ(std::stoi(field(dialog)), held + 1);
    passSeconds(1);
    EXPECT_EQ(std::stoi(field(dialog)), held + 1);
    for (int tap = 2; tap < 4; ++tap) {
        touches.began(0, plus);
        passSeconds(0.1);
        touches.ended(0, plus);
        EXPECT_EQ(std::stoi(field(dialog)), held + tap) << "a tap counts once";
        passSeconds(1);
    }

    touches.began(0, plus);
    passSeconds(1);
    // Sliding off the button ends the repeating, and letting go out there adds nothing.
    touches.moved(0, {plus.x + 100, plus.y});
    const std::string stopped = field(dialog);
    passSeconds(1);
    touches.ended(0, {plus.x + 100, plus.y});
    EXPECT_EQ(field(dialog), stopped);

    // The dialog closes under a finger still held down; the second that follows gives a leftover
    // repeat time to show itself.
    touches.began(0, plus);
    the<UIMgr>().close();
    passSeconds(1);
}

}  // namespace
}  // namespace game
