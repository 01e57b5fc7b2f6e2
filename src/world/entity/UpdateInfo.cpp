/*
 * Carries an entity's damage to the server and new hit points to the entity. What addHurt sums up
 * for an entity without a local id is sent by update at intervals and then waits in mAwaited.
 * updateHp sets a loss against that sum, so that only the rest counts as struck by others. With a
 * local id the damage goes straight to updateHp, which hands over to dealDie at 0.
 */
#include "src/world/entity/UpdateInfo.h"

#include <algorithm>
#include <utility>

#include "src/base/NotifyMgr.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/world/entity/Entity.h"
#include "src/world/entity/FightEvents.h"

using engine::the;
using engine::Value;

namespace game {

namespace {

constexpr double HurtReportSeconds = 0.3;
constexpr double PositionReportSeconds = 2;

/// Counts the time; when it is up, it begins again from 0.
bool isReportDue(double& waited, double seconds, double interval) {
    waited += seconds;
    if (waited < interval) return false;
    waited = 0;
    return true;
}

std::optional<int> hurtMessageOf(ENTITYTYPE type) {
    if (type == ENTITYTYPE::MONSTER) return protocolno::COMMON_MONSTER_HURT;
    if (type == ENTITYTYPE::PLAYER) return protocolno::COMMON_PLAYER_HURT;
    if (type == ENTITYTYPE::BARRIER) return protocolno::COMMON_BARRIER_HURT;
    return std::nullopt;
}

}  // namespace

void UpdateInfo::update(double seconds) {
    // Runs down for the dead too, so it stands before the return.
    mSecondsOfOthers = std::max(mSecondsOfOthers - seconds, 0.0);
    if (mEntity.isDead() || mEntity.stage().isPreview()) return;
    if (isReportDue(mHurtTime, seconds, HurtReportSeconds)) syncHurt();
    if (mEntity.isCurrent && isReportDue(mPositionTime, seconds, PositionReportSeconds)) {
        syncPosition();
    }
}

void UpdateInfo::syncHurt() {
    // The sum is emptied even when nothing is sent: damage and heals may cancel out, or the type
    // has no message.
    const double hurt = std::exchange(mHurt, 0);
    const auto message = hurtMessageOf(mEntity.entityType);
    if (hurt == 0 || !message) return;
    const Value record = Value::list({mEntity.id, hurt, mEntity.attribute[Attr::maxHp]});
    the<GnetMgr>().send(*message, Value::list({record}));
    // A net heal is reported but not awaited, since mAwaited is only set against losses.
    if (hurt <= 0) return;
    mAwaited += hurt;
    the<NotifyMgr>().push(fight::HurtReported, mEntity.entityId);
}

void UpdateInfo::syncPosition() {
    const engine::Point position = mEntity.position();
    if (std::exchange(mReportedPosition, position) == position) return;
    the<GnetMgr>().send(protocolno::COMMON_CHANGE_POS,
                        Value::table({{"direction", 1}, {"x", position.x}, {"y", position.y}}));
}

void UpdateInfo::addHurt(double amount) {
    if (isLocalEntity(mEntity.id)) {
        const FinalAttributeMap& attribute = mEntity.attribute;
        updateHp(std::max(std::min(attribute[Attr::hp] - amount, attribute[Attr::maxHp]), 0.0));
    } else if (mEntity.isChangeHpValid) {
        mHurt += amount;
    }
}

void UpdateInfo::updateHp(double hp) {
    if (mEntity.isDead() || hp == mEntity.attribute[Attr::hp]) return;
    const double lost = std::max(mEntity.attribute[Attr::hp] - hp, 0.0);
    // Less than one may be the server's way to round.
    if (lost - mAwaited >= 1) {
        // A first blow gives 0 + 2 = 2, which is not yet above SecondsAfterABlow. A second one
        // half a second later gives 1.5 + 2 = 3.5 and counts. A deadly one gives 4 at once, which
        // is also the most there can be.
        const double before = hp > 0 ? mSecondsOfOthers : SecondsAfterABlow;
        mSecondsOfOthers = std::min(before, SecondsAfterABlow) + SecondsAfterABlow;
    }
    mAwaited = std::max(mAwaited - lost, 0.0);
    mEntity.attribute.set(Attr::hp, hp);
    mEntity.showChangeInstance.updateHpBar(hp);
    if (hp > 0) {
        mEntity.checkPassiveSkill(PASSIVE_SKILL_TYPE::HP_CHANGE);
    } else {
        dealDie();
    }
}

void UpdateInfo::dealDie() {
    // Without a killer on the stage nobody is faced and no kill skill is checked.
    if (Entity* killer = mEntity.stage().getEntity(mEntity.murdererEntityId)) {
        mEntity.showChangeInstance.updateDirectionWithHitEntity(*killer);
        if (mEntity.entityType == ENTITYTYPE::MONSTER && killer->entityType == ENTITYTYPE::PLAYER) {
            killer->checkPassiveSkill(PASSIVE_SKILL_TYPE::KILL_MONSTER);
        }
    }
    // He gets up again where the server last saw him.
    if (mEntity.isCurrent) syncPosition();
    the<NotifyMgr>().push(fight::Died, Value::table({{"entityId", mEntity.entityId}}));
    mEntity.turnTo(ROLESTATE_DIE, true);
    // A body neither bleeds nor sees stars.
    mEntity.buffInfoInstance.removeAll();
}

}  // namespace game
