/*
 * Checks the short notices that rise over a scene: stacks for the role's messages and for things
 * obtained, and a separate place for refused presses. The tests call Tips directly and then count
 * or measure the nodes in the tips layer of the running scene. They tell gains, which are repeated
 * line by line, from refusals, which are shown once however often they come.
 */
#include "src/ui/notices/UITips.h"
#include "tests/play/ScreenTest.h"

using namespace engine;

namespace game {
namespace {

using TipsTest = ScreenTest;

/// The lines of a stack from the base up.
std::vector<float> heights(const Node* stack) {
    std::vector<float> found;
    for (const auto& line : stack->children()) found.push_back(line->y());
    // Sorted, so that the comparison does not depend on the order in which the stack keeps its
    // children.
    std::ranges::sort(found);
    return found;
}

// Looks the layer up in the current scene at each call; a pointer kept over a change of scene
// would belong to the old one.
const UITips* layer() {
    return dynamic_cast<UITips*>(the<SceneMgr>().getScene()->tipsLayer.get());
}

TEST_F(TipsTest, NewerLinesPushOlderOnesUp) {
    // The stack holds four lines, 24 apart, so the fifth drops 甲. The 4 is the time in seconds:
    // the lines are still there after 3.9 and gone a second later.
    for (const char* text : {"甲", "乙", "丙", "丁", "戊"}) the<Tips>().showRoleTips({{text}}, 4);
    EXPECT_EQ(heights(layer()->roleTips), (std::vector<float>{0, 24, 48, 72}));
    play("expect no text 甲\nexpect text 戊");
    passSeconds(3.9);
    play("expect text 戊");
    passSeconds(1);
    EXPECT_TRUE(layer()->roleTips->children().empty());

    for (const char* text : {"甲", "乙", "丙"}) the<Tips>().showObtainItemTips({{"获得 "}, {text}});
    EXPECT_EQ(heights(layer()->obtainItemTips), (std::vector<float>{0, 20, 40}));
    play("expect text 获得 甲");
}

TEST_F(TipsTest, LongWordsWrapAndNothingLeavesTheScreen) {
    logIn("小梅");
    const std::string sentence = "这一句话很长，长到一行里怎么也放不下，";
    for (const char* text : {"甲", "乙", "丙"}) the<Tips>().showRoleTips({{text}}, 4);
    the<Tips>().showRoleTips({{sentence + sentence}}, 4);
    play("wait 0.1\npicture notices.png\nexpect text 甲");
    const Node& stack = *layer()->roleTips;
    // Even the wrapped line must stay within a width of 460, and the top of the pile must not pass
    // 640, the upper edge.
    for (const auto& line : stack.children()) {
        const Node& frame = *partOf(line.get(), "tipsFrame");
        const Size size = frame.contentSize();
        EXPECT_LE(size.width, 460);
        EXPECT_LE(frame.toWorld({0, size.height}).y, 640);
    }
}

TEST_F(TipsTest, EqualGainsAreAllTold) {
    for (int time = 0; time < 3; ++time)
        the<Tips>().showRoleTips({{"获得 "}, {"石头", colors::Yellow}});
    EXPECT_EQ(layer()->roleTips->children().size(), 3);
}

TEST_F(TipsTest, ARefusalSaidAgainStaysLongerInsteadOfComingTwice) {
    // Each repetition comes 0.9 seconds after the last and starts the time of the one line anew.
    // Without that it would be gone before the check below, 2.7 seconds after it first appeared.
    for (int time = 0; time < 3; ++time) {
        the<Tips>().showRoleTips({{"金币"}, {"不足", colors::Red}});
        EXPECT_EQ(layer()->roleTips->children().size(), 1);
        passSeconds(0.9);
    }
    play("expect text 不足\nwait 1\nexpect no text 不足");
}

TEST_F(TipsTest, ARefusedPressIsToldOnceHoweverOftenItIsTried) {
    // A different reason does not add a second line either; the first one stays.
    for (const char* reason : {"能量值不够", "能量值不够", "连击数不够"}) {
        the<Tips>().showPressTip(reason);
        EXPECT_EQ(layer()->pressTips->children().size(), 1);
    }
    play("expect text 能量值不够");
}

TEST_F(TipsTest, WhatTheLastBlowHasBroughtIsToldAfterIt) {
    // While time runs slowly the notice waits, and its own time does not pass. It appears when the
    // scale is back at 1 and then lasts as usual.
    the<Director>().setTimeScale(0.5);
    the<Tips>().showRoleTips({{"甲"}});
    play("wait 3\nexpect no text 甲");
    the<Director>().setTimeScale(1);
    play("wait 0.9\nexpect text 甲\nwait 1\nexpect no text 甲");
}

TEST_F(TipsTest, ANewSceneBeginsWithoutNotices) {
    the<Tips>().showRoleTips({{"甲"}});
    the<SceneMgr>().runEmptyScene();
    // The new scene has not taken over before the next step, so this notice still goes to the old
    // one and vanishes with it.
    the<Tips>().showRoleTips({{"太早"}});
    steps(1);
    the<Tips>().showRoleTips({{"乙"}});
    play("expect text 乙\nexpect no text 甲\nexpect no text 太早");
}

}  // namespace
}  // namespace game
