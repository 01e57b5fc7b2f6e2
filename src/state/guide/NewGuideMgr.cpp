/*
 * Leads the player through one guide at a time, step by step. An event reaches
 * `checkGuideCondition`, which picks a row, and `takeTurn` arms it or puts it in line. When the
 * step's screen opens, `showStepOn` has the view show it; `onStepShown` reports the progress, and
 * `closeAndCheckGuide` moves on or finishes. `m_curState` follows the overlay and
 * `m_cursceneState` the part in the scene. The view, the ground and the HUD are followers that may
 * be absent, so each use checks for null.
 */
#include "src/state/guide/NewGuideMgr.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/base/config.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/bag/DTBag.h"
#include "src/state/copies/CacheFuben.h"
#include "src/state/followers/MenuHud.h"
#include "src/state/role/DTRole.h"
#include "src/tables/Tables.h"

namespace game {

using namespace engine;

namespace {

/// The `isReGuide` of a step after which its guide does not come back.
constexpr int ShownOnce = 2;
/// The guide that is over when a copy's result shows, at whatever step.
constexpr int GuideUntilResult = 10;
constexpr int BreakableGuides[] = {3, 4};

bool isLastStep(const NewGuideRow& step) {
    return step.enterFlag == NewGuideRow::EnterFlagIs::last;
}

bool isBegunBy(const NewGuideConditionRow& row, GuideCondition kind, const std::string& value) {
    const int number = whole(Value(value));
    // A guide that comes again is found by its own id, whatever condition first began it, so this
    // stands before the comparison of types.
    if (kind == NEW_REGUIDE) return row.id == number;
    if (row.conditionType != static_cast<int>(kind) || value.empty()) return false;
    switch (kind) {
        // The level is a threshold where the other kinds need an equal value: a row for level 10
        // is also begun by 12. A row with level 0 is never begun this way.
        case NEW_ROLELEVEL: return row.roleLevel > 0 && row.roleLevel <= number;
        case NEW_GAMELEVEL: return row.gameLevel == number;
        case NEW_ICONOPEN: return row.buttonIcon == value;
        case NEW_ACCEPTTASK: return row.acceptQuestId == number;
        case NEW_FINISHTASK: return row.finishQuestId == number;
        case NEW_PASSFUBEN: return row.passFubenId == number;
        default: return row.firstGuideUI == value;
    }
}

}  // namespace

void NewGuideMgr::registerMsg() {
    // This also unregisters all events of this object, so it must come before the registrations
    // below or it would undo them.
    cleanData();
    the<GnetMgr>().reg(protocolno::PLAYER_GET_NEWBIE_GUIDE_INFOR,
                       callback<&NewGuideMgr::resvCondList>(this));
    NotifyMgr& events = the<NotifyMgr>();
    events.reg(DTRole::LEVEL_UP, callback<&NewGuideMgr::onLevelUp>(this));
    events.reg(CacheFuben::PASSED, callback<&NewGuideMgr::onLevelsPassed>(this));
    for (const char* event : {ContinueGuide, DTBag::STRENGTHEN_REFUSED}) {
        events.reg(event, callback<&NewGuideMgr::notifyContinueGuide>(this));
    }
}

void NewGuideMgr::cleanData() {
    dropGuide();
    m_curOpenedUI.clear();
    mInLine.clear();
    finishGuideConList.clear();
    lastCondId.reset();
    the<NotifyMgr>().unregWithObj(this);
}

// The server

void NewGuideMgr::resvCondList(const Value& message) {
    if (!isPushGood(message, "NewGuideMgr:resvCondList失败：")) return;
    const Value& progress = message["p"];
    finishGuideConList.clear();
    for (const auto& [id, same] : progress["guide_list"].entries()) {
        finishGuideConList.insert(whole(id));
    }
    lastCondId.reset();
    // Without `cur_guide` this stays empty, and `checkIfReGuide` then has nothing to resume.
    if (progress.has("cur_guide")) lastCondId = whole(progress["cur_guide"]);
    // The scene may have come first, and one that was finished long ago have begun anew.
    if (m_curCondData != nullptr && isFinished(m_curCondData->id)) {
        dropGuide();
        // `dropGuide` takes the overlay away but not the step's hold on the buttons, so they are
        // given back here.
        if (auto* view = follower<GuideView>()) view->giveButtonsBack();
    }
    const auto* hud = follower<MenuHud>();
    if (hud == nullptr || !hud->hasMenu()) return;
    // Arming comes first, as the check after it can only show a step that is already set.
    resumeInTown();
    checkIfOpenGuide(Town);
}

/// Nobody waits for the answer, so of two reports at the same moment none is held back.
void NewGuideMgr::sendCondToServer(int conditionId, Report report) {
    the<GnetMgr>().send(
        protocolno::PLAYER_SET_NEWBIE_GUIDE_INFOR,
        Value::table({{"guide_id", conditionId}, {"guide_type", static_cast<int>(report)}}));
}

// Arming

void NewGuideMgr::checkGuideCondition(GuideCondition kind, const std::string& value) {
    if (the<Config>().CONFIG_SKIP_NEWGUIDE) return;
    const NewGuideConditionRow* begun = nullptr;
    for (const NewGuideConditionRow* row : the<Tables>().TB_newGuideCondition.byId()) {
        // The loop doesn't stop at a match, so the last one in the order of `byId()` wins. At
        // level 12 with unfinished rows for 5 and then 10, the one for 10 is begun.
        if (!isFinished(row->id) && isBegunBy(*row, kind, value)) begun = row;
    }
    if (begun != nullptr) takeTurn(*begun);
}

void NewGuideMgr::resumeInTown() {
    if (const auto condition = checkIfReGuide()) {
        checkGuideCondition(NEW_REGUIDE, std::to_string(*condition));
    }
}

void NewGuideMgr::onLevelUp(const NotifyEvent& rise) {
    const std::string value = rise.data["level"].text();
    checkGuideCondition(NEW_ROLELEVEL, value);
    auto* view = follower<GuideView>();
    if (view == nullptr) return;
    // Screens are closed only for a waiting guide that a level begins. One armed for another
    // reason leaves them open.
    if (isWaiting() && checkIfInCond(NEW_ROLELEVEL, value)) view->uncoverTown();
    if (m_curCondData != nullptr && view->isTownInSight()) checkIfOpenGuide(Town);
}

void NewGuideMgr::onLevelsPassed() {
    for (const NewGuideConditionRow* row : the<Tables>().TB_newGuideCondition.byId()) {
        if (row->conditionType == static_cast<int>(NEW_PASSFUBEN) && !isFinished(row->id) &&
            the<CacheFuben>().isPassedFuBen(row->passFubenId)) {
            // The first unfinished guide whose copy is passed is begun and the search ends, so a
            // call begins at most one.
            return checkGuideCondition(NEW_PASSFUBEN, std::to_string(row->passFubenId));
        }
    }
}

void NewGuideMgr::takeTurn(const NewGuideConditionRow& row) {
    // The row may be in line already; taking it out first keeps it from standing there twice.
    std::erase(mInLine, &row);
    const bool isAlone = m_curCondData == nullptr || m_curCondData == &row;
    // A town guide waits behind the one that is armed. Any other takes over at once, and a town
    // guide that it displaces goes to the head of the line, to be next. A displaced guide of
    // another screen isn't kept.
    if (!isAlone && row.firstGuideUI == Town) {
        mInLine.push_back(&row);
    } else {
        if (!isAlone && m_curCondData->firstGuideUI == Town) mInLine.push_front(m_curCondData);
        setCurCondData(row);
    }
    reportNext();
}

/// The server keeps one guide that comes again at the next login, and the game may end before the
/// first step of this one shows.
void NewGuideMgr::reportNext() {
    const auto canComeAgain = [this](const NewGuideConditionRow* row) {
        return row != nullptr && row->firstGuideUI == Town && !isFinished(row->id);
    };
    const NewGuideConditionRow* next = m_curCondData;
    // If the armed guide can't come again, the first in line is reported in its place. Comparing
    // with `lastCondId` below saves sending the same id twice.
    if (!canComeAgain(next) && !mInLine.empty()) next = mInLine.front();
    if (!canComeAgain(next) || lastCondId == next->id) return;
    sendCondToServer(next->id, SERVER_CURGUIDE);
    lastCondId = next->id;
}

/// A guide that can't go on in town, since its screen or scene was left, holds nobody up.
void NewGuideMgr::takeNextInLine() {
    const auto* view = follower<GuideView>();
    if (view == nullptr || !view->isTownInSight()) return;
    if (checkIfInNewGuide() && m_curGuideData && m_curGuideData->guideUI == Town) return;
    // A guide may have been finished while it stood in line, so those go before the front is
    // taken.
    std::erase_if(mInLine, [this](const auto* row) { return isFinished(row->id); });
    if (mInLine.empty()) return;
    setCurCondData(*mInLine.front());
    mInLine.pop_front();
}

void NewGuideMgr::setCurCondData(const NewGuideConditionRow& row) {
    removeStep();
    m_curCondData = &row;
    m_curState = STATE_WAITING;
    const bool isOfScene = row.conditionType == static_cast<int>(NEW_GAMELEVEL);
    // Only a guide begun by a game level waits for the scene from the start. `isWaiting` is true
    // if either state waits.
    m_cursceneState = isOfScene ? STATE_WAITING : STATE_INACTIVE;
    if (const auto* first = the<Tables>().TB_newGuide.find(row.firstGuideId)) {
        m_curGuideData = first;
        // The ids of the steps visited start afresh with each guide; `moveToNextStep` uses them to
        // notice a loop.
        mSteps = {first->id};
    }
}

// Showing

void NewGuideMgr::checkIfOpenGuide(const std::string& name, std::optional<GuideType> type) {
    // Only this entry may arm the next in line. `closeAndCheckGuide` calls `showStepOn` directly
    // where the line must go on waiting.
    if (name == Town) takeNextInLine();
    showStepOn(name, type);
}

void NewGuideMgr::showStepOn(const std::string& name, std::optional<GuideType> type) {
    auto* view = follower<GuideView>();
    if (view == nullptr) return;
    // The lock goes before the checks below, so it is lifted even if no step belongs to this
    // screen.
    view->removeLockLayer();
    m_curOpenedUI = name;
    if (isArmed(GuideUntilResult) && name == "UILevelClearing") {
        finishGuide();
        return sendCondToServer(GuideUntilResult, SERVER_CURGUIDE);
    }
    if (m_curGuideData == nullptr || m_curGuideData->guideUI != name) return;
    // An overlay that went with its scene comes again.
    const bool wasLost = !type && isActive() && !view->isStepShown();
    if (!isWaiting() && !wasLost) return;

    view->showStep(*m_curGuideData, type);
    // The ground is prepared only for a call with a type, and only while the scene part waits.
    // Setting it active first means that a second call doesn't start it again.
    if (!type || m_cursceneState != STATE_WAITING) return;
    m_cursceneState = STATE_ACTIVE;
    if (auto* ground = follower<GuideGround>()) ground->startSceneGuide(*m_curGuideData);
}

void NewGuideMgr::onStepShown(std::optional<GuideType> type) {
    m_curState = STATE_ACTIVE;
    // A step shown for a scene reason only becomes active; its progress isn't reported here.
    if (type || m_curGuideData == nullptr) return;
    const NewGuideRow& shown = *m_curGuideData;
    // A guide counts as finished once its last step, or one marked `ShownOnce`, is seen, not when
    // it is closed. An earlier step is reported as the current guide, so that a later login can
    // resume it.
    if (shown.isReGuide == ShownOnce || isLastStep(shown)) {
        sendCondToServer(shown.conditionId, SERVER_GUIDEOVER);
        finishGuideConList.insert(shown.conditionId);
    } else {
        sendCondToServer(shown.conditionId, SERVER_CURGUIDE);
        lastCondId = shown.conditionId;
    }
    reportNext();
}

void NewGuideMgr::notifyContinueGuide() {
    if (m_curGuideData != nullptr) {
        // The step is tried again under its own screen's name, whichever was opened last. With no
        // guide, only the lock is lifted.
        checkIfOpenGuide(m_curGuideData->guideUI);
    } else if (auto* view = follower<GuideView>()) {
        view->removeLockLayer();
    }
}

// Ending

void NewGuideMgr::closeAndCheckGuide(std::optional<GuideType> type) {
    removeStep();
    m_curState = STATE_INACTIVE;
    if (type) m_cursceneState = STATE_INACTIVE;
    if (m_curGuideData == nullptr) return;
    const NewGuideRow& ended = *m_curGuideData;
    if (ended.isReGuide == ShownOnce) sendCondToServer(ended.conditionId, SERVER_GUIDEOVER);
    // `ended` refers to the row in the table, so it can still be read after `finishGuide` has
    // cleared `m_curGuideData`.
    if (isLastStep(ended)) {
        finishGuide();
        if (!mInLine.empty() && ended.guideUI == Town) checkIfOpenGuide(Town);
        return;
    }
    const bool goesOn = moveToNextStep(type.has_value());
    // Nobody else would give back what this step has taken.
    if (!goesOn || m_curGuideData->guideUI != ended.guideUI) {
        if (auto* view = follower<GuideView>()) view->giveButtonsBack();
    }
    if (!goesOn) return;
    // A scene is still up, whatever screen has come and gone over it.
    if (type == TYPE_GUIDE_SCENE) checkIfOpenGuide(ended.guideUI, type);
    // The screen of the next step may be just about to open, so those in line go on waiting.
    if (!type) showStepOn(m_curOpenedUI, {});
}

void NewGuideMgr::passStep() {
    // Moves on without removing the overlay or telling the server; both states then wait for the
    // next step.
    if (m_curGuideData != nullptr) moveToNextStep(true);
}

bool NewGuideMgr::moveToNextStep(bool isInScene) {
    const NewGuideRow* next = the<Tables>().TB_newGuide.find(m_curGuideData->nextStepId);
    // An unknown step or one already visited ends the walk: with 1, 2 and back to 1, the second
    // visit to 1 is refused. On false the current step and both states stay unchanged.
    if (next == nullptr || !mSteps.insert(next->id).second) return false;
    m_curGuideData = next;
    m_curState = STATE_WAITING;
    if (isInScene) m_cursceneState = STATE_WAITING;
    return true;
}

void NewGuideMgr::breakGuideAndSend() {
    if (std::ranges::any_of(BreakableGuides, [this](int id) { return isArmed(id); })) finishGuide();
}

void NewGuideMgr::removeStep() {
    if (auto* view = follower<GuideView>()) view->removeStep();
    if (auto* ground = follower<GuideGround>()) ground->endSceneGuide();
}

void NewGuideMgr::finishGuide() {
    // A guide must be armed here, since its id is read. The id is sent and stored before
    // `dropGuide` clears the pointer, and `reportNext` comes last so that it looks at the line
    // instead of this guide.
    sendCondToServer(m_curCondData->id, SERVER_GUIDEOVER);
    finishGuideConList.insert(m_curCondData->id);
    dropGuide();
    reportNext();
}

void NewGuideMgr::dropGuide() {
    removeStep();
    m_curCondData = nullptr;
    m_curGuideData = nullptr;
    // Those in line and the finished ones are kept, so the next guide can still follow.
    m_curState = m_cursceneState = STATE_INACTIVE;
}

// Questions

bool NewGuideMgr::isWaiting() const {
    return m_curState == STATE_WAITING || m_cursceneState == STATE_WAITING;
}

bool NewGuideMgr::isArmed(int conditionId) const {
    return m_curCondData != nullptr && m_curCondData->id == conditionId;
}

bool NewGuideMgr::checkIfInCond(GuideCondition kind, const std::string& value) const {
    // Game levels and passed copies are answered with false even if such a guide is armed.
    return m_curCondData != nullptr && kind != NEW_GAMELEVEL && kind != NEW_PASSFUBEN &&
           isBegunBy(*m_curCondData, kind, value);
}

bool NewGuideMgr::checkIfInNewGuide() const {
    // A `guideUI` that reads as a number other than 0 counts as a fight, and a step there doesn't
    // count as being in a guide.
    const bool isInFight = m_curGuideData != nullptr && whole(Value(m_curGuideData->guideUI)) != 0;
    return m_curState != STATE_INACTIVE && !isInFight;
}

std::optional<int> NewGuideMgr::checkIfReGuide() const {
    if (!lastCondId || isFinished(*lastCondId)) return std::nullopt;
    const NewGuideConditionRow* row = the<Tables>().TB_newGuideCondition.find(*lastCondId);
    // Only a guide that starts in town is resumed; an unknown id gives nothing, as a finished one
    // does above.
    return row != nullptr && row->firstGuideUI == Town ? lastCondId : std::nullopt;
}

}  // namespace game
