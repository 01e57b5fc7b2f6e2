#pragma once

#include <cmath>
#include <filesystem>
#include <set>

#include "engine/file/Files.h"
#include "practice/bag/Belongings.h"
#include "src/rules/quests/QuestRules.h"
#include "tests/practice/Client.h"
#include "tests/support/TempFolder.h"

namespace practice {

constexpr int MoyaTown = 18029000;
constexpr int HarbourTown = 18029001;

/// Lets so many seconds go by, one after the other.
inline void pass(Server& server, int seconds) {
    for (int second = 0; second < seconds; ++second) server.step(1);
}

/// The game's tables in a folder of a test's own, to which it can add rows.
class ChangedTables : public TempFolder {
public:
    ChangedTables() { std::filesystem::copy(PACKAGE_FOLDER "/data", *this / "data"); }

    void add(const std::string& table, const std::string& rows) const {
        const std::string file = "data/" + table + ".txt";
        write(file, engine::readWhole(*this / file) + "\n" + rows + "\n");
    }
};

/// A client with a ready-made hero who stands in town, and the words to take him through a fight.
class Adventurer : public Client {
public:
    Adventurer(Server& server, int level)
        : Client(server), mServer(server), id(enterAsHero(level)) {
        arrive();
    }

    /// His record on the server, to look into or to change.
    Value& record() { return mServer.world().player(id); }
    /// A copy, for his record may move whenever the server goes on.
    Value name() { return record()["basic"]["name"]; }
    std::int64_t has(const char* currency) { return record()["basic"][currency].whole(); }
    void hold(const char* currency, std::int64_t amount) {
        record().at("basic").set(currency, amount);
    }
    /// How many of an item lie in his bag.
    int carries(int item) { return Belongings(*mServer.playing(id)).count(item); }
    /// Nothing more fits in, not even onto a stack.
    void fillBag() {
        constexpr int Stone = 14010001;
        Value bag = Value::list({});
        while (bag.length() < Belongings::Grids) bag.append(Value::list({Stone, 99, 0, 0, 0}));
        record().set("bag", bag);
    }
    /// He has taken that quest, and done nothing for it yet.
    void accept(int quest) {
        record().at("quests").set(quest, Value::table({{"state", game::QUEST_STATUS_INCOMPLETE}}));
    }
    bool hasDone(int quest) {
        return whole(record()["quests"][quest]["state"]) == game::QUEST_STATUS_COMPLETE;
    }

    /// The code that a request is answered with.
    int tries(int message, const Value& payload = {}) { return whole(ask(message, payload)["r"]); }
    /// The same where only a refusal is answered: whoever is let in hears of the scene.
    int triesToEnter(int message, const Value& payload) {
        constexpr int Steps = 2;
        return whole(ask(message, payload, Steps)["r"], msgno::SUCCESS);
    }
    int triesLevel(int level) {
        return triesToEnter(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE,
                            Value::table({{"id", level}}));
    }
    int triesMap(const Value& map) {
        return tries(protocolno::COMMON_SCENE_CHANGE, Value::table({{"map_id", map}}));
    }
    /// What the next push of that number carries.
    Value told(int message) { return hear(message)["p"]; }

    /// Loads the map that the server has named, and gives its id.
    int arrive() {
        needs = told(protocolno::COMMON_ENTER_GAME);
        say(protocolno::COMMON_SCENE_COMPLETE);
        sceneRecord = told(protocolno::COMMON_FIRST_IN_SCENE);
        return whole(needs["map_id"]);
    }
    int goBack() {
        ask(protocolno::COMMON_SCENE_CHANGE);
        return arrive();
    }

    /// How many residents have come along. He has loaded their skills, and none stands in another.
    std::size_t company() {
        std::set<std::int64_t> loaded;
        for (const auto& [place, skill] : needs["skill"].entries()) loaded.insert(skill.whole());
        const Value news = told(protocolno::COMMON_SYNC_DATA);
        for (const auto& [place, mate] : news["add_player"].entries()) {
            EXPECT_GT(mate[12].length(), 0u);
            for (const auto& [row, skill] : mate[12].entries())
                EXPECT_TRUE(loaded.contains(skill.whole()));
        }
        for (const auto& [place, one] : news["move_player"].entries()) {
            for (const auto& [other, next] : news["move_player"].entries()) {
                if (place.whole() >= other.whole()) continue;
                EXPECT_GT(std::abs(one[2].number() - next[2].number()), 50);
            }
        }
        EXPECT_EQ(news["move_player"].length(), news["add_player"].length());
        return news["add_player"].length();
    }

    void report(int message, const Value& whom, const Value& amount) {
        say(message, Value::list({Value::list({whom, amount, 1})}));
    }
    void strike(const Value& monster, double amount = 1e9) {
        report(protocolno::COMMON_MONSTER_HURT, monster, amount);
    }
    void suffer(double amount = 1e9) { report(protocolno::COMMON_PLAYER_HURT, id, amount); }
    /// His record as he gets up; nothing when he may not.
    Value getUp() {
        say(protocolno::COMMON_SCENE_REBIRTH);
        return told(protocolno::COMMON_SCENE_REBIRTH_PLAYER);
    }
    /// The monsters of the next wave.
    Value wave() { return told(protocolno::COMMON_FLASH_MONSTER)["monster"]; }
    void slay(const Value& monsters) {
        for (const auto& [place, monster] : monsters.entries()) strike(monster[1]);
    }
    /// Kills wave after wave of the map that he has arrived on, until its doors open.
    void clearMap() {
        const auto* ground =
            mServer.tables().ScenesGridAndDistributeData.find(whole(needs["map_id"]));
        for (std::size_t done = 0; done < ground->monsterDistribuiteData.size(); ++done)
            slay(wave());
        pass(mServer, 2);
    }

private:
    Server& mServer;

public:
    const std::int64_t id;
    /// What he was to load last, and his own record on that map.
    Value needs;
    Value sceneRecord;
};

}  // namespace practice
