#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace game {

class Actor;
struct MoveData;

/// Plays the reaction to a hit and ends it. A stagger lasts until both its movement and its way
/// have ended, a flight as long as its way, a fall as long as its movement.
class BeHitAction {
public:
    explicit BeHitAction(Actor& actor) : mActor(actor) {}

    /// The actor is in `state` already. All of it stands still for `pause` first.
    void start(std::string_view state, std::optional<MoveData> move,
               std::optional<double> pause = {}, std::int64_t tag = 0);
    /// A movement of a stagger or a flight has ended.
    void beHitSeriesComplete();
    /// Whoever dies in the air falls from there, without going to his knees first.
    void fallDead();

private:
    void comeDown();
    void playFloat(double seconds);
    void endMove();
    void beHitComplete();

    Actor& mActor;
    // What a stagger still waits for.
    bool mIsBeHitByAnimation = false;
    bool mIsBeHitByDuration = false;
};

}  // namespace game
