/*
 * Sets a shadow's place from its owner's position and its size from the owner's height and scale,
 * anew at each follow.
 */
#include "src/world/entity/Shadow.h"

#include <algorithm>

#include "src/world/entity/Element.h"

namespace game {

namespace {

constexpr float LeastShadow = 0.1f;

}  // namespace

Shadow::Shadow() : Sprite("res/misc/shadow.png") {}

void Shadow::setShape(engine::Point offset, std::optional<engine::Size> size) {
    mOffset = offset;
    mSize = size;
}

void Shadow::follow(const Element& owner) {
    setPosition(owner.position() + mOffset * owner.scaleX());
    // At the default rate a height of 300 gives 0.7, and 900 or more gives 0.1, before the owner's
    // scale.
    const float scale =
        std::clamp(1 - owner.getZPoint() * mScaleRate, LeastShadow, 1.0f) * owner.scaleX();
    const engine::Size picture = contentSize();
    if (!mSize || picture == engine::Size()) return setScale(scale);
    setScaleX(mSize->width / picture.width * scale);
    setScaleY(mSize->height / picture.height * scale);
}

}  // namespace game
