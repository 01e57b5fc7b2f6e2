/*
 * Checks that TB_role_state_relation speaks of each change between two states exactly once and
 * that each state plays a movement. The changes are gathered first, as the second loop looks them
 * up.
 */
#include "src/tables/check/Subjects.h"

namespace game {

void checkStates(Content& content) {
    std::set<std::string> changes;
    for (const RoleStateRelationRow& row : content.tables.TB_role_state_relation) {
        content.expect(changes.insert(row.state + "_" + row.aim_state).second,
                       "TB_role_state_relation", row.id, "this change of states stands twice");
    }
    for (const RoleStateRow& from : content.tables.TB_role_state) {
        content.expect(!from.action.empty(), "TB_role_state", from.id,
                       "a state has to play a movement");
        // Order counts, and a state is also paired with itself: three states need nine rows.
        for (const RoleStateRow& to : content.tables.TB_role_state) {
            content.expect(changes.contains(from.state + "_" + to.state), "TB_role_state_relation",
                           from.state, "no row says whether " + to.state + " may follow");
        }
    }
}

}  // namespace game
