/*
 * Checks the scene tree: the order of life events, removal in the midst of callbacks, sibling
 * order, coordinates and drawing. The life tests use a node that writes its events into a book,
 * which is then compared or counted; the drawing test does the same with a string. The nodes hang
 * in the scene that Game has shown and stepped once, so what is added there enters immediately.
 * Several tests run code inside ErrorTrap::run, as a handler would, because nodes removed there
 * stay alive until the run ends.
 */
#include <cmath>

#include "engine/scene/Node.h"
#include "tests/engine/Game.h"
#include "tests/engine/SilentRenderer.h"

using namespace engine;

namespace {

// The order matters: the removal test casts the numbers 0 to 4 to these values.
enum class LifeEvent { Enter, EnterFinished, ExitBegins, Exit, Cleanup };

// Writes down what happens to it, as "name: event".
class Witness : public Node {
public:
    Witness(std::string called, std::vector<std::string>& book) : mBook(book) {
        setName(std::move(called));
    }
    // Writes the moment of destruction. The name is still there, since it belongs to the base,
    // which goes after this body.
    ~Witness() override { note("gone"); }
    void note(const std::string& what) { mBook.push_back(name() + ": " + what); }

    /// What it does then.
    std::function<void(LifeEvent)> react = [](LifeEvent) {};

protected:
    void onEnter() override { live("enter", LifeEvent::Enter); }
    void onEnterFinished() override { live("entered", LifeEvent::EnterFinished); }
    void onExitBegins() override { live("leaves", LifeEvent::ExitBegins); }
    void onExit() override { live("exit", LifeEvent::Exit); }
    void onCleanup() override { live("cleanup", LifeEvent::Cleanup); }

private:
    // The note comes before the reaction, so whatever the reaction causes stands after it in the
    // book.
    void live(const std::string& what, LifeEvent event) {
        note(what);
        react(event);
    }

    // Must outlive the node, whose destructor still writes to it.
    std::vector<std::string>& mBook;
};

// Notes what it is drawn with.
class Mark : public Node {
public:
    Mark(std::string called, std::string& book) : mBook(book) { setName(std::move(called)); }
    void draw(Renderer& renderer) override {
        const auto& state = renderer.state();
        // Opacity as a rounded percentage and then the green part of the tint: an opacity of 0.4
        // and a green of 100 give "panel40/100 ".
        mBook += name() + std::to_string(std::lround(state.opacity * 100)) + '/' +
                 std::to_string(state.color.g) + ' ';
        // Throws after the note, so a node that fails still shows up in the string.
        check(name() != "broken", "this one can't draw");
    }

private:
    std::string& mBook;
};

std::shared_ptr<Node> named(const std::string& name) {
    auto node = make<Node>();
    node->setName(name);
    return node;
}

using Book = std::vector<std::string>;

// The book goes before the members of Game do, but TearDown() has cleared the services by then,
// and the scene with them.
class NodeTest : public Game {
protected:
    Book book;
    int count(const std::string& line) const {
        return static_cast<int>(std::count(book.begin(), book.end(), line));
    }
};

}  // namespace

TEST_F(NodeTest, SearchByNamePrefersDirectChildrenOnEveryLevel) {
    Node* a = scene->add(named("A"));
    scene->add(named("B"));
    Node* a1 = a->add(named("A1"));
    a1->add(named("n"));
    Node* a2 = a->add(named("n"));
    // The "n" under A1 was added first and a plain depth-first search would meet it first. The
    // direct child of A wins.
    EXPECT_EQ(findNodeByName(scene, "n"), a2);
    EXPECT_EQ(findNodeByName(scene, "N"), nullptr);
    EXPECT_EQ(findNodeByName(nullptr, "n"), nullptr);
    // A node of that name exists but is no Scene, so the typed search gives null.
    EXPECT_EQ(findNodeByName<Scene>(scene, "n"), nullptr);
}

