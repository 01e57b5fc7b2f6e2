/*
 * Shows the worn piece beside the one it can become and asks the server for the exchange. The base
 * class keeps the chosen slot and its item id, and calls updateDetailPanel when a worn piece is to
 * be drawn. A successful answer goes to playBlow, which redraws the panel in the course of its
 * animation.
 */
#include "src/ui/slotSmithy/Advance.h"

#include "src/rules/fight/FightingPower.h"
#include "src/state/bag/DTBag.h"
#include "src/state/bag/Workshop.h"
#include "src/state/role/DTRole.h"
#include "src/ui/bag/BagActions.h"
#include "src/ui/common/lines/ItemLines.h"
#include "src/ui/smithy/Smithing.h"

namespace game {

using namespace engine;

void Advance::onEnter() {
    SlotPanel::onEnter();
    whenTapped("btn_advance", [this] { sendAdvanceEquip(); });
}

void Advance::updateDetailPanel() {
    const AdvanceRow* row = the<Tables>().TB_advance.find(mCurSelectEquipID);
    const bool hasNext = row != nullptr && row->advanced_id != 0;
    initEquipPanel(*widget("Panel_euqipBefore"), mCurSelectEquipID, false);
    widget("Image_207")->setVisible(hasNext);
    widget("Panel_euqipAfter")->setVisible(hasNext);
    // A piece without a row, or whose next id is 0, is the last of its line: the empty cost hides
    // the price and brings out the label for the top.
    if (!hasNext) return showCost({});
    initEquipPanel(*widget("Panel_euqipAfter"), row->advanced_id, true);
    showCost(Cost{row->cost_money, row->cost_prop});
}

void Advance::initEquipPanel(const Node& panel, int itemId, bool isNext) {
    constexpr int FurtherLines = 2;
    const DTBag& items = the<DTBag>();
    const Color color = isNext ? colors::Green : colors::White;
    const auto showValue = [&panel](const std::string& line, const std::string& caption,
                                    const TipLine& value) {
        showChange(*partOf(&panel, line), {{caption + "    ", colors::OldGold}, value});
    };
    showItemName(&panel, "lb_name", itemId);
    showPiece(*partOf(&panel, "imgEquip"), itemId);
    // Only the next piece can turn red, when its level is above the role's; the piece already worn
    // stays white.
    const bool isTooHigh = isNext && items.getLv(itemId) > the<DTRole>().mLevel;
    showValue("att_lv", "等级",
              {std::to_string(items.getLv(itemId)), isTooHigh ? colors::Red : color});
    const EquipSummary summary = the<FightingPower>().getEquipMainAttInfo(itemId);
    showValue("att_main", summary.name, {summary.value, color});

    const auto further = attributeSteps(items.getAdditiveAttribute(itemId));
    for (int index = 0; index < FurtherLines; ++index) {
        const std::string number = std::to_string(index + 1);
        const bool isThere = index < std::ssize(further);
        // Cleared even when no line follows, or an earlier piece's text would remain.
        partOf(&panel, "att" + number)->removeAllChildren();
        // Both calls set the same backs, so where there is a next piece its lines decide, as it is
        // drawn last.
        widget("img_lb_" + number)->setVisible(isThere);
        if (isThere) showValue("att" + number, further[index].name, {further[index].value, color});
    }
}

void Advance::sendAdvanceEquip() {
    if (!isReady() || tellToWaitForBag()) return;
    // The slot may hold another piece than the one on view. The panel is then drawn anew and
    // nothing is sent, so the player does not advance a piece unseen.
    if (the<DTRole>().getBodyItemID(mCurSelectGridID) != mCurSelectEquipID) return updatePanel();
    const auto recvAdvanceEquip = whileAlive(this, [this](const Value& answer) {
        if (isCallbackSuccess(answer)) playBlow(true, "装备进阶成功");
    });
    the<Workshop>().sendAdvanceEquip(mCurSelectGridID, recvAdvanceEquip);
}

}  // namespace game
