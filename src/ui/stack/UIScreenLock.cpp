/*
 * Covers the design size and registers a handler that answers true to every touch, so none is
 * passed on.
 */
#include "src/ui/stack/UIScreenLock.h"

#include "engine/input/Touches.h"
#include "engine/scene/Director.h"

namespace game {

using namespace engine;

UIScreenLock::UIScreenLock(Color color, int opacity)
    : ColorBox(color, opacity, Director::DesignSize) {
    the<Touches>().add(
        this, [](const Touch&) { return true; }, TOUCH_PRIORITY);
}

}  // namespace game
