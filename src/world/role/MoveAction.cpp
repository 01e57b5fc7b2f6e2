/*
 * Turns three kinds of orders into movement of one actor: the stick, followed step by step in
 * update; paths, which become a chain of timed actions; and the moves of skills and blows, whose
 * actions MoveActionMgr builds. mEndPoint and mArrived remember a path so that it can be taken up
 * again. mReported keeps a place told from outside, and update sends the actor there when it finds
 * him standing elsewhere.
 */
#include "src/world/role/MoveAction.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "src/base/GeometryHelpers.h"
#include "src/base/NotifyMgr.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/ground/Ground.h"
#include "src/world/ground/MoveActionMgr.h"
#include "src/world/role/Actor.h"
#include "src/world/role/Minds.h"

using engine::ActionPtr;
using engine::Point;
using engine::the;
using engine::Value;
namespace act = engine::act;

namespace game {

namespace {

/// A run of this length ends in a slide.
constexpr double RunStopDistance = 200;
/// Time for the next walk to begin, so that the actor does not stand between two.
constexpr double PauseBeforeStanding = 0.1;
// Marks a chase, so that a new one replaces the old and leaves other actions running.
constexpr std::int64_t ChaseTag = 100;
/// Whoever stands further aside than this is no obstacle.
constexpr float LaneDepth = 40;

}  // namespace

bool MoveAction::isStunned() const {
    return mActor.attribute.is(Attr::vertigo);
}

bool MoveAction::isMoveValid() const {
    return !isStunned() && !mActor.attribute.is(Attr::durance) &&
           !mActor.attribute.is(Attr::immobility);
}

// The stick never cuts anything short that force could not.
bool MoveAction::mayTurnTo(const char* state) const {
    return the<StateMgr>().isForceStateValid(mActor.state, state);
}

// The stick

void MoveAction::updateMoveOffset(Point direction) {
    mMoveOffset = direction;
    if (!isStunned()) mActor.updateDirection(direction.x);
}

void MoveAction::startMove() {
    if (mActor.stage().hasEctypeResult() || mIsActiveMove) return;
    // What is left of the slide must not go on under the new run.
    if (mActor.state == ROLESTATE_RUNSTOP) mActor.stopAllActions();
    mIsActiveMove = true;
    // Measured afresh, since stopMove judges by this run alone whether it ends in a slide.
    mMoveDistance = mXMoveDistance = mYMoveDistance = 0;
    if (isMoveValid() && mayTurnTo(ROLESTATE_RUN)) mActor.turnTo(ROLESTATE_RUN);
}

void MoveAction::stopMove() {
    if (!mIsActiveMove) return;
    const char* next = mMoveDistance >= RunStopDistance ? ROLESTATE_RUNSTOP : ROLESTATE_STAND;
    if (mayTurnTo(next)) mActor.turnTo(next);
    mIsActiveMove = false;
}

void MoveAction::update(double seconds) {
    if (mReported && *mReported != mActor.position() && mActor.state == ROLESTATE_STAND) {
        goToReported();
    }
    if (!mIsActiveMove || !isMoveValid()) return;
    if (mActor.randomMove) step(seconds);
    if (mActor.state != ROLESTATE_SKILL && mActor.state != ROLESTATE_RUN) {
        mActor.turnTo(ROLESTATE_RUN);
        // The stick may have been turned while he could not.
        if (mActor.state == ROLESTATE_RUN) mActor.updateDirection(mMoveOffset.x);
    }
}

void MoveAction::step(double seconds) {
    const PlaneVector way = getMapPositionAbout(mMoveOffset, seconds * mActor.speed);
    if (!(way.length > 0)) return;
    const Point from = mActor.position();
    const Point ahead = directionOf(way.vector);
    Point to = from + ahead * static_cast<float>(way.length);
    // The ground may shorten the step. Where it gives no point at all he stays, unless he is stuck
    // in a wall, and then he takes the whole step.
    if (const auto reach = mActor.stage().ground().getValidPoint(from, to)) {
        to = reach->point;
    } else if (!isLeavingWall(ahead)) {
        return;
    }
    mActor.setPosition(to);
    // Counts the ground really covered, so pressing against a wall earns no slide.
    mXMoveDistance += std::abs(to.x - from.x);
    mYMoveDistance += std::abs(to.y - from.y);
    mMoveDistance += distanceBetween(from, to);
}

// A barrier may have come up around him, and no single step leads out of it.
bool MoveAction::isLeavingWall(Point ahead) const {
    const Ground& ground = mActor.stage().ground();
    const Point from = mActor.position();
    // He must be on a blocked tile already, and the ground must give a point for a stretch as wide
    // as bigRect. The first condition keeps others from entering walls this way.
    return ground.tiles().isBlockTileWithPoint(from) &&
           ground.getValidPoint(from, from + ahead * ground.tiles().bigRect().width);
}

// Paths

std::optional<double> MoveAction::moveTo(Point point, Callback arrived) {
    if (!isMoveValid() || !mayTurnTo(ROLESTATE_RUN)) return std::nullopt;
    const auto seconds =
        moveToWithWayPoints(mActor.stage().ground().getPaths(mActor.position(), point), arrived);
    // A walk that does not start leaves the earlier goal as it was. The callback was handed on as
    // a copy, so moveToAgain can use it once more.
    if (seconds) {
        mEndPoint = point;
        mArrived = std::move(arrived);
    }
    return seconds;
}

std::optional<double> MoveAction::moveToWithWayPoints(const std::vector<Point>& way,
                                                      Callback arrived) {
    std::vector<ActionPtr> walk = legsOf(way);
    if (walk.empty()) return std::nullopt;
    double seconds = 0;
    for (const ActionPtr& leg : walk) seconds += leg->duration();

    if (arrived) walk.push_back(act::call(std::move(arrived)));
    walk.push_back(act::call([this] {
        the<NotifyMgr>().push(fight::WalkEnds, Value::table({{"entityId", mActor.entityId}}));
    }));
    walk.push_back(act::wait(PauseBeforeStanding));
    walk.push_back(act::call([this] { mActor.turnTo(ROLESTATE_STAND); }));

    if (mActor.state != ROLESTATE_RUN) mActor.turnTo(ROLESTATE_RUN);
    // Also needed where he was running already, to drop the former walk. A walk begun within the
    // pause thereby removes the turn to standing that still waits at the end of the last one.
    mActor.stopAllActions();
    mActor.runAction(act::sequence(std::move(walk)));
    return seconds;
}

void MoveAction::moveToDst(Point point) {
    std::vector<ActionPtr> walk =
        legsOf(mActor.stage().ground().getPaths(mActor.position(), point));
    if (walk.empty()) return;
    mEndPoint = point;
    mActor.stopAction(ChaseTag);
    mActor.runAction(act::sequence(std::move(walk)), ChaseTag);
}

// None for one who has no speed.
std::vector<ActionPtr> MoveAction::legsOf(const std::vector<Point>& way) const {
    std::vector<ActionPtr> legs;
    if (!(mActor.speed > 0)) return legs;
    Point from = mActor.position();
    for (const Point to : way) {
        // The length is measured on the ground, not on the screen: at speed 200 a leg of 100
        // across takes 0.5 seconds, while 100 up the screen counts as 200 and takes 1 second.
        const double length = lengthOf(getFacePositionAbout(to - from).vector);
        legs.push_back(act::moveTo(length / mActor.speed, to));
        from = to;
    }
    return legs;
}

void MoveAction::moveToAgain() {
    if (mEndPoint) moveTo(*mEndPoint, mArrived);
}

void MoveAction::moveToReported(Point point) {
    // Noted even if he cannot go now; update tries again when he stands.
    mReported = point;
    if (point != mActor.position()) goToReported();
}

Point MoveAction::reportedPlace() const {
    return mReported.value_or(mActor.position());
}

void MoveAction::goToReported() {
    if (const auto* minds = follower<Minds>(); minds && minds->isFighting(mActor)) return;
    if (!isMoveValid() || !mayTurnTo(ROLESTATE_RUN)) return;
    // Where no way leads he is as near as he can come. Blows still drive him from there.
    const auto stay = [this] { mReported = mActor.position(); };
    // Taking his own place for the reported one, on arrival and where no walk starts, keeps update
    // from asking for a path again in the next frame.
    if (!moveTo(*mReported, stay)) stay();
}

void MoveAction::reset() {
    mEndPoint.reset();
    mArrived = nullptr;
}

// The ways of skills and blows

MoveData MoveAction::endBeforeEnemies(MoveData move) const {
    const SkilldataRow* skill = mActor.skillData.skill;
    // Forward is negative x here, so moves backwards or on the spot are left whole.
    if (skill == nullptr || skill->stopsBefore <= 0 || move.distance.x >= 0) return move;
    const double depth = mActor.isReverseYDirection() ? -move.distance.y : move.distance.y;
    double share = 1;
    for (const Entity* enemy : getEnemysByEntity(mActor)) {
        if (enemy->entityType == ENTITYTYPE::FLYPROP) continue;
        const double ahead = (mActor.x() - enemy->x()) * mActor.facingSign();
        const double aside = enemy->y() - mActor.y();
        // With a depth of 60 the lane reaches from -40 to 100, with -60 from -100 to 40.
        const bool isInTheWay = ahead > 0 && aside > std::min(depth, 0.0) - LaneDepth &&
                                aside < std::max(depth, 0.0) + LaneDepth;
        if (!isInTheWay || !mActor.isBeHitValid(*enemy)) continue;
        // For a move of -300 with an enemy 200 ahead and stopsBefore at 50, the share is 150 / 300
        // = 0.5. An enemy at 30 gives 0, and he stays put. The smallest share wins.
        share = std::min(share, std::max(ahead - skill->stopsBefore, 0.0) / -move.distance.x);
    }
    // Time shrinks with the distance, which keeps speed and slant the same.
    move.seconds *= share;
    move.distance.x *= share;
    move.distance.y *= share;
    return move;
}

ActionPtr MoveAction::runMoveAction(const std::optional<MoveData>& move, Cause cause,
                                    Callback done) {
    // Without a move, done is not called either.
    if (!move) return nullptr;
    Stage& stage = mActor.stage();
    const Mover mover{mActor.position(), mActor.getZPoint(), mActor.isReverseDirection(),
                      mActor.isReverseYDirection()};
    MoveActions actions = MoveActionMgr::getMoveActions(
        cause == Cause::Own ? endBeforeEnemies(*move) : *move, mover, stage.ground(),
        cause == Cause::BeHit ? std::optional(stage.view()) : std::nullopt);
    if (done) {
        // Shadow, name and drawing order arrive before whatever follows.
        actions.ground.push_back(act::call([this] {
            if (mActor.isOnStage()) mActor.update(0);
        }));
        actions.ground.push_back(act::call(std::move(done)));
    }
    // Height is played on the display and the way on the actor, side by side, so done does not
    // wait for a landing.
    if (!actions.height.empty()) {
        mActor.display().runAction(act::sequence(std::move(actions.height)));
    }
    if (actions.ground.empty()) return nullptr;
    ActionPtr way = act::sequence(std::move(actions.ground));
    mActor.runAction(way);
    return way;
}

}  // namespace game
