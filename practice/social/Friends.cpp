/*
 * Keeps the friendships, applications and daily visits of roles, both among themselves and with
 * residents. The state lies in each saved role's "contacts", which contactsOf fetches and brings
 * up to the present day. An application goes through askForFriendship into the other's
 * "applicants", and an agreement through befriend into "friends" on both sides; payVisit leaves a
 * visit that collectFromVisitors turns into stamina. Residents have no such record, so the writing
 * functions test isSaved before they touch another's contacts, while tell reaches only clients in
 * play.
 */
#include "practice/social/Friends.h"

#include <algorithm>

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
// What became of a visit. The number is stored in "visitors" and sent to the client as
// "is_vistor".
constexpr int Waiting = 1;
constexpr int Collected = 2;

/// What a role keeps: "friends" and "applicants" by id with a number that grows, so that they keep
/// their order, and of today "visitors" by id with what became of them, and "visited" by id. What a
/// visitor has brought waits until it is collected. Residents keep nothing.
Value& contactsOf(Server& server, std::int64_t id) {
    Value& contacts = server.world().player(id).at("contacts");
    if (!contacts.isTable()) contacts = Value::table();
    const std::int64_t today = server.calendar().today();
    // The first call on a new day renews the day's part, so contacts have to be reached through
    // this function and not straight from the world. Visits still waiting are carried over and
    // collected ones dropped: {7: Waiting, 9: Collected} becomes {7: Waiting}. "visited" starts
    // empty.
    if (contacts["day"].whole() == today) return contacts;
    Value waiting = Value::table();
    for (const auto& [visitor, visit] : contacts["visitors"].entries()) {
        if (visit.whole() == Waiting) waiting.set(visitor, Waiting);
    }
    return contacts.set("day", today).set("visitors", waiting).set("visited", {});
}

Value& contactsOf(Role& role) {
    return contactsOf(role.server(), role.id);
}

bool isSaved(Server& server, std::int64_t id) {
    return !Residents::has(id) && server.world().players()[id].isTable();
}

bool isSomebody(Server& server, std::int64_t id) {
    return Residents::has(id) || isSaved(server, id);
}

/// In the order in which they came.
std::vector<std::int64_t> idsIn(const Value& kept) {
    std::vector<std::int64_t> ids;
    for (const auto& [id, number] : kept.entries()) ids.push_back(id.whole());
    // Friends and applicants carry a growing number, which gives their order. Visitors carry their
    // state instead, so the waiting ones (1) come before the collected ones (2), and the stable
    // sort leaves equals as they were.
    std::ranges::stable_sort(ids, {}, [&](std::int64_t id) { return kept[id].whole(); });
    return ids;
}

Value friendRecordOf(Server& server, std::int64_t id) {
    const Value player = recordOf(server, id);
    return Value::table({{"id", id},
                         {"name", player["basic"]["name"]},
                         {"lv", levelOf(server.tables(), player)},
                         {"profession", player["basic"]["profession"]},
                         {"fight", server.shared<Sheets>().powerOf(player)}});
}

/// The records of those who still exist, each with one more field.
void addRecords(Server& server, const Value& kept, const char* field, const Value& value,
                Value& into) {
    for (const std::int64_t id : idsIn(kept)) {
        // Somebody who no longer exists is passed over here, but his id stays in the role's
        // record.
        if (!isSomebody(server, id)) continue;
        Value record = friendRecordOf(server, id);
        // Without a given value the field takes what is kept under the id, which is how a
        // visitor's state gets into his record.
        into.append(record.set(field, value.isNothing() ? kept[id] : value));
    }
}

void tellContacts(Role& role) {
    const Value& contacts = contactsOf(role);
    Value friends = Value::list({});
    // Friends and applicants share one list on the client; "asking" tells them apart, 0 for a
    // friend and 1 for an applicant.
    addRecords(role.server(), contacts["friends"], "asking", 0, friends);
    addRecords(role.server(), contacts["applicants"], "asking", 1, friends);
    Value visitors = Value::list({});
    addRecords(role.server(), contacts["visitors"], "is_vistor", {}, visitors);
    Value visited = Value::list({});
    for (const auto& [id, kept] : contacts["visited"].entries()) visited.append(id.whole());
    role.push(protocolno::CONTACT_LIST, Value::table({{"friend_list", friends},
                                                      {"be_vistor_list", visitors},
                                                      {"vistor_friend", visited}}));
}

