/*
 * Checks that every material which an upgrade or recipe costs can be had somewhere, and that every
 * way listed in an item's fubenIdAdd really gives it. Both questions go to Yield: checkMaterials
 * fills one with everything the game gives, and checkWays keeps one for each place.
 */
#include <algorithm>

#include "tools/check/Subjects.h"
#include "tools/check/Yield.h"

namespace game {
namespace {

/// Without one material nobody gets any further.
void checkMaterials(Content& content) {
    const Tables& tables = content.tables;
    Yield all(tables);
    all.addEverything();
    // Items already reported count as had from then on, so a missing material is told once, at the
    // first row that needs it.
    std::set<int> told;
    // One item of `alike` is enough. If 11 and 12 are both missing, the report names 11, and both
    // are marked as told.
    const auto expect = [&](const auto& row, const char* field, std::initializer_list<int> alike) {
        const auto isHad = [&](int itemId) { return all.has(itemId) || told.contains(itemId); };
        if (std::ranges::any_of(alike, isHad)) return;
        told.insert(alike);
        content.expect(false, row, field, "things that are to be had",
                       "nothing gives " + std::to_string(*alike.begin()));
    };
    const auto check = [&](const auto& table, auto cost, const char* field) {
        for (const auto* row : table.byId()) {
            for (const ItemCount& material : row->*cost) expect(*row, field, {material.id});
        }
    };
    check(tables.TB_qianghua, &QianghuaRow::cost_material, "cost_material");
    check(tables.TB_jinglian, &JinglianRow::cost_prop, "cost_prop");
    check(tables.TB_advance, &AdvanceRow::cost_prop, "cost_prop");
    check(tables.TB_hechengdaoju, &HechengdaojuRow::value, "value");
    check(tables.TB_halo, &HaloRow::up_items, "up_items");
    check(tables.TB_mount_lev, &MountLevRow::up_cost, "up_cost");
    check(tables.TB_herobook, &HerobookRow::prop_id, "prop_id");
    check(tables.TB_skill_lev, &SkillLevRow::needItem, "needItem");
    for (const MountStarRow* star : tables.TB_mount_star.byId()) {
        for (const ItemCount& material : star->up_cost.items)
            expect(*star, "up_cost", {material.id});
    }
    for (const EquipadvanceRow* step : tables.TB_equipadvance.byId()) {
        for (const TwinMaterial& material : step->cost_material)
            expect(*step, "cost_material", {material.first, material.second});
    }
}

}  // namespace

void checkWays(Content& content) {
    checkMaterials(content);
    std::map<std::pair<int, int>, Yield> places;
    const auto check = [&](const auto& table) {
        for (const auto& row : table) {
            for (const ItemSource& place : row.fubenIdAdd) {
                // try_emplace builds the Yield only for a new pair of way and target, so items
                // that share a place share one walk through its tables.
                const auto [found, isNew] =
                    places.try_emplace({place.way, place.target}, content.tables, place);
                // A target of 0 is left out of the text: way 1 with target 205 reads "1, 205",
                // without one just "1".
                const std::string way = std::to_string(place.way) +
                                        (place.target ? ", " + std::to_string(place.target) : "");
                content.expect(found->second.has(row.id), row, "fubenIdAdd",
                               "ways on which it is to be had", "(" + way + ") is none");
            }
        }
    };
    check(content.tables.TB_equipment);
    check(content.tables.TB_propsItem);
}

}  // namespace game
