#pragma once

#include "src/ui/stack/UIBase.h"

namespace game {

/// Names the true qi that a level of a skill costs, and asks for that skill's upgrade when the
/// player agrees. The answer does not pass through `CacheSkill`, which learns of the new level only
/// when the server tells it again.
class UISkillTip : public UIBase {
public:
    /// A row of the skill book.
    explicit UISkillTip(const engine::Value& row);

protected:
    void onEnter() override;

private:
    void repSkillTipInfo(const engine::Value& answer);

    const int mSelectedID;
};

}  // namespace game
