/*
 * Plays the way from the login screen to the hero's first scene, with the practice server
 * answering well, slowly, wrongly or not at all. Most tests store a last server, open
 * UILoginEnter, type an account and press start; the client then registers, logs in, waits to be
 * admitted and gets its list of heroes. Couriers delay or drop single messages, retell() rewrites
 * payloads, and web requests are held until a test answers them. What was stored or downloaded has
 * to be in place before the screen that reads it opens.
 */
#include <regex>

#include "engine/text/Glyphs.h"
#include "src/base/PlayerSettings.h"
#include "src/base/StringHelpers.h"
#include "src/base/config.h"
#include "src/state/bag/DTBag.h"
#include "src/ui/login/LoginQueue.h"
#include "src/ui/login/UILoginEnter.h"
#include "src/ui/login/UIServerList.h"
#include "tests/play/ScreenTest.h"
#include "tests/support/HeardLog.h"
#include "tests/support/HeardPhone.h"
#include "tests/support/HeldHttp.h"
#include "tests/support/LateNews.h"

namespace game {

using engine::the;

// Overhears the registration, so that a test can compare what the server was told with what was
// typed.
class LoginTest : public ScreenTest {
protected:
    /// The login screen, with a practice server chosen.
    void openWithServer() {
        startServer();
        server->overhear([this](const practice::Request& request) {
            if (request.message == protocolno::AUTH_REGISTER) registered = request.payload;
        });
        // The screen takes its server from this entry, so it is written before the screen opens.
        // The port is the one the practice server got at its start.
        the<engine::Storage>().set("lastLogin",
                                   R"({"id": 1, "name": "云梦泽", "ip": "127.0.0.1", "port": )" +
                                       std::to_string(server->gamePort()) + "}");
        the<engine::Storage>().flush();
        the<UIMgr>().open<UILoginEnter>();
        play("wait for TextServer");
    }

    /// The packaged file with other words in the place of these.
    void downloadChanged(const std::string& path, const char* words, const char* others) {
        // The words are a regular expression and each match is replaced, so brackets and dots in
        // them need escaping, and $& or $1 in the others refer to the match.
        download(path, std::regex_replace(the<engine::Files>().readPackaged(path),
                                          std::regex(words), others));
    }

    // The screen to wait for depends on the account: one without heroes lands in UICreateRole, one
    // that has some in UIAccountRolesSelect.
    void logsInAs(const std::string& account, const std::string& screen = "UICreateRole") {
        openWithServer();
        entersAs(account, screen);
    }

    // Needs an open login screen with a server chosen. Besides reaching the next screen, the
    // account must have arrived whole at the server and been stored for the next start.
    void entersAs(const std::string& account, const std::string& screen = "UICreateRole") {
        play("tap EditAccount\ntype " + account + "\npress enter\ntap BtnStart\nwait for " +
             screen);
        EXPECT_EQ(registered["token"].text(), account);
        EXPECT_NE(the<engine::Storage>().text("accountData").find(account), std::string::npos);
    }

