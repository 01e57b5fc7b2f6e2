/*
 * Turns the weights into running sums and looks up a random number in them, once a run.
 */
#include "src/world/ai/library/BTNodeWeightSelect.h"

#include <algorithm>

#include "engine/base/Errors.h"
#include "engine/base/Random.h"

namespace game {

namespace {

constexpr double RoundingOfWeights = 1e-6;

std::vector<BTNode> nodesOf(const std::vector<BTNodeWeightSelect::Choice>& choices) {
    std::vector<BTNode> nodes;
    for (const auto& choice : choices) nodes.push_back(choice.node);
    return nodes;
}

}  // namespace

BTNodeWeightSelect::BTNodeWeightSelect(const std::vector<Choice>& choices)
    : BTNodeComposite(nodesOf(choices)) {
    double sum = 0;
    // A negative weight counts as 0. Its bound equals the one before, so its child is never drawn.
    for (const Choice& choice : choices) mBounds.push_back(sum += std::max(choice.weight, 0.0));
    engine::check(sum <= 1 + RoundingOfWeights, "权重节点所有子孙的权重和必须<=1");
}

BTree BTNodeWeightSelect::run() {
    if (!isRunning()) {
        trace();
        const auto drawn = std::ranges::upper_bound(mBounds, engine::the<engine::Random>().real());
        // With bounds 0.5 and 0.8, a draw of 0.6 picks child 1, while 0.9 lies past the end and
        // picks none.
        if (drawn == mBounds.end()) return BTree::RES_SUCCESS;
        moveTo(static_cast<std::size_t>(drawn - mBounds.begin()));
    }
    return runPresentChild();
}

}  // namespace game
