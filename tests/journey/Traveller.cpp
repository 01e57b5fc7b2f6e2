/*
 * Plays the story in a loop of single moves. Each round `answerWhatComes` deals with whatever is
 * in front; only when it finds nothing and `staysQuiet` agrees does `playChapter` turn to the
 * errands. `watchForProgress` closes every round: it notes changes of place and throws `Stuck`
 * when experience has stood still for twelve minutes of play. `mHasSetOut` carries from one round
 * to the next whether a screen was opened by his own errand.
 */
#include "tests/journey/Traveller.h"

#include "src/ui/guide/UINewGuide.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/story/FindWayMgr.h"
#include "tests/journey/Sight.h"

namespace journey {

namespace {

constexpr engine::Point MiddleOfScreen{568, 320};
constexpr double SecondsALine = 3;
constexpr double SecondsUntilHeGivesUp = 12 * 60;

// Takes the highest id as the last quest; 0 when the chapter has no main quest.
int lastQuestOf(int chapterId) {
    int last = 0;
    for (const PlotQuestRow& quest : the<Tables>().TB_plotQuest) {
        if (quest.questType != TASK_TYEP_MAIN || quest.in_chapter != chapterId) continue;
        last = std::max(last, quest.refid);
    }
    return last;
}

// Relies on main quests being finished in rising order: with 12 handed in last, 10 counts as done
// too.
bool isHandedIn(int mainQuest) {
    return the<CacheTask>().getLastFinishedMainTaskId() >= mainQuest;
}

/// Whether a walk, a reward, a new button or a pop-up is under way.
bool isTownAstir() {
    return !isInTown() || hero() == nullptr || hero()->state == ROLESTATE_RUN ||
           !topScreen().empty() || the<UIMgr>().isExistConfirm() || guideInSight() ||
           sees("flyingCell") || sees("UnlockEffect");
}

}  // namespace

void Traveller::makeHero() {
    mHands.follow(R"(
        with cut-scenes
        with guide
        patience 30
        wait for TextServer
        wait 3
        tap TextServer
        tap text 云梦泽
        tap BtnStart
        wait until gone UIServerList
        tap EditAccount
        type 远行者
        press enter
        tap BtnStart
        wait for EditName
        wait 1
        tap diceBtn
        tap createBtn
        wait for text LV.1
        wait 1
        tap enterGameButton
        wait for Plot
        patience 5)");
}

void Traveller::playChapter(int chapterId) {
    mDiary.beginChapter(the<Tables>().TB_gamecharpter.find(chapterId)->charpterName);
    const int lastQuest = lastQuestOf(chapterId);
    // `watchForProgress` stands in the loop's head so that `continue` can't skip it.
    for (bool isOver = false; !isOver; watchForProgress()) {
        if (answerWhatComes() || !staysQuiet()) continue;
        if (isHandedIn(lastQuest)) {
            // The chapter ends only when `putAffairsInOrder` returns false; until then each call
            // is followed by another round, which answers what it has stirred up.
            isOver = !mErrands.putAffairsInOrder();
        } else {
            mErrands.setOut();
            mHasSetOut = isInTown();
        }
    }
}

bool Traveller::answerWhatComes() {
    const std::string screen = topScreen();
    const bool isFighting = hero() != nullptr && the<SceneMgr>().isFightType() && screen.empty();
    // Outside a fight the direction is let go, or he would keep running as the last fight left
    // him.
    if (!isFighting) mHands.steer({});
    // The order matters: the guide first, then a question, then the open screen. A fight goes on
    // only with no screen open.
    if (followGuide() || mHands.agree()) return true;
    if (!screen.empty()) {
        answerScreen(screen);
    } else if (isFighting) {
        mFighter.fight();
    } else if (isTownAstir()) {
        mHands.wait(0.25);
    } else {
        return false;
    }
    return true;
}

bool Traveller::followGuide() {
    const UINewGuide* guide = guideInSight();
    if (guide == nullptr || guide->guideData.endGuideCondition.kind != GuideEnd::KindIs::tap) {
        return false;
    }
    // Copied before the wait, during which the game may move on and the guide with it. The tap
    // goes to the middle: a hole from 100 with width 60 is tapped at 130.
    const engine::Rect hole = guide->hole;
    mDiary.note("follows the guide's step " + std::to_string(guide->guideData.id));
    mHasSetOut = false;
    mHands.wait(1);
    mHands.tap(engine::Point{hole.x + hole.width / 2, hole.y + hole.height / 2});
    return true;
}

void Traveller::answerScreen(const std::string& screen) {
    if (screen.starts_with("Plot")) {
        mHands.wait(SecondsALine - 1);
        // The scene may have gone on by itself in those two seconds, and then the tap would hit
        // something else.
        if (topScreen() == screen) mHands.tap(MiddleOfScreen);
    } else if (screen == "UIFindNpc") {
        mHands.wait(SecondsALine);
        mHands.tap("btn");
    } else if (screen == "UITaskNpcDialogue") {
        mHands.wait(SecondsALine);
        mHands.tap("OkBtn");
    } else if (screen == "UIWearEquipTips") {
        mHands.wait(1);
        // What he takes up lay in his bag.
        if (followGuide() || mHands.tapIfThere("wearBtn")) mDiary.noteUse("beibao");
    } else if (screen == "UITollgate") {
        enterDungeon("tiaozhanBtn");
    } else if (screen == "UIEliteCopy" && mHasSetOut) {
        // Reached only after an errand of his own; otherwise the screen is simply closed, as any
        // unknown one in town.
        enterDungeon("challengeBtn");
    } else if (screen == "UIResurgence") {
        mDiary.note("falls in " + std::to_string(the<SceneMgr>().getSceneId()));
        ++mDiary.chapter().deaths;
        mHands.wait(1.5);
        mHands.tapIfThere("resurgenceBtn");
        mHands.waitUntil([] { return topScreen() != "UIResurgence"; }, 20);
    } else if (isInTown()) {
        mHands.closeScreen();
    } else {
        // How a fight has ended.
        mHands.wait(1);
        // Takes the first of these that is there. With the guide in sight none is tapped, and the
        // next round follows the guide.
        for (const char* button : {"resceneBtn", "btnBack", "btn_back"}) {
            if (!guideInSight() && mHands.tapIfThere(button)) break;
        }
    }
}

void Traveller::enterDungeon(const std::string& button) {
    constexpr int StaminaForAny = 10;
    mHands.wait(1);
    mHands.tapIfThere(button);
    // Leaving town is the proof of being let in. If he stays, less than 10 stamina ends the
    // journey, while with 10 or more he backs out and tries again later.
    if (mHands.waitUntil([] { return !isInTown(); }, 1)) return;
    if (role().energy < StaminaForAny) throw Stuck("he would have to wait for stamina");
    mDiary.note("is not let in");
    if (the<UIMgr>().isExistConfirm()) mHands.follow("tap BtnCancel");
    mHands.closeScreen();
}

bool Traveller::staysQuiet() {
    // In another town a walk goes on only when its people have come.
    const bool isOnHisWay = the<FindWayMgr>().getFindWayData().has_value();
    // Quiet means that nothing stirs during the whole wait, not just at its start.
    return !mHands.waitUntil(isTownAstir, isOnHisWay ? 5 : 1);
}

void Traveller::watchForProgress() {
    mDiary.keepUp();
    // Without a hero the exchange isn't made, so a change is kept until the new map has him and is
    // then counted once. Going from one fight straight into another changes nothing here.
    if (hero() != nullptr && std::exchange(mWasInTown, isInTown()) != isInTown()) {
        mDiary.note("comes to " + std::to_string(the<SceneMgr>().getSceneId()));
        if (!isInTown()) ++mDiary.chapter().fights;
        mHasSetOut = false;
    }
    // Any difference counts, not only a rise: from 950 down to 20 is progress as well.
    if (std::exchange(mExperience, role().exp) != role().exp) mLastProgress = mHands.seconds();
    if (mHands.seconds() - mLastProgress > SecondsUntilHeGivesUp) {
        throw Stuck("he gets nowhere" + whoStandsWhere());
    }
}

}  // namespace journey
