/*
 * Puts called monsters on the stage and ties deeds to the death of a role. A node leaves its deed
 * as a hook with the role, and the hook acts when the dying movement completes: it calls new
 * monsters or kills those that belong to the role.
 */
#include "src/world/ai/nodes/Minions.h"

#include <cmath>

#include "src/world/ai/library/Drawing.h"
#include "src/world/ai/nodes/Chance.h"
#include "src/world/entity/Teams.h"
#include "src/world/ground/Ground.h"
#include "src/world/role/Monster.h"

namespace game {

using engine::Point;

namespace {

// A square that reaches 75 to each side of the dead.
constexpr engine::Rect AroundTheDead{-75, -75, 150, 150};

BTNode registerAtDeath(Role& role, std::function<void()> atDeath) {
    // The flag lives in the node, so a further tick adds no second hook; otherwise the deed would
    // be done once for every tick.
    return bt::deed([&role, atDeath = std::move(atDeath), isRegistered = false]() mutable {
        if (std::exchange(isRegistered, true)) return;
        role.addAnimationCompleteHook([atDeath](const std::string& movement) {
            if (movement == ROLEACTION_DIE) atDeath();
        });
    });
}

/// Nobody is called into a wall, where he could neither move nor be reached.
Point minionsPlace(const Role& caller, Point wanted) {
    const TileHandler& tiles = caller.stage().ground().tiles();
    const auto index = [](float at, int size) {
        // Rounds down and not towards zero: with tiles of 32, -10 belongs to tile -1, while a
        // plain cast would give 0.
        return static_cast<int>(std::floor(at / static_cast<float>(size)));
    };
    const Tile tile{index(wanted.x, tiles.tileWidth()), index(wanted.y, tiles.tileHeight())};
    return tiles.isBlockTile(tile) ? caller.position() : tiles.getPoint(tile, POINTTYPE::RIGHTUP);
}

}  // namespace

Monster* callMinion(Role& caller, int monsterId, Point place, std::optional<double> hp,
                    double life) {
    Stage& stage = caller.stage();
    if (!hasRoomForMinion(stage)) return nullptr;
    const auto minion = Monster::create(stage, {.id = getLocalEntityId(),
                                                .monsterId = monsterId,
                                                .position = minionsPlace(caller, place),
                                                .direction = caller.direction(),
                                                .hp = hp});
    if (!minion) return nullptr;
    stage.addEntity(minion);
    // With a life of 0 no timer is set. The timer runs on the ground and holds the minion weakly,
    // as he may be gone before it ends.
    if (life > 0) {
        const auto expire = [called = Noticed(minion.get())] {
            Entity* entity = called.get();
            if (entity != nullptr && !entity->isDead()) entity->updateInfoInstance.dealDie();
        };
        stage.getGround().runAction(
            engine::act::sequence(engine::act::wait(life), engine::act::call(expire)));
    }
    return minion.get();
}

// `row` is read only at the death, so it must live until then.
BTNode BTRegisterDieCallMonsters(Blackboard& board, const MonsterRow& row) {
    return registerAtDeath(board.model, [&role = board.model, &row] {
        for (const CallAtDeath& call : row.deadCallMoster) {
            for (int left = call.count; left > 0; --left) {
                const Point place = getRandomPos({AroundTheDead}, role.position());
                // A refusal, for want of room or for an unknown monster, ends this entry; the next
                // one is still tried.
                if (callMinion(role, call.monster, place, {}, call.life) == nullptr) break;
            }
        }
    });
}

BTNode BTRegisterDieRemoveAllBelongEntitys(Blackboard& board) {
    return registerAtDeath(board.model, [&role = board.model] {
        for (Entity* entity : role.stage().getEntities()) {
            auto* minion = dynamic_cast<Monster*>(entity);
            if (minion != nullptr && minion->motherEntityId == role.entityId && !minion->isDead()) {
                minion->updateInfoInstance.dealDie();
            }
        }
    });
}

}  // namespace game
