#include "practice/bag/Belongings.h"
#include "practice/quests/Goals.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

/// The sender's name and rank come from the server's own record, not from what the client says.
Value lineOf(Session& session, const Request& request) {
    const Value& basic = session.player()["basic"];
    return Value::table({{"name", basic["name"]},
                         {"vip", basic["vip"]},
                         {"player_id", session.playerId},
                         {"message", request.payload["message"].text()}});
}

void publish(Session& session, int channel, const Request& request) {
    const Value line = lineOf(session, request);
    for (const auto& other : session.server().sessions()) {
        if (other->playerId != 0) other->push(channel, line);
    }
}

void sayToAll(Session& session, const Request& request) {
    session.reply(request, msgno::SUCCESS);
    publish(session, protocolno::CHAT_WORLD_PUBLISH, request);
}

/// One call a day is free, for a VIP more; each further one uses up a horn. A role keeps "horn",
/// how often it has "called" for nothing today.
void blowHorn(Session& session, const Request& request) {
    constexpr int Horn = 14000021;
    const auto* vip = session.server().tables().TB_VIP.find(whole(session.kept("basic")["vip"]));
    const int called = whole(session.kept("horn")["called"]);
    const int free = (vip != nullptr ? vip->acoustic : 1) - called;
    if (free > 0) {
        session.keep("horn", Value::table({{"called", called + 1}}));
        session.reply(request, msgno::SUCCESS, Value::table({{"num", free - 1}}));
    } else {
        Belongings items(session);
        if (!items.spend({Horn}, 1)) return session.reply(request, msgno::CHAT_NOT_HORN);
        items.settle();
        session.reply(request, msgno::SUCCESS);
    }
    publish(session, protocolno::CHAT_VOICE_PUBLISH, request);
    noteGoal(session, Goal::HornBlown);
}

void sayToOne(Session& session, const Request& request) {
    const std::string name = request.payload["chat_name"].text();
    Session* const other = session.server().playing(session.world().playerNamed(name));
    if (other == nullptr) {
        session.reply(request, msgno::CHAT_NOT_PEOPLE);
        return;
    }
    Value line = lineOf(session, request);
    other->push(protocolno::CHAT_PRIVATE_PUBLISH, line.set("chat_name", name));
    session.reply(request, msgno::SUCCESS);
}

}  // namespace

void addChat(Features& features) {
    features.inGame(protocolno::CHAT_WORLD, sayToAll);
    features.inGame(protocolno::CHAT_VOICE, blowHorn);
    features.atNewDay([](Session& session) { session.keep("horn", {}); });
    features.inGame(protocolno::CHAT_PRIVATE, sayToOne);
}

}  // namespace practice
