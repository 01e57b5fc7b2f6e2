#pragma once

#include <vector>

#include "practice/server/Session.h"
#include "src/tables/Tables.h"

namespace practice {

/// Sends the role a letter of the tables with things to collect.
void sendMail(Session& session, int letterId, const std::vector<game::ItemCount>& items);

}  // namespace practice
