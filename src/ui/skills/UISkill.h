#pragma once

#include <optional>
#include <vector>

#include "src/ui/common/lists/TabGroup.h"
#include "src/ui/skills/SkillList.h"
#include "src/ui/skills/SkillPreview.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The skills of the role's profession on two tabs, active and passive: what the selected one does
/// and costs, a stage on which it is shown, and the button that raises it. The screen checks no
/// price; the server decides.
class UISkill : public UIBase {
public:
    /// Opens on the passive tab for `TYPE_PASSIVITY`, by number or by name, alone or as {page}; on
    /// the active tab for anything else.
    explicit UISkill(const engine::Value& arguments = {});

    /// The purse, the list and the selected skill, as they are now.
    void refresh();

    const SkillPreview& preview() const { return *mPreview; }

protected:
    void onEnter() override;
    void onExit() override;

private:
    enum Tab { Active, Passive };

    void initSkillData();
    void showTab();
    void onSkillTapped(int skillClass);
    void updateItem() { refresh(); }

    /// Selects that skill for the detail panel and the upgrade button.
    void skill_selectedBriefFunc(int skillClass);
    void showNeededItem(const SkillFacts& skill);

    const Tab mFirstTab;
    /// Classes, in the order in which they can be learned.
    std::vector<int> mInitiativeSkillTable;
    std::vector<int> mFinalSkillTable;
    std::vector<int> mPassivitySkillTable;
    int selectSkillTempID = 0;

    std::optional<TabGroup> mTabs;
    std::optional<SkillList> mList;
    std::optional<SkillPreview> mPreview;
};

}  // namespace game
