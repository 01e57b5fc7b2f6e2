#pragma once

#include <optional>

#include "src/state/quests/CacheTask.h"
#include "src/state/quests/TaskAttr.h"
#include "src/ui/common/lists/RowList.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The role's quests, and all that can be done with the selected one: take it, go or sweep, hand it
/// in, and for those that come in rounds claim a double reward or draw another.
class UITask : public UIBase {
public:
    /// Takes the quest to begin with, or nothing.
    explicit UITask(const engine::Value& questId = {});

    /// One quest has taken another's place in the cache.
    void showReplaced();
    /// The same with the answer to an accept, whose new mark fades in.
    void showAccepted();
    /// For the guide: where the last daily quest's row is on the screen. (0, 0) for other types.
    engine::Point getTaskPosByType(int type) const;

protected:
    void onEnter() override;

private:
    void onQuestsChanged(const NotifyEvent& one);
    void refreshWholeTaskList();
    /// Selects the quest that was selected, else the one at that place from 1; or the lowest of
    /// the type that was tapped last, when that comes further down.
    void showList(int place);
    void fillRow(engine::Widget& row, int questId) const;
    void itemBgCallBack(int questId);

    void showQuest();
    void updateTargetInfo(const PlotQuestRow& quest);
    void showButtontWithStateAndType(int type, int state);
    void showTaskLevel();
    void showRewardGoods(const PlotQuestRow& quest);
    void setXiaohaoTip(int type);

    void go();
    void askToDrawAgain(int questId);
    void askToDouble(int questId);

    const int mGotTaskId;
    int mSelectedTaskId = 0;
    /// Of the quest that was tapped last.
    int currentSelectType = 0;
    /// Runs for it are paid, but until the quests are told anew it still asks for them.
    int mSweptTaskId = 0;
    /// Asks about the quests as they stand, so a change ends him and his question.
    std::optional<engine::Owner> mAsker{std::in_place};
    std::optional<RowList> mRows;
};

}  // namespace game
