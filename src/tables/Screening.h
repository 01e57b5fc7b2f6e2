#pragma once

#include <string>

namespace game {

struct ScreenedText {
    /// Whether a banned word stood in it.
    bool found = false;
    /// The text with an asterisk for every byte of a banned word.
    std::string text;
};
/// Masks the words that nobody may write, as the designers list them. Each word is looked for in
/// what the earlier ones have left.
ScreenedText getScreeningMsg(std::string text);

}  // namespace game
