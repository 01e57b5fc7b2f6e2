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

void tellHalo(Session& session) {
    session.push(protocolno::HALO_UPDATE, haloValue(HaloData::of(session.kept("halo"))));
}

void keepHalo(Session& session, const HaloData& halo) {
    session.keep("halo", haloValue(halo));
    tellHalo(session);
}

/// Experience beyond a level counts for the next, and is lost at the top.
void climb(const game::Tables& tables, const HaloRow* level, HaloData& halo) {
    while (const HaloRow* next = tables.TB_halo.find(level->id + 1)) {
        if (halo.exp < level->up_exp) return;
        halo = {next->step, next->lev, halo.exp - level->up_exp, halo.cur_halo_id};
        level = next;
    }
    halo.exp = 0;
}

void trainHalo(Session& session, const Request& request) {
    const game::Tables& tables = session.tables();
    HaloData halo = HaloData::of(session.kept("halo"));
    const HaloRow* level = game::haloRowOf(tables, halo);
    if (level == nullptr || level->up_items.empty() || !tables.TB_halo.find(level->id + 1)) {
        return session.reply(request, msgno::GROWTH_AT_TOP);
    }
    const game::ItemCount& cost = level->up_items.front();
    const auto stones = tables.TB_halo_item.byId();
    const auto stone = std::ranges::find(stones, cost.id, &game::HaloItemRow::item_id);
    Belongings items(session);
    if (stone == stones.end() || !items.spend({cost.id}, cost.count)) {
        return session.reply(request, msgno::GROWTH_NOT_ITEM);
    }
    const int times =
        isLucky(session, (*stone)->halo_times_probability.parts) ? (*stone)->halo_times : 1;
    const std::int64_t gained = std::int64_t{(*stone)->halo_exp} * cost.count * times;
    halo.exp += gained;
    climb(tables, level, halo);
    items.settle();
    session.reply(request, msgno::SUCCESS, Value::table({{"times", times}, {"exp", gained}}));
    keepHalo(session, halo);
    tellOfNewPower(session);
}

void showHalo(Session& session, const Request& request) {
    HaloData halo = HaloData::of(session.kept("halo"));
    const HaloRow* look = session.tables().TB_halo.find(whole(request.payload["halo_id"]));
    if (look == nullptr || !look->has_halo || !halo.hasReached(*look)) {
        return session.reply(request, msgno::HALO_NOT_REACHED);
    }
    const bool isShown = whole(request.payload["show"]) == 1;
    halo.cur_halo_id = isShown ? look->id : 0;
    session.reply(request, msgno::SUCCESS, Value::table({{"show", isShown ? 1 : 0}}));
    keepHalo(session, halo);
}

/// He has yet to choose his look, and carries stones to go on.
void kindleHalo(Session& session) {
    const game::Tables& tables = session.tables();
    const Value halo = usualHalo(tables, session.level()).set("cur_halo_id", 0);
    session.keep("halo", halo);
    constexpr int Trainings = 60;
    Belongings items(session);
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
        if (row->id > (levelsOfTraining(level) - FirstAtLevel) * RowsALevel + 3) break;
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
