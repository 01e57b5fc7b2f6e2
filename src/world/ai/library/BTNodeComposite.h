#pragma once

#include <vector>

#include "src/world/ai/library/BTNodeBase.h"

namespace game {

/// A node that runs its children one at a time and remembers which of them it waits for.
class BTNodeComposite : public BTNodeBase {
public:
    /// There must be at least one.
    explicit BTNodeComposite(std::vector<BTNode> children);

    bool isActionCanBeStop() override { return mChildren[mIndex]->isActionCanBeStop(); }
    void stopAction() override;

protected:
    void onRefused() override { reset(); }
    /// Ticks the children from the present one on, as long as they answer `passing`. Gives the
    /// answer of the last that was ticked.
    BTree runChildrenWhile(BTree passing);
    BTree runPresentChild();
    void moveTo(std::size_t child) { mIndex = child; }

private:
    /// Anything but "wait" ends the run.
    BTree conclude(BTree result);
    void reset();

    std::vector<BTNode> mChildren;
    std::size_t mIndex = 0;
};

}  // namespace game
