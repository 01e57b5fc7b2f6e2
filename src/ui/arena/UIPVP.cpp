/*
 * Draws the arena screen from what `DTPVP` holds and sends the player's wishes back through it.
 * `onEnter` wires the buttons, draws once and registers for news; `RENEWED` and `TOLD` then run
 * the same `onRenewed`, which redraws standing, rivals and records and starts the count to the pay
 * again. Choosing a rival sends nothing: it keeps his ranking, which `start` sends later, and a
 * redraw of the rivals drops it.
 */
#include "src/ui/arena/UIPVP.h"

#include <algorithm>

#include "engine/draw/TextureCache.h"
#include "src/base/TimeHelpers.h"
#include "src/state/challenges/RankLists.h"
#include "src/state/guide/NewGuideMgr.h"
#include "src/state/role/DTRole.h"
#include "src/tables/Tables.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/chat/UIItemSelect.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr std::size_t RivalCells = 5;
/// The guide points at the last of them.
constexpr std::size_t RivalsForTheGuide = 4;
constexpr std::size_t MostRecordRows = 200;

/// By the device's clock, and until the server's has struck too.
Time secondsUntilPay() {
    // Seconds since midnight, as `now` is. The clock is read `Tolerance` early, so the count ends
    // that much after nine in the evening.
    constexpr Time PayHour = 21 * 3600;
    const DateTime date = localDate(getSystemTime() - Countdown::Tolerance);
    const Time now = date.hour * 3600 + date.min * 60 + date.sec;
    // From nine on, the count runs to the next day's pay: 20:00 gives 3600, 22:00 gives 86400 -
    // 3600 = 82800. Exactly 21:00 gives a whole day, so the result is never 0.
    return now < PayHour ? PayHour - now : SecondsOfDay - (now - PayHour);
}

// The first band that holds the ranking counts, with both its ends included. A ranking outside the
// bands gets an empty text, which leaves the label blank.
std::string payOf(int ranking) {
    for (const ArenaErewardRow& band : the<Tables>().TB_arena_ereward) {
        if (ranking < band.minRank || ranking > band.maxRank) continue;
        return "第" + std::to_string(ranking) + "名奖励: " + std::to_string(band.money) + "金币, " +
               std::to_string(band.duelPoint) + "竞技点";
    }
    return "";
}

// The sign picks the words and the amount gives the number: 12 reads as risen to 12, -12 as fallen
// to 12, and 0 as unchanged.
std::string rankChangeText(int change) {
    if (change == 0) return "排名不变.";
    return (change > 0 ? "排名升至" : "排名降至") + std::to_string(std::abs(change)) + "名";
}

/// One sentence, in which the other's name can be tapped.
std::shared_ptr<Widget> recordRow(const DTPVP::Fight& fight) {
    constexpr Color Cyan{0, 255, 255};
    const auto say = [](const std::string& words, Color color) {
        return createLabel(words, 20, color);
    };
    const auto you = say("你", Cyan);
    const auto other = say(fight.player_name, {237, 199, 113});
    other->setName("recordName");
    other->setTouchEnabled(true);
    // The handler keeps its own copy of the fight, so a tap does not depend on the list from which
    // the row was made.
    addCallBackToGUIButton(other.get(), [fight](Widget& name) {
        UIItemSelect::showSelectView({fight.player_id, fight.player_name},
                                     name.toWorld({name.contentSize().width, 0}));
    });

    auto row = make<Panel>(Size{450, 30});
    float x = 5;
    // The challenger is named first, so `you` and `other` change ends with `isChallenger`. Victory
    // and change of rank are told from the player's side either way.
    for (const auto& text :
         {fight.isChallenger ? you : other, say("对", Cyan), fight.isChallenger ? other : you,
          say("发起挑战.你", Cyan),
          fight.isWon ? say("战胜了!", colors::Green) : say("战败了!", colors::Red),
          say(rankChangeText(fight.c_rank), Cyan)}) {
        text->setAnchor({0, 0.5f});
        text->setPosition({x, 20});
        // Lays the pieces end to end: each one starts where the widths before it have led, the
        // first at 5.
        x += row->add(text)->contentSize().width;
    }
    return row;
}

}  // namespace

void UIPVP::onEnter() {
    UIBase::onEnter();
    UIItemSelect::closeAtTouchOn(*this);
    whenTapped("btnReturn", [this] { close(); });
    whenTapped("btnStart", [this] { start(); });
    whenTapped("btnPoint", [] { the<DTPVP>().sendGetShop(); });
    whenTapped("btnRank",
               [] { the<UIMgr>().openByType("UIRanking", static_cast<int>(RankType::Arena)); });
    // Draws what is there already, so the screen is filled without waiting for the first event.
    onRenewed();
    for (const char* event : {DTPVP::RENEWED, DTPVP::TOLD}) {
        the<NotifyMgr>().reg(event, callback<&UIPVP::onRenewed>(this));
    }
    // A purchase changes just the points here. Redrawing everything would also lose the rival the
    // player has chosen.
    the<NotifyMgr>().reg(DTPVP::BOUGHT, callback<&UIPVP::updateLabPoint>(this));
    mNewDay.startDaily([] { the<DTPVP>().renewPlayers(); });
    showPower();
    the<NotifyMgr>().reg(DTRole::POWER_CHANGED, callback<&UIPVP::showPower>(this));

    // Judged once, on entering. With three rivals or fewer the fourth cell is hidden, and the
    // guide would point at nothing.
    if (the<DTPVP>().people.size() >= RivalsForTheGuide) {
        tellGuide();
    } else {
        the<NewGuideMgr>().breakGuideAndSend();
    }
}

