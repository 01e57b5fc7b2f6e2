/*
 * Complains of tables that are empty though the game needs them, and of numbered tables with a gap
 * in their ids. Both go through expectOf(), which names the table's path and not a single row.
 */
#include <algorithm>
#include <array>

#include "src/tables/check/Subjects.h"

namespace game {
namespace {

/// The game does without these.
constexpr std::array<std::string_view, 8> MayBeEmpty = {
    "TB_skillhurt",   "TB_state_sound", "TB_boneDrop", "TB_role_baseUp",
    "TB_MPenChapter", "TB_MPenStory",   "TB_fireMon",  "TB_pharmaceutical"};

}  // namespace

void checkRows(Content& content) {
    for (const AnyTable* table : content.tables.all()) {
        const bool isNeeded = std::ranges::count(MayBeEmpty, table->name()) == 0;
        content.expectOf(table->path(), table->size() > 0 || !isNeeded, "rows", "there are none");
    }
    // Takes tables of different row types and expects the same of each in turn. If inOrder() has 2
    // of 3 rows, the complaint says that there is no 3.
    const auto numbered = [&](const auto&... tables) {
        (content.expectOf(tables.path(), tables.inOrder().size() == tables.size(),
                          "rows from 1 without a gap",
                          "there is no " + std::to_string(tables.inOrder().size() + 1)),
         ...);
    };
    const Tables& t = content.tables;
    numbered(t.TB_createRole, t.TB_teamdata, t.TB_worldboss, t.TB_VIP, t.TB_sign, t.TB_turn_card,
             t.TB_herobook, t.TB_halo, t.TB_todaytarget, t.TB_todaytargetar, t.TB_loadingtips,
             t.TB_loadinglogo, t.TB_name, t.TB_screening, t.TB_faq, t.TB_customService);
}

}  // namespace game
