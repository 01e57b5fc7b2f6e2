/*
 * Keeps the tally of one skill use and checks each new hit against the limits of the skill's row.
 * updateRecord must run at the start of a use, since it empties the tally and copies the limits;
 * recordHit then asks isHitValid before it counts. The frame memory is separate and goes by the
 * action count.
 */
#include "src/world/entity/HitRecord.h"

#include "src/world/entity/Entity.h"

namespace game {

namespace {

bool isReached(int limit, int count) {
    return limit != 0 && count >= limit;
}

std::optional<ScreenShake> shakeOf(const SkillData& data) {
    if (!data) return std::nullopt;
    return data.read([](const auto& row) { return row.ScreenVibration; });
}

}  // namespace

void HitRecord::updateRecord() {
    mCurrentAims.clear();
    mHits = 0;
    mLimits = {};
    // Without skill data the limits stay at 0, which isReached takes as no limit.
    if (!mEntity.skillData) return;
    mLimits = mEntity.skillData.read([](const auto& row) {
        return Limits{row.aimCount, row.damageCount, row.perDamageCount,
                      row.ScreenVibration ? row.ScreenVibration->count : 0};
    });
}

void HitRecord::recordFrameIndex(int frame) {
    // The action count is stored with the frame, so the same frame number in a later action is new
    // again.
    mRecordedActionCount = mActionCount;
    mRecordedFrameIndex = frame;
}

bool HitRecord::isRecordedFrameIndex(int frame) const {
    return mActionCount == mRecordedActionCount && frame == mRecordedFrameIndex;
}

bool HitRecord::isHitValid(const std::string& targetId) const {
    // The limit on targets bars newcomers only: with an aimCount of 3 and three targets hit, a
    // fourth is refused while the three can still be hit.
    const bool isNewAim = getAimHitCount(targetId) == 0;
    return !isMaxHitCount() && !(isNewAim && isMaxAimCount()) && !isMaxPerHitCount(targetId);
}

bool HitRecord::isMaxHitCount() const {
    return isReached(mLimits.hitCount, mHits);
}

bool HitRecord::isMaxAimCount() const {
    return isReached(mLimits.aimCount, getHitCount().aims);
}

bool HitRecord::isMaxPerHitCount(const std::string& targetId) const {
    return isReached(mLimits.perHitCount, getAimHitCount(targetId));
}

bool HitRecord::recordHit(const std::string& targetId) {
    if (!isHitValid(targetId)) return false;
    ++mHits;
    // This is the count before this hit. With a vibrationCount of 2, counts 0 and 1 shake the
    // screen and the third hit on that target does not.
    const int earlierHits = mCurrentAims[targetId]++;
    const auto shake = shakeOf(mEntity.skillData);
    if (shake && !isReached(mLimits.vibrationCount, earlierHits) &&
        !mEntity.isReportedElsewhere()) {
        mEntity.stage().playEffectShack(static_cast<float>(shake->x), static_cast<float>(shake->y),
                                        static_cast<float>(shake->seconds));
    }
    return true;
}

int HitRecord::getAimHitCount(const std::string& targetId) const {
    const auto found = mCurrentAims.find(targetId);
    return found == mCurrentAims.end() ? 0 : found->second;
}

}  // namespace game
