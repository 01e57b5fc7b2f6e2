/*
 * Checks that what drops point to exists: the first id of each TB_drop row in one of three tables,
 * and the look of each TB_dropItemBehavior row in the package.
 */
#include "src/tables/check/Subjects.h"

namespace game {

void checkDrops(Content& content) {
    const Tables& tables = content.tables;
    for (const DropRow& drop : tables.TB_drop) {
        // An empty list is looked up as id 0.
        const std::int64_t item =
            drop.itemRefIds.numbers.empty() ? 0 : drop.itemRefIds.numbers.front();
        content.expect(tables.TB_propsItem.has(item) || tables.TB_equipment.has(item) ||
                           tables.TB_soul.has(item),
                       drop, "itemRefIds", "an item, a piece of equipment or a soul",
                       "there is no " + std::to_string(item));
    }
    for (const DropItemBehaviorRow& kind : tables.TB_dropItemBehavior) {
        const auto& [look, action] = kind.selfArmatureRes;
        const ArmatureRow* figure = tables.TB_armature.find(look);
        // Without an action, look is the path of a file. With one it is an id of TB_armature, and
        // the armature of that row names the figure that needs the movement.
        const bool isThere =
            action.empty()
                ? content.files.exists(look)
                : figure != nullptr && content.movement(figure->armature, action) != nullptr;
        content.expect(isThere, kind, "selfArmatureRes", "a picture or a movement of a figure",
                       "there is no " + look + (action.empty() ? "" : " " + action));
    }
}

}  // namespace game
