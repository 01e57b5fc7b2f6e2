#pragma once

#include "src/rules/growth/GuildRules.h"
#include "src/ui/common/UIPanel.h"
#include "src/ui/common/lists/RowList.h"

namespace game {

class UISociatyAlreadyJoin;

/// How the guild is doing, its announcement, and what members can give it. The record is fetched
/// once; what the player's own gifts add is worked out here.
class UISociatyDev : public UIPanel {
public:
    explicit UISociatyDev(UISociatyAlreadyJoin& screen)
        : UIPanel("res/ui/UISociatyDevelop.json"), mScreen(screen) {}

    void fetchData();
    /// The player's contribution is that much now.
    void updateSociatyCon(std::int64_t contribution);

protected:
    void onEnter() override;
    void onExit() override;

private:
    void updateData(const engine::Value& guild);
    /// Rises by one level at most.
    void updateSociatyExp(std::int64_t added);

    /// While it is edited, the announcement stands in a box of its own.
    void setEditing(bool isEditing);
    void publish();
    void showAnnouncement(const std::string& text);

    void updateDonateItemList(const NotifyEvent& event = {});
    void fillItem(engine::Widget& cell, int itemId);
    void donateMoney(const Donation& gift);
    void donateItem(int itemId);
    void onDonated(const Donation& gift);

    UISociatyAlreadyJoin& mScreen;
    std::optional<RowList> mItems;
    bool mIsEditing = false;
    int mLevel = 1;
    std::int64_t mExp = 0;
    std::int64_t mBank = 0;
    std::int64_t mContribution = 0;
};

}  // namespace game
