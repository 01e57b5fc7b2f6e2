/*
 * Holds monsters and main quests against the pace at which a hero grows. checkCurve collects the
 * experience at the end of each level, and both halves work from it. checkMonsters weighs each foe
 * against an imagined hero of its level, built from TB_player_lev and the newest gear.
 * checkWayThroughLevels goes through the main quests in order and adds up what they and their
 * dungeons bring.
 */
#include <algorithm>
#include <array>
#include <cmath>
#include <map>

#include "src/tables/check/Subjects.h"

namespace game {
namespace {

/// Whoever is this many levels older than the newest piece has outgrown it.
constexpr int LevelsOfGear = 12;

/// What a hero of each level can bear who wears the newest gear and has trained nothing.
class EqualHeroes {
public:
    struct Hero {
        double life = 0;
        double defence = 0;
    };

    // Works out the heroes of all levels at once, because each takes two passes through the
    // equipment, and at() then has nothing but a lookup to do. The tables are kept by reference
    // and have to outlive this object.
    explicit EqualHeroes(const Tables& tables) : mTables(tables) {
        for (const PlayerLevRow& row : tables.TB_player_lev) {
            if (row.profession != Profession) continue;
            const Hero bare{row.attributes["maxHp"], row.attributes["physicalAbsorb"]};
            mHeroes[row.lv] = {bare.life + fromGear("maxHp", row.lv),
                               bare.defence + fromGear("physicalAbsorb", row.lv)};
        }
    }

    // Null for a level below 1 or without a row of this profession. The pointer is good for as
    // long as the EqualHeroes lives.
    const Hero* at(int level) const {
        const auto found = mHeroes.find(level);
        return found == mHeroes.end() || level < 1 ? nullptr : &found->second;
    }

private:
    static constexpr int Profession = 1;

    // Picks for each dress_location the piece with the highest lv that the level allows, then adds
    // up what these pieces give under the key. Of pieces with lv 10, 20 and 30 in one place, a
    // hero of level 25 wears the one with 20.
    double fromGear(std::string_view key, int level) const {
        std::map<int, const EquipmentRow*> newest;
        for (const EquipmentRow* piece : mTables.TB_equipment.byId()) {
            if (piece->lv > level || (piece->profession != 0 && piece->profession != Profession)) {
                continue;
            }
            // A reference to the pointer inside the map, so assigning to worn changes what is worn
            // there. A new place starts with null, and of two pieces with the same lv the first
            // one stays.
            const EquipmentRow*& worn = newest[piece->dress_location];
            if (worn == nullptr || piece->lv > worn->lv) worn = piece;
        }
        double sum = 0;
        for (const auto& [slot, piece] : newest) {
            std::vector<AttributeValue> gains = piece->additive_attribute;
            // A copy, so that attribute_1 can be added to the list without changing the row.
            gains.push_back(piece->attribute_1);
            for (const AttributeValue& gain : gains) {
                // A gain names its attribute by id while the caller asks by key; the row of
                // TB_attribute links the two. Gains with an unknown id count for nothing.
                const AttributeRow* attribute = mTables.TB_attribute.find(gain.attribute);
                if (attribute != nullptr && attribute->key == key) sum += gain.value;
            }
        }
        return sum;
    }

