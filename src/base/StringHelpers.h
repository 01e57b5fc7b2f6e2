#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace game {

/// Texts are bytes, mostly UTF-8; positions and lengths count bytes, positions from 1.
using Texts = std::vector<std::string>;

/// The pieces between any of the separator bytes; never an empty one.
Texts split(std::string_view text, std::string_view separators);
/// The pieces between whole separators, empty ones included; at most `maximum` cuts unless it is 0.
Texts Split(std::string_view text, std::string_view separator = " ", int maximum = 0);
/// The lines that are not empty.
Texts Splitlines(std::string_view text);
/// One text a byte.
Texts toArray(std::string_view text);

/// First and last position of the last `part`.
std::optional<std::pair<std::size_t, std::size_t>> Rfind(std::string_view text,
                                                         std::string_view part);
/// Whether any of these bytes occurs.
bool IsHaveChar(std::string_view text, std::string_view characters);
/// ASCII letters and digits.
bool Isalpha(unsigned char byte);
bool StringIsAlpha(std::string_view text);
bool Beginswith(std::string_view text, std::string_view part);
/// The same test under its other name.
inline bool Startswith(std::string_view text, std::string_view part) {
    return Beginswith(text, part);
}
bool Endswith(std::string_view text, std::string_view part);
/// Whether the text is a number in exactly the form that the client writes: "12", not "012" or
/// "1.0".
bool Isnumber(std::string_view text);

/// Whether it can be read as a name: every character shows by itself, steers no other, and no blank
/// stands at either end.
bool isLegible(std::string_view text);

/// Without the leading, trailing or both kinds of `characters`.
std::string Lstrip(std::string_view text, std::string_view characters = " \t\n\v\f\r");
std::string Rstrip(std::string_view text, std::string_view characters = " \t\n\v\f\r");
std::string Strip(std::string_view text, std::string_view characters = " \t\n\v\f\r");
/// One copy of `part` wherever several stand back to back.
std::string Squeeze(std::string_view text, std::string_view part);

/// "a/b.png" gives "b.png"; empty for a path without a folder or an extension.
std::string stripFileName(std::string_view path);
/// "dir/name.tar.gz" gives "name.tar"; empty unless the extension is made of letters.
std::string stripFileNameExcepExtension(std::string_view path);
/// "a/b.c.json" gives "a/b.c"; a path without an extension stays as it is.
std::string stripExtension(std::string_view path);
/// "a/b.c.json" gives "json"; empty for none.
std::string getExtension(std::string_view path);

}  // namespace game
