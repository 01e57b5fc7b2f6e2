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

}  // namespace

void checkPromises(Content& content) {
    const Tables& tables = content.tables;
    checkShownRewards(content, tables.TB_gamelevel, &GamelevelRow::FubenRewards, "FubenRewards");
    checkShownRewards(content, tables.TB_worldEvent, &WorldEventRow::dropItem, "dropItem");
}

}  // namespace game
