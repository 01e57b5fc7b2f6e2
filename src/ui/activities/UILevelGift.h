#pragma once

#include <vector>

#include "src/ui/stack/UIBase.h"

namespace game {

struct LevelGift;

/// Sells the level gift that fits the role's level, at a price that is cut. The button changes only
/// with the server's push, not with the answer to the purchase.
class UILevelGift : public UIBase {
public:
    /// Tells the town's menu whether there is a gift to buy.
    static void notifyStateChange();

protected:
    void onEnter() override;

private:
    void refresh();
    void initUI(const LevelGift& gift);
    void initRewardItems(const LevelGift& gift);
    void onPayBtn(const LevelGift& gift);
    void onDataChange(const NotifyEvent& event);

    std::vector<engine::Node*> mGrids;
};

}  // namespace game
