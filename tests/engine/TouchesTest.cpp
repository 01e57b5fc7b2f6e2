/*
 * Checks who hears a finger, first with plain handlers on nodes, then with buttons, and at the end
 * who hears the keys. Handlers are asked from the lowest priority number up and, at equal
 * priority, from the topmost node down; one that claims and swallows a touch keeps it from those
 * after it. The tests send fingers through the touches service, and the handlers write what they
 * hear into a log that is compared and emptied. For buttons time matters too, since a second tap
 * soon after the first may be dropped.
 */
#include "engine/input/Keys.h"
#include "engine/input/Touches.h"
#include "engine/widget/Button.h"
#include "tests/engine/Game.h"

using namespace engine;

namespace {

class TouchesTest : public Game {
protected:
    // A handler that notes what it hears and claims the touches inside its box.
    std::shared_ptr<TouchHandler> listen(Node* node, const std::string& name, Rect box,
                                         int priority = 0, bool swallows = true) {
        return touches.add(
            node,
            [this, name, box](const Touch& touch) {
                // Only the beginning is checked against the box; a finger once claimed is heard
                // wherever it goes.
                if (touch.phase == TouchPhase::Began && !box.contains(touch.place)) return false;
                // Indexed with the number of the phase, so the order must match TouchPhase.
                constexpr const char* Phases[] = {" down", " moved", " up", " cancelled"};
                heard.push_back(name + Phases[static_cast<int>(touch.phase)]);
                return true;
            },
            priority, swallows);
    }
    std::shared_ptr<TouchHandler> listen(const std::string& name, Rect box, int priority = 0,
                                         bool swallows = true) {
        return listen(scene->add(make<Node>()), name, box, priority, swallows);
    }
    // What was heard since the last time.
    std::vector<std::string> said() { return std::exchange(heard, {}); }

    Touches& touches = the<Touches>();
    std::vector<std::string> heard;
};

using Said = std::vector<std::string>;
constexpr Rect Everywhere{0, 0, 1136, 640};

}  // namespace

TEST_F(TouchesTest, LockScreenWidgetAndStickUnderOneFinger) {
    const auto lock = listen("lock", Everywhere, -299);
    listen("stick", {0, 0, 300, 300}, 1, false);
    Node* screen = scene->add(make<Node>());
    const auto screenHandler = listen(screen, "screen", {0, 0, 200, 200});
    const auto widget = listen(screen->add(make<Node>()), "widget", {0, 0, 100, 100});

    touches.tap({50, 50});
    EXPECT_EQ(said(), (Said{"lock down", "lock up"}));
    touches.remove(lock);
    touches.tap({50, 50});
    EXPECT_EQ(said(), (Said{"widget down", "widget up"}));
    touches.tap({150, 150});
    EXPECT_EQ(said(), (Said{"screen down", "screen up"}));
    touches.tap({250, 250});
    EXPECT_EQ(said(), (Said{"stick down", "stick up"}));
    widget->enabled = false;
    screenHandler->enabled = false;
    touches.tap({50, 50});
    EXPECT_EQ(said(), (Said{"stick down", "stick up"}));

    touches.began(0, {50, 50});
    listen("late lock", Everywhere, -299);
    touches.moved(0, {60, 60});
    touches.ended(0, {60, 60});
    EXPECT_EQ(said(), (Said{"stick down", "stick moved", "stick up"}));
}

TEST_F(TouchesTest, AFingerThatNobodyHasComesToWhoeverIsBehindAllOthersAsItMoves) {
    touches.began(0, {50, 50});
    listen("stick", Everywhere, 1, false);
    Node* screen = scene->add(make<Node>());
    screen->setContentSize({300, 300});
    listen(screen, "screen", Everywhere);
    // The finger has no owner yet, so it is offered again as it moves, but the screen's area
    // covers the stick.
    touches.moved(0, {60, 60});
    EXPECT_EQ(said(), Said{}) << "a screen lies over the stick";
    screen->removeFromParent();
    // The first move after the screen has gone is given to the stick as a beginning, so it hears
    // "down" and not "moved".
    touches.moved(0, {70, 70});
    touches.moved(0, {80, 80});
    touches.ended(0, {80, 80});
    EXPECT_EQ(said(), (Said{"stick down", "stick moved", "stick up"}));

    Node* oldStick = scene->add(make<Node>());
    listen(oldStick, "old stick", Everywhere, -1);
    touches.began(0, {50, 50});
    // Losing its node, the old stick hears no "cancelled"; the finger is free again and goes to
    // the other stick with the next move.
    oldStick->removeFromParent();
    touches.moved(0, {60, 60});
    EXPECT_EQ(said(), (Said{"old stick down", "stick down"}));
}

