#pragma once

#include "src/world/ai/library/BTNodeComposite.h"

namespace game {

/// Draws one of its children for each run, and answers as that one does. What the weights leave of
/// 1 is the chance that it does nothing and succeeds.
class BTNodeWeightSelect : public BTNodeComposite {
public:
    struct Choice {
        double weight;
        BTNode node;
    };

    /// The weights may add up to 1 at most, give or take their rounding.
    explicit BTNodeWeightSelect(const std::vector<Choice>& choices);

protected:
    BTree run() override;

private:
    /// For each child, its weight and those of all before it.
    std::vector<double> mBounds;
};

}  // namespace game
