#pragma once

#include "src/tables/Tables.h"

namespace game {

/// Calls `visit` with every row that leads through scenes, its `levelID`, and with the type that
/// those scenes have.
template <class Visit>
void visitSceneUses(const Tables& tables, const Visit& visit) {
    using Type = SceneRow::Scene_typeIs;
    const auto visitAll = [&](const auto& table, int type) {
        for (const auto& row : table) visit(row, type);
    };
    visitAll(tables.TB_gamelevel, Type::single);
    visitAll(tables.TB_creamlevel, Type::single);
    visitAll(tables.TB_teamdata, Type::multi);
    visitAll(tables.TB_worldEvent, Type::event);
    visitAll(tables.TB_maze, Type::labyrinth);
    visitAll(tables.TB_arenalevel, Type::arena);
    visitAll(tables.TB_bloodlevel, Type::guildFight);
    visitAll(tables.TB_worldbosslevel, Type::worldBoss);
}

}  // namespace game
