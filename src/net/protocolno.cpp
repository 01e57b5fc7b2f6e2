#include "src/net/protocolno.h"

#include <array>
#include <string_view>
#include <utility>

namespace game::protocolno {

namespace {

/// The compiler spells the message in this function's own name. That saves a second list of names
/// that would have to be kept in step with the numbers.
template <Number Message>
constexpr const char* spelling() {
    return __PRETTY_FUNCTION__;
}

template <int... Numbers>
constexpr auto spellings(std::integer_sequence<int, Numbers...>) {
    return std::array<const char*, sizeof...(Numbers)>{spelling<static_cast<Number>(Numbers)>()...};
}

constexpr int Highest = 999;

}  // namespace

std::string nameOf(int number) {
    static constexpr auto names = spellings(std::make_integer_sequence<int, Highest + 1>());
    if (number < 0 || number > Highest) return std::to_string(number);
    // "... [with Number Message = game::protocolno::AUTH_LOGIN; ...]"; what is no message is
    // spelled as a cast, "(game::protocolno::Number)7".
    std::string_view name = names[number];
    name.remove_prefix(name.find("Message = ") + 10);
    name = name.substr(0, name.find_first_of(";]"));
    if (name.front() == '(') return std::to_string(number);
    return std::string(name.substr(name.rfind(':') + 1));
}

}  // namespace game::protocolno
