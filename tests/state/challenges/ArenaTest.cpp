/*
 * Checks that the arena and its shop agree with the server after purchases, repeated looks,
 * refusals and missing answers. A test sends requests through the cache, lets settle() or answer()
 * bring the reply, and compares fields, events and notices. The cache is filled by a first look at
 * players and shop, which has to come before a test that relies on prices or on what was known.
 */
#include "src/state/challenges/DTPVP.h"
#include "tests/state/Played.h"
#include "tests/state/TestScene.h"

namespace game {

using ArenaTest = Played;

TEST_F(ArenaTest, EachSeatIsPaidForAtItsOwnPrice) {
    auto& arena = the<DTPVP>();
    arena.sendGetPlayers();
    settle();
    // Gives the role enough points for both goods on the server's side; the client learns of them
    // with the next look.
    setTruth("arena", truth("arena").set("point", 1'000'000));
    arena.sendGetPlayers();
    arena.sendGetShop();
    settle();
    EXPECT_EQ(arena.people.size(), 5u);
    ASSERT_EQ(arena.shop.size(), 6u);

    Heard purchases(DTPVP::BOUGHT);
    const auto before = arena.player_info.point;
    arena.sendBuy(3);
    // Sent before the first purchase is answered, so each answer has to find the price of its own
    // seat.
    arena.sendBuy(4);
    settle();
    EXPECT_EQ(purchases.told, (std::vector<Value>{3, 4}));
    EXPECT_EQ(arena.player_info.point, before - arena.shop[3].price - arena.shop[4].price);
    EXPECT_EQ(arena.player_info.point, truth("arena")["point"].whole());
    EXPECT_FALSE(arena.shop[5].isBought);
}

TEST_F(ArenaTest, PointsThatAreToldAnewKnowOfAllPurchases) {
    auto& arena = the<DTPVP>();
    arena.sendGetPlayers();
    arena.sendGetShop();
    settle();
    // Bought on another device, or by another role who found the same goods.
    Value truthful = truth("arena");
    truthful.at("shop").at(3).set("common", 1);
    const Value duel = Value::table({{"player_name", "阿青"}, {"common", 1}});
    setTruth("arena", truthful.set("point", 500).set("record", Value::list({duel})));
    // Looks twice because a second telling must add nothing: neither the duel again, nor another
    // deduction from the 500 points for the seat already sold.
    for (int look = 0; look < 2; ++look) {
        arena.sendGetPlayers();
        arena.sendGetShop();
        settle();
    }
    EXPECT_TRUE(arena.shop[3].isBought);
    EXPECT_EQ(arena.player_info.point, 500);
    EXPECT_EQ(arena.record.size(), 1u) << "each duel is listed once";
}

TEST_F(ArenaTest, WhoeverIsRefusedOrNotAnsweredSeesWhatThereIsNow) {
    auto& arena = the<DTPVP>();
    Heard rivals(DTPVP::RENEWED), goods(DTPVP::SHOP_RENEWED);
    arena.sendFight(3);
    // Success without content brings no new rivals. The refused purchase below renews the goods,
    // and the unanswered refresh renews both, hence 1 and 2 at the end.
    answer(protocolno::ARENA_FIGHT_PEOPLE, {});
    EXPECT_EQ(rivals.times, 0);
    arena.sendBuy(3);
    answer(protocolno::ARENA_BUY_SHOP, {}, msgno::FAILED);
    EXPECT_EQ(goods.times, 1);
    arena.sendRefresh();
    answer(protocolno::ARENA_RE_SHOP, {}, msgno::NO_ANSWER);
    EXPECT_EQ(rivals.times, 1);
    EXPECT_EQ(goods.times, 2);
    EXPECT_EQ(tips->notices, std::vector<std::string>()) << "nobody knows whether he could pay";
}

TEST_F(ArenaTest, ARefusedArenaStaysClosedAndKeepsWhatWasKnown) {
    auto& arena = the<DTPVP>();
    arena.sendGetPlayers();
    arena.sendGetShop();
    settle();
    Heard answers(DTPVP::TOLD);
    Heard goods(DTPVP::SHOP_TOLD);
    tips->notices.clear();
    server->refuse(protocolno::ARENA_RANDOM_PEOPLE, msgno::FAILED);
    server->refuse(protocolno::ARENA_SHOW_SHOP, msgno::FAILED);
    arena.sendGetPlayers();
    arena.sendGetShop();
    settle();
    EXPECT_EQ(answers.times + goods.times, 0);
    EXPECT_EQ(tips->notices, std::vector<std::string>(2, msgno::get_content(msgno::FAILED)));
    EXPECT_EQ(arena.player_info.player_name, "小梅");
    EXPECT_EQ(arena.people.size(), 5u);
    EXPECT_EQ(arena.shop.size(), 6u);
}

}  // namespace game
