/*
 * Chooses the movement that shows an entity's action and handles what goes with it: fallbacks, the
 * slide after a run, the dash on getting up, death and short freezes. play is the entry for
 * actions and may hand back a move for the caller to run. A timed freeze is held in mPause,
 * counted down by update and ended by resume, which lets held-back hits go on.
 */
#include "src/world/entity/PlayAction.h"

#include <algorithm>
#include <array>

#include "engine/base/Random.h"
#include "src/base/GeometryHelpers.h"
#include "src/world/entity/Entity.h"
#include "src/world/entity/FightHud.h"
#include "src/world/ground/MoveActionMgr.h"
#include "src/world/resources/Figures.h"

using engine::ActionPtr;
using engine::Armature;
using engine::MovementEvent;
using engine::Point;
using engine::the;

namespace game {

namespace {

constexpr double RunStopSeconds = 0.33;
constexpr float RunStopDistance = 60;
constexpr double ClimbUpSeconds = 0.2;
constexpr float ClimbUpDistance = 300;

/// The actions that are just the movement of their name.
constexpr std::array<std::string_view, 11> PlainActions = {
    ROLEACTION_STAND,     ROLEACTION_BOUNCE,   ROLEACTION_LAY,     ROLEACTION_CLIMBUP,
    ROLEACTION_RUN,       ROLEACTION_BEHITFLY, ROLEACTION_BEHITUP, ROLEACTION_BEHITHANG,
    ROLEACTION_BEHITDOWN, ROLESTATE_SHOW,      ROLESTATE_MOUNT};

Point climbUpDirection(const Entity& entity) {
    if (entity.isCurrent) {
        // Without the display the result is a zero point, which climbUpMove takes as no dash.
        const auto* hud = follower<FightHud>();
        return hud ? hud->getFormatMoveOffset() : Point();
    }
    constexpr std::array<Point, 8> directions = {
        {{0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}, {-1, -1}, {-1, 0}, {-1, 1}}};
    // The bounds are the first and last index of the table and must change with its size.
    return directions[static_cast<std::size_t>(the<engine::Random>().whole(0, 7))];
}

/// As far as the ground allows; none when that is nowhere.
ActionPtr straightMove(const Entity& entity, double seconds, Point offset) {
    auto steps = MoveActionMgr::getLinearMoveActions(seconds, offset, entity.position(),
                                                     entity.stage().ground());
    return steps.empty() ? nullptr : engine::act::sequence(std::move(steps));
}

}  // namespace

// Movements

PlayAction::Played PlayAction::play(std::string_view action) {
    const std::string movement(action);
    if (std::ranges::find(PlainActions, action) != PlainActions.end()) {
        // The result is dropped, so these actions count as played even when the armature lacks the
        // movement.
        playMovementName(movement);
    } else if (action == ROLEACTION_BEHIT) {
        playBeHit();
    } else if (action == ROLESTATE_VICTORY) {
        stopAllActions();
        playMovementName(movement);
    } else if (action == ROLEACTION_DIE) {
        return {true, playDie()};
    } else if (action == ROLEACTION_FUN) {
        return {playOrStand(mEntity.fun), nullptr};
    } else if (action == ROLEACTION_WAKEUP || action == ROLEACTION_HITSTOP) {
        return {playOrStand(movement), nullptr};
    } else if (action == ROLEACTION_RUNSTOP) {
        // The slide is made only if the movement was played; after the fallback to stand there is
        // none.
        return playOrStand(movement) ? Played{true, runStopSlide()} : Played();
    } else {
        return {};
    }
    return {true, nullptr};
}

bool PlayAction::playMovementName(const std::string& movement) {
    if (!mEntity.isExistAction(movement)) return false;
    mEntity.armature()->play(movement);
    return true;
}

bool PlayAction::playOrStand(const std::string& movement) {
    if (playMovementName(movement)) return true;
    mEntity.turnTo(ROLESTATE_STAND);
    return false;
}

void PlayAction::playBeHit() {
    // The upper bound is kept at 1 or more, so a beHitCount of 0 still asks for the movement
    // numbered 1.
    const auto number = the<engine::Random>().whole(1, std::max(mEntity.beHitCount, 1));
    playMovementName(ROLEACTION_BEHIT + std::to_string(number));
}

ActionPtr PlayAction::runStopSlide() const {
    if (!mEntity.hasRunAcross()) return nullptr;
    return straightMove(mEntity, RunStopSeconds, {-RunStopDistance * mEntity.facingSign(), 0});
}

void PlayAction::climbUpMove() {
    // The state is checked again here because the dash belongs only to getting up, and one who is
    // stunned or rooted must stay in place.
    if (mEntity.state != ROLESTATE_CLIMBUP || mEntity.attribute.is(Attr::vertigo) ||
        mEntity.attribute.is(Attr::immobility)) {
        return;
    }
    const Point direction = directionOf(climbUpDirection(mEntity));
    if (direction == Point()) return;
    const Point offset = getMapPositionAbout(direction * ClimbUpDistance).vector;
    // When the ground leaves no way to go there is no action, and the entity keeps its facing too.
    if (const ActionPtr move = straightMove(mEntity, ClimbUpSeconds, offset)) {
        // A dash straight up or down has no side to turn to, so the facing stays.
        if (offset.x != 0) mEntity.setDirection(offset.x);
        mEntity.runAction(move);
    }
}

void PlayAction::stopAllActions() {
    mEntity.stopDisplay();
    mEntity.stopAllActions();
}

// Death

ActionPtr PlayAction::playDie() {
    // There are two ways to die: with the entity's own movement, or with its display hidden and
    // another armature in its place. A null action means that the caller has nothing to run.
    if (mEntity.isPlayDieAction) {
        if (!mEntity.isExistAction(ROLEACTION_DIE)) return nullptr;
        // The skill armature may be what is showing at the moment of death, so the display is
        // brought back for the movement to be seen.
        if (mEntity.skillArmature) mEntity.skillArmature->setVisible(false);
        mEntity.display().setVisible(true);
        playMovementName(ROLEACTION_DIE);
        return nullptr;
    }
    mEntity.display().setVisible(false);
    if (playOtherDieArmature()) return nullptr;
    // Nothing to wait for. Told right here, the end would count for the state that it leaves.
    return engine::act::call([&entity = mEntity] { entity.animationCompleteEvent({}); });
}

bool PlayAction::playOtherDieArmature() {
    if (!mEntity.dieEffect) return false;
    const auto& effect = *mEntity.dieEffect;
    // Failing here returns false, and playDie then ends the death with an action instead of
    // waiting for an armature.
    const auto dying = createArmature(effect.armature);
    if (!dying) return false;
    mEntity.otherDieArmature = dying.get();
    mEntity.mArmatureRes = effect.armature;
    mEntity.mAction = effect.action;
    // Only the width takes the sign of the facing, which mirrors the armature without turning it
    // upside down.
    dying->setScaleX(static_cast<float>(effect.scale) * mEntity.facingSign());
    dying->setScaleY(static_cast<float>(effect.scale));
    dying->setPosition(mEntity.display().position());
    mEntity.addChild(dying, mEntity.display().zOrder());
    dying->play(dying->hasMovement(effect.action) ? effect.action : "");
    // The handler refers to the entity, so it is tied to the entity's life by whileAlive. It
    // passes the end of the movement on as if the entity's own armature had finished.
    dying->setMovementHandler(engine::whileAlive(
        &mEntity, [&entity = mEntity](Armature&, MovementEvent event, const std::string&) {
            entity.otherDieArmature.reset();
            if (event == MovementEvent::Complete) entity.animationCompleteEvent({});
            if (event == MovementEvent::LoopComplete) entity.animationLoopCompleteEvent({});
        }));
    return true;
}

// Stopping time

void PlayAction::controlAnimation(bool isPaused) {
    mEntity.setFrozen(isPaused);
    if (isPaused) {
        // The current action count goes along to tell pauseEffects which action the freeze falls
        // in.
        mEntity.pauseEffects(mEntity.hitRecordInstance.actionCount());
    } else {
        mEntity.resumeEffects();
    }
}

bool PlayAction::isPause() const {
    return mEntity.isFrozen();
}

void PlayAction::pauseWithHit() {
    pause(PauseType::Hit, mEntity.hitPause.value_or(DEFAULT_PAUSE));
}

void PlayAction::pauseWithBeHit(std::optional<double> seconds) {
    pause(PauseType::BeHit, seconds.value_or(DEFAULT_PAUSE));
}

void PlayAction::pause(PauseType type, double seconds) {
    controlAnimation(true);
    // There is one slot, so a new pause overwrites the kind and the time of the one before; times
    // are not added up.
    mPause = {type, seconds};
}

void PlayAction::update(double seconds) {
    // With the default 0.12 and steps of 0.05 the rest is 0.07, 0.02 and then -0.03, so the third
    // step thaws the entity.
    if (mPause && (mPause->resumeTime -= seconds) <= 0) resume();
}

void PlayAction::resume() {
    // The kind is copied out first because the reset empties mPause. Clearing it before the hits
    // are dealt also means that a pause begun by them is not wiped out.
    const PauseType type = mPause->pauseType;
    mPause.reset();
    controlAnimation(false);
    // The hits come after the thaw, and only when the attacker's own pause has run out.
    if (type == PauseType::Hit) mEntity.skillValidInstance.skillToEnemys();
}

}  // namespace game