void tell(Server& server, std::int64_t roleId, int message, const Value& payload) {
    if (Role* const client = server.playing(roleId)) client->push(message, payload);
}

/// Behind those who stand there already.
void enlist(Server& server, std::int64_t roleId, const char* list, std::int64_t other) {
    const std::int64_t number = server.world().newId();
    Value& listed = contactsOf(server, roleId).at(list);
    // Somebody already listed keeps his old number and with it his place. The new number is then
    // unused, which does no harm, as only the order of the numbers counts.
    if (!listed.has(other)) listed.set(other, number);
}

/// `roleId` agrees to be the friend of somebody who has asked, and who hears of it.
void befriend(Server& server, std::int64_t roleId, std::int64_t applicant) {
    // Each side is written in turn, and a resident's side is skipped. When role 5 and resident 900
    // become friends, only the contacts of 5 change. An application is cleared on both sides,
    // since each may have asked the other.
    for (const auto& [one, other] : {std::pair(roleId, applicant), std::pair(applicant, roleId)}) {
        if (!isSaved(server, one)) continue;
        enlist(server, one, "friends", other);
        contactsOf(server, one).at("applicants").set(other, {});
    }
    tell(server, applicant, protocolno::PUSH_ACTION_FRIEND,
         friendRecordOf(server, roleId).set("action", Agree));
}

bool hasRoom(Server& server, std::int64_t roleId) {
    // 99 friends still leave room, 100 do not.
    return contactsOf(server, roleId)["friends"].size() < MostFriends;
}

/// A resident who is there thinks for a moment and agrees.
void ask(Role& role, std::int64_t other) {
    constexpr double Seconds = 3;
    Server& server = role.server();
    const std::int64_t roleId = role.id;
    // Another role gets an application that waits for his answer, whether he plays or not.
    if (!Residents::has(other)) return askForFriendship(server, roleId, other);
    if (!isOnline(server, other)) return;
    // The role may have left before the resident answers, so the task holds its id and not the
    // Role, and tests again that it is saved and has room. The resident is the one who agrees, so
    // the role is told as the applicant.
    server.later(Seconds, [&server, roleId, other] {
        if (isSaved(server, roleId) && hasRoom(server, roleId)) befriend(server, other, roleId);
    });
}

void add(Role& role, const Request& request) {
    Server& server = role.server();
    const std::int64_t other = request.payload["target_player_id"].whole();
    const Value& contacts = contactsOf(role);
    if (other == role.id || !isSomebody(server, other)) {
        request.reply(msgno::PLAYER_OBJ_ERR);
    } else if (contacts["friends"].has(other)) {
        request.reply(msgno::FRIEND_ALREADY);
    } else if (!hasRoom(server, role.id)) {
        request.reply(msgno::FRIEND_LIST_FULL);
    } else if (contacts["applicants"].has(other)) {
        // Both have asked: that is an agreement.
        request.reply(msgno::ADD_FRIEND_SUCCESS, friendRecordOf(server, other));
        befriend(server, role.id, other);
    } else {
        ask(role, other);
        request.reply(msgno::SUCCESS);
    }
}

/// All who play, and a few residents of the role's level.
void askEverybody(Role& role, const Request& request) {
    Server& server = role.server();
    if (!hasRoom(server, role.id)) return request.reply(msgno::FRIEND_LIST_FULL);
    // Room is tested once here and again as each resident agrees: with 98 friends and three
    // residents agreeing, two are added and the third finds the list full.
    std::vector<std::int64_t> near = server.shared<Residents>().draw(3, role.level());
    for (const Role* const other : server.rolesInPlay()) near.push_back(other->id);
    for (const std::int64_t other : near) {
        if (other != role.id && !contactsOf(role)["friends"].has(other)) ask(role, other);
    }
    request.reply(msgno::SUCCESS);
}

