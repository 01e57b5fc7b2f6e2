#pragma once

#include "src/world/ai/library/BTNodeComposite.h"

namespace game {

/// Tries its children in order until one does not fail. While one waits, those before it are not
/// tried again.
class BTNodeSelect : public BTNodeComposite {
public:
    using BTNodeComposite::BTNodeComposite;

protected:
    BTree run() override {
        if (!isRunning()) trace("完成");
        return runChildrenWhile(BTree::RES_FAIL);
    }
};

}  // namespace game
