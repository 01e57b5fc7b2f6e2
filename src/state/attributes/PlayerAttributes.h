#pragma once

#include <cstdint>

#include "src/rules/fight/AttributeSources.h"

namespace game {

// The own role's attributes and fighting power, from what the caches hold at this moment.

PlayerSources getCurrentPlayerSources();
OriginAttributeSet getCurrentPlayerStaticOrginAttribute();
/// As the role sheet shows them: without buffs, hit points and energy.
FinalAttributeMap getCurrentPlayerStaticAttribute();

std::int64_t getCurrentFighting();
/// Keeps the power of `origin` as the role's `mFight`, and tells of a change.
std::int64_t updateCurrentFighting(const OriginAttributeSet& origin);
/// 1 when wearing the piece would raise the fighting power, -1 when it would lower it, else 0.
int isEquipFightUp(const ItemRecord& piece);

}  // namespace game
