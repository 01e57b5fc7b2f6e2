/*
 * Follows the residents who stroll through the towns, as a client is told of them. `Street` turns
 * the arrivals, moves and departures in the scene news into a picture of who stands or walks
 * where, and checks each change while taking it in. The tests let time pass through `watch` and
 * then compare numbers, places or two such pictures. A `Street` belongs to the town that its
 * witness is in, since doors and townspeople are looked up by her current map.
 */
#include <map>
#include <set>

#include "practice/residents/Residents.h"
#include "src/base/GeometryHelpers.h"
#include "tests/practice/Adventurer.h"
#include "tests/support/Packaged.h"

namespace practice {

namespace {

using engine::Point;

/// How far somebody on foot and somebody on horseback keep from whom one talks to, and from doors.
constexpr float Clear = 100;
constexpr float ClearOfHorses = 160;
/// Of four characters, above two who stand side by side.
constexpr float WidestName = 112;

/// The residents whom one client sees in its town, and all that would look wrong about them.
class Street {
public:
    Street(Server& server, Adventurer& witness) : mServer(server), mWitness(witness) {
        while (people.empty()) look();
    }

    struct Person {
        Point from;
        Point to;
        double setsOut = 0;
        double arrives = 0;
        bool isRiding = false;
    };
    std::map<std::int64_t, Person> people;
    std::set<std::int64_t> met;

    void watch(double seconds) {
        // The loop counts on `look` to move the server's clock on, even when there is no news.
        const double end = mServer.seconds() + seconds;
        while (mServer.seconds() < end) look();
    }
    /// Takes in the next news, if there is some.
    void look() {
        const Value news = mWitness.told(protocolno::COMMON_SYNC_DATA);
        // Whoever is in the first news with residents was there before her and may stand anywhere;
        // later ones must come in by a door. `met` is asked, as `people` can become empty again.
        const bool isFirst = met.empty();
        for (const auto& [_, record] : news["add_player"].entries()) {
            if (Residents::has(record[1].whole())) add(record, isFirst);
        }
        // Arrivals are taken in before moves, since the same news may move somebody whom it has
        // just added, and `at` throws for an unknown id.
        for (const auto& [_, move] : news["move_player"].entries()) {
            if (Residents::has(move[1].whole())) this->move(people.at(move[1].whole()), move);
        }
        for (const auto& [_, id] : news["del_player"].entries()) {
            if (Residents::has(id.whole())) remove(id.whole());
        }
    }
    Point positionOf(const Person& person) const {
        // Who sets out at second 10 and arrives at 14 has a share of 0.25 at 11. For somebody who
        // has not moved yet both times are 0, the division gives no number below 1, and his place
        // is `to`.
        const double share =
            (mServer.seconds() - person.setsOut) / (person.arrives - person.setsOut);
        return share < 1 ? person.from + (person.to - person.from) * static_cast<float>(share)
                         : person.to;
    }

private:
    void add(const Value& record, bool isThereAlready) {
        const std::int64_t id = record[1].whole();
        const Point place = pointOf(record, 6);
        EXPECT_NE(id, Residents::Away);
        EXPECT_FALSE(people.contains(id)) << id;
        EXPECT_TRUE(isThereAlready || isAtDoor(place)) << id;
        people[id] = {place, place, 0, 0, record[14]["cur_mount_id"].whole() != 0};
        met.insert(id);
    }
    void move(Person& person, const Value& move) {
        // A new goal may only come once the last is reached, as the next line takes the old goal
        // for the place where he now sets out.
        EXPECT_GE(mServer.seconds(), person.arrives) << "turned round on his way";
        person.from = std::exchange(person.to, pointOf(move, 2));
        const Point way = game::getFacePositionAbout(person.to - person.from).vector;
        const game::Tables& tables = mServer.tables();
        const std::string& figure = tables.TB_createRole.find(1)->armature;
        person.setsOut = mServer.seconds();
        // The time on the way is its length divided by the speed of one figure, which stands for
        // all residents here.
        person.arrives =
            person.setsOut + game::lengthOf(way) / tables.TB_armature.find(figure)->speed;
        // Doors are for coming and going, so nobody has to keep clear there.
        if (!isAtDoor(person.to)) expectClear(person);
    }
    void remove(std::int64_t id) {
        // He is taken out of `people` first and then checked: he must have had a door as his goal
        // and have reached it.
        const Person person = people.extract(id).mapped();
        EXPECT_TRUE(isAtDoor(person.to)) << id;
        EXPECT_GE(mServer.seconds(), person.arrives) << "vanished on his way";
    }

