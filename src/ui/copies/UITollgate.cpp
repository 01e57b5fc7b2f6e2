/*
 * Sorts the offered chapters into open ones, which get a page each, and the first closed one,
 * which supplies the hint for when nothing is open. showChapter and select keep the state that the
 * buttons act on: mPage is the page in view and mCopy the copy that challenge and sweep send to
 * the server. A page must be current before a copy on it can be selected, because select looks for
 * the cell on mPage. News of quests, passed copies and levels runs through onProgress, which
 * redraws the cells and selects the same copy again.
 */
#include "src/ui/copies/UITollgate.h"

#include <algorithm>

#include "engine/widget/Widgets.h"
#include "src/base/NumberHelpers.h"
#include "src/net/NativeCalls.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/rules/quests/QuestRules.h"
#include "src/state/bag/DTBag.h"
#include "src/state/copies/CacheFuben.h"
#include "src/state/quests/CacheTask.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/common/lines/Rewards.h"
#include "src/ui/copies/CopyCell.h"
#include "src/ui/copies/Refusals.h"
#include "src/ui/stack/Taps.h"
#include "src/world/story/FindWayMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr int CopiesInRow = 4;
constexpr int StarsToSweep = 3;
constexpr int ManyRuns = 5;
// A sweep that nothing has ended by then no longer holds up the next.
constexpr double SecondsForSweep = 10;

// A given table is taken as it stands, in its order and even when it is empty. Otherwise the
// chapters of the doors are gathered and sorted first, since std::unique drops only equal
// neighbours: {3, 1} and {1, 2} become 1, 1, 2, 3 and then 1, 2, 3.
std::vector<int> offeredChapters(const Value& list) {
    std::vector<int> ids;
    if (list.isTable()) {
        for (const auto& [place, id] : list.entries()) ids.push_back(whole(id));
        return ids;
    }
    for (const DoorRow& door : the<Tables>().TB_door) {
        ids.insert(ids.end(), door.charpterList.begin(), door.charpterList.end());
    }
    std::ranges::sort(ids);
    ids.erase(std::unique(ids.begin(), ids.end()), ids.end());
    return ids;
}

bool isChapterOpen(const GamecharpterRow& chapter) {
    // A preFubenId of 0 asks for no earlier copy.
    return the<DTRole>().mLevel >= chapter.needRoleLevel &&
           (chapter.preFubenId == 0 || the<CacheFuben>().isPassedFuBen(chapter.preFubenId));
}

/// "先通关26级的「等郎桥」"
std::string whatOpens(const GamecharpterRow& chapter) {
    const GamelevelRow* before = the<Tables>().TB_gamelevel.find(chapter.preFubenId);
    // For a closed chapter with no earlier copy left to pass, the level is what is missing. If
    // both are missing the copy is named first, with the level that the copy itself needs.
    if (before == nullptr || the<CacheFuben>().isPassedFuBen(before->fubenID))
        return std::to_string(chapter.needRoleLevel) + "级之后再来";
    return "先通关" + std::to_string(before->needRoleLevel) + "级的「" + before->fubenName + "」";
}

std::vector<const GamelevelRow*> copiesOf(const GamecharpterRow& chapter) {
    std::vector<const GamelevelRow*> copies;
    for (const int id : chapter.charpterLevelID) {
        // An id without a row in the table is left out, so the result can be empty even if the
        // chapter lists ids.
        if (const auto* copy = the<Tables>().TB_gamelevel.find(id)) copies.push_back(copy);
    }
    return copies;
}

/// Its lower left corner.
Point placeOfCopy(int index, Size cell, Size area) {
    constexpr float Gap = 20;
    constexpr float Margin = 10;
    // y grows upwards, so rows are counted down from the top of the area. In an area 300 high with
    // cells of 100 by 100, index 5 is column 1 of row 1: x = 10 + 120 = 130 and y = 300 - 120 -
    // 100 = 80.
    return {
        Margin + (cell.width + Gap) * static_cast<float>(index % CopiesInRow),
        area.height - (cell.height + Gap) * static_cast<float>(index / CopiesInRow) - cell.height};
}

}  // namespace

