/*
 * Splits goods into stacks, builds a cell for each and lays them in one row inside a scrolling
 * list. A cell takes its icon and quality from the item catalogue or, failing that, from the soul
 * table.
 */
#include "src/ui/copies/GoodsCells.h"

#include <algorithm>

#include "engine/widget/Widgets.h"
#include "src/base/NodeHelpers.h"
#include "src/rules/fight/RowLookups.h"
#include "src/rules/items/ItemCatalogue.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

std::vector<ItemCount> stacksOf(const std::vector<ItemCount>& goods) {
    constexpr int FullStack = 999;
    constexpr std::size_t MostStacks = 200;
    std::vector<ItemCount> stacks;
    for (const ItemCount& item : goods) {
        // A count of 2500 becomes 999, 999 and 502. A count of 0 or less gives no stack, and
        // whatever lies beyond 200 stacks is not shown.
        for (int left = item.count; left > 0 && stacks.size() < MostStacks; left -= FullStack) {
            stacks.push_back({item.id, std::min(left, FullStack)});
        }
    }
    return stacks;
}

std::shared_ptr<Widget> makeGoodsCell(const ItemCount& stack) {
    const ItemCatalogue items;
    std::string icon;
    int quality = 1;
    // Items come before souls when an id is looked up; an id found in neither keeps an empty icon
    // and quality 1.
    if (const auto item = items.getItem(stack.id)) {
        icon = item->icon;
        quality = item->quality;
    } else if (const SoulRow* soul = getSoul(stack.id)) {
        icon = soul->icon;
        quality = soul->quality;
    }
    const auto cell = loadPart("res/ui/ClearingGoodsCell.json");
    setPicture(cell.get(), "background", items.getQualityTextureByQuality(quality));
    Picture* const picture = setPicture(cell.get(), "iconImg", icon);
    if (items.isDebris(stack.id)) addCentred(*picture, make<Picture>("res/public/bag_debris.png"));
    Text* const count = setText(cell.get(), "numTag", stack.count);
    Widget* const unit = partOf(cell.get(), "unit");
    // Placed by the width of the count, so the text must be set first: a count at 90 that is 30
    // wide puts the unit at 58.
    unit->setX(count->x() - count->contentSize().width - 2);
    count->setVisible(stack.count != 1);
    unit->setVisible(stack.count != 1);
    return cell;
}

}  // namespace

void showGoods(ScrollView& list, const std::vector<ItemCount>& goods) {
    constexpr float Gap = 20;
    float left = 0;
    for (const ItemCount& stack : stacksOf(goods)) {
        Widget* const cell = list.inner().add(makeGoodsCell(stack));
        const Size size = cell->contentSize();
        cell->setAnchor({0.5f, 0.5f});
        cell->setPosition({left + size.width / 2, size.height / 2});
        left += size.width + Gap;
    }
    // No gap follows the last cell: three cells 80 wide bring left to 300, and the inner width is
    // 280.
    list.setInnerSize({left - Gap, list.contentSize().height});
}

}  // namespace game
