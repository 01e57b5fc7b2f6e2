/*
 * Builds a hero's tree in three layers: a fresh hit interrupts the hunt, the hunt finds a foe
 * before it fights, and the fight walks until a skill is usable. mayFight is asked both when a foe
 * is sought and whenever isFighting is tested, so an override steers the choice of a target as
 * well as its dropping. The areas are constants here, not values from a monster row.
 */
#include "src/world/ai/minds/AiRole.h"

#include <algorithm>
#include <array>

#include "src/world/ai/library/Drawing.h"
#include "src/world/ai/nodes/BTAttack.h"
#include "src/world/ai/nodes/BTDelay.h"
#include "src/world/ai/nodes/BTMoveToPoint.h"
#include "src/world/ai/nodes/Chance.h"
#include "src/world/ai/nodes/Conditions.h"
#include "src/world/ai/nodes/Deeds.h"

namespace game {

using namespace bt;
using engine::make;

namespace {

const AiAreas HeroAreas{.wanderArea = {1000, 200},
                        .attackArea = {400, 100},
                        .attackDistance = {200, AttackDistance::KindIs::beside}};
constexpr engine::Rect Anywhere{0, 0, 100'000, 100'000};

struct WalkChances {
    double daze = 0;
    double close = 0;
    double leftRight = 0;
    double upDown = 0;
};
/// By difficulty, from 1.
constexpr std::array ProbabilityDatas = {WalkChances{.close = 1}};

}  // namespace

AiRole::AiRole(Role& hero, const std::vector<std::string>& skillIds, int difficulty)
    : AiEntity(hero, HeroAreas, skillIds),
      mDifficulty(std::clamp(difficulty, 1, static_cast<int>(ProbabilityDatas.size()))) {}

BTNode AiRole::createAiTree() {
    // No target counts as up, so only one in ROLESTATE_LAY sends the hero sideways.
    const auto isTargetUp = when([this] {
        const Entity* target = blackboard.target.get();
        return target == nullptr || target->state != ROLESTATE_LAY;
    });
    // Each test also renews skillTargets through getAvailableAttacks, so the cast knows which way
    // to turn.
    const auto canCast = when([this] { return getAvailableSkill() != nullptr; });
    const BTNode fight = selector({
        onlyWhile(isTargetUp && !canCast, getWalkTree()),
        ifDo(!isTargetUp, escapeSideways()),
        make<BTAttack>(blackboard, [this] { return getAvailableSkill(); }),
    });
    const auto hasFoe = when([this] { return isFighting(); });
    // The search may fail or be skipped because there is a foe already. alwaysSucceed carries the
    // sequence on either way, and hasFoe then decides about the fight.
    const BTNode hunt = sequence({
        alwaysSucceed(ifDo(!hasFoe, getFindLockTargetTree())),
        onlyWhile(hasFoe, fight),
    });
    return selector({
        onlyWhile(!BTIsRightNowBeHit(blackboard), hunt),
        getBehitChangeTargetTree(blackboard),
    });
}

BTNode AiRole::getWalkTree() {
    // In the one entry so far close is 1 and the rest 0, so the draw falls on coming close.
    const WalkChances& chances = ProbabilityDatas[mDifficulty - 1];
    return sequence({
        getRamdonChangeTargetTree(),
        byChance({
            {chances.daze, make<BTDelay>(Range{1, 2})},
            {chances.close, walkInto(areas().getCloseForAttackRects())},
            {chances.leftRight, escapeSideways()},
            {chances.upDown, escapeUpOrDown()},
        }),
    });
}

BTNode AiRole::getFindLockTargetTree() {
    const auto hasMother = when([this] { return motherEntity.get() != nullptr; });
    // Handed over as a function because motherEntity can be empty by the time the place is asked
    // for; the hero's own position then serves as the goal.
    const auto mothersPlace = [this] {
        return motherEntity ? motherEntity.get()->position() : blackboard.model.position();
    };
    return selector({
        ifDo(BTIsRangeHaveEnemy(blackboard, Anywhere,
                                [this](const Entity& foe) { return mayFight(foe); }),
             BTLockTempTarget(blackboard)),
        ifDo(hasMother, make<BTMoveToPoint>(blackboard, mothersPlace)),
    });
}

// A target that mayFight refuses may stay on the blackboard but no longer counts, which sends the
// hunt back to searching.
bool AiRole::isFighting() const {
    const Entity* target = blackboard.target.get();
    return target != nullptr && mayFight(*target);
}

bool AiRole::mayFight(const Entity& /*foe*/) const {
    return !blackboard.model.stage().hasEctypeResult();
}

const SkilldataRow* AiRole::getAvailableSkill() {
    Skills usable = getAvailableAttacks();
    if (usable.empty()) return nullptr;
    // The empty list has to be sorted out first, as std::ranges::max needs an element. Of rest
    // times 5, 8 and 8 the 5 is dropped, and chance picks between the two others.
    const double longest = std::ranges::max(usable, {}, &SkilldataRow::skillCDTime)->skillCDTime;
    std::erase_if(usable, [&](const SkilldataRow* skill) { return skill->skillCDTime < longest; });
    return anyOneOf(usable);
}

}  // namespace game
