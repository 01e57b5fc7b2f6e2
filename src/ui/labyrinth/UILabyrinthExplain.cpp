/*
 * Puts the labyrinth's rules, one fixed text, on a single sheet in the leaflet's list.
 */
#include "src/ui/labyrinth/UILabyrinthExplain.h"

#include "engine/widget/Widgets.h"

namespace game {

using namespace engine;

void UILabyrinthExplain::onEnter() {
    LabyrinthLeaflet::onEnter();
    constexpr Size Sheet{800, 350};
    constexpr float FontSize = 24;
    const auto sheet = make<Panel>(Sheet);
    Text* const rules = sheet->add(createLabel(
        "1.迷宫层数每天早上5点系统自动重置一次，重置后手动通关也必须要从第一层开始逐层通关。\n\n\n"
        "2.成就奖励：首次获得每层的成就可获得对应成就奖励。\n\n\n"
        "3.每5层有一个BOSS，每天重置后通关BOSS层会获得BOSS层奖励一次。\n\n\n"
        "4.每周六17点发放积分排行榜奖励，积分排名取周六17点整时系统排名数据。",
        FontSize));
    // The text gets the sheet's own size, and its anchor at the lower left corner makes the two
    // cover each other.
    rules->setBox(Sheet);
    rules->setAlign(HorizontalAlign::Left);
    rules->setAnchor({0, 0});
    widget<ListView>("lv_auto")->append(sheet);
}

}  // namespace game
