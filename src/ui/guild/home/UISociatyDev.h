#pragma once

#include "src/rules/growth/GuildRules.h"
#include "src/ui/common/lists/RowList.h"
#include "src/ui/stack/UIPanel.h"

namespace game {

class UISociatyAlreadyJoin;

/// How the guild is doing, its announcement, and what members can give it. The server says what a
/// gift has added, as others give too.
class UISociatyDev : public UIPanel {
public:
    explicit UISociatyDev(UISociatyAlreadyJoin& screen)
        : UIPanel("res/ui/UISociatyDevelop.json"), mScreen(screen) {}

    void fetchData();

protected:
    void onEnter() override;
    void onExit() override;

private:
    void updateData(const engine::Value& guild);
    /// Shows the next level where that much experience suffices for it.
    void updateSociatyExp(int level, std::int64_t exp);

    /// While it is edited, the announcement stands in a box of its own.
    void setEditing(bool isEditing);
    void publish();
    void showAnnouncement(const std::string& text);

    void updateDonateItemList();
    void fillItem(engine::Widget& cell, int itemId);
    void donateMoney(const Donation& gift);
    void donateItem(int itemId);

    UISociatyAlreadyJoin& mScreen;
    std::optional<RowList> mItems;
    bool mIsEditing = false;
};

}  // namespace game
