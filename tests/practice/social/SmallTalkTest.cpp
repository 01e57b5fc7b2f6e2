/*
 * Lets the residents talk, befriend and answer while the tests step the clock or speak to them.
 * Private answers are judged by meaning rather than by wording: answerOf fetches what a resident
 * says, and caseOf looks up in the retort table in which case that sentence belongs to the
 * subject. The world and guild channels are judged by who speaks, how often and to whom. Guild
 * membership is changed directly through the shared Guilds, so that one hero can be stranger,
 * member and president in turn.
 */
#include <algorithm>
#include <set>

#include "practice/arena/Ladder.h"
#include "practice/guild/Guilds.h"
#include "practice/residents/Residents.h"
#include "tests/practice/Adventurer.h"
#include "tests/support/Packaged.h"

namespace practice {

namespace {

using When = game::RetortRow::WhenIs;

// Starts each test with small talk switched on and the clock at a fixed noon, so that nothing
// depends on the hour at which the tests run.
class SmallTalkTest : public testing::Test {
protected:
    static Value line(const std::string& words, const Value& to = {}) {
        return Value::table({{"message", words}, {"chat_name", to}});
    }

    /// What the resident answers in private.
    std::string answerOf(Adventurer& who, std::int64_t resident, const std::string& words) {
        // Private chat is addressed by name, while the tests know residents by id.
        const Value name = server.shared<Residents>().nameOf(resident);
        EXPECT_EQ(who.tries(protocolno::CHAT_PRIVATE, line(words, name)), msgno::SUCCESS);
        return who.told(protocolno::CHAT_PRIVATE_PUBLISH)["message"].text();
    }

    /// In which case the tables have somebody say this about that.
    int caseOf(const std::string& about, const std::string& said) const {
        // A row fits if it hears the subject and also has the sentence among its own; the first
        // such row decides. Without one the failure is recorded here, and the value returned below
        // merely lets the test go on. Callers may therefore ignore the result and still have a
        // check.
        for (const game::RetortRow& row : server.tables().TB_retort) {
            if (std::ranges::count(row.heard, about) > 0 && std::ranges::count(row.said, said) > 0)
                return row.when;
        }
        ADD_FAILURE() << "nothing about " << about << ": " << said;
        return When::always;
    }

