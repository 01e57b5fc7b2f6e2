/*
 * Writes an item's values into the labels of a panel, first what all items share and then what
 * equipment or plain items add. The texts come from the bag's tables and from the record in
 * `mDetail`; the role is asked for the hero's level and for what was done to his slots. Each
 * subclass runs the base's `onEnter` before its own lines. Only the countdown goes on writing
 * after entry.
 */
#include "src/ui/items/ItemProfiles.h"

#include "src/base/TimeHelpers.h"
#include "src/rules/fight/FightingPower.h"
#include "src/rules/growth/GrowthRecords.h"
#include "src/state/bag/DTBag.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/lines/ItemLines.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

void ItemProfile::onEnter() {
    UIPanel::onEnter();
    const DTBag& items = the<DTBag>();
    const int id = mDetail.item.itemID;
    // The cell is made from the id alone and loses its labels for strength, count and step, so it
    // shows the kind of item and not this piece.
    Node* const cell = addCentred(*widget("imgGrid"), getBagGrid({.itemID = id}));
    for (const int label : {GridStrengthenTag, GridCountTag, GridStepTag})
        cell->removeChildByTag(label);
    showItemName(root, "labName", id);
    setText(root, "labReqLevel", items.getLv(id),
            items.getLv(id) <= the<DTRole>().mLevel ? colors::White : colors::Red);
    showTimeLeft();
    showPriceLine();
}

void ItemProfile::showTimeLeft() {
    setText(root, "labTime", "");
    const ItemRecord& item = mDetail.item;
    // Goods and rewards have no time yet; what lies in a bag may have none left.
    const bool isOnesOwn = item.itemTime > 0 || item.itemCount > 0;
    if (the<DTBag>().isNeverExpire(item.itemID) || !isOnesOwn) return;
    mTimeLeft.start(item.itemTime, [this](std::int64_t seconds) {
        const Duration left = formatTime(seconds);
        setText(root, "labTime",
                "剩余: " + std::to_string(left.days) + "天" + std::to_string(left.hours) + "时" +
                    std::to_string(left.minutes) + "分");
    });
}

void ItemProfile::showPriceLine() {
    const DTBag& items = the<DTBag>();
    const int id = mDetail.item.itemID;
    const std::string asked = std::to_string(mDetail.offer.price);
    switch (mDetail.mode) {
        case ItemMode::SHOP:
        case ItemMode::SHOPGOLD:
            return showPrice(asked, items.getPriceUnitTexByPriceUnit(mDetail.offer.unit));
        case ItemMode::PVPSHOP: return showPrice("", "");
        case ItemMode::GUILDSHOP: return showPrice("贡献: " + asked, "");
        // Outside the shops the line tells what a sale would bring, or says that the item cannot
        // be sold.
        default:
            if (!items.isCanSale(id)) return showPrice("不可出售", "");
            return showPrice(std::to_string(items.getSellMoney(id)), items.getPriceUnitTex(id));
    }
}

void ItemProfile::showPrice(const std::string& text, const std::string& sign) {
    Text* const label = setText(root, "labMoney", text);
    Picture* const picture = setPicture(root, "imgMoney", sign);
    picture->setVisible(!sign.empty());
    // The icon of an item that is paid with is twice as large as a currency's sign.
    picture->setScale(sign.starts_with("res/icon/") ? 0.5f : 1);
    if (sign.empty()) label->setX(widget("labName")->x());
}

void UIBagEquipProfile::onEnter() {
    ItemProfile::onEnter();
    const DTBag& items = the<DTBag>();
    const int id = mDetail.item.itemID;
    setText(root, "labQu", items.getQualityString(id), items.getQualityColor(id));
    setText(root, "labEquState", mIsWorn ? "穿戴中" : "未穿戴", colors::Red);
    showGrowth();
    showSlot();
    showAttributes();
    showSkills();
}

