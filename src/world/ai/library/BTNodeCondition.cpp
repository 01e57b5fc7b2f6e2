/*
 * Builds larger questions out of smaller ones. The combining functions capture copies of their
 * parts, so the result may outlive them.
 */
#include "src/world/ai/library/BTNodeCondition.h"

#include <algorithm>

#include "engine/base/Errors.h"

namespace game {

bool BTNodeCondition::condition() const {
    // Combining does not look for unset parts, so one shows up here, when its turn comes to be
    // asked.
    engine::check(isSet(), "BTNodeCondition:condition, 请重写我");
    return mTest();
}

BTNodeCondition BTNodeConditionAnd(std::vector<BTNodeCondition> conditions) {
    return BTNodeCondition([all = std::move(conditions)] {
        return std::ranges::all_of(all, &BTNodeCondition::condition);
    });
}

BTNodeCondition BTNodeConditionOr(std::vector<BTNodeCondition> conditions) {
    return BTNodeCondition([all = std::move(conditions)] {
        return std::ranges::any_of(all, &BTNodeCondition::condition);
    });
}

BTNodeCondition BTNodeConditionNot(const BTNodeCondition& origin) {
    BTNodeCondition opposite([origin] { return !origin.condition(); });
    // A nameless origin stays nameless, since a name is what turns on the debug output.
    if (!origin.logInfo.empty()) opposite.logInfo = origin.logInfo + " not ";
    return opposite;
}

}  // namespace game
