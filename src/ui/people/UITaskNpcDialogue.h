#pragma once

#include "src/ui/stack/UIBase.h"

namespace game {

/// Somebody asks for a quest to be done. A tap turns from his words to what it brings. The dialog
/// closes when the quest can't be taken any more, mostly because it was.
class UITaskNpcDialogue : public UIBase {
public:
    explicit UITaskNpcDialogue(const engine::Value& questId);

protected:
    void onEnter() override;
    bool onTouch(const engine::Touch& touch) override;

private:
    void updateItem();
    void onQuestsChanged();

    const int mTaskId;
};

}  // namespace game
