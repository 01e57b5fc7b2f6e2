/*
 * Brings a role into a scene in two steps. First enter() notes the map and names it to the client,
 * at login or on a change of scene. When the client reports that it has loaded, show() sends the
 * role's own record and then the start.
 */
#include "practice/Features.h"

namespace practice {

namespace {

constexpr int FirstTown = 18029000;
constexpr int FirstHealth = 1000;
constexpr int FacingRight = 1;

/// The client loads what the scene needs and then says that it is ready.
void enter(Session& session, std::int64_t map) {
    // Noted before the client has loaded, so the next login leads to this map.
    session.kept("place").set("map", map);
    session.push(protocolno::COMMON_ENTER_GAME, Value::table({{"map_id", map},
                                                              {"npc", Value::list({})},
                                                              {"monster", Value::list({})},
                                                              {"barrier", Value::list({})},
                                                              {"skill", Value::list({})}}));
}

void enterLast(Session& session) {
    // A role with no map kept yet starts in the first town.
    enter(session, session.kept("place")["map"].whole(FirstTown));
}

/// A client that names no map leaves a fight for the town.
void change(Session& session, const Request& request) {
    // The answer goes out ahead of the push that names the new map.
    session.reply(request, msgno::SUCCESS);
    enter(session, request.payload["map_id"].whole(FirstTown));
}

// The fields have no names and are told apart by position alone, so their order must not change.
// Where no position is kept, the role stands at 400, 200.
Value sceneRecord(Session& session) {
    const Value& basic = session.player()["basic"];
    const Value& place = session.kept("place");
    return Value::list({session.playerId, basic["name"], basic["profession"],
                        session.player()["level"], basic["vip"], place["x"].number(400),
                        place["y"].number(200), FacingRight, FirstHealth, session.kept("worn"),
                        session.kept("books"), Value::list({}), session.kept("halo"),
                        session.kept("mount"), basic["equip_up_data"]});
}

/// A notice: what follows from it are pushes.
void show(Session& session, const Request&) {
    session.push(protocolno::COMMON_FIRST_IN_SCENE, sceneRecord(session));
    session.push(protocolno::COMMON_START_GAME, Value::table({{"first_map", false}}));
}

}  // namespace

void addScenes(Features& features) {
    features.atLogin(enterLast);
    features.inGame(protocolno::COMMON_SCENE_CHANGE, change);
    features.inGame(protocolno::COMMON_SCENE_COMPLETE, show);
}

}  // namespace practice
