/*
 * The common ground of the panels that work on a worn piece. It keeps the chosen slot and the item
 * id read from it, redraws when the role, the bag or the workshop reports a change, and leaves the
 * details to the virtual updateDetailPanel. The derived panels call showCost, showBonus and
 * playBlow to fill the shared widgets. While mBlow is held, isReady refuses new requests and
 * reported changes do not redraw, so the hammer falls on the old state before the new one appears.
 */
#include "src/ui/slotSmithy/SlotPanel.h"

#include "src/state/attributes/PlayerAttributes.h"
#include "src/state/bag/DTBag.h"
#include "src/state/bag/Workshop.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/lines/ItemLines.h"
#include "src/ui/common/motion/Flourish.h"
#include "src/ui/smithy/Smithing.h"
#include "src/world/resources/SoundMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr int MaterialRows = 3;
constexpr int AttributeRows = 4;

// Looks through the slots in the order listed. With nothing worn it still gives a real slot, and
// showSelection finds the item id there to be 0.
int firstWornSlot() {
    using Slot = EquipmentRow::Dress_locationIs;
    for (const int slot : {Slot::weapon, Slot::clothes, Slot::trousers, Slot::shoes, Slot::hat,
                           Slot::necklace, Slot::ring, Slot::belt}) {
        if (the<DTRole>().getBodyItem(slot) != nullptr) return slot;
    }
    return Slot::weapon;
}

}  // namespace

void SlotPanel::onEnter() {
    UIPanel::onEnter();
    mCurSelectGridID = firstWornSlot();
    mSlots.emplace(root, "btnBody", [this](int slot) {
        // A tap on an empty slot is ignored, so the selection stays on the piece it had.
        if (the<DTRole>().getBodyItem(slot) == nullptr) return;
        mCurSelectGridID = slot;
        showSelection();
    });
    for (const char* event : {DTRole::CHANGED, DTRole::WORN, DTRole::POWER_CHANGED,
                              DTBag::GRID_CHANGED, Workshop::ANSWERED}) {
        the<NotifyMgr>().reg(event, callback<&SlotPanel::onRoleChanged>(this));
    }
}

void SlotPanel::onRoleChanged() {
    // Changes that come while the server's answer is awaited or the blow is playing are passed
    // over, as playBlow calls updatePanel itself at its event.
    if (isVisible() && !mBlow && !the<Workshop>().isWaiting()) updatePanel();
}

void SlotPanel::updatePanel() {
    mSlots->show(the<DTRole>().mBodyGrid);
    setText(root, "labPower", getCurrentFighting());
    showSelection();
}

void SlotPanel::showSelection() {
    // The id is read anew each time, since the piece in the slot may have been exchanged. Zero
    // means that nothing is worn: the details are hidden and updateDetailPanel is not called, so
    // it can count on a real id.
    mCurSelectEquipID = the<DTRole>().getBodyItemID(mCurSelectGridID);
    const bool isWorn = mCurSelectEquipID != 0;
    mSlots->select(isWorn ? mCurSelectGridID : 0);
    widget("imgGridCheck")->setVisible(isWorn);
    widget("Panel_Detail")->setVisible(isWorn);
    widget("labNothingWorn")->setVisible(!isWorn);
    if (!isWorn) return;
    showPiece(*widget("imgGridCheck"), mCurSelectEquipID);
    updateDetailPanel();
}

bool SlotPanel::isReady() const {
    return !mBlow && mCurSelectEquipID != 0 && the<DTRole>().mLevel > 0;
}

void SlotPanel::setSlotsTouchable(bool isTouchable) {
    // Slots are numbered from 1, and the last number is included.
    for (int slot = 1; slot <= RoleRecord::DTROLE_BODY_GRID_COUNT; ++slot) {
        mSlots->slot(slot).setTouchEnabled(isTouchable);
    }
}

int SlotPanel::keyAt(int level) const {
    return slotLevelId(the<DTRole>().profession, mCurSelectGridID, level);
}

int SlotPanel::levelIn(std::map<int, int> EquipUpData::*track) const {
    // A slot that is not yet in the track reads as level 0, because operator[] of a map creates
    // the missing entry with that value.
    return (EquipUpData::of(the<DTRole>().equip_up_data).*track)[mCurSelectGridID];
}

