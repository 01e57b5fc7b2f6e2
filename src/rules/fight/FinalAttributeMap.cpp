/*
 * Lists the held keys in the order of `Attr`, those set to 0 included.
 */
#include "src/rules/fight/FinalAttributeMap.h"

namespace game {

std::vector<Attr> FinalAttributeMap::keys() const {
    std::vector<Attr> held;
    for (std::size_t key = 0; key < MostAttributes; ++key) {
        if (mHeld[key]) held.push_back(static_cast<Attr>(key));
    }
    return held;
}

}  // namespace game
