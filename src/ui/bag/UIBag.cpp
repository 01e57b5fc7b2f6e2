/*
 * Shows the bag in pages of cells beside the hero and what he wears, and follows the events of
 * `DTBag` and `DTRole`. Cells count from 1, and the map of the current tab leads from a cell to a
 * grid, the number by which the bag and its requests know an item. Tabs and events redraw through
 * `drawCell`; taps open the shared pop-ups, whose requests come back as events. Drawing needs the
 * cells, the pager and the tabs, so `onEnter` builds these before it chooses a tab.
 */
#include "src/ui/bag/UIBag.h"

#include "engine/base/Log.h"
#include "engine/data/Json.h"
#include "src/base/NumberHelpers.h"
#include "src/state/attributes/PlayerAttributes.h"
#include "src/state/bag/DTBag.h"
#include "src/state/role/DTRole.h"
#include "src/ui/bag/PowerMark.h"
#include "src/ui/bag/UIBagBatchSale.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/common/motion/Flourish.h"
#include "src/ui/items/UIBagMoney.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

namespace {

/// A way to obtain can lead from the bag back to the bag, and only one bag hears of changes.
void closeOlderBag(const UIBag& bag) {
    UIMgr& screens = the<UIMgr>();
    UIBase* const oldest = screens.getUIByType("UIBag");
    if (oldest == nullptr || oldest == &bag) return;
    screens.closeIfOpen("UIBagItem");
    oldest->close();
}

}  // namespace

void UIBag::onEnter() {
    // Comes before this bag registers for anything, so that the older one is told to close first.
    closeOlderBag(*this);
    UIBase::onEnter();
    UIBagMoney::addTo(*this);
    setUpHero();
    setUpCells();
    setUpButtons();
    // Comes before a tab is chosen, because the tab's callback draws from the bag's maps.
    the<DTBag>().arrangeItem();
    setReplaceMode(false);
    mTabs->choose(All);
    // The redraw is registered ahead of `turnToTakenOff`, which searches `shownGrids`. On a tab
    // that shows only some items, that map holds the new piece only after `initPage` has listed
    // it.
    the<NotifyMgr>().reg(DTBag::GRID_CHANGED, callback<&UIBag::onGridChanged>(this));
    the<NotifyMgr>().reg(DTBag::GRID_CHANGED, callback<&UIBag::turnToTakenOff>(this));
    the<NotifyMgr>().reg(DTBag::USED, callback<&UIBag::onUsed>(this));
    logItems();
    tellGuide();
}

void UIBag::setUpHero() {
    const DTRole& role = the<DTRole>();
    setPicture(root, "imgRole", role.getProfessionTexture());
    setText(root, "labName", role.name);
    mHero.emplace(*widget("hero"));
    // A profession missing from the table gives null, and then no figure is shown.
    if (const auto* hero = the<Tables>().TB_createRole.find(role.profession)) {
        mHero->show(hero->armature, {.scale = 1.2, .y = 14});
    }
    mWorn.emplace(root, "btnBody", [this](int slot) { onBodySlot(slot); });
    mWorn->show(role.mBodyGrid);
    showPower();
    for (const char* event : {DTRole::POWER_CHANGED, DTRole::LEVEL_UP}) {
        the<NotifyMgr>().reg(event, callback<&UIBag::showPower>(this));
    }
    the<NotifyMgr>().reg(DTRole::WORN, callback<&UIBag::onWorn>(this));
}

void UIBag::showPower() {
    setText(root, "labLevel", std::to_string(the<DTRole>().mLevel) + " 级");
    setText(root, "labPower", getCurrentFighting());
}

void UIBag::setUpCells() {
    PageView* const view = widget<PageView>("pagBag");
    mCurrBtnGrid = nullptr;
    mCells = addCellPages(*view, DTBag::DTBAG_PAGE, DTBag::DTBAG_ROW, DTBag::DTBAG_COL,
                          [this](int cell) { onCell(cell); });
    mPager.emplace(
        Pager::Controls{widget("btnLeft"), widget("btnRight"), widget<Text>("labPage"), view},
        [this](int) {
            // Once the page has changed, the piece taken off is no longer followed. Its arrival in
            // the bag could otherwise pull the player away from the page he has turned to.
            mTakenOff.reset();
            showPageDots();
        });
    showPageDots();
    mTabs.emplace(root,
                  std::vector<TabGroup::Tab>{{"btnAll"}, {"btnEquip"}, {"btnMed"}, {"btnOther"}},
                  [this](int) {
                      // The new tab is listed and drawn before the view returns to its first page.
                      initPage();
                      mPager->turnTo(0);
                  });
}

void UIBag::showPageDots() {
    for (int page = 0; page < DTBag::DTBAG_PAGE; ++page) {
        // The pager counts from 0 and the dots from 1: page 0 lights `btnPage1`.
        widget("btnPage" + std::to_string(page + 1))->setBright(page == mPager->page());
    }
}

