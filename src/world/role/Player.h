#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "src/rules/items/ItemRecord.h"
#include "src/world/role/Role.h"

namespace game {

/// Every figure in the shape of a hero: the own one, other players, a rival, a clone. The own one
/// takes what it wears and has learned from the caches, all others from their record.
class Player : public Role {
public:
    struct Record {
        std::int64_t id = 0;
        std::optional<std::string> name{};
        int professionId = NO_PROFESSION;
        int level = 1;
        int vip = 0;
        std::string armatureId{};
        engine::Point position{};
        ELEMENTDIRE direction = ELEMENTDIRE::LEFT;
        /// Left out, all of them.
        std::optional<double> hp{};
        int clothesId = 0;
        /// Rows of the skill book.
        std::vector<int> skillLevIdsForAi{};
        /// By body slot.
        std::map<int, ItemRecord> equips{};
        HeroBookExp expList{};
        HaloData haloData{};
        MountData mountData{};
        EquipUpData equipUpData{};
    };

    /// None, and a line in the log, for an unknown profession or armature.
    static std::shared_ptr<Player> create(Stage& stage, const Record& record);

    Player(Stage& stage, const Record& record);

    /// In a fight, the server is told which passive skill saves this player from dying.
    void init(const Look& look) override;

    int vip = 0;
    std::vector<int> skillLevIdsForAi;
    /// Rows of TB_skilldata, without the ultimates.
    std::vector<std::string> initiativeSkill;

private:
    void sendWillDieSkill() const;
};

}  // namespace game
