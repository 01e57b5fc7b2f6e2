#include "src/ui/hud/town/UITaskAni.h"

#include "engine/scene/Actions.h"
#include "src/state/bag/DTBag.h"
#include "src/state/quests/CacheTask.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/lines/Rewards.h"
#include "src/ui/common/motion/Flourish.h"
#include "src/world/role/Player.h"
#include "src/world/scene/GameScene.h"
#include "src/world/scene/SceneMgr.h"

namespace game::UITaskAni {

using namespace engine;

namespace {

constexpr int AboveScreens = 1000;
constexpr Size Window = Director::DesignSize;

/// To where he stands now; without a hero the cell fades in its place.
void flyToHero(Node& cell) {
    constexpr double Seconds = 0.2;
    const Player* hero = the<SceneMgr>().getCurrentPlayer();
    const Point target = hero ? hero->toWorld({0, 0}) : cell.position();
    cell.runAction(act::sequence(act::together(act::moveTo(Seconds, target), act::fadeOut(Seconds),
                                               act::scaleTo(Seconds, 0.1f)),
                                 act::removeSelf()));
}

}  // namespace

void playEffectTaskCompleted(int questId) {
    // Read now: by the end of the burst the next quest has taken this one's place, stars and all.
    const auto rewards = the<CacheTask>().getTaskRewardTb(questId);
    Flourish{.figure = "26000028",
             .movement = "action",
             .place = {Window.width / 2, Window.height - 195},
             .z = AboveScreens,
             .atEnd = [rewards] { playEffectObtainTaskItem(rewards); }}
        .playOn(*the<SceneMgr>().getScene());
}

void playEffectObtainTaskItem(const std::vector<RewardPair>& rewards) {
    constexpr float Pitch = 96;
    float x = Window.width / 2 - Pitch / 2 * (static_cast<float>(rewards.size()) - 1);
    double wait = 0.5;
    for (const RewardPair& reward : rewards) {
        Widget* cell = the<SceneMgr>().getScene()->add(rewardCell(reward), AboveScreens);
        cell->setTouchEnabled(false);
        cell->setCascading(true);
        cell->setScale(0.8f);
        cell->setPosition({x, Window.height * 2 / 3});
        x += Pitch;
        wait += 0.2;
        cell->runAction(act::sequence(act::wait(wait), act::callWithNode(flyToHero)));
    }
}

std::string getIcon(const RewardPair& reward) {
    if (reward.kind.empty()) return the<DTBag>().getIcon(reward.itemId);
    const auto currency = currencyOfRewardKey(reward.kind);
    return currency ? iconOf(*currency) : "";
}

}  // namespace game::UITaskAni
