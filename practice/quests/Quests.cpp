#include "practice/quests/Quests.h"

#include <algorithm>

#include "practice/bag/Belongings.h"
#include "practice/quests/Rounds.h"
#include "practice/quests/Targets.h"
#include "practice/role/Purse.h"
#include "practice/role/Reward.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "src/rules/items/Currency.h"
#include "src/rules/quests/QuestRules.h"

namespace practice {

namespace {

using namespace game;
using Target = QuestTarget::OrderTypeIs;

// A role keeps "quests", quest to {state, order, star, ring} as the client hears it, and
// "questLog": which quests are done, the last main quest, the rounds of the day, the last round of
// each type that he has handed in, and the guild's quest that waits while he has no guild.

bool isOfStory(int type) {
    return type == TASK_TYEP_NEW || type == TASK_TYEP_MAIN || type == TASK_TYEP_BRANCH;
}

void offerStory(Role& role, Value& quests) {
    const Value done = role.kept("questLog")["done"];
    const int level = role.level();
    const int profession = role.profession();
    for (const PlotQuestRow& quest : role.tables().TB_plotQuest) {
        const bool isOpen =
            isOfStory(quest.questType) && !done.has(quest.refid) &&
            (quest.profession == 0 || quest.profession == profession) &&
            std::ranges::all_of(quest.preQuestId, [&](int id) { return done.has(id); });
        if (!isOpen || whole(quests[quest.refid]["state"]) > QUEST_STATUS_UNAVAILABLE) continue;
        const bool isReady = level >= quest.acceptLevel;
        quests.set(
            quest.refid,
            Value::table({{"state", isReady ? QUEST_STATUS_AVAILABLE : QUEST_STATUS_UNAVAILABLE}}));
    }
}

/// Lists what the role can do by now. Rounds of other types than these stay as they are: a duel
/// under way may still count for one.
void offer(Role& role, std::initializer_list<int> types = {TASK_TYEP_DAILY, TASK_TYEP_GUILD}) {
    Value quests = role.kept("quests");
    offerStory(role, quests);
    for (const int type : types) offerRound(role, type, quests);
    role.keep("quests", quests);
}

/// Nobody could hand in what the tables lack.
Value questsLeft(Role& role) {
    Value quests = role.kept("quests");
    for (const auto& [id, entry] : role.kept("quests").entries()) {
        if (isGone(role.tables().TB_plotQuest, whole(id))) quests.set(id, {});
    }
    return quests;
}

void tellQuests(Role& role) {
    role.push(protocolno::QUEST_QUERY_LIST, questsLeft(role), msgno::QUEST_LIST_SUC);
}

void greet(Role& role) {
    offer(role);
    tellQuests(role);
    const std::int64_t last = role.kept("questLog")["lastMain"].whole();
    role.push(protocolno::QUEST_LAST_MAIN, Value::table({{"quest_id", last}}),
              msgno::QUEST_LAST_MAIN_SUC);
}

/// The rounds of the day begin anew.
void renewRounds(Role& role) {
    offer(role);
    tellQuests(role);
}

/// The story is done up to the last main quest that the level allows, which waits to be taken.
void doStorySoFar(Role& role) {
    const int level = role.level();
    const int profession = role.profession();
    std::vector<const PlotQuestRow*> story = role.tables().TB_plotQuest.byId();
    std::erase_if(story, [&](const PlotQuestRow* quest) {
        return !isOfStory(quest->questType) || quest->acceptLevel > level ||
               (quest->profession != 0 && quest->profession != profession);
    });
    int frontier = 0;
    for (const PlotQuestRow* quest : story) {
        if (quest->questType == TASK_TYEP_MAIN) frontier = std::max(frontier, quest->acceptLevel);
    }
    Value log = role.kept("questLog");
    for (const PlotQuestRow* quest : story) {
        if (quest->acceptLevel >= frontier) continue;
        log.at("done").set(quest->refid, 1);
        if (quest->questType == TASK_TYEP_MAIN) log.set("lastMain", quest->refid);
    }
    role.keep("questLog", log);
}

void rise(Role& role) {
    offer(role);
    tellQuests(role);
    noteDeed(role, {.kind = Target::reachLevel, .reached = role.level()});
}

/// What the answer to a request says: its code, and what it carries.
using Outcome = std::pair<int, Value>;

Outcome accept(Role& role, int id) {
    Value quests = role.kept("quests");
    const PlotQuestRow* quest = role.tables().TB_plotQuest.find(id);
    if (quest == nullptr || quests[id]["state"].whole() != QUEST_STATUS_AVAILABLE) {
        return {msgno::QUEST_NOT_AVAILABLE, {}};
    }
    Value entry = quests[id];
    entry.set("state", QUEST_STATUS_INCOMPLETE);
    // Some of it may be true already.
    noteProgress(*quest, {.kind = Target::reachLevel, .reached = role.level()}, entry);
    const Belongings items(role);
    for (const QuestTarget& target : quest->target) {
        if (target.orderType != Target::obtain) continue;
        noteProgress(*quest,
                     {.kind = Target::obtain,
                      .subject = target.itemRefId,
                      .reached = items.count(target.itemRefId)},
                     entry);
    }
    role.keep("quests", quests.set(id, entry));
    return {msgno::QUEST_ACCEPT_SUC, Value::table({{id, entry}})};
}

void payReward(Role& role, const std::vector<RewardPair>& rewards, int times) {
    std::vector<ItemCount> items;
    Value amounts = Value::table();
    for (const RewardPair& reward : rewards) {
        if (reward.itemId != 0) {
            items.push_back({reward.itemId, static_cast<int>(reward.amount) * times});
        } else if (const auto currency = currencyOfRewardKey(reward.kind)) {
            const char* field = fieldOf(*currency);
            amounts.set(field, amounts[field].whole() + reward.amount * times);
        }
    }
    give(role, items, amounts);
}

/// What was to be obtained goes to whoever asked for it.
void handOverItems(Role& role, const PlotQuestRow& quest) {
    for (const QuestTarget& target : quest.target) {
        if (target.orderType != Target::obtain) continue;
        Belongings items(role);
        // What is good for nothing else goes whole.
        const auto* item = role.tables().TB_propsItem.find(target.itemRefId);
        const int held = items.count(target.itemRefId);
        items.spend({target.itemRefId},
                    item && !item->can_sell ? held : std::min(target.itemCount, held));
        items.settle();
    }
}

/// A double reward costs as much as drawing another quest.
Outcome submit(Role& role, int id, bool isDouble = false) {
    const Tables& tables = role.tables();
    const PlotQuestRow* quest = tables.TB_plotQuest.find(id);
    Value quests = role.kept("quests");
    const Value entry = quests[id];
    const int price = quest && isDouble ? roundsOf(role, quest->questType).price : 0;
    if (quest == nullptr || entry["state"].whole() != QUEST_STATUS_COMPLETE) {
        return {msgno::QUEST_NOT_COMPLETE, {}};
    }
    if (isDouble && price == 0) return {msgno::FAILED, {}};
    if (!owns(role, "gold", price)) return {msgno::SCENE_NOT_GOLD, {}};
    const auto rewards = questReward(tables, id,
                                     {.level = role.level(),
                                      .profession = role.profession(),
                                      .star = whole(entry["star"]),
                                      .ring = whole(entry["ring"])});
    Value log = role.kept("questLog");
    if (isOfStory(quest->questType)) {
        log.at("done").set(id, 1);
    } else {
        log.at("lastRound").set(quest->questType, id);
    }
    if (quest->questType == TASK_TYEP_MAIN) log.set("lastMain", id);
    role.keep("questLog", log);
    role.keep("quests", quests.set(id, {}));
    handOverItems(role, *quest);
    offer(role, {quest->questType});
    pay(role, "gold", price);
    payReward(role, withStarBonus(*quest, whole(entry["star"]), rewards), isDouble ? 2 : 1);
    // The answer to a claim holds the quests that are left.
    if (!isOfStory(quest->questType)) return {msgno::QUEST_SUBMIT_SUC, questsLeft(role)};
    tellQuests(role);
    return {msgno::QUEST_SUBMIT_SUC, {}};
}

void answerAccept(Role& role, const Request& request) {
    const auto [code, quest] = accept(role, whole(request.payload[1]));
    request.reply(code, quest);
}

void answerSubmit(Role& role, const Request& request) {
    const auto [code, quests] =
        submit(role, whole(request.payload[1]), request.payload[2].whole() == 1);
    request.reply(code, quests);
}

// The same two from a talk in the overlay of the cut-scenes, which listens for no answer.

void acceptInTalk(Role& role, const Request& request) {
    accept(role, whole(request.payload["quest_id"]));
    tellQuests(role);
}

void submitInTalk(Role& role, const Request& request) {
    submit(role, whole(request.payload["quest_id"]));
    tellQuests(role);
}

void drawAgain(Role& role, const Request& request) {
    const int id = whole(request.payload[1]);
    const PlotQuestRow* quest = role.tables().TB_plotQuest.find(id);
    Value quests = role.kept("quests");
    const Value entry = quests[id];
    Rounds rounds = quest && entry.isTable() ? roundsOf(role, quest->questType) : Rounds();
    const int stars = whole(entry["star"]);
    const bool isDone = entry["state"].whole() == QUEST_STATUS_COMPLETE;
    const bool isAtBest = isDone && stars >= MostQuestStars;
    if (rounds.choices.empty() || isAtBest) return request.reply(msgno::FAILED);
    if (!owns(role, "gold", rounds.price)) return request.reply(msgno::SCENE_NOT_GOLD);
    // He does not pay for the same again.
    rounds.leaveOut(id);
    auto [newId, newEntry] = drawRound(role, rounds, whole(entry["ring"]), stars);
    // What is done stays done, and only its stars are new.
    if (isDone) {
        newId = id;
        newEntry = Value(entry).set("star", newEntry["star"]);
    }
    role.keep("quests", quests.set(id, {}).set(newId, newEntry));
    request.reply(msgno::QUEST_FRESH_SUC, Value::table({{newId, newEntry}}));
    pay(role, "gold", rounds.price);
}

/// The guild's quest that the role has; 0 for none.
int guildQuestOf(Role& role) {
    for (const auto& [id, entry] : role.kept("quests").entries()) {
        const auto* quest = role.tables().TB_plotQuest.find(whole(id));
        if (quest != nullptr && quest->questType == TASK_TYEP_GUILD) return quest->refid;
    }
    return 0;
}

}  // namespace

void noteDeed(Role& role, const Deed& deed) {
    const Value before = role.kept("quests");
    Value quests = before;
    for (const auto& [id, held] : before.entries()) {
        const auto* quest = role.tables().TB_plotQuest.find(whole(id));
        if (quest == nullptr || held["state"].whole() != QUEST_STATUS_INCOMPLETE) continue;
        Value entry = held;
        if (noteProgress(*quest, deed, entry)) quests.set(id, entry);
    }
    // It may have been the last lesson or duel, while another quest still asks for one.
    if (deed.kind == Target::learnSkill || deed.kind == Target::arena) {
        offerRound(role, TASK_TYEP_DAILY, quests);
        offerRound(role, TASK_TYEP_GUILD, quests);
    }
    if (quests == before) return;
    role.keep("quests", quests);
    tellQuests(role);
}

bool isLookingFor(Role& role, int itemId) {
    for (const auto& [id, entry] : role.kept("quests").entries()) {
        const auto* quest = role.tables().TB_plotQuest.find(whole(id));
        if (quest == nullptr || entry["state"].whole() != QUEST_STATUS_INCOMPLETE) continue;
        for (const QuestTarget& target : quest->target) {
            if (target.orderType == Target::obtain && target.itemRefId == itemId) return true;
        }
    }
    return false;
}

void beginGuildQuests(Role& role) {
    Value quests = role.kept("quests");
    Value log = role.kept("questLog");
    for (const auto& [id, entry] : log["waiting"].entries()) quests.set(id, entry);
    role.keep("quests", quests);
    role.keep("questLog", log.set("waiting", {}));
    offer(role, {TASK_TYEP_GUILD});
    if (const int id = guildQuestOf(role)) {
        role.push(protocolno::QUEST_JOIN_GUILD, Value::table({{id, role.kept("quests")[id]}}),
                  msgno::QUEST_ADD_GUILD_SUC);
    }
}

void endGuildQuests(Role& role) {
    if (const int id = guildQuestOf(role)) {
        submit(role, id);
        Value quests = role.kept("quests");
        if (quests.has(id)) {
            const Value waiting = Value::table({{id, quests[id]}});
            role.keep("questLog", role.kept("questLog").set("waiting", waiting));
        }
        role.keep("quests", quests.set(id, {}));
        role.push(protocolno::QUEST_LEAVE_GUILD, Value::table({{"id", id}}),
                  msgno::QUEST_DEL_GUILD_SUC);
    }
}

void addQuests(Features& features) {
    features.atLogin(greet);
    features.atRising(rise);
    features.atNewDay(renewRounds);
    features.atOutfit(doStorySoFar);
    features.inGame(protocolno::QUEST_ACCEPT, answerAccept);
    features.inGame(protocolno::QUEST_SUBMIT, answerSubmit);
    features.inGame(protocolno::COMMON_SCENE_ACCEPT_NPC_QUEST, acceptInTalk);
    features.inGame(protocolno::COMMON_SCENE_SUBMIT_NPC_QUEST, submitInTalk);
    features.inGame(protocolno::QUEST_FRESH, drawAgain);
}

}  // namespace practice
