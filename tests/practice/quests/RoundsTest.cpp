#include "practice/quests/Rounds.h"
#include "src/rules/quests/QuestRules.h"
#include "tests/practice/Client.h"
#include "tests/support/Packaged.h"

namespace practice {
namespace {

class RoundsTest : public testing::Test {
protected:
    Role& enter(int level) { return *server.playing(mei.enterAsHero(level)); }

    Server server{{.tables = packagedTables()}};
    Client mei{server};
};

TEST_F(RoundsTest, AGuildsQuestsHaveStarsFromTheFirstLevelOn) {
    Role& role = enter(27);
    role.keep("guild", Value::table({{"id", 1}}));
    const Rounds rounds = roundsOf(role, game::TASK_TYEP_GUILD);
    ASSERT_FALSE(rounds.choices.empty());
    std::int64_t most = 0;
    for (int draw = 0; draw < 50; ++draw) {
        most = std::max(most, drawRound(role, rounds, 0).second["star"].whole());
    }
    EXPECT_GT(most, 1);
}

}  // namespace
}  // namespace practice
