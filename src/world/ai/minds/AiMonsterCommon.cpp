/*
 * Composes the usual monster's tree from sub-trees that take their chances from the row when the
 * tree is built. Control passes through the nodes for death calls and hits into life, which guards
 * without a target and fights with one. The virtual sub-trees let a derived kind change how it
 * flees or closes in and keep the rest.
 */
#include "src/world/ai/minds/AiMonsterCommon.h"

#include "src/world/ai/library/Drawing.h"
#include "src/world/ai/nodes/BTDelay.h"
#include "src/world/ai/nodes/Conditions.h"
#include "src/world/ai/nodes/Deeds.h"
#include "src/world/ai/nodes/Guards.h"
#include "src/world/ai/nodes/Minions.h"

namespace game {

using namespace bt;

BTNode AiMonsterCommon::createAiTree() {
    // Once canCast holds, onlyWhile gives up the walk and the selector falls through to the
    // release.
    const BTNode fight = selector({
        onlyWhile(!canCast(), getWalkTree()),
        getSkillReleaseTree(),
    });
    const BTNode life = selector({
        ifDo(!BTIsHaveTarget(blackboard), BTGuard(blackboard, row())),
        onlyWhile(BTIsHaveTarget(blackboard), fight),
    });
    return sequence({
        BTRegisterDieCallMonsters(blackboard, row()),
        BTBehitChangeTarget(blackboard, row().facePlayer ? BTFaceToTarget(blackboard, life) : life),
    });
}

BTNode AiMonsterCommon::getWalkTree() {
    const double stay = row().wanderStayChance;
    // The escape gets what these two leave: 0.3 for staying and 0.5 for closing in make it 0.2.
    // Together they must not exceed 1, or its weight turns negative.
    const double close = row().closePlayerChance;
    return sequence({
        getRamdonChangeTargetTree(),
        byChance({
            {stay, getDazeTreeByBehaviorAction(row().wanderStayAction, row().wanderStayTime)},
            {1 - stay - close, getEscapeTree()},
            {close, getCloseToTargetTree()},
        }),
    });
}

BTNode AiMonsterCommon::getCloseToTargetTree() {
    return selector({
        ifDo(!isAnyReady(AiSkillType::attack), getEscapeTree()),
        walkInto(areas().getCloseForAttackRects()),
    });
}

BTNode AiMonsterCommon::getEscapeTree() {
    std::vector<double> chances = row().fleeChance;
    // A row with fewer than three chances is filled up with 0, and a longer one is cut, so the
    // three indices below exist.
    chances.resize(3);
    return byChance({
        {chances[0], walkInto(areas().getstrollRects())},
        {chances[1], escapeUpOrDown()},
        {chances[2], escapeSideways()},
    });
}

BTNode AiMonsterCommon::getSkillReleaseTree() {
    const double stay = row().stayChanceAfterAttack;
    // Whatever its name says, this is the chance that it goes straight on.
    const double goOn = row().fleeChanceAfterAttack;
    // A stay of 0.3 and a goOn of 0.5 leave 0.2 for the escape. The 0.5 has no entry here, so
    // nothing follows the cast in that case.
    const BTNode afterwards = byChance({
        {stay, getDazeTreeByBehaviorAction(row().attackStayAction, row().hitStayTime)},
        {1 - stay - goOn, getEscapeTree()},
    });
    return byChance({
        {row().attackChance, sequence({cast(), afterwards})},
        {1 - row().attackChance, getEscapeTree()},
    });
}

BTNode AiMonsterCommon::getDazeTreeByBehaviorAction(const std::string& action,
                                                    const Range& seconds) {
    // The inner alwaysSucceed lets the pause run even when the role refuses the state or the
    // movement.
    return alwaysSucceed(sequence({
        alwaysSucceed(sequence({
            BTChangeState(blackboard, ROLESTATE_STAND),
            BTPlayMovement(blackboard, action.empty() ? ROLEACTION_STAND : action),
        })),
        engine::make<BTDelay>(seconds),
    }));
}

}  // namespace game
