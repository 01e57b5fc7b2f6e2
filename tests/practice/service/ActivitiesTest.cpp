/*
 * Plays the activities, codes and daily signing against a served world with the packaged tables. A
 * hero enters at noon on 10 May 2025, and the tests then move the server's calendar to see what is
 * earned, refused as taken, or sent by letter once its time is over. Claims and signing go over
 * the game's line, while codes are exchanged beside it, so their effect is read from the world or
 * heard as messages that nobody asked for.
 */
#include <gtest/gtest.h>

#include "engine/data/Json.h"
#include "practice/bag/Belongings.h"
#include "practice/service/Codes.h"
#include "src/rules/growth/GuildRules.h"
#include "tests/practice/Client.h"
#include "tests/support/Packaged.h"

namespace practice {
namespace {

class ServedActivitiesTest : public testing::Test {
protected:
    std::int64_t claim(int reward, int instance = 0) {
        const Value order = Value::table({{"activity_id", reward}, {"instance_id", instance}});
        return client.ask(protocolno::ACTIVE_GET_REWARD, order)["r"].whole();
    }
    // A code has been accepted when the status is the text "7".
    bool exchanges(const std::string& code) {
        return (*engine::readJson(exchangeCode(server, id, code)))["status"] == Value("7");
    }
    // Jumps there in one go, so the days between pass without the hero being seen; the step lets
    // the server notice the new date.
    void passDays(int days) {
        server.setTime(server.calendar().now() + days * game::SecondsOfDay);
        server.step(1);
    }
    Value basic() { return server.world().player(id)["basic"]; }

