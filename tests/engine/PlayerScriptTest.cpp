/*
 * Plays written scripts against a scene and checks what the player would have caused.
 * PlayerScript::follow() carries out the lines and returns an empty string on success or a message
 * about the line that failed. The buttons of the fixture add their title to a string when a touch
 * ends on them, so that string tells which were pressed and in what order.
 */
#include "engine/input/Keys.h"
#include "engine/play/PlayerScript.h"
#include "engine/widget/Widgets.h"
#include "tests/engine/Game.h"

using namespace engine;

namespace {

// Has no name set: the scripts find it by the name of its class.
class UIShop : public Node {};

class PlayerScriptTest : public Game {
protected:
    Button* button(Node* parent, const std::string& name, const std::string& title, Point place) {
        Button* made = parent->add(make<Button>());
        made->setName(name);
        made->setTitle(title);
        made->setContentSize({100, 50});
        made->setPosition(place);
        made->setTouchEnabled(true);
        made->setTouchListener([this, title](Widget&, TouchPhase phase) {
            if (phase == TouchPhase::Ended) deeds += title + ' ';
        });
        return made;
    }

    PlayerScript player;
    std::string deeds;
};

}  // namespace

TEST_F(PlayerScriptTest, TwoFingersHoldTwoButtons) {
    button(scene, "left", "走", {100, 100});
    button(scene, "right", "打", {900, 100});
    EXPECT_EQ(player.follow("finger down left\nfinger 2 down right\nfinger 2 up"), "");
    EXPECT_EQ(deeds, "打 ");
    // The first finger is moved off its button before it lifts, so the press doesn't count.
    EXPECT_EQ(player.follow("finger move 500 500\nfinger up"), "");
    EXPECT_EQ(deeds, "打 ");
    // No finger is down any more, so lifting one is an error.
    EXPECT_NE(player.follow("finger up"), "");
}

TEST_F(PlayerScriptTest, TheWheelRollsTheListUnderThePointerUnlessItIsCovered) {
    auto* list = scene->add(make<ScrollView>(Size{300, 200}));
    list->setInnerSize({300, 2000});
    list->setAnchor({0, 0});
    // The window shows the top 200 of the 2000, from 1800 up, so the row at 1900 appears at height
    // 100. The cover is later put on that same spot.
    button(&list->inner(), "row", "行", {150, 1900});
    EXPECT_EQ(player.follow("wheel 3 over 600 100\nwait 2"), "");
    EXPECT_EQ(list->percent(), 0);
    // The wait lets the rolling come to rest, since the percent is compared exactly further down.
    EXPECT_EQ(player.follow("wheel 3 over row\nwait 2"), "");
    const float rolled = list->percent();
    EXPECT_GT(rolled, 5);
    button(scene, "cover", "盖", {150, 100});
    EXPECT_EQ(player.follow("wheel 3 over cover\nwait 2"), "");
    EXPECT_EQ(list->percent(), rolled);
    EXPECT_EQ(deeds, "");
}

TEST_F(PlayerScriptTest, TapsWhatAPlayerSees) {
    Node* shop = scene->add(make<UIShop>());
    button(shop, "btnBuy", "剑", {300, 400});
    button(shop, "btnBuy", "盾", {500, 400});
    button(shop, "btnBuy", "药", {300, 300});
    button(shop, "btnBuy", "hidden", {300, 500})->setVisible(false);
    button(shop, "btnBuy", "outside", {3000, 500});
    EXPECT_EQ(player.follow(R"(
        # Buys everything once.
        wait for UIShop
        tap btnBuy
        tap btnBuy 1
        tap btnBuy 2
        tap text 盾
        tap 300 400
        expect text 药
        expect no text hidden
    )"),
              "");
    // The plain tap meets 药, number 1 is 剑 and number 2 is 盾; then come the tap by text and the
    // one by position. The hidden button and the one at x 3000 are not pressed.
    EXPECT_EQ(deeds, "药 剑 盾 盾 剑 ");
}

TEST_F(PlayerScriptTest, WaitsForWhatComesAndGoes) {
    // The button is missing when the script starts, so the tap itself has to wait for it.
    scene->runAction(act::sequence(act::wait(3), act::call([this] {
                                       button(scene->add(make<UIShop>()), "btn", "开", {200, 200});
                                   }),
                                   act::wait(3),
                                   act::call([this] { scene->removeAllChildren(); })));
    EXPECT_EQ(player.follow("tap btn\nwait until gone UIShop"), "");
    EXPECT_EQ(deeds, "开 ");
}

TEST_F(PlayerScriptTest, WritesAndWalks) {
    auto* box = scene->add(make<EditBox>(Size{200, 40}));
    box->setName("name");
    box->setTouchEnabled(true);
    box->setPosition({300, 300});
    std::string keys;
    the<Keys>().listen(scene, [&](char key, bool pressed) { keys += pressed ? key : '.'; });
    const auto before = the<Director>().stepCount();
    EXPECT_EQ(player.follow(
                  "tap name\ntype 云 游客\npress backspace\npress enter\nhold w d 1.5\npress j"),
              "");
    // Backspace takes away one whole character, not one of its bytes.
    EXPECT_EQ(box->text(), "云 游");
    // Both keys go down together and come up together, and then j is pressed and released. What
    // was typed into the box doesn't reach this listener.
    EXPECT_EQ(keys, "wd..j.");
    EXPECT_GE(the<Director>().stepCount() - before, 60);
}

TEST_F(PlayerScriptTest, TellsTheLineAndWhatIsShown) {
    button(scene->add(make<UIShop>()), "btnClose", "关闭", {200, 200});
    const std::string lost = player.follow("tap btnClose\n\npatience 0.5\ntap btnOpen");
    for (const char* part : {"line 4, tap btnOpen", "UIShop", "btnClose", "关闭"}) {
        EXPECT_NE(lost.find(part), std::string::npos) << lost;
    }
    // An unknown command is found before the script begins: the tap in its first line isn't
    // carried out, as the single 关闭 at the end shows.
    EXPECT_EQ(player.follow("tap btnClose\njump high"), "line 2: there is no command \"jump\"");
    for (const char* line :
         {"expect UIBag", "expect no UIShop", "type a", "hold w", "hold up 2", "wait long",
          "drag 1 1 to 2 2", "wait for text 打开", "mash j", "mash j until UIBag"}) {
        EXPECT_NE(player.follow(line), "") << line;
    }
    EXPECT_EQ(deeds, "关闭 ");
}
