#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/Random.h"
#include "src/rules/items/ItemRecord.h"
#include "src/tables/Tables.h"

namespace game {

// Which passive skills a player has, for the client and the server alike. Learned skills are given
// as rows of the skill book.

/// What that row teaches; none unless it is a passive skill.
const PassiveSkillDataRow* passiveOfSkillRow(const Tables& tables, int row);

/// Ids of TB_passiveSkillData: first the learned ones, then those that the worn pieces are
/// strengthened far enough for.
std::vector<std::string> getPassiveSkill(const Tables& tables, const std::vector<int>& rows,
                                         const std::map<int, ItemRecord>& worn = {});

/// Whether it acts this time: a chance is one less than its `startProbability`, and 100 is always.
bool actsThisTime(const PassiveSkillDataRow& passive, engine::Random& chance);

}  // namespace game