void SlotPanel::showCost(const std::optional<Cost>& cost) {
    // An empty cost stands for the top level: the price and the label for the top are never
    // visible together.
    widget("cost")->setVisible(cost.has_value());
    widget("labTop")->setVisible(!cost);
    if (!cost) return;
    const DTRole& role = the<DTRole>();
    setText(root, "lb_costMoney", cost->money,
            role.money >= cost->money ? colors::White : colors::Red);
    // Only a cost that names a role level writes this label; otherwise its text is not touched.
    if (const auto level = cost->roleLevel) {
        setText(root, "lb_needLv", *level, role.mLevel >= *level ? colors::Green : colors::Red);
    }
    showMaterials(cost->materials);
}

void SlotPanel::showMaterials(const std::vector<ItemCount>& materials) {
    for (int index = 0; index < MaterialRows; ++index) {
        Widget* const row = widget("Panel_material_" + std::to_string(index + 1));
        row->setVisible(index < std::ssize(materials));
        // Rows beyond the materials are hidden and must not be filled, as there is no entry to
        // read for them.
        if (!row->isVisible()) continue;
        const auto [id, needed] = materials[index];
        const int held = the<DTBag>().getItemCountByItemID(id);
        showItemName(row, "lb_name", id);
        const Text* const heldLabel =
            setText(row, "lb_exitNum", held, held >= needed ? colors::Green : colors::Red);
        Widget* const slash = partOf(row, "slash");
        // The labels are set and placed from left to right, since each begins where the one before
        // it ends and the width of the held count changes with its digits.
        placeAfter(*slash, *heldLabel);
        placeAfter(*setText(row, "lb_costNum", needed), *slash);
        Widget* const icon = partOf(row, "imgGridMatirial");
        icon->removeAllChildren();
        addCentred(*icon, getRewardsGrid(id));
    }
}

void SlotPanel::showBonus(const Bonus* now, const Bonus* next) {
    // The piece's main attribute goes first, then its further ones, then the bonus of the slot, so
    // that attributeSteps gets one list for each level to compare.
    const auto withPiece = [piece = the<DTBag>().isEquip(mCurSelectEquipID)](const Bonus* bonus) {
        Bonus all;
        if (piece != nullptr) {
            all = piece->additive_attribute;
            all.insert(all.begin(), piece->attribute_1);
        }
        if (bonus != nullptr) all.insert(all.end(), bonus->begin(), bonus->end());
        return all;
    };
    const std::vector<AttributeStep> steps =
        attributeSteps(withPiece(now), next ? withPiece(next) : Bonus());
    for (int index = 0; index < AttributeRows; ++index) {
        Widget* const line = widget("att" + std::to_string(index + 1));
        Widget* const back = widget("img_lb_" + std::to_string(index + 1));
        line->removeAllChildren();
        back->setVisible(index < std::ssize(steps) && steps[index].next);
        // Comes after the line is cleared and its back hidden, so a row that is no longer needed
        // does not keep its old text.
        if (index >= std::ssize(steps)) continue;
        const AttributeStep& step = steps[index];
        std::vector<TipLine> coming;
        if (step.next) coming.push_back({" " + *step.next, colors::Green});
        showChange(*line, {{step.name + "    ", colors::OldGold}, {step.value + " "}}, coming);
    }
}

void SlotPanel::playBlow(bool isGood, const std::string& notice, std::function<void()> atEnd) {
    Widget* const piece = widget("imgGridCheck");
    const Color color = isGood ? colors::White : colors::Red;
    // Held from here to the event of the animation. This is what isReady and onRoleChanged test.
    mBlow = the<FightUpEffect>().hold();
    Flourish{.figure = HammerFigure,
             .movement = isGood ? "action1" : "action2",
             .place = piece->position(),
             .event = isGood ? "lighting" : "glass",
             .atEvent =
                 [=, this] {
                     mBlow.reset();
                     if (isGood) the<SoundMgr>().playerSouncById("", BlowSound);
                     the<Tips>().showRoleTips({{notice, color}}, LongTip);
                     updatePanel();
                     showOutcome(*piece, isGood);
                 },
             .atEnd = std::move(atEnd)}
        .playOn(*piece->parent());
}

}  // namespace game