UITollgate::UITollgate(const Value& arguments)
    : mCopy(the<Tables>().TB_gamelevel.find(whole(arguments["level"]))) {
    for (const int id : offeredChapters(arguments["chapters"])) {
        const GamecharpterRow* chapter = the<Tables>().TB_gamecharpter.find(id);
        // showChapter takes the front of a chapter's copies, so a chapter without one must not get
        // into mChapters.
        if (chapter == nullptr || copiesOf(*chapter).empty()) continue;
        if (isChapterOpen(*chapter)) {
            mChapters.push_back(chapter);
        } else if (mClosed == nullptr) {
            mClosed = chapter;
        }
    }
}

void UITollgate::onEnter() {
    UIBase::onEnter();
    whenTapped("tollgate_back_btn", [this] { leave(); });
    for (const char* arrow : {"page_previous", "page_next"}) {
        widget(arrow)->setVisible(mChapters.size() > 1);
    }
    widget("nothingOpen")->setVisible(mChapters.empty());
    if (mClosed) setText(widget("nothingOpen"), "hint", whatOpens(*mClosed));
    // From here on there is at least one page. Without one mPages stays null, so the handlers that
    // use it are not set up.
    if (mChapters.empty()) return;

    mPages = widget<PageView>("pageView_tollgate");
    for (const GamecharpterRow* chapter : mChapters) addPage(*chapter);
    mPages->setPageListener([this](int page) {
        // showChapter sets mPage before turnTo scrolls, so this passes over a page turned by an
        // arrow and answers a swipe.
        if (page != mPage) showChapter(page);
    });
    whenTapped("page_previous", [this] { turnTo(mPage - 1); });
    whenTapped("page_next", [this] { turnTo(mPage + 1); });

    // Without a known copy the search is for chapter 0. If the chapter is not among the open ones,
    // the first page is shown with its own first copy.
    const auto wanted = std::ranges::find(mChapters, mCopy ? mCopy->belongChapterId : 0,
                                          &GamecharpterRow::charpterID);
    if (wanted == mChapters.end()) {
        showChapter(0);
    } else {
        showChapter(static_cast<int>(wanted - mChapters.begin()), mCopy);
    }
    mPages->scrollToPage(mPage);
    constexpr double FadeSeconds = 0.4;
    casecadeFadeInNode(mPages, FadeSeconds);
    // A sweep may end a quest or bring a level, and the stars may be told late.
    for (const char* event : {CacheTask::CHANGED, CacheFuben::PASSED, DTRole::LEVEL_UP})
        the<NotifyMgr>().reg(event, callback<&UITollgate::onProgress>(this));
}

void UITollgate::onProgress() {
    for (const GamecharpterRow* chapter : mChapters) {
        for (const GamelevelRow* copy : copiesOf(*chapter)) {
            if (auto* cell = findNodeByName<Widget>(mPages, nameOfCopyCell(*copy)))
                showProgress(*cell, *copy);
        }
    }
    // Selecting the same copy again renews what depends on level and stars: the challenge button,
    // the needed level and the sweep buttons.
    select(*mCopy);
}

void UITollgate::addPage(const GamecharpterRow& chapter) {
    const auto page = loadPart("res/ui/charpterInfo.json");
    page->setTag(chapter.charpterID);
    Widget* const area = partOf(page.get(), "fubenPanel");
    const Widget* const model = partOf(page.get(), "fuben_model");
    int index = 0;
    for (const GamelevelRow* copy : copiesOf(chapter)) {
        Widget* const cell = area->add(makeCopyCell(*model, *copy));
        cell->setPosition(placeOfCopy(index++, cell->contentSize(), area->contentSize()));
        // The copy is captured as a pointer to its table row, and the choice falls when the finger
        // goes down, not when it lifts.
        whenTouched(cell, [this, copy](Widget&, TouchPhase phase) {
            if (phase == TouchPhase::Began) select(*copy);
        });
    }
    // The tale has the room of the second row of copies.
    partOf(page.get(), "tale")->setVisible(index <= CopiesInRow);
    setText(page.get(), "chapterName", chapter.charpterName);
    setText(page.get(), "chapterTale", chapter.charpterDesc);
    whenTappedIn(page.get(), "tiaozhanBtn", [this] { challenge(); });
    whenTappedIn(page.get(), "saodang_btn", [this] { sweep(1); });
    whenTappedIn(page.get(), "saodang5_btn", [this] { sweep(ManyRuns); });
    mPages->addPage(page);
}

