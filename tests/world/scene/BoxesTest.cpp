/*
 * Checks that a red box over the hero's body is shown only while the IS_BOXSHOW setting is on.
 */
#include "engine/draw/Sprite.h"
#include "src/base/config.h"
#include "tests/world/scene/OnMap.h"

namespace game {

using BoxesTest = OnMap;

TEST_F(BoxesTest, AreDrawnOnlyOnRequest) {
    // Counts visible red sprites whose span holds the hero's x. The scale serves as the width.
    const auto bodyBoxes = [] {
        return std::ranges::count_if(map().stage().children(), [](const auto& child) {
            return dynamic_cast<engine::Sprite*>(child.get()) != nullptr && child->isVisible() &&
                   child->color() == engine::Color{255, 0, 0} && child->x() < hero().x() &&
                   hero().x() < child->x() + child->scaleX();
        });
    };
    showMap(Bamboo);
    pass(0.5);
    EXPECT_EQ(bodyBoxes(), 0);
    the<Config>().IS_BOXSHOW = true;
    pass(0.5);
    EXPECT_EQ(bodyBoxes(), 1);
}

}  // namespace game
