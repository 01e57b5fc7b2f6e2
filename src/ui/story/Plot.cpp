/*
 * Runs a chain of plot rows from the screen's update clock. When intervalTime has run out, update
 * looks up the row that plotindex names, stores its wait and its successor, and calls the function
 * that actions lists for its word. Those functions pass the work on to the cast, the camera, the
 * overlay or a cartoon. A tap, the end of a played action and a closed cartoon bring the next row
 * forward by setting intervalTime to zero. PlotMgr's play number tells whether the running
 * cut-scene is still this screen's own.
 */
#include "src/ui/story/Plot.h"

#include <algorithm>

#include "engine/input/Keys.h"
#include "engine/scene/Director.h"
#include "src/base/NumberHelpers.h"
#include "src/base/config.h"
#include "src/ui/people/UIFindNpc.h"
#include "src/ui/stack/UIMgr.h"
#include "src/ui/story/BulleItem.h"
#include "src/ui/story/PlotCartoon.h"
#include "src/ui/story/PlotDialogue.h"
#include "src/world/entity/Entity.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/story/PlotMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr double TouchLockSeconds = 0.75;
constexpr double QuickFade = 0.1;
/// A nought too many holds nobody in a cut-scene.
constexpr double LongestRow = 60;

void shakeScene() {
    if (MapScene* map = the<SceneMgr>().getMap()) map->stage().playEffectShack();
}

void bindView(const PlotView& view) {
    if (MapScene* map = the<SceneMgr>().getMap()) map->camera().bindView(view.entity, view.seconds);
}

void bindViewToPoint(const PlotViewPoint& view) {
    if (MapScene* map = the<SceneMgr>().getMap()) {
        map->camera().bindViewToPoint({static_cast<float>(view.x), static_cast<float>(view.y)},
                                      view.seconds);
    }
}

// The time scale is reset even when there is no map, since a row may have changed it before the
// scene went.
void restoreViewAndTime() {
    if (MapScene* map = the<SceneMgr>().getMap()) {
        map->camera().unbindView();
        map->bindViewToCurrentPlayer();
    }
    the<Director>().setTimeScale(1);
}

}  // namespace

// clang-format off
const std::map<std::string, Plot::Action>& Plot::actions() {
    using Row = const PlotRow&;
    // For words that are accepted without effect. Unlike an unknown word, they still renew the
    // touch lock in update.
    constexpr Action nothing = [](Plot&, Row) {};
    static const std::map<std::string, Action> all = {
        {"talkLeft", [](Plot& plot, Row row) {
            if (const auto& said = row.talkLeft) plot.overlay().ask(said->speaker, said->line); }},
        {"talkRight", [](Plot& plot, Row row) {
            if (const auto& said = row.talkRight) plot.overlay().answer(said->speaker, said->line); }},
        {"aside", [](Plot& plot, Row row) {
            if (!row.aside.empty()) plot.overlay().aside(row.aside); }},
        {"interlude", [](Plot& plot, Row row) {
            if (row.interlude) plot.overlay().interlude(*row.interlude); }},
        {"whiteFlash", [](Plot& plot, Row row) {
            if (row.whiteFlash) plot.overlay().changerRenderTexture(*row.whiteFlash); }},
        {"addEntity", [](Plot& plot, Row row) {
            if (row.addEntity) plot.mCast.addEntity(*row.addEntity); }},
        {"playEffects", [](Plot& plot, Row row) {
            if (row.playEffects) plot.mCast.playEffects(*row.playEffects); }},
        {"removeEntity", [](Plot& plot, Row row) {
            plot.mCast.removeEntity(row.removeEntity); }},
        {"moveEntity", [](Plot& plot, Row row) {
            if (row.moveEntity) plot.mCast.moveEntity(*row.moveEntity, row.duration); }},
        {"playAction", [](Plot& plot, Row row) {
            // The callback cuts the row's wait short, so the next row follows as soon as the cast
            // reports back.
            if (row.playAction) plot.mCast.playAction(*row.playAction, [&plot] { plot.onSpecialPlay(); }); }},
        {"addIconOnEntity", [](Plot& plot, Row row) {
            if (row.addIconOnEntity) plot.mCast.addIconOnEntity(*row.addIconOnEntity); }},
        {"bublle", [](Plot& plot, Row row) {
            if (row.bublle) plot.bublle(*row.bublle); }},
        {"bindView", [](Plot&, Row row) {
            if (row.bindView) bindView(*row.bindView); }},
        {"bindViewToPoint", [](Plot&, Row row) {
            if (row.bindViewToPoint) bindViewToPoint(*row.bindViewToPoint); }},
        {"sceneShake", [](Plot&, Row row) {
            if (row.sceneShake) shakeScene(); }},
        // The rows' own clock runs by it, so it must not stand still, nor leap so far that what
        // repeats itself finds no end.
        {"setTimeScale", [](Plot&, Row row) {
            // An absent value compares as not above 0 and leaves the scale alone; 20 becomes 10,
            // and 0.01 becomes 0.05.
            if (row.setTimeScale > 0) the<Director>().setTimeScale(std::clamp(*row.setTimeScale, 0.05, 10.0)); }},
        {"switchScene", [](Plot&, Row row) { the<SceneMgr>().switchTo(row.switchSceneId); }},
        {"playCartoon", [](Plot& plot, Row row) { plot.playCartoon(row); }},
        {"addRenderTexture", [](Plot& plot, Row) { plot.addRenderTexture(); }},
        {"changerRenderTexture", [](Plot& plot, Row) { plot.changerRenderTexture(); }},
        {"playMusic", nothing},
        {"playsreenEffects", nothing},
        {"setSreenEffects", nothing},
    };
    return all;
}
// clang-format on

