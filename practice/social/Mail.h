#pragma once

#include <vector>

#include "practice/role/Role.h"
#include "src/tables/Tables.h"

namespace practice {

// The letters that features send in the system's name. Their words stand in the tables.

/// Sends the role a letter of the tables with things and currencies to collect, if there are any.
/// `words` fill its blanks, written "%d" or "%s", one after the other.
void sendMail(Role& role, int letterId, const std::vector<game::ItemCount>& items,
              const Value& amounts = {}, const std::vector<Value>& words = {});
/// Keeps what the bag has no room for in a letter that says so. One letter takes several such
/// things, so that a long fight doesn't fill the mailbox.
void keepInMail(Role& role, const std::vector<game::ItemCount>& items);

}  // namespace practice
