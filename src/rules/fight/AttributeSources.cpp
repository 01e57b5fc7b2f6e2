/*
 * Gathers what level, gear, books, passive skills, halo, mounts and gear upgrades give a fighter
 * into one origin set. The constructor indexes table rows once; the source functions look their
 * rows up and let AttributeMgr turn them into sets. For a player, sumOfSources adds these sets and
 * has AttributeMgr complete the sum for the profession. The role sheet computes a final map from
 * that, and a second one when there are buffs. Monsters, barriers and flying props take shorter
 * paths without a profession. The methods only read what the constructor built, so they can be
 * called in any order.
 */
#include "src/rules/fight/AttributeSources.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "src/rules/fight/BuffMgr.h"

namespace game {

namespace {

// A pair that is not in the index gives null. The row itself stays in the tables and is not
// copied.
template <class Row>
const Row* rowUnder(const std::map<std::pair<int, int>, const Row*>& index, int one, int other) {
    const auto found = index.find({one, other});
    return found == index.end() ? nullptr : found->second;
}

// Prints numbers only, no flags, and shows an absent percentage as 0%.
void logSource(const AttributeMgr& attributes, const std::string& heading,
               const OriginAttributeSet& set) {
    engine::log::debug(heading);
    for (const auto& [key, pair] : set.numbers) {
        const AttributeRow* row = attributes.getDataByKey(key);
        if (row == nullptr) continue;
        engine::log::debug(row->key + " " + engine::numberText(pair.flat) + " " +
                           engine::numberText(pair.percent.value_or(0)) + "%");
    }
}

}  // namespace

// The indexes point into the tables, so the tables must outlive this object and must not move
// their rows. If two rows share a pair of keys, the later one wins.
AttributeSources::AttributeSources(const AttributeMgr& attributes)
    : mAttributes(attributes), mTables(attributes.tables()) {
    for (const auto& row : mTables.TB_player_lev) mLevels[{row.profession, row.lv}] = &row;
    for (const auto& row : mTables.TB_mount_star) mMountStars[{row.mount_id, row.star}] = &row;
    for (const auto& row : mTables.TB_mount_lev) mMountLevels[{row.mount_id, row.lev}] = &row;
    for (const auto& row : mTables.TB_tpromote) mBooks[row.hero_id].push_back(&row);
    // heroBookRow picks rows by position, so the order in the table must not matter: once sorted,
    // the row of level 3 stands at index 2.
    for (auto& [book, levels] : mBooks) std::ranges::sort(levels, {}, &TpromoteRow::level);
}

OriginAttributeSet AttributeSources::getPlayerOrginAttribute(const PlayerSources& player) const {
    return sumOfSources(player, false);
}

// The plain origin set and the role sheet both go through here, so they rest on the same sources.
// The flag adds output and leaves the result alone.
OriginAttributeSet AttributeSources::sumOfSources(const PlayerSources& player,
                                                  bool isLogged) const {
    const int profession = player.profession;
    // One call yields both upgrade sets, so it runs before the list, where each gets its own name
    // for the log.
    const auto [strengthened, refined] = getAttributeWithEquipUp(profession, player.equipUp);
    const std::pair<const char*, OriginAttributeSet> sources[] = {
        {"baseAttribute", getAttributeWithProfession(profession, player.level)},
        {"equipAttribute", getAttributeWithEquips(player.equips)},
        {"skyBookAttribute", getAttributeWithSkyBook(profession, player.heroBooks)},
        {"passiveSkillAttribute", getAttributeWithPassiveSkill(player.passiveSkills)},
        {"halo_attribute", getAttributeWithHalo(player.halo)},
        {"mount_attribute", getAttributeWithMount(player.mounts)},
        {"equip_up_lev_attribute", strengthened},
        {"equip_up_quality_attribute", refined},
    };
    OriginAttributeSet sum;
    for (const auto& [name, set] : sources) {
        if (isLogged) logSource(mAttributes, std::string(20, '+') + name, set);
        sum += set;
    }
    // A role of which the server has told nothing has all attributes at nought.
    if (sum.empty()) sum.numbers.try_emplace(Attr::maxHp);
    return mAttributes.getEntityWholeOrginAttribute(profession, std::move(sum));
}

// Computes the map once without buffs and, if there are some, once more with their sum beside the
// same origin set.
FinalAttributeMap AttributeSources::getPlayerStaticAttribute(
    const PlayerSources& player, const std::vector<BuffToAdd>& buffs) const {
    const bool isLogged = engine::log::isDebug();
    const OriginAttributeSet origin = sumOfSources(player, isLogged);
    if (isLogged) logSource(mAttributes, "++++++++++++++++++++++++++orginAttribute 总属性", origin);

    // This map has to come first: addBuffs judges by it whether the player is invulnerable or
    // holds something that blocks an effect.
    const FinalAttributeMap plain =
        mAttributes.getEntityWholeAttribute(player.profession, origin, {}, false);
    if (buffs.empty()) return plain;
    const BuffMgr rules(mAttributes);
    // Begins empty and lasts for this call, so the given buffs stack with one another but with
    // nothing from a running fight.
    BuffTable table;
    rules.addBuffs(plain, player.profession, table, buffs);
    return mAttributes.getEntityWholeAttribute(player.profession, origin,
                                               rules.updateBuffAttribute(table), false);
}

OriginAttributeSet AttributeSources::getMonsterOrginAttribute(const MonsterRow& monster) const {
    return mAttributes.getEntityWholeOrginAttribute(
        NO_PROFESSION, mAttributes.getAttributeWithKeyData(monster.attributes, NO_PROFESSION) +
                           getAttributeWithPassiveSkill(monster.passiveSkillId));
}

// The row's own maximum of hit points stays if it has one; the key is put in only when it is
// absent.
OriginAttributeSet AttributeSources::getBarrierOrginAttribute(const BarrierRow& barrier) const {
    OriginAttributeSet set = mAttributes.getAttributeWithKeyData(barrier.attributes, NO_PROFESSION);
    set.numbers.try_emplace(Attr::maxHp);
    return mAttributes.getEntityWholeOrginAttribute(NO_PROFESSION, std::move(set));
}

// No table row is read: a flying prop has a maximum of 1 hit point and is completed like other
// fighters.
OriginAttributeSet AttributeSources::getFlyPropOrginAttribute() const {
    return mAttributes.getEntityWholeOrginAttribute(NO_PROFESSION,
                                                    {.numbers = {{Attr::maxHp, {1}}}});
}

// Without a row for the level the set is empty, and even the speed is left out.
OriginAttributeSet AttributeSources::getAttributeWithProfession(int profession, int level) const {
    const PlayerLevRow* row = rowUnder(mLevels, profession, level);
    if (row == nullptr) return {};
    OriginAttributeSet set = mAttributes.getAttributeWithKeyData(row->attributes, profession);
    const CreateRoleRow* hero = mTables.TB_createRole.find(profession);
    if (const ArmatureRow* figure = hero ? mTables.TB_armature.find(hero->armature) : nullptr) {
        // Speed belongs to the figure, found by way of the profession's role row. The assignment
        // replaces a speed that the level row may have given; it does not add to it.
        set.numbers[Attr::speed] = {figure->speed, 0};
    }
    return set;
}

// A piece has a list of attributes and one more in a column of its own, which is wrapped in a list
// so that both take the same path.
OriginAttributeSet AttributeSources::getEquipAttribute(int equipmentId) const {
    const EquipmentRow* piece = mTables.TB_equipment.find(equipmentId);
    if (piece == nullptr) return {};
    return mAttributes.format_add_Attribute(piece->additive_attribute) +
           mAttributes.format_add_Attribute({piece->attribute_1});
}

OriginAttributeSet AttributeSources::getAttributeWithEquips(
    const std::map<int, ItemRecord>& equips) const {
    OriginAttributeSet sum;
    for (const auto& [slot, item] : equips) sum += getEquipAttribute(item.itemID);
    return sum;
}

// Only the row of the level reached counts, not the rows below it. An unknown book gets level 0,
// for which heroBookRow has no row, so it adds nothing.
OriginAttributeSet AttributeSources::getAttributeWithSkyBook(int profession,
                                                             const HeroBookExp& books) const {
    if (books.empty()) engine::log::debug("获取天书属性加成为空");
    OriginAttributeSet set;
    for (const auto& [book, exp] : books) {
        if (const TpromoteRow* row = heroBookRow(book, getSkyBookLevelByExp(book, exp))) {
            mAttributes.updateAttributeWithData(profession, set, row->addAttribute);
        }
    }
    return set;
}

// Skills with another start condition are left out, as their effect does not hold all the time. An
// id that is listed twice counts twice.
OriginAttributeSet AttributeSources::getAttributeWithPassiveSkill(
    const std::vector<std::string>& ids) const {
    OriginAttributeSet sum;
    for (const std::string& id : ids) {
        const PassiveSkillDataRow* row = mTables.TB_passiveSkillData.find(id);
        if (row != nullptr &&
            row->startCondition == PassiveSkillDataRow::StartConditionIs::always) {
            sum += mAttributes.format_add_Attribute(row->selfEffect);
        }
    }
    return sum;
}

// The walk does not stop at the first match: if several rows share the step and level, their
// properties add up.
OriginAttributeSet AttributeSources::getAttributeWithHalo(const HaloData& halo) const {
    OriginAttributeSet sum;
    for (const HaloRow& row : mTables.TB_halo) {
        if (row.step == halo.step && row.lev == halo.lev) {
            sum += mAttributes.format_add_Attribute(row.add_property);
        }
    }
    return sum;
}

// Star and level are separate tracks, so a mount that lacks a row in one still gets what the other
// gives.
OriginAttributeSet AttributeSources::getAttributeWithMount(const MountData& mounts) const {
    OriginAttributeSet sum;
    for (const auto& [id, mount] : mounts.all_mount) {
        if (const MountStarRow* row = mountStarRow(id, mount.star)) {
            sum += mAttributes.format_add_Attribute(row->add_property);
        }
        if (const MountLevRow* row = mountLevRow(id, mount.lev)) {
            sum += mAttributes.format_add_Attribute(row->add_property);
        }
    }
    return sum;
}

std::pair<OriginAttributeSet, OriginAttributeSet> AttributeSources::getAttributeWithEquipUp(
    int profession, const EquipUpData& levels) const {
    // Generic in the table because the two tracks have tables of their own; both find their rows
    // by the same id made of profession, slot and level.
    const auto gains = [&](const auto& table, const std::map<int, int>& slots) {
        OriginAttributeSet sum;
        for (const auto& [slot, level] : slots) {
            if (const auto* row = table.find(slotLevelId(profession, slot, level))) {
                sum += mAttributes.format_add_Attribute(row->additive_attribute);
            }
        }
        return sum;
    };
    return {gains(mTables.TB_qianghua, levels.up_lev),
            gains(mTables.TB_jinglian, levels.up_quality)};
}

// Grades add up: with grades at 2, 4 and 6 souls, a count of 4 brings the first two. Each grade is
// tested by itself, so their order does not matter.
OriginAttributeSet AttributeSources::getAttributeWithSouls(int profession,
                                                           const std::map<int, int>& souls) const {
    OriginAttributeSet set;
    for (const auto& [id, count] : souls) {
        const SoulRow* soul = mTables.TB_soul.find(id);
        if (soul == nullptr) continue;
        for (const SoulGrade& grade : {soul->activeAttr1, soul->activeAttr2, soul->activeAttr3,
                                       soul->activeAttr4, soul->activeAttr5}) {
            if (count < grade.count) continue;
            mAttributes.updateAttributeWithData(profession, set, {{grade.attribute, grade.value}});
        }
    }
    return set;
}

// With level ends at 100, 300 and 600, an exp of 0 gives level 1, 100 gives 2, and 700 would give
// 4 but is held at 3. The search needs the ends to ascend along with the levels.
int AttributeSources::getSkyBookLevelByExp(int bookId, std::int64_t exp) const {
    const auto book = mBooks.find(bookId);
    if (book == mBooks.end()) return 0;
    const auto& levels = book->second;
    const auto ended = std::ranges::upper_bound(levels, exp, {}, &TpromoteRow::levelExp);
    return static_cast<int>(std::min(ended - levels.begin() + 1, std::ssize(levels)));
}

// A book that is not in the record counts as having 0 exp. If the first level ends at 100, then 99
// exp meets only level 0, while 100 exp meets levels 1 and 2.
bool AttributeSources::hasHeroBookLevel(const HeroBookExp& books, int bookId, int level) const {
    const int reached = getSkyBookLevelByExp(bookId, books.contains(bookId) ? books.at(bookId) : 0);
    return (reached > 1 ? reached : 0) >= level;
}

// Taking level - 1 as the index relies on a book's levels running from 1 without gaps. The range
// is tested first, so 0 or a level past the last gives null.
const TpromoteRow* AttributeSources::heroBookRow(int bookId, int level) const {
    const auto book = mBooks.find(bookId);
    if (book == mBooks.end() || level < 1 || level > std::ssize(book->second)) return nullptr;
    return book->second[level - 1];
}

const MountStarRow* AttributeSources::mountStarRow(int mountId, int star) const {
    return rowUnder(mMountStars, mountId, star);
}

const MountLevRow* AttributeSources::mountLevRow(int mountId, int lev) const {
    return rowUnder(mMountLevels, mountId, lev);
}

}  // namespace game
