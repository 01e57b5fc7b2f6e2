/*
 * Plays a hero of either profession through the skill rows of the tables against one enemy and
 * compares what happened with what the rows promise. A test sets up a fight with begin, types keys
 * with press, lets time run until both fighters rest or a condition holds, and then reads the
 * hero, the bandit, the hit counts by id and the hud. The expected figures mostly come from the
 * same tables, so a changed row moves the expectation with it. Later tests leave the keys aside
 * and let a mind, the clock or a direct trigger start the skills.
 */
#include <set>

#include "src/world/ai/AiMgr.h"
#include "tests/support/Pretended.h"
#include "tests/world/role/TrainingGround.h"

namespace game {
namespace {

// The parameter is the profession, handed on to the training ground, so each test body runs once
// for the knife and once for the sword.
class HeroAtPractice : public TrainingGround, public testing::WithParamInterface<int> {
protected:
    HeroAtPractice() : TrainingGround(GetParam()) {}
};

// Works in two passes. The first types the rows that have keys and notes each id that scored a
// hit; the second demands that the rows without keys turned up among those ids too, as later parts
// of a combination.
TEST_P(HeroAtPractice, EveryBlowIsReachedByItsKeysHitsAsItsRowSaysAndLeavesNothingBehind) {
    std::set<std::string> played;
    for (const SkilldataRow* skill : blows()) {
        if (skill->skillKey.empty()) continue;
        SCOPED_TRACE(skill->skillId + " by " + skill->skillKey);
        begin(130);
        press(skill->skillKey);
        EXPECT_EQ(hero->skillId, skill->skillId);
        // An assertion, because hit counts taken while a blow is still going on would be too low
        // and bury the real failure under many others.
        ASSERT_TRUE(comesToRest()) << hero->state << ", " << bandit->state;

        for (const auto& [id, count] : hits) {
            played.insert(id);
            // An id among the hits is looked up as a skill first; one that is no skill row is read
            // as the number of a flying prop, whose own row then gives the expected count.
            if (const SkilldataRow* blow = the<Tables>().TB_skilldata.find(id)) {
                // A row whose hurt_number is 0 or less must not score at all, whatever its
                // perDamageCount says.
                EXPECT_EQ(count, blow->hurt_number > 0 ? blow->perDamageCount : 0) << id;
            } else {
                EXPECT_EQ(count, the<Tables>().TB_flyprop.find(std::stoi(id))->perDamageCount)
                    << id;
            }
        }
        EXPECT_LT(bandit->attribute[Attr::hp], Plenty);
        // From here on it is about leftovers: the bandit is back on the ground and upright, the
        // hud and the foreground are shown again and the hero can move.
        EXPECT_EQ(bandit->getZPoint(), 0);
        EXPECT_EQ(bandit->display().rotation(), 0);
        EXPECT_TRUE(hud->isVisible && stage->isForegroundShown && !hero->isFrozen());
    }
    for (const SkilldataRow* skill : blows()) {
        EXPECT_TRUE(played.contains(skill->skillId)) << skill->skillId;
    }
}

TEST_P(HeroAtPractice, EveryBlowLandsFromNearAndFarWhateverTheEnemyDoes) {
    for (const SkilldataRow* skill : blows()) {
        if (skill->skillKey.empty()) continue;
        // Four distances times four behaviours make 16 strikes for each blow that has keys.
        for (const float distance : {30, 60, 100, 150}) {
            for (const Bandits way :
                 {Bandits::Stand, Bandits::Come, Bandits::GoAway, Bandits::StandFirm}) {
                EXPECT_TRUE(strike(*skill, distance, way).isWhole)
                    << skill->skillKey << " from " << distance << ", " << static_cast<int>(way);
            }
        }
    }
}

TEST_P(HeroAtPractice, EverySkillOfTheBookComesAlsoWhenItsKeysAreTypedWithoutHaste) {
    for (const std::string& id : the<CacheSkillQuickSet>().getNormalSkill()) {
        const std::string_view keys = the<Tables>().TB_skilldata.find(id)->skillKey;
        // The pause falls between keys and not before the first, so three keys at 0.5 s are spread
        // over one second. The skill must still be recognised then, both close to the enemy and
        // 600 away from him.
        for (const double pause : {0.2, 0.3, 0.4, 0.5}) {
            for (const float distance : {60, 600}) {
                begin(distance);
                press(keys.substr(0, 1));
                for (std::size_t next = 1; next < keys.size(); ++next) {
                    pass(pause);
                    press(keys.substr(next, 1));
                }
                EXPECT_EQ(hero->skillId, id)
                    << keys << ", " << pause << " s apart, from " << distance;
            }
        }
    }
}

TEST_P(HeroAtPractice, ThreeCutsALiftAJuggleAndASkillNeverLetHimRecover) {
    // The longest skill that goes on from a cut.
    std::string skill;
    for (const std::string& id : the<CacheSkillQuickSet>().getNormalSkill()) {
        const std::string& keys = the<Tables>().TB_skilldata.find(id)->skillKey;
        // The comparison is strict, so among sequences of equal length the first in the list is
        // kept.
        if (keys.starts_with('A') && keys.size() > skill.size()) skill = keys;
    }
    begin(130);
    // These two cuts come before the watch begins, so that the bandit is already reeling when his
    // state is first looked at. The third cut, the lift and the skill follow in the loop.
    press("AA");
    bool hasRecovered = false;
    for (const char key : "AB" + skill) {
        // Keys go in one at a time so that the state can be checked after each; a single moment of
        // recovery sets the flag for good.
        press(std::string(1, key));
        hasRecovered = hasRecovered || !StateMgr::isBeHitSeriesState(bandit->state);
    }
    EXPECT_FALSE(hasRecovered);
    EXPECT_EQ(bandit->state, ROLESTATE_BEHITFLOAT);
    ASSERT_TRUE(comesToRest());
    // The combo is read above an offset of 100, so it has to show at least 107 here.
    EXPECT_GE(hud->combo - 100, 7) << "every press has landed";
    EXPECT_EQ(bandit->getZPoint(), 0) << "thrown down out of the air, he still comes to the ground";
}

TEST_P(HeroAtPractice, WhatFollowsALiftLandsWhateverTheEnemysSize) {
    // Each pair holds the keys and the fewest hits that count as a success; with BAB the knife has
    // to land one more than the sword.
    const std::pair<std::string, int> combinations[] = {
        {"BAA", 3}, {"BAB", GetParam() == ROLE_PROFESSION_KNIFE ? 4 : 3}};
    std::set<std::pair<std::string, int>> figures;
    std::vector<std::string> missed;
    int tries = 0;
    for (const MonsterRow& row : the<Tables>().TB_monster) {
        const bool isLifted =
            row.camp == MonsterRow::CampIs::enemy && row.isBeHitMove && row.flyPropId == 0;
        // Monsters with the same armature and scale are tried once. The figure is noted only after
        // the first condition has passed, so a monster that cannot be lifted does not use up the
        // place of one that can.
        if (!isLifted || !figures.emplace(row.armature, row.modelScale).second) continue;
        kind = row.mosterId;
        for (const auto& [keys, blows] : combinations) {
            for (const float distance : {60, 90, 120}) {
                begin(distance);
                // Gives each monster the same ample life and no elusion, so that the count shows
                // whether the blows reach him and not how his row is balanced.
                for (const Attr key : {Attr::maxHp, Attr::hp}) bandit->attribute.set(key, Plenty);
                bandit->attribute.set(Attr::elusion, 0);
                press(keys);
                ASSERT_TRUE(comesToRest());
                ++tries;
                if (hud->combo < 100 + blows) missed.push_back(keys + " on " + row.mosterName);
            }
        }
    }
    // One hangs higher in the air than anybody strikes, and one has a shield.
    EXPECT_LT(missed.size(), 0.04 * tries) << testing::PrintToString(missed);
}

TEST_P(HeroAtPractice, BeginsWithoutEnergyAndEarnsItsFirstSkillWithinAFewBlows) {
    begin(130);
    const EnergyEvent& energy = *hero->energyEventInstance;
    // A newly created player is asked here, and not the hero in the ring, so that nothing the
    // practice fight has set up can colour the answer.
    EXPECT_EQ(
        Player::create(
            *stage, {.id = 8, .professionId = GetParam(), .armatureId = profession().armatureFight})
            ->energyEventInstance->getCurrentEnergy(),
        0);
    // Takes away far more than he has. The lower bound of 12 below can be met only if the store
    // stops at a floor instead of sinking to a huge negative value.
    hero->energyEventInstance->setEnergyValue(-Plenty);
    press("AAAA");
    ASSERT_TRUE(comesToRest());
    EXPECT_GE(energy.getCurrentEnergy(), 12);
    EXPECT_LT(energy.getCurrentEnergy(), 30);
}

TEST_P(HeroAtPractice, LeftToHimselfHeLandsEverySkillOfTheBook) {
    // The real AiMgr is lent as the Minds service before it is started, so that the fighters are
    // steered by it in this test.
    engine::Services::lend<Minds>(the<AiMgr>());
    the<AiMgr>().start();
    for (const std::string& id : the<CacheSkillQuickSet>().getNormalSkill()) {
        SCOPED_TRACE(id);
        begin(500);
        // The bandit loses his mind and the hero gets one with a single skill in its list. He is
        // unbound again at the end, so that the next skill starts without the old binding.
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
        // The remainder picks one row out of each hundred ids: 301 would be taken, 302 and 401
        // would be told apart by it as no and yes.
        if (isHis && row.id % 100 == 1 && row.skill_type == SkillLevRow::Skill_typeIs::passive) {
            hero->passiveSkillInstance.add(row.skillDataID);
        }
    }
    EXPECT_TRUE(passUntil([&] { return bandit->attribute[Attr::hp] < Plenty; }))
        << "the clock's strike needs no press";

    if (GetParam() == ROLE_PROFESSION_KNIFE) {
        // The trigger is called directly with the bandit as the other party, so the counterattack
        // does not depend on his really landing a blow.
        hero->checkPassiveSkill(PASSIVE_SKILL_TYPE::BEHIT, bandit);
        EXPECT_TRUE(watchUntil([&] { return bandit->state == ROLESTATE_BEHITFELL; }))
            << "the counterattack";
    }

    const auto hasClone = [&] {
        return std::ranges::any_of(stage->getEntities(), &Entity::iSCloned);
    };
    // The clones need not come at the first start, so up to 200 are allowed; the loop ends as soon
    // as one clone stands on the stage.
    for (int starts = 0; starts < 200 && !hasClone(); ++starts) {
        hero->checkPassiveSkill(PASSIVE_SKILL_TYPE::SKILL);
    }
    EXPECT_TRUE(hasClone());
    EXPECT_TRUE(passUntil([&] { return !hasClone(); }));
}

// Each of these buffs names a second one in its afterwards field, and that one shields the hero
// for a while. The test follows the cycle: kept, free but shielded, and open to the buff again.
TEST_P(HeroAtPractice, IsKeptFromStrikingForAMomentSeesWhyAndIsThenLeftAlone) {
    HeardTips& tips = HeardTips::provide();
    for (const int buffId : {70000112, 70000113, 70000114, 70000115}) {
        SCOPED_TRACE(buffId);
        begin(130);
        const auto isKept = [&] { return hero->isKeptFromSkills(); };
        const auto hit = [&] { hero->buffInfoInstance.addBuff({.buffId = buffId}); };
        const BuffRow& buff = *the<Tables>().TB_Buff.find(buffId);
        const BuffRow& rest = *the<Tables>().TB_Buff.find(buff.afterwards);
        hit();
        EXPECT_TRUE(isKept() && hud->areSkillsBarred);
        EXPECT_TRUE(hero->buffEffectInstance.isExistEffect(buff.buff_effect.front().attribute));
        EXPECT_FALSE(hero->stateEventInstance.turnToSkill(profession().normalattackA.front()));
        EXPECT_EQ(tips.notices.back(), buff.describe_main);

        pass(1);
        hit();
        // Tells a renewed buff from an ignored second hit. With a duration of 3 s the limit is 2.1
        // s after the second hit, 3.1 s after the first; a renewal at 1 s would hold him until 4
        // s.
        EXPECT_TRUE(passUntil([&] { return !isKept(); }, buff.duration - 0.9))
            << "a second hit adds nothing";
        EXPECT_FALSE(hud->areSkillsBarred);
        EXPECT_FALSE(hero->buffEffectInstance.isExistEffect(buff.buff_effect.front().attribute));
        // Stops about a second short of the shield's end, where a hit must do nothing. The 1.1 s
        // that follow lead just past the end, where the same hit works again.
        pass(rest.duration - 1);
        hit();
        EXPECT_FALSE(isKept());
        pass(1.1);
        hit();
        EXPECT_TRUE(isKept());
    }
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
                // Reading a missing id through the brackets yields 0, so a blow that never came
                // fails here with its id instead of going unnoticed.
                EXPECT_EQ(hits[id], the<Tables>().TB_skilldata.find(id)->perDamageCount) << id;
            }
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Heroes, HeroAtPractice,
                         testing::Values(ROLE_PROFESSION_KNIFE, ROLE_PROFESSION_SWORD));

}  // namespace
}  // namespace game
