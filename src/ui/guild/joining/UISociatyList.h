#pragma once

#include <map>

#include "src/ui/common/lists/RowList.h"
#include "src/ui/stack/UIPanel.h"

namespace game {

/// The guilds of the server, a hundred at a time, or in their place the one that was searched for.
/// The selected row offers to apply.
class UISociatyList : public UIPanel {
public:
    /// `guildCount`: how many the server has in all, which may be told only later.
    explicit UISociatyList(const int& guildCount) : mGuildCount(guildCount) {}

    /// Asks for the first guilds while it has none.
    void fetchFirst();
    bool isSearching() const { return mIsSearching; }
    /// Shows the search result or the full list.
    void setSearching(bool isSearching);
    /// The same search in a box of its own. No control leads there.
    void showSearchPopup();

protected:
    void onEnter() override;

private:
    struct GuildListEntry {
        std::string guild_name;
        int guild_lv = 0;
        int guild_num_n = 0;
        int guild_num = 0;
        std::string president_name;
        bool hasApplied = false;

        /// Why the player can't apply; none when he can.
        std::optional<std::string> hindrance() const;
    };

    void setUpList(std::optional<RowList>& rows, const char* name);
    void fillRow(const RowList& rows, engine::Widget& row, RowList::Id id);
    /// Takes note of the guilds that an answer names, and gives their ids.
    std::vector<RowList::Id> takeGuilds(const engine::Value& answer);

    void reqSociatyList();
    void reqSearchSociaty(const std::string& name);
    /// Whoever is admitted hears of it one day.
    void reqApplySociaty(RowList::Id id);

    const int& mGuildCount;
    /// What either list shows.
    std::map<RowList::Id, GuildListEntry> mGuilds;
    /// Of the full list, in the order in which they came.
    std::vector<RowList::Id> mLoaded;
    std::optional<RowList> mAll;
    std::optional<RowList> mFound;
    bool mIsSearching = false;
};

}  // namespace game
