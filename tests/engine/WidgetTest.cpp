/*
 * Drives widgets with fingers, mouse and keys and compares what their listeners heard, where they
 * stand and what text they hold. A test puts widgets into the scene, sends touches or keys through
 * the services, lets steps pass where something moves or waits, and then reads the log or the
 * widget. Positions count upwards from the lower left. Pauses of NotTwice or more steps keep one
 * tap from being taken for the second of the last, and an edit box gets keys only while it is the
 * writer.
 */
#include "engine/file/Files.h"
#include "engine/widget/Widgets.h"
#include "tests/engine/Game.h"
#include "tests/engine/SilentRenderer.h"

using namespace engine;

namespace {

class WidgetTest : public Game {
protected:
    /// So many steps after a tap, the next one is not its second.
    static constexpr int NotTwice = 18;

    WidgetTest() { Services::provide<Files>(std::make_unique<Files>(PACKAGE_FOLDER)); }

    /// A widget of this size with its lower-left corner at `corner`, which notes what it hears.
    template <class T>
    T* put(std::shared_ptr<T> widget, Point corner, Size size, const std::string& name, int z = 0) {
        widget->setContentSize(size);
        widget->setAnchor({});
        widget->setPosition(corner);
        listenTo(*widget, name);
        return scene->add(widget, z);
    }
    void listenTo(Widget& widget, const std::string& name) {
        static const char* const phases[] = {"began", "moved", "ended", "cancelled"};
        widget.setTouchEnabled(true);
        widget.setTouchListener([this, name](Widget&, TouchPhase phase) {
            heard += name + " " + phases[static_cast<int>(phase)] + ", ";
        });
    }
    std::string take() { return std::exchange(heard, ""); }

    /// Moves a finger evenly within some steps, and lifts it when told.
    void drag(Point from, Point to, int count = 8, bool lift = true) {
        the<Touches>().began(0, from);
        // One step passes with each move, so the distance per step is the speed: 80 in 8 moves is
        // 10 a step, with which a list rolls on after the lift.
        for (int i = 1; i <= count; ++i) {
            the<Touches>().moved(0, from + (to - from) * (static_cast<float>(i) / count));
            steps(1);
        }
        if (lift) the<Touches>().ended(0, to);
    }

    std::string heard;
};

}  // namespace

TEST_F(WidgetTest, AButtonIsTappedOnlyWhenLiftedInside) {
    auto* button = put(make<Button>(), {100, 100}, {100, 50}, "button");
    the<Touches>().tap({150, 120});
    EXPECT_EQ(take(), "button began, button ended, ");

    the<Touches>().began(0, {150, 120});
    EXPECT_TRUE(button->isHighlighted());
    the<Touches>().moved(0, {300, 120});
    EXPECT_FALSE(button->isHighlighted());
    the<Touches>().ended(0, {300, 120});
    EXPECT_EQ(take(), "button began, button moved, button cancelled, ");

    the<Touches>().tap({99, 120});
    EXPECT_EQ(take(), "");
    button->setBright(false);
    the<Touches>().tap({150, 120});
    EXPECT_EQ(take(), "button began, button ended, ") << "dimmed is not deaf";
    button->setTouchEnabled(false);
    the<Touches>().tap({150, 120});
    EXPECT_EQ(take(), "");
}

TEST_F(WidgetTest, AWidgetHearsAgainAfterItCameBack) {
    const std::pair<std::string, std::shared_ptr<Widget>> widgets[] = {
        {"button", make<Button>()},
        {"check box", make<CheckBox>()},
        {"slider", make<Slider>()},
        {"edit box", make<EditBox>()},
        {"list", make<ListView>()}};
    for (const auto& [name, widget] : widgets) {
        put(widget, {}, {100, 50}, name);
        // The table above still holds the widget, so it lives on outside the scene and can be put
        // back.
        widget->removeFromParent();
        the<Touches>().tap({50, 20});
        EXPECT_EQ(take(), "");
        scene->addChild(widget);
        // The last tap hit the same place without the widget. Without this pause the next would be
        // dropped as its second, since something new has appeared there.
        steps(NotTwice);
        the<Touches>().tap({50, 20});
        EXPECT_EQ(take(), name + " began, " + name + " ended, ");
        widget->removeFromParent();
        steps(NotTwice);
    }
}

