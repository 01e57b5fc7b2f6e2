#pragma once

#include "practice/quests/Quests.h"
#include "src/tables/Tables.h"

namespace practice {

/// Counts the deed for the targets of one quest in its `entry`, which is complete once all are met.
/// Whether it has brought the quest further.
bool noteProgress(const game::PlotQuestRow& quest, const Deed& deed, Value& entry);

}  // namespace practice
