#include "src/ui/skills/UISkillTip.h"

#include "src/base/NumberHelpers.h"
#include "src/ui/skills/UISkill.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

UISkillTip::UISkillTip(const Value& row)
    : UIBase("res/ui/UISkillTip/UISkillTip.json"), mSelectedID(whole(row, 1)) {}

void UISkillTip::onEnter() {
    UIBase::onEnter();
    if (const SkillLevRow* row = the<Tables>().TB_skill_lev.find(mSelectedID)) {
        setText(root, "skillTip_need", "需要武魂：" + std::to_string(row->sp));
    }
    whenTapped("skillTip_cancelBtn", [this] { close(); });
    whenTapped("skillTip_ensureBtn", [this] {
        send(protocolno::SKILL_UPGRADE, Value::list({skillClassOf(mSelectedID)}),
             callback<&UISkillTip::repSkillTipInfo>(this));
    });
}

void UISkillTip::repSkillTipInfo(const Value& answer) {
    UISkill* const skills = the<UIMgr>().get<UISkill>();
    if (isCallbackSuccess(answer) && skills != nullptr) skills->refresh();
    close();
}

}  // namespace game
