/*
 * Turns rewards into scaled cells in a row, and a claim's status into the look of its button. Both
 * forms of `showRewards` end in the one for `RewardPair`, which gets each cell from `rewardCell`
 * and leaves the placing to `fillRow`.
 */
#include "src/ui/common/lines/Rewards.h"

#include <algorithm>

#include "src/rules/items/ItemCatalogue.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

std::shared_ptr<Picture> rewardCell(const RewardPair& reward) {
    if (reward.kind.empty()) return getRewardsGrid(reward.itemId, reward.amount);
    const auto currency = currencyOfRewardKey(reward.kind);
    return currency ? getCurrencyGrid(*currency, reward.amount) : make<Picture>(GridPicture);
}

void showRewards(Node& holder, const std::vector<RewardPair>& rewards, float gap) {
    const Size room = holder.contentSize();
    std::vector<std::shared_ptr<Widget>> cells;
    for (const RewardPair& reward : rewards) {
        const auto cell = rewardCell(reward);
        // So many cells have one gap fewer between them, hence the gap added first: 3 cells in 320
        // with a gap of 10 get 330 / 3 - 10 = 100 each.
        const float width = (room.width + gap) / static_cast<float>(rewards.size()) - gap;
        // The 1 keeps small cells from growing. The scale has to be set before `fillRow`, which
        // measures the scaled widths.
        cell->setScale(std::min(
            {1.0f, room.height / cell->contentSize().height, width / cell->contentSize().width}));
        cells.push_back(cell);
    }
    fillRow(holder, cells, gap);
}

void showRewards(Node& holder, const std::vector<ItemCount>& items, float gap) {
    std::vector<RewardPair> rewards;
    // The empty kind is what makes `rewardCell` take the id as an item's.
    for (const ItemCount& item : items) rewards.push_back({"", item.id, item.count});
    showRewards(holder, rewards, gap);
}

std::string itemTimes(const ItemCount& item) {
    return ItemCatalogue().getName(item.id) + "*" + std::to_string(item.count);
}

Claim claimOf(int status) {
    return status == 1 ? Claim::Ready : status == 2 ? Claim::Taken : Claim::NotYet;
}

void showClaim(Button& button, Claim claim, const std::string& title) {
    setBtnState(&button, claim == Claim::Ready);
    button.setTitle(claim == Claim::Taken ? "已领取" : title);
}

}  // namespace game
