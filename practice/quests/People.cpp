/*
 * Answers a role that speaks to somebody in a scene. The talk is first counted as a deed for the
 * quests; then the words, the function, the shop and the quests that concern this character are
 * gathered and pushed to the client. The quests come from the role's kept "quests", matched with
 * the table rows that name who offers each and who takes it back.
 */
#include <algorithm>

#include "practice/quests/Quests.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "src/rules/quests/QuestRules.h"

namespace practice {

namespace {

/// The quests that he offers the role or takes back from it.
Value questsAt(Role& role, const game::NpcRow& npc) {
    Value offers = Value::list({});
    for (const auto& [id, entry] : role.kept("quests").entries()) {
        const auto* quest = role.tables().TB_plotQuest.find(whole(id));
        // Entries without a row are left out, and wordsOf relies on that when it looks the same
        // quests up without a check.
        if (quest == nullptr) continue;
        const std::int64_t state = entry["state"].whole();
        const bool isOffered =
            state == game::QUEST_STATUS_AVAILABLE && quest->acceptNpc == npc.npcId;
        const bool isWanted = state == game::QUEST_STATUS_COMPLETE && quest->submitNpc == npc.npcId;
        if (!isOffered && !isWanted) continue;
        // The status is a flag here: true for a quest to hand in, false for one to take.
        offers.append(Value::table(
            {{"name", quest->name}, {"quest_id", quest->refid}, {"quest_status", isWanted}}));
    }
    return offers;
}

/// Without a screen `text` is what he says; else it names where his link leads.
Value wordsOf(Role& role, const game::NpcRow& npc) {
    constexpr int WorldMapFunction = 13;
    const Value quests = questsAt(role, npc);
    // A quest to hand in or a main quest on offer holds the map back; a branch quest on offer does
    // not.
    const bool hasMoreToSay = std::ranges::any_of(quests.entries(), [&role](const auto& entry) {
        const Value& quest = entry.second;
        return quest["quest_status"].flag() ||
               role.tables().TB_plotQuest.find(whole(quest["quest_id"]))->questType ==
                   game::TASK_TYEP_MAIN;
    });
    // The map would open without a word.
    const int function =
        npc.functionType == WorldMapFunction && hasMoreToSay ? 0 : npc.functionType;
    Value words = Value::table({{"npc_id", whole(Value(npc.npcId))},
                                {"functionType", function},
                                {"text", function == 0 ? npc.talkDesc : npc.functionDesc},
                                {"shop_id", npc.shop_id}});
    // The field is absent, not empty, when there are no quests.
    if (quests.size() > 0) words.set("task", quests);
    return words;
}

void talk(Role& role, const Request& request) {
    const int id = whole(request.payload["npc_id"]);
    const game::NpcRow* npc = role.tables().TB_npc.find(std::to_string(id));
    // An unknown id gets no answer and counts as no deed.
    if (npc == nullptr) return;
    // Comes before wordsOf, which reads the quests as this talk has left them.
    noteDeed(role, {.kind = game::QuestTarget::OrderTypeIs::talk, .subject = id});
    role.push(protocolno::COMMON_SCENE_NPC_RESULT, wordsOf(role, *npc));
}

}  // namespace

void addPeople(Features& features) {
    features.inGame(protocolno::COMMON_SCENE_QUERY_NPC, talk);
}

}  // namespace practice
