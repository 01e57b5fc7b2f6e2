#include <algorithm>
#include <map>
#include <set>

#include "src/state/role/DTRole.h"
#include "src/state/skills/CacheSkillQuickSet.h"
#include "src/world/ai/AiMgr.h"
#include "src/world/entity/EntityIds.h"
#include "src/world/role/Monster.h"
#include "src/world/role/Player.h"
#include "tests/world/TestStage.h"

namespace game {
namespace {

/// A hero with the whole skill book under his fingers, before a bandit who takes it all.
class HeroAtPractice : public OnStage, public testing::WithParamInterface<int> {
protected:
    static constexpr int Bandit = 1;
    static constexpr double Plenty = 1e7;

    HeroAtPractice() {
        auto& monsters = the<Tables>().TB_monster;
        EXPECT_EQ(monsters.read(the<engine::Files>().read(monsters.path()) +
                                "\n1 like 12001002\n    maxHp: 10000000\n    elusion: 0\n"),
                  std::vector<std::string>());
        the<DTRole>().mPlayerID = 7;
        CacheSkillQuickSet::Seats seats;
        for (const SkillLevRow* row : the<Tables>().TB_skill_lev.byId()) {
            if (row->id % 100 == 1 && row->profession == GetParam() &&
                row->skill_type == SkillLevRow::Skill_typeIs::active) {
                seats.normal.push_back(row->id);
            }
        }
        the<CacheSkillQuickSet>().setSkillQuickPositon(seats);
    }

