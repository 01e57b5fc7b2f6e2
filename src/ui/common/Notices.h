#pragma once

#include <string>

namespace game {

// A notice of one colour that floats by and stays for so many seconds. Those of several colours go
// to `Tips` itself.

void showNotice(const std::string& text, double seconds = 1);
void showRedNotice(const std::string& text, double seconds = 1);

}  // namespace game