void UIPVP::dealloc() {
    UIItemSelect::closeSelectView();
}

void UIPVP::onRenewed() {
    showStanding();
    showRivals();
    showRecords();
    countToPay();
}

void UIPVP::countToPay() {
    mUntilPay.start(secondsUntilPay(), [this](std::int64_t left) {
        // The count includes the `Tolerance` added by `secondsUntilPay`. The label takes it off
        // again, to show the time until nine, and stands at zero for the rest instead of going
        // below it.
        const Time shown = std::max(left - Countdown::Tolerance, Time());
        setText(root, "labTime", "距离发奖时间: " + clockText(shown));
        // The count is not started again here. That is left to `onRenewed`, once news of the
        // players comes in.
        if (left == 0) the<DTPVP>().renewPlayers();
    });
}

void UIPVP::updateLabPoint() {
    setText(root, "labPoint", the<DTPVP>().player_info.point);
}

void UIPVP::showPower() {
    setText(root, "labFight", the<DTRole>().mFight);
}

void UIPVP::showStanding() {
    const DTPVP::PlayerInfo& own = the<DTPVP>().player_info;
    setText(root, "labName", own.player_name);
    setText(root, "myName", own.player_name);
    setText(root, "labLv", own.player_lv);
    setText(root, "labRank", own.ranking);
    setText(root, "myRank", own.ranking);
    setText(root, "labBestRank", own.h_ranking);
    setText(root, "labSurplus", own.c_times);
    setText(root, "labAward", payOf(own.ranking));
    setPicture(root, "imgRole1", DTRole::getProfessionTextureByProfession(own.profession));
    // Turned towards the rival.
    Picture* const portrait =
        setPicture(root, "myPortrait", DTRole::getProfessionPortrait(own.profession));
    // Taken from the vertical scale, which this line leaves alone. Negating the horizontal one
    // would turn him back at every second redraw.
    portrait->setScaleX(-portrait->scaleY());
    updateLabPoint();
}

void UIPVP::showRivals() {
    const std::vector<DTPVP::Rival>& people = the<DTPVP>().people;
    widget("noRivals")->setVisible(people.empty());
    widget<ListView>("listRank")->removeAllItems();
    // The new cells carry no mark, and a ranking may belong to someone else by now. Without this,
    // `start` would challenge a rival whom the screen no longer shows as chosen.
    mChosenRanking.reset();
    showFoe(false);
    // Held until the function returns, so it spans the loading of all the cells below.
    const TextureFormatScope fullColour;
    // Five cells are made however many rivals there are. With three, cells 4 and 5 are hidden and
    // stay unfilled; rivals beyond the fifth are not shown.
    for (std::size_t index = 0; index < RivalCells; ++index) {
        const auto cell = loadPart("res/ui/UIPVPRole.json");
        cell->setName("rival");
        cell->setTag(static_cast<int>(index) + 1);
        cell->setVisible(index < people.size());
        widget<ListView>("listRank")->addContent(cell, 0);
        if (index >= people.size()) continue;
        const DTPVP::Rival& rival = people[index];
        setPicture(cell.get(), "imgRole", DTRole::getProfessionHeadByProfession(rival.profession));
        setText(cell.get(), "labName", rival.player_name);
        setText(cell.get(), "labLv", rival.player_lv);
        setText(cell.get(), "labFight", rival.fight);
        setText(cell.get(), "labRank", rival.ranking);
        // `rival` refers into the list of `DTPVP`, which may be filled anew. The handler therefore
        // captures a copy.
        addCallBackToGUIButton(cell.get(),
                               [this, rival](Widget& tapped) { choose(tapped, rival); });
    }
}

void UIPVP::choose(Widget& cell, const DTPVP::Rival& rival) {
    // The old mark goes before the new one is set, so that a second tap on the same cell leaves it
    // marked. The handle is weak and is tested, since a redraw takes the former cells away.
    if (mChosenCell) partOf(mChosenCell.get(), "imgRoleSelect")->setVisible(false);
    partOf(&cell, "imgRoleSelect")->setVisible(true);
    mChosenCell = &cell;
    mChosenRanking = rival.ranking;
    setText(root, "foeName", rival.player_name);
    setPicture(root, "imgRole2", DTRole::getProfessionTextureByProfession(rival.profession));
    setPicture(root, "foePortrait", DTRole::getProfessionPortrait(rival.profession));
    showFoe(true);
}

void UIPVP::showFoe(bool isChosen) {
    widget("noFoe")->setVisible(!isChosen);
    for (const char* part : {"foeName", "imgRole2", "foePortrait"}) {
        widget(part)->setVisible(isChosen);
    }
}

void UIPVP::start() {
    // The ranking is empty until a cell is tapped and again after each redraw of the rivals. Then
    // the player gets a notice and no request goes out.
    if (!mChosenRanking) return showRedNotice("请选择挑战对象", 1.5);
    the<DTPVP>().sendFight(*mChosenRanking);
}

void UIPVP::showRecords() {
    const std::vector<DTPVP::Fight>& record = the<DTPVP>().record;
    auto* const list = widget<ListView>("listRec");
    list->removeAllItems();
    // The last entry of `record` comes first: of three, the indices 2, 1 and 0 are drawn in that
    // order. Beyond 200 rows, the entries at the front of the vector are left out.
    for (std::size_t age = 0; age < std::min(record.size(), MostRecordRows); ++age) {
        list->addContent(recordRow(record[record.size() - 1 - age]), 0);
    }
    widget("noRecord")->setVisible(record.empty());
}

}  // namespace game