TEST_F(WidgetTest, LockScreenWidgetAndStickShareAFinger) {
    const Point finger{50, 50};
    auto screen = make<Node>();
    auto* layer = scene->add(screen);
    bool claims = true;
    // The comma notes the call first and then returns claims, which the test switches off below.
    the<Touches>().add(layer, [&](const Touch&) { return heard += "screen, ", claims; });
    the<Touches>().add(
        scene, [&](const Touch&) { return heard += "stick, ", true; }, 1, false);
    auto widget = make<Button>();
    widget->setContentSize({100, 100});
    widget->setAnchor({});
    listenTo(*widget, "widget");
    layer->addChild(widget);

    the<Touches>().tap(finger);
    EXPECT_EQ(take(), "widget began, widget ended, ");
    widget->setVisible(false);
    steps(NotTwice);
    the<Touches>().tap(finger);
    EXPECT_EQ(take(), "screen, screen, ");
    // From now on the screen hears only the beginning and declines it, so the stick behind gets
    // both the beginning and the end.
    claims = false;
    the<Touches>().tap(finger);
    EXPECT_EQ(take(), "screen, stick, stick, ");

    widget->setVisible(true);
    steps(NotTwice);
    the<Touches>().began(0, finger);
    the<Touches>().add(
        scene, [&](const Touch&) { return heard += "lock, ", true; }, -299);
    the<Touches>().ended(0, finger);
    EXPECT_EQ(take(), "widget began, widget ended, ") << "a lock takes no touch that has begun";
    steps(NotTwice);
    the<Touches>().tap(finger);
    EXPECT_EQ(take(), "lock, lock, ");
}

TEST_F(WidgetTest, AnOverlayLetsAPressThroughToTheButton) {
    put(make<Button>(), {0, 0}, {100, 100}, "button");
    auto* overlay = scene->add(make<Node>(), 10);
    const Rect hole{0, 0, 100, 100};
    std::shared_ptr<TouchHandler> handler;
    handler = the<Touches>().add(overlay, [&](const Touch& touch) {
        heard += "overlay, ";
        // Set anew with each call: at 50, 50 the press goes on to the button, at 500, 50 the
        // overlay keeps it and the button hears "cancelled".
        handler->swallows = !hole.contains(touch.place);
        return true;
    });
    the<Touches>().tap({50, 50});
    EXPECT_EQ(take(), "overlay, button began, overlay, button ended, ");

    the<Touches>().began(0, {50, 50});
    the<Touches>().ended(0, {500, 50});
    EXPECT_EQ(take(), "overlay, button began, overlay, button cancelled, ");
}

TEST_F(WidgetTest, RowsStandBelowEachOtherAndCloseUp) {
    auto* list = put(make<ListView>(), {}, {200, 100}, "list");
    list->setItemMargin(10);
    std::vector<std::shared_ptr<Panel>> rows;
    for (const float height : {30.0f, 50.0f, 70.0f}) {
        rows.push_back(make<Panel>(Size{200, height}));
        list->append(rows.back());
    }
    steps(1);
    // 30 + 50 + 70 and two margins of 10 are 170.
    EXPECT_EQ(list->innerSize(), (Size{200, 170}));
    EXPECT_EQ(rows[0]->toWorld({0, 30}), (Point{0, 100})) << "a filled list begins at its top";
    // Counted from the bottom of the inner part: 170 - 30 - 10 - 50 = 80.
    EXPECT_EQ(rows[1]->y(), 80);

    list->jumpToBottom();
    EXPECT_EQ(rows[2]->toWorld({}), (Point{0, 0}));
    EXPECT_EQ(list->percent(), 100);

    rows[0]->removeFromParent();
    // The row left without asking the list, which has closed up after this step: 50 + 10 + 70 =
    // 130.
    steps(1);
    EXPECT_EQ(list->indexOf(rows[1].get()), 0);
    EXPECT_EQ(list->item(2), nullptr);
    EXPECT_EQ(list->innerSize().height, 130);
    list->insert(rows[0], 1);
    list->scrollToPercent(0, 1);
    // 1 s is 40 steps, and one more lets the scroll arrive.
    steps(41);
    EXPECT_EQ(rows[1]->toWorld({0, 50}), (Point{0, 100}));
    // The first row fills 50 to 100 and the margin 40 to 50, so the row put in at index 1 has its
    // top at 40.
    EXPECT_EQ(rows[0]->toWorld({0, 30}), (Point{0, 40}));
}

