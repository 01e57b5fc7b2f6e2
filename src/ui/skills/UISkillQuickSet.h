#pragma once

#include <span>

#include "engine/scene/Scheduler.h"
#include "src/state/skills/CacheSkillQuickSet.h"
#include "src/ui/skills/SkillFacts.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// Shows where a newly learned skill has its seat: an active one on the normal keys, an ultimate on
/// one of its three. It changes places with whatever the player taps. That holds in
/// `CacheSkillQuickSet` at once; the server hears of it in `closeUI`. Opened by the reminder, the
/// screen closes by itself. A passive skill has no seats, and the screen can only be closed.
class UISkillQuickSet : public UIBase {
public:
    /// [row of the skill book, way]
    explicit UISkillQuickSet(const engine::Value& arguments);
    UISkillQuickSet(int row, SKILLQUICK_WAY way) : mRow(row), mWay(way) {}

    void closeUI();

protected:
    void onEnter() override;
    void onExit() override;

private:
    /// In the guide way: three seconds after the last tap.
    void closeSoon();
    /// The skill and whatever lies on that seat, counted from 0, change places.
    void reSetPostion(std::size_t seat);
    /// Those of the skill's kind.
    std::span<int> seatsIn(CacheSkillQuickSet::Seats& seats) const;
    void showNormalPlaces();
    void updateUI();
    void showNormalSeat(std::size_t seat, int row);
    void showUltimateSeat(std::size_t seat, int row);

    const int mRow;
    const SKILLQUICK_WAY mWay;
    int skillType = 0;
    std::vector<engine::Button*> mButtons;
    engine::Weak<engine::Node> mHighlight;
    engine::Timer schel;
};

}  // namespace game
