#pragma once

#include <unordered_map>
#include <vector>

#include "practice/server/Session.h"

namespace practice {

/// What the server can do, message by message. Each feature is one file that adds its own
/// operations here.
class Features {
public:
    /// To a client that may have no role in play yet.
    using EarlyAnswer = void (*)(Session&, const Request&);
    using Answer = void (*)(Role&, const Request&);
    /// What a feature does for a role, unasked, at one of the moments below.
    using Duty = void (*)(Role&);

    /// All there are.
    Features();

    /// `answer` takes care of that message, from the login screen on. Nothing else may do so too.
    void on(int message, EarlyAnswer answer);
    /// The same, but only for a client whose role is in play.
    void inGame(int message, Answer answer);
    /// What a client is told when its role enters the game, in the order in which it was added.
    void atLogin(Duty greeting) { mGreetings.push_back(greeting); }

    /// What a higher level brings a role.
    void atRising(Duty gift) { mGifts.push_back(gift); }

    /// What is left to do when the client of a role in play has gone.
    void atLeaving(Duty farewell) { mFarewells.push_back(farewell); }

    /// What begins anew each day. Called once when a role first meets a day: at midnight while it
    /// plays, else before its greeting, and then what it pushes goes nowhere.
    void atNewDay(Duty reset) { mResets.push_back(reset); }
    /// What the passing of time does to a role in play. Called before its greeting too, like
    /// `atNewDay`; it asks the calendar how long ago the last call was.
    void everySecond(Duty watch) { mWatches.push_back(watch); }

    /// Gives a ready-made hero what he would have of this feature at his level, and enough to try
    /// it with. His level and his purse stand already; what it pushes goes nowhere.
    void atOutfit(Duty outfitter) { mOutfitters.push_back(outfitter); }

    void answer(const Request& request) const;
    void greet(Role& role) const;
    void rise(Role& role) const;
    void part(Role& role) const;
    void passTime(Role& role) const;
    void fitOut(Role& role) const;

private:
    void refuseSecond(int message) const;

    std::unordered_map<int, EarlyAnswer> mEarlyAnswers;
    std::unordered_map<int, Answer> mAnswers;
    std::vector<Duty> mGreetings;
    std::vector<Duty> mGifts;
    std::vector<Duty> mFarewells;
    std::vector<Duty> mResets;
    std::vector<Duty> mWatches;
    std::vector<Duty> mOutfitters;
};

void addHeartbeat(Features& features);
void addAccounts(Features& features);
void addRoles(Features& features);
void addStamina(Features& features);
void addBag(Features& features);
void addSmithy(Features& features);
void addSlotSmithy(Features& features);
void addMall(Features& features);
void addVip(Features& features);
void addHelpDesk(Features& features);
void addSkills(Features& features);
void addHalo(Features& features);
void addMounts(Features& features);
void addHeroBooks(Features& features);
void addQuests(Features& features);
void addGoals(Features& features);
void addPeople(Features& features);
void addProgress(Features& features);
void addTries(Features& features);
void addFights(Features& features);
void addStory(Features& features);
void addEliteCopies(Features& features);
void addWorldEvents(Features& features);
void addLabyrinth(Features& features);
void addTeams(Features& features);
void addRankings(Features& features);
void addWorldBosses(Features& features);
void addRecipes(Features& features);
void addPen(Features& features);
void addSouls(Features& features);
void addFriends(Features& features);
void addMail(Features& features);
void addGuildMembership(Features& features);
void addGuildHousehold(Features& features);
void addGuildContest(Features& features);
void addResidentGuilds(Features& features);
void addArena(Features& features);
void addArenaShop(Features& features);
void addLottery(Features& features);
void addChat(Features& features);
void addSmallTalk(Features& features);
void addHerald(Features& features);
void addActivities(Features& features);
void addSignIn(Features& features);
void addScenes(Features& features);

}  // namespace practice
