/*
 * Lists the bands of the maze reward table in order, each with the places it covers and, through
 * textOfAward, what they bring. A band's key is its first and last place.
 */
#include "src/ui/labyrinth/UILabyrinthAward.h"

#include "engine/widget/Widgets.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/common/lines/Rewards.h"
#include "src/ui/labyrinth/Floors.h"

namespace game {

using namespace engine;

namespace {

std::string textOfAward(const RankReward& reward) {
    std::string text;
    // The comma goes before every part but the first, so money 500 and sp 20 alone give
    // "金币*500,sp*20", and an empty reward gives an empty text.
    const auto add = [&text](const std::string& part) { text += (text.empty() ? "" : ",") + part; };
    for (const ItemCount& item : reward.items) add(itemTimes(item));
    if (reward.money > 0) add("金币*" + std::to_string(reward.money));
    if (reward.sp > 0) add("sp*" + std::to_string(reward.sp));
    return text;
}

}  // namespace

void UILabyrinthAward::onEnter() {
    LabyrinthLeaflet::onEnter();
    for (const MazeRewardRow* band : the<Tables>().TB_maze_reward.inOrder()) {
        const auto row = loadPart("res/ui/UILabyrinthAwardItem.json");
        const auto [first, last] = band->key;
        // A band of one place is worded as that place and takes its ranking colour, if it has one;
        // a wider band is written as a span.
        if (first == last) {
            setText(row.get(), "lb_rank", "第" + std::to_string(first) + "名",
                    colourOfPlace(first));
        } else {
            setText(row.get(), "lb_rank",
                    std::to_string(first) + "—" + std::to_string(last) + "名");
        }
        setText(row.get(), "lb_award", textOfAward(band->reward));
        widget<ListView>("lv_award")->append(row);
    }
}

}  // namespace game
