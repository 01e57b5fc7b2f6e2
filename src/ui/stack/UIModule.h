#pragma once

#include "src/ui/stack/UIBase.h"

namespace game {

/// An empty window with a title and an X. docs/screens.md names the screens to copy from.
class UIXXXX : public UIBase {
public:
    UIXXXX() : UIBase("res/ui/UIXXXX/UIXXXX.json") {}

    void refresh();

protected:
    void onEnter() override;
};

}  // namespace game