TEST_F(TouchesTest, ASecondTapOutOfHabitReachesNothingThatTheFirstHasBrought) {
    int taps = 0;
    const auto add = [&](const std::string& title, int row = 0, int z = 0) {
        Widget* const holder = scene->add(make<Widget>(), z);
        // The row number stands on the holder, not on the button, so telling two rows apart means
        // looking at what the button stands in.
        holder->setTag(row);
        auto* button = holder->add(make<Button>());
        button->setContentSize({200, 200});
        button->setTitle(title);
        button->setTouchListener(onTap([&taps] { ++taps; }));
        return button;
    };
    constexpr Point Place{50, 50};
    const auto tapTwice = [&](const std::function<void(Button&)>& change, Point away = {},
                              double after = 0.4) {
        scene->removeAllChildren();
        // 20 steps, 0.5 s, keep the last pair of taps from reaching into this one. Two of the
        // buttons added next lie behind the third, so a second tap that fell through to them would
        // be counted as well.
        steps(20);
        add("领取", 0, -1);
        add("关闭", 0, -1);
        Button* const button = add("关闭", 7);
        taps = 0;
        touches.tap(Place);
        change(*button);
        // 0.4 / 0.025 = 16 steps; lround keeps a quotient just below 16 from becoming 15.
        steps(static_cast<int>(std::lround(after / Director::StepSeconds)));
        touches.tap(Place + away);
        return taps == 2;
    };
    const auto nothing = [](Button&) {};
    const auto retitle = [](Button& button) { button.setTitle("休息"); };
    const auto close = [](Button& button) { button.parent()->removeFromParent(); };
    const auto replace = [&](int row) {
        return [&add, close, row](Button& button) {
            close(button);
            add("关闭", row);
        };
    };
    EXPECT_TRUE(tapTwice(nothing));
    EXPECT_FALSE(tapTwice(retitle));
    EXPECT_TRUE(tapTwice(replace(7))) << "a list that was filled anew has the same row there";
    EXPECT_FALSE(tapTwice(replace(8))) << "the next row has moved up";
    EXPECT_FALSE(tapTwice([&](Button&) { add("购买"); }));
    EXPECT_TRUE(tapTwice(retitle, {40, 0})) << "another place is meant";
    EXPECT_TRUE(tapTwice(retitle, {}, 0.45)) << "it could be read";
    // The other thumb rests on the stick meanwhile.
    for (const auto& change : std::vector<std::function<void(Button&)>>{
             retitle, [&](Button&) { touches.missSecondTap(); }}) {
        constexpr Point Stick{900, 100};
        touches.began(1, Stick);
        EXPECT_FALSE(tapTwice([&](Button& button) {
            touches.ended(1, Stick);
            change(button);
        }));
    }
    touches.hearsEachTap = [] { return true; };
    EXPECT_TRUE(tapTwice(retitle));
}

TEST_F(TouchesTest, AButtonThatChangesUnderTheSecondTapIsNotPressed) {
    constexpr Point Place{50, 50};
    int taps = 0;
    auto* const button = scene->add(make<Button>());
    button->setContentSize({200, 200});
    button->setTitle("激活");
    button->setTouchListener(onTap([&taps] { ++taps; }));
    touches.tap(Place);
    steps(8);
    // At this moment the title is still the one that was tapped before. It changes while the
    // finger is down, so what stands there has to be compared again at the lift.
    touches.began(0, Place);
    button->setTitle("升星");
    touches.ended(0, Place);
    EXPECT_EQ(taps, 1);
    steps(14);
    // 8 + 14 steps are 0.55 s after the first tap, long enough for the new title to count.
    touches.tap(Place);
    EXPECT_EQ(taps, 2);
}

TEST_F(TouchesTest, WhoeverTapsOnWhileAButtonWaitsIsHeardOnceItIsBack) {
    constexpr Point Place{50, 50};
    std::string heard;
    const auto add = [&](const std::string& title) {
        auto* button = scene->add(make<Button>());
        button->setContentSize({200, 200});
        button->setTitle(title);
        button->setTouchListener(onTap([&heard, title] { heard += title; }));
        return button;
    };
    add("行");
    Button* const button = add("强化");
    touches.tap(Place);
    button->setTouchEnabled(false);
    steps(8);
    touches.tap(Place);
    EXPECT_EQ(heard, "强化") << "the row below is not meant";
    steps(10);
    // 18 steps after the first tap the row below is taken as meant, and is heard.
    touches.tap(Place);
    button->setTouchEnabled(true);
    steps(8);
    // Only 8 steps after that the button is heard again, although what lies under the finger has
    // changed once more.
    touches.tap(Place);
    EXPECT_EQ(heard, "强化行强化");
}

