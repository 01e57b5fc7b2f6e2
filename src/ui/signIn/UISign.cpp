/*
 * Keeps a local copy of the month's sheet and draws the calendar, the buttons and the gift boxes
 * from it. The server's first answer fills the sheet and the date; later answers about a signed
 * day, a made-up day or a taken box change the sheet first and then the widgets concerned. Where
 * an answer is missing or does not fit what is shown, everything is fetched again.
 * `getCurMonthDayId` needs `curDateTime`, so callers must make sure that an answer has come.
 */
#include "src/ui/signIn/UISign.h"

#include "src/base/NumberHelpers.h"
#include "src/state/bag/DTBag.h"
#include "src/state/service/Reminders.h"
#include "src/ui/common/Asking.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/common/lines/Rewards.h"
#include "src/ui/stack/Taps.h"

namespace game {

using namespace engine;

namespace {

using Day = SignSheet::Day;

void addTodayFrame(Widget& cell) {
    constexpr float Beyond = 2;
    const auto frame = createImage("res/ui/GenericUI/com_frame.png");
    frame->setName("imgHightLight");
    const Size drawn = frame->contentSize();
    // The stretched middle is a single pixel at the picture's centre, so the corners keep their
    // size: a 20 by 20 picture gives {10, 10, 1, 1}.
    frame->setNineSlice({drawn.width / 2, drawn.height / 2, 1, 1});
    frame->setContentSize({cell.contentSize().width + Beyond, cell.contentSize().height + Beyond});
    addCentred(cell, frame, 1);
}

}  // namespace

void UISign::onEnter() {
    isNotCheckIfOpenGuide = true;
    UIBase::onEnter();
    whenTapped("btn_exit", [this] { close(); });
    whenTapped("btn_todaySign", [this] { offerTodaySign(); });
    whenTapped("btn_supplySign", [this] { offerSupplySign(); });
    // The order counts: `curSignType` is the tab's index plus 1 and is compared with the boxes'
    // `sign_type`.
    mTabs.emplace(root, std::vector<TabGroup::Tab>{{"btn_continuousSign"}, {"btn_accumulatedSign"}},
                  [this](int) { initListView(); });
    // Draws the boxes before the server has answered, which is why `initListView` copes with an
    // empty `curDateTime`.
    mTabs->choose(0);
    sendGetSignInfo();
}

void UISign::sendGetSignInfo() {
    // The countdown belongs to the old date. `initData` starts it again once a new answer is in.
    mMidnight.stop();
    fetch(protocolno::SIGN_REQUEST_SIGN_DATA, {}, [this](const Value& answer) {
        if (isCallbackSuccess(answer)) initData(answer["p"]);
    });
}

void UISign::initData(const Value& data) {
    // Before the calendar has come, what the guide asks for would bring nothing.
    if (!curDateTime) tellGuide();
    // Sheet and date come before the drawing below, which reads both.
    mSheet = SignSheet::of(data);
    const Time told = amountOf(data["dt"]);
    curDateTime = told > 0 ? told : getSystemTime();
    const DateTime date = localDate(*curDateTime);
    const std::string dateAndClock = sSec2DateTime(*curDateTime);
    setText(root, "lb_date", dateAndClock.substr(0, dateAndClock.find(' ')));
    refreshButtons();
    initListView();
    initDateSignPanel();

    // A second late, so that the day has turned at the server too.
    const Time tomorrow = localTime({date.year, date.month, date.day + 1, 0, 0, 1});
    // At 23:59:50 this gives 11 seconds. The lower bound of 1 keeps the countdown from starting at
    // zero or below.
    mMidnight.start(std::max<Time>(tomorrow - *curDateTime, 1), [this](std::int64_t left) {
        if (left == 0) sendGetSignInfo();
    });
}

/// A run that begins anew would take away what the last one has earned.
void UISign::offerTodaySign() {
    if (!curDateTime) return sendGetSignInfo();
    // Today is marked in a copy, and each box is compared before and after. If one that may be
    // taken now could no longer be taken then, the player is asked first. `mSheet` itself stays as
    // it is until the server confirms.
    SignSheet next = mSheet;
    next.mark(getCurMonthDayId(), Day::Signed);
    const bool isAnyLost = std::ranges::any_of(the<Tables>().TB_sign.inOrder(), [&](auto* box) {
        return mSheet.mayTake(*box) && !next.mayTake(*box);
    });
    if (!isAnyLost) return sendTodaySign();
    // Brings up the boxes for days in a row, which the question is about, behind the dialog.
    mTabs->choose(0);
    askThen(this, "还有连签礼包没领，现在签到就领不到了。仍要签到吗？",
            [this] { sendTodaySign(); });
}

void UISign::sendTodaySign() {
    ask(protocolno::SIGN_SIGN_TODAY, {}, [this](const Value& answer) {
        // With no answer the sheet is fetched again, so that the screen shows what the server
        // holds. A refusal changes nothing here.
        if (isUnanswered(answer)) return sendGetSignInfo();
        if (!isCallbackSuccess(answer)) return;
        refreshAllData(answer["p"]["day"], Day::Signed);
        showRedNotice("签到成功");
    });
}

// False before the first answer; the check on `curDateTime` must stand first, because
// `getCurMonthDayId` dereferences it.
bool UISign::isAnyMissed() const {
    return curDateTime && mSheet.getSupplySignDayId(getCurMonthDayId(), the<Tables>());
}

void UISign::offerSupplySign() {
    constexpr Color PriceYellow{0xff, 0xd4, 0x00};
    // It tells what the next one costs.
    if (isAsking(protocolno::SIGN_REQUEST_SIGN_DATA)) return sendGetSignInfo();
    if (!isAnyMissed()) return;
    // A day that is made up counts there alone.
    if (mTabs->current() != 1) mTabs->choose(1);
    // Remembered so that the confirmation can tell whether the price it showed is still the one
    // for the next day.
    const int madeUp = mSheet.daysThatAre(Day::MadeUp);
    const std::string price = std::to_string(mSheet.getSupplySignCost()) + "元宝";
    askThen(this,
            std::vector<TipLine>{
                {"是否花费", colors::White}, {price, PriceYellow}, {"进行补签？", colors::White}},
            [this, madeUp] {
                // A late answer has made one up while the question stood, and the price may rise.
                if (isAsking(protocolno::SIGN_REQUEST_SIGN_DATA) ||
                    mSheet.daysThatAre(Day::MadeUp) != madeUp) {
                    // Asks anew instead of paying: either a fetch is under way, or the count of
                    // made-up days has changed since the price was shown.
                    return offerSupplySign();
                }
                sendSupplySign();
            });
}

void UISign::sendSupplySign() {
    ask(protocolno::SIGN_SIGN_BEFORE, {}, [this](const Value& answer) {
        if (isUnanswered(answer)) return sendGetSignInfo();
        if (!isCallbackSuccess(answer)) return;
        // The server picks the day and names it in its answer; the request carries none.
        refreshAllData(answer["p"]["day"], Day::MadeUp);
        showRedNotice("补签成功");
    });
}

void UISign::sendGetSignAward(int boxId) {
    ask(protocolno::SIGN_REWARD, Value::table({{"reward_id", boxId}}), [this](const Value& answer) {
        if (isUnanswered(answer)) return sendGetSignInfo();
        if (!isCallbackSuccess(answer)) return;
        // The box is looked up by the id in the answer, not by the one asked for. An id that the
        // table lacks is passed over.
        const SignRow* box = the<Tables>().TB_sign.find(whole(answer["p"]["reward_id"]));
        if (box != nullptr) takeAward(*box);
    });
}

void UISign::takeAward(const SignRow& box) {
    // The sheet must know of the taking before `refreshItem` reads the claim from it.
    mSheet.takeReward(box.id);
    refreshItem(box);
    showRedNotice("领取成功");
    const DTBag& items = the<DTBag>();
    for (const ItemCount& item : box.sign_award) {
        the<Tips>().showRoleTips(
            {{"获得了", colors::White},
             {items.getName(item.id), items.getQualityColor(item.id).value_or(colors::White)},
             {"x" + std::to_string(item.count), colors::White}});
    }
}

void UISign::initDateSignPanel() {
    constexpr int Columns = 7;
    constexpr int Rows = 5;
    Widget& calendar = *widget("Panel_dateSign");
    calendar.removeAllChildren();
    // The pointers are to children of the calendar that have just been removed, so they are
    // dropped with them.
    mCells.clear();
    const Widget& model = *widget("btn_grid");
    const Size room = calendar.contentSize();
    const int days = std::min(GetDayNumOfMonthBySec(*curDateTime), SignSheet::LongestMonth);
    for (int day = 1; day <= days; ++day) {
        Widget* const cell = mCells[day] = calendar.add(model.clone());
        // Centres of a grid of 7 by 5, counted from the upper left. Day 10 has column 2.5 and row
        // 1.5, so it stands at 2.5 / 7 of the width and, as y grows upwards, at 0.7 of the height.
        const float column = (day - 1) % Columns + 0.5f;
        const float row = (day - 1) / Columns + 0.5f;
        cell->setName("day" + std::to_string(day));
        cell->setTag(day);
        cell->setVisible(true);
        cell->setAnchor({0.5f, 0.5f});
        cell->setPosition({room.width * column / Columns, room.height * (1 - row / Rows)});
        setText(cell, "lb_dayID", day);
        refreshGrid(day);
    }
    const int today = getCurMonthDayId();
    // Today gets no frame if it has been made up, or if it has no cell.
    if (mCells.contains(today) && mSheet.stateOf(today) != Day::MadeUp) {
        addTodayFrame(*mCells[today]);
    }
}

void UISign::initListView() {
    const bool isInARow = curSignType() == SignRow::Sign_typeIs::continuous;
    setText(root, "lb_dayDes", isInARow ? "本月已连续签到    天" : "本月已累积签到    天");
    setText(root, "lb_dayNum", curDateTime ? std::to_string(curSignDayNum()) : "");
    ListView& list = *widget<ListView>("ListView_award");
    list.removeAllItems();
    list.jumpToTop();
    // Cleared along with the list's rows, to which it holds bare pointers. Boxes of the other tab
    // are then missing here, and `refreshItem` skips them.
    itemList.clear();
    const Widget& model = *widget("panel_awardItem");
    for (const SignRow* box : the<Tables>().TB_sign.inOrder()) {
        if (box->sign_type != curSignType()) continue;
        const auto row = model.clone();
        row->setName("box" + std::to_string(box->id));
        row->setVisible(true);
        setPicture(row.get(), "img_box", box->box_path);
        setText(row.get(), "lb_des", isInARow ? "连续签到    日礼包" : "累积签到    日礼包");
        setText(row.get(), "lb_day", box->day_num);
        whenTappedIn(row.get(), "btn_reward", [this, id = box->id] { sendGetSignAward(id); });
        list.append(row);
        itemList[box->id] = row.get();
        refreshItem(*box);
    }
    list.layOut();
}

void UISign::refreshAllData(const Value& told, Day state) {
    const int day = whole(told);
    // What is shown is not there yet, or is of a day that has passed while the device slept.
    if (!mCells.contains(day) || (state == Day::Signed && day != getCurMonthDayId())) {
        return sendGetSignInfo();
    }
    // The sheet is marked first, since the count, the buttons, the cell and the boxes are all
    // drawn from it. One day can open several boxes or close them, so each is checked.
    mSheet.mark(day, state);
    setText(root, "lb_dayNum", curSignDayNum());
    refreshButtons();
    refreshGrid(day);
    for (const SignRow& box : the<Tables>().TB_sign) refreshItem(box);
}

void UISign::refreshButtons() {
    setBtnState(widget("btn_supplySign"), isAnyMissed());
    // Needs `curDateTime`; both callers reach this after it has been set. The reminder is cleared
    // here, so it also goes when the server reports today as already signed.
    const bool isSigned = mSheet.stateOf(getCurMonthDayId()) == Day::Signed;
    setBtnState(widget("btn_todaySign"), !isSigned);
    if (isSigned) the<Reminders>().clearRemindFlag();
}

void UISign::refreshGrid(int day) {
    Widget* const cell = mCells.at(day);
    const Day state = mSheet.stateOf(day);
    cell->setHighlighted(state != Day::Unsigned);
    partOf(cell, "img_sign")->setVisible(state == Day::Signed);
    partOf(cell, "img_supply")->setVisible(state == Day::MadeUp);
}

void UISign::refreshItem(const SignRow& box) {
    const auto row = itemList.find(box.id);
    if (row == itemList.end()) return;
    // A taken box shows as taken whatever `mayTake` says; that result matters for the others.
    const Claim untaken = mSheet.mayTake(box) ? Claim::Ready : Claim::NotYet;
    showClaim(*partOf<Button>(row->second, "btn_reward"),
              mSheet.getIsHasReward(box.id) ? Claim::Taken : untaken);
}

}  // namespace game
