#include "practice/quests/Quests.h"

#include <algorithm>

#include "practice/bag/Belongings.h"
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
// "questLog": which quests are done, the last main quest, and the rounds of the day.

/// What a target counts, and up to where.
struct Goal {
    const char* field;
    int needed;
    /// Whether the best counts rather than the sum.
    bool isBest = false;
};

Goal goalOf(const QuestTarget& target) {
    const auto either = [](const char* bestField, std::optional<int> best, const char* sumField,
                           std::optional<int> sum) {
        return best ? Goal{bestField, *best, true} : Goal{sumField, sum.value_or(1)};
    };
    switch (target.orderType) {
        case Target::kill: return {"killCount", target.killCount};
        case Target::obtain: return {"itemCount", target.itemCount, true};
        case Target::clear: return {"count", target.count};
        case Target::use: return {"itemCount", target.itemCount};
        case Target::learnSkill:
            return either("increTo", target.increTo, "increCount", target.increCount);
        case Target::strengthen:
            return either("strengTo", target.strengTo, "strengCount", target.strengCount);
        case Target::advance:
        case Target::advancePet:
            return either("promoteTo", target.promoteTo, "promoteCount", target.promoteCount);
        case Target::arena: return {"pkCount", target.pkCount};
        case Target::reachLevel: return {"level", target.level, true};
        default: return {"talkCount", 1};
    }
}

bool isMeant(const PlotQuestRow& quest, const QuestTarget& target, const Deed& deed) {
    if (target.orderType != deed.kind) return false;
    switch (deed.kind) {
        case Target::talk: return target.npcRefId == std::to_string(deed.subject);
        case Target::kill: return target.monsterRefId == deed.subject;
        case Target::obtain:
        case Target::use: return target.itemRefId == deed.subject;
        case Target::clear: return quest.follow == deed.subject;
        default: return true;
    }
}

/// Whether the deed has brought the quest further.
bool note(const PlotQuestRow& quest, const Deed& deed, Value& entry) {
    bool isFurther = false;
    bool isDone = true;
    Value order = entry["order"];
    for (std::size_t place = 0; place < quest.target.size(); ++place) {
        const QuestTarget& target = quest.target[place];
        const Goal goal = goalOf(target);
        Value progress = order[place + 1];
        const int before = whole(progress[goal.field]);
        int now = before;
        if (isMeant(quest, target, deed)) {
            now = goal.isBest ? std::max(before, deed.reached) : before + deed.count;
            now = std::min(now, goal.needed);
        }
        if (now != before || !progress.isTable()) {
            order.set(place + 1, progress.set(goal.field, now));
            isFurther = true;
        }
        isDone = isDone && now >= goal.needed;
    }
    entry.set("order", order);
    if (isDone) entry.set("state", QUEST_STATUS_COMPLETE);
    return isFurther || isDone;
}

bool isOfStory(int type) {
    return type == TASK_TYEP_NEW || type == TASK_TYEP_MAIN || type == TASK_TYEP_BRANCH;
}

