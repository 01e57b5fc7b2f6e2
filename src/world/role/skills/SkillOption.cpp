/*
 * Turns the press that waits in the HUD into a skill id and starts that skill. The id comes from
 * the row of the running skill, or of the last one while its combo window is open, with the body's
 * default skill to fall back on. A press is removed once its skill has started, so a refused one
 * can be tried again. The window is recorded from skillData, so that must happen while the ending
 * skill's row is still there.
 */
#include "src/world/role/skills/SkillOption.h"

#include <algorithm>
#include <array>

#include "engine/base/Clock.h"
#include "src/state/skills/CacheSkillQuickSet.h"
#include "src/tables/Ultimates.h"
#include "src/world/entity/FightHud.h"
#include "src/world/role/Actor.h"
#include "src/world/role/FightGuide.h"

using engine::the;

namespace game {

namespace {

/// Of a list with a skill for each of A, B and C.
std::string skillOfButton(const std::vector<std::string>& skills, int option) {
    constexpr std::array buttons{OPTIONTYPE::SKILL_A, OPTIONTYPE::SKILL_B, OPTIONTYPE::SKILL_C};
    // The place in the list stands for the button; one beyond a shorter list gets an empty id.
    for (std::size_t i = 0; i < std::min(buttons.size(), skills.size()); ++i) {
        if (buttons[i] == option) return skills[i];
    }
    return "";
}

}  // namespace

std::optional<std::string> SkillOption::turnToSkillWithOptionList(double seconds) {
    FightHud* hud = mActor.controls();
    // The press is asked for with the widest limit first, since its skill must be known before the
    // right limit is. One made a second ago gets through here, but at the default 0.8 it goes on
    // only for an ultimate.
    const std::optional<int> press = hud ? hud->getOptions(LongestSkill) : std::nullopt;
    if (!press) return std::nullopt;
    std::string skillId = getSkillIdWithOption(*press);
    if (!UltimateSkill::find(skillId) && !hud->getOptions(seconds)) return std::nullopt;
    // Before the skill looks whom it reaches.
    const float way = hud->getFormatMoveOffset().x;
    if (way != 0 && mActor.stateEventInstance.isTurnToSkillValid(skillId)) mActor.setDirection(way);
    if (!mActor.stateEventInstance.turnToSkill(skillId)) return std::nullopt;
    hud->removeOptions();
    mActor.skillActionSpecialInstance.aimAtNobody();
    if (auto* guide = follower<FightGuide>()) guide->endGuideSkillTips(skillId);
    return skillId;
}

std::string SkillOption::getSkillIdWithOption(int option) const {
    if (!mActor.isCurrent) return "";
    return getNextSkillId(mActor.skillData ? mActor.skillId : getViscousSkillId(), option);
}

std::string SkillOption::getSkillIdWithOnlyOption(int option) const {
    const ArmatureRow* body = mActor.armatureData();
    return body ? skillOfButton(body->defaultSkill, option) : "";
}

std::string SkillOption::getNextSkillId(const std::string& skillId, int option) const {
    const std::string own = getSkillIdWithOnlyOption(option);
    const SkilldataRow* skill = the<Tables>().TB_skilldata.find(skillId);
    const std::string next = skill ? skillOfButton(skill->nextSkill, option) : "";
    const bool isKnown =
        !next.empty() && (the<CacheSkillQuickSet>().getSkillIndex(next) || isNormal(next));
    // The default skill displaces the combo's next one only when it is ready and the next is not.
    // If neither is ready the next one is kept, so the press goes on waiting for the combo.
    return isKnown && (isReady(next) || !isReady(own)) ? next : own;
}

bool SkillOption::isReady(const std::string& skillId) const {
    const SkilldataRow* skill = the<Tables>().TB_skilldata.find(skillId);
    const auto& energy = mActor.energyEventInstance;
    // An actor without an energy instance can afford any skill.
    return skill && !mActor.skillCDInstance.isCD(skillId) &&
           (!energy || energy->isEnoughConsume(*skill));
}

bool SkillOption::isNormal(const std::string& skillId) const {
    const auto isIn = [&](const std::vector<std::string>& skills) {
        return std::ranges::find(skills, skillId) != skills.end();
    };
    const CreateRoleRow* hero = the<Tables>().TB_createRole.find(mActor.professionId);
    if (hero &&
        (isIn(hero->normalattackA) || isIn(hero->normalattackB) || isIn(hero->normalattackC))) {
        return true;
    }
    const ClothesRow* clothes = the<Tables>().TB_clothes.find(mActor.clothesId);
    return clothes && (isIn(clothes->normalattackA) || isIn(clothes->normalattackB));
}

void SkillOption::recordViscousSkillWhenSkillEnd() {
    // Cleared first, so a skill without viscousTime also closes the window of the one before. At
    // clock 10 with a viscousTime of 0.5 the window ends at 10.5, and at exactly 10.5 it is
    // closed.
    mViscous.reset();
    if (const SkilldataRow* skill = mActor.skillData.skill; skill && skill->viscousTime != 0) {
        mViscous =
            Viscous{skill->skillId, the<engine::Clock>().processClock() + skill->viscousTime};
    }
}

std::string SkillOption::getViscousSkillId() const {
    return mViscous && mViscous->until > the<engine::Clock>().processClock() ? mViscous->skillId
                                                                             : "";
}

}  // namespace game
