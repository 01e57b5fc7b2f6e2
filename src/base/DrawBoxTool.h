#pragma once

#include <vector>

#include "engine/draw/Sprite.h"

namespace game {

/// Draws attack boxes in blue and body boxes in red over a fight, for those who tune it. Its
/// sprites are kept from frame to frame.
class DrawBoxTool {
public:
    /// The boxes of one fighter in this frame, counted from its foot point as its figure is drawn.
    struct Fighter {
        engine::Point foot;
        float height = 0;
        bool mirrored = false;
        std::vector<engine::Rect> attack;
        std::vector<engine::Rect> body;
    };

    /// Shows exactly these boxes on the ground layer.
    void drawBox(engine::Node& ground, const std::vector<Fighter>& fighters);
    /// Forgets the sprites, which end with their scene.
    void reset() { mPool.clear(); }

private:
    void draw(engine::Node& ground, const Fighter& fighter, const engine::Rect& box,
              engine::Color color);

    std::vector<engine::Weak<engine::Sprite>> mPool;
    std::size_t mDrawn = 0;
};

}  // namespace game
