/*
 * Switches between five views that are made on first use and then hidden rather than removed.
 * showView swaps them and has the new one ask for its data, save the activities. Beside that,
 * notices from DTGuild refresh what depends on the player's rank, or lead out of the screen when
 * he has no guild left. The members' tab is chosen before those notices are registered, because
 * their handlers use its view without a test.
 */
#include "src/ui/guild/home/UISociatyAlreadyJoin.h"

#include "src/rules/growth/GuildRules.h"
#include "src/state/role/DTRole.h"
#include "src/state/social/DTGuild.h"
#include "src/ui/guild/home/UISociatyAcitiy.h"
#include "src/ui/guild/home/UISociatyApplyList.h"
#include "src/ui/guild/home/UISociatyDev.h"
#include "src/ui/guild/home/UISociatyOfMine.h"
#include "src/ui/guild/home/UISociatyStore.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

void UISociatyAlreadyJoin::onEnter() {
    UIBase::onEnter();
    whenTapped("BtnBack", [this] { close(); });
    widget("backdrop")->setTouchListener(onTap([this] { closeUI(); }));
    const std::vector<TabGroup::Tab> tabs = {
        {"tabMembers"}, {"tabDevelopment"}, {"tabStore"}, {"tabApplications"}, {"tabActivities"}};
    mTabs.emplace(root, tabs, [this](int tab) { showView(tab); });
    // Reads a button of mTabs, so the tabs must have been made by now.
    updateShowByPower();
    mTabs->choose(MembersTab);
    the<NotifyMgr>().reg(DTGuild::RANKED, callback<&UISociatyAlreadyJoin::onRanked>(this));
    the<NotifyMgr>().reg(DTGuild::TOLD, callback<&UISociatyAlreadyJoin::onTold>(this));
}

void UISociatyAlreadyJoin::onTold() {
    // Without a guild there are no members to ask for; the screen goes without a message, unlike
    // in showExpulsion.
    if (the<DTRole>().guildID == 0) return leave();
    updateShowByPower();
    uiSociatyOfMine->reqSociatyMemberList();
}

void UISociatyAlreadyJoin::closeUI() {
    if (uiSociatyOfMine) uiSociatyOfMine->closeTopUI();
}

template <class View, class... Known>
void UISociatyAlreadyJoin::showOnly(Weak<View>& view, Known&... known) {
    // Hidden first and shown last, so choosing the same tab again leaves its view visible.
    if (mShown) mShown->setVisible(false);
    if (!view) view = widget("viewHolder")->add(make<View>(known...));
    mShown = view.get();
    if (mShown) mShown->setVisible(true);
}

void UISociatyAlreadyJoin::showView(int tab) {
    // The pop-up belongs to the members' view and would otherwise outlast the change of tab.
    closeUI();
    switch (tab) {
        case MembersTab:
            showOnly(uiSociatyOfMine, *this);
            return uiSociatyOfMine->reqSociatyMemberList();
        case DevelopmentTab: showOnly(uiSociatyDev, *this); return uiSociatyDev->fetchData();
        case StoreTab: showOnly(uiSociatyStore); return uiSociatyStore->fetchGoods();
        case ApplicationsTab:
            showOnly(uiSociatyApplyList, *this);
            return uiSociatyApplyList->reqApplyList();
        default: return showOnly(uiSociatyActity);
    }
}

int UISociatyAlreadyJoin::power() const {
    return the<DTRole>().mGuildPower;
}

void UISociatyAlreadyJoin::updateShowByPower() {
    mTabs->button(ApplicationsTab).setVisible(power() != PlainMember);
    // A view not made yet needs nothing: showView has it fetch when it is first shown.
    if (uiSociatyDev) uiSociatyDev->fetchData();
}

void UISociatyAlreadyJoin::onRanked() {
    if (power() == NoGuild) return showExpulsion();
    updateShowByPower();
    // An empty list has no rows that a new rank could alter.
    if (!uiSociatyOfMine->isEmpty()) uiSociatyOfMine->beModifyPower(power());
}

void UISociatyAlreadyJoin::showExpulsion() {
    // Given for both outcomes, so the screen is left however the dialog ends.
    const auto leave = callback<&UISociatyAlreadyJoin::leave>(this);
    the<UIMgr>().openConfirm("", {.textContent = "你被会长踢出了公会", .isCancelEnabled = false},
                             leave, leave);
}

void UISociatyAlreadyJoin::leave() {
    auto& screens = the<UIMgr>();
    // Closes from the top down to this screen. If it is no longer the one found, the loop stops,
    // so that screens below it are not closed in its place.
    while (screens.get<UISociatyAlreadyJoin>() == this && screens.getTopUI() != this)
        screens.close();
    close();
}

void UISociatyAlreadyJoin::onMemberAdmitted() {
    if (uiSociatyOfMine) uiSociatyOfMine->reqSociatyMemberList();
}

}  // namespace game
