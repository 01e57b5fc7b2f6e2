#pragma once

#include "engine/input/Touches.h"
#include "src/base/global.h"
#include "src/ui/hud/HudPanel.h"
#include "src/ui/hud/controls/ControllerButton.h"
#include "src/ui/hud/controls/ControllerStick.h"

namespace game {

struct NotifyEvent;

/// What the player holds in his hands: the stick, taps on people and, in fights, the buttons, the
/// switch for auto-fight and the way out. It hears only the touches that no screen and no button
/// has taken, one at a time.
class UIController : public HudPanel {
public:
    explicit UIController(SceneType type);

    /// Whether fingers count. Switched on, it also ends the wait for a world boss.
    void setActivity(bool isOn);
    bool isActive() const { return mIsActive && !mIsStartHeld; }
    /// Keys count while the hero fights by himself, but not where he is not the player's to steer.
    bool takesKeys() const;

    /// Applies the switch of `UIMainMgr` to the hero and the buttons. `rebind` when he may be a new
    /// figure, which has no mind yet.
    void autoFight(bool rebind = false);

    /// In a fight, all that the guide may have taken away.
    void offerAll();

    /// Shows what he can do, and leads him where the stick points already.
    void takeHero();

    ControllerStick stick;
    /// None in a town.
    ControllerButton* button = nullptr;
    engine::Widget* const backBtn;
    engine::Widget* const autoFightBtn;
    engine::Widget* const cAutoFightBtn;

protected:
    void onEnter() override;

private:
    void addFightControls();
    /// From now on. One that has lost its hold of the stick, but still lies there, has it again as
    /// it moves.
    void hearFingers();
    /// Where the stick or a key that is held points.
    void leadOn();
    bool onTouch(const engine::Touch& touch);
    /// Whether a finger that came down on a person or beside the picture has slid on.
    bool meansStick(const engine::Touch& touch) const;
    void takeInput(bool isOn);
    void switchAutoFight(bool isOn);
    void showAutoFight(bool isOn);
    void showSkills() { button->showSkills(); }
    void updateAutoFight(const NotifyEvent& event);
    void offerWayOut();
    void askToLeave();

    std::shared_ptr<engine::TouchHandler> mTouches;
    const SceneType sceneType;
    bool mIsActive = true;
    /// Until a world boss may be fought. Whoever arrives meanwhile cannot end it.
    bool mIsStartHeld = false;
    bool mHasAutoFightAi = false;
};

}  // namespace game
