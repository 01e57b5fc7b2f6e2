#include "src/state/skills/CacheSkillQuickSet.h"
#include "tests/ui/world/Runs.h"

namespace game {

namespace {

/// Two players at the keyboard, who know only what the screen shows and how far each blow reaches.
class SkilfulPlayLongTest : public Runs, public testing::WithParamInterface<std::tuple<int, int>> {
protected:
    SkilfulPlayLongTest() { mHasTrained = false; }

    enum class Style { OneButton, DashesOnAndOn, DodgesAndCombines };

    /// The mean of several runs, since one is much a matter of luck.
    Run playSeveralTimes(int dungeon, Style style, int runs = 6) {
        Run mean;
        for (int seed = 1; seed <= runs; ++seed) {
            const Run run = playLevel(dungeon, style, seed);
            EXPECT_TRUE(run.isWon) << seed;
            mean.lifeLost += run.lifeLost / runs;
            mean.seconds += run.seconds / runs;
            mean.longestChain += run.longestChain / runs;
        }
        return mean;
    }

private:
    /// Ground that is about to be struck.
    struct Danger {
        engine::Rect ground;
        int seenAtStep = 0;
    };

    /// A blow reaches so far in depth.
    static constexpr float Lane = 72;
    /// The depths between which one can walk.
    static constexpr float Nearest = 25;
    static constexpr float Furthest = 185;
    /// A quarter of a second.
    static constexpr int StepsToReact = 10;
    static constexpr int StepsBetweenTaps = 5;
    /// Of a monster's movement. By then every blow has struck.
    static constexpr int LastDangerousFrame = 45;

    Run playLevel(int id, Style style, int seed) {
        logInAsHero(the<Tables>().TB_gamelevel.find(id)->needRoleLevel, std::get<1>(GetParam()));
        the<engine::Random>().seed(seed);
        role().setBasics(Value::table({{"energy", 100}}));
        enterDungeon(id);
        const bool isSkilful = style == Style::DodgesAndCombines;
        const Run run =
            playOut(std::to_string(id) + (isSkilful ? " skilfully" : " on one button"), [&] {
                ++mStep;
                leaveDoorsToAutoFight();
                if (foes().empty() || isGoingRound()) return;
                if (isSkilful) return fightSkilfully();
                if (closeIn(nearestOf(foes()))) tap(style == Style::OneButton ? 'A' : 'C');
            });
        steer({});
        mDangers.clear();
        return run;
    }

    // What both do

    void leaveDoorsToAutoFight() {
        if (std::exchange(the<UIMainMgr>().isAutoFight, foes().empty()) == foes().empty()) return;
        steer({});
        the<UIMainMgr>().autoFight(false);
    }

    /// A, B or C, and no faster than a thumb can.
    void tap(char button) {
        if (mStep < mTappedAtStep + StepsBetweenTaps) return;
        mTappedAtStep = mStep;
        const char key = "jkl"[button - 'A'];
        the<engine::Keys>().press(key);
        the<engine::Keys>().release(key);
    }

    /// Who has run on the spot for half a second tries another depth for as long.
    bool isGoingRound() {
        constexpr int patience = 20;
        const bool isHeld = std::exchange(mLastPlace, hero().position()) == hero().position();
        mStepsHeld = isHeld && hero().state == ROLESTATE_RUN ? mStepsHeld + 1 : 0;
        if (mStepsHeld == patience) {
            mStepsHeld = 0;
            mGoesRoundUntilStep = mStep + patience;
            steer({isHeldDown('d') ? 1.0f : -1.0f, (Nearest + Furthest) / 2 - hero().y()});
        }
        return mStep < mGoesRoundUntilStep;
    }

    static const Entity& nearestOf(const std::vector<Entity*>& some) {
        return *std::ranges::min(some, {}, [](const Entity* one) {
            return distanceBetween(one->position(), hero().position());
        });
    }

    /// Never into a danger that he knows of. True when the foe stands before him.
    bool closeIn(const Entity& foe) {
        const engine::Point way = foe.position() - hero().position();
        const bool isFacing = (way.x < 0) == (hero().direction() == ELEMENTDIRE::LEFT);
        const engine::Point left{std::abs(way.x) > 130 || !isFacing ? way.x : 0,
                                 std::abs(way.y) > 30 ? way.y : 0};
        const auto isSafe = [&](engine::Point step) {
            return dangersAt(hero().position() + step) == 0;
        };
        steer({isSafe({std::copysign(10.0f, way.x), 0}) ? left.x : 0,
               isSafe({0, std::copysign(10.0f, way.y)}) ? left.y : 0});
        return left == engine::Point();
    }

    // How the skilful one strikes

