// A role's halo, kept as "halo": {step, lev, exp, cur_halo_id}.

#include "practice/bag/Belongings.h"
#include "practice/growth/Tracks.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "src/rules/growth/GrowthRecords.h"

namespace practice {

namespace {

using game::HaloData;
using game::HaloRow;

Value haloValue(const HaloData& halo) {
    return Value::table({{"step", halo.step},
                         {"lev", halo.lev},
                         {"exp", halo.exp},
                         {"cur_halo_id", halo.cur_halo_id}});
}

void tellHalo(Role& role) {
    role.push(protocolno::HALO_UPDATE, haloValue(HaloData::of(role.kept("halo"))));
}

// Every change during the game ends here, so that the client's halo follows the kept one.
void keepHalo(Role& role, const HaloData& halo) {
    role.keep("halo", haloValue(halo));
    tellHalo(role);
}

/// Experience beyond a level counts for the next, and is lost at the top.
void climb(const game::Tables& tables, const HaloRow* level, HaloData& halo) {
    // `level` must be the row that the halo stands on, and ids must follow one another. With 270
    // experience and steps of 100 and 150 it climbs twice and keeps 20.
    while (const HaloRow* next = tables.TB_halo.find(level->id + 1)) {
        if (halo.exp < level->up_exp) return;
        halo = {next->step, next->lev, halo.exp - level->up_exp, halo.cur_halo_id};
        level = next;
    }
    halo.exp = 0;
}

void trainHalo(Role& role, const Request& request) {
    const game::Tables& tables = role.tables();
    HaloData halo = HaloData::of(role.kept("halo"));
    const HaloRow* level = game::haloRowOf(tables, halo);
    // Checked before anything is spent: at the top climb() would throw the new experience away.
    if (level == nullptr || level->up_items.empty() || !tables.TB_halo.find(level->id + 1)) {
        return request.reply(msgno::GROWTH_AT_TOP);
    }
    const game::ItemCount& cost = level->up_items.front();
    const auto stones = tables.TB_halo_item.byId();
    // The stone is sought by its `item_id`, since the rows of TB_halo_item have ids of their own.
    const auto stone = std::ranges::find(stones, cost.id, &game::HaloItemRow::item_id);
    Belongings items(role);
    // The stone's row is looked for first, so an item without one costs nothing. All refusals lie
    // before this spending or are its own failure.
    if (stone == stones.end() || !items.spend({cost.id}, cost.count)) {
        return request.reply(msgno::GROWTH_NOT_ITEM);
    }
    const int times =
        isLucky(role, (*stone)->halo_times_probability.parts) ? (*stone)->halo_times : 1;
    // The whole cost counts: 5 stones of 10 experience at double luck give 100. The cast comes
    // first so that the product is reckoned in 64 bits.
    const std::int64_t gained = std::int64_t{(*stone)->halo_exp} * cost.count * times;
    halo.exp += gained;
    climb(tables, level, halo);
    items.settle();
    // The reply names what was gained, while the update from keepHalo() carries the experience
    // left after climbing.
    Value news = Value::table({{"exp", gained}});
    if (times > 1) news.set("times", times);
    request.reply(msgno::SUCCESS, news);
    keepHalo(role, halo);
}

void showHalo(Role& role, const Request& request) {
    HaloData halo = HaloData::of(role.kept("halo"));
    const HaloRow* look = role.tables().TB_halo.find(whole(request.payload["halo_id"]));
    // Hiding passes the same test as showing, so the request must name a look that the role has
    // reached even then.
    if (look == nullptr || !look->has_halo || !halo.hasReached(*look)) {
        return request.reply(msgno::HALO_NOT_REACHED);
    }
    const bool isShown = whole(request.payload["show"]) == 1;
    // 0 stands for no look shown.
    halo.cur_halo_id = isShown ? look->id : 0;
    request.reply(msgno::SUCCESS, Value::table({{"show", isShown ? 1 : 0}}));
    keepHalo(role, halo);
}

/// He has yet to choose his look, and carries stones to go on.
void kindleHalo(Role& role) {
    const game::Tables& tables = role.tables();
    // usualHalo() would pick the latest look reached; the 0 takes that choice back.
    const Value halo = usualHalo(tables, role.level()).set("cur_halo_id", 0);
    role.keep("halo", halo);
    constexpr int Trainings = 60;
    Belongings items(role);
    // The stones are those of the row he stands on, enough for 60 trainings at its cost.
    if (const HaloRow* level = game::haloRowOf(tables, HaloData::of(halo)))
        items.provide(level->up_items, Trainings);
    items.keep();
}

}  // namespace

Value usualHalo(const game::Tables& tables, int level) {
    constexpr int FirstAtLevel = 44;
    constexpr int RowsALevel = 2;
    HaloData halo;
    for (const HaloRow* row : tables.TB_halo.inOrder()) {
        // When levelsOfTraining() gives 50, rows up to id (50 - 44) * 2 + 3 = 15 count; at 42 the
        // limit is -1 and the halo stays as it began. Breaking off relies on rising ids.
        if (row->id > (levelsOfTraining(level) - FirstAtLevel) * RowsALevel + 3) break;
        // Each row overwrites the one before, so the last one stays, a third of the way to the
        // next. A row without a look of its own hands on the latest look.
        halo = {row->step, row->lev, row->up_exp / 3, row->has_halo ? row->id : halo.cur_halo_id};
    }
    return haloValue(halo);
}

void addHalo(Features& features) {
    features.atLogin(tellHalo);
    features.atOutfit(kindleHalo);
    features.inGame(protocolno::HALO_UP, trainHalo);
    features.inGame(protocolno::HALO_USE_HALO, showHalo);
}

}  // namespace practice
