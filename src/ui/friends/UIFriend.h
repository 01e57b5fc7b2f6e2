#pragma once

#include <optional>

#include "src/state/social/CacheFriend.h"
#include "src/ui/common/lists/RowList.h"
#include "src/ui/common/lists/TabGroup.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// Friends, today's visitors, those who ask to be friends, and the search for a player, on a tab
/// each. The lists are the cache's; a tab reads its own when it is shown and after an answer.
class UIFriend : public UIBase {
public:
    /// Refuses that applicant once the player has said yes. The rows' own buttons do not ask.
    void askBeforeRefusing(const ContactRecord& applicant);

protected:
    void onEnter() override;

private:
    using Id = RowList::Id;
    enum Tab { Friends, Visitors, Applicants, Search };

    void showTab(int tab);
    void showContacts(int tab);
    void onChanged();
    void showBadges() const;

    void initFriends();
    void showFriends();
    void fillFriend(engine::Widget& row, Id id);
    void showMenu(Id id) const;
    void whenChosenInMenu(std::string_view button, std::function<void(const ContactRecord&)> act);

    void initVisitors();
    void showVisitors();

    void initApplicants();
    void showApplicants();

    void initSearch();
    void sendSearchPlayer();
    void showFound(const ContactRecord& player);

    CacheFriend& mContacts = engine::the<CacheFriend>();
    std::optional<TabGroup> mTabs;
    std::optional<RowList> mFriends;
    std::optional<RowList> mVisitors;
    std::optional<RowList> mApplicants;
    engine::Widget* mMenu = nullptr;
};

}  // namespace game