    void fightSkilfully() {
        watch();
        if (dangersAt(hero().position()) > 0) return dodge();
        std::vector<Entity*> standing = foes();
        std::erase_if(standing, isDown);
        if (standing.empty()) {
            closeIn(nearestOf(foes()));
        } else if (const Entity& foe = nearestOf(standing); closeIn(foe)) {
            combineAgainst(foe);
        } else if (isWorthADash(foe)) {
            dash();
        }
    }

    /// No blow reaches who lies on the ground.
    static bool isDown(const Entity* foe) {
        return foe->state == ROLESTATE_BOUNCE || foe->state == ROLESTATE_LAY ||
               foe->state == ROLESTATE_CLIMBUP;
    }

    /// He shows gold, and no hit ends his blow.
    static bool isFirm(const Entity& foe) { return foe.attribute.is(Attr::endure); }

    /// It runs down one who keeps away.
    static bool isWorthADash(const Entity& foe) {
        const engine::Point way = foe.position() - hero().position();
        const float ahead = -way.x * hero().facingSign();
        return hero().state == ROLESTATE_RUN && !isFirm(foe) && std::abs(way.y) <= 40 &&
               ahead > 150 && ahead < 280;
    }

    void dash() {
        const std::string& skill = hero().armatureData()->defaultSkill.back();
        if (hero().stateEventInstance.isTurnToSkillValid(skill)) tap('C');
    }

    /// The next key towards a skill that is ready, or else plain blows that end in a lift. No dash
    /// gets him out of a skill, so he begins none before one who stands firm.
    void combineAgainst(const Entity& foe) {
        // A press that waits its turn would keep him there for another blow.
        if (hero().isHitBack == false) return;
        const std::string pressed = keysSoFar();
        if (isFirm(foe)) return tap('A');
        for (const std::string& keys : readyCombinations()) {
            if (keys.size() > pressed.size() && keys.starts_with(pressed)) {
                return tap(keys[pressed.size()]);
            }
        }
        tap(pressed == "AAA" ? 'B' : 'A');
    }

    static std::string keysSoFar() {
        const SkilldataRow* last = the<Tables>().TB_skilldata.find(
            hero().skillData ? hero().skillId : hero().skillOptionInstance.getViscousSkillId());
        return last && !last->nextSkill.empty() ? last->skillKey : "";
    }

    /// The ultimates first. None begins with the dash, which he keeps for dodging.
    static std::vector<std::string> readyCombinations() {
        const auto& seats = the<CacheSkillQuickSet>().getSkillDataQuickPositon();
        std::vector<std::string> ids(seats.ultimate.begin(), seats.ultimate.end());
        ids.insert(ids.end(), seats.normal.begin(), seats.normal.end());
        std::vector<std::string> ready;
        for (const std::string& id : ids) {
            const SkilldataRow* skill = the<Tables>().TB_skilldata.find(id);
            if (skill && !skill->skillKey.starts_with('C') && !hero().skillCDInstance.isCD(id) &&
                hero().energyEventInstance->isEnoughConsume(*skill)) {
                ready.push_back(skill->skillKey);
            }
        }
        return ready;
    }

    // How he keeps out of harm

    /// Notes the dangers that have come, and forgets those that are over.
    void watch() {
        std::map<std::string, Danger> dangers;
        for (const Entity* other : hero().stage().getEntities()) {
            const auto ground = groundStruckBy(*other);
            if (!ground) continue;
            const auto known = mDangers.find(other->entityId);
            Danger danger = known != mDangers.end() ? known->second : Danger{*ground, mStep};
            // The mark of a leap stays where it was laid.
            if (!isLeaping(*other)) danger.ground = *ground;
            dangers[other->entityId] = danger;
        }
        mDangers = std::move(dangers);
    }

    static bool isLeaping(const Entity& foe) {
        const SkilldataRow* skill = foe.skillData.skill;
        return skill && skill->specialSkillType &&
               skill->specialSkillType->kind != SpecialSkill::KindIs::choose;
    }

    static engine::Rect around(engine::Point middle, float reach, float depth = Lane) {
        return {middle.x - reach, middle.y - depth, 2 * reach, 2 * depth};
    }

    /// Nothing for a blow that a hit of his would end, nor for a shot that he can cut down.
    static std::optional<engine::Rect> groundStruckBy(const Entity& other) {
        if (other.isDead()) return std::nullopt;
        if (other.barrierData) return groundStruckByThing(other);
        if (other.team != ENTITYTEAM::MONSTER) return std::nullopt;
        if (other.entityType == ENTITYTYPE::FLYPROPTIPS) return around(other.position(), 110);
        if (const FlypropRow* shot = other.skillData.flyprop) {
            if (shot->isCanBeHit || !shot->tipsType.empty()) return std::nullopt;
            return around(other.position(), 200);
        }
        if (isLeaping(other)) return around(hero().position(), 220);
        const SkilldataRow* skill = other.skillData.skill;
        if (!skill || !isFirm(other) || other.getCurrentFrameIndex() > LastDangerousFrame) {
            return std::nullopt;
        }
        const engine::Rect& range = skill->activeRange;
        return around({other.x() - range.x * other.facingSign(), other.y()}, range.width / 2 + 60);
    }

