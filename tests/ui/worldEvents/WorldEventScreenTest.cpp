/*
 * Checks the world event list, its detail panel and its running rumours against the rows in the
 * tables. Cells carry the event's id as their name, which is how a test gets from what is on the
 * screen to the expected row. The long test leaves an event once, wins it on the second try and
 * looks where its cell has gone.
 */
#include "engine/widget/ListView.h"
#include "src/state/challenges/WorldEventMgr.h"
#include "tests/ui/Challenger.h"

namespace game {
namespace {

class WorldEventScreenTest : public Challenger {};
class WorldEventScreenLongTest : public Challenger {};

TEST_F(WorldEventScreenLongTest, AWorldEventIsWonAndThenStandsLastWithItsStamp) {
    logInAsHero(60);
    play(R"(
        tap meiritiaozhan
        tap img_item_4
        wait for worldRightCellPanel
        expect no we_state
        tap worldRightCellPanel 2
    )");
    // Kept as text because the cell changes its place after the victory, so its position would no
    // longer find it.
    const std::string chosen = textOf("title");
    play("tap worldE_start_btn\n tap btnBack\n tap BtnConfirm");
    awaitTown();
    play("open UIWorldEvent\n tap text " + chosen + "\n tap text 再战");
    winAndReturn();
    play("open UIWorldEvent\n wait for worldRightCellPanel");
    const auto& cells = static_cast<engine::ListView&>(part("mEventListView")).items();
    std::vector<int> degrees;
    for (const auto& cell : cells) {
        degrees.push_back(the<Tables>().TB_worldEvent.find(std::stoi(cell->name()))->degree);
    }
    // Skips the won event in the last cell and reads the others from back to front. Degrees 3, 2,
    // 2, 1, 3 pass: without the last they read 1, 2, 2, 3 backwards, so the harder events stand
    // first.
    EXPECT_TRUE(std::is_sorted(degrees.rbegin() + 1, degrees.rend()));
    EXPECT_EQ(partOf(cells.back().get(), "worldRightCell_title")->shownText(), chosen);
    EXPECT_TRUE(partOf(cells.back().get(), "we_state")->isVisible());
}

TEST_F(WorldEventScreenTest, TheEventThatWasTappedTellsWhatItPaysAndLeaves) {
    logInAsHero(60);
    play("open UIWorldEvent\n tap worldRightCellPanel 2");
    const auto& cells = static_cast<engine::ListView&>(part("mEventListView")).items();
    const WorldEventRow& event = *the<Tables>().TB_worldEvent.find(std::stoi(cells[1]->name()));
    EXPECT_EQ(textOf("title"), event.name);
    EXPECT_EQ(textOf("ExpNumber"), std::to_string(event.exp));
    EXPECT_EQ(part("rewardPanel").children().size(), event.dropItem.size());
}

TEST_F(WorldEventScreenTest, TheLastThreeRumoursRunEvenWhenTheListIsRefused) {
    logInAsHero(60);
    const auto tell = [this](const char* name) {
        push(protocolno::WORLD_EVENTS_BROADCAST,
             Value::table({{"name", name}, {"id", 16030001}, {"item_id", 14020402}}));
    };
    // Four rumours come before the screen opens and a fifth while it is open. The manager must
    // hold three of the five, and 丙 is the oldest of the last three.
    for (const char* name : {"甲", "乙", "丙", "丁"}) tell(name);
    play("server answers WORLD_EVENTS_QUERY_LIST 2\n open UIWorldEvent\n wait 0.2");
    tell("戊");
    EXPECT_EQ(the<WorldEventMgr>().getBroadCastData().size(), 3u);
    const engine::Node& marquee = *part("mLDListView").children().front();
    ASSERT_EQ(marquee.children().size(), 4u);
    EXPECT_EQ(static_cast<engine::Widget&>(*marquee.children()[1]).shownText(),
              "传闻 丙 在 " + the<Tables>().TB_worldEvent.find(16030001)->name + " 里获得 " +
                  the<Tables>().TB_propsItem.find(14020402)->name);
    // A row 1000 wide gets 10 seconds here, after which it must stand to the right of zero.
    passSeconds(marquee.contentSize().width / 100);
    EXPECT_GT(marquee.x(), 0);
    // With the list refused there is no event to challenge, so the start button must send nothing,
    // yet the way back still works.
    play("tap worldE_start_btn\n expect unsent WORLD_EVENTS_CHALLENGE\n tap worldE_back_btn");
}

}  // namespace
}  // namespace game
