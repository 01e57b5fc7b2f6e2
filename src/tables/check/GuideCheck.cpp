/*
 * Checks the guides in the tables: that a guide names the same screen as its first step, that its
 * steps run on to a last one, and that the screens and tips of steps exist. checkGuides goes over
 * the guides first, then over the single steps, and reports to Content.
 */
#include <algorithm>
#include <array>
#include <set>

#include "src/tables/check/Subjects.h"

namespace game {
namespace {

/// Whether its steps are all its own, and lead to one that finishes it.
bool comesToItsEnd(const Tables& tables, const NewGuideConditionRow& guide) {
    // Ids passed so far. Steps 5, 6, 5 would go round for ever; the failed insert ends the loop,
    // as does a step of another guide or a nextStepId without a row.
    std::set<int> seen;
    const NewGuideRow* step = tables.TB_newGuide.find(guide.firstGuideId);
    while (step != nullptr && step->conditionId == guide.id && seen.insert(step->id).second) {
        if (step->enterFlag == NewGuideRow::EnterFlagIs::last) return true;
        step = tables.TB_newGuide.find(step->nextStepId);
    }
    return false;
}

}  // namespace

void checkGuides(Content& content) {
    const Tables& tables = content.tables;
    const auto isPlace = [&](const std::string& name) {
        return tables.TB_scene.has(engine::Key(name).whole()) ||
               content.files.exists("res/ui/" + name + ".json") ||
               content.files.exists("res/ui/" + name + "/" + name + ".json");
    };
    for (const NewGuideConditionRow& guide : tables.TB_newGuideCondition) {
        const NewGuideRow* first = tables.TB_newGuide.find(guide.firstGuideId);
        // Silent if the first step is missing or its guideUI is no place, since the checks below
        // tell of that.
        content.expect(
            first == nullptr || !isPlace(first->guideUI) || first->guideUI == guide.firstGuideUI,
            guide, "firstGuideUI", "the screen of its first step",
            "that is " + (first ? first->guideUI : ""));
        content.expect(comesToItsEnd(tables, guide), guide, "firstGuideId",
                       "steps of its own up to one whose enterFlag is last", "they lead to none");
    }
    constexpr std::array Tips{"guideButtonTips", "guideSkillTips", "colseButton", "isloadMonster"};
    for (const NewGuideRow& step : tables.TB_newGuide) {
        content.expect(isPlace(step.guideUI), step, "guideUI", "a screen or a scene",
                       "there is no " + step.guideUI);
        for (const GuideTip& tip : step.uiTips) {
            content.expect(std::ranges::count(Tips, tip.name) > 0, step, "uiTips",
                           "guideButtonTips, guideSkillTips, colseButton or isloadMonster",
                           "there is no " + tip.name);
        }
    }
}

}  // namespace game
