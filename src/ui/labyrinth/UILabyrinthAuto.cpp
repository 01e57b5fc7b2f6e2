/*
 * Lists the floors of a sweep, one row for each entry of autoData up to a limit. makeSweptFloor
 * hangs the reward lines under the row's heading and sizes the row last, because its height
 * depends on how many there are.
 */
#include "src/ui/labyrinth/UILabyrinthAuto.h"

#include "engine/widget/Widgets.h"
#include "src/base/NumberHelpers.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/common/lines/Rewards.h"
#include "src/ui/labyrinth/Floors.h"

namespace game {

using namespace engine;

namespace {

/// A heading, and below it a line for each reward.
std::shared_ptr<Widget> makeSweptFloor(const Value& floor) {
    constexpr float LineHeight = 40;
    constexpr float FontSize = 24;
    constexpr int MostRewards = 10;
    const auto row = loadPart("res/ui/UILabyrinthAutoItem.json");
    setText(row.get(), "lb_tier", floorName(whole(floor["maze_lev"])));
    setText(row.get(), "lb_text", "积分：");
    setText(row.get(), "lb_point", amountOf(floor["point"]));

    Widget* const heading = partOf(row.get(), "p_tier");
    float below = 0;
    for (const auto& [place, reward] : floor["reward"].entries()) {
        // The height used so far also serves as the counter: ten lines of 40 make 400, and further
        // rewards are left out.
        if (below == MostRewards * LineHeight) break;
        below += LineHeight;
        Text* const caption = heading->add(createLabel("奖励：", FontSize, {255, 200, 80}));
        caption->setAnchor({0.5f, 0});
        // Positions are relative to the heading, so the lines go downwards from it: the first at
        // -32, the second at -72.
        caption->setPosition({220, 8 - below});
        Text* const item =
            heading->add(createLabel(itemTimes({whole(reward[1]), countOf(reward[2])}), FontSize));
        item->setAnchor({0, 0});
        item->setPosition({257, 8 - below});
    }
    // Three rewards make 120, and one more line for the heading makes 160.
    row->setContentSize({row->contentSize().width, below + LineHeight});
    Widget* const ground = partOf(row.get(), "ground");
    ground->setContentSize(row->contentSize());
    ground->setAnchor({0, 0});
    ground->setPosition({0, 0});
    // Raising the heading by the height of the lines takes them along, as they are its children,
    // and brings them inside the row.
    heading->setY(below);
    return row;
}

}  // namespace

void UILabyrinthAuto::onEnter() {
    LabyrinthLeaflet::onEnter();
    constexpr std::size_t MostFloors = 100;
    auto* const list = widget<ListView>("lv_auto");
    for (const auto& [place, floor] : autoData.entries()) {
        if (list->items().size() == MostFloors) break;
        list->append(makeSweptFloor(floor));
    }
}

}  // namespace game
