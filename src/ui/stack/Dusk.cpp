/*
 * Lays a black box over the whole design size, clipped so that it shows only outside the hole,
 * fades it out within a quarter of a second and then takes it out of the scene.
 */
#include "src/ui/stack/Dusk.h"

#include "engine/draw/ColorBox.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"

namespace game {

using namespace engine;

Dusk::Dusk(int opacity, const Rect& hole) : ClipBox(Director::DesignSize) {
    constexpr double Lifting = 0.25;
    constexpr float SlowBeginning = 4;
    setInverted(true);
    setHole(hole);
    addChild(make<ColorBox>(Color{0, 0, 0}, 255, Director::DesignSize));
    setCascading(true);
    setOpacity(opacity);
    runAction(act::sequence(act::easeIn(act::fadeOut(Lifting), SlowBeginning), act::removeSelf()));
}

void Dusk::endAll(const Node& scene) {
    // A copy, because removeFromParent changes the scene's own list while the loop runs.
    const auto children = scene.children();
    for (const auto& child : children) {
        if (dynamic_cast<const Dusk*>(child.get()) != nullptr) child->removeFromParent();
    }
}

}  // namespace game