    const Tables& mTables;
    std::map<int, Hero> mHeroes;
};

std::string rounded(double value) {
    return std::to_string(std::lround(value));
}

void checkBlow(Content& content, const MonsterRow& monster, const EqualHeroes::Hero& hero) {
    constexpr double rounding = 0.02;
    // The blow has to get through the defence and then take mosterStrength thousandths of the
    // life. With defence 100, life 2000 and strength 30 that is 100 + 60 = 160, and a difference
    // of up to 2 percent, here 3.2, is allowed for rounding.
    const double attack = hero.defence + hero.life * monster.mosterStrength / 1000;
    for (const char* key : {"physicalAttack", "magicAttack"}) {
        const double own = monster.attributes[key];
        content.expect(std::abs(own - attack) <= attack * rounding, monster, key,
                       rounded(attack) + ", as its mosterLevel and mosterStrength ask",
                       "it is " + rounded(own));
    }
    // In the first chapter one learns to fight.
    constexpr int firstThatBite = 14;
    constexpr int weakest = 18;
    constexpr int strongest = 50;
    // clamp returns a number inside the range unchanged, so the comparison holds for 18 to 50,
    // both included. Monsters below level 14 pass with any strength.
    content.expect(
        monster.mosterLevel < firstThatBite ||
            std::clamp(monster.mosterStrength, weakest, strongest) == monster.mosterStrength,
        monster, "mosterStrength", "a blow that is felt and can be borne, 18 to 50",
        "it is " + std::to_string(monster.mosterStrength));
}

/// A row that is like one far below it has to name its own.
void checkRatings(Content& content, const MonsterRow& monster) {
    // The least value for each level of the monster: at mosterLevel 20 that is crit 40, fatal 20
    // and hitTarget 100.
    const std::array<std::pair<const char*, double>, 5> least = {
        {{"crit", 2}, {"toughness", 2}, {"fatal", 1}, {"hitTarget", 5}, {"elusion", 2}}};
    for (const auto& [key, aLevel] : least) {
        const double own = monster.attributes[key];
        content.expect(
            own >= aLevel * monster.mosterLevel, monster, key,
            "at least " + rounded(aLevel * monster.mosterLevel) + ", as its mosterLevel asks",
            "it is " + rounded(own));
    }
}

/// The level of the newest piece in each list of drops that has any.
std::map<int, int> newestDrops(const Tables& tables) {
    std::map<int, int> newest;
    for (const DropRow& drop : tables.TB_drop) {
        // The first number is read below, so there has to be one.
        if (drop.itemRefIds.numbers.empty()) continue;
        const EquipmentRow* piece = tables.TB_equipment.find(drop.itemRefIds.numbers[0]);
        if (piece == nullptr) continue;
        // A list may have several rows. Its entry starts at 0 and keeps the highest level, so
        // pieces for 10 and 25 leave 25. A list without equipment gets no entry.
        newest[drop.dropRefId] = std::max(newest[drop.dropRefId], piece->lv);
    }
    return newest;
}

void checkExperience(Content& content, const MonsterRow& monster, std::int64_t wholeLevel) {
    constexpr int mostKills = 500;
    // At most 500 kills may fill a level, so one of 10000 experience asks for a dropExp of at
    // least 20. The product is 64 bits wide, as wholeLevel is.
    content.expect(
        monster.dropExp * std::int64_t{mostKills} >= wholeLevel, monster, "dropExp",
        "at least " + std::to_string(wholeLevel / mostKills) + ", as its mosterLevel asks",
        "it is " + std::to_string(monster.dropExp));
}

/// The last levels' gear is made by the smith alone.
void checkDroppedGear(Content& content, const MonsterRow& monster,
                      const std::map<int, int>& newest) {
    // The highest level that gear from any list reaches; it caps what is asked of monsters beyond
    // it.
    int last = 0;
    for (const auto& [list, level] : newest) last = std::max(last, level);
    for (const int list : monster.dropRefId) {
        const auto found = newest.find(list);
        if (found == newest.end()) continue;
        // A monster of level 50 has to drop gear for level 38 or higher. If the lists end at 60,
        // one of level 80 is held to 60 and not to 68, which no list could fulfil.
        content.expect(found->second >= std::min(monster.mosterLevel - LevelsOfGear, last), monster,
                       "dropRefId", "gear that heroes of its level still wear",
                       "the newest is for level " + std::to_string(found->second));
    }
}

/// `ends` is all experience at the end of each level.
void checkMonsters(Content& content, const std::map<int, std::int64_t>& ends) {
    const EqualHeroes heroes(content.tables);
    const std::map<int, int> newest = newestDrops(content.tables);
    for (const MonsterRow& monster : content.tables.TB_monster) {
        const EqualHeroes::Hero* hero = heroes.at(monster.mosterLevel);
        // A level begins where the one before it ends. Monsters whose level has no hero or no such
        // beginning can't be measured and are left out.
        const auto begin = ends.find(monster.mosterLevel - 1);
        if (hero == nullptr || begin == ends.end()) continue;
        if (monster.camp == MonsterRow::CampIs::friend_) continue;
        checkBlow(content, monster, *hero);
        checkRatings(content, monster);
        // A hero exists for this level, so ends has an entry for it too, and as no whole number
        // lies between the two levels it is the one right after begin. Without the test for hero,
        // next could reach the end of the map.
        checkExperience(content, monster, std::next(begin)->second - begin->second);
        checkDroppedGear(content, monster, newest);
    }
}

/// What the dungeon brings to whoever passes it once.
std::int64_t experienceOf(const Tables& tables, const GamelevelRow& dungeon) {
    std::int64_t sum = dungeon.dropexp;
    for (const int map : dungeon.levelID) {
        const auto* ground = tables.ScenesGridAndDistributeData.find(map);
        if (ground == nullptr) continue;
        for (const auto& wave : ground->monsterDistribuiteData) {
            for (const auto& [tile, place] : wave) {
                const MonsterRow* monster = tables.TB_monster.find(place.id);
                // Each place in each wave counts, so an enemy that is set three times brings its
                // dropExp three times. Other camps bring nothing.
                if (monster != nullptr && monster->camp == MonsterRow::CampIs::enemy) {
                    sum += monster->dropExp;
                }
            }
        }
    }
    return sum;
}

/// Whoever does the main quests and nothing else is never sent away to gain a level.
void checkWayThroughLevels(Content& content, const std::map<int, std::int64_t>& ends) {
    const Tables& tables = content.tables;
    std::int64_t gained = 0;
    for (const PlotQuestRow* quest : tables.TB_plotQuest.byId()) {
        // To reach acceptLevel one must have finished the level before it, so a quest for level 5
        // needs the sum at the end of level 4.
        const auto needed = ends.find(quest->acceptLevel - 1);
        if (quest->questType != PlotQuestRow::QuestTypeIs::main || needed == ends.end()) continue;
        content.expect(gained >= needed->second, *quest, "acceptLevel",
                       "a level that the main quests before it and their dungeons lead to",
                       std::to_string(needed->second - gained) + " experience are missing to " +
                           std::to_string(quest->acceptLevel));
        // After a shortage the count goes on from the sum that was needed, so the same gap isn't
        // reported again at later quests. With 900 gained and 1000 needed, 100 are reported as
        // missing and the count continues from 1000 plus the quest's exp.
        gained = std::max(gained, needed->second) + quest->exp;
        const GamelevelRow* dungeon = tables.TB_gamelevel.find(quest->follow);
        if (quest->followType == PlotQuestRow::FollowTypeIs::scene && dungeon != nullptr) {
            // Added after the quest's own test, because the dungeon is passed while the quest is
            // being done and can help the later ones only.
            gained += experienceOf(tables, *dungeon);
        }
    }
}

}  // namespace

void checkCurve(Content& content) {
    std::map<int, std::int64_t> ends;
    // Rows of several professions may share a level; the last one read sets its experience.
    for (const PlayerLevRow& row : content.tables.TB_player_lev) ends[row.lv] = row.up_exp;
    checkMonsters(content, ends);
    checkWayThroughLevels(content, ends);
}

}  // namespace game
