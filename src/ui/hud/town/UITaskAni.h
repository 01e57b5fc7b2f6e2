#pragma once

#include <string>
#include <vector>

#include "src/rules/quests/QuestRules.h"

/// Two short celebrations over whatever is shown. They belong to the running scene and end with it;
/// several may play at once.
namespace game::UITaskAni {

/// A burst for a quest that was handed in, and then its rewards.
void playEffectTaskCompleted(int questId);

/// A row of cells that fly into the hero one after the other.
void playEffectObtainTaskItem(const std::vector<RewardPair>& rewards);

/// Whether one of them is seen, or the number of a new power.
bool isAnyPlaying();

/// The picture of a currency or an item; empty for an unknown one.
std::string getIcon(const RewardPair& reward);

}  // namespace game::UITaskAni