TEST_F(TouchesTest, OfTwoQuickTapsOneCountsAndOfARowNearlyAll) {
    int taps = 0;
    auto* button = scene->add(make<Button>());
    button->setContentSize({200, 200});
    button->setTouchListener(onTap([&] {
        ++taps;
        touches.missSecondTapUnlessInRow();
    }));
    // Taps count times, with the finger down for 5 steps and up for pause steps. The 40 steps at
    // the end, 1 s, separate one series from the next.
    const auto tap = [&](int count, int pause) {
        taps = 0;
        for (int i = 0; i < count; ++i) {
            touches.began(0, {50, 50});
            steps(5);
            touches.ended(0, {50, 50});
            steps(pause);
        }
        steps(40);
        return taps;
    };
    for (int pause = 3; pause < 30; ++pause) {
        // Two of twenty may be lost, whatever the pause; of only two taps with less than 18 steps
        // between them just one counts.
        EXPECT_GE(tap(20, pause), 18) << pause;
        if (pause < 18) EXPECT_EQ(tap(2, pause), 1) << pause;
    }
}

TEST_F(TouchesTest, AnOverlayLetsAPressThroughItsRectangle) {
    listen("button", {0, 0, 200, 200});
    std::shared_ptr<TouchHandler> overlay;
    // The handler decides anew with each call whether it swallows, and the answer is read after
    // the call. It takes overlay by reference, since the pointer is filled only when add()
    // returns.
    overlay = touches.add(scene->add(make<Node>()), [&](const Touch& touch) {
        overlay->swallows = !Rect{50, 50, 50, 50}.contains(touch.place);
        heard.push_back("overlay");
        return true;
    });
    touches.tap({60, 60});
    EXPECT_EQ(said(), (Said{"overlay", "button down", "overlay", "button up"}));
    touches.began(0, {60, 60});
    // The lift falls outside the rectangle, so the overlay swallows it and the button, which had
    // claimed the finger, is told "cancelled".
    touches.ended(0, {150, 150});
    EXPECT_EQ(said(), (Said{"overlay", "button down", "overlay", "button cancelled"}));
    touches.tap({150, 150});
    EXPECT_EQ(said(), (Said{"overlay", "overlay"}));
}

TEST_F(TouchesTest, WhatIsDrawnOnTopIsAskedFirst) {
    Node* low = scene->add(make<Node>());
    Node* high = scene->add(make<Node>());
    Node* behind = high->add(make<Node>(), -1);
    Node* button = low->add(make<Node>());
    for (const auto& [node, name] :
         {std::pair{button, "button"}, {low, "low"}, {high, "high"}, {behind, "behind"}}) {
        listen(node, name, Everywhere, 0, false);
    }
    const auto order = [this] {
        // Nobody swallows, so whoever is asked hears both calls; the first half of the log holds
        // the "down" entries in their order.
        touches.began(0, {1, 1});
        touches.cancelled(0);
        const auto all = said();
        return Said(all.begin(), all.begin() + static_cast<std::ptrdiff_t>(all.size() / 2));
    };
    // The high node was added last and lies on top. Its child has z -1 and so is drawn before it,
    // but still after everything in low.
    EXPECT_EQ(order(), (Said{"high down", "behind down", "button down", "low down"}));
    low->setZOrder(1);
    EXPECT_EQ(order(), (Said{"button down", "low down", "high down", "behind down"}));
    // A global z outranks the place in the tree, yet hiding the parent below silences the child
    // all the same.
    behind->setGlobalZ(1);
    EXPECT_EQ(order(), (Said{"behind down", "button down", "low down", "high down"}));
    high->setVisible(false);
    EXPECT_EQ(order(), (Said{"button down", "low down"}));
}

