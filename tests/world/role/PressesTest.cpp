#include "tests/world/role/TrainingGround.h"

namespace game {
namespace {

/// Somebody presses each button at every moment of a fight.
class PressesTest : public TrainingGround, public testing::WithParamInterface<int> {
protected:
    struct Press {
        double waited = 0;
        /// None when it was forgotten.
        std::string skill{};
    };

    static constexpr double Step = engine::Director::StepSeconds;
    static constexpr std::string_view Buttons = "ABC";

    PressesTest() : TrainingGround(GetParam()) {}

    Press await(char button) {
        Press made;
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

INSTANTIATE_TEST_SUITE_P(Heroes, PressesTest,
                         testing::Values(ROLE_PROFESSION_KNIFE, ROLE_PROFESSION_SWORD));

}  // namespace
}  // namespace game
