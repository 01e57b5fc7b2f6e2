/*
 * Looks attributes up by name with a linear search; reading a missing one adds nothing.
 */
#include "src/tables/Encodings.h"

#include <algorithm>

namespace game {

double Attributes::operator[](std::string_view name) const {
    const auto found = std::ranges::find(
        mNumbers, name, [](auto& entry) -> std::string_view { return entry.first; });
    return found == mNumbers.end() ? 0 : found->second;
}

double& Attributes::at(std::string_view name) {
    const auto found = std::ranges::find(
        mNumbers, name, [](auto& entry) -> std::string_view { return entry.first; });
    // Adding an entry may move the others, so a reference from an earlier `at` must not be kept
    // across it.
    return found == mNumbers.end() ? mNumbers.emplace_back(name, 0).second : found->second;
}

}  // namespace game
