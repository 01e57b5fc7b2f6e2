/*
 * Finds the TB_npc row behind a casting and turns both into a look, in which the casting's own
 * values come first.
 */
#include "src/world/role/Casting.h"

#include "engine/base/Log.h"

namespace game {

const NpcRow* Casting::row() const {
    const NpcRow* found = engine::the<Tables>().TB_npc.find(std::to_string(npcId));
    if (found == nullptr) engine::log::complain("no npc " + std::to_string(npcId));
    return found;
}

Element::Look Casting::look(const NpcRow& row) const {
    // With a position given, an isReverse left at false means left, even where the row faces
    // right.
    const bool facesRight = position ? isReverse : row.isReverse;
    return {.armatureRes = row.armature,
            .position = position.value_or(row.position),
            .direction = facesRight ? ELEMENTDIRE::RIGHT : ELEMENTDIRE::LEFT,
            .armatureRatio = armatureRatio};
}

}  // namespace game
