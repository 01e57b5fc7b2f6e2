#pragma once

#include <deque>
#include <set>
#include <string>
#include <vector>

#include "src/ui/hud/HudPanel.h"
#include "src/ui/hud/menu/MenuBadges.h"
#include "src/ui/hud/menu/QuestTracker.h"

namespace game {

struct MainMenuRow;
class UIChatShow;

/// The town's way to every function of the game: buttons that slide out of the corner into two rows
/// and a column, a bar at the top, and a few that are always there. Every button exists from the
/// start, hidden; those that are unlocked take the places of their group without a gap.
class UIMainMenu : public HudPanel {
public:
    /// Shows or hides an unlocked button of the top bar; the data is {btnName, isShow}.
    static constexpr const char* TopBarEvent = "onActivityIconIsShowChange";

    /// `chat` makes way for the open menu, and lives as long as it.
    explicit UIMainMenu(UIChatShow& chat);

    QuestTracker tracker{*root};
    MenuBadges badges{*this};
    /// True while the buttons are out.
    bool menuControlFlag = false;

    /// Slides the buttons out, or to where they belong now.
    void autoOpenMenu();
    bool isSliding() const;
    /// Celebrates a key that has just been unlocked, then shows its button and tells the guide.
    void openIcon(const std::string& key);
    bool isButtonArriving() const { return !mArriving.empty(); }
    /// None for a key without a button.
    engine::Widget* getIconByName(const std::string& key) const;

protected:
    void onEnter() override;
    void onExit() override;

private:
    /// The `positionNumber` of a row. The last two have no buttons.
    enum Group : int {
        POSHORIZON1 = 1,
        POSHORIZON2,
        POSVERTICAL,
        POSUP,
        MAINGUIDE,
        DAILYCHALLENGE
    };
    struct Slot {
        engine::Widget* button;
        engine::Point place;
    };

    void createButtonList();
    void initButtons();
    void showPlayersSwitch();
    void btnClick(const std::string& key);
    void afterEntering();
    void openForNews();
    bool isHaveBtnChange() const;

    void setMenuTableData();
    std::vector<Slot> slotsOf(Group group) const;
    engine::Point placeOf(Group group, int slot) const;
    void slideOut(Group group);
    void menuBack();
    void setOpen(bool isOpen);
    void activityBtnChange(const NotifyEvent& event);
    void onProgress();
    void playUnlock(bool isNext);
    void onIconOpened(const std::string& key, const std::string& buttonKey);

    UIChatShow& mChat;
    engine::Widget* const menu_btn;
    /// Holds the buttons of all groups, below the toggle.
    engine::Widget* const menu;
    /// The rows of the unlocked keys, by their `sequenceNumber`.
    std::vector<const MainMenuRow*> mUnlocked;
    /// Buttons that have their place, but are not shown yet.
    std::set<std::string> mArriving;
    /// Those that are celebrated, one after the other.
    std::deque<const MainMenuRow*> mUnlocks;
    /// Buttons that have been taken off the top bar.
    std::set<std::string> mWithdrawn;
    /// Until it has been opened, or there is known to be nothing to open it for.
    bool mAwaitsNews = true;
};

}  // namespace game
