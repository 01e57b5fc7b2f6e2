#include "src/base/Screens.h"

#include "engine/scene/Director.h"

namespace game {

using namespace engine;

namespace {

/// Tells one from another even after both have ended.
std::weak_ptr<void> lifeOf(const Owner* one) {
    return one == nullptr ? std::weak_ptr<void>() : one->life();
}

bool isSame(const std::weak_ptr<void>& one, const std::weak_ptr<void>& other) {
    return !one.owner_before(other) && !other.owner_before(one);
}

}  // namespace

Here::Here()
    : mScene(lifeOf(the<Director>().scene())), mScreen(lifeOf(the<Screens>().getTopmost())) {}

bool Here::isStill() const {
    const Here now;
    return isSame(mScene, now.mScene) && isSame(mScreen, now.mScreen);
}

}  // namespace game
