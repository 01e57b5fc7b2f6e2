/*
 * Works one town screen after another through Hands, each open already when its function is
 * called, and judges the result by the game's own state. A copy of the bag, the money, the skill
 * points or the fighting strength is taken first and compared at the end, so a tap that changes
 * nothing counts for nothing. The helpers at the top repeat a button, find a cell of the bag or go
 * round the slots of the body; the public functions join them into the work of a whole screen.
 * foodAtHand alone taps nothing and just looks into the bag.
 */
#include "tests/journey/Growing.h"

#include "engine/widget/Widget.h"
#include "src/state/bag/DTBag.h"
#include "tests/journey/Sight.h"

namespace journey {

using engine::Node;

namespace {

/// Taps again and again while it makes him stronger or takes something out of his bag.
bool tapWhileItHelps(Hands& hands, const std::string& button) {
    // The pair holds copies, so it keeps the old strength and the old bag while the game goes on
    // changing its own.
    const auto standing = [] { return std::pair(role().mFight, the<DTBag>().mBagGrid); };
    const auto first = standing();
    // Ends with the first tap that changes nothing, or when the button is gone. With a strength of
    // 100, then 120, then 120 again, the second tap is the last.
    for (auto before = first; hands.tapIfThere(button) && standing() != before;)
        before = standing();
    // Compared with the very first standing, because the loop's own last comparison is a vain one
    // whenever the button stays.
    return standing() != first;
}

/// Turns the bag's pages to that cell, and taps the button of its pop-up that has these words.
void handle(Hands& hands, int cell, const std::string& words) {
    // The tags of the cells in front are the cell numbers, and each turn moves by one page. The
    // bound keeps a cell that never shows up from turning pages for ever.
    for (int turns = 0; turns < DTBag::DTBAG_PAGE; ++turns) {
        const std::vector<const Node*> cells = allInFront("cell");
        if (cells.empty()) throw Stuck("something has come before the bag");
        const auto wanted = std::ranges::find(cells, cell, &Node::tag);
        if (wanted == cells.end()) {
            // With cells 17 to 32 in front, cell 5 is sought to the left and cell 40 to the right.
            hands.tap(cell < cells.front()->tag() ? "btnLeft" : "btnRight");
            continue;
        }
        hands.tap(**wanted);
        // The list was gathered before the tap, so the loop has to end with it: the pop-up may be
        // gone afterwards. The cast is unchecked and needs every node of this name to be a Widget.
        for (const Node* action : allInFront("action")) {
            if (static_cast<const engine::Widget*>(action)->shownText() != words) continue;
            hands.tap(*action);
            break;
        }
        // Either question may follow or not, depending on the item, so neither is insisted on.
        hands.tapIfThere("btnSure");
        hands.agree();
        // What a chest held, for one.
        while (topScreen() != "UIBag" && !topScreen().empty() && !guideInSight()) {
            // Whatever lies over the bag is worn if it offers that, else closed, so that the
            // caller finds the bag in front again.
            if (!hands.tapIfThere("wearBtn")) hands.closeScreen();
        }
        return;
    }
    throw Stuck("the bag has no cell " + std::to_string(cell));
}

bool isFood(int itemId) {
    return the<DTBag>().getEffect(itemId).contains("AddEnergy");
}

/// The words on the button that he would tap; none for what he keeps.
std::string fateOf(int itemId) {
    const DTBag& bag = the<DTBag>();
    // Too high a level, or an item that opens a screen of its own, means that it is kept, whatever
    // else it is.
    if (bag.getLv(itemId) > role().mLevel || !bag.getOpenInterface(itemId).empty()) return "";
    if (bag.isPackage(itemId) || bag.isSoulPackage(itemId)) return "使用";
    // Food is left out, so that tidying the bag does not use it up; useItem can eat it later.
    if (bag.isConsumable(itemId) && bag.isCanUse(itemId) && !isFood(itemId)) return "使用";
    if (!bag.isEquip(itemId)) return "";
    const int worn = role().getBodyItemID(bag.getDressLocation(itemId));
    const int profession = bag.getProfession(itemId);
    // Pairs compare level first and quality second: level 10 with quality 1 beats level 9 with
    // quality 4. An equal piece is not better, and so it is sold.
    const auto worth = [&bag](int id) { return std::pair(bag.getLv(id), bag.getQuality(id)); };
    const bool isBetter = worn == 0 || worth(itemId) > worth(worn);
    // A profession of 0 suits everybody. A better piece for another profession is sold too.
    return isBetter && (profession == 0 || profession == role().profession) ? "穿戴" : "出售";
}

bool raiseListedSkills(Hands& hands) {
    // Only a passive skill makes him stronger at once.
    const std::int64_t before = role().SP;
    for (int pages = 0; pages < 4; ++pages) {
        // The rows are looked up afresh on each round, as a raised skill may lose its flag and the
        // others move up. The place advances just when the tapping brought nothing, so the same
        // place is tried again after a success.
        for (std::size_t place = 0; place < allInFront("skill_updateFlag").size();) {
            const Node* row = allInFront("skill_updateFlag")[place];
            while (row->tag() <= 0) row = row->parent();
            hands.tap(*row);
            if (!tapWhileItHelps(hands, "skillinfo_upgradeBtn")) ++place;
        }
        if (!sees("skill_updateFlag")) break;
        hands.scroll("skill_scrolPan");
    }
    return role().SP < before;
}

/// Each slot in turn, so that they rise evenly.
bool hammerSlots(Hands& hands, const std::string& tab, const std::string& button) {
    constexpr double SecondsABlow = 0.6;
    hands.tap(tab);
    bool hasStruck = false;
    // The exchange clears the flag as a round begins, and a paid blow sets it again. The rounds
    // therefore end with the first in which no slot cost any money.
    for (bool goesOn = true; std::exchange(goesOn, false);) {
        for (int slot = 1; slot <= RoleRecord::DTROLE_BODY_GRID_COUNT; ++slot) {
            if (role().getBodyItem(slot) == nullptr) continue;
            hands.tap("btnBody" + std::to_string(slot));
            // The slot has to be tapped first, since the cost is read from what the screen shows
            // for it.
            if (!canAfford("cost")) continue;
            const std::int64_t money = role().money;
            hands.tap(button);
            hands.wait(SecondsABlow);
            if (role().money < money) goesOn = hasStruck = true;
        }
    }
    return hasStruck;
}

}  // namespace

bool tidyBag(Hands& hands) {
    const DTBag& bag = the<DTBag>();
    const auto first = bag.mBagGrid;
    hands.wait(2);
    // Stops as soon as another screen, such as a guide's, has come over the bag.
    for (int cell = 1; cell <= DTBag::DTBAG_GRID && topScreen() == "UIBag"; ++cell) {
        if (!bag.mAllMap.contains(cell)) continue;
        const int item = bag.getBagItemID(bag.mAllMap.at(cell));
        const std::string fate = item == 0 ? "" : fateOf(item);
        if (fate.empty()) continue;
        const auto before = bag.mBagGrid;
        handle(hands, cell, fate);
        // The loop's own step makes this 1, so the search starts over, because things may have
        // moved to cells already passed. If nothing changed it goes on to the next cell, and a
        // vain tap can't repeat for ever.
        if (bag.mBagGrid != before) cell = 0;
    }
    return bag.mBagGrid != first;
}

bool useItem(Hands& hands, int itemId) {
    const DTBag& bag = the<DTBag>();
    const int held = bag.getItemCountByItemID(itemId);
    if (held == 0) return false;
    // Relies on the item list having an entry whenever the count is above zero, and on that entry
    // having a cell; value() throws otherwise.
    handle(hands, bag.getGridIndex(bag.getItemListByItemID(itemId).begin()->first).value(), "使用");
    return bag.getItemCountByItemID(itemId) < held;
}

int foodAtHand() {
    for (const PropsItemRow* item : the<Tables>().TB_propsItem.byId()) {
        if (isFood(item->id) && the<DTBag>().getItemCountByItemID(item->id) > 0) return item->id;
    }
    return 0;
}

bool raiseSkills(Hands& hands) {
    const bool hasRaised = raiseListedSkills(hands);
    hands.tap("skill_passivityBtn");
    // The call stands before the stored result, as the other way round a success with the first
    // list would skip the second.
    return raiseListedSkills(hands) || hasRaised;
}

bool workAtSmithy(Hands& hands) {
    const bool hasAdvanced = hammerSlots(hands, "btnAdvanced", "btn_advance");
    const bool hasStrengthened = hammerSlots(hands, "btnStrengthen", "btn_strengthen");
    return hammerSlots(hands, "btnRefine", "btn_refine") || hasAdvanced || hasStrengthened;
}

bool synthesise(Hands& hands) {
    const auto before = the<DTBag>().mBagGrid;
    // A mark leads to what the bag suffices for: on a page, then on a heading, then on a recipe.
    for (const std::string page : {"1", "2", "4"}) {
        if (!inFront("menu_he_" + page)) continue;
        hands.tap("menu_" + page);
        // These taps insist: a mark that does not appear leaves him stuck instead of passing for a
        // recipe he can't make.
        for (const char* mark : {"item_one_he", "item_two_he", "heBtn_one"}) hands.tap(mark);
        break;
    }
    return the<DTBag>().mBagGrid != before;
}

bool tendMount(Hands& hands) {
    bool hasGrown = tapWhileItHelps(hands, "btn_upStar");
    if (hasGrown) hands.tapIfThere("btn_show");
    hands.tapIfThere("btn_upLevel");
    return tapWhileItHelps(hands, "img_prop_4") || hasGrown;
}

bool readHeroBook(Hands& hands) {
    return tapWhileItHelps(hands, "btn_up");
}

bool trainHalo(Hands& hands) {
    return tapWhileItHelps(hands, "btn_upLevel");
}

}  // namespace journey
