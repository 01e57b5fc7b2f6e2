#include "practice/server/Features.h"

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
    addQuests(*this);
    addPeople(*this);
    addGoals(*this);
    addProgress(*this);
    addTries(*this);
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

void Features::answer(Session& session, const Request& request) const {
    const auto found = mAnswers.find(request.message);
    if (found == mAnswers.end()) {
        engine::log::line("nobody answers " + protocolno::nameOf(request.message));
        session.reply(request, msgno::FAILED);
    } else if (found->second.needsPlayer && session.playerId == 0) {
        session.reply(request, msgno::AUTH_NOT_LOGIN);
    } else {
        found->second.answer(session, request);
    }
}

void Features::greet(Session& session) const {
    Session arriving(session.server(), session.playerId, Session::Absent{});
    passTime(arriving);
    for (const Greeting greeting : mGreetings) greeting(session);
}

void Features::rise(Session& session) const {
    for (const Greeting gift : mGifts) gift(session);
}

void Features::part(Session& session) const {
    if (session.playerId == 0) return;
    for (const Greeting farewell : mFarewells) farewell(session);
}

void Features::passTime(Session& session) const {
    const std::int64_t today = session.server().calendar().today();
    if (session.player()["day"].whole() != today) {
        session.keep("day", today);
        for (const Greeting reset : mResets) reset(session);
    }
    for (const Greeting watch : mWatches) watch(session);
}

void Features::fitOut(Session& session) const {
    for (const Greeting outfitter : mOutfitters) outfitter(session);
}

}  // namespace practice
