#pragma once

#include "src/ui/stack/UIBase.h"

namespace game {

/// The copy is lost: the scene darkens, and one button leads back to town.
class UIFail : public UIBase {
public:
    UIFail() : UIBase("") {}

protected:
    void onEnter() override;

private:
    void onBackBtn();
};

}  // namespace game
