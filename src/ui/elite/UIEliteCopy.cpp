/*
 * Fills two linked lists and a detail view from the table rows and from what the server has told
 * EliteMgr. Choosing a chapter refills the list of levels and chooses one of them; choosing a
 * level shows its costs, rewards, records and boss and makes it the one that challenge sends. The
 * level asked for in EliteMgr steers both first choices and is put back there when a challenge is
 * sent. Repeated choices of the same chapter or level return early.
 */
#include "src/ui/elite/UIEliteCopy.h"

#include <algorithm>
#include <utility>

#include "engine/widget/Widgets.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/rules/items/ItemCatalogue.h"
#include "src/state/challenges/EliteMgr.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/copies/Refusals.h"
#include "src/ui/items/ItemDetail.h"

namespace game {

using namespace engine;

namespace {

constexpr int MostEliteStars = 3;

bool isEliteListed(int levelId) {
    // Both are needed: the server's state alone is not enough, since fillEliteLevel uses the table
    // row without testing for it.
    return the<EliteMgr>().eliteData.contains(levelId) && the<Tables>().TB_creamlevel.has(levelId);
}

void fillEliteLevel(Widget& entry, int levelId) {
    const CreamlevelRow& level = *the<Tables>().TB_creamlevel.find(levelId);
    // A level that is too high is drawn dark but can still be chosen; challenge is where the level
    // is checked.
    const bool isTooHigh = level.needLevel > the<DTRole>().mLevel;
    constexpr Color Dark{50, 50, 50};
    setPicture(&entry, "KnobbleIcon", level.gamecopyicon)
        ->setColor(isTooHigh ? Dark : colors::White);
    const Color ink = isTooHigh ? colors::Dim : colors::White;
    setText(&entry, "needLv", "LV " + std::to_string(level.needLevel))->setColor(ink);
    setText(&entry, "levelName", level.fubenName)->setColor(ink);
}

/// The first of `items` in the cell with that number.
void showEliteReward(const Widget& root, const std::string& cell,
                     const std::vector<ItemCount>& items) {
    Widget* const frame = partOf(&root, "itemBg" + cell);
    frame->setVisible(!items.empty());
    if (items.empty()) return;
    const ItemCount item = items.front();
    setPicture(&root, "itemBg" + cell, ItemCatalogue().getQualityTexture(item.id));
    setText(frame, "itemNum" + cell, item.count);
    // The handler keeps its own copy of the item, so it does not depend on the list passed in.
    addCallBackToGUIButton(setPicture(frame, "item" + cell, ItemCatalogue().getIcon(item.id)),
                           [item](Widget&) { showItem({.item = {.itemID = item.id}}); });
}

}  // namespace

// Takes the wish and clears it, so a later screen that nobody asked a level for begins with the
// first.
UIEliteCopy::UIEliteCopy() : selectFubenID(std::exchange(the<EliteMgr>().selectFubenID, 0)) {}

void UIEliteCopy::onEnter() {
    UIBase::onEnter();
    whenTapped("returnBtn", [this] { close(); });
    whenTapped("challengeBtn", [this] { challenge(); });
    mBoss.emplace(*widget("bgArmature"));
    mChapters.emplace(
        *widget<ListView>("chapterList"), *loadPart("res/ui/EliteChapterItem.json"),
        [this](Widget& entry, RowList::Id id, int) { fillChapter(entry, static_cast<int>(id)); });
    mLevels.emplace(
        *widget<ListView>("knobbleList"), *loadPart("res/ui/EliteKnobbleItem.json"),
        [](Widget& entry, RowList::Id id, int) { fillEliteLevel(entry, static_cast<int>(id)); });
    mLevels->whenSelected([this](RowList::Id id) { selectLevel(static_cast<int>(id)); },
                          "konbbleS");

    std::vector<RowList::Id> listed;
    int first = 0;
    for (const CreamchapterRow* chapter : the<Tables>().TB_creamchapter.byId()) {
        const std::vector<int>& levels = chapter->fubenID;
        // The first level of a chapter decides whether the chapter is listed, so a listed chapter
        // has at least one level to show.
        if (levels.empty() || !isEliteListed(levels.front())) continue;
        // The first listed chapter is the default, and a later one replaces it if it holds the
        // wanted level. With chapters 1, 2 and 3 listed and the level in 3, first goes from 1 to
        // 3.
        if (listed.empty() || std::ranges::count(levels, selectFubenID) > 0) {
            first = chapter->chapterID;
        }
        listed.push_back(chapter->chapterID);
    }
    mChapters->show(listed);
    if (!listed.empty()) selectChapter(first);
    tellGuide();
}

void UIEliteCopy::fillChapter(Widget& entry, int chapterId) {
    const CreamchapterRow& chapter = *the<Tables>().TB_creamchapter.find(chapterId);
    setText(&entry, "name", chapter.chapterName);
    // The chosen chapter is the one that is not bright, so a change of mChapterId shows only once
    // the rows are filled again.
    partOf(&entry, "btnBg")->setBright(chapterId != mChapterId);
    entry.setCascading(true);
    entry.setColor(chapter.needLevel > the<DTRole>().mLevel ? colors::Dim : colors::White);
    addCallBackToGUIButton(&entry, [this, chapterId](Widget&) { selectChapter(chapterId); });
}

void UIEliteCopy::selectChapter(int chapterId) {
    // The new id is stored before the refresh, because fillChapter compares each row with it.
    if (std::exchange(mChapterId, chapterId) == chapterId) return;
    mChapters->refresh();
    std::vector<RowList::Id> listed;
    int first = 0;
    for (const int id : the<Tables>().TB_creamchapter.find(chapterId)->fubenID) {
        if (!isEliteListed(id)) continue;
        // The same rule as for chapters: the first listed level, unless the wanted one follows.
        // The wish is kept, so coming back to its chapter chooses it again.
        if (listed.empty() || id == selectFubenID) first = id;
        listed.push_back(id);
    }
    mLevels->show(listed);
    mLevels->select(first);
    // selectLevel ignores a level that is already shown, so it does not matter if the selection
    // above has led there too.
    selectLevel(first);
}

void UIEliteCopy::selectLevel(int levelId) {
    const CreamlevelRow* level = the<Tables>().TB_creamlevel.find(levelId);
    // mLevel changes within this test, and showRecords below relies on it being the new level.
    if (level == nullptr || std::exchange(mLevel, level) == level) return;
    setText(root, "fubenName", level->fubenName);
    setText(root, "needPhysical", level->energy);
    setText(root, "recommendedFighting", level->recommendFighting);
    showEliteReward(*root, "1", level->first_through);
    showEliteReward(*root, "2", level->first_reward);
    showRecords();
    setBtnState(widget("challengeBtn"), true);
    mBoss->show(level->monsterid, level->monsterdata);
}

void UIEliteCopy::showRecords() {
    const auto& states = the<EliteMgr>().eliteData;
    const auto found = states.find(mLevel->fubenID);
    const int stars = found == states.end() ? 1 : found->second.star;
    for (int star = 1; star <= MostEliteStars; ++star) {
        // With two stars, star1 and star2 are shown and star3 is hidden.
        widget("star" + std::to_string(star))->setVisible(star <= stars);
    }
    if (found == states.end()) return;
    const EliteCopyState& state = found->second;
    setText(root, "remainCount", state.left_times);
    // A missing time means that there is no record yet, which is not the same as a time of zero.
    setText(root, "myRecord", state.my_min_time ? minutesText(*state.my_min_time) : "无");
    setText(root, "maxRecord",
            state.min_time ? state.recordHolder + " " + minutesText(*state.min_time) : "无");
    // The first mark needs a time of his own, however many stars it brought; the second needs all
    // three.
    widget("hasRewardIcon")->setVisible(state.my_min_time.has_value());
    widget("hasRewardIcon2")->setVisible(state.star == MostEliteStars);
}

void UIEliteCopy::challenge() {
    // The order matters: the null test guards the two that follow, and the tries are looked at
    // only when level and energy suffice.
    if (mLevel == nullptr || !hasLevelFor(mLevel->needLevel) || !hasEnergyFor(mLevel->energy)) {
        return;
    }
    // An unknown number of tries does not hold him back; the server then decides.
    if (const auto tries = the<EliteMgr>().remain_times; tries && !hasTriesLeft(*tries)) {
        // With a new day there may be some again.
        ask(protocolno::PUSH_CREAM_INSTANCE_INFO, {}, [this](const Value& answer) {
            if (!isCallbackSuccess(answer)) return;
            // The answer renews the data and the records but starts no challenge; that takes
            // another tap, which checks the new number.
            the<EliteMgr>().setEliteData(answer["p"]);
            showRecords();
        });
        return;
    }
    // Remembered so that the next screen to be made begins on this level.
    the<EliteMgr>().selectFubenID = mLevel->fubenID;
    ask(protocolno::CHANLLENGE_CREAM_INSTANCE, Value::table({{"copy_id", mLevel->fubenID}}),
        isCallbackSuccess);
}

}  // namespace game