TEST_F(WidgetTest, ADragTakesTheTouchFromTheRow) {
    auto* list = put(make<ListView>(), {}, {200, 100}, "list");
    for (int i = 0; i < 20; ++i) {
        auto row = make<Panel>(Size{200, 50});
        list->append(row);
        listenTo(*row, "row");
    }
    steps(1);
    // put() gave the list a listener of its own, and here only the rows are to be heard.
    list->setTouchListener(nullptr);

    drag({50, 20}, {50, 24}, 1);
    EXPECT_EQ(take(), "row began, row ended, ") << "a trembling finger still taps";
    steps(NotTwice);

    std::vector<ScrollEvent> events;
    list->setScrollListener([&](ScrollEvent event) { events.push_back(event); });
    // The row hears no move before the list takes the finger from it, and no tap comes of the
    // drag.
    drag({50, 10}, {50, 90});
    EXPECT_EQ(take(), "row began, row cancelled, ");
    const float lifted = list->inner().y();
    steps(2);
    EXPECT_GT(list->inner().y(), lifted) << "it rolls on";
    the<Touches>().tap({50, 50});
    EXPECT_EQ(take(), "") << "touching a rolling list only stops it";
    const float stopped = list->inner().y();
    steps(NotTwice);
    EXPECT_EQ(list->inner().y(), stopped);
    the<Touches>().tap({50, 50});
    EXPECT_EQ(take(), "row began, row ended, ");

    list->jumpToTop();
    const float top = list->inner().y();
    // The finger stays down so that the pulled list can be looked at before it springs back.
    drag({50, 90}, {50, 10}, 8, false);
    EXPECT_LT(list->inner().y(), top) << "it can be pulled beyond its end";
    EXPECT_EQ(std::count(events.begin(), events.end(), ScrollEvent::BounceTop), 1);
    the<Touches>().ended(0, {50, 10});
    steps(60);
    EXPECT_EQ(list->inner().y(), top) << "and springs back";
    take();

    the<Touches>().tap({50, 150});
    EXPECT_EQ(take(), "") << "rows outside the view are not touched";
}

TEST_F(WidgetTest, AListFollowsTheFirstOfTwoFingers) {
    auto* list = put(make<ListView>(), {}, {200, 100}, "list");
    for (int i = 0; i < 20; ++i) {
        auto row = make<Panel>(Size{200, 50});
        list->append(row);
        listenTo(*row, "row");
    }
    steps(1);
    list->setTouchListener(nullptr);
    auto& touches = the<Touches>();
    const float top = list->inner().y();
    touches.began(1, {50, 10});
    touches.began(2, {50, 80});
    touches.ended(2, {50, 80});
    EXPECT_EQ(take(), "row began, row began, row ended, ") << "a resting finger is in nobody's way";
    // This move from 10 to 30 only hands the finger over to the list. Scrolling counts from 30, so
    // with the finger at 50 the list has moved by 20 and at 60 by 30.
    touches.moved(1, {50, 30});
    touches.moved(1, {50, 40});
    take();
    touches.began(2, {50, 90});
    touches.moved(2, {50, 20});
    touches.moved(1, {50, 50});
    EXPECT_EQ(list->inner().y(), top + 20);
    touches.ended(2, {50, 20});
    touches.moved(1, {50, 60});
    EXPECT_EQ(list->inner().y(), top + 30);
    EXPECT_EQ(take(), "");

    // The list is free for any other finger when it was switched off under the last one, or when
    // that one's row has gone.
    const auto expectToFollow = [&](int finger) {
        // Lets what still rolls come to rest, or the position read next would be no fixed point to
        // count from.
        steps(40);
        const float before = list->inner().y();
        touches.began(finger, {50, 10});
        touches.moved(finger, {50, 40});
        touches.moved(finger, {50, 50});
        EXPECT_EQ(list->inner().y(), before + 10);
        touches.ended(finger, {50, 50});
        steps(40);
    };
    list->setTouchEnabled(false);
    // Being switched off, the list hears nothing of this lift, and must not go on waiting for
    // finger 1.
    touches.ended(1, {50, 60});
    list->setTouchEnabled(true);
    expectToFollow(3);
    touches.began(1, {50, 10});
    list->setTouchEnabled(false);
    touches.ended(1, {50, 10});
    list->setTouchEnabled(true);
    expectToFollow(4);
    touches.began(1, {50, 10});
    // Goes through a copy, because removing a row changes the list's own items.
    for (const auto& row : std::vector(list->items())) {
        if (row->isHit({50, 10})) row->removeFromParent();
    }
    expectToFollow(5);
}

TEST_F(WidgetTest, AnErrorInOneListenerKeepsNothingFromTheOthers) {
    auto* list = put(make<ListView>(), {}, {200, 100}, "list");
    auto row = make<Button>();
    row->setContentSize({200, 100});
    list->append(row);
    listenTo(*row, "row");
    steps(1);
    list->setTouchListener([](Widget&, TouchPhase) { throw Error("a mistake"); });
    the<Touches>().tap({50, 50});
    EXPECT_EQ(take(), "row began, row ended, ");
    EXPECT_EQ(errors, (std::vector<std::string>{"a mistake", "a mistake"}));
}

