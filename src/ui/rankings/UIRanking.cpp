/*
 * Shows the ranking lists under three tabs, drawn from what RankLists holds. Entering sets up
 * tabs, rows and pager, then listens for lists and asks for all of them. A list that has come may
 * choose its tab; the tab copies the list into curRankInfo, and from there the rows and the
 * player's own rank are drawn. Turning a page runs the same drawing, so curRankInfo has to be set
 * before the pager is moved.
 */
#include "src/ui/rankings/UIRanking.h"

#include <algorithm>
#include <numeric>

#include "src/base/NumberHelpers.h"
#include "src/state/role/DTRole.h"

namespace game {

using namespace engine;

namespace {

constexpr std::size_t MostRanksShown = 50;
constexpr int RanksOfAPage = 6;

void fillRank(Widget& row, const RankEntry& entry, int place) {
    showRank(*partOf<Picture>(&row, "imgGold"), *partOf<Text>(&row, "lbRankNo"), place);
    setText(&row, "lbName", entry.player_name);
    setText(&row, "lbLevel", entry.player_lv);
    setText(&row, "lbFight", entry.fight);
    Picture* const head =
        setPicture(&row, "imgRole", DTRole::getProfessionHeadByProfession(entry.profession));
    head->setTag(entry.player_id);
    head->setTouchEnabled(true);
    // The id is captured by itself because `entry` lies in curRankInfo, which the next list
    // replaces.
    addCallBackToGUIButton(head,
                           [id = entry.player_id](Widget&) { the<DTRole>().sendGetOtherRole(id); });
}

}  // namespace

// The numbers 1 to 3 are the tabs 0 to 2 plus one, so the fallback to 1 gives a type that has a
// tab.
UIRanking::UIRanking(const Value& type)
    : rankType(static_cast<RankType>(wholeIn(type, 1, 3).value_or(1))) {}

void UIRanking::onEnter() {
    UIBase::onEnter();
    whenTapped("btnExit", [this] { close(); });
    mTabs.emplace(root, std::vector<TabGroup::Tab>{{"btnLevel"}, {"btnFight"}, {"btnAthletics"}},
                  [this](int tab) { showRankInfo(static_cast<RankType>(tab + 1)); });
    mRows.emplace(*widget<ListView>("listView_rank"), *widget("Panel_rankItem"),
                  [this](Widget& row, RowList::Id place, int index) {
                      fillRank(row, curRankInfo.list.at(index), static_cast<int>(place));
                  });
    mRows->whenSelected([](RowList::Id) {}, "bg_select");
    mPager.emplace(
        Pager::Controls{widget("btnLeft"), widget("btnRight"), widget<Text>("lbPageNum")},
        [this](int) { updateRankInfo(); });
    // Listening comes before asking, so that no list can be told unheard.
    the<NotifyMgr>().reg(RankLists::TOLD, callback<&UIRanking::onRankList>(this));
    the<RankLists>().requestAll();
}

/// At first the list that was asked for brings its tab; that of power waits for a tap. The player
/// may have gone on to another tab by then, whose own list is still to come.
void UIRanking::onRankList(const NotifyEvent& told) {
    const auto type = static_cast<RankType>(whole(told.data));
    const int tab = static_cast<int>(type) - 1;
    const bool isAskedFor = type == rankType && type != RankType::Fight;
    // Until a tab is chosen, current() is below 0. With type 3 asked for, the notice for 3 opens
    // tab 2, while those for 1 and 2 change nothing.
    if (mTabs->current() < 0 ? isAskedFor : mTabs->current() == tab) mTabs->choose(tab);
}

void UIRanking::showRankInfo(RankType type) {
    curRankInfo = the<RankLists>().rankInfo(type);
    updateRankInfo();
    mPager->setCount(curRankInfo.list.size(), RanksOfAPage);
    mPager->turnTo(0);
}

void UIRanking::updateRankInfo() {
    if (curRankInfo.myRank > 0) {
        setText(root, "lbMyRank", curRankInfo.myRank, colors::Green);
    } else {
        setText(root, "lbMyRank", curRankInfo.isAnswered ? "未上榜" : "", colors::Red);
    }
    // The ids are the places themselves: 73 entries give the ids 1 to 50, 8 entries give 1 to 8.
    std::vector<RowList::Id> places(std::min(curRankInfo.list.size(), MostRanksShown));
    std::iota(places.begin(), places.end(), 1);
    widget("noRank")->setVisible(curRankInfo.isAnswered && places.empty());
    // The same place may now belong to another player, so the old selection must not carry over.
    mRows->select(std::nullopt);
    mRows->show(places);
    mRows->scrollTo(1);
}

}  // namespace game
