#pragma once

#include <functional>
#include <string>

#include "src/ui/stack/UIBase.h"

namespace game {

/// What somebody in town says when he is spoken to, with a link to the screen that he keeps, if any,
/// and one for each quest that he offers or takes back. A touch beside the links ends the talk.
class UINpcDialogue : public UIBase {
public:
    /// Takes what the server says of him: {npc_id, functionType, text, shop_id, task}.
    explicit UINpcDialogue(engine::Value talk);

protected:
    void onEnter() override;
    bool onTouch(const engine::Touch& touch) override;

private:
    void addQuestLink(const engine::Value& quest);
    /// A tap closes the window before it does `deed`.
    void addLink(const std::string& colouredText, const std::string& icon,
                 std::function<void()> deed);
    void openFunction(int function) const;

    const engine::Value mTalk;
    /// Whoever closes it sooner may still be tapping through the talk before it.
    bool mIsRead = false;
};

}  // namespace game
