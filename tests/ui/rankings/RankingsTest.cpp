/*
 * Drives the ranking screen by script through three cases: opened from the arena, a list that
 * comes late and a list that is refused.
 */
#include "tests/ui/Challenger.h"

namespace game {
namespace {

class RankingsTest : public Challenger {};

TEST_F(RankingsTest, RankingsOpenOnTheTabAskedForAndPagesKeepTheRows) {
    logInAsHero(40);
    play("tap jingjichang\nwait for UIPVP");
    play("tap btnRank\nwait for lbName");
    EXPECT_FALSE(part("btnAthletics").isBright());
    EXPECT_EQ(textOf("lbMyRank"), "201");
    const std::string first = textOf("lbName");
    Texts places = textsNamed("lbRankNo");
    places.resize(3);
    EXPECT_EQ(places, (Texts{"4", "5", "6"})) << "the first three have pictures";
    play("expect text 1 / 34\ntap btnRight\nexpect text 2 / 34");
    // The first name found is the same after the page turn, so a new page does not replace the
    // rows of the one before.
    EXPECT_EQ(textOf("lbName"), first);
    play(R"(
        tap btnFight
        expect text 1 / 34
        tap imgRole 1
        expect sent PLAYER_GET_OTHER_INFOR
    )");
}

TEST_F(RankingsTest, AListThatComesLateFillsItsTabAndTakesNobodyToAnother) {
    logInAsHero(40);
    // The words for an empty ranking may show neither before the slow answer nor after it.
    play(R"(
        server slow
        open UIRanking
        tap btnFight
        expect no text 未上榜
        wait for lbName
        wait 3
        expect no text 未上榜
    )");
    EXPECT_FALSE(part("btnFight").isBright());
}

TEST_F(RankingsTest, ARankingThatWasRefusedIsEmpty) {
    logInAsHero(40);
    // Both refusals are set before the screen opens. An empty ranking still counts as one page, 1
    // / 1.
    play(R"(
        server answers CHECK_LV_RANK_INFO 2
        server answers CHECK_FIGHT_RANK_INFO 2
        tap paihangbang
        wait for text 未上榜
        expect text 1 / 1
        expect no lbName
        tap btnFight
        expect text 未上榜
        expect no lbName
    )");
}

}  // namespace
}  // namespace game
