#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "src/rules/fight/StateMgr.h"
#include "src/world/entity/BeHitEffect.h"
#include "src/world/entity/BuffInfo.h"
#include "src/world/entity/DamageCD.h"
#include "src/world/entity/Element.h"
#include "src/world/entity/HitRecord.h"
#include "src/world/entity/PlayAction.h"
#include "src/world/entity/Shadow.h"
#include "src/world/entity/ShowChange.h"
#include "src/world/entity/SkillValid.h"
#include "src/world/entity/Teams.h"
#include "src/world/entity/UpdateInfo.h"

namespace game {

struct EventFormatTable;

enum class BEHIT_FACETYPE { NONE = 0, TOWARD = 1, BACKTOWARD = 2 };
enum class SKILL_TRIGGER_TARGET { SKILL = 1, HIT = 2 };
/// What a passive skill waits for.
enum class PASSIVE_SKILL_TYPE {
    FOREVER = 1,
    HIT = 2,
    BEHIT = 3,
    KILL_MONSTER = 4,
    HP_CHANGE = 5,
    WILL_DIE = 6,
    SKILL = 7,
    TIME = 8,
};

/// What an entity strikes with at present: a skill, a projectile's row, or neither.
struct SkillData {
    const SkilldataRow* skill = nullptr;
    const FlypropRow* flyprop = nullptr;
    /// What the level of the skill adds.
    double levelHurtRatio = 1;
    double fixed_hurt = 1;

    explicit operator bool() const { return skill != nullptr || flyprop != nullptr; }
    /// A field that both kinds of rows have; there must be a row.
    ///
    ///     data.read([](const auto& row) { return row.weight; })
    template <class Reader>
    auto read(const Reader& reader) const {
        return skill ? reader(*skill) : reader(*flyprop);
    }
};

/// How much is seen and heard of what other players do, so that one finds one's own hero among
/// them.
constexpr int OpacityOfOthers = 100;
constexpr double VolumeOfOthers = 0.3;

/// An element that takes part: it has a team, attributes, a name and a shadow, can strike and be
/// struck, and carries buffs. Its work is done by its components, and its public fields are what
/// they and its kind share.
///
/// What only some kinds have, such as a state machine, passive skills or a mount, is reached
/// through virtual operations that do nothing here, so the same code plays a blow on a hero and on
/// a jar.
class Entity : public Element {
public:
    Entity(Stage& stage, ENTITYTYPE type, std::int64_t id);

    /// `flypropId` and `monsterData` are set before.
    void init(const Look& look) override;
    void onAfterEnter() override;
    Moved update(float seconds) override;
    void onWillRemove() override;
    void animationStartEvent(const std::string& movement) override;
    /// Adds and removes the buffs that it names.
    void frameEvent(const engine::FrameEvent& event) override;
    void setVisible(bool isVisible) override;
    void setAllVisible(bool isVisible) override;

    // What its kind does
    virtual void turnTo(std::string_view /*state*/, bool /*isForced*/ = false) {}
    virtual void turnToBeHit(Entity& /*attacker*/, BoxAttackType, std::optional<double> /*pause*/) {
    }
    /// Before the reaction to a hit that does damage, or to any hit when nothing can.
    virtual void beHitSpecial() {}
    virtual bool hasStateMachine() const { return false; }
    virtual void checkPassiveSkill(PASSIVE_SKILL_TYPE, Entity* /*other*/ = nullptr) {}
    virtual void checkSkillTrigger(SKILL_TRIGGER_TARGET, Entity* /*victim*/ = nullptr) {}
    /// Notes the damage. True when it has been too much, and it must fly out of reach.
    virtual bool isTriggerProtectByHurt(double /*damage*/) { return false; }
    /// Asked of the owner of a hit. True when he keeps it for the end of his ultimate, and will
    /// hand it to the victim's `CalculateHit` himself.
    virtual bool deferHit(Entity& /*victim*/, const HitOutcome&) { return false; }
    /// A projectile that seeks its enemies hits one of them a frame, and is told which.
    virtual bool isFollow() const { return false; }
    virtual void dealAttack(const std::string& /*targetId*/) {}
    /// Its speed has changed.
    virtual void moveToAgain() {}
    /// It has gained or lost the attribute in a fight.
    virtual void showAttribute(Attr /*key*/) {}
    /// Whether its last run went further across than into the depth.
    virtual bool hasRunAcross() const { return false; }
    /// Of the name above the ground, while it rides.
    virtual std::optional<float> getMountHeight() const { return std::nullopt; }

    // Striking
    /// Joins that one's team, with the same friends and enemies.
    void takeSideOf(const Entity& other);
    bool isPlayerOrMonster() const {
        return entityType == ENTITYTYPE::PLAYER || entityType == ENTITYTYPE::MONSTER;
    }
    bool isDead() const { return state == std::string_view(ROLESTATE_DIE); }
    /// Whether this frame may strike: it is new, and the boxes do not rest.
    virtual bool isHitValid(int frame) const;
    /// Whether it may strike that one, wherever he stands.
    virtual bool isBeHitValid(const Entity& target) const;
    /// The boxes of the movement that it plays; none without any.
    const ActionBoxes* boxes() const;
    /// Takes the row of `flypropId` as what it strikes with; none without an id.
    const FlypropRow* updateFlyprop();
    void createDamageCDInstance(double cd, DAMAGECDTYPE type) {
        damageCDInstance.emplace(cd, type);
    }
    void destroyDamageCDInstance() { damageCDInstance.reset(); }

