#include "tools/check/Subjects.h"
#include "tools/check/Yield.h"

namespace game {

void checkWays(Content& content) {
    std::map<std::pair<int, int>, Yield> places;
    const auto check = [&](const auto& table) {
        for (const auto& row : table) {
            for (const ItemSource& place : row.fubenIdAdd) {
                const auto [found, isNew] =
                    places.try_emplace({place.way, place.target}, content.tables, place);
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
