/*
 * Turns finger events into calls of the handlers that nodes have registered. A finger starts in
 * `began`, which asks the handlers from the top down and notes who claims it; `moved` tells the
 * claimants, and lifting and cancelling both lead to `finish`. Beside that, the code remembers the
 * last tap, its place and what lay there, and compares this with what lies there when another
 * finger comes down or is lifted. Deadlines are step numbers of the Director. Handlers may change
 * the scene or cancel the finger while they are called, so the order of the bookkeeping around
 * those calls matters.
 */
#include "engine/input/Touches.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/Errors.h"
#include "engine/scene/Director.h"

namespace engine {
namespace {

// The mouse and real fingers have numbers from 0 on.
constexpr int TapFinger = -1;

// Below 0, as drawn, above 0.
int rank(const TouchHandler& handler) {
    // Gives -1, 0 or 1: a priority of -5 becomes 0 - 1 = -1, one of 7 becomes 1 - 0 = 1.
    return (handler.priority > 0) - (handler.priority < 0);
}

// Runs the handler on a copy of its function, which it may replace.
bool tell(TouchHandler& handler, const Touch& touch) {
    // Stays false when the function gets to no answer, so that a handler that fails claims
    // nothing.
    bool answer = false;
    the<ErrorTrap>().run("touch",
                         [&answer, &touch, onTouch = handler.onTouch] { answer = onTouch(touch); });
    return answer;
}

// A deadline as a step number. With steps of 1/60 second, 0.45 seconds would end 27 steps from
// now; 0 seconds gives the present step, which `isBeside` counts as over.
std::int64_t stepIn(double seconds) {
    return the<Director>().stepCount() + std::lround(seconds / Director::StepSeconds);
}

bool isBeside(Point place, Point tapped, std::int64_t untilStep) {
    constexpr float Reach = 30;
    const Point away = place - tapped;
    return the<Director>().stepCount() < untilStep && std::hypot(away.x, away.y) < Reach;
}

}  // namespace

bool TouchHandler::hasNode() const {
    // The count was taken in `add`, so a node that is used again after its clean-up does not bring
    // its old handlers back.
    return !ended && mNode && mNode->cleanups() == mCleanups;
}

bool TouchHandler::isShown() const {
    return hasNode() && mNode->isRunning() && mNode->isShown();
}

std::shared_ptr<TouchHandler> Touches::add(Node* node, std::function<bool(const Touch&)> onTouch,
                                           int priority, bool swallows) {
    check(node != nullptr, "a touch handler needs a node");
    auto handler = std::make_shared<TouchHandler>();
    handler->onTouch = std::move(onTouch);
    handler->priority = priority;
    handler->swallows = swallows;
    handler->mNode = node;
    handler->mCleanups = node->cleanups();
    mHandlers.add(handler);
    return handler;
}

void Touches::remove(const std::shared_ptr<TouchHandler>& handler) {
    if (handler) handler->ended = true;
}

std::vector<std::shared_ptr<TouchHandler>> Touches::inOrder(bool withDisabled) {
    std::vector<std::shared_ptr<TouchHandler>> all;
    // Handlers whose node has gone or was cleaned up end here for good, since `hasNode` stays
    // false once `ended` is set.
    mHandlers.walk([](TouchHandler& handler) { handler.ended = !handler.hasNode(); });
    for (const auto& handler : mHandlers.all()) {
        if (withDisabled ? handler->isShown() : handler->hears()) all.push_back(handler);
    }
    // Priorities 5, 0, -1 and -3 are asked as -3, -1, 0, 5. Among those at 0 the nodes are
    // compared the other way round, so that the one drawn last comes first.
    std::stable_sort(all.begin(), all.end(), [](const auto& one, const auto& other) {
        if (rank(*one) != rank(*other)) return rank(*one) < rank(*other);
        if (rank(*one) != 0) return one->priority < other->priority;
        return other->mNode->isDrawnBefore(*one->mNode.get());
    });
    return all;
}

std::shared_ptr<Touches::Finger> Touches::find(int number) const {
    const auto found = std::find_if(mFingers.begin(), mFingers.end(),
                                    [number](const auto& one) { return one->number == number; });
    return found != mFingers.end() ? *found : nullptr;
}

bool Touches::Target::operator==(const Target& other) const {
    // Also when both have ended.
    const bool isSameNode = !node.owner_before(other.node) && !other.node.owner_before(node);
    // Two nodes with the same face are one target; without a face only the same node is. A node
    // whose face has changed is another target.
    return face == other.face && (isSameNode || !face.empty());
}

Touches::Target Touches::targetAt(Point place) {
    for (const auto& handler : inOrder(true)) {
        if (!handler->swallows || !handler->mNode->isHit(place)) continue;
        Target target{handler->mNode->life(), handler->mNode->face(), handler->enabled};
        // The rows of a list look alike, and their tags tell them apart.
        for (const Node* node = handler->mNode.get(); node != nullptr; node = node->parent()) {
            // With tag 3 on a row and 7 on its list, the face "x" becomes "x 3 7".
            if (node->tag() != 0) target.face += " " + std::to_string(node->tag());
        }
        // A button that waits for its answer is still the one that he taps.
        if (target.isOn || target == mTapped) return target;
    }
    return {};
}

void Touches::missSecondTap(double seconds) {
    mMissedPlace = mLastPlace;
    // A longer wait that is already running is not cut short, not even by 0 seconds.
    mMissedUntilStep = std::max(mMissedUntilStep, stepIn(seconds));
}

void Touches::missSecondTapUnlessInRow() {
    missSecondTap(mTapsOn ? 0 : DoubleTapSeconds);
}

void Touches::remindOfTap() {
    mTappedUntilStep = stepIn(LateTapSeconds);
}

bool Touches::missesTap(Point place) {
    return isBeside(place, mMissedPlace, mMissedUntilStep) || hasChangedSinceTap(place);
}

bool Touches::hasChangedSinceTap(Point place) {
    if (!isBeside(place, mTappedPlace, mTappedUntilStep)) return false;
    if (hearsEachTap && hearsEachTap()) return false;
    const Target target = targetAt(place);
    return target != mTapped || (mTapped.isOn && !target.isOn);
}

void Touches::began(int number, Point place) {
    cancelled(number);
    const ErrorTrap::Hold hold;
    const auto finger =
        std::make_shared<Finger>(Finger{number, place, place, {}, {}, the<Director>().stepCount()});
    mFingers.push_back(finger);
    // Both comparisons are with the finger before this one, so they have to come before its place
    // and deadlines are overwritten.
    mIsInRow = isBeside(place, mLastPlace, mRowUntilStep);
    mRowUntilStep = stepIn(RowSeconds);
    mTapsOn = isBeside(place, mLastPlace, mTapsOnUntilStep);
    mTapsOnUntilStep = stepIn(TapsOnSeconds);
    mLastPlace = place;
    // The finger stays listed without owners or target: lifting it makes no tap, but `moved` may
    // still offer it.
    if (missesTap(place)) return;
    finger->target = targetAt(place);
    const Touch touch{number, TouchPhase::Began, place, place};
    for (const auto& handler : inOrder()) {
        // Those asked before may have changed everything.
        if (!handler->hears()) continue;
        if (handler->mBusy) {
            if (handler->swallows && handler->mNode->isHit(place)) break;
            continue;
        }
        if (!claims(handler, *finger, touch)) continue;
        if (handler->swallows) break;
    }
}

bool Touches::claims(const std::shared_ptr<TouchHandler>& handler, Finger& finger,
                     const Touch& touch) {
    if (!tell(*handler, touch)) return false;
    handler->mBusy = true;
    finger.owners.push_back(handler);
    return true;
}

void Touches::offerAgain(Finger& finger) {
    // A second tap may stir, too.
    if (missesTap(finger.place)) return;
    const Touch touch{finger.number, TouchPhase::Began, finger.place, finger.start};
    for (const auto& handler : inOrder()) {
        if (!handler->hears()) continue;
        if (rank(*handler) <= 0) {
            if (handler->swallows && handler->mNode->isHit(finger.place)) return;
        } else if (!handler->mBusy && claims(handler, finger, touch)) {
            return;
        }
    }
}

void Touches::moved(int number, Point place) {
    const auto finger = find(number);
    if (!finger || finger->place == place) return;
    finger->place = place;
    const auto isThere = [](const auto& owner) { return owner->hasNode(); };
    // True also for an empty list, that is, for a finger that nobody has claimed.
    if (std::none_of(finger->owners.begin(), finger->owners.end(), isThere)) {
        return offerAgain(*finger);
    }
    const Touch touch{number, TouchPhase::Moved, place, finger->start};
    // By number: a handler may cancel the finger, which empties the list.
    for (std::size_t i = 0; i < finger->owners.size(); ++i) {
        const auto handler = finger->owners[i];
        if (!handler->hears()) continue;
        tell(*handler, touch);
        if (handler->swallows) break;
    }
}

void Touches::finish(int number, Point place, TouchPhase phase) {
    const auto finger = find(number);
    if (!finger) return;
    const ErrorTrap::Hold hold;
    // The finger is forgotten and its handlers are free before they are told, so one that cancels
    // it again finds nothing, and one that starts another touch can claim it.
    std::erase(mFingers, finger);
    const auto owners = std::exchange(finger->owners, {});
    for (const auto& handler : owners) handler->mBusy = false;
    // What the first tap has asked for may come while the second one is down.
    if (phase == TouchPhase::Ended && hasChangedSinceTap(place)) phase = TouchPhase::Cancelled;
    Touch touch{number, phase, place, finger->start};
    mLastPlace = place;
    const Point way = place - finger->start;
    // A thumb may rest on the stick meanwhile, and lift between the taps of another.
    const bool hasRested = finger->sinceStep < mTappedSinceStep;
    // Noted before the handlers are told, so that `remindOfTap` called from one of them prolongs
    // this tap and not the one before.
    if (phase == TouchPhase::Ended && finger->target && !hasRested &&
        std::hypot(way.x, way.y) <= TapReach) {
        mTapped = *finger->target;
        mTappedPlace = place;
        mTappedUntilStep = stepIn(DoubleTapSeconds);
        mTappedSinceStep = finger->sinceStep;
    }
    for (const auto& handler : owners) {
        if (!handler->hasNode() || !handler->mNode->isRunning()) continue;
        Touch own = touch;
        if (!handler->hears()) own.phase = TouchPhase::Cancelled;
        tell(*handler, own);
        if (handler->swallows) touch.phase = TouchPhase::Cancelled;
    }
    // The next finger is then measured from the last tap and not from the resting thumb.
    if (hasRested) mLastPlace = mTappedPlace;
}

void Touches::ended(int number, Point place) {
    finish(number, place, TouchPhase::Ended);
}

void Touches::cancelled(int number) {
    if (const auto finger = find(number)) finish(number, finger->place, TouchPhase::Cancelled);
}

void Touches::wheel(Point place, float notches) {
    const ErrorTrap::Hold hold;
    for (const auto& handler : inOrder()) {
        // `onWheel` is asked wherever the pointer is, so it has to look at the place itself.
        const bool isTaken = handler->onWheel ? handler->onWheel(place, notches)
                                              : handler->swallows && handler->mNode->isHit(place);
        if (isTaken) return;
    }
}

void Touches::tap(Point place) {
    began(TapFinger, place);
    ended(TapFinger, place);
}

}  // namespace engine
