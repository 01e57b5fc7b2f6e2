#pragma once

#include "practice/server/Session.h"

namespace practice {

/// A level is passed for the first time: the sky book gains the section that tells of it.
void writeSection(Session& session, int levelId);

}  // namespace practice
