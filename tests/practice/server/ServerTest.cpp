#include <httplib.h>
#include <unistd.h>

#include <chrono>
#include <set>

#include "engine/base/Errors.h"
#include "engine/data/Json.h"
#include "engine/file/Files.h"
#include "engine/net/TcpSocket.h"
#include "practice/server/Server.h"
#include "tests/practice/Client.h"
#include "tests/support/HeardLog.h"
#include "tests/support/TempFolder.h"

namespace practice {

// Follows one new account all the way, and the order matters: each stage is refused or empty until
// the one before it is done.
TEST(PracticeServerTest, LeadsFromTheQueueIntoTheTown) {
    // With a queue the login succeeds at once but lets nobody in yet: the roles are refused with
    // AUTH_NOT_LOGIN until the seat has been told and AUTH_ALLOW has come.
    Server server({.queue = 2});
    Client client(server);
    const Value account = Value::table({{"plat", 0}, {"token", "mei"}});
    EXPECT_EQ(client.ask(protocolno::AUTH_REGISTER, account)["r"].whole(), msgno::SUCCESS);
    // A wrong version does not cost the line: 12 is refused, and 13 is accepted on the same
    // connection right after.
    EXPECT_EQ(client.ask(protocolno::AUTH_LOGIN, Value::list({12}))["r"].whole(),
              msgno::AUTH_LOGIN_VERSIONS_ERROR);
    EXPECT_EQ(client.ask(protocolno::AUTH_LOGIN, Value::list({13}))["r"].whole(), msgno::SUCCESS);
    EXPECT_EQ(client.ask(protocolno::ACCOUNT_ROLES_GET)["r"].whole(), msgno::AUTH_NOT_LOGIN);
    EXPECT_EQ(client.hear(protocolno::ACCOUNT_LIST_SEAT)["p"]["seat"].whole(), 1);
    EXPECT_EQ(client.hear(protocolno::AUTH_ALLOW)["r"].whole(), msgno::SUCCESS);

    const Value hero = Value::table({{"name", "小梅"}, {"profession", 2}});
    EXPECT_EQ(client.ask(protocolno::ACCOUNT_ROLES_GET)["p"]["listrole"].length(), 0u);
    EXPECT_EQ(client.ask(protocolno::ACCOUNT_ROLES_CREATE, hero)["r"].whole(), msgno::SUCCESS);
    EXPECT_EQ(client.ask(protocolno::ACCOUNT_ROLES_CREATE, hero)["r"].whole(),
              msgno::ACCOUNT_ROLS_CREATE_NAME_USED);
    const Value roles = client.ask(protocolno::ACCOUNT_ROLES_GET)["p"];
    // Lists count from 1, so this is the first hero, and the refused second creation has added
    // none.
    const Value role = roles["listrole"][1];
    EXPECT_EQ(role["name"].text(), "小梅");
    EXPECT_EQ(roles["player_id"], role["playerid"]);

    const Value use = Value::table({{"playerid", role["playerid"]}});
    EXPECT_EQ(client.ask(protocolno::ACCOUNT_ROLES_USE, use)["p"]["name"].text(), "小梅");
    EXPECT_EQ(client.hear(protocolno::PLAYER_UPDATE_BASIC)["p"]["profession"].whole(), 2);
    // Whatever the scene needs to know of the role comes before it, and in this order.
    for (const int message :
         {protocolno::PLAYER_GET_EQUIP_DATA, protocolno::BAG_GET_ITEM_LIST, protocolno::SKILL_QUERY,
          protocolno::PLAYER_GET_KEY_SEAT_INFOR, protocolno::CHANGE_SCENE_EXTRA_DATA,
          protocolno::QUEST_QUERY_LIST, protocolno::QUEST_LAST_MAIN,
          protocolno::SCENE_STATISTICS_UPDATE, protocolno::CONTACT_LIST, protocolno::MAIL_SHOW,
          protocolno::FIREMON_QUERY_LIST, protocolno::MPEN_QUERY_LIST,
          protocolno::SOUL_QUERY_LIST}) {
        EXPECT_TRUE(msgno::isSuccess(whole(client.hear(message)["r"])))
            << protocolno::nameOf(message);
    }
    EXPECT_GT(client.hear(protocolno::COMMON_ENTER_GAME)["p"]["map_id"].whole(), 0);
    // The client has to report its scene as complete before the server shows what is in it.
    client.say(protocolno::COMMON_SCENE_COMPLETE);
    const Value shown = client.hear(protocolno::COMMON_FIRST_IN_SCENE)["p"];
    EXPECT_EQ(shown.length(), 15u);
    EXPECT_EQ(shown[1], role["playerid"]);
}

TEST(PracticeServerTest, OnlyThisMachineReachesIt) {
    // Who listens everywhere is reached under every address of the machine.
    Server server;
    for (const int port : {server.gamePort(), server.backOffice().port()}) {
        EXPECT_TRUE(engine::TcpSocket().connect("127.0.0.1", port));
        EXPECT_FALSE(engine::TcpSocket().connect("127.0.0.2", port));
    }
}

TEST(PracticeServerTest, AnswersWhatItCannotDo) {
    Server server;
    Client client(server);
    // Being refused still means being answered: a known request before the login gets
    // AUTH_NOT_LOGIN, a number that no message has gets FAILED.
    EXPECT_EQ(client.ask(protocolno::MAIL_READ_ALL)["r"].whole(), msgno::AUTH_NOT_LOGIN);
    EXPECT_EQ(client.ask(99999)["r"].whole(), msgno::FAILED);
    // Neither a message of one stray byte nor an empty one may end the line; the heartbeat after
    // them is still answered on it.
    client.line().write("\xc1");
    client.line().write("");
    EXPECT_EQ(client.ask(protocolno::COMMON_DO_HEART)["r"].whole(), msgno::SUCCESS);
}

TEST(PracticeServerTest, NobodyTouchesTheRolesOfOthers) {
    Server server;
    Client owner(server);
    // enterAs gives the id of the role that it plays, so the thief tries a real id and not an
    // invented one.
    const Value id = Value::table({{"playerid", owner.enterAs("阿青")}});
    Client thief(server);
    thief.logIn("thief");
    EXPECT_EQ(thief.ask(protocolno::ACCOUNT_ROLES_USE, id)["r"].whole(), msgno::FAILED);
    EXPECT_EQ(thief.ask(protocolno::ACCOUNT_ROLES_DEL, id)["r"].whole(), msgno::FAILED);
    // Nor does anybody delete the role that it plays.
    EXPECT_EQ(owner.ask(protocolno::ACCOUNT_ROLES_DEL, id)["r"].whole(), msgno::FAILED);
}

TEST(PracticeServerTest, BlanksAroundAnAccountMakeNoOtherUnlessItsHeroesStandThere) {
    Server server;
    // Logs in with a client of its own, which is gone again on return, and counts the heroes that
    // the account shows.
    const auto heroesOf = [&](const char* account) {
        Client client(server);
        client.logIn(account);
        return client.ask(protocolno::ACCOUNT_ROLES_GET)["p"]["listrole"].length();
    };
    EXPECT_EQ(heroesOf(" hero20 "), 2u);
    // Writing to the account with the blank in its name makes it stand in the world. From then on
    // "hero30 " means exactly that one, without heroes, while "hero30" keeps its two.
    server.world().account("hero30 ").set("lastRole", 0);
    EXPECT_EQ(heroesOf("hero30 "), 0u);
    EXPECT_EQ(heroesOf("hero30"), 2u);
}

TEST(PracticeServerTest, TheHeroPlayedLastIsPreselected) {
    Server server;
    // Going 1, 2, 1 catches a server that preselects a fixed place: the first would fail in the
    // second round, the last in the others.
    for (const int place : {1, 2, 1}) {
        const auto roles = [](Client& client) {
            client.logIn("hero20");
            return client.ask(protocolno::ACCOUNT_ROLES_GET)["p"];
        };
        Client client(server);
        const Value played = roles(client)["listrole"][place]["playerid"];
        client.ask(protocolno::ACCOUNT_ROLES_USE, Value::table({{"playerid", played}}));
        Client later(server);
        EXPECT_EQ(roles(later)["player_id"], played);
    }
}

TEST(PracticeServerTest, ASecondLoginEndsTheFirst) {
    Server server;
    Client first(server);
    first.logIn("mei");
    Client second(server);
    second.logIn("mei");
    // The first line is dropped during the second login already, without a further step. The
    // answer below shows that the one left is the second.
    EXPECT_EQ(server.clients(), 1u);
    EXPECT_EQ(second.ask(protocolno::ACCOUNT_ROLES_GET)["r"].whole(), msgno::SUCCESS);
}

TEST(PracticeServerTest, WhoeverThrowsSomebodyOutIsToldWhy) {
    Server server;
    // The text depends on whether somebody was just playing the role. The second client follows
    // the first at once and hears the warning; the third comes after a step of 20 in which the
    // second said nothing, and hears the usual text again.
    const auto greeting = [](Client& client) {
        client.enterAs("小梅");
        client.say(protocolno::COMMON_SCENE_COMPLETE);
        return client.hear(protocolno::CHAT_SYSTEM_PUBLISH)["p"]["message"].text();
    };
    Client first(server);
    const std::string usual = greeting(first);
    first.ask(protocolno::COMMON_DO_HEART);
    Client second(server);
    EXPECT_NE(greeting(second).find("各用各的账号"), std::string::npos);
    // That one's line is dead, and nobody sits there any more.
    server.step(20);
    Client third(server);
    EXPECT_EQ(greeting(third), usual);
}

TEST(PracticeServerTest, MisbehavesOnRequest) {
    Server server;
    Client client(server);
    server.refuse(protocolno::COMMON_DO_HEART, msgno::AUTH_LOGIN_FAILURE);
    EXPECT_EQ(client.ask(protocolno::COMMON_DO_HEART)["r"].whole(), msgno::AUTH_LOGIN_FAILURE);
    // Code 0 takes the refusal back. Without this the slow answer below would still carry
    // AUTH_LOGIN_FAILURE.
    server.refuse(protocolno::COMMON_DO_HEART, 0);
    server.setMood(Server::Mood::Slow);
    EXPECT_EQ(client.ask(protocolno::COMMON_DO_HEART)["r"].whole(), msgno::SUCCESS);
    server.setMood(Server::Mood::Silent);
    EXPECT_TRUE(client.ask(protocolno::COMMON_DO_HEART).isNothing());
    server.setMood(Server::Mood::Wrong);
    EXPECT_THROW(client.ask(protocolno::COMMON_DO_HEART), engine::Error);
    server.setMood(Server::Mood::Gone);
    // That the other side has closed a line shows when it is read, so the read comes before
    // isOver.
    client.line().read();
    EXPECT_TRUE(client.line().isOver());
}

TEST(PracticeServerTest, OnAThreadOfItsOwnItKeepsTheMachinesTimeAndEndsWithWhoBeganIt) {
    using namespace std::chrono;
    const auto begin = steady_clock::now();
    // Stands outside the block because it is compared after the server, and its thread with it,
    // has ended.
    game::Time passed = 0;
    {
        Server server;
        const game::Time start = server.calendar().now();
        server.start();
        Client client(server.gamePort());
        for (int beat = 0; beat < 1000; ++beat) client.ask(protocolno::COMMON_DO_HEART);
        // The server's own thread is running here, so the calendar is read through between and not
        // directly from this thread.
        server.between([&] { passed = server.calendar().now() - start; });
    }
    // Both sides are whole seconds, cut off at different moments: from 10.8 to 11.2 the calendar
    // counts 1 while the steady clock counts 0, hence the one more. A clock that moved on a second
    // with each beat would show about 1000.
    EXPECT_LE(passed, duration_cast<seconds>(steady_clock::now() - begin).count() + 1);
}

TEST(PracticeServerTest, AMessageMayComeInPiecesBeTooLongOrBeReadLate) {
    Server server;
    Client client(server);
    const std::string beat =
        engine::packMessage(Value::table({{"m", protocolno::COMMON_DO_HEART}}));
    // A message is its length in two bytes, the high one first, and then the body. The fixed zero
    // in front holds while the packed heartbeat is shorter than 256 bytes. Each byte is sent alone
    // with a step after it, so the server has to keep what it has until the rest comes.
    for (const char byte : std::string{'\0', static_cast<char>(beat.size())} + beat) {
        EXPECT_EQ(send(client.line().socket(), &byte, 1, 0), 1);
        server.step(0);
    }
    EXPECT_EQ(client.hear(protocolno::COMMON_DO_HEART)["r"].whole(), msgno::SUCCESS);

    // Has the server put a text of the given length in place of the answer's content, and gives
    // the length that arrives.
    const auto answerOf = [&](std::size_t length) {
        server.retell([length](const Value&) { return Value(std::string(length, 'x')); });
        return client.ask(protocolno::COMMON_DO_HEART)["p"].text().size();
    };
    // Two bytes of length reach up to 65535. The 70000 do not fit and come as an empty text, the
    // 60000 do, and the line outlives both.
    EXPECT_EQ(answerOf(70000), 0u);
    EXPECT_EQ(answerOf(60000), 60000u);

    // Nobody reads here, so answers of 60000 bytes pile up until the server's side has some that
    // it cannot send yet. The count is asked first because sessions()[0] needs a client that is
    // still there.
    while (server.clients() > 0 && !server.sessions()[0]->line().isWaiting()) {
        client.say(protocolno::COMMON_DO_HEART);
        server.step(0);
    }
    EXPECT_EQ(answerOf(1), 1u);
}

TEST(PracticeServerTest, RemembersItsWorld) {
    const TempFolder folder;
    const auto file = folder / "world";
    {
        Server server({.worldFile = file});
        Client client(server);
        client.enterAs("阿青");
        const Value collected = client.ask(protocolno::MAIL_READ_ALL);
        // The one letter that a new hero finds. It brings 5000, which makes 15000 of the 10000 he
        // begins with.
        EXPECT_EQ(collected["p"].length(), 1u);
    }
    Server server({.worldFile = file});
    Client client(server);
    client.enterAs("阿青");
    EXPECT_EQ(client.hear(protocolno::PLAYER_UPDATE_BASIC)["p"]["money"].whole(), 15000);
    EXPECT_EQ(client.ask(protocolno::MAIL_READ_ALL)["p"].length(), 0u);
}

// Devices remember by the id what a role has seen.
TEST(PracticeServerTest, AWorldThatIsBegunAnewOrCopiedBackGivesNoRolesIdAgain) {
    const TempFolder folder;
    // Each call is a whole run of a server on the same file, closed again on return, so that the
    // file may be copied, replaced or removed in between.
    const auto enter = [&](const char* account, game::Time now) {
        Server server({.worldFile = folder / "world", .now = now});
        return Client(server).enterAs(account);
    };
    const game::Time start = *Calendar::timeOf("2024-05-01 12:00:00");
    std::set<std::int64_t> ids = {enter("阿青", start)};
    std::filesystem::copy_file(folder / "world", folder / "copy");
    ids.insert(enter("小梅", start + 3600));
    // The world goes back to before 小梅 came. If ids were just counted on from the file, 云游客 would
    // now get hers, and the set would end with fewer than four.
    std::filesystem::rename(folder / "copy", folder / "world");
    ids.insert(enter("云游客", start + 7200));
    // Without a file the world begins anew, and even the same name in the same account must not
    // get its first id again.
    std::filesystem::remove(folder / "world");
    ids.insert(enter("阿青", start + 10800));
    EXPECT_EQ(ids.size(), 4u);
}

TEST(PracticeServerTest, WhatAClientWasToldIsInTheFileAlready) {
    const TempFolder folder;
    Server server({.worldFile = folder / "world"});
    Client client(server);
    const std::int64_t role = client.enterAs("阿青");
    const auto moneyInFile = [&] {
        // The server has its own file open.
        const auto copy = folder / "copy";
        std::filesystem::copy_file(folder / "world", copy,
                                   std::filesystem::copy_options::overwrite_existing);
        return World(copy).players()[role]["basic"]["money"].whole();
    };
    EXPECT_EQ(moneyInFile(), 10000);

    // In the middle of a step, with the first of these done, nothing of it has left.
    client.ask(protocolno::COMMON_DO_HEART);
    client.say(protocolno::MAIL_READ_ALL);
    // The letters and the heartbeat are both waiting when the step begins. By the time the
    // heartbeat is overheard the letters are done, but their answer must not have left, because
    // the file is written first. An answer sent too early would be found by the read.
    server.overhear([&](const Request& request) {
        if (request.message == protocolno::COMMON_DO_HEART) {
            EXPECT_EQ(client.line().read().size(), 0u);
        }
    });
    client.ask(protocolno::COMMON_DO_HEART);
    EXPECT_EQ(moneyInFile(), 15000);
}

TEST(PracticeServerTest, AWorldIsOpenOnceAndAFileThatIsNoneStaysAsItIs) {
    const TempFolder folder;
    {
        const Server server({.worldFile = folder / "world"});
        // The first server still holds the file, so a second on the same one must throw. After the
        // block the same path opens again, which shows that the hold ends with its owner.
        EXPECT_THROW(Server({.worldFile = folder / "world"}), engine::Error);
    }
    EXPECT_NO_THROW(Server({.worldFile = folder / "world"}));

    folder.write("letter", "dear diary");
    try {
        const World world(folder / "letter");
        FAIL() << "it was taken for a world";
    } catch (const engine::Error& error) {
        EXPECT_NE(std::string(error.what()).find("letter"), std::string::npos);
    }
    // The file must be recognised as no world before anything is written to it, or the letter
    // would be lost.
    EXPECT_EQ(engine::readWhole(folder / "letter"), "dear diary");
}

TEST(PracticeServerTest, AWorldBehindALinkIsKeptThere) {
    const TempFolder folder;
    std::filesystem::create_directory(folder / "disk");
    // The target is relative to the link's folder and does not exist yet, so the first round has
    // to create the world through the link.
    std::filesystem::create_symlink("disk/world", folder / "link");
    for (const std::int64_t id : {10001, 10002}) {
        World world(folder / "link");
        EXPECT_EQ(world.newId(), id);
        EXPECT_TRUE(world.save());
        // The hold belongs to the file and not to the name it was opened by, so the direct path is
        // refused while the link is in use.
        EXPECT_THROW(World(folder / "disk/world"), engine::Error) << "it is open";
    }
    // Opened without the link, the file goes on after 10001 and 10002. Had a save put a new file
    // in place of the link, the count on the disk would not have come this far.
    EXPECT_EQ(World(folder / "disk/world").newId(), 10003);
}

TEST(PracticeServerTest, AWorldPutBackWhileAServerRunsLiesBesideItsOwnAfterwards) {
    const TempFolder folder;
    World world(folder / "world");
    const auto saveAnother = [&world] {
        world.newId();
        EXPECT_TRUE(world.save());
    };
    saveAnother();
    copy_file(folder / "world", folder / "yesterday");
    // An older date than that of the server's own file, so looking for a newer one would not be
    // enough to notice the exchange.
    last_write_time(folder / "yesterday",
                    std::filesystem::file_time_type::clock::now() - std::chrono::hours(24));
    saveAnother();
    EXPECT_FALSE(exists(folder / "world.found"));
    // In place of a read-only one, which root could write.
    create_directory(folder / "world.found");

    rename(folder / "yesterday", folder / "world");
    const HeardLog log;
    // Saved twice on purpose. The first save moves the strange file aside; the second must not
    // push the server's own after it.
    for (int times = 0; times < 2; ++times) saveAnother();
    // The file put back knew 10001 alone, so its next id is 10002. The server's own would give a
    // higher one.
    EXPECT_EQ(World(folder / "world.found").newId(), 10002);
    EXPECT_NE(log.text().find("world.found"), std::string::npos);
}

TEST(PracticeServerTest, WhoeverMayNotOpenAWorldIsToldWhy) {
    const TempFolder folder;
    // The test may go on as another user, who has to get into the folder to be refused at the
    // files themselves.
    permissions(folder, std::filesystem::perms::all);
    // One world fails at its own file, the other at the lock that lies beside it under the name
    // with .lock.
    for (const char* file : {"world", "other.lock"}) {
        folder.write(file, "");
        permissions(folder / file, std::filesystem::perms::none);
    }
    // Root may open everything.
    const uid_t user = geteuid();
    if (user == 0 && seteuid(65534) != 0) GTEST_SKIP() << "there is nobody else here";
    for (const char* world : {"world", "other"}) {
        try {
            World(folder / world);
            // FAIL would return from here and leave the process with the other user's rights; this
            // goes on to the line that restores them.
            ADD_FAILURE() << world;
        } catch (const std::exception& error) {
            EXPECT_NE(std::string(error.what()).find("Permission denied"), std::string::npos);
        }
    }
    // Comes before the folder is cleared away and before other tests run, as both need the old
    // rights.
    EXPECT_EQ(seteuid(user), 0);
}

TEST(PracticeServerTest, WhatCannotBeWrittenIsNotConfirmedBeforeItCan) {
    const TempFolder folder;
    Server server({.worldFile = folder / "world"});
    Client client(server);
    const std::int64_t role = client.enterAs("阿青");
    while (!client.hear(protocolno::PLAYER_UPDATE_BASIC).isNothing()) continue;
    // A folder stands where the new file is to be written.
    std::filesystem::create_directory(folder / "world.new");
    const HeardLog log;
    client.say(protocolno::MAIL_READ_ALL);
    // The player is told of the trouble in the chat, and the heartbeat goes on, but the new money
    // is held back until it is in the file.
    EXPECT_FALSE(client.hear(protocolno::CHAT_SYSTEM_PUBLISH)["p"]["message"].text().empty());
    const Value beat = client.ask(protocolno::COMMON_DO_HEART);
    EXPECT_EQ(beat["r"].whole(), msgno::SUCCESS);
    EXPECT_TRUE(client.hear(protocolno::PLAYER_UPDATE_BASIC).isNothing());
    EXPECT_FALSE(server.world().save());
    EXPECT_NE(log.text().find("world: Is a directory"), std::string::npos);
    const std::string code =
        "/admin/gameManage!exchangeCode.do?code=VIP1&playerId=" + std::to_string(role);
    // The back office keeps to the same rule: a code is not confirmed while the world cannot be
    // written.
    EXPECT_EQ(httplib::Client("127.0.0.1", server.backOffice().port()).Get(code)->status, 404);

    std::filesystem::remove(folder / "world.new");
    // Gives the server time to try again by itself. The held back 15000 then arrive without a new
    // request.
    server.step(3);
    EXPECT_TRUE(server.world().save());
    EXPECT_EQ(client.hear(protocolno::PLAYER_UPDATE_BASIC)["p"]["money"].whole(), 15000);
}

TEST(PracticeServerTest, WhoeverFloodsItOrNeverReadsIsCutOffAndNobodyElse) {
    Server server;
    Client good(server);
    good.enterAs("阿青");
    Client flood(server), deaf(server);
    flood.enterAs("阿红");
    deaf.logIn("deaf");
    // What he says goes to the one who plays, and he does not read it all at once.
    const Value chatter = Value::table({{"message", std::string(600, 'x')}});
    // Each round sends 100 messages of over 600 bytes, more than 60000 in all, before the server
    // gets a step. The loop ends when one of the three is cut off; the limit of 1000 keeps a
    // failure from running forever.
    for (int i = 0; i < 1000 && server.clients() > 2; ++i) {
        for (int more = 0; more < 100; ++more) flood.say(protocolno::CHAT_WORLD, chatter);
        server.step(0);
    }
    EXPECT_EQ(server.clients(), 2u);
    EXPECT_EQ(good.ask(protocolno::COMMON_DO_HEART)["r"].whole(), msgno::SUCCESS);
    const std::string noise(60000, '\0');
    server.retell([&](const Value&) { return Value(noise); });
    // The deaf one asks and never reads, so answers of 60000 bytes gather on the server's side
    // until it is cut off too.
    for (int i = 0; i < 20000 && server.clients() > 1; ++i) {
        deaf.say(protocolno::ACCOUNT_ROLES_GET);
        server.step(0);
    }
    EXPECT_EQ(server.clients(), 1u);
    server.retell({});
    EXPECT_EQ(good.ask(protocolno::COMMON_DO_HEART)["r"].whole(), msgno::SUCCESS);
}

TEST(PracticeServerTest, TooManyLinesAreRefusedAndThoseWhoPlayGoOn) {
    Server server;
    Client first(server);
    first.enterAs("阿青");
    std::deque<engine::TcpSocket> crowd(400);
    for (engine::TcpSocket& line : crowd) {
        EXPECT_TRUE(line.connect("127.0.0.1", server.gamePort()));
        // A step after each connection takes it in, so that they do not fill up the system's own
        // queue of waiting ones.
        server.step(0);
    }
    // The first player and 199 of the crowd. The others could connect as well, since the system
    // does that before the server decides, but were then dropped.
    EXPECT_EQ(server.clients(), 200u);
    EXPECT_EQ(first.ask(protocolno::COMMON_DO_HEART)["r"].whole(), msgno::SUCCESS);
    crowd.clear();
    // One step is enough to notice the closed lines and make room for somebody new.
    server.step(0);
    EXPECT_EQ(Client(server).ask(protocolno::COMMON_DO_HEART)["r"].whole(), msgno::SUCCESS);
}

TEST(PracticeServerTest, SilentCallersDoNotHoldUpTheBackOffice) {
    Server server;
    std::deque<engine::TcpSocket> silent(150);
    for (engine::TcpSocket& line : silent) {
        EXPECT_TRUE(line.connect("127.0.0.1", server.backOffice().port()));
    }
    httplib::Client http("127.0.0.1", server.backOffice().port());
    // As long as a player waits.
    http.set_read_timeout(10);
    // The result is true when an answer has come at all. Callers who are waited for one after the
    // other would let the ten seconds run out.
    EXPECT_TRUE(http.Post("/server/serverlist"));
}

TEST(PracticeServerTest, TheBackOfficeAnswersBesideIt) {
    const TempFolder folder;
    for (const std::string version : {"2.0", "2.1"}) {
        folder.write(version + "/res/hello.txt", "hello");
    }
    // The second folder ends in a slash, where a path has an empty file name; its version must
    // still be read as 2.1.
    Server server(
        {.backOffice = {.notice = "今日维护", .updates = {folder / "2.0", folder / "2.1/"}}});
    httplib::Client http("127.0.0.1", server.backOffice().port());
    http.set_url_encode(false);

    const auto servers = engine::readJson(http.Post("/server/serverlist")->body);
    ASSERT_TRUE(servers);
    EXPECT_EQ((*servers)["10002"]["port"].whole(), server.gamePort());
    EXPECT_EQ((*servers)["10002"]["ip"].text(), "127.0.0.1");
    const auto notice =
        engine::readJson(http.Post("/admin/gameManage!getGameNoticeList.do?type=1")->body);
    EXPECT_EQ((*notice)["result"].text(), "今日维护");

    // Each version is told the one that follows it: 1.3.36154 gets 2.0, and 2.0 gets 2.1. The
    // newest is told its own number and has no package, which ends the chain. A zip file begins
    // with PK.
    EXPECT_EQ(http.Get("/upclient/version/1.3.36154/version.txt")->body, "2.0");
    EXPECT_EQ(http.Get("/upclient/version/1.3.36154/res.zip")->body.substr(0, 2), "PK");
    EXPECT_EQ(http.Get("/upclient/version/2.0/version.txt")->body, "2.1");
    EXPECT_EQ(http.Get("/upclient/version/2.1/version.txt")->body, "2.1");
    EXPECT_EQ(http.Get("/upclient/version/2.1/res.zip")->status, 404);

    EXPECT_EQ(http.Post("/admin/liuCunData!loginStepLog.do?step=3&uuid=UnKnow+IMIE")->body, "ok");
    const auto steps = server.backOffice().reports("loginStepLog.do");
    ASSERT_EQ(steps.size(), 1u);
    // In a query a plus stands for a blank, and the report keeps the decoded text.
    EXPECT_EQ(steps[0].find("uuid")->second, "UnKnow IMIE");

    // Two that share a port would answer in turn.
    EXPECT_THROW(Server({.backOffice = {.port = server.backOffice().port()}}), engine::Error);

    server.setMood(Server::Mood::Gone);
    // Here the mood shows as an answer with status 503, not as a closed line as in the game.
    EXPECT_EQ(http.Post("/server/serverlist")->status, 503);
}

TEST(PracticeServerTest, AnUpdateThatNobodyCouldTakeIsRefusedAtTheStart) {
    const TempFolder folder;
    for (const std::string wrong : {"更新二", "my update", "above/2.0", "2.2/src", "2.4"}) {
        folder.write(wrong + "/res/hello.txt", "hello");
    }
    folder.write("2.4/res/hello.txt:Zone.Identifier", "from another system");
    std::filesystem::create_directories(folder / "2.1");
    // In turn: a name beyond ASCII, one with a blank, a folder whose update lies one level deeper,
    // an empty one, one without res at its top, one that does not exist, and one with a colon in a
    // file name. The last has a good file as well, so one bad name is enough.
    for (const char* wrong : {"更新二", "my update", "above", "2.1", "2.2", "2.3", "2.4"}) {
        EXPECT_THROW(Server({.backOffice = {.updates = {folder / wrong}}}), engine::Error) << wrong;
    }
}

}  // namespace practice
