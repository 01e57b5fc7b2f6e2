/*
 * Builds the questions of the trees as closures that read the blackboard afresh at each check, so
 * it must outlive them. Questions about the target go through one wrapper that answers no when
 * there is none. One helper turns ranges into world rectangles, with signs that mirror them to a
 * side. Only the search for enemies writes to the blackboard: it leaves its find in `tempTarget`
 * for a later node to take.
 */
#include "src/world/ai/nodes/Conditions.h"

#include <algorithm>

#include "src/world/ai/library/Drawing.h"
#include "src/world/ai/nodes/Chance.h"
#include "src/world/ground/Ground.h"

namespace game {

using bt::when;
using engine::Point;
using engine::Rect;

namespace {

float aheadOf(const Entity& role) {
    return role.direction() == ELEMENTDIRE::LEFT ? -1 : 1;
}

// The signs mirror the centre and leave the size alone. A role at (100, 50) that looks left, with
// a range of x 80, y 0, width 60 and height 40, gets x from -10 to 50 and y from 30 to 70.
Rect placedRange(const Entity& role, const Rect& range, float xSign, float ySign) {
    return {role.x() + range.x * xSign - range.width / 2,
            role.y() + range.y * ySign - range.height / 2, range.width, range.height};
}

bool isLivingFighter(const Entity& entity) {
    return (entity.entityType == ENTITYTYPE::PLAYER || entity.entityType == ENTITYTYPE::MONSTER) &&
           !entity.isDead() && entity.attribute[Attr::hp] > 0;
}

/// Of whoever stands nearer to the edge of the picture, too little is seen.
constexpr float SeenMargin = 30;

// Looks at x alone: in a view from 0 to 1000, somebody at 31 is in the picture and somebody at 30
// is not.
bool isInPicture(const Entity& entity) {
    const Rect view = entity.stage().view();
    return entity.x() > view.x + SeenMargin && entity.x() < view.x + view.width - SeenMargin;
}

/// Does not hold without a target, who may die while a skill that cannot be stopped goes on.
template <class Test>
BTNodeCondition aboutTarget(const Blackboard& board, Test test) {
    return when([&board, test] {
        const Entity* target = board.target.get();
        return target != nullptr && test(board.model, *target);
    });
}

}  // namespace

bool isInReachOf(const Entity& role, const Rect& range, const Entity& other) {
    return placedRange(role, range, role.x() < other.x() ? 1 : -1, role.y() > other.y() ? -1 : 1)
        .contains(other.position());
}

bool isUnseenBy(const Entity& victim, const Entity& striker) {
    return isInPicture(victim) && !isInPicture(striker);
}

BTNodeCondition BTIsHaveTarget(const Blackboard& board) {
    return when([&board] { return board.target.get() != nullptr; });
}

BTNodeCondition BTIsInState(const Blackboard& board, std::string state) {
    return when([&board, state = std::move(state)] { return board.model.state == state; });
}

BTNodeCondition BTIsSkillHaveCD(const Blackboard& board, std::string skillId) {
    return when(
        [&board, id = std::move(skillId)] { return !board.model.skillCDInstance.isCD(id); });
}

BTNodeCondition BTIsRangeHaveEnemy(Blackboard& board, const Rect& range,
                                   std::function<bool(const Entity&)> isMeant) {
    return when([&board, range, isMeant = std::move(isMeant)] {
        // A range without width or height switches the question off.
        if (range.width <= 0 || range.height <= 0) return false;
        const Rect place = placedRange(board.model, range, aheadOf(board.model), 1);
        std::vector<Entity*> found = getEnemysByEntity(board.model);
        std::erase_if(found, [&](const Entity* enemy) {
            return enemy == board.target.get() || !isLivingFighter(*enemy) ||
                   !place.contains(enemy->position()) || (isMeant && !isMeant(*enemy));
        });
        if (found.empty()) return false;
        // Written only on success; after a no, `tempTarget` keeps whoever was in it.
        board.tempTarget = anyOneOf(found);
        return true;
    });
}

// Unlike the search for enemies, this also mirrors the range's y, towards the target's side.
BTNodeCondition BTIsTargetInRange(const Blackboard& board, const Rect& range) {
    return aboutTarget(board, [range](const Entity& role, const Entity& target) {
        return placedRange(role, range, aheadOf(role), role.y() > target.y() ? -1 : 1)
            .contains(target.position());
    });
}

BTNodeCondition BTIsAreaIegal(const Blackboard& board, const Rect& area) {
    return aboutTarget(board, [area](const Entity& role, const Entity& target) {
        // These are shares of width and height: in an area of {-50, 0, 100, 40}, {1, 0.5} lies 50
        // to the right of the target and 20 above. One open sample is enough.
        constexpr Point samples[] = {{0, 0}, {1, 0}, {0, 1}, {1, 1}, {0, 0.5f}, {1, 0.5f}};
        return std::ranges::any_of(samples, [&](Point share) {
            const Point inArea{area.x + area.width * share.x, area.y + area.height * share.y};
            return !role.stage().ground().tiles().isBlockTileWithPoint(target.position() + inArea);
        });
    });
}

BTNodeCondition BTIsTargetToTheRight(const Blackboard& board) {
    return aboutTarget(
        board, [](const Entity& role, const Entity& target) { return target.x() > role.x(); });
}

BTNodeCondition BTIsTargetBelow(const Blackboard& board) {
    return aboutTarget(
        board, [](const Entity& role, const Entity& target) { return target.y() < role.y(); });
}

BTNodeCondition BTIsRightNowBeHit(const Blackboard& board) {
    return when([&board] { return board.model.isRightNowBeHit; });
}

}  // namespace game
