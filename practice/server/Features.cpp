/*
 * Routes a client message to the one function registered for it, and runs the duties that features
 * register for moments such as a role's entry, its leaving or the passing of time. The constructor
 * lets the features register, and duties of one kind run in that order, so moving a call there
 * changes what a client is told first. Requests go through answer(), the duties through the other
 * public methods.
 */
#include "practice/server/Features.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "practice/server/Server.h"

namespace practice {

Features::Features() {
    addHeartbeat(*this);
    addAccounts(*this);
    addRoles(*this);
    addStamina(*this);
    addBag(*this);
    addSmithy(*this);
    addSlotSmithy(*this);
    addMall(*this);
    addVip(*this);
    addHelpDesk(*this);
    addSkills(*this);
    addHalo(*this);
    addMounts(*this);
    addHeroBooks(*this);
    // Before the quests, which ask for what can still be done that day.
    addTries(*this);
    addQuests(*this);
    addPeople(*this);
    addGoals(*this);
    addProgress(*this);
    addFights(*this);
    addStory(*this);
    addEliteCopies(*this);
    addWorldEvents(*this);
    addLabyrinth(*this);
    addTeams(*this);
    addRankings(*this);
    addWorldBosses(*this);
    addFriends(*this);
    addMail(*this);
    addRecipes(*this);
    addPen(*this);
    addSouls(*this);
    addGuildMembership(*this);
    addGuildHousehold(*this);
    addGuildContest(*this);
    addResidentGuilds(*this);
    addArena(*this);
    addArenaShop(*this);
    addLottery(*this);
    addActivities(*this);
    addSignIn(*this);
    addChat(*this);
    addSmallTalk(*this);
    addHerald(*this);
    // Last, because the greeting of a role ends with the step into its scene.
    addScenes(*this);
}

void Features::on(int message, EarlyAnswer answer) {
    refuseSecond(message);
    mEarlyAnswers[message] = answer;
}

void Features::inGame(int message, Answer answer) {
    refuseSecond(message);
    mAnswers[message] = answer;
}

void Features::refuseSecond(int message) const {
    // Storing a second function would silently replace the first, and answer() looks among the
    // early ones first, so a message in both maps would never reach its in-game function.
    engine::check(!mEarlyAnswers.contains(message) && !mAnswers.contains(message),
                  "two features answer " + protocolno::nameOf(message));
}

void Features::answer(const Request& request) const {
    const auto early = mEarlyAnswers.find(request.message);
    // An early answer gets the session whether or not a role is in play, so it has to look for one
    // itself.
    if (early != mEarlyAnswers.end()) return early->second(request.from, request);
    const auto found = mAnswers.find(request.message);
    if (found == mAnswers.end()) {
        engine::log::line("nobody answers " + protocolno::nameOf(request.message));
        request.reply(msgno::FAILED);
    } else if (request.from.role == nullptr) {
        request.reply(msgno::AUTH_NOT_LOGIN);
    } else {
        found->second(*request.from.role, request);
    }
}

void Features::greet(Role& role) const {
    // Time passes for a second Role of the same id before the greetings, so that these tell what
    // is left after a daily reset.
    Role unheard(role.server(), role.id);
    passTime(unheard);
    for (const Duty greeting : mGreetings) greeting(role);
}

void Features::rise(Role& role) const {
    for (const Duty gift : mGifts) gift(role);
}

void Features::part(Role& role) const {
    for (const Duty farewell : mFarewells) farewell(role);
}

void Features::passTime(Role& role) const {
    const std::int64_t today = role.server().calendar().today();
    if (role.record()["day"].whole() != today) {
        // Noted before the resets run, so one that throws does not make them all begin again at
        // the next call. Any difference counts: a clock set back resets too, and a week away
        // resets once.
        role.keep("day", today);
        for (const Duty reset : mResets) reset(role);
    }
    for (const Duty watch : mWatches) watch(role);
}

void Features::fitOut(Role& role) const {
    for (const Duty outfitter : mOutfitters) outfitter(role);
}

}  // namespace practice