TEST_F(WidgetTest, PagesAreCopiedAndMayLeaveByThemselves) {
    auto pages = make<PageView>(Size{200, 100});
    for (int i = 0; i < 3; ++i) pages->addPage(make<Panel>(Size{200, 100}));
    const auto copy = std::dynamic_pointer_cast<PageView>(pages->clone());
    ASSERT_EQ(copy->pageCount(), 3);
    scene->addChild(copy);
    copy->scrollToPage(2, 0);
    EXPECT_EQ(copy->page(2)->toWorld({}), copy->toWorld({}));
    copy->page(0)->removeFromParent();
    steps(1);
    EXPECT_EQ(copy->pageCount(), 2);
    // The page that was shown had index 2 and has 1 now; the view stays with the page rather than
    // with the number.
    EXPECT_EQ(copy->currentPage(), 1);
    EXPECT_EQ(copy->page(1)->toWorld({}), copy->toWorld({}));
}

TEST_F(WidgetTest, PagesTurnByFlickAndByCode) {
    auto* pages = put(make<PageView>(), {}, {200, 100}, "pages");
    for (int i = 0; i < 3; ++i) {
        auto cell = make<Button>();
        cell->setContentSize({200, 100});
        listenTo(*cell, "cell");
        auto page = make<Panel>(Size{200, 100});
        page->addChild(cell);
        cell->setPosition({100, 50});
        pages->addPage(page);
    }
    pages->setTouchListener(nullptr);
    std::vector<int> turns;
    pages->setPageListener([&](int page) { turns.push_back(page); });

    pages->scrollToPage(1);
    EXPECT_EQ(pages->currentPage(), 1) << "reads the new page at once";
    steps(20);
    // 60 units are less than half of a page of 200, but made in four steps they are a flick, which
    // turns it.
    drag({150, 50}, {90, 50}, 4);
    EXPECT_EQ(take(), "cell began, cell cancelled, ");
    steps(20);
    EXPECT_EQ(pages->inner().x(), -400);
    drag({150, 50}, {90, 50}, 4);
    steps(20);
    // The second flick finds no page after the last and reports page 2 again.
    EXPECT_EQ(turns, (std::vector<int>{1, 2, 2}));
    pages->setSwiping(false);
    drag({50, 50}, {150, 50}, 4);
    EXPECT_EQ(pages->currentPage(), 2);
    pages->removeAllPages();
    EXPECT_EQ(pages->currentPage(), 0);
}

TEST_F(WidgetTest, WritingRespectsWhatTheBoxAllows) {
    auto* box = put(make<EditBox>(), {}, {200, 50}, "box");
    box->setMaxLength(3);
    std::vector<EditEvent> events;
    box->setEditListener([&](EditBox& self, EditEvent event) {
        events.push_back(event);
        // The listener changes the text from within the event for that text; what it sets must not
        // be overwritten by the rest of the writing.
        if (event == EditEvent::Inserted && self.text() == "坏") self.setText("好");
    });
    box->setText("码");
    EXPECT_TRUE(events.empty()) << "code raises no event";
    box->setText("");

    the<Touches>().tap({50, 20});
    the<Keys>().writer()->write("坏");
    EXPECT_EQ(box->text(), "好") << "the listener's text stays";
    the<Keys>().writer()->write("人人");
    EXPECT_FALSE(box->isTooLong());
    the<Keys>().writer()->write("人");
    EXPECT_EQ(box->text(), "好人人人") << "nothing that was written is cut";
    EXPECT_TRUE(box->isTooLong());
    // The measure replaces the count of characters: 4 characters are 12 bytes, and 12 / 6 = 2 is
    // within the 3 allowed.
    box->setMeasure([](const std::string& text) { return static_cast<int>(text.size()) / 6; });
    EXPECT_FALSE(box->isTooLong());
    the<Keys>().edit(EditKey::Backspace);
    EXPECT_EQ(box->text(), "好人人");
    the<Touches>().tap({500, 500});
    EXPECT_FALSE(box->isWriting()) << "a touch elsewhere ends it";
    // Three times written and once deleted, with a Changed after each, between the Began of the
    // tap and the Ended and Return of leaving.
    const std::vector<EditEvent> wanted = {
        EditEvent::Began,   EditEvent::Inserted, EditEvent::Changed, EditEvent::Inserted,
        EditEvent::Changed, EditEvent::Inserted, EditEvent::Changed, EditEvent::Deleted,
        EditEvent::Changed, EditEvent::Ended,    EditEvent::Return};
    EXPECT_EQ(events, wanted);
    events.clear();
    box->beginWriting();
    box->selectAll();
    the<Keys>().edit(EditKey::Backspace);
    EXPECT_EQ(events, (std::vector{EditEvent::Began, EditEvent::Deleted, EditEvent::Changed}));

    box->setNumbersOnly(true);
    box->beginWriting();
    box->setText("");
    box->write("1a2-34");
    // Letters and signs are left out and the fourth digit finds no room, whereas other text was
    // let past the limit.
    EXPECT_EQ(box->text(), "123");
    box->removeFromParent();
    EXPECT_EQ(the<Keys>().writer(), nullptr) << "a closed screen gives the keys back";

    auto* other = put(make<EditBox>(), {}, {200, 50}, "other");
    put(make<EditBox>(), {0, 100}, {200, 50}, "closing");
    other->beginWriting();
    scene->children().back()->removeFromParent();
    EXPECT_TRUE(other->isWriting()) << "and takes them from no other";
}

