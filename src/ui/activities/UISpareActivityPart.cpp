/*
 * Builds a single activity part from a type, fills it from the tables and the server's status, and
 * wraps it in a window. The static functions finish the part before the window exists, and onEnter
 * then fits the frame to the part's size. For that the part must know its size once it is made.
 */
#include "src/ui/activities/UISpareActivityPart.h"

#include "src/base/NumberHelpers.h"
#include "src/rules/items/ActivityRewards.h"
#include "src/ui/activities/TablePanels.h"
#include "src/ui/activities/rows/ActiveItem.h"
#include "src/ui/activities/rows/AwardRows.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

// Gives a copy of the row, or an empty row for a type that the table lacks, so the callers need no
// check for null.
ActivityRow activityToTry(const Value& type) {
    const ActivityRow* row = the<Tables>().TB_activity.find(whole(type, ACTIVITY_TYPE::RECHARGE));
    return row != nullptr ? *row : ActivityRow{};
}

}  // namespace

std::shared_ptr<UIBase> UISpareActivityPart::withActiveContentH(const Value& activityType) {
    const auto panel = make<ActiveContentH>();
    panel->setData(activityToTry(activityType));
    return make<UISpareActivityPart>(panel);
}

std::shared_ptr<UIBase> UISpareActivityPart::withActiveItem(const Value& activityType) {
    const int type = activityToTry(activityType).activityType;
    const auto item = make<ActiveItem>(type);
    const ActivityStatus* status = the<ActiveMgr>().getStatus(type);
    if (status == nullptr) {
        // No status at all is shown as not begun. One with NoEnd gets no call, and its time
        // display stays as the layout has it.
        item->updateAllNews(ActiveItem::NOTOPEN);
    } else if (status->end_time != ActivityStatus::NoEnd) {
        // Without the lower bound of 0, an activity that ended a second ago would give -1, which
        // is NOTOPEN.
        item->updateAllNews(std::max(status->end_time - getSystemTime(), ActiveItem::HASOPEN));
    }
    item->updatecountNum();
    return make<UISpareActivityPart>(item);
}

std::shared_ptr<UIBase> UISpareActivityPart::withRewardItem(const Value& activityType) {
    const ActivityRow activity = activityToTry(activityType);
    const auto row = make<RewardItem>(firstRewardOf(activity));
    row->setBtnState(
        the<ActiveMgr>().getRewardState(activity.activityType, firstRewardOf(activity)));
    return make<UISpareActivityPart>(row);
}

void UISpareActivityPart::onEnter() {
    UIBase::onEnter();
    whenTapped("btnClose", [this] { close(); });
    constexpr float Margins = 64;
    Widget& frame = *widget("frame");
    // Leaves 32 on each side of the centred part: one of 600 by 400 gets a frame of 664 by 464.
    frame.setContentSize(
        {mPart->contentSize().width + Margins, mPart->contentSize().height + Margins});
    addCentred(frame, mPart);
    // Read only after the frame has its new size, because the close button goes to the corner of
    // this box.
    const Rect box = getWidgetBoundingBox(&frame);
    widget("btnClose")->setAnchor({0.5f, 0.5f});
    widget("btnClose")->setPosition({box.x + box.width, box.y + box.height});
}

}  // namespace game
