#include "practice/bag/Belongings.h"
#include "practice/role/Purse.h"
#include "tests/practice/Client.h"
#include "tests/support/Packaged.h"
#include "tests/support/TempFolder.h"

namespace practice {

// older.world is what an older version has written: a hero of level 55 who has been down the
// labyrinth, has made himself a knife for level 60, and for whom world events opened at 30. Whoever
// changes what is stored sees here what it does to players; a world of today goes beside it then.

class OldWorldTest : public testing::Test {
protected:
    OldWorldTest() {
        std::filesystem::copy(PROJECT_FOLDER "/tests/practice/server/older.world",
                              folder / "world");
        before = World(folder / "world").players();
    }

    const TempFolder folder;
    Value before;
};

TEST_F(OldWorldTest, NobodyLosesAnythingToAnUpdate) {
    constexpr int Knife = 15090007;
    constexpr int LetterOfTheLabyrinth = 6;
    // The labyrinth's week has ended since.
    Server server({.worldFile = folder / "world",
                   .tables = packagedTables(),
                   .now = game::MkTime(2023, 11, 20, 12, 0, 0)});
    Client client(server);
    Role& hero = *server.playing(client.enterAsHero(55));
    for (const char* owned : {"worn", "skills", "copies", "souls", "books", "halo", "mount"}) {
        const std::vector<Value::Entry> things = before[hero.id][owned].entries();
        EXPECT_FALSE(things.empty()) << owned;
        // The update may have brought more, such as a new skill.
        for (const auto& [id, thing] : things)
            EXPECT_EQ(hero.kept(owned)[id], thing) << owned << " " << id.text();
    }
    const Value icons = client.hear(protocolno::PLAYER_GET_OPEN_ICON)["p"];
    EXPECT_TRUE(icons.has("shijieboss"));
    EXPECT_FALSE(icons.has("shijieshijian")) << "there is nothing behind it before level 60";

    EXPECT_EQ(hero.kept("maze")["total_point"].whole(), 0);
    const std::string title = server.tables().TB_mail.find(LetterOfTheLabyrinth)->mailTittle;
    EXPECT_TRUE(std::ranges::any_of(hero.kept("mail").entries(), [&](const Value::Entry& letter) {
        return letter.second["title"].text() == title;
    }));

    while (hero.level() < 60) earn(hero, Value::table({{"exp", 1000000}}));
    EXPECT_TRUE(client.hear(protocolno::PUSH_HIGHFIGHTING_EQUIP)["p"].has(Knife));
    EXPECT_EQ(Belongings(hero).count(Knife), 1);
}

TEST_F(OldWorldTest, TheLabyrinthsWeekGoesOnToItsEnd) {
    const game::Time end = game::MkTime(2023, 11, 18, 17, 0, 0);
    Server server({.worldFile = folder / "world", .tables = packagedTables(), .now = end - 100});
    Client client(server);
    Role& hero = *server.playing(client.enterAsHero(55));
    const auto points = [&] { return hero.kept("maze")["total_point"].whole(); };
    server.step(1);
    EXPECT_GT(points(), 0);
    server.setTime(end + 1);
    server.step(1);
    EXPECT_EQ(points(), 0);
}

}  // namespace practice
