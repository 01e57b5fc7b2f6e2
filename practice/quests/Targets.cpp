/*
 * Holds the deeds of a player against the targets of a quest. A target is turned into a field and
 * a number to reach, the deed is matched to it by kind and subject, and the new count goes into
 * the quest's entry under `order`. One deed may serve several targets at once, and the quest is
 * complete when no target falls short.
 */
#include "practice/quests/Targets.h"

#include <algorithm>

#include "src/rules/quests/QuestRules.h"

namespace practice {

namespace {

using namespace game;
using Target = QuestTarget::OrderTypeIs;

/// What a target counts, and up to where.
struct Measure {
    const char* field;
    int needed;
    /// Whether the best counts rather than the sum.
    bool isBest = false;
};

Measure measureOf(const QuestTarget& target) {
    // What is to be reached goes before how often: a target that names both counts by the best,
    // and one that names neither is met by a single time.
    const auto either = [](const char* bestField, std::optional<int> best, const char* sumField,
                           std::optional<int> sum) {
        return best ? Measure{bestField, *best, true} : Measure{sumField, sum.value_or(1)};
    };
    switch (target.orderType) {
        case Target::kill: return {"killCount", target.killCount};
        // Takes the deed's `reached`, not its `count`: after 3 and then 2 it stands at 3, where a
        // sum would stand at 5.
        case Target::obtain: return {"itemCount", target.itemCount, true};
        // One against the clock or for a score may not say how often.
        case Target::clear: return {"count", std::max(target.count, 1)};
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
        // The subject stands in the quest's row rather than in the target, so the clear targets of
        // one quest all mean the same one.
        case Target::clear: return quest.follow == deed.subject;
        default: return true;
    }
}

}  // namespace

bool noteProgress(const PlotQuestRow& quest, const Deed& deed, Value& entry) {
    bool isFurther = false;
    bool isDone = true;
    Value order = entry["order"];
    for (std::size_t place = 0; place < quest.target.size(); ++place) {
        const QuestTarget& target = quest.target[place];
        const Measure measure = measureOf(target);
        // Targets count from 0 in the tables, but from 1 in `order`.
        Value progress = order[place + 1];
        const int before = whole(progress[measure.field]);
        int now = before;
        if (isMeant(quest, target, deed)) {
            now = measure.isBest ? std::max(before, deed.reached) : before + deed.count;
            // Nothing is counted beyond the need: 4 of 5 and a deed of 3 give 5, not 7.
            now = std::min(now, measure.needed);
        }
        // A target without an entry yet gets one with 0, even when the deed is not meant for it.
        // This too counts as further.
        if (now != before || !progress.isTable()) {
            order.set(place + 1, progress.set(measure.field, now));
            isFurther = true;
        }
        isDone = isDone && now >= measure.needed;
    }
    entry.set("order", order);
    // A quest without targets gets here at once, as nothing has cleared `isDone`.
    if (isDone) entry.set("state", QUEST_STATUS_COMPLETE);
    return isFurther || isDone;
}

}  // namespace practice
