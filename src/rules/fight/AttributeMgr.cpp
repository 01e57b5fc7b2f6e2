/*
 * Turns attribute sources into the values an entity fights with. The constructor indexes the
 * attribute table by key and the conversions by profession; everything later reads those indexes
 * and changes only the sets and maps it is given. Rows, columns and id lists become origin sets
 * with flat and percent parts and flags; total joins origin and buff and applies the conversions;
 * getEntityWholeAttribute then makes a new final map, or updateAttribute refreshes an existing
 * one, and both end by bringing the values within their bounds.
 */
#include "src/rules/fight/AttributeMgr.h"

#include <algorithm>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"

namespace game {

namespace {

// clang-format off
#define NAMED(key) std::pair<std::string_view, Attr>{#key, Attr::key}
// Pairs the spelling in the attribute table with the enumerator. The size check below stops the
// build when a key is added to Attr but not here; the order does not matter, as the search goes by
// name.
constexpr std::array NamedKeys = {
    NAMED(hp), NAMED(maxHp), NAMED(hpRecovery),
    NAMED(physicalAttack), NAMED(magicAttack), NAMED(physicalAbsorb), NAMED(magicAbsorb),
    NAMED(hitTarget), NAMED(elusion), NAMED(crit), NAMED(toughness), NAMED(fatal),
    NAMED(speed), NAMED(cooldown), NAMED(cutBoneHurtRate),
    NAMED(suckBlood), NAMED(allAttack), NAMED(allAbsorb), NAMED(armorBreak),
    NAMED(physicalImmunity), NAMED(magicImmunity), NAMED(critHarm), NAMED(hurtRatio),
    NAMED(humanDamage), NAMED(godDamage), NAMED(bogyDamage), NAMED(ghostDamage),
    NAMED(unbeatable), NAMED(vertigo), NAMED(durance), NAMED(silent), NAMED(immobility),
    NAMED(endure),
    NAMED(physicalFullImmunity), NAMED(magicFullImmunity),
    NAMED(vertigoImmunity), NAMED(immobilityImmunity), NAMED(silentImmunity), NAMED(speedImmunity),
    NAMED(energy), NAMED(maxEnergy), NAMED(energyRecovery),
    NAMED(rage), NAMED(maxRage), NAMED(rageRecovery),
    NAMED(sowrdkee), NAMED(maxSowrdkee), NAMED(sowrdkeeRecovery),
    NAMED(glamour), NAMED(maxGlamour), NAMED(glamourRecovery),
    NAMED(bwh), NAMED(strength), NAMED(agility), NAMED(brains),
};
#undef NAMED
// clang-format on
static_assert(NamedKeys.size() == static_cast<std::size_t>(Attr::firstUnnamed));

int signOf(double value) {
    return (value > 0) - (value < 0);
}

// For most keys only the sign counts: an attack that goes from 50 to 80 is no visible change, one
// from 5 to 0 is. For speed and cooldown 100 to 120 already is one.
bool isVisibleChange(Attr key, double before, double now) {
    if (key == Attr::speed || key == Attr::cooldown) return before != now;
    return signOf(before) != signOf(now);
}

}  // namespace

// The keys come first, because indexConversions looks up its names in mKeys. The indexes point at
// rows of these tables, so the tables must outlive this object and their rows must stay in place.
AttributeMgr::AttributeMgr(const Tables& tables) : mTables(tables) {
    indexKeys();
    indexConversions();
}

void AttributeMgr::indexKeys() {
    // Unnamed keys take the numbers from firstUnnamed on, in the order in which the table first
    // mentions them. Their numbers can therefore shift when the table changes and are not fit for
    // storing.
    std::size_t nextUnnamed = NamedKeys.size();
    for (const AttributeRow& row : mTables.TB_attribute) {
        // A key may have several rows, such as one for its flat and one for its percent part. Only
        // the first assigns the number; the later ones add to the same entry.
        if (!mKeys.contains(row.key)) {
            const auto named =
                std::ranges::find(NamedKeys, row.key, &std::pair<std::string_view, Attr>::first);
            // Named keys have their places reserved, so only unnamed ones can run out of room.
            // Such a row is skipped altogether: the next number would be 128, one past the end of
            // mAbout.
            if (named == NamedKeys.end() && nextUnnamed == MostAttributes) {
                engine::log::complain("there is no room for the attribute " + row.key);
                continue;
            }
            mKeys[row.key] =
                named != NamedKeys.end() ? named->second : static_cast<Attr>(nextUnnamed++);
        }
        About& key = mAbout[static_cast<std::size_t>(mKeys[row.key])];
        (row.countType == AttributeRow::CountTypeIs::percent ? key.percent : key.flat) = &row;
        // Overwritten by each further row, so the last one in table order decides on type,
        // visibility and profession for the whole key.
        key.last = &row;
    }
    // A second pass, since a relation may name a key whose row comes later in the table. A name
    // that is no key leaves the relation unset.
    for (About& key : mAbout) {
        if (key.flat == nullptr) continue;
        key.initRelation = getKey(key.flat->initRelation);
        key.maxRelation = getKey(key.flat->maxRelation);
    }
}

// Each row names a source and the factors by which it raises other attributes. Names without a key
// are passed over. The order of the list is kept and matters, because total applies the
// conversions one after another.
void AttributeMgr::indexConversions() {
    for (const RoleBaseUpRow& row : mTables.TB_role_baseUp) {
        const std::optional<Attr> source = getKey(row.key);
        if (!source) continue;
        for (const auto& [name, factor] : row.factors) {
            if (const std::optional<Attr> target = getKey(name)) {
                mConversionsByProfession[row.playerType].push_back({*source, *target, factor});
            }
        }
    }
}

std::optional<Attr> AttributeMgr::getKey(std::string_view name) const {
    const auto found = mKeys.find(name);
    return found == mKeys.end() ? std::nullopt : std::optional(found->second);
}

std::optional<Attr> AttributeMgr::getKeyById(int attributeId) const {
    const AttributeRow* row = getDataById(attributeId);
    return row != nullptr ? getKey(row->key) : std::nullopt;
}

const AttributeRow* AttributeMgr::getDataById(int attributeId) const {
    return mTables.TB_attribute.find(attributeId);
}

const AttributeRow* AttributeMgr::getDataByKey(Attr key, bool isFlat) const {
    return isFlat ? about(key).flat : about(key).percent;
}

bool AttributeMgr::isDynamicAttribute(Attr key) const {
    return isAttribute(key) && about(key).last->isDynamic;
}

bool AttributeMgr::isBoolType(Attr key) const {
    return isAttribute(key) && about(key).last->valueType == AttributeRow::ValueTypeIs::state;
}

// A flat row of type number and a percent row of type percentage give number. Otherwise the last
// row decides, and a key without rows counts as a number.
int AttributeMgr::getValueTypeByKey(Attr key) const {
    constexpr int number = AttributeRow::ValueTypeIs::number;
    for (const AttributeRow* row : {about(key).flat, about(key).percent}) {
        if (row != nullptr && row->valueType == number) return number;
    }
    return isAttribute(key) ? about(key).last->valueType : number;
}

// Hiding is checked before the profession, and ALL passes over both hiding columns. A row for
// players fits any profession but NO_PROFESSION; another row must be for everyone or name exactly
// this profession.
bool AttributeMgr::isAttributeValid(ATTRIBUTE_TYPE type, int profession, Attr key) const {
    const AttributeRow* row = about(key).last;
    if (row == nullptr) return false;
    if (type == ATTRIBUTE_TYPE::ORGIN && row->isHideOrgin) return false;
    if (type == ATTRIBUTE_TYPE::FINAL && row->isHideFinal) return false;
    if (row->professionId == AttributeRow::ProfessionIdIs::players) {
        return profession != NO_PROFESSION;
    }
    return row->professionId == AttributeRow::ProfessionIdIs::everyone ||
           row->professionId == profession;
}

std::vector<Attr> AttributeMgr::getWholeAttributes(ATTRIBUTE_TYPE type, int profession) const {
    std::vector<Attr> keys;
    // The map is sorted by name, so the keys come in alphabetical order and not in that of Attr.
    for (const auto& [name, key] : mKeys) {
        if (isAttributeValid(type, profession, key)) keys.push_back(key);
    }
    return keys;
}

OriginAttributeSet AttributeMgr::getAttributeWithKeyData(const Attributes& columns,
                                                         int profession) const {
    OriginAttributeSet set;
    for (const auto& [name, value] : columns) {
        // Columns that are no attributes are dropped here, so a caller need not sort them out
        // first.
        const std::optional<Attr> key = getKey(name);
        if (!key || !isAttributeValid(ATTRIBUTE_TYPE::ORGIN, profession, *key)) continue;
        if (isBoolType(*key)) {
            set.flags[*key] = value != 0;
        } else {
            set.numbers[*key] = {value};
        }
    }
    return set;
}

void AttributeMgr::updateAttributeWithData(int profession, OriginAttributeSet& set,
                                           const std::vector<AttributeValue>& list) const {
    for (const auto& [id, value] : list) {
        const std::optional<Attr> key = getKeyById(id);
        if (!key || !isAttributeValid(ATTRIBUTE_TYPE::ORGIN, profession, *key)) continue;
        if (isBoolType(*key)) {
            // Being in the list sets the flag, whatever the value, even 0. In
            // getAttributeWithKeyData a column with 0 clears it instead.
            set.flags[*key] = true;
        } else if (getDataById(id)->countType == AttributeRow::CountTypeIs::flat) {
            set.numbers[*key] += {value};
        } else {
            set.numbers[*key] += {0, value};
        }
    }
}

OriginAttributeSet AttributeMgr::format_add_Attribute(
    const std::vector<AttributeValue>& list) const {
    OriginAttributeSet set;
    updateAttributeWithData(NO_PROFESSION, set, list);
    return set;
}

OriginAttributeSet AttributeMgr::getEntityWholeOrginAttribute(int profession,
                                                              OriginAttributeSet set) const {
    engine::check(!set.empty(), "AttributeMgr:getEntityWholeOrginAttribute orginAttribute为nil");
    for (const Attr key : getWholeAttributes(ATTRIBUTE_TYPE::ORGIN, profession)) {
        if (isBoolType(key)) {
            // Only fills gaps: try_emplace leaves a flag or number that is already there as it is.
            set.flags.try_emplace(key, false);
        } else {
            set.numbers.try_emplace(key);
        }
    }
    return set;
}

OriginAttributeSet AttributeMgr::total(int profession, const OriginAttributeSet& origin,
                                       const OriginAttributeSet& buff) const {
    OriginAttributeSet sum = origin + buff;
    // Reads the sum as it stands at that moment, so a conversion sees what earlier ones have
    // added. A source without a value adds nothing and creates no entry for the target.
    const auto convert = [&sum](const Conversion& conversion) {
        if (const auto value = sum.getValueWithOrginAttribute(conversion.source)) {
            sum.numbers[conversion.target].flat += *value * conversion.factor;
        }
    };
    // This has to precede the profession's own conversions. With bwh worth 10 and a flat strength
    // of 5, strength becomes 15 flat; if it is then worth 15, a factor of 2 gives its target 30.
    // In the other order the 10 from bwh would be lost to that target.
    for (const Attr target : {Attr::strength, Attr::agility, Attr::brains}) {
        convert({Attr::bwh, target, 1});
    }
    const auto own = mConversionsByProfession.find(profession);
    if (own != mConversionsByProfession.end()) std::ranges::for_each(own->second, convert);
    return sum;
}

FinalAttributeMap AttributeMgr::getEntityWholeAttribute(int profession,
                                                        const OriginAttributeSet& origin,
                                                        const OriginAttributeSet& buff,
                                                        bool withDynamic) const {
    engine::check(!origin.empty(), "AttributeMgr:getEntityWholeAttribute orginAttribute为nil");
    const OriginAttributeSet sum = total(profession, origin, buff);
    std::vector<Attr> keys = getWholeAttributes(ATTRIBUTE_TYPE::FINAL, profession);
    // A key that has only a percent row gets no entry in a new map, since its bounds and initial
    // relation are read from the flat row.
    std::erase_if(keys, [&](Attr key) {
        return about(key).flat == nullptr || (!withDynamic && isDynamicAttribute(key));
    });

    FinalAttributeMap map;
    for (const Attr key : keys) {
        if (about(key).initRelation) continue;
        const std::optional<double> value = sum.getValueWithOrginAttribute(key);
        // Keys without a value stay out of the map, except rage, which starts at 0.
        if (value || key == Attr::rage) map.set(key, value.value_or(0));
    }
    // Runs after the loop above, because it copies finished values: if hp is related to maxHp and
    // that came to 500, hp starts at 500. If the related key is missing, this one is left out too.
    for (const Attr key : keys) {
        const std::optional<Attr> related = about(key).initRelation;
        if (related && map.has(*related)) map.set(key, map[*related]);
    }
    reviseInRange(map);
    return map;
}

std::vector<Attr> AttributeMgr::updateAttribute(FinalAttributeMap& map, int profession,
                                                const OriginAttributeSet& origin,
                                                const OriginAttributeSet& buff) const {
    engine::check(!origin.empty(), "AttributeMgr:updateAttribute attribute或者orginAttribute为nil");
    const OriginAttributeSet sum = total(profession, origin, buff);
    std::vector<Attr> changed;
    for (const Attr key : getWholeAttributes(ATTRIBUTE_TYPE::FINAL, profession)) {
        const std::optional<double> value = sum.getValueWithOrginAttribute(key);
        // A key without a value in the sum keeps what the map holds. This is how current hit
        // points survive a new computation, as long as no source supplies them.
        if (!value) continue;
        // Compared before the map is written, as the old value is gone afterwards. A key that is
        // new to the map counts as changed even at 0.
        if (!map.has(key) || isVisibleChange(key, map[key], *value)) changed.push_back(key);
        map.set(key, *value);
    }
    reviseInRange(map);
    return changed;
}

void AttributeMgr::reviseInRangeOnce(FinalAttributeMap& map, Attr key) const {
    const AttributeRow* row = about(key).flat;
    if (row == nullptr) return;
    std::optional<double> upper = row->max;
    // The related key replaces the row's own maximum entirely; if the map lacks that key, there is
    // no upper bound.
    if (const std::optional<Attr> related = about(key).maxRelation) {
        upper = map.has(*related) ? std::optional(map[*related]) : std::nullopt;
    }
    if (upper) map.set(key, std::min(map[key], *upper));
    // Applied last and therefore stronger: with a maximum of 5 and a minimum of 10, a value of 7
    // first becomes 5 and then 10.
    if (row->min) map.set(key, std::max(map[key], *row->min));
}

void AttributeMgr::reviseInRange(FinalAttributeMap& map) const {
    // Those that are bounded by another come last, when that one is within its own bounds.
    std::vector<Attr> keys = map.keys();
    // If maxHp is cut from 1200 to 1000 first, an hp of 1200 follows it down to 1000; the other
    // way round hp would stay at 1200.
    std::ranges::partition(keys, [this](Attr key) { return !about(key).maxRelation; });
    for (const Attr key : keys) reviseInRangeOnce(map, key);
}

// The value is already in percent and is not multiplied: 12 gives "12%", and 0.12 would not.
std::string amountText(int valueType, double value) {
    const bool isPercent = valueType == AttributeRow::ValueTypeIs::percentage;
    return engine::numberText(value) + (isPercent ? "%" : "");
}

}  // namespace game
