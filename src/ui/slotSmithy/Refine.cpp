/*
 * Raises the star level of the chosen slot and shows what the next star brings and costs. The
 * level is read from the slot's quality track, and the table rows for it and for the one above
 * feed the attributes and the cost. Each tap sends one request, and a successful answer plays the
 * blow.
 */
#include "src/ui/slotSmithy/Refine.h"

#include "src/state/bag/Workshop.h"
#include "src/ui/common/lines/ItemLines.h"
#include "src/ui/smithy/Smithing.h"

namespace game {

using namespace engine;

void Refine::onEnter() {
    SlotPanel::onEnter();
    const auto recvRefineEquip = whileAlive(this, [this](const Value& answer) {
        if (isCallbackSuccess(answer)) playBlow(true, "精炼成功");
    });
    whenTapped("btn_refine", [this, recvRefineEquip] {
        if (!isReady()) return;
        the<Workshop>().sendRefineEquip(mCurSelectGridID, recvRefineEquip);
    });
}

void Refine::updateDetailPanel() {
    const auto& table = the<Tables>().TB_jinglian;
    const int stars = levelIn(&EquipUpData::up_quality);
    // With 3 stars the rows are those of 3 and 4. No row above means the top is reached, and the
    // cost gives way to its label.
    const JinglianRow* next = rowAt(table, stars + 1);
    showItemName(root, "lb_equipName", mCurSelectEquipID);
    showStars(stars);
    showAttributes(rowAt(table, stars), next);
    if (next == nullptr) return showCost({});
    showCost(Cost{next->cost_money, next->cost_prop, next->need_role_level});
}

void Refine::showStars(int stars) {
    constexpr int MostStars = 10;
    constexpr float First = 15;
    constexpr float Pitch = 40;
    Widget* const row = widget("att_lv");
    row->removeAllChildren();
    for (int index = 0; index < MostStars; ++index) {
        const std::string look = index < stars ? "star" : "starFrame";
        Picture* const star = row->add(createImage("res/ui/GenericUI/" + look + ".png"));
        star->setName(look);
        // Each picture is scaled to the width of one pitch, whatever its own size: one 80 wide is
        // halved. The third star then stands at 15 + 40 * 2 = 95.
        star->setScale(Pitch / star->contentSize().width);
        star->setPosition(
            {First + Pitch * static_cast<float>(index), row->contentSize().height / 2});
    }
}

}  // namespace game
