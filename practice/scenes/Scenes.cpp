/*
 * Ties logins, passing seconds and scene requests to the place each role is in. A login pushes the
 * open towns and leads into a first fight or home. From then on the client asks for a map, reports
 * it loaded and sends positions, and the `Place` in `role.where.place` handles each of these;
 * without a place they come to nothing.
 */
#include <cmath>
#include <limits>

#include "engine/base/Log.h"
#include "practice/copies/Story.h"
#include "practice/scenes/Strollers.h"
#include "practice/scenes/Town.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

void tellNewTowns(Role& role) {
    const Value towns = Town::openTo(role);
    if (towns == role.kept("towns")) return;
    role.keep("towns", towns);
    role.push(protocolno::WORLD_MAP_UPDATE, towns);
}

/// A fight is never taken up again.
void stepIn(Role& role) {
    role.push(protocolno::WORLD_MAP_UPDATE, Town::openTo(role));
    // Level 1 alone is not enough: a role that has a place kept has been in a town before and goes
    // home.
    const bool isNew = !role.record().has("place") && role.level() == 1;
    if (isNew && role.server().settings().firstFights && enterFirstFight(role)) return;
    Town::goHome(role);
}

void enliven(Role& role) {
    Server& server = role.server();
    if (role.seesTown() && server.settings().strollers) server.shared<Strollers>().passSecond(role);
}

void watchLooks(Role& role) {
    if (const auto place = role.where.place) place->updateLooks(role);
}

void change(Role& role, const Request& request) {
    const Value& map = request.payload["map_id"];
    // The copied pointer keeps the place alive through the call: its visitors own it, and
    // travelling may take the last of them away.
    if (const auto place = role.where.place) {
        place->travel(role, request, map.isNothing() ? 0 : whole(map, -1));
    }
}

void complete(Role& role, const Request&) {
    if (const auto place = role.where.place) place->show(role);
}

void walk(Role& role, const Request& request) {
    constexpr double None = std::numeric_limits<double>::quiet_NaN();
    constexpr double Farthest = 1e6;
    const double x = request.payload["x"].number(None);
    const double y = request.payload["y"].number(None);
    // Negated because every comparison with NaN is false, so NaN is dropped here together with
    // infinities and anything from 1e6 on.
    if (!(std::abs(x) < Farthest && std::abs(y) < Farthest)) {
        engine::log::line("dropped a position that is none");
    } else if (const auto place = role.where.place) {
        place->move(role, {static_cast<float>(x), static_cast<float>(y)});
    }
}

}  // namespace

void addScenes(Features& features) {
    features.atLogin(stepIn);
    features.atLeaving(Place::leave);
    features.everySecond(tellNewTowns);
    features.everySecond(watchLooks);
    features.everySecond(enliven);
    features.inGame(protocolno::COMMON_SCENE_CHANGE, change);
    features.inGame(protocolno::COMMON_SCENE_COMPLETE, complete);
    features.inGame(protocolno::COMMON_CHANGE_POS, walk);
}

}  // namespace practice
