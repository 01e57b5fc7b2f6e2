#include "practice/scenes/Town.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "practice/scenes/Strollers.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

constexpr int FirstTown = 18029000;

bool isTownOpen(Role& role, int town) {
    const game::Tables& tables = role.tables();
    const game::WorldMapRow* row = tables.TB_worldMap.find(town);
    if (town == FirstTown || row == nullptr) return town == FirstTown;
    if (row->activeType == game::WorldMapRow::ActiveTypeIs::byQuest) {
        return role.kept("questLog")["done"].has(row->activeQuestId);
    }
    return role.level() >= row->activeLevel;
}

std::shared_ptr<Place> townOn(Server& server, int map) {
    for (const Role* const role : server.rolesInPlay()) {
        const std::shared_ptr<Place>& place = role->where.place;
        if (place != nullptr && place->map() == map) return place;
    }
    return std::make_shared<Town>(server, map);
}

/// A few steps from the landing stage, and beside those who came before, as long as there is room.
engine::Point landingOf(Role& role, int town) {
    constexpr float Depth = 130;
    // So far apart names of four characters can be read.
    constexpr float Apart = 114;
    // The last two are for a crowd. Between them and the others people of the town stand.
    std::array<float, 5> places = {370, 484, 598, 880, 994};
    // Who logs in again stands where he has landed, and not all shall stand at the first then.
    std::ranges::rotate(places.begin(), places.begin() + role.id % 3, places.begin() + 3);
    const std::vector<Role*> others = townOn(role.server(), town)->visitors();
    const auto isTaken = [&](float place) {
        return std::ranges::any_of(others, [&](const Role* other) {
            const engine::Point way = other->where.position - engine::Point{place, Depth};
            return other != &role && std::hypot(way.x, way.y) < Apart;
        });
    };
    const auto* const free = std::ranges::find_if_not(places, isTaken);
    return {free == places.end() ? places.front() : *free, Depth};
}

}  // namespace

Value Town::openTo(Role& role) {
    Value towns = Value::list({});
    for (const game::WorldMapRow& row : role.tables().TB_worldMap) {
        if (isTownOpen(role, row.id)) towns.append(row.id);
    }
    return towns;
}

void Town::setHome(Role& role, int town, engine::Point position) {
    if (!isTownOpen(role, town)) return;
    role.keep("place", Value::table({{"map", town}, {"x", position.x}, {"y", position.y}}));
}

void Town::goHome(Role& role, int screen) {
    if (!isTownOpen(role, whole(role.kept("place")["map"]))) {
        setHome(role, FirstTown, landingOf(role, FirstTown));
    }
    const Value home = role.kept("place");
    const engine::Point position = {static_cast<float>(home["x"].number()),
                                    static_cast<float>(home["y"].number())};
    townOn(role.server(), whole(home["map"]))->receive(role, position);
    role.where.screen = screen;
}

void Town::goTo(Role& role, const Request& request, int town) {
    if (!isTownOpen(role, town)) {
        return request.reply(msgno::SCENE_CLOSED);
    }
    request.reply(msgno::SUCCESS);
    setHome(role, town, landingOf(role, town));
    goHome(role);
}

void Town::travel(Role& role, const Request& request, int map) {
    if (map != 0) return goTo(role, request, map);
    request.reply(msgno::SUCCESS);
    // Whoever leaves a fight may well ask twice, and is loading the town by then.
    if (!role.where.isShown) return;
    // His game has no map of this one. An older version may still have the first.
    setHome(role, FirstTown, landingOf(role, FirstTown));
    goHome(role);
}

void Town::onShown(Role& role) {
    role.push(protocolno::COMMON_ACTIVE_DOOR, doors());
    tellWhereOthersAre(role);
    if (server().settings().strollers) server().shared<Strollers>().showTo(role);
}

/// To the client all newcomers stand in one line until they move.
void Town::tellWhereOthersAre(Role& role) const {
    Value moves = Value::list({});
    for (const Role* const other : visitors()) {
        if (other == &role || !other->where.isShown) continue;
        const engine::Point place = other->where.position;
        moves.append(Value::list({other->id, place.x, place.y}));
    }
    if (moves.size() == 0) return;
    role.push(protocolno::COMMON_SYNC_DATA, Value::table({{"move_player", moves}}));
}

void Town::onMoved(Role& role) {
    setHome(role, map(), role.where.position);
}

}  // namespace practice
