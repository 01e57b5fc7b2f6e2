/*
 * Decides how an actor reacts to a hit and turns that into a displacement. A hit goes through
 * choose, which settles type, state and raw move, and then through launch, which adds the rest of
 * the previous flight, applies the limits and stores the result as the new flight. Both share
 * mFlight and mSuperposition, so launch has to follow the choose of the same hit.
 */
#include "src/world/role/reactions/KnockBack.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/base/Errors.h"
#include "engine/base/Random.h"
#include "src/world/role/Actor.h"
#include "src/world/role/reactions/BeHitProtect.h"

using engine::the;

namespace game {

namespace {

constexpr double LongestFlight = 5;
constexpr double LongestJuggle = 2;
/// Blows in quick succession add up. Above this he would be out of sight.
constexpr double HighestFlight = 340;

KnockBack::Reaction reactionTo(const SkillData& blow, BoxAttackType type) {
    const auto beHit =
        blow.read([type](const auto& row) { return StateMgr::getStateAndMoveData(row, type); });
    engine::check(beHit.has_value(), "skillData获取不到对应的受击状态");
    return {type, beHit->state, beHit->move};
}

/// From 91 % to 110 %, so that a crowd does not rise in a row.
double floatHeightFactor() {
    return static_cast<double>(90 + the<engine::Random>().whole(1, 20)) / 100;
}

}  // namespace

std::optional<KnockBack::Reaction> KnockBack::choose(const Entity& attacker, BoxAttackType type) {
    const SkillData& blow = attacker.skillData;
    // With no way running the last flight is over, and neither its type nor its juggling time
    // counts for this hit.
    if (mActor.action(MoveTag) == nullptr) mFlight.reset();
    mSuperposition.reset();

    Reaction reaction = reactionTo(blow, type);
    if (mFlight) {
        if (mFlight->attackType != BOX_ATTTYPE_NORMAL && type == BOX_ATTTYPE_NORMAL) {
            reaction.move = blow.read([](const auto& row) { return row.beHitConversionMove; });
        }
        if (const auto* fix = the<StateMgr>().getSuperposition(mFlight->attackType, type)) {
            mSuperposition = Superposition{fix->isSuperpositionTime, fix->isSuperpositionMove};
            // The type of the flight goes on, and with it the state. Only these two are replaced:
            // the move stays the one picked above for the new blow.
            if (!fix->fixAttackType) {
                reaction.attackType = mFlight->attackType;
                reaction.state = reactionTo(blow, mFlight->attackType).state;
            }
        }
    }

    if (BeHitProtect* protect = mActor.behitProtect()) {
        // Recorded before the question, so this hit counts too: the 21st lift within the window is
        // the one that sets the protection off. A blow that merely keeps a FLOAT flight going is
        // recorded as a lift as well.
        protect->updateRecordAttackType(reaction.attackType);
        if (protect->isTriggerProtect() || isHeldTooLong()) {
            reaction = BeHitProtect::getFixedAttackTypeStateMoveData();
            protect->cleanRecord();
            mSuperposition.reset();
        }
    }

    const StateEvent& states = mActor.stateEventInstance;
    if (states.isTurnToBeHitSuccess(reaction.attackType)) return reaction;
    // If the state cannot be entered, the row's plain NORMAL reaction is tried, with its own move
    // instead of the conversion move.
    if (states.isTurnToBeHitSuccess(BOX_ATTTYPE_NORMAL))
        return reactionTo(blow, BOX_ATTTYPE_NORMAL);
    return std::nullopt;
}

bool KnockBack::isHeldTooLong() const {
    return mFlight && mActor.entityType == ENTITYTYPE::PLAYER &&
           the<engine::Clock>().processClock() - mFlight->juggledSince > LongestJuggle;
}

bool KnockBack::launch(Reaction& reaction, const Entity& attacker) {
    std::optional<MoveData>& move = reaction.move;
    const SkilldataRow* skill = attacker.skillData.skill;
    const bool pulls = reaction.attackType == BOX_ATTTYPE_NORMAL && skill && skill->beHitFollow;
    if (pulls && mActor.isBeHitMove)
        move = GetFollowMoveData(attacker, mActor, *skill->beHitFollow);
    if (!move) return false;

    Displacement& way = move->distance;
    // The height may be missing, as in a pull. It is filled in here because the sums below, and
    // the next hit's look at this flight, dereference it.
    way.z = way.z.value_or(0);
    if (!mActor.isBeHitMove) {
        // Whoever cannot be moved keeps the duration, but covers no distance.
        way = {0, 0, 0};
    } else if (!pulls) {
        addWhatIsLeft(*move, attacker);
        if (reaction.attackType == BOX_ATTTYPE_FLOAT) *way.z *= floatHeightFactor();
        // At a height of 300 at most 40 more are allowed, and from 340 upwards none.
        way.z = std::min(*way.z, std::max(HighestFlight - mActor.getZPoint(), 0.0));
    }
    move->seconds = std::min(move->seconds, LongestFlight);
    // A hit during a flight inherits the start of the juggling, so isHeldTooLong measures the
    // whole series and not the last blow.
    const double since = mFlight ? mFlight->juggledSince : the<engine::Clock>().processClock();
    mFlight = Flight{reaction.attackType, *move, mActor.position(), mActor.getZPoint(), since};
    return true;
}

void KnockBack::addWhatIsLeft(MoveData& move, const Entity& attacker) const {
    const engine::Action* underWay = mActor.action(MoveTag);
    if (!mFlight || !mSuperposition || underWay == nullptr) return;
    Superposition adds = *mSuperposition;
    // A skill may have its own mind about its first hit, which is counted already.
    if (const SkilldataRow* skill = attacker.skillData.skill;
        skill && skill->appendTimeMoveSwitcher &&
        attacker.hitRecordInstance.getAimHitCount(mActor.entityId) <= 1) {
        adds = *skill->appendTimeMoveSwitcher;
    }

    const MoveData& before = mFlight->move;
    const double elapsed = underWay->elapsed();
    // Of a flight of 1 second that was hit after 0.4, the remaining 0.6 are added.
    if (adds.time) move.seconds += before.seconds - elapsed;
    if (!adds.move) return;
    const engine::Point covered = mActor.position() - mFlight->originPos;
    move.distance.x += before.distance.x - std::abs(covered.x);
    move.distance.y += before.distance.y - std::abs(covered.y);
    const double rise = *before.distance.z;
    // The whole path is the rise, the same way down and the starting height. With a rise of 100
    // from a height of 50 the top comes after 100 / 250, or 0.4, of the time. Hit before that at a
    // height of 110, he has risen 60, and the other 40 are added.
    const bool isRising =
        rise > 0 && rise / (2 * rise + mFlight->originZHeight) * before.seconds > elapsed;
    if (isRising) *move.distance.z += rise - std::abs(mActor.getZPoint() - mFlight->originZHeight);
}

// The way is played mirrored by the target's facings, and both point at the attacker.
MoveData KnockBack::GetFollowMoveData(const Entity& attacker, Entity& target,
                                      const FollowPull& pull) {
    target.showChangeInstance.setDirectionByPos(attacker.position());
    if (!(pull.speed > 0)) return {};
    // With the attacker at 500, sign 1 and offset -80 the place is 580. A target at 700 with sign
    // -1 gets x = 120, which is positive because the place lies ahead of him.
    const double place = attacker.x() - attacker.facingSign() * pull.offset.x;
    const double x = (place - target.x()) * target.facingSign();
    const double y = std::abs(attacker.y() - target.y()) + pull.offset.y;
    return {std::hypot(x, y) / pull.speed, {x, y, std::nullopt}};
}

}  // namespace game
