#pragma once

#include "src/ui/stack/UIBase.h"

namespace game {

/// Somebody asks for a quest to be done. A tap turns from his words to what it brings. The answer
/// to an accept closes the dialog; see `TaskMgr`.
class UITaskNpcDialogue : public UIBase {
public:
    explicit UITaskNpcDialogue(const engine::Value& questId);

protected:
    void onEnter() override;
    bool onTouch(const engine::Touch& touch) override;

private:
    void updateItem();

    const int mTaskId;
};

}  // namespace game
