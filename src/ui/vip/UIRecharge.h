#pragma once

#include "src/ui/stack/UIBase.h"

namespace game {

/// The packages of ingots, below the way to the next VIP level. No payment is taken: a card only
/// says so.
class UIRecharge : public UIBase {
protected:
    void onEnter() override;

private:
    void initList();
};

}  // namespace game
