/*
 * Shows gains above a screen and lets them shrink away towards a goal, as one copied widget or as
 * a row of reward cells. Both ways end in the same closing action, which also removes the node.
 */
#include "src/ui/common/motion/Flight.h"

#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "src/base/NodeHelpers.h"
#include "src/ui/common/lines/Rewards.h"
#include "src/ui/common/motion/Flourish.h"

namespace game {

using namespace engine;

namespace {

constexpr float RestingScale = 0.8f;

ActionPtr vanishTo(Point goal) {
    constexpr double Seconds = 0.2;
    return act::sequence(
        act::together(act::moveTo(Seconds, goal), getCasecadeFadeOutAction(Seconds),
                      act::scaleTo(Seconds, 0.1f)),
        act::removeSelf());
}

}  // namespace

void flyToBag(Node& screen, std::shared_ptr<Widget> copy, const Node& original) {
    constexpr double Rest = 0.7;
    constexpr Point Bag{150, 40};
    copy->setName("gotItem");
    copy->setVisible(true);
    // The two nodes may have different parents, so the place goes through world coordinates.
    copy->setPosition(screen.toNode(original.parent()->toWorld(original.position())));
    copy->setScale(RestingScale);
    screen.add(std::move(copy), CelebrationZ)
        ->runAction(act::sequence(act::wait(Rest), vanishTo(Bag)));
}

void flyRewards(Node& scene, const std::vector<RewardPair>& rewards,
                const std::function<Point(const Node&)>& goalOf) {
    constexpr Size Screen = Director::DesignSize;
    constexpr float Pitch = 96;
    constexpr double SecondsApart = 0.2;
    // Centres the row: three rewards span 2 * 96 = 192, so the first stands 96 left of the middle.
    Point place{(Screen.width - Pitch * static_cast<float>(std::ssize(rewards) - 1)) / 2,
                Screen.height * 2 / 3};
    double rest = 0.5;
    // The goal is asked for when the wait ends, not now; the function is copied because it
    // outlives this call.
    const auto fly = [goalOf](Node& cell) { cell.runAction(vanishTo(goalOf(cell))); };
    for (const RewardPair& reward : rewards) {
        Widget* const cell = scene.add(rewardCell(reward), CelebrationZ);
        cell->setName("flyingCell");
        cell->setTouchEnabled(false);
        cell->setScale(RestingScale);
        cell->setPosition(place);
        place.x += Pitch;
        // Raised before use: the cells wait 0.7, 0.9 and 1.1 seconds, each leaving as the 0.2
        // second flight before it ends.
        rest += SecondsApart;
        cell->runAction(act::sequence(act::wait(rest), act::callWithNode(fly)));
    }
}

}  // namespace game
