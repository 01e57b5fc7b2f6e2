#pragma once

#include <string>
#include <string_view>

#include "engine/data/Value.h"

namespace game {

/// The text form of tables in which map files are kept: {["name"] = "a",[1] = 2,}. It only ever
/// builds values; nothing in such a text is run.

/// What is no table gives "nil". Numbers keep 14 significant digits.
std::string convertTableToString(const engine::Value& value);

/// Nothing for an empty text and for "nil". Throws an Error for a text that breaks the grammar or
/// nests deeper than 128.
engine::Value convertStringToTable(std::string_view text);

namespace table {

/// The text form for logs: whatever could log somebody in is hidden.
std::string tostring(const engine::Value& value);

}  // namespace table

/// Writes a table to the debug log, one entry a line, with the same things hidden.
void print_r(const engine::Value& value, std::string_view label = "");

/// A number with up to 14 significant digits, in exponent form when it is very large or small.
std::string numberForm(double number);

}  // namespace game
