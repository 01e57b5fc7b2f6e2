#include "practice/Features.h"

namespace practice {

namespace {

/// Quest to {state, order, star, ring}, and the main quest that was handed in last.
void tellQuests(Session& session) {
    session.push(protocolno::QUEST_QUERY_LIST, session.kept("quests"), msgno::QUEST_LIST_SUC);
    const std::int64_t last = session.player()["lastMainQuest"].whole();
    session.push(protocolno::QUEST_LAST_MAIN, Value::table({{"quest_id", last}}),
                 msgno::QUEST_LAST_MAIN_SUC);
}

}  // namespace

void addQuests(Features& features) {
    features.atLogin(tellQuests);
}

}  // namespace practice
