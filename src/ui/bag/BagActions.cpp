/*
 * Builds the pop-ups of items and turns their buttons into requests to `DTBag`. What was pointed
 * at is recorded when the pop-up is made and bound into its handlers. Before a request goes out,
 * `closeToSend` first looks for unanswered requests, then closes the pop-up and then compares the
 * place with the record. The question about a sale and the choice of a count come before that
 * check, so the time the player takes over them is covered too.
 */
#include "src/ui/bag/BagActions.h"

#include "src/state/attributes/PlayerAttributes.h"
#include "src/state/bag/DTBag.h"
#include "src/state/bag/ItemNotice.h"
#include "src/state/bag/Workshop.h"
#include "src/state/growth/CacheRefineSoul.h"
#include "src/state/growth/CacheSkyBook.h"
#include "src/state/guide/NewGuideMgr.h"
#include "src/state/role/DTRole.h"
#include "src/state/service/CacheMall.h"
#include "src/ui/common/Asking.h"
#include "src/ui/common/Notices.h"
#include "src/ui/items/ItemDetail.h"

namespace game {

using namespace engine;

namespace {

/// Whether a request about that item may go out. The pop-up closes, unless waiting will help.
bool closeToSend(const PointedItem& pointed, UIBase& popup) {
    // While an answer is due the pop-up stays, so that the player can press again. Once it has
    // closed, false means that the item is gone, and the caller drops the request.
    if (tellToWaitForBag()) return false;
    popup.close();
    return pointed.isStillThere();
}

/// Has the player choose how many of the stack `request` is to be about. `deed` is what the button
/// says that sends it.
void sendForCount(const PointedItem& pointed, UIBase& popup, const std::string& deed,
                  void (DTBag::*request)(int, int)) {
    // This first check makes the upper limit right, since that is read from the place as it is
    // now: if 5 of 20 were used since the pop-up opened, he can choose up to 15. The callback
    // checks again, as the stack may change while he chooses.
    if (!pointed.isStillThere()) return popup.close();
    chooseCount(
        &popup, PointedItem::at(pointed.place).item.itemCount,
        [pointed, &popup, request](int count) {
            if (closeToSend(pointed, popup)) (the<DTBag>().*request)(pointed.place.index, count);
        },
        {}, deed);
}

void onBtnWear(const PointedItem& pointed, UIBase& popup) {
    if (!closeToSend(pointed, popup)) return;
    DTBag& bag = the<DTBag>();
    // The request names the slot as well as the grid; the slot follows from the item's ID.
    bag.sendWearItem(pointed.place.index, bag.getDressLocation(pointed.item.itemID));
    the<NewGuideMgr>().checkIfOpenGuide("UIBag");
}

void onBtnUndress(const PointedItem& pointed,
                  const std::function<void(const ItemRecord&)>& takenOff, UIBase& popup) {
    if (!closeToSend(pointed, popup)) return;
    the<DTBag>().sendUndressItem(pointed.place.index);
    // Told once the request is out, without waiting for the answer. Calling an empty
    // `std::function` would throw, hence the test.
    if (takenOff) takenOff(pointed.item);
}

/// Some items are used on a screen of their own.
void onBtnUse(const PointedItem& pointed, UIBase& popup) {
    constexpr int HornChannel = 6;
    if (!closeToSend(pointed, popup)) return;
    const auto goTo = [](const char* screen, const Value& arguments) {
        // The bag closes before the other screen opens. Its pop-up is already closed by
        // `closeToSend`.
        the<Screens>().closeIfOpen("UIBag");
        the<Screens>().openInTown(screen, arguments);
    };
    const std::string screen = the<DTBag>().getOpenInterface(pointed.item.itemID);
    // The two values that lead to a screen send no request from here. With any other value, one
    // piece of the stack is used.
    if (screen == "12") {
        goTo("UIChat", Value::table({{"channel", HornChannel}}));
    } else if (screen == "13") {
        goTo("UISkill", Value::table({{"page", "TYPE_PASSIVITY"}}));
    } else {
        the<DTBag>().sendUseItem(pointed.place.index, 1);
    }
}

void onBtnBatUse(const PointedItem& pointed, UIBase& popup) {
    sendForCount(pointed, popup, "使用", &DTBag::sendUseItem);
}

void onBtnSale(const PointedItem& pointed, UIBase& popup) {
    const ItemRecord& item = pointed.item;
    // What is not equipment goes through the choice of a count. A piece of equipment is sold
    // singly, and the checks below decide whether to ask first.
    if (!the<DTBag>().isEquip(item.itemID)) {
        return sendForCount(pointed, popup, "出售", &DTBag::sendSaleItem);
    }
    const auto sell = [pointed, &popup] {
        if (closeToSend(pointed, popup)) the<DTBag>().sendSaleItem(pointed.place.index, 1);
    };
    // Nothing gives it back, and this button lies right under the one to wear.
    const bool isWorkedOn = item.itemStr > 0 || item.itemStep > 0;
    // Sells without a question only if the piece is neither strengthened nor advanced and would
    // not raise the power. With `itemStr` 0, `itemStep` 0 and a verdict of 1 he is asked because
    // it is better; with `itemStr` 3 he is asked whatever the verdict, and being worked on is the
    // reason given.
    if (!isWorkedOn && isEquipFightUp(item) <= 0) return sell();
    const std::string reason = isWorkedOn ? "已强化或进阶过，" : "穿上会更强，";
    askThen(&popup, std::vector<TipLine>{itemTip(item.itemID), {reason + "\n仍要出售吗？"}}, sell);
}

void showStack(const PointedItem& pointed) {
    const DTBag& bag = the<DTBag>();
    const int id = pointed.item.itemID;
    const bool isEquipment = bag.isEquip(id) != nullptr;
    ItemDetail detail{isEquipment ? ItemMode::WEAR : ItemMode::USE, pointed.item};
    const auto offer = [&](bool isOffered, auto handler, ItemPopupButton button) {
        // A count of 0 comes from `showFirstStackOf` when the bag holds none. The pop-up then
        // describes the item but has no buttons.
        if (!isOffered || pointed.item.itemCount <= 0) return;
        // Binds a copy of the pointed item as the first argument, which leaves a handler that
        // takes just the pop-up. So each handler offered here has to take these two, in this
        // order.
        button.handler = std::bind_front(handler, pointed);
        detail.buttons.push_back(std::move(button));
    };
    offer(isEquipment, onBtnWear, {.title = "穿戴", .needsLevel = true});
    offer(bag.isCanUse(id), onBtnUse, {.title = "使用", .needsLevel = true});
    offer(bag.isCanBatchUse(id), onBtnBatUse,
          {.title = "批量使用", .needsLevel = true, .isPlain = true});
    offer(isEquipment || bag.isCanSale(id), onBtnSale, {.title = "出售"});
    showItem(std::move(detail));
}

}  // namespace

PointedItem PointedItem::at(const ItemPlace& place) {
    // Any place outside the bag is looked up on the body. An empty one gives a fresh record
    // instead of a null pointer, so callers need not test for it.
    const ItemRecord* item = place.where == ItemPlace::Bag ? the<DTBag>().getBagItem(place.index)
                                                           : the<DTRole>().getBodyItem(place.index);
    return {place, item ? *item : ItemRecord()};
}

bool PointedItem::isStillThere() const {
    const ItemRecord now = at(place).item;
    // The item is looked for at its old place only: one that has moved to another grid counts as
    // gone. The count merely has to be above 0.
    return now.itemCount > 0 && now.itemID == item.itemID && now.itemStr == item.itemStr &&
           now.itemStep == item.itemStep;
}

bool tellToWaitForBag() {
    const GnetMgr& line = the<GnetMgr>();
    // Each of these can still change what lies in the bag or on the body when its answer comes.
    // The last two are messages that are awaited on the line itself. A new feature that moves
    // items has to be added here.
    return tellToWaitIf(the<DTBag>().isWaiting() || the<CacheRefineSoul>().isWaiting() ||
                        the<CacheSkyBook>().isWaiting() || the<Workshop>().isWaiting() ||
                        the<CacheMall>().isBuying() || line.isDue(protocolno::BAG_ITEM_CHANGE) ||
                        line.isDue(protocolno::PLAYER_EQUIP_UPDATE));
}

void showBagItem(int grid) {
    showStack(PointedItem::at({ItemPlace::Bag, grid}));
}

void showFirstStackOf(int itemId) {
    const std::map<int, ItemRecord> stacks = the<DTBag>().getItemListByItemID(itemId);
    // The map is ordered by grid, so its first entry is the lowest one. With no stack, the record
    // carries just the ID, and its missing count keeps the buttons away.
    stacks.empty() ? showStack({{}, {.itemID = itemId}}) : showBagItem(stacks.begin()->first);
}

void showWornItem(int slot, ItemMode mode, std::function<void(const ItemRecord&)> takenOff) {
    const auto pointed = PointedItem::at({ItemPlace::Body, slot});
    showItem({.mode = mode,
              .item = pointed.item,
              .buttons = {{"脱下", std::bind_front(onBtnUndress, pointed, std::move(takenOff))}}});
}

}  // namespace game
