#pragma once

#include <memory>
#include <vector>

#include "src/ui/stack/UIBase.h"
#include "src/ui/vip/VipItem.h"

namespace game {

/// The VIP levels, a page each, open at the role's own.
class UIVip : public UIBase {
protected:
    void onEnter() override;

private:
    void initVipData();
    void onRoleChanged();
    void checkArrow();

    engine::PageView* mPages = nullptr;
    std::vector<std::shared_ptr<VipItem>> mLevels;
};

}  // namespace game
