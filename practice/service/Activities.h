#pragma once

#include "practice/role/Role.h"

namespace practice {

// The month card: the one activity that other features ask about or begin.

/// Whether a month card of the role has days left.
bool hasMonthCard(Role& role);
/// Books its price as a recharge; today is its first day.
void beginMonthCard(Role& role);

}  // namespace practice
