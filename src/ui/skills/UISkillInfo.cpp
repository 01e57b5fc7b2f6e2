/*
 * Shows a single skill and passes the wish to learn or raise it to `CacheSkill`. The screen does
 * not change itself on that tap: it waits for the events for skill, role or bag, on which
 * `updateSkillInfo` fetches the facts anew and writes everything again.
 */
#include "src/ui/skills/UISkillInfo.h"

#include "src/base/NumberHelpers.h"
#include "src/state/bag/DTBag.h"
#include "src/state/guide/NewGuideMgr.h"
#include "src/state/role/DTRole.h"
#include "src/state/skills/CacheSkill.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/items/UIBagMoney.h"

namespace game {

using namespace engine;

UISkillInfo::UISkillInfo(const Value& arguments)
    : UISkillInfo(whole(arguments[1]), static_cast<SKILLQUICK_WAY>(whole(arguments[2]))) {}

void UISkillInfo::onEnter() {
    UIBase::onEnter();
    tellGuide();
    UIBagMoney::addTo(*this)->setPosition({729, 600});
    whenTapped("skillinfo_back", [this] { closeUI(); });
    whenTapped("skillinfo_upgradeBtn", [this] {
        if (mSkillClass > 0) the<CacheSkill>().UpgradeSkillData(mSkillClass);
    });
    updateSkillInfo();
    for (const char* event : {CacheSkill::RAISED, DTRole::CHANGED, DTBag::GRID_CHANGED}) {
        the<NotifyMgr>().reg(event, callback<&UISkillInfo::repUpdateInfo>(this));
    }
}

void UISkillInfo::closeUI() {
    // The end of the guide step is announced before the screen closes, and the guide manager is
    // asked for a next step only after that.
    if (mWay == SKILLQUICK_WAY::guide) the<NotifyMgr>().push(SkillGuideEnd);
    close();
    the<NewGuideMgr>().checkIfOpenGuide("UISkill");
}

void UISkillInfo::updateSkillInfo() {
    const auto skill = SkillFacts::of(mSkillClass);
    // For an unknown class the layout keeps its own texts.
    if (!skill) return;
    setPicture(root, "skillinfo_icon", skill->row.skillIcon + SKILLICON_PNG_N);
    // Other kinds keep the frame that the layout brings along.
    if (skill->row.skill_type == TYPE_FINAL) setPicture(root, "skillinfo_frame", UltimateFrame);
    skill->showOn(root, "怒气");
    const Color need = skill->needsHigherRole() ? colors::Red : colors::White;
    widget<Text>("skillinfo_levelneed")->setTextColor(need);
    setText(root, "skillinfo_levelneed_v",
            skill->next ? std::to_string(skill->next->player_lev) : "？", need);
    setText(root, "skillinfo_desc", skill->row.desc);
    widget<Button>("skillinfo_upgradeBtn")->setTitle(skill->isYetToGrasp() ? "领悟" : "升级");
    showItemToLearn(*skill);
}

// Names the first item of the present row, not of the next one, and only while the skill is still
// to be learned.
void UISkillInfo::showItemToLearn(const SkillFacts& skill) {
    const std::vector<ItemCount>& items = skill.row.needItem;
    widget("skillinfo_propused")->setVisible(skill.isYetToGrasp() && !items.empty());
    // Without an item the text is empty, so this label needs no check of its own for that. Any
    // answer but a plain true counts as not having the item.
    setText(root, "skillinfo_propused_v", items.empty() ? "" : the<DTBag>().getName(items[0].id),
            isHaveCheats(skill.row.id) == true ? colors::White : colors::Red)
        ->setVisible(skill.isYetToGrasp());
}

}  // namespace game
