/*
 * Sends the role's contacts at login, in one push that puts the kept friends, visitors and visited
 * under the names that the message uses.
 */
#include "practice/Features.h"

namespace practice {

namespace {

void tellContacts(Session& session) {
    const Value& contacts = session.kept("contacts");
    session.push(protocolno::CONTACT_LIST, Value::table({{"friend_list", contacts["friends"]},
                                                         {"be_vistor_list", contacts["visitors"]},
                                                         {"vistor_friend", contacts["visited"]}}));
}

}  // namespace

void addFriends(Features& features) {
    features.atLogin(tellContacts);
}

}  // namespace practice
