#pragma once

#include "src/ui/common/lists/RowList.h"
#include "src/ui/stack/UIPanel.h"

namespace game {

class UISociatyAlreadyJoin;

/// The members of the player's guild. A tapped row offers that member's role sheet; in the
/// president's edit mode it opens a pop-up that gives him another rank or sends him away.
class UISociatyOfMine : public UIPanel {
public:
    explicit UISociatyOfMine(UISociatyAlreadyJoin& screen) : mScreen(screen) {}

    bool isEmpty() const { return memberList.empty(); }
    void reqSociatyMemberList();
    /// The server has given the player that rank.
    void beModifyPower(int power);
    /// Closes the pop-up, if it is open.
    void closeTopUI();

protected:
    void onEnter() override;

private:
    struct GuildMemberEntry {
        std::int64_t player_id = 0;
        std::string player_name;
        int player_lv = 0;
        int power = 0;
        std::int64_t guild_con_day = 0;
    };

    GuildMemberEntry* find(std::int64_t id);
    /// A new president makes the former one a plain member.
    void setPowerOf(std::int64_t id, int power);
    void updateListItem();
    void updateDisplayModel();
    void fillRow(engine::Widget& row, const GuildMemberEntry& member);
    void toggleEditing();
    void onRowSelected(std::int64_t id);
    void showMemberMgrView(const GuildMemberEntry& member);

    void onAppointed(const engine::Value& answer);
    void expel(const GuildMemberEntry& member);
    void leave();

    UISociatyAlreadyJoin& mScreen;
    /// By rank, as it was when the list came.
    std::vector<GuildMemberEntry> memberList;
    std::optional<RowList> mRows;
    bool mIsEditing = false;
};

}  // namespace game
