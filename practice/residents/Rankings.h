#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "practice/role/Role.h"

namespace practice {

// Rankings put roles and residents into one order, so that a player who is alone has company.

/// Ids of roles and residents, the best first.
using Ranking = std::vector<std::int64_t>;

/// Everybody by his score. Of two equals the one who was there first is ahead.
Ranking rankedBy(Server& server, const std::function<std::int64_t(std::int64_t)>& scoreOf);

/// From 1; 0 for somebody who is not in it.
int placeIn(const Ranking& ranking, std::int64_t id);

/// Answers with the places that the request asks for, and with the role's own.
void replyWithRanking(Role& role, const Request& request, const Ranking& ranking);

}  // namespace practice
