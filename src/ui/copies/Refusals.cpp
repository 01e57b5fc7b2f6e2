/*
 * Checks level, energy and tries before a challenge. Each check goes through one helper that shows
 * a notice on refusal and returns the verdict, so the caller need only stop on false.
 */
#include "src/ui/copies/Refusals.h"

#include "engine/base/Services.h"
#include "src/base/Tips.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/Notices.h"

namespace game {

using engine::the;

namespace {

bool allowsChallenge(bool isEnough, const std::string& refusal) {
    if (!isEnough) showRedNotice(refusal, LongTip);
    return isEnough;
}

}  // namespace

bool hasLevelFor(int needed) {
    return allowsChallenge(the<DTRole>().mLevel >= needed, "等级不足，不能挑战");
}

bool hasEnergyFor(int needed) {
    return allowsChallenge(the<DTRole>().energy >= needed, "体力不足，不能挑战");
}

bool hasTriesLeft(int left) {
    return allowsChallenge(left > 0, "挑战次数不足，不能挑战");
}

}  // namespace game
