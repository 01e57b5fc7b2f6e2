/*
 * Makes an Npc from its casting and row, and turns it to the row's default state after init.
 */
#include "src/world/role/Npc.h"

#include "src/state/role/DTRole.h"

namespace game {

std::shared_ptr<Npc> Npc::create(Stage& stage, Record record) {
    // HERO has to be replaced before the row is looked up; npcId then holds the real number.
    if (record.npcId == HERO) record.npcId = engine::the<DTRole>().profession;
    const NpcRow* row = record.row();
    if (row == nullptr) return nullptr;

    auto npc = engine::make<Npc>(stage, record);
    npc->shownName = record.npcname.value_or(row->npcname);
    npc->init(record.look(*row));
    // Without a default state it stays in the one that Role::init chose.
    if (!row->defaultState.empty()) {
        npc->stateEventInstance.keepAfterDeath();
        npc->turnTo(row->defaultState);
    }
    return npc;
}

Npc::Npc(Stage& stage, const Record& record)
    : Role(stage, ENTITYTYPE::NPC, record.id), npcId(record.npcId) {
    team = ENTITYTEAM::PEACE;
}

}  // namespace game
