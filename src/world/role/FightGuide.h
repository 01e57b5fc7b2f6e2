#pragma once

#include <optional>
#include <string>

#include "src/base/Follower.h"

namespace game {

/// The guide for new players, as far as it has a say in scenes and fights. Asked with
/// `follower<FightGuide>()`.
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
    /// Closes the step that waits for this skill.
    virtual void endGuideSkillTips(const std::string& skillId) = 0;
    /// After a hit with the combo count, after an ultimate without.
    virtual void ultimateGuideFunc(int sceneId, std::optional<int> comboCount) = 0;
};

}  // namespace game
