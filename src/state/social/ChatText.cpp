#include "src/state/social/ChatText.h"

#include <algorithm>

namespace game {

namespace {

constexpr std::size_t MarkLength = 4;

bool beginsWithMark(std::string_view text) {
    const auto isDigit = [](char byte) { return byte >= '0' && byte <= '9'; };
    return text.size() >= MarkLength && text[0] == '/' && isDigit(text[1]) && isDigit(text[2]) &&
           text[3] == '/';
}

ChatPiece pieceOfMark(std::string_view mark) {
    const std::string digits(mark.substr(1, 2));
    if (digits < "01" || digits > "30") return {.text = std::string(mark)};
    return {.img = "res/ui/Chat/expression/" + digits + ".png"};
}

}  // namespace

std::vector<std::string_view> chatUnits(std::string_view text) {
    const auto continuesCharacter = [](unsigned char byte) { return (byte & 0xc0) == 0x80; };
    std::vector<std::string_view> units;
    while (!text.empty()) {
        std::size_t length = beginsWithMark(text) ? MarkLength : 1;
        while (length < text.size() && continuesCharacter(text[length])) ++length;
        units.push_back(text.substr(0, length));
        text.remove_prefix(length);
    }
    return units;
}

std::vector<ChatPiece> analyzeExpression(std::string_view text) {
    std::vector<ChatPiece> pieces;
    bool isInText = false;
    for (const std::string_view unit : chatUnits(text)) {
        if (beginsWithMark(unit)) {
            pieces.push_back(pieceOfMark(unit));
            isInText = false;
            continue;
        }
        if (!isInText) pieces.emplace_back();
        pieces.back().text += unit;
        isInText = true;
    }
    return pieces;
}

int countChar(std::string_view text) {
    const auto ascii = std::ranges::count_if(text, [](unsigned char byte) { return byte < 128; });
    return static_cast<int>(ascii + 2 * ((std::ssize(text) - ascii) / 3));
}

}  // namespace game
