#pragma once

#include <optional>

#include "src/ui/common/lists/TabGroup.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The frame of a screen for pets, which the game does not have: two tabs that can be chosen and
/// three buttons without effect. It opens only by its type.
class UIPet : public UIBase {
public:
    UIPet() : UIBase("res/ui/UIPet/UIPet.json") {}

protected:
    void onEnter() override;

private:
    std::optional<TabGroup> mTabs;
};

}  // namespace game
