/*
 * Lays tiles row by row from the top, cutting the picture rather than scaling it at the right and
 * lower edges.
 */
#include "src/ui/common/fillAllSreen.h"

#include <algorithm>

#include "engine/draw/Sprite.h"

namespace game {

using namespace engine;

std::shared_ptr<Node> useImageFillAllSreen(const std::string& path, Size area) {
    auto tiles = make<Node>();
    const Size tile = make<Sprite>(path)->contentSize();
    // A tile without size would keep the loops from ever advancing.
    if (tile.width <= 0 || tile.height <= 0) return tiles;
    for (float top = 0; top < area.height; top += tile.height) {
        for (float left = 0; left < area.width; left += tile.width) {
            const float width = std::min(tile.width, area.width - left);
            const float height = std::min(tile.height, area.height - top);
            // For tiles 100 wide and an area of 250, the last piece is 50 wide and centred at 275,
            // flush with the second tile.
            tiles->add(make<Sprite>(path, Rect{0, 0, width, height}))
                ->setPosition({left + (width + tile.width) / 2,
                               area.height - top + (tile.height - height) / 2});
        }
    }
    return tiles;
}

}  // namespace game
