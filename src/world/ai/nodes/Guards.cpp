/*
 * Assembles the trees by which a monster guards its post from conditions, walks and waits. A range
 * check leaves the enemy it finds in `tempTarget`, and a lock after it makes him the target. The
 * checks of the activation range and of the strip share that one slot, so the last one to hold
 * decides who is taken.
 */
#include "src/world/ai/nodes/Guards.h"

#include "engine/base/Errors.h"
#include "src/world/ai/library/Drawing.h"
#include "src/world/ai/nodes/BTDelay.h"
#include "src/world/ai/nodes/BTMoveToPoint.h"
#include "src/world/ai/nodes/Conditions.h"
#include "src/world/ai/nodes/Deeds.h"

namespace game {

using namespace bt;
using engine::make;
using engine::Point;

namespace {

constexpr double Millisecond = 0.001;

/// Stands and listens, and takes for its target who is still in the strip after that.
BTNode growSuspicious(Blackboard& board, const MonsterRow& row) {
    // The same check runs before and during the wait. With an `alertTime` of 1500 the strip must
    // stay occupied for 1.5 seconds, though not by the same enemy; the last one found is locked.
    // If it empties, the sequence fails.
    const auto isEnemyBehind = BTIsRangeHaveEnemy(board, getAlertRange(row));
    return sequence({
        ifDo(isEnemyBehind, BTChangeState(board, ROLESTATE_STAND)),
        onlyWhile(isEnemyBehind, make<BTDelay>(row.alertTime * Millisecond)),
        BTLockTempTarget(board),
    });
}

}  // namespace

engine::Rect getAlertRange(const MonsterRow& row) {
    const engine::Rect& range = row.activationArea;
    const auto width = static_cast<float>(row.alertArea);
    // For an activation range of x 100 and width 200 and an `alertArea` of 50, the centre is at
    // -25: the strip covers -50 to 0, and the range 0 to 200.
    return {range.x - range.width / 2 - width / 2, range.y, width, range.height};
}

BTNode BTGuard(Blackboard& board, const MonsterRow& row) {
    switch (row.alertType) {
        case MonsterRow::AlertTypeIs::sleep: return BTFunAndCheckTarget(board, row);
        case MonsterRow::AlertTypeIs::stand: return BTStandAndCheckTarget(board, row);
        case MonsterRow::AlertTypeIs::patrol: return BTPatrolAndCheckTarget(board, row);
        default: throw engine::Error("未知的alertType");
    }
}

// A look around never finds the present target. So the sleeper and the patrol, which wait for
// somebody to come, also end when a blow has given them a target meanwhile.

BTNode BTFunAndCheckTarget(Blackboard& board, const MonsterRow& row) {
    const Point post = board.model.position();
    const auto isAtPost = when([&board, post] { return board.model.position() == post; });
    const auto isEnemyNear = BTIsRangeHaveEnemy(board, row.activationArea);
    const auto hasTarget = BTIsHaveTarget(board);
    // Away from its post, the monster lets a running skill end and then walks back. If it locks an
    // enemy on the way, `holds(!hasTarget)` ends the sequence before any sleep. A sleeper that a
    // blow has given a target skips the lock, since `tempTarget` may then be empty.
    return sequence({
        selector({
            holds(isAtPost),
            sequence({
                waitWhile(BTIsInState(board, ROLESTATE_SKILL)),
                selector({
                    onlyWhile(!isEnemyNear, make<BTMoveToPoint>(board, post)),
                    BTLockTempTarget(board),
                }),
            }),
        }),
        holds(!hasTarget),
        BTChangeState(board, ROLESTATE_FUN),
        waitWhile(!hasTarget && !isEnemyNear),
        selector({holds(hasTarget), BTLockTempTarget(board)}),
        BTChangeState(board, ROLESTATE_WAKEUP),
        waitWhile(BTIsInState(board, ROLESTATE_WAKEUP)),
    });
}

BTNode BTStandAndCheckTarget(Blackboard& board, const MonsterRow& row) {
    const auto isEnemyNear = BTIsRangeHaveEnemy(board, row.activationArea);
    // A running skill holds the first branch until it ends, so the walk back does not cut it
    // short.
    return sequence({
        selector({
            onlyWhile(BTIsInState(board, ROLESTATE_SKILL), waitForEver()),
            onlyWhile(!isEnemyNear, make<BTMoveToPoint>(board, board.model.position())),
            BTLockTempTarget(board),
        }),
        BTChangeState(board, ROLESTATE_STAND),
        holds(BTIsHaveTarget(board)),
        selector({
            ifDo(isEnemyNear, BTLockTempTarget(board)),
            growSuspicious(board, row),
        }),
    });
}

BTNode BTPatrolAndCheckTarget(Blackboard& board, const MonsterRow& row) {
    const Point post = board.model.position();
    const Point turn = post + Point{static_cast<float>(row.patrolArea), 0};
    const double pause = row.patrolInterval * Millisecond;
    const auto isEnemyNear = BTIsRangeHaveEnemy(board, row.activationArea);
    const auto isEnemyBehind = BTIsRangeHaveEnemy(board, getAlertRange(row));
    const BTNode round = sequence({
        make<BTMoveToPoint>(board, post),
        make<BTDelay>(pause),
        make<BTMoveToPoint>(board, turn),
        make<BTDelay>(pause),
    });
    // When the patrol breaks off, the strip is asked first. Somebody who steps from it into the
    // activation range fails that branch, and the last one locks him without a further wait.
    return selector({
        onlyWhile(!BTIsHaveTarget(board) && !isEnemyNear && !isEnemyBehind, loop(round)),
        growSuspicious(board, row),
        ifDo(isEnemyNear, BTLockTempTarget(board)),
    });
}

}  // namespace game
