/*
 * Leads roles down a maze floor by floor, with points that are ranked and rewarded by the week.
 * Fights and sweeps both go through passFloor(), which changes the maze value it is given and
 * returns the prize; the caller then stores the value with keepMaze(), which also tells the
 * client. Two watchers run every second: one closes the week for all roles at once, the other
 * begins a role's new day. A day resets the depth reached and the day's best points, a week the
 * total.
 */
#include <algorithm>
#include <utility>

#include "practice/fight/Fight.h"
#include "practice/residents/Rankings.h"
#include "practice/residents/Residents.h"
#include "practice/role/Purse.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "practice/social/Mail.h"

namespace practice {

namespace {

// A role keeps "maze" as the client hears it: today_lev, history_lev, total_point, and maze, floor
// to [was quick once, was unhurt once, today's best points]. "mazeTimes" says of which day. When
// the week ends that all points are of, the world keeps as "mazeWeek".

enum FloorNote { WasQuick = 1, WasUnhurt = 2, BestToday = 3 };

constexpr int FloorSeconds = 120;
constexpr int QuickSeconds = 60;
constexpr int BoughtSeconds = 60;
/// The client's question counts down from ten.
constexpr int SecondsToDecide = 13;
constexpr int PointsAFloor = 20;
constexpr int PointsAFeat = 30;
/// The client shows these before the result: the last blow in slow motion.
constexpr int LastBlowOfFloor = 3;
constexpr double SecondsOfFall = 1.5;
constexpr int MazeRankingLength = 100;
constexpr int WeeklyLetter = 6;

constexpr game::Time Hour = 3600;
constexpr game::Time Week = 7 * game::SecondsOfDay;
constexpr game::Time MazeDawn = 5 * Hour;

/// Weeks end on Saturday at five in the afternoon.
game::Time endOfMazeWeek(game::Time now) {
    // Any past Saturday at that hour will do, since only the remainder of whole weeks counts. One
    // second before the end the result is now + 1, and at the very end it is a full week later, so
    // it lies ahead of now. It stays the same all week and can therefore name the week.
    const game::Time aSaturday = game::MkTime(2004, 1, 3, 17, 0, 0);
    return now + Week - (now - aSaturday) % Week;
}

const game::MazeRow* mazeFloor(const game::Tables& tables, int number) {
    for (const game::MazeRow& floor : tables.TB_maze) {
        if (floor.lev == number) return &floor;
    }
    return nullptr;
}

Value mazeOf(Role& role) {
    if (role.record().has("maze")) return role.kept("maze");
    return Value::table(
        {{"today_lev", 0}, {"history_lev", 0}, {"total_point", 0}, {"maze", Value::table()}});
}

void keepMaze(Role& role, const Value& maze) {
    role.keep("maze", maze);
    role.push(protocolno::MAZE_UPDATE, maze);
}

/// A resident has as many as his level suggests.
std::int64_t mazePointsOf(Server& server, std::int64_t id) {
    if (!Residents::has(id)) return server.world().players()[id]["maze"]["total_point"].whole();
    const int level = server.shared<Residents>().levelOf(id);
    // The second part is 0 to 99 and depends on the id alone, so residents of one level differ but
    // keep their points. Level 50 and id 1003 give 12 * 2500 + 37111 % 100 = 30011.
    return 12 * level * level + id * 37 % 100;
}

Ranking mazeRanking(Server& server) {
    Ranking ranking = rankedBy(server, [&](std::int64_t id) { return mazePointsOf(server, id); });
    std::erase_if(ranking, [&](std::int64_t id) { return mazePointsOf(server, id) == 0; });
    return ranking;
}

/// Notes a passed floor, of which only the best of the day counts. Gives what it brings.
Prize passFloor(Value& maze, const game::MazeRow& floor, int points, bool isQuick, bool isUnhurt) {
    // The earlier notes and depths are read before anything is set below. Raised first, they would
    // make every floor look passed already, and the first-time rewards would be lost.
    const Value before = maze["maze"][floor.lev];
    Prize prize{.SP = floor.dropSP};
    if (floor.lev > maze["history_lev"].whole()) prize += {.items = floor.first_through};
    if (floor.lev > maze["today_lev"].whole())
        prize += {.items = floor.maze_reward.day_first_through};
    if (isQuick && !before[WasQuick].flag())
        prize += {.items = floor.maze_reward.limit_time_through};
    if (isUnhurt && !before[WasUnhurt].flag()) prize += {.items = floor.maze_reward.no_hurt};

    const int best = std::max(points, whole(before[BestToday]));
    // Only the gain over the day's best is added: with 150 before, 180 points add 30 and 130
    // points add nothing.
    maze.set("total_point", maze["total_point"].whole() + best - before[BestToday].whole());
    for (const char* deepest : {"today_lev", "history_lev"}) {
        maze.set(deepest, std::max(floor.lev, whole(maze[deepest])));
    }
    maze.at("maze").set(floor.lev,
                        Value::list({isQuick || before[WasQuick].flag() ? 1 : 0,
                                     isUnhurt || before[WasUnhurt].flag() ? 1 : 0, best}));
    return prize;
}

/// One floor against the clock. A death ends it; time can be bought.
class MazeFight : public Fight {
public:
    MazeFight(Server& server, const game::MazeRow& floor)
        : Fight(server, {.maps = floor.levelID,
                         .energy = floor.energy,
                         .seconds = FloorSeconds,
                         .revivals = 0}),
          mFloor(floor) {}

