/*
 * Hands out the gift bag of each VIP level once and confirms the opening of the recharge page.
 */
#include "practice/role/Reward.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

// Levels up to the role's own can be claimed in any order: at VIP 3 those with ids 1 to 3, but not
// 4. The claim is stored in "vip_data" before the gifts are given, and a second one finds the 1
// there.
void claimVipGift(Role& role, const Request& request) {
    const game::VIPRow* level = role.tables().TB_VIP.find(whole(request.payload[1]));
    Value basic = role.kept("basic");
    if (level == nullptr || level->id > basic["vip"].whole()) {
        return request.reply(msgno::ACTIVE_REWARD_UNEARNED);
    }
    if (basic["vip_data"][level->id].whole() == 1) {
        return request.reply(msgno::REWARD_TAKEN);
    }
    basic.at("vip_data").set(level->id, 1);
    role.keep("basic", basic);
    request.reply(msgno::SUCCESS);
    std::vector<game::ItemCount> gifts;
    for (const auto& [id, count] : level->gift_bag) gifts.push_back({id, count});
    give(role, gifts, Value::table());
}

void openRechargePage(Role&, const Request& request) {
    request.reply(msgno::SUCCESS);
}

}  // namespace

void addVip(Features& features) {
    features.inGame(protocolno::PLAYER_GET_VIP_AWARDS, claimVipGift);
    features.inGame(protocolno::RECHARGE_OPEN_RECHARGE_PAGE, openRechargePage);
}

}  // namespace practice
