#pragma once

#include <memory>

#include "src/world/role/Casting.h"
#include "src/world/role/Role.h"

namespace game {

/// One of the people of a town or of a cut-scene. It has neither attributes nor enemies, and what
/// its frames say is nothing to it, so it can play any movement without consequences.
class Npc : public Role {
public:
    /// Stands for the row that is numbered like the hero's profession.
    static constexpr int HERO = -1;

    using Record = Casting;

    /// None, and a line in the log, without such a row.
    static std::shared_ptr<Npc> create(Stage& stage, Record record);

    Npc(Stage& stage, const Record& record);

    void frameEvent(const engine::FrameEvent&) override {}

    /// Its row of TB_npc.
    const int npcId;
};

}  // namespace game
