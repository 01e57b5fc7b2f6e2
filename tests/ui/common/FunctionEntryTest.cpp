/*
 * Opens the screen that holds the tabs and checks which page it shows beside itself. Two empty
 * pages are registered under UIRole and UIBag, so that the tabs bring these up. What is unlocked
 * in OpenIconMgr beforehand decides which tabs exist.
 */
#include "src/state/guide/OpenIconMgr.h"
#include "src/ui/common/UIEffect.h"
#include "src/ui/common/UIFunctionEntry.h"
#include "tests/play/ScreenTest.h"

using namespace engine;

namespace game {
namespace {

class UIRolePage : public UIBase {
public:
    UIRolePage() : UIBase("") {}
};
class UIBagPage : public UIBase {
public:
    UIBagPage() : UIBase("") {}
};

class FunctionEntryTest : public ScreenTest {
protected:
    FunctionEntryTest() {
        screens.addScreenType("UIRole", [](const Value&) { return make<UIRolePage>(); });
        screens.addScreenType("UIBag", [](const Value&) { return make<UIBagPage>(); });
    }
    void unlock(const std::string& key) { the<OpenIconMgr>().insertToOpenList(key); }
    UIMgr& screens = the<UIMgr>();
};

TEST_F(FunctionEntryTest, ShowsOneScreenAtATime) {
    unlock("juese");
    unlock("beibao");
    screens.open<UIFunctionEntry>();
    play(R"(
        wait for UIRolePage
        picture function-entry.png
        tap tab2
        wait for UIBagPage
        wait until gone UIRolePage
        tap tab2
        expect UIBagPage
    )");
    EXPECT_EQ(screens.getUICount(), 2);
    // Closing the entry takes its open page along: the count falls from 2 to 0 at once, while the
    // node itself may need longer to go.
    screens.getUIByType("UIFunctionEntry")->close();
    EXPECT_EQ(screens.getUICount(), 0);
    play("wait until gone UIFunctionEntry");
}

TEST_F(FunctionEntryTest, ShowsOnlyWhatIsUnlocked) {
    screens.open<UIFunctionEntry>();
    EXPECT_EQ(screens.getUICount(), 1);
    screens.close();
    steps(2);
    unlock("beibao");
    // Tabs keep their numbers: with only beibao unlocked, its tab is still tab2.
    screens.open<UIFunctionEntry>(2);
    play("expect UIBagPage\nexpect no tab1\nexpect tab2");
}

TEST_F(FunctionEntryTest, AnEffectPlaysOnceAndLeaves) {
    EXPECT_EQ(UIEffect::create(""), nullptr);
    int ended = 0;
    for (int i = 0; i < 2; ++i) {
        const auto effect = UIEffect::create("26000020");
        ASSERT_NE(effect, nullptr);
        scene->addChild(effect);
        effect->playerAction([&ended] { ++ended; });
    }
    play("expect UIEffect\nwait until gone UIEffect");
    // One call for each of the two effects, none repeated.
    EXPECT_EQ(ended, 2);
}

}  // namespace
}  // namespace game