void UIBag::setUpButtons() {
    whenTapped("btnReturn", [this] { close(); });
    whenTapped("btnArrange", [this] { arrange(); });
    whenTapped("btnBatchSale", [this] { offerBatchSale(); });
    whenTapped("changeBtn", [this] {
        close();
        the<UIMgr>().openByType("UIHeCheng");
    });
    whenTapped("labCancel", [this] { setReplaceMode(false); });
    // It covers the right half, so that the worn slots stay within reach.
    whenTapped("layOcc", [this] { setReplaceMode(false); });
}

// Drawing

std::map<int, int>& UIBag::shownGrids() const {
    // These are the bag's own maps and not copies, and `listTab` writes to them through this
    // reference.
    DTBag& bag = the<DTBag>();
    switch (mTabs->current()) {
        case Equipment: return bag.mEquMap;
        case Consumables: return bag.mIteMap;
        case Materials: return bag.mMatMap;
        default: return bag.mAllMap;
    }
}

void UIBag::listTab() {
    const int tab = mTabs->current();
    // The map of all items is the source for the other three. Cleared like them, it would leave
    // nothing to list.
    if (tab == All) return;
    const DTBag& bag = the<DTBag>();
    std::map<int, int>& listed = shownGrids();
    listed.clear();
    for (const auto& [cell, grid] : bag.mAllMap) {
        const int id = bag.getBagItemID(grid);
        const bool belongs = tab == Equipment     ? bag.isEquip(id) != nullptr
                             : tab == Consumables ? bag.isConsumableClass(id)
                                                  : bag.isMaterialClass(id);
        // Numbers the matches without gaps and in the bag's order: if cells 2, 5 and 9 of the
        // whole bag hold equipment, they become cells 1, 2 and 3 of that tab.
        if (belongs) listed.emplace(listed.size() + 1, grid);
    }
}

void UIBag::initPage() {
    listTab();
    const std::map<int, int>& grids = shownGrids();
    // Goes through all the cells and not just the filled ones, since a cell without a grid has to
    // lose what it showed before.
    for (int cell = 1; cell <= std::ssize(mCells); ++cell) {
        const auto grid = grids.find(cell);
        drawCell(cell, grid == grids.end() ? ItemRecord()
                                           : PointedItem::at({ItemPlace::Bag, grid->second}).item);
    }
    // The text belongs to the tabs that show some of the items. A bag that is empty altogether
    // shows just its cells.
    widget("labNoItems")->setVisible(mTabs->current() != All && grids.empty());
}

/// A tab that shows only some of the items is drawn as a whole.
void UIBag::onGridChanged(const NotifyEvent& change) {
    // An event without data names no cell, so everything is drawn anew. Elsewhere its cell number
    // is used only on the tab of all items, whose numbering it follows.
    if (change.data.isNothing() || mTabs->current() != All) return initPage();
    const int cell = whole(change.data["cell"]);
    // Cells count from 1, so 0 names none; `mCells.at` would throw for it.
    if (cell == 0) return;
    dropHighlight();
    const ItemRecord* item = the<DTBag>().getBagItem(whole(change.data["grid"]));
    drawCell(cell, item ? *item : ItemRecord());
}

/// It may have been a slip, and the page on view might offer him a worse piece instead.
void UIBag::turnToTakenOff(const NotifyEvent& change) {
    const int grid = whole(change.data["grid"]);
    // Waits until a changed grid holds the very piece that was taken off, by ID, strengthening and
    // step. Other changes leave `mTakenOff` as it is for a later event.
    if (!mTakenOff || !PointedItem{{ItemPlace::Bag, grid}, *mTakenOff}.isStillThere()) return;
    mTakenOff.reset();
    for (const auto& [cell, shown] : shownGrids()) {
        // Cells count from 1 and pages from 0. If a page held 20, cell 20 would give 19 / 20 = 0
        // and cell 21 would give 20 / 20 = 1.
        if (shown == grid) mPager->turnTo((cell - 1) / DTBag::DTBAG_GRID_PER_PAGE);
    }
}

void UIBag::drawCell(int cell, const ItemRecord& item) {
    Button& button = *mCells.at(cell - 1);
    button.removeAllChildren();
    // The lock goes by the cell's number alone, before the item is looked at. A usable cell
    // without an item stays bare, as its former content has just been removed.
    if (cell > the<DTBag>().getUsableGridCount()) {
        addCentred(button, createImage("res/ui/GenericUI/G_lock.png"));
    } else if (item.itemCount > 0) {
        addCentred(button, getBagGrid(of(item)));
        if (the<DTBag>().isEquip(item.itemID)) addPowerMark(button, item);
    }
}

