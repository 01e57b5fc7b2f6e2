/*
 * Wraps the making of nodes and conditions in short functions. Those that make a node return it as
 * a shared pointer that fits straight into the next call, so a whole tree can be one nested
 * expression.
 */
#pragma once

#include "src/world/ai/library/BTNodeAlwaysSuccess.h"
#include "src/world/ai/library/BTNodeCallFunc.h"
#include "src/world/ai/library/BTNodeIfDo.h"
#include "src/world/ai/library/BTNodeLoop.h"
#include "src/world/ai/library/BTNodeSelect.h"
#include "src/world/ai/library/BTNodeSequence.h"
#include "src/world/ai/library/BTNodeWeightSelect.h"

/// The words in which a tree is written, so that its code looks like its drawing:
///
///     selector({
///         ifDo(isHungry, eat),
///         onlyWhile(!isNight, byChance({{0.7, stroll}, {0.3, doze}})),
///     })
namespace game::bt {

inline BTNode selector(std::vector<BTNode> children) {
    return std::make_shared<BTNodeSelect>(std::move(children));
}
inline BTNode sequence(std::vector<BTNode> children) {
    return std::make_shared<BTNodeSequence>(std::move(children));
}
inline BTNode byChance(const std::vector<BTNodeWeightSelect::Choice>& choices) {
    return std::make_shared<BTNodeWeightSelect>(choices);
}

/// Gives the node its precondition.
inline BTNode onlyWhile(BTNodeCondition precondition, BTNode node) {
    // Changes the given node and adds no wrapper: a second call replaces the first precondition,
    // and the node is guarded wherever else it stands.
    node->precondition = std::move(precondition);
    return node;
}
inline BTNode ifDo(BTNodeCondition condition, BTNode action) {
    return std::make_shared<BTNodeIfDo>(std::move(condition), std::move(action));
}
inline BTNode alwaysSucceed(BTNode child) {
    return std::make_shared<BTNodeAlwaysSuccess>(std::move(child));
}
inline BTNode loopWhile(BTNodeCondition condition, BTNode child) {
    return std::make_shared<BTNodeLoop>(std::move(condition), std::move(child));
}
// The empty braces make an unset condition, which the loop does not ask, so it goes on until the
// child fails.
inline BTNode loop(BTNode child) {
    return loopWhile({}, std::move(child));
}
// A missing child counts as a success at each tick, so this answers "wait" until the condition
// fails, and then succeeds.
inline BTNode waitWhile(BTNodeCondition condition) {
    return loopWhile(std::move(condition), nullptr);
}
// Its run never ends by itself; a precondition that fails can end it.
inline BTNode waitForEver() {
    return loop(nullptr);
}

inline BTNodeCondition when(std::function<bool()> test) {
    return BTNodeCondition(std::move(test));
}
/// A condition as a leaf.
inline BTNode holds(const BTNodeCondition& condition) {
    // The leaf keeps its own copy of the condition. Being a BTNodeCallFunc, it is not affected by
    // onlyWhile.
    BTNode leaf = std::make_shared<BTNodeCallFunc>([condition] { return condition.condition(); });
    leaf->logInfo = condition.logInfo;
    return leaf;
}
/// A leaf that does something and succeeds.
inline BTNode deed(std::function<void()> work) {
    return std::make_shared<BTNodeCallFunc>([work = std::move(work)] {
        work();
        return true;
    });
}

}  // namespace game::bt
