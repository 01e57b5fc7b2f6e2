/*
 * Answers the clients' team requests and keeps the list of rooms in which teams gather. addTeams
 * ties the handlers to protocol numbers; they reach the Hall through the role's server, act on a
 * Room and reply with its record or a message number. rooms() tends the list, dropping closed
 * rooms and having residents open new ones, and ranked and bestFor build on it, while roomOf
 * searches the list as it stands. Handlers that seat a role first take it out of its old room, so
 * that it sits in one at a time.
 */
#include "practice/teams/Hall.h"

#include <algorithm>

#include "practice/fight/Tries.h"
#include "practice/residents/Residents.h"
#include "practice/scenes/Place.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "practice/teams/TeamFight.h"

namespace practice {

namespace {

Hall& hallOf(Role& role) {
    return role.server().shared<Hall>();
}

void leaveRoom(Role& role) {
    // Does nothing for a role without a seat. unseat relies on this check, because it uses the
    // seat number as an index.
    if (Room* const room = hallOf(role).roomOf(role.id)) room->unseat(role.id);
}

/// Whoever has gone off to another fight has left his seat.
void leaveRoomWhenBusy(Role& role) {
    // A team that set out through Room::start has no seats left by then, so this frees the seats
    // of those who entered a fight some other way.
    if (role.where.place != nullptr && !role.where.place->isAtPeace()) leaveRoom(role);
}

void countRooms(Role& role, const Request& request) {
    request.reply(msgno::SUCCESS,
                  Value::table({{"team_num", hallOf(role).rooms().size()},
                                {"left_challenge_count", triesLeft(role, Tries::Team)}}));
}

void listRooms(Role& role, const Request& request) {
    std::vector<const Room*> rooms;
    for (const Room& room : hallOf(role).rooms()) rooms.push_back(&room);
    // Friends look for each other at the top.
    std::ranges::stable_partition(
        rooms, [](const Room* room) { return !Residents::has(room->captain()); });
    Value list = Value::list({});
    std::int64_t place = 0;
    for (const Room* const room : rooms) {
        ++place;
        // Positions count from 1 and both ends belong to the range: 3 and 4 ask for the third and
        // fourth room.
        if (place >= request.payload[1].whole() && place <= request.payload[2].whole())
            list.append(room->summary());
    }
    request.reply(msgno::SUCCESS, list);
}

/// Takes a seat in the first of the ranked rooms that is wanted and has one for the role. The refusal
/// is that of the last.
void joinOneOf(Role& role, const Request& request,
               const std::function<bool(const Room&)>& isWanted) {
    // Comes before leaveRoom, so that a role without tries keeps the seat it has.
    if (triesLeft(role, Tries::Team) == 0) return request.reply(msgno::SCENE_NOT_TIMES);
    // Has to precede ranked(): if this empties the old room, it is closed and no longer among
    // those tried below.
    leaveRoom(role);
    // Stays the answer when no room is wanted, as with a number that does not exist.
    int refusal = msgno::TEAM_NOT_ROOM;
    for (Room* const room : hallOf(role).ranked()) {
        if (!isWanted(*room)) continue;
        refusal = room->refusalOf(role);
        if (refusal != msgno::SUCCESS) continue;
        // The record names the role's own seat, so the role must be seated before recordFor is
        // asked.
        room->seat(role.id);
        request.reply(msgno::SUCCESS, room->recordFor(role.id));
        return;
    }
    request.reply(refusal);
}

void joinAny(Role& role, const Request& request) {
    // Rooms that sent the role away are passed over here, but joinByNumber does not ask about
    // that, so the role can still return by number.
    joinOneOf(role, request,
              [&](const Room& room) { return room.freeSeat() != 0 && !room.hasSentAway(role.id); });
}

void joinByNumber(Role& role, const Request& request) {
    joinOneOf(role, request,
              [&](const Room& room) { return room.number() == request.payload[1].whole(); });
}

void createRoom(Role& role, const Request& request) {
    Server& server = role.server();
    const game::TeamdataRow* copy = server.tables().TB_teamdata.find(whole(request.payload[2]));
    // The TeamFight is made just to ask whether the role may enter; it is never begun. A dungeon
    // missing from the table is refused before copy is used.
    const int refusal =
        copy == nullptr ? msgno::SCENE_CLOSED : TeamFight(server, *copy).refusalOf(role);
    if (refusal != msgno::SUCCESS) {
        return request.reply(refusal);
    }
    leaveRoom(role);
    // The wish is held between the dungeon's level and the role's: for a dungeon of 30 and a role
    // of 50, 10 becomes 30 and 60 becomes 50. std::clamp needs its bounds in order, so a role
    // below the dungeon's level must not get this far.
    const int level = std::clamp(whole(request.payload[1]), copy->fubenlv, role.level());
    const Room& room = hallOf(role).open(*copy, level, role.id);
    request.reply(msgno::SUCCESS, room.recordFor(role.id));
}

void getReady(Role& role, const Request& request) {
    Room* const room = hallOf(role).roomOf(role.id);
    request.reply(room == nullptr ? msgno::TEAM_NOT_ROOM : msgno::SUCCESS);
    if (room != nullptr) room->setReady(role.id, request.payload[1].flag());
}

void kick(Role& role, const Request& request) {
    if (Room* const room = hallOf(role).roomOf(role.id))
        room->sendAway(role.id, whole(request.payload[1]));
}

void startTeam(Role& role, const Request& request) {
    Room* const room = hallOf(role).roomOf(role.id);
    request.reply(room == nullptr ? msgno::TEAM_NOT_ROOM : room->start(role.id));
}

/// Succeeds without a room too, so that no screen is left that cannot be closed.
void exitRoom(Role& role, const Request& request) {
    leaveRoom(role);
    request.reply(msgno::SUCCESS);
}

}  // namespace

std::list<Room>& Hall::rooms() {
    constexpr std::size_t FewestRooms = 8;
    // Closed rooms are erased here and not by the rooms themselves, so a Room can empty its seats
    // within its own methods. Being in a list, the others keep their addresses.
    std::erase_if(mRooms, [](const Room& room) { return room.isClosed(); });
    const std::vector<const game::TeamdataRow*> copies = mServer.tables().TB_teamdata.inOrder();
    // Counts a dungeon's rooms that have a resident as captain and an empty seat. Players' rooms
    // do not count here, though they do towards FewestRooms.
    const auto waiting = [this](const game::TeamdataRow* copy) {
        return std::ranges::count_if(mRooms, [copy](const Room& room) {
            return &room.copy() == copy && !room.isFull() && Residents::has(room.captain());
        });
    };
    while (!copies.empty()) {
        const auto* const fewest = *std::ranges::min_element(copies, {}, waiting);
        // Ends when each dungeon has a waiting room and there are eight rooms in all. With three
        // dungeons and no rooms, they open in turn until the dungeons have 3, 3 and 2.
        if (waiting(fewest) > 0 && mRooms.size() >= FewestRooms) break;
        // Without a free resident no pass could add a room, and the loop would not end.
        if (!openForResidents(*fewest)) break;
    }
    return mRooms;
}

std::vector<Room*> Hall::ranked() {
    std::vector<Room*> found;
    for (Room& room : rooms()) found.push_back(&room);
    // Pairs compare the captain first, so a player's room for level 30 precedes a resident's for
    // level 80. Equal ones stay oldest first.
    std::ranges::stable_sort(found, std::greater(), [](const Room* room) {
        return std::pair(!Residents::has(room->captain()), room->copy().fubenlv);
    });
    return found;
}

bool Hall::isOpenTo(Role& role) {
    return role.kept("icons").has("duorenfuben");
}

Room* Hall::bestFor(Role& role) {
    if (!isOpenTo(role) || roomOf(role.id) != nullptr) return nullptr;
    const std::vector<Room*> all = ranked();
    const auto found = std::ranges::find_if(all, [&](const Room* room) {
        // refusalOf alone is not enough: it also accepts a full room in which a resident would
        // make way, and here a seat must be empty.
        return !room->isFull() && room->refusalOf(role) == msgno::SUCCESS;
    });
    return found == all.end() ? nullptr : *found;
}

Room* Hall::roomOf(std::int64_t id) {
    // Id 0 marks an empty seat, so asking for 0 would find a room with a free seat, not a person.
    const auto found =
        std::ranges::find_if(mRooms, [id](const Room& room) { return room.seatOf(id) != 0; });
    return found == mRooms.end() ? nullptr : &*found;
}

Room& Hall::open(const game::TeamdataRow& copy, int level, std::int64_t captain) {
    return mRooms.emplace_back(mServer, ++mLastNumber, copy, level, captain);
}

std::vector<std::int64_t> Hall::idlers(int level) {
    std::vector<std::int64_t> free = mServer.shared<Residents>().draw(Residents::Count, level);
    std::erase_if(free, [this](std::int64_t id) { return roomOf(id) != nullptr; });
    return free;
}

bool Hall::openForResidents(const game::TeamdataRow& copy) {
    std::vector<std::int64_t> free = idlers(copy.fubenlv);
    if (free.empty()) return false;
    const std::int64_t captain = free.front();
    free.erase(free.begin());
    Room& room = open(copy, copy.fubenlv, captain);
    // Even numbers get a second resident: room 102 starts with two, room 101 with one. Either way
    // a seat stays free. The captain has been taken out of free, so he cannot be seated twice.
    if (room.number() % 2 == 0 && !free.empty()) room.seat(firstUnlike(mServer, captain, free));
    return true;
}

void addTeams(Features& features) {
    features.atLeaving(leaveRoom);
    features.everySecond(leaveRoomWhenBusy);
    features.inGame(protocolno::TEAM_SHOW_NUM, countRooms);
    features.inGame(protocolno::TEAM_SHOW, listRooms);
    features.inGame(protocolno::TEAM_INTO, joinAny);
    features.inGame(protocolno::TEAM_INSERT, joinByNumber);
    features.inGame(protocolno::TEAM_FIND_ROOM, joinByNumber);
    features.inGame(protocolno::TEAM_CREATE, createRoom);
    features.inGame(protocolno::TEAM_READY_ROOM, getReady);
    features.inGame(protocolno::TEAM_TICK_PEOPLE, kick);
    features.inGame(protocolno::TEAM_START_FIGHT, startTeam);
    features.inGame(protocolno::TEAM_EXIT, exitRoom);
}

}  // namespace practice