    // The order of these three counts: the client connects to the server, and the id comes from
    // entering with that client.
    Server server{{.tables = packagedTables(), .now = Calendar::timeOf("2025-05-10 12:00:00")}};
    Client client{server};
    const std::int64_t id = client.enterAs("小梅");
};

TEST_F(ServedActivitiesTest, RewardsComeOnceWhenEarnedAndByLetterWhenTheirActivityIsOver) {
    constexpr int Meal = 56;
    EXPECT_TRUE(client.hear(protocolno::ACTIVE_REWARD_STATUS_CHANGE).isNothing())
        << "nothing has changed";
    const auto hungry = basic()["energy"].whole();
    for (const int unearned : {2, 8, 17, 25, 26, 999}) {
        EXPECT_EQ(claim(unearned), msgno::ACTIVE_REWARD_UNEARNED) << unearned;
    }
    EXPECT_EQ(claim(Meal), msgno::SUCCESS);
    EXPECT_EQ(claim(Meal), msgno::ACTIVE_REWARD_TAKEN);
    const int served = server.tables().TB_activityreward.find(Meal)->rewardItem[0][0].count;
    EXPECT_EQ(basic()["energy"].whole(), hungry + served);

    passDays(3);
    EXPECT_EQ(claim(Meal), msgno::SUCCESS);
    // The hero has been here on the 10th and the 13th. That makes two days, so the second reward
    // is earned and the third is not.
    EXPECT_EQ(claim(2), msgno::SUCCESS);
    EXPECT_EQ(claim(3), msgno::ACTIVE_REWARD_UNEARNED) << "days away do not count";
    // Now it is 24 May and the activity is over. The first reward was earned but not fetched, so
    // the letter brings it, and it counts as taken from then on.
    passDays(11);
    const Value letter = client.hear(protocolno::MAIL_SEND_TO_PLAYER)["p"]["mail"];
    const auto& first = server.tables().TB_activityreward.find(1)->rewardItem[0];
    EXPECT_EQ(letter["gold"].whole(), first[0].count);
    EXPECT_EQ(letter["item"].length(), 1);
    EXPECT_EQ(claim(1), msgno::ACTIVE_REWARD_TAKEN);
    EXPECT_EQ(claim(3), msgno::ACTIVE_REWARD_UNEARNED) << "the third day came too late";
}

TEST_F(ServedActivitiesTest, CodesRechargeAndAreGoodOnce) {
    // Counts anew at each call from the hero in play, who has to be online for this.
    const auto tokens = [&] { return Belongings(*server.playing(id)).count(game::GuildToken); };
    const int before = tokens();
    for (const char* code : {"chongzhi", "VIP3", "GONG HUI", "HUNPO"}) {
        EXPECT_TRUE(exchanges(code)) << code;
        EXPECT_FALSE(exchanges(code)) << code;
    }
    EXPECT_FALSE(exchanges("VIP11"));
    // Every code was sent twice by now, so a second sending that still paid would show in these
    // sums.
    EXPECT_EQ(tokens(), before + 1);
    EXPECT_EQ(basic()["vip"].whole(), 3);
    EXPECT_EQ(basic()["gold"].whole(), 1000);
    EXPECT_EQ(basic()["max_energy"].whole(), 120);
    EXPECT_EQ(claim(19), msgno::SUCCESS);
    EXPECT_EQ(claim(20), msgno::ACTIVE_REWARD_UNEARNED);
}

TEST_F(ServedActivitiesTest, SoulsFromACodeOpenTheCollectionAndAreAnnounced) {
    ASSERT_TRUE(exchanges("HUNPO"));
    EXPECT_TRUE(client.hear(protocolno::SOUL_OPEN_FUN).has("r"));
    EXPECT_EQ(client.hear(protocolno::SOUL_CREATE_OUT)["p"][12010001].whole(), 100);
}

TEST_F(ServedActivitiesTest, AMonthCardPaysDayByDayAndCanBeHadAgainWhenItIsOver) {
    EXPECT_TRUE(exchanges("YUEKA"));
    EXPECT_EQ(claim(26), msgno::SUCCESS);
    EXPECT_EQ(claim(27), msgno::ACTIVE_REWARD_UNEARNED);
    // Rewards 26 to 55 are the card's 30 days. Day 1 plus 29 is day 30, the last: 55 can be
    // fetched, and a new card is still refused.
    passDays(29);
    EXPECT_FALSE(exchanges("YUEKA"));
    EXPECT_EQ(claim(55), msgno::SUCCESS);
    passDays(1);
    EXPECT_TRUE(exchanges("YUEKA"));
    const Value letter = client.hear(protocolno::MAIL_SEND_TO_PLAYER)["p"]["mail"];
    // Of 30 days two were fetched, 26 and 55. The other 28 at 20 gold each make 560.
    EXPECT_EQ(letter["gold"].whole(), 28 * 20) << "what he has not fetched of the first";
    EXPECT_EQ(claim(26), msgno::SUCCESS);
}

TEST_F(ServedActivitiesTest, ADayIsSignedOnceAndABoxGivenOnce) {
    const auto box = [&](int box) {
        return client.ask(protocolno::SIGN_REWARD, Value::table({{"reward_id", box}}))["r"].whole();
    };
    EXPECT_FALSE(client.hear(protocolno::SIGN_CAN_SIGN).isNothing());
    EXPECT_EQ(box(5), msgno::ACTIVE_REWARD_UNEARNED);
    EXPECT_EQ(client.ask(protocolno::SIGN_SIGN_TODAY)["p"]["day"].whole(), 10);
    EXPECT_EQ(client.ask(protocolno::SIGN_SIGN_TODAY)["r"].whole(), msgno::SIGN_DONE_TODAY);
    EXPECT_EQ(box(5), msgno::SUCCESS);
    EXPECT_EQ(box(5), msgno::ACTIVE_REWARD_TAKEN);

    // The machine's clock is wrong for one login.
    const game::Time today = server.calendar().now();
    // In 2020 the signs of May 2025 do not show, but they must not be wiped either: with the right
    // time back, the one day and the opened box are still there.
    server.setTime(game::MkTime(2020, 1, 1, 0, 0, 0));
    EXPECT_EQ(client.ask(protocolno::SIGN_REQUEST_SIGN_DATA)["p"]["sign"].size(), 0u);
    server.setTime(today);
    EXPECT_EQ(client.ask(protocolno::SIGN_REQUEST_SIGN_DATA)["p"]["sign"].size(), 1u);
    EXPECT_EQ(box(5), msgno::ACTIVE_REWARD_TAKEN);
}

TEST_F(ServedActivitiesTest, WhatSigningInHasEarnedComesByLetterWhenTheMonthIsOver) {
    client.ask(protocolno::SIGN_SIGN_TODAY);
    ASSERT_EQ(claim(1), msgno::SUCCESS) << "or a letter brings that, too";
    // 10 May and 22 days is 1 June, the first day of the next month. Box 5 was earned by signing
    // and left unopened, so its item comes in the letter.
    passDays(22);
    const Value letter = client.hear(protocolno::MAIL_SEND_TO_PLAYER)["p"]["mail"];
    ASSERT_EQ(letter["item"].length(), 1);
    EXPECT_EQ(letter["item"][1]["itemRefId"].whole(),
              server.tables().TB_sign.find(5)->sign_award[0].id);
    client.say(protocolno::SIGN_REQUEST_SIGN_DATA);
    EXPECT_TRUE(client.hear(protocolno::MAIL_SEND_TO_PLAYER).isNothing()) << "once is enough";
}

}  // namespace
}  // namespace practice