    // x stands in the slot and y in the one after it: 6 and 7 when somebody is added, 2 and 3 when
    // he moves.
    static Point pointOf(const Value& record, int slot) {
        return {static_cast<float>(record[slot].number()),
                static_cast<float>(record[slot + 1].number())};
    }
    int town() const { return whole(mWitness.needs["map_id"]); }
    const std::vector<game::DoorPlace>& doors() const {
        return mServer.tables().ScenesGridAndDistributeData.find(town())->doorDistributeData;
    }
    bool isAtDoor(Point place) const {
        // Just x is compared, and exactly, so residents have to use the door's own x and not one
        // near it.
        return std::ranges::any_of(doors(),
                                   [&](const auto& door) { return door.pos.x == place.x; });
    }
    void expectClear(const Person& person) const {
        const float least = person.isRiding ? ClearOfHorses : Clear;
        for (const game::NpcRow& npc : mServer.tables().TB_npc) {
            if (npc.sceneId != std::to_string(town())) continue;
            EXPECT_GE(std::abs(npc.position.x - person.to.x), least) << "before " << npc.npcname;
            // Whoever talks to them stands 130 to one side, or to the other with `isReverse`. For
            // somebody at 1000 that is 870, and a resident on foot whose y is lower must then stay
            // out of the range between 770 and 970.
            const float listener = npc.position.x + (npc.isReverse ? 130 : -130);
            EXPECT_TRUE(person.to.y >= npc.position.y || std::abs(listener - person.to.x) >= least)
                << "before whoever talks to " << npc.npcname;
        }
        for (const game::DoorPlace& door : doors()) {
            EXPECT_GE(std::abs(door.pos.x - person.to.x), least) << "before a door";
        }
        constexpr float Well = 2640;
        if (town() == MoyaTown) EXPECT_GE(std::abs(Well - person.to.x), least) << "before the well";
        for (const auto& [id, other] : people) {
            // The addresses tell him from the others, so `person` has to be the entry in `people`
            // itself. A copy would be compared with its own original, at distance 0.
            if (&other != &person) EXPECT_GT(std::abs(other.to.x - person.to.x), WidestName) << id;
        }
    }

