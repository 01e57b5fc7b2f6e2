/*
 * Lets a role fight elite levels and shows its best results beside the record of each level. A win
 * updates two places: the role's own "elite" table and, if it is faster than the record, the
 * world's "eliteRecords", which all roles share. The list that showElite() sends is built from
 * both.
 */
#include <algorithm>

#include "practice/fight/Fight.h"
#include "practice/quests/Quests.h"
#include "practice/residents/Residents.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

// A role keeps "elite", level to {star, seconds}, the best of each.

constexpr int EliteSeconds = 300;
constexpr int NoTime = -1;

/// [name, seconds] of the fastest. Until a role beats it, that is one of the oldest residents, who
/// has the level for it.
Value eliteRecordOf(Server& server, const game::CreamlevelRow& level) {
    constexpr int Veterans = 20;
    constexpr int ResidentsSeconds = 75;
    const Value& held = server.world().common("eliteRecords")[level.fubenID];
    if (held.isTable()) return held;
    const auto& residents = server.shared<Residents>();
    // The level's id picks both the resident and his time: id 43 gives place 3 and 75 + 3 = 78
    // seconds. If he is below the needed level, the search goes towards place 0 and stops there at
    // the latest. The time stays the same whoever is found, so the record doesn't waver between
    // calls.
    std::size_t place = level.fubenID % Veterans;
    while (place > 0 && residents.levelOf(Residents::all()[place]) < level.needLevel) --place;
    return Value::list(
        {residents.nameOf(Residents::all()[place]), ResidentsSeconds + level.fubenID % Veterans});
}

/// One boss, a few tries a day and no getting up.
class EliteFight : public Fight {
public:
    EliteFight(Server& server, const game::CreamlevelRow& level)
        : Fight(server, {.maps = level.levelID,
                         .level = level.needLevel,
                         .energy = level.energy,
                         .tries = Tries::Elite,
                         .seconds = EliteSeconds,
                         .revivals = 0,
                         .screenAfter = protocolno::OPEN_CREAM_INSTANCE}),
          mLevel(level) {}

private:
    void onWon(Role& role) override {
        const int id = mLevel.fubenID;
        const Value before = role.kept("elite")[id];
        const int stars = settle(role, passageOf(role), payOf(mLevel), whole(before["star"]));
        // A first win has no earlier time, so the fight's own seconds serve as the default. After
        // 90 seconds once and 80 now, 80 is kept.
        const int best = std::min(seconds(), whole(before["seconds"], seconds()));
        role.keep("elite",
                  role.kept("elite").set(id, Value::table({{"star", stars}, {"seconds", best}})));
        // An equal time leaves the record with its holder. The comparison also works against a
        // resident's time, which is never stored: the world's table gets an entry only when a role
        // has beaten it.
        if (best < whole(eliteRecordOf(server(), mLevel)[2])) {
            server()
                .world()
                .common("eliteRecords")
                .set(id, Value::list({role.kept("basic")["name"], best}));
        }
        noteDeed(role, {.kind = game::QuestTarget::OrderTypeIs::clear, .subject = id});
    }

    const game::CreamlevelRow& mLevel;
};

void showElite(Role& role, const Request& request) {
    const int left = triesLeft(role, Tries::Elite);
    Value levels = Value::table({{"remain_times", left}});
    for (const game::CreamlevelRow& level : role.tables().TB_creamlevel) {
        const Value best = role.kept("elite")[level.fubenID];
        // The tries are counted for all elite levels together, so each level shows the same number
        // left. A level not yet won has -1 as its time.
        levels.set(level.fubenID,
                   Value::table({{"star", best["star"].whole()},
                                 {"left_times", left},
                                 {"my_min_time", best["seconds"].whole(NoTime)},
                                 {"min_time", eliteRecordOf(role.server(), level)}}));
    }
    request.reply(msgno::SUCCESS, levels);
}

void enterElite(Role& role, const Request& request) {
    Server& server = role.server();
    if (const auto* level = server.tables().TB_creamlevel.find(whole(request.payload["copy_id"]))) {
        std::make_shared<EliteFight>(server, *level)->enter(role, request);
    } else {
        request.reply(msgno::SCENE_CLOSED);
    }
}

}  // namespace

void addEliteCopies(Features& features) {
    features.inGame(protocolno::PUSH_CREAM_INSTANCE_INFO, showElite);
    features.inGame(protocolno::CHANLLENGE_CREAM_INSTANCE, enterElite);
}

}  // namespace practice