// What is seen is the overlay's; this screen only takes the touches.
Plot::Plot(const Value& firstRow)
    : UIBase(""),
      mPlayNumber(the<PlotMgr>().playNumber()),
      plotindex(whole(firstRow)),
      mTouchLock(TouchLockSeconds) {}

void Plot::onEnter() {
    UIBase::onEnter();
    if (the<Config>().isDebug) {
        the<Keys>().listen(this, [this](char key, bool isPressed) {
            if (isPressed) onDebugKey(key);
        });
    }
    setUpdate([this](float seconds) { update(seconds); });
}

void Plot::onExit() {
    // Does nothing if update has already ended the play; otherwise the scene is released here,
    // whatever closed the screen.
    endPlay();
    UIBase::onExit();
}

bool Plot::onTouch(const Touch&) {
    // Only the wait is cleared here; the next update plays the row. Once that row's action is
    // found the lock is set again, so a second quick tap has no effect.
    if (mTouchLock <= 0 && isSkip) intervalTime = 0;
    return true;
}

void Plot::update(double seconds) {
    // The dialog of a lost line covers it, and breaks it off.
    if (pauseUpdate || !isPlaying() || the<UIMgr>().isExistUrgent()) return;
    intervalTime -= seconds;
    mTouchLock -= seconds;
    mCast.hideVictoryFigure();
    if (intervalTime > 0) return;

    // Rows that go round end it.
    const bool isNew = mPlayed.insert(plotindex).second;
    // An id that was played before counts as the end: with rows 1, 2 and back to 1, the second 1
    // is not looked up.
    const PlotRow* row = isNew ? the<Tables>().TB_plot.find(plotindex) : nullptr;
    // What takes no time happens during the last line, or between it and the next.
    auto* const dialogue = the<UIMgr>().get<PlotDialogue>();
    // A row with delay 0 leaves the spoken line on screen, so an effect can run beneath it; a row
    // that takes time, or the end, hides it first.
    const bool isLineOver = row == nullptr || row->delay > 0;
    if (dialogue != nullptr && isLineOver) dialogue->setDialogueBgVisible(false);
    if (row == nullptr) {
        endPlay();
        // A fight misses no press.
        if (!the<SceneMgr>().isFightType()) {
            the<Touches>().missSecondTap(UIFindNpc::TalkingPace);
        }
        return close();
    }
    // Before the action, so that one that fails is not tried for ever.
    isSkip = row->isSkip;
    plotindex = row->nextId;
    // Stored before the action runs, because an action may change the wait or call back into
    // update, which must then find the next row.
    intervalTime = std::min(row->delay, LongestRow);
    if (const auto action = actions().find(row->action); action != actions().end()) {
        mTouchLock = TouchLockSeconds;
        action->second(*this, *row);
    }
}

// Can be called more than once, as only the first call finds the play running. PlotMgr is told
// last, because isPlaying asks it.
void Plot::endPlay() {
    if (!isPlaying()) return;
    mCast.dismiss();
    restoreViewAndTime();
    the<UIMgr>().closeIfOpen("PlotCartoon");
    the<UIMgr>().closeIfOpen("PlotDialogue");
    the<PlotMgr>().endPlay();
}

bool Plot::isPlaying() const {
    // The number keeps a screen left over from one play from advancing or ending a later one.
    return the<PlotMgr>().isPlayState() && the<PlotMgr>().playNumber() == mPlayNumber;
}

void Plot::resumeRows() {
    intervalTime = 0;
    pauseUpdate = false;
}

void Plot::onSpecialPlay() {
    intervalTime = 0;
    // Plays the next row now instead of on the next tick, though a pause or an urgent window still
    // holds it back.
    update(0);
}

PlotDialogue& Plot::overlay() {
    PlotDialogue* dialogue = the<UIMgr>().get<PlotDialogue>();
    if (dialogue == nullptr) dialogue = the<UIMgr>().open<PlotDialogue>();
    // Set on every use, as the dialogue that was found may have been opened elsewhere and still
    // take touches.
    dialogue->letTouchesThrough();
    return *dialogue;
}

void Plot::bublle(const PlotBubble& bubble) {
    Entity* actor = the<SceneMgr>().getEntity(bubble.entity);
    if (actor == nullptr) return;
    BulleItem& item = BulleItem::of(*actor);
    if (bubble.text.empty()) return item.setVisible(false);
    item.setDialogue(bubble.text);
    // Replaces the place above the head: x 100 and y 20 give 40 and 170. Without an x the bubble
    // stays where it last stood.
    if (bubble.x) {
        item.setPosition({static_cast<float>(*bubble.x - 60), static_cast<float>(bubble.y + 150)});
    }
}

void Plot::playCartoon(const PlotRow& row) {
    // The rows stand still until PlotCartoon leaves and calls resumeRows.
    pauseUpdate = true;
    the<UIMgr>().open<PlotCartoon>(row.cartoonId);
}

void Plot::addRenderTexture() {
    const auto layer = make<Panel>(Director::DesignSize);
    layer->setBackground({255, 255, 255}, 255);
    layer->setAnchor({0, 0});
    mWhiteLayer = add(layer);
}

void Plot::changerRenderTexture() {
    if (!mWhiteLayer) return;
    // Flips between 255 and 0, so the first call fades the white layer out and the second brings
    // it back.
    touming = 255 - touming;
    mWhiteLayer->runAction(act::fadeTo(QuickFade, touming));
}

void Plot::onDebugKey(char key) {
    switch (key) {
        case '4': return shakeScene();
        case '5': return the<PlotMgr>().showAllEntities(false);
        case '6': return overlay().changerRenderTexture({QuickFade, 0, 255, 255, 255});
    }
}

}  // namespace game