TEST_F(WidgetTest, WritingHappensAtTheCaretWhichKeysAndTapsMove) {
    using enum EditKey;
    auto* box = put(make<EditBox>(), {100, 100}, {200, 50}, "box");
    box->setText("一二三四");
    Keys& keys = the<Keys>();
    for (int tap = 0; tap < 2; ++tap) {
        // 132 is 22 units into the text, nearest to the gap after the first character, at 20. The
        // pause makes two single taps of the loop instead of a double one, which would mark
        // something.
        the<Touches>().tap({132, 120});
        steps(NotTwice + 2);
    }
    keys.write("a\n😀");
    EXPECT_EQ(box->text(), "一a😀二三四") << "what is pasted stays on one line";
    // The caret is behind 😀: Backspace takes it, Right passes 二, Delete takes 三. From Home,
    // Backspace and Left do nothing and Delete takes 一; from End, Delete finds nothing. That
    // leaves a二四.
    for (const EditKey key : {Backspace, Right, Delete, Home, Backspace, Left, Delete, End, Delete})
        keys.edit(key);
    keys.write("!");
    EXPECT_EQ(box->text(), "a二四!");
    box->selectAll();
    keys.edit(End);
    keys.write("!");
    EXPECT_EQ(box->text(), "a二四!!") << "whoever moves the caret keeps the text";
    box->selectAll();
    keys.compose("w", 1);
    keys.write("五");
    EXPECT_EQ(box->text(), "五");

    // With the 五 before them these are 11 characters of 20, so 220 in a box of 200.
    keys.write("五六七八九十百千万亿");
    EXPECT_LT(box->caretBox().x, 300) << "the text moves so that the caret stays in sight";
    keys.edit(Home);
    EXPECT_EQ(box->caretBox().x, 110);
}

TEST_F(WidgetTest, TheMouseKeysAndTapsMarkWhatIsWrittenOver) {
    using enum EditKey;
    auto* box = put(make<EditBox>(), {100, 100}, {300, 50}, "box");
    Keys& keys = the<Keys>();
    const std::string text = "Wind Ra，一二";
    const Point behindWind{110 + textWidth("Wind", 20), 120};
    constexpr Held Shift{.shift = true}, Both{.shift = true, .ctrl = true};
    const auto tap = [&](int count) {
        while (count-- > 0) the<Touches>().tap(behindWind);
    };
    // Two quick taps at different places, 20 apart for the mouse and 8 for a finger, are no double
    // tap here: they only set the caret.
    const auto missAndTap = [&](int finger, float by) {
        for (const Point place : {behindWind - Point{by, 0}, behindWind}) {
            the<Touches>().began(finger, place);
            the<Touches>().ended(finger, place);
        }
    };
    // Ends below the box, at y 80, where the drag still marks up to the start or the end of the
    // text.
    const auto dragTo = [&](float x) { drag(behindWind, {x, 80}); };
    // Each case marks something or moves the caret; the text beside it is what must be left when a
    // star is written. After beginWriting() the caret stands at the end, and from there the cases
    // that begin with Left start.
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { dragTo(20); }, "* Ra，一二"},
        {[&] { dragTo(900); }, "Wind*"},
        {[&] { tap(2); }, "* Ra，一二"},
        {[&] { tap(3); }, "*"},
        {[&] { missAndTap(MouseFinger, 20); }, "Wind* Ra，一二"},
        {[&] { missAndTap(1, 8); }, "Wind* Ra，一二"},
        {[&] { keys.edit(MarkAll); }, "*"},
        {[&] { keys.edit(Left, Shift), keys.edit(Left, Shift); }, "Wind Ra，*"},
        {[&] { keys.edit(Left, Both), keys.edit(Left, Both); }, "Wind *"},
        {[&] { keys.edit(Home), keys.edit(Right, Both); }, "* Ra，一二"},
        {[&] { keys.edit(Home), keys.edit(End, Shift); }, "*"},
        {[&] { keys.edit(MarkAll), keys.edit(Left); }, "*Wind Ra，一二"},
        {[&] { keys.edit(MarkAll), box->endWriting(), box->beginWriting(); }, "Wind Ra，一二*"},
    };
    for (const auto& [mark, left] : cases) {
        box->setText(text);
        box->beginWriting();
        mark();
        keys.write("*");
        EXPECT_EQ(box->text(), left);
        keys.edit(Undo);
        EXPECT_EQ(box->text(), text);
        keys.edit(Redo);
        EXPECT_EQ(box->text(), left);
        box->endWriting();
        // Long enough that the taps of the next case do not join those of this one.
        steps(30);
    }
    the<Touches>().began(1, behindWind);
    the<Touches>().moved(1, {20, 80});
    the<Touches>().ended(1, {20, 80});
    EXPECT_FALSE(box->isWriting()) << "a finger that strokes over it brings up no keyboard";
}

