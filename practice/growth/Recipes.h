#pragma once

#include "practice/bag/Belongings.h"

namespace practice {

// What a role has learned to make, and the making that the soul forge shares with the sky book.

/// Whether the role knows that scroll's recipe, or that formula of the sky book.
bool hasLearned(Role& role, int id);

/// Answers a request to refine what lies at that place by a formula of the sky book.
void refinePiece(Role& role, const Request& request, const game::FireMonRow& formula,
                 const Belongings::Place& place);

}  // namespace practice
