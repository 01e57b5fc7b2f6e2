#include <algorithm>
#include <list>

#include "practice/fight/Tries.h"
#include "practice/residents/Residents.h"
#include "practice/scenes/Place.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "practice/teams/Room.h"
#include "practice/teams/TeamFight.h"

namespace practice {

namespace {

/// All rooms there are, the oldest first. Residents see to it that there are always some.
class Hall {
public:
    explicit Hall(Server& server) : mServer(server) {}

    std::list<Room>& rooms() {
        std::erase_if(mRooms, [](const Room& room) { return room.isClosed(); });
        const std::vector<const game::TeamdataRow*> copies = mServer.tables().TB_teamdata.inOrder();
        // Each new one is for the dungeon that has the fewest.
        for (std::size_t count = mRooms.size(); count < FewestRooms && !copies.empty(); ++count) {
            openForResidents(**std::ranges::min_element(copies, {}, [this](const auto* copy) {
                return std::ranges::count(mRooms, copy,
                                          [](const Room& room) { return &room.copy(); });
            }));
        }
        return mRooms;
    }

    Room& open(const game::TeamdataRow& copy, int level, std::int64_t captain) {
        return mRooms.emplace_back(mServer, ++mLastNumber, copy, level, captain);
    }

    Room* roomOf(std::int64_t id) {
        const auto found =
            std::ranges::find_if(mRooms, [id](const Room& room) { return room.seatOf(id) != 0; });
        return found == mRooms.end() ? nullptr : &*found;
    }

private:
    static constexpr std::size_t FewestRooms = 8;

    void openForResidents(const game::TeamdataRow& copy) {
        std::vector<std::int64_t> free =
            mServer.shared<Residents>().draw(Residents::Count, copy.fubenlv);
        std::erase_if(free, [this](std::int64_t id) { return roomOf(id) != nullptr; });
        if (free.empty()) return;
        Room& room = open(copy, copy.fubenlv, free.front());
        if (room.number() % 2 == 0 && free.size() > 1) room.seat(free.back());
    }

    Server& mServer;
    std::list<Room> mRooms;
    int mLastNumber = 100;
};

Hall& hallOf(Session& session) {
    return session.server().shared<Hall>();
}

void leaveRoom(Session& session) {
    if (Room* const room = hallOf(session).roomOf(session.playerId)) room->unseat(session.playerId);
}

/// Whoever has gone off to another fight has left his seat.
void leaveRoomWhenBusy(Session& session) {
    if (session.where.place != nullptr && !session.where.place->isAtPeace()) leaveRoom(session);
}

void countRooms(Session& session, const Request& request) {
    session.reply(request, msgno::SUCCESS,
                  Value::table({{"team_num", hallOf(session).rooms().size()},
                                {"left_challenge_count", triesLeft(session, Tries::Team)}}));
}

void listRooms(Session& session, const Request& request) {
    Value list = Value::list({});
    std::int64_t place = 0;
    for (const Room& room : hallOf(session).rooms()) {
        ++place;
        if (place >= request.payload[1].whole() && place <= request.payload[2].whole())
            list.append(room.summary());
    }
    session.reply(request, msgno::SUCCESS, list);
}

/// Takes a seat in the first of the wanted rooms that has one for the role. The refusal is that of
/// the first room.
void joinOneOf(Session& session, const Request& request,
               const std::function<bool(const Room&)>& isWanted) {
    leaveRoom(session);
    std::optional<int> firstRefusal;
    for (Room& room : hallOf(session).rooms()) {
        if (!isWanted(room)) continue;
        const int refusal = room.refusalOf(session);
        if (refusal == msgno::SUCCESS) {
            room.seat(session.playerId);
            session.reply(request, msgno::SUCCESS, room.recordFor(session.playerId));
            return;
        }
        if (!firstRefusal) firstRefusal = refusal;
    }
    session.reply(request, firstRefusal.value_or(msgno::TEAM_NOT_ROOM));
}

void joinAny(Session& session, const Request& request) {
    joinOneOf(session, request, [](const Room&) { return true; });
}

void joinByNumber(Session& session, const Request& request) {
    joinOneOf(session, request,
              [&](const Room& room) { return room.number() == request.payload[1].whole(); });
}

void createRoom(Session& session, const Request& request) {
    Server& server = session.server();
    const game::TeamdataRow* copy = server.tables().TB_teamdata.find(whole(request.payload[2]));
    const int refusal =
        copy == nullptr ? msgno::SCENE_CLOSED : TeamFight(server, *copy).refusalOf(session);
    if (refusal != msgno::SUCCESS) {
        return session.reply(request, refusal);
    }
    leaveRoom(session);
    const int level = std::clamp(whole(request.payload[1]), copy->fubenlv, session.level());
    const Room& room = hallOf(session).open(*copy, level, session.playerId);
    session.reply(request, msgno::SUCCESS, room.recordFor(session.playerId));
}

void getReady(Session& session, const Request& request) {
    Room* const room = hallOf(session).roomOf(session.playerId);
    session.reply(request, room == nullptr ? msgno::TEAM_NOT_ROOM : msgno::SUCCESS);
    if (room != nullptr) room->setReady(session.playerId, request.payload[1].flag());
}

void kick(Session& session, const Request& request) {
    Room* const room = hallOf(session).roomOf(session.playerId);
    session.reply(request, room == nullptr
                               ? msgno::TEAM_NOT_ROOM
                               : room->sendAway(session.playerId, whole(request.payload[1])));
}

void startTeam(Session& session, const Request& request) {
    Room* const room = hallOf(session).roomOf(session.playerId);
    session.reply(request, room == nullptr ? msgno::TEAM_NOT_ROOM : room->start(session.playerId));
}

/// Succeeds without a room too, so that no screen is left that cannot be closed.
void exitRoom(Session& session, const Request& request) {
    leaveRoom(session);
    session.reply(request, msgno::SUCCESS);
}

}  // namespace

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