void decide(Role& role, std::int64_t applicant, bool agrees) {
    // The application goes in either case, also when the applicant no longer exists and no
    // friendship follows. A refused applicant is not told.
    contactsOf(role).at("applicants").set(applicant, {});
    if (agrees && isSomebody(role.server(), applicant)) befriend(role.server(), role.id, applicant);
}

void answerOne(Role& role, const Request& request) {
    const std::int64_t applicant = request.payload["target_player_id"].whole();
    const bool agrees = request.payload["action"].whole() == Agree;
    if (!contactsOf(role)["applicants"].has(applicant)) {
        // Who refuses once more has not heard the first answer.
        if (!agrees) return request.reply(msgno::SUCCESS, request.payload);
        const bool isFriend = contactsOf(role)["friends"].has(applicant);
        return request.reply(isFriend ? msgno::FRIEND_ALREADY : msgno::FAILED);
    }
    // Tested before decide, which would remove the application: with a full list it goes on
    // waiting and can be accepted later.
    if (agrees && !hasRoom(role.server(), role.id)) return request.reply(msgno::FRIEND_LIST_FULL);
    decide(role, applicant, agrees);
    request.reply(msgno::SUCCESS, request.payload);
}

/// An agreement to all reaches only those who are online, and as many as there is room for.
void answerAll(Role& role, const Request& request) {
    const bool agrees = request.payload["action"].whole() == Agree;
    Value reached = Value::list({});
    int obstacle = msgno::SUCCESS;
    // applicantsOf returns a list of its own, so decide can take applications out of the contacts
    // during the loop.
    for (const std::int64_t applicant : applicantsOf(role)) {
        if (agrees && !hasRoom(role.server(), role.id)) {
            obstacle = msgno::FRIEND_LIST_FULL;
            break;
        }
        if (agrees && !isOnline(role.server(), applicant)) {
            // The applicant stays on the list for another time. The last obstacle met is the one
            // reported. With 98 friends, the first applicant online, the second offline and the
            // third online, two are added and the answer is BATCH_ASKING_NOT_ONLINE; a fourth
            // would turn it into FRIEND_LIST_FULL.
            obstacle = msgno::BATCH_ASKING_NOT_ONLINE;
            continue;
        }
        decide(role, applicant, agrees);
        reached.append(applicant);
    }
    Value done = Value::table({{"action", request.payload["action"]}});
    // The ids are sent only when somebody was left out; a plain success means that the action
    // reached every applicant.
    if (obstacle != msgno::SUCCESS) done.set("target_player_ids", reached);
    request.reply(obstacle, done);
}

void remove(Role& role, const Request& request) {
    const std::int64_t other = request.payload["target_player_id"].whole();
    contactsOf(role).at("friends").set(other, {});
    // The friendship ends on both sides, but the other's client gets no message about it.
    if (isSaved(role.server(), other)) {
        contactsOf(role.server(), other).at("friends").set(role.id, {});
    }
    request.reply(msgno::SUCCESS, request.payload);
}

void visit(Role& role, const Request& request) {
    const std::int64_t other = request.payload["target_player_id"].whole();
    Value& contacts = contactsOf(role);
    // The order decides which answer is given: a friend visited today and then removed is reported
    // as visited, not as gone. The tenth visit of a day still passes and the eleventh is refused.
    if (!isSomebody(role.server(), other)) {
        request.reply(msgno::PLAYER_OBJ_ERR);
    } else if (contacts["visited"].has(other)) {
        request.reply(msgno::FRIEND_VISITED);
    } else if (!contacts["friends"].has(other)) {
        request.reply(msgno::FRIEND_GONE);
    } else if (contacts["visited"].size() >= VisitsADay) {
        request.reply(msgno::MAX_VISTOR_NUM, request.payload);
    } else {
        contacts.at("visited").set(other, 1);
        // This adds nothing for a resident or for a friend with whom a visit by this role is still
        // listed. The visitor gets his stamina all the same.
        payVisit(role.server(), role.id, other);
        request.reply(msgno::SUCCESS, request.payload);
        earn(role, Value::table({{"energy", 1}}));
    }
}

