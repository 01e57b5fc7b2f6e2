/*
 * Fetches the ranking on entry and fills the list when the answer arrives. recvRanking must store
 * mRanking before it tells mRows the count, because fillPlace reads the entries from there.
 */
#include "src/ui/labyrinth/UILabyrinthRank.h"

#include "engine/widget/Widgets.h"
#include "src/base/NumberHelpers.h"
#include "src/net/protocolno.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/labyrinth/Floors.h"

namespace game {

using namespace engine;

void UILabyrinthRank::onEnter() {
    LabyrinthLeaflet::onEnter();
    // Rows count from 0, but places and the entries of mRanking from 1.
    mRows.emplace(*widget<ListView>("lv_rank"), *loadPart("res/ui/UILabyrinthRankItem.json"),
                  [this](Widget& row, RowList::Id, int index) { fillPlace(row, index + 1); });
    fetch(protocolno::MAZE_GET_RANKING, {}, [this](const Value& answer) { recvRanking(answer); });
}

void UILabyrinthRank::recvRanking(const Value& answer) {
    // An answer without a table is told as a refusal, and the rows stay as they are.
    if (!answer["p"].isTable()) return tellRefusal(answer);
    mRanking = answer["p"]["ranking"];
    mRows->showCount(mRanking.length());
    widget("noRank")->setVisible(mRanking.length() == 0);
    const int place = whole(answer["p"]["myranking"][1]);
    // A place of 0 or less means that the role is not ranked.
    setText(root, "lb_myRank", place > 0 ? std::to_string(place) : "未上榜");
}

void UILabyrinthRank::fillPlace(Widget& row, int place) const {
    const Color colour = colourOfPlace(place).value_or(colors::White);
    setText(&row, "lb_rank", place, colour);
    setText(&row, "lb_name", mRanking[place][2].text(), colour);
    setText(&row, "lb_point", amountOf(mRanking[place][1]), colour);
}

}  // namespace game
