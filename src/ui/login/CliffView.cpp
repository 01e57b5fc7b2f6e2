/*
 * Stacks full-screen pictures from the sky forward and lets them sway sideways without end, the
 * nearer ones farther and in less time, with a particle effect added last. The ledge is the
 * exception and stands still.
 */
#include "src/ui/login/CliffView.h"

#include "engine/draw/ParticleNode.h"
#include "engine/draw/TextureCache.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "src/base/NodeHelpers.h"

namespace game {

using namespace engine;

CliffView::CliffView(Front front) {
    // Must live through the addLayer calls, which create the pictures.
    const TextureFormatScope fullColour;
    constexpr Size Screen = Director::DesignSize;
    addLayer("sky", 3, 47);
    addLayer("far", 9, 41);
    addLayer("middle", 16, 33);
    if (front == Front::Cliff) {
        addLayer("near", 24, 29);
    } else {
        addLayer("ledge", 0, 0);
    }
    add(make<ParticleNode>("res/particle/login.plist"))
        ->setPosition({Screen.width / 2, Screen.height + 20});
}

void CliffView::addLayer(const std::string& name, float sway, double seconds) {
    constexpr Size Screen = Director::DesignSize;
    Node* const layer = add(createImage("res/scene/login/" + name + ".png"));
    layer->setPosition({Screen.width / 2, Screen.height / 2});
    if (sway == 0) return;
    const double quarter = seconds / 4;
    const auto swing = [quarter](float x) { return act::moveBy(quarter, {x, 0}); };
    // One round adds up to zero, so the layer does not wander off: the sky goes +3, -3, -3, +3, at
    // 11.75 seconds a step, slowing towards either edge.
    layer->runAction(act::forever(
        act::sequence(act::easeOut(swing(sway), 1.6f), act::easeIn(swing(-sway), 1.6f),
                      act::easeOut(swing(-sway), 1.6f), act::easeIn(swing(sway), 1.6f))));
}

}  // namespace game
