#include "practice/role/Sheets.h"

#include <algorithm>

#include "practice/role/Growth.h"
#include "practice/server/Server.h"
#include "src/rules/fight/Passives.h"

namespace practice {

namespace {

std::map<int, game::ItemRecord> wornBy(const Value& role) {
    std::map<int, game::ItemRecord> worn;
    for (const auto& [slot, item] : role["worn"].entries()) {
        worn[whole(slot)] = game::ItemRecord::of(item);
    }
    return worn;
}

}  // namespace

Sheets::Sheets(Server& server)
    : mTables(server.tables()),
      mAttributes(mTables),
      mSources(mAttributes),
      mPower(mAttributes, mSources) {}

double Sheets::maxHpOf(const Value& role) const {
    return maxHpOf(whole(role["basic"]["profession"]), originOf(role));
}

double Sheets::maxHpOf(const game::MonsterRow& monster) const {
    return maxHpOf(0, mSources.getMonsterOrginAttribute(monster));
}

double Sheets::maxHpOf(const game::BarrierRow& barrier) const {
    return maxHpOf(0, mSources.getBarrierOrginAttribute(barrier));
}

double Sheets::maxHpOf(int profession, const game::OriginAttributeSet& origin) const {
    if (origin.empty()) return 1;
    return std::max(mAttributes.getEntityWholeAttribute(profession, origin)[game::Attr::maxHp],
                    1.0);
}

std::int64_t Sheets::powerOf(const Value& role) const {
    return mPower.getFighting(originOf(role));
}

std::vector<std::string> Sheets::passivesOf(const Value& role) const {
    return game::getPassiveSkill(mTables, skillRowsOf(role), wornBy(role));
}

game::OriginAttributeSet Sheets::originOf(const Value& role) const {
    const int profession = whole(role["basic"]["profession"]);
    const int level = levelOf(mTables, role);
    if (mSources.getAttributeWithProfession(profession, level).empty()) return {};
    return mSources.getPlayerOrginAttribute(
        {.profession = profession,
         .level = level,
         .equips = wornBy(role),
         .heroBooks = game::heroBookExpOf(role["books"]),
         .passiveSkills = passivesOf(role),
         .halo = game::HaloData::of(role["halo"]),
         .mounts = game::MountData::of(role["mount"]),
         .equipUp = game::EquipUpData::of(role["basic"]["equip_up_data"])});
}

std::vector<int> skillRowsOf(const Value& role) {
    std::vector<int> rows;
    for (const auto& [skill, level] : role["skills"].entries()) {
        rows.push_back(whole(skill) + whole(level));
    }
    return rows;
}

}  // namespace practice
