#include "practice/scenes/Place.h"

#include <cmath>
#include <utility>

#include "practice/residents/Residents.h"
#include "practice/role/Growth.h"
#include "practice/role/Sheets.h"
#include "practice/scenes/Footing.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

Value looksOf(Session& session) {
    return Value::table({{"player_id", session.playerId},
                         {"halo_data", session.kept("halo")},
                         {"mount_data", session.kept("mount")}});
}

}  // namespace

const game::Tables& Place::tables() const {
    return mServer.tables();
}

std::vector<Session*> Place::visitors() const {
    std::vector<Session*> found;
    for (const auto& session : mServer.sessions()) {
        if (session->where.place.get() == this) found.push_back(session.get());
    }
    return found;
}

void Place::tell(int message, const Value& payload, const Session* except) const {
    for (Session* const visitor : visitors()) {
        if (visitor->where.isShown && visitor != except) visitor->push(message, payload);
    }
}

void Place::tellOthers(const Session& session, const char* kind, const Value& news) const {
    tell(protocolno::COMMON_SYNC_DATA, Value::table({{kind, Value::list({news})}}), &session);
}

void Place::later(double seconds, std::function<void()> call) {
    mServer.later(seconds, [place = weak_from_this(), call = std::move(call)] {
        if (const auto alive = place.lock()) call();
    });
}

void Place::receive(Session& session, engine::Point wish) {
    const std::shared_ptr<Place> self = shared_from_this();
    leave(session);
    session.where.place = self;
    load(session, wish);
}

void Place::changeMap(int map, engine::Point wish) {
    mMap = map;
    for (Session* const visitor : visitors()) load(*visitor, wish);
}

void Place::load(Session& session, engine::Point wish) {
    session.where.isShown = false;
    session.where.position = footingOn(tables(), mMap, wish);
    Value needs = Value::table({{"map_id", mMap}, {"npc", peopleFor(session)}});
    addNeeds(needs, session);
    session.push(protocolno::COMMON_ENTER_GAME, needs);
}

void Place::show(Session& session) {
    if (std::exchange(session.where.isShown, true)) return;
    session.where.looks = looksOf(session);
    const Value record = recordOf(session.playerId, session.where.position);
    session.push(protocolno::COMMON_FIRST_IN_SCENE, record);

    Value npcs = Value::list({});
    for (const auto& [index, id] : peopleFor(session).entries()) npcs.append(Value::list({id, id}));
    session.push(protocolno::COMMON_FLASH_NPC, npcs);

    Value present = Value::list({});
    for (Session* const other : visitors()) {
        if (other == &session || !other->where.isShown) continue;
        present.append(recordOf(other->playerId, other->where.position));
    }
    if (present.size() > 0) {
        session.push(protocolno::COMMON_SYNC_DATA, Value::table({{"add_player", present}}));
    }
    tellOthers(session, "add_player", record);
    onShown(session);
    if (const int screen = std::exchange(session.where.screen, 0)) session.push(screen);
}

void Place::move(Session& session, engine::Point position) {
    // What a client says while it loads is about the map before.
    if (!session.where.isShown) return;
    position = withinMap(tables(), mMap, position);
    session.where.position = position;
    tellOthers(session, "move_player", Value::list({session.playerId, position.x, position.y}));
    onMoved(session);
}

void Place::updateLooks(Session& session) {
    const Value looks = looksOf(session);
    if (!session.where.isShown || session.where.looks == looks) return;
    const Value before = std::exchange(session.where.looks, looks);
    tellOthers(session, "update_player", looks);
    // A client puts nobody on or off a mount who stands there already, so he comes anew.
    const auto ridden = [](const Value& of) { return of["mount_data"]["cur_mount_id"].whole(); };
    if (ridden(before) == ridden(looks)) return;
    tellOthers(session, "del_player", session.playerId);
    tellOthers(session, "add_player", recordOf(session.playerId, session.where.position));
}

void Place::leave(Session& session) {
    const std::shared_ptr<Place> place = session.where.place;
    if (place == nullptr) return;
    place->onLeaving(session);
    if (session.where.isShown) place->tellOthers(session, "del_player", session.playerId);
    session.where = {};
}

double Place::hpOf(std::int64_t id) const {
    return mServer.shared<Sheets>().maxHpOf(roleOf(mServer, id));
}

Value Place::recordOf(std::int64_t id, engine::Point position, int direction) const {
    const Value role = roleOf(mServer, id);
    const Value& basic = role["basic"];
    const auto section = [&](const char* name) {
        return role[name].isTable() ? role[name] : Value::table();
    };
    const std::vector<int> skills = skillRowsOf(role);
    return Value::list({id, basic["name"], basic["profession"], levelOf(tables(), role),
                        basic["vip"], position.x, position.y, direction, hpOf(id), section("worn"),
                        section("books"),
                        Value::list(std::vector<Value>(skills.begin(), skills.end())),
                        section("halo"), section("mount"), basic["equip_up_data"]});
}

Value Place::peopleFor(Session& session) const {
    const std::string here = std::to_string(mMap);
    const Value won = session.kept("copies");
    Value ids = Value::list({});
    for (const game::NpcRow& person : tables().TB_npc) {
        const bool hasCome = person.unlockLevel == 0 || won.has(person.unlockLevel);
        if (person.sceneId == here && hasCome) ids.append(whole(Value(person.npcId)));
    }
    return ids;
}

Value Place::doors() const {
    Value ids = Value::list({});
    if (const auto* ground = tables().ScenesGridAndDistributeData.find(mMap)) {
        for (const game::DoorPlace& door : ground->doorDistributeData) ids.append(door.id);
    }
    return ids;
}

}  // namespace practice
