#pragma once

#include <deque>
#include <optional>
#include <set>
#include <string>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"
#include "src/state/guide/GuideParts.h"

namespace game {

struct NewGuideConditionRow;
struct NotifyEvent;

/// The kinds of conditions, by what has happened.
enum GuideCondition {
    NEW_REGUIDE,
    NEW_ROLELEVEL,
    NEW_GAMELEVEL,
    NEW_ICONOPEN,
    NEW_ACCEPTTASK,
    NEW_FINISHTASK,
    NEW_PASSFUBEN,
    NEW_OPEN_UI
};

/// The guide for new players: which guide runs, and at which step. An event arms a guide, its step
/// shows when the screen or scene that it names reports itself, and a step that ends makes the next
/// one wait. The server keeps which guides are finished. `SceneGuide` is its half in fights,
/// `GuideScreens` its half on screens.
///
/// A guide takes the place of the one that runs, unless it begins in town: those wait in line, so
/// that a hand-in which raises a level and unlocks a button loses none of them.
class NewGuideMgr : public engine::Owner {
public:
    /// The name of the town's HUD in the tables.
    static constexpr const char* Town = "UIMain";
    /// The event that ends the wait after a suspending step.
    static constexpr const char* ContinueGuide = "ContinueGuide";

    /// At every login.
    void registerMsg();
    void cleanData();

    // Arming
    /// `value` is the condition's id, the level, the scene, the menu key, the quest, the copy or
    /// the screen's type. Of several guides that it begins, the one with the highest id is taken.
    void checkGuideCondition(GuideCondition kind, const std::string& value);
    /// Arms the guide that was broken off, if it begins in town.
    void resumeInTown();

    // Showing and ending
    /// That screen or scene is up: the step that waits for it shows.
    void checkIfOpenGuide(const std::string& name, std::optional<GuideType> type = {});
    /// The overlay of the current step has opened.
    void onStepShown(std::optional<GuideType> type);
    void closeAndCheckGuide(std::optional<GuideType> type = {});
    /// Makes the next step wait, while the overlay of this one stays.
    void passStep();
    /// Gives up those guides that may lead to something which can't be done.
    void breakGuideAndSend();

    /// None between guides. It stays over a change of scene, like all else here.
    const NewGuideRow* step() const { return m_curGuideData; }
    bool isWaiting() const;
    bool isActive() const { return m_curState == STATE_ACTIVE; }
    /// Whether the armed guide is one that this event begins.
    bool checkIfInCond(GuideCondition kind, const std::string& value) const;
    /// True while a step waits or is shown. One in a fight does not count: it may have been left
    /// behind there.
    bool checkIfInNewGuide() const;
    /// The condition of a guide that was broken off and begins anew in town.
    std::optional<int> checkIfReGuide() const;

private:
    enum Track { STATE_INACTIVE = 1, STATE_WAITING, STATE_ACTIVE };
    enum Report { SERVER_GUIDEOVER = 1, SERVER_CURGUIDE };

    void resvCondList(const engine::Value& message);
    void onLevelUp(const NotifyEvent& rise);
    void onLevelsPassed();
    void notifyContinueGuide();
    void sendCondToServer(int conditionId, Report report);

    void takeTurn(const NewGuideConditionRow& row);
    void reportNext();
    void takeNextInLine();
    void showStepOn(const std::string& name, std::optional<GuideType> type);
    void setCurCondData(const NewGuideConditionRow& row);
    bool moveToNextStep(bool isInScene);
    void removeStep();
    void finishGuide();
    void dropGuide();
    bool isFinished(int conditionId) const { return finishGuideConList.contains(conditionId); }
    bool isArmed(int conditionId) const;

    /// Of the step's overlay, and of what it puts into the scene.
    Track m_curState = STATE_INACTIVE;
    Track m_cursceneState = STATE_INACTIVE;
    const NewGuideConditionRow* m_curCondData = nullptr;
    const NewGuideRow* m_curGuideData = nullptr;
    /// Those that this guide has come to. One that goes round ends there.
    std::set<int> mSteps;
    /// The screen or scene that reported itself last.
    std::string m_curOpenedUI;
    std::deque<const NewGuideConditionRow*> mInLine;

    std::set<int> finishGuideConList;
    /// The guide that was reported under way last.
    std::optional<int> lastCondId;
};

}  // namespace game
