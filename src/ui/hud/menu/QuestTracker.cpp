/*
 * Keeps the quest line of the menu in step with the quest cache and the role, and turns a tap into
 * the next step of that quest. Both sides share lastTaskData, the row that checkLastTask gave
 * last, which may be null. A tap passes the level check in onTapped, then runLastTask asks the
 * cache again and acts on the quest's state. The constructor wires the touches and adds the hand;
 * the words and the glow need start.
 */
#include "src/ui/hud/menu/QuestTracker.h"

#include <algorithm>
#include <array>

#include "engine/base/Log.h"
#include "engine/widget/Button.h"
#include "src/base/NotifyMgr.h"
#include "src/net/NativeCalls.h"
#include "src/state/followers/MenuHud.h"
#include "src/state/quests/CacheTask.h"
#include "src/state/role/DTRole.h"
#include "src/tables/Tables.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/hud/town/PressedTint.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/resources/Figures.h"

namespace game {

using namespace engine;

namespace {

/// In the order in which a quest's row lists the tracker's words and pictures.
constexpr std::array TrackedStates = {QUEST_STATUS_AVAILABLE, QUEST_STATUS_INCOMPLETE,
                                      QUEST_STATUS_COMPLETE, QUEST_STATUS_UNAVAILABLE};

}  // namespace

QuestTracker::QuestTracker(Widget& layout)
    : mLayout(layout), rightUp_btn(*partOf<Button>(&layout, "rightUp_btn")) {
    tintWhilePressed(rightUp_btn, [this] { onTapped(); });
    tintWhilePressed(*partOf(&mLayout, "trackPlate"), [this] { onTapped(); });
    // A role of level 7 gets the hand, one of level 8 does not. Its z of 2 puts it above the glow,
    // which has 1.
    if (the<DTRole>().mLevel < LIMIT_EFFECT_LEVEL) addEffect("26000027", PointerTag, {-3, -33}, 2);
}

void QuestTracker::start() {
    // Both callbacks are bound to this object, and UIMainMenu::onExit takes them off by its
    // address.
    the<NotifyMgr>().reg(CacheTask::CHANGED, callback<&QuestTracker::initTrackInfo>(this));
    the<NotifyMgr>().reg(DTRole::CHANGED, callback<&QuestTracker::onRoleChanged>(this));
    initTrackInfo();
}

void QuestTracker::initTrackInfo() {
    lastTaskData = the<CacheTask>().checkLastTask();
    if (lastTaskData == nullptr) return log::debug("self.lastTaskData为空");
    const PlotQuestRow& quest = *lastTaskData;
    const auto state = the<CacheTask>().getStateWithId(quest.refid);
    if (!state) return showNoQuest();
    // QUEST_STATUS_COMPLETE stands third, so it gives index 2. A state that is not listed gives 4,
    // the size, and leaves the tracker as it is.
    const std::size_t index = std::ranges::find(TrackedStates, *state) - TrackedStates.begin();
    if (index == TrackedStates.size()) return;

    showCompleteEffect(state == QUEST_STATUS_COMPLETE);
    if (state == QUEST_STATUS_INCOMPLETE) the<NativeCalls>().setTaskBegin(quest.name);
    // A row may list fewer titles than there are states: with two titles, index 2 ends here and
    // the old words stay.
    if (index >= quest.questGuideTitle.size()) {
        return log::debug("self.lastTaskData.questGuideTitle不存在");
    }
    setText(&mLayout, "desc1", quest.questGuideTitle[index].action);
    setText(&mLayout, "desc2", quest.questGuideTitle[index].title);
    showLimit();
    // Pictures are a list of their own and may be shorter than the titles; the button then keeps
    // the picture it has.
    if (index >= quest.questGuideIcon.size()) return;
    const std::string picture =
        "res/ui/UIMainMenu/" + std::to_string(quest.questGuideIcon[index]) + ".png";
    // One picture serves all the button's looks, so a press shows through the tint alone.
    rightUp_btn.setPictures(picture, picture, picture);
}

/// The last one was handed in. It must not go on glowing as if it waited for that.
void QuestTracker::showNoQuest() {
    showCompleteEffect(false);
    setText(&mLayout, "desc1", "");
    setText(&mLayout, "desc2", "暂无主线任务");
    showLimit();
}

void QuestTracker::showLimit() {
    // taskLimit is false without a quest, which keeps lastTaskData from being read when null. An
    // acceptLevel of 20 gives "20级可接", and a quest that can be taken clears the line.
    setText(&mLayout, "desc3",
            taskLimit() ? std::to_string(lastTaskData->acceptLevel) + "级可接" : "");
}

void QuestTracker::setBtnEnabled(bool isEnabled) {
    rightUp_btn.setTouchEnabled(isEnabled);
    partOf(&mLayout, "trackPlate")->setTouchEnabled(isEnabled);
}

void QuestTracker::showPointer(bool isShown) {
    if (Node* hand = mLayout.childByTag(PointerTag)) hand->setVisible(isShown);
}

void QuestTracker::checkIfShowEffect() {
    if (the<DTRole>().mLevel >= LIMIT_EFFECT_LEVEL) mLayout.removeChildByTag(PointerTag);
}

void QuestTracker::onTapped() {
    // The plate looks the same, whatever comes next.
    the<Touches>().missSecondTap();
    if (!taskLimit()) return runLastTask();
    showRedNotice("等级不足,不可接取此任务。", 2);
}

void QuestTracker::runLastTask() {
    // Fetched anew, so that the tap acts on the quest that the cache names now and not on the one
    // shown last.
    lastTaskData = the<CacheTask>().checkLastTask();
    if (lastTaskData == nullptr) return log::debug("没有当前任务追踪");
    const int id = lastTaskData->refid;
    if (lastTaskData->questType == TASK_TYEP_DAILY) {
        the<UIMgr>().openByType("UITask", id);
        return;
    }
    auto* errands = follower<QuestErrands>();
    if (errands == nullptr) return;
    const auto state = the<CacheTask>().getStateWithId(id);
    if (state == QUEST_STATUS_AVAILABLE) {
        errands->sendTaskAccept(id);
    } else if (state == QUEST_STATUS_COMPLETE) {
        // Locked before the request leaves, so a second tap cannot hand the same quest in again.
        // UIMainMenu::openIcon is one place that unlocks it.
        setBtnEnabled(false);
        errands->sendTaskFinish(id);
    } else if (state == QUEST_STATUS_INCOMPLETE) {
        errands->goTask(id);
    }
}

bool QuestTracker::taskLimit() const {
    return lastTaskData != nullptr && the<CacheTask>().isTooEarly(*lastTaskData);
}

void QuestTracker::showCompleteEffect(bool isShown) {
    if (!isShown) {
        mLayout.removeChildByTag(CompleteEffectTag);
    } else if (mLayout.childByTag(CompleteEffectTag) == nullptr) {
        addEffect("26000022", CompleteEffectTag, {0, 8}, 1);
    }
}

void QuestTracker::addEffect(const char* figure, int tag, Point offset, int z) {
    const auto effect = createArmature(figure);
    if (!effect) return;
    effect->setTag(tag);
    effect->setPosition(rightUp_btn.position() + offset);
    effect->play(0);
    // Added to the layout and not to the button, because the other methods look for the tags among
    // the layout's children.
    mLayout.addChild(effect, z);
}

}  // namespace game
