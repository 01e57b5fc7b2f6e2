/*
 * Gives each kind of mind its list of skills, the pace of its ticks and ready-made sub-trees. The
 * constructor turns skill ids into table rows, and update does nothing until onEnter has built the
 * tree. Queries and nodes meet in the blackboard: getAvailableSkills notes there whom each skill
 * reaches, and the cast that follows turns the role that way.
 */
#include "src/world/ai/minds/AiEntity.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Errors.h"
#include "src/world/ai/library/Drawing.h"
#include "src/world/ai/nodes/BTEscape.h"
#include "src/world/ai/nodes/BTMoveToRectsRandomPos.h"
#include "src/world/ai/nodes/Conditions.h"
#include "src/world/ai/nodes/Deeds.h"

namespace game {

using namespace bt;
using engine::make;
using engine::the;

AiEntity::AiEntity(Role& role, const AiAreas& areas, const std::vector<std::string>& skillIds)
    : entityId(role.entityId),
      blackboard{role},
      mModel(&role),
      mAreas(areas),
      mLastUpdate(the<engine::Clock>().processClock()) {
    for (const std::string& id : skillIds) {
        if (id.empty()) continue;
        mSkills.push_back(the<Tables>().TB_skilldata.find(id));
        // A failed check leaves the constructor, so no finished mind holds a null row and the
        // loops below use the rows untested.
        engine::check(mSkills.back() != nullptr, "技能表里找不到技能id对应的数据" + id);
    }
}

bool AiEntity::checkUpdate(double now) {
    // A stamp of 0 is due at once. The comparison is strict, so a call exactly one period after
    // the last tick is still too early.
    const bool isDue = mLastUpdate == 0 || mLastUpdate + Blackboard::updatePeroid < now;
    if (isDue) mLastUpdate = now;
    return isDue;
}

void AiEntity::update() {
    if (mIsUpdating || !mAiTree || isDied() || !blackboard.model.isAiValid()) return;
    // A mistake in one mind ends its tick, and nothing else.
    mIsUpdating = true;
    // The flag is cleared only if the trap returns after a mistake; were the error passed on, this
    // mind would not tick again.
    the<engine::ErrorTrap>().run("mind", [this] { mAiTree->doAction(); });
    mIsUpdating = false;
}

AiEntity::Skills AiEntity::getSkillsByType(int kind) const {
    Skills found = mSkills;
    // Works on a copy and keeps duplicates: of the ids a, a, b, all of one kind, a fills two of
    // the three places.
    std::erase_if(found, [kind](const SkilldataRow* row) { return row->skillBehaveType != kind; });
    return found;
}

AiEntity::Skills AiEntity::getAvailableSkills(int kind, const std::vector<Entity*>& candidates) {
    Role& role = blackboard.model;
    Skills available;
    for (const SkilldataRow* skill : getSkillsByType(kind)) {
        if (role.stateEventInstance.isTurnToSkillValid(skill->skillId) == nullptr) continue;
        const auto reached = std::ranges::find_if(candidates, [&](const Entity* candidate) {
            return isInReachOf(role, skill->activeRange, *candidate);
        });
        if (reached == candidates.end()) continue;
        // Only a skill that passes both tests writes its entry; for the others an earlier target
        // may still stand there.
        blackboard.skillTargets[skill->skillId] = *reached;
        available.push_back(skill);
    }
    return available;
}

AiEntity::Skills AiEntity::getAvailableAttacks() {
    Entity* target = blackboard.target.get();
    if (target == nullptr || isUnseenBy(*target, blackboard.model)) return {};
    return getAvailableSkills(AiSkillType::attack, {target});
}

BTNodeCondition AiEntity::isAnyReady(int kind) const {
    std::vector<BTNodeCondition> each;
    for (const SkilldataRow* skill : getSkillsByType(kind)) {
        each.push_back(BTIsSkillHaveCD(blackboard, skill->skillId));
    }
    return BTNodeConditionOr(std::move(each));
}

BTNode AiEntity::getRamdonChangeTargetTree() {
    // With only 0.5 handed out, half of the draws change nothing. That, or an attack area without
    // enemies, must not fail, or the sequence in which a walk tree begins with this would end
    // here.
    return alwaysSucceed(ifDo(BTIsRangeHaveEnemy(blackboard, mAreas.getAttackRect()),
                              byChance({{0.5, BTLockTempTarget(blackboard)}})));
}

BTNode AiEntity::walkInto(std::vector<engine::Rect> rects, Noticed Blackboard::*around) {
    return make<BTMoveToRectsRandomPos>(blackboard, std::move(rects), around);
}

BTNode AiEntity::escapeSideways() {
    return make<BTEscape>(blackboard, AiEscapeType::LeftRight, mAreas.getLeftEscapeRect(),
                          mAreas.getRightEscapeRect());
}

BTNode AiEntity::escapeUpOrDown() {
    return make<BTEscape>(blackboard, AiEscapeType::UpDown, mAreas.getUpEscapeRect(),
                          mAreas.getDownEscapeRect());
}

}  // namespace game