    Server server{
        {.tables = packagedTables(), .smallTalk = true, .now = game::MkTime(2024, 5, 1, 12, 0, 0)}};
    Guilds& guilds = server.shared<Guilds>();
};

}  // namespace

TEST_F(SmallTalkTest, ResidentsKeepOnePlayerCompany) {
    Client mei(server);
    const std::int64_t id = mei.enterAs("小梅");
    // Both are asked, the absent one first. The agreement heard must come from 1001.
    for (const std::int64_t resident : {Residents::Away, std::int64_t{1001}})
        mei.ask(protocolno::ADD_FRIEND, Value::table({{"target_player_id", resident}}));
    EXPECT_EQ(mei.hear(protocolno::PUSH_ACTION_FRIEND)["p"]["id"].whole(), 1001);

    for (int second = 0; second < 300; ++second) server.step(1);
    EXPECT_TRUE(Residents::has(mei.hear(protocolno::CHAT_WORLD_PUBLISH)["p"]["player_id"].whole()));
    const Value contacts = server.world().players()[id]["contacts"];
    // Five minutes later 1001 is still the one friend and has paid a visit, and somebody else has
    // asked to become a friend.
    EXPECT_EQ(contacts["friends"].size(), 1u);
    EXPECT_TRUE(contacts["visitors"].has(1001));
    EXPECT_GE(contacts["applicants"].size(), 1u);
    EXPECT_FALSE(server.world().players().has(1001)) << "nothing of a resident is saved";
}

TEST_F(SmallTalkTest, TheWorldAndTheGuildHearNothingTwiceInAnHour) {
    Adventurer mei(server, 35);
    guilds.admit(*guilds.find(3), mei.id);
    std::map<int, std::set<std::string>> heard;
    for (int second = 0; second < 3600; ++second) {
        server.step(1);
        if (second % 10 == 0) mei.say(protocolno::COMMON_DO_HEART);
        // Reads the raw messages of the line, since told would look for one channel at a time and
        // both are needed here.
        for (const std::string& body : mei.line().read()) {
            const Value message = engine::unpackMessage(body);
            const int channel = whole(message["m"]);
            if (channel != protocolno::CHAT_WORLD_PUBLISH &&
                channel != protocolno::CHAT_SOCIATY_PUBLISH)
                continue;
            const std::string words = message["p"]["message"].text();
            // The insertion fails for words already heard, which catches a repetition. Each
            // channel has its own set, so a sentence may occur once in the world and once in the
            // guild.
            EXPECT_TRUE(heard[channel].insert(words).second) << words;
        }
    }
    // Without a least number of different lines, silence would pass as well.
    EXPECT_GT(heard[protocolno::CHAT_WORLD_PUBLISH].size(), 20u);
    EXPECT_GT(heard[protocolno::CHAT_SOCIATY_PUBLISH].size(), 8u);
}

TEST_F(SmallTalkTest, WhoCallsForATeamHasASeatForTheHero) {
    Adventurer mei(server, 60);
    for (int second = 0; second < 150; ++second) {
        server.step(1);
        if (second % 10 == 0) mei.say(protocolno::COMMON_DO_HEART);
    }
    const Value call = mei.told(protocolno::CHAT_WORLD_PUBLISH);
    const std::string answer = answerOf(mei, call["player_id"].whole(), "我来");
    // Cuts out three characters from the first digit on: "room 205, come" would give "205". An
    // answer without a digit makes substr throw, which fails the test too.
    const std::string number = answer.substr(answer.find_first_of("0123456789"), 3);
    // The room named in private must be the one from the public call.
    EXPECT_NE(call["message"].text().find(number), std::string::npos) << answer;
    const Value room = mei.ask(protocolno::TEAM_FIND_ROOM, Value::list({Value(number).whole()}));
    ASSERT_EQ(room["r"].whole(), msgno::SUCCESS) << answer;
    // The caller himself holds the first seat of that room.
    EXPECT_EQ(room["p"]["player_info"][1]["name"], call["name"]);

    // Nobody calls her away from it, and no line has a gap where a room would stand.
    int lines = 0;
    for (int second = 0; second < 1500; ++second) {
        server.step(1);
        if (second % 10 == 0) mei.say(protocolno::COMMON_DO_HEART);
        for (const std::string& body : mei.line().read()) {
            const Value message = engine::unpackMessage(body);
            if (message["m"].whole() != protocolno::CHAT_WORLD_PUBLISH) continue;
            EXPECT_EQ(message["p"]["message"].text().find('$'), std::string::npos);
            ++lines;
        }
    }
    // Shows that there were lines to look at; with none, the search for a gap would prove nothing.
    EXPECT_GT(lines, 5);
}

TEST_F(SmallTalkTest, NobodyCallsForATeamInAPlayersName) {
    Adventurer mei(server, 60);
    Adventurer qing(server, 61);
    // Her room is open like those the residents call for, so a call with her id would be possible.
    // A read that finds no message counts as well, since it doesn't give her id.
    mei.ask(protocolno::TEAM_CREATE, Value::list({35, 1}));
    for (int time = 0; time < 100; ++time)
        EXPECT_NE(qing.told(protocolno::CHAT_WORLD_PUBLISH)["player_id"].whole(), mei.id);
}

TEST_F(SmallTalkTest, WhoHasJustSpokenToTheWorldIsAskedThereOnce) {
    Adventurer mei(server, 20);
    Value remark;
    while (!remark.isTable()) remark = mei.told(protocolno::CHAT_WORLD_PUBLISH);
    // Gives who answers; nothing when nobody does.
    const auto ask = [&] {
        mei.say(protocolno::CHAT_WORLD, line("后来"));
        // Her own words come back to her first and have to be taken off the line before the
        // answer.
        EXPECT_EQ(mei.told(protocolno::CHAT_WORLD_PUBLISH)["name"], mei.name());
        return mei.told(protocolno::CHAT_WORLD_PUBLISH)["name"];
    };
    // The speaker answers one question. The second, sent right after, gets nothing.
    EXPECT_EQ(ask(), remark["name"]);
    EXPECT_TRUE(ask().isNothing());
}

TEST_F(SmallTalkTest, AnAnswerFitsWhoSpeaks) {
    Adventurer mei(server, 60);
    const Guild& guild = *guilds.find(1);
    const std::int64_t president = guild.president();
    const std::int64_t mate = std::next(guild.members.begin())->first;
    const std::int64_t stranger = guilds.find(2)->president();
    const auto aboutGuilds = [&](std::int64_t resident) {
        // The same word is sent every time, so a different case can come from nothing but the
        // relation between the two.
        return caseOf("公会", answerOf(mei, resident, "公会"));
    };
    // Before she has a guild, its president speaks as a member to an outsider. Once she is
    // admitted, he answers as her president, the other member as her mate and the head of guild 2
    // as a foreigner. When she is made president, the same mate answers as her follower.
    EXPECT_EQ(aboutGuilds(president), When::member);
    guilds.admit(guild, mei.id);
    EXPECT_EQ(aboutGuilds(president), When::president);
    EXPECT_EQ(aboutGuilds(mate), When::mate);
    EXPECT_EQ(aboutGuilds(stranger), When::foreign);
    guilds.appoint(guild, mei.id, game::President);
    EXPECT_EQ(aboutGuilds(mate), When::follower);

    // A new hero of this level already has friends among the residents; the first in the list will
    // do.
    const std::int64_t friendOfHers =
        mei.record()["contacts"]["friends"].entries().begin()->first.whole();
    EXPECT_EQ(caseOf("好友", answerOf(mei, friendOfHers, "加个好友吧")), When::friend_);
    EXPECT_EQ(caseOf("好友", answerOf(mei, stranger, "加个好友吧")), When::always);
}

TEST_F(SmallTalkTest, AllWhomTheHeroKnowsGreetHimOneAfterTheOther) {
    Adventurer mei(server, 60);
    const std::int64_t rival = guilds.find(2)->president();
    // A duel is what makes the rival known to her, as he comes from neither of the lists below.
    // The Role is made for the resident's id to note it.
    Role challenger(server, rival);
    noteDuel(challenger, mei.id, true);
    std::vector<std::int64_t> known = {rival};
    for (const char* const list : {"friends", "applicants"}) {
        for (const auto& [id, number] : mei.record()["contacts"][list].entries())
            if (id.whole() != Residents::Away) known.push_back(id.whole());
    }
    // Makes sure that the lists have brought enough people for the round below.
    EXPECT_GT(known.size(), 8u);
    for (const std::int64_t one : known)
        EXPECT_EQ(caseOf("在吗", answerOf(mei, one, "在吗")), When::known);
}

TEST_F(SmallTalkTest, AnAnswerIsAboutWhatMattersInALine) {
    Adventurer mei(server, 60);
    const std::int64_t resident = guilds.find(1)->president();
    // What she says, and the subject the answer has to take up. Several lines hold two subjects:
    // "副本过不去" must be answered for "过不去". The order of words doesn't decide, as thanks and the
    // wish for a friend stand both ways round and "好友" is wanted both times.
    const std::pair<const char*, const char*> lines[] = {{"刚才谢谢你带我", "谢谢你"},
                                                         {"加个好友吧，谢谢", "好友"},
                                                         {"副本过不去", "过不去"},
                                                         {"首领打不过", "首领"},
                                                         {"坐骑怎么玩", "坐骑"},
                                                         {"技能怎么升级", "技能"},
                                                         {"你好，石伯在哪", "石伯"},
                                                         {"谢谢你，加个好友吧", "好友"},
                                                         {"大家好，我是新人", "大家好"},
                                                         {"先下线了，明天再组队", "下线"},
                                                         {"客栈在哪", "在哪"}};
    // The case is of no interest; caseOf itself reports an answer that doesn't belong to the
    // subject.
    for (const auto& [line, subject] : lines) caseOf(subject, answerOf(mei, resident, line));
}

TEST_F(SmallTalkTest, AMateAnswersInTheGuildWhenNobodyElsePlaysOrHeHasSpoken) {
    Adventurer mei(server, 40);
    Adventurer qing(server, 41);
    // Gives who answers; 0 for nobody.
    const auto greet = [&] {
        mei.say(protocolno::CHAT_SOCIATY, line("大家好"));
        Value heard = mei.told(protocolno::CHAT_SOCIATY_PUBLISH);
        // Older guild lines may still wait. They are skipped until her own greeting returns, so
        // that the next line is an answer to it.
        while (heard.isTable() && heard["name"] != mei.name())
            heard = mei.told(protocolno::CHAT_SOCIATY_PUBLISH);
        EXPECT_EQ(heard["message"].text(), "大家好");
        return mei.told(protocolno::CHAT_SOCIATY_PUBLISH)["player_id"].whole();
    };
    const Guild& own = guilds.found("两人会", mei.id);
    EXPECT_EQ(greet(), 0) << "nobody answers himself";
    guilds.admit(own, qing.id);
    EXPECT_EQ(greet(), 0);
    // A resident is now in the guild, but he keeps quiet because two players are there and he
    // hasn't spoken yet.
    guilds.admit(own, 1009);
    EXPECT_EQ(greet(), 0);
    // Waits until he says something of his own accord. From then on he answers even with both
    // players present.
    while (mei.told(protocolno::CHAT_SOCIATY_PUBLISH)["player_id"].whole() != 1009) {
        for (Adventurer* const player : {&mei, &qing}) player->ask(protocolno::COMMON_DO_HEART);
    }
    EXPECT_EQ(greet(), 1009);
    // With qing gone, mei is the one player left, and he still answers.
    guilds.release(qing.id);
    EXPECT_EQ(greet(), 1009);
}

TEST_F(SmallTalkTest, AGuildsLineStaysInTheGuild) {
    Client mei(server), qing(server);
    // The guild is written straight into her record; qing stays without one.
    server.world().player(mei.enterAs("小梅")).set("guild", Value::table({{"id", 7}}));
    qing.enterAs("阿青");
    mei.say(protocolno::CHAT_SOCIATY, Value::table({{"message", "开会"}}));
    EXPECT_EQ(mei.hear(protocolno::CHAT_SOCIATY_PUBLISH)["p"]["message"].text(), "开会");
    EXPECT_TRUE(qing.hear(protocolno::CHAT_SOCIATY_PUBLISH).isNothing());
    qing.say(protocolno::CHAT_SOCIATY, Value::table({{"message", "有人吗"}}));
    EXPECT_TRUE(qing.hear(protocolno::CHAT_SOCIATY_PUBLISH).isNothing()) << "she has no guild";
}

TEST_F(SmallTalkTest, AnAnswerToWhoHasGoneHarmsNobody) {
    {
        Adventurer mei(server, 20);
        const Value name = server.shared<Residents>().nameOf(1009);
        // Leaves an answer outstanding. She loses her line at the end of this block, before the
        // time passes in which it would come.
        EXPECT_EQ(mei.tries(protocolno::CHAT_PRIVATE, line("在吗", name)), msgno::SUCCESS);
    }
    pass(server, 5);
    EXPECT_EQ(server.clients(), 0u);
}

TEST_F(SmallTalkTest, WhoWasRefusedDoesNotAskAgain) {
    Adventurer mei(server, 20);
    std::set<std::int64_t> asked;
    // Starts from an empty list, so that the strangers counted are those who come during the test.
    mei.record().at("contacts").set("applicants", {});
    for (int call = 0; call < 60; ++call) {
        server.step(150);
        // The list is refused as a whole at the end of each round. Whoever stands in it later has
        // therefore asked anew, and an id already in the set means that he was refused before.
        for (const auto& [stranger, _] : mei.record()["contacts"]["applicants"].entries())
            EXPECT_TRUE(asked.insert(stranger.whole()).second) << stranger.text();
        mei.ask(protocolno::BATCH_ASKING_ACTION_FRIEND, Value::table({{"action", 0}}));
    }
    // Guards against a run in which hardly anybody asks.
    EXPECT_GT(asked.size(), 5u);
}

}  // namespace practice
