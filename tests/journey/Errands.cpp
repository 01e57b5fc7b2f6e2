/*
 * Decides what the player does next while he stands in town. setOut checks that the story lets him
 * on, then prefers affairs that need no walk, then a side quest under way, and otherwise follows
 * the tracker. Each call takes up one thing and returns, and the next call judges the game's state
 * afresh. The marks for visited entries, put-off quests and vain tries are cleared with each new
 * round of the menu, while mDone and mProgress stay.
 */
#include "tests/journey/Errands.h"

#include "tests/journey/Growing.h"
#include "tests/journey/Pastimes.h"
#include "tests/journey/Sight.h"

namespace journey {

namespace {

constexpr int LevelsBetweenRounds = 3;
constexpr int MostVainTries = 1;

const PlotQuestRow& rowOf(int questId) {
    return *the<Tables>().TB_plotQuest.find(questId);
}

std::string titleOf(int questId) {
    return std::to_string(questId) + " " + rowOf(questId).name;
}

const PlotQuestRow& trackedQuest() {
    const PlotQuestRow* quest = the<CacheTask>().checkLastTask();
    if (quest == nullptr) throw Stuck("the tracker shows nothing");
    return *quest;
}

/// It never sends anybody away to gain a level first.
void expectToBeLetOn() {
    const PlotQuestRow& next = trackedQuest();
    // Only a main quest can stop him here. The exception carries his experience, to show how far
    // he is from the level.
    if (next.questType != TASK_TYEP_MAIN || next.acceptLevel <= role().mLevel) return;
    throw Stuck("the story asks for level " + std::to_string(next.acceptLevel) + ", and he has " +
                std::to_string(role().exp) + " experience");
}

}  // namespace

bool Errands::seeToMenu() {
    // The last round's level starts at 0, so a new round is due from level 3 on. If he is seen at
    // 4, the next comes at 7.
    if (role().mLevel >= mLevelOfRound + LevelsBetweenRounds) {
        mLevelOfRound = role().mLevel;
        mVisited.clear();
        mPutOff.clear();
        mVainTries.clear();
    }
    for (const Pastime& pastime : pastimes()) {
        if (!pastime.isInReach() || !isToHisTaste(pastime)) continue;
        // The insert stands last in these checks, so an entry is marked as visited only when he is
        // really about to open it.
        if (mDone.contains(pastime.key) || !mVisited.insert(pastime.key).second) continue;
        mDiary.noteArrival(pastime.key);
        if (!pastime.open(mHands)) {
            // It is not open yet, so the mark is taken back and a later call tries again. True
            // tells the caller that this turn is spent.
            mVisited.erase(pastime.key);
            return true;
        }
        const bool wasOfUse = pastime.enjoy(mHands);
        mDiary.note((wasOfUse ? "has used " : "finds nothing in ") + pastime.key);
        if (wasOfUse) mDiary.noteUse(pastime.key);
        // Entries used Often come up again in the next round, and so do those that were of no use
        // this time.
        if (wasOfUse && pastime.habit != Pastime::Habit::Often) mDone.insert(pastime.key);
        return true;
    }
    return false;
}

bool Errands::isToHisTaste(const Pastime& pastime) const {
    static const std::set<std::string_view> Tidying = {"beibao", "youjian", "synthesis"};
    switch (mTemper) {
        case Temper::Hurried: return pastime.isInMenu();
        case Temper::Untidy: return !Tidying.contains(pastime.key);
        default: return true;
    }
}

void Errands::setOut() {
    expectToBeLetOn();
    const int tracked = trackedQuest().refid;
    // What is complete is handed in at once.
    if (the<CacheTask>().getStateWithId(tracked) != QUEST_STATUS_COMPLETE) {
        if (putAffairsInOrder()) return;
        // This ends the turn even if pursue only puts the quest off; the next call then looks for
        // another.
        if (const auto begun = otherQuest(QUEST_STATUS_INCOMPLETE)) return pursue(*begun);
    }
    mDiary.note("follows the tracker: " + titleOf(tracked));
    mHands.tap("trackPlate");
}

bool Errands::eat() {
    constexpr int Hungry = 20;
    // Zero stands both for not being hungry and for having no food, so one check covers the two.
    const int food = role().energy < Hungry ? foodAtHand() : 0;
    if (food == 0) return false;
    mDiary.note("eats");
    tapInMenu(mHands, "beibao");
    useItem(mHands, food);
    return true;
}

bool Errands::putAffairsInOrder() {
    if (eat()) return true;
    if (const auto complete = otherQuest(QUEST_STATUS_COMPLETE)) {
        handIn(complete->id);
    } else if (const auto offered = otherQuest(QUEST_STATUS_AVAILABLE)) {
        mDiary.note("accepts " + titleOf(offered->id));
        choose(offered->id);
        mHands.tapIfThere("Task_AcceptTask_Button");
    } else {
        return seeToMenu();
    }
    return true;
}

std::optional<TaskEntry> Errands::otherQuest(int state) const {
    // Without side quests, putAffairsInOrder goes on from here to the menu.
    if (mTemper == Temper::Hurried) return std::nullopt;
    for (const TaskEntry& quest : the<CacheTask>().getTasks()) {
        const bool isOfInterest = rowOf(quest.id).questType == TASK_TYEP_BRANCH;
        if (isOfInterest && quest.state == state && !mPutOff.contains(quest.id)) return quest;
    }
    return std::nullopt;
}

void Errands::handIn(int questId) {
    mDiary.note("hands in " + titleOf(questId));
    mVainTries.erase(questId);
    choose(questId);
    if (!mHands.tapIfThere("Get_Award")) mHands.tap("Task_Finish_Button");
}

void Errands::choose(int questId) {
    const std::string row = std::to_string(questId);
    tapInMenu(mHands, "renwu");
    // At most four scrolls, so a row that never comes to the front cannot keep him here forever.
    for (int pages = 0; pages < 4 && !inFront(row); ++pages) mHands.scroll("Task_ListView_1");
    mHands.tap(row);
}

void Errands::pursue(const TaskEntry& quest) {
    // A changed `order` means progress and sets the count back to 0. Otherwise, with MostVainTries
    // at 1, the first go counts 1 and is made, and the second counts 2 and puts the quest off.
    if (std::exchange(mProgress[quest.id], quest.order) != quest.order) mVainTries[quest.id] = 0;
    if (++mVainTries[quest.id] > MostVainTries) {
        mDiary.note("puts off " + titleOf(quest.id));
        mPutOff.insert(quest.id);
        return;
    }
    mDiary.note("goes for " + titleOf(quest.id));
    choose(quest.id);
    mHands.tap("Task_Go_Button");
    const PlotQuestRow& row = rowOf(quest.id);
    // Only a quest of this kind leaves something to do on the screen that the button has opened;
    // the others are left to run their course.
    if (row.followType != PlotQuestRow::FollowTypeIs::screen) return;
    if (topScreen() == "UIBag") {
        useItem(mHands, row.target.front().itemRefId);
        return;
    }
    const auto pastime = std::ranges::find(pastimes(), topScreen(), &Pastime::screen);
    if (pastime != pastimes().end() && pastime->enjoy(mHands)) mDiary.noteUse(pastime->key);
}

}  // namespace journey
