/*
 * Fills the ladder screen from `rank` of `DTPVP` as it stands on entering. `RowList` asks for its
 * rows through a callback, and `fillLadderRow` sets each part of the row for the given place.
 */
#include "src/ui/arena/UIPVPRank.h"

#include "src/state/challenges/DTPVP.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/chat/UIItemSelect.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

void fillLadderRow(Widget& row, const RankEntry& entry, int place) {
    constexpr Color Honoured{237, 216, 12};
    // Places 1 to 3 have a sign and a coloured number. From 4 on the number is white and the sign
    // is hidden.
    const bool hasSign = place <= 3;
    setText(&row, "labRank", place, hasSign ? Honoured : colors::White);
    setPicture(&row, "rankSign",
               hasSign ? "res/ui/UIPVP/rank_sign_" + std::to_string(place) + ".png" : "")
        ->setVisible(hasSign);
    setPicture(&row, "imgRole", DTRole::getProfessionSmallHeadTexByProfession(entry.profession));
    setText(&row, "labName", entry.player_name);
    setText(&row, "labLv", entry.player_lv);
    setText(&row, "labFight", entry.fight);
    Widget* const button = partOf(&row, "btnRow");
    button->setVisible(place % 2 == 0);
    addCallBackToGUIButton(button, [entry](Widget& tapped) {
        // The button's position is given in the space of its parent, so the parent has to turn it
        // into a place in the world.
        UIItemSelect::showSelectView({entry.player_id, entry.player_name},
                                     tapped.parent()->toWorld(tapped.position()));
    });
}

}  // namespace

void UIPVPRank::onEnter() {
    UIBase::onEnter();
    UIItemSelect::closeAtTouchOn(*this);
    whenTapped("btnReturn", [this] { close(); });
    auto* const list = widget<ListView>("lisRank");
    const std::vector<RankEntry>& ladder = the<DTPVP>().rank;
    // The callback keeps a copy of the ladder, so its indices stay valid for `at` when `rank`
    // changes. They count from 0 and places from 1: index 0 is drawn as place 1.
    mRows.emplace(*list, *loadPart("res/ui/UIPVPRankRow.json"),
                  [ladder](Widget& row, RowList::Id, int index) {
                      fillLadderRow(row, ladder.at(index), index + 1);
                  });
    widget("noRank")->setVisible(ladder.empty());
    mRows->showCount(ladder.size());
    // `back()` needs at least one row, so an empty ladder is not scrolled.
    if (!ladder.empty()) mRows->scrollTo(mRows->ids().back());
}

void UIPVPRank::dealloc() {
    UIItemSelect::closeSelectView();
}

}  // namespace game
