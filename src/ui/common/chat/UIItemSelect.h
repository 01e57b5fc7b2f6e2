#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "src/ui/stack/UIBase.h"

namespace game {

/// The open chat screen, "UIChat".
class WhisperScreen {
public:
    virtual ~WhisperScreen() = default;
    /// Turns to the private channel, with that name filled in.
    virtual void whisperTo(const std::string& name) = 0;

    /// In the open chat, or in one that opens for it.
    static void open(const std::string& name);
};

/// The small menu below another player's name. There is one at a time. Touches beside it go to the
/// screen below, whose task it is to close it.
class UIItemSelect : public UIBase {
public:
    struct Player {
        /// Without it there is nobody to look at.
        std::optional<std::int64_t> id;
        std::string name;
    };

    /// Opens the menu below that place of the scene, or moves the open one there.
    static void showSelectView(const Player& player, engine::Point place);
    static void closeSelectView();
    /// From now on every touch on that screen closes the menu, whichever widget takes it.
    static void closeAtTouchOn(UIBase& screen);

    UIItemSelect(Player player, engine::Point place) : mPlayer(std::move(player)), mPlace(place) {}

protected:
    void onEnter() override;
    bool onTouch(const engine::Touch&) override { return false; }

private:
    void updateView();

    Player mPlayer;
    engine::Point mPlace;
};

}  // namespace game
