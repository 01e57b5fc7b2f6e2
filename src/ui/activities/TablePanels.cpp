/*
 * Fills the panels for activities that come from the table. Each setData empties what was there,
 * asks ActiveMgr for the state of the rewards and builds the rows anew, so one panel can serve
 * several activities in turn. The panels with a row for each reward share addAwardRows, which also
 * scrolls to the first reward that waits. Only ActiveContent keeps something for later: the status
 * that setTime needs.
 */
#include "src/ui/activities/TablePanels.h"

#include "src/base/NumberHelpers.h"
#include "src/ui/activities/rows/AwardRows.h"
#include "src/ui/activities/rows/RewardCells.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

ActivityStatus::RewardState stateIn(const ActivityRow& activity, int rewardId) {
    return the<ActiveMgr>().getRewardState(activity.activityType, rewardId);
}

ListView& emptiedAwardList(const Node* root) {
    ListView& list = *partOf<ListView>(root, "lv_active_award");
    list.removeAllItems();
    list.jumpToTop();
    return list;
}

/// Where all that waits is out of sight, the list begins with it.
void showWaiting(ListView& list, const ActivityRow& activity) {
    // Compares the state of each reward, not its id, and stops at the first that can be claimed.
    const auto waiting =
        std::ranges::find(activity.activity_list, ActivityStatus::ISRECEIVE,
                          [&](int rewardId) { return stateIn(activity, rewardId); });
    if (waiting == activity.activity_list.end()) return;
    // A reward was found, so there is a first row. Its height stands for that of the others, which
    // must therefore be equally high.
    const float row = list.items().front()->contentSize().height;
    const float above =
        static_cast<float>(waiting - activity.activity_list.begin()) * (row + list.itemMargin());
    const float view = list.contentSize().height;
    // With rows of 100, a margin of 10 and a view of 400, the reward at index 2 ends at 320 and
    // the list stays put. The one at index 4 ends at 540, so a list of 1090 in all jumps to 100 *
    // 440 / (1090 - 400), about 64 percent.
    if (above + row > view) list.jumpToPercent(100 * above / (list.innerSize().height - view));
}

template <class Row>
void addAwardRows(ListView& list, const ActivityRow& activity) {
    for (const int id : activity.activity_list) {
        const auto row = make<Row>(id);
        row->setBtnState(stateIn(activity, id));
        list.append(row);
    }
    // Has to come before showWaiting, which reads the inner size of the list.
    list.layOut();
    showWaiting(list, activity);
}

void leadToRecharge(Widget& button) {
    addCallBackToGUIButton(&button, [](Widget&) { ActiveMgr::rechargeFun(); });
}

/// "2016-03-05-09:07"
std::string dayAndMinute(Time time) {
    const std::string exact = sSec2DateTime(time);
    // Cuts at the last colon to drop the seconds: "2016-03-05 09:07:30" becomes "2016-03-05
    // 09:07", and then the space becomes a dash.
    std::string text = exact.substr(0, exact.rfind(':'));
    std::ranges::replace(text, ' ', '-');
    return text;
}

}  // namespace

ActiveContent::ActiveContent() : ActivityPart("UIActiveContent_1") {}

void ActiveContent::setData(const ActivityRow& activity) {
    mType = activity.activityType;
    // Cleared first, so that an activity without a status doesn't keep that of the one shown
    // before; setTime then leaves the text set below as it is.
    mStatus.reset();
    setText(root, "lab_time", "暂未开启");
    setText(root, "lab_content", activity.active_introduce);
    ListView& list = emptiedAwardList(root);
    if (const ActivityStatus* status = the<ActiveMgr>().getStatus(mType)) {
        // A copy, so setTime goes on with the start and end that held when the panel was filled.
        mStatus = *status;
        addAwardRows<ActiveAwardItem>(list, activity);
    }
}

void ActiveContent::setTime(const Value& timeData, std::int64_t growTime) {
    if (!mStatus) return;
    std::string text = dayAndMinute(mStatus->start_time);
    if (mStatus->end_time == ActivityStatus::NoEnd) {
        text += "开启";
    } else {
        text += "至" + dayAndMinute(mStatus->end_time);
        // Without a figure for this type, the text ends with the closing date.
        if (const Value& told = timeData[mType]["0"]; !told.isNothing()) {
            // The figure is as old as `growTime`: 90000 seconds told 60 seconds ago leave 89940,
            // which is 1 day, 0 hours and 59 minutes.
            const Duration left = ActiveMgr::getRemainDayHourMin(amountOf(told) - growTime);
            text += "(剩余:" + std::to_string(left.days) + "天" + std::to_string(left.hours) +
                    "时" + std::to_string(left.minutes) + "分)";
        }
    }
    setText(root, "lab_time", text);
}

ActiveImageContent::ActiveImageContent()
    : ActivityPart("UIActiveContent_4"), mClaim(part<Button>("btn_getAward"), "领取奖励") {
    leadToRecharge(part("btn_recharge"));
}

void ActiveImageContent::setData(const ActivityRow& activity) {
    setPicture(root, "img_ico", activity.activity_icon);
    const int id = firstRewardOf(activity);
    const auto rewards = std::ssize(rewardsOfRole(id));
    ListView& list = emptiedAwardList(root);
    std::vector<RewardPair> flying;
    // One row takes up to `Cells` rewards, starting at `offset`. The rows are all given the same
    // `flying`, so the claim button gets it only after the loop.
    for (int offset = 0; offset < rewards; offset += ActiveAwardItemN::Cells) {
        list.append(make<ActiveAwardItemN>(id, offset, flying));
    }
    mClaim.offer(id, flying);
    mClaim.setBtnState(stateIn(activity, id));
}

ActiveOneImageContent::ActiveOneImageContent()
    : ActivityPart("UIActiveContent_5"), mClaim(part<Button>("btn_getAward"), "领取奖励") {}

void ActiveOneImageContent::setData(const ActivityRow& activity) {
    setPicture(root, "img_ico", activity.activity_icon);
    // This panel lists no rewards, so the button is offered the id alone.
    mClaim.offer(firstRewardOf(activity));
    mClaim.setBtnState(stateIn(activity, firstRewardOf(activity)));
}

ActiveImageContentH::ActiveImageContentH() : ActivityPart("UIActiveContent_7") {
    leadToRecharge(part("btn_recharge"));
}

void ActiveImageContentH::setData(const ActivityRow& activity) {
    setPicture(root, "img_ico", activity.activity_icon);
    // Unlike ActiveContent, this adds the rows without asking whether the activity has a status.
    addAwardRows<ActiveAwardItemH>(emptiedAwardList(root), activity);
}

ActiveContentH::ActiveContentH() : ActivityPart("UIActiveContent_6") {
    leadToRecharge(part("btn_recharge"));
}

void ActiveContentH::setData(const ActivityRow& activity) {
    setText(root, "lab_content", activity.active_introduce);
    addAwardRows<ActiveAwardItemH>(emptiedAwardList(root), activity);
}

}  // namespace game
