/*
 * Asks before a skill is raised: it shows the `sp` of one row of the skill book and, on consent,
 * sends the class of that row to `CacheSkill` and closes.
 */
#include "src/ui/skills/UISkillTip.h"

#include "src/base/NumberHelpers.h"
#include "src/rules/growth/SkillClass.h"
#include "src/state/skills/CacheSkill.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

UISkillTip::UISkillTip(const Value& row)
    : UIBase("res/ui/UISkillTip/UISkillTip.json"), mSelectedID(whole(row, 1)) {}

void UISkillTip::onEnter() {
    UIBase::onEnter();
    // An unknown row only leaves the layout's text in place.
    if (const SkillLevRow* row = the<Tables>().TB_skill_lev.find(mSelectedID)) {
        setText(root, "skillTip_need", "需要真气：" + std::to_string(row->sp));
    }
    whenTapped("skillTip_cancelBtn", [this] { close(); });
    whenTapped("skillTip_ensureBtn", [this] {
        the<CacheSkill>().UpgradeSkillData(skillClassOf(mSelectedID));
        close();
    });
}

}  // namespace game
