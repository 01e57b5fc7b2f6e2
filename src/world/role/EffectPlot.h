#pragma once

#include <memory>
#include <string>

#include "src/world/role/Casting.h"
#include "src/world/role/PlotEntity.h"

namespace game {

/// An effect that a cut-scene plays: the armature of a row of TB_npc, without a shadow.
class EffectPlot : public PlotEntity {
public:
    struct Record {
        Casting casting;
        /// Its idle movement, unless the armature has one of its own.
        std::string EffectState{};
    };

    /// None, and a line in the log, without such a row.
    static std::shared_ptr<EffectPlot> create(Stage& stage, const Record& record);

    EffectPlot(Stage& stage, const Record& record);

    /// Its row of TB_npc.
    const int EffectId;
};

}  // namespace game
