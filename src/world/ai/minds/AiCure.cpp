/*
 * Replaces two parts of the common monster's tree: which skill is cast and whom the role walks up
 * to. Both start from a list of wounded friends that is gathered anew at each call, so one who has
 * been healed meanwhile drops out.
 */
#include "src/world/ai/minds/AiCure.h"

#include <algorithm>

#include "src/base/GeometryHelpers.h"
#include "src/world/ai/library/Drawing.h"
#include "src/world/ai/nodes/Chance.h"

namespace game {

using namespace bt;

namespace {

/// Of its hit points, or less.
constexpr double WoundedShare = 0.7;

}  // namespace

const SkilldataRow* AiCure::getAvailableAttackSkill() {
    return anyOneOf(getAvailableSkills(AiSkillType::cure, getAllAnemiaFriends()));
}

BTNode AiCure::getCloseToTargetTree() {
    const auto findsWounded = when([this] { return findCureTarget(); });
    return selector({
        ifDo(!isAnyReady(AiSkillType::cure) || !findsWounded, getEscapeTree()),
        walkInto(areas().getCloseForAttackRects(), &Blackboard::cureTarget),
    });
}

std::vector<Entity*> AiCure::getAllAnemiaFriends() const {
    std::vector<Entity*> wounded;
    for (Entity* ally : getFriendsByEntity(blackboard.model)) {
        const double most = ally->attribute[Attr::maxHp];
        // With 100 points at most, 70 counts as wounded and 71 does not. A maximum of 0 is kept
        // out of the division.
        if (most > 0 && ally->attribute[Attr::hp] / most <= WoundedShare) wounded.push_back(ally);
    }
    return wounded;
}

bool AiCure::findCureTarget() {
    const std::vector<Entity*> wounded = getAllAnemiaFriends();
    if (wounded.empty()) return false;
    blackboard.cureTarget = std::ranges::min(wounded, {}, [this](const Entity* ally) {
        return distanceBetween(blackboard.model.position(), ally->position());
    });
    return true;
}

}  // namespace game
