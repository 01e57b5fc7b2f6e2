#include <cmath>

#include "practice/fight/Fight.h"
#include "practice/server/Features.h"

namespace practice {

namespace {

/// Of [[id, hurt, maximum] ...] the maximum is not believed.
template <void (Fight::*Hurt)(Session&, std::int64_t, double)>
void takeHurts(Session& session, const Request& request) {
    const std::shared_ptr<Fight> fight = Fight::of(session);
    if (fight == nullptr) return;
    for (const auto& [place, report] : request.payload.entries()) {
        const double amount = report[2].number();
        if (std::isfinite(amount)) (*fight.*Hurt)(session, report[1].whole(), amount);
    }
}

void takePassives(Session& session, const Request& request) {
    const std::shared_ptr<Fight> fight = Fight::of(session);
    if (fight == nullptr) return;
    for (const auto& [place, report] : request.payload.entries()) {
        fight->relyOn(session, report[1].whole(), report[2].text());
    }
}

void askToRevive(Session& session, const Request& request) {
    if (const std::shared_ptr<Fight> fight = Fight::of(session)) {
        fight->revive(session, request);
    } else {
        session.reply(request, msgno::SCENE_NOT_REBIRTH);
    }
}

}  // namespace

void addFights(Features& features) {
    features.inGame(protocolno::COMMON_MONSTER_HURT, takeHurts<&Fight::hurtMonster>);
    features.inGame(protocolno::COMMON_BARRIER_HURT, takeHurts<&Fight::hurtBarrier>);
    features.inGame(protocolno::COMMON_PLAYER_HURT, takeHurts<&Fight::hurtPlayer>);
    features.inGame(protocolno::COMMON_SCENE_PLAYER_PASSIVE_SKILL, takePassives);
    features.inGame(protocolno::COMMON_SCENE_REBIRTH, askToRevive);
}

}  // namespace practice
