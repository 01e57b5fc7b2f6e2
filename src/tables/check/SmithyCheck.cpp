/*
 * Checks what the smithies need: movements and events of their figures, scrolls for forging, and
 * recipes that bring no profit and fit the screen. checkSmithies() runs the three checks one after
 * another; they share nothing but the content and could stand in another order.
 */
#include "src/tables/check/Subjects.h"

namespace game {
namespace {

// An empty event means that the movement alone is awaited.
struct Awaited {
    std::string figure;
    std::string movement;
    std::string event{};
};

void checkSmithyFigures(Content& content) {
    const Awaited awaited[] = {
        {"26000014", "action1"},          {"26000014", "action2"},
        {"26000014", "action3"},          {"26000016", "action1", "lighting"},
        {"26000016", "action2", "glass"}, {"26000016", "action3"},
        {"26000016", "action4"},          {"26000060", "action1", "lighting"}};
    for (const auto& [figure, name, event] : awaited) {
        const Content::Movement* movement = content.movement(figure, name);
        // The movement is tested first, as its events can be asked for only when it is there.
        if (movement != nullptr && (event.empty() || movement->events.contains(event))) continue;
        content.complain("the smithies wait for " + name + " of " + figure +
                         (event.empty() ? "" : " and its event " + event));
    }
}

void checkForgeRecipes(Content& content) {
    for (const EquipmentRow& piece : content.tables.TB_equipment) {
        const EquipmentRow* goal = content.tables.TB_equipment.find(piece.forge_goal_id);
        // Equipment whose forge_goal_id leads to no equipment is passed over without a complaint.
        if (goal == nullptr) continue;
        const PropsItemRow* scroll = content.tables.TB_propsItem.find(piece.scroll_id);
        content.expect(scroll != nullptr && scroll->item_type == "FORMULABOOK", "TB_equipment",
                       piece.id, "forge_goal_id needs a scroll_id that is a FORMULABOOK");
        content.expect(goal->dress_location == piece.dress_location, "TB_equipment", piece.id,
                       "forge_goal_id is worn in another place");
    }
}

void checkSyntheses(Content& content) {
    constexpr std::size_t MaterialGrids = 5;
    // Items that are not there or cannot be sold are worth 0. The count is 64 bits wide, so the
    // product is worked out in 64 bits too.
    const auto worth = [&content](int itemId, std::int64_t count) {
        const PropsItemRow* item = content.tables.TB_propsItem.find(itemId);
        return item != nullptr && item->can_sell ? item->sell_money * count : 0;
    };
    for (const HechengdaojuRow& recipe : content.tables.TB_hechengdaoju) {
        // Cost is the fee and what the materials would sell for. A fee of 100 and two materials of
        // 30 make 160, so the product may sell for 160 at most; otherwise making and selling it
        // would earn money without end.
        std::int64_t cost = recipe.money;
        for (const ItemCount& material : recipe.value) cost += worth(material.id, material.count);
        content.expect(worth(recipe.id, recipe.num) <= cost, "TB_hechengdaoju", recipe.id,
                       "what it makes sells for more than it costs");
        content.expect(recipe.value.size() <= MaterialGrids, "TB_hechengdaoju", recipe.id,
                       "value holds more than the five grids of the screen");
    }
}

}  // namespace

void checkSmithies(Content& content) {
    checkSmithyFigures(content);
    checkForgeRecipes(content);
    checkSyntheses(content);
}

}  // namespace game
