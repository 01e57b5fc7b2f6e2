/*
 * Lets the player pick a class and a piece, see what it needs and ask the server to make it. A
 * class fills mPieces and the cells in the same order, so a cell's index finds its piece; the tap
 * sets selectComposeEquipID, from which the whole detail is drawn. mSent keeps the requested piece
 * apart from the selection, for the effect that playComposeEffect shows.
 */
#include "src/ui/smithy/ComposeTab.h"

#include <algorithm>

#include "src/base/global.h"
#include "src/rules/fight/FightingPower.h"
#include "src/state/bag/DTBag.h"
#include "src/state/role/DTRole.h"
#include "src/ui/bag/BagActions.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lines/ItemLines.h"
#include "src/ui/items/ItemDetail.h"
#include "src/ui/smithy/Smithing.h"

namespace game {

using namespace engine;

namespace {

constexpr int ComposeMaterials = 4;
constexpr int ComposeAttributes = 6;

// Hangs the mark called `name` on the holder or takes it off. In a holder of 100 by 100 it stands
// at 92, 92.
void setReminder(Widget& holder, const std::string& name, bool isOn) {
    setBadge(holder, isOn, name);
    if (!isOn) return;
    Picture* const mark = setPicture(&holder, name, "res/ui/GenericUI/com_num_bg.png");
    constexpr float Inset = 8;
    mark->setScale(0.7f);
    mark->setPosition({holder.contentSize().width - Inset, holder.contentSize().height - Inset});
}

}  // namespace

ComposeTab::ComposeTab(const Workbench& bench)
    : mBench(bench),
      mPages(bench.root, {"PVCompose", "BtnLeftC", "BtnRightC", "LabPageC"},
             [this](int index) {
                 // With four pieces, index 4 and above belong to empty cells and are ignored.
                 if (index >= std::ssize(mPieces)) return;
                 selectComposeEquipID = mPieces[index].itemID;
                 actionShowComposeDetail(true);
             }),
      mClasses(
          &bench.root, {{"BtnHigh"}, {"BtnOutstandling"}, {"BtnFame"}},
          [this](int) {
              actionShowComposeDetail(false);
              updateComposePageView();
          },
          colors::OldGold),
      mDetail(bench.root, "LayTipComposeDetail") {
    bench.whenTapped("BtnCloseC", [this] { actionShowComposeDetail(false); });
    bench.whenTapped("btn_Compose", [this] {
        if (tellToWaitForBag()) return;
        mSent = selectComposeEquipID;
        the<DTBag>().sendFuseEquip(mSent);
    });
    for (int row = 1; row <= ComposeMaterials; ++row) {
        // The tag is read at the tap, so one callback serves whatever material
        // updateComposeMaterial has put in the row.
        addCallBackToGUIButton(bench.widget("IconEqu_", row), [](Widget& icon) {
            showItem(
                {.mode = ItemMode::GETMETHOD, .item = {.itemID = static_cast<int>(icon.tag())}});
        });
    }
}

void ComposeTab::initComposeUI() {
    mDetail.hide();
    // The types count from 1 and the buttons from 0; currentClass() goes the other way.
    mClasses.choose(EQUIPTYPE_OUTSTANDING - 1);
}

void ComposeTab::updateComposePageView() {
    mPieces.clear();
    for (const EquipmentRow* row : the<DTBag>().getCanFuseEquipListByQuality(currentClass())) {
        mPieces.push_back({row->id, 1});
    }
    mPages.show(mPieces);
    // show turns back only when the number of pages changes, and another class may have as many.
    mPages.showFirstPage();
    // Has to follow show, which strips the cells of their children and so of their marks.
    checkComposeRemind();
}

// Works from one list of what can be made now, over all classes. A cell is therefore marked only
// if both the current class and its own place match; places count from 1, cells from 0. Before a
// class has been listed mPieces is empty and no cell is touched.
void ComposeTab::checkComposeRemind() {
    const std::vector<DTBag::FuseChoice> choices = the<DTBag>().getCanFuseEquip();
    setReminder(*mBench.widget("btnCompose"), "composeFlag", !choices.empty());
    for (int each = EQUIPTYPE_HIGHGUALITY; each <= EQUIPTYPE_LEGEND; ++each) {
        setReminder(mClasses.button(each - 1), "qualityBtnFlag",
                    std::ranges::count(choices, each, &DTBag::FuseChoice::qualityType) > 0);
    }
    for (int place = 1; place <= std::ssize(mPieces); ++place) {
        const bool isMarked = std::ranges::any_of(choices, [&](const DTBag::FuseChoice& choice) {
            return choice.qualityType == currentClass() && choice.gridIndex == place;
        });
        setReminder(mPages.cell(place - 1), "gridFlag", isMarked);
    }
}

// Redraws counts and marks but leaves the list alone, so page and selection stay.
void ComposeTab::followItems() {
    updateComposeMaterial();
    checkComposeRemind();
}

void ComposeTab::actionShowComposeDetail(bool isShown) {
    mBench.widget("imgComposeEquip")->setVisible(isShown);
    if (!isShown) return mDetail.slideOut();
    updateComposeDetailView();
    mDetail.slideIn();
}

void ComposeTab::updateComposeDetailView() {
    const int id = selectComposeEquipID;
    const EquipSummary summary = the<FightingPower>().getEquipMainAttInfo(id);
    const int level = the<DTBag>().getLv(id);
    showItemName(&mBench.root, "lab_equipNameC", id);
    setText(&mBench.root, "LabFightingC", summary.fighting);
    const std::string gap(12, ' ');
    std::vector<TipLine> runs = captioned(summary.name, summary.value + gap);
    // An unmet demand is coloured red; the button is left as it is.
    const auto require = [&runs](const char* caption, const std::string& value, bool isMet) {
        const auto added = captioned(caption, value, isMet ? colors::White : colors::Red);
        runs.insert(runs.end(), added.begin(), added.end());
    };
    require("等级", std::to_string(level) + gap, level <= the<DTRole>().mLevel);
    require("职业", the<DTBag>().getProfessionStr(id), the<DTBag>().isForOwnProfession(id));
    showChange(*mBench.widget("PanelAttrC"), runs);
    showFurtherAttributes();
    updateComposeMaterial();
    // The id has to be that of equipment; those in mPieces come from equipment rows.
    showPrice(&mBench.root, "labComposeCost", Currency::Coins, the<DTBag>().isEquip(id)->fuse_cost);
    showPiece(*mBench.widget("imgComposeEquip"), id);
}

void ComposeTab::showFurtherAttributes() {
    const auto further = the<DTBag>().getAdditiveAttribute(selectComposeEquipID);
    // Goes through all the lines, so that a piece with fewer attributes leaves none of the last
    // one's standing.
    for (int index = 0; index < ComposeAttributes; ++index) {
        setText(&mBench.root, "lb_extraAttr_" + std::to_string(index + 1),
                index < std::ssize(further) ? bonusText(further[index]) : "", colors::Green);
    }
}

void ComposeTab::updateComposeMaterial() {
    constexpr float CountSize = 18;
    const std::vector<FuseMaterial> materials = the<DTBag>().getFuseMaterial(selectComposeEquipID);
    for (int row = 1; row <= ComposeMaterials; ++row) {
        // The test for empty ids also guards ids.back() below.
        const bool isThere = row <= std::ssize(materials) && !materials[row - 1].ids.empty();
        mBench.widget("PanelEqu_", row)->setVisible(isThere);
        if (!isThere) continue;
        const auto& [ids, needed] = materials[row - 1];
        // All ids of a row are counted together towards the need; the last one stands for them in
        // icon, name and tag.
        const int held = countInBag(ids);
        Widget* const icon = mBench.widget("IconEqu_", row);
        icon->setTag(ids.back());
        icon->removeAllChildren();
        getItemGrid(*icon, ids.back(), 1);
        showItemName(&mBench.root, "LabEquName_" + std::to_string(row), ids.back());
        std::vector<TipLine> runs = heldOfNeeded(held, needed);
        // 5 held of 5 turns the first run white; 4 of 5 keeps the colour that heldOfNeeded gave.
        if (held >= needed) runs.front().color = colors::White;
        showLine(*mBench.widget("Panel_EquCurNum_", row), runs, CountSize);
    }
}

void ComposeTab::playComposeEffect() {
    // A smithy that was opened after the request knows of no piece.
    if (mSent == 0) return showNotice("合成成功", DoneTip);
    Widget* const picture = mBench.widget("imgComposeEquip");
    // Another may have been chosen since.
    showPiece(*picture, mSent);
    // Closing the detail or changing the class since the request has hidden it.
    picture->setVisible(true);
    mBench.setOn({"btn_Compose", "BtnCloseC"}, false);
    mBench.play({.piece = picture, .atEnd = [this, picture] {
                     showNotice("合成成功", DoneTip);
                     mBench.setOn({"btn_Compose", "BtnCloseC"}, true);
                     // Comes before the detail is closed, since that hides the picture used here.
                     mBench.playEffectGetItem(*picture);
                     updateComposePageView();
                     actionShowComposeDetail(false);
                 }});
}

}  // namespace game
