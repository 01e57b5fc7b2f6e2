#pragma once

#include <string>

namespace game {

// What the marks in a cut-scene's texts stand for. What is put in is not searched for marks again,
// so a role may be called anything.

/// "@1" is the role's name, "@2" that of its hero.
std::string plotLine(const std::string& text);
/// Also, every "$" and digit is the name of the active skill that the first of them counts to.
std::string plotInterlude(const std::string& text);
/// "$2" is the icon of the second active skill, empty without one; all else is a path already.
std::string plotIconPath(const std::string& picture);

}  // namespace game
