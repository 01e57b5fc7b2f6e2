#include <algorithm>
#include <set>

#include "practice/arena/Ladder.h"
#include "practice/fight/Fight.h"
#include "practice/quests/Quests.h"
#include "practice/residents/Residents.h"
#include "practice/scenes/Footing.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "practice/social/Mail.h"
#include "practice/social/SmallTalk.h"

namespace practice {

namespace {

constexpr int DuelSeconds = 180;
/// How long the client introduces the two before its own clock runs.
constexpr int SaluteSeconds = 3;
/// In which the client shows it in slow motion.
constexpr double LastBlowSeconds = 1.7;
constexpr engine::Point RivalsCorner = {900, 130};
constexpr int DailyLetter = 2;
constexpr game::Time PayHour = 21 * 3600;

void addPoints(Role& role, int points) {
    Value arena = standingOf(role);
    role.keep("arena", arena.set("point", arena["point"].whole() + points));
}

/// The challenger's client plays both fighters, so it speaks for both. When the time is up, the one
/// with more of his hit points left has won.
class Duel : public Fight {
public:
    Duel(Role& challenger, std::int64_t rival, const game::ArenalevelRow& ring)
        : Fight(challenger.server(),
                {.maps = ring.levelID,
                 .energy = ring.energy,
                 .tries = Tries::Arena,
                 .screenAfter = protocolno::COMMON_SCENE_IN_TOWN_OPEN_ARENA_UI}),
          mChallenger(challenger.id),
          mRival(rival) {
        expect(rival);
    }

private:
    void onMapBegun() override {
        later(SaluteSeconds, [this] {
            if (isRunning()) allowSeconds(DuelSeconds);
        });
        const engine::Point corner = footingOn(tables(), map(), RivalsCorner);
        const Value record = sceneRecordOf(mRival, corner, FacingLeft);
        tell(protocolno::COMMON_SYNC_DATA, Value::table({{"add_player", Value::list({record})}}));
        tell(protocolno::COMMON_SCENE_ARENA_RIVAL,
             Value::table({{"rival", Value::list({mRival})}, {"limit_time", DuelSeconds}}));
    }

    bool speaksFor(const Role&, std::int64_t id) const override {
        return id == mChallenger || id == mRival;
    }

    void onFallen(Fighter& fallen) override {
        later(LastBlowSeconds, [this, isWon = fallen.id() == mRival] { finish(isWon); });
    }

    void onTimeUp() override {
        const auto shareOf = [this](std::int64_t id) {
            return fighter(id).hp() / fighter(id).maxHp();
        };
        finish(shareOf(mChallenger) > shareOf(mRival));
    }

    void onWon(Role& role) override { judge(role, true); }
    void onLost(Role& role) override { judge(role, false); }

    /// Running away is losing, and pays nothing. No quest counts it, but one may have needed it.
    /// After the last blow it is too late to lose.
    void onLeaving(Role& role) override {
        Fight::onLeaving(role);
        if (isAtPeace() || isPaidBack()) return;
        if (fighter(mRival).hp() <= 0) return judge(role, true);
        noteDuel(role, mRival, false);
        noteDeed(role, {.kind = game::QuestTarget::OrderTypeIs::arena, .count = 0});
    }

    void judge(Role& role, bool isWon) {
        const auto* row = tables().TB_arena_freward.find(role.level());
        const game::ArenaFrewardRow pay = row != nullptr ? *row : game::ArenaFrewardRow();
        const int points = isWon ? pay.winDuelPoint : pay.loseDuelPoint;
        const int exp = isWon ? pay.winExp : pay.loseExp;
        role.push(protocolno::COMMON_SCENE_ARENA_RESULT,
                  Value::table({{"win", isWon}, {"arena_point", points}, {"exp", exp}}));
        addPoints(role, points);
        noteDuel(role, mRival, isWon);
        noteDeed(role, {.kind = game::QuestTarget::OrderTypeIs::arena});
        award(role, {.exp = exp});
    }