    /// Stakes that rise, or a keg whose fuse burns.
    static std::optional<engine::Rect> groundStruckByThing(const Entity& thing) {
        if (!thing.barrierData->isDieAfterAttack) return std::nullopt;
        if (thing.barrierData->attackType == BarrierRow::AttackTypeIs::afterFadeIn) {
            return around(thing.position(), 110);
        }
        if (thing.getAction() != "trigger" && thing.getAction() != "attack") return std::nullopt;
        return around(thing.position(), 240, 110);
    }

    /// Those that he has had the time to take in.
    std::ptrdiff_t dangersAt(engine::Point place) const {
        return std::ranges::count_if(mDangers, [&](const auto& entry) {
            const Danger& danger = entry.second;
            return mStep >= danger.seenAtStep + StepsToReact && danger.ground.contains(place);
        });
    }

    /// Goes to the safe place that is soonest reached, and dashes out of a blow that would hold
    /// him.
    void dodge() {
        std::vector<engine::Point> ways;
        for (float y = Nearest; y <= Furthest; y += 20) {
            for (float x = -240; x <= 240; x += 60) ways.push_back({x, y - hero().y()});
        }
        const engine::Point way = std::ranges::min(ways, {}, [this](engine::Point one) {
            // He runs across twice as fast as into the depth.
            return std::pair(dangersAt(hero().position() + one), std::hypot(one.x / 2, one.y));
        });
        steer({way.x, std::abs(way.y) > 4 ? way.y : 0});
        if (hero().state == ROLESTATE_SKILL) dash();
    }

    int mStep = 0;
    int mTappedAtStep = 0;
    int mStepsHeld = 0;
    int mGoesRoundUntilStep = 0;
    engine::Point mLastPlace;
    std::map<std::string, Danger> mDangers;
};

using DashingLongTest = SkilfulPlayLongTest;

}  // namespace

INSTANTIATE_TEST_SUITE_P(Profession, DashingLongTest,
                         testing::Combine(testing::Values(0), testing::Values(1, 2)));
INSTANTIATE_TEST_SUITE_P(ChapterAndProfession, SkilfulPlayLongTest,
                         testing::Combine(testing::Range(1, 10), testing::Values(1, 2)));

TEST_P(SkilfulPlayLongTest, CostsLessLifeAndNoMoreTimeThanHoldingOneButton) {
    const auto [chapter, profession] = GetParam();
    const int dungeon = bossOf(chapter);
    const Run blunt = playSeveralTimes(dungeon, Style::OneButton);
    const Run skilful = playSeveralTimes(dungeon, Style::DodgesAndCombines);
    tellOfChapter(chapter, profession,
                  "its boss costs " + rounded(100 * blunt.lifeLost) + " % on one button, " +
                      rounded(100 * skilful.lifeLost) + " % dodging and combining");
    EXPECT_LT(skilful.lifeLost, 0.8 * blunt.lifeLost);
    EXPECT_LE(skilful.seconds, blunt.seconds);
}

TEST_P(DashingLongTest, OnAndOnCostsMoreLifeThanDodgingAndCombining) {
    double dashing = 0;
    double skilful = 0;
    for (int chapter = 1; chapter < 10; ++chapter) {
        const int dungeon = bossOf(chapter);
        dashing += playSeveralTimes(dungeon, Style::DashesOnAndOn).lifeLost;
        skilful += playSeveralTimes(dungeon, Style::DodgesAndCombines).lifeLost;
    }
    EXPECT_LT(skilful, 0.85 * dashing);
}

TEST_P(DashingLongTest, CombiningPaysForTheSecondUltimateInManyADungeon) {
    const std::string ultimate = std::to_string(std::get<1>(GetParam())) + "006011";
    const double price = the<Tables>().TB_skilldata.find(ultimate)->skillConsume->amount;
    int paid = 0;
    int dungeons = 0;
    for (int chapter = 4; chapter < 10; ++chapter) {
        for (const int dungeon : chapterOf(chapter).charpterLevelID) {
            const Run run = playSeveralTimes(dungeon, Style::DodgesAndCombines, 1);
            paid += run.longestChain >= price ? 1 : 0;
            ++dungeons;
        }
    }
    EXPECT_GE(paid, dungeons / 5) << "of " << dungeons;
}

}  // namespace game
