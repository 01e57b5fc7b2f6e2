/*
 * Works out health, fighting power, passive skills and the hurt of a plain blow. `originOf`
 * gathers what a role's record contributes, such as gear, books and mounts, into one set of
 * attributes; monsters and barriers get theirs from their table rows. `mAttributes` makes a
 * fighter's final attributes of such a set, and `mPower` a single number. No role's state is kept
 * here, so each call goes by the record it is given.
 */
#include "practice/role/Sheets.h"

#include <algorithm>

#include "practice/role/Growth.h"
#include "practice/role/Role.h"
#include "practice/server/Server.h"
#include "src/rules/fight/Damage.h"
#include "src/rules/fight/Passives.h"

namespace practice {

namespace {

std::map<int, game::ItemRecord> wornBy(const Value& record) {
    std::map<int, game::ItemRecord> worn;
    for (const auto& [slot, item] : record["worn"].entries()) {
        worn[whole(slot)] = game::ItemRecord::of(item);
    }
    return worn;
}

}  // namespace

// Members are built in the order in which the class declares them, and each calculator takes
// earlier ones. The declarations must keep that order.
Sheets::Sheets(Server& server)
    : mTables(server.tables()),
      mAttributes(mTables),
      mSources(mAttributes),
      mPower(mAttributes, mSources) {}

double Sheets::maxHpOf(const Value& record) const {
    return maxHpOf(whole(record["basic"]["profession"]), originOf(record));
}

double Sheets::maxHpOf(const game::MonsterRow& monster) const {
    // Monsters and barriers have no profession and pass 0 for it.
    return maxHpOf(0, mSources.getMonsterOrginAttribute(monster));
}

double Sheets::maxHpOf(const game::BarrierRow& barrier) const {
    return maxHpOf(0, mSources.getBarrierOrginAttribute(barrier));
}

double Sheets::maxHpOf(int profession, const game::OriginAttributeSet& origin) const {
    // Full health is at least 1, even for a role whose attributes come out empty.
    if (origin.empty()) return 1;
    return std::max(mAttributes.getEntityWholeAttribute(profession, origin)[game::Attr::maxHp],
                    1.0);
}

double Sheets::hurtOf(const Value& record, const game::MonsterRow& monster,
                      engine::Random& chance) const {
    const int profession = whole(record["basic"]["profession"]);
    const auto* hero = mTables.TB_createRole.find(profession);
    // This also makes sure that there is a blow to draw from the list below.
    if (hero == nullptr || hero->normalattackA.empty()) return 0;
    // The blow is drawn anew at each call, and `attack1` draws from the same chance, so equal
    // arguments can give different results.
    const auto* blow = mTables.TB_skilldata.find(chance.oneOf(hero->normalattackA));
    if (blow == nullptr) return 0;
    const auto own = mAttributes.getEntityWholeAttribute(profession, originOf(record));
    const auto his =
        mAttributes.getEntityWholeAttribute(0, mSources.getMonsterOrginAttribute(monster));
    const auto outcome = game::attack1({blow->hurt_type, blow->hurt_number},
                                       {own, levelOf(mTables, record)}, his, chance);
    return static_cast<double>(outcome.hurt);
}

std::int64_t Sheets::powerOf(const Value& record) const {
    return mPower.getFighting(originOf(record));
}

std::int64_t Sheets::powerOf(const game::ItemRecord& piece) const {
    return mPower.getEquipFighting(piece);
}

std::vector<std::string> Sheets::passivesOf(const Value& record) const {
    return game::getPassiveSkill(mTables, skillRowsOf(mTables, record), wornBy(record));
}

game::OriginAttributeSet Sheets::originOf(const Value& record) const {
    const int profession = whole(record["basic"]["profession"]);
    const int level = levelOf(mTables, record);
    // Without attributes for this profession and level the set stays empty, whatever the role
    // wears; `maxHpOf` then gives 1.
    if (mSources.getAttributeWithProfession(profession, level).empty()) return {};
    return mSources.getPlayerOrginAttribute(
        {.profession = profession,
         .level = level,
         .equips = wornBy(record),
         .heroBooks = game::heroBookExpOf(record["books"]),
         .passiveSkills = passivesOf(record),
         .halo = game::HaloData::of(record["halo"]),
         .mounts = game::MountData::of(record["mount"]),
         .equipUp = game::EquipUpData::of(record["basic"]["equip_up_data"])});
}

std::vector<int> skillRowsOf(const game::Tables& tables, const Value& record) {
    std::vector<int> rows;
    for (const auto& [skill, level] : record["skills"].entries()) {
        // A row's number is the skill's plus the level: skill 1000 at level 3 has row 1003, or
        // 1002 if an update has removed that.
        int row = whole(skill) + whole(level);
        while (row > whole(skill) && isGone(tables.TB_skill_lev, row)) --row;
        // The skill's own number stands for level 0. A search that ends there has found no row,
        // and the skill is left out.
        if (row > whole(skill)) rows.push_back(row);
    }
    return rows;
}

}  // namespace practice
