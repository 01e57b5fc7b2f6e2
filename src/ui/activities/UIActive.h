#pragma once

#include <vector>

#include "engine/scene/Scheduler.h"
#include "src/ui/activities/ActivityList.h"
#include "src/ui/stack/UIBase.h"

namespace game {

class ActiveContent;
struct ActivityRow;

/// The activity centre: a column of buttons, and the panel of the one that is selected. The back
/// office says which activities there are, the tables what they offer, and the game server what can
/// be claimed and for how long.
class UIActive : public UIBase {
protected:
    void onEnter() override;

private:
    /// An entry of the back office's list that has a button.
    struct Listed {
        ActivityListEntry entry;
        engine::Widget* button;
    };

    void requestList();
    void onList(const engine::HttpAnswer& answer);
    void addButton(const ActivityListEntry& entry, const std::string& title);
    void refreshActiveBtnItemTips();

    void selectedActive(std::size_t position);
    void showActivity(const ActivityRow& activity);
    /// The one panel of that class, made when it is first needed.
    template <class Panel>
    Panel& showPanel();

    void requestTime(int triesLeft);
    void updateTime();

    std::vector<Listed> activeBtnList;
    /// The only panel that tells the time; none before it was shown.
    ActiveContent* activeContent = nullptr;
    engine::Value timeData;
    /// When `timeData` came.
    std::int64_t mToldAt = 0;
    engine::Timer mCountdown;
};

}  // namespace game
