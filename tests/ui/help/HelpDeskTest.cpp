/*
 * Sends reports through the help form and follows what becomes of them: the check of their length,
 * the pause before the next one, the answer by mail and the draft that is kept. Slow and refused
 * answers are made to arrive after the form has closed or opened anew. The draft and the pause
 * belong to a role, so some tests log in a second hero and look for traces of the first.
 */
#include "src/base/GameVersion.h"
#include "src/state/service/ReportCoolDown.h"
#include "tests/play/ScreenTest.h"

namespace game {
namespace {

class HelpDeskTest : public ScreenTest {
protected:
    // Each of these wide characters measures two against the form's limits of 20 and 200, so 10
    // are just enough and 100 just fit.
    static std::string characters(int count) {
        std::string text;
        while (count-- > 0) text += "门";
        return text;
    }
    void report(int type, const std::string& text) {
        play("tap BtnType" + std::to_string(type) + "\ntap EditProblem");
        // The form may have brought back an earlier draft, and typing would add to it.
        partOf<engine::EditBox>(the<UIMgr>().getTopUI(), "EditProblem")->setText("");
        play("type " + text + "\ntap BtnSubmit");
    }
};

TEST_F(HelpDeskTest, AReportIsMeasuredSentOnceAndAnsweredByMail) {
    logInAsHero(20);
    play("tap shezhi\ntap BtnGM\nwait for TextPoint\nexpect no BtnSubmit");
    report(1, std::string(19, 'a'));
    play("wait for text 问题描述少于20个字");
    // One narrow letter above the limit: 100 × 2 + 1 = 201.
    report(2, characters(100) + "a");
    play("wait for text 问题描述超过200个字\nexpect unsent GM_SERVICE");
    play("server answers GM_SERVICE 5601");
    report(3, characters(100));
    play("wait for text 问题提交失败\nexpect sent GM_SERVICE\nserver answers GM_SERVICE 0");
    play("expect no TextCountDown\nserver slow");
    report(4, characters(10));
    // While the answer is on its way he adds a character and submits again. One report may go out,
    // with the text as it was at the first tap.
    play(R"(
        tap EditProblem
        type 呢
        tap BtnSubmit
        wait for text 问题提交成功
        server good
        expect text 05:00
        expect no BtnSubmit
        expect sent GM_SERVICE {"type": 4, "text": "门门门门门门门门门门"}
        expect unsent GM_SERVICE
        wait 12
    )");
    const std::string title = the<Tables>().TB_mail.find(24)->mailTittle;
    int answers = 0;
    for (const auto& [id, mail] : truth("mail").entries()) {
        answers += mail["title"].text() == title;
    }
    EXPECT_EQ(answers, 1);
    // Nothing hangs on it that would have to be collected first.
    play(R"(
        open UIMail
        expect text {TB_mail 24 mailTittle}
        tap btn_Del
        wait until gone text {TB_mail 24 mailTittle}
    )");
}

TEST_F(HelpDeskTest, WhatWasWrittenWaitsForItsWriterWhateverClosesTheForm) {
    logInAsHero(20);
    play("open UIHelp\ntap BtnType1\ntap EditProblem\ntype 门打不开\ntap BtnBack");
    play("open UIHelp\ntap BtnType2\nexpect text 门打不开\ntap EditProblem\ntype 了");
    the<UIMgr>().openLoginAgain(false);
    passSeconds(0.2);
    logInAsHero(20, 2);
    play("open UIHelp\ntap BtnType2\nexpect no text 门打不开了\ntap BtnBack");
    logInAsHero(20);
    play("open UIHelp\ntap BtnType2\nexpect text 门打不开了\nserver slow");

    // Nor is it lost, or stuck, when the report is refused after its form has closed.
    server->refuse(protocolno::GM_SERVICE, msgno::FAILED);
    // The refusal reaches a form opened after the one that sent it. The text must still be there
    // and the button usable, so that it can be sent again.
    report(2, characters(10));
    play("tap BtnBack\nopen UIHelp\ntap BtnType2\nwait for text 问题提交失败\nwait 0.2");
    server->refuse(protocolno::GM_SERVICE, 0);
    play("expect sent GM_SERVICE\ntap BtnSubmit\nexpect sent GM_SERVICE");
    play("wait for text 问题提交成功");
    clock->advance(ReportCoolDown::Seconds);
    play("wait until gone TextCountDown\nwait until gone text 问题提交成功");

    // But not what was sent, though the form had closed before the answer.
    report(2, characters(10));
    play("tap BtnBack\nwait for text 问题提交成功\nopen UIHelp\ntap BtnType2");
    play("expect TextCountDown\nexpect no text " + characters(10));

    // Nor does an answer that comes to the next form let him send a second report at once.
    clock->advance(ReportCoolDown::Seconds);
    play("wait until gone TextCountDown\nwait until gone text 问题提交成功");
    report(2, characters(10));
    play("tap BtnBack\nopen UIHelp\ntap BtnType2\nwait for text 问题提交成功\ntap EditProblem");
    play("type 又\nwait 0.1\nexpect TextCountDown\nexpect no BtnSubmit");
}

TEST_F(HelpDeskTest, TheCoolDownRunsByTheRealClockAndForOneRole) {
    logInAsHero(20);
    play("open UIHelp");
    report(1, characters(10));
    play("wait for text 问题提交成功\ntap BtnBack");
    clock->advance(100);
    // 300 seconds less 100 leave 200, or 03:20, and the next tick shows 03:19. After 197 more the
    // count is at its last seconds.
    play("open UIHelp\nwait for text 03:19\ntap BtnType1\ntap EditProblem\ntype 又");
    play("expect no BtnSubmit");
    clock->advance(197);
    play("wait for text 00:01\nwait for BtnSubmit\nexpect no TextCountDown");

    // What was kept is sent once it has a type.
    report(1, characters(10));
    play("wait for TextCountDown\ntap EditProblem\ntype " + characters(10) + "\ntap BtnBack");
    play("open UIHelp\nexpect TextCountDown");
    clock->advance(300);
    // The draft came back without its type, so there is nothing to submit until one is chosen.
    play("wait until gone TextCountDown\nexpect no BtnSubmit\npicture help-kept.png\ntap BtnType3");
    play("tap BtnSubmit\nwait for TextCountDown\nexpect sent GM_SERVICE {\"type\": 3}");
    clock->advance(300);
    play("wait until gone TextCountDown");
    report(2, characters(10));
    play("wait for TextCountDown");
    the<UIMgr>().openLoginAgain(false);
    passSeconds(0.2);
    logInAsHero(20, 2);
    // The first role's pause has only just begun, but the second may report at once.
    EXPECT_EQ(the<ReportCoolDown>().secondsLeft(), 0);
}

TEST_F(HelpDeskTest, OtherTabsClearTheFormAndThePortraitKnowsTheVersion) {
    logInAsHero(20);
    play(R"(
        open UIHelp
        tap BtnType1
        tap EditProblem
        type 门打不开
        tap BtnHelp
        expect text 问:{TB_faq 1 question}
        tap BtnGM
        expect TextPoint
        expect no text 门打不开
        tap BtnContact
        tap BtnAccountCenter
        wait for text 此版本没有账号中心
    )");
    // Five taps show the version and the sixth hides it. Counting starts afresh there, so it
    // returns at the eleventh and not at the tenth.
    for (int tap = 1; tap <= 11; ++tap) {
        play("tap ImgRole");
        play((tap == 5 || tap == 11 ? "expect text 版本号" : "expect no text 版本号") +
             GameVersion::GetCurrentVersion());
    }
}

}  // namespace
}  // namespace game
