#include "practice/server/Session.h"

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
    int below = 0;
    for (const auto& [key, entry] : value.entries()) below = std::max(below, depthOf(entry));
    return value.isTable() ? below + 1 : 0;
}

}  // namespace

void Session::reply(const Request& request, int code, Value payload) {
    send(request.message, request.id, code, payload);
}

void Session::push(int message, Value payload, int code) {
    send(message, {}, code, payload);
}

void Session::later(double seconds, std::function<void()> call) {
    mServer.later(seconds, engine::whileAlive(this, std::move(call)));
}

World& Session::world() {
    return mServer.world();
}

const game::Tables& Session::tables() const {
    return mServer.tables();
}

game::Time Session::now() const {
    return mServer.calendar().now();
}

Value Session::kept(const std::string& feature) {
    const Value& section = player()[feature];
    return section.isTable() ? section : Value::table();
}

void Session::keep(const std::string& feature, Value value) {
    // A thousand letters are the most that a role comes to.
    constexpr std::size_t LargestRecord = 256 << 10;
    constexpr int DeepestRecord = 16;
    engine::check(
        depthOf(value) <= DeepestRecord && engine::packMessage(value).size() <= LargestRecord,
        "too much to keep as " + feature);
    player().set(feature, std::move(value));
}

void Session::setBasics(const Value& fields) {
    for (const auto& [field, value] : fields.entries()) player().at("basic").set(field, value);
    push(protocolno::PLAYER_UPDATE_BASIC, fields);
}

int Session::level() {
    return levelOf(tables(), player());
}

int Session::profession() {
    return whole(player()["basic"]["profession"]);
}

bool Session::isOnFightMap() const {
    const game::SceneRow* scene =
        where.place ? tables().TB_scene.find(where.place->map()) : nullptr;
    return scene != nullptr && scene->scene_type != game::SceneRow::Scene_typeIs::town;
}

const game::VIPRow* Session::vip() {
    return tables().TB_VIP.find(whole(player()["basic"]["vip"]));
}

void Session::send(int message, const Value& id, int code, const Value& payload) {
    if (mIsAbsent) return;
    mServer.send(*this, Value::table({{"m", message}, {"g", id}, {"r", code}, {"p", payload}}));
}

void tellAll(Server& server, int message, const Value& payload) {
    for (const auto& session : server.sessions()) {
        if (session->playerId != 0) session->push(message, payload);
    }
}

bool isLucky(Session& session, int partsOfAMillion) {
    return session.server().chance().whole(1, game::ChancePerMillion::certain) <= partsOfAMillion;
}

}  // namespace practice
