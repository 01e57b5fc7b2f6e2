/*
 * Finds the named part below a holder and wraps the argument-free handler in the button callback
 * it needs.
 */
#include "src/ui/common/Taps.h"

#include "src/base/NodeHelpers.h"

namespace game {

using namespace engine;

void whenTappedIn(const Node* holder, std::string_view name, std::function<void()> tapped) {
    addCallBackToGUIButton(partOf(holder, name),
                           [tapped = std::move(tapped)](Widget&) { tapped(); });
}

}  // namespace game
