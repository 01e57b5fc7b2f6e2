#pragma once

#include <optional>

#include "src/ui/stack/UIBase.h"

namespace game {

/// Sound, music, the marquee and how crowded the town is; the ways to the login and to the help
/// desk. A switch acts and is stored when it is touched. The number of players does so on the way
/// back, so that nobody comes and goes while the knob is dragged.
class UISetting : public UIBase {
protected:
    void onEnter() override;

private:
    /// The check box of that name shows `setting` and sets it; `then` is what else that takes.
    void wireSwitch(const char* name, bool& setting, void (*then)(bool isOn) = nullptr);
    void wireSlider();
    void updatePlayerShow() const;

    /// None until the knob has moved.
    std::optional<int> curPlayerNum;
};

}  // namespace game
