/*
 * Buys from the mall and from the town's merchants against the practice server, and compares what
 * the screen shows with the shop table, the purse and the bag. Most tests tap their way to a
 * pop-up and let buy() finish the purchase. Others ask the server directly, past the screen, to
 * see its own limits and refusals. The server's mood decides whether answers come at once, late or
 * not at all, so tests set it just before the request it is meant for.
 */
#include "engine/data/Json.h"
#include "engine/play/Seen.h"
#include "practice/bag/Belongings.h"
#include "src/state/service/CacheMall.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/shops/UIShopGold.h"
#include "tests/play/ScreenTest.h"

namespace game {
namespace {

using namespace engine;

class ShopsTest : public ScreenTest {
protected:
    static constexpr int Stone = 14000099;

    void openMall() { play("tap shangcheng\nwait for UIShopGold\nwait 0.1"); }
    static const ShopRow& offer(int shop, int item) {
        for (const ShopRow& row : the<Tables>().TB_shop) {
            if (row.shop_id == shop && row.goods_id == item) return row;
        }
        // Throwing ends the test with a reason when the table has no such row, as there is nothing
        // a reference could be returned to.
        throw std::out_of_range("nobody sells that");
    }
    /// From an open pop-up.
    void buy(int count) {
        play("tap action 1");
        // The pop-up begins at one piece, so three pieces take two taps on the plus button.
        for (int more = 1; more < count; ++more) play("tap btnAdd");
        play("tap btnSure");
    }
    /// The next mall opens with these lists, whatever the server has.
    void openMallWith(const std::string& lists) {
        // The server must be silent before the request goes out, or its own lists would arrive as
        // well. The request is overheard only for its id, which the handmade answer has to carry
        // to be taken as the answer to it.
        server->setMood(practice::Server::Mood::Silent);
        Value request;
        server->overhear([&](const practice::Request& heard) { request = heard.id; });
        the<CacheMall>().sendGetGoods();
        passSeconds(0.1);
        // The listener writes to a local variable, so it has to be removed before this method
        // returns.
        server->overhear({});
        server->setMood(practice::Server::Mood::Good);
        practice::Request{*role().player(), protocolno::SHOP_GET, request, {}}.reply(
            msgno::SHOP_GET_SUCCESS, *readJson(lists));
        play("wait for UIShopGold");
    }
    int serverSays(int shop, int item, int count) {
        // Sends the purchase without any screen and gives back the result code, so counts can be
        // tried that the pop-up might not allow.
        return whole(ask(protocolno::SHOP_BUY, Value::list({shop, item, count}))["r"]);
    }
    int held(int item) { return practice::Belongings(role()).count(item); }
};

TEST_F(ShopsTest, ASpecialOfferIsBoughtOnceAndItsAnswerFindsItUnderAnotherTab) {
    logInAsHero(20);
    const auto ingots = heldOf(Currency::Ingots);
    const int stones = held(14020541);
    openMall();
    play(R"(
        expect sent SHOP_GET [[102, 99, 101]]
    )");
    const ShopRow& special = offer(SHOP_TEHUI, 14020541);
    play("expect text 现：" + std::to_string(special.price));
    play("expect text 原：" + std::to_string(special.old_price));
    play("expect text x" + std::to_string(special.goods_package));
    play(R"(
        expect no maskLayer
        tap itemBg1 1
        tap action 1
        tap btnAdd
    )");
    play("expect text {TB_propsItem 14020541 name}x" + std::to_string(2 * special.goods_package));
    // The first pop-up is cancelled at two pieces and must cost nothing. The server turns slow
    // only now, so that there is time to change the tab before the answer to the next purchase
    // arrives.
    play("expect text " + std::to_string(2 * special.price) + "元宝\ntap btnCancel\nserver slow");
    buy(1);
    play(R"(
        tap btnGold
        expect no text 购买成功
        wait for text 购买成功
        expect sent SHOP_BUY [102, 14020541, 1]
        expect no UIBagItem
        expect no maskLayer
        expect no text 原：
        server good
        tap btnTeHui
        expect maskLayer
        tap itemBg1 1
    )");
    buy(1);
    play("wait for text 物品已售空");
    // One piece is paid for in the whole test: the cancelled pop-up and the second attempt, which
    // finds the goods sold out, take no ingots.
    EXPECT_EQ(heldOf(Currency::Ingots), ingots - special.price);
    EXPECT_EQ(held(14020541), stones + special.goods_package);
}

TEST_F(ShopsTest, GoodsThatAreListedAnewTakeThePlaceOfTheOldOnes) {
    logInAsHero(20);
    openMall();
    play("tap btnGold");
    // Asks for the lists again while the mall is open. The answer must refresh the open screen and
    // not put a second one on top, hence the count of 1.
    the<CacheMall>().sendGetGoods();
    passSeconds(0.2);
    EXPECT_EQ(the<UIMgr>().getUICount(), 1);
    play("tap btnGold\ntap itemBg1 1");
    buy(2);
    play("wait for text 购买成功\nexpect sent SHOP_BUY [99, 14020541, 2]");
}

TEST_F(ShopsTest, ANewDayFillsTheShelfThatHeLooksAt) {
    logInAsHero(20);
    // Ten seconds before midnight the whole daily limit of the stone is bought, so its place on
    // the shelf is covered when the mall opens. The 25 seconds waited further down lead into the
    // new day.
    play("server sets gold 1000\nserver time 2024-05-01 23:59:50\nwait 1.1");
    ASSERT_EQ(serverSays(SHOP_TEHUI, Stone, offer(SHOP_TEHUI, Stone).limit_num),
              msgno::SHOP_BUY_SUCCESS);
    openMall();
    // The covered goods lie below the visible part of the list, so the cover is first absent and
    // appears after scrolling.
    play("expect no maskLayer\nwheel 30 over listView1\nwait 1\nexpect maskLayer");
    const auto place = [] {
        return partOf<ListView>(the<UIMgr>().get<UIShopGold>(), "listView1")->percent();
    };
    const float before = place();
    play(R"(
        tap itemBg1 3
        tap action 1
        tap txfValue
        type 77
        wait 25
        expect text 77
        expect no maskLayer
    )");
    // A list still at its top would make the next comparison worthless. Both the scroll position
    // and the typed 77 have to outlive the renewal.
    EXPECT_GT(before, 0);
    EXPECT_EQ(place(), before);
}

TEST_F(ShopsTest, WhoComesBackWhileTheNewDaysGoodsAreOnTheirWayGetsIn) {
    logInAsHero(20);
    openMall();
    play("server slow");
    // The renewal is still under way when the mall is closed and opened again. Opening must not be
    // held up by the request that is already out.
    the<CacheMall>().renewGoods();
    play("tap btnCancel\nwait until gone UIShopGold\ntap shangcheng\nwait for UIShopGold");
}

TEST_F(ShopsTest, ALostAnswerLeavesThePlayerToWhatHeBuysNext) {
    logInAsHero(20);
    openMall();
    play("tap btnGold\ntap itemBg1 1");
    // Only this purchase falls into the silence. The server answers again 0.2 seconds later, so
    // the pop-up for the second goods is already open when the message about the missing answer
    // comes, and it must stay usable.
    server->setMood(practice::Server::Mood::Silent);
    buy(1);
    passSeconds(0.2);
    server->setMood(practice::Server::Mood::Good);
    play(R"(
        expect sent SHOP_BUY
        tap itemBg1 2
        tap action 1
        patience 30
        wait for text 服务器没有回应
        wait 0.5
        tap btnSure
        wait for text 购买成功
        expect no UIBagItem
    )");
}

TEST_F(ShopsTest, TheExchangeIsPaidWithStones) {
    logInAsHero(20);
    play("server gives 14000099 99");
    const int stones = held(Stone);
    const int price = offer(SHOP_EXCHANGE, 14020544).price;
    openMall();
    const auto left = [] { return partOf<Text>(the<UIMgr>().getTopUI(), "lbStoneNum")->text(); };
    play("tap btnExchange\nexpect no btnRecharge");
    EXPECT_EQ(left(), std::to_string(stones));
    play("tap itemBg1 1");
    buy(2);
    play("wait for text 购买成功");
    // Two pieces are paid in stones, so with 99 stones and a price of 10 the label would show 79.
    EXPECT_EQ(left(), std::to_string(stones - 2 * price));
    // An item that this shop does not list is refused with a code of its own.
    EXPECT_EQ(serverSays(SHOP_EXCHANGE, 15091005, 1), msgno::SHOP_NOT_ITEM);
    play("tap btnBdGold\nexpect no itemBg1\ntap btnRecharge\nwait for UIRecharge");
}

TEST_F(ShopsTest, LimitsDropAndUnknownGoodsAreShownAtTheServersPrice) {
    logInAsHero(20);
    // The lists are keyed by shop. The first row holds 10 pieces in all, 3 of them for this
    // player, at a price of 77. In the other list two entries are malformed and must be dropped
    // without taking the readable one along. The exchange gets no list at all.
    openMallWith(R"({"99": [[10, 3, 14020541, 0, 77, 3]],
                     "102": [[-1, -1, 14030001, 0, 4321, "../x"], "nonsense", [1]]})");
    play(R"(
        expect text 4321
        expect no viewExchange
        tap btnExchange
        expect no viewExchange
        tap btnGold
        expect text 数量:10
        expect no itemBg2
        expect no text 77
        tap itemBg1
        expect text 77
    )");
    // Buying 3 leaves 10 - 3 = 7 in all and 3 - 3 = 0 for this player, so the goods are covered
    // although the shop still has some.
    buy(3);
    play("wait for text 数量:7\nexpect maskLayer");
}

TEST_F(ShopsTest, ARefusalOpensNothingAndAnotherRoleSeesNoListsOfTheLast) {
    logInAsHero(20);
    // A refused list shows a message in place of the mall. The refusal is taken back afterwards,
    // so that openMall() can succeed.
    play("server answers SHOP_GET -5601\ntap shangcheng\nwait for text 物品已售空");
    play("expect no UIShopGold\nserver answers SHOP_GET 0");
    openMall();
    play(
        "tap btnBdGold\nexpect text 这里暂时没有商品，绑定元宝可以花在听潮港柳七的茶摊\npicture "
        "bound.png");
    the<UIMgr>().openLoginAgain(false);
    passSeconds(0.2);
    logInAsHero(20, 2);
    // Opened directly, without asking for goods, the mall can show only what is kept on the
    // client. An empty shelf proves that nothing is left from the first role.
    play("open UIShopGold\nwait for emptyShelf\nexpect no itemBg1\ntap btnExchange");
    // The lists arrive while the screen is open and must fill the tab that is being looked at.
    the<CacheMall>().renewGoods();
    play("wait until gone emptyShelf\nexpect viewExchange");
}

TEST_F(ShopsTest, TheIngotShopInTownHasItsGoodsAlsoForWhoeverComesThereFirst) {
    logInAsHero(20);
    // The query for the merchant is sent without walking up to her, and her shop is then chosen by
    // its line in the talk. The mall has not been opened before, so its goods have yet to be
    // fetched.
    the<GnetMgr>().send(protocolno::COMMON_SCENE_QUERY_NPC, Value::table({{"npc_id", 11000101}}));
    play("wait 1\ntap text {TB_npc 11000101 functionDesc}\nwait for UIShopGold");
    play("expect itemBg1\nexpect text 现：");
}

TEST_F(ShopsTest, AMerchantSellsHerGoods) {
    logInAsHero(20);
    const auto coins = heldOf(Currency::Coins);
    the<GnetMgr>().send(protocolno::COMMON_SCENE_QUERY_NPC, Value::table({{"npc_id", 11000002}}));
    play(R"(
        wait 1
        tap text {TB_npc 11000002 functionDesc}
        wait for text {TB_propsItem 14020401 name}
        expect sent SHOP_GET [[1]]
        tap imgBg 1
    )");
    buy(2);
    play("wait for text 购买成功\nexpect sent SHOP_BUY [1, 14020401, 2]\nexpect no UIBagItem");
    // This shop takes coins, two pieces at the table's price.
    EXPECT_EQ(heldOf(Currency::Coins), coins - 2 * offer(1, 14020401).price);
    play("tap btnClose\nwait until gone UIShop");
}

TEST_F(ShopsTest, AShopInTownSaysWhatIsLeftTodayAndWhatOneLacks) {
    logInAsHero(20);
    const std::string left = "今日可购 ";
    const ShopRow& tea = offer(2, 14000002);
    // The test gives the player exactly one price in bound ingots, so it depends on the tea being
    // sold for that currency.
    ASSERT_EQ(currencyOfPriceUnit(tea.price_unit), Currency::BoundIngots);
    play("server sets lock_gold " + std::to_string(tea.price));
    play("open UIShop {\"shop_id\": 2}\nwait for text " + left + std::to_string(tea.limit_num));
    const std::string name = the<Tables>().TB_propsItem.find(tea.goods_id)->name;
    // Finds the goods by the name shown and returns the node around it, whose parts are then read.
    // It searches anew on each call, so it also works when the list was rebuilt after a purchase.
    const auto shelf = [&name] {
        const std::vector<const Node*> shown = allShown();
        const auto label = std::ranges::find(shown, name, [](auto* node) { return textOf(*node); });
        check(label != shown.end(), name + " is not shown");
        return (*label)->parent();
    };
    EXPECT_EQ(partOf<Picture>(shelf(), "imgMoney")->picture(), signOf(Currency::BoundIngots));
    play("tap imgBg 2\nexpect text " + name);
    buy(1);
    play("wait for text 购买成功");
    EXPECT_EQ(partOf<Text>(shelf(), "labMyLimit")->text(),
              left + std::to_string(tea.limit_num - 1));
    play("wait 3\npicture town-shop.png\ntap imgBg 2");
    // The purse held enough for one piece, so the second is refused for want of bound ingots
    // although the daily limit has room.
    buy(1);
    play("wait for text 绑定元宝不足");
}

TEST_F(ShopsTest, TheServerKeepsLimitsForADayAndTakesNothingForARefusal) {
    logInAsHero(20);
    const ShopRow& stones = offer(SHOP_TEHUI, Stone);
    // Reads the limits from a fresh answer of the server, first what is left for all and then what
    // is left for this player. The stone has to be in that answer.
    const auto stonesOnOffer = [&] {
        const Value shops = ask(protocolno::SHOP_GET, Value::list({Value::list({SHOP_TEHUI})}));
        const std::vector<ShopGoodsRow> offers = readGoods(shops["p"][SHOP_TEHUI]);
        const auto goods = std::ranges::find(offers, Stone, &ShopGoodsRow::itemID);
        return std::pair(goods->serverLimit, goods->myLimit);
    };
    // One piece is left over on purpose: asking for 2 breaks the limit, while asking for 1 passes
    // it and fails on the price, for which one ingot is missing.
    const int bought = stones.limit_num - 1;
    play("server time 2024-05-01 23:59:50\nwait 1.1");
    EXPECT_EQ(serverSays(SHOP_TEHUI, Stone, bought), msgno::SHOP_BUY_SUCCESS);
    const Value bag = truth("bag");
    EXPECT_EQ(serverSays(SHOP_TEHUI, Stone, 2), msgno::SHOP_OVER_LIMIT);
    EXPECT_EQ(serverSays(SHOP_TEHUI, Stone, -1), msgno::SHOP_NOT_NUMBER);
    play("server sets gold " + std::to_string(stones.price - 1));
    EXPECT_EQ(serverSays(SHOP_TEHUI, Stone, 1), msgno::SCENE_NOT_GOLD);
    // The bag is compared as a whole with its state after the one good purchase, so a refusal that
    // still handed something out would be seen.
    EXPECT_EQ(truth("bag"), bag);
    EXPECT_EQ(stonesOnOffer(), std::pair(stones.goods_num - bought, 1));
    // Eleven seconds lead past midnight, and both limits are full again.
    passSeconds(11);
    EXPECT_EQ(stonesOnOffer(), std::pair(stones.goods_num, stones.limit_num));
}

TEST_F(ShopsTest, NobodyPaysForABookAfterTheLastLevel) {
    constexpr int Teahouse = 2;
    constexpr int Book = 14000008;
    logInAsHero(130);
    EXPECT_EQ(serverSays(Teahouse, Book, 1), msgno::GROWTH_AT_TOP);
    // Level and book stay the same and only the experience is set to 0. The purchase now succeeds,
    // so the level alone is not what the server refuses.
    role().keep("basic", role().kept("basic").set("exp", 0));
    EXPECT_EQ(serverSays(Teahouse, Book, 1), msgno::SHOP_BUY_SUCCESS);
}

}  // namespace
}  // namespace game
