#pragma once

#include <map>
#include <optional>

#include "src/base/TimeHelpers.h"
#include "src/rules/signIn/SignSheet.h"
#include "src/ui/common/lists/TabGroup.h"
#include "src/ui/common/motion/Countdown.h"
#include "src/ui/stack/UIBase.h"

namespace game {

struct SignRow;

/// The month's sign-in: its calendar, today's signature, making up a missed day for ingots, and the
/// gift boxes for days in a row and days in all. The server is asked at each opening, and again
/// when midnight passes.
class UISign : public UIBase {
protected:
    void onEnter() override;

private:
    void sendGetSignInfo();
    void initData(const engine::Value& data);
    void offerTodaySign();
    void sendTodaySign();
    bool isAnyMissed() const;
    void offerSupplySign();
    void sendSupplySign();
    void sendGetSignAward(int boxId);
    void takeAward(const SignRow& box);

    void initDateSignPanel();
    void initListView();
    /// Takes in the day that an answer names.
    void refreshAllData(const engine::Value& day, SignSheet::Day state);
    void refreshButtons();
    void refreshGrid(int day);
    void refreshItem(const SignRow& box);

    /// The `sign_type` of the chosen tab, and the days that count for it.
    int curSignType() const { return mTabs->current() + 1; }
    int curSignDayNum() const { return mSheet.getDayNumBySignType(curSignType()); }
    int getCurMonthDayId() const { return localDate(*curDateTime).day; }

    SignSheet mSheet;
    /// The server's time, or the device's if it tells none; none before it has answered.
    std::optional<Time> curDateTime;
    std::optional<TabGroup> mTabs;
    /// The cells by their day, and the rows of the chosen tab by their box.
    std::map<int, engine::Widget*> mCells;
    std::map<int, engine::Widget*> itemList;
    Countdown mMidnight;
};

}  // namespace game
