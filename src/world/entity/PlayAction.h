#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/scene/Actions.h"
#include "src/base/global.h"

namespace game {

class Entity;

/// Turns an entity's actions into movements of its armature, with what stands in for a movement
/// that it lacks, and stops time for it: for a breath at each blow, or as long as the stage says.
class PlayAction {
public:
    struct Played {
        bool isPlayed = false;
        /// For the caller to run on the entity once its state has changed: the slide after a run,
        /// or the end of a death that has nothing to show.
        engine::ActionPtr move;
    };

    static constexpr double DEFAULT_PAUSE = 0.12;

    explicit PlayAction(Entity& entity) : mEntity(entity) {}

    /// Counts a timed freeze down.
    void update(double seconds);

    /// Plays nothing for skills, "behitfall" and "behitrecline". An entity without "fun", "wakeup",
    /// "runstop" or "hitstop" is turned to "stand" in their place, which counts as not played.
    Played play(std::string_view action);
    /// False when the armature has no such movement.
    bool playMovementName(const std::string& movement);
    /// Any of its numbered ones.
    void playBeHit();
    void playBeHitFly() { playMovementName(ROLEACTION_BEHITFLY); }
    void playBeHitUp() { playMovementName(ROLEACTION_BEHITUP); }
    void playBeHitHang() { playMovementName(ROLEACTION_BEHITHANG); }
    void playBeHitDown() { playMovementName(ROLEACTION_BEHITDOWN); }
    void playBeHitFall() { playMovementName(ROLEACTION_BEHITFALL); }
    void playBeHitRecline() { playMovementName(ROLEACTION_BEHITRECLINE); }
    /// After a run more across than up or down, as far as the ground allows; else none.
    engine::ActionPtr runStopSlide() const;
    /// The dash of one who gets up: where the stick points for the hero, anywhere for others.
    void climbUpMove();
    /// Of the entity and of its display.
    void stopAllActions();

    /// Freezes or thaws it with its effects. A timed freeze runs on and thaws it all the same.
    void controlAnimation(bool isPaused);
    bool isPause() const;
    /// The attacker's hit-stop. When it ends, the targets that were held back are hit.
    void pauseWithHit();
    /// The victim's. It replaces a hit-stop, whose targets are spared.
    void pauseWithBeHit(std::optional<double> seconds = {});

private:
    enum class PauseType { Hit, BeHit };
    struct TimedPause {
        PauseType pauseType;
        double resumeTime;
    };

    void pause(PauseType type, double seconds);
    void resume();
    bool playOrStand(const std::string& movement);
    engine::ActionPtr playDie();
    bool playOtherDieArmature();

    Entity& mEntity;
    std::optional<TimedPause> mPause;
};

}  // namespace game
