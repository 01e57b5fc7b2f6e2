/*
 * Has the game's monsters cast their skills at a hero and compares what happens with what the
 * table rows say. forEachSkill() picks row, skill and distance, cast() places the monster with its
 * mind switched off and starts the skill, and watch() notes hits, red ground and reach until the
 * stage is quiet. The caster stands at Post and the hero at a smaller x, so reach is counted
 * leftwards. Each trial has to clear the stage, because watch() takes exactly two elements as its
 * sign that all is over.
 */
#include <functional>
#include <set>

#include "src/tables/Marks.h"
#include "src/world/entity/AnimationBoxMgr.h"
#include "src/world/entity/FightEvents.h"
#include "tests/support/HeardSounds.h"
#include "tests/world/ai/WithMinds.h"

namespace game {

namespace {

/// The game's own monsters and their skills, against a hero whom nothing moves.
class MonsterSkillsTest : public WithMinds {
protected:
    /// How often one skill or one projectile has struck, and how often its row says.
    struct Hits {
        std::string row;
        int wanted = 0;
        int landed = 0;
    };
    /// The furthest point on the ground, counted from the caster's post.
    struct Reach {
        float across = 0;
        float depth = 0;

        // Counts to the left of Post and above Lane: (1700, 230) gives 300 across and 30 in depth.
        // Points on the other sides come out negative and change nothing.
        void include(engine::Point point) {
            across = std::max(across, Post - point.x);
            depth = std::max(depth, point.y - Lane);
        }
    };
    struct Cast {
        // By skill id, so that each part of a skill that goes over into another is counted for
        // itself.
        std::map<std::string, Hits> blows;
        // By entity id, so that each projectile of a volley has its own count.
        std::map<std::string, Hits> shots;
        double secondsToFirstHit = 0;
        /// How long the ground was red no more, and the hit yet to come.
        double secondsUnmarked = 0;
        /// Where the ground was red, and where a hero's feet were not safe.
        Reach marked;
        Reach struck;
    };

    static constexpr float Post = 2000;
    static constexpr float Lane = 200;
    static constexpr int Bandit = 12001002;
    static constexpr int Doctor = 12001027;
    static constexpr int Splash = 12001030;
    static constexpr int Courier = 12002422;

    Player& dummy(float x) {
        constexpr int steadfast = 70000106;
        Player& target = hero(x);
        target.buffInfoInstance.addBuffs({{.buffId = steadfast}});
        // After the buff, so that these numbers are the ones that stand.
        refill(target);
        return target;
    }

    /// So many that he is never thrown clear for having taken too much.
    static void refill(Player& target) {
        target.attribute.set(Attr::maxHp, 1e9);
        target.attribute.set(Attr::hp, 1e9);
    }

    /// Those of the row, and those that they may choose.
    static std::set<std::string> skillsOf(const MonsterRow& row) {
        std::set<std::string> skills(row.skillIds.begin(), row.skillIds.end());
        // Only one level deep: choices of a chosen skill are not followed. Each id of the row must
        // have its own row in TB_skilldata.
        for (const std::string& id : row.skillIds) {
            const auto& special = the<Tables>().TB_skilldata.find(id)->specialSkillType;
            if (!special) continue;
            for (const SkillChoice& choice : special->choices) {
                if (!choice.skill.empty()) skills.insert(choice.skill);
            }
        }
        return skills;
    }

    /// Whether there is any.
    static bool noteMarks(const engine::Node& node, Reach& marked) {
        bool isMarked = false;
        if (const auto* mark = dynamic_cast<const engine::Armature*>(&node)) {
            const std::string& figure = mark->data().name;
            const FrameBox* box =
                figure == Marks::Danger || figure == Marks::Landing
                    ? shownBox(AnimationBoxMgr::getBoxs(figure, mark->currentMovement())->bbox[0],
                               mark->currentFrame())
                    : nullptr;
            if (box != nullptr) {
                isMarked = true;
                const engine::Size size = mark->contentSize();
                // The box is measured from the anchor, but toWorld() wants a point from the node's
                // corner: in a mark 200 wide, anchored at 0.5, a box at -150 begins at -50. Its
                // left and upper edges are taken, as these are the sides that Reach measures.
                marked.include(mark->toWorld(
                    {size.width * mark->anchor().x + static_cast<float>(box->x),
                     size.height * mark->anchor().y + static_cast<float>(box->y + box->height)}));
            }
        }
        // This form calls noteMarks() for every child even after a mark has been found, where ||
        // would stop and leave the reach of the others out.
        for (const auto& child : node.children()) isMarked |= noteMarks(*child, marked);
        return isMarked;
    }