    Server& mServer;
    Adventurer& mWitness;
};

}  // namespace

TEST(StrollersTest, ResidentsComeStandWhereTheyHideNobodyAndGo) {
    Server server({.tables = packagedTables(), .strollers = true});
    Adventurer mei(server, 125);
    for (const game::WorldMapRow* town : server.tables().TB_worldMap.byId()) {
        // She is in this town from the start; to the others she has to travel before her `Street`
        // is made.
        if (town->id != MoyaTown) {
            ASSERT_EQ(mei.triesMap(town->id), msgno::SUCCESS);
            mei.arrive();
        }
        Street street(server, mei);
        for (int minute = 0; minute < 10; ++minute) {
            EXPECT_GE(street.people.size(), 1u) << town->townName;
            EXPECT_LE(street.people.size(), 7u) << town->townName;
            street.watch(60);
        }
        // At most seven are there at each count, so more than eight met means that some left and
        // others came.
        EXPECT_GT(street.met.size(), 8u) << town->townName;
    }
}

TEST(StrollersTest, WhoComesLaterSeesThemWhereTheyAre) {
    Server server({.tables = packagedTables(), .strollers = true});
    Adventurer mei(server, 20);
    Adventurer qing(server, 21);
    Street first(server, mei);
    // What was told while the second came in is old by now.
    first.watch(5);
    // The walker must still be on his way when the second client has come in; otherwise it would
    // show nothing but people standing.
    const auto isOnALongWay = [&](const auto& one) {
        constexpr double Seconds = 3;
        return one.second.arrives - server.seconds() > Seconds;
    };
    while (std::ranges::none_of(first.people, isOnALongWay)) first.look();
    const auto [walker, way] = *std::ranges::find_if(first.people, isOnALongWay);

    qing.goBack();
    Street second(server, qing);
    constexpr float HalfASecond = 150;
    // The second client learns his place on entering, while the first one's is worked out from the
    // time. The tolerance allows for the moment between the two.
    EXPECT_NEAR(second.people.at(walker).from.x, first.positionOf(way).x, HalfASecond);
    EXPECT_EQ(second.people.at(walker).to, way.to);

    // With the strolling switched off, both get time to hear of what was still under way and must
    // then agree on everybody.
    server.setStrollers(false);
    first.watch(20);
    second.watch(20);
    ASSERT_EQ(second.people.size(), first.people.size());
    for (const auto& [id, person] : second.people) EXPECT_EQ(person.to, first.people.at(id).to);
}

TEST(StrollersTest, HalfOfThemAreAcquaintancesAndSomeAreStillThereAfterAFight) {
    Server server({.tables = packagedTables(), .strollers = true});
    Adventurer mei(server, 20);
    Value friends = Value::table();
    for (std::int64_t id = 1050; id < 1070; ++id) friends.set(id, id);
    mei.record().at("contacts").set("friends", friends);
    Street street(server, mei);
    std::ptrdiff_t seen = 0;
    std::ptrdiff_t twins = 0;
    for (int minute = 0; minute < 60; ++minute) {
        street.watch(60);
        // The count is added up minute by minute, so whoever stays long weighs more than whoever
        // passes through.
        seen += std::ssize(street.people);
        twins += std::ranges::count_if(
            street.people, [&](const auto& one) { return areTwins(server, mei.id, one.first); });
    }
    // Twins must make up more than a third and less than two thirds: of 300 seen, between 100 and
    // 200.
    EXPECT_GT(3 * twins, seen) << "most of them look the same";
    EXPECT_LT(3 * twins, 2 * seen) << "most of them look like her";
    const auto known = std::ranges::count_if(street.met, [&](auto id) { return friends.has(id); });
    EXPECT_GT(known, 3);
    EXPECT_GT(std::ssize(street.met) - known, 3);

    // A copy is kept, as it has to be compared with what she finds after the fight.
    const auto before = street.people;
    mei.triesLevel(18010001);
    mei.arrive();
    pass(server, 20);
    mei.goBack();
    const Street after(server, mei);
    // The same goal is asked for as well, so somebody who left and came back to another spot does
    // not count.
    EXPECT_TRUE(std::ranges::any_of(after.people, [&](const auto& one) {
        return before.contains(one.first) && before.at(one.first).to == one.second.to;
    }));
}

TEST(StrollersTest, WhoComesBackFromAFightStandsInNobody) {
    Server server({.tables = packagedTables(), .strollers = true});
    Adventurer mei(server, 20);
    // Forty places along the street, from 500 to 2450, so that some of them are likely to be where
    // a resident stands.
    for (int x = 500; x < 2500; x += 50) {
        mei.say(protocolno::COMMON_CHANGE_POS, Value::table({{"x", x}, {"y", 150}}));
        mei.triesLevel(18010001);
        mei.arrive();
        mei.goBack();
        const Value people = mei.told(protocolno::COMMON_SYNC_DATA)["move_player"];
        // Without this, an empty list would let the loop below pass without checking anything.
        EXPECT_GT(people.size(), 0);
        for (const auto& [_, move] : people.entries()) {
            // Their goals are compared with the x at which she herself was put on her return.
            EXPECT_GE(std::abs(move[2].number() - mei.sceneRecord[6].number()), Clear);
        }
    }
}

}  // namespace practice
