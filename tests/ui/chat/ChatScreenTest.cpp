/*
 * Tests the chat from the typed line to the history: what may be sent, on which channel, what
 * happens when a line is refused or unanswered, and which unfinished text is shown again where.
 * Scripts type and tap as a player would, while pushes and a second client provide the other side.
 * Drafts, history and unread marks outlive the screen, so many tests close and reopen it; the
 * order of their steps is therefore part of the case. The later tests turn to long lists, the menu
 * on names and the stacking of screens.
 */
#include "engine/text/Font.h"
#include "practice/residents/Residents.h"
#include "practice/social/Mail.h"
#include "src/rules/items/ItemCatalogue.h"
#include "src/ui/bag/BagActions.h"
#include "src/ui/chat/ExpressionMgr.h"
#include "src/ui/chat/UIChat.h"
#include "tests/practice/Client.h"
#include "tests/ui/InFight.h"

namespace game {
namespace {

using namespace engine;

// Repeats whole strings, so a character of several bytes is never split; a count of zero or less
// gives an empty string.
std::string times(int count, const std::string& text) {
    std::string all;
    while (count-- > 0) all += text;
    return all;
}

class ChatScreenTest : public InFight {
protected:
    ChatScreenTest() { logIn("小梅"); }

    // The box is tapped first to get the keys, its whole text is replaced rather than extended,
    // and enter ends the editing.
    void write(const std::string& box, const std::string& text) {
        play("tap " + box);
        partOf<EditBox>(the<UIMgr>().get<UIChat>(), box)->setText(text);
        play("press enter");
    }
    // The default button suits the channels without a rest between lines. World lines, which are
    // also what the first tab sends, need BtnSendWithCD.
    void say(const std::string& words, const std::string& button = "BtnSendWithoutCD") {
        write("EditMessage", words);
        play("tap " + button);
    }
    // The id is 1001 whatever the name, so tests built on this tell speakers apart by name alone.
    static Value line(const std::string& name, const std::string& words) {
        return Value::table({{"name", name}, {"player_id", 1001}, {"message", words}});
    }
    /// Without waiting for the server.
    static void hear(ChatChannel channel, const std::string& words) {
        // The 0 stands where the speaker's id belongs, which gives the menu test a speaker who
        // cannot be looked up.
        the<UIMgr>().get<UIChat>()->updateMsg({channel, "阿青", 0, words});
    }
    // Each line is followed by a space, which is why the expected strings end with one.
    static std::string kept(ChatChannel channel) {
        std::string words;
        for (const auto& one : the<ChatHistory>().of(channel)) words += one->message + " ";
        return words;
    }
    // Both boxes are compared on every tab. The name box keeps its text where no name is needed,
    // so a name expected on the world tab is no mistake.
    static void shows(const std::string& name, const std::string& words) {
        const auto* chat = the<UIMgr>().get<UIChat>();
        EXPECT_EQ(partOf<EditBox>(chat, "EditName")->text(), name);
        EXPECT_EQ(partOf<EditBox>(chat, "EditMessage")->text(), words);
    }
    static std::size_t rows() {
        return partOf<ListView>(the<UIMgr>().get<UIChat>(), "ListViewMsgShow")->items().size();
    }
};

TEST_F(ChatScreenTest, TwoPlayersTalkOnEveryChannel) {
    using namespace protocolno;
    practice::Client qing(*server);
    const std::int64_t qingId = qing.enterAs("阿青");
    for (const std::int64_t id : {playerId, qingId})
        server->world().player(id).set("guild", Value::table({{"id", 7}}));
    // The guild was written straight into the server's records, so the client's own copy is set
    // separately.
    the<DTRole>().setGuildID(7);
    play("wait 1\ntap BtnChat");
    const struct {
        std::string tab;
        int request, push;
    } channels[] = {{"BtnWorld", CHAT_WORLD, CHAT_WORLD_PUBLISH},
                    {"BtnSociaty", CHAT_SOCIATY, CHAT_SOCIATY_PUBLISH},
                    {"BtnPrivateChat", CHAT_PRIVATE, CHAT_PRIVATE_PUBLISH},
                    {"BtnAcoustic", CHAT_VOICE, CHAT_VOICE_PUBLISH}};
    for (const auto& [tab, request, push] : channels) {
        SCOPED_TRACE(tab);
        play("tap " + tab);
        if (request == CHAT_PRIVATE) write("EditName", "阿青");
        say("问" + tab, request == CHAT_WORLD ? "BtnSendWithCD" : "BtnSendWithoutCD");
        // The second client has to hear the line, which shows that it went through the server and
        // was not merely drawn on the own screen.
        EXPECT_EQ(qing.hear(push)["p"]["message"].text(), "问" + tab);
        qing.say(request, Value::table({{"message", "答" + tab}, {"chat_name", "小梅"}}));
        play("wait for text 答" + tab + "\nexpect text 问" + tab);
        // Exactly the question and the answer: the sender's line must not appear once when sent
        // and again when published.
        EXPECT_EQ(rows(), 2u);
    }
    play("expect text 今日剩余免费次数 0");
}

TEST_F(ChatScreenTest, RefusesWhatCannotBeSentAndKeepsIt) {
    play("open UIChat\ntap BtnSociaty");
    const auto refuses = [&](const std::string& words, const std::string& notice) {
        say(words);
        play("expect text " + notice);
    };
    refuses("", "未输入任何聊天内容");
    // An ordinary and a full-width space together still count as nothing.
    refuses(" 　 ", "未输入任何聊天内容");
    refuses("你好😀", "有的字符别人看不见，请换一个");
    // Four faces are one too many, even though the line is short.
    refuses("/01//02//03//99/", "输入表情不要超过3个");
    refuses(times(41, "a"), "输入字符不要超过40个");
    // Faces do not count towards the 40 characters. This line meets both limits exactly, with 40
    // letters and three faces, and so gets as far as the missing guild.
    refuses(times(40, "a") + "/01//02//03/", "请先加入一个公会");
    play("tap BtnPrivateChat");
    refuses("喂", "请输入私聊对象名称");
    write("EditName", "小梅");
    // The refused line stays in the box, and neither of the two channels has sent anything by the
    // end.
    play(R"(
        tap BtnSendWithoutCD
        expect text 不能和自己聊天
        expect text 喂
        expect unsent CHAT_PRIVATE
        expect unsent CHAT_SOCIATY
        tap BtnSystem
    )");
    EXPECT_FALSE(partOf(the<UIMgr>().get<UIChat>(), "BtnSendWithoutCD")->isTouchEnabled());
}

TEST_F(ChatScreenTest, AHeartTypedOnAPhoneIsSentAndShownWithoutABoxBehindIt) {
    play("open UIChat");
    say("♥\uFE0F", "BtnSendWithCD");
    play("expect sent CHAT_WORLD");
    // The invisible selector after the heart must add no width, otherwise a box would be drawn for
    // it.
    EXPECT_EQ(textWidth("♥\uFE0F", 20), textWidth("♥", 20));
}

TEST_F(ChatScreenTest, WhoSpeaksOfSkillsAndDungeonsIsUnderstood) {
    play("open UIChat");
    say("刷单人副本，增加群体伤害", "BtnSendWithCD");
    // The line is kept word for word, so the filter has replaced nothing in it.
    EXPECT_EQ(kept(ChatChannel::World), "刷单人副本，增加群体伤害 ");
}

TEST_F(ChatScreenTest, TheWorldButtonRestsFourSecondsWhateverTheGameDoes) {
    play("open UIChat");
    // At a tenth of the speed a rest measured in game time would last 40 seconds. The label counts
    // real ones, rounded up: after 3.5 seconds it shows 1, and after 4.1 it is gone.
    the<Director>().setTimeScale(0.1);
    say("一", "BtnSendWithCD");
    play(R"(
        expect text 发  送(4)
        wait 3.5
        expect text 发  送(1)
        wait 0.6
        expect no text 发  送(
    )");
    say("二", "BtnSendWithCD");
    EXPECT_EQ(kept(ChatChannel::World), "一 二 ");
}

TEST_F(ChatScreenTest, ALongLineIsCountedAndKeptUntilItFits) {
    play("open UIChat {\"channel\": 5, \"name\": \"阿青\"}");
    const auto* box = partOf<EditBox>(the<UIMgr>().get<UIChat>(), "EditMessage");
    // A Chinese character counts as two, so 32 of them make 64. The box accepts that length; only
    // sending refuses it.
    play("tap EditMessage\ntype " + times(32, "好") + "\npress enter");
    EXPECT_EQ(box->length(), 64);
    play(R"(
        tap BtnSendWithoutCD
        expect text 输入字符不要超过40个
        expect unsent CHAT_PRIVATE
    )");
    EXPECT_EQ(box->text(), times(32, "好"));
    // Twelve deletions leave 20 characters, which count as exactly 40. The face added next is
    // free, so the line can now be sent.
    for (int most = 0; most < 12; ++most) play("tap BtnDelete");
    play("tap BtnExpression\ntap 05\ntap 900 300\ntap BtnSendWithoutCD\nexpect sent CHAT_PRIVATE");
    EXPECT_EQ(box->text(), "");
}

TEST_F(ChatScreenTest, TabLeadsFromTheNameToTheLine) {
    play("open UIChat {\"channel\": 5}\ntap EditName\ntype 阿青");
    // The next words are typed without a tap, so Tab alone must have moved the keys to the line.
    the<Keys>().edit(EditKey::Tab);
    play("type 在吗");
    shows("阿青", "在吗");
}

TEST_F(ChatScreenTest, WhoeverWritesKeepsTheKeysAtTheButtonsBesideTheLine) {
    play("open UIChat {\"channel\": 5, \"name\": \"阿青\"}\ntap EditMessage\ntype 在吗");
    // The caret now stands between the two characters, and both the face and the typed character
    // must go in there.
    the<Keys>().edit(EditKey::Left);
    play("tap BtnExpression\ntap 05\ntype 呀");
    shows("阿青", "在/05/呀吗");
    // The first press removes the typed character, the second the whole face with its slashes.
    play("press backspace\npress backspace");
    shows("阿青", "在吗");
    // The line still has the keys after the face is deleted and even after sending, so typing goes
    // on without a tap.
    play("tap 05\ntap BtnDelete\ntap BtnSendWithoutCD\nexpect sent CHAT_PRIVATE\ntype 还在");
    shows("阿青", "还在");
    play("tap BtnWorld\ntype 求\ntap BtnAcoustic\ntype 组队");
    shows("阿青", "求组队");
    // Here only the last slash goes: this number between slashes is not treated as one piece, as
    // /05/ is.
    play("type 8/95/\npress backspace");
    shows("阿青", "求组队8/95");
}

TEST_F(ChatScreenTest, WhatWasNotDeliveredIsShownSoAndCanBeWrittenAgain) {
    auto& residents = server->shared<practice::Residents>();
    // A resident who is offline, so whispers to him are answered with a failure.
    const std::string away = residents.nameOf(practice::Residents::Away);
    play("open UIChat {\"channel\": 5}");
    write("EditName", away);
    say("没人听");
    // Another line arrives between sending and the failure. Only this one may remain in the
    // history once the failed line has been taken back.
    hear(ChatChannel::Private, "插话");
    play("wait for text 您所私聊的玩家不在线");
    write("EditName", "阿青");
    write("EditMessage", "写了一半");
    // Writing again restores line and recipient together and replaces whatever was begun
    // meanwhile.
    play("tap btnWriteAgain\nexpect text 没人听\nexpect no text 写了一半\nexpect text " + away);
    EXPECT_EQ(kept(ChatChannel::Private), "插话 ");

    // He hears of it on any channel.
    play("wait until gone text 您所私聊的玩家不在线\nserver slow");
    write("EditName", away);
    say("还是没人");
    // The failure arrives while the world tab is open, and its notice must appear there too.
    play("tap BtnWorld\nwait for text 您所私聊的玩家不在线\nserver good\ntap BtnPrivateChat");
    play("tap btnWriteAgain");

    // Refused or never answered, with the chat open or long closed.
    write("EditName", residents.nameOf(1001));
    play("server slow\nserver answers CHAT_PRIVATE " +
         std::to_string(msgno::SEND_MESSAGE_FREQUENTLY));
    say("太急");
    // First the refusal comes with the chat closed, leaving a mark and the line for later. Then
    // the server says nothing: after one second the line still counts as under way, and only later
    // is it offered again. The last attempt succeeds.
    play(R"(
        tap BtnBack
        wait for text 发送消息太频繁
        expect IconTips
        server answers CHAT_PRIVATE 0
        open UIChat {"channel": 4}
        expect IconPrivateChatCue
        tap BtnPrivateChat
        expect text 太急
        tap btnWriteAgain
        expect no btnWriteAgain
        server silent
        tap BtnSendWithoutCD
        wait 1
        expect no btnWriteAgain
        server good
        patience 15
        wait for btnWriteAgain
        expect text 服务器没有回应
        tap btnWriteAgain
        tap BtnSendWithoutCD
        wait for text 对您
        expect no btnWriteAgain
    )");
}

TEST_F(ChatScreenTest, WhatIsSaidToAllNeedsNoAnswer) {
    // A world line is not waited for, so 15 seconds of silence must not turn it into a failed one.
    play("open UIChat\nserver silent");
    say("有人吗", "BtnSendWithCD");
    play("server good\nwait 15\nexpect no text 服务器没有回应\nexpect no btnWriteAgain");
    EXPECT_EQ(kept(ChatChannel::World), "有人吗 ");
    // A horn may be heard before its answer.
    server->setCourier([](const Value& message) -> std::vector<practice::Server::Delivery> {
        // The published line comes at once and the answer half a second later. The answer must
        // update the free count without adding a second row.
        return {{message, message["m"] == Value(protocolno::CHAT_VOICE) ? 0.5 : 0}};
    });
    play("tap BtnAcoustic");
    say("听好");
    play("wait for text 今日剩余免费次数 0");
    EXPECT_EQ(rows(), 1u);
}

TEST_F(ChatScreenTest, WithoutAHornTheMallIsOffered) {
    // One horn use is free, so the first line is sent and the second finds none. Taken up again
    // from another tab, it leads back to the horn's channel. The mall answers slowly, and the
    // player can go on using the chat until it opens.
    play("open UIChat {\"channel\": 6}");
    say("一");
    play("wait 0.2");
    say("二");
    play(R"(
        wait for text 没有传音道具，是否去商城购买？
        tap BtnCancel
        tap BtnAll
        tap btnWriteAgain
        expect text 传音频道
        tap BtnSendWithoutCD
        wait for text 没有传音道具，是否去商城购买？
        server slow
        tap BtnConfirm
        expect sent SHOP_GET
        tap BtnAll
        tap BtnAcoustic
        tap btnWriteAgain
        expect text 二
        expect no btnWriteAgain
    )");
    EXPECT_EQ(kept(ChatChannel::Voice), "一 ");
    play("wait for UIShopGold\nwait for text {TB_propsItem 14000021 name}");
}

TEST_F(ChatScreenTest, HistoryAndUnreadMarksOutlastTheScreenButNotTheRole) {
    // The whisper arrives before the chat is opened, so the mark must come from the stored
    // history. Its colour prefix is later expected as plain text.
    push(protocolno::CHAT_PRIVATE_PUBLISH, line("阿青", "#0xff0000悄悄话"));
    play(R"(
        open UIChat
        expect IconPrivateChatCue
        expect no IconSociatyCue
        server pushes CHAT_SOCIATY_PUBLISH {"name": "阿青", "message": "开会"}
        wait for IconSociatyCue
        tap BtnPrivateChat
        tap BtnBack
    )");
    play("open UIChat\ntap EditMessage\ntype 写了一半");
    // The same role finds draft, history and marks again, and the whisper already read stays read.
    // The other role below finds none of it.
    logIn("小梅");
    play(R"(
        open UIChat
        expect text 写了一半
        expect text #0xff0000悄悄话
        expect no IconPrivateChatCue
        expect IconSociatyCue
    )");
    logIn("小兰");
    play("open UIChat\nexpect no text 悄悄话\nexpect no text 写了一半\nexpect no IconSociatyCue");
}

TEST_F(ChatScreenTest, WhatWasBegunForOneIsNotPutBeforeAll) {
    play(R"(
        open UIChat {"channel": 5, "name": "阿青"}
        tap EditMessage
        type 只对你说
        tap BtnBack
        open UIChat
        expect no text 只对你说
        tap BtnPrivateChat
        expect text 只对你说
        tap EditMessage
    )");
    // Emptying the line by keys leaves a step that can be undone. On the world tab that undo must
    // not bring the private words back.
    for (const EditKey key : {EditKey::MarkAll, EditKey::Delete}) the<Keys>().edit(key);
    play("tap BtnWorld\ntap EditMessage");
    the<Keys>().edit(EditKey::Undo);
    shows("阿青", "");
}

TEST_F(ChatScreenTest, AWhisperWaitsForTheFriendItWasBegunFor) {
    play("open UIChat {\"channel\": 5}");
    // No friend is named yet, so the line goes to the first one the chat is opened for.
    write("EditMessage", "有空吗");
    WhisperScreen::open("阿青");
    shows("阿青", "有空吗");
    WhisperScreen::open("阿紫");
    shows("阿紫", "");
    // Without a name, the chat returns to the friend whose line is still waiting.
    play("tap BtnBack\nopen UIChat {\"channel\": 5}");
    shows("阿青", "有空吗");
    play("tap BtnBack\nopen UIChat {\"channel\": 5, \"name\": \"阿紫\"}");
    write("EditMessage", "明天见");
    WhisperScreen::open("阿青");
    shows("阿青", "有空吗");
    play("tap BtnWorld");
    WhisperScreen::open("阿紫");
    shows("阿紫", "明天见");
    play("tap BtnWorld");
    // A line brought along from the world tab goes before the one already waiting for this friend.
    // The waiting one is not lost: it returns once the other is sent.
    write("EditMessage", "求组队");
    WhisperScreen::open("阿青");
    shows("阿青", "求组队");
    play("tap BtnSendWithoutCD\ntap BtnWorld\ntap BtnPrivateChat");
    shows("阿青", "有空吗");
    play("tap BtnSendWithoutCD\ntap BtnBack\nopen UIChat\ntap BtnPrivateChat");
    shows("", "");
    WhisperScreen::open("阿紫");
    shows("阿紫", "明天见");
    // An emptied line is no longer waiting, so its friend's name is not put back either.
    write("EditMessage", "");
    play("tap BtnBack\nopen UIChat {\"channel\": 5}");
    shows("", "");

    // Again a line without a friend, this time kept through closing and handed to the name given
    // on opening.
    write("EditMessage", "谁在");
    play("tap BtnBack\nopen UIChat {\"channel\": 5, \"name\": \"阿紫\"}");
    shows("阿紫", "谁在");
}

TEST_F(ChatScreenTest, TheAnswerToAWhisperIsNotAddressedToWhomAnotherWasBegunFor) {
    const auto whisperOf = [this](const char* name) {
        push(protocolno::CHAT_PRIVATE_PUBLISH, line(name, "在吗"));
    };
    play("open UIChat {\"channel\": 5, \"name\": \"阿青\"}");
    write("EditMessage", "有空吗");
    play("tap BtnBack");
    // The newest whisper is from someone else than the draft is for. Showing the draft or its name
    // now could send the answer to the wrong person, so both boxes stay empty.
    whisperOf("阿紫");
    play("open UIChat\ntap BtnPrivateChat");
    shows("", "");
    // Now the newest whisper and the draft belong to the same friend, so both appear.
    whisperOf("阿青");
    play("tap BtnBack\nopen UIChat\ntap BtnPrivateChat");
    shows("阿青", "有空吗");
    play("tap BtnWorld");
    whisperOf("阿青");
    play("tap BtnPrivateChat");
    shows("阿青", "有空吗");
    play("tap BtnWorld");
    // The same rule holds when only the tab is changed and the chat stays open.
    whisperOf("阿紫");
    play("tap BtnPrivateChat");
    shows("", "");

    // On that tab, too, but only whom he has talked with, and not while he writes to him.
    write("EditName", "阿青");
    say("在");
    play("tap EditMessage");
    // Unfinished input counts as writing although the box is still empty, so the whisper must not
    // change the recipient.
    the<Keys>().compose("shen me", 7);
    whisperOf("阿紫");
    shows("阿青", "");
    write("EditMessage", "什么事");
    whisperOf("阿紫");
    shows("阿青", "什么事");
    // Sending ends the writing, and the next whisper from the other friend clears the name.
    play("tap BtnSendWithoutCD");
    whisperOf("阿紫");
    shows("", "");
    // This time nothing was sent to the friend named in the box, so another's whisper leaves the
    // name alone.
    whisperOf("阿兰");
    WhisperScreen::open("阿兰");
    whisperOf("阿青");
    shows("阿兰", "");
}

TEST_F(ChatScreenTest, WhatWaitsIsKeptWhenMoreIsPutAside) {
    play("open UIChat {\"channel\": 2}");
    write("EditMessage", "求组队");
    // The chat opens on another tab, where the waiting line is not shown. Moving to its channel
    // with a new piece joins the two, the older one first.
    play("tap BtnBack\nopen UIChat");
    write("EditMessage", "，急");
    play("tap BtnWorld\ntap BtnBack\nopen UIChat {\"channel\": 2}");
    shows("", "求组队，急");
}

TEST_F(ChatScreenTest, WhoWritesFirstMayChooseTheFriendAfterwards) {
    play("open UIChat\ntap BtnWorld");
    write("EditMessage", "有空吗");
    play("tap BtnPrivateChat");
    write("EditName", "阿青");
    shows("阿青", "有空吗");
    // The line was begun on the world tab and has not been changed since, so it follows from
    // friend to friend and also to the guild tab.
    WhisperScreen::open("阿紫");
    shows("阿紫", "有空吗");
    play("tap BtnSociaty\nexpect text 有空吗\ntap BtnPrivateChat\ntap BtnBack\nopen UIChat");
    shows("", "有空吗");

    // Changed there, it is for him alone, and so is what is written there to the next.
    WhisperScreen::open("阿青");
    write("EditMessage", "有空吗，阿青");
    WhisperScreen::open("阿紫");
    write("EditMessage", "有空吗");
    // Each changed line now belongs to its friend, so nothing is left over for the world tab.
    play("tap BtnWorld");
    shows("阿紫", "");
    WhisperScreen::open("阿青");
    shows("阿青", "有空吗，阿青");
}

TEST_F(ChatScreenTest, WhatOneFriendDidNotGetIsNotPutBeforeAll) {
    const std::string away =
        server->shared<practice::Residents>().nameOf(practice::Residents::Away);
    play("open UIChat");
    write("EditMessage", "在吗");
    WhisperScreen::open(away);
    const std::string send = "tap BtnSendWithoutCD\nwait for btnWriteAgain\n";
    // Taken up again, the failed whisper belongs to this friend alone and must not follow to the
    // tab for all.
    play(send + "tap btnWriteAgain\ntap BtnAll");
    shows(away, "");
    play("tap BtnPrivateChat\n" + send + "tap BtnAll");
    write("EditMessage", "求组队");
    // The failed line takes the place of the one brought along, which then has to be found on its
    // own tab again.
    play("tap BtnPrivateChat\ntap btnWriteAgain");
    shows(away, "在吗");
    play("tap BtnAll");
    shows(away, "求组队");
}

TEST_F(ChatScreenTest, WhoWasWhisperedToInAFightSeesItInTown) {
    enterBamboo();
    push(protocolno::CHAT_PRIVATE_PUBLISH, line("阿青", "在吗"));
    practice::sendMail(role(), 4, {}, {}, {"半山茶寮"});
    // The whisper and the mail both came during the fight, so the town has to show them from
    // stored state and not from the push.
    enterBy(protocolno::COMMON_SCENE_CHANGE, {});
    passSeconds(0.3);
    const auto* mailbox = partOf(scene, "youjian");
    EXPECT_NE(mailbox->color(), Color()) << "it blinks";
    play(R"(
        wait for IconTips
        picture whispered.png
        wait 1
        tap BtnChat
        wait for UIChat
        wait until gone IconTips
    )");
}

TEST_F(ChatScreenTest, ALongAnnouncementIsReadToItsEndOnEveryTab) {
    // The line has 90 characters, far wider than the list. Each row must stay within the list's
    // width, so the text has to wrap.
    push(protocolno::CHAT_SYSTEM_PUBLISH, Value::table({{"message", times(89, "维") + "完"}}));
    for (const char* tab : {"BtnAll", "BtnSystem"}) {
        play("open UIChat\ntap " + std::string(tab) + "\npicture announced.png");
        const auto* list = partOf<ListView>(the<UIMgr>().get<UIChat>(), "ListViewMsgShow");
        for (const auto& row : list->items())
            EXPECT_LE(row->contentSize().width, list->contentSize().width);
        the<UIMgr>().closeAll();
    }
}

TEST_F(ChatScreenTest, AFloodLeavesTheNewestThirtyInSight) {
    play("open UIChat");
    for (int number = 1; number <= 300; ++number)
        push(protocolno::CHAT_WORLD_PUBLISH, line("阿青", std::to_string(number)));
    EXPECT_EQ(rows(), 30u);
    // The limit of 30 applies to the rows; the newest line is still the last one in the history.
    EXPECT_EQ(the<ChatHistory>().all().back()->message, "300");
    auto* const list = partOf<ListView>(the<UIMgr>().get<UIChat>(), "ListViewMsgShow");
    EXPECT_EQ(list->percent(), 100);
    // Whoever reads further up goes on reading, until he has come back to the end.
    list->jumpToTop();
    for (const char* number : {"301", "302"})
        push(protocolno::CHAT_WORLD_PUBLISH, line("阿青", number));
    // New lines must not pull the reader down. The topmost row, 271, is the oldest of the thirty
    // left from 300 (300 - 29), and it stays while he reads.
    EXPECT_EQ(list->percent(), 0);
    play("expect text 271");
    list->jumpToBottom();
    // Back at the end, the next line trims the rows that had piled up to 30 again.
    push(protocolno::CHAT_WORLD_PUBLISH, line("阿青", "303"));
    EXPECT_EQ(rows(), 30u);
    play("tap BtnWorld");
    push(protocolno::CHAT_WORLD_PUBLISH, line("阿青", "304"));
    EXPECT_EQ(rows(), 30u);
}

TEST_F(ChatScreenTest, ANameOpensTheOneMenuAndATouchElsewhereClosesIt) {
    play("open UIChat");
    push(protocolno::CHAT_WORLD_PUBLISH, line("阿青", "一"));
    hear(ChatChannel::World, "没有编号");
    Value echo = line("小梅", "在吗");
    push(protocolno::CHAT_PRIVATE_PUBLISH, echo.set("chat_name", "阿紫"));
    // The third name is the player's own and the second has no id, so neither menu may offer the
    // sheet. Each tap also replaces the menu before it, which the count of two after the next tap
    // confirms: chat and one menu.
    for (const char* unknown : {"tap chatName 3", "tap chatName 2"}) {
        play(unknown);
        EXPECT_FALSE(partOf(the<UIMgr>().get<UIItemSelect>(), "BtnShowInfo")->isTouchEnabled());
    }
    play("tap chatName 1");
    EXPECT_EQ(the<UIMgr>().getUICount(), 2);
    // Touches beside the menu or the faces close them, and a tap into the line does so without
    // losing what is typed next.
    play(R"(
        tap 900 300
        wait until gone UIItemSelect
        tap BtnExpression
        tap 05
        tap 900 300
        expect no 05
        expect text /05/
        tap chatName 1
        tap text 私聊
        expect PanelNameBg
        tap EditMessage
        type 在吗
        tap BtnWorld
        tap chatName 1
        tap EditMessage
        type ，小梅
        expect no UIItemSelect
        tap BtnExpression
        tap EditMessage
        type 在
        expect no 05
        expect text ，小梅在
        tap chatName 1
        tap BtnShowInfo
        expect sent PLAYER_GET_OTHER_INFOR [1001]
    )");
    the<UIMgr>().closeAll();
    UIItemSelect::showSelectView({1001, "阿紫"}, {300, 120});
    // The x given is taken over, the y is not.
    EXPECT_EQ(the<UIMgr>().get<UIItemSelect>()->root->position(), (Point{300, 0}));
    play("tap text 私聊\nwait for UIChat\nexpect text 阿紫");
}

TEST_F(ChatScreenTest, TheButtonForFacesOpensAndClosesThem) {
    logIn("小梅");
    // A second press 0.2 seconds after the first changes nothing: faces just opened stay open, and
    // faces just closed stay closed.
    const std::string second = "finger down BtnExpression\nfinger up\nwait 0.2\n";
    play("open UIChat\ntap BtnExpression\nwait 0.2\n" + second + "expect 05");
    play("tap BtnExpression\nwait 0.2\n" + second + "expect no 05\ntap BtnExpression\nexpect 05");
}

TEST_F(ChatScreenTest, OneChatIsOpenAndInSightWhateverHasCoveredIt) {
    logInAsHero(40);
    play(R"(
        open UIChat
        server pushes COMMON_SCENE_IN_TOWN_OPEN_ARENA_UI {}
        wait for UIPVP
    )");
    // The arena covers the chat by now. Opening a whisper must bring the chat to the top, not
    // merely change it underneath.
    WhisperScreen::open("阿紫");
    EXPECT_EQ(the<UIMgr>().getTopUIType(), "UIChat");
    play("expect text 阿紫\nopen UIWorldMap");
    showFirstStackOf(Horn);
    play("tap action 1\nexpect text 传音频道");
    EXPECT_EQ(the<UIMgr>().getTopUIType(), "UIChat");
    // With the arena and the world map also open, three leaves no room for a second chat.
    EXPECT_EQ(the<UIMgr>().getUICount(), 3);
}

TEST_F(ChatScreenTest, ExpressionsStandInARichText) {
    const auto text = ExpressionMgr::getRichText(analyzeExpression("好/05/"), {300, 60});
    // The text is extended, not replaced: one character and two faces make three children. The
    // scale applies to the face added here, and the fixed size remains.
    ExpressionMgr::updateRichText(*text, analyzeExpression("/06/"), {.imageScale = 0.5f});
    ASSERT_EQ(text->children().size(), 3u);
    EXPECT_EQ(text->children().back()->scaleX(), 0.5f);
    EXPECT_EQ(text->contentSize(), (Size{300, 60}));
}

}  // namespace
}  // namespace game