    static void noteBlow(const Entity& striker, Reach& struck) {
        // Of a hero, from his feet.
        constexpr double side = 45, depth = 14, head = 170;
        // Only what flies is lifted by its height. With 150 of height and a scale of 2 a box at 10
        // begins at 170 and still meets the head; one at 11 begins at 172 and passes over him.
        const double height = striker.entityType == ENTITYTYPE::FLYPROP ? striker.getZPoint() : 0;
        if (striker.boxes() == nullptr) return;
        for (const HitBox& track : striker.boxes()->abox) {
            const FrameBox* box = shownBox(track, striker.getCurrentFrameIndex());
            if (box == nullptr || height + box->y * striker.scaleX() > head) continue;
            // Facing the other way, the box is mirrored and its right edge becomes the left one:
            // 20 with a width of 80 turns into -100. At scale 1 and less the hero's 45, a striker
            // at Post reaches 145 across.
            const double left = striker.isReverseDirection() ? -box->x - box->width : box->x;
            struck.include(striker.position() +
                           engine::Point{static_cast<float>(left * striker.scaleX() - side),
                                         static_cast<float>(box->far + depth)});
        }
    }

    static const FrameBox* shownBox(const HitBox& track, int frame) {
        // Frames are counted from 0 but stored from 1. A frame that is missing or not valid gives
        // null; otherwise the pointer leads into the track and lasts no longer than it.
        const auto found = track.frames.find(frame + 1);
        return found != track.frames.end() && found->second.valid ? &found->second : nullptr;
    }

    /// Until the skill, its parts and all that they have let loose are over.
    Cast watch(Monster& caster, Player& target) {
        Cast cast;
        bool isUnhurt = true;
        // Keeps the highest count seen, since a record may be emptied before the projectile is
        // gone. The first hit noted here stops both clocks of the cast for good.
        const auto note = [&](Hits& hits, const Entity& striker, const std::string& row) {
            hits.row = row;
            hits.wanted = striker.hitRecordInstance.limits().perHitCount;
            hits.landed =
                std::max(hits.landed, striker.hitRecordInstance.getAimHitCount(target.entityId));
            isUnhurt = isUnhurt && hits.landed == 0;
        };
        // Does its noting as a side effect of being asked. Each call adds one StepSeconds to the
        // clocks, so they are right only if passUntil() asks once a step.
        const auto isOver = [&] {
            // Before anything else, so that no number of blows in one cast can bring him down.
            refill(target);
            const bool isMarked = noteMarks(*stage, cast.marked);
            for (const Entity* one : stage->getEntities()) {
                if (one != &target) noteBlow(*one, cast.struck);
            }
            const ActionBoxes* boxes = caster.boxes();
            // A cure or call has no striking boxes and makes no entry, so no hit is demanded of
            // it.
            if (caster.state == ROLESTATE_SKILL && boxes != nullptr && !boxes->abox.empty()) {
                note(cast.blows[caster.skillId], caster, caster.skillId);
            }
            for (const Entity* shot : stage->getEntities()) {
                if (shot->entityType != ENTITYTYPE::FLYPROP) continue;
                note(cast.shots[shot->entityId], *shot, std::to_string(shot->flypropId));
            }
            // A seeker that is spent forgets its hit.
            for (const engine::Value& hit : std::exchange(heard[fight::Struck], {})) {
                const auto shot = cast.shots.find(hit["hitEntityId"].text());
                if (shot != cast.shots.end())
                    shot->second.landed = std::max(shot->second.landed, 1);
            }
            if (isUnhurt) {
                // True once there has been red ground and none is left; time that passes so before
                // the hit is what tryOut() forbids.
                const bool hasEnded = !isMarked && cast.marked.across > 0;
                cast.secondsUnmarked += hasEnded ? engine::Director::StepSeconds : 0;
                cast.secondsToFirstHit += engine::Director::StepSeconds;
            }
            // Two are the caster and the target; projectiles, or anything else left on the stage,
            // keep the cast going until the time runs out.
            return caster.state == ROLESTATE_STAND && stage->getElements().size() == 2;
        };
        EXPECT_TRUE(passUntil(isOver, 8)) << "it does not end, or leaves something on the stage";
        return cast;
    }

