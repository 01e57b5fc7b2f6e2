#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace game {

// What players write. A slash, two digits and a slash are a mark; "/01/" to "/30/" stand for
// expressions, small faces that are drawn in their place.

/// Either a text or the picture of an expression.
struct ChatPiece {
    std::string text{};
    std::string img{};

    bool operator==(const ChatPiece&) const = default;
};

/// A mark that names no expression is a text piece of its own.
std::vector<ChatPiece> analyzeExpression(std::string_view text);

/// The characters and marks of the text, each whole: where it may be cut.
std::vector<std::string_view> chatUnits(std::string_view text);

/// How long a text counts against a limit: 1 for an ASCII character, 2 for a Chinese one.
int countChar(std::string_view text);

}  // namespace game
