#pragma once

#include <algorithm>
#include <map>
#include <set>
#include <string>
#include <string_view>

#include "src/rules/fight/SkillDataMgr.h"
#include "src/state/role/DTRole.h"
#include "src/state/skills/CacheSkillQuickSet.h"
#include "src/world/entity/EntityIds.h"
#include "src/world/role/Monster.h"
#include "src/world/role/Player.h"
#include "tests/world/TestStage.h"

namespace game {

/// A hero with the whole skill book under his fingers, before a bandit who takes it all.
class TrainingGround : public OnStage {
protected:
    static constexpr int Bandit = 1;
    static constexpr double Plenty = 1e7;
    static constexpr float Place = 2000;

    explicit TrainingGround(int professionId) : professionId(professionId) {
        auto& monsters = the<Tables>().TB_monster;
        EXPECT_EQ(monsters.read(the<engine::Files>().read(monsters.path()) +
                                "\n1 like 12001002\n    maxHp: 10000000\n    elusion: 0\n"),
                  std::vector<std::string>());
        the<DTRole>().mPlayerID = 7;
        CacheSkillQuickSet::Seats seats;
        for (const SkillLevRow* row : the<Tables>().TB_skill_lev.byId()) {
            if (row->id % 100 == 1 && row->profession == professionId &&
                row->skill_type == SkillLevRow::Skill_typeIs::active) {
                seats.normal.push_back(row->id);
            }
        }
        the<CacheSkillQuickSet>().setSkillQuickPositon(seats);
    }

    const CreateRoleRow& profession() const {
        return *the<Tables>().TB_createRole.find(professionId);
    }
    /// His blows are those that his figure plays, and the parts that follow them.
    std::vector<const SkilldataRow*> blows() const {
        const Tables& tables = the<Tables>();
        const auto& motions = tables.SkillsData.find(profession().armatureFight)->skills;
        std::vector<const SkilldataRow*> found;
        for (const SkilldataRow& row : tables.TB_skilldata) {
            if (!motions.contains(row.name)) continue;
            found.push_back(&row);
            const SkilldataRow* part = tables.TB_skilldata.find(row.nextPart);
            if (part != nullptr && !part->armature.empty()) found.push_back(part);
        }
        return found;
    }

    void begin(float distance) { begin(distance, profession().armatureFight); }
    void begin(float distance, const std::string& figure) {
        arrive(distance, figure);
        EXPECT_TRUE(passUntil([&] { return hero->state == ROLESTATE_STAND; }));
        hero->energyEventInstance->setEnergyValue(Plenty);
        hud->combo = 100;
        hits.clear();
        mBanditsGoal.reset();
    }
    /// He still draws.
    void arrive(float distance, const std::string& figure) {
        for (const Entity* entity : stage->getEntities()) stage->removeEntity(entity->entityId);
        steps(1);
        hero = &put(Player::create(*stage, {.id = 7,
                                            .professionId = professionId,
                                            .level = 10,
                                            .armatureId = figure,
                                            .position = {Place, 200}}));
        bandit = &put(Monster::create(
            *stage,
            {.id = getLocalEntityId(), .monsterId = kind, .position = {Place - distance, 200}}));
        bandit->turnTo(ROLESTATE_STAND, true);
    }

    /// Each key as soon as the one before has been taken, and again until it is taken itself.
    void press(std::string_view keys) {
        for (const char key : keys) {
            press(key);
            watchUntil([&] {
                if (hud->pressed) press(key);
                return !hud->pressed;
            });
        }
    }
    void press(char key) {
        hud->press(key == 'A'   ? OPTIONTYPE::SKILL_A
                   : key == 'B' ? OPTIONTYPE::SKILL_B
                                : OPTIONTYPE::SKILL_C);
        hero->skillOptionInstance.turnToSkillWithOptionList();
    }
    template <class Condition>
    bool watchUntil(const Condition& holds) {
        return passUntil(
            [&] {
                noteHits();
                if (mBanditsGoal && bandit->state == ROLESTATE_STAND) {
                    bandit->moveActionInstance.moveTo({*mBanditsGoal, bandit->y()});
                }
                // Every step gets the same draws, so that no blow is dodged by ill luck.
                the<engine::Random>().seed(1);
                return holds();
            },
            15);
    }
    bool comesToRest() {
        return watchUntil([&] {
            return hero->state == ROLESTATE_STAND && bandit->state == ROLESTATE_STAND &&
                   stage->getElements().size() == 2;
        });
    }

    /// What the bandit does meanwhile.
    enum class Bandits { Stand, Come, GoAway, StandFirm };
    struct Landed {
        int hits = 0;
        /// Of each part that is meant to hurt, and of each kind of thing that it lets loose, at
        /// least one.
        bool isWhole = true;
    };
    /// What the last skill of these keys lands, begun from so far away.
    Landed strike(const SkilldataRow& skill, float distance, Bandits way) {
        constexpr int steadfast = 70000106;
        begin(distance);
        if (way == Bandits::Come) mBanditsGoal = Place - 30;
        if (way == Bandits::GoAway) mBanditsGoal = Place - 1000;
        if (way == Bandits::StandFirm) bandit->buffInfoInstance.addBuffs({{.buffId = steadfast}});
        press(skill.skillKey);
        EXPECT_TRUE(watchUntil(
            [&] { return hero->state == ROLESTATE_STAND && stage->getElements().size() == 2; }));
        Landed all;
        for (const std::string& id : partsOf(skill)) {
            all.hits += hits[id];
            all.isWhole = all.isWhole && hits[id] > 0;
        }
        return all;
    }

    const int professionId;
    Player* hero = nullptr;
    Monster* bandit = nullptr;
    /// Who takes the bandit's place.
    int kind = Bandit;
    /// The most that one use of each skill or projectile has landed.
    std::map<std::string, int> hits;

private:
    /// Where across he walks to whenever nothing keeps him from it; none while he stays.
    std::optional<float> mBanditsGoal;

    /// All that is meant to hurt, by its row.
    static std::set<std::string> partsOf(const SkilldataRow& skill) {
        const auto& motions = the<SkillDataMgr>();
        std::set<std::string> parts;
        for (const SkilldataRow* part = &skill; part != nullptr;
             part = the<Tables>().TB_skilldata.find(part->nextPart)) {
            if (part->hurt_number > 0) parts.insert(part->skillId);
            for (const auto& [frame, components] : motions.getFrameInfo(part->skillId)) {
                for (const ComponentFrameInfo& component : components) {
                    const auto data = motions.getSkillComponentData(component.componentID);
                    if (data && data->id) parts.insert(std::to_string(*data->id));
                }
            }
        }
        return parts;
    }

    void noteHits() {
        for (const Entity* entity : stage->getEntities()) {
            const FlypropRow* prop = entity->skillData.flyprop;
            if (entity == bandit || !entity->skillData) continue;
            int& most = hits[prop ? std::to_string(prop->flypropId) : entity->skillId];
            most = std::max(most, entity->hitRecordInstance.getAimHitCount(bandit->entityId));
        }
    }
};

}  // namespace game
