/*
 * Checks behaviour trees tick by tick, by comparing text. A test builds a tree from scripted
 * leaves, ticks it, and compares which leaves ran and what the tree answered with a string such as
 * "ab:W bc:F". The leaves and the fixture share one string, which is emptied before a tick and
 * read after it, so the order of the letters is the order of the calls. Conditions read a flag of
 * the fixture when they are asked, so a test can change the outcome between two ticks of the same
 * tree.
 */
#include <gtest/gtest.h>

#include "engine/base/Errors.h"
#include "engine/base/Random.h"
#include "src/world/ai/library/BTNodeActionFilter.h"
#include "src/world/ai/library/BTNodeParallel.h"
#include "src/world/ai/library/Drawing.h"

namespace game {

namespace {

using namespace bt;

/// Trees of leaves that answer by a script, written with S, F and W for success, failure and wait.
class TreeTest : public testing::Test {
protected:
    TreeTest() { engine::the<engine::Random>().seed(1); }
    ~TreeTest() override { engine::Services::clear(); }

    /// Gives the answers of its script one after the other, the last for ever. It notes its name in
    /// `done` when it is ticked, and its name and "!" when it is stopped.
    struct Leaf : BTNodeBase {
        Leaf(std::string& done, char name, std::string script)
            : done(done), name(name), script(std::move(script)) {}

        // The letter's place in Letters is cast to the answer, so S, F and W must stand there in
        // the order of the values of BTree. The last letter is not erased: "WS" gives W, then S
        // from then on. A script must not be empty, since its front is read unchecked.
        BTree run() override {
            done += name;
            const char next = script.front();
            if (script.size() > 1) script.erase(0, 1);
            return answer(static_cast<BTree>(Letters.find(next)));
        }
        bool isActionCanBeStop() override { return canBeStopped; }
        void stopAction() override { done += {name, '!'}; }

        std::string& done;
        char name;
        std::string script;
        bool canBeStopped = true;
    };

    std::shared_ptr<Leaf> leaf(char name, std::string script) {
        return std::make_shared<Leaf>(done, name, std::move(script));
    }
    /// What was done in each tick, and what the tree answered: "ab:W b:S".
    std::string tick(const BTNode& tree, int times = 1) {
        std::string told;
        for (int count = 0; count < times; ++count) {
            done.clear();
            const char result = Letters[static_cast<std::size_t>(tree->doAction())];
            told += (told.empty() ? "" : " ") + done + ":" + result;
        }
        return told;
    }

