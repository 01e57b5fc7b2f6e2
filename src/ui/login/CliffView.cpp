#include "src/ui/login/CliffView.h"

#include "engine/draw/Particles.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "src/base/NodeHelpers.h"

namespace game {

using namespace engine;

CliffView::CliffView(Front front) {
    const TextureFormatScope fullColour;
    constexpr Size Screen = Director::DesignSize;
    const auto addParticles = [this](const std::string& path, float height) {
        add(make<ParticleNode>(path))->setPosition({Screen.width / 2, height});
    };
    addLayer("sky", 3, 47);
    addLayer("far", 9, 41);
    addLayer("middle", 16, 33);
    addParticles("res/particle/mist.plist", 190);
    if (front == Front::Cliff) {
        addLayer("near", 24, 29);
    } else {
        addLayer("ledge", 0, 0);
    }
    addParticles("res/particle/login.plist", Screen.height + 20);
}

void CliffView::addLayer(const std::string& name, float sway, double seconds) {
    constexpr Size Screen = Director::DesignSize;
    Node* const layer = add(createImage("res/scene/login/" + name + ".png"));
    layer->setPosition({Screen.width / 2, Screen.height / 2});
    // Large enough that its edges stay outside.
    layer->setScale(1 + 2 * (sway + 1) / Screen.width);
    if (sway == 0) return;
    const double quarter = seconds / 4;
    const auto swing = [quarter](float x) { return act::moveBy(quarter, {x, 0}); };
    layer->runAction(act::forever(
        act::sequence(act::easeOut(swing(sway), 1.6f), act::easeIn(swing(-sway), 1.6f),
                      act::easeOut(swing(-sway), 1.6f), act::easeIn(swing(sway), 1.6f))));
}

}  // namespace game
