#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace game {

// What players write. A slash, two digits and a slash are a mark; "/01/" to "/30/" stand for
// expressions, small faces that are drawn in their place.

constexpr std::size_t MarkLength = 4;
constexpr int ExpressionCount = 30;
/// Of the expression with these two digits.
std::string expressionPicture(const std::string& digits);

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
/// What keys take as one: there a mark that names no expression is mere characters.
std::vector<std::string_view> writtenUnits(std::string_view text);

/// All marks, also those that name no expression.
int countExpression(std::string_view text);

enum class LineBreaks { Blanked, Kept };
/// What another player wrote, made fit to be shown: whole UTF-8 of bounded length, with blanks in
/// the place of control characters.
std::string tamed(std::string_view text, std::size_t mostCharacters,
                  LineBreaks breaks = LineBreaks::Blanked);
constexpr std::size_t LongestName = 20;

/// How long a text counts against a limit: 1 for an ASCII character, 2 for a Chinese one.
int countChar(std::string_view text);
/// The same where expressions are free.
int countSpoken(std::string_view text);
/// For limits that are told in Chinese characters: an ASCII character is half of one.
int countInChinese(std::string_view text);

}  // namespace game
