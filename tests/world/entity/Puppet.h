#pragma once

#include "engine/widget/DigitLabel.h"
#include "src/rules/fight/AttributeMgr.h"
#include "src/world/entity/FlyBloodSprite.h"
#include "tests/world/TestStage.h"

namespace game {

/// An entity without a mind or a state machine, which notes what it is asked to do.
class Puppet : public Entity {
public:
    using Entity::Entity;

    void turnTo(std::string_view aim, bool) override { turns.emplace_back(state = aim); }
    void turnToBeHit(Entity&, BoxAttackType type, std::optional<double>) override {
        reactions.push_back(type);
    }
    bool hasStateMachine() const override { return true; }
    void checkPassiveSkill(PASSIVE_SKILL_TYPE type, Entity*) override { passives.push_back(type); }
    bool isTriggerProtectByHurt(double) override { return isProtected; }
    bool deferHit(Entity&, const HitOutcome& outcome) override {
        if (deferred) deferred->push_back(outcome);
        return deferred.has_value();
    }
    bool hasRunAcross() const override { return true; }
    void moveToAgain() override { ++restarts; }
    void animationCompleteEvent(const std::string& movement) override { ended.push_back(movement); }

    /// Shows that frame of the movement until it is told otherwise.
    void hold(const std::string& movement, int frame = 0) {
        armature()->play(movement);
        armature()->setSpeed(0);
        armature()->jumpToFrame(frame);
    }
    /// Begins a use of that skill, in the frame that strikes.
    void strike(const SkilldataRow& skill) {
        skillData = {.skill = &skill};
        skillWeight = skill.weight;
        hitPause = skill.pauseHitTime;
        hitRecordInstance.updateRecord();
        hold("hit1", StrikingFrame);
    }
    int hitsOn(const Entity& target) const {
        return hitRecordInstance.getAimHitCount(target.entityId);
    }
    /// The armatures in it that are not its display.
    std::vector<engine::Armature*> effects() const {
        std::vector<engine::Armature*> found;
        for (const auto& child : children()) {
            auto* effect = dynamic_cast<engine::Armature*>(child.get());
            if (effect != nullptr && effect != armature()) found.push_back(effect);
        }
        return found;
    }

    static constexpr int StrikingFrame = 2;

    std::vector<std::string> turns;
    std::vector<BoxAttackType> reactions;
    std::vector<PASSIVE_SKILL_TYPE> passives;
    std::vector<std::string> ended;
    int restarts = 0;
    bool isProtected = false;
    std::optional<std::vector<HitOutcome>> deferred;
};

/// Puppets that all look like the first hero and have round boxes: a body 40 wide and 160 high, and
/// in the frames 2 and 3 of "hit1" a blow that reaches 100 ahead and 120 up. Until one is told to
/// be fair, their blows are those of a barrier: exactly 100, never dodged and never critical.
class Puppets : public OnStage {
protected:
    Puppets() {
        const std::string body = "(-20, 0, 40, 160, 1, -10, 10)";
        const std::string blow = "(-100, 0, 100, 120, 1, -30, 30, float)";
        fill(the<Tables>().ActionBoxData, "101000\n    stand: bbox: (frames: (1: " + body +
                                              "))\n    hit1: bbox: (frames: (3: " + body +
                                              ")), abox: (frames: (3: " + blow + ", 4: " + blow +
                                              "), attr: (l1id: 13030201, pos: up, rot: 10))\n");
        skill.hurt_number = 1;
        skill.pauseHitTime = 0;
    }

    static void fill(AnyTable& table, const std::string& rows) {
        EXPECT_EQ(table.read(rows), std::vector<std::string>());
    }

    std::shared_ptr<Puppet> make(ENTITYTYPE type, std::int64_t id, engine::Point place) {
        auto puppet = engine::make<Puppet>(*stage, type, id);
        const bool isMonster = type == ENTITYTYPE::MONSTER;
        puppet->team = isMonster ? ENTITYTEAM::MONSTER : ENTITYTEAM::PLAYER;
        puppet->friendTeams = {puppet->team};
        puppet->enemyTeams = {isMonster ? ENTITYTEAM::PLAYER : ENTITYTEAM::MONSTER};
        puppet->monsterData = isMonster ? &monsterRow : nullptr;
        puppet->barrierData = &exactBlows;
        puppet->professionId = type == ENTITYTYPE::PLAYER ? ROLE_PROFESSION_SWORD : NO_PROFESSION;
        puppet->orginAttribute.numbers = {{Attr::maxHp, {1000}},
                                          {Attr::physicalAttack, {100}},
                                          {Attr::speed, {200}},
                                          {Attr::maxSowrdkee, {100}}};
        puppet->orginAttribute = the<AttributeMgr>().getEntityWholeOrginAttribute(
            puppet->professionId, puppet->orginAttribute);
        puppet->attribute = the<AttributeMgr>().getEntityWholeAttribute(puppet->professionId,
                                                                        puppet->orginAttribute);
        puppet->state = ROLESTATE_STAND;
        puppet->init({.armatureRes = "101000", .position = place, .armatureRatio = {{1, 1}}});
        puppet->hold("stand");
        return puppet;
    }
    /// At (500, 100), facing left.
    Puppet& hero() {
        const auto puppet = make(ENTITYTYPE::PLAYER, 1, {500, 100});
        puppet->isCurrent = true;
        return put(puppet);
    }
    Puppet& monster(float x = 450, std::int64_t id = getLocalEntityId()) {
        return put(make(ENTITYTYPE::MONSTER, id, {x, 100}));
    }
    static void beFair(Puppet& puppet) { puppet.barrierData = nullptr; }

    /// The texts of the numbers on the ground layer, flying or not.
    std::vector<std::string> numbers() const {
        std::vector<std::string> texts;
        for (const auto& child : stage->children()) {
            const engine::Node* label = child.get();
            if (dynamic_cast<const FlyBloodSprite*>(label)) label = label->children()[0].get();
            if (const auto* digits = dynamic_cast<const engine::DigitLabel*>(label)) {
                texts.push_back(digits->text());
            }
        }
        return texts;
    }

    SkilldataRow skill;
    MonsterRow monsterRow;
    BarrierRow exactBlows;
};

}  // namespace game
