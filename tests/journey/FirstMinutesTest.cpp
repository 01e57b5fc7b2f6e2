/*
 * Plays the script of the first minutes against the packaged tables, with first fights, cut-scenes
 * and guide switched on.
 */
#include <gtest/gtest.h>

#include "engine/file/Files.h"
#include "tests/journey/Hands.h"
#include "tests/support/Packaged.h"

namespace journey {

TEST(FirstMinutesTest, WhereThereIsNoDesktopTheGameFindsItsWayToTheFirstTown) {
    practice::Settings settings{.tables = packagedTables(), .firstFights = true};
    settings.backOffice.notice = "今日子时维护";
    PracticeGame game(settings);
    Hands(game).follow("with cut-scenes\n with guide\n" +
                       engine::readWhole(PROJECT_FOLDER "/practice/first-minutes.play"));
    // The message is evaluated only on failure, when there is a first error to show.
    EXPECT_TRUE(game.errors().empty()) << game.errors().front();
}

}  // namespace journey