TEST_F(NodeTest, ParentsEnterFirstAndLeaveLast) {
    auto parent = make<Witness>("parent", book);
    parent->add(make<Witness>("child", book));
    // The parent isn't in a running scene yet, so adding a child to it causes no events.
    EXPECT_TRUE(book.empty());
    scene->addChild(parent);
    EXPECT_EQ(book, (Book{"parent: enter", "child: enter", "child: entered", "parent: entered"}));

    book.clear();
    parent->setTag(7);
    scene->removeChildByTag(7);
    EXPECT_TRUE(scene->children().empty());
    // The node is out already. The second removal must do nothing, and the book below shows no
    // second exit.
    scene->removeChild(parent.get());
    // Leaving is announced from the parent down, exits run from the child up, and cleanup goes
    // from the parent down again. There is no "gone", because the test still holds the parent and
    // the parent its child.
    EXPECT_EQ(book, (Book{"parent: leaves", "child: leaves", "child: exit", "parent: exit",
                          "parent: cleanup", "child: cleanup"}));
}

TEST_F(NodeTest, AChildAddedInTheEnterHandlerEntersOnce) {
    auto parent = make<Witness>("parent", book);
    // The child is added to a parent that is in the midst of entering. It must not enter once for
    // being added and again when the parent brings in its children.
    parent->react = [this, node = parent.get()](LifeEvent event) {
        if (event == LifeEvent::Enter) node->add(make<Witness>("child", book));
    };
    scene->addChild(parent);
    EXPECT_EQ(count("parent: enter"), 1);
    EXPECT_EQ(count("child: enter"), 1);
    EXPECT_EQ(count("child: entered"), 1);
}

TEST_F(NodeTest, ReplacingTheSceneFromAButtonHandler) {
    Node* button = scene->add(make<Witness>("button", book));
    scene->setName("old scene");
    bool waited = false;
    // The wait is cut off by the change of scene, so the flag must still be false after the steps
    // at the end.
    scene->runAction(act::sequence(act::wait(0.05), act::call([&] { waited = true; })));
    steps(1);

    Scene* next = nullptr;
    // Stands in for a touch handler. The old scene has left by the second check, but the button
    // and its scene can still be used until this run ends.
    the<ErrorTrap>().run("touch", [&] {
        next = show();
        EXPECT_EQ(the<Director>().scene(), next);
        EXPECT_EQ(count("button: exit"), 1);
        Node* barrier = next->add(make<Witness>("barrier", book));
        // The new scene itself enters with a later step, yet a child added to it after show() runs
        // at once. It must not enter a second time with its scene.
        EXPECT_TRUE(barrier->isRunning());
        EXPECT_EQ(count("barrier: enter"), 1);
        EXPECT_EQ(button->name(), "button");
        EXPECT_EQ(button->scene()->name(), "old scene");
        EXPECT_EQ(count("button: cleanup"), 0);
    });
    EXPECT_EQ(count("button: cleanup"), 1);
    EXPECT_EQ(book.back(), "button: gone");
    EXPECT_FALSE(next->isRunning());
    steps(4);
    EXPECT_TRUE(next->isRunning());
    EXPECT_EQ(count("barrier: enter"), 1);
    EXPECT_FALSE(waited);
}

TEST_F(NodeTest, ASceneThatNeverEnteredLeavesOnlyWhatHadEntered) {
    auto unseen = make<Scene>();
    // Added before the scene is shown, so it doesn't enter and gets no exit, though it does get
    // its cleanup. The one added after show() enters at once and therefore has to exit.
    unseen->add(make<Witness>("early", book));
    the<Director>().show(unseen);
    unseen->add(make<Witness>("late", book));
    show();
    EXPECT_EQ(count("early: exit"), 0);
    EXPECT_EQ(count("late: exit"), 1);
    EXPECT_EQ(count("early: cleanup"), 1);
}

TEST_F(NodeTest, APausedNodeLeavesWithTheNextStepWhenAsked) {
    Node* node = scene->add(make<Witness>("frozen", book));
    node->pause();
    node->removeNextStep();
    // Asking twice must not remove or clean up twice.
    node->removeNextStep();
    EXPECT_EQ(node->parent(), scene);
    EXPECT_EQ(count("frozen: exit"), 0);
    steps(1);
    EXPECT_TRUE(scene->children().empty());
    EXPECT_EQ(count("frozen: cleanup"), 1);
    EXPECT_EQ(count("frozen: gone"), 1);
}

