#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "src/rules/fight/AttributeSources.h"

namespace game {

/// What screens say of a piece of equipment. Texts are empty where its row has nothing.
struct EquipSummary {
    /// Of the main attribute: "外攻" and "12" or "5%".
    std::string name;
    std::string value;
    /// The first further attribute: "命中+8".
    std::string addition;
    std::int64_t fighting = 0;
};

/// Rates attributes with one whole number, by the weights of the attribute table.
class FightingPower {
public:
    explicit FightingPower(const AttributeMgr& attributes = engine::the<AttributeMgr>(),
                           const AttributeSources& sources = engine::the<AttributeSources>());

    std::int64_t getFighting(const OriginAttributeSet& set) const;
    /// Of the piece and of the skills that it has at that level; 0 for an unknown one.
    std::int64_t getEquipFighting(int equipmentId, int strengthened = 0) const;
    std::int64_t getEquipFighting(const ItemRecord& piece) const {
        return getEquipFighting(piece.itemID, piece.itemStr);
    }
    /// 1 when the piece is better than what is worn in its slot, -1 when it is worse; 0 when they
    /// are equal or it is for another profession.
    int isEquipFightUp(const ItemRecord& offered, int profession,
                       const std::map<int, ItemRecord>& worn) const;
    EquipSummary getEquipMainAttInfo(int equipmentId, int strengthened = 0) const;

private:
    struct Weights {
        double flat = 0;
        double percent = 0;
        double flag = 0;
    };

    const AttributeMgr& mAttributes;
    const AttributeSources& mSources;
    std::array<Weights, MostAttributes> mWeights;
};

}  // namespace game