void UIBagEquipProfile::showGrowth() {
    const DTBag& items = the<DTBag>();
    // Bound by position, so these names must follow the order of the fields in `ItemRecord`.
    const auto [id, count, time, strengthened, step] = mDetail.item;
    const int most = items.getMaxStrengthen(id);
    setText(root, "labStrLevel", strengthened > 0 ? "+" + std::to_string(strengthened) : "0");
    // Whether it can be strengthened at all is asked before the limit. With a limit of 10, a piece
    // at +7 is said to reach +10, and one at +10 is full.
    setText(root, "labMaxStr",
            !items.isCanStrengthen(id) ? "(不可强化)"
            : strengthened >= most     ? "(满)"
                                       : "(可强化至+" + std::to_string(most) + ")");
    setText(root, "labStepI", "阶位 ");
    setText(root, "labStep", step);
    setText(root, "labMaxStep",
            items.isCanStep(id) ? "(可进至" + std::to_string(items.getMaxStep(id)) + "阶)"
                                : "(不可进阶)");
}

void UIBagEquipProfile::showSlot() {
    // The slots below are those of the player's own role, so they would be wrong for another's
    // piece, and a piece that is not worn gains nothing from them.
    if (!mIsWorn || mDetail.mode == ItemMode::LOOKUPOTHER) return;
    EquipUpData slots = EquipUpData::of(the<DTRole>().equip_up_data);
    const int slot = the<DTBag>().getDressLocation(mDetail.item.itemID);
    std::string text;
    // A level or a star count of 0 is left out, and with both at 0 the label is emptied. Level 5
    // with 3 stars gives both parts, two spaces apart.
    if (const int level = slots.up_lev[slot]) text = "部位强化 +" + std::to_string(level);
    if (const int stars = slots.up_quality[slot]) text += "  精炼 " + std::to_string(stars) + "星";
    setText(root, "labSlot", text);
}

void UIBagEquipProfile::showAttributes() {
    constexpr int Lines = 6;
    const ItemRecord& item = mDetail.item;
    const EquipSummary summary =
        the<FightingPower>().getEquipMainAttInfo(item.itemID, item.itemStr);
    const Text* const caption = setText(root, "labAttrI", summary.name + " ");
    // The caption has its text by now, which it needs before the value can be placed after it.
    placeAfter(*setText(root, "labAttr", summary.value), *caption);
    setText(root, "labFight", summary.fighting);

    const std::vector<AttributeValue> added = the<DTBag>().getAdditiveAttribute(item.itemID);
    // Runs over the six labels and not over the attributes, so that spare ones are blanked: with
    // four attributes, labels 5 and 6 become empty. A seventh attribute would not be shown.
    for (int line = 0; line < Lines; ++line) {
        const std::string text = line < std::ssize(added) ? bonusText(added[line]) : "";
        setText(root, "labAttr" + std::to_string(line + 1), text, colors::Green);
    }
}

void UIBagEquipProfile::showSkills() {
    constexpr int Lines = 2;
    const EquipmentRow* piece = the<DTBag>().isEquip(mDetail.item.itemID);
    // The row is tested before its list is read, and is none for what is no equipment. The loop
    // ends after two skills or with the list, whichever comes first.
    for (int line = 0; piece != nullptr && line < Lines && line < std::ssize(piece->skill_id_list);
         ++line) {
        const SkillAtLevel& skill = piece->skill_id_list[line];
        const auto* row = the<Tables>().TB_passiveSkillData.find(skill.skill);
        if (row == nullptr) continue;
        // The label follows the skill's place in the list, so a skipped one does not move the next
        // up. A skill of level 5 is yellow at strength 5 and dim at 4.
        setText(root, "labSkill" + std::to_string(line + 1), "[技] " + row->skillTxt,
                skill.level <= mDetail.item.itemStr ? colors::Yellow : colors::Dim);
    }
}

void UIBagItemProfile::onEnter() {
    ItemProfile::onEnter();
    const DTBag& items = the<DTBag>();
    const int id = mDetail.item.itemID;
    setText(root, "labType", items.getItemTypeStr(id));
    setText(root, "labJob", items.getProfessionStr(id));
    setText(root, "labEffect", items.getDescribeMain(id));
    // Only `SHOPGOLD` shows the number: a bundle of 10 reads x10, and a single piece leaves a
    // blank.
    const bool isBundle = mDetail.mode == ItemMode::SHOPGOLD && mDetail.offer.bundle != 1;
    setText(root, "lbNum", isBundle ? "x" + std::to_string(mDetail.offer.bundle) : " ");
}

}  // namespace game
