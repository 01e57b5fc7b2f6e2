#include "src/ui/stack/Dusk.h"

#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"

namespace game {

using namespace engine;

Dusk::Dusk(int opacity) : ColorBox({0, 0, 0}, opacity, Director::DesignSize) {
    constexpr double Lifting = 0.25;
    constexpr float SlowBeginning = 2;
    runAction(act::sequence(act::easeIn(act::fadeOut(Lifting), SlowBeginning), act::removeSelf()));
}

}  // namespace game
