#pragma once

#include "src/ui/stack/UIBase.h"

namespace game {

/// Names the true qi that a level of a skill costs, and buys that level when the player agrees.
class UISkillTip : public UIBase {
public:
    /// A row of the skill book.
    explicit UISkillTip(const engine::Value& row);

protected:
    void onEnter() override;

private:
    const int mSelectedID;
};

}  // namespace game
