/*
 * Takes guilds through their life on a running server, from founding, applying and ranks to the
 * store and the weekly contest. Most cases send messages as a player and check both the answer and
 * what the others are told; some reach into the shared Guilds or Contest to set up a state that
 * would take long to play. ServedGuildTest starts on a Friday morning, and setTime moves the clock
 * into the stages of the contest. There the order matters: found a guild, sign up, march, then
 * fell guardians.
 */
#include <gtest/gtest.h>

#include "practice/guild/Contest.h"
#include "practice/guild/GuildFight.h"
#include "practice/residents/Residents.h"
#include "src/tables/ContestTimes.h"
#include "tests/practice/Adventurer.h"
#include "tests/support/Packaged.h"

namespace practice {

using namespace protocolno;

namespace {

Value just(const char* key, const Value& value) {
    return Value::table({{key, value}});
}

Value ranked(std::int64_t member, int power) {
    return Value::table({{"guild_member_id", member}, {"power", power}});
}

// The reply carries the new guild's id, which the founder needs for others to apply.
std::int64_t foundAs(Adventurer& founder, const char* name = "问剑阁") {
    return founder.ask(GUILD_CREATE, just("guild_name", name))["p"]["guild_id"].whole();
}

// Asks the server each time, so it shows the rank as it is now.
int rankOf(Adventurer& hero) {
    return whole(hero.ask(GUILD_SHOW_POWER)["p"]["power"]);
}

// With contestMinutes left at 0 the contest follows the calendar. Any other number here makes it
// go round in short stages, whatever the weekday.
Settings on(const char* time, int contestMinutes = 0) {
    return {.tables = packagedTables(),
            .now = Calendar::timeOf(time),
            .contestMinutes = contestMinutes};
}

class ServedGuildTest : public testing::Test {
protected:
    // The hero must hold an office in this guild. The second in between lets the application reach
    // it, because say does not wait for an answer, and nobody can be admitted who has not applied.
    void join(Adventurer& newcomer, std::int64_t guild) {
        newcomer.say(GUILD_APPLY_GUILD, just("guild_id", guild));
        pass(server, 1);
        ASSERT_EQ(hero.tries(GUILD_APPLY_TO_GUILD, just("targe_id", newcomer.id)),
                  msgno::GUILD_APPLY_TO_GUILD_SUCCESS);
    }

    int status() { return whole(hero.ask(GUILD_BLOOD_GET_INFO)["p"]["status"]); }
    void setTime(const char* time) { server.setTime(*Calendar::timeOf(time)); }

    /// A minute before the preparation, which then begins.
    void signUp() {
        // Signing up has to happen while the lists are open, so the clock stops a minute short of
        // 19:10. The hero must already have a guild.
        setTime("2024-05-03 19:09:00");
        hero.ask(GUILD_BLOOD_SIGN_UP);
        setTime("2024-05-03 19:10:00");
    }
    /// From a preparation to the first guardian's map.
    void march() {
        hero.say(GUILD_BLOOD_READY_BATTLE);
        ASSERT_EQ(hero.arrive(), Gathering);
        // The first guardian's map stays closed during the wait in the gathering place; the 122
        // seconds carry the fight past it.
        EXPECT_NE(hero.triesMap(Gathering + 1), msgno::SUCCESS);
        pass(server, 122);
    }
    static void fell(Adventurer& striker, int guardians) {
        // The maps follow one another by id, and each opens when the one before is cleared. With 3
        // guardians these are 18029036 to 18029038.
        for (int map = Gathering + 1; map <= Gathering + guardians; ++map) {
            ASSERT_EQ(striker.triesMap(map), msgno::SUCCESS);
            striker.arrive();
            striker.clearMap();
        }
    }
    void fell(int guardians) { fell(hero, guardians); }

