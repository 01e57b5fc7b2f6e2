/*
 * Builds the square cells for items, equipment, souls and amounts by stacking centred pictures and
 * adding small labels in the corners. getGrid chooses by kind and getRewardsGrid by id; both end
 * in the same few builders. Icons and labels carry tags, so that callers can find and change them
 * later.
 */
#include "src/ui/common/Grids.h"

#include "engine/draw/TextureCache.h"
#include "src/base/NodeHelpers.h"
#include "src/rules/fight/RowLookups.h"
#include "src/state/bag/DTBag.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

namespace {

// The holder needs its final size before this call, as the middle is worked out once. The holder
// owns the picture; the pointer is only for further settings.
Picture* addInMiddle(Widget& holder, const std::string& picture) {
    Picture* const added = holder.add(make<Picture>(picture));
    const Size size = holder.contentSize();
    added->setPosition({size.width / 2, size.height / 2});
    return added;
}

/// The frame, the icon and the mark of debris.
void addItemLayers(Widget& holder, int itemId) {
    const DTBag& items = the<DTBag>();
    {
        // Ends with the inner block, so that it covers the frame alone and not the icon.
        const TextureFormatScope fullColour;
        addInMiddle(holder, items.getQualityTexture(itemId));
    }
    addInMiddle(holder, items.getIcon(itemId))->setTag(GridIconTag);
    if (items.isDebris(itemId)) addInMiddle(holder, "res/public/bag_debris.png");
}

struct Corner {
    bool right;
    bool top;
};
constexpr Corner BottomRight{true, false};
constexpr Corner TopRight{true, true};
constexpr Corner BottomLeft{false, false};

void addCornerLabel(Widget& holder, const std::string& text, Corner corner, int tag,
                    const std::string& name = "") {
    constexpr float FontSize = 18;
    constexpr float Margin = 6;
    const auto label = createLabel(text, FontSize);
    // Icons are of every colour.
    label->setOutline(2);
    label->setTag(tag);
    label->setName(name);
    const Size box = holder.contentSize();
    // What a late quest brings has ten digits.
    const float room = box.width - 2 * Margin;
    // Only ever shrinks: in a box 100 wide there is room for 88, so a label of 110 is scaled to
    // 0.8.
    if (label->contentSize().width > room) label->setScale(room / label->contentSize().width);
    // Half of the scaled size plus the margin, since the label is placed by its centre. The right
    // and top corners mirror this distance from the far edge.
    const float x = label->contentSize().width * label->scaleX() / 2 + Margin;
    const float y = label->contentSize().height * label->scaleY() / 2 + Margin;
    label->setPosition({corner.right ? box.width - x : x, corner.top ? box.height - y : y});
    holder.addChild(label);
}

// Writes the count in full, whereas getItemGrid stops at 999.
std::shared_ptr<Picture> amountGrid(const std::string& icon, std::int64_t count) {
    auto grid = make<Picture>(GridPicture);
    addInMiddle(*grid, icon)->setTag(GridIconTag);
    addCornerLabel(*grid, std::to_string(count), BottomRight, GridCountTag);
    return grid;
}

void showDetails(Picture& grid, const std::string& screen, int itemId) {
    grid.setTouchEnabled(true);
    addCallBackToGUIButton(&grid, [screen, itemId](Widget&) {
        the<UIMgr>().openByType(screen, Value::table({{"mode", "COMMON"}, {"itemID", itemId}}));
    });
}

}  // namespace

std::shared_ptr<Picture> getGrid(int kind, const GridContent& content) {
    if (kind == GRIDTYPE_ITEM || kind == GRIDTYPE_EQUIP) return getBagGrid(content);
    if (kind == GRIDTYPE_SOUL) return getSoulGrid(content);
    return getResGrid(kind, content);
}