    // Nothing until a registration is heard, then the payload of the latest one.
    Value registered;
};

TEST_F(LoginTest, OpensWhateverWasStored) {
    auto& storage = the<engine::Storage>();
    for (const char* stored :
         {"", "{", "7", "[1]",
          R"({"screenPlayerNum": {}, "isOpenMusic": [], "ip": 3, "port": "x"})"}) {
        // The same text goes under all three keys, so each reader meets broken JSON, JSON of the
        // wrong kind and fields of the wrong type. The defaults, 10 players and music on, have to
        // survive that.
        for (const char* key : {"setting", "lastLogin", "accountData"}) storage.set(key, stored);
        storage.flush();
        the<UIMgr>().open<UILoginEnter>();
        // Neither server nor account is there at the start. The tip must not be about the account,
        // because the missing server comes first.
        play(R"(
            wait for text 请选择服务器
            expect text 点此输入账号
            tap BtnStart
            wait for tipsFrame
            expect no text 账号为空
            tap TextServer
            wait for UIServerList
        )");
        EXPECT_EQ(the<PlayerSettings>().screenPlayerNum, 10) << stored;
        EXPECT_TRUE(the<PlayerSettings>().isOpenMusic) << stored;
        showEmptyScene();
    }
}

TEST_F(LoginTest, KnowsServerAndAccountAgain) {
    auto& storage = the<engine::Storage>();
    // The practice server isn't started here and nothing is expected to listen on port 1, so the
    // start has to end in the message that there is no connection.
    storage.set("lastLogin", R"({"id": 10003, "name": "云梦泽", "ip": "127.0.0.1", "port": 1})");
    storage.set("accountData", R"({"lastLoginUser": "云游客"})");
    storage.set("setting", R"({"screenPlayerNum": 7})");
    storage.flush();
    the<UIMgr>().open<UILoginEnter>();
    EXPECT_EQ(the<PlayerSettings>().screenPlayerNum, 7);
    play(R"(
        wait for text 云梦泽
        expect text 云游客
        tap BtnStart
        wait for text 无法连接服务器
        expect no text 登陆中
        tap BtnConfirm
        wait until gone UIConfirm
        tap TextServer
        wait for text 服务器列表获取失败
    )");
    EXPECT_TRUE(http->addresses.empty()) << "there is no back office";
}

TEST_F(LoginTest, ALongAccountIsNotCut) {
    logsInAs("somebody.with.a.long.name@example.org");
}

TEST_F(LoginTest, EachStartOpensOneLine) {
    // Has to exist before the first login, or that login's connection would be missing from the
    // log.
    const HeardLog log;
    logsInAs("云游客");
    the<UIMgr>().openLoginAgain(false);
    play("wait for TextServer\ntap BtnStart\nwait for UICreateRole");
    // Splitting gives one piece more than there are matches: two starts with one connection each
    // make three pieces.
    EXPECT_EQ(Split(log.text(), "socket.connect").size(), 1 + 2);
}

TEST_F(LoginTest, WhoIsAdmittedTwiceGetsOneScreenOfRoles) {
    logsInAs("云游客");
    // He has been admitted already. A second admission and a late place in the queue are fed in by
    // hand, and neither may open a screen. If a second UICreateRole lay under the first, returnBtn
    // would leave it standing.
    the<LoginQueue>().admitCallback(Value::table({{"r", msgno::SUCCESS}}));
    the<LoginQueue>().listSeatCallback(
        Value::table({{"r", msgno::SUCCESS}, {"p", Value::table({{"seat", 3}})}}));
    play(R"(
        wait 1
        expect no UILoginListSeat
        tap returnBtn
        wait for UIAccountRolesSelect
        wait until gone UICreateRole
    )");
}

TEST_F(LoginTest, ALongQueueEndsInTheGame) {
    openWithServer();
    server->setCourier([](const Value& message) -> std::vector<practice::Server::Delivery> {
        // Admission takes 15 seconds and other messages 6, so the login is answered long before he
        // is let in and the queue has time to show.
        return {{message, message["m"].whole() == protocolno::AUTH_ALLOW ? 15.0 : 6.0}};
    });
    play(R"(
        patience 20
        tap EditAccount
        type 云游客
        press enter
        tap BtnStart
        wait for text 排队中
        expect no text 登陆中
    )");
    // Both callbacks get a refusal that still carries a seat. They have to go by the code in "r"
    // and not by the seat, or the queue or the next screen would open too early.
    const Value refusal = Value::table({{"r", msgno::FAILED}, {"p", Value::table({{"seat", 3}})}});
    the<LoginQueue>().listSeatCallback(refusal);
    the<LoginQueue>().admitCallback(refusal);
    play(R"(
        wait 7
        expect no UILoginListSeat
        expect no UICreateRole
        patience 20
        wait for UICreateRole
        wait 12
        tap createBtn
        wait for UIAccountRolesSelect
    )");
}

TEST_F(LoginTest, TheBackOfficeHearsHowFarANewcomerComes) {
    the<Config>().backOfficeRoot = "https://office.example";
    logsInAs("云游客");
    // Counts the requests whose address holds this step, so a step reported twice fails as well as
    // one left out.
    EXPECT_EQ(http->asked("&step=" + std::to_string(PRESERVE_HOMEPAGE)), 1);
    play("wait for EditName\ntap returnBtn\nwait for UIAccountRolesSelect");
    EXPECT_EQ(http->asked("&step=" + std::to_string(PRESERVE_CREATEROLE)), 1);
}

TEST_F(LoginTest, WhoIsAdmittedBeforeHisLoginIsAnsweredGetsIn) {
    openWithServer();
    server->setCourier([](const Value& message) -> std::vector<practice::Server::Delivery> {
        // The answer to the login comes 3 seconds late and the admission at once, so they arrive
        // in reverse order. The wait of 4 in the script lets the late answer come in before he
        // enters the game.
        return {{message, message["m"].whole() == protocolno::AUTH_LOGIN ? 3.0 : 0}};
    });
    play(R"(
        tap EditAccount
        type hero20
        press enter
        tap BtnStart
        wait for text 沈青崖
        wait 4
        tap enterGameButton
        wait for text {TB_npc 11000001 npcname}
    )");
}

TEST_F(LoginTest, WhoDeletesOnASlowLineLosesOnlyTheHeroHeWasAskedAbout) {
    logsInAs("hero20", "UIAccountRolesSelect");
    play("wait for text 沈青崖\nwait for text 苏晚照");
    // Set after both heroes are listed, so the slowness touches the deletion and not the way
    // there.
    server->setMood(practice::Server::Mood::Slow);
    // The second question is opened while the first deletion is under way and so still names the
    // same hero. By the time it is confirmed he is gone, and the confirmation must not fall on the
    // hero who has moved up into his place.
    play(R"(
        tap deleteBtn
        tap BtnConfirm
        tap deleteBtn
        expect text 沈青崖  LV.20
        wait 3
        tap BtnConfirm
        wait 3
        expect no text 沈青崖
        expect text 苏晚照
    )");
}

TEST_F(LoginTest, AHeroWhoWasDeletedWithoutAWordIsGone) {
    logsInAs("hero20", "UIAccountRolesSelect");
    play("wait for text 沈青崖");
    server->setCourier([](const Value& message) {
        const bool isLost = message["m"].whole() == protocolno::ACCOUNT_ROLES_DEL;
        // The vector holds as many copies of the message as its first argument says: 0 drops it, 1
        // passes it on.
        return std::vector<practice::Server::Delivery>(isLost ? 0 : 1, {message});
    });
    // Patience is raised to 25 because the client first has to give up waiting for the lost
    // answer. The second hero is deleted the same way, and with nobody left the shadow goes too.
    play(R"(
        tap deleteBtn
        tap BtnConfirm
        patience 25
        wait until gone text 沈青崖
        expect text 苏晚照
        expect shadow
        tap deleteBtn
        tap BtnConfirm
        wait until gone text 苏晚照
        expect no shadow
    )");
}

TEST_F(LoginTest, WhoseHeroWasMadeWithoutAWordFindsHim) {
    logsInAs("云游客");
    server->setCourier([](const Value& message) {
        // The answer is lost but the hero exists on the server, so the client has to find him in
        // the list instead of waiting for good.
        const bool isLost = message["m"].whole() == protocolno::ACCOUNT_ROLES_CREATE;
        return std::vector<practice::Server::Delivery>(isLost ? 0 : 1, {message});
    });
    play(R"(
        tap EditName
        type 小梅
        press enter
        tap createBtn
        patience 25
        wait for UIAccountRolesSelect
        wait for text 小梅
    )");
}

TEST_F(LoginTest, WhoseHeroWasNotMadeMayTryAgainAtOnce) {
    logsInAs("hero20", "UIAccountRolesSelect");
    server->refuse(protocolno::ACCOUNT_ROLES_CREATE, msgno::FAILED);
    play("tap text 创建新角色\ntap EditName\ntype 小梅\npress enter\ntap createBtn\nwait 1");
    // Code 0 lifts the refusal. The name isn't typed again, so the screen must have kept it and
    // must take a second press.
    server->refuse(protocolno::ACCOUNT_ROLES_CREATE, 0);
    play("tap createBtn\nwait for text 小梅");
}

TEST_F(LoginTest, TheDiceDrawAnotherNameAndTheSecondHeroIsStillToCome) {
    logsInAs("云游客", "EditName");
    // The pointer is used until the last check of the text, which holds because the screen isn't
    // closed in between.
    const auto* const box = partOf<engine::EditBox>(the<UIMgr>().getTopUI(), "EditName");
    const std::string first = box->text();
    play("wait 1\ntap diceBtn");
    EXPECT_NE(box->text(), first);
    // The box is entered once and left without typing. Typing on the second visit must still
    // replace the drawn name, not add to it.
    play("tap EditName\ntap swordMan\ntap EditName\ntype 阿柱\npress enter");
    EXPECT_EQ(box->text(), "阿柱") << "who has only looked still writes over it";
    // With swordMan chosen, a press on createBtn makes no hero and asks nothing; the screen just
    // stays. With knifeMan the same button works.
    play(R"(
        tap swordMan
        finger down createBtn
        finger up
        wait 1
        expect no UIConfirm
        expect UICreateRole
        tap knifeMan
        tap createBtn
        wait for UIAccountRolesSelect
    )");
}

TEST_F(LoginTest, WhicheverAnswerIsLostTheNextTryLeadsIntoTheGame) {
    // The courier keeps isLost between calls, which is why the lambda is mutable: it drops the
    // first message with this number and lets later ones through, so the next try can succeed.
    // Calling it again starts afresh with another number.
    const auto loseOne = [this](int lost) {
        server->setCourier([lost, isLost = false](const Value& message) mutable {
            const bool isThis = !isLost && message["m"].whole() == lost;
            isLost = isLost || isThis;
            return std::vector<practice::Server::Delivery>(isThis ? 0 : 1, {message});
        });
    };
    openWithServer();
    play("patience 40\ntap EditAccount\ntype hero20\npress enter");
    for (const int lost :
         {protocolno::AUTH_REGISTER, protocolno::AUTH_LOGIN, protocolno::ACCOUNT_ROLES_GET}) {
        SCOPED_TRACE(protocolno::nameOf(lost));
        loseOne(lost);
        // The round ends back at the login screen, where the next one begins with another message
        // to lose.
        play(R"(
            patience 40
            tap BtnStart
            wait for text 服务器没有回应
            tap BtnConfirm
            wait until gone UIConfirm
            tap BtnStart
            wait for text 沈青崖
            tap returnBtn
            wait until gone UIAccountRolesSelect
        )");
    }
    // Here the loss needs no second tap: the one on enterGameButton has to lead into the game
    // although its answer is missing.
    loseOne(protocolno::ACCOUNT_ROLES_USE);
    play(R"(
        patience 40
        tap BtnStart
        wait for text 沈青崖
        tap enterGameButton
        wait for text {TB_npc 11000001 npcname}
    )");
    EXPECT_NE(the<SceneMgr>().getCurrentPlayer(), nullptr);
}

TEST_F(LoginTest, TheLastServerIsFoundWhereItIsToday) {
    the<Config>().backOfficeRoot = "https://office.example";
    startServer();
    // The stored entry has the right id but an old name and a dead port. The login can only
    // succeed if the list's entry for 10002 replaces both.
    the<engine::Storage>().set("lastLogin",
                               R"({"id": 10002, "name": "维护中", "ip": "127.0.0.1", "port": 1})");
    the<engine::Storage>().set("accountData", R"({"lastLoginUser": "云游客"})");
    the<engine::Storage>().flush();
    // Returns whether a request for the list was waiting, so the assertions on it also prove that
    // one had been sent.
    const auto answerList = [&] {
        return http->answer(
            "serverlist",
            {200, R"({"10002": {"id": 10002, "name": "桃花坞", "ip": "127.0.0.1", "port": )" +
                      std::to_string(server->gamePort()) + "}}"});
    };
    the<UIMgr>().open<UILoginEnter>();
    play("wait for TextServer");
    ASSERT_TRUE(answerList());
    play("expect text 桃花坞\ntap BtnStart\nwait for UICreateRole");

    // Also for whoever chooses it again, and for whoever can't wait for the list.
    the<UIMgr>().openLoginAgain(false);
    play("wait for TextServer");
    ASSERT_TRUE(answerList());
    play(R"(
        tap TextServer
        wait for text 正在获取服务器列表
        tap BtnStart
        wait until gone UIServerList
        expect text 桃花坞
        tap TextServer
        wait for UIServerList
    )");
    // The list was opened twice and neither request has been answered yet, so there are two to
    // answer.
    ASSERT_TRUE(answerList());
    ASSERT_TRUE(answerList());
    // The first tap on BtnStart closes the list of servers, the second starts the login on the
    // screen below.
    play("wait for text 最近登录:\ntap BtnStart\ntap BtnStart\nwait for UICreateRole");
}

TEST_F(LoginTest, WhoLooksElsewhereWhileHeEntersTheGameIsStillHimself) {
    logsInAs("hero20", "UIAccountRolesSelect");
    play("wait for text 沈青崖");
    server->setMood(practice::Server::Mood::Slow);
    play("tap enterGameButton");
    EXPECT_EQ(the<DTRole>().name, "沈青崖") << "the first scene asks before he is told";
    // He looks at the screen for a new hero while the slow server is still letting him in. That
    // screen has to go by itself, and the entry has to carry on.
    play(R"(
        tap text 创建新角色
        wait until gone UICreateRole
        wait for text {TB_npc 11000001 npcname}
    )");
    EXPECT_NE(the<SceneMgr>().getCurrentPlayer(), nullptr);
}

TEST_F(LoginTest, TheNextHeroHasNothingOfTheFormer) {
    logsInAs("hero60", "UIAccountRolesSelect");
    play("tap text 沈青崖\ntap enterGameButton\nwait for text {TB_npc 11000001 npcname}");
    // The former hero must have gold, or the 0 expected of the next one would prove nothing.
    EXPECT_GT(the<DTRole>().gold, 0);
    // A server need not tell what is 0 or empty.
    server->retell([](const Value& payload) {
        // Payloads with recharge_gold are taken for the hero's data, and three fields are removed
        // from a copy. Whatever the client doesn't reset itself would then keep the former hero's
        // value.
        Value told = payload;
        if (payload.has("recharge_gold")) {
            for (const char* field : {"gold", "vip", "guildID"}) told.set(field, {});
        }
        return told;
    });
    the<UIMgr>().openLoginAgain(false);
    play(
        "tap BtnStart\ntap text 苏晚照\ntap enterGameButton\nwait for text {TB_npc 11000001 "
        "npcname}");
    EXPECT_EQ(the<DTRole>().name, "苏晚照");
    EXPECT_EQ(the<DTRole>().gold, 0);
    EXPECT_EQ(the<DTRole>().profession, 2);

    // Makes sure that there is something in the bag, since it is expected to be empty after the
    // next entry.
    EXPECT_FALSE(the<DTBag>().mBagGrid.empty());
    server->setCourier(lateNews(3));
    the<UIMgr>().openLoginAgain(false);
    play(
        "tap BtnStart\ntap text 沈青崖\ntap enterGameButton\nwait for text {TB_npc 11000001 "
        "npcname}");
    EXPECT_TRUE(the<DTBag>().mBagGrid.empty());
    EXPECT_TRUE(the<DTRole>().isBodyGridEmpty());
}

TEST_F(LoginTest, WhoOpensTheServersRightAfterTheStartIsNotSweptIntoTheOldOne) {
    openWithServer();
    // Opening the list right after the start must call the login off: 3 seconds later the list is
    // still there. After BtnCancel a new start has to work as usual.
    play(R"(
        tap EditAccount
        type 云游客
        press enter
        tap BtnStart
        tap TextServer
        wait 3
        expect UIServerList
        tap BtnCancel
        wait until gone UIServerList
        tap BtnStart
        wait for UICreateRole
    )");
}

TEST_F(LoginTest, WhoCorrectsHisAccountAfterTheStartEntersWithThatOne) {
    openWithServer();
    play(R"(
        tap EditAccount
        type 云游
        press enter
        tap BtnStart
        tap EditAccount
        wait 3
    )");
    // The start was called off by the tap on the account, before any registration went out.
    EXPECT_TRUE(registered.isNothing());
    play("press enter");
    server->setCourier([](const Value& message) -> std::vector<practice::Server::Delivery> {
        return {{message, message["m"].whole() == protocolno::AUTH_ALLOW ? 4.0 : 1.0}};
    });
    // The first round breaks off during the login, the second in the queue. A place in the queue
    // then arrives while he types, and the wait of 8 outlasts the longest delay, 4, so a late
    // admission would be seen.
    for (const std::string status : {"登陆中", "排队中"}) {
        play("tap BtnStart\nwait for text " + status + "\ntap EditAccount");
        the<LoginQueue>().listSeatCallback(
            Value::table({{"r", msgno::SUCCESS}, {"p", Value::table({{"seat", 3}})}}));
        play("wait 1\nexpect no UILoginListSeat\nwait 8\nexpect no UICreateRole\npress enter");
    }
    entersAs("云游客");
}

TEST_F(LoginTest, AnEmptyAccountAfterAnUnansweredStartLeavesTheChoiceOfServerOpen) {
    openWithServer();
    server->setMood(practice::Server::Mood::Silent);
    play("tap EditAccount\ntype 云\npress enter\ntap BtnStart\nwait for text 登陆中");
    // While the login is running, a press on the server's name doesn't open the list. The script
    // below checks that this lock is gone once the start has ended for want of an account.
    play("finger down TextServer\nfinger up\nwait 0.2\nexpect no UIServerList");
    the<UIMgr>().get<UILoginEnter>()->updateTextServer(ServerEntry::loadLast());
    play(R"(
        tap EditAccount
        press backspace
        press enter
        tap BtnStart
        wait for text 账号为空
        tap TextServer
        wait for UIServerList
    )");
    // The script is meant to fail: a result that isn't empty says that the text did not appear.
    // The timeout of the first start must have been dropped with it.
    EXPECT_NE(attempt("wait for text 服务器没有回应"), "") << "that was long ago";
}

TEST_F(LoginTest, TypingBeginsANewAccount) {
    // Not flushed here, because openWithServer() does so before it opens the screen.
    the<engine::Storage>().set("accountData", R"({"lastLoginUser": "hero60"})");
    openWithServer();
    // Entering the box without typing keeps the account, typing replaces it whole, and a single
    // backspace clears it whole. Were one letter removed, "hero2" would still match the last line.
    play(R"(
        tap EditAccount
        press enter
        expect text hero60
        tap EditAccount
        type hero20
        press enter
        expect text hero20
        expect no text hero60
        tap EditAccount
        press backspace
        press enter
        expect no text hero
    )");
}

TEST_F(LoginTest, AnAccountTypedAfterAStartWithoutOneIsLetIn) {
    openWithServer();
    play("tap BtnStart\nwait for text 账号为空");
    entersAs("云游客");
}

TEST_F(LoginTest, OnAPhoneTheAccountIsTheOperators) {
    // Provided before the screen opens, because the operator's login is asked for on opening.
    const HeardPhone& phone = HeardPhone::provide();
    openWithServer();
    EXPECT_EQ(phone.told, "showLogin\n");
    play("tap BtnStart\nwait for text 请先登录");
    // The parts are, in order, platform, uid, token and user name. Comparing the whole table below
    // also rules out further fields.
    NativeCallbacks::platformLoginBack("10002,42,proof,小梅");
    play("expect text 已登录\ntap BtnStart\nwait for UICreateRole");
    EXPECT_EQ(
        registered,
        Value::table({{"plat", "10002"}, {"token", "proof"}, {"uid", "42"}, {"username", "小梅"}}));
    // A lost line ends the operator's login with its screen.
    the<UIMgr>().openLoginAgain(true);
    play("wait for text 未登录\ntap BtnStart\nwait for text 请先登录");
}

TEST_F(LoginTest, TheNoticeOpensOnceAndHoldsUpNobodyWhoHasGoneOn) {
    the<Config>().backOfficeRoot = "https://office.example";
    const engine::HttpAnswer notice{200, R"({"ok": "true", "result": "今晚停服"})"};
    logsInAs("云游客");
    // The answer comes when he has already left the login screen, so it must be ignored. The same
    // goes for the one that comes while he is logging in.
    ASSERT_TRUE(http->answer("getGameNoticeList", notice));
    play("wait 0.5\nexpect no UIUpdateNotice");

    the<UIMgr>().openLoginAgain(false);
    server->setMood(practice::Server::Mood::Slow);
    play("tap BtnStart\nwait for text 登陆中");
    ASSERT_TRUE(http->answer("getGameNoticeList", notice));
    play("wait for UICreateRole\nexpect no UIUpdateNotice");
    server->setMood(practice::Server::Mood::Good);

    // Three logins are shown before the first answer, which is none.
    for (int login = 0; login < 3; ++login) {
        the<UIMgr>().openLoginAgain(false);
        play("wait for TextServer");
    }
    play("tap TextServer\nwait for UIServerList");
    // The first of three waiting requests brings no notice, the second opens it, and the third
    // must not open it again.
    ASSERT_TRUE(http->answer("getGameNoticeList", {}));
    ASSERT_TRUE(http->answer("getGameNoticeList", notice));
    play("wait for text 今晚停服\ntap Button1\nwait until gone UIUpdateNotice");
    ASSERT_TRUE(http->answer("getGameNoticeList", notice));
    play("wait 0.5\nexpect no UIUpdateNotice");

    the<UIMgr>().openLoginAgain(false);
    play("wait 0.1\nwait for TextServer");
    // One request from the first login, one from the second and three from the loop make 5. The
    // last login adds none, since the notice has been shown.
    EXPECT_EQ(http->asked("getGameNoticeList"), 5);
}

TEST_F(LoginTest, TheHeroPlayedLastIsInSightHoweverManyThereAre) {
    openWithServer();
    // Replaces a list of heroes by six, with the sixth as the one played last, and leaves other
    // payloads as they are. The tap on him at the end needs him scrolled into view.
    server->retell([](const Value& payload) {
        if (payload["listrole"].isNothing()) return payload;
        Value heroes = Value::list({});
        for (int id = 1; id <= 6; ++id) {
            heroes.append(Value::table({{"playerid", id},
                                        {"lv", 20},
                                        {"profession", 1 + id % 2},
                                        {"name", "侠" + std::to_string(id)}}));
        }
        return Value::table({{"listrole", heroes}, {"player_id", 6}});
    });
    play(R"(
        tap EditAccount
        type hero20
        press enter
        tap BtnStart
        tap text 侠6
    )");
}

TEST_F(LoginTest, ServersUpTo10001AreForTestersOnly) {
    the<Config>().backOfficeRoot = "https://office.example";
    for (const bool isTester : {false, true}) {
        the<Config>().CONFIG_TEST_SERVER = isTester;
        the<UIMgr>().open<UIServerList>();
        // The two ids lie on either side of the limit: 10001 is shown to testers alone, 10002 to
        // both.
        ASSERT_TRUE(http->answer("serverlist", {200, R"({
            "10001": {"id": 10001, "name": "试验田", "ip": "127.0.0.1", "port": 1},
            "10002": {"id": 10002, "name": "桃花坞", "ip": "127.0.0.1", "port": 1}})"}));
        play("tap text 1-10区\nwait for text 桃花坞");
        play(isTester ? "expect text 试验田" : "expect no text 试验田");
        if (isTester) {
            // Choosing back and forth must leave the last one tapped as the choice that is stored.
            play("tap text 试验田\ntap text 桃花坞\ntap text 试验田\ntap BtnStart");
            EXPECT_EQ(ServerEntry::loadLast()->name, "试验田");
        }
        showEmptyScene();
    }
}

TEST_F(LoginTest, ALayoutAndAFontThatAreCutShortGiveWay) {
    for (const char* path : {"res/ui/UILoginEnter.json", "res/font/text.ttc"}) {
        // A hundred bytes leave a file that exists but can't be read to its end, so the packaged
        // one has to step in. The broken font must also be gone from the downloads.
        download(path, the<engine::Files>().readPackaged(path).substr(0, 100));
    }
    logsInAs("云游客");
    EXPECT_FALSE(the<engine::Files>().isDownloaded("res/font/text.ttc"));
}

TEST_F(LoginTest, ALayoutWithWhichItsScreenCantOpenIsReportedAndGivesWay) {
    // The first of a name is taken.
    downloadChanged("res/ui/UILoginEnter.json", R"(^([^\[]*\[))",
                    R"($1{"kind": "panel", "name": "TextServer"}, )");
    logsInAs("云游客");
    // Exactly one error is expected, and taking it out leaves the list empty.
    EXPECT_EQ(std::exchange(errors, {}).size(), 1u);
}

TEST_F(LoginTest, NobodyWaitsForEverForTheIntro) {
    // Puts "other" before each of these names, so action3 becomes otheraction3 and what the login
    // screen waits for in the intro doesn't come. The login has to go on without it.
    downloadChanged("res/ui/effect/13030083/13030083.export", "showOtherUI|action3|action4",
                    "other$&");
    logsInAs("云游客");
}

}  // namespace game
