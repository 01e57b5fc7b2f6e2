/*
 * Builds nodes that act on the role or its blackboard, and two wrappers that do something before
 * each tick of a child. A target travels through `tempTarget`: a condition or a hit fills it, and
 * the lock moves it to `target`, which the facing wrapper reads.
 */
#include "src/world/ai/nodes/Deeds.h"

#include "engine/base/Errors.h"
#include "src/base/NotifyMgr.h"
#include "src/world/ai/library/Drawing.h"
#include "src/world/ai/nodes/Conditions.h"
#include "src/world/entity/FightEvents.h"

namespace game {

using engine::make;
using engine::the;

namespace {

/// Does something first at every tick of its child.
class BTPreceded : public BTNodeDecorator {
public:
    BTPreceded(std::function<void()> first, BTNode child)
        : BTNodeDecorator(std::move(child)), mFirst(std::move(first)) {}

protected:
    BTree run() override {
        mFirst();
        return BTNodeDecorator::run();
    }

private:
    std::function<void()> mFirst;
};

void faceTarget(Blackboard& board) {
    Role& role = board.model;
    if (const Entity* target = board.target.get()) {
        role.fixDirection(role.x() < target->x() ? ELEMENTDIRE::RIGHT : ELEMENTDIRE::LEFT);
    } else {
        role.unfixDirection();
    }
}

}  // namespace

BTNode BTChangeState(Blackboard& board, std::string state) {
    return make<BTNodeCallFunc>([&role = board.model, state = std::move(state)] {
        // The state is not entered anew, but the tables still decide the result: the node fails if
        // they do not let the state be forced upon itself.
        if (role.state == state) return the<StateMgr>().isForceStateValid(state, state);
        return role.stateEventInstance.turnTo(state, true);
    });
}

BTNode BTLockTempTarget(Blackboard& board) {
    return bt::deed([&board] {
        engine::check(static_cast<bool>(board.tempTarget), "there is nobody to take for a target");
        // Taking it empties `tempTarget`, so a second lock needs a new find.
        board.target = std::exchange(board.tempTarget, {});
        const Role& role = board.model;
        // The target is set by now; for anyone but a boss only the news is left out.
        if (role.monsterData == nullptr || role.monsterData->mosterType != MONSTERTYPE_BOSS) return;
        the<NotifyMgr>().push(fight::BossHurt,
                              engine::Value::table({{"bossEntityId", role.entityId},
                                                    {"currentHp", role.attribute[Attr::hp]}}));
    });
}

BTNode BTPlayMovement(Blackboard& board, std::string movement) {
    return bt::deed([&role = board.model, movement = std::move(movement)] {
        // Asking first keeps a repeated tick from starting the movement over.
        if (role.getCurrentMovementID() != movement && role.isExistAction(movement)) {
            role.armature()->play(movement);
        }
    });
}

BTNode BTFaceToTarget(Blackboard& board, BTNode child) {
    return make<BTPreceded>([&board] { faceTarget(board); }, std::move(child));
}

BTNode getBehitChangeTargetTree(Blackboard& board) {
    return bt::ifDo(BTIsRightNowBeHit(board), BTLockTempTarget(board));
}

BTNode BTBehitChangeTarget(Blackboard& board, BTNode child) {
    // The result of the check is dropped, so the child runs whether or not there was a hit.
    return make<BTPreceded>([check = getBehitChangeTargetTree(board)] { check->doAction(); },
                            std::move(child));
}

}  // namespace game
