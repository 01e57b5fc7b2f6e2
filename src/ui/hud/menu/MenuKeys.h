#pragma once

#include <string_view>

namespace game {

/// Opens the function of that menu key: its screen, or the request whose answer opens it.
void openMenuFunction(std::string_view key);

}  // namespace game
