/*
 * Opens item pop-ups in their different modes and compares their labels with the tables, then
 * follows the ways by which a thing can be had to the screens they open. Most label checks go
 * through one helper that opens a pop-up, reads one text and closes it again. The ways are tested
 * apart from the pop-up, through wayTo, which tells name and openness and whose go makes the move.
 * The last tests look at the currency bar, which must show the same purse wherever it stands.
 */
#include "src/state/challenges/EliteMgr.h"
#include "src/ui/items/ItemDetail.h"
#include "src/ui/items/UIBagGetMethodProfile.h"
#include "src/ui/items/UIBagMoney.h"
#include "src/ui/items/UIItem.h"
#include "tests/play/ScreenTest.h"

using namespace engine;

namespace game {
namespace {

class ItemPopupTest : public ScreenTest {
protected:
    static std::string shown(const ItemDetail& detail, const std::string& label) {
        UIBase* const popup = showItem(detail);
        // Copied before the pop-up closes, since the label belongs to it. One pop-up serves one
        // label, so checks do not affect each other.
        const std::string text = partOf<Text>(popup, label)->text();
        popup->close();
        return text;
    }
};

TEST_F(ItemPopupTest, ThePriceLineFollowsTheMode) {
    const ItemRecord knife{15090002}, ribbon{14090304};
    // Three different numbers, so a label that takes the wrong one is noticed.
    const ItemDetail::Offer offer{.price = 77, .unit = 3, .bundle = 5};
    // Outside a shop the offer is ignored and the table's selling price is shown, even though an
    // offer is given.
    EXPECT_EQ(shown({ItemMode::COMMON, knife, offer}, "labMoney"),
              std::to_string(the<Tables>().TB_equipment.find(knife.itemID)->sell_money));
    EXPECT_EQ(shown({ItemMode::USE, ribbon}, "labMoney"), "不可出售");
    EXPECT_EQ(shown({ItemMode::SHOP, knife, offer}, "labMoney"), "77");
    EXPECT_EQ(shown({ItemMode::GUILDSHOP, ribbon, offer}, "labMoney"), "贡献: 77");
    EXPECT_EQ(shown({ItemMode::PVPSHOP, knife, offer}, "labMoney"), "");
    // The bundle is shown in this shop as "x5"; the plain shop leaves a single space there, not an
    // empty text.
    EXPECT_EQ(shown({ItemMode::SHOPGOLD, ribbon, offer}, "lbNum"), "x5");
    EXPECT_EQ(shown({ItemMode::SHOP, ribbon, offer}, "lbNum"), " ");
    // No time given and a time long past are different cases: the first leaves the label empty,
    // the second counts down to zeros and not below.
    EXPECT_EQ(shown({.item = {.itemID = 14000003}}, "labTime"), "") << "opened without its time";
    EXPECT_EQ(shown({ItemMode::USE, {14000003, 1}}, "labTime"), "剩余: 0天0时0分") << "expired";
}

TEST_F(ItemPopupTest, EquipmentTellsHowFarItHasGrown) {
    const EquipmentRow* skilled = nullptr;
    for (const EquipmentRow* row : the<Tables>().TB_equipment.byId()) {
        // The first skill must need a level above 0, because the test also looks one level below
        // it. The last fitting row is kept.
        if (!row->skill_id_list.empty() && row->skill_id_list[0].level > 0) skilled = row;
    }
    ASSERT_NE(skilled, nullptr);
    const auto at = [skilled](int level) {
        return ItemDetail{.item = {.itemID = skilled->id, .itemStr = level}};
    };
    EXPECT_EQ(shown(at(0), "labStrLevel"), "0");
    EXPECT_EQ(shown(at(3), "labStrLevel"), "+3");
    // At the highest level a note stands beside the number; that level comes from the row and so
    // differs between things.
    EXPECT_EQ(shown(at(skilled->max_strengthen), "labMaxStr"), "(满)");
    const int needed = skilled->skill_id_list[0].level;
    // The needed level itself already counts: if it is 5, then 4 is grey and 5 is yellow.
    EXPECT_EQ(partOf<Text>(showItem(at(needed - 1)), "labSkill1")->textColor(),
              (Color{128, 128, 128}));
    EXPECT_EQ(partOf<Text>(showItem(at(needed)), "labSkill1")->textColor(), (Color{255, 255, 0}));
}

TEST_F(ItemPopupTest, AThingTellsWhatItIsGoodForAndToWhom) {
    const EquipmentRow& knife = *the<Tables>().TB_equipment.find(15090002);
    const ItemDetail third{.item = {.itemID = knife.id, .itemStep = 3}};
    EXPECT_EQ(shown(third, "labStep"), "3");
    EXPECT_EQ(shown(third, "labAttr"), numberText(knife.attribute_1.value));
    for (std::size_t line = 0; line < knife.additive_attribute.size(); ++line) {
        const std::string value = numberText(knife.additive_attribute[line].value);
        // The extra labels count from 1 and the list from 0, so the first entry is in labAttr1.
        // labAttr without a number holds the main value. Only the end is compared, as the
        // attribute's name stands before it.
        EXPECT_TRUE(shown(third, "labAttr" + std::to_string(line + 1)).ends_with("+" + value));
    }
    const PropsItemRow& noodles = *the<Tables>().TB_propsItem.find(14000002);
    EXPECT_EQ(shown({.item = {noodles.id}}, "labEffect"), noodles.describe_main);
    EXPECT_EQ(shown({.item = {noodles.id}}, "labJob"), "不限");
}

TEST_F(ItemPopupTest, AnIdThatNoTableKnowsCanStillBeClosed) {
    // No table has this id, so the pop-up has no row to read. It must still open with a working
    // cross.
    scene->addChild(make<UIItem>(424242));
    play("tap UIItem\nexpect UIBagItem\ntap btnClose\nexpect no UIBagItem");
}

TEST_F(ItemPopupTest, WaysAreOpenByProgressLevelAndMenu) {
    logInAsHero(31);
    const std::string mouth = the<Tables>().TB_gamelevel.find(18010001)->fubenName;
    const struct {
        ItemSource source;
        std::string name;
        bool isOpen;
    } cases[] = {{{1, 18010001}, "主线副本·第一章·" + mouth, true},
                 {{1, 5}, "主线副本", false},
                 {{2, 5}, "精英副本", false},
                 {{3}, "世界事件", false},
                 {{4}, "合成", true},
                 {{6}, "日常任务", false},
                 {{9}, "竞技场", true},
                 {{99}, "", false}};
    for (const auto& one : cases) {
        const auto way = UIBagGetMethodProfile::wayTo(one.source);
        EXPECT_EQ(way.name, one.name);
        EXPECT_EQ(way.isOpen, one.isOpen) << one.name;
    }
    // One level more opens way 6, which was closed at 31. The way is asked for anew, since
    // openness is worked out when wayTo is called.
    the<DTRole>().mLevel = 32;
    EXPECT_TRUE(UIBagGetMethodProfile::wayTo({6}).isOpen);
}

TEST_F(ItemPopupTest, AWayLeadsWhereItSays) {
    Value told;
    // Keeps the arguments for the checks below and returns a real, empty screen, so the way ends
    // as it would in play.
    the<UIMgr>().addScreenType("UITollgate", [&told](const Value& arguments) {
        told = arguments;
        return make<UIBase>("");
    });
    logInAsHero(20);
    // The first pop-up checks the name that a way shows; the second follows the way at index 1 and
    // must still be there afterwards.
    play(R"(
        open UIBagItem {"itemID": 14020342, "mode": "GETMETHOD"}
        expect text {TB_gamelevel 18010001 fubenName}
        tap btnClose
        open UIBagEquip {"itemID": 15090002, "mode": "GETMETHOD"}
        tap btnGo 1
        expect UIBagEquip
    )");
    EXPECT_EQ(told["level"].whole(), 18010004);
    EXPECT_EQ(told["chapters"][1].whole(), 18000001);
    // This way has two effects: it chooses the dungeon in the manager and asks the server for news
    // of it.
    UIBagGetMethodProfile::wayTo({2, 18050001}).go();
    EXPECT_EQ(the<EliteMgr>().selectFubenID, 18050001);
    play("expect sent PUSH_CREAM_INSTANCE_INFO");
    UIBagGetMethodProfile::wayTo({9}).go();
    play("expect sent ARENA_RANDOM_PEOPLE");
}

TEST_F(ItemPopupTest, EveryKindOfWayOpensItsScreenAboveThePopUpAndOnlyOnce) {
    const std::pair<ItemSource, std::string> cases[] = {{{1, 18010004}, "UITollgate"},
                                                        {{2, 18050002}, "UIEliteCopy"},
                                                        {{3}, "UIWorldEvent"},
                                                        {{4}, "UIHeCheng"},
                                                        {{5}, "UILabyrinth"},
                                                        {{6}, "UITask"},
                                                        {{7}, "UIOnlineTrunCard"},
                                                        {{8}, "UIShopGold"},
                                                        {{9}, "UIPVP"},
                                                        {{10}, "UIWorldBoss"},
                                                        {{11}, "UISign"},
                                                        {{12}, "UIteamRoom"},
                                                        {{13}, "UIEveryDayTask"}};
    logInAsHero(60);
    for (const auto& [source, screen] : cases) {
        play(R"(open UIBagItem {"itemID": 14010001})");
        const auto way = UIBagGetMethodProfile::wayTo(source);
        // Stops here if closed, as the checks after go would then mean nothing.
        ASSERT_TRUE(way.isOpen) << way.name;
        way.go();
        play("wait 0.5");
        EXPECT_EQ(the<UIMgr>().getTopUIType(), screen) << way.name;
        EXPECT_NE(the<UIMgr>().getUIByType("UIBagItem"), nullptr) << way.name;

        // The same trip again, now starting above the screen it leads to. Opened blindly, this
        // would leave four windows; two are expected, the screen on top and one pop-up below.
        play(R"(open UIBagItem {"itemID": 14010001})");
        way.go();
        play("wait 0.5");
        EXPECT_EQ(the<UIMgr>().getTopUIType(), screen) << way.name << ", from there";
        EXPECT_EQ(the<UIMgr>().getUICount(), 2) << way.name << ", from there";
        the<UIMgr>().closeAll();
    }
}

TEST_F(ItemPopupTest, TheWayToTheMallEndsBeforeTheThing) {
    logInAsHero(60);
    for (const PropsItemRow& item : the<Tables>().TB_propsItem) {
        const int mall = ItemSource::WayIs::mall;
        // Things that the mall does not offer are passed over, so the table decides which are
        // tested.
        if (std::ranges::count(item.fubenIdAdd, mall, &ItemSource::way) == 0) continue;
        // The thing's id goes along, so the mall can bring it into view. Nothing is closed in
        // between, so a later thing is sought from wherever the last one left the mall.
        UIBagGetMethodProfile::wayTo({mall}, item.id).go();
        play("wait 0.3\nexpect text " + item.name);
    }
}

TEST_F(ItemPopupTest, ThePurseIsInSightWhereverMoneyIsSpent) {
    logInAsHero(20);
    // A std::string and not a bare literal, so that the script can be joined with plus.
    for (const std::string screen :
         {"UIBag", "UIHeCheng", "UIShop", "UIShopGold", "UISkill", "UISmithy", "UISmithy2"}) {
        play("open " + screen + "\nwait 0.1\nexpect UIBagMoney");
        the<UIMgr>().closeAll();
    }
}

TEST_F(ItemPopupTest, EveryCurrencyBarFollowsThePurse) {
    logIn("小梅");
    const auto addBar = [this](const char* owner) { return scene->add(make<UIBagMoney>(owner)); };
    // Two bars with the same owner, since the second must not take the first one's place when the
    // purse changes.
    const Node* const first = addBar("UIShopGold");
    const Node* const second = addBar("UIShopGold");
    const Node* const skills = addBar("UISkill");
    // Closed before the purse changes, so the news that follows must cope with a bar that has
    // gone.
    addBar("UIBag")->close();
    play("server sets money 100000\nserver sets SP 99999\nserver sets gold 123");
    play("server sets lock_gold 45\nwait 0.1");
    // Made after the changes, so it must begin with the present sums, while the older bars have to
    // follow the news.
    const Node* const latest = addBar("UIBag");
    for (const Node* bar : {first, second, latest}) {
        EXPECT_EQ(partOf<Text>(bar, "labMoney")->text(), "10万");
        EXPECT_EQ(partOf<Text>(bar, "labGold")->text(), "123");
        EXPECT_EQ(partOf<Text>(bar, "labGoldBinding")->text(), "45");
    }
    EXPECT_EQ(partOf<Text>(skills, "labSp")->text(), "99999");
    // The skill screen's bar shows skill points in the place of money; the others do the reverse.
    EXPECT_FALSE(partOf(first, "labSp")->isShown() || partOf(skills, "labMoney")->isShown());
    EXPECT_TRUE(partOf(skills, "labSp")->isShown());
}

}  // namespace
}  // namespace game
