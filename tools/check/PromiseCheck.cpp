#include <algorithm>

#include "tools/check/Subjects.h"
#include "tools/check/Yield.h"

namespace game {
namespace {

/// Every icon that a screen shows for a fight is something that the fight can bring again and
/// again.
void checkShownRewards(Content& content, const auto& table, auto shown, const char* field) {
    for (const auto& row : table) {
        Yield yield(content.tables);
        yield.addVictory(row);
        for (const int itemId : row.*shown) {
            content.expect(yield.has(itemId), row, field, "what falls or is paid there each time",
                           std::to_string(itemId) + " never is");
        }
    }
}

/// The window of a dungeon shows what the hero can wear, and has no more cells.
void checkRoomForRewards(Content& content, const GamelevelRow& level) {
    constexpr int Cells = 5;
    for (const CreateRoleRow& hero : content.tables.TB_createRole) {
        const auto isShown = [&](int itemId) {
            const EquipmentRow* piece = content.tables.TB_equipment.find(itemId);
            return piece == nullptr || piece->profession == 0 || piece->profession == hero.id;
        };
        const auto shown = std::ranges::count_if(level.FubenRewards, isShown);
        content.expect(shown <= Cells, level, "FubenRewards",
                       "at most 5 things that a hero can use, as the screen has cells",
                       "there are " + std::to_string(shown));
    }
}

}  // namespace

void checkPromises(Content& content) {
    const Tables& tables = content.tables;
    for (const GamelevelRow& level : tables.TB_gamelevel) checkRoomForRewards(content, level);
    checkShownRewards(content, tables.TB_gamelevel, &GamelevelRow::FubenRewards, "FubenRewards");
    checkShownRewards(content, tables.TB_worldEvent, &WorldEventRow::dropItem, "dropItem");
}

}  // namespace game
