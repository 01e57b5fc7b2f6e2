/*
 * Gives a role its skills and fight buttons at login and takes new button seats from its client
 * during the game. Login first fills in the skills that are still missing, so the push after it
 * holds them already. Seats lie on the player under "seats", where one handler writes them and the
 * other reads them.
 */
#include "practice/Features.h"
#include "practice/Growth.h"
#include "practice/Server.h"

namespace practice {

namespace {

constexpr const char* EmptySeat = "0";

Value emptySeats() {
    return Value::table({{"normal", Value::list({})},
                         {"ultimate", Value::list({EmptySeat, EmptySeat, EmptySeat})},
                         {"assist", Value::list({EmptySeat, EmptySeat, EmptySeat, EmptySeat,
                                                 EmptySeat, EmptySeat})}});
}

/// A role knows what its level brings, from the first level of each skill on.
void learn(Session& session) {
    const auto* const growth = growthOf(session.server().tables(), session.player());
    if (growth == nullptr) return;
    Value skills = session.kept("skills");
    for (const int skill : growth->skill_list) {
        // A skill that is there already keeps its level, so running this at each login resets
        // nothing.
        if (!skills.has(skill)) skills.set(skill, 1);
    }
    session.keep("skills", skills);
}

/// Skill class to level, and which skill lies on which fight button.
void tellSkills(Session& session) {
    learn(session);
    session.push(protocolno::SKILL_QUERY, session.kept("skills"), msgno::SKILL_QUEST_SUC);
    const Value& seats = session.player()["seats"];
    session.push(protocolno::PLAYER_GET_KEY_SEAT_INFOR, seats.isTable() ? seats : emptySeats(),
                 msgno::PLAYER_GET_KEY_SEAT_SUC);
}

void keepSeats(Session& session, const Request& request) {
    const Value& seats = request.payload["key_seat"];
    // Anything but a table is refused before the player is touched, so the earlier seats stay.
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
