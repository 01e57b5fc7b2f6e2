#pragma once

#include <string>

#include "engine/draw/ProgressPicture.h"
#include "src/ui/hud/HudPanel.h"
#include "src/ui/hud/fight/BossSegments.h"

namespace game {

struct NotifyEvent;

/// The life of the boss who was hurt last. The front bar drops with the blow; a second one flashes
/// and follows when the blows have stopped, so a whole combo can be seen as one bite.
class UIBossHpBar : public HudPanel {
public:
    UIBossHpBar();

protected:
    void onEnter() override;

private:
    void onABossHurt(const NotifyEvent& event);
    void onRoleDie(const NotifyEvent& event);
    /// False when he is gone.
    bool changeBoss(const std::string& entityId, double hp);
    void showSegment(int number, float percent, float trailingPercent);
    /// Not for a blow that comes right after another: where many strike, it would never end.
    void flashBar();
    void tempBarMoveToCurBar();

    engine::ProgressPicture* tempHPBar = nullptr;
    engine::ProgressPicture* curHPBar = nullptr;
    engine::Armature* grassBreakArmature = nullptr;
    std::string curBossEntityId;
    BossSegments mSegments;
    int curHPBarIndex = 0;
    double mLastBlowAt = 0;
};

}  // namespace game
