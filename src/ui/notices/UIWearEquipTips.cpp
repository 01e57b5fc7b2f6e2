#include "src/ui/notices/UIWearEquipTips.h"

#include "src/base/NumberHelpers.h"
#include "src/state/bag/DTBag.h"
#include "src/state/followers/MenuFollowers.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

UIWearEquipTips::UIWearEquipTips(const Value& better) {
    for (const auto& [id, offer] : better.entries()) {
        const int equipId = whole(id);
        if (!the<DTBag>().isEquip(equipId)) continue;
        wearList.push_back({equipId, whole(offer["bag_index"]), offer["add_fighting"].text()});
    }
}

void UIWearEquipTips::onEnter() {
    UIBase::onEnter();
    whenTapped("wearCloseBtn", [this] { close(); });
    whenTapped("wearBtn", [this] { onWear(); });
    showFirst();
    waitForUnlock();
    setUpdate([this](float) { waitForUnlock(); });
}

/// A hand-in may bring a new button too, which is celebrated first.
void UIWearEquipTips::waitForUnlock() {
    const auto* hud = follower<MenuHud>();
    setVisible(hud == nullptr || !hud->isUnlocking());
}

void UIWearEquipTips::showFirst() {
    if (wearList.empty()) return;
    const auto cell = getRewardsGrid(wearList.front().equipId);
    cell->setAnchor({0, 0});
    widget("wearIcon")->removeAllChildren();
    widget("wearIcon")->addChild(cell);
    setText(root, "wearDesc", wearList.front().gain);
}

void UIWearEquipTips::onWear() {
    if (!wearList.empty()) {
        const Offer offer = wearList.front();
        DTBag& bag = the<DTBag>();
        if (!bag.sendWearItem(offer.grid, bag.getDressLocation(offer.equipId))) return;
        wearList.pop_front();
    }
    if (wearList.empty()) return close();
    showFirst();
}

}  // namespace game