TEST_F(WidgetTest, OneStepBackIsAWordOrWhatWasTypedInARow) {
    auto* box = put(make<EditBox>(), {}, {300, 50}, "box");
    box->beginWriting();
    Keys& keys = the<Keys>();
    // Letters typed in a row make one step, so a and b go together, while 你好 and the c after it
    // are steps of their own. The two Backspaces are again one.
    for (const char* written : {"a", "b", "你好", "c"}) keys.write(written);
    for (int letter = 0; letter < 2; ++letter) keys.edit(EditKey::Backspace);
    for (const char* left : {"ab你好c", "ab你好", "ab", "", ""}) {
        keys.edit(EditKey::Undo);
        EXPECT_EQ(box->text(), left);
    }
    keys.edit(EditKey::Redo);
    keys.write("!");
    // Writing after going back drops what could be redone, so this changes nothing.
    keys.edit(EditKey::Redo);
    EXPECT_EQ(box->text(), "ab!");
    keys.edit(EditKey::MarkAll);
    for (const char* written : {"c", "d"}) keys.write(written);
    // The c replaced the marked text and the d followed it; both go in a single step.
    keys.edit(EditKey::Undo);
    EXPECT_EQ(box->text(), "ab!") << "written over";
}

TEST_F(WidgetTest, ATapSelectsAllToWriteOverItAndOnlyALaterOnePointsIntoIt) {
    auto* box = put(make<EditBox>(), {}, {200, 50}, "box");
    box->setSelecting(true);
    box->setText("莫看招");
    Keys& keys = the<Keys>();
    // A slip of 5 units on the first click still leaves the whole text marked.
    drag({15, 20}, {20, 20}, 1);
    keys.write("旧名");
    EXPECT_EQ(box->text(), "旧名") << "a first click may slip";
    box->endWriting();
    steps(30);
    for (int tap = 0; tap < 3; ++tap) the<Touches>().tap({15, 20});
    keys.write("");
    EXPECT_EQ(box->text(), "旧名") << "an empty clipboard takes nothing away";
    keys.write("新名");
    EXPECT_EQ(box->text(), "新名");
    // The tap far away ends the writing, the next marks all again, and the last, 30 steps later,
    // sets the caret: 15 is 5 units into the first character, so it goes before it.
    for (const Point place : {Point{500, 500}, Point{15, 20}, Point{15, 20}}) {
        the<Touches>().tap(place);
        steps(30);
    }
    keys.write("的");
    EXPECT_EQ(box->text(), "的新名") << "whoever takes his time points into it";

    box->setNumbersOnly(true);
    // In a box for numbers a tap marks the whole number anew even while it is being written in, so
    // 5 takes the place of 12.
    for (const char* typed : {"12", "5"}) {
        the<Touches>().tap({15, 20});
        keys.compose("wu", 2);
        EXPECT_NE(box->text(), "") << "letters take no number's place";
        keys.write(typed);
        EXPECT_EQ(box->text(), typed);
        steps(30);
    }
    drag({15, 20}, {5, 20});
    keys.write("７");
    EXPECT_EQ(box->text(), "7") << "some input methods write wide digits";
}

