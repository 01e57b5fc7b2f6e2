/*
 * Shows an activity's icon, the state of its time and the count of rewards that wait. The
 * constructor sets what stays fixed: the picture, the dates and a hidden glow. updateAllNews and
 * updatecountNum bring the rest, independently of each other, and have to be called again whenever
 * the time or the count changes.
 */
#include "src/ui/activities/rows/ActiveItem.h"

#include "src/state/service/ActiveMgr.h"
#include "src/tables/Tables.h"
#include "src/ui/common/UIEffect.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

ActiveItem::ActiveItem(int activityType) : ActivityPart("activeItem"), mType(activityType) {
    setTouchEnabled(true);
    if (const ActivityRow* row = the<Tables>().TB_activity.find(mType)) {
        setPicture(root, "btn", row->activity_icon);
        title_icon = row->title_icon;
    }
    if (const ActivityStatus* status = the<ActiveMgr>().getStatus(mType)) {
        startDate = ActiveMgr::getTimeString(status->start_time).front();
        endDate = ActiveMgr::getTimeString(status->end_time).front();
    }
    if (const auto glow = UIEffect::create("26000053")) {
        glow->setPosition({157, 0});
        glow->setVisible(false);
        glow->playerAction({}, "action");
        // Stays null if the effect could not be made, which is why updatecountNum checks it.
        mGlow = add(glow);
    }
}

void ActiveItem::updateAllNews(std::int64_t secondsLeft) {
    // Whatever is neither constant counts as running, so callers must not pass other negative
    // numbers.
    const bool isRunning = secondsLeft != NOTOPEN && secondsLeft != HASOPEN;
    const std::string state = isRunning                ? "leaveDay"
                              : secondsLeft == NOTOPEN ? "notOpen"
                                                       : "isOver";
    setPicture(root, "openStateBg", "res/ui/UIActive/" + state + ".png")->setVisible(true);
    const Duration left = ActiveMgr::getRemainDayHourMin(secondsLeft);
    // With 1 day and 5 minutes left it shows 2, with exactly 1 day it shows 1.
    const bool hasBegunDay = left.hours > 0 || left.minutes > 0;
    setText(root, "remaindNum", left.days + (hasBegunDay ? 1 : 0))->setVisible(isRunning);
}

void ActiveItem::updatecountNum() {
    const int count = the<ActiveMgr>().getReceiveCount(mType);
    setText(root, "countNum", count)->setVisible(count != 0);
    part("countBg").setVisible(count != 0);
    if (mGlow != nullptr) mGlow->setVisible(count != 0);
}

}  // namespace game