TEST_F(NodeTest, ANodeMayRemoveItselfItsParentOrTheSceneFromAnyCallback) {
    // The plus turns each lambda into a plain function pointer, which gives the list a single
    // element type.
    const auto removals = {
        +[](Node& node) { node.removeFromParent(); },
        +[](Node& node) { node.parent()->removeFromParent(); },
        +[](Node& node) { node.parent()->removeAllChildren(); },
        +[](Node&) { show(); },
    };
    for (const auto remove : removals) {
        // Places 0 to 4 are the life events, 5 is a running action and 6 the update function. With
        // four removals that makes 28 rounds.
        for (int place = 0; place < 7; ++place) {
            show();
            steps(1);
            book.clear();
            auto parent = make<Witness>("parent", book);
            the<Director>().scene()->addChild(parent);
            auto node = make<Witness>("node", book);
            bool done = false;
            // Acts once per round, since the action and the update would otherwise repeat it. The
            // note after the removal touches the node again, which works only if the node outlives
            // its own callback.
            const auto act = [self = node.get(), remove, &done] {
                if (std::exchange(done, true)) return;
                remove(*self);
                self->note("still here");
            };
            if (place < 5) {
                node->react = [act, place](LifeEvent event) {
                    if (event == static_cast<LifeEvent>(place)) act();
                };
            }
            if (place == 5) node->runAction(act::forever(act::call(act)));
            if (place == 6) node->setUpdate([act](float) { act(); });
            parent->addChild(std::move(node));
            parent->add(make<Witness>("sibling", book));
            steps(2);
            // Brings on the exit and cleanup events in the rounds where nothing has removed the
            // node so far, and then lets go of the last handle to the parent.
            parent->removeFromParent();
            parent.reset();
            show();
            steps(1);
            EXPECT_EQ(count("node: still here"), 1) << place;
            EXPECT_EQ(count("node: enter"), 1) << place;
            EXPECT_EQ(count("node: exit"), 1) << place;
            EXPECT_EQ(count("node: cleanup"), 1) << place;
            EXPECT_EQ(count("node: gone"), 1) << place;
            EXPECT_EQ(count("sibling: gone"), 1) << place;
        }
    }
    EXPECT_TRUE(errors.empty());
}

TEST_F(NodeTest, WhatAnExitHandlerPutsBackWhileAllLeaveStays) {
    auto leaver = make<Witness>("leaver", book);
    auto sibling = make<Witness>("sibling", book);
    // Runs in the midst of removeAllChildren(). What it adds must survive the rest of that call,
    // so the removal may not simply repeat until no child is left.
    leaver->react = [&](LifeEvent event) {
        if (event == LifeEvent::Exit) scene->addChild(sibling);
    };
    scene->addChild(leaver);
    scene->addChild(sibling);
    scene->removeAllChildren();
    EXPECT_EQ(scene->children(), std::vector<std::shared_ptr<Node>>{sibling});
    EXPECT_EQ(sibling->parent(), scene);
    EXPECT_TRUE(sibling->isRunning());
}

TEST_F(NodeTest, ChangingTheParentKeepsWhatTheNodeDoes) {
    auto moved = make<Witness>("moved", book);
    Node* first = scene->add(named("first"));
    Node* second = scene->add(named("second"));
    first->addChild(moved);
    moved->runAction(act::moveBy(0.05, {10, 0}));
    steps(1);
    // Moving to another parent gives an exit but no cleanup, and the running action therefore
    // carries on to its end at x 10.
    second->addChild(moved);
    EXPECT_TRUE(first->children().empty());
    EXPECT_EQ(count("moved: exit"), 1);
    EXPECT_EQ(count("moved: cleanup"), 0);
    steps(1);
    EXPECT_EQ(moved->position(), (Point{10, 0}));
    // A node can't become its own child; that would close the tree into a circle.
    EXPECT_THROW(moved->addChild(moved), Error);
}

