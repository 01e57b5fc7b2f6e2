#include "src/ui/notices/UIWearEquipTips.h"

#include "src/base/NumberHelpers.h"
#include "src/net/results.h"
#include "src/state/bag/CacheWearEquipTips.h"
#include "src/state/bag/DTBag.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/lines/ItemLines.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/hud/UIMainMgr.h"
#include "src/ui/hud/town/UITaskAni.h"
#include "src/ui/notices/FightUpEffect.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/story/PlotMgr.h"

namespace game {

using namespace engine;

namespace {

/// He may have put it on himself before its turn came.
bool isWorn(int itemId) {
    const DTBag& bag = the<DTBag>();
    const EquipmentRow* row = bag.isEquip(itemId);
    return the<DTRole>().getBodyItemID(row->dress_location) == itemId &&
           bag.getItemCountByItemID(itemId) == 0;
}

}  // namespace

void UIWearEquipTips::take(const Value& recommended) {
    for (const auto& [id, told] : recommended.entries()) {
        const EquipmentRow* row = the<DTBag>().isEquip(whole(id));
        if (row == nullptr) continue;
        const Piece piece{row->id, whole(told["bag_index"]), told["add_fighting"].whole()};
        Piece& best = mPieces[row->dress_location];
        if (best.itemID == 0 || piece.gain > best.gain) best = piece;
    }
}

void UIWearEquipTips::onOffered(const NotifyEvent& pieces) {
    take(pieces.data);
    showNext();
}

void UIWearEquipTips::onEnter() {
    isNotCheckIfOpenGuide = true;
    UIBase::onEnter();
    whenTapped("wearCloseBtn", [this] { close(); });
    whenTapped("wearBtn", [this] { onWear(); });
    the<NotifyMgr>().reg(CacheWearEquipTips::OFFERED, callback<&UIWearEquipTips::onOffered>(this));
    setVisible(false);
    // By then it is seen what else the same deed has brought.
    constexpr double Beat = 0.2;
    setUpdate([this, waited = 0.0](float seconds) mutable {
        if ((waited += seconds) > Beat) waitForTurn();
    });
}

/// A fight may begin before its turn has come.
void UIWearEquipTips::onExit() {
    UIBase::onExit();
    if (isVisible()) return;
    Value unseen = Value::table();
    for (const auto& [slot, piece] : mPieces) {
        unseen.set(piece.itemID,
                   Value::table({{"bag_index", piece.grid}, {"add_fighting", piece.gain}}));
    }
    the<CacheWearEquipTips>().offerLater(unseen);
}

/// The hammer lands first, and a hand-in's rewards fly. They may bring a new button too, which is
/// celebrated; and a cut-scene may have begun, or the player reads something else.
void UIWearEquipTips::waitForTurn() {
    const bool isFree = !the<UIMainMgr>().isUnlocking() && !the<PlotMgr>().isPlayState();
    // The power that a piece brings rises over the offer of the next one.
    if (isVisible()) return setVisible(isFree);
    const bool isOnTop = the<UIMgr>().getTopUI() == this;
    if (!isFree || !isOnTop || UITaskAni::isAnyPlaying() || the<FightUpEffect>().isBusy()) return;
    std::erase_if(mPieces, [](const auto& offered) { return isWorn(offered.second.itemID); });
    if (mPieces.empty()) return close();
    showNext();
    setVisible(true);
    tellGuide();
}

void UIWearEquipTips::showNext() {
    if (mPieces.empty()) return;
    const Piece& piece = mPieces.begin()->second;
    const auto cell = getRewardsGrid(piece.itemID);
    cell->setAnchor({0, 0});
    widget("wearIcon")->removeAllChildren();
    widget("wearIcon")->addChild(cell);
    showItemName(root, "wearName", piece.itemID);
    setText(root, "wearDesc", piece.gain);
}

int UIWearEquipTips::gridOf(const Piece& piece) {
    const DTBag& bag = the<DTBag>();
    if (bag.getBagItemID(piece.grid) == piece.itemID) return piece.grid;
    const auto stacks = bag.getItemListByItemID(piece.itemID);
    return stacks.empty() ? piece.grid : stacks.begin()->first;
}

void UIWearEquipTips::onWear() {
    if (!mPieces.empty()) {
        DTBag& bag = the<DTBag>();
        // Until the bag is sorted, nobody knows where the piece lies.
        if (tellToWaitIf(bag.isWaiting())) return;
        const auto [slot, piece] = *mPieces.begin();
        // The bag may not have heard of it yet. But he puts on no other than he sees.
        const int grid = gridOf(piece);
        const int held = bag.getBagItemID(grid);
        const bool isThere = held == 0 || held == piece.itemID;
        if (isThere && !bag.sendWearItem(grid, slot)) return;
        mPieces.erase(slot);
    }
    showNext();
    if (mPieces.empty()) close();
}

}  // namespace game
