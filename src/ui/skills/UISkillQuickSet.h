#pragma once

#include <optional>
#include <span>

#include "engine/scene/Scheduler.h"
#include "src/state/skills/CacheSkillQuickSet.h"
#include "src/ui/skills/SkillFacts.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// Seats one newly learned skill: an active one on the normal keys, an ultimate on one of its
/// three. Each choice holds in `CacheSkillQuickSet` at once; the server hears of it in `closeUI`.
/// Opened by the reminder, it takes the first empty seat and closes by itself. A passive skill has
/// no seats, and the screen can only be closed.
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
    /// Takes the skill off the seats that it has and puts it on that one, counted from 0. Without
    /// one, on the first that is empty.
    void reSetPostion(std::optional<std::size_t> seat);
    /// Those of the skill's kind.
    std::span<int> seatsIn(CacheSkillQuickSet::Seats& seats) const;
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
