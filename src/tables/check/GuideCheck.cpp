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
        content.expect(first == nullptr || first->guideUI == guide.firstGuideUI,
                       "TB_newGuideCondition", guide.id, "its first step is not on firstGuideUI");
        content.expect(comesToItsEnd(tables, guide), "TB_newGuideCondition", guide.id,
                       "its own steps have to lead to a last one");
    }
    constexpr std::array Tips{"guideButtonTips", "guideSkillTips", "colseButton", "isloadMonster"};
    for (const NewGuideRow& step : tables.TB_newGuide) {
        for (const GuideTip& tip : step.uiTips) {
            content.expect(std::ranges::count(Tips, tip.name) > 0, "TB_newGuide", step.id,
                           "there is no tip " + tip.name);
        }
    }
}

}  // namespace game
