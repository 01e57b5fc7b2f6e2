/*
 * Checks that the client doesn't lean on habits of the server that nothing promises. One part wins
 * a dungeon of several maps under each of four manners of the practice server; the other compares
 * the words on a screen after timely news with those after late news.
 */
#include <set>

#include "engine/play/Seen.h"
#include "tests/support/LateNews.h"
#include "tests/ui/Challenger.h"

namespace game {
namespace {

/// Whole fights with a server that speaks differently where nothing says how it must.
class MannersLongTest : public Challenger, public testing::WithParamInterface<std::string> {
protected:
    void connect() override {
        Challenger::connect();
        // Follows the base's connect, which provides the server. A name that Manner::all() doesn't
        // know makes at() throw.
        server->setManner(practice::Manner::all().at(GetParam()));
    }
};

INSTANTIATE_TEST_SUITE_P(Of, MannersLongTest, testing::Values("usual", "hasty", "orderly", "slow"),
                         [](const auto& info) { return info.param; });

TEST_P(MannersLongTest, ADungeonOfSeveralMapsIsWon) {
    const auto levels = the<Tables>().TB_gamelevel.byId();
    // More than one map, so the way through the doors is tried too.
    const auto withDoors = std::ranges::find_if(
        levels, [](const GamelevelRow* level) { return level->levelID.size() > 1; });
    ASSERT_NE(withDoors, levels.end());
    logInAsHero(60);
    enterBy(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE,
            Value::table({{"id", (*withDoors)->fubenID}}));
    play("tap btnAutoFight");
    winAndReturn();
}

using LateNewsLongTest = ScreenTest;

TEST_F(LateNewsLongTest, AScreenThatWasOpenBeforeItShowsIt) {
    const auto wordsOf = [this](const std::string& screen) {
        play("open " + screen + "\nwait 5");
        // A multiset ignores the order of the nodes but notices a word that is missing or shown
        // twice.
        std::multiset<std::string> words;
        for (const engine::Node* node : engine::allShown(*the<UIMgr>().getTopUI()))
            words.insert(engine::textOf(*node));
        the<UIMgr>().closeAll();
        return words;
    };
    for (const char* screen : {"UITask", "UISkill", "UISmithy2", "UIRole", "UIHeroBook", "UIMount",
                               "UIHalo", "UIFriend", "UIMail"}) {
        // In the first round there is no server yet. Later this removes the delay of the round
        // before, so that the usual words come from timely news.
        if (server) server->setCourier({});
        logInAsHero(60);
        const auto usual = wordsOf(screen);
        // Three seconds late, while wordsOf looks after five: the screen is opened first and must
        // then catch up.
        server->setCourier(lateNews(3));
        logInAsHero(60);
        EXPECT_EQ(wordsOf(screen), usual) << screen;
    }
}

}  // namespace
}  // namespace game
