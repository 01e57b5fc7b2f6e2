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

template <protocolno::Number Publish>
void sayToAll(Session& session, const Request& request) {
    const Value line = lineOf(session, request);
    session.reply(request, msgno::SUCCESS);
    for (const auto& other : session.server().sessions()) {
        if (other->playerId != 0) other->push(Publish, line);
    }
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
    features.inGame(protocolno::CHAT_WORLD, sayToAll<protocolno::CHAT_WORLD_PUBLISH>);
    features.inGame(protocolno::CHAT_VOICE, sayToAll<protocolno::CHAT_VOICE_PUBLISH>);
    features.inGame(protocolno::CHAT_PRIVATE, sayToOne);
}

}  // namespace practice
