/*
 * Rates attribute sets by a weighted sum. The constructor reads the weights from the attribute
 * table once, and `getFighting` applies them to whatever set it is given. The equipment methods
 * build such a set from a piece's attributes and its passive skills, then compare or describe the
 * result. Both managers are held by reference and must outlive the object.
 */
#include "src/rules/fight/FightingPower.h"

#include <cmath>

#include "src/rules/fight/Passives.h"

namespace game {

FightingPower::FightingPower(const AttributeMgr& attributes, const AttributeSources& sources)
    : mAttributes(attributes), mSources(sources) {
    for (const AttributeRow& row : attributes.tables().TB_attribute) {
        const std::optional<Attr> key = attributes.getKey(row.key);
        // A row whose key has no `Attr` has no place in the array and is left out.
        if (!key) continue;
        Weights& weights = mWeights[static_cast<std::size_t>(*key)];
        // A row fills just the weight of its own value type, so the flat and percent weights of
        // one key can come from different rows.
        if (row.valueType == AttributeRow::ValueTypeIs::number) weights.flat = row.fighting;
        if (row.valueType == AttributeRow::ValueTypeIs::percentage) weights.percent = row.fighting;
        if (row.valueType == AttributeRow::ValueTypeIs::state) weights.flag = row.fighting;
    }
}

std::int64_t FightingPower::getFighting(const OriginAttributeSet& set) const {
    double sum = 0;
    // A flag weighs the same whether it is set or not.
    for (const auto& [key, isSet] : set.flags) sum += mWeights[static_cast<std::size_t>(key)].flag;
    for (const auto& [key, pair] : set.numbers) {
        const Weights& weights = mWeights[static_cast<std::size_t>(key)];
        // With weights 2 and 30, a pair of 100 flat and 5 percent adds 200 + 150 = 350. Fractions
        // are kept until the sum is complete, then floored once.
        sum += weights.flat * pair.flat + weights.percent * pair.percent.value_or(0);
    }
    return static_cast<std::int64_t>(std::floor(sum));
}

std::int64_t FightingPower::getEquipFighting(int equipmentId, int strengthened) const {
    // No learned rows are passed, so the skills are the piece's own. The slot 0 is a mere
    // placeholder, since `getPassiveSkill` does not look at slots. The strengthening counts only
    // towards these skills.
    const std::vector<std::string> skills = getPassiveSkill(
        mAttributes.tables(), {}, {{0, {.itemID = equipmentId, .itemStr = strengthened}}});
    return getFighting(mSources.getEquipAttribute(equipmentId) +
                       mSources.getAttributeWithPassiveSkill(skills));
}

int FightingPower::isEquipFightUp(const ItemRecord& offered, int profession,
                                  const std::map<int, ItemRecord>& worn) const {
    const EquipmentRow* piece = mAttributes.tables().TB_equipment.find(offered.itemID);
    if (piece == nullptr) return 0;
    if (piece->profession != NO_PROFESSION && piece->profession != profession) return 0;
    const auto slot = worn.find(piece->dress_location);
    // An empty slot rates 0, so a piece with a positive rating counts as better than nothing.
    const std::int64_t present = slot == worn.end() ? 0 : getEquipFighting(slot->second);
    const std::int64_t next = getEquipFighting(offered);
    // The comparisons count as 1 or 0, which leaves 1, 0 or -1.
    return (next > present) - (next < present);
}

EquipSummary FightingPower::getEquipMainAttInfo(int equipmentId, int strengthened) const {
    const EquipmentRow* piece = mAttributes.tables().TB_equipment.find(equipmentId);
    if (piece == nullptr) return {};
    EquipSummary summary;
    summary.fighting = getEquipFighting(equipmentId, strengthened);
    if (const AttributeRow* main = mAttributes.getDataById(piece->attribute_1.attribute)) {
        summary.name = main->name;
        summary.value = amountText(main->valueType, piece->attribute_1.value);
    }
    // Entries whose id is unknown are passed over; the first known one ends the search.
    for (const auto& [id, value] : piece->additive_attribute) {
        if (const AttributeRow* further = mAttributes.getDataById(id)) {
            summary.addition = further->name + "+" + amountText(further->valueType, value);
            break;
        }
    }
    return summary;
}

}  // namespace game
