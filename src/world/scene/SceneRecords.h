#pragma once

#include <cstdint>
#include <optional>

#include "engine/data/Value.h"
#include "src/world/scene/EntityData.h"

namespace game {

class TileHandler;

// The server tells of entities in records whose slots are known by their place. Each reader here
// gives none, and writes one line into the log, for a record that does not say who it is about or
// where he stands, or that names a row which the tables don't have. Whoever comes without hit
// points has all of them.

/// [id, hp, killed]
struct HpRecord {
    std::int64_t id = 0;
    double hp = 0;
    /// The blow that deserves the slow motion.
    bool isKill = false;
};

/// [id, x, y]
struct MoveRecord {
    std::int64_t id = 0;
    engine::Point point;
};

/// [id, name, profession, level, vip, x, y, direction, hp, worn, hero books, skills, halo, mounts,
/// slot levels]
std::optional<Player::Record> readPlayerRecord(const engine::Value& record, SceneType sceneType);
/// [id, monster id, hp, tile x, tile y, direction]
std::optional<Monster::Record> readMonsterRecord(const engine::Value& record,
                                                 const TileHandler& tiles);
/// [id, barrier id, anything, tile x, tile y, direction]
std::optional<BarrierRecord> readBarrierRecord(const engine::Value& record,
                                               const TileHandler& tiles);
/// [id, NPC id]
std::optional<Npc::Record> readNpcRecord(const engine::Value& record);
/// Also a heal: [id, amount].
std::optional<HpRecord> readHpRecord(const engine::Value& record);
std::optional<MoveRecord> readMoveRecord(const engine::Value& record);
/// A bare id.
std::optional<std::int64_t> readServerId(const engine::Value& id);
std::optional<int> readDoorId(const engine::Value& id);

}  // namespace game
