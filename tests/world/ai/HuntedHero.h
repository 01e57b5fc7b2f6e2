/*
 * Measures how often a monster strikes at a hero who is healed before each step. watch() runs one
 * hunt for each starting distance: begin() clears the stage and sets up hero and foe, then step()
 * moves the world on by one step and returns how many strikes began in it. The tally in Strikes
 * runs on over all distances, while mIsStriking remembers the last step of the present hunt and
 * must be emptied before the next.
 */
#pragma once

#include <algorithm>
#include <array>
#include <map>

#include "src/rules/fight/SkillDataMgr.h"
#include "src/world/ai/AiMgr.h"
#include "src/world/ai/minds/AiEntity.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/role/Monster.h"
#include "src/world/role/Player.h"
#include "tests/world/TestStage.h"

namespace game {

/// A hero who never falls and never strikes back, to see how often one of the game's monsters with
/// its own mind strikes at him. The picture follows him.
class HuntedHero : public OnStage {
protected:
    /// Of one that has not forgotten him.
    static constexpr double LongestRest = 30;
    enum class Does { Stand, Walk, HideInACorner };
    struct Strikes {
        // The mean over all hunts: with 40 seconds and six distances each strike adds 60 / 40 / 6
        // = 0.25, so eight strikes in all make two a minute.
        double aMinute = 0;
        /// In seconds.
        double longestRest = 0;
        /// Those that have begun outside the picture.
        int unseen = 0;
    };

    HuntedHero() {
        engine::Services::lend<Minds>(the<AiMgr>());
        the<AiMgr>().start();
        listenTo(fight::Struck);
    }

    /// Several hunts, which begin at several distances.
    Strikes watch(const MonsterRow& row, Does what) {
        Strikes all;
        for (const float distance : Distances) {
            begin(row, what, distance);
            double rest = 0;
            for (double left = Seconds; left > 0; left -= engine::Director::StepSeconds) {
                rest += engine::Director::StepSeconds;
                if (const int begun = step(what, all); begun > 0) {
                    all.aMinute += begun * 60 / Seconds / Distances.size();
                    rest = 0;
                }
                // Noted at every step and not only when a strike ends the rest, so a foe that
                // never strikes comes to about 40 seconds and fails the limit of 30.
                all.longestRest = std::max(all.longestRest, rest);
            }
        }
        return all;
    }

private:
    static constexpr double Seconds = 40;
    static constexpr std::array Distances = {110.0f, 160.0f, 210.0f, 260.0f, 310.0f, 500.0f};

    void begin(const MonsterRow& row, Does what, float distance) {
        for (const Entity* entity : stage->getEntities()) stage->removeEntity(entity->entityId);
        steps(1);
        mIsStriking.clear();
        // The same seed for every hunt, so that a row's result does not hang on the hunts before
        // it.
        the<engine::Random>().seed(1);
        mPost = {2000, 200};
        if (what == Does::HideInACorner) {
            mPost = stage->ground().getValidPoint({300, 300}, {-100, -100})->point;
        }
        mHero = &put(Player::create(*stage, {.id = getLocalEntityId(),
                                             .professionId = ROLE_PROFESSION_KNIFE,
                                             .level = 10,
                                             .armatureId = "101000",
                                             .position = mPost}));
        mHero->orginAttribute.numbers[Attr::maxHp].flat = 1e12;
        mHero->buffInfoInstance.updateAttribute();
        Monster& foe =
            put(Monster::create(*stage, {.id = getLocalEntityId(),
                                         .monsterId = row.mosterId,
                                         .position = mPost + engine::Point{distance, 0}}));
        // Whoever sleeps or looks elsewhere has been woken.
        passUntil([&] { return the<AiMgr>().find(foe.entityId) != nullptr; });
        // Given by hand once the mind is there, so that the hunt begins at any distance, even
        // where the foe would not notice him.
        the<AiMgr>().find(foe.entityId)->blackboard.target = mHero;
    }

    /// How many strikes have begun.
    int step(Does what, Strikes& all) {
        constexpr int steadfast = 70000106;
        constexpr float Beat = 300;
        mHero->attribute.set(Attr::hp, mHero->attribute[Attr::maxHp]);
        if (!mHero->attribute.is(Attr::endure)) {
            mHero->buffInfoInstance.addBuffs({{.buffId = steadfast}});
        }
        // Sent on only when he stands again: at 2000 he is not left of his post, so he goes to
        // 1700, and from 1700 he goes back to 2000.
        if (what == Does::Walk && mHero->state == ROLESTATE_STAND) {
            mHero->moveActionInstance.moveTo(mPost -
                                             engine::Point{mHero->x() < mPost.x ? 0 : Beat, 0});
        }
        constexpr float width = engine::Director::DesignSize.width;
        // A doctor needs a patient.
        for (Entity* foe : stage->getEntities()) {
            // Set anew before each step, also for minions that have come since, so nobody's wounds
            // add up or heal.
            if (foe != mHero) foe->attribute.set(Attr::hp, foe->attribute[Attr::maxHp] / 2);
        }
        // The left edge stops at 0, so a hero near that end is no longer in the middle of the
        // picture.
        stage->seen = {std::max(mHero->x() - width / 2, 0.0f), 0, width, 640};
        steps(1);

        int begun = 0;
        for (const Entity* foe : stage->getEntities()) {
            if (foe->entityType != ENTITYTYPE::MONSTER) continue;
            const bool isStriking = foe->state == ROLESTATE_SKILL;
            // Counts only the change into the skill state: false to true is a strike, true to true
            // is the same one going on. An entity met for the first time starts as false in the
            // map, so one that appears striking counts at once.
            if (std::exchange(mIsStriking[foe->entityId], isStriking) || !isStriking) continue;
            ++begun;
            if (isBlow(*foe) && !stage->seen.contains(foe->position())) ++all.unseen;
        }
        // Whose body hurts need not strike.
        for (const engine::Value& hit : std::exchange(heard[fight::Struck], {})) {
            // These are counted by the hit, as no skill state marks their beginning. A striker
            // that has left the stage by now is not found and is passed over.
            const Entity* foe = stage->getEntity(hit["hitEntityId"].text());
            if (foe != nullptr && foe->flypropId != 0 && foe->monsterData != nullptr) ++begun;
        }
        return begun;
    }

    /// And no cure or call.
    static bool isBlow(const Entity& striker) {
        return !striker.boxes()->abox.empty() ||
               !the<SkillDataMgr>().getFrameInfo(striker.skillId).empty();
    }

    Player* mHero = nullptr;
    engine::Point mPost;
    std::map<std::string, bool> mIsStriking;
};

}  // namespace game
