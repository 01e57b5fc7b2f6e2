/*
 * Builds a tree that guards without a target and otherwise tests, strikes and pauses, with no walk
 * in the fight. The attack nodes are made once along with the tree, and castWhatReaches picks
 * among them at the moment of the cast.
 */
#include "src/world/ai/minds/AiStand.h"

#include "engine/base/Errors.h"
#include "src/world/ai/library/BTNodeActionFilter.h"
#include "src/world/ai/library/Drawing.h"
#include "src/world/ai/nodes/BTAttack.h"
#include "src/world/ai/nodes/BTDelay.h"
#include "src/world/ai/nodes/Chance.h"
#include "src/world/ai/nodes/Conditions.h"
#include "src/world/ai/nodes/Guards.h"

namespace game {

using namespace bt;
using engine::make;

namespace {

constexpr double PauseAfterAttack = 3;

}  // namespace

BTNode AiStand::createAiTree() {
    // Another alertType fails as soon as the tree is built, before the monster has met anyone.
    engine::check(row().alertType == MonsterRow::AlertTypeIs::sleep ||
                      row().alertType == MonsterRow::AlertTypeIs::stand,
                  "未知的alertType, 固定怪只支持休眠和原地警戒");
    const auto isSeen = when([this] {
        const Entity* target = blackboard.target.get();
        return target != nullptr && !isUnseenBy(*target, blackboard.model);
    });
    // A sequence ends at its first failure, so the cast is not tried on a target that is unseen or
    // out of range, and the pause follows only a cast that succeeded.
    const BTNode fight = sequence({
        holds(isSeen),
        holds(isAnyReady(AiSkillType::attack)),
        holds(BTIsTargetInRange(blackboard, areas().getAttackRect())),
        castWhatReaches(),
        byChance({{row().wanderStayChance, make<BTDelay>(PauseAfterAttack)}}),
    });
    return selector({
        ifDo(!BTIsHaveTarget(blackboard), BTGuard(blackboard, row())),
        onlyWhile(BTIsHaveTarget(blackboard), fight),
    });
}

BTNode AiStand::castWhatReaches() {
    std::vector<std::pair<BTNodeCondition, BTNode>> attacks;
    // A skill that is listed twice gets two entries here and so keeps its double chance in the
    // draw.
    for (const SkilldataRow* skill : getSkillsByType(AiSkillType::attack)) {
        attacks.emplace_back(BTIsSkillHaveCD(blackboard, skill->skillId) &&
                                 BTIsTargetInRange(blackboard, skill->activeRange),
                             make<BTAttack>(blackboard, *skill));
    }
    // The closure owns the list, which therefore lives as long as the node. Cooldown and reach are
    // asked at each choice and not remembered from the building.
    return make<BTNodeActionFilter>([attacks = std::move(attacks)] {
        std::vector<BTNode> possible;
        for (const auto& [isPossible, attack] : attacks) {
            if (isPossible.condition()) possible.push_back(attack);
        }
        return anyOneOf(possible);
    });
}

}  // namespace game
