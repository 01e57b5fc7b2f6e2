/*
 * Shows the guild store and buys from it. fetchGoods asks for the store, takeGoods keeps the goods
 * in storeItemTB, and fillCell draws them by index. A tap leads through the item pop-up and the
 * choice of a number to reqBuyItem, whose answer fetches the store again. The index of an entry is
 * also its seat in the order sent to the server, so storeItemTB must keep the order in which the
 * goods came.
 */
#include "src/ui/guild/home/UISociatyStore.h"

#include "src/base/NumberHelpers.h"
#include "src/rules/growth/GuildRules.h"
#include "src/state/bag/DTBag.h"
#include "src/tables/Tables.h"
#include "src/ui/common/Asking.h"
#include "src/ui/common/lines/ItemLines.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/guild/GuildWords.h"
#include "src/ui/items/ItemDetail.h"
#include "src/ui/stack/Taps.h"

namespace game {

using namespace engine;

namespace {

constexpr int StoreColumns = 2;
constexpr Color SoldOut{255, 0, 4};

std::string verdictOnPurchase(int code) {
    // FAILED, like a code without a text of its own, is shown as a lack of room in the bag.
    const std::string text = code != msgno::FAILED ? msgno::get_content(code) : "";
    return text.empty() ? "背包空间不足" : text;
}

}  // namespace

void UISociatyStore::onEnter() {
    UIPanel::onEnter();
    mCells.emplace(
        *widget<ListView>("LVItem"), *loadPart("res/ui/UISociatyStoreItem.json"),
        [this](Widget& cell, RowList::Id, int index) { fillCell(cell, index); }, StoreColumns);
    mNewDay.startDaily([this] { fetchGoods(); });
}

void UISociatyStore::fetchGoods() {
    fetch(protocolno::GUILD_SHOW_SHOP, Value::table(), [this](const Value& answer) {
        if (!isAnsweredWith(answer, msgno::GUILD_SHOW_SHOP_SUCCESS, "获取物品列表失败")) return;
        takeGoods(answer["p"]);
    });
}

void UISociatyStore::takeGoods(const Value& store) {
    storeItemTB.clear();
    for (const auto& [place, goods] : store["shop"].entries()) {
        storeItemTB.push_back({.item_id = whole(goods["item_id"]),
                               .price = amountOf(goods["price"]),
                               .limit_num = countOf(goods["limit_num"]),
                               .total_num = countOf(goods["total_num"])});
    }
    sociatyLv = whole(store["guild_lv"], 1);
    setText(root, "TextMyCon", amountOf(store["con"]));
    // Rounds up to full rows and adds one for the promise: 5 goods give 3 rows, so 8 cells are
    // shown. Cells 0 to 4 hold goods, 5 stays blank, and 6 and 7 are the added row.
    const std::size_t rows = (storeItemTB.size() + StoreColumns - 1) / StoreColumns;
    mCells->showCount((rows + 1) * StoreColumns);
}

void UISociatyStore::fillCell(Widget& cell, std::size_t index) {
    const bool isGoods = index < storeItemTB.size();
    // True for the last row while the guild has a level to rise to; at the highest level that row
    // stays blank.
    const bool isPromise = index + StoreColumns >= mCells->ids().size() &&
                           guildExpToRise(the<Tables>(), sociatyLv).has_value();
    partOf(&cell, "itemPanel")->setVisible(isGoods);
    partOf(&cell, "panelNextLev")->setVisible(isPromise);
    setText(&cell, "TextNextLevOpen", "公会" + std::to_string(sociatyLv + 1) + "级开启");
    if (!isGoods) return;

    const GuildStoreRow& goods = storeItemTB[index];
    setPicture(&cell, "frame", the<DTBag>().getQualityTexture(goods.item_id));
    setPicture(&cell, "IconItem", the<DTBag>().getIcon(goods.item_id));
    showItemName(&cell, "TextName", goods.item_id);
    // A limit of 0 means none, so a remainder of 0 counts as sold out just where there is a limit.
    if (goods.limit_num != 0 && goods.total_num == 0) {
        partOf<Text>(&cell, "TextName")->setTextColor(SoldOut);
    }
    setText(&cell, "TextCon", goods.price);
    partOf(&cell, "PanelLimit")->setVisible(goods.limit_num != 0);
    setText(&cell, "TextCanBuyNum", goods.total_num);
    setText(&cell, "TextLimit", "/" + std::to_string(goods.limit_num));
    whenTappedIn(&cell, "ImgBg", [this, index, goods] { showGoods(index, goods); });
}

void UISociatyStore::showGoods(std::size_t index, const GuildStoreRow& goods) {
    const auto buy = [this, index, goods](UIBase& popup) {
        // The pop-up is held weakly, since it may be closed before a number is chosen. The seat is
        // then compared by item and price, so that he doesn't buy other goods or pay another price
        // than he saw. If they differ nothing is ordered, and the pop-up closes all the same.
        chooseCount(this, {}, [this, index, goods, opened = Weak<UIBase>(&popup)](int count) {
            // Another list may have come meanwhile.
            const bool isStillThere = index < storeItemTB.size() &&
                                      storeItemTB[index].item_id == goods.item_id &&
                                      storeItemTB[index].price == goods.price;
            if (isStillThere) reqBuyItem(index, count);
            if (opened) opened->close();
        });
    };
    showItem({.mode = ItemMode::GUILDSHOP,
              .item = {.itemID = goods.item_id},
              .offer = {.price = goods.price},
              .buttons = {{"购买", whileAlive(this, buy)}}});
}

void UISociatyStore::reqBuyItem(std::size_t index, int count) {
    // Seats count from 1: the goods at index 0 are ordered as seat 1.
    const Value order = Value::table({{"seat_id", index + 1}, {"num", count}});
    ask(protocolno::GUILD_BUY_SHOP, order, [this](const Value& answer) {
        // Without an answer no verdict is shown, but the store is still fetched, as the purchase
        // may have gone through.
        if (!isUnanswered(answer)) showGuildTip(verdictOnPurchase(whole(answer["r"])));
        // What is left of the goods and of the contribution is for the server to say.
        fetchGoods();
    });
}

}  // namespace game
