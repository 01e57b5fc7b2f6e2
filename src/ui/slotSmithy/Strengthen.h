#pragma once

#include <functional>

#include "src/ui/slotSmithy/SlotPanel.h"

namespace game {

/// The panel that raises the level of a slot; an attempt that fails costs its price and no level.
/// In automatic mode the end of each blow asks for the next, until the last level, a refusal or the
/// player stops it. Meanwhile nothing else takes touches, so the slot stays the same.
class Strengthen : public SlotPanel {
public:
    /// `setScreenTouchable` is told whether the tabs and the back button lead elsewhere.
    explicit Strengthen(std::function<void(bool)> setScreenTouchable)
        : mSetScreenTouchable(std::move(setScreenTouchable)) {}

    void updatePanel() override;

protected:
    void onEnter() override;
    void updateDetailPanel() override;

private:
    enum class State { Idle, Auto, Full };

    void showLevel(int level, bool hasNext);
    void setState(State state);
    void toggleAuto();
    void sendStrengthenEquip();
    void recvStrengthenEquip(const engine::Value& answer);

    const std::function<void(bool)> mSetScreenTouchable;
    State mStrState = State::Idle;
    /// Blows may overlap; only the end of the latest asks for another.
    int mLatestBlow = 0;
};

}  // namespace game
