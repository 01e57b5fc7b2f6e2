/*
 * Works out which repeatable quests a role may get, draws one with a star rating, and keeps the
 * count of rounds for the day. offerRound leads: it asks roundsOf for the choices, then leaves a
 * held quest alone, replaces it, or has drawRound supply the next. It changes the caller's quests,
 * which the caller must keep, but stores "questLog" itself.
 */
#include "practice/quests/Rounds.h"

#include <algorithm>

#include "practice/fight/Tries.h"
#include "practice/growth/Skills.h"
#include "practice/server/Server.h"
#include "src/rules/quests/QuestRules.h"

namespace practice {

namespace {

using namespace game;

/// A guild's quests begin at a lower level than the daily ones, whose chances they share.
int rollStar(Role& role) {
    const auto rows = role.tables().TB_dailyQuest.byId();
    // Takes the first row at or above his level, so a level below the first row uses that row;
    // past the last row it is one star.
    const auto found = std::ranges::lower_bound(rows, role.level(), {}, &DailyQuestRow::lev);
    if (found == rows.end()) return 1;
    const DailyQuestRow* row = *found;
    std::int64_t luck = role.server().chance().whole(1, ChancePerMillion::certain);
    int star = 0;
    for (const ChancePerMillion chance :
         {row->star1_p, row->star2_p, row->star3_p, row->star4_p, row->star5_p}) {
        // Luck is at least 1, so one star is sure. With chances of 500000 and 300000, a luck of
        // 600000 falls to 100000, then below zero, and gives two stars.
        if (luck <= 0) break;
        luck -= chance.parts;
        ++star;
    }
    return star;
}

/// Whoever knows all that his level allows has nothing to learn, a day has so many duels, and people
/// speak of a dungeon as of one whose end he has seen. `order` is what he has done of it.
bool isPossible(Role& role, int questId, const Value& order = {}) {
    using Target = QuestTarget::OrderTypeIs;
    const PlotQuestRow* quest = role.tables().TB_plotQuest.find(questId);
    if (quest == nullptr) return false;
    if (quest->followType == PlotQuestRow::FollowTypeIs::scene &&
        !role.kept("copies").has(quest->follow)) {
        return false;
    }
    int place = 0;
    return std::ranges::all_of(quest->target, [&](const QuestTarget& target) {
        // Places in `order` count from 1, and the step comes before any return so that place and
        // target stay together. With 5 duels asked and 2 fought, 3 tries must be left.
        const int fought = whole(order[++place]["pkCount"]);
        if (target.orderType == Target::learnSkill) return canLearn(role);
        return target.orderType != Target::arena ||
               triesLeft(role, Tries::Arena) >= target.pkCount - fought;
    });
}

}  // namespace

Rounds roundsOf(Role& role, int type) {
    const Tables& tables = role.tables();
    const int level = role.level();
    if (type == TASK_TYEP_DAILY) {
        const DailyQuestRow* row = tables.TB_dailyQuest.find(level);
        if (row == nullptr) return {};
        Rounds rounds{type, "daily", 10, row->quest_list, row->fresh_gold};
        // May leave no choices while the price stands, so callers look at the choices before they
        // draw.
        std::erase_if(rounds.choices, [&](int id) { return !isPossible(role, id); });
        return rounds;
    }
    const GuildQuestRow* row = tables.TB_guildQuest.find(level);
    // The empty result has no choices, which offerRound takes as nothing to offer.
    if (type != TASK_TYEP_GUILD || row == nullptr || role.kept("guild")["id"].whole() == 0) {
        return {};
    }
    Rounds rounds{type, "guild", row->guildProposeRing, {}, row->freshGold};
    for (const PlotQuestRow& quest : tables.TB_plotQuest) {
        if (quest.questType == type && quest.acceptLevel <= level &&
            isPossible(role, quest.refid)) {
            rounds.choices.push_back(quest.refid);
        }
    }
    return rounds;
}

void Rounds::leaveOut(int id) {
    // If the id is all there is, it stays, so this never empties the list: without 7, {7, 9}
    // becomes {9}, but {7} stays {7}.
    if (std::ranges::count(choices, id) < std::ssize(choices)) std::erase(choices, id);
}

std::pair<int, Value> drawRound(Role& role, const Rounds& rounds, int ring, int leastStars) {
    // The choices must not be empty; offerRound and drawAgain check that first.
    const int id = role.server().chance().oneOf(rounds.choices);
    const int stars = std::max(rollStar(role), leastStars);
    return {id, Value::table({{"state", QUEST_STATUS_AVAILABLE}, {"star", stars}, {"ring", ring}})};
}

void offerRound(Role& role, int type, Value& quests) {
    Rounds rounds = roundsOf(role, type);
    // With nothing to draw, even a held quest that has become impossible stays.
    if (rounds.choices.empty()) return;
    Value log = role.kept("questLog");
    rounds.leaveOut(whole(log["lastRound"][type]));
    const std::int64_t today = role.server().calendar().today();
    const bool isNewDay = log[rounds.name]["day"].whole() != today;
    // Rings count from 0, so ten rounds a day are rings 0 to 9.
    const int ring = isNewDay ? 0 : whole(log[rounds.name]["ring"]) + 1;
    // Only the local copy changes here. The returns below that do not keep it use up no ring and
    // leave the new day unrecorded.
    log.set(rounds.name, Value::table({{"day", today}, {"ring", ring}}));
    const Value before = quests;
    for (const auto& [id, held] : before.entries()) {
        const PlotQuestRow* quest = role.tables().TB_plotQuest.find(whole(id));
        // The first held quest of the type settles the matter, as each path below returns; a new
        // one is drawn only if there is none.
        if (quest == nullptr || quest->questType != type) continue;
        // What nobody has begun is the new day's first, but the last of a day brings more.
        if (isNewDay && held["state"].whole() == QUEST_STATUS_AVAILABLE &&
            whole(held["ring"]) + 1 < rounds.count) {
            quests.set(id, Value(held).set("ring", ring));
            role.keep("questLog", log);
        }
        if (held["state"].whole() == QUEST_STATUS_COMPLETE ||
            isPossible(role, quest->refid, held["order"])) {
            return;
        }
        // It was possible when it was drawn.
        const auto [next, entry] =
            drawRound(role, rounds, whole(quests[id]["ring"]), whole(held["star"]));
        quests.set(id, {}).set(next, entry);
        return;
    }
    // After ring 9 of ten, ring 10 ends the day's offers.
    if (ring >= rounds.count) return;
    role.keep("questLog", log);
    const auto [id, entry] = drawRound(role, rounds, ring);
    quests.set(id, entry);
}

}  // namespace practice
