/*
 * Drives both countdowns with one timer, one pair of texts and `readyTime`. The one before the
 * fight measures against the process clock and, when over, starts the minds, enables the
 * controller and calls `mOnStart`. The one before the next boss simply lowers `readyTime` on each
 * tick. `end` returns everything to rest, and a running timer or a large `readyTime` keeps one
 * countdown from disturbing the other.
 */
#include "src/ui/hud/fight/WorldBossCountdown.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "src/base/NotifyMgr.h"
#include "src/state/challenges/CacheWorldBoss.h"
#include "src/state/copies/CacheClearanceDesc.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/hud/UIMainMgr.h"
#include "src/ui/hud/controls/UIController.h"
#include "src/world/ai/AiMgr.h"
#include "src/world/scene/CopyEnd.h"

namespace game {

using namespace engine;

namespace {

constexpr int SecondsToNextBoss = 5;

/// Also for whoever joins a fight under way: leaving and coming back is no way around the price of a
/// revival.
int secondsToStart() {
    constexpr int ShortestStart = 15;
    constexpr int AboutToBegin = 2;
    const bool isAboutToBegin =
        std::ranges::any_of(the<CacheWorldBoss>().bossData,
                            [](const auto& boss) { return boss.second.status == AboutToBegin; });
    const auto& desc = the<CacheClearanceDesc>().getClearanceDesc();
    // The described limit counts only while some boss is about to begin, and never below 15: 40
    // gives 40, 8 gives 15. In every other case it is 15.
    return isAboutToBegin && desc ? std::max(desc->limit_time, ShortestStart) : ShortestStart;
}

}  // namespace

WorldBossCountdown::WorldBossCountdown(Text& caption, Text& time, std::function<void()> onStart)
    : bigDesc(caption), bigTime(time), mOnStart(std::move(onStart)) {
    the<NotifyMgr>().reg(CopyEnd::BOSS_RETURNS, callback<&WorldBossCountdown::worldBossRef>(this));
    the<NotifyMgr>().reg(CacheWorldBoss::STARTED,
                         callback<&WorldBossCountdown::startCountdown>(this));
}

void WorldBossCountdown::worldBossHandler() {
    // Nothing to restart and no states known: the `STARTED` event will begin the countdown.
    if (!updateBigObj.isRunning() && the<CacheWorldBoss>().bossData.empty()) return;
    // Needed for a restart, as `startCountdown` does nothing while the timer runs.
    end();
    startCountdown();
}

void WorldBossCountdown::startCountdown() {
    // A repeated event neither restarts the countdown nor brings it back once the fight is on.
    if (updateBigObj.isRunning() || the<AiMgr>().isStarted()) return;
    readyTime = secondsToStart();
    bigTimeClock = the<Clock>().processClock();
    show("即将开始", clockText(readyTime));
    updateBigObj.start([this](double) { countToStart(); }, 1);
}

void WorldBossCountdown::countToStart() {
    // Ticks fall on whole seconds, where a hair's breadth would decide what is shown.
    constexpr double Hair = 0.05;
    // Of 15 seconds, a tick at 2.98 leaves 12.02 and would round up to 13; less the hair it shows
    // 12, as does a tick at 3.02.
    const double left = std::ceil(readyTime - (the<Clock>().processClock() - bigTimeClock) - Hair);
    // Zero is still shown. From 15, the tick at 15 seconds shows 00:00 and the one at 16 starts
    // the fight.
    if (left >= 0) return bigTime.setText(clockText(static_cast<int>(left)));
    end();
    // Must come before `mOnStart`: the fight premise asks whether the minds are started, and would
    // otherwise not show its condition.
    the<AiMgr>().start();
    if (auto* controller = the<UIMainMgr>().getUIController()) controller->setActivity(true);
    mOnStart();
}

void WorldBossCountdown::worldBossRef() {
    // During the countdown to the fight `readyTime` keeps its full value of at least 15, so the
    // notice is ignored then. Otherwise it is at most 5, and a new notice sets a running count
    // back to 5.
    if (readyTime > SecondsToNextBoss) return;
    readyTime = SecondsToNextBoss;
    show("即将刷新", "00:05");
    if (!updateBigObj.isRunning()) updateBigObj.start([this](double) { countToNextBoss(); }, 1);
}

void WorldBossCountdown::countToNextBoss() {
    // The number 0 stays for one tick before the texts vanish.
    if (readyTime == 0) return end();
    bigTime.setText(clockText(--readyTime));
}

void WorldBossCountdown::show(const std::string& caption, const std::string& time) {
    bigDesc.setText(caption);
    bigTime.setText(time);
    bigDesc.setVisible(true);
    bigTime.setVisible(true);
}

void WorldBossCountdown::end() {
    // Reopens the way for `worldBossRef`, which refuses while this is above 5.
    readyTime = 0;
    bigDesc.setVisible(false);
    bigTime.setVisible(false);
    updateBigObj.stop();
}

}  // namespace game
