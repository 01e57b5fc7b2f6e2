/*
 * Holds a role's triggered passive skills and sets them off when their event occurs. Events reach
 * check, which update also calls for the timed ones; check filters by start type, condition,
 * cooldown and chance, and takeEffect then hands out buffs and runs the action. Each entry points
 * to its table row and carries its own cooldown, so the rows have to outlive this object.
 */
#include "src/world/role/skills/PassiveSkill.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "src/base/NumberHelpers.h"
#include "src/rules/fight/Passives.h"
#include "src/world/components/SkillComponent.h"
#include "src/world/role/Clones.h"
#include "src/world/role/Role.h"

using engine::the;

namespace game {

namespace {

using Condition = PassiveSkillDataRow::ConditionTypeIs;

PASSIVE_SKILL_TYPE startOf(const PassiveSkillDataRow& row) {
    return static_cast<PASSIVE_SKILL_TYPE>(row.startCondition);
}

/// Nothing, which reads as 0, beyond the end.
engine::Value parameter(const std::vector<std::string>& parameters, std::size_t index) {
    return index < parameters.size() ? engine::Value(parameters[index]) : engine::Value();
}

/// A hit has a victim, and one that is taken a striker; nothing else has another party.
bool fitsOtherParty(const PassiveSkillDataRow& row) {
    // Buffs for a striker need a passive that starts on BEHIT; those for any other party need one
    // that starts on HIT.
    const bool meansStriker = row.hitTriggerType == PassiveSkillDataRow::HitTriggerTypeIs::striker;
    return startOf(row) == (meansStriker ? PASSIVE_SKILL_TYPE::BEHIT : PASSIVE_SKILL_TYPE::HIT);
}

}  // namespace

void PassiveSkill::add(const std::string& passiveId) {
    const PassiveSkillDataRow* row = the<Tables>().TB_passiveSkillData.find(passiveId);
    if (row == nullptr) {
        return engine::log::complain("PassiveSkill:add 被动技能数据为nil passiveSkillId=" +
                                     passiveId);
    }
    const PASSIVE_SKILL_TYPE start = startOf(*row);
    if (start == PASSIVE_SKILL_TYPE::FOREVER || start == PASSIVE_SKILL_TYPE::WILL_DIE) return;
    // The row's address is its identity, so the same id finds the same entry.
    if (std::ranges::find(mPassives, row, &Passive::row) != mPassives.end()) return;
    // A timed passive with a skillCD of 5 first acts after 5 seconds, unless its condition type is
    // atOnce.
    const bool waitsFirst =
        start == PASSIVE_SKILL_TYPE::TIME && row->conditionType != Condition::atOnce;
    mPassives.push_back({row, waitsFirst ? row->skillCD : 0});
}

void PassiveSkill::update(double seconds) {
    // Cooldowns go down before the check, so a timed passive can act in the very update in which
    // it becomes ready.
    for (Passive& passive : mPassives) passive.cooldown = std::max(0.0, passive.cooldown - seconds);
    check(PASSIVE_SKILL_TYPE::TIME);
}

void PassiveSkill::check(PASSIVE_SKILL_TYPE type, Entity* other) {
    // The loop holds references into mPassives while takeEffect can bring about a nested check.
    // Nothing set off from here may call add, which could move the entries.
    for (Passive& passive : mPassives) {
        const PassiveSkillDataRow& row = *passive.row;
        if (startOf(row) != type) continue;
        // A failed condition takes the buffs off once, as the exchange clears the mark along with
        // it. This happens whatever the cooldown, which runs on.
        if (!isConditionValid(row)) {
            if (std::exchange(passive.isTakeEffect, false))
                removeBuffWithPassive(mRole, row.selfBuff);
        } else if (passive.cooldown <= 0 && !passive.isTakeEffect &&
                   actsThisTime(row, the<engine::Random>())) {
            // Marked first, since a heal that it gives is a change of hit points again.
            passive.cooldown = row.skillCD;
            // Only HP_CHANGE passives stay marked. They do not act again while the condition
            // holds, even when the cooldown is over; the others are limited by the cooldown alone.
            passive.isTakeEffect = type == PASSIVE_SKILL_TYPE::HP_CHANGE;
            takeEffect(row, other);
        }
    }
}

bool PassiveSkill::isConditionValid(const PassiveSkillDataRow& row) const {
    const Parameters& parameters = row.conditionParam;
    // Without parameters there is nothing to compare with, and the condition counts as met
    // whatever its type.
    if (parameters.empty()) return true;
    const auto hpPercent = [this] {
        return mRole.attribute[Attr::hp] * 100 / mRole.attribute[Attr::maxHp];
    };
    switch (row.conditionType) {
        // With 250 of 1000 hit points the share is 25, which is below 30. Exactly 30 is neither
        // below nor above.
        case Condition::hpBelow: return hpPercent() < parameter(parameters, 0).number();
        case Condition::hpAbove: return hpPercent() > parameter(parameters, 0).number();
        case Condition::inState:
            return std::ranges::find(parameters, mRole.state) != parameters.end();
        default: return true;
    }
}

void PassiveSkill::takeEffect(const PassiveSkillDataRow& row, Entity* other) {
    // The role's own buffs come before the action, so an attack that reads the attributes comes
    // after them.
    addBuffWithPassive(mRole, row.selfBuff);
    if (row.hitTriggerType != 0 && isPassiveTriggerEntityValid(other)) {
        if (fitsOtherParty(row)) {
            addBuffWithPassive(*other, row.hitTriggerBuff, mRole.entityId);
        } else {
            engine::log::complain(
                "PassiveSkill:takeEffect不合法。passiveSkillType，hitTriggerType分别为" +
                std::to_string(row.startCondition) + "," + std::to_string(row.hitTriggerType));
        }
    }
    using Action = PassiveSkillDataRow::ActionTypeIs;
    switch (row.actionType) {
        case Action::throwProp: return actionCreateFlyprop(row.actionParam);
        case Action::strikeArea: return actionRangeAttack(row.actionParam);
        case Action::clones: return actionCreateCloned(row.actionParam);
        case Action::endCooldowns: return mRole.skillCDInstance.refreshSkill();
    }
}

void PassiveSkill::letLoose(const std::string& autoId) {
    Stage& stage = mRole.stage();
    const auto record = getSkillComponentEntityDataByAuto(mRole, autoId);
    // Creation may yield nothing, and then nothing is added. Otherwise the stage takes ownership.
    if (auto made = SkillComponent::create(stage, record)) stage.addEntity(std::move(made));
}

void PassiveSkill::actionCreateFlyprop(const Parameters& autoIds) {
    if (autoIds.empty()) return;
    const auto drawn =
        static_cast<std::size_t>(the<engine::Random>().whole(1, std::ssize(autoIds)));
    // The draw runs from 1 to the number of ids, hence the step down to an index.
    letLoose(autoIds[drawn - 1]);
}

// Range, ratio and kind, and perhaps what is seen of it. Nobody dodges or absorbs it.
void PassiveSkill::actionRangeAttack(const Parameters& parameters) {
    const auto kind =
        wholeIn(parameter(parameters, 2), HURT_BEHAVIOR_TYPE_PHYSICALE, HURT_BEHAVIOR_TYPE_MAGIC);
    // A kind that is missing or out of range calls off the whole attack.
    if (!kind) return;
    const auto behavior = static_cast<HurtBehaviorType>(*kind);
    const Attr attack =
        behavior == HURT_BEHAVIOR_TYPE_MAGIC ? Attr::magicAttack : Attr::physicalAttack;
    // With 100 for allAttack, 300 for the matching attack and a ratio of 0.5 each enemy takes 200.
    // There is no share for defence in this sum.
    const double damage = std::floor((mRole.attribute[Attr::allAttack] + mRole.attribute[attack]) *
                                     parameter(parameters, 1).number());
    if (!(damage > 0)) return;
    const std::vector<Entity*> enemies = getRangeEnemys(mRole, parameter(parameters, 0).number());
    // The visible part is optional, and it is left out when nobody is in range.
    if (!enemies.empty() && parameters.size() > 3) letLoose(parameters[3]);
    for (Entity* enemy : enemies) {
        // The number is shown in any case; hit points go down only if the role may hurt enemies.
        enemy->showChangeInstance.showLabel(LABELTYPE::HURT, damage, behavior, &mRole);
        if (mRole.isHurtEnemyValid) enemy->updateInfoInstance.addHurt(damage);
    }
}

// Count, share of the damage and seconds.
void PassiveSkill::actionCreateCloned(const Parameters& parameters) {
    const CloneOrder order{.lifetime = parameter(parameters, 2).number(),
                           .hurtRatio = parameter(parameters, 1).number(1)};
    // Stops at the first clone that cannot be made, so fewer may appear than ordered. A count of 0
    // or less makes none.
    int left = whole(parameter(parameters, 0));
    while (left > 0 && createClonedPlayer(mRole, order) != nullptr) --left;
}

}  // namespace game