    void decide(Role& role, const Request& request) {
        // An answer counts only between the moment the time runs out and the end of the fight. Too
        // little gold doesn't end it, so the player can answer again until the wait in onTimeUp()
        // is over.
        if (isRunning() || isAtPeace()) {
            request.reply(msgno::FAILED);
        } else if (request.payload["ret"].whole() != 1) {
            request.reply(msgno::FAILED);
            finish(false);
        } else if (!pay(role, "gold", mFloor.cost_gold)) {
            request.reply(msgno::SCENE_NOT_GOLD);
        } else {
            allowSeconds(BoughtSeconds);
            request.reply(msgno::SUCCESS, Value::table({{"add_time", BoughtSeconds}}));
        }
    }

private:
    int objectionTo(Role& role) const override {
        // With floor 3 as today's deepest, floors 1 to 4 are open. Yesterday's depth doesn't help,
        // because beginMazeDay() sets this back to 0.
        const bool isReached = mFloor.lev <= mazeOf(role)["today_lev"].whole() + 1;
        return isReached ? msgno::SUCCESS : msgno::SCENE_NOT_PASSED;
    }

    void onTimeUp() override {
        tell(protocolno::MAZE_TIME_OUT, Value::table({{"scene_id", map()}}));
        // The wait is three seconds longer than the client's count, which leaves an answer time to
        // arrive. If time was bought the clock runs again, and the fight goes on.
        later(SecondsToDecide, [this] {
            if (!isRunning()) finish(false);
        });
    }

    void onFallen(Fighter&) override { finish(false); }

    void onWon(Role& role) override {
        const bool isQuick = seconds() <= QuickSeconds;
        const bool isUnhurt = !fighter(role.id).wasHurt();
        const int forFloor = PointsAFloor * mFloor.lev;
        // Bought time can take a fight past 120 seconds, and then this part is 0 and not negative.
        // Floor 5 in 50 seconds without a wound brings 100 + 70 + 30 + 30 = 230 points.
        const int forTime = std::max(FloorSeconds - seconds(), 0);
        const int forSkin = isUnhurt ? PointsAFeat : 0;
        const int forHaste = isQuick ? PointsAFeat : 0;
        const int points = forFloor + forTime + forSkin + forHaste;
        Value maze = mazeOf(role);
        const Prize prize = passFloor(maze, mFloor, points, isQuick, isUnhurt);
        const Value result =
            Value::table({{"win", msgno::SUCCESS},
                          {"maze_lev", mFloor.lev},
                          {"point", Value::list({points, forFloor, forTime, forSkin, forHaste})},
                          {"reward", listOf(prize.items)}});
        // Stored at once, while the result waits for the last blow to be shown, so a role who
        // leaves in those seconds keeps what he has won.
        keepMaze(role, maze);
        later(LastBlowOfFloor, [this, result] {
            for (Role* const winner : visitors()) {
                winner->push(protocolno::MAZE_PASS, result);
                // A new day may have begun meanwhile.
                winner->push(protocolno::MAZE_UPDATE, mazeOf(*winner));
            }
        });
        award(role, prize);
    }

