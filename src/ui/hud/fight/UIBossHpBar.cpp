/*
 * Follows the life of one boss through two events. A BossHurt blow picks the boss, BossSegments
 * turns his life into a segment number and a fill, and the front bar takes that fill at once while
 * the second bar catches up later. The shown boss's id, the segment number and the time of the
 * last blow carry over between blows. Died for that boss hides the panel.
 */
#include "src/ui/hud/fight/UIBossHpBar.h"

#include <utility>

#include "engine/base/Clock.h"
#include "src/base/NotifyMgr.h"
#include "src/tables/Tables.h"
#include "src/world/entity/Entity.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/resources/Figures.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr double TrailPercentPerSecond = 80;
constexpr double TrailDelay = 0.5;
constexpr int TrailMoveTag = 1;
constexpr int FlashTag = 2;

Color getBarColorWithIndex(int segment) {
    constexpr Color Last{126, 18, 13};
    constexpr Color InTurn[] = {{163, 85, 0}, {82, 132, 10}, {31, 82, 173}, {88, 77, 158}};
    // Segment 2 takes entry 1, 3 entry 2, 4 entry 3 and 5 entry 0; then the round repeats.
    return segment == 1 ? Last : InTurn[(segment + 3) % 4];
}

}  // namespace

UIBossHpBar::UIBossHpBar() : HudPanel("res/ui/UIBossHPBar.json") {
    Widget* holder = widget("hpBarPosReferIcon");
    const Point middle{holder->contentSize().width / 2, holder->contentSize().height / 2};
    const auto addBar = [&](const std::string& name, int z) {
        auto* bar = holder->add(make<ProgressPicture>("res/ui/UIBossHPBar/" + name + ".png",
                                                      ProgressPicture::Kind::FromRight),
                                z);
        bar->setName(name);
        bar->setPosition(middle);
        return bar;
    };
    // The layout's own picture of the next segment lies between the back and the others.
    addBar("HPBarBack", -1);
    tempHPBar = addBar("tempHPBar", 1);
    curHPBar = addBar("HPBar", 1);
    if (const auto effect = createArmature("26000015")) {
        grassBreakArmature = holder->add(effect, 1);
        grassBreakArmature->setPosition(middle);
    }
    setVisible(false);
}

void UIBossHpBar::onEnter() {
    the<NotifyMgr>().reg(fight::BossHurt, callback<&UIBossHpBar::onABossHurt>(this));
    the<NotifyMgr>().reg(fight::Died, callback<&UIBossHpBar::onRoleDie>(this));
}

void UIBossHpBar::onABossHurt(const NotifyEvent& event) {
    const std::string boss = event.data["bossEntityId"].text();
    const double hp = event.data["currentHp"].number();
    if (boss != curBossEntityId && !changeBoss(boss, hp)) return;
    // Each blow throws away the wait of the one before, so a resting trail sets off once 0.5
    // seconds pass without a blow.
    stopAllActions();
    runAction(act::sequence(act::wait(TrailDelay), act::call([this] { tempBarMoveToCurBar(); })));

    // With 1000 life in 4 segments, 600 left is ceil(600 / 250) = segment 3, filled to 100 / 250 =
    // 40 percent.
    const int number = mSegments.numberAt(hp);
    const float percent = mSegments.percentAt(hp);
    if (number > curHPBarIndex) return showSegment(number, percent, percent);
    // A segment is used up: the trail starts full in the new one, whatever it still had to lose in
    // the old.
    if (number < curHPBarIndex) {
        if (grassBreakArmature) grassBreakArmature->play("action");
        showSegment(number, percent, 100);
    }
    curHPBar->setPercent(percent);
    flashBar();
    if (tempHPBar->action(TrailMoveTag)) tempBarMoveToCurBar();
}

void UIBossHpBar::onRoleDie(const NotifyEvent& event) {
    if (event.data["entityId"].text() != curBossEntityId) return;
    // With the id empty, a trail that still waits does nothing.
    curBossEntityId.clear();
    setVisible(false);
}

bool UIBossHpBar::changeBoss(const std::string& entityId, double hp) {
    const Entity* boss = the<SceneMgr>().getEntity(entityId);
    // Checked before anything is changed, so a blow that finds no monster leaves the panel as it
    // was.
    if (boss == nullptr || boss->monsterData == nullptr) return false;
    const MonsterRow& row = *boss->monsterData;
    const ArmatureRow* figure = the<Tables>().TB_armature.find(row.armature);
    const bool hasHead = figure && !figure->headIcon.empty();
    widget<Picture>("bossIcon")->setPicture(hasHead ? "res/icon/role/" + figure->headIcon : "");
    widget<Text>("bossName")->setText(row.mosterName);
    curBossEntityId = entityId;
    mSegments = BossSegments(row.attributes["maxHp"], row.HPslotNumber);
    showSegment(mSegments.numberAt(hp), mSegments.percentAt(hp), mSegments.percentAt(hp));
    setVisible(true);
    return true;
}

void UIBossHpBar::showSegment(int number, float percent, float trailingPercent) {
    curHPBarIndex = number;
    curHPBar->setPercent(percent);
    tempHPBar->setPercent(trailingPercent);
    widget<Text>("hpNums")->setText(std::to_string(number));
    widget("hpBar_fake")->setVisible(number > 1);
}

void UIBossHpBar::flashBar() {
    constexpr double Blink = 0.02;
    constexpr double Rest = 0.15;
    const double now = the<Clock>().processClock();
    // Every blow moves the mark, so in a stream of blows less than 0.15 seconds apart the first
    // one alone flashes. Its three blinks take 3 * 0.04 = 0.12 seconds.
    const bool isSoonAfterAnother = now - std::exchange(mLastBlowAt, now) < Rest;
    const Color color = getBarColorWithIndex(curHPBarIndex);
    // A flash cut short may leave the bar white, so the colour is put back even when no new flash
    // follows.
    tempHPBar->stopAction(FlashTag);
    tempHPBar->setColor(color);
    if (isSoonAfterAnother) return;
    tempHPBar->runAction(
        act::repeat(3, act::sequence(act::tintTo(0, colors::White), act::wait(Blink),
                                     act::tintTo(0, color), act::wait(Blink))),
        FlashTag);
}

void UIBossHpBar::tempBarMoveToCurBar() {
    if (curBossEntityId.empty()) return;
    const float aim = curHPBar->percent();
    // From 90 to 50 percent takes 40 / 80 = 0.5 seconds. Worked out before a full bar is set to
    // 99, so that step does not change the time.
    const double seconds = std::abs(tempHPBar->percent() - aim) / TrailPercentPerSecond;
    if (tempHPBar->percent() == 100) tempHPBar->setPercent(99);
    tempHPBar->stopAction(TrailMoveTag);
    tempHPBar->runAction(act::progressTo(seconds, aim), TrailMoveTag);
}

}  // namespace game