void UITollgate::turnTo(int index) {
    // Clamping makes an arrow at either end stay where it is: from page 0, previous asks for -1
    // and gets 0.
    showChapter(std::clamp(index, 0, mPages->pageCount() - 1));
    mPages->scrollToPage(mPage);
}

void UITollgate::showChapter(int index, const GamelevelRow* copy) {
    // This comes first because select searches the page that mPage names.
    mPage = index;
    widget("page_previous")->setBright(index > 0);
    widget("page_next")->setBright(index < mPages->pageCount() - 1);
    showNumber(*mChapters.at(index));
    select(copy ? *copy : *copiesOf(*mChapters.at(index)).front());
}

void UITollgate::showNumber(const GamecharpterRow& chapter) {
    // Three cases: above 0 the numeral is shown between its words, 0 is the prologue, and a text
    // that gives no number comes out as -1 and is shown as written.
    const int number = whole(Value(chapter.charpterNum), -1);
    setText(root, "word_xu", number == 0 ? "序章" : chapter.charpterNum)->setVisible(number <= 0);
    widget("word_di")->setVisible(number > 0);
    auto* const numeral = widget<DigitLabel>("word_num");
    numeral->setVisible(number > 0);
    // The strip of numerals begins with 一.
    numeral->setText(std::to_string(number - 1));
}

void UITollgate::select(const GamelevelRow& copy) {
    const Widget* const page = mPages->page(mPage);
    // A page that is still sliding out takes touches too.
    const Node* const cell = findNodeByName(page, nameOfCopyCell(copy));
    if (cell == nullptr) return;
    mCopy = &copy;
    // The old frame may be on another page, and is held weakly, so it is tested before it is
    // hidden.
    if (mFrame) mFrame->setVisible(false);
    mFrame = partOf(cell, "select_frame");
    mFrame->setVisible(true);

    const bool isOfLevel = the<DTRole>().mLevel >= copy.needRoleLevel;
    partOf(page, "tiaozhanBtn")->setVisible(isOfLevel);
    setText(page, "needLevel", levelAhead(copy.needRoleLevel))->setVisible(!isOfLevel);
    for (const char* button : {"saodang_btn", "saodang5_btn"}) {
        offer(*partOf(page, button), the<CacheFuben>().getFubenStar(copy.fubenID) >= StarsToSweep);
    }
    setText(page, "copyTitle", copy.fubenNum + " · " + copy.fubenName);
    setText(page, "copyTale", copy.fubenDesc);
    setText(page, "needEnergy", copy.energy);
    std::vector<ItemCount> rewards;
    for (const int item : copy.FubenRewards) {
        // Items meant for another profession are left out; the rest are shown with a count of 1.
        if (the<DTBag>().isForOwnProfession(item)) rewards.push_back({item, 1});
    }
    showRewards(*partOf(page, "reward_panel"), rewards);
}

void UITollgate::challenge() {
    if (!hasEnergyFor(mCopy->energy)) return;
    if (send(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, Value::table({{"id", mCopy->fubenID}})))
        the<NativeCalls>().setCopyBegin(mCopy->fubenName);
}

void UITollgate::sweep(int runs) {
    // The running timer is the lock. It starts only if the request went out, and ends on a
    // refusal, after ten seconds, or when UISwap calls endSweep as it is closed. A successful
    // answer leaves it running, so the result is seen before another sweep is sent.
    if (mSweeping.isRunning()) return;
    const bool isSent = ask(protocolno::COMMON_SCENE_MOPUP,
                            Value::table({{"chapter_id", mCopy->fubenID}, {"num", runs}}),
                            [this](const Value& answer) {
                                if (!isCallbackSuccess(answer)) endSweep();
                            });
    if (isSent) mSweeping.start([this](double) { endSweep(); }, SecondsForSweep);
}

void UITollgate::leave() {
    close();
    the<FindWayMgr>().changeTask();
}

}  // namespace game
