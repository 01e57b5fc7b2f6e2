/*
 * Carries lines of chat from one role to the world, a guild or a single listener, and lets
 * residents react through SmallTalk. The request handlers take the words from the payload;
 * sayInWorld, sayInGuild and whisper do the sending and can be called from elsewhere too. lineOf
 * builds the payload for each channel, with name and rank from the server's record. Two limits are
 * kept per role: a daily count for the horn and the time of the last private line.
 */
#include "practice/social/Chat.h"

#include "engine/text/Utf8.h"
#include "practice/bag/Belongings.h"
#include "practice/quests/Goals.h"
#include "practice/quests/Quests.h"
#include "practice/residents/Residents.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "practice/social/SmallTalk.h"
#include "src/rules/items/ItemCatalogue.h"

namespace practice {

namespace {

/// When each role last sent a private line, by the server's seconds.
struct LastWhispers {
    explicit LastWhispers(Server&) {}
    std::map<std::int64_t, double> byRole;
};

Value lineOf(Server& server, std::int64_t speaker, const std::string& words) {
    // Bytes, not characters: Chinese text at three bytes each is cut after 200 characters.
    constexpr std::size_t MostBytes = 600;
    const Value basic = recordOf(server, speaker)["basic"];
    return Value::table({{"name", basic["name"]},
                         {"vip", basic["vip"]},
                         {"player_id", speaker},
                         {"message", std::string(engine::cutUtf8(words, MostBytes))}});
}

std::string wordsOf(const Request& request) {
    return request.payload["message"].text();
}

std::int64_t guildIdOf(Role& role) {
    return role.kept("guild")["id"].whole();
}

SmallTalk& smallTalkAround(Role& role) {
    return role.server().shared<SmallTalk>();
}

// These two get no answer: the speaker hears his line like everybody else.

void sayToAll(Role& role, const Request& request) {
    sayInWorld(role.server(), role.id, wordsOf(request));
    smallTalkAround(role).answerInWorld(role, wordsOf(request));
}

void sayToGuild(Role& role, const Request& request) {
    sayInGuild(role.server(), guildIdOf(role), role.id, wordsOf(request));
    smallTalkAround(role).answerInGuild(role, wordsOf(request));
}

/// One call a day is free, for a VIP more; each further one uses up a horn. A role keeps "horn",
/// how often it has "called" for nothing today.
void blowHorn(Role& role, const Request& request) {
    const auto* vip = role.vip();
    const int called = whole(role.kept("horn")["called"]);
    // The number of calls made is stored rather than what is left, so a higher allowance gained
    // during the day counts at once. With acoustic 3 and one call made, free is 2 and the answer
    // says 1.
    const int free = (vip != nullptr ? vip->acoustic : 1) - called;
    if (free > 0) {
        role.keep("horn", Value::table({{"called", called + 1}}));
        request.reply(msgno::SUCCESS, Value::table({{"num", free - 1}}));
    } else {
        Belongings items(role);
        // Without a horn it ends here, before anybody is told and before the goal is noted.
        if (!items.spend({game::Horn}, 1)) return request.reply(msgno::CHAT_NOT_HORN);
        items.settle();
        request.reply(msgno::SUCCESS);
        noteDeed(role, {.kind = game::QuestTarget::OrderTypeIs::use, .subject = game::Horn});
    }
    tellAll(role.server(), protocolno::CHAT_VOICE_PUBLISH,
            lineOf(role.server(), role.id, wordsOf(request)));
    noteGoal(role, Goal::HornBlown);
}

void sayToOne(Role& role, const Request& request) {
    constexpr double LeastSeconds = 0.5;
    Server& server = role.server();
    const std::int64_t other = whoIsCalled(server, request.payload["chat_name"].text());
    if (!isOnline(server, other)) return request.reply(msgno::CHAT_NOT_PEOPLE);
    auto& last = server.shared<LastWhispers>().byRole;
    // contains comes first because last[role.id] would create an entry. Only an accepted line sets
    // the time: after one at 10.0, a try at 10.3 is refused and does not prolong the wait, and
    // 10.5 passes.
    if (last.contains(role.id) && server.seconds() - last[role.id] < LeastSeconds)
        return request.reply(msgno::SEND_MESSAGE_FREQUENTLY);
    last[role.id] = server.seconds();
    request.reply(msgno::SUCCESS);
    if (Residents::has(other)) {
        smallTalkAround(role).answer(role, other, wordsOf(request));
    } else {
        whisper(server, role.id, other, wordsOf(request));
    }
}

}  // namespace

void sayInWorld(Server& server, std::int64_t speaker, const std::string& words) {
    if (words.empty()) return;
    tellAll(server, protocolno::CHAT_WORLD_PUBLISH, lineOf(server, speaker, words));
}

void sayInGuild(Server& server, std::int64_t guildId, std::int64_t speaker,
                const std::string& words) {
    // Guild 0 means no guild; without this check the line would reach the roles whose own guild id
    // reads as 0.
    if (guildId == 0 || words.empty()) return;
    const Value line = lineOf(server, speaker, words);
    for (Role* const other : server.rolesInPlay()) {
        if (guildIdOf(*other) == guildId) other->push(protocolno::CHAT_SOCIATY_PUBLISH, line);
    }
}

void whisper(Server& server, std::int64_t speaker, std::int64_t listener,
             const std::string& words) {
    Role* const other = server.playing(listener);
    if (other == nullptr || words.empty()) return;
    // The listener's own name goes along as chat_name, beside the speaker's in name.
    other->push(protocolno::CHAT_PRIVATE_PUBLISH,
                lineOf(server, speaker, words).set("chat_name", other->kept("basic")["name"]));
}

void addChat(Features& features) {
    features.inGame(protocolno::CHAT_WORLD, sayToAll);
    features.inGame(protocolno::CHAT_SOCIATY, sayToGuild);
    features.inGame(protocolno::CHAT_VOICE, blowHorn);
    features.atNewDay([](Role& role) { role.keep("horn", {}); });
    features.inGame(protocolno::CHAT_PRIVATE, sayToOne);
}

}  // namespace practice
