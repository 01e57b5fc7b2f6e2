#pragma once

#include "src/ui/stack/UIBase.h"

namespace game {

/// The skeleton that new screens are copied from; docs/screens.md tells how they go on.
class UIXXXX : public UIBase {
public:
    UIXXXX() : UIBase("res/ui/UIXXXX/UIXXXX.json") {}

    void refresh();

protected:
    void onEnter() override;
};

}  // namespace game
