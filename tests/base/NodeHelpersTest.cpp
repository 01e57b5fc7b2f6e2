/*
 * Runs the node helpers on a live scene that the fixture advances in steps of 0.025 seconds. Nodes
 * go into the scene first, a helper is applied, and steps or touches then let its effect show.
 * Weak pointers tell whether a node was really destroyed, and opacities are read halfway and after
 * the end of a fade.
 */
#include "engine/file/Files.h"
#include "src/base/NodeHelpers.h"
#include "tests/engine/Game.h"
#include "tests/engine/SilentRenderer.h"

using namespace engine;

namespace game {
namespace {

using NodeHelpersTest = Game;

TEST_F(NodeHelpersTest, ANodeLeavesOnlyWithTheNextStep) {
    const Weak<Node> node = scene->add(make<Node>());
    // The removal is queued as an action, so the node keeps its parent until a step runs. A null
    // node is accepted and ignored.
    removeSelfByAction(node.get());
    removeSelfByAction(nullptr);
    EXPECT_EQ(node->parent(), scene);
    steps(1);
    EXPECT_FALSE(node);
}

TEST_F(NodeHelpersTest, AButtonHearsOnlyOfFinishedTouches) {
    Button* button = scene->add(make<Button>());
    button->setContentSize({100, 100});
    button->setPosition({100, 100});
    int heard = 0;
    addCallBackToGUIButton(button, [&heard](Widget&) { ++heard; });
    setBtnState(button, true);
    auto& touches = the<Touches>();
    touches.began(0, {100, 100});
    EXPECT_EQ(heard, 0);
    touches.ended(0, {100, 100});
    EXPECT_EQ(heard, 1);
    touches.began(0, {100, 100});
    // The finger is lifted far outside the button, so this touch does not count as a press.
    touches.ended(0, {500, 100});
    EXPECT_EQ(heard, 1);
    setBtnState(button, false);
    touches.tap({100, 100});
    EXPECT_EQ(heard, 1);
    EXPECT_FALSE(button->isBright());
}

TEST_F(NodeHelpersTest, AnOutlinedLabelTakesThePlaceOfAText) {
    Node* panel = scene->add(make<Panel>(Size{300, 300}));
    Text* old = panel->add(make<Text>("剑", 24.0f), 7);
    old->setName("labName");
    old->setPosition({40, 50});
    old->setAnchor({0, 1});
    // Turns null once the old text is destroyed, which shows that it was replaced and not just
    // hidden.
    const Weak<Text> gone = old;
    Text* label = replaceTTf(old);
    EXPECT_FALSE(gone);
    EXPECT_EQ(panel->children().size(), 1u);
    EXPECT_EQ(findNodeByName<Text>(panel, "labName"), label);
    EXPECT_EQ(label->text(), "剑");
    EXPECT_EQ(label->position(), (Point{40, 50}));
    EXPECT_EQ(label->anchor(), (Point{0, 1}));
    EXPECT_EQ(label->zOrder(), 7);
}

TEST_F(NodeHelpersTest, OnlyTheFieldUnderAnEditBoxIsInvisible) {
    // Records whether drawing reached it, since opacity alone would not tell.
    struct Mark : Node {
        void draw(Renderer&) override { isDrawn = true; }
        bool isDrawn = false;
    };
    Services::provide(std::make_unique<Files>(PACKAGE_FOLDER));
    auto* field = scene->add(make<Panel>(Size{200, 40}));
    const Mark* onTheBox = convertInputFiledToEditBox(field)->add(make<Mark>());
    SilentRenderer renderer;
    scene->visit(renderer, {}, 1, {});
    EXPECT_EQ(field->opacity(), 0);
    EXPECT_TRUE(onTheBox->isDrawn);
}

TEST_F(NodeHelpersTest, EveryNodeOfATreeFadesByItself) {
    Node* top = scene->add(make<Node>());
    Node* child = top->add(make<Node>());
    int ended = 0;
    casecadeFadeInNode(top, 1, [&ended] { ++ended; });
    EXPECT_EQ(child->opacity(), 0);
    // 20 steps are 0.5 seconds, half of the fade, so about 255 / 2 is due.
    steps(20);
    EXPECT_NEAR(child->opacity(), 128, 10);
    EXPECT_EQ(ended, 0);
    // Now 1.05 seconds have passed. Two nodes have faded, yet the callback has come once for the
    // whole tree.
    steps(22);
    EXPECT_EQ(child->opacity(), 255);
    EXPECT_EQ(ended, 1);

    // As an action it takes its time before the next one.
    top->runAction(act::sequence(getCasecadeFadeOutAction(1), act::call([&ended] { ++ended; })));
    // After 0.75 seconds the fade still holds up the call behind it; 15 more steps take it past 1
    // second.
    steps(30);
    EXPECT_EQ(ended, 1);
    steps(15);
    EXPECT_EQ(ended, 2);
    EXPECT_EQ(child->opacity(), 0);
}

TEST_F(NodeHelpersTest, HoweverDeepANodeLiesItFadesOnce) {
    // Panels hand their opacity down, plain nodes do not.
    Node* top = scene->add(make<Panel>(Size{10, 10}));
    Node* const inPanels = top->add(make<Panel>(Size{10, 10}))->add(make<Panel>(Size{10, 10}));
    Node* const inNode = inPanels->add(make<Node>())->add(make<Panel>(Size{10, 10}));
    // Works out the opacity that reaches the screen: the node's own share times that of its
    // ancestors, up to the first parent that hands nothing down.
    const auto seen = [](const Node* node) {
        float share = static_cast<float>(node->opacity()) / 255;
        for (; node->parent() != nullptr && node->parent()->isCascading(); node = node->parent()) {
            share *= static_cast<float>(node->parent()->opacity()) / 255;
        }
        return share;
    };
    casecadeFadeInNode(top, 1);
    steps(20);
    // Were the nested panels to fade on their own as well, the third one would show 0.5 * 0.5 *
    // 0.5 = 0.125 halfway.
    for (const Node* node : {top, inPanels, inNode}) EXPECT_NEAR(seen(node), 0.5, 0.05);
}

}  // namespace
}  // namespace game
