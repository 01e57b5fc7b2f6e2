#include "src/ui/hud/barrage/UIBarrage.h"

#include "engine/layout/Layouts.h"
#include "src/tables/Tables.h"
#include "src/ui/hud/barrage/BarrageItem.h"

namespace game {

using namespace engine;

namespace {

/// From one line to the next, beside what its row adds.
constexpr double LineSeconds = 3;

}  // namespace

UIBarrage::UIBarrage() : HudPanel("res/ui/Barrage/BarrageBg.json") {
    // Now, and not in the middle of a wave.
    the<Layouts>().load(BarrageItem::LayoutFile);
}

void UIBarrage::openBarrage(const std::vector<BarrageLine>& talk) {
    std::vector<ActionPtr> steps;
    for (const BarrageLine& said : talk) {
        steps.push_back(act::call([strip = widget("strip"), &said] {
            strip->removeAllChildren();
            strip->addChild(make<BarrageItem>(said));
        }));
        if (said.seconds < 0) break;
        steps.push_back(act::wait(LineSeconds + said.seconds));
    }
    stopAllActions();
    runAction(act::sequence(std::move(steps)));
}

}  // namespace game
