#pragma once

#include "src/base/global.h"
#include "src/ui/hud/HudPanel.h"

namespace game {

class UIBarrage;
class UIBossHpBar;
class UIBuffIcon;
class UIChatShow;
class UICombo;
class UIController;
class UIExpBar;
class UIFightPremise;
class UIHelperSprite;
class UIHpMpBar;
class UIHurtRank;
class UIMainMenu;
class UIMajorIcon;
class UIMarqueeMsgShow;

/// The heads-up display of one map. It builds the pieces that the kind of scene needs and ends with
/// the scene, so every piece begins afresh in each. They are there from the making on, a step
/// before the scene enters, for what the server says at once. Others reach them through
/// `UIMainMgr`.
class UIMain : public HudPanel {
public:
    explicit UIMain(SceneType type);

    const SceneType sceneType;

    // Everywhere
    UIController* controller = nullptr;
    UIBuffIcon* buffIcon = nullptr;
    UIMarqueeMsgShow* marqueeMsgShow = nullptr;
    // In towns
    UIChatShow* chatShow = nullptr;
    UIMainMenu* mainMenu = nullptr;
    UIMajorIcon* majorIcon = nullptr;
    UIExpBar* expBar = nullptr;
    UIHelperSprite* helperSprite = nullptr;
    // In fights; none in a town
    UIBossHpBar* bossHpBar = nullptr;
    UIFightPremise* fightPremise = nullptr;
    UICombo* combo = nullptr;
    UIHpMpBar* curPlayerHpMpBar = nullptr;
    UIHurtRank* hurtRank = nullptr;
    UIBarrage* barrge = nullptr;

protected:
    /// The guide may hide buttons now.
    void onEnterFinished() override;

private:
    void addFightPieces();
    void addTownPieces();
    void addBuffIcon(engine::Point place);
};

}  // namespace game
