#pragma once

#include "src/world/ai/library/BTNodeComposite.h"

namespace game {

/// Runs its children in order until one fails.
class BTNodeSequence : public BTNodeComposite {
public:
    using BTNodeComposite::BTNodeComposite;

protected:
    BTree run() override {
        if (!isRunning()) trace();
        return runChildrenWhile(BTree::RES_SUCCESS);
    }
    void onRefused() override {
        trace("被中断");
        BTNodeComposite::onRefused();
    }
};

}  // namespace game
