#pragma once

#include <optional>
#include <string>
#include <vector>

#include "src/world/components/SkillFrame.h"
#include "src/world/entity/Entity.h"
#include "src/world/role/MoveAction.h"
#include "src/world/role/StateEvent.h"
#include "src/world/role/looks/BuffEffect.h"
#include "src/world/role/looks/CutBoneAction.h"
#include "src/world/role/reactions/BeHitAction.h"
#include "src/world/role/skills/EnergyEvent.h"
#include "src/world/role/skills/SkillAction.h"
#include "src/world/role/skills/SkillActionSpecial.h"
#include "src/world/role/skills/SkillArmature.h"
#include "src/world/role/skills/SkillCD.h"
#include "src/world/role/skills/SkillOption.h"

namespace game {

class BeHitProtect;
class FightHud;

/// An entity that is always in one state, and can walk, use skills and be thrown about: what the
/// roles of a fight and the figures of a cut-scene have in common. It hands the events of its
/// armature to its components, which do the work and reach each other through it.
///
/// A change of state is often made from inside an action or an event of the same actor, and ends
/// them. Whatever follows such a call has to look at the actor afresh.
class Actor : public Entity {
public:
    using Entity::Entity;

    /// `professionId` and `attribute` are set before.
    void init(const Look& look) override;
    void onRemoved() override;
    Moved update(float seconds) override;

    // While a skill armature plays, it speaks for the actor and the body is not heard.
    void animationStartEvent(const std::string& movement) override;
    void animationCompleteEvent(const std::string& movement) override;
    void animationLoopCompleteEvent(const std::string& movement) override;
    void frameEvent(const engine::FrameEvent& event) override;
    const std::string& getArmatureRes() const override;
    const std::string& getAction() const override;
    /// Does what a frame of the body or of the skill armature says.
    void doFrameEvent(const engine::FrameEvent& event);

    void turnTo(std::string_view aim, bool isForced = false) override;
    void turnToBeHit(Entity& attacker, BoxAttackType type, std::optional<double> pause) override;
    bool hasStateMachine() const override { return true; }
    bool deferHit(Entity& victim, const HitOutcome& outcome) override;
    void moveToAgain() override;
    void showAttribute(Attr key) override;
    bool hasRunAcross() const override { return moveActionInstance.hasRunAcross(); }

    // What only roles have
    /// Lets its mount play the action; false when it has none.
    virtual bool ride(const std::string& /*action*/) { return false; }
    virtual void resetSkillTrigger() {}
    virtual BeHitProtect* behitProtect() { return nullptr; }

    /// The armature of its body, whatever is shown.
    const std::string& armatureId() const { return Entity::getArmatureRes(); }
    /// Stunned, bound or silenced: it can use no skill.
    bool isKeptFromSkills() const;
    /// It has hit points, and none are left. It need not have fallen yet.
    bool isOutOfHp() const { return attribute.has(Attr::hp) && attribute[Attr::hp] <= 0; }
    /// The buttons that steer it; none unless it is the hero of this device.
    FightHud* controls() const;

    void resetLeaveFightTime() { leaveFightTime = 0; }
    /// The knife gathers no rage until it has been out of the fight for a while.
    bool isRecoveryEnergyValid() const;
    /// Never beyond the maximum.
    void addBlood(double amount);

    /// Seconds since it began or ended a skill or was hit.
    double leaveFightTime = 0;
    /// The stick moves it in its present state.
    bool randomMove = false;
    /// Whether its skill has passed the "hitback" frame; nothing outside a skill and at its end.
    std::optional<bool> isHitBack;
    /// Whom its skills aim at, until a skill is entered with other targets.
    std::vector<std::string> dstEntityHitTable;
    /// A row of TB_clothes; 0 for none.
    int clothesId = 0;

    StateEvent stateEventInstance{*this};
    BeHitAction beHitActionInstance{*this};
    MoveAction moveActionInstance{*this};
    SkillAction skillActionInstance{*this};
    SkillActionSpecial skillActionSpecialInstance{*this};
    SkillFrame skillFrameInstance{*this};
    CutBoneAction cutBoneActionInstance{*this};
    SkillCD skillCDInstance{*this};
    SkillOption skillOptionInstance{*this};
    SkillArmature skillArmatureInstance{*this};
    /// Only those with a profession pay for their skills.
    std::optional<EnergyEvent> energyEventInstance;
    BuffEffect buffEffectInstance{*this};

protected:
    /// For one who comes dead: the movement ends with the next step.
    void skipDieMovement();

private:
    void initAnimationData();
    /// Plays the run as fast as the actor has moved, so that its feet do not slide, and a standing
    /// rider slowly; all else as drawn.
    void keepPace(double covered);
    /// Whoever goes when his last movement ends does not vanish at a stroke.
    void fadeAway();
    void startFrameMove(int frame);
};

}  // namespace game
