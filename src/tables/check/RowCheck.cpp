#include "src/tables/check/Subjects.h"

namespace game {

void checkRows(Content& content) {
    for (const AnyTable* table : content.tables.all()) {
        if (table->size() == 0) content.complain(table->path() + " is missing or has no rows");
    }
    const auto numbered = [&](const auto&... tables) {
        (content.expect(tables.inOrder().size() == tables.size(), tables.name(),
                tables.inOrder().size() + 1,
                "expected numbers from 1 without a gap, but this one is missing"),
         ...);
    };
    const Tables& t = content.tables;
    numbered(t.TB_createRole, t.TB_teamdata, t.TB_worldboss, t.TB_VIP, t.TB_sign, t.TB_turn_card,
          t.TB_herobook, t.TB_halo, t.TB_todaytarget, t.TB_todaytargetar, t.TB_loadingtips,
          t.TB_loadinglogo, t.TB_name, t.TB_screening, t.TB_faq, t.TB_customService);
}

}  // namespace game
