/*
 * Keeps the arena's ladder as one list of ids for the whole server, in which the position is the
 * place, counted from 1. Reading it leaves out players who are gone, and the next change stores it
 * without them. Roles join through standingOf; noteDuel writes the records, swaps the places and
 * then sees to the pay for a new best one.
 */
#include "practice/arena/Ladder.h"

#include "practice/residents/Residents.h"
#include "practice/server/Server.h"
#include "practice/social/Mail.h"

namespace practice {

namespace {

constexpr int FirstPoints = 1000;
constexpr std::size_t RecordsKept = 10;
constexpr int NewHeightLetter = 1;

void keepLadder(Server& server, const Ranking& ladder) {
    server.world().common("ladder") = Value::list(std::vector<Value>(ladder.begin(), ladder.end()));
}

/// `change` is the new place: negative for a worse one, 0 for the same.
void addRecord(Server& server, std::int64_t id, std::int64_t other, bool isChallenger, bool isWon,
               int change) {
    if (Residents::has(id) || !recordOf(server, id).isTable()) return;
    Value& arena = server.world().player(id).at("arena");
    std::vector<Value> records;
    for (const auto& [number, record] : arena["record"].entries()) records.push_back(record);
    // The oldest is in front, so the eleventh fight pushes out the first.
    if (records.size() >= RecordsKept) records.erase(records.begin());
    records.push_back(Value::table({{"player_id", other},
                                    {"player_name", nameOf(server, other)},
                                    {"ch_from", isChallenger ? 1 : 2},
                                    {"common", isWon ? 1 : 0},
                                    {"c_rank", change}}));
    arena.set("record", Value::list(records));
}

/// Each band of places pays once, when a role first rises into it.
void noteHeight(Role& role, int place) {
    Value arena = standingOf(role);
    const int before = whole(arena["h_ranking"]);
    // A smaller number is the better place.
    if (place >= before) return;
    role.keep("arena", arena.set("h_ranking", place));
    for (const game::ArenaHrewardRow& band : role.tables().TB_arena_hreward) {
        // Pays only if the best place so far was still below the band. For places 11 to 20, rising
        // from 25 to 15 pays, and from 15 to 12 no more. A band that is jumped over pays nothing.
        if (place < band.minRank || place > band.maxRank || before <= band.maxRank) continue;
        sendMail(role, NewHeightLetter, {},
                 Value::table({{"money", band.money}, {"lock_gold", band.bindGold}}),
                 {place, band.bindGold});
    }
}

}  // namespace

Ranking ladderOf(Server& server) {
    Ranking ladder;
    for (const auto& [place, id] : server.world().common("ladder").entries()) {
        if (Residents::has(id.whole()) || server.world().players().has(id.whole())) {
            ladder.push_back(id.whole());
        }
    }
    // Until somebody joins, nothing is stored and the residents alone make up the ladder.
    return ladder.empty() ? Residents::all() : ladder;
}

Value standingOf(Role& role) {
    Ranking ladder = ladderOf(role.server());
    Value arena = role.kept("arena");
    if (placeIn(ladder, role.id) == 0) {
        ladder.push_back(role.id);
        keepLadder(role.server(), ladder);
        // Behind 50 others he begins with 51 as his best place. Points he already has are kept;
        // only without any does he get the first ones.
        arena.set("h_ranking", ladder.size()).set("point", arena["point"].whole(FirstPoints));
        role.keep("arena", arena);
    }
    return arena;
}

void noteDuel(Role& challenger, std::int64_t rival, bool isWon) {
    Server& server = challenger.server();
    Ranking ladder = ladderOf(server);
    const int own = placeIn(ladder, challenger.id);
    const int his = placeIn(ladder, rival);
    // Someone missing from the ladder has place 0, so neither a missing rival nor a missing
    // challenger leads to a swap.
    const bool rises = isWon && his != 0 && his < own;
    // Both records use the places from before the swap: if the 8th beats the 5th, the challenger
    // reads 5 and the rival -8.
    addRecord(server, challenger.id, rival, true, isWon, rises ? his : 0);
    addRecord(server, rival, challenger.id, false, !isWon, rises ? -own : 0);
    if (!rises) return;
    std::swap(ladder[own - 1], ladder[his - 1]);
    keepLadder(server, ladder);
    if (!Residents::has(challenger.id)) noteHeight(challenger, his);
}

}  // namespace practice
