/*
 * Plays the daily challenge hub and the screens behind it against the practice server. Scripts act
 * on the client, and between their steps the tests push messages, silence the server or set a
 * courier that decides when messages arrive. Together they cover locked tiles, a lost answer, and
 * a screen requested while the town is still loading.
 */
#include "src/state/guide/OpenIconMgr.h"
#include "tests/ui/Challenger.h"

namespace game {
namespace {

class ChallengesTest : public Challenger {};

TEST_F(ChallengesTest, TheHubOpensOnlyWhatIsUnlocked) {
    logIn("小梅");
    the<OpenIconMgr>().insertToOpenList("dixiamigong");
    play(R"(
        server pushes CHANGE_SCENE_EXTRA_DATA {"cream_left_times": 4, "team_left_times": 2}
        wait 0.1
        open UIDailyChallenge
    )");
    // The second tile takes its count from team_left_times, so 2 is right here and
    // cream_left_times with its 4 must not show up.
    EXPECT_EQ(partOf(&part("img_item_2"), "lb_leftCount")->shownText(), "2");
    play(R"(
        expect no img_leftBg
        expect text 60级开启
        expect text {TB_plotQuest 16000039 name}
        tap 205 320
        expect unsent PUSH_CREAM_INSTANCE_INFO
        tap img_item_3
        wait for UILabyrinth
        tap btn_back
        tap btn_exit
        wait until gone UIDailyChallenge
    )");
}

TEST_F(ChallengesTest, ATileWhoseAnswerWasLostWorksAgainAfterTheNextHeartbeat) {
    logInAsHero(60);
    // The second tap sends nothing although the server is good again, because the first request
    // still counts as pending. Only after the further 12 seconds may a tap open the screen.
    play(R"(
        open UIDailyChallenge
        wait 1
        server silent
        tap img_item_1
        expect sent PUSH_CREAM_INSTANCE_INFO
        server good
        tap img_item_1
        expect unsent PUSH_CREAM_INSTANCE_INFO
        wait 12
        tap img_item_1
        wait for UIEliteCopy
    )");
}

TEST_F(ChallengesTest, AScreenThatTheServerAsksForWhileTheTownLoadsOpensThere) {
    constexpr double AfterLoading = 2.5;
    logInAsHero(60);
    for (const auto& [push, request, screen] :
         {std::tuple(protocolno::COMMON_SCENE_IN_TOWN_OPEN_ARENA_UI,
                     protocolno::ARENA_RANDOM_PEOPLE, "UIPVP"),
          std::tuple(protocolno::OPEN_CREAM_INSTANCE, protocolno::PUSH_CREAM_INSTANCE_INFO,
                     "UIEliteCopy")}) {
        for (const double delay : {0.0, AfterLoading}) {
            SCOPED_TRACE(screen + std::to_string(delay));
            // Just the answer to the screen's own request is held back; the rest is delivered at
            // once.
            server->setCourier([=](const Value& message) {
                const bool isAnswer = message["m"].whole() == request;
                return std::vector<practice::Server::Delivery>{{message, isAnswer ? delay : 0}};
            });
            enterBamboo();
            the<GnetMgr>().send(protocolno::COMMON_SCENE_CHANGE);
            // The push has to fall into the loading phase, otherwise the case is not exercised.
            ASSERT_TRUE(passUntil([] { return the<UIMgr>().isExistLoading(); }));
            this->push(push, {});
            awaitTown();
            EXPECT_TRUE(passUntil([screen = screen] { return isOpen(screen); }));
            EXPECT_EQ(the<UIMgr>().getUICount(), 1);
            the<UIMgr>().closeAll();
        }
    }
}

}  // namespace
}  // namespace game
