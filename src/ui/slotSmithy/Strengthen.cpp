/*
 * Runs strengthening as a loop: a tap or the automatic mode sends a request, the answer starts a
 * blow, and the end of that blow may send the next request. mStrState decides which buttons work
 * and whether the loop goes on, and it is changed through setState so that the widgets follow.
 */
#include "src/ui/slotSmithy/Strengthen.h"

#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/state/bag/Workshop.h"
#include "src/state/guide/NewGuideMgr.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/lines/ItemLines.h"
#include "src/ui/smithy/Smithing.h"

namespace game {

using namespace engine;

void Strengthen::onEnter() {
    SlotPanel::onEnter();
    whenTapped("btn_strengthen", [this] { sendStrengthenEquip(); });
    whenTapped("btn_autoStrengthen", [this] { toggleAuto(); });
}

void Strengthen::updatePanel() {
    SlotPanel::updatePanel();
    // An empty slot skips updateDetailPanel, so a Full or Auto left from before is put back to
    // Idle here.
    setState(mCurSelectEquipID == 0 ? State::Idle : mStrState);
}

void Strengthen::updateDetailPanel() {
    constexpr double PartsInPercent = 10000;
    const auto& table = the<Tables>().TB_qianghua;
    const int level = levelIn(&EquipUpData::up_lev);
    const QianghuaRow* next = rowAt(table, level + 1);
    showItemName(root, "lb_equipName", mCurSelectEquipID);
    showLevel(level, next != nullptr);
    showAttributes(rowAt(table, level), next);
    widget("img_successPercent")->setVisible(next != nullptr);
    if (next == nullptr) {
        showCost({});
        return setState(State::Full);
    }
    showCost(Cost{next->money, next->cost_material, next->rolelevel});
    // Dividing by a double keeps the fraction: 125000 parts give 12.5.
    setText(root, "percentNum", numberText(next->success.parts / PartsInPercent));
    // Full may stem from a slot seen before. Auto has to stay, since the panel is drawn anew after
    // each blow.
    if (mStrState == State::Full) setState(State::Idle);
}

void Strengthen::showLevel(int level, bool hasNext) {
    constexpr float FontSize = 28;
    std::vector<TipLine> now = {{"强化 ", colors::OldGold}, {"+" + std::to_string(level) + " "}};
    std::vector<TipLine> next;
    if (hasNext) {
        // Green while the next level is not above the role's: for a role of 30, +30 is green and
        // +31 red.
        next.push_back({" +" + std::to_string(level + 1),
                        level < the<DTRole>().mLevel ? colors::Green : colors::Red});
    } else {
        now.push_back({"（满级）", colors::Red});
    }
    showChange(*widget("att_lv"), now, next, FontSize);
}

void Strengthen::setState(State state) {
    mStrState = state;
    const bool isAuto = state == State::Auto;
    Button* const automatic = widget<Button>("btn_autoStrengthen");
    setBtnState(widget("btn_strengthen"), state == State::Idle);
    // Stays on in Auto, where it is the button that cancels.
    setBtnState(automatic, state != State::Full);
    automatic->setTitle(isAuto ? "取消" : "自动强化");
    widget("Panel_shutter")->setTouchEnabled(isAuto);
    setSlotsTouchable(!isAuto);
    mSetScreenTouchable(!isAuto);
}

void Strengthen::toggleAuto() {
    setState(mStrState == State::Auto ? State::Idle : State::Auto);
    if (mStrState == State::Auto) sendStrengthenEquip();
}

void Strengthen::sendStrengthenEquip() {
    if (!isReady()) return;
    the<Workshop>().sendStrengthenEquip(
        mCurSelectGridID,
        whileAlive(this, [this](const Value& answer) { recvStrengthenEquip(answer); }));
}

void Strengthen::recvStrengthenEquip(const Value& answer) {
    const auto goOn = [] { the<NotifyMgr>().push(NewGuideMgr::ContinueGuide); };
    const int code = whole(answer["r"]);
    const bool isTaken = code == msgno::SUCCESS;
    // A failed attempt gets its blow just as a success does; any other code is a refusal and ends
    // automatic mode.
    if (!isTaken && code != msgno::EQUIP_UP_LEV_FAILED) {
        goOn();
        printErrorCode(code);
        if (mStrState == State::Auto) setState(State::Idle);
        return updatePanel();
    }
    // Each blow keeps its own number: once blow 2 has started, the end of blow 1 sends nothing.
    // Full, set at the last level, breaks the chain too.
    playBlow(isTaken, isTaken ? "强化成功" : "还差一点就成功了", [=, this, blow = ++mLatestBlow] {
        goOn();
        if (blow == mLatestBlow && mStrState == State::Auto) sendStrengthenEquip();
    });
}

}  // namespace game
