#pragma once

#include <string>
#include <vector>

#include "src/base/Colors.h"

namespace game {

/// One run of a floating notice.
struct TipLine {
    std::string text;
    engine::Color color{};
};

/// The short notices that tell the player a result or a refusal.
class Tips {
public:
    virtual ~Tips() = default;
    /// One line made of coloured runs; it stays for so many seconds before it rises and fades.
    virtual void showRoleTips(const std::vector<TipLine>& notice, double seconds = 1) = 0;
    /// The same in the compact stack of things picked up.
    virtual void showObtainItemTips(const std::vector<TipLine>& notice, double seconds = 1) = 0;
    /// Why a press has done nothing, beside the fight's buttons.
    virtual void showPressTip(const std::string& reason) = 0;
};

/// How long a notice stays that tells what somebody got, spent or may not do.
constexpr double LongTip = 2.2;

}  // namespace game
