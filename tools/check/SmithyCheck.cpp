/*
 * Checks what smithies depend on: the movements of their figures, the goals and scrolls of
 * forging, the gains of each strengthening step, and the recipes of synthesis. checkSmithies runs
 * these four in turn, and none uses a result of another. Most findings point at the row concerned,
 * but a gap in the strengthening table has no row and is reported on the table's path.
 */
#include "tools/check/Subjects.h"

namespace game {
namespace {

struct Awaited {
    std::string figure;
    std::string movement;
    // Empty when the movement alone is enough. The default lets entries of the list below leave it
    // out.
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
        // Fine if the movement is there and, where an event is named, carries it.
        if (movement != nullptr && (event.empty() || movement->events.contains(event))) continue;
        const ArmatureRow* row = content.tables.TB_armature.find(figure);
        // A finding needs a row to point at, so a figure that isn't in TB_armature is passed over
        // here.
        if (row == nullptr) continue;
        content.expect(false, *row, "armatureFile",
                       "a movement " + name + (event.empty() ? "" : " with an event " + event) +
                           ", for which a smithy waits",
                       "there is none");
    }
}

void checkForgeRecipes(Content& content) {
    for (const EquipmentRow& piece : content.tables.TB_equipment) {
        content.expect(!piece.can_step || piece.forge_goal_id != 0, piece, "can_step",
                       "a forge_goal_id, to which its steps lead", "there is none");
        const EquipmentRow* goal = content.tables.TB_equipment.find(piece.forge_goal_id);
        // The scroll and the place of wearing only matter when the goal is found, and goal is
        // dereferenced below.
        if (goal == nullptr) continue;
        const PropsItemRow* scroll = content.tables.TB_propsItem.find(piece.scroll_id);
        content.expect(scroll != nullptr && scroll->item_type == "FORMULABOOK", piece, "scroll_id",
                       "a FORMULABOOK, since there is a forge_goal_id",
                       std::to_string(piece.scroll_id) + " is none");
        content.expect(goal->dress_location == piece.dress_location, piece, "forge_goal_id",
                       "a piece that is worn in the same place", goal->name + " is not");
    }
}

/// TB_step_strengthen says for every body slot what each step adds.
void checkStepGains(Content& content) {
    constexpr int Slots = 8;
    const auto& table = content.tables.TB_step_strengthen;
    std::set<std::pair<int, int>> known;
    for (const StepStrengthenRow& row : table) {
        for (const int slot : row.position) {
            // Stops at the first pair of slot and step that stands twice, so the search for gaps
            // below only runs on a table without doubles.
            if (known.emplace(slot, row.step).second) continue;
            return content.expect(false, row, "position", "every step once for a slot",
                                  "slot " + std::to_string(slot) + " has this one already");
        }
    }
    for (const EquipStrgSucRow& step : content.tables.TB_equipStrgSuc) {
        // Counts up to the first slot without a row for this step. If slots 1 to 4 are known and 5
        // isn't, it stops at 5, which the message names; 9 means that all eight are there. Of
        // several gaps in a step only the lowest is told.
        int slot = 1;
        while (slot <= Slots && known.contains({slot, step.step})) ++slot;
        content.expectOf(table.path(), slot > Slots, "rows for every step of all eight slots",
                         "there is none for step " + std::to_string(step.step) + " of slot " +
                             std::to_string(slot));
    }
}

void checkSyntheses(Content& content) {
    // What count pieces bring when sold, and 0 for things that can't be sold or aren't in
    // TB_propsItem. The 64-bit count keeps large products from overflowing.
    const auto worth = [&content](int itemId, std::int64_t count) {
        const PropsItemRow* item = content.tables.TB_propsItem.find(itemId);
        return item != nullptr && item->can_sell ? item->sell_money * count : 0;
    };
    // The ids on all pages and menus together, gathered first because a recipe may be listed on
    // any of them.
    std::set<int> listed;
    for (const HechengcaidanRow& page : content.tables.TB_hechengcaidan) {
        for (const std::vector<int>& menu : page.value) listed.insert(menu.begin(), menu.end());
    }
    for (const HechengdaojuRow& recipe : content.tables.TB_hechengdaoju) {
        // By a recipe with one material rewards also fuse what their cell can't hold.
        content.expect(listed.contains(recipe.id) || recipe.value.size() == 1, recipe, "",
                       "a page of TB_hechengcaidan that lists it", "there is none");
        for (const ItemCount& material : recipe.value) {
            content.expect(material.id != recipe.id, recipe, "value", "other things",
                           "it is made of itself");
        }
        // Fee and resale value of the materials together, so that making and selling is no source
        // of money. A fee of 100 and two materials worth 50 each make 200: a product may sell for
        // 200 but not for 201.
        std::int64_t cost = recipe.money;
        for (const ItemCount& material : recipe.value) cost += worth(material.id, material.count);
        content.expect(worth(recipe.id, recipe.num) <= cost, recipe, "money",
                       "a cost of at least " + std::to_string(worth(recipe.id, recipe.num)) +
                           ", for which the product sells",
                       "with its materials it is " + std::to_string(cost));
    }
}

}  // namespace

void checkSmithies(Content& content) {
    checkSmithyFigures(content);
    checkForgeRecipes(content);
    checkStepGains(content);
    checkSyntheses(content);
}

}  // namespace game
