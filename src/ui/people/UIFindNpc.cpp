/*
 * Leads the player through the lines of a quest's `taskNpc`, one per tap, and then hands him over
 * to the normal dealings with that person. Each tap goes through `goOn`, which either shows the
 * next line or calls `finish`. `finish` lets `ClickEntityMgr` deal with the person, clears the
 * walk and keeps this dialog up until another screen covers it or a second has passed.
 */
#include "src/ui/people/UIFindNpc.h"

#include "src/base/NumberHelpers.h"
#include "src/tables/Tables.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/story/ClickEntityMgr.h"
#include "src/world/story/FindWayMgr.h"
#include "src/world/story/PlotMgr.h"

namespace game {

using namespace engine;

UIFindNpc::UIFindNpc(const Value& arguments)
    : mQuest(the<Tables>().TB_plotQuest.find(whole(arguments["taskId"]))),
      mNpcId(whole(arguments["npcId"])) {}

void UIFindNpc::onEnter() {
    UIBase::onEnter();
    // An empty list has to end here: `showLine` would read past it, and `goOn` would count from 0
    // to 1 and miss the size 0.
    if (mQuest == nullptr || mQuest->taskNpc.empty()) {
        root->setVisible(false);
        return finish();
    }
    widget<Picture>("halfIcon")->setPicture(PlotMgr::getHalfIconPath(std::to_string(mNpcId)));
    whenTapped("bgPanel", [this] { close(); });
    for (const char* place : {"btn", "aboveWords"}) whenTapped(place, [this] { goOn(); });
    showLine();
}

void UIFindNpc::goOn() {
    // With three lines `mLine` runs 0, 1, 2, and the third tap makes it 3, which ends the talk.
    if (++mLine == mQuest->taskNpc.size()) return finish();
    showLine();
}

void UIFindNpc::showLine() {
    const bool isLast = mLine + 1 == mQuest->taskNpc.size();
    setText(root, "strLabel", mQuest->taskNpc[mLine]);
    widget("complete")->setVisible(isLast);
    widget("continue")->setVisible(!isLast);
}

void UIFindNpc::finish() {
    if (const Npc* npc = the<SceneMgr>().getNpcById(mNpcId)) {
        ClickEntityMgr::npcDeal(*npc, false);
    }
    the<FindWayMgr>().cleanWayData();
    the<Touches>().missSecondTap(TalkingPace);
    // One more tap would carry `mLine` past the size, where the comparison in `goOn` no longer
    // stops it.
    for (const char* place : {"btn", "aboveWords"}) widget(place)->setTouchEnabled(false);
    // His answer opens in the place of this talk.
    constexpr double LongestWait = 1;
    setUpdate([this, left = LongestWait](float seconds) mutable {
        left -= seconds;
        if (left > 0 && the<UIMgr>().getTopUI() == this) return;
        stopUpdate();
        close();
    });
}

}  // namespace game
