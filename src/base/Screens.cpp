/*
 * Notes the running scene when built and later tells whether the director still shows it.
 */
#include "src/base/Screens.h"

#include "engine/scene/Director.h"

namespace game {

using engine::Director;
using engine::the;

Here::Here() : mScene(the<Director>().scene()) {}

bool Here::isStill() const {
    return mScene.get() == the<Director>().scene();
}

}  // namespace game