    static void expectAsTheRowsSay(const Cast& cast) {
        for (const auto& [_, hits] : cast.blows) EXPECT_EQ(hits.landed, hits.wanted) << hits.row;
        // A volley is spread, so only one of it has to arrive.
        int best = 0;
        // Three shots that land 0, 1 and 0 times with 1 wanted have a best of 1 and pass; had none
        // arrived, each would fail. The shots of one cast must therefore all want the same number.
        for (const auto& [_, hits] : cast.shots) best = std::max(best, hits.landed);
        for (const auto& [_, hits] : cast.shots) EXPECT_EQ(best, hits.wanted) << hits.row;
    }

    using Trial = std::function<void(const MonsterRow&, const SkilldataRow&, float distance)>;

    /// Every skill of every row, from the middle of its range and from near the far end.
    static void forEachSkill(const Trial& tryOut) {
        std::set<std::pair<int, std::string>> tried;
        for (const MonsterRow& row : the<Tables>().TB_monster) {
            if (row.mosterId <= LastKind) continue;
            for (const std::string& id : skillsOf(row)) {
                // The size belongs to the key because it stretches the boxes: a skill is tried
                // again with a larger monster, but not with another of the same size.
                if (!tried.emplace(row.modelScale, id).second) continue;
                const SkilldataRow& skill = *the<Tables>().TB_skilldata.find(id);
                const engine::Rect& range = skill.activeRange;
                // The range is centred on its x, so 200 wide around 70 is tried from 70 and from
                // 150, short of its end at 170. Nobody is tried from nearer than 60 in the first
                // of the two.
                for (const float distance :
                     {std::max(range.x, 60.0f), range.x + range.width * 0.4f}) {
                    SCOPED_TRACE(std::to_string(row.mosterId) + " casts " + id + " from " +
                                 std::to_string(distance));
                    tryOut(row, skill, distance);
                }
            }
        }
    }

    Monster& cast(const MonsterRow& row, const SkilldataRow& skill, Player& target) {
        Monster& caster = monster(row.mosterId, Post);
        // Otherwise it could begin a skill of its own while the test waits for it to have
        // appeared.
        caster.setAiValid(false);
        passUntil([&] { return !caster.isAppear; });
        pass(0.1);
        EXPECT_TRUE(caster.skillActionSpecialInstance.enterToSkill(skill.skillId, {&target}));
        return caster;
    }

    /// What blades and bows sound like.
    static constexpr std::string_view Swing = "res/sound/swing";

    /// Whether his blade falls in this frame, or what he throws or shoots is on its way.
    bool isBlowFalling(const Entity& striker) const {
        // Any projectile on the stage counts, whoever let it loose, so nothing may be left over
        // from the trial before.
        const int frame = striker.getCurrentFrameIndex();
        return (striker.boxes() != nullptr &&
                std::ranges::any_of(striker.boxes()->abox,
                                    [frame](const HitBox& one) { return shownBox(one, frame); })) ||
               std::ranges::any_of(stage->getEntities(), [](const Entity* one) {
                   return one->entityType == ENTITYTYPE::FLYPROP;
               });
    }

    /// Of a blow that begins now. It need not fall at all: who bows has a blade, too.
    void expectHeardAsItFalls(const Entity& striker, const HeardSounds& heard) {
        // A whoosh is loudest a moment after it has begun.
        constexpr double toItsPeak = 0.1, leeway = 0.15;
        // Each keeps only its first moment. A whoosh that begins at 0.3 peaks at 0.4, and a blade
        // that falls at 0.5 is then within the leeway.
        std::optional<double> heardAt, fallsAt;
        for (double now = 0; now < 2; now += engine::Director::StepSeconds) {
            if (!heardAt && heard.count(Swing) > 0) heardAt = now + toItsPeak;
            if (!fallsAt && isBlowFalling(striker)) fallsAt = now;
            steps(1);
        }
        ASSERT_TRUE(heardAt);
        // A blow that never falls is compared with itself and passes, as long as something was
        // heard. The text after it is put together only on failure, which needs a fallsAt, so that
        // one is set whenever it is read there.
        EXPECT_NEAR(*heardAt, fallsAt.value_or(*heardAt), leeway)
            << "the delayTime of its soundId should be about "
            << engine::numberText(std::max(*fallsAt - toItsPeak, 0.0));
    }

