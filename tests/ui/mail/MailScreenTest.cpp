/*
 * Drives the mail screen against the practice server and checks three things side by side: what is
 * shown, the client's box in CacheMail, and the server's record. The hero of level 20 starts with
 * three letters, of which the first two hold something and the third, 花开了, is bare. Many tests
 * slow the server down, so that taps, closing the screen or new letters fall between a request and
 * its answer. The answer must then touch the letters it was asked for and leave the rest alone.
 */
#include "practice/bag/Belongings.h"
#include "practice/role/Reward.h"
#include "practice/social/Mail.h"
#include "src/state/bag/DTBag.h"
#include "src/ui/mail/UIMail.h"
#include "tests/play/ScreenTest.h"

namespace game {
namespace {

using namespace engine;

class MailScreenTest : public ScreenTest {
protected:
    // The client's copy of the letters. It can lag behind truth("mail") while an answer is under
    // way.
    static const CacheMail::Mails& box() { return the<CacheMail>().getInstance(); }
};

TEST_F(MailScreenTest, ALetterIsOpenedCollectedAndDeleted) {
    logInAsHero(20);
    const int horns = the<DTBag>().getItemCountByItemID(14000021);
    // A letter is reported as opened once, so going back to the first two sends nothing. A letter
    // that still holds something cannot be deleted by itself and is passed over by btn_AllDel. The
    // second btn_AllDel finds nothing left to delete, hence one MAIL_DEL_ALL for two taps.
    play(R"(
        tap youjian
        wait for text 这点盘缠请收下
        expect sent MAIL_OPEN
        tap btnCellBack 2
        expect sent MAIL_OPEN
        tap btnCellBack 1
        tap btnCellBack 2
        expect unsent MAIL_OPEN
        tap btn_Del
        expect text 请先收取附件
        tap btn_Get
        wait for text 已 收 取
        expect no scr_itemBack
        tap btn_Del
        wait until gone text 驿站代存的包裹
        expect text 这点盘缠请收下
        tap btn_AllDel
        wait until gone text 花开了
        tap btn_AllDel
        expect sent MAIL_DEL_ALL
        expect unsent MAIL_DEL_ALL
        tap btn_AllGet
        wait until gone img_cell_content
        tap btn_Del
        wait for labNoMail
        tap btn_Del
        expect text 没有邮件可以删除
    )");
    EXPECT_EQ(the<DTBag>().getItemCountByItemID(14000021), horns + 2);
    EXPECT_EQ(truth("mail").size(), 0u);
}

TEST_F(MailScreenTest, WhatHasNoRoomGathersInOneLetterUntilThereIs) {
    constexpr int Sword = 15090101, Stone = 14020522;
    logInAsHero(20);
    practice::Belongings items(role());
    // The stones go first, so that no half-filled pile is left to take in the gifts. The swords
    // then fill the freed cells too, until add() finds no room.
    items.spend({Stone}, items.count(Stone));
    while (items.add(Sword, 1)) {
    }
    items.settle();
    const std::size_t letters = truth("mail").size();
    // Six gifts make 24 stones and 12 swords. Three gifts need 1 + 6 = 7 cells; a fourth would
    // need 1 + 8 = 9, so a second letter is begun.
    for (int time = 0; time < 6; ++time) practice::give(role(), {{Stone, 4}, {Sword, 2}}, {});
    // What a letter holds fits into eight cells: one for the stones, and one for each sword.
    EXPECT_EQ(truth("mail").size(), letters + 2);
    play("tap youjian\ntap btn_AllGet\nwait for text 背包空间不足\nexpect img_cell_content");

    // As many cells as there are things in the letters.
    practice::Belongings emptied(role());
    // Twelve swords take a cell each and the 24 stones share one: 13.
    emptied.spend({Sword}, 13);
    emptied.settle();
    play("wait 3\ntap btn_AllGet\nwait until gone img_cell_content\nexpect no text 背包空间不足");
    EXPECT_EQ(the<DTBag>().getItemCountByItemID(Stone), 24);
}

TEST_F(MailScreenTest, LateAnswersTouchOnlyWhatWasAskedFor) {
    logInAsHero(20);
    // The answer for the first letter arrives while the second is open, and must not mark the
    // second as collected. The letter sent below comes in after btn_AllDel was tapped but before
    // its answer, so it has to survive the deletion.
    play(R"(
        open UIMail
        server slow
        tap btn_Get
        tap btnCellBack 2
        wait 1.5
        expect text 收  取
        tap btn_AllDel
    )");
    practice::sendMail(role(), 4, {}, {}, {"半山茶寮"});
    play(R"(
        wait until gone text 花开了
        expect text {TB_mail 4 mailTittle}
        expect text 驿站代存的包裹
    )");
    EXPECT_EQ(box().size(), 2u);

    // The refusal with code 2 must leave the letters as they were, still waiting to be collected.
    play("server good\nserver answers MAIL_READ_ALL 2\ntap btn_AllGet\nwait 0.5");
    EXPECT_TRUE(the<CacheMail>().isGetMail());
}

TEST_F(MailScreenTest, TheBagIsFullOnlyForWhatStillWaits) {
    logInAsHero(20);
    // When the server comes to btn_AllGet, the first letter is already empty. That letter must not
    // be counted as one for which the bag had no room.
    play("open UIMail\nserver slow\ntap btn_Get\ntap btn_AllGet\nwait 2");
    play("expect no img_cell_content\nexpect no text 背包空间不足");
}

TEST_F(MailScreenTest, NoLetterIsDeletedUnseenOrSaidToHaveHeldSomething) {
    logInAsHero(20);
    play("tap youjian\ntap btnCellBack 3\nexpect text 花开了\nexpect no btn_Get");
    practice::sendMail(role(), 4, {}, {}, {"半山茶寮"});
    // The new letter arrives while another is being read. While it is unseen, the first btn_AllDel
    // sends nothing; the second one deletes.
    play(R"(
        wait for text {TB_mail 4 mailTittle}
        expect text 花开了
        tap btn_AllDel
        expect unsent MAIL_DEL_ALL
        tap btn_AllDel
        wait until gone text {TB_mail 4 mailTittle}
        tap btn_AllGet
        wait until gone img_cell_content
        tap btn_AllDel
        wait for labNoMail
    )");
    practice::sendMail(role(), 2, {}, Value::table({{"money", 1}}), {1});
    play("wait for text {TB_mail 2 mailTittle}\nexpect no labNoMail\npicture mail-new.png");
    play("tap btn_Get");
    play("wait for text 已 收 取\ntap btn_close\nwait 0.4");
    EXPECT_EQ(partOf(scene, "youjian")->color(), Color()) << "nothing new calls him";
    EXPECT_FALSE(the<CacheMail>().hasNews()) << "nor in the next town";
}

TEST_F(MailScreenTest, ADoubleTapDeletesOneLetterAloneAndQuickTapsOneEach) {
    logInAsHero(20);
    play("open UIMail\ntap btn_AllGet\nwait until gone img_cell_content");
    // Each answer takes 0.15 seconds, so at 0.2 the first letter is gone and the next one lies
    // under the finger. That second tap still belongs to the first and must send nothing. A tap
    // 0.25 seconds later is a new wish and deletes one letter.
    server->setCourier([](const Value& message) {
        return std::vector<practice::Server::Delivery>{{message, 0.15}};
    });
    play(R"(
        tap btn_Del
        wait 0.2
        finger down btn_Del
        finger up
        expect sent MAIL_DELET
        expect unsent MAIL_DELET
        wait 0.25
        finger down btn_Del
        finger up
        expect sent MAIL_DELET
    )");
}

TEST_F(MailScreenTest, ABoxThatIsToldLateFillsTheOpenScreen) {
    logIn("小梅");
    play("open UIMail");
    const Value letter = Value::table({{"title", "迟来的信"}});
    // The whole box comes in a single push, keyed by letter number, after the screen was opened.
    push(protocolno::MAIL_SHOW, Value::table({{7, letter}}), msgno::MAIL_SHOW_SUCCESS);
    play("expect text 迟来的信");
}

TEST_F(MailScreenTest, WhatIsAddedToTheOpenLetterCanBeCollected) {
    logIn("小梅");
    play("open UIMail\n tap btn_Get\n wait for text 已 收 取");
    // The push reuses the number of the letter that is open and already read. With 500 coins
    // inside, it must offer collecting again although the same letter was emptied a moment ago.
    const Value letter = Value::table({{"title", "又及"}, {"read_state", 1}, {"money", 500}});
    const auto id = box().begin()->first;
    push(protocolno::MAIL_SEND_TO_PLAYER, Value::table({{"mail_id", id}, {"mail", letter}}));
    play("expect text 收  取\n expect scr_itemBack");
}

TEST_F(MailScreenTest, WhatWasCollectedBeforeTheLoginIsNotOfferedAgain) {
    logIn("小梅");
    play("open UIMail\n tap btn_Get\n wait for text 已 收 取");
    // The second login loads the box afresh from the server, so what was collected has to be known
    // there and not just in the client.
    logIn("小梅");
    play(R"(
        open UIMail
        expect text 已 收 取
        expect no scr_itemBack
        expect no img_cell_content
        tap btn_Del
        wait for labNoMail
    )");
}

TEST_F(MailScreenTest, WhatIsAskedCountsWhenTheScreenHasClosedBeforeTheAnswer) {
    logInAsHero(20);
    // Answers that come when no screen is open must still reach CacheMail. All three letters are
    // emptied and one is deleted, which leaves 2 on both sides.
    play(R"(
        open UIMail
        server slow
        tap btn_AllGet
        tap btn_close
        wait 1.5
        server good
        open UIMail
        expect text 已 收 取
        server slow
        tap btn_Del
        tap btn_close
        wait 1.5
    )");
    EXPECT_FALSE(the<CacheMail>().isGetMail());
    EXPECT_EQ(box().size(), truth("mail").size());
    EXPECT_EQ(box().size(), 2u);
}

// The reopened screen still shows the old state at first, as the answers are under way. Both must
// then take effect on it in the order in which they were asked.
TEST_F(MailScreenTest, ABoxThatWasOpenedAgainFollowsWhatWasAskedBefore) {
    logInAsHero(20);
    play(R"(
        open UIMail
        server slow
        tap btn_AllGet
        # The letters are still to be emptied, but the server takes one after the other.
        tap btn_AllDel
        tap btn_close
        wait 0.4
        open UIMail
        expect text 收  取
        wait for labNoMail
    )");
    EXPECT_EQ(truth("mail").size(), 0u);
}

TEST_F(MailScreenTest, WhoReadsOnWhileALetterIsDeletedIsNotDisturbed) {
    logInAsHero(20);
    // The deleted letter is no longer the open one when the answer comes, so the second letter has
    // to stay open.
    play(R"(
        open UIMail
        tap btnCellBack 3
        server slow
        tap btn_Del
        tap btnCellBack 2
        wait until gone text 花开了
        expect text 有人留下两只传音喇叭
    )");
}

TEST_F(MailScreenTest, ABoxTooLargeForOneFrameLosesNothingAndShowsFewRows) {
    logIn("小梅");
    for (int number = 1; number <= 600; ++number) {
        practice::sendMail(role(), 2, {}, Value::table({{"money", 1}}), {number});
    }
    // Logging in again makes the server send the 601 letters as one box, the one 小梅 starts with
    // and the 600 above.
    logIn("小梅");
    ASSERT_EQ(box().size(), 601u);
    play("open UIMail\nexpect text 600");
    const auto* list = partOf<ListView>(the<UIMgr>().get<UIMail>(), "Lv_mail");
    // Rows are built for what can be seen; a row for each of the 601 letters would fail here.
    EXPECT_LE(list->item(0)->children().size(), 6u);
    play("tap btn_AllGet\nwait for text 已 收 取");
    // The box stood at 601 while the letters still held money. Now that they are emptied, one more
    // letter brings it down to 500.
    practice::sendMail(role(), 4, {});
    EXPECT_EQ(truth("mail").size(), 500u) << "the oldest make room";
    // Two taps, because the letter sent last has not been seen and the first tap deletes nothing.
    play("tap btn_AllDel\ntap btn_AllDel\nwait for labNoMail");
    EXPECT_EQ(truth("mail").size(), 0u);
}

TEST(MailRecordTest, WhatOthersWroteIsWholeAndBounded) {
    // The broken byte becomes the replacement character, 999 letters of title are cut to 40, and
    // in the words the line break stays while the tab turns into a space.
    const MailRecord mail = MailRecord::of(
        Value::table({{"type", "a\xff"}, {"title", std::string(999, 'x')}, {"words", "一\n二\t"}}));
    EXPECT_EQ(mail.type, "a\uFFFD");
    EXPECT_EQ(mail.title.size(), 40u);
    EXPECT_EQ(mail.words, "一\n二 ");
}

}  // namespace
}  // namespace game
