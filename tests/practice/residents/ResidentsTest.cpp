/*
 * Checks the residents, the server's own made-up characters, through their names, records and
 * places in the rankings. Their records must come out alike on two servers without adding to the
 * world's players.
 */
#include <set>

#include "practice/residents/Residents.h"
#include "tests/practice/Adventurer.h"
#include "tests/support/Packaged.h"

namespace practice {

TEST(PracticeResidentsTest, AreTheSameOnEveryServerAndNeverSaved) {
    Server one({.tables = packagedTables()});
    Server other({.tables = packagedTables()});
    std::set<std::string> names;
    for (const std::int64_t id : Residents::all()) names.insert(one.shared<Residents>().nameOf(id));
    EXPECT_EQ(names.size(), Residents::all().size());
    const std::int64_t last = Residents::all().back();
    // Here the first resident's record is asked for before the last one's, on the other server it
    // is not, so the comparison also shows that the order of asking changes nothing.
    recordOf(one, Residents::all().front());
    EXPECT_EQ(recordOf(one, last), recordOf(other, last));
    EXPECT_EQ(one.world().players().size(), 0u);

    Client namesake(one);
    namesake.logIn("somebody");
    const Value wish = Value::table({{"name", *names.begin()}, {"profession", 1}});
    EXPECT_EQ(namesake.ask(protocolno::ACCOUNT_ROLES_CREATE, wish)["r"].whole(),
              msgno::ACCOUNT_ROLS_CREATE_NAME_USED);
}

TEST(PracticeResidentsTest, AreDrawnOnceEach) {
    Server server({.tables = packagedTables()});
    const auto drawn = server.shared<Residents>().draw(Residents::Count, 20);
    // A set drops repeats, so equal sizes mean that nobody was drawn twice.
    EXPECT_EQ(std::set(drawn.begin(), drawn.end()).size(), drawn.size());
    EXPECT_GT(drawn.size(), 3u);
}

TEST(PracticeResidentsTest, FillTheRankingsAndCanBeLookedAt) {
    Server server({.tables = packagedTables()});
    Adventurer mei(server, 40);
    const Value all = Value::table({{"upper", 1}, {"lower", 200}});
    for (const auto& [message, score] : {std::pair(protocolno::CHECK_LV_RANK_INFO, "player_lv"),
                                         std::pair(protocolno::CHECK_FIGHT_RANK_INFO, "fight")}) {
        const Value ranking = mei.ask(message, all)["p"];
        const Value& list = ranking["list"];
        ASSERT_EQ(list.length(), 200u);
        // Places count from 1, so this compares 1 with 2 and so on up to 199 with 200.
        for (int place = 2; place <= 200; ++place) {
            EXPECT_GE(list[place - 1][score].whole(), list[place][score].whole());
        }
        EXPECT_GT(list[1][score].whole(), 3 * list[200][score].whole());
        // `myrank` serves as an index into the list, so she must be among the 200 herself.
        EXPECT_EQ(list[ranking["myrank"].whole()]["player_id"].whole(), mei.id);
    }
    const Value sheet =
        mei.ask(protocolno::PLAYER_GET_OTHER_INFOR, Value::list({Residents::all().front()}))["p"];
    EXPECT_EQ(sheet["equip_data"].length(), 8u);
}

}  // namespace practice