    const std::int64_t mChallenger;
    const std::int64_t mRival;
};

/// The places that one may challenge from `own`. For one beyond the end of the ladder the next free
/// one above is taken.
std::set<int> rivalPlaces(const game::Tables& tables, int own, int last) {
    std::set<int> places;
    for (const game::ArenaRandomRow& row : tables.TB_arena_random) {
        if (own < row.minRank || own > row.maxRank) continue;
        for (const int distance : {row.onePosition, row.twoPosition, row.threePosition,
                                   row.fourPosition, row.fivePosition}) {
            int place = std::min(own + distance, last);
            while (place == own || places.contains(place)) --place;
            if (place >= 1) places.insert(place);
        }
    }
    return places;
}

/// The arena names nobody by his id.
Value contenderOf(Server& server, const Ranking& ladder, int place) {
    return cardOf(server, ladder[place - 1]).set("player_id", {}).set("ranking", place);
}

void showPeople(Role& role, const Request& request) {
    Server& server = role.server();
    Value arena = standingOf(role);
    const Ranking ladder = ladderOf(server);
    const int own = placeIn(ladder, role.id);
    Value info = contenderOf(server, ladder, own).set("fight", {});
    info.set("h_ranking", arena["h_ranking"]).set("point", arena["point"]);
    info.set("c_times", triesLeft(role, Tries::Arena));
    Value people = Value::list({});
    Value shown = Value::table();
    for (const int place : rivalPlaces(server.tables(), own, static_cast<int>(ladder.size()))) {
        people.append(contenderOf(server, ladder, place));
        shown.set(place, ladder[place - 1]);
    }
    role.keep("arena", arena.set("rivals", shown));
    const Value records = arena.has("record") ? arena["record"] : Value::list({});
    request.reply(msgno::SUCCESS,
                  Value::table({{"player_info", info}, {"people", people}, {"record", records}}));
}

/// The request names but the place, where somebody else may stand by now.
bool isWhomHeChose(Role& role, const Ranking& ladder, int place) {
    const std::int64_t rival = ladder[place - 1];
    return role.kept("arena")["rivals"][place].whole(rival) == rival;
}

void challenge(Role& role, const Request& request) {
    const game::Tables& tables = role.tables();
    standingOf(role);
    const Ranking ladder = ladderOf(role.server());
    const int place = whole(request.payload["ranking"]);
    const int own = placeIn(ladder, role.id);
    const game::ArenalevelRow* ring = tables.TB_arenalevel.find(0);
    if (ring == nullptr) {
        request.reply(msgno::SCENE_CLOSED);
    } else if (!rivalPlaces(tables, own, static_cast<int>(ladder.size())).contains(place) ||
               !isWhomHeChose(role, ladder, place)) {
        request.reply(msgno::ARENA_NOT_RIVAL);
    } else {
        std::make_shared<Duel>(role, ladder[place - 1], *ring)
            ->enter(role, request, msgno::ARENA_FIGHT_SUC);
    }
}

void showLadder(Role& role, const Request& request) {
    replyWithRanking(role, request, ladderOf(role.server()));
}

/// The pay is for the place that a role has in the evening, whenever it comes for it.
void notePlaces(Server& server, std::int64_t evening) {
    Value& noted = server.world().common("arenaEvening");
    if (noted.whole() == evening) return;
    noted = evening;
    const Ranking ladder = ladderOf(server);
    for (const std::int64_t id : ladder) {
        if (Residents::has(id)) continue;
        server.world().player(id).at("arena").set("eveningPlace", placeIn(ladder, id));
    }
}

/// Every evening a place on the ladder pays; once, however many evenings the role has missed.
void payEvenings(Role& role) {
    const std::int64_t evening = game::GetRelaDayNo(role.now() - PayHour);
    notePlaces(role.server(), evening);
    Value arena = role.kept("arena");
    if (arena.size() == 0 || arena["evening"].whole() == evening) return;
    const bool isDue = arena.has("evening");
    role.keep("arena", arena.set("evening", evening));
    const int place = whole(arena["eveningPlace"]);
    for (const game::ArenaErewardRow& band : role.tables().TB_arena_ereward) {
        if (!isDue || place < band.minRank || place > band.maxRank) continue;
        addPoints(role, band.duelPoint);
        sendMail(role, DailyLetter, {}, Value::table({{"money", band.money}}), {place});
    }
}

/// A resident a few places below the role; 0 if there is none.
std::int64_t challengerOf(Role& role) {
    const Ranking ladder = ladderOf(role.server());
    const int own = placeIn(ladder, role.id);
    const int lowest = std::min(own + 2 + own / 10, static_cast<int>(ladder.size()));
    std::vector<std::int64_t> near;
    for (int place = own + 1; own != 0 && place <= lowest; ++place) {
        const std::int64_t id = ladder[place - 1];
        if (Residents::has(id) && isOnline(role.server(), id)) near.push_back(id);
    }
    if (near.empty()) return 0;
    return role.server().shared<Residents>().whims().oneOf(near);
}

/// The stronger one, unless the other has a good day.
bool isBeatenBy(Role& role, std::int64_t challenger) {
    Server& server = role.server();
    const auto show = [&](std::int64_t id) {
        const double form = 1 + server.shared<Residents>().whims().real() / 2;
        return form * static_cast<double>(powerOf(server, id));
    };
    return show(challenger) > show(role.id);
}

/// Now and then somebody from below wants the role's place, whether it plays or was away. Whoever
/// has lost it is left in peace for a night.
void meetChallengers(Role& role) {
    constexpr game::Time Peace = 3600;
    constexpr game::Time PeaceOfTheBeaten = 12 * 3600;
    Server& server = role.server();
    Value arena = role.kept("arena");
    const game::Time left = arena["peace"].whole() - role.now();
    // A clock that was set back would leave him in peace for too long.
    const bool isInPeace = left > 0 && left <= PeaceOfTheBeaten;
    if (!server.settings().smallTalk || arena.size() == 0 || isInPeace) return;

    // Put off, for after a duel he looks at the ladder, and it should not change before his eyes.
    const bool isFighting = role.where.place != nullptr && !role.where.place->isAtPeace();
    const std::int64_t challenger = isFighting ? 0 : challengerOf(role);
    const bool isBeaten = challenger != 0 && isBeatenBy(role, challenger);
    role.keep("arena", arena.set("peace", role.now() + (isBeaten ? PeaceOfTheBeaten : Peace)));
    if (challenger == 0) return;
    Role resident(server, challenger);
    noteDuel(resident, role.id, isBeaten);
    server.shared<SmallTalk>().speakOfDuel(role, challenger, isBeaten);
}

}  // namespace

void addArena(Features& features) {
    features.everySecond(payEvenings);
    features.everySecond(meetChallengers);
    features.inGame(protocolno::ARENA_RANDOM_PEOPLE, showPeople);
    features.inGame(protocolno::ARENA_FIGHT_PEOPLE, challenge);
    features.inGame(protocolno::ARENA_SHOW_LIST, showLadder);
}

}  // namespace practice
