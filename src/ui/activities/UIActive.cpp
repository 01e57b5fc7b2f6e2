/*
 * Runs the activity screen: a column of buttons on one side and the panel of the selected activity
 * on the other. Entering asks the back office for the list; its answer makes the buttons, selects
 * the first and then asks the game server for the remaining times. Panels are made when first
 * needed and afterwards only hidden and shown. The remaining time is worked out from the last
 * answer and the clock, so it counts down without further requests.
 */
#include "src/ui/activities/UIActive.h"

#include "engine/base/Clock.h"
#include "engine/draw/TextureCache.h"
#include "engine/net/HttpClient.h"
#include "src/base/NumberHelpers.h"
#include "src/base/config.h"
#include "src/ui/activities/ActiveExchangeContent.h"
#include "src/ui/activities/ActiveNoticeContent.h"
#include "src/ui/activities/TablePanels.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/items/UIBagMoney.h"
#include "src/ui/stack/LoginFlags.h"
#include "src/ui/stack/Taps.h"

namespace game {

using namespace engine;

namespace {

/// The `uiType` of an activity.
enum PanelKind { RowsPanel = 1, GiftPanel = 2, PicturePanel = 3, LinesPanel = 4 };

constexpr int TriesForTime = 4;

const ActivityRow* activityOf(const ActivityListEntry& entry) {
    return the<Tables>().TB_activity.find(entry.actId);
}

}  // namespace

void UIActive::onEnter() {
    UIBase::onEnter();
    UIBagMoney::addTo(*this);
    whenTapped("btn_back", [this] { close(); });
    requestList();
    // A change only updates the marks on the buttons; the open panel stays as it was filled.
    the<NotifyMgr>().reg(ActiveMgr::CHANGED, callback<&UIActive::refreshActiveBtnItemTips>(this));
}

void UIActive::requestList() {
    const std::string address = the<Config>().ACTIVITY_LIST_PATH();
    // An empty answer takes the same path as a failed request, so the player reads that the list
    // could not be fetched.
    if (address.empty()) return onList({});
    the<HttpClient>().post(
        address + "serverId=" + encodeQuery(std::to_string(the<LoginFlags>().serverID)),
        whileAlive(this, [this](const HttpAnswer& answer) { onList(answer); }));
}

void UIActive::onList(const HttpAnswer& answer) {
    for (const ActivityListEntry& entry : ActivityListEntry::allOf(answer)) {
        const int kind = entry.actType;
        // A table entry gets a button only if its row exists. selectedActive relies on this when
        // it dereferences activityOf.
        if (kind == ActivityListEntry::Notice || kind == ActivityListEntry::Code) {
            addButton(entry, entry.title);
        } else if (const ActivityRow* activity = activityOf(entry);
                   activity && kind == ActivityListEntry::Table) {
            addButton(entry, activity->active_btn_titel);
        }
    }
    // The text is set either way but seen only when no button was made, which also happens when a
    // good answer holds no usable entry.
    setText(root, "labWaiting", answer.isGood() ? "暂时没有活动" : "活动列表获取失败，请稍后再来")
        ->setVisible(activeBtnList.empty());
    // Selecting position 0 of an empty list would throw.
    if (activeBtnList.empty()) return;
    widget<ListView>("list_active_btn")->layOut();
    selectedActive(0);
    refreshActiveBtnItemTips();
    requestTime(TriesForTime);
}

void UIActive::addButton(const ActivityListEntry& entry, const std::string& title) {
    const TextureFormatScope fullColour;
    const auto button = loadPart("res/ui/UIActiveBtn.json");
    setText(button.get(), "lab_title", title);
    // The size before the push_back below is the index this entry is about to get, so the two must
    // stay in step.
    whenTappedIn(button.get(), "img_active_normal",
                 [this, position = activeBtnList.size()] { selectedActive(position); });
    widget<ListView>("list_active_btn")->append(button);
    activeBtnList.push_back({entry, button.get()});
}

void UIActive::refreshActiveBtnItemTips() {
    for (const auto& [entry, button] : activeBtnList) {
        const int waiting = the<ActiveMgr>().getReceiveCount(entry.actId);
        partOf(button, "img_tips")->setVisible(waiting > 0);
    }
}

template <class Panel>
Panel& UIActive::showPanel() {
    Widget& content = *widget("img_content");
    // At most one panel of each type is made. As the children are not removed here, the pointer in
    // activeContent stays good while other panels are shown.
    for (const auto& child : content.children()) {
        if (auto* const panel = dynamic_cast<Panel*>(child.get())) {
            panel->setVisible(true);
            return *panel;
        }
    }
    return *content.add(make<Panel>());
}

void UIActive::selectedActive(std::size_t position) {
    const Listed& selected = activeBtnList.at(position);
    for (const auto& [entry, button] : activeBtnList) {
        partOf(button, "img_active_normal")->setVisible(button != selected.button);
        partOf(button, "img_active_selected")->setVisible(button == selected.button);
    }
    // Everything is hidden first, so that only the panel which showPanel turns up is seen.
    for (const auto& panel : widget("img_content")->children()) panel->setVisible(false);

    const int kind = selected.entry.actType;
    // showActivity sees to the title itself; the lines below are for the kinds that have none.
    if (kind == ActivityListEntry::Table) return showActivity(*activityOf(selected.entry));
    widget("img_actuve_title")->setVisible(false);
    if (kind == ActivityListEntry::Notice) {
        showPanel<ActiveNoticeContent>().setData(selected.entry.record);
    } else {
        // Nothing is filled in, so a code entered earlier still stands there when the player comes
        // back.
        showPanel<ActiveExchangeContent>();
    }
}

void UIActive::showActivity(const ActivityRow& activity) {
    switch (activity.uiType) {
        case RowsPanel:
            activeContent = &showPanel<ActiveContent>();
            activeContent->setData(activity);
            // The countdown runs only once the times have come. Before that there is nothing to
            // show, and the answer itself calls updateTime.
            if (mCountdown.isRunning()) updateTime();
            break;
        case GiftPanel: showPanel<ActiveImageContent>().setData(activity); break;
        case PicturePanel: showPanel<ActiveOneImageContent>().setData(activity); break;
        case LinesPanel: showPanel<ActiveImageContentH>().setData(activity); break;
        default: return;
    }
    const bool hasTitle = activity.uiType == RowsPanel || activity.uiType == PicturePanel;
    setPicture(root, "img_actuve_title", hasTitle ? activity.title_icon : "")->setVisible(hasTitle);
    widget("img_actuve_title_bg")->setVisible(hasTitle);
}

void UIActive::requestTime(int triesLeft) {
    constexpr double SecondsToNextTry = 2;
    constexpr double SecondsAStep = 30;
    // A negative "r" leads to another try after 2 seconds. Starting from 4, requests go out with
    // 4, 3, 2 and 1 left, and the call with 0 ends it.
    if (triesLeft == 0) return;
    ask(protocolno::ACTIVE_GET_REMAIN_TIME, Value::list({}),
        [this, triesLeft](const Value& answer) {
            if (whole(answer["r"]) < 0) {
                return runAction(
                    act::sequence(act::wait(SecondsToNextTry),
                                  act::call([this, triesLeft] { requestTime(triesLeft - 1); })));
            }
            timeData = answer["p"];
            // Noted together with the data, since updateTime takes the time passed since then off
            // what was told.
            mToldAt = the<Clock>().wallClock();
            // Called at once, as the countdown's steps are 30 seconds apart.
            updateTime();
            mCountdown.start([this](double) { updateTime(); }, SecondsAStep);
        });
}

void UIActive::updateTime() {
    // Null until an activity with rows has been selected. Later the panel is kept up to date even
    // while it is hidden.
    if (activeContent == nullptr) return;
    activeContent->setTime(timeData, the<Clock>().wallClock() - mToldAt);
}

}  // namespace game
