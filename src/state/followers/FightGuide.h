#pragma once

#include <optional>
#include <string>

#include "src/state/followers/RoleFollowers.h"

namespace game {

/// The controls as the guide numbers them. A, B and C report themselves by their OPTIONTYPE.
constexpr int TYPE_GUIDE_FIGHTING_BUTTON_ROCKER = -1;
constexpr int TYPE_GUIDE_FIGHTING_BUTTON_A = 0;
constexpr int TYPE_GUIDE_FIGHTING_BUTTON_B = 1;
constexpr int TYPE_GUIDE_FIGHTING_BUTTON_C = 2;
constexpr int TYPE_GUIDE_FIGHTING_BUTTON_AUTO = 3;
constexpr int TYPE_GUIDE_FIGHTING_BUTTON_CANCEL_AUTO = 4;
constexpr int TYPE_GUIDE_FIGHTING_BUTTON_EXIT = 5;

/// The guide for new players, as far as it follows him into scenes and fights.
class FightGuide {
public:
    virtual ~FightGuide() = default;

    // A scene begins, in this order
    /// Arms the guide that begins with entering this scene.
    virtual void checkGameLevelCondition(int sceneId) = 0;
    /// Hides the controller's buttons that the present step does not want.
    virtual void checkIfHideBtn(int sceneId) = 0;
    /// Opens the step that comes before the monsters.
    virtual void checkWhenSceneGuideBefore(int sceneId) = 0;
    /// True while the guide keeps the monsters from coming.
    virtual bool checkIsloadMonster() = 0;
    /// The first wave is there.
    virtual void checkWhenSceneGuide(int sceneId) = 0;
    /// The second wave is there.
    virtual void checkSecondMonster() = 0;
    /// The scene ends, and with it what the guide has put there.
    virtual void leaveScene() = 0;

    // The hero fights
    /// Closes the step that waits for this control.
    virtual void clickFightingFunc(int code) = 0;
    /// Closes the step that waits for this skill.
    virtual void endGuideSkillTips(const std::string& skillId) = 0;
    /// After a hit with the combo count, after an ultimate without.
    virtual void ultimateGuideFunc(int sceneId, std::optional<int> comboCount) = 0;
};

}  // namespace game
