/*
 * Cuts, tests and trims byte strings. split treats its separators as a set of single bytes, Split
 * as one whole string, and the strip functions take their characters as a set too. The path
 * functions rest on extensionDot, which decides whether there is an extension at all, and
 * isLegible works on decoded characters rather than bytes.
 */
#include "src/base/StringHelpers.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "engine/text/Utf8.h"
#include "src/base/TableText.h"

namespace game {

namespace {

bool isLetter(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}

/// Where the dot of the extension stands; npos when there is none.
std::size_t extensionDot(std::string_view path) {
    const std::size_t dot = path.rfind('.');
    // A dot at the very start or end makes no extension: ".json" and "name." both give npos.
    if (dot == path.npos || dot == 0 || dot + 1 == path.size()) return path.npos;
    // Also keeps a dot in a folder name from counting: in "a.b/c" the rest is "b/c", and the slash
    // fails the test.
    return StringIsAlpha(path.substr(dot + 1)) ? dot : path.npos;
}

/// First and last of each run of characters that show nothing by themselves: controls, marks that
/// turn the direction or pile up on their neighbour, fillers and blanks of no or odd width, line
/// ends, halves, private ones and noncharacters.
constexpr std::array<std::pair<char32_t, char32_t>, 27> Unseen = {
    {{0x0, 0x1f},        {0x7f, 0xa0},         {0xad, 0xad},     {0x300, 0x36f},   {0x483, 0x489},
     {0x1680, 0x1680},   {0x1ab0, 0x1aff},     {0x1dc0, 0x1dff}, {0x20d0, 0x20ff}, {0xfe20, 0xfe2f},
     {0x1d173, 0x1d17a}, {0x61c, 0x61c},       {0x115f, 0x1160}, {0x17b4, 0x17b5}, {0x180b, 0x180f},
     {0x2000, 0x200f},   {0x2028, 0x202f},     {0x205f, 0x206f}, {0x2800, 0x2800}, {0x3164, 0x3164},
     {0xd800, 0xf8ff},   {0xfe00, 0xfe0f},     {0xfeff, 0xfeff}, {0xffa0, 0xffa0}, {0xfff0, 0xffff},
     {0x1bca0, 0x1bca3}, {0xe0000, 0x7fffffff}}};

bool isSeen(char32_t character) {
    return std::ranges::none_of(
        Unseen, [&](const auto& run) { return character >= run.first && character <= run.second; });
}

// These two are not in Unseen, so isLegible accepts them inside a text and refuses them at its
// ends.
bool isBlank(char32_t character) {
    return character == U' ' || character == U'\u3000';
}

}  // namespace

bool isLegible(std::string_view text) {
    const std::u32string characters = engine::decodeUtf8(text);
    return !characters.empty() && !isBlank(characters.front()) && !isBlank(characters.back()) &&
           std::ranges::all_of(characters, isSeen);
}

Texts split(std::string_view text, std::string_view separators) {
    Texts pieces;
    std::size_t start = text.find_first_not_of(separators);
    while (start != text.npos) {
        const std::size_t end = std::min(text.find_first_of(separators, start), text.size());
        pieces.emplace_back(text.substr(start, end - start));
        start = text.find_first_not_of(separators, end);
    }
    return pieces;
}

Texts Split(std::string_view text, std::string_view separator, int maximum) {
    Texts pieces;
    if (text.empty()) return pieces;
    for (int cuts = 1;; ++cuts) {
        const std::size_t end = separator.empty() ? text.npos : text.find(separator);
        // Cuts count from 1, so with maximum 1 "a b c" gives "a" and "b c"; the uncut rest is
        // added below the loop. An empty separator makes no cut.
        if ((maximum != 0 && cuts > maximum) || end == text.npos) break;
        pieces.emplace_back(text.substr(0, end));
        text.remove_prefix(end + separator.size());
    }
    pieces.emplace_back(text);
    return pieces;
}

Texts Splitlines(std::string_view text) {
    return split(text, "\n");
}

Texts toArray(std::string_view text) {
    Texts bytes;
    for (const char c : text) bytes.emplace_back(1, c);
    return bytes;
}

std::optional<std::pair<std::size_t, std::size_t>> Rfind(std::string_view text,
                                                         std::string_view part) {
    const std::size_t at = text.rfind(part);
    if (at == text.npos) return {};
    // From 0-based to 1-based, both ends included: "b" in "abcb" is found at 3 and gives 4 and 4.
    return std::pair(at + 1, at + part.size());
}

bool IsHaveChar(std::string_view text, std::string_view characters) {
    return text.find_first_of(characters) != text.npos;
}

bool Isalpha(unsigned char byte) {
    return isLetter(static_cast<char>(byte)) || (byte >= '0' && byte <= '9');
}

bool StringIsAlpha(std::string_view text) {
    return std::all_of(text.begin(), text.end(), Isalpha);
}

bool Beginswith(std::string_view text, std::string_view part) {
    return text.starts_with(part);
}

bool Endswith(std::string_view text, std::string_view part) {
    return text.ends_with(part);
}

bool Isnumber(std::string_view text) {
    // "inf" and "nan" are read as numbers too, but hold no digit.
    if (text.find_first_of("0123456789") == text.npos) return false;
    double number = 0;
    const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
    // Writing the number back must give the same bytes, which also refuses what from_chars leaves
    // unread: "12ab" reads as 12 and comes back as "12".
    return read.ec == std::errc() && numberForm(number) == text;
}

std::string Lstrip(std::string_view text, std::string_view characters) {
    text.remove_prefix(std::min(text.find_first_not_of(characters), text.size()));
    return std::string(text);
}

std::string Rstrip(std::string_view text, std::string_view characters) {
    // npos + 1 wraps to 0, so a text of nothing but these characters becomes empty.
    return std::string(text.substr(0, text.find_last_not_of(characters) + 1));
}

std::string Strip(std::string_view text, std::string_view characters) {
    return Rstrip(Lstrip(text, characters), characters);
}

std::string Squeeze(std::string_view text, std::string_view part) {
    // An empty part is found at 0 and drops no bytes, so the loops below would not end.
    if (part.empty()) return std::string(text);
    std::string squeezed;
    for (std::size_t at; (at = text.find(part)) != text.npos;) {
        // Keeps the first copy, then drops the whole run: for "," in "a,,,b" this adds "a,",
        // leaves "b" and ends with "a,b".
        squeezed += text.substr(0, at + part.size());
        text.remove_prefix(at);
        while (text.starts_with(part)) text.remove_prefix(part.size());
    }
    return squeezed += text;
}

std::string stripFileName(std::string_view path) {
    const std::size_t slash = path.rfind('/');
    if (slash == path.npos || slash == 0 || extensionDot(path) == path.npos) return "";
    return std::string(path.substr(slash + 1));
}

std::string stripFileNameExcepExtension(std::string_view path) {
    const std::size_t slash = path.rfind('/');
    const std::size_t dot = extensionDot(path);
    if (slash == path.npos || dot == path.npos) return "";
    const std::string_view extension = path.substr(dot + 1);
    // Stricter than extensionDot, which lets digits pass: "a/b.mp3" gives an empty text.
    if (!std::all_of(extension.begin(), extension.end(), isLetter)) return "";
    // The dot is behind the slash, as extensionDot refuses a slash in the extension:
    // "dir/name.tar.gz" has them at 3 and 12, which gives 8 bytes from 4.
    return std::string(path.substr(slash + 1, dot - slash - 1));
}

std::string stripExtension(std::string_view path) {
    // npos as the length takes the whole path, so a missing extension needs no case of its own.
    return std::string(path.substr(0, extensionDot(path)));
}

std::string getExtension(std::string_view path) {
    const std::size_t dot = extensionDot(path);
    return dot == path.npos ? "" : std::string(path.substr(dot + 1));
}

}  // namespace game
