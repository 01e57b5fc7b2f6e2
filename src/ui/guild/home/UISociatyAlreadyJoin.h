#pragma once

#include "src/ui/common/lists/TabGroup.h"
#include "src/ui/stack/UIBase.h"

namespace game {

class UISociatyAcitiy;
class UISociatyApplyList;
class UISociatyDev;
class UISociatyOfMine;
class UISociatyStore;

/// The guild screen of a member: a frame of five tabs. Each view is made when it is first shown.
/// What others may have changed is asked anew whenever it is shown; what one view does that another
/// shows, such as admitting somebody, passes through here.
class UISociatyAlreadyJoin : public UIBase {
public:
    /// The player's rank.
    int power() const;
    /// The applications are not for plain members, and the announcement is the president's.
    void updateShowByPower();

    void onMemberAdmitted();

protected:
    void onEnter() override;

private:
    enum Tab { MembersTab, DevelopmentTab, StoreTab, ApplicationsTab, ActivitiesTab };

    void onRanked();
    void onTold();
    /// The pop-up of the members' view.
    void closeUI();
    void showView(int tab);
    /// Makes it if need be, of what it is to know.
    template <class View, class... Known>
    void showOnly(engine::Weak<View>& view, Known&... known);
    void showExpulsion();
    /// Closes what was opened from here too: it is of no use to a stranger.
    void leave();

    std::optional<TabGroup> mTabs;
    engine::Weak<UISociatyOfMine> uiSociatyOfMine;
    engine::Weak<UISociatyDev> uiSociatyDev;
    engine::Weak<UISociatyStore> uiSociatyStore;
    engine::Weak<UISociatyApplyList> uiSociatyApplyList;
    engine::Weak<UISociatyAcitiy> uiSociatyActity;
    engine::Weak<UIPanel> mShown;
};

}  // namespace game
