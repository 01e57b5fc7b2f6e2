/*
 * Plays a quest's celebration in two steps, a burst in the running scene and, at its end, the
 * flight of the rewards to the hero. No state is kept here: whether something plays is read from
 * the scene's own children.
 */
#include "src/ui/hud/town/UITaskAni.h"

#include <algorithm>

#include "engine/scene/Actions.h"
#include "src/state/bag/DTBag.h"
#include "src/state/quests/CacheTask.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/motion/Flight.h"
#include "src/ui/common/motion/Flourish.h"
#include "src/world/role/Player.h"
#include "src/world/scene/GameScene.h"
#include "src/world/scene/SceneMgr.h"

namespace game::UITaskAni {

using namespace engine;

namespace {

constexpr Size Window = Director::DesignSize;

/// Without a hero the cell fades in its place.
Point placeOfHero(const Node& cell) {
    const Player* hero = the<SceneMgr>().getCurrentPlayer();
    return hero ? hero->toWorld({0, 0}) : cell.position();
}

}  // namespace

void playEffectTaskCompleted(int questId) {
    // Read now: by the end of the burst the next quest has taken this one's place, stars and all.
    const auto rewards = the<CacheTask>().getTaskRewardTb(questId);
    ring();
    Flourish{.figure = "26000028",
             .movement = "action",
             .place = {Window.width / 2, Window.height - 195},
             .atEnd = [rewards] { playEffectObtainTaskItem(rewards); }}
        .playOn(*the<SceneMgr>().getScene());
}

void playEffectObtainTaskItem(const std::vector<RewardPair>& rewards) {
    // The place is handed over as a function, so that it can be asked for each cell, whose own
    // position it needs when there is no hero.
    flyRewards(*the<SceneMgr>().getScene(), rewards, placeOfHero);
}

bool isAnyPlaying() {
    // Goes by the layer alone: any visible direct child of the scene at `CelebrationZ` counts,
    // while one nested deeper does not.
    return std::ranges::any_of(the<SceneMgr>().getScene()->children(), [](const auto& node) {
        return node->zOrder() == CelebrationZ && node->isVisible();
    });
}

std::string getIcon(const RewardPair& reward) {
    // An empty kind marks an item, which is named by its id. Otherwise the kind is the key of a
    // currency, and `itemId` is not looked at.
    if (reward.kind.empty()) return the<DTBag>().getIcon(reward.itemId);
    const auto currency = currencyOfRewardKey(reward.kind);
    return currency ? iconOf(*currency) : "";
}

}  // namespace game::UITaskAni
