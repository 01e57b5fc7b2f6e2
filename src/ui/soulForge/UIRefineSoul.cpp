/*
 * Runs the screen on which pieces are forged and pills brewed from souls. A tab fills the list
 * with pieces or pills, choosing a cell has mRecipe describe it, and compose sends it to the
 * server; playRefineSoulEffect then plays the making, and showResult tells how it went. mPieces
 * and mPills mirror the live cells of the list, and mCell is the index into whichever is filled.
 * Changes of items are passed over while an answer or the effect is pending; showResult catches up
 * with them through refresh.
 */
#include "src/ui/soulForge/UIRefineSoul.h"

#include <algorithm>

#include "src/base/NumberHelpers.h"
#include "src/rules/items/SmithyRules.h"
#include "src/state/role/DTRole.h"
#include "src/ui/bag/BagActions.h"
#include "src/ui/common/Asking.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lists/ScrollArrows.h"
#include "src/ui/common/motion/Flight.h"
#include "src/ui/common/motion/Flourish.h"
#include "src/ui/items/UIBagMoney.h"
#include "src/ui/smithy/Smithing.h"
#include "src/ui/soulForge/SoulLooks.h"

namespace game {

using namespace engine;

namespace {

constexpr Color IdleSubTab{255, 212, 120};
/// A list of pieces is filled up with empty cells.
constexpr int LeastCells = 4;

void showItemIn(Button& cell, int itemId) {
    showFramed(cell, the<DTBag>().getQualityTexture(itemId), the<DTBag>().getIcon(itemId));
}

int forgeClassOf(int itemId) {
    if (the<DTBag>().isArmor(itemId)) return CacheRefineSoul::Armor;
    return the<DTBag>().isJewelry(itemId) ? CacheRefineSoul::Jewelry : CacheRefineSoul::Weapon;
}

}  // namespace

// All three keys are needed; if one is missing, nothing is preselected and the first class is
// opened. A place other than the body counts as the bag.
UIRefineSoul::UIRefineSoul(const Value& selectItem) {
    if (!selectItem.has("pos") || !selectItem.has("gridId") || !selectItem.has("itemID")) return;
    const bool isWorn = whole(selectItem["pos"]) == ItemPlace::Body;
    mPreselected = {{isWorn ? ItemPlace::Body : ItemPlace::Bag, whole(selectItem["gridId"])},
                    {.itemID = whole(selectItem["itemID"])}};
}

void UIRefineSoul::onEnter() {
    UIBase::onEnter();
    UIBagMoney::addTo(*this);
    whenTapped("btnReturn", [this] { close(); });
    whenTapped("btn_xuexi", [this] { learn(); });
    whenTapped("btn_duanzao", [this] { compose(); });
    mRecipe.emplace(*root);
    mList.emplace(*widget<ListView>("listview_item"), *widget<Button>("btn_lianyao_cell"),
                  [this](int cell) { showEntry(cell); });
    using Tabs = std::vector<TabGroup::Tab>;
    mClasses.emplace(
        root, Tabs{{"btn_wuqi"}, {"btn_fangju"}, {"btn_shipin"}},
        [this](int) { createForgeList(0); }, IdleSubTab);
    mQualities.emplace(
        root, qualityTabs(), [this](int tab) { createPharmaceuticalList(tab + 1); }, IdleSubTab);
    mTabs.emplace(
        root, Tabs{{"tab_duanzao", "pan_tab_duanzao"}, {"tab_liandan", "pan_tab_liandan"}},
        [this](int tab) { showUIByType(static_cast<UIRefineSoulTabIndex>(tab + 1)); },
        colors::OldGold);
    widget("tab_liandan")->setVisible(false);
    // Choosing a tab at once fills the list and the recipe through the other groups, so it comes
    // after these have been made.
    mTabs->choose(0);
    for (const char* event : {CacheRefineSoul::CHANGED, DTBag::GRID_CHANGED, DTRole::WORN}) {
        the<NotifyMgr>().reg(event, callback<&UIRefineSoul::onItemsChanged>(this));
    }
    the<NotifyMgr>().reg(CacheRefineSoul::FORGED, callback<&UIRefineSoul::onForged>(this));
    the<NotifyMgr>().reg(CacheRefineSoul::BREWED, callback<&UIRefineSoul::onBrewed>(this));
}

void UIRefineSoul::onItemsChanged() {
    if (!mBrew && !the<CacheRefineSoul>().isWaiting()) refresh();
}

void UIRefineSoul::refresh() {
    if (currentTabIndex != UIRefineSoulTabIndex::Forge) return;
    const ForgeCandidate* piece = chosenPiece();
    // A copy, because createForgeList replaces mPieces and would leave the pointer dangling. The
    // same cell is chosen first, then the same piece if it has moved: when the piece of cell 3 has
    // moved up by one, 3 is chosen and then 2. If it is gone or has become another item, the cell
    // stays.
    const ForgeCandidate chosen = piece ? *piece : ForgeCandidate();
    createForgeList(mCell);
    choose(chosen);
}

// The lists

void UIRefineSoul::showUIByType(UIRefineSoulTabIndex tab) {
    currentTabIndex = tab;
    const bool isForge = tab == UIRefineSoulTabIndex::Forge;
    // Both are emptied because mPieces decides what a cell means: as long as it has an entry at
    // mCell, showEntry and compose take that for a forge piece.
    mPieces.clear();
    mPills.clear();
    Button* const action = widget<Button>("btn_duanzao");
    action->setTitle(isForge ? "锻造" : "炼丹");
    setBtnState(action, true);
    if (isForge) {
        initForgePage();
    } else {
        mQualities->choose(0);
    }
}

void UIRefineSoul::initForgePage() {
    if (!mPreselected) return mClasses->choose(0);
    // Classes count from 1, tabs from 0. Choosing the class fills mPieces, in which `choose` then
    // looks.
    mClasses->choose(forgeClassOf(mPreselected->item.itemID) - 1);
    choose(*mPreselected);
}

// Place and item must both match; without a match the present choice stays.
void UIRefineSoul::choose(const ForgeCandidate& wanted) {
    const auto found = std::ranges::find_if(mPieces, [&wanted](const ForgeCandidate& piece) {
        return piece.place == wanted.place && piece.item.itemID == wanted.item.itemID;
    });
    if (found != mPieces.end()) mList->choose(static_cast<int>(found - mPieces.begin()));
}

void UIRefineSoul::createForgeList(int cell) {
    mPieces = the<CacheRefineSoul>().getEquipListByType(mClasses->current() + 1);
    mList->clear();
    for (const ForgeCandidate& piece : mPieces) {
        Button& added = mList->add();
        showItemIn(added, piece.item.itemID);
        setText(&added, "labStep", std::to_string(piece.item.itemStep) + "阶");
        setText(&added, "labFull", "满");
    }
    for (int count = mList->size(); count < LeastCells; ++count) mList->addDeaf();
    initScrollView();
    // The list may have become shorter: a cell past its end gives way to the first.
    mCell = cell < mList->size() ? cell : 0;
    if (mPieces.empty()) {
        mRecipe->setDefaultInfo("消耗：？？？");
    } else {
        mList->choose(mCell);
    }
}

void UIRefineSoul::createPharmaceuticalList(int quality) {
    mPills.clear();
    mList->clear();
    for (const int pill : the<CacheRefineSoul>().getPharmaceuticalByQuality(quality)) {
        if (the<CacheRefineSoul>().isLearnedPharmaceuticalRecipe(pill)) {
            mPills.push_back(pill);
            showItemIn(mList->add(), pill);
        } else {
            // Pills not yet learned get a deaf cell and no entry in mPills. showEntry uses the
            // cell's number as an index there, so that number has to count live cells alone: with
            // just the second pill unlearned, the third is mPills[1].
            setText(&mList->addDeaf(), "labUnknown", "？？？");
        }
    }
    initScrollView();
    if (mPills.empty()) {
        mRecipe->setDefaultInfo("成功率：？？？");
    } else {
        mList->choose(0);
    }
}

void UIRefineSoul::initScrollView() {
    ListView* const list = widget<ListView>("listview_item");
    list->layOut();
    showScrollArrows(*list, *widget("img_arrowsup"), *widget("img_arrowsdown"));
}

void UIRefineSoul::showEntry(int cell) {
    mCell = cell;
    if (const ForgeCandidate* piece = chosenPiece()) {
        mRecipe->createForgeRightPage(*the<DTBag>().isEquip(piece->item.itemID));
    } else {
        mRecipe->createPharmaceuticalRightPage(*the<Tables>().TB_pharmaceutical.find(mPills[cell]));
    }
}

// Learning and making

const ForgeCandidate* UIRefineSoul::chosenPiece() const {
    return mCell < std::ssize(mPieces) ? &mPieces[mCell] : nullptr;
}

void UIRefineSoul::learn() {
    const ForgeCandidate* piece = chosenPiece();
    if (piece == nullptr) return;
    const DTBag& bag = the<DTBag>();
    const int scroll = bag.isEquip(piece->item.itemID)->scroll_id;
    // Carries the scroll's id rather than the piece, since the list may be rebuilt before the
    // player confirms.
    const auto request = [scroll] {
        the<CacheRefineSoul>().client2ServerLearnRefineSoulData(scroll);
    };
    if (bag.getItemCountByItemID(scroll) > 0) return request();
    const std::string price = std::to_string(smithy::RecipePrice);
    askThen(this,
            ConfirmContent{.showType = ConfirmContent::ItemAndText,
                           .textContent = "需要花费 " + price + "绑元 " + "购买" + "学习锻造么！",
                           .imgItem = {bag.getIcon(scroll), bag.getName(scroll)}},
            request);
}

void UIRefineSoul::compose() {
    if (const ForgeCandidate* piece = chosenPiece()) {
        if (tellToWaitForBag()) return;
        const auto& [id, count, time, level, step] = piece->item;
        // The list may be older than the bag. Refreshing replaces mPieces, to which `piece` and
        // the names above refer, so nothing of them may be used afterwards.
        if (!PointedItem{piece->place, piece->item}.isStillThere()) return refresh();
        // The server would raise it by a step, for stones that this screen doesn't name.
        if (the<CacheRefineSoul>().isEquipCanForge(id, level, step)) {
            return showNotice("这件还能进阶，进阶到顶才能锻造");
        }
        // Remembered before the request, as showResult needs the product when mPieces may have
        // changed.
        resoulItemId = the<DTBag>().isEquip(id)->forge_goal_id;
        the<CacheRefineSoul>().client2ServerComposeRefineSoulDataEquip(id, piece->place);
    } else if (mCell < std::ssize(mPills) && !the<CacheRefineSoul>().isWaiting()) {
        resoulItemId = mPills[mCell];
        the<CacheRefineSoul>().client2ServerComposeRefineSoulData(resoulItemId, 1);
    }
}

void UIRefineSoul::playRefineSoulEffect(bool isMade) {
    // As long as mBrew is set, onItemsChanged leaves the list alone; the button stays off until
    // showResult.
    mBrew = the<FightUpEffect>().hold();
    setBtnState(widget("btn_duanzao"), false);
    const Widget* const place = widget("pos_refineeffect");
    Flourish{.figure = "26000018",
             .place = place->position(),
             .z = 3,
             .atEnd = [this, isMade] { showResult(isMade); }}
        .playOn(*place->parent());
}

void UIRefineSoul::showResult(bool isMade) {
    constexpr double Seconds = 2;
    mBrew.reset();
    const DTBag& bag = the<DTBag>();
    const std::string work = bag.isEquip(resoulItemId)   ? "锻造"
                             : bag.isProps(resoulItemId) ? "炼丹"
                                                         : "";
    the<Tips>().showRoleTips(
        {{work + (isMade ? "成功" : "失败"), isMade ? colors::White : colors::Red}}, Seconds);
    showOutcome(*widget("btn_lianyao_cell_select"), isMade);
    if (isMade && resoulItemId != 0) playEffectGetItem();
    refresh();
    setBtnState(widget("btn_duanzao"), true);
}

void UIRefineSoul::playEffectGetItem() {
    const Widget* const result = widget("btn_lianyao_cell_select");
    const auto copy = std::static_pointer_cast<Button>(result->clone());
    // The cell may show another entry by now, or have been hidden by setDefaultInfo, so the copy
    // is given the product's pictures and made visible.
    showItemIn(*copy, resoulItemId);
    copy->setVisible(true);
    flyToBag(*this, copy, *result);
}

}  // namespace game
