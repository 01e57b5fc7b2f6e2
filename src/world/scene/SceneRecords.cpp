/*
 * Turns the slot lists of the server's messages, counted from 1, into typed records. Small helpers
 * judge one value each and answer none for what is missing or out of range; the readers below
 * collect their answers, and one missing essential drops the whole record through `skipRecord`,
 * while lesser slots fall back to a default. Players and moves come in pixels, but monsters and
 * barriers come by tile and need the map's `TileHandler`, so the ground must be there before they
 * are read. Nothing is kept between calls.
 */
#include "src/world/scene/SceneRecords.h"

#include <cmath>
#include <limits>

#include "engine/base/Log.h"
#include "src/base/NumberHelpers.h"
#include "src/base/TableText.h"
#include "src/world/ground/TileHandler.h"

namespace game {

using namespace engine;

namespace {

/// No map comes near these.
constexpr double FarthestPixel = 1e6;
constexpr int FarthestTile = 10'000;

// Returns `nullopt_t` rather than an optional, so that readers of every record type can end with
// `return skipRecord(...)`. The text is cut to 200 characters, because a player's record with all
// that he wears would swamp the log.
std::nullopt_t skipRecord(const std::string& kind, const Value& record) {
    constexpr std::size_t Shown = 200;
    const std::string told = record.isTable() ? table::tostring(record) : record.text();
    log::complain("Bad " + kind + " skipped: " + told.substr(0, Shown));
    return std::nullopt;
}

// What is no number becomes NaN, and NaN fails the comparison just as infinity does, so this one
// test refuses missing, senseless and far too large values. The sign is free: with a limit of 100,
// -100 passes and 100.5 does not.
std::optional<double> numberWithin(const Value& value, double limit) {
    const double number = value.number(std::numeric_limits<double>::quiet_NaN());
    return std::abs(number) <= limit ? std::optional(number) : std::nullopt;
}

// The fallback of -1 makes a missing id fail the same test as a negative one. Ids that count as
// local are refused too, or a message could speak for an entity that the client made for itself.
std::optional<std::int64_t> serverIdIn(const Value& value) {
    const std::int64_t id = value.whole(-1);
    return id >= 0 && !isLocalEntity(id) ? std::optional(id) : std::nullopt;
}

// None is no fault by itself: the player and monster readers pass it on, and only `readHpRecord`
// insists on a number.
std::optional<double> hitPointsIn(const Value& value) {
    return numberWithin(value, LargestAmount);
}

std::optional<Point> pointIn(const Value& x, const Value& y) {
    const auto across = numberWithin(x, FarthestPixel);
    const auto deep = numberWithin(y, FarthestPixel);
    if (!across || !deep) return std::nullopt;
    return Point{static_cast<float>(*across), static_cast<float>(*deep)};
}

// The range is checked before the tile handler sees the numbers, so it gets neither negative tiles
// nor ones beyond 10,000. The point is the tile's RIGHTUP corner, not its middle.
std::optional<Point> tileCornerIn(const Value& x, const Value& y, const TileHandler& tiles) {
    const auto column = wholeIn(x, 0, FarthestTile);
    const auto row = wholeIn(y, 0, FarthestTile);
    if (!column || !row) return std::nullopt;
    return tiles.getPoint({*column, *row}, POINTTYPE::RIGHTUP);
}

// 1 is right; any other number is left, so an odd direction never costs the record.
ELEMENTDIRE facingIn(const Value& direction) {
    return direction.whole() == 1 ? ELEMENTDIRE::RIGHT : ELEMENTDIRE::LEFT;
}

// Should two keys come to the same whole number, the later item replaces the earlier one.
std::map<int, ItemRecord> wornIn(const Value& slots) {
    std::map<int, ItemRecord> worn;
    for (const auto& [slot, item] : slots.entries()) worn[whole(slot)] = ItemRecord::of(item);
    return worn;
}

std::vector<int> skillRowsIn(const Value& list) {
    std::vector<int> rows;
    for (const auto& [place, row] : list.entries()) rows.push_back(whole(row));
    return rows;
}

}  // namespace

// Essential are the id, the position and a figure: a profession for which `getPlayerArmatureId`
// has no name in this type of scene drops the player. A level outside 0 to `LargestCount` is read
// as 1 instead. The fields have to stand in the order in which `Player::Record` declares them,
// which is why slot 12 is read before slot 10.
std::optional<Player::Record> readPlayerRecord(const Value& record, SceneType sceneType) {
    const auto id = serverIdIn(record[1]);
    const int profession = whole(record[3]);
    const std::string armatureId = getPlayerArmatureId(profession, sceneType);
    const auto position = pointIn(record[6], record[7]);
    if (!id || armatureId.empty() || !position) return skipRecord("player", record);
    return Player::Record{.id = *id,
                          .name = record[2].text(),
                          .professionId = profession,
                          .level = wholeIn(record[4], 0, LargestCount).value_or(1),
                          .vip = whole(record[5]),
                          .armatureId = armatureId,
                          .position = *position,
                          .direction = facingIn(record[8]),
                          .hp = hitPointsIn(record[9]),
                          .skillLevIdsForAi = skillRowsIn(record[12]),
                          .equips = wornIn(record[10]),
                          .expList = heroBookExpOf(record[11]),
                          .haloData = HaloData::of(record[13]),
                          .mountData = MountData::of(record[14]),
                          .equipUpData = EquipUpData::of(record[15])};
}

// The table is asked here, so whoever receives the record can count on a row for its monster id.
// Hit points stand in slot 3, before the tile, but come last in the record.
std::optional<Monster::Record> readMonsterRecord(const Value& record, const TileHandler& tiles) {
    const auto id = serverIdIn(record[1]);
    const int monsterId = whole(record[2]);
    const auto position = tileCornerIn(record[4], record[5], tiles);
    if (!id || !the<Tables>().TB_monster.has(monsterId) || !position) {
        return skipRecord("monster", record);
    }
    return Monster::Record{*id, monsterId, *position, facingIn(record[6]), hitPointsIn(record[3])};
}

std::optional<BarrierRecord> readBarrierRecord(const Value& record, const TileHandler& tiles) {
    const auto id = serverIdIn(record[1]);
    const int barrierId = whole(record[2]);
    const auto position = tileCornerIn(record[4], record[5], tiles);
    if (!id || !the<Tables>().TB_barrier.has(barrierId) || !position) {
        return skipRecord("barrier", record);
    }
    return BarrierRecord{*id, barrierId, *position, facingIn(record[6])};
}

// `Npc::HERO` is let through without a row of its own. The table's keys are text, hence the
// conversion. No position is read.
std::optional<Npc::Record> readNpcRecord(const Value& record) {
    const auto id = serverIdIn(record[1]);
    const int npcId = whole(record[2]);
    const bool isKnown = npcId == Npc::HERO || the<Tables>().TB_npc.has(std::to_string(npcId));
    if (!id || !isKnown) return skipRecord("NPC", record);
    return Npc::Record{.id = *id, .npcId = npcId};
}

// Here the number is the whole message, so a record without it is dropped. In the third slot
// nothing and false both mean no kill, and a heal, which has two slots, therefore never counts as
// one.
std::optional<HpRecord> readHpRecord(const Value& record) {
    const auto id = serverIdIn(record[1]);
    const auto hp = hitPointsIn(record[2]);
    if (!id || !hp) return skipRecord("hit points", record);
    return HpRecord{*id, *hp, !record[3].isNothing() && record[3] != Value(false)};
}

std::optional<MoveRecord> readMoveRecord(const Value& record) {
    const auto id = serverIdIn(record[1]);
    const auto point = pointIn(record[2], record[3]);
    if (!id || !point) return skipRecord("move", record);
    return MoveRecord{*id, *point};
}

std::optional<std::int64_t> readServerId(const Value& id) {
    if (const auto read = serverIdIn(id)) return read;
    return skipRecord("id", id);
}

// `whole` gives a number even for a value that is none; the look into the table then decides
// whether it names a door.
std::optional<int> readDoorId(const Value& id) {
    if (!the<Tables>().TB_door.has(whole(id))) return skipRecord("door", id);
    return whole(id);
}

}  // namespace game
