/*
 * Lists guilds to join, page by page or by name, and sends applications. Two row lists share one
 * store: takeGuilds writes each guild into mGuilds by id, and mAll and mFound hold just ids that
 * fillRow looks up there. setSearching switches between the two. A change to an entry in mGuilds
 * therefore shows in both lists once they are refreshed.
 */
#include "src/ui/guild/joining/UISociatyList.h"

#include <algorithm>

#include "src/base/NumberHelpers.h"
#include "src/rules/growth/GuildRules.h"
#include "src/state/role/DTRole.h"
#include "src/state/social/ChatText.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/guild/GuildWords.h"
#include "src/ui/guild/joining/UISociatyPopupSearch.h"
#include "src/ui/stack/Taps.h"

namespace game {

using namespace engine;

namespace {

constexpr int GuildsAPage = 100;
/// No more are offered after a page as short as this.
constexpr int ShortPage = 10;
/// The row that asks for the next page.
constexpr RowList::Id MoreGuilds = -1;

}  // namespace

// Gives the first reason why he can't apply, or nothing if he can. A guild with 30 of 30 members
// is full, but one he has applied to says so first.
std::optional<std::string> UISociatyList::GuildListEntry::hindrance() const {
    if (the<DTRole>().mLevel < GuildJoiningLevel) return "等级不够";
    if (hasApplied) return "已申请";
    if (guild_num_n == guild_num) return "已满员";
    return std::nullopt;
}

void UISociatyList::onEnter() {
    UIPanel::onEnter();
    if (the<DTRole>().mLevel < GuildJoiningLevel) {
        showGuildTip(std::to_string(GuildJoiningLevel) + "级过后才可以加入公会");
    }
    setUpList(mAll, "LVSociaty");
    setUpList(mFound, "LVSearch");
    setSearching(false);
    auto* const nameBox = widget<EditBox>("editName");
    nameBox->setMeasure(countInChinese);
    whenTapped("BtnSociatySearch", [this, nameBox] {
        if (nameBox->text().empty()) return showGuildTip("请输入公会名称");
        if (nameBox->isTooLong()) return showGuildTip("公会名称不可超过7个字");
        reqSearchSociaty(nameBox->text());
    });
}

// The callbacks refer to the optional itself, so rows has to be a member such as mAll or mFound
// and not a local. A selection redraws the whole list because it changes the colour of the other
// rows too.
void UISociatyList::setUpList(std::optional<RowList>& rows, const char* name) {
    rows.emplace(*widget<ListView>(name), *widget("rowGuild"),
                 [this, &rows](Widget& row, RowList::Id id, int) { fillRow(*rows, row, id); });
    rows->whenSelected([&rows](RowList::Id) { rows->refresh(); });
}

void UISociatyList::setSearching(bool isSearching) {
    mIsSearching = isSearching;
    offer(*widget("LVSociaty"), !isSearching);
    offer(*widget("LVSearch"), isSearching);
}

void UISociatyList::showSearchPopup() {
    add(make<UISociatyPopupSearch>([this](const std::string& name) { reqSearchSociaty(name); }),
        100);
}

void UISociatyList::fillRow(const RowList& rows, Widget& row, RowList::Id id) {
    Widget* const more = partOf(&row, "btnReqMore");
    offer(*more, id == MoreGuilds);
    partOf(&row, "guild")->setVisible(id != MoreGuilds);
    if (id == MoreGuilds) {
        // The row itself takes no touch, so it can't be selected as if it were a guild; its button
        // does the asking.
        row.setTouchEnabled(false);
        addCallBackToGUIButton(more, [this](Widget&) { reqSociatyList(); });
        return;
    }
    const GuildListEntry& guild = mGuilds.at(id);
    const bool isSelected = rows.selected() == id;
    // With nothing selected all rows are white; once one is, it stays white and the others turn
    // beige.
    const Color color = rows.selected() && !isSelected ? GuildBeige : colors::White;
    setText(&row, "textName", guild.guild_name, color);
    setText(&row, "textLevel", guild.guild_lv, color);
    setText(&row, "textMembers", fractionText(guild.guild_num_n, guild.guild_num), color);
    setText(&row, "textPresident", guild.president_name, color);

    // The selected row shows the button in place of the tip if nothing hinders him; otherwise the
    // tip gives the reason.
    const bool offersToApply = isSelected && !guild.hindrance();
    setText(&row, "textTips", guild.hindrance().value_or("可申请"))->setVisible(!offersToApply);
    offer(*partOf(&row, "apply"), offersToApply);
    whenTappedIn(&row, "apply", [this, id] { reqApplySociaty(id); });
}

std::vector<RowList::Id> UISociatyList::takeGuilds(const Value& answer) {
    std::vector<RowList::Id> ids;
    for (const auto& [key, guild] : answer["p"]["guild"].entries()) {
        // Keys of 0 or less are no guild ids, and letting -1 through would clash with MoreGuilds.
        if (key.whole() <= 0) continue;
        ids.push_back(key.whole());
        // A guild that comes again overwrites its entry, so both lists show the latest state.
        mGuilds[ids.back()] = {.guild_name = nameIn(guild["guild_name"]),
                               .guild_lv = whole(guild["guild_lv"]),
                               .guild_num_n = whole(guild["guild_num_n"]),
                               .guild_num = whole(guild["guild_num"]),
                               .president_name = nameIn(guild["president_name"]),
                               .hasApplied = whole(guild["common"]) == 1};
    }
    return ids;
}

void UISociatyList::fetchFirst() {
    // Asks just once: neither when guilds are loaded nor while the first request is under way.
    if (mLoaded.empty() && !isAsking(protocolno::GUILD_SHOW_GUILD_LIST)) reqSociatyList();
}

void UISociatyList::reqSociatyList() {
    // Places count from 1 and both ends are included: with nothing loaded 1 to 100 are asked for,
    // with 100 loaded 101 to 200.
    const auto first = std::ssize(mLoaded) + 1;
    const Value page = Value::table({{"begin", first}, {"tail", first + GuildsAPage - 1}});
    fetch(protocolno::GUILD_SHOW_GUILD_LIST, page, [this](const Value& answer) {
        if (!isAnsweredWith(answer, msgno::GUILD_SHOW_SUCCESS, "获取公会列表失败")) return;
        std::ranges::copy(takeGuilds(answer), std::back_inserter(mLoaded));
        // A copy, so that the extra row doesn't get into mLoaded, whose size gives the start of
        // the next page.
        std::vector<RowList::Id> rows = mLoaded;
        if (std::ssize(rows) < mGuildCount && rows.size() > ShortPage) rows.push_back(MoreGuilds);
        mAll->show(rows);
        widget("labNoGuilds")->setVisible(rows.empty());
    });
}

void UISociatyList::reqSearchSociaty(const std::string& name) {
    const Value wanted = Value::table({{"guild_name", name}});
    ask(protocolno::GUILD_SHOW_FORM_ID, wanted, [this](const Value& answer) {
        if (isUnanswered(answer)) return;
        const bool isGood = whole(answer["r"]) == msgno::GUILD_GET_GUILD_FROM_ID_SUCCESS;
        const auto found = isGood ? takeGuilds(answer) : std::vector<RowList::Id>();
        // A refusal and an empty result end alike, and the list he was looking at stays.
        if (found.empty()) return showGuildTip("该公会不存在");
        mFound->select({});
        // Just the first hit is shown, with the former selection dropped.
        mFound->show({found.front()});
        widget("labNoGuilds")->setVisible(false);
        setSearching(true);
    });
}

void UISociatyList::reqApplySociaty(RowList::Id id) {
    if (!send(protocolno::GUILD_APPLY_GUILD, Value::table({{"guild_id", id}}))) return;
    // Marked as soon as the request is sent, without waiting for an answer, so the button goes and
    // he can't apply twice. Both lists are redrawn, as the guild may stand in each.
    mGuilds.at(id).hasApplied = true;
    mAll->refresh();
    mFound->refresh();
}

}  // namespace game
