/*
 * Splits chat text into characters and expression marks, and measures and cleans it. `chatUnits`
 * does the splitting on which the drawing, the key handling and the counting of marks rest, so
 * they agree on where a mark begins. The limits are counted from bytes in `countChar`, and the
 * other two measures derive from it.
 */
#include "src/state/social/ChatText.h"

#include <algorithm>

#include "engine/text/Utf8.h"

namespace game {

namespace {

bool beginsWithMark(std::string_view text) {
    const auto isDigit = [](char byte) { return byte >= '0' && byte <= '9'; };
    return text.size() >= MarkLength && text[0] == '/' && isDigit(text[1]) && isDigit(text[2]) &&
           text[3] == '/';
}

// Needs a text that `beginsWithMark` accepted, so `stoi` meets two digits. "/07/" becomes a
// picture; "/00/" and "/31/" come back as text.
ChatPiece pieceOfMark(std::string_view mark) {
    const std::string digits(mark.substr(1, 2));
    const int number = std::stoi(digits);
    if (number < 1 || number > ExpressionCount) return {.text = std::string(mark)};
    return {.img = expressionPicture(digits)};
}

}  // namespace

std::string expressionPicture(const std::string& digits) {
    return "res/ui/Chat/expression/" + digits + ".png";
}

std::vector<std::string_view> chatUnits(std::string_view text) {
    const auto continuesCharacter = [](unsigned char byte) { return (byte & 0xc0) == 0x80; };
    std::vector<std::string_view> units;
    while (!text.empty()) {
        // A mark is taken whole and its closing slash is used up: "/01/02/" is one mark followed
        // by "0", "2" and "/".
        std::size_t length = beginsWithMark(text) ? MarkLength : 1;
        while (length < text.size() && continuesCharacter(text[length])) ++length;
        units.push_back(text.substr(0, length));
        text.remove_prefix(length);
    }
    return units;
}

std::vector<std::string_view> writtenUnits(std::string_view text) {
    std::vector<std::string_view> units;
    for (const std::string_view unit : chatUnits(text)) {
        const bool isText = beginsWithMark(unit) && pieceOfMark(unit).img.empty();
        // "/45/" names no expression and falls into four units of one byte, while "/07/" stays
        // one.
        const std::size_t length = isText ? 1 : unit.size();
        for (std::size_t i = 0; i < unit.size(); i += length)
            units.push_back(unit.substr(i, length));
    }
    return units;
}

std::vector<ChatPiece> analyzeExpression(std::string_view text) {
    std::vector<ChatPiece> pieces;
    bool isInText = false;
    for (const std::string_view unit : chatUnits(text)) {
        if (beginsWithMark(unit)) {
            pieces.push_back(pieceOfMark(unit));
            // Text after a mark starts a new piece, even if the mark itself became text:
            // "hi/99/yo" gives "hi", "/99/" and "yo".
            isInText = false;
            continue;
        }
        if (!isInText) pieces.emplace_back();
        pieces.back().text += unit;
        isInText = true;
    }
    return pieces;
}

int countExpression(std::string_view text) {
    return static_cast<int>(std::ranges::count_if(chatUnits(text), beginsWithMark));
}

std::string tamed(std::string_view text, std::size_t mostCharacters, LineBreaks breaks) {
    // Cutting after decoding counts characters, not bytes, so none is split.
    std::u32string characters = engine::decodeUtf8(text).substr(0, mostCharacters);
    for (char32_t& character : characters) {
        const bool isKept = character == U'\n' && breaks == LineBreaks::Kept;
        if (character < U' ' && !isKept) character = U' ';
    }
    return engine::encodeUtf8(characters);
}

int countChar(std::string_view text) {
    const auto ascii = std::ranges::count_if(text, [](unsigned char byte) { return byte < 128; });
    // Takes three bytes for each character beyond ASCII: "ab你好" has 2 ASCII bytes and 6 others, so
    // 2 + 2 * (6 / 3) = 6.
    return static_cast<int>(ascii + 2 * ((std::ssize(text) - ascii) / 3));
}

int countSpoken(std::string_view text) {
    // A mark is four ASCII bytes and was counted as 4, so "hi/07/" comes to 6 - 4 = 2.
    return countChar(text) - countExpression(text) * static_cast<int>(MarkLength);
}

int countInChinese(std::string_view text) {
    // Rounds up: three ASCII characters count as 2.
    return (countChar(text) + 1) / 2;
}

}  // namespace game
