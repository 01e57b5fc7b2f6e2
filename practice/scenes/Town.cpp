#include "practice/scenes/Town.h"

#include <algorithm>

#include "practice/server/Server.h"

namespace practice {

namespace {

constexpr int FirstTown = 18029000;
/// A few steps from the landing stage.
constexpr engine::Point Landing = {490, 130};

bool isTownOpen(Session& session, int town) {
    const game::Tables& tables = session.tables();
    const game::WorldMapRow* row = tables.TB_worldMap.find(town);
    if (town == FirstTown || row == nullptr) return town == FirstTown;
    if (row->activeType == game::WorldMapRow::ActiveTypeIs::byQuest) {
        return session.kept("questLog")["done"].has(row->activeQuestId);
    }
    return session.level() >= row->activeLevel;
}

std::shared_ptr<Place> townOn(Server& server, int map) {
    for (const auto& session : server.sessions()) {
        const std::shared_ptr<Place>& place = session->where.place;
        if (place != nullptr && place->map() == map) return place;
    }
    return std::make_shared<Town>(server, map);
}

}  // namespace

Value Town::openTo(Session& session) {
    Value towns = Value::list({});
    for (const game::WorldMapRow& row : session.tables().TB_worldMap) {
        if (isTownOpen(session, row.id)) towns.append(row.id);
    }
    return towns;
}

void Town::setHome(Session& session, int town, engine::Point position) {
    if (!isTownOpen(session, town)) return;
    session.keep("place", Value::table({{"map", town}, {"x", position.x}, {"y", position.y}}));
}

void Town::goHome(Session& session, int screen) {
    if (!isTownOpen(session, whole(session.kept("place")["map"]))) {
        setHome(session, FirstTown, Landing);
    }
    const Value home = session.kept("place");
    const engine::Point position = {static_cast<float>(home["x"].number(Landing.x)),
                                    static_cast<float>(home["y"].number(Landing.y))};
    townOn(session.server(), whole(home["map"]))->receive(session, position);
    session.where.screen = screen;
}

void Town::goTo(Session& session, const Request& request, int town) {
    if (!isTownOpen(session, town)) {
        return session.reply(request, msgno::SCENE_CLOSED);
    }
    session.reply(request, msgno::SUCCESS);
    setHome(session, town, Landing);
    goHome(session);
}

void Town::travel(Session& session, const Request& request, int map) {
    if (map != 0) return goTo(session, request, map);
    session.reply(request, msgno::SUCCESS);
    // Whoever leaves a fight may well ask twice, and is loading the town by then.
    if (session.where.isShown) goHome(session);
}

void Town::onShown(Session& session) {
    session.push(protocolno::COMMON_ACTIVE_DOOR, doors());
}

void Town::onMoved(Session& session) {
    setHome(session, map(), session.where.position);
}

}  // namespace practice
