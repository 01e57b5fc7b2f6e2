#include <algorithm>
#include <array>
#include <set>

#include "src/tables/check/Subjects.h"

namespace game {
namespace {

/// Whether its steps are all its own, and lead to one that finishes it.
bool comesToItsEnd(const Tables& tables, const NewGuideConditionRow& guide) {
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
    for (const NewGuideConditionRow& guide : tables.TB_newGuideCondition) {
        const NewGuideRow* first = tables.TB_newGuide.find(guide.firstGuideId);
        content.expect(first == nullptr || first->guideUI == guide.firstGuideUI, guide,
                       "firstGuideUI", "the screen of its first step",
                       "that is " + (first ? first->guideUI : ""));
        content.expect(comesToItsEnd(tables, guide), guide, "firstGuideId",
                       "steps of its own up to one whose enterFlag is last", "they lead to none");
    }
    constexpr std::array Tips{"guideButtonTips", "guideSkillTips", "colseButton", "isloadMonster"};
    for (const NewGuideRow& step : tables.TB_newGuide) {
        for (const GuideTip& tip : step.uiTips) {
            content.expect(std::ranges::count(Tips, tip.name) > 0, step, "uiTips",
                           "guideButtonTips, guideSkillTips, colseButton or isloadMonster",
                           "there is no " + tip.name);
        }
    }
}

}  // namespace game
