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

protected:
    void onEnter() override;

private:
    void showLine();
    void finish();

    const PlotQuestRow* const mQuest;
    const int mNpcId;
    std::size_t mLine = 0;
};

}  // namespace game
