/*
 * Keeps one hero's life, energy, level and portrait in step with his entity. `onEnter` subscribes
 * to events named after his id and then fills everything at once if he is in the scene. Later
 * changes slide the bars to their new percentage. Each reading looks the entity up again by id,
 * and one that finds nobody counts as 0 or is skipped. Energy news also refreshes the fight
 * buttons.
 */
#include "src/ui/hud/fight/UIHpMpBar.h"

#include "engine/scene/Director.h"
#include "src/base/NotifyMgr.h"
#include "src/state/role/DTRole.h"
#include "src/tables/Tables.h"
#include "src/ui/hud/UIMainMgr.h"
#include "src/ui/hud/controls/ControllerButton.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/role/Player.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

namespace {

// The bar lies centred in its base and fills from the left; it belongs to the layout's base
// widget, and the pointer is only borrowed.
ProgressPicture* addFighterBar(Widget& base, const std::string& name) {
    auto* bar = base.add(make<ProgressPicture>("res/ui/UIFightStatusBar/" + name + ".png",
                                               ProgressPicture::Kind::FromLeft));
    bar->setName(name);
    bar->setPosition({base.contentSize().width / 2, base.contentSize().height / 2});
    return bar;
}

float percentOfAttribute(const Entity& entity, Attr part, Attr whole) {
    // A maximum of 0 gives an empty bar instead of a division by zero; 30 of 120 gives 25.
    const double all = entity.attribute[whole];
    return all > 0 ? static_cast<float>(entity.attribute[part] / all * 100) : 0;
}

void moveFighterBar(ProgressPicture& bar, float percent) {
    constexpr double PercentPerSecond = 60;
    constexpr float NearlyFull = 99.9f;
    // The speed is constant, not the duration: from 90 to 30 takes one second, from 90 to 75 a
    // quarter.
    const double seconds = std::abs(percent - bar.percent()) / PercentPerSecond;
    // A slide neither starts nor ends at exactly 100: a full bar is first set to 99.9, and a full
    // target becomes 99.9 too. Only `initUI` can set a plain 100.
    if (bar.percent() == 100) bar.setPercent(NearlyFull);
    // A second hit during a slide replaces it and goes on from where the bar stands; otherwise two
    // actions would pull at the same bar.
    bar.stopAllActions();
    bar.runAction(act::progressTo(seconds, percent >= 100 ? NearlyFull : percent));
}

/// Always those of the own hero, whoever's energy has changed.
void updateSkillState() {
    const Player* own = the<SceneMgr>().getCurrentPlayer();
    ControllerButton* buttons = the<UIMainMgr>().getFightButtons();
    // Any of the three can be absent, and then the buttons keep what they show.
    if (own && own->energyEventInstance && buttons) {
        buttons->showEnergy(own->energyEventInstance->getCurrentEnergy());
    }
}

}  // namespace

UIHpMpBar::UIHpMpBar(std::string entityId)
    : HudPanel("res/ui/UIFightStatusBar/UIFightStatusBar.json"),
      playerEntityId(std::move(entityId)),
      hpBar(addFighterBar(*widget("hpBarBase"), "hpBar")),
      mpBar(addFighterBar(*widget("mpBarBase"), "mpBar")) {}

void UIHpMpBar::flipX() {
    // The negative scale mirrors the panel about its x, so it extends leftwards from the right
    // edge. The level is mirrored a second time to stay readable.
    setX(Director::DesignSize.width);
    setScaleX(-1);
    widget("levelNum")->setScaleX(-1);
}

void UIHpMpBar::onEnter() {
    NotifyMgr& events = the<NotifyMgr>();
    events.reg(DTRole::CHANGED, callback<&UIHpMpBar::updateLevel>(this));
    // The id is part of the event's name, so the own hero's bar and the rival's do not hear each
    // other's changes.
    events.reg(fight::HpOf + playerEntityId, callback<&UIHpMpBar::onHpUpdate>(this));
    events.reg(fight::EnergyOf + playerEntityId, callback<&UIHpMpBar::onMpUpdate>(this));
    if (hero()) initUI();
}

void UIHpMpBar::initUI() {
    // Set directly, without a slide, since this is the starting state and not a change.
    hpBar->setPercent(hpPercent());
    mpBar->setPercent(mpPercent());
    if (const auto* profession = the<Tables>().TB_createRole.find(hero()->professionId)) {
        widget<Picture>("roleIcon")->setPicture(profession->HPMPIconPath);
    }
    updateLevel();
    updateSkillState();
}

void UIHpMpBar::updateLevel() {
    const Entity* shown = hero();
    if (shown == nullptr) return;
    // The own hero's level comes from the role data, whose change event calls this method;
    // another's comes from his entity.
    const int level = shown->isCurrent ? the<DTRole>().mLevel : shown->level;
    widget<Text>("levelNum")->setText(std::to_string(level));
}

Rect UIHpMpBar::getRoleIconBox() const {
    const Widget* icon = widget("roleIcon");
    const Point corner = icon->toWorld({});
    return {corner.x, corner.y, icon->contentSize().width, icon->contentSize().height};
}

const Entity* UIHpMpBar::hero() const {
    // No pointer is kept between calls, so an entity that was replaced under the same id is found
    // again.
    return the<SceneMgr>().getEntity(playerEntityId);
}

float UIHpMpBar::hpPercent() const {
    const Entity* shown = hero();
    return shown ? percentOfAttribute(*shown, Attr::hp, Attr::maxHp) : 0;
}

float UIHpMpBar::mpPercent() const {
    const Entity* shown = hero();
    // Which attributes hold the energy depends on the profession; one without any shows an empty
    // bar.
    const auto energy = shown ? energyKeysOf(shown->professionId) : std::nullopt;
    return energy ? percentOfAttribute(*shown, energy->current, energy->max) : 0;
}

void UIHpMpBar::onHpUpdate() {
    moveFighterBar(*hpBar, hpPercent());
}

void UIHpMpBar::onMpUpdate() {
    moveFighterBar(*mpBar, mpPercent());
    updateSkillState();
}

}  // namespace game
