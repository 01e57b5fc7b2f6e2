/*
 * Builds a small screen for each kind of blemish and checks that it is the first one told. Each
 * write() makes a new screen and frame, so neither faults nor clipping carry over from the step
 * before.
 */
#include "engine/widget/Widgets.h"
#include "tests/play/ScreenTest.h"
#include "tests/screens/Blemishes.h"

namespace game {
namespace {

using namespace engine;

class BlemishesTest : public ScreenTest {
protected:
    /// A name of 120 by 20, whose lower left corner stands at `x` in a frame of 200 by 100.
    void write(float x) {
        screen = scene->add(make<Node>());
        frame = put(*screen, make<Panel>(Size{200, 100}), 0);
        frame->setBackground({}, 255);
        put(*frame, make<Text>("一二三四五六", 20), x);
    }
    template <class T>
    static T* put(Node& holder, std::shared_ptr<T> node, float x) {
        node->setAnchor({0, 0});
        node->setPosition({x, 10});
        return holder.add(node);
    }
    bool isFound(const std::string& words) const {
        const auto found = blemishesOf(*screen);
        return !found.empty() && found.front().find(words) != std::string::npos;
    }

    Node* screen = nullptr;
    Panel* frame = nullptr;
};

TEST_F(BlemishesTest, EachKindIsFound) {
    write(40);
    EXPECT_TRUE(blemishesOf(*screen).empty());
    // The name covers 40 to 160, so a letter at 150 runs into its last one.
    put(*frame, make<Text>("七", 20), 150);
    EXPECT_TRUE(isFound("runs into"));

    write(40);
    put(*frame, make<Picture>("res/ui/GenericUI/com_money.png"), 130);
    EXPECT_TRUE(isFound("is partly hidden"));

    write(100);
    // From 100 the name reaches 220, beyond the frame's 200.
    EXPECT_TRUE(isFound("crosses the edge"));
    frame->setClipping(true);
    // The edge is still crossed, but cuts are told first and isFound() reads only the first
    // sentence.
    EXPECT_TRUE(isFound("is cut"));

    write(-30);
    EXPECT_TRUE(isFound("leaves the display"));
}

}  // namespace
}  // namespace game
