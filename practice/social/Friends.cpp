#include "practice/social/Friends.h"

#include "practice/residents/Residents.h"
#include "practice/role/Growth.h"
#include "practice/role/Purse.h"
#include "practice/role/Sheets.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

constexpr int Agree = 1;
constexpr std::size_t MostFriends = 100;
constexpr std::size_t VisitsADay = 10;
constexpr int Waiting = 1;
constexpr int Collected = 2;

/// What a role keeps: "friends" and "applicants" by id, and of today "visitors" by id with what
/// became of them, and "visited" by id. Residents keep nothing.
Value& contactsOf(Server& server, std::int64_t id) {
    Value& contacts = server.world().player(id).at("contacts");
    if (!contacts.isTable()) contacts = Value::table();
    const std::int64_t today = server.calendar().today();
    if (contacts["day"].whole() != today) {
        contacts.set("day", today).set("visitors", {}).set("visited", {});
    }
    return contacts;
}

Value& contactsOf(Session& session) {
    return contactsOf(session.server(), session.playerId);
}

bool isSaved(Server& server, std::int64_t id) {
    return !Residents::has(id) && server.world().players()[id].isTable();
}

bool isSomebody(Server& server, std::int64_t id) {
    return Residents::has(id) || isSaved(server, id);
}

std::vector<std::int64_t> idsIn(const Value& kept) {
    std::vector<std::int64_t> ids;
    for (const auto& [id, mark] : kept.entries()) ids.push_back(id.whole());
    return ids;
}

Value recordOf(Server& server, std::int64_t id) {
    const Value player = roleOf(server, id);
    return Value::table({{"id", id},
                         {"name", player["basic"]["name"]},
                         {"lv", levelOf(server.tables(), player)},
                         {"profession", player["basic"]["profession"]},
                         {"fight", server.shared<Sheets>().powerOf(player)}});
}

/// The records of those who still exist, each with one more field.
void addRecords(Server& server, const Value& ids, const char* field, const Value& value,
                Value& into) {
    for (const auto& [id, kept] : ids.entries()) {
        if (!isSomebody(server, id.whole())) continue;
        Value record = recordOf(server, id.whole());
        into.append(record.set(field, value.isNothing() ? kept : value));
    }
}

void tellContacts(Session& session) {
    const Value& contacts = contactsOf(session);
    Value friends = Value::list({});
    addRecords(session.server(), contacts["friends"], "asking", 0, friends);
    addRecords(session.server(), contacts["applicants"], "asking", 1, friends);
    Value visitors = Value::list({});
    addRecords(session.server(), contacts["visitors"], "is_vistor", {}, visitors);
    Value visited = Value::list({});
    for (const auto& [id, kept] : contacts["visited"].entries()) visited.append(id.whole());
    session.push(protocolno::CONTACT_LIST, Value::table({{"friend_list", friends},
                                                         {"be_vistor_list", visitors},
                                                         {"vistor_friend", visited}}));
}

void tell(Server& server, std::int64_t role, int message, const Value& payload) {
    if (Session* const client = server.playing(role)) client->push(message, payload);
}

/// `role` agrees to be the friend of somebody who has asked, and who hears of it.
void befriend(Server& server, std::int64_t role, std::int64_t applicant) {
    for (const auto& [one, other] : {std::pair(role, applicant), std::pair(applicant, role)}) {
        if (!isSaved(server, one)) continue;
        Value& contacts = contactsOf(server, one);
        contacts.at("friends").set(other, 1);
        contacts.at("applicants").set(other, {});
    }
    tell(server, applicant, protocolno::PUSH_ACTION_FRIEND,
         recordOf(server, role).set("action", Agree));
}

bool hasRoomFor(Server& server, std::int64_t role, std::size_t more) {
    return contactsOf(server, role)["friends"].size() + more <= MostFriends;
}

/// A resident who is there thinks for a moment and agrees.
void ask(Session& session, std::int64_t other) {
    constexpr double Seconds = 3;
    Server& server = session.server();
    const std::int64_t role = session.playerId;
    if (!Residents::has(other)) return askForFriendship(server, role, other);
    if (!isOnline(server, other)) return;
    server.later(Seconds, [&server, role, other] {
        if (isSaved(server, role) && hasRoomFor(server, role, 1)) befriend(server, other, role);
    });
}

