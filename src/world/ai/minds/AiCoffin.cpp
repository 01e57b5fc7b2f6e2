/*
 * Builds a tree that looks for a target first and, once there is one, calls minions in a loop. The
 * loop's condition reads a counter that each call raises.
 */
#include "src/world/ai/minds/AiCoffin.h"

#include "engine/base/Errors.h"
#include "src/world/ai/library/Drawing.h"
#include "src/world/ai/nodes/BTAttack.h"
#include "src/world/ai/nodes/BTDelay.h"
#include "src/world/ai/nodes/Conditions.h"
#include "src/world/ai/nodes/Guards.h"
#include "src/world/ai/nodes/Minions.h"
#include "src/world/role/Monster.h"

namespace game {

using namespace bt;
using engine::make;

namespace {

constexpr double MinionHp = 400;

}  // namespace

AiCoffin::AiCoffin(Role& monster) : AiMonster(monster) {
    monster.beHitFaceType = BEHIT_FACETYPE::NONE;
}

BTNode AiCoffin::createAiTree() {
    // Both are dereferenced below without a further test.
    engine::check(row().alwaysCallMoster && !skills().empty(),
                  "a coffin needs minions and a skill");
    const CallAlways& call = *row().alwaysCallMoster;
    // With a limit of 3, the counts 0 to 3 pass, which makes four calls. The lambdas keep a
    // reference into the row, so it must outlive the tree.
    const auto hasMore = when([this, &call] { return mCreatedMonsterNum <= call.limit; });
    const BTNode callOne = sequence({
        deed([this, &call] { spawn(call); }),
        make<BTAttack>(blackboard, *skills().front()),
        make<BTDelay>(call.interval),
    });
    // The search counts as a success however it ends, so the selector reaches the loop only when a
    // target is there already.
    return sequence({
        BTRegisterDieRemoveAllBelongEntitys(blackboard),
        selector({
            ifDo(!BTIsHaveTarget(blackboard), BTFunAndCheckTarget(blackboard, row())),
            loopWhile(hasMore, callOne),
        }),
    });
}

void AiCoffin::spawn(const CallAlways& call) {
    Role& role = blackboard.model;
    if (Monster* minion = callMinion(role, call.monster, role.position(), MinionHp, call.life)) {
        minion->motherEntityId = role.entityId;
    }
    // Counts a call that brought no minion too, so the loop still comes to its end.
    ++mCreatedMonsterNum;
}

}  // namespace game
