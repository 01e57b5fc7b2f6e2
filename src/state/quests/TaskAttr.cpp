/*
 * Puts a quest's target into the words that the player reads, together with the progress in
 * brackets and, for copies, what a sweep needs. `Task_GetTargetByOrderType` fetches the quest's
 * row and the progress held in `CacheTask`, and `taskTargetOf` picks a builder by the kind of
 * target. Only the first target of a quest is read. Nothing is stored here, so a text is as fresh
 * as the progress it was made from. Two small helpers at the end give a quest type its word and
 * colour.
 */
#include "src/state/quests/TaskAttr.h"

#include <algorithm>
#include <array>

#include "src/base/NumberHelpers.h"
#include "src/state/quests/CacheTask.h"

namespace game {

using engine::the;
using engine::Value;

namespace {

using std::to_string;

constexpr const char* NoTarget = "空";

std::string progressText(const Value& done, int needed) {
    return "(" + to_string(whole(done)) + "/" + to_string(needed) + ")";
}

std::string cappedProgress(const Value& done, int needed) {
    // Stops at what is needed: 5 of 3 reads "(3/3)", where `progressText` alone would give
    // "(5/3)".
    return progressText(std::min(whole(done), needed), needed);
}

TaskTarget talkTarget(const Tables& tables, const QuestTarget& target) {
    const NpcRow* npc = tables.TB_npc.find(target.npcRefId);
    const SceneRow* scene = tables.TB_scene.find(target.sceneRefId);
    // Needs both names; if either row is missing, the whole sentence gives way to `NoTarget`. A
    // talk has no count, so no progress is set.
    return {npc && scene ? "去" + scene->sceneName + "找到" + npc->npcname : NoTarget};
}

TaskTarget killTarget(const Tables& tables, const QuestTarget& target, const Value& done) {
    const MonsterRow* monster = tables.TB_monster.find(target.monsterRefId);
    const std::string progress = cappedProgress(done["killCount"], target.killCount);
    // The progress is handed back even when the monster is unknown and the text is `NoTarget`.
    return {monster ? "消灭" + monster->mosterName + progress : NoTarget, progress};
}

TaskTarget itemTarget(const Tables& tables, const char* verb, const QuestTarget& target,
                      const Value& done) {
    // One id may belong to either table, so both are asked. If both know it, the item's name is
    // used.
    const PropsItemRow* item = tables.TB_propsItem.find(target.itemRefId);
    const EquipmentRow* piece = tables.TB_equipment.find(target.itemRefId);
    const std::string progress = cappedProgress(done["itemCount"], target.itemCount);
    if (item == nullptr && piece == nullptr) return {NoTarget, progress};
    return {verb + (item ? item->name : piece->name) + progress, progress};
}

TaskTarget copyTarget(const Tables& tables, const PlotQuestRow& quest, const Value& done) {
    const QuestTarget& target = quest.target.front();
    TaskTarget told{NoTarget};
    if (!tables.TB_scene.has(target.sceneRefId)) return told;
    // A copy without a row gives an empty name instead of failing, and the text then goes on
    // without it.
    const auto nameOf = [](const auto* row) { return row ? row->fubenName : std::string(); };
    // `follow` is an id in one of two tables, and `followType` tells which. Looking in the wrong
    // one could name another copy.
    const std::string clear = "通关" + (quest.followType == PlotQuestRow::FollowTypeIs::elite
                                            ? nameOf(tables.TB_creamlevel.find(quest.follow))
                                            : nameOf(tables.TB_gamelevel.find(quest.follow)));
    if (target.count > 0) {
        // With 5 needed and 2 done the text ends in "5次", the progress is "(2/5)" and the sweep is
        // given the 3 that are left.
        told = {clear + to_string(target.count) + "次", progressText(done["count"], target.count),
                TaskTarget::Sweep{quest.follow, target.count - whole(done["count"])}};
    }
    // Replaces only the text; progress and sweep from the count above stay. A time limit goes
    // before a score: with 90 the text ends in "(限90秒完成)".
    if (target.limitTime) {
        told.text = clear + "(限" + to_string(*target.limitTime) + "秒完成)";
    } else if (target.needScore) {
        told.text = "(评分超过" + to_string(*target.needScore) + ")";
    }
    return told;
}

/// One way to count growth: what is needed, if the target counts that way, and what is done.
struct Measure {
    std::optional<int> needed;
    // A reference, so a `Measure` must not outlive the progress it was read from. It is meant to
    // be built within the call that uses it.
    const Value& done;
};

TaskTarget growthTarget(const std::string& deed, const Measure& times, const Measure& level) {
    // A number of times goes before a level when both are set. Needing 3 with 1 done gives
    // "强化装备3次" and "(1/3)"; needing only level 10 gives "强化装备到10级". With neither there is no
    // target.
    if (times.needed) {
        return {deed + to_string(*times.needed) + "次", progressText(times.done, *times.needed)};
    }
    if (!level.needed) return {NoTarget};
    return {deed + "到" + to_string(*level.needed) + "级", progressText(level.done, *level.needed)};
}

}  // namespace

TaskTarget taskTargetOf(const Tables& tables, const PlotQuestRow& quest, const Value& order) {
    if (quest.target.empty()) return {NoTarget};
    const QuestTarget& target = quest.target.front();
    // The progress is either `order` itself or the first entry of a list, and lists count from 1.
    // The builders get the same shape in both cases.
    const Value& done = order[1].isTable() ? order[1] : order;
    using Kind = QuestTarget::OrderTypeIs;
    switch (target.orderType) {
        case Kind::talk: return talkTarget(tables, target);
        case Kind::kill: return killTarget(tables, target, done);
        case Kind::obtain: return itemTarget(tables, "获得", target, done);
        case Kind::clear: return copyTarget(tables, quest, done);
        case Kind::use: return itemTarget(tables, "使用道具", target, done);
        case Kind::learnSkill:
            return growthTarget("升级技能", {target.increCount, done["increCount"]},
                                {target.increTo, done["increTo"]});
        case Kind::strengthen:
            return growthTarget("强化装备", {target.strengCount, done["strengCount"]},
                                {target.strengTo, done["strengTo"]});
        case Kind::advance:
        case Kind::advancePet:
            // Both kinds use the same promote fields and differ only in the words.
            return growthTarget(target.orderType == Kind::advance ? "装备进阶" : "宠物进阶",
                                {target.promoteCount, done["promoteCount"]},
                                {target.promoteTo, done["promoteTo"]});
        case Kind::arena: {
            const std::string progress = cappedProgress(done["pkCount"], target.pkCount);
            // The closing bracket is one byte, so cutting the last one off lets "次)" follow
            // inside: "(1/3)" becomes "(1/3次)". The separate progress keeps its plain form.
            return {"参加个人竞技场" + progress.substr(0, progress.size() - 1) + "次)", progress};
        }
        case Kind::reachLevel:
            // Level 0 stands for a target without a level.
            if (target.level == 0) return {NoTarget};
            return {"等级升至" + to_string(target.level) + "级",
                    progressText(done["level"], target.level)};
        default: return {"未获取到目标"};
    }
}

TaskTarget Task_GetTargetByOrderType(int questId) {
    const PlotQuestRow* quest = the<Tables>().TB_plotQuest.find(questId);
    if (quest == nullptr) return {NoTarget};
    return taskTargetOf(the<Tables>(), *quest, the<CacheTask>().getTargetWithId(questId));
}

std::string GetTastTypeString(int type) {
    static constexpr std::array words = {"新手", "主线", "支线", "日常", "公会", "精英", "组队"};
    // The type's distance from `TASK_TYEP_NEW` is the index, so the words must keep the order of
    // the type values, without gaps. The range is checked before the array is touched, and other
    // types give an empty text.
    return type >= TASK_TYEP_NEW && type <= TASK_TYEP_ZHUDUI ? words[type - TASK_TYEP_NEW] : "";
}

engine::Color GetTastTypeColor(int type) {
    if (type == TASK_TYEP_MAIN) return {255, 230, 0};
    if (type == TASK_TYEP_BRANCH) return {0, 255, 0};
    // Every type but main and branch ends here, unknown ones too.
    return {0, 255, 255};
}

}  // namespace game