void add(Session& session, const Request& request) {
    Server& server = session.server();
    const std::int64_t other = request.payload["target_player_id"].whole();
    const Value& contacts = contactsOf(session);
    if (other == session.playerId || !isSomebody(server, other)) {
        session.reply(request, msgno::PLAYER_OBJ_ERR);
    } else if (contacts["friends"].has(other)) {
        session.reply(request, msgno::FRIEND_ALREADY);
    } else if (!hasRoomFor(server, session.playerId, 1)) {
        session.reply(request, msgno::FRIEND_LIST_FULL);
    } else if (contacts["applicants"].has(other)) {
        // Both have asked: that is an agreement.
        session.reply(request, msgno::ADD_FRIEND_SUCCESS, recordOf(server, other));
        befriend(server, session.playerId, other);
    } else {
        ask(session, other);
        session.reply(request, msgno::SUCCESS);
    }
}

/// All who play, and a few residents of the role's level.
void askEverybody(Session& session, const Request& request) {
    Server& server = session.server();
    std::vector<std::int64_t> near = server.shared<Residents>().draw(3, session.level());
    for (const auto& other : server.sessions()) near.push_back(other->playerId);
    for (const std::int64_t other : near) {
        if (other != 0 && other != session.playerId && !contactsOf(session)["friends"].has(other))
            ask(session, other);
    }
    session.reply(request, msgno::SUCCESS);
}

void decide(Session& session, std::int64_t applicant, bool agrees) {
    contactsOf(session).at("applicants").set(applicant, {});
    if (agrees && isSomebody(session.server(), applicant))
        befriend(session.server(), session.playerId, applicant);
}

void answerOne(Session& session, const Request& request) {
    const std::int64_t applicant = request.payload["target_player_id"].whole();
    const bool agrees = request.payload["action"].whole() == Agree;
    if (!contactsOf(session)["applicants"].has(applicant)) {
        // Who refuses once more has not heard the first answer.
        if (!agrees) return session.reply(request, msgno::SUCCESS, request.payload);
        const bool isFriend = contactsOf(session)["friends"].has(applicant);
        return session.reply(request, isFriend ? msgno::FRIEND_ALREADY : msgno::FAILED);
    }
    if (agrees && !hasRoomFor(session.server(), session.playerId, 1))
        return session.reply(request, msgno::FRIEND_LIST_FULL);
    decide(session, applicant, agrees);
    session.reply(request, msgno::SUCCESS, request.payload);
}

/// An agreement to all reaches only those who are online.
void answerAll(Session& session, const Request& request) {
    const bool agrees = request.payload["action"].whole() == Agree;
    const std::vector<std::int64_t> applicants = applicantsOf(session);
    if (agrees && !hasRoomFor(session.server(), session.playerId, applicants.size()))
        return session.reply(request, msgno::FRIEND_LIST_FULL);
    Value reached = Value::list({});
    for (const std::int64_t applicant : applicants) {
        if (agrees && !isOnline(session.server(), applicant)) continue;
        decide(session, applicant, agrees);
        reached.append(applicant);
    }
    Value done = Value::table({{"action", request.payload["action"]}});
    if (reached.size() == applicants.size()) return session.reply(request, msgno::SUCCESS, done);
    session.reply(request, msgno::BATCH_ASKING_NOT_ONLINE, done.set("target_player_ids", reached));
}

void remove(Session& session, const Request& request) {
    const std::int64_t other = request.payload["target_player_id"].whole();
    contactsOf(session).at("friends").set(other, {});
    if (isSaved(session.server(), other)) {
        contactsOf(session.server(), other).at("friends").set(session.playerId, {});
    }
    session.reply(request, msgno::SUCCESS, request.payload);
}

