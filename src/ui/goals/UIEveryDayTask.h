#pragma once

#include <optional>

#include "src/ui/common/lists/RowList.h"
#include "src/ui/common/motion/Countdown.h"
#include "src/ui/goals/DailyGoals.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The daily goals and their three boxes. It shows nothing before it has been told them, and from
/// then on changes only by its own claims. It asks again when one of these has had no answer.
class UIEveryDayTask : public UIBase {
public:
    UIEveryDayTask() : UIBase("") {}

protected:
    void onEnter() override;

private:
    bool askForGoals();
    void recvEveryDayTaskData(const engine::Value& message);
    void initUI();
    /// Hidden; its button hides it again.
    engine::Widget* addPanel(const std::string& layout);

    // Goals and boxes are named by their places in `mDay`.
    void fillGoal(engine::Widget& cell, std::size_t goal);
    void claimGoal(const TodaytargetRow& row);
    void showTaskDetailPanel(std::size_t goal);

    engine::Widget* boxLayer(std::size_t box) const;
    void initRewardBox();
    void showVitality();
    void openBox(std::size_t box);
    void showTaskRewardPanel(std::size_t box);

    DailyGoals mDay;
    /// What was claimed before the last time is not marked in `mDay`: that may be another day.
    int mTimesTold = 0;
    std::optional<RowList> taskList;
    engine::Widget* taskDetailPanel = nullptr;
    engine::Widget* taskRewardPanel = nullptr;
    Countdown mCountdown;
};

}  // namespace game
