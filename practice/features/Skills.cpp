#include "practice/Features.h"

namespace practice {

namespace {

constexpr const char* EmptySeat = "0";

Value emptySeats() {
    return Value::table({{"normal", Value::list({})},
                         {"ultimate", Value::list({EmptySeat, EmptySeat, EmptySeat})},
                         {"assist", Value::list({EmptySeat, EmptySeat, EmptySeat, EmptySeat,
                                                 EmptySeat, EmptySeat})}});
}

/// Skill class to level, and which skill lies on which fight button.
void tellSkills(Session& session) {
    session.push(protocolno::SKILL_QUERY, session.kept("skills"), msgno::SKILL_QUEST_SUC);
    const Value& seats = session.player()["seats"];
    session.push(protocolno::PLAYER_GET_KEY_SEAT_INFOR, seats.isTable() ? seats : emptySeats(),
                 msgno::PLAYER_GET_KEY_SEAT_SUC);
}

void keepSeats(Session& session, const Request& request) {
    const Value& seats = request.payload["key_seat"];
    if (!seats.isTable()) {
        session.reply(request, msgno::FAILED);
        return;
    }
    session.player().set("seats", seats);
    session.reply(request, msgno::SUCCESS);
}

}  // namespace

void addSkills(Features& features) {
    features.atLogin(tellSkills);
    features.inGame(protocolno::PLAYER_SET_KEY_SEAT_INFOR, keepSeats);
}

}  // namespace practice
