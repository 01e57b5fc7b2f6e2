#pragma once

#include <memory>
#include <optional>

#include "src/world/components/FlyPropDie.h"
#include "src/world/components/FollowAction.h"
#include "src/world/components/SkillComponent.h"
#include "src/world/entity/Entity.h"

namespace game {

/// A projectile: the part of a skill that strikes by itself, for its owner's side and as its row of
/// TB_flyprop says. It ends with its way, or with its movement when it has no way, and outlives its
/// owner. Its last burst may still strike; once it is spent or shot down, it is harmless.
class FlyProp : public Entity {
public:
    static std::shared_ptr<FlyProp> create(Stage& stage, const SkillComponentRecord& record);
    FlyProp(Stage& stage, SkillComponentRecord record);

    void init(const Look& look) override;
    void onRemoved() override;
    void animationCompleteEvent(const std::string& movement) override;
    /// It knows no state but "die".
    void turnTo(std::string_view newState, bool isForced = false) override;
    void turnToBeHit(Entity& attacker, BoxAttackType type, std::optional<double> pause) override;
    bool isFollow() const override { return mRecord.data.isFollow && !mRecord.data.isCurTarget; }
    /// Stays with that one, goes on to the next, or is spent, as its limits say.
    void dealAttack(const std::string& targetId) override;
    bool isHitValid(int frame) const override;
    bool isBeHitValid(const Entity& target) const override;

protected:
    void onEnter() override;

private:
    using Burst = std::optional<ScaledEffect> FlypropRow::*;

    void startHoming();
    bool hasWay() const { return mRecord.data.moveData.seconds != 0; }
    void endWith(Burst burst);

    const SkillComponentRecord mRecord;
    std::optional<engine::Point> mTarget;
    std::optional<FollowAction> mHoming;
    FlyPropDie mBurst{*this};
    bool mIsSpent = false;
};

}  // namespace game
