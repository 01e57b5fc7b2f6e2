/*
 * Keeps the set of menu keys that are open and turns a level rise or a handed-in main quest into
 * an unlock. The server's list replaces the set, while `initOpenList` and the unlocks only add to
 * it. An unlock goes one way: the first fitting table row is found, its key is sent and entered,
 * the button is celebrated on the town's menu or kept in `waitOpenIcon`, and last the guide is
 * told. A kept key leaves through `checkIfOpenIconNow`, which has to be called again once the town
 * is ready.
 */
#include "src/state/guide/OpenIconMgr.h"

#include <utility>

#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Screens.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/rules/quests/QuestRules.h"
#include "src/state/followers/MenuHud.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/state/guide/GuideParts.h"
#include "src/state/guide/NewGuideMgr.h"
#include "src/state/quests/CacheTask.h"
#include "src/state/role/DTRole.h"
#include "src/tables/Tables.h"

namespace game {

using namespace engine;

namespace {

/// The ids of main quests grow along the story.
bool isQuestBehind(int questId) {
    // The current main quest itself is not behind: with 20 under way, 19 is and 20 is not. Without
    // a main quest the last finished one decides, and if that is empty too the comparison is
    // false.
    const CacheTask& quests = the<CacheTask>();
    if (const auto current = quests.getMainId()) return *current > questId;
    return quests.getLastFinishedMainTaskId() >= questId;
}

bool isQuestUnderWay(int questId) {
    const CacheTask& quests = the<CacheTask>();
    const auto state = quests.getStateWithId(questId);
    // A main quest that is merely available does not count, since it has not been accepted yet.
    return quests.getMainId() == questId &&
           (state == QUEST_STATUS_INCOMPLETE || state == QUEST_STATUS_COMPLETE);
}

bool isIconReached(const MainMenuRow& row) {
    // The first condition that a row names decides alone, in the order level, accepted quest,
    // finished quest. A row with none of them is never reached.
    if (row.openLevel) return the<DTRole>().mLevel >= *row.openLevel;
    if (const auto quest = row.acceptQuestId)
        return isQuestBehind(*quest) || isQuestUnderWay(*quest);
    return row.finishQuestId && isQuestBehind(*row.finishQuestId);
}

template <class Matches>
const MainMenuRow* firstMenuRow(Matches matches) {
    for (const MainMenuRow* row : the<Tables>().TB_mainMenu.byId()) {
        if (matches(*row)) return row;
    }
    return nullptr;
}

}  // namespace

void OpenIconMgr::registerMsg() {
    // Runs first because it also takes this object's listeners out of `NotifyMgr`; registering
    // twice would otherwise handle one level rise twice.
    destroy();
    the<GnetMgr>().reg(protocolno::PLAYER_GET_OPEN_ICON,
                       callback<&OpenIconMgr::recvIconList>(this));
    the<NotifyMgr>().reg(DTRole::LEVEL_UP, callback<&OpenIconMgr::onLevelUp>(this));
}

void OpenIconMgr::destroy() {
    openList.clear();
    waitOpenIcon.reset();
    the<NotifyMgr>().unregWithObj(this);
}

void OpenIconMgr::recvIconList(const Value& message) {
    // A failed answer leaves the former list as it was.
    if (!isCallbackSuccess(message)) return;
    openList.clear();
    for (const auto& [key, same] : message["p"].entries()) openList.insert(key.text());
    the<NotifyMgr>().push(TOLD);
}

void OpenIconMgr::initOpenList() {
    for (const MainMenuRow& row : the<Tables>().TB_mainMenu) {
        // Nothing is sent or celebrated here. A later list from the server wipes what was added,
        // until this runs again.
        if (isIconReached(row)) openList.insert(row.buttonIcon);
    }
}

std::string OpenIconMgr::whenOpen(const std::string& key) const {
    const MainMenuRow* row =
        firstMenuRow([&key](const MainMenuRow& one) { return one.buttonIcon == key; });
    if (row == nullptr) return "尚未开启";
    if (row->openLevel) return levelAhead(*row->openLevel);
    return questAhead(the<Tables>(), row->acceptQuestId.value_or(row->finishQuestId.value_or(0)));
}

void OpenIconMgr::openIconByTask(int questId) {
    const PlotQuestRow* quest = the<Tables>().TB_plotQuest.find(questId);
    if (quest == nullptr || quest->questType != TASK_TYEP_MAIN) return;
    const MainMenuRow* row = firstMenuRow([questId](const MainMenuRow& one) {
        // `finishQuestId` counts only in a row without `acceptQuestId`: a row with 5 and 8 matches
        // quest 5, not 8.
        return (one.acceptQuestId ? one.acceptQuestId : one.finishQuestId) == questId;
    });
    if (row == nullptr) return;
    unlock(row->buttonIcon);
    the<Screens>().closeIfOpen("UITask");
    auto* hud = follower<MenuHud>();
    if (hud != nullptr && hud->hasMenu()) {
        hud->openIcon(row->buttonIcon);
    } else {
        // A late answer has found him on the way to somewhere else.
        waitOpenIcon = row->buttonIcon;
    }
    // Its guide waits for the end of the celebration, but the game may be over before.
    the<NewGuideMgr>().checkGuideCondition(NEW_ICONOPEN, row->buttonIcon);
}

void OpenIconMgr::onLevelUp(const NotifyEvent& rise) {
    openIconByLevel(whole(rise.data["before"]), whole(rise.data["level"]));
}

void OpenIconMgr::openIconByLevel(int before, int level) {
    const MainMenuRow* row = firstMenuRow([before, level](const MainMenuRow& one) {
        // The old level is left out and the new one included: a rise from 9 to 12 fits rows of 10
        // and 12, but not one of 9.
        return one.openLevel && *one.openLevel > before && *one.openLevel <= level;
    });
    if (row == nullptr) return;
    unlock(row->buttonIcon);
    // Set before the call, which takes it at once if the town is ready and otherwise leaves it for
    // later.
    waitOpenIcon = row->buttonIcon;
    checkIfOpenIconNow();
    the<NewGuideMgr>().checkGuideCondition(NEW_ICONOPEN, row->buttonIcon);
}

void OpenIconMgr::checkIfOpenIconNow() {
    auto* hud = follower<MenuHud>();
    if (!waitOpenIcon || hud == nullptr || !hud->hasMenu() || isPlotOn()) return;
    if (auto* view = follower<GuideView>()) view->uncoverTown();
    // The key is cleared before the menu is called, so a call that comes back here finds nothing
    // to celebrate twice.
    hud->openIcon(*std::exchange(waitOpenIcon, std::nullopt));
}

bool OpenIconMgr::isCanOpenOtherUI() const {
    const auto* hud = follower<MenuHud>();
    // Both are asked because the key leaves `waitOpenIcon` as soon as the menu begins to show the
    // button.
    const bool isUnlocking = checkIfWaitingOpen() || (hud != nullptr && hud->isUnlocking());
    return !isUnlocking && !the<NewGuideMgr>().checkIfInNewGuide();
}

/// Nobody waits for the answer, so a second unlock at the same moment is not held back.
void OpenIconMgr::unlock(const std::string& key) {
    the<GnetMgr>().send(protocolno::PLAYER_SET_OPEN_ICON, Value::table({{"icon_name", key}}));
    openList.insert(key);
}

}  // namespace game
