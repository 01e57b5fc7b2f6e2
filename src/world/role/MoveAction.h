#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/scene/Actions.h"

namespace game {

class Actor;
struct MoveData;

/// Moves an actor over the ground: where the stick points, along a path to a place, or by the way
/// that a skill or a blow prescribes. Depth is drawn at half scale, so going up or down the screen
/// takes twice as long as going across.
class MoveAction {
public:
    using Callback = std::function<void()>;
    /// A blow never carries its victim out of the picture.
    enum class Cause { Own, BeHit };

    explicit MoveAction(Actor& actor) : mActor(actor) {}

    // The stick
    /// Turns the actor that way, the stunned as soon as they can.
    void updateMoveOffset(engine::Point direction);
    /// It runs from now on whenever it can; not once the copy is over.
    void startMove();
    /// A long run ends in a slide.
    void stopMove();
    void update(double seconds);
    bool isActiveMove() const { return mIsActiveMove; }
    bool hasRunAcross() const { return mXMoveDistance > mYMoveDistance; }

    // Paths
    /// Runs there, calls `arrived`, pushes `fight::WalkEnds` and stands; any change of state ends
    /// the walk. Gives the seconds that it will take, or nothing when it does not start.
    std::optional<double> moveTo(engine::Point point, Callback arrived = {});
    std::optional<double> moveToWithWayPoints(const std::vector<engine::Point>& way,
                                              Callback arrived = {});
    /// Goes there without a change of state, so it can chase while it strikes.
    void moveToDst(engine::Point point);
    /// Goes on with the present walk at the present speed.
    void moveToAgain();
    /// Goes there at once or, if anything keeps it or stops it on the way, as soon as it stands; and
    /// again whenever it stands elsewhere, unless its own mind has it fight.
    void moveToReported(engine::Point point);
    /// Where that was, or where it stands when nobody has said so.
    engine::Point reportedPlace() const;
    /// Forgets where it was going.
    void reset();

    /// Plays the move, and calls `done` when its way over the ground is behind it. Gives the action
    /// for that way, if there is one.
    engine::ActionPtr runMoveAction(const std::optional<MoveData>& move, Cause cause = Cause::Own,
                                    Callback done = {});

    /// Neither stunned, bound nor rooted.
    bool isMoveValid() const;

private:
    bool isStunned() const;
    bool mayTurnTo(const char* state) const;
    void step(double seconds);
    bool isLeavingWall(engine::Point ahead) const;
    void goToReported();
    /// Whoever ran through his enemy would strike the air behind him.
    MoveData endBeforeEnemies(MoveData move) const;
    std::vector<engine::ActionPtr> legsOf(const std::vector<engine::Point>& way) const;

    Actor& mActor;

    bool mIsActiveMove = false;
    engine::Point mMoveOffset;
    double mMoveDistance = 0;
    double mXMoveDistance = 0;
    double mYMoveDistance = 0;

    std::optional<engine::Point> mEndPoint;
    Callback mArrived;
    /// Where another player is by his own client's account.
    std::optional<engine::Point> mReported;
};

}  // namespace game