TEST_F(NodeTest, SiblingsStandByZAndThenInTheOrderOfAdding) {
    Node* a = scene->add(named("a"), 5);
    Node* b = scene->add(named("b"));
    Node* c = scene->add(named("c"), -10000);
    Node* d = scene->add(named("d"));
    const auto order = [this] {
        std::string names;
        for (const auto& child : scene->children()) names += child->name();
        return names;
    };
    // The z orders are c -10000, b and d 0, a 5. The tie between b and d goes to b, which was
    // added first.
    EXPECT_EQ(order(), "cbda");
    b->setZOrder(100000);
    EXPECT_EQ(order(), "cdab");
    b->setZOrder(0);
    a->setZOrder(0);
    // With a, b and d all at 0 they stand in the order of adding, not in the order of the latest
    // changes, which would put a last.
    EXPECT_EQ(order(), "cabd");
    c->setZOrder(1);
    EXPECT_EQ(order(), "abdc");
    EXPECT_EQ(d->zOrder(), 0);
}

TEST_F(NodeTest, PointsGoFromANodeToTheSceneAndBack) {
    Node* panel = scene->add(make<Node>());
    panel->setContentSize({200, 100});
    panel->setAnchor({0.5, 0.5});
    panel->setPosition({400, 300});
    Node* mark = panel->add(make<Node>());
    mark->setPosition({10, 20});
    // The anchor is the middle of a panel of 200 by 100, so its corner lies at 300, 250. Adding 10
    // and 20 gives 310, 270.
    EXPECT_EQ(mark->toWorld({}), (Point{310, 270}));

    // A mirrored panel turns about its anchor.
    panel->setScaleX(-1);
    // The mark stood 90 to the left of the anchor at 400 and now stands 90 to the right, at 490.
    EXPECT_EQ(mark->toWorld({}), (Point{490, 270}));

    // Clockwise: what pointed up points right.
    panel->setScaleX(1);
    panel->setRotation(90);
    // This point is 50 above the middle of the panel. After the turn it lies 50 to the right of
    // 400, 300.
    const Point top = panel->toWorld({100, 100});
    EXPECT_NEAR(top.x, 450, 0.001);
    EXPECT_NEAR(top.y, 300, 0.001);
    const Point back = panel->toNode(top);
    EXPECT_NEAR(back.x, 100, 0.001);
    EXPECT_NEAR(back.y, 100, 0.001);
}

TEST_F(NodeTest, AWeakHandleReadsGoneAfterTheEnd) {
    Weak<Node> handle(scene->add(named("target")));
    EXPECT_TRUE(handle);
    the<ErrorTrap>().run("test", [&] {
        handle->removeFromParent();
        // Removed but not yet destroyed: the handle reads as gone only once the run has ended.
        EXPECT_TRUE(handle);
    });
    EXPECT_FALSE(handle);
}

TEST_F(NodeTest, OpacityAndTintReachTheChildrenWhereTheNodeSaysSo) {
    std::string drawn;
    const auto draw = [&] {
        drawn.clear();
        SilentRenderer renderer;
        scene->visit(renderer, {}, 1, {});
        return drawn;
    };
    Node* panel = scene->add(make<Mark>("panel", drawn));
    panel->add(make<Mark>("front", drawn))->setOpacity(51);
    panel->add(make<Mark>("behind", drawn), -1);
    panel->setOpacity(102);
    panel->setColor({255, 100, 255});
    // 102 of 255 is 40% and 51 is 20%. Without cascading the children keep their own values, and
    // the one with z -1 is drawn before the panel.
    EXPECT_EQ(draw(), "behind100/255 panel40/100 front20/255 ");
    panel->setCascading(true);
    // Now the opacities multiply, 0.4 times 0.2 being 0.08, and the tint of the panel reaches both
    // children.
    EXPECT_EQ(draw(), "behind40/100 panel40/100 front8/100 ");
    panel->setOpacity(0);
    EXPECT_EQ(draw(), "");
    panel->setCascading(false);
    // At opacity 0 the panel itself isn't drawn, but without cascading its children are.
    EXPECT_EQ(draw(), "behind100/255 front20/255 ");

    panel->setName("broken");
    panel->setOpacity(255);
    // The error of one node must not stop the drawing of its siblings and children; it goes to the
    // trap instead.
    EXPECT_EQ(draw(), "behind100/255 broken100/100 front20/255 ");
    EXPECT_EQ(errors, std::vector<std::string>{"this one can't draw"});
    scene->setVisible(false);
    EXPECT_EQ(draw(), "");
}