    static constexpr std::string_view Letters = "SFW";
    std::string done;
    bool isAllowed = true;
    const BTNodeCondition allowed = when([this] { return isAllowed; });
};

}  // namespace

TEST_F(TreeTest, ACompositeTakesUpTheChildThatWaitedAndThenBeginsAnew) {
    EXPECT_EQ(tick(selector({leaf('a', "FS"), leaf('b', "WF"), leaf('c', "F")}), 3),
              "ab:W bc:F a:S");
    EXPECT_EQ(tick(sequence({leaf('a', "SF"), leaf('b', "WS"), leaf('c', "S")}), 3),
              "ab:W bc:S a:F");
}

TEST_F(TreeTest, APreconditionStopsWhatRunsUnlessThatCannotBeStopped) {
    const auto attack = leaf('b', "W");
    const BTNode tree = onlyWhile(allowed, sequence({leaf('a', "S"), attack}));
    EXPECT_EQ(tick(tree), "ab:W");
    // The attack refuses to be stopped, so it is ticked on although the precondition no longer
    // holds. Once it gives way it is stopped a single time, and the next permitted run begins with
    // a again.
    isAllowed = attack->canBeStopped = false;
    EXPECT_EQ(tick(tree), "b:W");
    attack->canBeStopped = true;
    EXPECT_EQ(tick(tree, 2), "b!:F :F");
    isAllowed = true;
    EXPECT_EQ(tick(tree), "ab:W");
}

TEST_F(TreeTest, ChanceDrawsOneChildForARunAndMayDrawNone) {
    const BTNode tree =
        byChance({{0.3, leaf('a', "F")}, {0, leaf('z', "S")}, {0.5, leaf('b', "S")}});
    // The weights add up to 0.8, and the remaining 0.2 draws no child and succeeds: ":S" in about
    // 400 of 2000 runs. Three different outcomes mean that z, with its weight of 0, never came.
    // The margin of 80 is more than three standard deviations, the widest being about 22.
    std::map<std::string, int> seen;
    for (int run = 0; run < 2000; ++run) ++seen[tick(tree)];
    EXPECT_EQ(seen.size(), 3u);
    EXPECT_NEAR(seen["a:F"], 600, 80);
    EXPECT_NEAR(seen["b:S"], 1000, 80);
    EXPECT_NEAR(seen[":S"], 400, 80);

    // Both leaves wait for ever, so the 20 ticks are one run and must stay with the child drawn
    // first.
    const std::string kept = tick(byChance({{0.5, leaf('a', "W")}, {0.5, leaf('b', "W")}}), 20);
    EXPECT_TRUE(kept.find('a') == std::string::npos || kept.find('b') == std::string::npos) << kept;
}

// In floating point 1 - 0.8 - 0.2 falls a hair below zero, and the first total is about 1e-12
// above 1; both are let through. The second set adds up to 1 again, but by a weight of -0.2, so
// looking at the total alone would not be enough to refuse it.
TEST_F(TreeTest, WeightsMayBeOffByTheirRoundingButNoMore) {
    const BTNode any = leaf('a', "S");
    EXPECT_NO_THROW(byChance({{0.1, any}, {0.2, any}, {0.7 + 1e-12, any}, {1 - 0.8 - 0.2, any}}));
    EXPECT_THROW(byChance({{0.6, any}, {0.6, any}, {1 - 0.6 - 0.6, any}}), engine::Error);
}

TEST_F(TreeTest, AParallelNodeWaitsForAllAndThenAsksItsPolicy) {
    const auto parallel = [this](BTNodeParallel::Policy policy) {
        return std::make_shared<BTNodeParallel>(
            std::vector<BTNode>{leaf('a', "S"), leaf('b', "WWSW"), leaf('c', "F")}, policy);
    };
    EXPECT_EQ(tick(parallel(BTNodeParallel::POLICY_FAIL_ON_ONE), 3), "abc:W b:W b:F");
    const BTNode tree = onlyWhile(allowed, parallel(BTNodeParallel::POLICY_FAIL_ON_ALL));
    // The same answers that failed under the other policy succeed here, because only c failed. The
    // fourth tick is a new run and ticks all three again; when it is broken off, b alone is
    // stopped, as a and c have finished.
    EXPECT_EQ(tick(tree, 4), "abc:W b:W b:S abc:W");
    isAllowed = false;
    EXPECT_EQ(tick(tree), "b!:F");
}

TEST_F(TreeTest, ALoopGoesOnUntilItsChildFailsAndLeavesAWaitingChildAlone) {
    EXPECT_EQ(tick(loop(leaf('a', "SWF")), 3), "a:W a:W a:F");
    const BTNode patrol = onlyWhile(allowed, loop(leaf('a', "W")));
    const BTNode wait = waitWhile(allowed);
    EXPECT_EQ(tick(patrol) + " " + tick(wait), "a:W :W");
    // The leaf could be stopped, yet no "a!" appears: the loop ends without stopping its child.
    isAllowed = false;
    EXPECT_EQ(tick(patrol) + " " + tick(wait), ":F :S");
}

TEST_F(TreeTest, IfDoAsksOnceAndSucceedsHoweverItsActionEnds) {
    const BTNode tree = ifDo(allowed, leaf('a', "WF"));
    EXPECT_EQ(tick(tree), "a:W");
    // The action is under way, so the condition is not asked again until the next run, which then
    // fails without ticking the leaf.
    isAllowed = false;
    EXPECT_EQ(tick(tree, 2), "a:S :F");
    EXPECT_EQ(tick(alwaysSucceed(leaf('a', "WF")), 2), "a:W a:S");
}

TEST_F(TreeTest, AFilterPicksOnceForARun) {
    // Taken from the back: the leaf first, then null, which makes the run fail. Three ticks use up
    // exactly these two picks; a pick for every tick would run the list empty.
    std::vector<BTNode> picks = {nullptr, leaf('a', "WS")};
    const BTNode tree = std::make_shared<BTNodeActionFilter>([&] {
        const BTNode picked = picks.back();
        picks.pop_back();
        return picked;
    });
    EXPECT_EQ(tick(tree, 3), "a:W a:S :F");
}

TEST_F(TreeTest, ConditionsAreAskedInOrderAndNoFurtherThanNeeded) {
    const auto asked = [this](char name, bool isSo) {
        // The comma notes the name and then returns isSo. As a is false, b is skipped, and as !c
        // is true, d is skipped.
        return when([this, name, isSo] { return done += name, isSo; });
    };
    EXPECT_EQ(tick(holds((asked('a', false) && asked('b', true)) || !asked('c', false) ||
                         asked('d', true))),
              "ac:S");
    EXPECT_EQ(tick(onlyWhile(!allowed, holds(allowed))), ":S") << "a leaf heeds no precondition";
}

}  // namespace game
