/*
 * Tries the shared pieces that screens are built from: amounts and prices, lists, tabs, questions,
 * countdowns, rolling numbers and figures. Many widgets come from one sampler window, in which
 * rank sets up a list of a thousand ids. Time moves by passSeconds, and the wall clock can be set
 * apart from it, which is how a sleeping device is imitated. Several tests end an owner, a panel
 * or an earlier request while something is still under way and check that its callback stays
 * silent.
 */
#include "engine/armature/ArmatureCache.h"
#include "src/base/TimeHelpers.h"
#include "src/ui/common/Asking.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Rewards.h"
#include "src/ui/common/lists/ChoiceList.h"
#include "src/ui/common/lists/RowList.h"
#include "src/ui/common/lists/TabGroup.h"
#include "src/ui/common/motion/Countdown.h"
#include "src/ui/common/motion/FigurePreview.h"
#include "src/ui/common/motion/Flourish.h"
#include "src/ui/common/motion/Roller.h"
#include "src/ui/stack/UIPanel.h"
#include "tests/play/ScreenTest.h"
#include "tests/support/StepUntil.h"

using namespace engine;

namespace game {
namespace {

/// All pieces of the kit in one window.
class KitSampler : public UIPanel {
public:
    // The using lines below make ask and widget callable from the tests.
    KitSampler() : UIPanel("res/ui/sampler.json") {}
    using UIPanel::ask;
    using UIPanel::widget;
};

class KitTest : public ScreenTest {
protected:
    KitSampler& open() { return *scene->add(make<KitSampler>(), UIMgr::ScreenZ); }

    /// A ranking of a thousand, in which everybody's id is ten times their place.
    RowList& rank(KitSampler& sampler) {
        // The callback runs when a row has to be filled, so filled tells how much work the
        // thousand ids cause. The index counts from 0, places from 1.
        rows.emplace(*sampler.widget<ListView>("ranking"), *sampler.widget("rank"),
                     [this](Widget& row, RowList::Id id, int index) {
                         ++filled;
                         showRank(*partOf<Picture>(&row, "imgGold"),
                                  *partOf<Text>(&row, "lbRankNo"), index + 1);
                         setText(&row, "lbName", "侠客" + std::to_string(id) + "号");
                     });
        rows->whenSelected([this](RowList::Id id) { tapped.push_back(id); });
        std::vector<RowList::Id> ids;
        for (int place = 1; place <= 1000; ++place) ids.push_back(place * 10);
        rows->show(ids);
        return *rows;
    }

