#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "src/base/Screens.h"
#include "src/base/Tips.h"
#include "src/ui/common/UIUpDown.h"

namespace game {

// Asking the player before something is sent. What follows is a lambda that has captured what the
// question was about; it is not called when the player declines, or when `owner` has ended.

void askThen(const engine::Owner* owner, const std::string& question, std::function<void()> then);
/// The same with coloured runs: "您确定要删除好友", a name in green, "吗？".
void askThen(const engine::Owner* owner, const std::vector<TipLine>& question,
             std::function<void()> then);
void askThen(const engine::Owner* owner, const ConfirmContent& question, std::function<void()> then,
             const std::string& skipKey = "");

/// A count from 1 to `most`, which is offered first. Without `most` it goes up to 999 and begins
/// at 1. `yes` is the title of the button that confirms.
void chooseCount(const engine::Owner* owner, std::optional<int> most, std::function<void(int)> then,
                 std::optional<UIUpDown::PriceLine> priceLine = {},
                 const std::string& yes = "确定");

}  // namespace game
