/*
 * Sends the session's kept "books" to the client at login and changes nothing itself.
 */
#include "practice/server/Features.h"

namespace practice {

namespace {

/// Hero books.
void tellCultivation(Session& session) {
    session.push(protocolno::TPROMOTE_QUERY_LIST, session.kept("books"));
}

}  // namespace

void addCultivation(Features& features) {
    features.atLogin(tellCultivation);
}

}  // namespace practice
