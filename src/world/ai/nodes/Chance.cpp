/*
 * Draws a random point by first choosing an area in proportion to its size and then a place inside
 * it.
 */
#include "src/world/ai/nodes/Chance.h"

namespace game {

using engine::Point;
using engine::Rect;

namespace {

// With areas of 100 and 300, a share of 0.2 gives the first and 0.25 the second. The list must not
// be empty; if all its areas are flat, the first is taken.
const Rect& areaAtShare(const std::vector<Rect>& areas, double share) {
    double total = 0;
    for (const Rect& area : areas) total += area.width * area.height;
    if (total == 0) return areas.front();
    double passed = 0;
    for (const Rect& area : areas) {
        passed += area.width * area.height;
        if (share < passed / total) return area;
    }
    return areas.back();
}

}  // namespace

Point getRandomPos(const std::vector<Rect>& areas, Point anchor) {
    auto& random = engine::the<engine::Random>();
    const Rect& area = areaAtShare(areas, random.real());
    const auto across = static_cast<float>(random.real());
    const auto up = static_cast<float>(random.real());
    return anchor + Point{area.x + area.width * across, area.y + area.height * up};
}

}  // namespace game
