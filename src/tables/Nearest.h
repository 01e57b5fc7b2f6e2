#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace game {

class AnyTable;

/// The ids of all rows, in their order.
std::vector<std::string> idsOf(const AnyTable& table);

/// ", perhaps price" for a "pirce": the one of the known names that was most likely meant. Nothing
/// when none is much like it.
std::string perhaps(std::string_view written, const std::vector<std::string>& known);

}  // namespace game
