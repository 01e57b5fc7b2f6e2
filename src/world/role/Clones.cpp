/*
 * Builds a short-lived copy of a player, puts it on the stage and hands it to Minds to be steered.
 * createClonedPlayer turns down unfit orders first, then sets up the copy with takeAfter before
 * addEntity, and only afterwards binds it to its maker and to Minds. skillsForClone picks what it
 * may use.
 */
#include "src/world/role/Clones.h"

#include <algorithm>

#include "src/rules/fight/AttributeMgr.h"
#include "src/world/entity/Teams.h"
#include "src/world/role/Minds.h"
#include "src/world/role/Player.h"

using engine::the;

namespace game {

namespace {

constexpr engine::Color CloneTint{22, 19, 63};

/// With the plain attack, and without what a clone may not use.
std::vector<std::string> skillsForClone(std::vector<std::string> skillIds, int profession) {
    const Tables& tables = the<Tables>();
    const std::string& plain = tables.TB_createRole.find(profession)->aiCommonSkillId;
    if (std::ranges::find(skillIds, plain) == skillIds.end()) skillIds.push_back(plain);
    // The plain attack is in the list by now, so it is filtered like the rest. Ids without a row
    // go too.
    std::erase_if(skillIds, [&](const std::string& skillId) {
        const SkilldataRow* row = tables.TB_skilldata.find(skillId);
        return row == nullptr || row->withoutInCloned;
    });
    return skillIds;
}

void takeAfter(Player& clone, const Player& maker) {
    clone.orginAttribute = maker.orginAttribute;
    // Worked out anew from the original attributes, so the clone does not simply take over the
    // maker's present values.
    clone.attribute =
        the<AttributeMgr>().getEntityWholeAttribute(maker.professionId, clone.orginAttribute);
    clone.takeSideOf(maker);
    if (maker.isCurrent) clone.isChangeHpValid = clone.isHurtEnemyValid = true;
    if (!maker.isReportedElsewhere()) return;
    clone.setCascading(true);
    clone.setOpacity(OpacityOfOthers);
}

}  // namespace

Player* createClonedPlayer(Entity& source, const CloneOrder& order) {
    auto* maker = dynamic_cast<Player*>(&source);
    Stage& stage = source.stage();
    // Written as a negation, so that a lifetime that is not a number is refused along with zero
    // and less.
    if (maker == nullptr || !(order.lifetime > 0) || stage.isPreview()) return nullptr;
    if (!hasRoomForMinion(stage)) return nullptr;

    const auto clone = Player::create(stage, {.id = getLocalEntityId(),
                                              .name = "",
                                              .professionId = maker->professionId,
                                              .vip = 1,
                                              .armatureId = maker->armatureId(),
                                              .position = maker->position()});
    if (!clone) return nullptr;
    clone->iSCloned = true;
    clone->remainTime = order.lifetime;
    clone->hurtRatio = order.hurtRatio;
    clone->armatureColor = CloneTint;
    clone->reSetArmatureColor();
    takeAfter(*clone, *maker);
    stage.addEntity(clone);
    // A clone that did not get onto the stage is neither entered with its maker nor given a mind.
    if (!clone->isOnStage()) return nullptr;

    maker->addCreateEntityId(clone->entityId);
    if (auto* minds = follower<Minds>()) {
        minds->bindClone(
            *clone,
            skillsForClone(order.skillIds.value_or(maker->initiativeSkill), maker->professionId),
            order.difficulty);
    }
    return clone.get();
}

}  // namespace game
