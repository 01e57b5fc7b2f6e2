#pragma once

#include <optional>

#include "src/base/Follower.h"

namespace game {

struct NewGuideRow;

// What the guide's steps need of the floors above. Both are asked with `follower`.

/// Why a step is shown or ended, when not by a screen or a plain tap.
enum GuideType {
    /// Something has happened in the scene.
    TYPE_GUIDE_SCENE = 1,
    // After these three the next step waits until it is asked for.
    TYPE_GUIDE_SCENE_PAUSE,
    TYPE_GUIDE_SUSPEND,
    TYPE_GUIDE_ULTIMATE
};

/// The steps that teach the ultimate skill. They lie on a fight and take no touch.
enum UltimateGuideStep { UltimateFirstHit = 4000001, UltimateCast, UltimateDone };

/// The overlay of a step, and the screens under it.
class GuideView {
public:
    virtual ~GuideView() = default;
    /// Opens the overlay as soon as nothing is in its way, and tells `onStepShown` then.
    virtual void showStep(const NewGuideRow& step, std::optional<GuideType> type) = 0;
    /// Also the one that still waits for its turn.
    virtual void removeStep() = 0;
    virtual bool isStepShown() const = 0;
    /// Takes the controls off the HUD that the step does not want.
    virtual void hideButtons(const NewGuideRow& step) = 0;
    /// Gives back all that any step has taken.
    virtual void giveButtonsBack() = 0;
    virtual void removeLockLayer() = 0;
    /// The player is in a town and has no screen open.
    virtual bool isTownInSight() const = 0;
    /// In a town, closes the screens that he has opened.
    virtual void uncoverTown() = 0;
};

/// What a step puts on the ground of a fight.
class GuideGround {
public:
    virtual ~GuideGround() = default;
    virtual void startSceneGuide(const NewGuideRow& step) = 0;
    virtual void endSceneGuide() = 0;
};

}  // namespace game
