/*
 * Counts down the rest of skills in a map that holds an entry for as long as the rest lasts, so
 * isCD need only look whether there is one. setCD settles the length and start writes it; update
 * takes the time off and drops what has run out.
 */
#include "src/world/role/skills/SkillCD.h"

#include "engine/base/Log.h"
#include "src/rules/fight/RowLookups.h"
#include "src/world/entity/FightHud.h"
#include "src/world/role/Actor.h"

namespace game {

namespace {

/// Less than a step.
constexpr double RefreshedRest = 0.01;

}  // namespace

void SkillCD::setCD(const std::string& skillId, bool isForced, std::optional<double> seconds) {
    if (skillId.empty() || skillId == "0") return;
    if (engine::the<Tables>().TB_skilldata.find(skillId) == nullptr) {
        return engine::log::debug("SkillCD:setCD skillId为" + skillId + "没有对应数据");
    }
    // The attribute is added to the row's time, not to given seconds: 8 and -2 make 6. A sum of
    // zero or less starts no rest.
    const double rest =
        seconds ? *seconds : getSkillCDByExcel(skillId) + mActor.attribute[Attr::cooldown];
    if (!(rest > 0)) return;
    start(skillId, rest, isForced);
    if (FightHud* hud = mActor.controls()) hud->showSkillButtonCD(skillId, rest);
}

void SkillCD::start(const std::string& skillId, double seconds, bool isForced) {
    if (isCD(skillId) && !isForced) {
        return engine::log::debug("SkillCD:start skillId为" + skillId + "的技能正在倒计时");
    }
    mCds[skillId] = seconds;
}

double SkillCD::getCD(const std::string& skillId) const {
    const auto found = mCds.find(skillId);
    return found == mCds.end() ? 0 : found->second;
}

void SkillCD::update(double seconds) {
    for (auto& [skillId, left] : mCds) left -= seconds;
    std::erase_if(mCds, [](const auto& cd) { return cd.second <= 0; });
}

void SkillCD::refreshSkill() {
    FightHud* hud = mActor.controls();
    for (auto& [skillId, left] : mCds) {
        // Shortened, not erased: update removes the entry.
        left = RefreshedRest;
        if (hud != nullptr) hud->showSkillButtonCD(skillId, left);
    }
}

}  // namespace game