void offerStory(Session& session, Value& quests) {
    const Value done = session.kept("questLog")["done"];
    const int level = session.level();
    const int profession = session.profession();
    for (const PlotQuestRow& quest : session.tables().TB_plotQuest) {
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

/// Quests that come one after the other, so many a day.
struct Rounds {
    int type;
    const char* name;
    int first;
    int last;
    std::vector<int> choices;
    /// What it costs to draw another.
    int price;
};

/// Those of the role's level; without choices when it has none.
Rounds roundsOf(Session& session, int type) {
    const Tables& tables = session.tables();
    const int level = session.level();
    if (type == TASK_TYEP_DAILY) {
        const DailyQuestRow* row = tables.TB_dailyQuest.find(level);
        if (row == nullptr) return {};
        Rounds rounds{type, "daily", 0, 9, row->quest_list, row->fresh_gold};
        std::erase_if(rounds.choices, [&](int id) { return !tables.TB_plotQuest.has(id); });
        return rounds;
    }
    const GuildQuestRow* row = tables.TB_guildQuest.find(level);
    if (type != TASK_TYEP_GUILD || row == nullptr || session.kept("guild")["id"].whole() == 0) {
        return {};
    }
    Rounds rounds{type, "guild", 1, row->guildProposeRing, {}, row->freshGold};
    for (const PlotQuestRow& quest : tables.TB_plotQuest) {
        if (quest.questType == type && quest.acceptLevel <= level) {
            rounds.choices.push_back(quest.refid);
        }
    }
    return rounds;
}

int rollStar(Session& session) {
    const DailyQuestRow* row = session.tables().TB_dailyQuest.find(session.level());
    if (row == nullptr) return 1;
    std::int64_t luck = session.server().chance().whole(1, ChancePerMillion::certain);
    int star = 0;
    for (const ChancePerMillion chance :
         {row->star1_p, row->star2_p, row->star3_p, row->star4_p, row->star5_p}) {
        if (luck <= 0) break;
        luck -= chance.parts;
        ++star;
    }
    return star;
}

/// Any of the choices, with new stars.
std::pair<int, Value> draw(Session& session, const Rounds& rounds, int ring) {
    const auto last = std::ssize(rounds.choices) - 1;
    const int id = rounds.choices[session.server().chance().whole(0, last)];
    return {id,
            Value::table(
                {{"state", QUEST_STATUS_AVAILABLE}, {"star", rollStar(session)}, {"ring", ring}})};
}

void offerRound(Session& session, int type, Value& quests) {
    const Tables& tables = session.tables();
    const Rounds rounds = roundsOf(session, type);
    const auto entries = quests.entries();
    const bool isRunning = std::ranges::any_of(entries, [&](const Value::Entry& entry) {
        const PlotQuestRow* quest = tables.TB_plotQuest.find(whole(entry.first));
        return quest != nullptr && quest->questType == type;
    });
    if (rounds.choices.empty() || isRunning) return;
    const std::int64_t today = session.server().calendar().today();
    Value log = session.kept("questLog");
    const Value& held = log[rounds.name];
    const int ring = held["day"].whole() == today ? whole(held["ring"]) + 1 : rounds.first;
    if (ring > rounds.last) return;
    log.set(rounds.name, Value::table({{"day", today}, {"ring", ring}}));
    session.keep("questLog", log);
    const auto [id, entry] = draw(session, rounds, ring);
    quests.set(id, entry);
}

/// Lists what the role can do by now.
void offer(Session& session) {
    Value quests = session.kept("quests");
    offerStory(session, quests);
    offerRound(session, TASK_TYEP_DAILY, quests);
    offerRound(session, TASK_TYEP_GUILD, quests);
    session.keep("quests", quests);
}

void tellQuests(Session& session) {
    session.push(protocolno::QUEST_QUERY_LIST, session.kept("quests"), msgno::QUEST_LIST_SUC);
}

void tellLastMain(Session& session) {
    const std::int64_t last = session.kept("questLog")["lastMain"].whole();
    session.push(protocolno::QUEST_LAST_MAIN, Value::table({{"quest_id", last}}),
                 msgno::QUEST_LAST_MAIN_SUC);
}

void greet(Session& session) {
    offer(session);
    tellQuests(session);
    tellLastMain(session);
}

/// The rounds of the day begin anew.
void renewRounds(Session& session) {
    offer(session);
    tellQuests(session);
}

/// The story is done up to the last main quest that the level allows, which waits to be taken.
void doStorySoFar(Session& session) {
    const int level = session.level();
    const int profession = session.profession();
    std::vector<const PlotQuestRow*> story = session.tables().TB_plotQuest.byId();
    std::erase_if(story, [&](const PlotQuestRow* quest) {
        return !isOfStory(quest->questType) || quest->acceptLevel > level ||
               (quest->profession != 0 && quest->profession != profession);
    });
    int frontier = 0;
    for (const PlotQuestRow* quest : story) {
        if (quest->questType == TASK_TYEP_MAIN) frontier = std::max(frontier, quest->acceptLevel);
    }
    Value log = session.kept("questLog");
    for (const PlotQuestRow* quest : story) {
        if (quest->acceptLevel >= frontier) continue;
        log.at("done").set(quest->refid, 1);
        if (quest->questType == TASK_TYEP_MAIN) log.set("lastMain", quest->refid);
    }
    session.keep("questLog", log);
}

void rise(Session& session) {
    offer(session);
    tellQuests(session);
    noteDeed(session, {.kind = Target::reachLevel, .reached = session.level()});
}

void accept(Session& session, const Request& request) {
    const int id = whole(request.payload[1]);
    Value quests = session.kept("quests");
    const PlotQuestRow* quest = session.tables().TB_plotQuest.find(id);
    if (quest == nullptr || quests[id]["state"].whole() != QUEST_STATUS_AVAILABLE) {
        return session.reply(request, msgno::QUEST_NOT_AVAILABLE);
    }
    Value entry = quests[id];
    entry.set("state", QUEST_STATUS_INCOMPLETE);
    // Some of it may be true already.
    note(*quest, {.kind = Target::reachLevel, .reached = session.level()}, entry);
    const Belongings items(session);
    for (const QuestTarget& target : quest->target) {
        if (target.orderType != Target::obtain) continue;
        note(*quest,
             {.kind = Target::obtain,
              .subject = target.itemRefId,
              .reached = items.count(target.itemRefId)},
             entry);
    }
    session.keep("quests", quests.set(id, entry));
    session.reply(request, msgno::QUEST_ACCEPT_SUC, Value::table({{id, entry}}));
}

void payReward(Session& session, const std::vector<RewardPair>& rewards, int times) {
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
    give(session, items, amounts);
}

/// What was to be obtained goes to whoever asked for it.
void handOverItems(Session& session, const PlotQuestRow& quest) {
    for (const QuestTarget& target : quest.target) {
        if (target.orderType != Target::obtain) continue;
        Belongings items(session);
        // What is good for nothing else goes whole.
        const auto* item = session.tables().TB_propsItem.find(target.itemRefId);
        const int held = items.count(target.itemRefId);
        items.spend({target.itemRefId},
                    item && !item->can_sell ? held : std::min(target.itemCount, held));
        items.settle();
    }
}

/// A double reward costs as much as drawing another quest.
void submit(Session& session, const Request& request) {
    const int id = whole(request.payload[1]);
    const bool isDouble = request.payload[2].whole() == 1;
    const Tables& tables = session.tables();
    const PlotQuestRow* quest = tables.TB_plotQuest.find(id);
    Value quests = session.kept("quests");
    const Value entry = quests[id];
    const int price = quest && isDouble ? roundsOf(session, quest->questType).price : 0;
    if (quest == nullptr || entry["state"].whole() != QUEST_STATUS_COMPLETE) {
        return session.reply(request, msgno::QUEST_NOT_COMPLETE);
    }
    if (isDouble && price == 0) return session.reply(request, msgno::FAILED);
    if (!owns(session, "gold", price)) return session.reply(request, msgno::SCENE_NOT_GOLD);
    const auto rewards = questReward(tables, id,
                                     {.level = session.level(),
                                      .profession = session.profession(),
                                      .star = whole(entry["star"]),
                                      .ring = whole(entry["ring"])});
    Value log = session.kept("questLog");
    if (isOfStory(quest->questType)) log.at("done").set(id, 1);
    if (quest->questType == TASK_TYEP_MAIN) log.set("lastMain", id);
    session.keep("questLog", log);
    session.keep("quests", quests.set(id, {}));
    handOverItems(session, *quest);
    offer(session);
    session.reply(request, msgno::QUEST_SUBMIT_SUC, session.kept("quests"));
    pay(session, "gold", price);
    if (quest->questType == TASK_TYEP_MAIN) tellLastMain(session);
    tellQuests(session);
    payReward(session, withStarBonus(*quest, whole(entry["star"]), rewards), isDouble ? 2 : 1);
}

void drawAgain(Session& session, const Request& request) {
    const int id = whole(request.payload[1]);
    const PlotQuestRow* quest = session.tables().TB_plotQuest.find(id);
    Value quests = session.kept("quests");
    const Value entry = quests[id];
    const Rounds rounds = quest && entry.isTable() ? roundsOf(session, quest->questType) : Rounds();
    if (rounds.choices.empty() || entry["state"].whole() == QUEST_STATUS_COMPLETE ||
        !owns(session, "gold", rounds.price)) {
        return session.reply(
            request, owns(session, "gold", rounds.price) ? msgno::FAILED : msgno::SCENE_NOT_GOLD);
    }
    const auto [newId, newEntry] = draw(session, rounds, whole(entry["ring"]));
    session.keep("quests", quests.set(id, {}).set(newId, newEntry));
    session.reply(request, msgno::QUEST_FRESH_SUC, Value::table({{newId, newEntry}}));
    pay(session, "gold", rounds.price);
}

/// The guild's quest that the role has; 0 for none.
int guildQuestOf(Session& session) {
    for (const auto& [id, entry] : session.kept("quests").entries()) {
        const auto* quest = session.tables().TB_plotQuest.find(whole(id));
        if (quest != nullptr && quest->questType == TASK_TYEP_GUILD) return quest->refid;
    }
    return 0;
}

}  // namespace

void noteDeed(Session& session, const Deed& deed) {
    Value quests = session.kept("quests");
    bool isNews = false;
    for (const auto& [id, held] : quests.entries()) {
        const auto* quest = session.tables().TB_plotQuest.find(whole(id));
        if (quest == nullptr || held["state"].whole() != QUEST_STATUS_INCOMPLETE) continue;
        Value entry = held;
        if (!note(*quest, deed, entry)) continue;
        quests.set(id, entry);
        isNews = true;
    }
    if (!isNews) return;
    session.keep("quests", quests);
    tellQuests(session);
}

bool isLookingFor(Session& session, int itemId) {
    for (const auto& [id, entry] : session.kept("quests").entries()) {
        const auto* quest = session.tables().TB_plotQuest.find(whole(id));
        if (quest == nullptr || entry["state"].whole() != QUEST_STATUS_INCOMPLETE) continue;
        for (const QuestTarget& target : quest->target) {
            if (target.orderType == Target::obtain && target.itemRefId == itemId) return true;
        }
    }
    return false;
}

void beginGuildQuests(Session& session) {
    offer(session);
    if (const int id = guildQuestOf(session)) {
        session.push(protocolno::QUEST_JOIN_GUILD, Value::table({{id, session.kept("quests")[id]}}),
                     msgno::QUEST_ADD_GUILD_SUC);
    }
}

void endGuildQuests(Session& session) {
    if (const int id = guildQuestOf(session)) {
        session.keep("quests", session.kept("quests").set(id, {}));
        session.push(protocolno::QUEST_LEAVE_GUILD, Value::table({{"id", id}}),
                     msgno::QUEST_DEL_GUILD_SUC);
    }
}

void addQuests(Features& features) {
    features.atLogin(greet);
    features.atRising(rise);
    features.atNewDay(renewRounds);
    features.atOutfit(doStorySoFar);
    features.inGame(protocolno::QUEST_ACCEPT, accept);
    features.inGame(protocolno::QUEST_SUBMIT, submit);
    features.inGame(protocolno::QUEST_FRESH, drawAgain);
}

}  // namespace practice