    static const CreateRoleRow& profession() {
        return *the<Tables>().TB_createRole.find(GetParam());
    }
    /// His blows are those that his figure plays, and the parts that follow them.
    static std::vector<const SkilldataRow*> blows() {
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

    void begin(float distance, const std::string& figure = profession().armatureFight) {
        for (const Entity* entity : stage->getEntities()) stage->removeEntity(entity->entityId);
        steps(1);
        hero = &put(Player::create(*stage, {.id = 7,
                                            .professionId = GetParam(),
                                            .level = 10,
                                            .armatureId = figure,
                                            .position = {2000, 200}}));
        bandit = &put(Monster::create(
            *stage,
            {.id = getLocalEntityId(), .monsterId = Bandit, .position = {2000 - distance, 200}}));
        bandit->turnTo(ROLESTATE_STAND, true);
        EXPECT_TRUE(passUntil([&] { return hero->state == ROLESTATE_STAND; }));
        hero->energyEventInstance->setEnergyValue(Plenty);
        hud->combo = 100;
        hits.clear();
    }

    /// Each key as soon as the one before has been taken.
    void press(std::string_view keys) {
        for (const char key : keys) {
            hud->pressed = key == 'A'   ? OPTIONTYPE::SKILL_A
                           : key == 'B' ? OPTIONTYPE::SKILL_B
                                        : OPTIONTYPE::SKILL_C;
            hero->skillOptionInstance.turnToSkillWithOptionList();
            watchUntil([&] { return !hud->pressed; });
        }
    }
    template <class Condition>
    bool watchUntil(const Condition& holds) {
        return passUntil(
            [&] {
                noteHits();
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

    Player* hero = nullptr;
    Monster* bandit = nullptr;
    /// The most that one use of each skill or projectile has landed.
    std::map<std::string, int> hits;

private:
    void noteHits() {
        for (const Entity* entity : stage->getEntities()) {
            const FlypropRow* prop = entity->skillData.flyprop;
            if (entity == bandit || !entity->skillData) continue;
            int& most = hits[prop ? std::to_string(prop->flypropId) : entity->skillId];
            most = std::max(most, entity->hitRecordInstance.getAimHitCount(bandit->entityId));
        }
    }
};

TEST_P(HeroAtPractice, EveryBlowIsReachedByItsKeysHitsAsItsRowSaysAndLeavesNothingBehind) {
    std::set<std::string> played;
    for (const SkilldataRow* skill : blows()) {
        if (skill->skillKey.empty()) continue;
        SCOPED_TRACE(skill->skillId + " by " + skill->skillKey);
        begin(130);
        press(skill->skillKey);
        EXPECT_EQ(hero->skillId, skill->skillId);
        ASSERT_TRUE(comesToRest()) << hero->state << ", " << bandit->state;

        for (const auto& [id, count] : hits) {
            played.insert(id);
            if (const SkilldataRow* blow = the<Tables>().TB_skilldata.find(id)) {
                EXPECT_EQ(count, blow->hurt_number > 0 ? blow->perDamageCount : 0) << id;
            } else {
                EXPECT_EQ(count, the<Tables>().TB_flyprop.find(std::stoi(id))->perDamageCount)
                    << id;
            }
        }
        EXPECT_LT(bandit->attribute[Attr::hp], Plenty);
        EXPECT_EQ(bandit->getZPoint(), 0);
        EXPECT_EQ(bandit->display().rotation(), 0);
        EXPECT_TRUE(hud->isVisible && stage->isForegroundShown && !hero->isFrozen());
    }
    for (const SkilldataRow* skill : blows()) {
        EXPECT_TRUE(played.contains(skill->skillId)) << skill->skillId;
    }
}

TEST_P(HeroAtPractice, ThreeCutsALiftAJuggleAndASkillNeverLetHimRecover) {
    begin(130);
    press("AA");
    bool hasRecovered = false;
    for (const char* keys : {"A", "B", "A", "A", "C"}) {
        press(keys);
        hasRecovered = hasRecovered || !StateMgr::isBeHitSeriesState(bandit->state);
    }
    EXPECT_FALSE(hasRecovered);
    EXPECT_EQ(bandit->state, ROLESTATE_BEHITFLOAT);
    ASSERT_TRUE(comesToRest());
    EXPECT_GE(hud->combo - 100, 7) << "every press has landed";
    EXPECT_EQ(bandit->getZPoint(), 0) << "thrown down out of the air, he still comes to the ground";
}

TEST_P(HeroAtPractice, BeginsWithoutEnergyAndEarnsItsFirstSkillWithinAFewBlows) {
    begin(130);
    const EnergyEvent& energy = *hero->energyEventInstance;
    EXPECT_EQ(
        Player::create(
            *stage, {.id = 8, .professionId = GetParam(), .armatureId = profession().armatureFight})
            ->energyEventInstance->getCurrentEnergy(),
        0);
    hero->energyEventInstance->setEnergyValue(-Plenty);
    press("AAAA");
    ASSERT_TRUE(comesToRest());
    EXPECT_GE(energy.getCurrentEnergy(), 12);
    EXPECT_LT(energy.getCurrentEnergy(), 30);
}

TEST_P(HeroAtPractice, LeftToHimselfHeLandsEverySkillOfTheBook) {
    engine::Services::lend<Minds>(the<AiMgr>());
    the<AiMgr>().start();
    for (const std::string& id : the<CacheSkillQuickSet>().getNormalSkill()) {
        SCOPED_TRACE(id);
        begin(500);
        the<AiMgr>().unbindingAiByRole(bandit);
        the<AiMgr>().bindClone(*hero, {id}, 1);
        EXPECT_TRUE(passUntil([&] { return bandit->attribute[Attr::hp] < Plenty; }));
        the<AiMgr>().unbindingAiByRole(hero);
    }
}

TEST_P(HeroAtPractice, ThePassiveSkillsOfHisBookShowInAFight) {
    begin(130);
    for (const SkillLevRow& row : the<Tables>().TB_skill_lev) {
        const bool isHis =
            row.profession == GetParam() || row.profession == SkillLevRow::ProfessionIs::everybody;
        if (isHis && row.id % 100 == 1 && row.skill_type == SkillLevRow::Skill_typeIs::passive) {
            hero->passiveSkillInstance.add(row.skillDataID);
        }
    }
    EXPECT_TRUE(passUntil([&] { return bandit->attribute[Attr::hp] < Plenty; }))
        << "the clock's strike needs no press";

    if (GetParam() == ROLE_PROFESSION_KNIFE) {
        hero->checkPassiveSkill(PASSIVE_SKILL_TYPE::BEHIT, bandit);
        EXPECT_TRUE(watchUntil([&] { return bandit->state == ROLESTATE_BEHITFELL; }))
            << "the counterattack";
    }

    const auto hasClone = [&] {
        return std::ranges::any_of(stage->getEntities(), &Entity::iSCloned);
    };
    for (int starts = 0; starts < 200 && !hasClone(); ++starts) {
        hero->checkPassiveSkill(PASSIVE_SKILL_TYPE::SKILL);
    }
    EXPECT_TRUE(hasClone());
    EXPECT_TRUE(passUntil([&] { return !hasClone(); }));
}

TEST_P(HeroAtPractice, InOtherClothesHeHasTheirBlows) {
    for (const ClothesRow& clothes : the<Tables>().TB_clothes) {
        if (clothes.id != GetParam()) continue;
        begin(130, clothes.armatureFight);
        hero->clothesId = std::stoi(clothes.armatureFight);
        press("AAAB");
        ASSERT_TRUE(comesToRest());
        for (const auto* blows : {&clothes.normalattackA, &clothes.normalattackB}) {
            for (const std::string& id : *blows) {
                EXPECT_EQ(hits[id], the<Tables>().TB_skilldata.find(id)->perDamageCount) << id;
            }
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Heroes, HeroAtPractice,
                         testing::Values(ROLE_PROFESSION_KNIFE, ROLE_PROFESSION_SWORD));

}  // namespace
}  // namespace game
