/*
 * Starts the animation, the displacement and the pause that follow a hit, and tells the actor's
 * state events when the reaction is over. The state picks the animation; the end of the way comes
 * back through endMove, the end of a movement through beHitSeriesComplete. In a stagger two flags
 * hold completion back until both have arrived.
 */
#include "src/world/role/reactions/BeHitAction.h"

#include <algorithm>

#include "src/world/entity/FrameEvents.h"
#include "src/world/role/Actor.h"

namespace act = engine::act;

namespace game {

namespace {

/// Of a float's time; the rest is the fall.
constexpr double RiseShare = 2.0 / 7;
// Of a way of 0.7 seconds, 0.2 go to the rise, 0.2 to the hang and the last 0.3 to the fall.
constexpr double HangShare = 2.0 / 7;
constexpr double DropSeconds = 0.3;

}  // namespace

void BeHitAction::start(std::string_view state, std::optional<MoveData> move,
                        std::optional<double> pause, std::int64_t tag) {
    PlayAction& play = mActor.playActionInstance;
    mIsBeHitByAnimation = StateMgr::isBeHitState(state);
    // Without a way there is only the animation to wait for.
    mIsBeHitByDuration = mIsBeHitByAnimation && move;

    if (mIsBeHitByAnimation) {
        play.playBeHit();
    } else if (StateMgr::isBeHitFellState(state)) {
        play.playBeHitDown();
    } else if (StateMgr::isBeHitFlyState(state)) {
        play.playBeHitFly();
    } else if (StateMgr::isBeHitFloatState(state)) {
        playFloat(move ? move->seconds : 0);
    } else {
        // A fall goes the way that its own frames start.
        move.reset();
        comeDown();
        if (state == ROLESTATE_BEHITFALL) {
            play.playBeHitFall();
        } else {
            play.playBeHitRecline();
        }
    }

    const engine::ActionPtr way = mActor.moveActionInstance.runMoveAction(
        move, MoveAction::Cause::BeHit, [this] { endMove(); });
    if (way) way->setTag(tag);
    play.pauseWithBeHit(pause);
}

// Whoever is felled out of the air would otherwise lie, and walk on, up there.
void BeHitAction::comeDown() {
    if (mActor.getZPoint() == 0) return;
    mActor.display().runAction(act::easeIn(act::moveTo(DropSeconds, {0, 0}), 2));
}

void BeHitAction::fallDead() {
    if (mActor.getZPoint() <= 0) return;
    mActor.stopDisplay();
    comeDown();
    engine::Armature* const body = mActor.armature();
    if (body == nullptr || body->currentMovement() != ROLEACTION_DIE) return;
    const engine::ArmatureData& figure = body->data();
    const auto& events = figure.movements[figure.movementIndex(ROLEACTION_DIE)].events;
    const auto fall =
        std::ranges::find(events, FRAMEEVENT_FALL, &engine::ArmatureData::Event::text);
    // Without a fall event the death movement simply plays on.
    if (fall == events.end()) return;
    // The jump passes over the events listed before the fall, so they are handed to the actor
    // here. With events at frames 3 and 8 and the fall at 12, those two are delivered and the
    // movement goes on from 12.
    for (auto skipped = events.begin(); skipped != fall; ++skipped) {
        mActor.frameEvent({.bone = "", .text = skipped->text, .frame = skipped->frame});
    }
    body->jumpToFrame(fall->frame);
}

void BeHitAction::playFloat(double seconds) {
    PlayAction& play = mActor.playActionInstance;
    mActor.runAction(act::sequence(
        act::wait(seconds * RiseShare), act::call([&play] { play.playBeHitHang(); }),
        act::wait(seconds * HangShare), act::call([&play] { play.playBeHitDown(); })));
    play.playBeHitUp();
}

// Goes by the state that the actor is in now, not by the one that start was given. A flight
// completes at once; in a state that is neither stagger nor flight nothing happens.
void BeHitAction::endMove() {
    if (StateMgr::isBeHitState(mActor.state)) {
        mIsBeHitByDuration = false;
        beHitComplete();
    } else if (StateMgr::isBeHitSeriesState(mActor.state)) {
        mActor.stateEventInstance.complete();
    }
}

void BeHitAction::beHitSeriesComplete() {
    if (!StateMgr::isBeHitState(mActor.state)) return;
    mIsBeHitByAnimation = false;
    beHitComplete();
}

void BeHitAction::beHitComplete() {
    // Whichever end comes first is turned away here, and the second one completes the state.
    if (mIsBeHitByAnimation || mIsBeHitByDuration) return;
    mActor.isHitBack.reset();
    mActor.stateEventInstance.complete();
}

}  // namespace game
