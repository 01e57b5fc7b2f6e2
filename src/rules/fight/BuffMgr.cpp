/*
 * Puts buffs into a fighter's table, which has one entry per group, and takes them out again. An
 * addition first settles the entry's time and count, then computes its effects anew from the row,
 * and last strips from the whole table what newly gained keys do not tolerate. The caller owns the
 * table and the attribute map; the map is only read, to judge immunity and blocking. Results tell
 * the caller whether to compute attributes again, for which updateBuffAttribute supplies the sum
 * of the lasting buffs.
 */
#include "src/rules/fight/BuffMgr.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Errors.h"

namespace game {

namespace {

/// The modes of the attribute table's `block` and `remove`.
enum RuleMode { Always = 0, GainsOnly = 1, LossesOnly = 2 };

// A value of 0 is neither gain nor loss, so it passes only under Always.
bool ruleHolds(int mode, double value) {
    return mode == Always || (mode == GainsOnly && value > 0) || (mode == LossesOnly && value < 0);
}

/// The number that says whether the entry's effect on `key` is a gain or a loss.
double signedAmount(const BuffEntry& entry, Attr key) {
    // An effect on hit points or energy comes first, then a flat number, and the percentage speaks
    // only when the flat one is 0.
    const auto dynamic = entry.dynamicEffects.find(key);
    if (dynamic != entry.dynamicEffects.end()) return dynamic->second.amount;
    const AttributePair pair = entry.orginAttribute.pair(key);
    return pair.flat != 0 ? pair.flat : pair.percent.value_or(0);
}

// Covers numbers, flags and dynamic effects alike, so that addBuffDeal can compare what an entry
// held before and after.
std::vector<Attr> keysOfEntry(const BuffEntry& entry) {
    std::vector<Attr> keys;
    for (const auto& [key, pair] : entry.orginAttribute.numbers) keys.push_back(key);
    for (const auto& [key, isSet] : entry.orginAttribute.flags) keys.push_back(key);
    for (const auto& [key, effect] : entry.dynamicEffects) keys.push_back(key);
    return keys;
}

// The maps are walked side by side, which works because both are ordered by key; a differing
// number of effects already makes them unequal.
bool haveSameEffects(const BuffEntry& one, const BuffEntry& other) {
    const auto isSame = [](const auto& a, const auto& b) {
        return a.second.attribute == b.second.attribute && a.second.amount == b.second.amount;
    };
    return one.orginAttribute == other.orginAttribute &&
           std::ranges::equal(one.dynamicEffects, other.dynamicEffects, isSame);
}

/// A harmful buff is always to its victim's harm: 50 and -50 both slow him by half. Only his
/// cool-downs are worse when there is more of them.
double amountOf(const BuffRow& row, Attr key, double written) {
    // Rows of other kinds keep the sign as it is written.
    if (row.buff_type != BuffRow::Buff_typeIs::harmful) return written;
    return key == Attr::cooldown ? std::abs(written) : -std::abs(written);
}

/// What is left grows by one duration, and is never more than `max_superposition` of them.
void extend(BuffEntry& entry, const BuffRow& row) {
    // Whole durations already served are cut from both numbers. With 10 seconds a time, 13 of 20
    // served become 3 of 10, and the line below makes that 3 of 20: 7 seconds left have become 17.
    // The test keeps fmod from dividing by 0.
    if (row.duration > 0) {
        const double intoThisOne = std::fmod(entry.curtDuration, row.duration);
        entry.duration = std::max(entry.duration - (entry.curtDuration - intoThisOne), 0.0);
        entry.curtDuration = intoThisOne;
    }
    // The cap is on the total, including what has been served of the current duration: at 4 of 30
    // with a maximum of three times 10, the entry stays at 4 of 30.
    entry.duration = std::min(entry.duration + row.duration, row.max_superposition * row.duration);
    entry.count = 1;
}

void restart(BuffEntry& entry, double duration, int count) {
    entry.duration = duration;
    entry.curtDuration = 0;
    entry.count = count;
}

// Stacking begins the time anew even at the limit: with a maximum of 3, the counts go 1, 2, 3, 3.
// A new entry has count 0, so its first addition makes 1.
void compose(BuffEntry& entry, const BuffRow& row) {
    switch (row.composition_type) {
        case BuffRow::Composition_typeIs::restart: return restart(entry, row.duration, 1);
        case BuffRow::Composition_typeIs::stack:
            return restart(entry, row.duration, std::min(entry.count + 1, row.max_superposition));
        default: return extend(entry, row);
    }
}

// The answer is true only if a removed entry had attributes; losing entries that act on hit points
// or energy alone calls for no new computation.
template <class Matches>
bool removeEntries(BuffTable& table, const Matches& matches) {
    bool isUpdateAttribute = false;
    std::erase_if(table, [&](const BuffTable::value_type& group) {
        if (!matches(group.first, group.second)) return false;
        isUpdateAttribute |= group.second.isUpdateAttribute();
        return true;
    });
    return isUpdateAttribute;
}

}  // namespace

BuffMgr::BuffMgr(const AttributeMgr& attributes) : mAttributes(attributes) {
    for (const BuffRow& row : attributes.tables().TB_Buff) mGroups[row.group_id] = &row;
}

// The same map serves the whole list, so an immunity that one buff brings does not yet shield
// against the next. The table does change in between, so the order of the list can matter.
BuffsAdded BuffMgr::addBuffs(const FinalAttributeMap& map, int profession, BuffTable& table,
                             const std::vector<BuffToAdd>& buffs, BUFF_FROM_TYPE from) const {
    BuffsAdded all;
    for (const BuffToAdd& buff : buffs) {
        // A list may say none.
        if (buff.buffId <= 0) continue;
        const BuffsAdded one = addBuffDeal(map, profession, table, buff, from);
        all.isUpdateAttribute |= one.isUpdateAttribute;
        all.isTriggerAtOnce |= one.isTriggerAtOnce;
    }
    return all;
}

BuffsAdded BuffMgr::addBuffDeal(const FinalAttributeMap& map, int profession, BuffTable& table,
                                const BuffToAdd& buff, BUFF_FROM_TYPE from) const {
    // This also stops the call for an id without a row, so the lookup on the next line can be
    // dereferenced.
    if (!isAddBuffValid(map, buff.buffId)) return {};
    const BuffRow& row = *mAttributes.tables().TB_Buff.find(buff.buffId);
    const bool isLasting = !isIntervalBuff(row.group_id);
    // Creates an empty entry for a new group. The copy is taken before anything is written, as the
    // comparisons below need the old count and effects.
    BuffEntry& entry = table[row.group_id];
    const BuffEntry before = entry;
    BuffsAdded added;

    entry.buffId = buff.buffId;
    entry.createEntityId = buff.createEntityId;
    entry.frameEvent = from == BUFF_FROM_TYPE::FRAMEEVENT;
    // A clock that is already running is left alone, so adding the buff again neither makes it act
    // early nor delays it.
    if (!isLasting && !entry.repeat) {
        entry.repeat = {row.interval_time, row.interval_time, row.start_time};
        added.isTriggerAtOnce = row.start_time == 0;
    }
    if (from == BUFF_FROM_TYPE::SERVER) {
        restart(entry, buff.duration, buff.count);
    } else {
        compose(entry, row);
    }
    // Has to follow the choice of count, because attribute effects are multiplied by it.
    takeEffects(entry, map, profession, row);

    // Worked out before the entry may be erased, so a group whose effects are now all blocked
    // still reports the change. Merely prolonging a buff reports none.
    added.isUpdateAttribute =
        isLasting && (entry.count != before.count || !haveSameEffects(entry, before));
    if (!entry.hasEffect()) {
        table.erase(row.group_id);
    } else if (isLasting) {
        // Only keys that the group did not have before strip others, so a refresh does not repeat
        // it. The loop walks its own list of keys and never reads the entry again.
        const std::vector<Attr> had = keysOfEntry(before);
        // From here on the entry may be gone.
        for (const Attr key : keysOfEntry(entry)) {
            if (std::ranges::count(had, key) == 0) changeAttributeDeal(table, key);
        }
    }
    return added;
}

// Replaces what the group did before instead of adding to it. An attribute effect of -5 at count 3
// is stored as -15, whereas an effect on hit points or energy stays at the amount for one.
void BuffMgr::takeEffects(BuffEntry& entry, const FinalAttributeMap& map, int profession,
                          const BuffRow& row) const {
    entry.orginAttribute = {};
    entry.dynamicEffects.clear();
    for (const BuffAmount& effect : row.buff_effect) {
        const std::optional<Attr> key = mAttributes.getKeyById(effect.attribute);
        if (!key) continue;
        const double amount = amountOf(row, *key, effect.amount);
        // Tested after amountOf has settled the sign, since a rule may hold for gains or losses
        // alone.
        if (isBlocked(*key, amount, map)) continue;
        if (!mAttributes.isDynamicAttribute(*key)) {
            mAttributes.updateAttributeWithData(profession, entry.orginAttribute,
                                                {{effect.attribute, amount * entry.count}});
        } else if (mAttributes.isAttributeValid(ATTRIBUTE_TYPE::ALL, profession, *key)) {
            entry.dynamicEffects[*key] = {effect.attribute, amount, effect.kind};
        }
    }
}

// The rules stand with the attribute that is to be changed and name the attributes that guard it.
// One guard that is held and whose mode fits is enough.
bool BuffMgr::isBlocked(Attr key, double value, const FinalAttributeMap& map) const {
    for (const auto& [name, mode] : rulesOf(key, &AttributeRow::block)) {
        const std::optional<Attr> guard = mAttributes.getKey(name);
        if (!guard) continue;
        // A number guards by being there, be it 0.
        const bool isHeld = mAttributes.isBoolType(*guard) ? map.is(*guard) : map.has(*guard);
        if (isHeld && ruleHolds(mode, value)) return true;
    }
    return false;
}

// The group that brought the key is not spared: it is subject to the same removal as the others.
void BuffMgr::changeAttributeDeal(BuffTable& table, Attr gained) const {
    if (gained == Attr::unbeatable) {
        // Everything that is not good goes, so a buff that is neither good nor harmful is dropped
        // too.
        removeEntries(table,
                      [this](int groupId, const BuffEntry&) { return !isUsefulBuff(groupId); });
        return;
    }
    for (const auto& [name, mode] : rulesOf(gained, &AttributeRow::remove)) {
        const std::optional<Attr> key = mAttributes.getKey(name);
        if (!key) continue;
        for (auto& [groupId, entry] : table) {
            // The sign is read before the key is erased. Other effects of the same entry stay.
            if (!ruleHolds(mode, signedAmount(entry, *key))) continue;
            entry.orginAttribute.numbers.erase(*key);
            entry.orginAttribute.flags.erase(*key);
            entry.dynamicEffects.erase(*key);
        }
    }
    // Emptied entries go in a pass of their own, because erasing them inside the loop above would
    // break its walk over the table.
    removeEntries(table, [](int, const BuffEntry& entry) { return !entry.hasEffect(); });
}

// An attribute can have a flat and a percentage row. Their rules are merged, and since insert
// keeps what is there, the flat row's mode wins when both name the same attribute.
BuffMgr::Rules BuffMgr::rulesOf(Attr key, Rules AttributeRow::*column) const {
    Rules rules;
    for (const bool isFlat : {true, false}) {
        if (const AttributeRow* row = mAttributes.getDataByKey(key, isFlat)) {
            rules.insert((row->*column).begin(), (row->*column).end());
        }
    }
    return rules;
}

// Works on a copy of each part, so the table keeps its entries as they are. An absent percentage
// does not equal 0, so only one that is present and 0 is cleared.
OriginAttributeSet BuffMgr::updateBuffAttribute(const BuffTable& table) const {
    OriginAttributeSet sum;
    for (const auto& [groupId, entry] : table) {
        if (!isDurationBuff(groupId)) continue;
        OriginAttributeSet part = entry.orginAttribute;
        for (auto& [key, pair] : part.numbers) {
            if (pair.percent == 0) pair.percent.reset();
        }
        sum += part;
    }
    return sum;
}

bool BuffMgr::removeBuffWithGroupId(BuffTable& table, int groupId) {
    return removeBuffsWithGroupIds(table, {groupId});
}

// Groups that are not in the table are passed over without complaint.
bool BuffMgr::removeBuffsWithGroupIds(BuffTable& table, const std::vector<int>& groupIds) {
    return removeEntries(table, [&](int groupId, const BuffEntry&) {
        return std::ranges::count(groupIds, groupId) > 0;
    });
}

bool BuffMgr::removeBuffs(BuffTable& table, const std::vector<int>& buffIds) {
    return removeEntries(table, [&](int, const BuffEntry& entry) {
        return std::ranges::count(buffIds, entry.buffId) > 0;
    });
}

bool BuffMgr::removeFrameEventBuffs(BuffTable& table) {
    return removeEntries(table, [](int, const BuffEntry& entry) { return entry.frameEvent; });
}

bool BuffMgr::isBuff(int buffId) const {
    return mAttributes.tables().TB_Buff.find(buffId) != nullptr;
}

// Unlike isBuff, this stops on an unknown id; the check has to come before the pointer is used.
int BuffMgr::getGroupId(int buffId) const {
    engine::check(isBuff(buffId), "BuffMgr:getGroupId data为nil");
    return mAttributes.tables().TB_Buff.find(buffId)->group_id;
}

bool BuffMgr::isDurationBuff(int groupId) const {
    return group(groupId, "BuffMgr:isDurationBuff data为nil").trigger_type ==
           BuffRow::Trigger_typeIs::lasting;
}

bool BuffMgr::isIntervalBuff(int groupId) const {
    return group(groupId, "BuffMgr:isIntervalBuff data为nil").trigger_type ==
           BuffRow::Trigger_typeIs::repeated;
}

bool BuffMgr::isUsefulBuff(int groupId) const {
    return group(groupId, "BuffMgr:isUsefulBuff data为nil").buff_type == BuffRow::Buff_typeIs::good;
}

// The row is checked even when the fighter is not invulnerable, so an unknown id stops the call in
// either case.
bool BuffMgr::isAddBuffValid(const FinalAttributeMap& map, int buffId) const {
    const BuffRow* row = mAttributes.tables().TB_Buff.find(buffId);
    engine::check(row != nullptr, "BuffMgr:isAddBuffValid data为nil " + std::to_string(buffId));
    return !map.is(Attr::unbeatable) || row->buff_type != BuffRow::Buff_typeIs::harmful;
}

// An unknown group stops the call with the caller's own message, which shows which question was
// asked.
const BuffRow& BuffMgr::group(int groupId, const char* complaint) const {
    const auto found = mGroups.find(groupId);
    engine::check(found != mGroups.end(), complaint);
    return *found->second;
}

}  // namespace game