std::shared_ptr<Picture> getRewardsGrid(int id, std::int64_t count) {
    constexpr int LastKind = 20;
    if (id <= LastKind) return getGrid(id, {.itemCount = count});
    // Equipment is asked for first, then props; what is neither is treated as a soul. An id
    // unknown there too gets a cell with an empty icon name. The count isn't passed on for
    // equipment.
    if (the<DTBag>().isEquip(id)) {
        auto grid = getGrid(GRIDTYPE_EQUIP, {.itemID = id});
        showDetails(*grid, "UIBagEquip", id);
        return grid;
    }
    if (the<DTBag>().isProps(id)) {
        auto grid = getGrid(GRIDTYPE_ITEM, {.itemID = id, .itemCount = count});
        showDetails(*grid, "UIBagItem", id);
        return grid;
    }
    return getGrid(GRIDTYPE_SOUL, {.itemID = id, .itemCount = count});
}

std::shared_ptr<Picture> getBagGrid(const GridContent& content) {
    auto grid = make<Picture>(GridPicture);
    if (the<DTBag>().isEquip(content.itemID)) {
        getEquipGrid(*grid, content.itemID, content.itemStr, content.itemStep);
    } else {
        getItemGrid(*grid, content.itemID, content.itemCount);
    }
    return grid;
}

std::shared_ptr<Picture> getResGrid(int kind, const GridContent& content) {
    return amountGrid(getResTexByItemType(kind), content.itemCount);
}

std::shared_ptr<Picture> getCurrencyGrid(Currency currency, std::int64_t amount) {
    return amountGrid(iconOf(currency), amount);
}

std::shared_ptr<Picture> getSoulGrid(const GridContent& content) {
    const SoulRow* soul = getSoul(content.itemID);
    return amountGrid(soul != nullptr ? std::string(soul->icon) : "", content.itemCount);
}

void getItemGrid(Widget& holder, int itemId, std::int64_t count) {
    constexpr std::int64_t MostShown = 999;
    addItemLayers(holder, itemId);
    // 1 and less give no text, 999 is written out and 1000 becomes "999+". The label is added even
    // when empty, so its tag can be found in every item cell.
    const std::string text = count > MostShown ? "999+" : count > 1 ? std::to_string(count) : "";
    addCornerLabel(holder, text, BottomRight, GridCountTag, "labCount");
}

void getEquipGrid(Widget& holder, int itemId, int strengthen, int step) {
    addItemLayers(holder, itemId);
    addCornerLabel(holder, step > 0 ? std::to_string(step) + "阶" : "", TopRight, GridStepTag,
                   "labStep");
    // At the highest level the word replaces the number; below it, 3 gives "+3" and 0 nothing.
    const bool isFull = strengthen >= the<DTBag>().getMaxStrengthen(itemId);
    const std::string level = strengthen > 0 ? "+" + std::to_string(strengthen) : "";
    addCornerLabel(holder, isFull ? "满" : level, BottomLeft, GridStrengthenTag, "labStr");
}

std::string getResTexByItemType(int kind) {
    const auto currency = currencyOfGridKind(kind);
    // Kinds that stand for no currency give an empty path.
    return currency ? iconOf(*currency) : "";
}

std::string iconOf(Currency currency) {
    switch (currency) {
        case Currency::Ingots: return "res/icon/item/1001017.png";
        case Currency::BoundIngots: return "res/icon/item/1001018.png";
        case Currency::Coins: return "res/icon/item/btn_money2.png";
        case Currency::Experience: return "res/icon/item/1001019.png";
        case Currency::Honour: return "res/icon/item/1001020.png";
        case Currency::VipLevel: return "res/icon/item/6000018.png";
        case Currency::TrueQi: return "res/icon/item/true_qi.png";
        case Currency::Stamina: return "res/icon/item/stamina.png";
    }
    return "";
}

void setChosen(Widget& cell, bool isChosen) {
    constexpr int FrameTag = 450;
    constexpr float Beyond = 20;
    // Taken off in either case, so that choosing a cell twice doesn't lay two frames on it.
    cell.removeChildByTag(FrameTag);
    if (!isChosen) return;
    Picture* const frame = addInMiddle(cell, "res/ui/bag/com_grid_item.png");
    frame->setName("chosen");
    frame->setTag(FrameTag);
    frame->setZOrder(FrameTag);
    frame->setNineSlice({30, 30, 2, 2});
    // The frame is centred, so the extra 20 lets it stand out by 10 on each side.
    frame->setContentSize({cell.contentSize().width + Beyond, cell.contentSize().height + Beyond});
}

}  // namespace game
