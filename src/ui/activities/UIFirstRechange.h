#pragma once

#include <optional>

#include "src/ui/activities/rows/ClaimButton.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The gift for the first recharge, and one button that leads to the recharge or, after it, claims
/// the gift. It shows how things stand when it opens.
class UIFirstRechange : public UIBase {
public:
    UIFirstRechange() : UIBase("res/ui/UIFirstrecharge.json") {}

protected:
    void onEnter() override;

private:
    /// Lays the pattern over the background.
    void tileBackground();

    /// None while the button leads to the recharge.
    std::optional<ClaimButton> mClaim;
};

}  // namespace game