void UIBag::onWorn(const NotifyEvent& slot) {
    mWorn->show(the<DTRole>().mBodyGrid);
    showPower();
    // The arrows in the bag compare with what is worn. A change in a slot can therefore turn them
    // on the pieces that fit it, though these have not moved.
    updateBagEquipFightImg(whole(slot.data));
}

/// Slot 0 stands for all of them.
void UIBag::updateBagEquipFightImg(int slot) {
    if (slot == 0 || mTabs->current() != All) return initPage();
    for (const auto& [cell, grid] : the<DTBag>().getAllEquipByDressLocation(slot)) {
        drawCell(cell, PointedItem::at({ItemPlace::Bag, grid}).item);
    }
}

void UIBag::onUsed(const NotifyEvent& used) {
    playUseItem();
    const int itemId = whole(used.data["item"]);
    const Value& items = used.data["items"];
    // The chest screen opens only for a package that gave something. Other items get just the
    // flourish.
    if (!the<DTBag>().isPackage(itemId) || items.size() == 0) return;
    the<UIMgr>().openByType("UIChestShow", Value::table({{"items", items}, {"package", itemId}}));
}

void UIBag::playUseItem() {
    // The flourish plays at the cell marked last; before any tap there is none. It is put on the
    // cell's parent, because `position` is in that space and because `drawCell` removes the
    // children of the cell itself.
    if (mCurrBtnGrid == nullptr) return;
    Flourish{.figure = "26000002",
             .movement = "action",
             .place = mCurrBtnGrid->position() - Point{0, 48}}
        .playOn(*mCurrBtnGrid->parent());
}

void UIBag::dropHighlight() {
    if (mCurrBtnGrid != nullptr) setChosen(*mCurrBtnGrid, false);
}

// What the player does

void UIBag::onCell(int cell) {
    dropHighlight();
    const auto grid = shownGrids().find(cell);
    // A tap on a cell without an item merely takes the mark away. `mTapped` goes on naming the
    // last item.
    if (grid == shownGrids().end()) return;
    mCurrBtnGrid = mCells.at(cell - 1);
    setChosen(*mCurrBtnGrid, true);
    // Kept for `replaceWorn`, which may run much later and so checks it with `isStillThere`.
    mTapped = PointedItem::at({ItemPlace::Bag, grid->second});
    showBagItem(grid->second);
}

void UIBag::onBodySlot(int slot) {
    dropHighlight();
    if (the<DTRole>().getBodyItem(slot) == nullptr) return;
    if (mIsReplaceMode) {
        replaceWorn(slot);
    } else {
        // The piece noted here is what `turnToTakenOff` looks for when the bag reports a change.
        showWornItem(slot, ItemMode::UNDRESS,
                     whileAlive(this, [this](const ItemRecord& piece) { mTakenOff = piece; }));
    }
}

void UIBag::setReplaceMode(bool isOn) {
    mIsReplaceMode = isOn;
    widget("layOcc")->setVisible(isOn);
}

void UIBag::replaceWorn(int slot) {
    // The mode ends whether or not the request can go out, so the cover over the right half never
    // stays behind.
    setReplaceMode(false);
    if (!tellToWaitForBag() && mTapped.isStillThere())
        the<DTBag>().sendWearItem(mTapped.place.index, slot);
}

void UIBag::arrange() {
    constexpr int RestSeconds = 10;
    // News of what he has just sold would be written over the new order.
    if (tellToWaitForBag()) return;
    the<DTBag>().sendArrangeItems();
    // The rest starts with the request and not with its answer. The button is off and shows the
    // seconds left from 10 down; at 0 it works again and has its plain title back.
    mArrangeCD.start(RestSeconds, [button = widget<Button>("btnArrange")](std::int64_t left) {
        setBtnState(button, left == 0);
        button->setTitle(left == 0 ? "整  理" : "整理(" + std::to_string(left) + ")");
    });
}

void UIBag::offerBatchSale() {
    const std::vector<int> grids = UIBagBatchSale::outgrown();
    // Without this test the sale screen would open with nothing to sell. Otherwise it is handed
    // the grids, and nothing is sold from here.
    if (grids.empty()) {
        showNotice("没有适合的物品可以出售", LongTip);
    } else {
        the<UIMgr>().open<UIBagBatchSale>(
            Value::list(std::vector<Value>(grids.begin(), grids.end())));
    }
}

void UIBag::logItems() const {
    std::string line = "UIBag: cell, grid, [id, count, time, strengthened, step]";
    // Adds one line for each entry of `mAllMap`, with its values in the order that the heading
    // gives.
    for (const auto& [cell, grid] : the<DTBag>().mAllMap) {
        line += "\n" + std::to_string(cell) + " " + std::to_string(grid) + " " +
                writeJson(PointedItem::at({ItemPlace::Bag, grid}).item.values());
    }
    log::debug(line);
}

}  // namespace game
