/*
 * Lets a joint show a sprite of its own in place of the authored part, and copies the part shown
 * now into a free sprite. Both the part and the sheet come from the figure, which the bone holds
 * by plain reference and so must not outlive.
 */
#include "engine/armature/Bone.h"

#include <cmath>
#include <numbers>

#include "engine/armature/Armature.h"
#include "engine/armature/ArmatureData.h"
#include "engine/draw/Sprite.h"

namespace engine {

Bone::Bone(Armature& figure, int index, const std::string& name) : mFigure(figure), mIndex(index) {
    setName(name);
    setCascading(true);
}

// A sprite still on the bone is used again, so pointers given out before stay good.
Sprite* Bone::replaceDisplay(const std::string& path) {
    if (display() == nullptr) mReplacement = add(make<Sprite>());
    mReplacement->setPicture(path);
    return mReplacement.get();
}

Sprite* Bone::display() const {
    // The parent is compared because a sprite taken off the bone may live on elsewhere.
    return mReplacement && mReplacement->parent() == this ? mReplacement.get() : nullptr;
}

std::shared_ptr<Sprite> Bone::spriteOfDisplay() const {
    const ArmatureData::Picture* picture = mFigure.shownPicture(mIndex);
    if (picture == nullptr) return nullptr;
    auto sprite = make<Sprite>(mFigure.data().sheet, picture->part);
    const Transform world = worldTransform();
    // A sprite is placed by its centre, while the data gives the top-left corner with y upwards.
    sprite->setPosition(world.apply({picture->corner.x + picture->size.width / 2,
                                     picture->corner.y - picture->size.height / 2}));
    // A negative determinant means that the figure is mirrored. The sprite takes that in its x
    // scale alone, so the rotation below is read from the y axis, which the flip leaves as it is.
    const bool mirrored = world.a * world.d - world.b * world.c < 0;
    // Sprite scale counts from pixels: 100 pixels shown as 50 units in a world scale of 2 give 1.
    const float across = std::hypot(world.a, world.b) * picture->size.width / picture->part.width;
    sprite->setScaleX(mirrored ? -across : across);
    sprite->setScaleY(std::hypot(world.c, world.d) * picture->size.height / picture->part.height);
    sprite->setRotation(std::atan2(world.c, world.d) * 180 / std::numbers::pi_v<float>);
    return sprite;
}

}  // namespace engine
