/*
 * Finds a role's rewards and draws them into numbered cells. Each reward becomes a RewardPair,
 * which picks the icon and is also returned for the flying effect. An empty `kind` in a pair marks
 * an item, and only items get a quality frame and a tap. The two fill functions differ in what
 * they do with kinds that are neither money nor item.
 */
#include "src/ui/activities/rows/RewardCells.h"

#include <ranges>

#include "src/state/bag/DTBag.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/hud/town/UITaskAni.h"
#include "src/ui/items/ItemDetail.h"

namespace game {

using namespace engine;

namespace {

void dressAsItem(Widget& cell, Picture& frame, int itemId) {
    // An item that the bag's data does not know keeps the layout's frame and takes no tap.
    if (!the<DTBag>().getItem(itemId)) return;
    frame.setPicture(the<DTBag>().getQualityTexture(itemId));
    cell.setTouchEnabled(true);
    addCallBackToGUIButton(&cell, [itemId](Widget&) { showItem({.item = {.itemID = itemId}}); });
}

}  // namespace

std::vector<RewardEntry> rewardsOfRole(int rewardId) {
    return rewardsOf(the<Tables>().TB_activityreward.find(rewardId), the<DTRole>().profession);
}

std::string titleOfReward(int rewardId) {
    const ActivityrewardRow* row = the<Tables>().TB_activityreward.find(rewardId);
    return row != nullptr ? row->rewardTitle : "";
}

std::optional<RewardPair> moneyPairOf(const RewardEntry& reward) {
    const auto currency = currencyOfRewardKind(reward.kind);
    if (currency == Currency::Coins) return RewardPair{"gold", 0, reward.count};
    if (currency == Currency::Ingots) return RewardPair{"unbindedGold", 0, reward.count};
    if (currency == Currency::BoundIngots) return RewardPair{"bindedGold", 0, reward.count};
    return std::nullopt;
}

std::optional<RewardPair> rewardPairOf(const RewardEntry& reward) {
    if (reward.kind == ItemRewardKind) return RewardPair{"", reward.item, reward.count};
    // VIP levels have an icon but are left out of moneyPairOf, so they are handled before it.
    if (currencyOfRewardKind(reward.kind) == Currency::VipLevel) {
        return RewardPair{"viplevel", 0, reward.count};
    }
    return moneyPairOf(reward);
}

std::vector<RewardPair> fillRewardCells(const Node* root, int cells,
                                        const std::vector<RewardEntry>& rewards, int offset) {
    std::vector<RewardPair> drawn;
    // Stops at whichever ends first. With four cells, six rewards and offset 4, rewards 4 and 5 go
    // to item_1 and item_2, and the loop ends as 4 + 2 reaches 6.
    for (int index = 0; index < cells && offset + index < std::ssize(rewards); ++index) {
        const RewardEntry& reward = rewards[offset + index];
        const std::string number = std::to_string(index + 1);
        Picture& cell = *partOf<Picture>(root, "item_" + number);
        cell.setVisible(true);
        setText(root, "lab_num" + number, exactAmount(reward.count));
        const auto pair = rewardPairOf(reward);
        // The cell is already visible with its count, but gets no icon and is not returned. The
        // result can thus be shorter than the cells in use, which is why they are numbered by
        // `index`.
        if (!pair) continue;
        // A gift may be announced before this game knows it.
        const std::string icon = UITaskAni::getIcon(*pair);
        setPicture(root, "img_ico" + number, icon)->setVisible(!icon.empty());
        // Here the cell is its own frame, with the icon in a picture apart.
        if (pair->kind.empty()) dressAsItem(cell, cell, pair->itemId);
        drawn.push_back(*pair);
    }
    return drawn;
}

std::vector<RewardPair> FramedCells::fill(const Node* root,
                                          const std::vector<RewardEntry>& rewards) const {
    std::vector<RewardPair> drawn;
    for (const RewardEntry& reward : rewards | std::views::take(count)) {
        // Every reward adds one pair below, so the size of `drawn` also counts the cells.
        const std::string number = std::to_string(drawn.size() + 1);
        // Unlike rewardPairOf this never comes out empty: a VIP level also turns into an item,
        // under whatever id `reward.item` holds.
        const auto pair = moneyPairOf(reward).value_or(RewardPair{"", reward.item, reward.count});
        Picture& cell = *setPicture(root, name + number, UITaskAni::getIcon(pair));
        cell.setVisible(true);
        setText(root, "itemNum" + number, countText(reward.count));
        if (pair.kind.empty()) {
            // The cell holds the icon itself, so the quality goes to the picture behind it.
            dressAsItem(cell, *partOf<Picture>(root, "itemBg" + number), pair.itemId);
        }
        drawn.push_back(pair);
    }
    return drawn;
}

}  // namespace game
