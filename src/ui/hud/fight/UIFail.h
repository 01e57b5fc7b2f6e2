#pragma once

#include "src/ui/stack/UIBase.h"
#include "src/world/ai/AiMgr.h"

namespace game {

/// The copy is lost: everybody leaves off, the scene darkens, and one button leads back to town.
class UIFail : public UIBase {
public:
    UIFail() : UIBase("") {}

protected:
    void onEnter() override;

private:
    void onBackBtn();

    Minds::Hold mQuiet;
};

}  // namespace game
