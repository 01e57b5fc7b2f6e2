#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "src/world/entity/Element.h"

namespace game {

/// A row of TB_npc that is put on a stage. What is left out here is as the row says.
struct Casting {
    std::int64_t id = 0;
    int npcId = 0;
    std::optional<engine::Point> position{};
    /// Faces right. Counts only together with a position.
    bool isReverse = false;
    std::optional<std::string> npcname{};
    std::optional<engine::Point> armatureRatio{};

    /// None, and a line in the log, when there is no such row.
    const NpcRow* row() const;
    Element::Look look(const NpcRow& row) const;
};

}  // namespace game
