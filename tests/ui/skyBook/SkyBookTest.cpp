/*
 * Plays scripts of taps and waits against the UISkyBook screen, then compares what is on view with
 * the caches, the role's data and the tables. The screen tests log in first and lay out what the
 * hero owns, wears or carries before the page opens, so that it starts from known amounts. What is
 * spent is measured afterwards as a difference or a remainder. The test of PenPage stands apart:
 * it only counts rows and needs neither a login nor a screen.
 */
#include "practice/copies/Story.h"
#include "src/state/growth/CacheSkyBook.h"
#include "src/ui/skyBook/UISkyBook.h"
#include "src/world/story/FindWayMgr.h"
#include "tests/ui/skyBook/WithSouls.h"

using namespace engine;

namespace game {
namespace {

class SkyBookTest : public WithSouls {
protected:
    void openAt(const std::string& page) { play("open UISkyBook true\ntap " + page); }
    /// The first line of that level's section.
    static std::string titleOf(int level) {
        const std::string& story = the<Tables>().TB_MPenStory.find(level)->story;
        // Without a line break, find gives npos and substr then returns the whole story. The level
        // must be in the table, as the result of find is dereferenced.
        return story.substr(0, story.find('\n'));
    }
    // The screen must be open, because the pointer is used unchecked.
    static void refresh() { the<UIMgr>().get<UISkyBook>()->refresh(); }
};

TEST(PenPageTest, ARowHoldsTwentyCharacters) {
    // These are bytes, not characters. A Chinese character takes three in UTF-8, so 62 bytes hold
    // 20 whole characters and fill one row, while 63 hold 21 and need a second.
    const auto bytes = [](int count) { return std::string(count, 'x'); };
    EXPECT_EQ(PenPage::rowsOf(bytes(62)), 1);
    EXPECT_EQ(PenPage::rowsOf(bytes(63)), 2);
    // The "a" takes a row, the empty line another and 41 characters three more: 1 + 1 + 3 = 5.
    EXPECT_EQ(PenPage::rowsOf("a\n\n" + bytes(123)), 5);
}

TEST_F(SkyBookTest, ALevelThatIsPassedWritesItsSectionOnce) {
    logIn("小梅");
    const std::string known = titleOf(18010000);
    play("open UISkyBook\nwait for text " + known + "\nexpect no btn_close");
    play("expect no text {TB_MPenChapter 18000001 chapterName}");
    // The later level is passed first and the other one twice. The list must therefore keep the
    // order of passing, not that of the numbers, and take a repeated level once.
    for (const int level : {18010002, 18010001, 18010001}) practice::passLevel(role(), level, {});
    settle();
    EXPECT_EQ(the<CacheSkyBook>().getMiaoBiData().at(18000001), (std::vector{18010002, 18010001}));
    refresh();
    EXPECT_EQ(countOf("Img_new"), 1);
    // The mark must hang on the chapter just gained, not merely be somewhere on the screen. The
    // cast to a reference throws if the parent is not a Widget.
    EXPECT_EQ(dynamic_cast<const Widget&>(*part("Img_new").parent()).shownText(),
              the<Tables>().TB_MPenChapter.find(18000001)->chapterName);
    play("tap btn_miaobi_zhangCell 2\nexpect text " + titleOf(18010002));
    play("expect no text " + known);
}

TEST_F(SkyBookTest, WithoutChaptersThereIsNothingToRead) {
    logInAsHero(20);
    // The list has only a key 7, from which no chapter cell comes. The page must still open with
    // its left side alone.
    push(protocolno::MPEN_QUERY_LIST, Value::table({{7, Value::list({1})}}), msgno::MPEN_LIST_SUC);
    play(R"(
        open UISkyBook true
        wait for Panel_miaobi_leftBack
        expect no btn_miaobi_zhangCell
        expect no Panel_miaobi_rightBack
        server pushes MPEN_UPDATE_LIST {"18000002": [18010006, 5, 18010005]}
        wait 0.2
    )");
    // The update named its chapter by text and had a 5 between the levels. Neither may keep the
    // first level's title from being shown.
    refresh();
    play("expect text " + titleOf(18010006) + "\ntap btn_close\nwait until gone UISkyBook");
}

TEST_F(SkyBookTest, GradesAreReachedByTheSoulsThatAreOwned) {
    logInAsHero(20);
    own({{Bearer, 40}, {Drowned, 19}});
    openAt("btn_baiyao");
    // The first cell shows Bearer, whose 40 souls reach two grades. Fox was not laid out, so the
    // second cell must show 0 instead of the former 40.
    EXPECT_EQ(countOf("gradeMark"), 2);
    EXPECT_EQ(textOf("lab_hunCount"), "40");
    EXPECT_EQ(colorOf("lab_baiyaoCell_hun"), (Color{255, 182, 18}));
    play("tap btn_baiyao_cell 2\nexpect text {TB_soul 12010002 name}");
    EXPECT_EQ(textOf("lab_hunCount"), "0");
    play("tap btn_hong\ntap btn_lv\nwait 1");
    EXPECT_EQ(countOf("gradeMark"), 0);
    EXPECT_EQ(colorOf("lab_baiyaoCell_hun"), (Color{148, 148, 148}));
    // Two quick changes of page must leave one figure here, not one for each page visited.
    EXPECT_EQ(part("img_armatureBack").children().size(), 1u);
}

TEST_F(SkyBookTest, GoingForMoreLeadsToTheFirstLevelThatIsPassed) {
    logInAsHero(20);
    openAt("btn_baiyao");
    play("tap btn_GetHun\nexpect UISkyBook\ntap btn_close\nopen UIFunctionEntry");
    // The first tap stored no way and left the screen open, so whatever is found below comes from
    // the later taps.
    EXPECT_FALSE(the<FindWayMgr>().getFindWayData());
    openAt("btn_baiyao");
    play(R"(
        tap btn_hong
        tap btn_GetHun
        wait for text 当前没有通过有此魂的关卡
        tap btn_bai
        tap btn_baiyao_cell 3
        tap btn_GetHun
        wait until gone UISkyBook
        expect no UIFunctionEntry
    )");
    // An assertion that ends the test, since the next line dereferences the result.
    ASSERT_TRUE(the<FindWayMgr>().getFindWayData());
    EXPECT_EQ(the<FindWayMgr>().getFindWayData()->targetFubenId, 18010003);
    play("patience 60\nwait for UITollgate");
}

TEST_F(SkyBookTest, TheChosenPieceIsRefinedAndWornOnesComeFirst) {
    logInAsHero(60);
    own({{Bearer, 90}, {Fox, 30}});
    // The last number is the strengthening. The worn piece has +4 and the second in the bag +7, so
    // the text shows which one is chosen.
    wear({{1, {Knife20, 1, 0, 4}}});
    carry({{Knife20, 1}, {Knife20, 1, 0, 7}});
    const std::int64_t money = the<DTRole>().money;
    const int price = the<Tables>().TB_fireMon.find(1)->cost;
    openAt("btn_lianyao");
    // The worn piece is listed first, so the third icon is the bag's second place: pos 1, idx 2.
    // Once that piece is used up, the choice falls back to the worn +4. Cancelling keeps it, and
    // the next request names pos 2, idx 1.
    play(R"(
        expect no Panel_right_Content
        tap btn_wuqi
        expect no btn_yifu
        expect no Panel_xiaohao
    )");
    play("expect text 消耗金币" + std::to_string(price));
    EXPECT_EQ(textOf("lab_strength"), "+4");
    EXPECT_EQ(textOf("Label_count"), "2");
    play("tap btn_firstIcon_back\ntap btn_itemIcon 3\ntap BtnConfirm");
    EXPECT_EQ(textOf("lab_strength"), "+7");
    play(R"(
        tap btn_lianhua
        expect sent FIREMON_COMPOSE_EQ {"id": 1, "pos": 1, "idx": 2}
        wait 0.5
        tap btn_lianhua
        expect unsent FIREMON_COMPOSE_EQ
        expect text +4
        tap btn_firstIcon_back
        tap btn_itemIcon 2
        tap BtnCancel
        tap btn_lianhua
        expect sent FIREMON_COMPOSE_EQ {"id": 1, "pos": 2, "idx": 1}
        wait 0.5
        tap text {TB_fireMon 2 formulaName}
        tap btn_firstIcon_back
        expect text 你当前没有材料
        tap BtnConfirm
        tap btn_dstIcon_bcak
        wait for UIBagEquip
    )");
    EXPECT_FALSE(isOn("btn_lianhua"));
    EXPECT_EQ(the<DTRole>().getBodyItemID(1), Cleaver);
    EXPECT_EQ(the<DTBag>().getBagItemID(2), Cleaver);
    // Two pieces were refined at 30 souls each: 90 - 60 = 30. The money below must likewise have
    // been taken twice.
    EXPECT_EQ(soulsOf(Bearer), 30);
    EXPECT_EQ(money - the<DTRole>().money, 2 * price);
}

TEST_F(SkyBookTest, TheLastOfManyPiecesCanBeChosen) {
    logInAsHero(60);
    own({{Bearer, 30}, {Fox, 10}});
    // With the bag emptied, the 14 given pieces take places 1 to 14, and the last can only be
    // reached by scrolling.
    carry({});
    openAt("btn_lianyao");
    play(R"(
        server gives 15090003 14
        tap btn_wuqi
        tap btn_firstIcon_back
        wheel 40 over choices
        wait 1
        tap 760 360
        tap BtnConfirm
        tap btn_lianhua
        expect sent FIREMON_COMPOSE_EQ {"idx": 14}
    )");
}

TEST_F(SkyBookTest, AFormulaIsLearnedAtItsLevelAndRefinesTheCountOnce) {
    logInAsHero(20);
    carry({});
    own({{12010007, 31}, {Fox, 99}});
    openAt("btn_lianyao");
    play(R"(
        tap btn_cailiao
        expect text 等级30以上可以学习
        expect no Panel_hun2
        tap btn_xuexi
        wait for text 角色等级不够
        tap text {TB_fireMon 11 formulaName}
        expect no btn_firstIcon_back
        tap btn_xuexi
        wait for text 学习成功
        tap btn_xuexi
        wait for text 已经学会
        tap btn_CloseList
        tap btn_cailiao
        tap text {TB_fireMon 11 formulaName}
        tap btn_downCount
    )");
    // The first reading follows a tap on btn_downCount and is still 1, the lower limit. At 8 souls
    // a piece, 31 souls allow 3, so the third tap upwards changes nothing.
    for (const char* count : {"1", "2", "3", "3"}) {
        EXPECT_EQ(textOf("Lbl_lianhuaCount"), count);
        play("tap btn_UpCount");
    }
    EXPECT_EQ(textOf("Lab_hunCount"), "24");
    const std::string price = std::to_string(2 * the<Tables>().TB_fireMon.find(11)->cost);
    play("tap btn_downCount\nexpect text 消耗金币" + price);
    // The second tap falls while the slow answer is awaited and must not send or pay again. Two
    // pieces take 16 souls, which leaves 31 - 16 = 15.
    play(R"(
        server slow
        tap btn_lianhua
        tap btn_lianhua
        wait 5
        expect sent FIREMON_COMPOSE {"id": 11, "count": 2}
        expect unsent FIREMON_COMPOSE
    )");
    EXPECT_EQ(the<DTBag>().getItemCountByItemID(14030001), 2);
    EXPECT_EQ(soulsOf(12010007), 15);
    EXPECT_EQ(the<CacheSkyBook>().getKeLianHuaCount({}), 99);
}

}  // namespace
}  // namespace game
