#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "src/rules/fight/AttributeMgr.h"
#include "src/rules/fight/BuffEntry.h"
#include "src/rules/growth/GrowthRecords.h"
#include "src/rules/items/ItemRecord.h"

namespace game {

/// Everything that a player's attributes come from.
struct PlayerSources {
    int profession = 0;
    int level = 0;
    /// By body slot.
    std::map<int, ItemRecord> equips{};
    HeroBookExp heroBooks{};
    /// Rows of TB_passiveSkillData; those that are always on count.
    std::vector<std::string> passiveSkills{};
    HaloData halo{};
    MountData mounts{};
    EquipUpData equipUp{};
};

/// Turns rows and records into origin sets. A row that is missing adds nothing. A fighter's final
/// map is `AttributeMgr::getEntityWholeAttribute` of its set, with the hit points that the server
/// named written over it.
class AttributeSources {
public:
    explicit AttributeSources(const AttributeMgr& attributes = engine::the<AttributeMgr>());

    // Whole fighters. Their sets hold every key that they can have.
    OriginAttributeSet getPlayerOrginAttribute(const PlayerSources& player) const;
    OriginAttributeSet getMonsterOrginAttribute(const MonsterRow& monster) const;
    OriginAttributeSet getBarrierOrginAttribute(const BarrierRow& barrier) const;
    OriginAttributeSet getFlyPropOrginAttribute() const;
    /// What the role sheet shows: no hit points and no energy.
    FinalAttributeMap getPlayerStaticAttribute(const PlayerSources& player,
                                               const std::vector<BuffToAdd>& buffs = {}) const;

    // Single sources.
    OriginAttributeSet getAttributeWithProfession(int profession, int level) const;
    OriginAttributeSet getEquipAttribute(int equipmentId) const;
    OriginAttributeSet getAttributeWithEquips(const std::map<int, ItemRecord>& equips) const;
    OriginAttributeSet getAttributeWithSkyBook(int profession, const HeroBookExp& books) const;
    OriginAttributeSet getAttributeWithPassiveSkill(const std::vector<std::string>& ids) const;
    OriginAttributeSet getAttributeWithHalo(const HaloData& halo) const;
    /// Every mount that is owned counts, ridden or not.
    OriginAttributeSet getAttributeWithMount(const MountData& mounts) const;
    /// What strengthening gives, and what refining gives.
    std::pair<OriginAttributeSet, OriginAttributeSet> getAttributeWithEquipUp(
        int profession, const EquipUpData& levels) const;
    /// Soul to how many. No player's attributes include this.
    OriginAttributeSet getAttributeWithSouls(int profession, const std::map<int, int>& souls) const;

    /// One more than the levels whose end `exp` has reached, at most the last; 0 for no book.
    int getSkyBookLevelByExp(int bookId, std::int64_t exp) const;
    /// As the condition for the next book counts it: a book that has not ended its first level is
    /// at level 0.
    bool hasHeroBookLevel(const HeroBookExp& books, int bookId, int level) const;

    // The rows of the tracks; nothing beyond their ends.
    const TpromoteRow* heroBookRow(int bookId, int level) const;
    const MountStarRow* mountStarRow(int mountId, int star) const;
    const MountLevRow* mountLevRow(int mountId, int lev) const;

private:
    OriginAttributeSet sumOfSources(const PlayerSources& player, bool isLogged) const;

    const AttributeMgr& mAttributes;
    const Tables& mTables;
    std::map<std::pair<int, int>, const PlayerLevRow*> mLevels;
    std::map<int, std::vector<const TpromoteRow*>> mBooks;  // each by ascending level
    std::map<std::pair<int, int>, const MountStarRow*> mMountStars;
    std::map<std::pair<int, int>, const MountLevRow*> mMountLevels;
};

}  // namespace game
