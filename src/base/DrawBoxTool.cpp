/*
 * Lays coloured sprites over the boxes of each fighter, taking them from a pool that is refilled
 * from its start at every call.
 */
#include "src/base/DrawBoxTool.h"

namespace game {

void DrawBoxTool::drawBox(engine::Node& ground, const std::vector<Fighter>& fighters) {
    mDrawn = 0;
    for (const Fighter& fighter : fighters) {
        for (const engine::Rect& box : fighter.attack) draw(ground, fighter, box, {0, 0, 255});
        for (const engine::Rect& box : fighter.body) draw(ground, fighter, box, {255, 0, 0});
    }
    // Sprites left over from a frame with more boxes are hidden, not removed: after five boxes, a
    // frame with three hides two.
    for (std::size_t i = mDrawn; i < mPool.size(); ++i) {
        if (mPool[i]) mPool[i]->setVisible(false);
    }
}

void DrawBoxTool::draw(engine::Node& ground, const Fighter& fighter, const engine::Rect& box,
                       engine::Color color) {
    if (mDrawn == mPool.size()) mPool.emplace_back();
    engine::Weak<engine::Sprite>& sprite = mPool[mDrawn++];
    // Empty for a new place in the pool and for a sprite that is gone.
    if (!sprite) {
        sprite = ground.add(engine::make<engine::Sprite>("res/public/whiteBox.png"));
        sprite->setAnchor({0, 0});
    }
    // With the foot at 100 and a box at 10 of width 30, the left edge is 110, or 60 when mirrored.
    const float left =
        fighter.mirrored ? fighter.foot.x - box.x - box.width : fighter.foot.x + box.x;
    sprite->setVisible(true);
    sprite->setScaleX(box.width);
    sprite->setScaleY(box.height);
    sprite->setPosition({left, fighter.foot.y + box.y + fighter.height});
    sprite->setColor(color);
}

}  // namespace game
