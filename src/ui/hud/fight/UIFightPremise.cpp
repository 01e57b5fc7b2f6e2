/*
 * Fills the panel with the scene's goal, kill count and time limit. News of the clearance
 * description, entering the scene and the end of the boss countdown all lead to
 * `updateFightPremiseData`, which looks up the scene's row and notes the limit and when it began
 * to run. Before the minds are started, a world boss's scene gets the countdown instead; its
 * callback comes back here to show the condition. Kills are counted only once `sceneData` is set.
 */
#include "src/ui/hud/fight/UIFightPremise.h"

#include <utility>

#include "engine/base/Clock.h"
#include "src/base/NotifyMgr.h"
#include "src/state/challenges/CacheWorldBoss.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/tables/Tables.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/world/ai/AiMgr.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr Point ArenaTimePlace{568, 536};

// Types 3 and 6 to 8 have an icon and a text, type 10 has the text alone.
bool showsIcon(const SceneEnd& end) {
    return end.over_type == 3 || (end.over_type >= 6 && end.over_type <= 8);
}

bool showsText(const SceneEnd& end) {
    return showsIcon(end) || end.over_type == 10;
}

}  // namespace

UIFightPremise::UIFightPremise()
    : HudPanel("res/ui/UIFightPremise.json"), mLimit(*widget<Text>("typeTime")) {
    // The callback runs after the minds have started, so this second pass gets beyond the world
    // boss branch and reaches `showCondition`.
    mWorldBoss.emplace(*widget<Text>("bigDesc"), *widget<Text>("bigTime"),
                       [this] { updateFightPremiseData(); });
    the<NotifyMgr>().reg(CacheClearanceDesc::TOLD,
                         callback<&UIFightPremise::onClearanceTold>(this));
}

void UIFightPremise::onEnter() {
    // They may have been told before the scene was there.
    if (sceneData == nullptr && the<CacheClearanceDesc>().getClearanceDesc())
        updateFightPremiseData();
    // A world boss is fought even if they never are.
    if (isSceneOfType(SCENE_TYPE_WORLDBOSS)) the<CacheWorldBoss>().askForBosses();
}

void UIFightPremise::onExit() {
    // The countdown writes to two of this panel's texts by reference, so it goes first. An update
    // that comes later finds it empty and returns.
    mWorldBoss.reset();
    HudPanel::onExit();
}

void UIFightPremise::updateFightPremiseData(std::optional<int> seconds) {
    const SceneRow* row = the<Tables>().TB_scene.find(the<SceneMgr>().getSceneId());
    if (row == nullptr || !mWorldBoss) return;
    // True for the first update only: later ones renew the limit but do not set the countdown
    // going again.
    const bool isFirst = std::exchange(sceneData, row) == nullptr;
    const auto& desc = the<CacheClearanceDesc>().getClearanceDesc();
    totalTime = seconds.value_or(desc ? timeLimitOf(*desc) : 0);
    // Seconds passed in count from now, as does a missing description; those of the description
    // count from the moment it was told.
    mToldAt = seconds || !desc ? the<Clock>().processClock() : desc->toldAt;
    if (row->scene_type == SCENE_TYPE_WORLDBOSS && !the<AiMgr>().isStarted()) {
        if (isFirst) mWorldBoss->worldBossHandler();
        return;
    }
    if (row->scene_type == SCENE_TYPE_ARENA) widget("typeTime")->setPosition(ArenaTimePlace);
    showCondition();
}

int UIFightPremise::timeLimitOf(const CacheClearanceDesc::Desc& desc) {
    if (desc.guild_timestamp <= 0) return desc.limit_time;
    // Marks lie at 600 and 720 seconds of each half hour, then at 600 of the next, which is 1800 +
    // 600 = 2400. With 300 passed, 300 remain; with 650, 70; with 1000, 1400.
    const int passed = static_cast<int>(desc.guild_timestamp % 1800);
    return (passed < 600 ? 600 : passed < 720 ? 720 : 2400) - passed;
}

void UIFightPremise::updateMonsterDieCount() {
    // Stops at the goal, so the fraction cannot exceed it. With a `kill_count` of 0 nothing is
    // counted.
    if (sceneData == nullptr || skillMonsterCount >= sceneData->ectype_over.kill_count) return;
    ++skillMonsterCount;
    showGoal();
}

void UIFightPremise::showCondition() {
    if (sceneData == nullptr) return;
    const SceneEnd& end = sceneData->ectype_over;
    Picture* icon = widget<Picture>("typeIcon");
    icon->setVisible(showsIcon(end));
    if (!end.iconPath.empty()) icon->setPicture(end.iconPath);
    widget("typeDesc")->setVisible(showsText(end));
    showGoal();
    // At a world boss the time has run since before the countdown.
    mLimit.start(totalTime - static_cast<int>(the<Clock>().processClock() - mToldAt));
}

// Reads `sceneData` unchecked; both callers have made sure of it.
void UIFightPremise::showGoal() {
    const SceneEnd& end = sceneData->ectype_over;
    widget<Text>("typeDesc")
        ->setText(end.kill_count > 0 ? fractionText(skillMonsterCount, end.kill_count)
                                     : end.content);
}

}  // namespace game
