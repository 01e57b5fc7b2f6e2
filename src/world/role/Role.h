#pragma once

#include <functional>
#include <string>
#include <vector>

#include "src/rules/growth/GrowthRecords.h"
#include "src/world/role/Actor.h"
#include "src/world/role/looks/HaloEffect.h"
#include "src/world/role/looks/MountEffect.h"
#include "src/world/role/reactions/BeHitProtect.h"
#include "src/world/role/skills/PassiveSkill.h"
#include "src/world/role/skills/SkillTrigger.h"

namespace game {

/// A player, a monster or one of the people of a town: an actor with passive skills, a guard
/// against being juggled for ever, a halo and a mount. It walks in every scene; all that belongs to
/// fighting runs only in fights and in the preview, and only while it lives.
class Role : public Actor {
public:
    using MovementHook = std::function<void(const std::string& movement)>;

    using Actor::Actor;

    /// Ends in its first state. What its kind knows of it is set before.
    void init(const Look& look) override;
    Moved update(float seconds) override;
    void onRemoved() override;
    void animationCompleteEvent(const std::string& movement) override;
    /// From now on `hook` hears of every movement that ends, after the role itself.
    void addAnimationCompleteHook(MovementHook hook) { mHooks.push_back(std::move(hook)); }

    void checkPassiveSkill(PASSIVE_SKILL_TYPE type, Entity* other = nullptr) override;
    void checkSkillTrigger(SKILL_TRIGGER_TARGET kind, Entity* victim = nullptr) override;
    void resetSkillTrigger() override { skillTriggerInstance.reset(); }
    bool isTriggerProtectByHurt(double damage) override;
    BeHitProtect* behitProtect() override { return &behitProtectInstance; }

    /// In a fight, adds the energy that the hero has brought from the last scene.
    void reviseEnergy();

    /// The halo is hidden while the role rides.
    void setHaloData(const HaloData& halo);
    /// Mounts or dismounts, and stands. Nothing happens in a fight.
    void setMountData(const MountData& mounts);
    bool isMount() const { return mIsMount; }
    bool ride(const std::string& action) override;
    std::optional<float> getMountHeight() const override;

    /// Rows of TB_passiveSkillData.
    std::vector<std::string> passiveSkill;
    HaloData haloData;
    MountData mountData;
    /// The notice of new skills, which leaves with the role.
    engine::Weak<engine::Node> skillRemindInstance;

    PassiveSkill passiveSkillInstance{*this};
    SkillTrigger skillTriggerInstance{*this};
    BeHitProtect behitProtectInstance{*this};
    HaloEffect haloEffectInstance{*this};
    MountEffect mountEffectInstance{*this};

protected:
    void onEnter() override;
    void dealloc() override;
    void onTurned(float scaleX) override;

private:
    void updateFight(float seconds);
    void showMount();
    void showHalo();
    const char* firstState() const;
    void saveEnergy();

    bool mIsMount = false;
    std::vector<MovementHook> mHooks;
};

}  // namespace game
