/*
 * Turns the server's drop messages into DropItem entities and has the living hero pick up those
 * within reach. A message is read in two steps: dropperOf() finds who on the stage has dropped
 * something, and lootIn() flattens the payload into single Loot values, each of which becomes one
 * entity at the dropper's position. registerMsg() brings the messages in, but they are ignored
 * until start() has given a stage.
 */
#include "src/world/things/DropItemMgr.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "src/base/GeometryHelpers.h"
#include "src/base/NumberHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/world/entity/StageFloor.h"
#include "src/world/things/DropItem.h"

namespace game {

using engine::the;
using engine::Value;

namespace {

constexpr double PickUpInterval = 0.3;

// The monster's number goes first; the barrier's is read just when there is none.
Entity* dropperOf(const Stage& stage, const Value& payload) {
    const Value& monster = payload["monster_system_id"];
    const Value& number = monster.isNothing() ? payload["barrier_system_id"] : monster;
    const auto type = monster.isNothing() ? ENTITYTYPE::BARRIER : ENTITYTYPE::MONSTER;
    return stage.getEntity(entityIdOf(type, number.whole(-1)));
}

/// Adds what one number stands for: an amount, or that many pieces.
void addLoot(std::vector<Loot>& all, const DropItemBehaviorRow& kind, int key, const Value& number,
             bool isCount) {
    const double amount = number.number(-1);
    const bool isKnown =
        kind.relatedTableName.empty() || the<Tables>().related(kind.relatedTableName).has(key);
    // A number that cannot be read counts as -1 and fails here; the negated comparison also turns
    // away NaN. A count needs no upper limit, as the loop below stops at MostDropsOfAPush.
    if (!isKnown || !(amount >= 0) || (!isCount && amount > LargestAmount)) {
        return engine::log::complain("A drop of the kind " + kind.id + " cannot be read.");
    }
    const double pieces = isCount ? amount : 1;
    // A count of 3 adds three loots of 1, an amount of 500 adds one of 500. The cap holds for the
    // whole message, not for each kind.
    for (int i = 1; i <= pieces && all.size() < DropItemMgr::MostDropsOfAPush; ++i) {
        all.emplace_back(kind, key, isCount ? 1 : amount);
    }
}

std::vector<Loot> lootIn(const Value& payload) {
    using ValueType = DropItemBehaviorRow::ItemValueTypeIs;
    std::vector<Loot> all;
    for (const auto& [name, granted] : payload.entries()) {
        const DropItemBehaviorRow* kind = the<Tables>().TB_dropItemBehavior.find(name.text());
        if (!kind) continue;
        // A bare number names no row, so the key is 0.
        if (!granted.isTable()) addLoot(all, *kind, 0, granted, false);
        if (kind->itemValueType == ValueType::one) continue;
        for (const auto& [key, number] : granted.entries()) {
            addLoot(all, *kind, whole(key), number, kind->itemValueType == ValueType::byUnit);
        }
    }
    return all;
}

}  // namespace

void DropItemMgr::registerMsg() {
    the<GnetMgr>().reg(protocolno::COMMON_MONSTER_DROP,
                       engine::callback<&DropItemMgr::onServerDropItemCall>(this));
}

void DropItemMgr::start(StageFloor& stage) {
    mStage = &stage;
    // Starting again changes the stage and keeps the timer running.
    if (mPickUp.isRunning()) return;
    mPickUp.start([this](double) { checkIsPlayerPickUpDropItem(); }, PickUpInterval);
}

void DropItemMgr::destroy() {
    mStage.reset();
    mPickUp.stop();
}

void DropItemMgr::onServerDropItemCall(const Value& message) {
    if (!isCallbackSuccess(message) || !mStage) return;
    StageFloor& stage = *mStage.get();
    const Entity* dropper = dropperOf(stage, message["p"]);
    if (!dropper) return;
    for (const Loot& loot : lootIn(message["p"])) {
        // One loot that fails does not take the rest of the message with it.
        the<engine::ErrorTrap>().run("drop", [&] {
            auto drop = DropItem::create(stage, {loot, dropper->entityId, dropper->position()});
            // A cut-scene hides them both until it is over.
            drop->setAllVisible(dropper->isVisible());
            stage.addEntity(std::move(drop));
        });
    }
}

void DropItemMgr::checkIsPlayerPickUpDropItem() {
    const Entity* hero = mStage ? mStage->getCurrentPlayer() : nullptr;
    // A potion would be wasted on the dead.
    if (!hero || hero->isDead()) return;
    for (Entity* entity : mStage->getEntities()) {
        if (entity->entityType != ENTITYTYPE::DROPITEM) continue;
        auto& drop = static_cast<DropItem&>(*entity);
        const double away = distanceBetween(hero->position(), drop.position());
        if (away <= drop.loot().behaviorData->activeRadius) drop.onPlayerPickUp(*hero);
    }
}

}  // namespace game
