/*
 * Moves a panel between its layout position and a point beyond the right edge, with a temporary
 * blocker over the root for as long as each slide lasts.
 */
#include "src/ui/smithy/SlidingDetail.h"

#include "src/base/NodeHelpers.h"

namespace game {

using namespace engine;

namespace {

constexpr double SlideSeconds = 0.3;

void swallowTouches(Widget& root, double seconds) {
    constexpr int BlockerTag = 10001;
    constexpr int BlockerZ = 10000;
    // A slide begun during another replaces its blocker, so that the wait starts over.
    root.removeChildByTag(BlockerTag);
    Widget* const blocker = root.add(make<Panel>(root.contentSize()), BlockerZ);
    blocker->setTag(BlockerTag);
    blocker->setTouchEnabled(true);
    blocker->runAction(act::sequence(act::wait(seconds), act::removeSelf()));
}

}  // namespace

// mInside keeps the layout's position, which has to be read before the first slide moves the
// panel.
SlidingDetail::SlidingDetail(Widget& root, std::string_view name)
    : mRoot(root), mPanel(*partOf(&root, name)), mInside(mPanel.position()) {
    hide();
}

Point SlidingDetail::outside() const {
    constexpr float BeyondTheEdge = 1450;
    return {BeyondTheEdge, mInside.y};
}

void SlidingDetail::slideIn() {
    mPanel.setPosition(outside());
    mPanel.setVisible(true);
    slide(act::easeOut(act::moveTo(SlideSeconds, mInside), 2));
}

void SlidingDetail::slideOut() {
    if (mPanel.isVisible()) slide(act::sequence(act::moveTo(SlideSeconds, outside()), act::hide()));
}

void SlidingDetail::hide() {
    mPanel.stopAllActions();
    mPanel.setVisible(false);
}

void SlidingDetail::slide(ActionPtr move) {
    swallowTouches(mRoot, SlideSeconds);
    // Drops a slide still under way; otherwise the hide at the end of a slideOut would also strike
    // a panel that slideIn has just brought back.
    mPanel.stopAllActions();
    mPanel.runAction(std::move(move));
}

}  // namespace game