void visit(Session& session, const Request& request) {
    const std::int64_t other = request.payload["target_player_id"].whole();
    Value& contacts = contactsOf(session);
    if (!isSomebody(session.server(), other)) {
        session.reply(request, msgno::PLAYER_OBJ_ERR);
    } else if (contacts["visited"].has(other)) {
        session.reply(request, msgno::FRIEND_VISITED);
    } else if (!contacts["friends"].has(other)) {
        session.reply(request, msgno::FRIEND_GONE);
    } else if (contacts["visited"].size() >= VisitsADay) {
        session.reply(request, msgno::MAX_VISTOR_NUM, request.payload);
    } else {
        contacts.at("visited").set(other, 1);
        payVisit(session.server(), session.playerId, other);
        session.reply(request, msgno::SUCCESS, request.payload);
        earn(session, Value::table({{"energy", 1}}));
    }
}

void collectFromVisitors(Session& session, const Request& request) {
    Value& contacts = contactsOf(session);
    int waiting = 0;
    for (const auto& [id, visit] : contacts["visitors"].entries()) {
        if (visit.whole() != Waiting) continue;
        contacts.at("visitors").set(id, Collected);
        ++waiting;
    }
    session.reply(request, msgno::SUCCESS, Value::table({{"sp_count", waiting}}));
    earn(session, Value::table({{"energy", waiting}}));
}

/// By name or id.
void find(Session& session, const Request& request) {
    const Value& wanted = request.payload["find_column"];
    const std::int64_t named = whoIsCalled(session.server(), wanted.text());
    const std::int64_t id = named != 0 ? named : wanted.whole();
    if (isSomebody(session.server(), id)) {
        session.reply(request, msgno::SUCCESS, recordOf(session.server(), id));
    } else {
        session.reply(request, msgno::FRIEND_UNKNOWN);
    }
}

/// Six residents are his friends, two of whom have been by; three ask, the one who is away too.
void fitOutFriends(Session& session) {
    Server& server = session.server();
    const auto resident = [](int number) { return Residents::all()[number * 19]; };
    for (int number = 1; number <= 6; ++number)
        befriend(server, resident(number), session.playerId);
    for (const int number : {2, 5}) payVisit(server, resident(number), session.playerId);
    for (const std::int64_t applicant : {resident(7), resident(8), Residents::Away})
        askForFriendship(server, applicant, session.playerId);
}

}  // namespace

std::vector<std::int64_t> friendsOf(Session& session) {
    return idsIn(contactsOf(session)["friends"]);
}

std::vector<std::int64_t> applicantsOf(Session& session) {
    return idsIn(contactsOf(session)["applicants"]);
}

void askForFriendship(Server& server, std::int64_t applicant, std::int64_t role) {
    if (!isSaved(server, role) || contactsOf(server, role)["friends"].has(applicant)) return;
    contactsOf(server, role).at("applicants").set(applicant, 1);
    tell(server, role, protocolno::PUSH_ASKING_FRIEND, recordOf(server, applicant));
}

void payVisit(Server& server, std::int64_t visitor, std::int64_t role) {
    if (!isSaved(server, role) || contactsOf(server, role)["visitors"].has(visitor)) return;
    contactsOf(server, role).at("visitors").set(visitor, Waiting);
    tell(server, role, protocolno::PUSH_VISIT_INFO, Value::table({{"target_player_id", visitor}}));
}

void addFriends(Features& features) {
    features.atOutfit(fitOutFriends);
    features.atLogin(tellContacts);
    features.atNewDay(tellContacts);
    features.inGame(protocolno::ADD_FRIEND, add);
    features.inGame(protocolno::QUICK_ADD_FRIEND, askEverybody);
    features.inGame(protocolno::ASKING_ACTION_FRIEND, answerOne);
    features.inGame(protocolno::BATCH_ASKING_ACTION_FRIEND, answerAll);
    features.inGame(protocolno::DEL_FRIEND, remove);
    features.inGame(protocolno::VISIT_FRIEND, visit);
    features.inGame(protocolno::VISITOR_GETAWARD_FRIEND, collectFromVisitors);
    features.inGame(protocolno::FIND_FRINED_BY_COLUMN, find);
}

}  // namespace practice