    static constexpr int Gathering = 18029035;
    /// On a Friday.
    Server server{on("2024-05-03 11:00:00")};
    Adventurer hero{server, 30};
};

}  // namespace

TEST_F(ServedGuildTest, TwoPlayersFoundJoinRankAndPart) {
    Adventurer other(server, 20);
    const std::int64_t money = hero.has("money");
    // Among these are the empty name, one of eight characters, one with a line break and one whose
    // single byte is no valid UTF-8.
    for (const char* name : {"", "听雨楼", "一二三四五六七八", "a\nb", "\xff"}) {
        EXPECT_EQ(hero.tries(GUILD_CREATE, just("guild_name", name)),
                  msgno::GUILD_GUILD_NAME_ERROR);
    }
    const std::int64_t guild = foundAs(hero);
    EXPECT_EQ(hero.has("money"), money - 50000);
    // The other has not applied yet, so even the president cannot take him in.
    EXPECT_EQ(hero.tries(GUILD_APPLY_TO_GUILD, just("targe_id", other.id)), msgno::FAILED);
    join(other, guild);
    EXPECT_EQ(other.told(GUILD_SEND_POWER_CHANGE)["guild_name"].text(), "问剑阁");
    EXPECT_EQ(other.told(MAIL_SEND_TO_PLAYER)["mail"]["words"].text(),
              "从今往后，你就是问剑阁的人了。");
    hero.say(CHAT_SOCIATY, just("message", "欢迎"));
    // The notice of his joining was sent before the greeting, and the two are heard in that order.
    EXPECT_EQ(other.told(CHAT_SOCIATY_PUBLISH)["message"].text(),
              other.name().text() + "加入了公会");
    EXPECT_EQ(other.told(CHAT_SOCIATY_PUBLISH)["message"].text(), "欢迎");

    // The same body goes with each message, whether it fits or not: the missing right is answered
    // before anything else is looked at.
    for (const int message : {GUILD_UP_POWER, GUILD_DELETE_MEMBER, GUILD_DISSOLVE,
                              GUILD_SHOW_APPLY_LIST, GUILD_APPLY_TO_GUILD, GUILD_EMPTY_APPLY_LIST,
                              GUILD_WRITE_ANNOUNCEMENET, GUILD_BLOOD_SIGN_UP}) {
        EXPECT_EQ(other.tries(message, ranked(other.id, game::President)), msgno::GUILD_NO_RIGHT)
            << protocolno::nameOf(message);
    }
    // While there is another member, the president can neither walk out nor dissolve the guild,
    // nor give himself another rank.
    EXPECT_EQ(hero.tries(GUILD_EXIT_MEMBER), msgno::FAILED);
    EXPECT_EQ(hero.tries(GUILD_DISSOLVE), msgno::FAILED);
    EXPECT_EQ(hero.tries(GUILD_UP_POWER, ranked(hero.id, 3)), msgno::FAILED);

    // Handing over the first rank takes it from the hero, who drops to 4. From then on the other
    // can send him away.
    hero.ask(GUILD_UP_POWER, ranked(other.id, 1));
    EXPECT_EQ(rankOf(hero), 4);
    EXPECT_EQ(other.told(GUILD_SEND_POWER_CHANGE)["power"].whole(), 1);
    other.ask(GUILD_DELETE_MEMBER, just("targe_id", hero.id));
    EXPECT_FALSE(hero.hear(QUEST_LEAVE_GUILD).isNothing());
    // Compared with a Value, so that a missing power does not pass for 0.
    EXPECT_EQ(hero.told(GUILD_SEND_POWER_CHANGE)["power"], Value(0));
    EXPECT_EQ(hero.has("guildID"), 0);
    EXPECT_EQ(other.tries(GUILD_DISSOLVE), msgno::SUCCESS);
    EXPECT_EQ(hero.ask(GUILD_SHOW_NUM)["p"]["num"].whole(), 8);
    // A new Guilds reads the world afresh, so a guild that was dropped from memory but not from
    // the record would show up as a ninth.
    EXPECT_EQ(Guilds(server).all().size(), 8u) << "nor does it come back";
}

TEST_F(ServedGuildTest, WhoeverFoundsOnePaysOnceAndWhoeverCannotKeepsAll) {
    // Founding costs both money and a token, so the two are compared together before and after.
    const auto purse = [&] { return std::pair(hero.has("money"), hero.carries(game::GuildToken)); };
    const auto isRefusedWith = [&](int code) {
        const auto before = purse();
        EXPECT_EQ(hero.tries(GUILD_CREATE, just("guild_name", "问剑阁")), code);
        EXPECT_EQ(purse(), before);
    };
    const Value bag = hero.record()["bag"];
    hero.record().set("bag", {});
    isRefusedWith(msgno::SKILL_NOT_ITEM);
    hero.record().set("bag", bag);
    // One coin short, now that the token is back in the bag.
    hero.hold("money", game::GuildFoundingPrice - 1);
    isRefusedWith(msgno::SCENE_NOT_MONEY);

    // Twice the price leaves enough money for another founding, so the refusal after it is owed to
    // the guild he has and not to his purse.
    hero.hold("money", 2 * game::GuildFoundingPrice);
    const int tokens = hero.carries(game::GuildToken);
    foundAs(hero);
    EXPECT_EQ(purse(), std::pair(game::GuildFoundingPrice, tokens - 1));
    isRefusedWith(msgno::GUILD_ALREADY_IN);
    // One level below the one required.
    Adventurer novice(server, game::GuildFoundingLevel - 1);
    EXPECT_EQ(novice.tries(GUILD_CREATE, just("guild_name", "藏锋阁")), msgno::SCENE_NOT_LEV);
}

TEST_F(ServedGuildTest, StrangersGiveNothingAndCannotBeSentAway) {
    foundAs(hero);
    Adventurer stranger(server, 31);
    const std::int64_t money = stranger.has("money");
    const int tokens = stranger.carries(game::GuildToken);
    EXPECT_EQ(stranger.tries(GUILD_CON_MONEY, just("money", 10000)), msgno::GUILD_NOT_FOUND);
    EXPECT_EQ(stranger.tries(GUILD_CON_ITEM, just("item_id", game::GuildToken)),
              msgno::GUILD_NOT_FOUND);
    EXPECT_EQ(stranger.has("money"), money);
    EXPECT_EQ(stranger.carries(game::GuildToken), tokens);

    // Now both are presidents, and the hero's rank gives him no say over a member of another
    // guild.
    foundAs(stranger, "听风阁");
    EXPECT_EQ(hero.tries(GUILD_DELETE_MEMBER, just("targe_id", stranger.id)), msgno::FAILED);
    EXPECT_EQ(rankOf(stranger), game::President);
}

TEST_F(ServedGuildTest, IsKeptInTheWorldAndOutlivesItsPresident) {
    Adventurer other(server, 20);
    const std::int64_t guild = foundAs(hero);
    join(other, guild);
    other.ask(GUILD_CON_MONEY, just("money", 10000));
    hero.ask(GUILD_WRITE_ANNOUNCEMENET, just("announcement", "今晚喝茶"));
    Adventurer applicant(server, 21);
    applicant.say(GUILD_APPLY_GUILD, just("guild_id", guild));
    pass(server, 1);
    Guilds& guilds = server.shared<Guilds>();
    // Guild 1 is one of the residents' own, and a resident is needed who can be moved over to the
    // hero's.
    const std::int64_t resident = guilds.find(1)->members.rbegin()->first;
    guilds.release(resident);
    guilds.admit(*guilds.find(guild), resident);
    // The resident is made an elder and so stands above the other player, who has no office. When
    // the president leaves, the player follows him nevertheless.
    guilds.appoint(*guilds.find(guild), resident, game::Elder);
    guilds.release(hero.id);

    // Built from the world's record alone, so whatever the changes above failed to write down is
    // missing here.
    const Guilds readAgain(server);
    ASSERT_NE(readAgain.find(guild), nullptr);
    EXPECT_EQ(readAgain.find(guild)->president(), other.id);
    // 10000 money count as 100 of contribution, while the bank receives the full sum.
    EXPECT_EQ(readAgain.find(guild)->members.at(other.id).contribution, 100);
    EXPECT_EQ(readAgain.find(guild)->bank, 10000);
    EXPECT_EQ(readAgain.find(guild)->announcedOn, "2024/5/3");
    EXPECT_TRUE(readAgain.find(guild)->applicants.contains(applicant.id));
    EXPECT_FALSE(readAgain.find(1)->members.contains(resident)) << "he has left it";
}

TEST_F(ServedGuildTest, ADeletedHeroHoldsNoPlaceInItAndAsksForNone) {
    const std::int64_t guild = foundAs(hero);
    auto member = std::make_unique<Adventurer>(server, 20);
    auto applicant = std::make_unique<Adventurer>(server, 21);
    join(*member, guild);
    applicant->say(GUILD_APPLY_GUILD, just("guild_id", guild));
    pass(server, 1);
    // The reference is kept over both deletions, which works as long as the guild itself stays;
    // its president is not touched.
    const Guild& kept = *server.shared<Guilds>().find(guild);
    const auto hasOrAwaits = [&](std::int64_t id) {
        return kept.members.contains(id) || kept.applicants.contains(id);
    };
    for (auto* const one : {&member, &applicant}) {
        // Account and id are copied first, because the player object is gone after the reset. That
        // reset is the unique_ptr's own and ends his connection before the owner logs in to delete
        // him.
        const std::string account = (*one)->record()["account"].text();
        const std::int64_t id = (*one)->id;
        EXPECT_TRUE(hasOrAwaits(id));
        one->reset();
        Client owner(server);
        owner.logIn(account);
        EXPECT_EQ(owner.ask(ACCOUNT_ROLES_DEL, just("playerid", id))["r"].whole(), msgno::SUCCESS);
        EXPECT_FALSE(hasOrAwaits(id));
    }
}

TEST_F(ServedGuildTest, ResidentsAdmitAndPromote) {
    // The last one is full.
    for (const int guild : {2, 3, 8}) hero.say(GUILD_APPLY_GUILD, just("guild_id", guild));
    pass(server, 1);
    EXPECT_TRUE(server.shared<Guilds>().find(8)->applicants.empty());
    pass(server, 10);
    // The residents of guild 2 have taken him in, and his application to guild 3 is withdrawn with
    // that.
    EXPECT_EQ(hero.has("guildID"), 2);
    EXPECT_TRUE(server.shared<Guilds>().find(3)->applicants.empty());
    EXPECT_EQ(hero.tries(GUILD_CON_MONEY, just("money", -5)), msgno::FAILED);
    // At 100 money for a point this is a contribution of 1000, enough for the residents to raise
    // him to rank 3 within moments.
    hero.ask(GUILD_CON_MONEY, just("money", 100000));
    pass(server, 2);
    EXPECT_EQ(rankOf(hero), 3);
    // Whoever else leaves, the president stays.
    Guilds& guilds = server.shared<Guilds>();
    guilds.release(std::next(guilds.find(2)->members.rbegin())->first);
    EXPECT_EQ(rankOf(hero), 3);
}

TEST_F(ServedGuildTest, NobodyIsAdmittedTwiceOrWhereItHasFilledUpSince) {
    Adventurer other(server, 20);
    const std::int64_t own = foundAs(hero);
    Guilds& guilds = server.shared<Guilds>();
    // He applies to both while they have room. Each is filled up only afterwards, so the limit has
    // to be checked again on admission.
    for (const std::int64_t guild : {own, std::int64_t{2}}) {
        other.say(GUILD_APPLY_GUILD, just("guild_id", guild));
        pass(server, 1);
        guilds.change(*guilds.find(guild), [](Guild& full) {
            // try_emplace leaves those who are members already as they are.
            for (const std::int64_t id : Residents::all()) full.members.try_emplace(id);
        });
    }
    // Long enough for the residents of guild 2 to deal with the application; they must not let him
    // in, either.
    pass(server, 10);
    const Value whom = just("targe_id", other.id);
    EXPECT_EQ(hero.tries(GUILD_APPLY_TO_GUILD, whom), msgno::GUILD_FULL);
    EXPECT_EQ(rankOf(other), game::NoGuild);
    // Admitted directly, past the usual way. The hero's guild is still full, yet the answer
    // changes, so having a guild is checked before the room in it.
    guilds.admit(*guilds.find(3), other.id);
    EXPECT_EQ(hero.tries(GUILD_APPLY_TO_GUILD, whom), msgno::GUILD_ALREADY_IN);
}

TEST_F(ServedGuildTest, TheStoreKeepsItsLimitsAndItsSeatsWhileTheGuildRises) {
    foundAs(hero);
    const auto buy = [&](int seat, int count) {
        return hero.tries(GUILD_BUY_SHOP, Value::table({{"seat_id", seat}, {"num", count}}));
    };
    // He has contributed nothing yet, so he has nothing to pay with.
    EXPECT_EQ(buy(1, 1), msgno::GUILD_CON_NO_MORE_ERROR);
    const Value before = hero.ask(GUILD_SHOW_SHOP)["p"]["shop"];
    for (int gift = 0; gift < 10; ++gift)
        hero.ask(GUILD_CON_ITEM, just("item_id", game::GuildToken));
    EXPECT_EQ(hero.carries(game::GuildToken), 0);
    const Value store = hero.ask(GUILD_SHOW_SHOP)["p"];
    const Value after = store["shop"];
    EXPECT_GT(after.length(), before.length());
    // The risen guild offers more goods, but those from before keep their seats, so a seat number
    // the client already knows still buys the same thing.
    for (const auto& [seat, goods] : before.entries()) EXPECT_EQ(after[seat], goods);

    EXPECT_EQ(buy(99, 1), msgno::GUILD_BUY_SHOP_ERROR);
    EXPECT_EQ(buy(1, -1), msgno::GUILD_BUY_SHOP_ERROR);
    const Value bag = hero.record()["bag"];
    hero.fillBag();
    // A purchase that is otherwise allowed, so the full bag is the sole reason to refuse it.
    EXPECT_EQ(buy(1, 10), msgno::BAG_FULL);
    EXPECT_EQ(hero.tries(GUILD_CON_ITEM, just("item_id", game::GuildToken)), msgno::BAG_NOT_ITEM);
    EXPECT_EQ(hero.ask(GUILD_SHOW_SHOP)["p"], store) << "he has neither paid nor given";
    hero.record().set("bag", bag);
    const int goods = whole(after[1]["item_id"]);
    const int owned = hero.carries(goods);
    EXPECT_EQ(buy(1, 10), msgno::GUILD_BUY_SHOP_SUCCESS);
    EXPECT_EQ(hero.carries(goods), owned + 10);
    // The ten just bought are the limit of this seat for the day.
    EXPECT_EQ(buy(1, 1), msgno::GUILD_SHOP_LIMT_ERROR);
    // Just past midnight; the second after it lets the server take note of the new day.
    setTime("2024-05-04 00:00:01");
    pass(server, 1);
    EXPECT_EQ(buy(1, 1), msgno::GUILD_BUY_SHOP_SUCCESS);
}

TEST_F(ServedGuildTest, AContestIsWonStageByStageAndItsTaxPaidOnce) {
    foundAs(hero);
    EXPECT_EQ(status(), game::SOCIATY_IN_TIME_START);
    // Signing up is refused at 11:00 and possible from 12:00.
    EXPECT_EQ(hero.tries(GUILD_BLOOD_SIGN_UP), msgno::GUILD_BLOOD_CLOSED);
    setTime("2024-05-03 12:00:00");
    EXPECT_EQ(hero.ask(GUILD_BLOOD_SHOW_LIST)["p"]["list"].length(), 7u);
    EXPECT_EQ(hero.tries(GUILD_BLOOD_SIGN_UP), msgno::SUCCESS);

    std::string calls;
    // Three stages, half an hour apart, take eight guilds to four, two and one.
    for (const char* time : {"2024-05-03 19:10:00", "2024-05-03 19:40:00", "2024-05-03 20:10:00"}) {
        setTime(time);
        march();
        fell(4);
        EXPECT_GE(hero.told(COMMON_ECTYPE_RESULT)["money"].whole(), 100000);
        hero.goBack();
        // Gives the server time to announce the next stage before the messages are gathered.
        pass(server, 7);
        // Reads on until no announcement is left, so that calls holds those of the evening up to
        // here.
        for (Value heard; (heard = hero.told(CHAT_SYSTEM_PUBLISH)).isTable();)
            calls += heard["message"].text();
    }
    for (const char* call : {"下一轮19:40入场", "下一轮20:10入场"})
        EXPECT_NE(calls.find(call), std::string::npos);
    // The third stage is the last, so none is called for 20:40.
    EXPECT_EQ(calls.find("下一轮20:40"), std::string::npos);
    // The tax is not to be had on the evening of the victory, but on the next day, and then once.
    EXPECT_EQ(hero.tries(GUILD_GET_TAX), msgno::GUILD_NO_TAX);
    setTime("2024-05-04 09:00:00");
    // Stages 1 to 3 hold the pairs, and 4 holds the winner. Pairs and places count from 1 as well.
    const Value winner = hero.ask(GUILD_BLOOD_FIGHT_TEAM)["p"][4][1][1];
    EXPECT_EQ(winner, Value::table({{"team_label", "H"}, {"guild_name", "问剑阁"}}));
    EXPECT_EQ(hero.tries(GUILD_GET_TAX), msgno::SUCCESS);
    EXPECT_EQ(hero.tries(GUILD_GET_TAX), msgno::GUILD_NO_TAX);
    // On Monday the old bracket is cleared away.
    setTime("2024-05-06 00:00:00");
    EXPECT_EQ(hero.ask(GUILD_BLOOD_FIGHT_TEAM)["p"].size(), 0u);
}

TEST_F(ServedGuildTest, WhoTakesLessThanTheRivalIsOutAndConsoled) {
    foundAs(hero);
    signUp();
    march();
    fell(1);
    // With the 122 seconds of march this makes 1802, just past the half hour that a stage lasts.
    server.step(28 * 60);
    EXPECT_FALSE(hero.hear(COMMON_SCENE_FAIL_UI).isNothing());
    // The loser's money comes by letter.
    EXPECT_EQ(hero.told(MAIL_SEND_TO_PLAYER)["mail"]["money"].whole(), 40000);
    hero.goBack();
    EXPECT_EQ(status(), game::SOCIATY_IN_SECOND_READY_BATTLE);
    hero.say(GUILD_BLOOD_READY_BATTLE);
    // The second stage is getting ready, but his guild is out, so he is not let into a fight.
    EXPECT_TRUE(hero.hear(COMMON_ENTER_GAME).isNothing());
}

TEST_F(ServedGuildTest, WhoHasTakenMoreThanTheRivalWhenTheTimeIsUpWinsWithoutALetter) {
    foundAs(hero);
    signUp();
    march();
    // Three of four guardians: the fight is not finished, and the time has to decide it.
    fell(3);
    server.step(28 * 60);
    EXPECT_FALSE(hero.hear(COMMON_ECTYPE_RESULT).isNothing());
    EXPECT_TRUE(hero.hear(MAIL_SEND_TO_PLAYER).isNothing()) << "he has had it on the spot";
}

TEST_F(ServedGuildTest, WhoHasStruckIsRewardedWhereverHeIsAtTheEnd) {
    Adventurer atHome(server, 31);
    Adventurer expelled(server, 32);
    auto offline = std::make_unique<Adventurer>(server, 33);
    // The order matters: they strike in it with 1000, 999 and 998, so their places in the ranking,
    // second to fourth behind the hero, are certain.
    const std::vector<Adventurer*> mates = {&atHome, offline.get(), &expelled};
    const std::int64_t guild = foundAs(hero);
    for (Adventurer* const mate : mates) join(*mate, guild);
    signUp();
    for (Adventurer* const mate : mates) {
        mate->say(GUILD_BLOOD_READY_BATTLE);
        mate->arrive();
    }
    march();
    // The hero's step takes the mates along; they just have to arrive.
    ASSERT_EQ(hero.triesMap(Gathering + 1), msgno::SUCCESS);
    double blow = 1000;
    for (Adventurer* const mate : mates) {
        mate->arrive();
        mate->strike(mate->wave()[1][1], blow--);
    }
    atHome.goBack();
    const std::int64_t offlineId = offline->id;
    offline.reset();
    // He loses the guild but not his place in the fight, so he can still arrive on the maps that
    // follow.
    server.shared<Guilds>().release(expelled.id);
    hero.arrive();
    hero.clearMap();
    for (int map = Gathering + 2; map <= Gathering + 4; ++map) {
        ASSERT_EQ(hero.triesMap(map), msgno::SUCCESS);
        hero.arrive();
        expelled.arrive();
        hero.clearMap();
    }

    const game::GuildRound& round = contestRules(server.tables()).rounds[0];
    // Places in the tables count from 0, so the second in damage has index 1.
    EXPECT_EQ(atHome.told(MAIL_SEND_TO_PLAYER)["mail"]["money"].whole(), round.win[1].money);
    const Value letters = server.world().player(offlineId)["mail"];
    // He is offline, so his letter is looked up in the world's record, where the newest stands
    // last.
    EXPECT_EQ(std::prev(letters.entries().end())->second["money"].whole(), round.win[2].money);
    // The fourth place is still his, but being out of the guild he is paid from the losers' table
    // although the guild has won.
    EXPECT_EQ(expelled.told(MAIL_SEND_TO_PLAYER)["mail"]["money"].whole(), round.lose[3].money);
}

TEST_F(ServedGuildTest, ResidentsOfTheGuildComeAlongAndLeaveTheDecisionToMembers) {
    server.shared<Guilds>().admit(*server.shared<Guilds>().find(1), hero.id);
    setTime("2024-05-03 19:09:00");
    ASSERT_EQ(hero.tries(GUILD_BLOOD_SIGN_UP), msgno::SUCCESS);
    setTime("2024-05-03 19:10:00");
    hero.say(GUILD_BLOOD_READY_BATTLE);
    hero.arrive();
    EXPECT_GT(hero.company(), 1u);
    pass(server, 122);
    ASSERT_EQ(hero.triesMap(Gathering + 1), msgno::SUCCESS);
    hero.arrive();
    EXPECT_GT(hero.company(), 1u);
    const Value guardian = hero.wave()[1];
    EXPECT_EQ(server.tables().TB_monster.find(whole(guardian[2]))->mosterLevel, 30);
    pass(server, 30);
    // The hero has not struck yet, so this damage is the residents' doing.
    EXPECT_GT(hero.told(GUILD_UPDATE_BLOOD)["total_hurt"].number(), 0);
    // A blow of 1 does little more than have the guardian's hit points told. Over a quarter is
    // left after half a minute, so the residents alone do not settle the fight.
    hero.strike(guardian[1], 1);
    EXPECT_GT(hero.told(COMMON_MONSTER_HP)[1][2].number(), guardian[3].number() / 4);
}

TEST_F(ServedGuildTest, EightFightEachOnceAndOneThatIsDissolvedLoses) {
    Guilds& guilds = server.shared<Guilds>();
    setTime("2024-05-03 12:00:00");
    // They belong to no other.
    const auto founderOf = [](int number) { return Residents::all()[10 * number + 8]; };
    for (int number = 0; number < 9; ++number) {
        // The founders are residents 8, 18, 28 and so on up to 88, ten apart.
        const Guild& guild = guilds.found("帮" + std::to_string(number), founderOf(number));
        const int answer = number < 8 ? msgno::SUCCESS : msgno::GUILD_BLOOD_FULL;
        // Signing up twice takes no second place and gets the same answer again, for the eight as
        // well as for the ninth, who finds it full.
        for (int time = 0; time < 2; ++time) EXPECT_EQ(Contest::of(server).signUp(guild), answer);
    }
    setTime("2024-05-03 19:10:00");
    const auto nameAt = [&](int stage, int pair, int place) {
        return Contest::of(server).bracket()[stage][pair][place]["guild_name"].text();
    };
    EXPECT_EQ(nameAt(1, 1, 1), "帮0");
    // Pairs are filled in the order of signing up: number 7 is at 7 / 2 + 1 = 4 and place 7 % 2 +
    // 1 = 2.
    EXPECT_EQ(nameAt(1, 4, 2), "帮7");
    // Its founder was its one member, so the guild is dissolved by this, and its rival goes on
    // without a fight.
    guilds.release(founderOf(0));
    setTime("2024-05-03 19:40:00");
    EXPECT_EQ(nameAt(2, 1, 1), "帮1");

    // Where nobody signs up, residents are by themselves.
    setTime("2024-05-10 19:10:00");
    // The next Friday, with even the last place of the last pair taken.
    EXPECT_NE(nameAt(1, 4, 2), "");
}

/// A fight lasts up to a second longer than its stage.
TEST_F(ServedGuildTest, ABlowAfterAStageNoLongerDecidesIt) {
    const std::int64_t guild = foundAs(hero);
    setTime("2024-05-03 19:09:00");
    hero.ask(GUILD_BLOOD_SIGN_UP);
    setTime("2024-05-03 19:40:00");
    // At 19:40 the first stage is decided, so the guardian noted now must not put the guild ahead
    // in it.
    Contest::of(server).noteScore(1, guild, 1);
    EXPECT_FALSE(Contest::of(server).isAhead(1, guild));
}

TEST_F(ServedGuildTest, OfTwoThatFellAllInTheSameMomentOneGoesOn) {
    Adventurer rival(server, 31);
    foundAs(rival, "听风阁");
    foundAs(hero);
    setTime("2024-05-03 19:09:00");
    // A tie would go to the first.
    rival.ask(GUILD_BLOOD_SIGN_UP);
    hero.ask(GUILD_BLOOD_SIGN_UP);
    setTime("2024-05-03 19:10:00");
    for (Adventurer* const one : {&hero, &rival}) {
        one->say(GUILD_BLOOD_READY_BATTLE);
        one->arrive();
    }
    // Both must be inside before the wait runs out.
    pass(server, 122);
    std::vector<Value> last;
    for (Adventurer* const one : {&hero, &rival}) {
        fell(*one, 3);
        ASSERT_EQ(one->triesMap(Gathering + 4), msgno::SUCCESS);
        one->arrive();
        // The last guardians are fetched in advance, so that the two final blows follow each other
        // without a pause.
        last.push_back(one->wave());
    }
    hero.slay(last[0]);
    rival.slay(last[1]);
    // Both have four guardians. The hero struck first and wins, although he signed up after the
    // rival.
    EXPECT_FALSE(hero.hear(COMMON_ECTYPE_RESULT).isNothing());
    EXPECT_FALSE(rival.hear(COMMON_SCENE_FAIL_UI).isNothing());
}

TEST(ShortContestTest, GoesRoundInMinutes) {
    // A Wednesday, on which the contest by the calendar would not be held.
    Server server(on("2024-05-01 08:00:00", 2));
    Adventurer hero(server, 20);
    std::vector<int> statuses;
    for (int minute = 0; minute < 16; ++minute) {
        statuses.push_back(whole(hero.ask(GUILD_BLOOD_GET_INFO)["p"]["status"]));
        // Goes to the next full minute whatever the question has taken: at 20 seconds past it
        // steps 40.
        server.step(60 - server.calendar().now() % 60);
    }
    // The sixteenth reading is the first status again, so a whole round takes 15 minutes.
    EXPECT_EQ(statuses, (std::vector{1, 1, 1, 1, 2, 3, 3, 4, 5, 5, 6, 7, 7, 8, 8, 1}));
}

}  // namespace practice
