#pragma once

#include <memory>

#include "src/world/entity/Entity.h"

namespace game {

struct SkillComponentRecord;

/// The mark on the ground that warns of a projectile. It is there from the frame that starts the
/// projectile, also while that is still delayed, and an aimed one flies to where the mark lies. It
/// fades when the projectile is gone, and goes at once with their owner.
class FlyPropTips : public Entity {
public:
    /// For that projectile, whose row says how the mark looks.
    static std::shared_ptr<FlyPropTips> create(Stage& stage, const SkillComponentRecord& record,
                                               const FlypropRow& row);
    FlyPropTips(Stage& stage, std::string tipsType);

    /// Where it lies, from where the projectile starts.
    engine::Point tipsOffset() const { return mTipsOffset; }

    /// It knows no state but "die".
    void turnTo(std::string_view newState, bool isForced = false) override;
    void animationCompleteEvent(const std::string& movement) override;
    void animationLoopCompleteEvent(const std::string& movement) override;

protected:
    void onEnter() override;

private:
    const std::string mTipsType;
    engine::Point mTipsOffset;
};

}  // namespace game