void collectFromVisitors(Role& role, const Request& request) {
    Value& contacts = contactsOf(role);
    int waiting = 0;
    for (const auto& [id, visit] : contacts["visitors"].entries()) {
        if (visit.whole() != Waiting) continue;
        // The entry is marked and not removed, because payVisit takes a listed visitor as having
        // been here. Removed, he could leave a second visit on the same day. contactsOf drops it
        // on the next day.
        contacts.at("visitors").set(id, Collected);
        ++waiting;
    }
    request.reply(msgno::SUCCESS, Value::table({{"sp_count", waiting}}));
    earn(role, Value::table({{"energy", waiting}}));
}

/// By name or id.
void find(Role& role, const Request& request) {
    const Value& wanted = request.payload["find_column"];
    // A name goes before an id, so somebody called "1234" is found rather than the player with
    // that id. 0 means that nobody has the name.
    const std::int64_t named = whoIsCalled(role.server(), wanted.text());
    const std::int64_t id = named != 0 ? named : wanted.whole();
    if (isSomebody(role.server(), id)) {
        request.reply(msgno::SUCCESS, friendRecordOf(role.server(), id));
    } else {
        request.reply(msgno::FRIEND_UNKNOWN);
    }
}

/// Six residents are his friends, two of whom have been by; three ask, the one who is away too.
void fitOutFriends(Role& role) {
    Server& server = role.server();
    const std::vector<std::int64_t> neighbours = neighboursOf(role);
    // Needs at least eight neighbours: 0 to 5 become friends, of whom 1 and 4 have visited, and 6
    // and 7 ask together with Away. The residents agree here at once, without the pause in ask.
    for (int number = 0; number < 6; ++number) befriend(server, neighbours[number], role.id);
    for (const int number : {1, 4}) payVisit(server, neighbours[number], role.id);
    for (const std::int64_t applicant : {neighbours[6], neighbours[7], Residents::Away})
        askForFriendship(server, applicant, role.id);
}

}  // namespace

std::vector<std::int64_t> neighboursOf(Role& role) {
    // Beyond it there are too few.
    constexpr int HighestLevel = 70;
    // A role of level 85 gets the peers of level 70.
    std::vector<std::int64_t> neighbours =
        role.server().shared<Residents>().peersAt(std::min(role.level(), HighestLevel));
    // Away is taken out so that fitOutFriends cannot make him a friend and an applicant at once.
    std::erase(neighbours, Residents::Away);
    return neighbours;
}

std::vector<std::int64_t> friendsOf(Role& role) {
    return idsIn(contactsOf(role)["friends"]);
}

std::vector<std::int64_t> applicantsOf(Role& role) {
    return idsIn(contactsOf(role)["applicants"]);
}

void askForFriendship(Server& server, std::int64_t applicant, std::int64_t roleId) {
    // Nothing is kept for a resident or for somebody who is a friend already. Asking again leaves
    // the place in the list as it is but sends the message once more.
    if (!isSaved(server, roleId) || contactsOf(server, roleId)["friends"].has(applicant)) return;
    enlist(server, roleId, "applicants", applicant);
    tell(server, roleId, protocolno::PUSH_ASKING_FRIEND, friendRecordOf(server, applicant));
}

void payVisit(Server& server, std::int64_t visitor, std::int64_t roleId) {
    // One entry per visitor: while his visit is listed, waiting or collected, another adds nothing
    // and sends no message.
    if (!isSaved(server, roleId) || contactsOf(server, roleId)["visitors"].has(visitor)) return;
    contactsOf(server, roleId).at("visitors").set(visitor, Waiting);
    tell(server, roleId, protocolno::PUSH_VISIT_INFO,
         Value::table({{"target_player_id", visitor}}));
}

void addFriends(Features& features) {
    features.atOutfit(fitOutFriends);
    features.atLogin(tellContacts);
    // Sends the lists again after the change of day, as contactsOf has by then emptied "visited"
    // and dropped the collected visits.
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
