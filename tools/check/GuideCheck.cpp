/*
 * Walks the guide tables and reports what would leave a player stuck or wrongly taught.
 * checkGuides first takes each guide that can begin and lets followSteps go along its nextStepId
 * links, judging how the steps are joined and ended. It then looks at every step of TB_newGuide by
 * itself, whether or not a guide leads to it, for its place, its goal and its tips. The reports
 * all go through Content::expect, which gets the condition, the row, the field, what is right and
 * what is there instead.
 */
#include <algorithm>
#include <array>
#include <set>

#include "src/base/global.h"
#include "tools/check/Reach.h"
#include "tools/check/Subjects.h"

namespace game {
namespace {

/// Whether anything ends it. In a fight no tap does, but the tips do that fly to their buttons.
bool canEnd(const NewGuideRow& step) {
    // The fall of a barrier and the ultimate end their steps by themselves.
    constexpr std::array OwnEnd{2000001, 4000001, 4000002, 4000003, 5000001};
    // These ids are answered before the condition is read, so even a kind of never counts as an
    // end for them.
    if (std::ranges::count(OwnEnd, step.id) > 0) return true;
    const int kind = step.endGuideCondition.kind;
    // Each kind except tap is settled here: never gives false and the others true. Only a tap
    // depends on where the step is shown.
    if (kind != GuideEnd::KindIs::tap) return kind != GuideEnd::KindIs::never;
    // A guideUI whose number is not 0 is taken for a fight. checkGoal looks up its scene by the
    // same number.
    const bool isInFight = engine::Key(step.guideUI).whole() != 0;
    return !isInFight || std::ranges::count(step.uiTips, "guideButtonTips", &GuideTip::name) > 0;
}

/// Goes through the steps of a guide, which are all its own, up to one that finishes it.
void followSteps(Content& content, const NewGuideConditionRow& guide, const NewGuideRow& first) {
    const auto& steps = content.tables.TB_newGuide;
    // Holds the steps already passed. Each is put in before its successor is looked at, so a step
    // that names itself is noticed too.
    std::set<int> seen;
    const NewGuideRow* step = &first;
    // The step marked last is neither asked for its ending nor for its nextStepId, so a guide
    // whose first step is the last passes at once.
    while (step->enterFlag != NewGuideRow::EnterFlagIs::last) {
        seen.insert(step->id);
        const NewGuideRow* next = steps.find(step->nextStepId);
        if (next == nullptr) {
            return content.expect(false, *step, "enterFlag", "last, since no step follows",
                                  "it is " + std::to_string(step->enterFlag));
        }
        content.expect(canEnd(*step), *step, "endGuideCondition",
                       "what ends it, since another step follows", "nothing does");
        content.expect(next->conditionId == guide.id, *next, "conditionId",
                       std::to_string(guide.id) + ", whose step it is",
                       "it is " + std::to_string(next->conditionId));
        // Beyond this point the steps belong to another guide, and going on would report each of
        // them against this one.
        if (next->conditionId != guide.id) return;
        // Without this the loop would not end. With steps 10, 11 and 10 again, step 11 finds 10
        // among those seen, and the report falls on 11, whose link closes the circle.
        if (seen.contains(next->id)) {
            return content.expect(false, *step, "nextStepId", "steps that come to an end",
                                  "they go round for ever");
        }
        step = next;
    }
}

/// The keys on the banner of a step lead to the skill beside them, which is also the one that ends
/// the step.
void checkTaughtKeys(Content& content, const NewGuideRow& step, const CreateRoleRow& hero,
                     const GuideSkill& taught) {
    std::string keys;
    // Button 0 becomes A, 1 becomes B and 2 becomes C, so the buttons 0, 0, 1 give the keys AAB.
    for (const int button : taught.buttons) keys += static_cast<char>('A' + button);
    const auto& skills = content.tables.TB_skilldata;
    const std::string icon = "res/icon/skill/" + taught.icon;
    const SkilldataRow* blow = nullptr;
    // The same keys may lead to different skills before and after learning, so both are tried. If
    // both show the icon, the later one, with learning, is kept.
    for (const bool hasLearned : {false, true}) {
        const auto* reached = skills.find(blowOf(content.tables, hero, keys, hasLearned));
        if (reached != nullptr && reached->skillIcon == icon) blow = reached;
    }
    if (blow == nullptr) {
        // The keys lead elsewhere. The first skill with this icon and with keys of its own
        // supplies the right keys for the report; if there is none, the icon itself is at fault.
        for (const SkilldataRow& meant : skills) {
            if (meant.skillIcon != icon || meant.skillKey.empty()) continue;
            return content.expect(false, step, "uiTips",
                                  "the keys of " + taught.icon + ", " + meant.skillKey,
                                  "they are " + keys);
        }
        return content.expect(false, step, "uiTips", "the icon of a skill that has keys",
                              taught.icon + " is none");
    }
    const GuideEnd& end = step.endGuideCondition;
    const auto awaited = end.skill.find(std::to_string(hero.id));
    // A step that ends otherwise, or that awaits no skill of this hero, passes. Any part of the
    // taught blow may be the awaited one.
    content.expect(end.kind != GuideEnd::KindIs::skill || awaited == end.skill.end() ||
                       std::ranges::count(partsOf(content.tables, blow->skillId), awaited->second,
                                          &SkilldataRow::skillId) > 0,
                   step, "endGuideCondition", blow->skillId + ", the skill that it teaches",
                   awaited == end.skill.end() ? "" : "it is " + awaited->second);
}

// Runs for each profession, since each has its own skill, keys and icon in the same tip.
void checkTaughtSkills(Content& content, const NewGuideRow& step, const GuideTip& tip) {
    constexpr float ScreenWidth = 1136;
    if (tip.name != "guideSkillTips") return;
    for (const CreateRoleRow& hero : content.tables.TB_createRole) {
        const auto taught = tip.skills.find(std::to_string(hero.id));
        if (taught != tip.skills.end()) {
            checkTaughtKeys(content, step, hero, taught->second);
        } else {
            // A profession without a skill is accepted only if the operated frame is at least 1136
            // wide; 1135 is reported.
            content.expect(step.operateW >= ScreenWidth, step, "uiTips",
                           "a skill for each profession, to be shown in its frame",
                           "there is none for " + std::to_string(hero.id));
        }
    }
}

/// A tip ends its step only when all its buttons have flown to their places.
void checkFlyingButtons(Content& content, const NewGuideRow& step, const GuideTip& tip) {
    constexpr std::array Buttons{OPTIONTYPE::SKILL_A, OPTIONTYPE::SKILL_B, OPTIONTYPE::SKILL_C};
    if (tip.name != "guideButtonTips") return;
    for (const int code : tip.codes) {
        content.expect(std::ranges::count(Buttons, code) > 0, step, "uiTips",
                       "-3 for A, -2 for B or -4 for C", "it is " + std::to_string(code));
    }
}

// Only a step that ends at a position in a known scene is judged.
void checkGoal(Content& content, const NewGuideRow& step) {
    const GuideEnd& end = step.endGuideCondition;
    const auto* const scene = content.tables.ScenesGridAndDistributeData.find(
        static_cast<int>(engine::Key(step.guideUI).whole()));
    if (scene == nullptr || end.kind != GuideEnd::KindIs::position) return;
    const engine::Rect ground = Reach(*scene, content.tables).ground();
    // The goal must lie strictly before the edge. Ground that starts at 100 and is 2000 wide ends
    // at 2100, so a goal at 2099 passes and one at 2100 is reported.
    const float edge = ground.x + ground.width;
    content.expect(end.x < edge, step, "endGuideCondition",
                   "a place before " + engine::numberText(edge) + ", where the ground ends",
                   "it is " + engine::numberText(end.x));
}

}  // namespace

// The journey check asks this as well, so both leave out the same guides.
bool neverBegins(const NewGuideConditionRow& guide) {
    return guide.conditionType == NewGuideConditionRow::ConditionTypeIs::accept;
}

void checkGuides(Content& content) {
    const Tables& tables = content.tables;
    // A place is either the number of a scene or a screen's file, which may lie directly in res/ui
    // or in a folder of its own name.
    const auto isPlace = [&](const std::string& name) {
        return tables.TB_scene.has(engine::Key(name).whole()) ||
               content.files.exists("res/ui/" + name + ".json") ||
               content.files.exists("res/ui/" + name + "/" + name + ".json");
    };
    for (const NewGuideConditionRow& guide : tables.TB_newGuideCondition) {
        const NewGuideRow* first = tables.TB_newGuide.find(guide.firstGuideId);
        // A first step with an unknown place is not lost by this: the loop over all steps below
        // reports it.
        if (neverBegins(guide) || first == nullptr || !isPlace(first->guideUI)) continue;
        if (first->conditionId != guide.id) {
            content.expect(false, guide, "firstGuideId", "a step of its own",
                           "it belongs to guide " + std::to_string(first->conditionId));
            // followSteps compares only the steps after the first with the guide, so it must not
            // start from a foreign one.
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
        checkGoal(content, step);
        for (const GuideTip& tip : step.uiTips) {
            content.expect(std::ranges::count(Tips, tip.name) > 0, step, "uiTips",
                           "guideButtonTips, guideSkillTips, colseButton or isloadMonster",
                           "there is no " + tip.name);
            checkTaughtSkills(content, step, tip);
            checkFlyingButtons(content, step, tip);
        }
    }
}

}  // namespace game
