/*
 * Builds a cut-scene effect from its casting: the constructor sets what does not depend on the
 * row, and create adds the name and the look.
 */
#include "src/world/role/EffectPlot.h"

namespace game {

std::shared_ptr<EffectPlot> EffectPlot::create(Stage& stage, const Record& record) {
    const NpcRow* row = record.casting.row();
    if (row == nullptr) return nullptr;
    auto effect = engine::make<EffectPlot>(stage, record);
    effect->shownName = record.casting.npcname.value_or(row->npcname);
    effect->init(record.casting.look(*row));
    return effect;
}

EffectPlot::EffectPlot(Stage& stage, const Record& record)
    : PlotEntity(stage, ENTITYTYPE::EFFECTPlOT, record.casting.id), EffectId(record.casting.npcId) {
    team = ENTITYTEAM::PEACE;
    // Set before init, which may still replace it.
    fun = record.EffectState;
}

}  // namespace game
