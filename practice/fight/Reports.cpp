/*
 * Connects the clients' fight messages to the Fight that the role is in. Each handler looks the
 * fight up with Fight::of() and drops the message without an answer when there is none, as a late
 * report may arrive after the fight. The three kinds of hurt share one template that differs just
 * in the Fight method it calls.
 */
#include <cmath>

#include "practice/fight/Fight.h"
#include "practice/server/Features.h"

namespace practice {

namespace {

/// Of [[id, hurt, maximum] ...] the maximum is not believed.
template <void (Fight::*Hurt)(Role&, std::int64_t, double)>
void takeHurts(Role& role, const Request& request) {
    const std::shared_ptr<Fight> fight = Fight::of(role);
    if (fight == nullptr) return;
    // Lists count from 1: [12, 350, 9999] is read as id 12 and hurt 350.
    for (const auto& [place, report] : request.payload.entries()) {
        const double amount = report[2].number();
        // One NaN or infinity would spoil every sum it is added to, so such a report is skipped
        // and the rest still count.
        if (std::isfinite(amount)) (*fight.*Hurt)(role, report[1].whole(), amount);
    }
}

void takePassives(Role& role, const Request& request) {
    const std::shared_ptr<Fight> fight = Fight::of(role);
    if (fight == nullptr) return;
    for (const auto& [place, report] : request.payload.entries()) {
        fight->relyOn(role, report[1].whole(), report[2].text());
    }
}

void revive(Role& role, const Request&) {
    if (const std::shared_ptr<Fight> fight = Fight::of(role)) fight->revive(role);
}

}  // namespace

void addFights(Features& features) {
    features.atLeaving(Fight::payBack);
    features.inGame(protocolno::COMMON_MONSTER_HURT, takeHurts<&Fight::hurtMonster>);
    features.inGame(protocolno::COMMON_BARRIER_HURT, takeHurts<&Fight::hurtBarrier>);
    features.inGame(protocolno::COMMON_PLAYER_HURT, takeHurts<&Fight::hurtPlayer>);
    features.inGame(protocolno::COMMON_SCENE_PLAYER_PASSIVE_SKILL, takePassives);
    features.inGame(protocolno::COMMON_SCENE_REBIRTH, revive);
}

}  // namespace practice
