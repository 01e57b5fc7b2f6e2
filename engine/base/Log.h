#pragma once

#include <string_view>

namespace engine {

/// Lines for people who look after the program. `complain` is for bad input from outside: every
/// different line is written once, however often it comes. Nobody passes secrets here.
namespace log {

/// Written only when debug output is switched on.
void debug(std::string_view line);
/// Written always.
void line(std::string_view line);
/// Written always, but each different line only once.
void complain(std::string_view line);
void setDebug(bool on);
bool isDebug();

}  // namespace log

}  // namespace engine
