#pragma once

#include "src/ui/stack/UIBase.h"

namespace game {

/// Shown while the next scene's resources load: a bar, a tip and one of several backgrounds.
/// Opened and driven through `UIMgr`.
class UILoading : public UIBase {
public:
    UILoading() : UIBase("res/ui/UILoading.json") {}

    /// 0 to 100. Does nothing before the screen has entered.
    void setPercentFunc(double percent);
    /// Sends the health notice across the screen, once.
    void playHealthNoticeShow();

protected:
    void onEnter() override;
};

}  // namespace game
