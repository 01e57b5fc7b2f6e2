#include "practice/role/Reward.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

void claimVipGift(Session& session, const Request& request) {
    const game::VIPRow* level = session.tables().TB_VIP.find(whole(request.payload[1]));
    Value basic = session.kept("basic");
    if (level == nullptr || level->id > basic["vip"].whole()) {
        return session.reply(request, msgno::ACTIVE_REWARD_UNEARNED);
    }
    if (basic["vip_data"][level->id].whole() == 1) {
        return session.reply(request, msgno::REWARD_TAKEN);
    }
    basic.at("vip_data").set(level->id, 1);
    session.reply(request, msgno::SUCCESS);
    session.setBasics(Value::table({{"vip_data", basic["vip_data"]}}));
    std::vector<game::ItemCount> gifts;
    for (const auto& [id, count] : level->gift_bag) gifts.push_back({id, count});
    give(session, gifts, Value::table());
}

void openRechargePage(Session& session, const Request& request) {
    session.reply(request, msgno::SUCCESS);
}

}  // namespace

void addVip(Features& features) {
    features.inGame(protocolno::PLAYER_GET_VIP_AWARDS, claimVipGift);
    features.inGame(protocolno::RECHARGE_OPEN_RECHARGE_PAGE, openRechargePage);
}

}  // namespace practice
