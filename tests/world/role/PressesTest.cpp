#include <cstdio>
#include <limits>

#include "src/tables/Ultimates.h"
#include "tests/world/role/TrainingGround.h"

namespace game {
namespace {

/// Somebody presses each button at every moment of a fight.
class PressesTest : public TrainingGround, public testing::WithParamInterface<int> {
protected:
    enum Skills { Ready, TooDear, AtRest };

    struct Press {
        double moment = 0;
        double waited = 0;
        /// None when it was forgotten.
        std::string skill{};

        double takenAt() const { return skill.empty() ? Never : moment + waited; }
    };

    static constexpr double Never = std::numeric_limits<double>::infinity();
    static constexpr double Step = engine::Director::StepSeconds;
    static constexpr std::string_view Buttons = "ABC";

    PressesTest() : TrainingGround(GetParam()) {}

    /// Each in a fight of its own, and a little later in the blow than the one before.
    std::vector<Press> pressAllAlong(const SkilldataRow& blow, char button, Skills skills) {
        std::vector<Press> presses;
        for (double moment = 0;; moment += 5 * Step) {
            begin(130);
            press(blow.skillKey);
            EXPECT_EQ(hero->skillId, blow.skillId);
            limit(skills);
            pass(moment);
            if (hero->state != ROLESTATE_SKILL) return presses;
            presses.push_back(await(button, moment));
        }
    }

    void limit(Skills skills) {
        hero->skillCDInstance.refreshSkill();
        steps(1);
        if (skills == Ready) return;
        hud->combo = 0;
        if (skills == TooDear) return hero->energyEventInstance->setEnergyValue(-Plenty);
        for (const std::string& id : the<CacheSkillQuickSet>().getNormalSkill()) {
            if (!hero->skillOptionInstance.isNormal(id)) hero->skillCDInstance.setCD(id, true, 20);
        }
    }

    Press await(char button, double moment = 0) {
        Press made{moment};
        press(button);
        while (hud->pressed && made.waited < 2) {
            steps(1);
            made.waited += Step;
        }
        if (!hud->pressed) made.skill = hero->skillId;
        return made;
    }

    void beHit(BoxAttackType type) {
        begin(130);
        bandit->skillData = {.skill = the<Tables>().TB_skilldata.find("20000002_1")};
        EXPECT_TRUE(hero->stateEventInstance.turnToBeHit(*bandit, type, 0));
        bandit->skillData = {};
    }

    const std::string& ownSkillOf(char button) const {
        return hero->armatureData()->defaultSkill.at(Buttons.find(button));
    }
};

TEST_P(PressesTest, InABlowBringSomethingInTimeAndTheDashAtOnceWhereNoSkillIsReady) {
    constexpr const char* Cases[] = {"", ", too dear", ", at rest"};
    for (const Skills skills : {Ready, TooDear, AtRest}) {
        for (const SkilldataRow* blow : blows()) {
            // The later waves are like the first.
            if (blow->skillKey.empty() || blow->skillKey.size() > 4) continue;
            std::string report = blow->skillKey + Cases[skills] + ":";
            for (const char button : Buttons) {
                SCOPED_TRACE(blow->skillKey + Cases[skills] + ", and then " + button);
                const std::vector<Press> presses = pressAllAlong(*blow, button, skills);
                const double end = std::ranges::min(presses, {}, &Press::takenAt).takenAt();
                EXPECT_LT(end, Never);
                // Whoever sees an ultimate thinks of nothing else.
                const double foresight = blow->ishitstop ? 0.2 : 0.75;
                const bool isPlain = hero->skillOptionInstance.isNormal(blow->skillId) &&
                                     blow->skillKey.find('C') == std::string::npos;
                double longest = 0;
                for (const Press& one : presses) {
                    SCOPED_TRACE(one.moment);
                    if (one.skill.empty()) {
                        EXPECT_GT(end - one.moment, foresight) << "it was lost";
                        continue;
                    }
                    if (!UltimateSkill::find(one.skill)) {
                        EXPECT_LE(one.waited, 0.85) << "he means something else by then";
                    }
                    longest = std::max(longest, one.waited);
                    if (button == 'C' && isPlain && skills != Ready) {
                        EXPECT_EQ(one.skill, ownSkillOf('C'));
                        EXPECT_LE(one.waited, Step);
                    }
                }
                char text[40];
                std::snprintf(text, sizeof text, "  %c up to %.2f s", button, longest);
                report += text;
            }
            std::printf("%s\n", report.c_str());
        }
    }
}

TEST_P(PressesTest, JustBeforeHeStandsComeThenAndEarlierOnesAreForgotten) {
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"drawing", [this] { arrive(130, profession().armatureFight); }},
        {"staggering", [this] { beHit(BOX_ATTTYPE_NORMAL); }},
        {"getting up", [this] { beHit(BOX_ATTTYPE_FELL); }},
    };
    for (const auto& [name, start] : cases) {
        start();
        double end = 0;
        for (; hero->state != ROLESTATE_STAND && end < 5; end += Step) steps(1);
        for (const double early : {0.05, 0.15, 0.25, 0.5}) {
            for (const char button : Buttons) {
                SCOPED_TRACE(std::string(name) + ", " + button + " " + std::to_string(early) +
                             " s before the end");
                if (early >= end) continue;
                start();
                pass(end - early);
                const Press made = await(button);
                EXPECT_EQ(made.skill, early < 0.3 ? ownSkillOf(button) : "");
                if (early < 0.3) {
                    EXPECT_LE(made.waited, early + 2 * Step);
                }
            }
        }
    }
}

TEST_P(PressesTest, AreAnUltimateInEverySteadyRhythmAlsoWithAWholeSkillBeforeIt) {
    const std::string ultimate = std::to_string(GetParam()) + "006011";
    const std::string keys = the<Tables>().TB_skilldata.find(ultimate)->skillKey;
    for (double rhythm = 0.15; rhythm <= 0.6; rhythm += 0.05) {
        SCOPED_TRACE(keys + " every " + std::to_string(rhythm) + " s");
        begin(100);
        for (const char key : keys) {
            press(key);
            pass(rhythm);
        }
        EXPECT_TRUE(passUntil([&] { return hero->skillId == ultimate; }, 3));
    }
}

TEST_P(PressesTest, GoWhereTheStickPointsAlsoInTheMiddleOfACombo) {
    for (const char* before : {"", "A", "AA"}) {
        for (const char button : Buttons) {
            for (const float way : {-1.0f, 1.0f}) {
                SCOPED_TRACE(std::string(before) + button + " " + std::to_string(way));
                begin(900);
                limit(TooDear);
                press(std::string_view(before));
                hud->stick = {way, 0};
                press(std::string_view(&button, 1));
                const float from = hero->x();
                pass(0.3);
                EXPECT_EQ(hero->facingSign(), -way);
                if (button == 'C') {
                    EXPECT_GT((hero->x() - from) * way, 100);
                }
                hud->stick = {};
            }
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Heroes, PressesTest,
                         testing::Values(ROLE_PROFESSION_KNIFE, ROLE_PROFESSION_SWORD));

}  // namespace
}  // namespace game
