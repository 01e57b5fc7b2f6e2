/*
 * Reads the .cpp files of client and server as text, picks out message names by the code right
 * before them, and subtracts the resulting sets from each other. What remains is a message that
 * one side uses and the other does not know. Such a scan finds a name only where it is spelled out
 * in a call, so the patterns have to follow the way in which those calls are written. The other
 * tests run the server's handlers and look at their answers.
 */
#include <filesystem>
#include <regex>
#include <set>

#include "engine/file/Files.h"
#include "src/rules/quests/QuestRules.h"
#include "tests/practice/Client.h"
#include "tests/support/HeardLog.h"
#include "tests/support/Packaged.h"

// Holds the client's sources and the server's against each other, so that neither learns a message
// of which the other knows nothing.

namespace practice {

namespace {

using MessageNames = std::set<std::string>;

// A message with a higher number would be missed by the scans and by the test of empty requests.
constexpr int HighestMessage = 9999;

/// The messages that the sources below `folder` name right behind a match of `lead`, as often as
/// they do.
std::vector<std::string> mentionsIn(const std::string& folder, const std::string& lead) {
    MessageNames all;
    std::vector<std::string> found;
    for (int number = 0; number <= HighestMessage; ++number) all.insert(protocolno::nameOf(number));
    // The end anchor ties the lead to the name: in "features.on(protocolno::BAG_SELL_ITEM" the
    // text before the name must end in "features.on(", with or without the namespace. An empty
    // lead fits any mention.
    const std::regex before("(" + lead + R"()\s*(protocolno::)?$)");
    constexpr const char* Capitals = "ABCDEFGHIJKLMNOPQRSTUVWXYZ_";
    constexpr const char* CapitalsAndDigits = "ABCDEFGHIJKLMNOPQRSTUVWXYZ_0123456789";
    constexpr std::size_t LongestLead = 200;
    for (const auto& file :
         std::filesystem::recursive_directory_iterator(PROJECT_FOLDER "/" + folder)) {
        if (file.path().extension() != ".cpp") continue;
        const std::string text = engine::readWhole(file.path());
        // Goes from one run of capitals to the next. If a file ends within a run, end is npos, the
        // name reaches to the end of the text and the next search finds nothing.
        for (std::size_t at = text.find_first_of(Capitals), end; at != text.npos;
             at = text.find_first_of(Capitals, end)) {
            end = text.find_first_not_of(CapitalsAndDigits, at);
            const std::string name = text.substr(at, end - at);
            if (!all.contains(name)) continue;
            // Looks back at most 200 characters, which spares the regex the whole file; a longer
            // lead would not be found. The minimum keeps the start from going below 0: at 50 it is
            // 0, at 1000 it is 800.
            const std::size_t from = at - std::min(at, LongestLead);
            if (std::regex_search(text.substr(from, at - from), before)) found.push_back(name);
        }
    }
    return found;
}

// The same names without repetition, for tests that ask whether a message is used and not how
// often.
MessageNames messagesIn(const std::string& folder, const std::string& lead = "") {
    const std::vector<std::string> mentions = mentionsIn(folder, lead);
    return {mentions.begin(), mentions.end()};
}

// Works on its own copy of the names, so the caller's set stays whole.
MessageNames without(MessageNames names, const MessageNames& others) {
    for (const std::string& other : others) names.erase(other);
    return names;
}

MessageNames messagesAskedFor() {
    return messagesIn("src", R"(\b(send\w*|ask|fetch|request)\()");
}

MessageNames messagesTakenCareOf() {
    return messagesIn("practice", R"(features\.(on|inGame)\()");
}

// Fits reg( as well as the calls that begin with listen, with or without template arguments.
constexpr const char* Listening = R"(\b(reg|listen\w*(<.*>)?)\()";

}  // namespace

TEST(EveryMessageTest, TheServerSpeaksWhatTheClientSpeaks) {
    // Every request found in the client must have a handler. The reverse is not asked for here.
    EXPECT_EQ(without(messagesAskedFor(), messagesTakenCareOf()), MessageNames{});
    // Only marks the chat's system tab, where the client offers no way to write.
    EXPECT_EQ(without(messagesIn("src"), messagesIn("practice")), MessageNames{"CHAT_SYSTEM"});
}

TEST(EveryMessageTest, TwoFeaturesCannotAnswerTheSame) {
    // A new Features already has its own handlers, so both messages are taken, and neither way of
    // adding one may replace them.
    Features features;
    for (const int taken : {protocolno::AUTH_LOGIN, protocolno::BAG_SELL_ITEM}) {
        EXPECT_THROW(features.on(taken, [](Session&, const Request&) {}), engine::Error);
        EXPECT_THROW(features.inGame(taken, [](Role&, const Request&) {}), engine::Error);
    }
}

TEST(EveryMessageTest, WhatTheClientListensForIsSent) {
    const MessageNames heard = messagesIn("src", Listening);
    // If the pattern no longer fitted the sources, the sets would be empty and the comparison
    // below would hold for nothing.
    ASSERT_GT(heard.size(), 60);
    // The name may also be a later argument, as in push(x, NAME), as long as no semicolon or brace
    // lies between. A message stored in screenAfter counts as sent too.
    const MessageNames pushed =
        messagesIn("practice", R"(\b(push|tell\w*)\(([^;{]*,)?|screenAfter =)");
    // An answer reaches the listener too, but only if the client asks for it.
    const MessageNames asked = messagesAskedFor();
    EXPECT_EQ(without(without(heard, pushed), asked), MessageNames{});
}

TEST(EveryMessageTest, NobodyTakesAMessageFromAnotherListener) {
    // Also counts names listed in the braces of a loop, as in "for (const int message : {A, B})",
    // where the call itself names just the variable.
    const std::string inALoop = R"(|\bfor \([\w ]+ :\s*\{([\w:]+,\s*)*)";
    MessageNames heard, taken;
    for (const std::string& name : mentionsIn("src", Listening + inALoop)) {
        // A second mention fails to go in, and that is the clash looked for. This needs the list
        // with its repetitions, not the set.
        if (!heard.insert(name).second) taken.insert(name);
    }
    EXPECT_EQ(taken, MessageNames{})
        << "only who registers last hears it; listen to the event that its first listener pushes";
}

TEST(EveryMessageTest, WhatALostAnswerDoesIsTriedForEachRequest) {
    const std::string tried = engine::readWhole(PROJECT_FOLDER "/tests/screens/answers.requests");
    // The second group is the message, whichever of the three words stands before it.
    const std::regex entry("(request|reported|tested) ([A-Z0-9_]+)");
    MessageNames known;
    for (std::sregex_iterator at(tried.begin(), tried.end(), entry), end; at != end; ++at) {
        known.insert((*at)[2]);
    }
    EXPECT_EQ(without(messagesTakenCareOf(), known), MessageNames{})
        << "tell in answers.requests how players send them";
}

TEST(EveryMessageTest, EvenAnEmptyRequestIsAnswered) {
    // Of these the client expects no answer.
    const MessageNames reports = {"CLIENT_ERROR_PRINT",
                                  "COMMON_SCENE_ACCEPT_NPC_QUEST",
                                  "COMMON_SCENE_COMPLETE",
                                  "COMMON_SCENE_REBIRTH",
                                  "COMMON_SCENE_QUERY_NPC",
                                  "COMMON_SCENE_SUBMIT_NPC_QUEST",
                                  "COMMON_CHANGE_POS",
                                  "COMMON_MONSTER_HURT",
                                  "COMMON_PLAYER_HURT",
                                  "COMMON_BARRIER_HURT",
                                  "COMMON_SCENE_PLAYER_PASSIVE_SKILL",
                                  "CHAT_WORLD",
                                  "CHAT_SOCIATY",
                                  "GUILD_APPLY_GUILD",
                                  "GUILD_BLOOD_READY_BATTLE",
                                  "TEAM_TICK_PEOPLE"};
    const MessageNames requests = without(messagesTakenCareOf(), reports);
    // Guards against a scan that finds too little, as the loop below would then pass without
    // asking much.
    ASSERT_GT(requests.size(), 100);
    const HeardLog log;
    Server server{{.tables = packagedTables()}};
    Client hero{server};
    hero.enterAsHero(60);
    // Backwards, so that those of the login come last.
    for (int number = HighestMessage; number > 0; --number) {
        if (!requests.contains(protocolno::nameOf(number))) continue;
        // Sent without any payload, so each handler has to cope with fields that are absent.
        EXPECT_TRUE(hero.ask(number).has("r")) << protocolno::nameOf(number);
    }
    // A handler that has thrown is answered for too, and so is one that was never added.
    const std::string said = log.text();
    EXPECT_EQ(said.find(" failed: "), std::string::npos) << said;
    const std::size_t unknown = said.find("nobody answers ");
    EXPECT_EQ(unknown, std::string::npos) << said.substr(std::min(unknown, said.size()));
}

TEST(EveryMessageTest, AQuestIsTakenAndHandedInWithinATalk) {
    constexpr int FirstQuest = 16000001;
    constexpr int DailyQuest = 16020007;
    Server server{{.tables = packagedTables()}};
    Client mei{server};
    const std::int64_t id = mei.enterAs("小梅");
    // The greeting has told them once.
    mei.hear(protocolno::QUEST_QUERY_LIST);
    // Neither message has an answer of its own; the list of quests pushed afterwards shows what it
    // did.
    const auto questsAfter = [&](int message, int quest) {
        mei.say(message, Value::table({{"quest_id", quest}}));
        return mei.hear(protocolno::QUEST_QUERY_LIST)["p"];
    };
    const Value taken = questsAfter(protocolno::COMMON_SCENE_ACCEPT_NPC_QUEST, FirstQuest);
    EXPECT_EQ(taken[FirstQuest]["state"].whole(), game::QUEST_STATUS_INCOMPLETE);
    // The state is set by hand in place of doing the quest. The daily one is not accepted anywhere
    // in this test.
    for (const int done : {DailyQuest, FirstQuest}) {
        server.world().player(id).at("quests").at(done).set("state", game::QUEST_STATUS_COMPLETE);
        const Value left = questsAfter(protocolno::COMMON_SCENE_SUBMIT_NPC_QUEST, done);
        // If no list came at all, the check below would hold as well, so this one has to come
        // first.
        EXPECT_TRUE(left.isTable()) << done;
        EXPECT_FALSE(left.has(done)) << done;
    }
}

}  // namespace practice
