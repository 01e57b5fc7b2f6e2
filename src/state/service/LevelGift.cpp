/*
 * Picks one level gift out of the rewards that ActiveMgr holds for the activity, afresh at each
 * call, so it follows the server's news and the role's level without storing anything. Whether the
 * gift is for sale or bought is read from that pick, and the answer is no when there is none.
 */
#include "src/state/service/LevelGift.h"

#include "src/state/role/DTRole.h"
#include "src/tables/Tables.h"

namespace game {

using namespace engine;

bool LevelGift::areOffered() {
    const ActivityStatus* status = the<ActiveMgr>().getStatus(ACTIVITY_TYPE::LEVEL_GIFT);
    return status != nullptr && !status->reward_status.empty();
}

std::optional<LevelGift> LevelGift::current() {
    const ActivityStatus* status = the<ActiveMgr>().getStatus(ACTIVITY_TYPE::LEVEL_GIFT);
    if (status == nullptr) return std::nullopt;
    std::optional<LevelGift> best;
    for (const auto& [id, state] : status->reward_status) {
        const ActivityrewardRow* row = the<Tables>().TB_activityreward.find(id);
        if (row == nullptr || row->rewardConditions > the<DTRole>().mLevel) continue;
        // The map runs by rising id and the comparison is strict, which keeps the lower id on a
        // tie. With gifts for levels 20, 30 and 40, a role of level 35 gets the one for 30.
        if (!best || row->rewardConditions > best->row->rewardConditions) {
            best = LevelGift{row, state, status->instance_id};
        }
    }
    return best;
}

std::optional<int> LevelGift::getCurLevelGiftLevel() {
    const auto gift = current();
    return gift ? std::optional(gift->row->rewardConditions) : std::nullopt;
}

bool LevelGift::isCurLevelGiftHaveBought() {
    const auto gift = current();
    return gift && gift->state == ActivityStatus::HASRECEIVE;
}

bool LevelGift::isShowLevelGiftIcon() {
    const auto gift = current();
    return gift && gift->state == ActivityStatus::ISRECEIVE;
}

}  // namespace game
