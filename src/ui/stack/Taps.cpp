/*
 * Compares the network's last id before and after a tap's handler: when it has changed, something
 * was sent, and the second tap of a double one is dropped.
 */
#include "src/ui/stack/Taps.h"

#include <utility>

#include "engine/input/Touches.h"
#include "src/base/NodeHelpers.h"
#include "src/net/GnetMgr.h"

namespace game {

using namespace engine;

void whenTappedIn(const Node* holder, std::string_view name, std::function<void()> tapped) {
    addCallBackToGUIButton(partOf(holder, name), [tapped = std::move(tapped)](Widget&) {
        const std::int64_t lastId = the<GnetMgr>().lastId();
        tapped();
        if (the<GnetMgr>().lastId() != lastId) the<Touches>().missSecondTapUnlessInRow();
    });
}

}  // namespace game
