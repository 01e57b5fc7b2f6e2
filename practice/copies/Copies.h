#pragma once

#include "practice/server/Session.h"

namespace practice {

/// How the role came through a level of the story.
struct Passage {
    int level;
    int deaths = 0;
    int seconds = 0;
};

/// The level is passed: the role is paid by the tables, and the client hears how it went and what
/// is open now.
void passLevel(Session& session, const Passage& passage);

}  // namespace practice