    void tryOut(const MonsterRow& row, const SkilldataRow& skill, float distance) {
        // Taken before hero and monster are there, to be compared at the end, when both are gone
        // and all their marks and effects should be too.
        const std::size_t nodesBefore = stage->children().size();
        Player& target = dummy(Post - distance);
        Monster& caster = cast(row, skill, target);
        const Cast cast = watch(caster, target);
        expectAsTheRowsSay(cast);
        // A skill that never hits runs this clock to its end and passes here; what it lacks shows
        // in the counts checked before.
        EXPECT_GE(cast.secondsToFirstHit, 0.4) << "nobody can see it coming";
        // Only skills that redden the ground are held to it. With 300 marked, a blow may reach
        // 315, the leeway being about one step.
        if (cast.marked.across > 0) {
            EXPECT_EQ(cast.secondsUnmarked, 0) << "its mark ends before the blow";
            constexpr float step = 15;
            EXPECT_LE(cast.struck.across, cast.marked.across + step) << "beyond its mark";
            EXPECT_LE(cast.struck.depth, cast.marked.depth + step) << "beside its mark";
        }

        stage->removeEntity(caster.entityId);
        stage->removeEntity(target.entityId);
        EXPECT_TRUE(passUntil([&] { return stage->children().size() == nodesBefore; }, 3));
    }
};

}  // namespace

TEST_F(MonsterSkillsTest, EachWarnsHitsAsOftenAsItsRowSaysAndLeavesNothingBehind) {
    // watch() learns from these events of seekers that hit and were spent; without them such shots
    // would seem to have missed.
    listenTo(fight::Struck);
    forEachSkill([this](const auto&... one) { tryOut(one...); });
}

TEST_F(MonsterSkillsTest, NoneThrowsTheHeroOutOfSight) {
    forEachSkill([this](const MonsterRow& row, const SkilldataRow& skill, float distance) {
        // Without the buff that dummy() gives, because here the blows are meant to throw him.
        Player& target = hero(Post - distance);
        refill(target);
        cast(row, skill, target);
        float highest = 0;
        for (double left = 5; left > 0; left -= engine::Director::StepSeconds) {
            steps(1);
            highest = std::max<float>(highest, target.getZPoint());
        }
        // His height in the air comes on top of where he stands on the ground, and both together
        // must stay below the upper edge of the picture.
        EXPECT_LT(target.y() + highest, engine::Director::DesignSize.height);
        for (const Entity* entity : stage->getEntities()) stage->removeEntity(entity->entityId);
        steps(1);
    });
}

TEST_F(MonsterSkillsTest, ALeapStrikesWhoeverTakesAStepTowardsIt) {
    forEachSkill([this](const MonsterRow& row, const SkilldataRow& skill, float distance) {
        const SkilldataRow* leap = the<Tables>().TB_skilldata.find(skill.nextPart);
        // Only a skill whose next part is of this kind is tried; the others have no such leap and
        // return at once.
        if (leap == nullptr || !leap->specialSkillType ||
            leap->specialSkillType->kind != SpecialSkill::KindIs::keptWay) {
            return;
        }
        Player& target = dummy(Post - distance);
        Monster& caster = cast(row, skill, target);
        // He may step only after the leap has begun, or it would simply be aimed at his new place.
        EXPECT_TRUE(passUntil([&] { return caster.skillId == leap->skillId; }));
        constexpr float Step = 60;
        // The caster is at the greater x, so adding brings him nearer: from 1850 to 1910 when
        // tried from 150.
        target.setPosition({target.x() + Step, Lane});
        EXPECT_TRUE(passUntil(
            [&] { return caster.hitRecordInstance.getAimHitCount(target.entityId) > 0; }, 1));
        for (const Entity* entity : stage->getEntities()) stage->removeEntity(entity->entityId);
        steps(1);
    });
}

TEST_F(MonsterSkillsTest, ABladeIsHeardAsItFallsAndNotWhenItIsBrokenOff) {
    HeardSounds& heard = HeardSounds::listen();
    // The two seconds let sounds still under way come out before the list is emptied, so that none
    // is counted for the next blow.
    const auto clear = [&] {
        for (const Entity* entity : stage->getEntities()) stage->removeEntity(entity->entityId);
        pass(2);
        heard.paths.clear();
    };
    forEachSkill([&](const MonsterRow& row, const SkilldataRow& skill, float distance) {
        const SoundRow* sound = the<Tables>().TB_sound.find(skill.soundId);
        // Skills with no sound, or with one that is no swing, have nothing to compare.
        if (sound == nullptr || !sound->path.starts_with(Swing)) return;
        expectHeardAsItFalls(cast(row, skill, dummy(Post - distance)), heard);
        clear();
    });
    // The heroes' blows are held to the same rule, struck into empty air since only the moment
    // matters.
    for (const CreateRoleRow& profession : the<Tables>().TB_createRole) {
        for (const std::string& blow : profession.normalattackA) {
            SCOPED_TRACE(blow);
            Player& striker = put(Player::create(*stage, {.id = getLocalEntityId(),
                                                          .professionId = profession.id,
                                                          .level = 10,
                                                          .armatureId = profession.armatureFight,
                                                          .position = {Post, Lane}}));
            striker.stateEventInstance.turnToSkill(blow);
            expectHeardAsItFalls(striker, heard);
            clear();
        }
    }

    const MonsterRow& bandit = *the<Tables>().TB_monster.find(Bandit);
    const std::string& blow = bandit.skillIds.front();
    // Broken off in the same moment as it begins, before any time has passed, so a sound that
    // waits for its delay must be dropped with the skill.
    cast(bandit, *the<Tables>().TB_skilldata.find(blow), dummy(Post - 100))
        .turnTo(ROLESTATE_BEHIT, true);
    pass(2);
    EXPECT_EQ(heard.count(Swing), 0);
}

TEST_F(MonsterSkillsTest, ADoctorMendsAFriendUnlessHeIsInterrupted) {
    for (const bool isInterrupted : {true, false}) {
        Monster& doctor = monster(Doctor, Post);
        Monster& patient = monster(Bandit, Post - 200);
        dummy(Post - 500);
        // The doctor keeps its mind, for it has to choose the cure itself; the patient only has to
        // stay where it is.
        patient.setAiValid(false);
        const double full = patient.attribute[Attr::maxHp];
        patient.attribute.set(Attr::hp, full / 4);
        ASSERT_TRUE(passUntil([&] { return doctor.state == ROLESTATE_SKILL; }));
        // The cure is under way but not yet given, so a blow now still prevents it. The time after
        // it is enough for one left alone to work.
        pass(1);
        if (isInterrupted) doctor.turnTo(ROLESTATE_BEHIT, true);
        pass(2.5);
        // From a quarter of his hp only a cure can bring him above half.
        EXPECT_EQ(patient.attribute[Attr::hp] > full / 2, !isInterrupted);
        for (const Entity* entity : stage->getEntities()) stage->removeEntity(entity->entityId);
    }
}

TEST_F(MonsterSkillsTest, ASplashOfInkHurtsByItsTouch) {
    const Monster& splash = monster(Splash, Post);
    const Player& target = dummy(Post - 30);
    EXPECT_TRUE(passUntil([&] { return target.attribute[Attr::hp] < 1e9; }));
    // The hp went down without a skill, so it was the body that hurt.
    EXPECT_NE(splash.state, ROLESTATE_SKILL);
}

TEST_F(MonsterSkillsTest, ALetterBurstsUnlessItIsAnsweredWithABlow) {
    for (const bool isAnswered : {true, false}) {
        SCOPED_TRACE(isAnswered);
        Monster& courier = monster(Courier, Post);
        Player& target = dummy(Post - 460);
        courier.setAiValid(false);
        // Turned to the courier, or his answering blow would go the other way.
        target.showChangeInstance.setDirectionByPos(courier.position());
        passUntil([&] { return !courier.isAppear; });
        ASSERT_TRUE(courier.skillActionSpecialInstance.enterToSkill("20010022_6", {&target}));
        // Gives the letter time to come over the 460 between them before it is answered.
        pass(1);
        if (isAnswered) target.stateEventInstance.turnToSkill("1001");
        pass(3);
        // Nothing refills him in this test, so the smallest loss shows that the letter has burst
        // on him.
        EXPECT_EQ(target.attribute[Attr::hp] < 1e9, !isAnswered);
        for (const Entity* entity : stage->getEntities()) stage->removeEntity(entity->entityId);
    }
}

}  // namespace game
