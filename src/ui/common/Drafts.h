#pragma once

#include <string>

namespace game {

// What the player has written and not sent. It outlasts the box in which he writes, which a fight,
// a lost line or a careless tap may close. `about` names the box; each role has drafts of its own.

/// "" when there is none.
std::string draftOf(const std::string& about);
void keepDraft(const std::string& about, const std::string& written);

}  // namespace game
