/*
 * Keeps the buffs of one entity running. The entries lie in a map by group id that BuffMgr fills
 * and thins out; when it reports a change that matters, updateAttribute() works out the buffs'
 * share and the entity's attributes anew. Periodic effects take another path: update() counts
 * their clocks, getDynamicValue() turns an effect into an amount, and triggerWithInterval()
 * applies it to health or energy.
 */
#include "src/world/entity/BuffInfo.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "src/base/NotifyMgr.h"
#include "src/rules/fight/BuffMgr.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/world/entity/Entity.h"
#include "src/world/entity/FightEvents.h"

using engine::the;

namespace game {

namespace {

/// Counts the delay and then the interval. True when the buff is to act now.
bool advanceInterval(BuffInterval& clock, double seconds) {
    // The step that ends the delay also counts in full towards the interval. With a delay of 0.5,
    // an interval of 1 and steps of 0.25, the second step ends the delay and the fifth is the
    // first to act.
    clock.validTime = std::max(clock.validTime - seconds, 0.0);
    if (clock.validTime > 0) return false;
    clock.curtInterval += seconds;
    if (clock.curtInterval < clock.interval) return false;
    // Starts from zero whatever was left over, so a long step acts once and not several times.
    clock.curtInterval = 0;
    return true;
}

}  // namespace

void BuffInfo::update(double seconds) {
    // What a buff does may add and remove others, so the next is looked up anew.
    for (auto next = mBuffData.begin(); next != mBuffData.end();) {
        const int groupId = next->first;
        BuffEntry& entry = next->second;
        entry.curtDuration += seconds;
        if (entry.curtDuration >= entry.duration) {
            // Read before the removal, which destroys the entry that this reference points to.
            const int afterwards = the<Tables>().TB_Buff.find(entry.buffId)->afterwards;
            removeBuffWithGroupId(groupId);
            if (afterwards != 0) addBuff({.buffId = afterwards});
        } else if (entry.repeat && advanceInterval(*entry.repeat, seconds)) {
            triggerWithInterval(entry);
        }
        // Finds the next greater group even if this one is gone: after 5 comes 7, whether 5 is
        // still there or not. A follower put into the same or a lower group waits for the next
        // update.
        next = mBuffData.upper_bound(groupId);
    }
}

void BuffInfo::addBuffs(const std::vector<BuffToAdd>& buffs, BUFF_FROM_TYPE from) {
    const BuffsAdded added =
        the<BuffMgr>().addBuffs(mEntity.attribute, mEntity.professionId, mBuffData, buffs, from);
    // The attributes come first, because a buff that acts at once may take a percentage of a
    // maximum that has just changed.
    if (added.isUpdateAttribute) updateAttribute();
    // No time passes in this round, so only entries whose clocks are already full end or act. It
    // can run inside an outer update(), when a follower is added there.
    if (added.isTriggerAtOnce) update(0);
}

void BuffInfo::addServerBuffs(const std::vector<ServerBuff>& buffs) {
    std::vector<BuffToAdd> known;
    for (const ServerBuff& buff : buffs) {
        // One unknown id is reported and left out; the others still take effect.
        if (the<BuffMgr>().isBuff(buff.id)) {
            known.push_back({buff.id, buff.time, buff.count});
        } else {
            engine::log::complain("the server gives an unknown buff: " + std::to_string(buff.id));
        }
    }
    if (!known.empty()) addBuffs(known, BUFF_FROM_TYPE::SERVER);
}

void BuffInfo::removeBuffs(const std::vector<int>& buffIds) {
    if (BuffMgr::removeBuffs(mBuffData, buffIds)) updateAttribute();
}

void BuffInfo::removeBuffWithGroupId(int groupId) {
    if (BuffMgr::removeBuffWithGroupId(mBuffData, groupId)) updateAttribute();
}

void BuffInfo::removeFrameEventBuffs() {
    if (BuffMgr::removeFrameEventBuffs(mBuffData)) updateAttribute();
}

void BuffInfo::removeAll() {
    if (mBuffData.empty()) return;
    mBuffData.clear();
    updateAttribute();
}

void BuffInfo::updateAttribute() {
    // Worked out from all remaining buffs instead of adding or subtracting a single one, so a buff
    // that has gone leaves nothing behind in this share.
    mEntity.buffAttribute = the<BuffMgr>().updateBuffAttribute(mBuffData);
    const std::vector<Attr> changed = the<AttributeMgr>().updateAttribute(
        mEntity.attribute, mEntity.professionId, mEntity.orginAttribute, mEntity.buffAttribute);
    // The attributes are up to date on any stage; only the visible reaction is kept to fights.
    if (!mEntity.stage().isFightType()) return;
    bool mustStand = false;
    // Unlike ||, this calls reactTo() for every changed attribute, even when it is already clear
    // that the entity must stand.
    for (const Attr key : changed) mustStand |= mEntity.showChangeInstance.reactTo(key);
    if (mustStand) mEntity.turnTo(ROLESTATE_STAND);
}

// Takes a copy, so the loop keeps its data even if something done here removes the entry from the
// map.
void BuffInfo::triggerWithInterval(BuffEntry buff) {
    const Entity* giver = mEntity.stage().getEntity(buff.createEntityId);
    for (const auto& [key, effect] : buff.dynamicEffects) {
        const auto change = getDynamicValue(key, effect, buff.count);
        if (!change) continue;
        if (change->key == Attr::hp) {
            // Who has won is not poisoned any more.
            if (change->amount == 0 || mEntity.stage().hasEctypeResult()) continue;
            const LABELTYPE kind = change->amount > 0 ? LABELTYPE::ADDHP : LABELTYPE::HURT;
            mEntity.showChangeInstance.showLabel(kind, change->amount, HURT_BEHAVIOR_TYPE_NONE,
                                                 giver);
            // The poison of another player is reported by his own client, like his blows.
            const bool counts = kind == LABELTYPE::ADDHP || !giver || giver->isHurtEnemyValid;
            // Hurt counts as positive here: a change of -50 is passed on as 50, and healing by 30
            // as -30. The label above is shown even when the amount is not counted.
            if (counts) mEntity.updateInfoInstance.addHurt(-change->amount);
        } else {
            mEntity.attribute.set(change->key, mEntity.attribute[change->key] + change->amount);
            // The sum may lie outside the attribute's range until this call, so it comes before
            // anybody is notified.
            the<AttributeMgr>().reviseInRangeOnce(mEntity.attribute, change->key);
            the<NotifyMgr>().push(fight::EnergyOf + mEntity.entityId);
        }
    }
}

std::optional<BuffInfo::DynamicChange> BuffInfo::getDynamicValue(Attr key, const BuffAmount& effect,
                                                                 int count) const {
    const auto energy = energyKeysOf(mEntity.professionId);
    // Health needs no energy keys, everything else does. Past this line energy is set whenever the
    // key is not health, which the uses of it below rely on.
    if (key != Attr::hp && !energy) return std::nullopt;
    const Attr changed = key == Attr::energy ? energy->current : key;
    if (!mEntity.attribute.has(changed)) return std::nullopt;
    // An amount of -20 with a count of 3 gives -60.
    if (effect.kind == BuffAmount::KindIs::plain) return {{changed, effect.amount * count}};
    if (effect.kind != BuffAmount::KindIs::percent) return std::nullopt;

    std::optional<Attr> maximum;
    if (key == Attr::energy) {
        maximum = energy->max;
    } else if (const AttributeRow* row = the<AttributeMgr>().getDataById(effect.attribute)) {
        maximum = the<AttributeMgr>().getKey(row->maxRelation);
    }
    if (!maximum) return std::nullopt;
    // A percentage of the maximum, not of the present value: a maximum of 2000, an amount of -5
    // and a count of 2 give -200.
    return {{changed, mEntity.attribute[*maximum] * effect.amount / 100 * count}};
}

}  // namespace game
