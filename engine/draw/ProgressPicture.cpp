/*
 * Draws the filled share of a texture, stretched to the node's content box. From a side it is one
 * rectangle cut alike out of picture and box; radially it is a fan of triangles round the centre.
 * The action at the end changes the share over time through setPercent, so its limits hold there
 * too.
 */
#include "engine/draw/ProgressPicture.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "engine/base/Services.h"
#include "engine/draw/TextureCache.h"

namespace engine {

ProgressPicture::ProgressPicture(const std::string& path, Kind kind)
    : mTexture(the<TextureCache>().get(path)), mKind(kind) {
    setAnchor({0.5f, 0.5f});
    if (mTexture) setContentSize(mTexture->size());
}

void ProgressPicture::setPercent(float percent) {
    // Not a number fails the comparison too and becomes 0.
    mPercent = percent > 0 ? std::min(percent, 100.0f) : 0;
}

void ProgressPicture::draw(Renderer& renderer) {
    if (!mTexture || mPercent == 0) return;
    const Size box = contentSize();
    const Size picture = mTexture->size();
    const float filled = mPercent / 100;
    if (mKind != Kind::Radial) {
        // At 30 percent from the right, both rectangles start at 0.7 of the width, so the picture
        // is uncovered and not squeezed.
        const float start = mKind == Kind::FromLeft ? 0 : 1 - filled;
        renderer.picture(mTexture,
                         {picture.width * start, 0, picture.width * filled, picture.height},
                         {box.width * start, 0, box.width * filled, box.height});
        return;
    }
    // The point of the picture's edge that lies in this direction from its centre, in parts of its
    // size; a whole turn is 1, clockwise from the top.
    const auto corner = [&](float turn) -> Renderer::Corner {
        const float angle = turn * 2 * std::numbers::pi_v<float>;
        const float x = std::sin(angle), y = std::cos(angle);
        // Stretches the direction until its longer part is 0.5, which is the edge. A turn of 0.125
        // gives 1, 1, the upper right corner; the picture's y is turned over because it counts
        // from the top.
        const float reach = 0.5f / std::max(std::abs(x), std::abs(y));
        const Point at = {0.5f + x * reach, 0.5f + y * reach};
        return {{at.x * box.width, at.y * box.height},
                {at.x * picture.width, (1 - at.y) * picture.height}};
    };
    const Renderer::Corner centre = {{box.width / 2, box.height / 2},
                                     {picture.width / 2, picture.height / 2}};
    std::array<Renderer::Corner, 15> corners;
    int count = 0;
    float from = 0;
    // Stops at the four corners, so that each triangle's outer side runs along one edge. A share
    // of 0.5 gives three triangles, ending at 0.125, 0.375 and 0.5; a full one gives five, hence
    // 15 corners.
    for (const float next : {0.125f, 0.375f, 0.625f, 0.875f, 1.0f}) {
        const float to = std::min(next, filled);
        if (to <= from) break;
        corners[count++] = centre;
        corners[count++] = corner(from);
        corners[count++] = corner(to);
        from = to;
    }
    renderer.triangles(mTexture, corners.data(), count);
}

namespace act {

ActionPtr progressTo(double seconds, float percent) {
    return changing(
        seconds,
        [](Node& node) {
            const auto* picture = dynamic_cast<const ProgressPicture*>(&node);
            return picture != nullptr ? picture->percent() : 0;
        },
        percent,
        [](Node& node, float now) {
            if (auto* picture = dynamic_cast<ProgressPicture*>(&node)) picture->setPercent(now);
        });
}

}  // namespace act

}  // namespace engine
