#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/data/Value.h"

namespace engine {

/// Objects keyed by member name, arrays from 1, null as nothing; of a repeated key the later value
/// wins. Nothing for a text that is broken or nested deeper than 128.
std::optional<Value> readJson(std::string_view text);

/// Tables that are lists as arrays, others as objects. An empty table is written as an object when
/// `emptyAsObject`, else as an array. Bytes that are no UTF-8 become U+FFFD.
std::string writeJson(const Value& value, bool emptyAsObject = false);

}  // namespace engine