    void onLost(Role& role) override {
        // A fallen hero is given time to fall before the result; one who ran out of time is still
        // alive and hears at once.
        later(fighter(role.id).isAlive() ? 0 : SecondsOfFall, [this] {
            tell(protocolno::MAZE_PASS,
                 Value::table({{"win", msgno::FAILED}, {"maze_lev", mFloor.lev}}));
        });
    }

    const game::MazeRow& mFloor;
};

void showMaze(Role& role, const Request& request) {
    const game::Time now = role.now();
    request.reply(msgno::SUCCESS, mazeOf(role).set("reward_time", endOfMazeWeek(now) - now));
}

void enterFloor(Role& role, const Request& request) {
    Server& server = role.server();
    if (const auto* floor = mazeFloor(server.tables(), whole(request.payload["maze_lev"]))) {
        std::make_shared<MazeFight>(server, *floor)->enter(role, request, 0);
    } else {
        request.reply(msgno::SCENE_CLOSED);
    }
}

void decideOnTime(Role& role, const Request& request) {
    if (const auto fight = std::dynamic_pointer_cast<MazeFight>(Fight::of(role))) {
        fight->decide(role, request);
    } else {
        request.reply(msgno::FAILED);
    }
}

/// Down to the deepest floor ever passed, for the points of the floors alone.
void sweepMaze(Role& role, const Request& request) {
    Value maze = mazeOf(role);
    Value swept = Value::list({});
    Prize all;
    // passFloor() raises today_lev by one each round, which ends the loop. From 2 today and 5
    // ever, floors 3, 4 and 5 are swept for 60, 80 and 100 points. Quick and unhurt are passed as
    // false, so those rewards remain to be earned in a fight.
    while (maze["today_lev"].whole() < maze["history_lev"].whole()) {
        const auto* floor = mazeFloor(role.tables(), whole(maze["today_lev"]) + 1);
        if (floor == nullptr) break;
        const int points = PointsAFloor * floor->lev;
        const Prize prize = passFloor(maze, *floor, points, false, false);
        swept.append(Value::table(
            {{"maze_lev", floor->lev}, {"point", points}, {"reward", listOf(prize.items)}}));
        all += prize;
    }
    if (swept.size() == 0) {
        return request.reply(msgno::MAZE_NOT_AUTO);
    }
    request.reply(msgno::SUCCESS, swept);
    keepMaze(role, maze);
    award(role, all);
}

void showMazeRanking(Role& role, const Request& request) {
    Server& server = role.server();
    const Ranking ranking = mazeRanking(server);
    Value best = Value::list({});
    for (const std::int64_t id : ranking) {
        // The list stops at 100, but the role's own place below is looked up in the whole ranking.
        if (best.length() == MazeRankingLength) break;
        best.append(Value::list({mazePointsOf(server, id), nameOf(server, id)}));
    }
    request.reply(
        msgno::SUCCESS,
        Value::table({{"ranking", best}, {"myranking", Value::list({placeIn(ranking, role.id)})}}));
}

void payMazeWeek(Role& role, int place) {
    for (const game::MazeRewardRow& band : role.tables().TB_maze_reward) {
        if (place < band.key.first || place > band.key.last) continue;
        sendMail(role, WeeklyLetter, band.reward.items,
                 Value::table({{"money", band.reward.money}}), {place});
        award(role, {.SP = band.reward.sp});
    }
    keepMaze(role, mazeOf(role).set("total_point", 0));
}

/// It ends for everybody at once, also for who is away: no place is given twice, and nobody takes
/// old points along. In an older world each role says of which week his are.
void watchMazeWeek(Role& role) {
    Server& server = role.server();
    const game::Time end = endOfMazeWeek(role.now());
    Value& known = server.world().common("mazeWeek");
    // The exchange stores the new end while giving back the old one. Whichever role is watched
    // first after the week has ended pays everybody, and later calls return here.
    if (std::exchange(known, Value(end)).whole() == end) return;
    // Taken once before the loop, because payMazeWeek() sets totals to 0 and a ranking made
    // afterwards would move the others up.
    const Ranking ranking = mazeRanking(server);
    for (const std::int64_t id : ranking) {
        if (Residents::has(id)) continue;
        Role absent(server, id);
        if (absent.kept("mazeTimes")["week"].whole() == end) continue;
        // A role in play is paid through its live object, the others through one made from the id.
        Role* const present = id == role.id ? &role : server.playing(id);
        payMazeWeek(present != nullptr ? *present : absent, placeIn(ranking, id));
    }
}

void beginMazeDay(Role& role) {
    Value maze = mazeOf(role);
    // Only the day's best goes back to 0. The total keeps its points until the week ends, so the
    // same floor can add to it again, and the notes of quick and unhurt stay so that their rewards
    // come once.
    for (const auto& [floor, notes] : maze["maze"].entries())
        maze.at("maze").at(floor).set(BestToday, 0);
    keepMaze(role, maze.set("today_lev", 0));
}

void watchMazeDay(Role& role) {
    // A floor counts for the day on which it was begun.
    const auto fight = std::dynamic_pointer_cast<MazeFight>(role.where.place);
    if (fight != nullptr && !fight->isAtPeace()) return;
    // Five hours are taken off, so the day changes at five in the morning: 04:59 still belongs to
    // the day before.
    const Value today = Value::table({{"day", game::GetRelaDayNo(role.now() - MazeDawn)}});
    const Value before = role.kept("mazeTimes");
    // Writes a table with the day alone, so a "week" noted there earlier is gone afterwards.
    // watchMazeWeek() reads that entry and has to come before this.
    role.keep("mazeTimes", today);
    if (!role.record().has("maze") || before.size() == 0) return;
    if (before["day"] != today["day"]) beginMazeDay(role);
}

/// A ready-made hero has been down there on another day, so he has something to sweep.
void descendSoFar(Role& role) {
    constexpr int FirstAtLevel = 44;
    constexpr int LevelsAFloor = 2;
    const int floors = static_cast<int>(role.tables().TB_maze.size());
    // Level 60 gives (60 - 44) / 2 = 8 floors. Levels below 44 would come out negative and are
    // held at 0, and the upper bound is the number of floors in the table.
    const int deepest = std::clamp((role.level() - FirstAtLevel) / LevelsAFloor, 0, floors);
    role.keep("maze", mazeOf(role).set("history_lev", deepest));
}

}  // namespace

void addLabyrinth(Features& features) {
    features.everySecond(watchMazeWeek);
    features.everySecond(watchMazeDay);
    features.atOutfit(descendSoFar);
    features.inGame(protocolno::MAZE_GET_DATA, showMaze);
    features.inGame(protocolno::MAZE_LOGIN_IN_LEV, enterFloor);
    features.inGame(protocolno::MAZE_TIME_OUT_RESPONSE, decideOnTime);
    features.inGame(protocolno::MAZE_AUTO, sweepMaze);
    features.inGame(protocolno::MAZE_GET_RANKING, showMazeRanking);
}

}  // namespace practice
