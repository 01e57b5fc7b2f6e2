#pragma once

#include "practice/server/Session.h"

namespace practice {

// The month card: the one activity that other features ask about or begin.

/// Whether a month card of the role has days left.
bool hasMonthCard(Session& session);
/// Books its price as a recharge; today is its first day.
void beginMonthCard(Session& session);

}  // namespace practice
