#pragma once

#include "practice/role/Role.h"

namespace practice {

/// A level is passed for the first time: the sky book gains the section that tells of it.
void writeSection(Role& role, int levelId);

}  // namespace practice
