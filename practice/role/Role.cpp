/*
 * Joins a role to its record in the world, to its player and to the tables. A section is read as a
 * copy with `kept` and written back whole with `keep`, while `setBasics` writes single fields in
 * place and sends just those. The free functions work on a role by its id, on all roles in play,
 * or on tables and chance.
 */
#include "practice/role/Role.h"

#include <algorithm>

#include "engine/base/Errors.h"
#include "engine/data/MessagePack.h"
#include "practice/role/Growth.h"
#include "practice/scenes/Place.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

/// How many tables stand in each other.
int depthOf(const Value& value) {
    // A plain value has depth 0, an empty table 1, and a table within a table 2.
    int below = 0;
    for (const auto& [key, entry] : value.entries()) below = std::max(below, depthOf(entry));
    return value.isTable() ? below + 1 : 0;
}

}  // namespace

void Role::push(int message, const Value& payload, int code) {
    if (mPlayer != nullptr) mPlayer->push(message, payload, code);
}

Value& Role::record() {
    return world().player(id);
}

Value Role::kept(const std::string& feature) {
    const Value& section = record()[feature];
    return section.isTable() ? section : Value::table();
}

void Role::keep(const std::string& feature, Value value) {
    // Hardly any role comes to more than five hundred letters.
    constexpr std::size_t LargestRecord = 256 << 10;
    constexpr int DeepestRecord = 16;
    // Both limits are tested before the write, so a refused value leaves the old section in place.
    // Depth comes first: what is nested too deeply is not even packed.
    engine::check(
        depthOf(value) <= DeepestRecord && engine::packMessage(value).size() <= LargestRecord,
        "too much to keep as " + feature);
    record().set(feature, std::move(value));
}

void Role::setBasics(const Value& fields) {
    for (const auto& [field, value] : fields.entries()) record().at("basic").set(field, value);
    push(protocolno::PLAYER_UPDATE_BASIC, fields);
}

int Role::level() {
    return levelOf(tables(), record());
}

int Role::profession() {
    return whole(record()["basic"]["profession"]);
}

const game::VIPRow* Role::vip() {
    return tables().TB_VIP.find(whole(record()["basic"]["vip"]));
}

bool Role::isOnFightMap() const {
    // Without a place, or on a map that TB_scene lacks, the answer is no, and `earn` announces
    // gains as in a town.
    const game::SceneRow* scene =
        where.place ? tables().TB_scene.find(where.place->map()) : nullptr;
    return scene != nullptr && scene->scene_type != game::SceneRow::Scene_typeIs::town;
}

World& Role::world() {
    return mServer.world();
}

const game::Tables& Role::tables() const {
    return mServer.tables();
}

game::Time Role::now() const {
    return mServer.calendar().now();
}

void workOn(Server& server, std::int64_t id, const std::function<void(Role&)>& work) {
    if (!server.world().players().has(id)) return;
    if (Role* const role = server.playing(id)) return work(*role);
    Role absent(server, id);
    work(absent);
}

void tellAll(Server& server, int message, const Value& payload) {
    for (Role* const role : server.rolesInPlay()) role->push(message, payload);
}

bool isGone(const game::AnyTable& table, int id) {
    return table.size() > 0 && !table.has(id);
}

bool isLucky(Role& role, int partsOfAMillion) {
    // The lowest draw is 1, so 0 parts never succeed and `certain` always does.
    return role.server().chance().whole(1, game::ChancePerMillion::certain) <= partsOfAMillion;
}

}  // namespace practice
