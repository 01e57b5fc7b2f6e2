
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
/// became of them, and "visited" by id.
Value& contactsOf(Session& session, std::int64_t id) {
    Value& contacts = session.world().player(id).at("contacts");
    if (!contacts.isTable()) contacts = Value::table();
    const std::int64_t today = session.server().calendar().today();
    if (contacts["day"].whole() != today) {
        contacts.set("day", today).set("visitors", {}).set("visited", {});
    }
    return contacts;
}

Value recordOf(Server& server, std::int64_t id) {
    const Value& player = server.world().players()[id];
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
        if (!server.world().players()[id].isTable()) continue;
        Value record = recordOf(server, id.whole());
        into.append(record.set(field, value.isNothing() ? kept : value));
    }
}

void tellContacts(Session& session) {
    const Value& contacts = contactsOf(session, session.playerId);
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

void tell(Session& session, std::int64_t other, int message, const Value& payload) {
    if (Session* const client = session.server().playing(other)) client->push(message, payload);
}

/// The role agrees to be the friend of somebody who has asked, and who hears of it.
void befriend(Session& session, std::int64_t applicant) {
    for (const auto& [one, other] :
         {std::pair(session.playerId, applicant), std::pair(applicant, session.playerId)}) {
        Value& contacts = contactsOf(session, one);
        contacts.at("friends").set(other, 1);
        contacts.at("applicants").set(other, {});
    }
    Value record = recordOf(session.server(), session.playerId);
    tell(session, applicant, protocolno::PUSH_ACTION_FRIEND, record.set("action", Agree));
}

void ask(Session& session, std::int64_t other) {
    contactsOf(session, other).at("applicants").set(session.playerId, 1);
    tell(session, other, protocolno::PUSH_ASKING_FRIEND,
         recordOf(session.server(), session.playerId));
}

void add(Session& session, const Request& request) {
    World& world = session.world();
    const std::int64_t other = request.payload["target_player_id"].whole();
    const Value& contacts = contactsOf(session, session.playerId);
    if (other == session.playerId || !world.players()[other].isTable()) {
        session.reply(request, msgno::PLAYER_OBJ_ERR);
    } else if (contacts["friends"].has(other)) {
        session.reply(request, msgno::FRIEND_ALREADY);
    } else if (contacts["friends"].size() >= MostFriends) {
        session.reply(request, msgno::FRIEND_LIST_FULL);
    } else if (contacts["applicants"].has(other)) {
        // Both have asked: that is an agreement.
        session.reply(request, msgno::ADD_FRIEND_SUCCESS, recordOf(session.server(), other));
        befriend(session, other);
    } else {
        ask(session, other);
        session.reply(request, msgno::SUCCESS);
    }
}

void askEverybody(Session& session, const Request& request) {
    for (const auto& other : session.server().sessions()) {
        const bool isStranger =
            other->playerId != 0 && other->playerId != session.playerId &&
            !contactsOf(session, session.playerId)["friends"].has(other->playerId);
        if (isStranger) ask(session, other->playerId);
    }
    session.reply(request, msgno::SUCCESS);
}

void decide(Session& session, std::int64_t applicant, bool agrees) {
    World& world = session.world();
    contactsOf(session, session.playerId).at("applicants").set(applicant, {});
    if (!agrees || !world.players()[applicant].isTable()) return;
    befriend(session, applicant);
}

void answerOne(Session& session, const Request& request) {
    const std::int64_t applicant = request.payload["target_player_id"].whole();
    if (!contactsOf(session, session.playerId)["applicants"].has(applicant)) {
        session.reply(request, msgno::FAILED);
        return;
    }
    decide(session, applicant, request.payload["action"].whole() == Agree);
    session.reply(request, msgno::SUCCESS, request.payload);
}

void answerAll(Session& session, const Request& request) {
    const Value applicants = contactsOf(session, session.playerId)["applicants"];
    for (const auto& [id, kept] : applicants.entries()) {
        decide(session, id.whole(), request.payload["action"].whole() == Agree);
    }
    session.reply(request, msgno::SUCCESS, request.payload);
}

void remove(Session& session, const Request& request) {
    const std::int64_t other = request.payload["target_player_id"].whole();
    contactsOf(session, session.playerId).at("friends").set(other, {});
    if (session.world().players()[other].isTable()) {
        contactsOf(session, other).at("friends").set(session.playerId, {});
    }
    session.reply(request, msgno::SUCCESS, request.payload);
}

void visit(Session& session, const Request& request) {
    const std::int64_t other = request.payload["target_player_id"].whole();
    Value& contacts = contactsOf(session, session.playerId);
    if (!session.world().players()[other].isTable()) {
        session.reply(request, msgno::PLAYER_OBJ_ERR);
    } else if (!contacts["friends"].has(other) || contacts["visited"].has(other)) {
        session.reply(request,
                      contacts["visited"].has(other) ? msgno::FRIEND_VISITED : msgno::FAILED);
    } else if (contacts["visited"].size() >= VisitsADay) {
        session.reply(request, msgno::MAX_VISTOR_NUM, request.payload);
    } else {
        contacts.at("visited").set(other, 1);
        contactsOf(session, other).at("visitors").set(session.playerId, Waiting);
        tell(session, other, protocolno::PUSH_VISIT_INFO,
             Value::table({{"target_player_id", session.playerId}}));
        session.reply(request, msgno::SUCCESS, request.payload);
        earn(session, Value::table({{"energy", 1}}));
    }
}

void collectFromVisitors(Session& session, const Request& request) {
    Value& contacts = contactsOf(session, session.playerId);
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
    const std::int64_t named = session.world().playerNamed(wanted.text());
    const std::int64_t id = named != 0 ? named : wanted.whole();
    if (session.world().players()[id].isTable()) {
        session.reply(request, msgno::SUCCESS, recordOf(session.server(), id));
    } else {
        session.reply(request, msgno::PLAYER_OBJ_ERR);
    }
}

}  // namespace

void addFriends(Features& features) {
    features.atLogin(tellContacts);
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
