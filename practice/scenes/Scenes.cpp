#include <cmath>
#include <limits>

#include "engine/base/Log.h"
#include "practice/copies/Copies.h"
#include "practice/scenes/Town.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

void tellNewTowns(Session& session) {
    const Value towns = Town::openTo(session);
    if (towns == session.kept("towns")) return;
    session.keep("towns", towns);
    session.push(protocolno::WORLD_MAP_UPDATE, towns);
}

/// A fight is never taken up again.
void stepIn(Session& session) {
    session.push(protocolno::WORLD_MAP_UPDATE, Town::openTo(session));
    const bool isNew = !session.player().has("place") && session.kept("basic")["exp"].whole() == 0;
    if (isNew && session.server().settings().firstFights && enterFirstFight(session)) return;
    Town::goHome(session);
}

void watchLooks(Session& session) {
    if (const auto place = session.where.place) place->updateLooks(session);
}

void change(Session& session, const Request& request) {
    const Value& map = request.payload["map_id"];
    if (const auto place = session.where.place) {
        place->travel(session, request, map.isNothing() ? 0 : whole(map, -1));
    }
}

void complete(Session& session, const Request&) {
    if (const auto place = session.where.place) place->show(session);
}

void walk(Session& session, const Request& request) {
    constexpr double None = std::numeric_limits<double>::quiet_NaN();
    constexpr double Farthest = 1e6;
    const double x = request.payload["x"].number(None);
    const double y = request.payload["y"].number(None);
    if (!(std::abs(x) < Farthest && std::abs(y) < Farthest)) {
        engine::log::line("dropped a position that is none");
    } else if (const auto place = session.where.place) {
        place->move(session, {static_cast<float>(x), static_cast<float>(y)});
    }
}

}  // namespace

void addScenes(Features& features) {
    features.atLogin(stepIn);
    features.atLeaving(Place::leave);
    features.everySecond(tellNewTowns);
    features.everySecond(watchLooks);
    features.inGame(protocolno::COMMON_SCENE_CHANGE, change);
    features.inGame(protocolno::COMMON_SCENE_COMPLETE, complete);
    features.inGame(protocolno::COMMON_CHANGE_POS, walk);
}

}  // namespace practice
