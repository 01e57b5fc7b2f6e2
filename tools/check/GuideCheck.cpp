#include <algorithm>
#include <array>
#include <set>

#include "tools/check/Subjects.h"

namespace game {
namespace {

/// Goes through the steps of a guide, which are all its own, up to one that finishes it.
void followSteps(Content& content, const NewGuideConditionRow& guide, const NewGuideRow& first) {
    const auto& steps = content.tables.TB_newGuide;
    std::set<int> seen;
    const NewGuideRow* step = &first;
    while (step->enterFlag != NewGuideRow::EnterFlagIs::last) {
        seen.insert(step->id);
        const NewGuideRow* next = steps.find(step->nextStepId);
        if (next == nullptr) {
            return content.expect(false, *step, "enterFlag", "last, since no step follows",
                                  "it is " + std::to_string(step->enterFlag));
        }
        content.expect(next->conditionId == guide.id, *next, "conditionId",
                       std::to_string(guide.id) + ", whose step it is",
                       "it is " + std::to_string(next->conditionId));
        if (next->conditionId != guide.id) return;
        if (seen.contains(next->id)) {
            return content.expect(false, *step, "nextStepId", "steps that come to an end",
                                  "they go round for ever");
        }
        step = next;
    }
}

}  // namespace

bool neverBegins(const NewGuideConditionRow& guide) {
    return guide.conditionType == NewGuideConditionRow::ConditionTypeIs::accept;
}

void checkGuides(Content& content) {
    const Tables& tables = content.tables;
    const auto isPlace = [&](const std::string& name) {
        return tables.TB_scene.has(engine::Key(name).whole()) ||
               content.files.exists("res/ui/" + name + ".json") ||
               content.files.exists("res/ui/" + name + "/" + name + ".json");
    };
    for (const NewGuideConditionRow& guide : tables.TB_newGuideCondition) {
        const NewGuideRow* first = tables.TB_newGuide.find(guide.firstGuideId);
        if (neverBegins(guide) || first == nullptr || !isPlace(first->guideUI)) continue;
        if (first->conditionId != guide.id) {
            content.expect(false, guide, "firstGuideId", "a step of its own",
                           "it belongs to guide " + std::to_string(first->conditionId));
            continue;
        }
        content.expect(first->guideUI == guide.firstGuideUI, guide, "firstGuideUI",
                       first->guideUI + ", where its first step is", "it is " + guide.firstGuideUI);
        followSteps(content, guide, *first);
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
