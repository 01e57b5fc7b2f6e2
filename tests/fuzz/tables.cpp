#include "src/tables/Tables.h"

/// The tables with the richest forms: together they hold every kind of value.
extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
    static game::AllTables tables;
    for (game::AnyTable* table : std::initializer_list<game::AnyTable*>{
             &tables.TB_monster, &tables.TB_newGuide, &tables.TB_plotQuest, &tables.SkillsData,
             &tables.ScenesGridAndDistributeData, &tables.TB_dropItemBehavior}) {
        table->read({data, size});
    }
    return 0;
}