TEST_F(WidgetTest, WhatAnInputMethodComposesIsShownButIsNoTextYet) {
    auto* box = put(make<EditBox>(), {}, {300, 50}, "box");
    box->setText("好");
    box->beginWriting();
    Keys& keys = the<Keys>();
    keys.edit(EditKey::Home);
    // The 2 is the caret's place within what is composed, so the caret stands behind "ni" though
    // the text itself is still 好.
    keys.compose("ni", 2);
    EXPECT_EQ(box->shownText(), "ni好");
    EXPECT_EQ(box->caretBox().x, 10 + textWidth("ni", 20));
    keys.edit(EditKey::Delete);
    keys.edit(EditKey::Enter);
    EXPECT_EQ(box->text(), "好") << "the keys are the input method's meanwhile";
    keys.write("你");
    EXPECT_EQ(box->shownText(), "你好");

    keys.compose("吗", 99);
    the<Touches>().tap({500, 500});
    EXPECT_EQ(box->text(), "你吗好") << "a tap elsewhere takes it into the text";

    box->beginWriting();
    for (const bool isClick : {true, false}) {
        box->setText(isClick ? "你" : "我");
        // This number changes when the box ends a composition by itself, which tells the input
        // method that its own is over.
        const int writing = keys.writing();
        keys.compose("好 ", 1);
        isClick ? the<Touches>().tap({12, 20}) : keys.edit(EditKey::Ctrl);
        EXPECT_NE(keys.writing(), writing) << "the input method has to forget it";
        keys.write("，");
        // Both ways take 好 into the text without the blank. The click at 12 then sets the caret to
        // the front, while Ctrl leaves it behind 好.
        EXPECT_EQ(box->text(), isClick ? "，你好" : "我好，");
    }
    const int writing = keys.writing();
    keys.compose("吧", 1);
    the<Touches>().began(1, {200, 20});
    the<Touches>().ended(1, {200, 20});
    EXPECT_EQ(keys.writing(), writing) << "a phone's keyboard stays as it is";
    EXPECT_EQ(box->shownText(), "我好，吧");
}

TEST_F(WidgetTest, TheCaretStandsInNothingThatKeysTakeAsOne) {
    auto* box = put(make<EditBox>(), {}, {300, 50}, "box");
    box->setUnits([](std::string_view text) {
        std::vector<std::string_view> units;
        // Cuts the text into pieces of four bytes, so /01/ and /02/ are one unit each; after each
        // round the piece just added is dropped from the front.
        for (; !text.empty(); text.remove_prefix(units.back().size()))
            units.push_back(text.substr(0, 4));
        return units;
    });
    box->setText("/01//02/");
    box->beginWriting();
    // The tap points one character into /02/, so the caret goes to the gap before it and Backspace
    // takes the whole of /01/.
    the<Touches>().tap({10 + textWidth("/01//", 20), 20});
    the<Keys>().edit(EditKey::Backspace);
    // After the a, the cut would fall into "a/02" and "/", yet b still goes right behind the a.
    for (const char* letter : {"a", "b"}) the<Keys>().write(letter);
    EXPECT_EQ(box->text(), "ab/02/");
    steps(30);
    for (int tap = 0; tap < 3; ++tap) the<Touches>().tap({200, 20});
    the<Keys>().write("好");
    EXPECT_EQ(box->text(), "好");
}

TEST_F(WidgetTest, ABoxOfSeveralLinesWrapsAndFollowsItsCaret) {
    auto* box = put(make<EditBox>(), {}, {105, 20 + 2 * lineHeight(20)}, "box");
    box->setMultiline(true);
    box->beginWriting();
    Keys& keys = the<Keys>();
    const Rect first = box->caretBox();
    // 105 less 10 on either side is 85, room for four characters of 20. The lines are 一二三四, 五六, 七
    // and, after Enter, 八九.
    keys.write("一二三四五六\r\n七");
    keys.edit(EditKey::Enter);
    keys.write("八九");
    EXPECT_EQ(box->caretBox().y, first.y - lineHeight(20))
        << "the fourth line, in the second's place";
    // On its way up the caret passes the short line 七, where it stands at 20, and keeps that place
    // from there on, so the a below is written after 一.
    for (int line = 0; line < 3; ++line) keys.edit(EditKey::Up);
    EXPECT_EQ(box->caretBox().y, first.y);
    keys.edit(EditKey::Up);
    EXPECT_EQ(box->caretBox().y, first.y) << "there is nothing above the first line";
    keys.write("a");
    keys.edit(EditKey::Down);
    keys.edit(EditKey::End);
    keys.write("b");
    EXPECT_EQ(box->text(), "一a二三四五六b\n七\n八九");
}

