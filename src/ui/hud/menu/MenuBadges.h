#pragma once

#include <string>

#include "engine/base/Callback.h"

namespace engine {
class Widget;
}

namespace game {

struct NotifyEvent;
class UIMainMenu;

/// The marks on the menu's buttons that say something waits behind them. Each check makes one mark
/// agree with its cache, however often it is run; a button that does not exist has none.
class MenuBadges : public engine::Owner {
public:
    explicit MenuBadges(const UIMainMenu& menu) : mMenu(menu) {}

    /// Runs every check, and follows what each depends on from now on.
    void start();

    /// The mail button blinks from `mailDataUpdate` until `stopMailBlink`.
    void mailDataUpdate();
    void stopMailBlink();

private:
    /// A bouncing arrow while a skill can be raised.
    void checkSkillUpdateFlag();
    /// The number of quests to accept; the button blinks while one beside the story is done.
    void checkTaskFlag();
    /// A warning while somebody has visited or asked.
    void checkFriendFlag();
    void checkSignFlag();
    void checkMail();
    void checkActivityFlag();
    void onCardTurns(const NotifyEvent& turnsLeft);
    /// The glow around a button of the top bar.
    void setUpMenuFlag(const std::string& key, bool isOn);

    const UIMainMenu& mMenu;
};

}  // namespace game
