/*
 * Checks when the buttons of the main menu open and when their opening is celebrated. Buttons open
 * through initOpenList, which works from the quests known at that moment, or through a single
 * quest or a rise in level. Opening and celebrating are separate steps: a button enters the open
 * list at once, but its celebration waits until the menu is there. The fixture plays the menu
 * itself, so a test sets the two flags and reads which icons were handed to openIcon.
 */
#include "src/rules/quests/QuestRules.h"
#include "src/state/followers/MenuHud.h"
#include "src/state/guide/OpenIconMgr.h"
#include "src/state/quests/CacheTask.h"
#include "tests/state/Played.h"

namespace game {
namespace {

class OpenIconTest : public Played, public MenuHud {
protected:
    // Lends the fixture as the menu, so that the manager's questions and celebrations end up in
    // the overrides below.
    OpenIconTest() { engine::Services::lend<MenuHud>(*this); }
    bool hasMenu() const override { return isInTown; }
    bool isUnlocking() const override { return isFlying; }
    void showGuidePointer(bool) override {}
    void openIcon(const std::string& key) override { celebrated.push_back(key); }

    OpenIconMgr& icons = the<OpenIconMgr>();
    bool isInTown = true;
    bool isFlying = false;
    std::vector<std::string> celebrated;
};

TEST_F(OpenIconTest, AllThatLiesBehindTheMainQuestIsOpen) {
    the<CacheTask>().setTaskData(Value::table({{16000019, Value::table({{"state", 4}})}}));
    icons.initOpenList();
    EXPECT_EQ(icons.getOpenList(),
              (std::set<std::string>{"beibao", "renwu", "shangcheng", "juese", "huodong", "jineng",
                                     "qianghua", "fanpai", "qiandao", "zuoqi", "haoyou"}));
}

TEST_F(OpenIconTest, AButtonMayOpenAsSoonAsItsQuestIsAccepted) {
    the<Tables>().TB_mainMenu.read("buttonId | buttonIcon | acceptQuestId\n1 | douqi | 16000019\n");
    const auto isOpenAt = [this](int quest, int state) {
        // The quests must be set before initOpenList, which reads them.
        the<CacheTask>().setTaskData(Value::table({{quest, Value::table({{"state", state}})}}));
        icons.initOpenList();
        return icons.getOpenList().contains("douqi");
    };
    // Even a completed predecessor is not enough, nor is the quest being on offer; the button
    // opens once 16000019 itself is accepted.
    EXPECT_FALSE(isOpenAt(16000018, QUEST_STATUS_COMPLETE));
    EXPECT_FALSE(isOpenAt(16000019, QUEST_STATUS_AVAILABLE));
    EXPECT_TRUE(isOpenAt(16000019, QUEST_STATUS_INCOMPLETE));
}

TEST_F(OpenIconTest, WhatNoTableKnowsIsCalledNotOpenYet) {
    EXPECT_EQ(icons.whenOpen("nothing"), "尚未开启");
    EXPECT_EQ(questAhead(the<Tables>(), 77), "尚未开启");
}

TEST_F(OpenIconTest, AMainQuestUnlocksItsButtonForGood) {
    show<engine::Node>("UITask");
    icons.openIconByTask(16000007);
    // Quest 16000007 unlocks no button, so the quest screen may stay; it is closed once a button
    // is to be shown.
    EXPECT_TRUE(screens->open.contains("UITask"));
    icons.openIconByTask(16000008);
    icons.openIconByTask(16000010);
    EXPECT_FALSE(screens->open.contains("UITask"));
    EXPECT_EQ(celebrated, (std::vector<std::string>{"qianghua", "fanpai"}));
    // Lets what was sent arrive first, as the list after the new login has to come from what was
    // stored.
    settle();
    logIn("小梅");
    EXPECT_EQ(icons.getOpenList(), (std::set<std::string>{"qianghua", "fanpai"}));
}

TEST_F(OpenIconTest, WhatIsReachedInAFightIsCelebratedInTown) {
    the<Tables>().TB_mainMenu.read(
        "buttonId | buttonIcon | openLevel | finishQuestId\n9 | shijieshijian | 30 |\n10 | "
        "qianghua | "
        "| 16000008\n");
    isInTown = false;
    // The button asks for level 30. A rise from 30 to 31 starts there and does not cross it, while
    // 27 to 31 does.
    icons.openIconByLevel(30, 31);
    EXPECT_FALSE(icons.checkIfInOpenList("shijieshijian"));
    // A quest's reward may lift one over the level.
    icons.openIconByLevel(27, 31);
    EXPECT_TRUE(icons.checkIfInOpenList("shijieshijian"));
    // Other screens are held back as long as an opened button still waits for its celebration.
    EXPECT_FALSE(icons.isCanOpenOtherUI());

    isInTown = true;
    icons.checkIfOpenIconNow();
    // The second call must find nothing left to celebrate.
    icons.checkIfOpenIconNow();
    EXPECT_EQ(celebrated, std::vector<std::string>{"shijieshijian"});
    isFlying = true;
    EXPECT_FALSE(icons.isCanOpenOtherUI()) << "a screen would cover the button's place";
    isFlying = false;
    EXPECT_TRUE(icons.isCanOpenOtherUI());

    // So is a quest whose hand-in was answered late.
    isInTown = false;
    icons.openIconByTask(16000008);
    isInTown = true;
    icons.checkIfOpenIconNow();
    EXPECT_EQ(celebrated.back(), "qianghua");
}

}  // namespace
}  // namespace game
