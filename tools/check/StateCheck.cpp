/*
 * Checks the attribute and role state tables: no key twice for the same countType, no change of
 * states twice, an action for each state, and a relation row for every ordered pair of states. The
 * changes are gathered before the last loop, which looks its pairs up among them.
 */
#include "tools/check/Subjects.h"

namespace game {

void checkStates(Content& content) {
    std::set<std::pair<std::string, int>> attributes;
    for (const AttributeRow& row : content.tables.TB_attribute) {
        content.expect(attributes.emplace(row.key, row.countType).second, row, "key",
                       "every attribute once for plain amounts and once for percents",
                       row.key + " stands twice");
    }
    std::set<std::string> changes;
    for (const RoleStateRelationRow& row : content.tables.TB_role_state_relation) {
        content.expect(changes.insert(row.state + "_" + row.aim_state).second, row, "aim_state",
                       "every change of states once",
                       "the one from " + row.state + " to " + row.aim_state + " stands twice");
    }
    for (const RoleStateRow& from : content.tables.TB_role_state) {
        content.expect(!from.action.empty(), from, "action", "a movement", "it plays none");
        // A state is paired with itself too, so 3 states need 9 rows in the relation table.
        for (const RoleStateRow& to : content.tables.TB_role_state) {
            content.expect(changes.contains(from.state + "_" + to.state), from, "state",
                           "a row of TB_role_state_relation for each state that may follow",
                           "there is none for " + to.state);
        }
    }
}

}  // namespace game
