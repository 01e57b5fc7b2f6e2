/*
 * Puts the condition text and time limit from CacheClearanceDesc on the panel, on entering and
 * whenever the world boss countdown calls back.
 */
#include "src/ui/hud/fight/UIClearanceDesc.h"

#include "src/state/copies/CacheClearanceDesc.h"

namespace game {

using namespace engine;

UIClearanceDesc::UIClearanceDesc()
    : HudPanel("res/ui/UIClearanceDesc/UIClearanceDesc.export"),
      mLimit(*widget<Text>("typeTime")) {}

void UIClearanceDesc::onEnter() {
    mWorldBoss.emplace(*widget<Text>("bigDesc"), *widget<Text>("bigTime"),
                       [this] { showCondition(); });
    showCondition();
}

void UIClearanceDesc::onExit() {
    // The countdown holds a callback into this panel, so it goes before the panel's own exit.
    mWorldBoss.reset();
    HudPanel::onExit();
}

void UIClearanceDesc::showCondition() {
    const auto& desc = the<CacheClearanceDesc>().getClearanceDesc();
    if (!desc) return;
    widget<Text>("typeDesc")->setText(desc->content);
    widget("typeDesc")->setVisible(true);
    mLimit.start(desc->limit_time);
}

}  // namespace game
