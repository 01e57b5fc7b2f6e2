/*
 * Checks how the client counts down the stock of a shop by what it has bought itself, since the
 * answer to a purchase carries no amounts.
 */
#include "src/state/service/CacheMall.h"
#include "tests/state/Played.h"

namespace game {
namespace {

class MallTest : public Played {
protected:
    /// What is left to everybody and to him, in the order of the goods.
    std::vector<int> stock() const {
        std::vector<int> left;
        for (const ShopGoodsRow& goods : mall.goodsOf(SHOP_TEHUI)) {
            left.push_back(goods.serverLimit);
            left.push_back(goods.myLimit);
        }
        return left;
    }
    CacheMall& mall = the<CacheMall>();
};

TEST_F(MallTest, OnlyWhatIsBoughtBecomesLessAndWhatHasNoLimitNeverRunsOut) {
    constexpr int Stone = 14010001, Scroll = 14010002, Bun = 14000001;
    // An entry holds what is left for everybody, what is left for him, and the item.
    const Value shelf = Value::list({Value::list({9, 5, Stone}), Value::list({9, 5, Scroll}),
                                     Value::list({ShopGoodsRow::NoLimit, 5, Bun})});
    mall.sendGetGoods();
    answer(protocolno::SHOP_GET, Value::table({{SHOP_TEHUI, shelf}}), msgno::SHOP_GET_SUCCESS);
    ASSERT_EQ(stock(), (std::vector{9, 5, 9, 5, -1, 5}));

    int answers = 0;
    const auto buy = [&](int item, int count, int code) {
        mall.sendBuy(SHOP_TEHUI, item, count, [&](const Value&) { ++answers; });
        answer(protocolno::SHOP_BUY, {}, code);
    };
    // Two stones turn 9, 5 into 7, 3. The bun keeps its -1, while his own 5 becomes 4. The refused
    // scroll stays at 9, 5, yet its callback runs, hence three answers.
    buy(Stone, 2, msgno::SHOP_BUY_SUCCESS);
    buy(Bun, 1, msgno::SHOP_BUY_SUCCESS);
    buy(Scroll, 1, msgno::FAILED);
    EXPECT_EQ(stock(), (std::vector{7, 3, 9, 5, -1, 4}));
    EXPECT_EQ(answers, 3);
}

}  // namespace
}  // namespace game
