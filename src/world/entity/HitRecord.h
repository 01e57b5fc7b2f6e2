#pragma once

#include <map>
#include <string>

namespace game {

class Entity;
struct SkillData;

/// How often an attacker may strike. A frame counts once, however many steps it is shown, and one
/// use of a skill meets no more targets, no more often, than its row allows.
class HitRecord {
public:
    /// 0 is no limit.
    struct Limits {
        int aimCount = 0;
        int hitCount = 0;
        int perHitCount = 0;
        /// Only so many hits on each target shake the screen.
        int vibrationCount = 0;
    };
    struct Count {
        int aims = 0;
        int hits = 0;
    };

    explicit HitRecord(Entity& entity) : mEntity(entity) {}

    /// Begins a new use: nobody has been hit, and the limits are those of the entity's skill data.
    void updateRecord();
    const Limits& limits() const { return mLimits; }

    /// Every start of a movement is a new action, in which all frames are new.
    void addActionCount() { ++mActionCount; }
    int actionCount() const { return mActionCount; }
    /// Only the last frame is remembered, so a loop strikes again on each pass.
    void recordFrameIndex(int frame);
    bool isRecordedFrameIndex(int frame) const;

    bool isHitValid(const std::string& targetId) const;
    // Which of the limits is reached: of all hits, of targets, or of hits on that one.
    bool isMaxHitCount() const;
    bool isMaxAimCount() const;
    bool isMaxPerHitCount(const std::string& targetId) const;
    /// Counts the hit and shakes the screen; false, and nothing, when it is one too many.
    bool recordHit(const std::string& targetId);
    Count getHitCount() const { return {static_cast<int>(mCurrentAims.size()), mHits}; }
    int getAimHitCount(const std::string& targetId) const;
    /// Entity id to hits.
    const std::map<std::string, int>& currentAims() const { return mCurrentAims; }

private:
    Entity& mEntity;
    int mActionCount = 0;
    int mRecordedActionCount = -1;
    int mRecordedFrameIndex = -1;
    Limits mLimits;
    std::map<std::string, int> mCurrentAims;
    int mHits = 0;
};

}  // namespace game