    /// The pair of `cooldown` or `suckBlood` with its buffs. Only players and monsters have them.
    std::optional<AttributePair> getOrginValue(Attr key) const;
    /// Switching it off makes it stand.
    void setAiValid(bool isValid);
    bool isAiValid() const { return mIsAiValid; }

    // How it looks
    /// None without a name, and until it has entered.
    virtual engine::Node* nameLabel() const { return mNameLabel.get(); }
    void updateNameLabelPosition();
    /// What the row of its armature says, if it says anything.
    std::optional<float> nameHeight() const;
    /// That, or else the height of its display.
    float bodyHeight() const;
    /// None for kinds without one.
    Shadow* shadow() const { return mShadow.get(); }
    /// Without a size it is as large as its picture.
    void setShadow(engine::Point offset, std::optional<engine::Size> size);
    void selected(engine::Color color = {180, 180, 180});
    void unselected();
    void reSetArmatureColor() { display().setColor(armatureColor); }
    /// Ends what its display does beside its movement, also the flash of a hit.
    void stopDisplay();

    // What it has made
    /// That one dies when this one leaves.
    void addCreateEntityId(const std::string& createdId);
    /// That one dies now.
    void removeCreateEntityId(const std::string& createdId);
    void removeAllCreateEntity();
    bool isHaveCreateEntityId(const std::string& createdId) const;
    /// It keeps its `positionOffset` from this one and turns with it, until either is removed.
    void bindSkillComponent(Element& component);
    void unbindSkillComponent(const Element& component);
    /// It freezes with this one as long as the present action lasts, and at once if this is frozen.
    void addEffect(Element& effect);
    void pauseEffects(int actionCount);
    void resumeEffects();
    /// Of that armature.
    void removeEffects(std::string_view armatureRes);

    // Who it is
    /// The hero of whoever holds this device.
    bool isCurrent = false;
    bool iSCloned = false;
    /// Its share of the damage that its attributes make, which is less than all for a clone.
    double hurtRatio = 1;
    /// Shown above it when it enters.
    std::optional<std::string> shownName;
    int level = 1;
    int professionId = NO_PROFESSION;
    const MonsterRow* monsterData = nullptr;
    const BarrierRow* barrierData = nullptr;
    ENTITYTEAM team = ENTITYTEAM::NONE;
    Teams friendTeams;
    Teams enemyTeams;
    /// Empty for what does not fight.
    FinalAttributeMap attribute;
    OriginAttributeSet orginAttribute;
    OriginAttributeSet buffAttribute;
    double speed = 0;
    /// Seconds until it dies.
    std::optional<double> remainTime;

    // What it does
    std::string state;
    int stateWeight = StateMgr::MinWeight;
    /// Empty for a projectile.
    std::string skillId;
    SkillData skillData;
    int skillWeight = StateMgr::MinWeight;
    /// A row of TB_flyprop; 0 for none.
    int flypropId = 0;
    /// How long its hits stop itself and its victim; left out, the usual time.
    std::optional<double> hitPause;
    std::optional<double> beHitPause;

    // How it takes a hit
    bool isCanBeHit = true;
    bool isCanBeDestroy = true;
    bool isBeHitMove = true;
    BEHIT_FACETYPE beHitFaceType = BEHIT_FACETYPE::TOWARD;
    /// Still walking in: hits are counted, but do not land.
    bool isAppear = false;
    /// Both false for another player, whose own client speaks for him.
    bool isChangeHpValid = true;
    bool isHurtEnemyValid = true;
    /// Whether such a client reports what it deals, for it is that player or what he let loose.
    bool isReportedElsewhere() const;
    /// Of the sounds that it makes.
    double volume() const { return isReportedElsewhere() ? VolumeOfOthers : 1; }
    /// Only while `fight::Struck` is pushed for it.
    bool isRightNowBeHit = false;
    std::string murdererEntityId;

    // What its armature has
    engine::Color armatureColor;
    /// Its idle flourish; empty without one.
    std::string fun;
    int beHitCount = 0;
    /// False: at its death `dieEffect` plays in place of the body.
    bool isPlayDieAction = true;
    decltype(ArmatureRow::dieEffect) dieEffect;

    SkillValid skillValidInstance{*this};
    PlayAction playActionInstance{*this};
    UpdateInfo updateInfoInstance{*this};
    ShowChange showChangeInstance{*this};
    BuffInfo buffInfoInstance{*this};
    BeHitEffect beHitEffectInstance{*this};
    HitRecord hitRecordInstance{*this};
    std::optional<DamageCD> damageCDInstance;

protected:
    void onEnter() override;
    void onExit() override;
    void dealloc() override;
    void onTurned(float scaleX) override;
    /// Adds, then removes.
    void applyFrameBuffs(const EventFormatTable& event);

private:
    struct SkillEffect {
        engine::Weak<Element> element;
        int createActionCount;
    };
    /// The last look-up, since everybody near an attacker is asked for his body.
    struct KnownBoxes {
        std::string armatureRes;
        std::string action;
        const ActionBoxes* boxes = nullptr;
    };

    void initNameLabel();
    void initBuff();
    void checkRemainTime(double seconds);
    void removeFlyPropTips();

    std::shared_ptr<Shadow> mShadow;
    /// The hero's own hangs beside him, where no figure hides it.
    std::shared_ptr<engine::Node> mNameLabel;
    bool mIsSelected = false;
    bool mIsAiValid = true;
    std::vector<std::string> mCreateEntityIds;
    std::vector<engine::Weak<Element>> mBoundComponents;
    std::vector<SkillEffect> mEffects;
    mutable KnownBoxes mKnownBoxes;
};

}  // namespace game
