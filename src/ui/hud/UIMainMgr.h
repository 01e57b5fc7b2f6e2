#pragma once

#include "src/state/followers/MenuHud.h"
#include "src/world/entity/FightHud.h"
#include "src/world/scene/SceneScreens.h"

namespace game {

class ControllerButton;
class UICombo;
class UIController;
class UIFightPremise;
class UIMain;
class UIMainMenu;

/// The way to the running scene's heads-up display, for the screens beside it and, through their
/// interfaces, for the floors below. It may be asked at any time: a piece that the scene does not
/// have is none, and what is told to it is lost.
class UIMainMgr : public FightHud, public SceneHud, public MenuHud {
public:
    /// Has every map get a HUD, and serves the floors below from now on.
    void init();

    UIMain* getUIMain() const;
    UIController* getUIController() const;
    ControllerButton* getFightButtons() const;
    UICombo* getCombo() const;
    UIFightPremise* getFightDesc() const;
    UIMainMenu* getMainMenu() const;

    /// As the player has left it; it lasts from fight to fight, until he is back in town.
    bool isAutoFight = false;

    // FightHud
    engine::Point getFormatMoveOffset() const override;
    std::optional<int> getOptions(double seconds) const override;
    void removeOptions() override;
    void showSkillButtonCD(const std::string& skillId, double left) override;
    void showSkillsBarred(bool areBarred) override;
    int hitCombo() const override;
    void onPlayerHit() override;
    void useComboCount(int count) override;
    void setHudVisible(bool isVisible) override;
    std::optional<engine::Rect> getRoleIconBox() const override;

    // SceneHud
    void addKeyboardLayer(GameScene& scene) override;
    void autoFight(bool rebind) override;
    void releaseStick() override;
    void handOverHero() override;
    void updateMonsterDieCount() override;
    void updataBarrageData(int sceneId) override;
    void AddCount(int waveTag) override;
    std::shared_ptr<engine::Node> createSkillRemind() override;

    // MenuHud
    bool hasMenu() const override { return getMainMenu() != nullptr; }
    void openIcon(const std::string& key) override;
    bool isUnlocking() const override;
    void showGuidePointer(bool isShown) override;
};

}  // namespace game
