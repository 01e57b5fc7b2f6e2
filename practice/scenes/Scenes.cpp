#include "practice/role/Growth.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "src/base/global.h"

namespace practice {

namespace {

constexpr int FirstTown = 18029000;
constexpr int UsualHealth = 1000;
constexpr int FacingRight = 1;

int health(Session& session) {
    const auto* const growth = growthOf(session.server().tables(), session.player());
    return growth == nullptr ? UsualHealth : static_cast<int>(growth->attributes["maxHp"]);
}

Value sceneRecord(Session& session) {
    const Value basic = session.kept("basic");
    const Value place = session.kept("place");
    return Value::list({session.playerId, basic["name"], basic["profession"],
                        levelOf(session.server().tables(), session.player()), basic["vip"],
                        place["x"].number(400), place["y"].number(200), FacingRight,
                        health(session), session.kept("worn"), session.kept("books"),
                        Value::list({}), session.kept("halo"), session.kept("mount"),
                        basic["equip_up_data"]});
}

bool isTown(const game::Tables& tables, std::int64_t map) {
    const game::SceneRow* const scene = tables.TB_scene.find(static_cast<int>(map));
    return map == FirstTown || (scene != nullptr && scene->scene_type == game::SCENE_TYPE_TOWN);
}

/// The ids of the people who stand on a map.
Value peopleOf(const game::Tables& tables, std::int64_t map) {
    Value people = Value::list({});
    for (const game::NpcRow& person : tables.TB_npc) {
        if (person.sceneId == std::to_string(map)) people.append(Value(person.npcId).whole());
    }
    return people;
}

/// The others on the same map. In a fight everybody is alone.
std::vector<Session*> neighbours(Session& session) {
    std::vector<Session*> found;
    if (session.map == 0 || !isTown(session.server().tables(), session.map)) return found;
    for (const auto& other : session.server().sessions()) {
        if (other.get() != &session && other->map == session.map) found.push_back(other.get());
    }
    return found;
}

/// One kind of news about players: "add_player", "move_player" or "del_player".
void tellNeighbours(Session& session, const char* kind, const Value& news) {
    const Value change = Value::table({{kind, Value::list({news})}});
    for (Session* const other : neighbours(session)) {
        other->push(protocolno::COMMON_SYNC_DATA, change);
    }
}

void leave(Session& session) {
    tellNeighbours(session, "del_player", session.playerId);
    session.map = 0;
}

/// The client loads what the scene needs and then says that it is ready.
void enter(Session& session, std::int64_t map) {
    leave(session);
    session.keep("place", session.kept("place").set("map", map));
    session.push(protocolno::COMMON_ENTER_GAME,
                 Value::table({{"map_id", map},
                               {"npc", peopleOf(session.server().tables(), map)},
                               {"monster", Value::list({})},
                               {"barrier", Value::list({})},
                               {"skill", Value::list({})}}));
}

void enterLast(Session& session) {
    enter(session, session.kept("place")["map"].whole(FirstTown));
}

/// A client that names no map leaves a fight for the town.
void change(Session& session, const Request& request) {
    session.reply(request, msgno::SUCCESS);
    enter(session, request.payload["map_id"].whole(FirstTown));
}

void show(Session& session, const Request& request) {
    session.reply(request, msgno::SUCCESS);
    session.map = session.kept("place")["map"].whole();
    session.push(protocolno::COMMON_FIRST_IN_SCENE, sceneRecord(session));
    session.push(protocolno::COMMON_START_GAME, Value::table({{"first_map", false}}));
    Value people = Value::list({});
    for (const auto& [place, id] : peopleOf(session.server().tables(), session.map).entries()) {
        people.append(Value::list({id, id}));
    }
    session.push(protocolno::COMMON_FLASH_NPC, people);
    Value present = Value::list({});
    for (Session* const other : neighbours(session)) present.append(sceneRecord(*other));
    session.push(protocolno::COMMON_SYNC_DATA, Value::table({{"add_player", present}}));
    tellNeighbours(session, "add_player", sceneRecord(session));
}

void move(Session& session, const Request& request) {
    session.reply(request, msgno::SUCCESS);
    const double x = request.payload["x"].number();
    const double y = request.payload["y"].number();
    session.keep("place", session.kept("place").set("x", x).set("y", y));
    tellNeighbours(session, "move_player", Value::list({session.playerId, x, y}));
}

}  // namespace

void addScenes(Features& features) {
    features.atLogin(enterLast);
    features.atLeaving(leave);
    features.inGame(protocolno::COMMON_SCENE_CHANGE, change);
    features.inGame(protocolno::COMMON_SCENE_COMPLETE, show);
    features.inGame(protocolno::COMMON_CHANGE_POS, move);
}

}  // namespace practice
