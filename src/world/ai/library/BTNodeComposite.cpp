/*
 * Keeps an index into the children from tick to tick. A child that waits leaves it in place, so
 * the next tick resumes there; other endings set it back to the first.
 */
#include "src/world/ai/library/BTNodeComposite.h"

#include "engine/base/Errors.h"

namespace game {

BTNodeComposite::BTNodeComposite(std::vector<BTNode> children) : mChildren(std::move(children)) {
    engine::check(!mChildren.empty(), "a composite node needs a child");
}

void BTNodeComposite::stopAction() {
    // Comes before the reset, which forgets which child was under way.
    mChildren[mIndex]->stopAction();
    reset();
}

BTree BTNodeComposite::runChildrenWhile(BTree passing) {
    BTree result = mChildren[mIndex]->doAction();
    while (result == passing && mIndex + 1 < mChildren.size()) {
        result = mChildren[++mIndex]->doAction();
    }
    return conclude(result);
}

BTree BTNodeComposite::runPresentChild() {
    return conclude(mChildren[mIndex]->doAction());
}

BTree BTNodeComposite::conclude(BTree result) {
    if (result != BTree::RES_WAIT) reset();
    return answer(result);
}

void BTNodeComposite::reset() {
    mIndex = 0;
    setRunning(false);
}

}  // namespace game
