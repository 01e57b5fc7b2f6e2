/*
 * Fills a watched town with residents who come in, stand about and leave. Those of all towns share
 * `mAbout`; clients hear of targets, while the server derives positions from end points and times.
 * The first watcher's seconds drive a street: one stroller whose `goesOn` has come gets a new
 * place, is sent to a door or, having reached it, is removed; otherwise somebody may come in. For
 * a street's first watcher `catchUp` rearranges it before anything is shown. Pointers from
 * `peopleOf` lead into `mAbout` and hold only until somebody is added or erased.
 */
#include "practice/scenes/Strollers.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "practice/residents/Residents.h"
#include "practice/scenes/Footing.h"
#include "practice/scenes/Place.h"
#include "practice/server/Server.h"
#include "practice/social/Friends.h"
#include "src/base/GeometryHelpers.h"

namespace practice {

namespace {

using engine::Point;

// Below this number somebody comes in without waiting for luck.
constexpr int Fewest = 4;
/// With the players. A client shows only some of a crowd, and those it has heard of first.
constexpr int MostAbout = 8;
// An average, drawn as a chance of 1 in 25 each second.
constexpr int SecondsBetweenArrivals = 25;

/// Where every client puts a newcomer, who walks from there.
constexpr float ArrivalDepth = 150;
/// Behind a hero who stands where he has arrived, or walks along the street.
constexpr float NearestDepth = 140;
constexpr float FarthestDepth = 215;

// Reaches go to either side and are added up in pairs: somebody on foot keeps 60 + 50 = 110 from a
// hero.
constexpr float BodysReach = 50;
/// Two stand side by side, and both names are read.
constexpr float NamesReach = 60;
constexpr float RidersReach = 115;
constexpr float DoorsReach = 90;
/// The well of the first town, which is to be seen too.
constexpr int WellsTown = 18029000;
constexpr float Well = 2640;
/// Heroes stand so far before the face of whom they talk to.
constexpr float TalkingDistance = 130;

/// Whom the role would greet in the street.
std::vector<std::int64_t> acquaintancesOf(Role& role) {
    // An id can be listed twice, say after two duels, and is then likelier to be drawn. Those who
    // are no residents are sorted out by `somebodyFor`.
    std::vector<std::int64_t> known = friendsOf(role);
    for (const std::int64_t applicant : applicantsOf(role)) known.push_back(applicant);
    for (const auto& [number, duel] : role.kept("arena")["record"].entries()) {
        known.push_back(duel["player_id"].whole());
    }
    return known;
}

std::vector<float> doorsOf(const Place& town) {
    std::vector<float> doors;
    if (const auto* ground = town.tables().ScenesGridAndDistributeData.find(town.map())) {
        for (const game::DoorPlace& door : ground->doorDistributeData) doors.push_back(door.pos.x);
    }
    return doors;
}

/// As his figure runs on every client.
double speedOf(Server& server, std::int64_t id) {
    const int profession = whole(recordOf(server, id)["basic"]["profession"]);
    const auto* hero = server.tables().TB_createRole.find(profession);
    const auto* figure = hero ? server.tables().TB_armature.find(hero->armature) : nullptr;
    // With 0 for an unknown figure `walk` lets him arrive at once.
    return figure ? figure->speed : 0;
}

/// In whose windows the street lives.
std::vector<Role*> watchersOf(const Place& town) {
    std::vector<Role*> watchers = town.visitors();
    std::erase_if(watchers, [](const Role* role) { return !role->where.isShown; });
    return watchers;
}

int mostIn(const Place& town) {
    // One player leaves room for 8 - 1 = 7 strollers; from four players on it stays at 4.
    return std::max(MostAbout - static_cast<int>(town.visitors().size()), Fewest);
}

void tell(const Place& town, const char* kind, const Value& news) {
    town.tell(protocolno::COMMON_SYNC_DATA, Value::table({{kind, Value::list({news})}}));
}

}  // namespace

float Strollers::Stroller::reach() const {
    return isRiding ? RidersReach : NamesReach;
}

Point Strollers::Stroller::positionAt(double now) const {
    if (now >= arrives) return to;
    // Here `now` is before `arrives`, so the divisor is not 0 for anybody who has set out. From 10
    // to 20 seconds, at 15, he is halfway.
    return from + (to - from) * static_cast<float>((now - setsOut) / (arrives - setsOut));
}

Strollers::Strollers(Server& server)
    : mServer(server), mChance(server.shared<Residents>().whims()) {}

void Strollers::showTo(Role& role) {
    const Place& town = *role.where.place;
    // A single watcher is the role itself, so nobody has seen the street until now and it may
    // change at will.
    if (watchersOf(town).size() == 1) catchUp(role);

    Value people = Value::list({});
    Value moves = Value::list({});
    for (const Stroller* const one : peopleOf(town)) {
        people.append(recordOf(town, *one));
        // Those who stand get an order too, since a client puts every newcomer at the same depth
        // until he moves.
        moves.append(Value::list({one->id, one->to.x, one->to.y}));
    }
    role.push(protocolno::COMMON_SYNC_DATA,
              Value::table({{"add_player", people}, {"move_player", moves}}));
}

void Strollers::passSecond(Role& role) {
    Place& town = *role.where.place;
    // Every watcher's second leads here, but only the first one's counts, or the street would run
    // faster with each player. The role has to be a watcher itself, which also keeps the list from
    // being empty.
    if (watchersOf(town).front() != &role) return;
    const std::vector<Stroller*> people = peopleOf(town);
    const auto next = std::ranges::min_element(people, {}, &Stroller::goesOn);
    const auto count = std::ssize(people);
    // One at a time, or they would march in step.
    if (next != people.end() && (*next)->goesOn <= mServer.seconds()) {
        // Whoever is due comes before any newcomer. With 3 about and none due somebody comes in at
        // once; with 5 and one player, at a chance of 1 in 25.
        goOn(town, **next);
    } else if (count < Fewest ||
               (count < mostIn(town) && mChance.whole(1, SecondsBetweenArrivals) == 1)) {
        comeIn(role);
    }
}

void Strollers::catchUp(Role& role) {
    const Place& town = *role.where.place;
    const auto isGone = [&](const Stroller& one) {
        // Measured from where he is going, as he will be taken to stand there.
        const float distance = std::abs(one.to.x - role.where.position.x);
        return one.isOnHisWayHome || one.goesHome < mServer.seconds() ||
               distance < one.reach() + BodysReach;
    };
    // Strollers of other towns stay, as those may be watched.
    std::erase_if(mAbout,
                  [&](const Stroller& one) { return one.town == town.map() && isGone(one); });
    // Their times may have run out unseen, and without new ones they would all set off in the
    // first seconds, one after the other.
    for (Stroller* const one : peopleOf(town)) rest(*one);
    // If 6 is drawn and 2 are left, there are four tries. A failed try counts as well, so fewer
    // may end up here; a negative number brings nobody.
    for (auto missing = mChance.whole(Fewest, mostIn(town)) - std::ssize(peopleOf(town));
         missing > 0; --missing) {
        auto newcomer = somebodyFor(role);
        const auto place = newcomer ? findPlace(town, *newcomer) : std::nullopt;
        if (!place) continue;
        // He skips the walk: `arrives` is still 0, so he is at `to` already, while `from` remains
        // the door and decides which way he faces.
        newcomer->to = *place;
        rest(*newcomer);
        mAbout.push_back(*newcomer);
    }
}

std::optional<Strollers::Stroller> Strollers::somebodyFor(Role& role) {
    constexpr int OneInFour = 4;
    // Whoever is in a town with a player in it is busy, this one included. From any other town he
    // can be fetched.
    const auto isBusy = [this](std::int64_t id) {
        const auto one = std::ranges::find(mAbout, id, &Stroller::id);
        return !Residents::has(id) || id == Residents::Away ||
               (one != mAbout.end() && isSeen(one->town));
    };
    std::vector<std::int64_t> people;
    if (mChance.whole(0, 1) == 0) people = acquaintancesOf(role);
    std::erase_if(people, isBusy);
    // Where several players are about in several towns, the neighbours may all be out.
    for (const auto& others : {neighboursOf(role), Residents::all()}) {
        if (!people.empty()) break;
        people = others;
        std::erase_if(people, isBusy);
    }
    if (people.empty()) return std::nullopt;
    // Unlike whoever came last: if they were only unlike the player, they would look the same.
    const std::vector<Stroller*> about = peopleOf(*role.where.place);
    // The last in `mAbout` is the latest to come. His id is copied because the erasing below makes
    // the pointers in `about` invalid.
    const std::int64_t last = about.empty() ? role.id : about.back()->id;
    const std::int64_t id =
        firstUnlike(mServer, last, {mChance.oneOf(people), mChance.oneOf(people)});
    // He may have left a street that nobody sees.
    std::erase_if(mAbout, [id](const Stroller& one) { return one.id == id; });
    const Point door = someDoor(*role.where.place);
    // Riding depends on the id alone, so a resident is the same each time he comes: 1008 rides,
    // 1009 walks.
    return Stroller{.id = id,
                    .town = role.where.place->map(),
                    .isRiding = id % OneInFour == 0,
                    .from = door,
                    .to = door,
                    .goesHome = mServer.seconds() + static_cast<double>(mChance.whole(60, 240))};
}

void Strollers::comeIn(Role& role) {
    Place& town = *role.where.place;
    const auto newcomer = somebodyFor(role);
    const auto place = newcomer ? findPlace(town, *newcomer) : std::nullopt;
    // Nothing has been told yet, so a newcomer without a place simply does not appear.
    if (!place) return;
    // First the record at the door, then the walk: the clients have to know him before they can
    // move him.
    tell(town, "add_player", recordOf(town, *newcomer));
    walk(town, mAbout.emplace_back(*newcomer), *place);
}

void Strollers::goOn(Place& town, Stroller& stroller) {
    if (stroller.isOnHisWayHome) {
        tell(town, "del_player", stroller.id);
        // The id is copied, as `stroller` is itself an element of the vector being erased from. It
        // must not be used afterwards.
        std::erase_if(mAbout, [id = stroller.id](const Stroller& one) { return one.id == id; });
        return;
    }
    // Looked at only when his rest is over, so he may leave somewhat after `goesHome`.
    const bool isLate = stroller.goesHome <= mServer.seconds();
    const auto place = isLate ? std::nullopt : findPlace(town, stroller);
    // Has to be set before `walk`, which chooses the next `goesOn` by it.
    stroller.isOnHisWayHome = !place;
    walk(town, stroller, place ? *place : someDoor(town));
}

/// The clients find the way, and a further order before its end would turn him round.
void Strollers::walk(Place& town, Stroller& stroller, Point to) {
    // The old target is where he stands now, since `goesOn` does not come before he has arrived.
    stroller.from = std::exchange(stroller.to, to);
    stroller.setsOut = stroller.arrives = mServer.seconds();
    const double way = game::lengthOf(game::getFacePositionAbout(to - stroller.from).vector);
    if (const double speed = speedOf(mServer, stroller.id); speed > 0) {
        // A way of 600 at a speed of 200 takes 3 seconds.
        stroller.arrives += way / speed;
    }
    rest(stroller);
    // Round a corner the way is a little longer.
    if (stroller.isOnHisWayHome) stroller.goesOn = stroller.arrives + 0.5;
    tell(town, "move_player", Value::list({stroller.id, to.x, to.y}));
}

void Strollers::rest(Stroller& stroller) {
    const double seconds = 8 + 32 * mChance.real();
    // Counted from his arrival if he is still walking. With `real()` from 0 to 1 he stands for 8
    // to 40 seconds.
    stroller.goesOn = std::max(stroller.arrives, mServer.seconds()) + seconds;
}

// Tries to place him before somebody who stands alone or walks up, then anywhere at random. A
// partner found this way has his rest renewed, so a call can change another stroller.
std::optional<Point> Strollers::findPlace(const Place& town, const Stroller& stroller) {
    const game::Tables& tables = town.tables();
    const std::vector<Sight> sights = sightsFor(town, stroller);
    const auto isFree = [&](Point place) {
        const auto isHidden = [&](const Sight& sight) {
            // Whoever stands at the sight's depth or behind it hides nothing; without a given
            // depth every place counts as before it.
            return place.y < sight.depth &&
                   std::abs(sight.x - place.x) < stroller.reach() + sight.reach;
        };
        return std::ranges::none_of(sights, isHidden) &&
               footingOn(tables, town.map(), place) == place;
    };
    for (Stroller* const other : peopleOf(town)) {
        const float ahead = other->facesLeft() ? -1 : 1;
        // The 1 puts him just outside the other's own reach: two on foot stand 60 + 60 + 1 = 121
        // apart, and less than 120 would be refused.
        const float distance = other->reach() + stroller.reach() + 1;
        const Point place = other->to + Point{ahead * distance, 0};
        // He faces the way he walks, so he must come from beyond the place. If the other stands at
        // 1000 and faces right, the place is 1121: from 1500 he arrives facing him, from 1050 he
        // would turn his back. This also rules out pairing a stroller with himself.
        const bool comesFromAhead = (stroller.to.x - place.x) * ahead > 0;
        if (other->isOnHisWayHome || !comesFromAhead || !isFree(place)) continue;
        // He rather speaks with somebody who looks different.
        const int oneIn = areTwins(mServer, other->id, stroller.id) ? 4 : 1;
        if (mChance.whole(1, oneIn) != 1) continue;
        // He will wait for him.
        rest(*other);
        return place;
    }

    constexpr int Tries = 30;
    const Point near = withinMap(tables, town.map(), {0, NearestDepth});
    const Point far = withinMap(tables, town.map(), {1e6, FarthestDepth});
    for (int i = 0; i < Tries; ++i) {
        const Point place = {std::lerp(near.x, far.x, static_cast<float>(mChance.real())),
                             std::lerp(near.y, far.y, static_cast<float>(mChance.real()))};
        if (isFree(place)) return place;
    }
    // After 30 misses the street counts as full: a newcomer stays away, and one who is here goes
    // home.
    return std::nullopt;
}

std::vector<Strollers::Sight> Strollers::sightsFor(const Place& town, const Stroller& stroller) {
    std::vector<Sight> sights;
    for (const float door : doorsOf(town)) sights.push_back({door, DoorsReach});
    if (town.map() == WellsTown) sights.push_back({Well, BodysReach});
    for (const game::NpcRow& person : town.tables().TB_npc) {
        if (person.sceneId != std::to_string(town.map())) continue;
        const Point place = person.position;
        // The hero's spot is 130 to the left of the person, or to the right if reversed. For a
        // person at 1000 with depth 160 it is 870: a walker at 800 is refused at depth 150 but not
        // at 170.
        const float listener = person.isReverse ? TalkingDistance : -TalkingDistance;
        sights.push_back({place.x, BodysReach});
        sights.push_back({place.x + listener, BodysReach, place.y});
    }
    for (const Role* const visitor : town.visitors()) {
        sights.push_back({visitor->where.position.x, BodysReach});
    }
    for (const Stroller* const other : peopleOf(town)) {
        // Others count where they are going, not where they are. His own place is left out, or it
        // would bar him from standing near it.
        if (other->id != stroller.id) sights.push_back({other->to.x, other->reach()});
    }
    return sights;
}

bool Strollers::isSeen(int town) const {
    // A role that is still loading the town counts too, so nobody is taken from a street about to
    // be shown.
    return std::ranges::any_of(mServer.rolesInPlay(), [town](const Role* role) {
        return role->where.place != nullptr && role->where.place->map() == town;
    });
}

Point Strollers::someDoor(const Place& town) {
    const std::vector<float> doors = doorsOf(town);
    if (doors.empty()) return withinMap(town.tables(), town.map(), {0, ArrivalDepth});
    // Only the x of a door is used; the depth is the one at which clients put newcomers.
    return {mChance.oneOf(doors), ArrivalDepth};
}

std::vector<Strollers::Stroller*> Strollers::peopleOf(const Place& town) {
    std::vector<Stroller*> people;
    for (Stroller& one : mAbout) {
        // The order of `mAbout` is kept, so the last one is the latest to have come.
        if (one.town == town.map()) people.push_back(&one);
    }
    return people;
}

Value Strollers::recordOf(const Place& town, const Stroller& stroller) const {
    const int direction = stroller.facesLeft() ? Place::FacingLeft : Place::FacingRight;
    Value record =
        town.sceneRecordOf(stroller.id, stroller.positionAt(mServer.seconds()), direction);
    // The scene record names his mount, so for those on foot it is cleared.
    if (!stroller.isRiding) record.at(Place::MountsOfRecord).set("cur_mount_id", 0);
    return record;
}

}  // namespace practice
