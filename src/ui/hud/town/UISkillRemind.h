#pragma once

#include "engine/scene/Scheduler.h"
#include "engine/widget/Button.h"

namespace game {

struct SkillLevRow;

/// Tells the player in town of the skills that `CacheSkill` has queued, one at a time, and leads
/// him on to the quick slots or to the skill's details. It is no screen but a node of the scene,
/// which leaves with the hero; what it has not shown by then waits for the next town.
class UISkillRemind : public engine::Node {
public:
    UISkillRemind();

protected:
    void onCleanup() override;

private:
    static bool isTownInSight();
    void updateActiveSkilldata();
    void popupNextSkillItem();
    void popupSkillItem();
    void createIcon(const SkillLevRow& skill);
    /// The skill has been read: tapped, or left standing for its time.
    void removeItem(bool isTapped);
    void leadOn(bool isTapped);

    engine::Button* skillItem = nullptr;
    int curSkillID = 0;
    int skillType = 0;
    /// The screen that it has led to. It waits for its end, which a new button of the menu can
    /// bring about without a word.
    engine::Weak<engine::Node> mLedTo;
    engine::Timer schel;
};

}  // namespace game
