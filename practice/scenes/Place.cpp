/*
 * Runs a map that several roles share and keeps their clients informed of each other. `receive`
 * takes a role out of its former place and calls `load`, which sends what the client needs for the
 * map; `show` then introduces the role and those present to each other. Only after that do `move`
 * and `updateLooks` pass anything on. The place keeps no list of visitors but finds them by
 * `where.place` among the roles in play.
 */
#include "practice/scenes/Place.h"

#include <algorithm>
#include <utility>

#include "practice/residents/Residents.h"
#include "practice/role/Growth.h"
#include "practice/role/Sheets.h"
#include "practice/scenes/Footing.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

Value looksOf(Role& role) {
    return Value::table({{"player_id", role.id},
                         {"halo_data", role.kept("halo")},
                         {"mount_data", role.kept("mount")}});
}

}  // namespace

const game::Tables& Place::tables() const {
    return mServer.tables();
}

std::vector<Role*> Place::visitors() const {
    std::vector<Role*> found;
    for (Role* const role : mServer.rolesInPlay()) {
        if (role->where.place.get() == this) found.push_back(role);
    }
    return found;
}

Role* Place::visitor(std::int64_t id) const {
    const std::vector<Role*> here = visitors();
    const auto found = std::ranges::find(here, id, &Role::id);
    return found == here.end() ? nullptr : *found;
}

void Place::tell(int message, const Value& payload, const Role* except) const {
    for (Role* const visitor : visitors()) {
        // Whoever is still loading is passed over; `show` gives him the state of the others later.
        if (visitor->where.isShown && visitor != except) visitor->push(message, payload);
    }
}

void Place::tellOthers(const Role& role, const char* kind, const Value& news) const {
    // The news is wrapped in a list of one, the same form in which `show` sends several roles.
    tell(protocolno::COMMON_SYNC_DATA, Value::table({{kind, Value::list({news})}}), &role);
}

void Place::later(double seconds, std::function<void()> call) {
    // The weak pointer lets the place end before its time is up, and the call is then dropped.
    // While the call runs, `alive` holds the place.
    mServer.later(seconds, [place = weak_from_this(), call = std::move(call)] {
        if (const auto alive = place.lock()) call();
    });
}

void Place::receive(Role& role, engine::Point wish) {
    // The role's own pointer may be the last one to this place, and `leave` clears it. This copy
    // keeps the place alive until the role holds it again.
    const std::shared_ptr<Place> self = shared_from_this();
    leave(role);
    role.where.place = self;
    load(role, wish);
}

void Place::changeMap(int map, engine::Point wish) {
    // `load` reads `mMap`, so the new map is set first. Nobody leaves: the visitors stay in this
    // place and each loads anew.
    mMap = map;
    for (Role* const visitor : visitors()) load(*visitor, wish);
}

void Place::load(Role& role, engine::Point wish) {
    // From here until `show`, the role's moves are ignored and `tell` passes it over.
    role.where.isShown = false;
    role.where.position = footingOn(tables(), mMap, wish);
    Value needs = Value::table({{"map_id", mMap}, {"npc", peopleFor(role)}});
    addNeeds(needs, role);
    role.push(protocolno::COMMON_ENTER_GAME, needs);
}

void Place::show(Role& role) {
    // A repeated report does nothing, so the others are not told twice of the same arrival.
    if (std::exchange(role.where.isShown, true)) return;
    // The record sent below contains halo and mounts, so these are the looks that `updateLooks`
    // has to compare with.
    role.where.looks = looksOf(role);
    const Value record = sceneRecordOf(role.id, role.where.position);
    role.push(protocolno::COMMON_FIRST_IN_SCENE, record);

    Value npcs = Value::list({});
    for (const auto& [index, id] : peopleFor(role).entries()) npcs.append(Value::list({id, id}));
    role.push(protocolno::COMMON_FLASH_NPC, npcs);

    Value present = Value::list({});
    for (Role* const other : visitors()) {
        // Those still loading are left out here, as they will announce themselves in their own
        // `show`. Thus two roles hear of each other whichever is shown first.
        if (other == &role || !other->where.isShown) continue;
        present.append(sceneRecordOf(other->id, other->where.position));
    }
    if (present.size() > 0) {
        role.push(protocolno::COMMON_SYNC_DATA, Value::table({{"add_player", present}}));
    }
    tellOthers(role, "add_player", record);
    onShown(role);
    // The screen is reset as it is read, so it does not open again after the next `changeMap`.
    if (const int screen = std::exchange(role.where.screen, 0)) role.push(screen);
}

void Place::move(Role& role, engine::Point position) {
    // What a client says while it loads is about the map before.
    if (!role.where.isShown) return;
    // The others get the corrected position, the same that is stored.
    position = withinMap(tables(), mMap, position);
    role.where.position = position;
    tellOthers(role, "move_player", Value::list({role.id, position.x, position.y}));
    onMoved(role);
}

void Place::updateLooks(Role& role) {
    const Value looks = looksOf(role);
    // While the map loads nothing is lost, since `show` takes the looks of that moment.
    if (!role.where.isShown || role.where.looks == looks) return;
    role.where.looks = looks;
    tellOthers(role, "update_player", looks);
}

void Place::leave(Role& role) {
    // This is the place the role is in, which need not be the one whose `receive` called. The copy
    // keeps it alive when clearing `where` drops the last pointer.
    const std::shared_ptr<Place> place = role.where.place;
    if (place == nullptr) return;
    // At this point the role still counts among the visitors and has its position.
    place->onLeaving(role);
    if (role.where.isShown) place->tellOthers(role, "del_player", role.id);
    // This clears the screen and the looks too, so a screen for the next map has to be set
    // afterwards.
    role.where = {};
}

double Place::hpOf(std::int64_t id) const {
    return mServer.shared<Sheets>().maxHpOf(broughtBy(id));
}

Value Place::broughtBy(std::int64_t id) const {
    return recordOf(mServer, id);
}

Value Place::sceneRecordOf(std::int64_t id, engine::Point position, int direction) const {
    const Value record = broughtBy(id);
    const Value& basic = record["basic"];
    const auto section = [&](const char* name) {
        // A section that is not there goes out as an empty table, so that the entry keeps its
        // place and its kind.
        return record[name].isTable() ? record[name] : Value::table();
    };
    const std::vector<int> skills = skillRowsOf(tables(), record);
    // The entries have no names, so their order is part of the message and must not change.
    return Value::list({id, basic["name"], basic["profession"], levelOf(tables(), record),
                        basic["vip"], position.x, position.y, direction, hpOf(id), section("worn"),
                        section("books"),
                        Value::list(std::vector<Value>(skills.begin(), skills.end())),
                        section("halo"), section("mount"), basic["equip_up_data"]});
}

Value Place::peopleFor(Role& role) const {
    const std::string here = std::to_string(mMap);
    const Value won = role.kept("copies");
    Value ids = Value::list({});
    for (const game::NpcRow& person : tables().TB_npc) {
        // People with an unlock level of 0 are there from the start, the others once the role's
        // "copies" has an entry for that level. Two visitors can therefore see different people.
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
