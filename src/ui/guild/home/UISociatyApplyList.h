#pragma once

#include <map>

#include "src/ui/common/lists/RowList.h"
#include "src/ui/stack/UIPanel.h"

namespace game {

class UISociatyAlreadyJoin;

/// Those who want to join the player's guild. The selected one can be looked at and admitted; all
/// can be turned away at once.
class UISociatyApplyList : public UIPanel {
public:
    explicit UISociatyApplyList(UISociatyAlreadyJoin& screen) : mScreen(screen) {}

    /// Without having been asked to, it only looks whether somebody has come.
    void reqApplyList(bool isAsked = true);

protected:
    void onEnter() override;

private:
    struct GuildApplyEntry {
        std::string player_name;
        int player_lv = 0;
        int profession = 0;
    };

    void updateListItem(const std::vector<RowList::Id>& waiting);
    void fillRow(engine::Widget& row, RowList::Id id);
    void reqAgreeApply(RowList::Id id);
    void reqClearApplyList();

    UISociatyAlreadyJoin& mScreen;
    /// By their ids. The rows say who still waits, and in which order.
    std::map<RowList::Id, GuildApplyEntry> mApplicants;
    std::optional<RowList> mRows;
};

}  // namespace game
