#pragma once

#include <string>
#include <string_view>

#include "engine/data/Value.h"

namespace engine {

/// Whole numbers as signed integers of the shortest form, never unsigned; others as float64; texts
/// as fixstr, str16 or str32; keys exactly 1 to n as an array, an empty table as an empty array.
std::string packMessage(const Value& value);

/// Reads every form but 0xC1; binary as text, extensions as nothing. Throws an Error for a body
/// that ends early ("missing bytes"), goes on too long ("extra bytes") or nests deeper than 128.
Value unpackMessage(std::string_view body);

}  // namespace engine
