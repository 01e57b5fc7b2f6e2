/*
 * Lists the bosses that have a table row, shows one of them in detail and asks the server to enter
 * his scene. onEnter registers for the cache's change notice before it asks for the bosses, so
 * that the answer finds a listener. Each notice picks a boss through foremostBoss and passes him
 * to select, where taps on a boss arrive too. How the bosses stand is read from CacheWorldBoss
 * each time; the screen itself keeps only the selected number.
 */
#include "src/ui/worldBoss/UIWorldBoss.h"

#include "engine/widget/Widgets.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/challenges/CacheWorldBoss.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

constexpr int Bosses = CacheWorldBoss::Bosses;

/// Above 0 he can be joined, at 0 his day is over. One that was not told of is still to come.
int statusOfBoss(int boss) {
    const auto& told = the<CacheWorldBoss>().bossData;
    const auto found = told.find(boss);
    return found == told.end() ? -1 : found->second.status;
}

/// The last who can be joined, else the next to come.
int foremostBoss() {
    // For bosses 1 to 4 with the states 0, 1, -1, -1 this gives 2; with 0, 0, -1, -1 the second
    // loop gives 3; with all at 0 neither finds one and the result is 1.
    for (int boss = Bosses; boss >= 1; --boss) {
        if (statusOfBoss(boss) > 0) return boss;
    }
    for (int boss = 1; boss <= Bosses; ++boss) {
        if (statusOfBoss(boss) < 0) return boss;
    }
    return 1;
}

}  // namespace

void UIWorldBoss::onEnter() {
    UIBase::onEnter();
    whenTapped("back", [this] { close(); });
    whenTapped("join", [this] { join(); });
    for (int boss = 1; boss <= Bosses; ++boss) {
        const WorldbossRow* row = the<Tables>().TB_worldboss.find(boss);
        if (row == nullptr) continue;
        const std::string number = std::to_string(boss);
        setText(root, "bossName_" + number, row->bossName);
        setPicture(root, "headIcon_" + number, row->sicon);
        whenTapped("boss_" + number, [this, boss] { select(boss); });
    }
    the<GnetMgr>().reg(protocolno::COMMON_SCENE_ENTER_WORLDBOSS,
                       callback<&UIWorldBoss::recvServerBack>(this));
    the<NotifyMgr>().reg(CacheWorldBoss::CHANGED, callback<&UIWorldBoss::onBossesChanged>(this));
    the<CacheWorldBoss>().askForBosses();
}

void UIWorldBoss::onBossesChanged() {
    select(foremostBoss());
}

void UIWorldBoss::select(int boss) {
    const WorldbossRow* row = the<Tables>().TB_worldboss.find(boss);
    // If either check fails, the former selection and all that is shown of it stay as they were.
    if (row == nullptr || the<CacheWorldBoss>().bossData.empty()) return;
    mSelected = boss;
    for (int other = 1; other <= Bosses; ++other) {
        widget("over_" + std::to_string(other))->setVisible(statusOfBoss(other) == 0);
        widget("chose_" + std::to_string(other))->setVisible(other == boss);
    }
    setText(root, "bossName", row->bossName);
    setPicture(root, "bigIcon", row->bicon);
    setPicture(root, "imgTime", row->imgTime);
    const int status = statusOfBoss(boss);
    setText(root, "aboveHour", status > 0 ? "眼下能去，天天准点来" : "不见不散");
    offer(*widget("join"), status > 0);
    // The line is hidden while he can be joined, so its text only has to tell 0, over, from below
    // 0, still to come.
    setText(root, "whyNot", status == 0 ? "这一轮过了" : "还没轮到")->setVisible(status <= 0);
}

void UIWorldBoss::join() {
    send(protocolno::COMMON_SCENE_ENTER_WORLDBOSS,
         Value::table({{"id", the<Tables>().TB_worldboss.find(mSelected)->mapID}}),
         callback<&UIWorldBoss::recvServerBack>(this));
}

void UIWorldBoss::recvServerBack(const Value& answer) {
    printErrorCode(whole(answer["r"]));
}

}  // namespace game
