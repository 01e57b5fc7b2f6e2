#pragma once

#include "engine/scene/Node.h"
#include "src/state/guide/GuideParts.h"

namespace game {

class Dusk;
class UINewGuide;

/// The guide's half on screens, which opens the overlay of a step.
///
/// An overlay is there only while what it points at is in front. It waits for a cut-scene, a new
/// button or a pop-up, and steps aside for whatever opens later, so it never holds the player to a
/// hole with nothing under it.
class GuideScreens : public GuideView, public engine::Owner {
public:
    /// Serves the floors below from now on, together with the guide's other parts.
    void init();

    /// The one that is open, seen or not.
    UINewGuide* overlay() const { return newguidelayer.get(); }

    // GuideView
    void showStep(const NewGuideRow& step, std::optional<GuideType> type) override;
    void removeStep() override;
    bool isStepShown() const override;
    void hideButtons(const NewGuideRow& step) override;
    void giveButtonsBack() override;
    void removeLockLayer() override;
    bool isTownInSight() const override;
    void uncoverTown() override;

private:
    void onAllClosed();
    void openWhenInFront(const NewGuideRow& step);
    /// In the next step.
    void tryAgain(const NewGuideRow& step);
    void openGuideLayer(const NewGuideRow& step, std::optional<GuideType> type);
    void onHoleTapped(const NewGuideRow& step);
    void showPointerIn(double seconds);
    void LockForContinue();

    // Children of the scene, which end with it.
    engine::Weak<UINewGuide> newguidelayer;
    engine::Weak<engine::Node> lockScreenLayer;
    /// Of the step before.
    engine::Weak<Dusk> mDusk;
};

}  // namespace game
