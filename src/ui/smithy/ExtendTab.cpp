/*
 * Moves the strengthening level, the step or both from one piece to another, at the price of a
 * rune and of the first piece. The first piece tapped becomes mMaterial, which is consumed, a
 * later one mHeir, and a rune in mCurSelectCheckBoxID completes the choice. Each needs the one
 * before: no heir without a material, no rune without an heir. dropBoth, dropHeir and
 * selectExtendMatirial keep to this. Since pieces may go while a question stands, extend looks for
 * them again before it sends.
 */
#include "src/ui/smithy/ExtendTab.h"

#include "src/base/NumberHelpers.h"
#include "src/net/msgno.h"
#include "src/rules/fight/FightingPower.h"
#include "src/rules/items/ShopGoods.h"
#include "src/state/bag/DTBag.h"
#include "src/state/bag/ItemNotice.h"
#include "src/state/role/DTRole.h"
#include "src/state/service/CacheMall.h"
#include "src/ui/common/Asking.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lines/ItemLines.h"
#include "src/ui/common/motion/Flourish.h"
#include "src/ui/notices/FightUpEffect.h"
#include "src/ui/smithy/Smithing.h"

namespace game {

using namespace engine;

namespace {

/// "+7", or "+10(满)" in gold.
TipLine levelRun(const ItemRecord& piece) {
    if (isStrengthenedFully(piece)) return {levelText(piece.itemStr) + "(满)", colors::OldGold};
    return {levelText(piece.itemStr)};
}

}  // namespace

ExtendTab::ExtendTab(const Workbench& bench)
    : mBench(bench),
      mChooser(bench.root,
               {.worn = {"Button_ExtendBody", "panel_ExtendBody"},
                .bag = {"Button_ExtendBag", "panel_ExtendBag"},
                .slots = "btnExtendBody_",
                .pages = {"PageView_ExtendBag", "Button_ELeft", "Button_ERight", "Label_EPage"}},
               {.tapped = [this](const PointedItem& piece,
                                 Widget& cell) { touchExtendEquipGrid(piece, cell); },
                .viewChanged = [this] { dropHeir(); }}),
      mDetail(bench.root, "panel_ExtendDetail") {
    // Dropping the material drops the heir as well, which cannot stand alone; dropping the heir
    // keeps the material.
    bench.whenTapped("Image_ExtendIcon", [this] { dropBoth(); });
    bench.whenTapped("Image_ExtendTargetIcon", [this] { dropHeir(); });
    bench.whenTapped("btn_close_extend", [this] { dropBoth(); });
    bench.whenTapped("btn_extend", [this] { extend(); });
    for (const Rune rune : smithy::Runes) {
        whenTicked(*bench.widget<CheckBox>("cb_Rune", rune),
                   [this, rune](bool) { touchExtendCheckBox(rune); });
        bench.whenTapped("imgRune" + std::to_string(rune),
                         [this, rune] { touchExtendCheckBox(rune); });
        getItemGrid(*bench.widget("imgRune", rune), smithy::soldRune(rune), 1);
    }
}

void ExtendTab::initExtendUI() {
    // A rune bought on an earlier visit must not tick itself now.
    waitCheckBoxTag.reset();
    mDetail.hide();
    mChooser.begin();
    dropBoth();
}

void ExtendTab::followItems() {
    updateExtendBodyGrid();
    updateExtendBagGrid();
    updateExtendMaterialPanel();
    // A bought rune is chosen once the bag holds it, not at the shop's answer. The wish is cleared
    // first, so it is tried once, and it lapses if the heir has gone or would gain nothing.
    if (waitCheckBoxTag && countInBag(smithy::runesOf(*waitCheckBoxTag)) > 0) {
        const Rune rune = *std::exchange(waitCheckBoxTag, {});
        if (mHeir && isCanExtend(rune)) selectExtendMatirial(rune);
    }
}

void ExtendTab::updateExtendBodyGrid() {
    removeImgBox();
    mChooser.drawWorn();
}

void ExtendTab::updateExtendBagGrid() {
    removeImgBox();
    mChooser.drawBag();
}

// The two pieces

void ExtendTab::touchExtendEquipGrid(const PointedItem& piece, Widget& cell) {
    // The frame marks the tapped bag cell even when it is empty; worn slots get none.
    if (piece.place.where == ItemPlace::Bag) {
        removeImgBox();
        mImgBox = addCentred(cell, createImage("res/public/bag_box.png"));
    }
    if (piece.item.itemCount == 0) return;
    // With a material set, each further piece becomes the heir and replaces the last one. Places
    // are compared, not ids, so two pieces of the same kind can be paired.
    if (!mMaterial) {
        mMaterial = piece;
    } else if (piece.place == mMaterial->place) {
        return tellAtLength("无法继承同一件装备 ");
    } else {
        mHeir = piece;
        // The old choice of rune was judged for the former heir. This call also draws the detail,
        // for which mHeir has to be set.
        selectExtendMatirial({});
        mDetail.slideIn();
    }
    updateExtendEquipView();
}

void ExtendTab::removeImgBox() {
    if (mImgBox) mImgBox->removeFromParent();
}

void ExtendTab::dropHeir() {
    // Goes first, so that selectExtendMatirial finds no heir and leaves the detail as it is while
    // it slides out.
    mHeir.reset();
    selectExtendMatirial({});
    removeImgBox();
    updateExtendEquipView();
    mDetail.slideOut();
}

void ExtendTab::dropBoth() {
    mMaterial.reset();
    dropHeir();
}

void ExtendTab::updateExtendEquipView() {
    const auto show = [this](const char* name, const std::optional<PointedItem>& piece) {
        Widget& icon = *mBench.widget(name);
        icon.removeAllChildren();
        if (piece) showPiece(icon, piece->item.itemID, piece->item.itemStr, piece->item.itemStep);
    };
    show("Image_ExtendIcon", mMaterial);
    show("Image_ExtendTargetIcon", mHeir);
    mBench.widget("Image_ExtendTargetIcon")->setVisible(mMaterial.has_value());
    mBench.widget("labHeir")->setVisible(mMaterial.has_value());
    mBench.widget("Image_ExtendArrow")->setVisible(mHeir.has_value());
    mBench.widget("Image_ExtendTip")->setVisible(!mHeir);
    setText(&mBench.root, "Label_ExtendTip",
            mMaterial ? "请再选择需要继承的装备" : "请选择作为消耗的装备");
}

void ExtendTab::updateExtendDetailView() {
    if (!mHeir) return;
    const ItemRecord& heir = mHeir->item;
    const EquipSummary summary =
        the<FightingPower>().getEquipMainAttInfo(heir.itemID, heir.itemStr);
    showItemName(&mBench.root, "lab_equipName_extend", heir.itemID);
    setText(&mBench.root, "Label_zdl", summary.fighting);

    Change level{captioned("强化", levelRun(heir).text, levelRun(heir).color)};
    Change step{captioned("阶位", stepText(heir.itemStep))};
    Change power{captioned("战力", std::to_string(summary.fighting))};
    // What a rune leaves unchanged gets no second value. Power 1000 with a gain of 50 shows 1050
    // as the next; a gain of 0 adds a remark to the present one.
    if (const auto rune = mCurSelectCheckBoxID) {
        const ItemRecord after = heirAfter(*rune);
        if (after.itemStr != heir.itemStr) level.next = {levelRun(after)};
        if (after.itemStep != heir.itemStep) {
            step.next = {{stepText(after.itemStep), colors::Yellow}};
        }
        if (const auto gain = powerFrom(*rune)) {
            power.next = {{std::to_string(summary.fighting + gain), colors::Yellow}};
        } else {
            power.now.push_back({"（不变）"});
        }
    }
    showChanges(*mBench.widget("Panel_ExtendAttribute"),
                {level, step, {captioned(summary.name, summary.value)}, power});
    updateExtendMaterialPanel();
}

void ExtendTab::updateExtendMaterialPanel() {
    for (const Rune rune : smithy::Runes) {
        showLeft(*mBench.widget<Text>("lab_RuneNum", rune), countInBag(smithy::runesOf(rune)));
    }
}

// The rune

void ExtendTab::touchExtendCheckBox(Rune rune) {
    if (!mHeir) return;
    if (rune == mCurSelectCheckBoxID) return selectExtendMatirial({});
    // The tick is to show only what selectExtendMatirial has accepted, and a refusal or a question
    // may come first.
    mBench.widget<CheckBox>("cb_Rune", rune)->setSelected(false);
    if (!isCanExtend(rune)) return;
    const auto take = [this, rune] {
        if (countInBag(smithy::runesOf(rune)) == 0) return offerToBuy(rune);
        selectExtendMatirial(rune);
    };
    const ItemRecord& heir = mHeir->item;
    const ItemRecord after = heirAfter(rune);
    const bool gainsLevel = after.itemStr != heir.itemStr;
    const bool gainsStep = after.itemStep != heir.itemStep;
    // BothRune raises a question when one of the two gains is missing: if an heir of +3 at step 2
    // would become +7 at step 2, the rune for the level alone is enough.
    if (rune != smithy::BothRune || (gainsLevel && gainsStep)) return take();
    askThen(this,
            gainsLevel ? "只能继承强化，用转灵符·人就够，\n仍要用天符吗？"
                       : "只能继承阶位，用转灵符·地就够，\n仍要用天符吗？",
            take);
}

// Needs both pieces to be set, and so do powerFrom, isCanExtend and questionBefore.
ItemRecord ExtendTab::heirAfter(Rune rune) const {
    return smithy::inherited(the<DTBag>(), mHeir->item, mMaterial->item, rune);
}

std::int64_t ExtendTab::powerFrom(Rune rune) const {
    const FightingPower& power = the<FightingPower>();
    return power.getEquipFighting(heirAfter(rune)) - power.getEquipFighting(mHeir->item);
}

// Judged by trying: if the record would change, the rune is allowed. The rest only picks the
// reason to tell. Equal counts as too low, so LevelRune from +5 to +5 gives the first message. The
// third is reached by BothRune alone, and the last covers what remains, such as a higher material
// that still changes nothing.
bool ExtendTab::isCanExtend(Rune rune) const {
    const ItemRecord& heir = mHeir->item;
    if (heirAfter(rune) != heir) return true;
    const bool lacksLevel = mMaterial->item.itemStr <= heir.itemStr;
    const bool lacksStep = mMaterial->item.itemStep <= heir.itemStep;
    if (rune == smithy::LevelRune && lacksLevel) {
        tellAtLength("材料装备强化太低，操作无效");
    } else if (rune == smithy::StepRune && lacksStep) {
        tellAtLength("材料装备阶数太低，操作无效");
    } else if (lacksLevel && lacksStep) {
        tellAtLength("材料装备强化数和阶数都太低，操作无效");
    } else {
        tellAtLength("继承的装备不能再提升，操作无效");
    }
    return false;
}

void ExtendTab::selectExtendMatirial(std::optional<Rune> rune) {
    // Without an heir any wish becomes none. All boxes are then set from this one value, so at
    // most one is ticked.
    mCurSelectCheckBoxID = mHeir ? rune : std::nullopt;
    for (const Rune each : smithy::Runes) {
        mBench.widget<CheckBox>("cb_Rune", each)->setSelected(each == mCurSelectCheckBoxID);
    }
    mBench.setOn({"btn_extend"}, mCurSelectCheckBoxID.has_value());
    updateExtendDetailView();
}

void ExtendTab::offerToBuy(Rune rune) {
    // The pieces may have gone while a question stood.
    if (!areStillThere() || tellToWaitForBag()) return;
    const int id = smithy::soldRune(rune);
    const ShopRow* goods = getItemFromTBShop(SHOP_NO_BIND, id);
    if (goods == nullptr) return;
    askThen(this,
            "是否花费" + std::to_string(goods->price) + "元宝购买 " + the<DTBag>().getName(id) +
                (powerFrom(rune) == 0 ? "\n（继承后战力不变）" : ""),
            [this, rune] {
                // Looked up again, since this question may have stood for a while too.
                if (areStillThere()) reqBuyExtendMatrial(rune);
            });
}

void ExtendTab::reqBuyExtendMatrial(Rune rune) {
    const auto recvBuyExtendMatrialCallback = [this](const Value& answer) {
        // Success keeps the wish, which followItems fulfils when the rune is in the bag.
        if (whole(answer["r"]) != msgno::SHOP_BUY_SUCCESS) waitCheckBoxTag.reset();
    };
    if (the<CacheMall>().sendBuy(SHOP_NO_BIND, smithy::soldRune(rune), 1,
                                 whileAlive(this, recvBuyExtendMatrialCallback)))
        waitCheckBoxTag = rune;
}

// Inheriting

bool ExtendTab::areStillThere() const {
    // An heir implies a material, so mMaterial needs no test of its own.
    return mHeir && mHeir->isStillThere() && mMaterial->isStillThere();
}

// What to ask before a worn material is consumed; empty when nothing needs asking, as for one from
// the bag. The first case that applies wins: the heir belongs to another slot, so that slot 1 is
// emptied for a piece of slot 3; it is for another profession; its level is too high, 40 for a
// role of 35; or the material is stronger than the heir will be.
std::vector<TipLine> ExtendTab::questionBefore(Rune rune) const {
    if (mMaterial->place.where != ItemPlace::Body) return {};
    const DTBag& bag = the<DTBag>();
    const FightingPower& power = the<FightingPower>();
    const TipLine giver = itemTip(mMaterial->item.itemID);
    const int heir = mHeir->item.itemID;
    if (bag.getDressLocation(heir) != mMaterial->place.index) {
        return {giver, {"会消失，\n该部位就空了，\n仍要继承吗？"}};
    }
    if (!bag.isForOwnProfession(heir)) {
        const std::string whose = bag.getProfessionStr(heir);
        return {giver, {"会消失，\n"}, itemTip(heir), {"只有" + whose + "能穿戴，\n仍要继承吗？"}};
    }
    if (bag.getLv(heir) > the<DTRole>().mLevel) {
        const std::string level = std::to_string(bag.getLv(heir));
        return {
            giver, {"会消失，\n"}, itemTip(heir), {"要" + level + "级才能穿戴，\n仍要继承吗？"}};
    }
    // He may have chosen the two the wrong way round.
    if (power.getEquipFighting(mMaterial->item) > power.getEquipFighting(heirAfter(rune))) {
        return {giver, {"更强，会消失，\n仍要继承吗？"}};
    }
    return {};
}

void ExtendTab::extend() {
    if (!mCurSelectCheckBoxID || tellToWaitForBag()) return;
    // A choice whose piece has gone is void, so the player starts over.
    if (!areStillThere()) return dropBoth();
    const Rune rune = *mCurSelectCheckBoxID;
    const std::vector<TipLine> question = questionBefore(rune);
    if (question.empty()) return sendExtend(rune);
    askThen(this, question, [this, rune] {
        if (areStillThere() && !tellToWaitForBag()) sendExtend(rune);
    });
}

void ExtendTab::sendExtend(Rune rune) {
    // The heir's place comes first, the material's second. A rune found in the bag is named by its
    // own id; without one the sold kind is named.
    the<DTBag>().sendExtendEquip(
        mHeir->place, mMaterial->place,
        firstInBag(smithy::runesOf(rune)).value_or(smithy::soldRune(rune)));
}

void ExtendTab::playExtendEffect() {
    Widget* const material = mBench.widget("Image_ExtendIcon");
    mBench.setOn({"btn_extend", "btn_close_extend"}, false);
    // The hold on the power notice is taken before the flourish starts and lives inside the
    // atEvent callback.
    Flourish{.figure = "26000060",
             .movement = "action1",
             .place = material->position(),
             .event = "lighting",
             .atEvent =
                 [this, hold = the<FightUpEffect>().hold()] {
                     showOutcome(*mBench.widget("Image_ExtendTargetIcon"), true);
                 },
             .atEnd =
                 [this] {
                     showNotice("继承成功", DoneTip);
                     // btn_extend is left out, because dropBoth clears the rune and thereby keeps
                     // that button off.
                     mBench.setOn({"btn_close_extend"}, true);
                     dropBoth();
                 }}
        .playOn(*material->parent());
}

}  // namespace game
