/*
 * Keeps an actor's energy within its bounds, charges skills for their cost and restores energy and
 * hit points at intervals during a fight. Energy itself lives in the actor's attributes under the
 * keys given at construction, and its changes here go through setEnergyValue, which clamps and
 * notifies. Costs in combo hits are read from and taken off the fight HUD instead.
 */
#include "src/world/role/skills/EnergyEvent.h"

#include <algorithm>
#include <cmath>

#include "src/base/NotifyMgr.h"
#include "src/base/Tips.h"
#include "src/rules/fight/AttributeMgr.h"
#include "src/state/role/DTRole.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/entity/FightHud.h"
#include "src/world/role/Actor.h"

using engine::the;

namespace game {

namespace {

// An attribute without a row gets the interval 0, which makes its recovery due at every update.
double recoveryIntervalOf(Attr key) {
    const AttributeRow* row = the<AttributeMgr>().getDataByKey(key);
    return row ? row->recoveryInterval : 0;
}

bool costsCombo(const SkillCost& cost) {
    return cost.kind == SkillCost::KindIs::combo;
}

// Without a HUD there are no hits to pay with, so a combo cost above 0 cannot be met.
int comboCount() {
    const FightHud* hud = follower<FightHud>();
    return hud ? hud->hitCombo() : 0;
}

}  // namespace

EnergyEvent::EnergyEvent(Actor& actor, EnergyKeys keys)
    : mActor(actor),
      mKeys(keys),
      mMaxEnergy(actor.attribute[keys.max]),
      mHp{recoveryIntervalOf(Attr::hpRecovery)},
      mEnergy{recoveryIntervalOf(Attr::energyRecovery)} {}

// What comes back

bool EnergyEvent::Recovery::isDueAfter(double seconds) {
    // The surplus is dropped, and one call yields one recovery at most: with an interval of 1, 0.9
    // counted and 0.3 more, it is due and counting restarts at 0, not at 0.2.
    counted += seconds;
    if (counted < interval) return false;
    counted = 0;
    return true;
}

void EnergyEvent::update(double seconds) {
    if (mActor.isDead() || !mActor.stage().isFightType() || mActor.stage().isPreview()) return;
    if (mHp.isDueAfter(seconds)) addHpRecoveryOnce();
    // The timer is asked first, so its interval starts over even when the actor may not recover
    // energy just then.
    if (mEnergy.isDueAfter(seconds) && mActor.isRecoveryEnergyValid()) {
        setEnergyValue(getEnergyRecovery());
    }
}

void EnergyEvent::addHpRecoveryOnce() {
    // Rounded down before the test, so a recovery below 1 neither heals nor shows a label.
    const double amount = std::floor(mActor.attribute[Attr::hpRecovery]);
    if (amount <= 0) return;
    mActor.showChangeInstance.showLabel(LABELTYPE::ADDHP, amount);
    mActor.updateInfoInstance.addHurt(-amount);
}

double EnergyEvent::getEnergyRecovery() const {
    return mActor.attribute[mKeys.recovery];
}

// What is paid

bool EnergyEvent::isEnoughConsume(const SkilldataRow& skill, bool showsTips) const {
    if (!skill.skillConsume) return true;
    const bool isCombo = costsCombo(*skill.skillConsume);
    // A cost that equals what is there can be paid.
    if (skill.skillConsume->amount <= (isCombo ? comboCount() : getCurrentEnergy())) return true;
    if (Tips* tips = follower<Tips>(); tips && showsTips) {
        tips->showPressTip(isCombo ? "连击数不够" : "能量值不够");
    }
    return false;
}

bool EnergyEvent::consumeEnergy(const SkilldataRow& skill) {
    if (!isEnoughConsume(skill)) return false;
    if (!skill.skillConsume) return true;
    if (!costsCombo(*skill.skillConsume)) {
        setEnergyValue(-skill.skillConsume->amount);
    } else if (FightHud* hud = follower<FightHud>()) {
        hud->useComboCount(static_cast<int>(skill.skillConsume->amount));
    }
    return true;
}

double EnergyEvent::getCurrentEnergy() const {
    return mActor.attribute[mKeys.current];
}

void EnergyEvent::setEnergyValue(double change) {
    // With 90 of 100, a change of 25 gives 100 and one of -95 gives 0. The notice goes out even if
    // the value stays the same.
    mActor.attribute.set(mKeys.current,
                         std::max(0.0, std::min(getCurrentEnergy() + change, mMaxEnergy)));
    the<NotifyMgr>().push(fight::EnergyOf + mActor.entityId);
}

void EnergyEvent::reviseSwitchSceneEnergy() {
    if (getCurrentEnergy() == mMaxEnergy) return;
    std::optional<double>& saved = the<DTRole>().mMp;
    // With nothing saved yet, one recovery's worth is used and also stored as the saved value.
    if (!saved) saved = getEnergyRecovery();
    setEnergyValue(*saved);
}

}  // namespace game
