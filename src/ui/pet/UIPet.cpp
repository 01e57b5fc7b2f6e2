/*
 * Builds the two tabs over the loaded layout and starts with the first.
 */
#include "src/ui/pet/UIPet.h"

namespace game {

void UIPet::onEnter() {
    UIBase::onEnter();
    whenTapped("BtnBack", [this] { close(); });
    mTabs.emplace(root, std::vector<TabGroup::Tab>{{"BtnSoul"}, {"BtnBeckon"}}, nullptr);
    mTabs->choose(0);
}

}  // namespace game
