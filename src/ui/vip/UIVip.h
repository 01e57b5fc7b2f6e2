#pragma once

#include "src/ui/stack/UIBase.h"

namespace game {

/// The VIP levels, a page each, open at the role's own. Drawn once, from the role as it is then.
class UIVip : public UIBase {
protected:
    void onEnter() override;

private:
    void initVipData();
    void checkArrow();

    engine::PageView* mPages = nullptr;
};

}  // namespace game
