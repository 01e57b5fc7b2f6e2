#pragma once

#include "src/ui/stack/UIBase.h"

namespace game {

struct PlotQuestRow;

/// The talk at the end of a quest's walk, a line for each tap. Only after the last one does the
/// server hear that it has taken place; who leaves before keeps the goal and can come again.
class UIFindNpc : public UIBase {
public:
    /// Takes {taskId, npcId}.
    explicit UIFindNpc(const engine::Value& arguments);

    /// So many seconds after a talk, a tap may still be meant for its next line, and not for the
    /// town's buttons that lie below the words.
    static constexpr double TalkingPace = 0.6;

protected:
    void onEnter() override;

private:
    void goOn();
    void showLine();
    void finish();

    const PlotQuestRow* const mQuest;
    const int mNpcId;
    std::size_t mLine = 0;
};

}  // namespace game