TEST_F(WidgetTest, WhatIsMarkedIsSeenToTheEndOfEachLine) {
    struct Marks : SilentRenderer {
        void rectangle(const Rect& mark, Color, float) override { widths.push_back(mark.width); }
        std::vector<float> widths;
    } marks;
    auto* box = put(make<EditBox>(), {}, {105, 100}, "box");
    box->setMultiline(true);
    box->setText("一二三四五六");
    box->beginWriting();
    box->selectAll();
    box->visit(marks, {}, 1, {});
    // Rectangles come for the mark on each of the two lines, and one more for the caret when it is
    // shown.
    ASSERT_GE(marks.widths.size(), 2);
    EXPECT_GE(marks.widths[0], textWidth("一二三四", 20));
    EXPECT_EQ(marks.widths[1], textWidth("五六", 20));

    box->endWriting();
    marks.widths.clear();
    box->visit(marks, {}, 1, {});
    EXPECT_TRUE(marks.widths.empty()) << "a caret stands only where somebody writes";
    // 0.9 s pass without writing, so the blink must begin anew with beginWriting() for the caret
    // to be among the three: two marks and the caret.
    steps(36);
    box->beginWriting();
    box->selectAll();
    box->visit(marks, {}, 1, {});
    EXPECT_EQ(marks.widths.size(), 3) << "the caret is there at once, and blinks only then";
}

TEST_F(WidgetTest, ABoxThatIsClosedInTheMiddleOfAWordComesBackWithItsCaretInPlace) {
    const auto box = make<EditBox>();
    put(box, {}, {300, 50}, "box");
    box->beginWriting();
    the<Keys>().compose("ni", 2);
    box->removeFromParent();
    box->setText("你好");
    scene->addChild(box);
    box->beginWriting();
    // Had the "ni" outlived the closing, the caret would stand behind it and not at 10.
    the<Keys>().edit(EditKey::Home);
    EXPECT_EQ(box->caretBox().x, 10);
}

TEST_F(WidgetTest, ValuesFromCodeRaiseNoEventAndStayInBounds) {
    int changes = 0;
    auto* slider = put(make<Slider>(), {}, {200, 20}, "slider");
    slider->setChangeListener([&](float) { ++changes; });
    slider->setPercent(140);
    EXPECT_EQ(slider->percent(), 100);
    EXPECT_EQ(changes, 0);
    // 50 of 200 is 25 percent, and this time a finger sets it, so the event comes that
    // setPercent() did not raise.
    the<Touches>().tap({50, 10});
    EXPECT_EQ(slider->percent(), 25);
    EXPECT_EQ(changes, 1);

    auto* check = put(make<CheckBox>(), {0, 100}, {40, 40}, "check");
    bool seen = false;
    // Asks the box itself too, so its state has to be changed before the listener is called.
    check->setChangeListener([&](bool selected) { seen = selected && check->isSelected(); });
    check->setSelected(true);
    check->setSelected(false);
    EXPECT_FALSE(seen);
    the<Touches>().tap({20, 120});
    EXPECT_TRUE(seen);
}

TEST_F(WidgetTest, ACopyHasTheLooksButNotTheListeners) {
    auto row = make<Panel>(Size{200, 50});
    row->setName("row");
    row->setTag(7);
    row->setTouchEnabled(true);
    listenTo(*row, "template");
    auto button = make<Button>();
    button->setName("btnVisit");
    button->setContentSize({80, 40});
    button->setTitle("拜访");
    row->addChild(button, 3);
    auto list = make<ListView>(Size{100, 100});
    list->append(make<Text>("一"));
    row->addChild(list);

    auto copy = row->clone();
    copy->setPosition({300, 300});
    scene->addChild(copy);
    // The copy can be touched, but the listener stayed with the template, so nothing is noted.
    the<Touches>().tap({450, 320});
    EXPECT_EQ(take(), "");
    EXPECT_EQ(copy->name(), "row");
    EXPECT_EQ(copy->tag(), 7);
    EXPECT_TRUE(copy->isTouchEnabled());
    auto* copied = findNodeByName<Button>(copy.get(), "btnVisit");
    ASSERT_NE(copied, nullptr);
    EXPECT_EQ(copied->contentSize(), (Size{80, 40}));
    EXPECT_EQ(copied->zOrder(), 3);
    copied->setTitle("已拜访");
    EXPECT_EQ(button->title(), "拜访");
    ASSERT_EQ(copy->children().size(), 2u);
    // Children are ordered by z: the list with 0 comes before the button with 3, though it was
    // added later.
    auto* rows = dynamic_cast<ListView*>(copy->children()[0].get());
    ASSERT_NE(rows, nullptr);
    EXPECT_EQ(rows->items().size(), 1u);

    copied->removeAllChildren();
    EXPECT_EQ(copied->title(), "已拜访") << "emptying a button leaves the button";
}
