#pragma once

#include <string>

namespace game {

/// Which functions of the main menu the role has unlocked, by their menu key, such as "beibao".
class OpenIcons {
public:
    virtual ~OpenIcons() = default;
    virtual bool checkIfInOpenList(const std::string& key) const = 0;
};

}  // namespace game
