#pragma once

#include "src/ui/skills/SkillFacts.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// One skill by itself, with the button that learns or raises it. The reminder opens it for a new
/// passive skill. Its button is never dimmed: the server says what is wrong.
class UISkillInfo : public UIBase {
public:
    /// [class, way]
    explicit UISkillInfo(const engine::Value& arguments);
    UISkillInfo(int skillClass, SKILLQUICK_WAY way) : mSkillClass(skillClass), mWay(way) {}

    void closeUI();

protected:
    void onEnter() override;

private:
    void updateSkillInfo();
    void repUpdateInfo() { updateSkillInfo(); }
    void showItemToLearn(const SkillFacts& skill);

    const int mSkillClass;
    const SKILLQUICK_WAY mWay;
};

}  // namespace game
