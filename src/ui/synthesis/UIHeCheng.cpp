/*
 * Lists recipes under tabs and headings, shows the chosen one with its materials and price, and
 * sends the request to make it. countAvailable fills isSendHeList, the set of products whose
 * materials are in the bag; the marks and the make buttons both read it, so it is counted before
 * either. A tab builds mEntries, toggle adds recipe rows below a heading, and choose passes the
 * product to showRecipe. A change in the bag recounts and redraws, while a change of the role only
 * renews the price.
 */
#include "src/ui/synthesis/UIHeCheng.h"

#include <algorithm>

#include "src/base/NumberHelpers.h"
#include "src/base/Screens.h"
#include "src/state/bag/DTBag.h"
#include "src/state/bag/Workshop.h"
#include "src/state/role/DTRole.h"
#include "src/ui/bag/BagActions.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/lines/ItemLines.h"
#include "src/ui/common/motion/Flourish.h"
#include "src/ui/items/UIBagMoney.h"
#include "src/ui/smithy/Smithing.h"

namespace game {

using namespace engine;

namespace {

constexpr int Menus = 4;
constexpr int MaterialGrids = 5;
constexpr int ProductGrid = 6;

}  // namespace

UIHeCheng::UIHeCheng(const Value& product) : mWanted(whole(product)) {}

void UIHeCheng::onEnter() {
    UIBase::onEnter();
    UIBagMoney::addTo(*this);
    // Must come before a tab is chosen, because showMenu ends by drawing the marks from this
    // count.
    countAvailable();
    std::vector<TabGroup::Tab> tabs;
    for (int menu = 1; menu <= Menus; ++menu) tabs.push_back({"menu_" + std::to_string(menu)});
    // Tabs count from 0 and menus from 1, so tab 0 shows menu 1.
    mTabs.emplace(root, tabs, [this](int tab) { showMenu(tab + 1); });
    mTabs->choose(0);
    // Follows the default tab, which stays in place when no page lists the wanted product.
    leadTo(mWanted);
    the<NotifyMgr>().reg(DTBag::GRID_CHANGED, callback<&UIHeCheng::onBagChanged>(this));
    the<NotifyMgr>().reg(DTRole::CHANGED, callback<&UIHeCheng::showCost>(this));
    // Whoever taps twice makes two.
    addCallBackToGUIButton(widget("heBtn_one"), [this](Widget&) { synthesize(1); });
    whenTapped("heBtn_ten", [this] { synthesize(10); });
    whenTapped("btnReturn", [this] { close(); });
    whenTapped("changeBtn", [this] {
        close();
        the<Screens>().openByType("UIBag");
    });
}

// What can be made

void UIHeCheng::onBagChanged() {
    countAvailable();
    showMarks();
    showRecipe(selectItmeId);
}

void UIHeCheng::countAvailable() {
    isSendHeList.clear();
    for (const HechengdaojuRow& recipe : the<Tables>().TB_hechengdaoju) {
        // Each material must reach its count: holding 3 and 1 where 3 and 2 are needed is not
        // enough. A recipe without materials counts as available, and the price plays no part.
        const bool isHeld = std::ranges::all_of(recipe.value, [](const ItemCount& material) {
            return the<DTBag>().getItemCountByItemID(material.id) >= material.count;
        });
        if (isHeld) isSendHeList.insert(recipe.id);
    }
}

bool UIHeCheng::isAnyAvailable(const std::vector<int>& products) const {
    return std::ranges::any_of(products, [this](int id) { return isSendHeList.contains(id); });
}

// A mark on a tab or heading means that at least one product beneath it can be made. Folded
// headings have no recipe rows to mark.
void UIHeCheng::showMarks() {
    const auto isAny = [this](const std::vector<int>& ids) { return isAnyAvailable(ids); };
    for (int menu = 1; menu <= Menus; ++menu) {
        const HechengcaidanRow* page = the<Tables>().TB_hechengcaidan.find(menu);
        widget("menu_he_" + std::to_string(menu))
            ->setVisible(page != nullptr && std::ranges::any_of(page->value, isAny));
    }
    for (const Entry& entry : mEntries) {
        partOf(entry.row, "item_one_he")->setVisible(isAny(entry.products));
        for (const auto& [product, row] : entry.recipeRows) {
            partOf(row, "item_two_he")->setVisible(isSendHeList.contains(product));
        }
    }
}

// The list

void UIHeCheng::showMenu(int menu) {
    ListView* const list = widget<ListView>("ListView_159");
    list->removeAllItems();
    // The entries point to rows that have just been removed, so they go together with the list.
    mEntries.clear();
    if (const HechengcaidanRow* page = the<Tables>().TB_hechengcaidan.find(menu)) {
        // The shorter column sets the number of headings, so a name without products, or the
        // reverse, is passed over.
        for (std::size_t at = 0; at < std::min(page->name.size(), page->value.size()); ++at) {
            const auto row = loadPart("res/ui/UIItem_one.json");
            row->setTouchEnabled(true);
            // Captures the position rather than the entry, as mEntries is still growing and its
            // elements may move.
            addCallBackToGUIButton(row.get(), [this, at](Widget&) { toggle(mEntries.at(at)); });
            setText(row.get(), "item_one_name", page->name[at]);
            list->append(row);
            mEntries.push_back({row.get(), page->value[at]});
        }
    }
    list->layOut();
    widget("labNoRecipes")->setVisible(mEntries.empty());
    showMarks();
}

void UIHeCheng::leadTo(int product) {
    for (const HechengcaidanRow& page : the<Tables>().TB_hechengcaidan) {
        for (std::size_t at = 0; at < page.value.size(); ++at) {
            if (std::ranges::count(page.value[at], product) == 0) continue;
            mTabs->choose(page.id - 1);
            // The entries are newly built and folded, so this toggle unfolds the heading and
            // creates the row that is looked up next.
            toggle(mEntries.at(at));
            Widget& row = *mEntries.at(at).recipeRows.at(product);
            ListView* const list = widget<ListView>("ListView_159");
            const float all = list->innerSize().height, view = list->contentSize().height;
            // Brings the row to the middle of the view. With 1000 in all, a view of 400 and the
            // row at 600, it is 100 * 200 / 600, about 33 percent. A list that fits needs no jump,
            // and the test also keeps the divisor above zero.
            if (all > view) list->jumpToPercent(100 * (all - row.y() - view / 2) / (all - view));
            return choose(product, row);
        }
    }
}

void UIHeCheng::toggle(Entry& entry) {
    ListView* const list = widget<ListView>("ListView_159");
    Widget* const arrow = partOf(entry.row, "item_one_turn");
    // The arrow's scale is the only record of the state: positive means folded, and each toggle
    // flips its sign.
    const bool unfolds = arrow->scaleY() > 0;
    arrow->setScaleY(-arrow->scaleY());
    setPicture(entry.row, "Image_Bg",
               unfolds ? "res/ui/heCheng/item_one_right.png" : "res/ui/heCheng/item_one_bg.png");
    // Emptying the map along with the list leaves no pointers to removed rows, and unfolding
    // starts from an empty map.
    for (const auto& [product, row] : std::exchange(entry.recipeRows, {})) {
        list->removeItem(list->indexOf(row));
    }
    if (!unfolds) return;
    // Each goes right below the heading, so the least comes to stand first.
    for (const int product : entry.products) {
        const auto row = makeRecipeRow(product);
        // A product listed twice under one heading gets a single row; the second is made but not
        // inserted.
        if (entry.recipeRows.emplace(product, row.get()).second) {
            list->insert(row, list->indexOf(entry.row) + 1);
        }
    }
    list->layOut();
    showMarks();
}

std::shared_ptr<Widget> UIHeCheng::makeRecipeRow(int product) {
    const auto row = loadPart("res/ui/UIItem_two.json");
    row->setTouchEnabled(true);
    addCallBackToGUIButton(row.get(), [this, product](Widget& tapped) { choose(product, tapped); });
    showItemName(row.get(), "item_two_name", product);
    getItemGrid(*partOf(row.get(), "item_two_icon"), product, 1);
    return row;
}

// The recipe

void UIHeCheng::choose(int product, Widget& row) {
    if (mHighlight) mHighlight->setVisible(false);
    mHighlight = partOf(&row, "item_two_right");
    mHighlight->setVisible(true);
    showRecipe(product);
}

void UIHeCheng::showRecipe(int product) {
    const HechengdaojuRow* recipe = the<Tables>().TB_hechengdaoju.find(product);
    // An unknown product leaves the former selection and its display untouched.
    if (recipe == nullptr) return;
    selectItmeId = product;
    showItemName(root, "labProduct", product);
    showCost();
    showGrid(ProductGrid, product, {std::to_string(recipe->num), colors::Green});
    // Every material grid is visited, so those left from a longer recipe are emptied: with two
    // materials, grids 3 to 5 are cleared.
    for (int index = 0; index < MaterialGrids; ++index) {
        if (index >= std::ssize(recipe->value)) {
            showGrid(index + 1, 0, {});
            continue;
        }
        const auto [id, needed] = recipe->value[index];
        const auto runs = heldOfNeeded(the<DTBag>().getItemCountByItemID(id), needed);
        // Joins the first and last pieces of the held and needed text into one caption, which
        // takes the colour of the first.
        showGrid(index + 1, id, {runs.front().text + runs.back().text, runs.front().color});
    }
}

void UIHeCheng::showCost() {
    const HechengdaojuRow* recipe = the<Tables>().TB_hechengdaoju.find(selectItmeId);
    if (recipe != nullptr) showPrice(root, "labGold", Currency::Coins, recipe->money);
}

/// Item 0 leaves it empty.
void UIHeCheng::showGrid(int number, int itemId, const TipLine& caption) {
    Widget* const grid = widget("grid_" + std::to_string(number));
    setText(root, "gridTxt_" + std::to_string(number), caption.text, caption.color);
    // Clears the former icon, or each refresh would lay another on top.
    grid->removeAllChildren();
    // The tap handler of an earlier item is not removed, so an empty grid is made untouchable
    // instead.
    grid->setTouchEnabled(itemId != 0);
    if (itemId == 0) return;
    getItemGrid(*grid, itemId, 1);
    addCallBackToGUIButton(grid, [itemId](Widget&) { showFirstStackOf(itemId); });
}

void UIHeCheng::synthesize(int times) {
    const int product = selectItmeId;
    if (!isSendHeList.contains(product)) return;
    // Remembers the product that was asked for, so an answer arriving after another recipe was
    // chosen plays nothing over it.
    const auto answered = [this, product](const Value& answer) {
        if (isCallbackSuccess(answer) && product == selectItmeId) playSynthesized();
    };
    the<Workshop>().sendMergeItem(product, times, whileAlive(this, answered));
}

void UIHeCheng::playSynthesized() {
    Widget* const grid = widget("grid_" + std::to_string(ProductGrid));
    // The flourish goes on the grid's parent, at the grid's position, because showGrid removes the
    // grid's children whenever the bag changes.
    showOutcome(*grid, true);
    Flourish{.figure = HammerFigure, .movement = "action3", .place = grid->position()}.playOn(
        *grid->parent());
}

}  // namespace game