    std::optional<RowList> rows;
    int filled = 0;
    std::vector<RowList::Id> tapped;
};

TEST(AmountsTest, AreShortenedInTwoWays) {
    // The floored form writes out amounts below 100000 and then drops the rest of a 万: 155000
    // gives 15万. The exact form starts above 10000 and keeps decimals: 12500 gives 1.25万.
    const struct {
        std::int64_t amount;
        const char *floored, *exact;
    } cases[] = {{-5, "-5", "-5"},           {10000, "10000", "10000"},
                 {12500, "12500", "1.25万"}, {99999, "99999", "9.9999万"},
                 {100000, "10万", "10万"},   {155000, "15万", "15.5万"}};
    for (const auto& one : cases) {
        EXPECT_EQ(shortAmount(one.amount), one.floored);
        EXPECT_EQ(exactAmount(one.amount), one.exact);
    }
    // Hours run on past a day, and a time below zero reads as zero.
    EXPECT_EQ(clockText(25 * 3600 + 61), "25:01:01");
    EXPECT_EQ(clockText(-1), "00:00:00");
    EXPECT_EQ(percentOf(3, 0), 0);
}

TEST(AmountsTest, TheCodingsOfCurrenciesDisagree) {
    // The same 2 means bound ingots as a price unit but ingots as a reward kind.
    EXPECT_EQ(currencyOfPriceUnit(2), Currency::BoundIngots);
    EXPECT_EQ(currencyOfRewardKind(2), Currency::Ingots);
    EXPECT_EQ(currencyOfGridKind(3), Currency::Coins);
    // The reward key gold pays into the field money, and unbindedGold into the field gold.
    EXPECT_STREQ(fieldOf(*currencyOfRewardKey("gold")), "money");
    EXPECT_STREQ(fieldOf(*currencyOfRewardKey("unbindedGold")), "gold");
    EXPECT_FALSE(currencyOfPriceUnit(14000099) || currencyOfRewardKind(4) ||
                 currencyOfRewardKey(""));
}

TEST_F(KitTest, Gallery) {
    KitSampler& sampler = open();
    TabGroup tabs(sampler.root, {{"first"}, {"second", "secondPanel"}}, {});
    tabs.choose(0);
    setBadge(tabs.button(1), true);
    rank(sampler).select(20);
    setText(&sampler, "title", "登陆第一天");
    showRewards(*sampler.widget("rewards"),
                std::vector<RewardPair>{{"gold", 0, 5000}, {"", 14020401, 5}, {"", 15090002, 1}});
    showClaim(*sampler.widget<Button>("btnClaim"), claimOf(2));
    showPrice(&sampler, "price", Currency::Coins, 1200);
    showLine(*sampler.widget("held"), heldOfNeeded(3, 5));
    // Attribute 6 adds up to 5 + 10 = 15 before and has 20 after; 30 is new and starts from 0;
    // 9999 gives no step.
    const auto steps = attributeSteps({{6, 5}, {6, 10}}, {{30, 6}, {6, 20}, {9999, 1}});
    ASSERT_EQ(steps.size(), 2u);
    EXPECT_EQ(steps[1].value, "0");
    showLine(*sampler.widget("step"), steps[0].runs());
    play(R"(
        wait 0.1
        picture kit.png
        expect text 已领取
        expect text 3/5
        expect text 15 20
        expect no secondPanel
        tap second
        expect secondPanel
    )");
    EXPECT_EQ(tabs.current(), 1);
}

TEST_F(KitTest, AListMakesOnlyRowsInSightAndKeepsItsSelectionById) {
    RowList& list = rank(open());
    EXPECT_LT(filled, 8);
    play("tap text 侠客20号\ndrag 700 320 to 700 630 in 0.5\nwait 3\nexpect no text 侠客20号");
    list.scrollTo(5000);
    play("tap text 侠客5000号");
    EXPECT_EQ(tapped, (std::vector<RowList::Id>{20, 5000}));
    EXPECT_LT(filled, 40);

    // The same id at another index stays chosen; a list without it, as in the last step, clears
    // the selection.
    list.show({7, 5000});
    ASSERT_NE(list.rowOf(5000), nullptr);
    EXPECT_TRUE(partOf(list.rowOf(5000), "chosen")->isVisible());
    EXPECT_FALSE(partOf(list.rowOf(7), "chosen")->isVisible());
    list.show({7});
    EXPECT_FALSE(list.selected());
}

TEST_F(KitTest, ARowUnderAFingerStaysTheRowThatWasPointedAt) {
    RowList& list = rank(open());
    Point second = list.rowOf(20)->toWorld({300, 30});
    the<Touches>().began(1, second);
    // Row 20 moves from second place to first while the finger is down, which would put 30 under
    // it; the release still counts for 20.
    list.show({20, 30, 40});
    passSeconds(0.1);
    the<Touches>().ended(1, second);
    play("wait 0.1\nexpect no text 侠客10号");
    EXPECT_EQ(tapped, std::vector<RowList::Id>{20});
}

TEST_F(KitTest, AShortListChoosesOnceAndIsDraggedRightAfterATap) {
    auto* list = scene->add(make<ListView>(Size{100, 200}));
    auto* model = scene->add(make<Button>("res/public/bag_box_r.png"));
    model->add(make<Widget>())->setName("chosen");
    std::vector<int> chosen;
    ChoiceList choices(*list, *model, [&](int cell) { chosen.push_back(cell); });
    for (int cell = 0; cell < 9; ++cell) choices.add();
    choices.choose(0);
    // Both taps hit cell 1, but it is reported once; the 0 before it comes from choose.
    for (int time = 0; time < 2; ++time) play("finger down 40 60\nfinger up\nwait 0.1");
    EXPECT_EQ(chosen, (std::vector{0, 1}));
    play("finger down 40 60\nfinger move 40 120\nfinger move 40 180\nfinger up\nwait 1");
    EXPECT_GT(list->percent(), 0);
    EXPECT_EQ(chosen.size(), 2u);
}

TEST_F(KitTest, AnAnswerKnowsWhatWasAskedAndEndsWithItsPanel) {
    logIn("小梅");
    KitSampler& sampler = open();
    std::string heard;
    // The inner callback takes about by value, because the answer comes after this function has
    // returned.
    const auto ask = [&](const char* about) {
        return sampler.ask(protocolno::ARENA_SHOW_SHOP, {},
                           [&heard, about](const Value&) { heard += about; });
    };
    EXPECT_TRUE(ask("a"));
    // Refused, because the answer to a is still on its way; after settle the panel may ask again.
    EXPECT_FALSE(ask("b"));
    settle();
    EXPECT_TRUE(ask("c"));
    // Closed before the answer to c arrives, so c is never heard.
    sampler.close();
    settle();
    EXPECT_EQ(heard, "a");
}

TEST_F(KitTest, QuestionsLeadOnOnlyWhenAffirmedWhileTheirOwnerLives) {
    std::string done;
    auto owner = std::make_unique<Owner>();
    askThen(owner.get(), "甲？", [&] { done += "a"; });
    play("tap BtnCancel");
    askThen(owner.get(), std::vector<TipLine>{{"删除"}, {"阿青", colors::Green}},
            [&] { done += "b"; });
    play("expect text 删除阿青\ntap BtnConfirm");
    // The count opens at its limit of 7, and one btnSub makes the 6 seen in done.
    chooseCount(owner.get(), 7, [&](int count) { done += std::to_string(count); });
    play("tap btnSub\ntap btnSure");
    askThen(owner.get(), "丙？", [&] { done += "c"; });
    play("wait 1\nexpect text 丙？");
    // Ending the owner withdraws its open question, and c is never added.
    owner.reset();
    play("wait until gone UIConfirm");
    EXPECT_EQ(done, "b6");
}

TEST_F(KitTest, CountsAndRollsEndExactly) {
    std::vector<std::int64_t> counted;
    Countdown countdown;
    countdown.start(2, [&](std::int64_t left) { counted.push_back(left); });
    int arrivals = 0;
    Roller roller([](double) {});
    roller.rollTo(100, 50, [&] { arrivals += 10; });
    passSeconds(1);
    EXPECT_NEAR(roller.value(), 50, 2);
    // The first roll is at about 50 after a second at 50 per second. Turning round here drops its
    // callback, so arrivals ends at 1 and not 11.
    roller.rollTo(7, 50, [&] { ++arrivals; });
    passSeconds(4);
    EXPECT_EQ(roller.value(), 7);
    EXPECT_EQ(arrivals, 1);
    EXPECT_EQ(counted, (std::vector<std::int64_t>{2, 1, 0}));
}

TEST_F(KitTest, ACountKnowsHowLongTheDeviceHasSlept) {
    std::int64_t shown = 0;
    Countdown countdown;
    countdown.start(100, [&](std::int64_t left) { shown = left; });
    passSeconds(10);
    EXPECT_EQ(shown, 90);
    // The wall clock jumps 60 seconds ahead of the time passed by steps, as after a sleep: 90 - 60
    // - 1 leaves 29.
    clock->setWallClock(clock->wallClock() + 60);
    passSeconds(1);
    EXPECT_NEAR(static_cast<double>(shown), 29, 1);
    // A clock set back gives no time back; only the 10 seconds passed count, and 29 becomes 19.
    clock->setWallClock(clock->wallClock() - 3600);
    passSeconds(10);
    EXPECT_NEAR(static_cast<double>(shown), 19, 1);
    clock->setWallClock(clock->wallClock() + 8 * 3600);
    passSeconds(1);
    EXPECT_EQ(shown, 0);
}

TEST_F(KitTest, EachNewDayIsToldOnce) {
    int days = 0;
    Countdown countdown;
    clock->setWallClock(MkTime(2030, 1, 4, 23, 59, 55));
    countdown.startDaily([&days] { ++days; });
    // It is 00:00:09 now and nothing has been told; the telling comes somewhat after midnight,
    // within the next 60 seconds.
    passSeconds(14);
    EXPECT_EQ(days, 0);
    passSeconds(60);
    EXPECT_EQ(days, 1);
    // A jump of a whole day is told once too.
    clock->setWallClock(clock->wallClock() + SecondsOfDay);
    passSeconds(60);
    EXPECT_EQ(days, 2);
}

TEST_F(KitTest, APreviewShowsOnlyTheFigureAskedForLast) {
    Node* const box = scene->add(make<Panel>(Size{200, 300}));
    FigurePreview preview(*box);
    std::string shown;
    for (const char* id : {"20000001", "20000002"}) {
        // The second request overtakes the first while it loads, so the first neither reports nor
        // stays in the cache.
        preview.show(id, {}, [&shown, id](Armature&) { shown += id; });
    }
    stepUntil([] { return !the<ArmatureCache>().isLoading(); });
    EXPECT_EQ(shown, "20000002");
    EXPECT_EQ(box->children().size(), 1u);
    EXPECT_FALSE(the<ArmatureCache>().has("20000001"));
    preview.show("nobody", {});
    EXPECT_TRUE(box->children().empty());
}

TEST_F(KitTest, AResultFollowsItsEffectWhateverTheFigureLacks) {
    for (const char* figure : {"26000002", "missing"}) {
        std::string told;
        Node* const stage = scene->add(make<Node>());
        Flourish{.figure = figure,
                 .event = "never",
                 .atEvent = [&] { told += "event "; },
                 .atEnd = [&] { told += "end"; }}
            .playOn(*stage);
        // A missing figure leads to both callbacks at once, an existing one only in the course of
        // playing. The std::string makes the comparison one of text and not of pointers.
        EXPECT_EQ(told.empty(), figure != std::string("missing"));
        passSeconds(5);
        // atEvent is called even when the figure does not send the event, and it comes before
        // atEnd.
        EXPECT_EQ(told, "event end");
        EXPECT_TRUE(stage->children().empty());
    }
}

}  // namespace
}  // namespace game
