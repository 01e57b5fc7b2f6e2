/*
 * Gives residents their voice: they answer what a role says, and speak, visit and ask for
 * friendship by themselves. Answers are composed at once and delivered through the server's timer,
 * while addSmallTalk's tick each second drives the rest through keepCompany. Both sides share the
 * memory of who spoke last: speakUp notes a speaker for the guild or the world, and the answer
 * methods look him up to decide who replies.
 */
#include "practice/social/SmallTalk.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "practice/guild/Guilds.h"
#include "practice/residents/Residents.h"
#include "practice/server/Server.h"
#include "practice/social/Chat.h"
#include "practice/social/Friends.h"
#include "practice/teams/Hall.h"

namespace practice {

namespace {

using Occasion = game::RemarkRow::OccasionIs;

constexpr double AnswerSeconds = 2;
constexpr int SecondsBetweenRemarks = 60;
/// The next one to the world after so long calls for a team.
constexpr double SecondsBetweenTeams = 600;
/// One in so many is made to the guild.
constexpr int ToTheGuild = 3;
constexpr int SecondsBetweenCalls = 90;
/// Residents ask for friendship until a role has so many friends and applicants.
constexpr std::size_t EnoughCompany = 12;

/// Those who are there; nobody without a guild.
std::vector<std::int64_t> residentsOf(const Guild* guild, Server& server) {
    std::vector<std::int64_t> found;
    if (guild == nullptr) return found;
    for (const auto& [id, member] : guild->members) {
        if (Residents::has(id) && isOnline(server, id)) found.push_back(id);
    }
    return found;
}

}  // namespace

// Members are set in the order of their declaration, so mChance has to stay declared before
// mPhrases, which is built from it.
SmallTalk::SmallTalk(Server& server)
    : mServer(server), mChance(server.shared<Residents>().whims()), mPhrases(server, mChance) {}

void SmallTalk::answer(Role& role, std::int64_t resident, const std::string& words) {
    const std::string reply = mPhrases.reply(role, resident, words).words;
    // Captures the role's id and the finished text, not the role, because two seconds later the
    // role may have left.
    mServer.later(AnswerSeconds, [this, resident, listener = role.id, reply] {
        whisper(mServer, resident, listener, reply);
    });
}

void SmallTalk::answerInGuild(Role& role, const std::string& words) {
    const Guild* const guild = mServer.shared<Guilds>().of(role.id);
    const std::vector<std::int64_t> mates = residentsOf(guild, mServer);
    // Covers a role without a guild too, since residentsOf gives an empty list for null; from here
    // on guild is not null.
    if (mates.empty()) return;
    const std::int64_t speaker = mGuildSpeakers[guild->id];
    // The last speaker counts as asked while he still has a topic and is among the residents
    // online in this guild. A guild nobody has spoken in gets 0 as its speaker.
    const bool isAsked = mPhrases.hasTopic(speaker) && std::ranges::count(mates, speaker) > 0;
    // Where several players are, they speak with each other.
    const auto isOtherMember = [&](const Role* one) {
        return one != &role && guild->members.contains(one->id);
    };
    if (!isAsked && std::ranges::any_of(mServer.rolesInPlay(), isOtherMember)) return;
    const std::int64_t mate = isAsked ? speaker : mChance.oneOf(mates);
    const Phrases::Reply reply = mPhrases.reply(role, mate, words);
    // A vague reply is dropped when the draw between 0 and 1 gives 0, so residents sometimes let a
    // remark pass.
    if (reply.isVague && mChance.whole(0, 1) == 0) return;
    mServer.later(AnswerSeconds, [this, id = guild->id, mate, reply] {
        sayInGuild(mServer, id, mate, reply.words);
    });
}

void SmallTalk::answerInWorld(Role& role, const std::string& words) {
    if (!mPhrases.hasTopic(mWorldSpeaker)) return;
    // Clears the speaker while reading him, so that a second message to the world does not get
    // another answer from him.
    const std::int64_t speaker = std::exchange(mWorldSpeaker, 0);
    const std::string reply = mPhrases.reply(role, speaker, words).words;
    mServer.later(AnswerSeconds, [this, speaker, reply] { sayInWorld(mServer, speaker, reply); });
}

void SmallTalk::keepCompany(Role& role) {
    // mNextRemark is shared by all roles, so more players do not mean more remarks. The listener
    // is drawn from those in play and need not be the role whose second has passed.
    if (isDue(mNextRemark, SecondsBetweenRemarks)) speakUp(*mChance.oneOf(mServer.rolesInPlay()));
    if (isDue(mCalls[role.id].next, SecondsBetweenCalls)) callOn(role);
}

void SmallTalk::speakOfDuel(Role& role, std::int64_t resident, bool hasWon) {
    // The role may be about to enter the game.
    constexpr double Seconds = 8;
    const std::string words =
        mPhrases.remark(role, resident, {hasWon ? Occasion::won : Occasion::lost});
    mServer.later(Seconds, [this, resident, listener = role.id, words] {
        whisper(mServer, resident, listener, words);
    });
}

// The first call finds due at 0, sets a time and gives false, so nothing happens the moment a role
// arrives. Later times vary by half: 60 seconds become 30 to 90, and 90 become 45 to 135.
bool SmallTalk::isDue(double& due, int seconds) {
    if (mServer.seconds() < due) return false;
    const bool wasSet = due > 0;
    due = mServer.seconds() + static_cast<double>(mChance.whole(seconds / 2, seconds * 3 / 2));
    return wasSet;
}

/// Somebody who has been silent for a while says something that the role may hear, to its guild or to
/// the world.
void SmallTalk::speakUp(Role& role) {
    const auto hasJustSpoken = [this](std::int64_t id) { return mPhrases.hasTopic(id); };
    const Guilds& guilds = mServer.shared<Guilds>();
    const Guild* const guild = guilds.of(role.id);
    std::vector<std::int64_t> mates = residentsOf(guild, mServer);
    std::erase_if(mates, hasJustSpoken);
    if (!mates.empty() && mChance.whole(1, ToTheGuild) == 1) {
        // Noted before the remark goes out, so that answerInGuild knows whom the role's next words
        // are meant for.
        const std::int64_t mate = mGuildSpeakers[guild->id] = mChance.oneOf(mates);
        const std::set<int> occasions = {Occasion::anywhere, Occasion::guild};
        return sayInGuild(mServer, guild->id, mate, mPhrases.remark(role, mate, occasions));
    }
    const Room* const room = mServer.shared<Hall>().bestFor(role);
    // A captain calls for a team at most once in ten minutes for the whole server; otherwise a
    // neighbour speaks instead.
    if (room != nullptr && Residents::has(room->captain()) && mServer.seconds() >= mNextTeam) {
        mNextTeam = mServer.seconds() + SecondsBetweenTeams;
        mWorldSpeaker = room->captain();
        return sayInWorld(mServer, mWorldSpeaker,
                          mPhrases.remark(role, mWorldSpeaker, {Occasion::team}));
    }
    std::vector<std::int64_t> neighbours = neighboursOf(role);
    std::erase_if(neighbours, hasJustSpoken);
    if (neighbours.empty()) return;
    const std::int64_t speaker = mWorldSpeaker = mChance.oneOf(neighbours);
    std::set<int> occasions = {Occasion::anywhere};
    if (guilds.of(speaker) == nullptr) occasions.insert(Occasion::alone);
    sayInWorld(mServer, speaker, mPhrases.remark(role, speaker, occasions));
}

/// A friend looks in, and a stranger may ask to become one.
void SmallTalk::callOn(Role& role) {
    std::vector<std::int64_t> friends = friendsOf(role);
    const std::vector<std::int64_t> waiting = applicantsOf(role);
    std::vector<std::int64_t> strangers = neighboursOf(role);
    std::erase_if(strangers, [&](std::int64_t id) {
        return mCalls[role.id].strangers.contains(id) || std::ranges::count(friends, id) > 0 ||
               std::ranges::count(waiting, id) > 0;
    });
    // Asks while fewer than two applicants wait and the total is below twelve: 10 friends and 1
    // applicant leave room for another, 11 and 1 do not.
    if (!strangers.empty() && waiting.size() < 2 &&
        friends.size() + waiting.size() < EnoughCompany) {
        const std::int64_t stranger = mChance.oneOf(strangers);
        // Remembered whatever the role replies, so this stranger is filtered out at later calls.
        mCalls[role.id].strangers.insert(stranger);
        askForFriendship(mServer, stranger, role.id);
    }
    // Has to follow the choice of a stranger, which needs the full list of friends. Visits come
    // from residents other than Away.
    std::erase_if(friends, [](auto id) { return !Residents::has(id) || id == Residents::Away; });
    if (!friends.empty()) payVisit(mServer, mChance.oneOf(friends), role.id);
}

void addSmallTalk(Features& features) {
    features.everySecond([](Role& role) {
        Server& server = role.server();
        if (server.settings().smallTalk) server.shared<SmallTalk>().keepCompany(role);
    });
}

}  // namespace practice