TEST_F(TouchesTest, EachFingerIsATouchOfItsOwn) {
    listen("stick", Everywhere);
    Node* lock = scene->add(make<Node>());
    lock->setContentSize({100, 100});
    listen(lock, "lock", {0, 0, 100, 100});
    touches.began(1, {50, 50});
    // Lock and stick follow one finger at a time: 3 and 4 come down on what is already held and
    // are heard by nobody, not even by the stick beneath the lock.
    touches.began(3, {60, 60});
    touches.began(2, {200, 50});
    touches.began(4, {300, 50});
    touches.moved(2, {210, 50});
    touches.ended(1, {50, 50});
    touches.ended(4, {300, 50});
    touches.ended(3, {60, 60});
    EXPECT_EQ(said(), (Said{"lock down", "stick down", "stick moved", "lock up"}));
    touches.began(3, {60, 60});
    EXPECT_EQ(said(), (Said{"lock down"}));
    touches.began(3, {70, 70});
    EXPECT_EQ(said(), (Said{"lock cancelled", "lock down"})) << "its end was lost";
    touches.moved(5, {60, 60});
    touches.ended(5, {60, 60});
    EXPECT_EQ(said(), Said{}) << "it came down before there was a game";
}

TEST_F(TouchesTest, HandlersGoWithTheirNodeAlsoWhileATouchIsDelivered) {
    Node* screen = scene->add(make<Node>());
    listen(screen->add(make<Node>()), "button", Everywhere);
    auto held = std::make_shared<std::string>("what a closed screen held");
    const std::weak_ptr<std::string> gone = held;
    // The handler's capture becomes the only owner of the string, so gone expires just when the
    // handler itself is destroyed.
    touches.add(screen, [held = std::move(held)](const Touch&) { return false; });
    auto top = make<Node>();
    scene->addChild(top);
    touches.add(top.get(), [&](const Touch&) {
        // Removes both nodes in the midst of the delivery: the handlers of the screen must not be
        // called any more, and this one must outlast its own removal.
        screen->removeFromParent();
        top->removeFromParent();
        return false;
    });
    touches.tap({1, 1});
    EXPECT_EQ(said(), Said{});

    // Put back after its clean-up the node is deaf until somebody listens for it again.
    scene->addChild(top);
    listen(top.get(), "again", Everywhere);
    touches.began(0, {1, 1});
    EXPECT_TRUE(gone.expired());
    top->setVisible(false);
    touches.ended(0, {1, 1});
    EXPECT_EQ(said(), (Said{"again down", "again cancelled"}));
}

TEST_F(TouchesTest, EveryListenerHearsTheKeysFromItsTimeOn) {
    Keys& keys = the<Keys>();
    std::string heard;
    const auto as = [&](char name) {
        return [&heard, name](char key, bool down) { heard += {name, down ? '+' : '-', key, ' '}; };
    };
    const auto stick = make<Node>(), buttons = make<Node>();
    keys.listen(stick.get(), as('1'));
    keys.press('w');
    keys.listen(buttons.get(), as('2'));
    keys.press('j');
    keys.release('w');
    // Listening again for the same node replaces its first listener and puts the new one behind
    // the others, which is why "2-j" comes before "3-j".
    keys.listen(stick.get(), as('3'));
    keys.release('j');
    keys.press('k');
    EXPECT_EQ(heard, "1+w 1+j 2+j 1-w 2-w 2-j 3-j 2+k 3+k ");
    EXPECT_TRUE(keys.isHeld('k'));
    EXPECT_FALSE(keys.isHeld('w'));
}

TEST_F(TouchesTest, KeysReachTheListenerUnlessSomebodyWrites) {
    class Paper : public Keys::Writer {
        void write(const std::string&) override {}
        void compose(const std::string&, int) override {}
        void edit(EditKey, Held) override {}
        Rect caretBox() const override { return {}; }
    } paper;
    Keys& keys = the<Keys>();
    auto layer = make<Node>();
    std::string pressed;
    keys.listen(layer.get(), [&](char key, bool down) {
        pressed += down ? '+' : '-';
        pressed += key;
    });
    keys.press('w');
    // A key that is already down is not reported a second time.
    keys.press('w');
    keys.press('a');
    keys.release('w');
    keys.releaseAll();
    EXPECT_EQ(pressed, "+w+a-w-a");

    pressed.clear();
    keys.press('d');
    // Setting a writer releases what is held, hence "-d"; otherwise the layer would take d for
    // held while the keys go to the writer.
    keys.setWriter(&paper);
    keys.press('j');
    keys.release('j');
    keys.setWriter(nullptr);
    keys.press('k');
    EXPECT_EQ(pressed, "+d-d+k");
    keys.write("too late");
    keys.compose("too late", 8);
    keys.edit(EditKey::Enter);

    // Listening ends when the node leaves the scene, although it could begin before the node had
    // ever been in it.
    scene->addChild(layer);
    scene->removeChild(layer.get());
    keys.release('k');
    EXPECT_EQ(pressed, "+d-d+k");
}
