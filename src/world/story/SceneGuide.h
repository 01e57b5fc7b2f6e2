#pragma once

#include <vector>

#include "engine/data/Value.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scheduler.h"
#include "src/state/guide/GuideParts.h"
#include "src/world/role/FightGuide.h"

namespace game {

/// The controls as the guide numbers them. A, B and C report themselves by their OPTIONTYPE.
constexpr int TYPE_GUIDE_FIGHTING_BUTTON_ROCKER = -1;
constexpr int TYPE_GUIDE_FIGHTING_BUTTON_A = 0;
constexpr int TYPE_GUIDE_FIGHTING_BUTTON_B = 1;
constexpr int TYPE_GUIDE_FIGHTING_BUTTON_C = 2;
constexpr int TYPE_GUIDE_FIGHTING_BUTTON_AUTO = 3;
constexpr int TYPE_GUIDE_FIGHTING_BUTTON_CANCEL_AUTO = 4;
constexpr int TYPE_GUIDE_FIGHTING_BUTTON_EXIT = 5;

/// The guide's half in fights. It shows the steps of `NewGuideMgr` at the right moment of a scene,
/// marks the ground, holds the monsters back, and ends a step when the hero has done what it asks.
///
/// A step counts only in the scene that it names: one that was left behind in a dungeon holds and
/// hides nothing in the next.
class SceneGuide : public FightGuide, public GuideGround, public engine::Owner {
public:
    void registerMsg();
    /// Closes the step that waits for this control.
    void clickFightingFunc(int code);
    /// Whether the hero, who has been led to where the monsters will come, stands until they do.
    bool keepsHeroStanding() const;

    // FightGuide
    void checkGameLevelCondition(int sceneId) override;
    void checkIfHideBtn(int sceneId) override;
    void checkWhenSceneGuideBefore(int sceneId) override;
    bool checkIsloadMonster() override;
    void checkWhenSceneGuide(int sceneId) override;
    void checkSecondMonster() override;
    void leaveScene() override;
    void endGuideSkillTips(const std::string& skillId) override;
    void ultimateGuideFunc(int sceneId, std::optional<int> comboCount) override;

    // GuideGround
    void startSceneGuide(const NewGuideRow& step) override;
    void endSceneGuide() override;

private:
    void resvLevelSuccess(const engine::Value& message);
    void applyMonsterHold(const NewGuideRow& step);
    void checkPosition(double x);
    void watchBarrier(const NewGuideRow& step);

    /// The marks and their labels.
    std::vector<engine::Weak<engine::Node>> sceneGuideTab;
    engine::Timer gPosScheduler;
    /// Whether the first step on the ultimate skill has shown since the login.
    bool ultimateFlag = false;
    /// Whether the monsters are held back.
    bool isNewGuidePlay = false;
};

}  // namespace game
