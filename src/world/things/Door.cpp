/*
 * Shows a door as shut or open by the movement it plays, and announces it when it opens. Both ways
 * to an open door, being created active and activate(), meet in showState(), so `mIsActive` has to
 * be set before that is called.
 */
#include "src/world/things/Door.h"

#include "engine/base/Log.h"
#include "src/base/NotifyMgr.h"
#include "src/world/entity/FightEvents.h"

namespace game {

namespace {

constexpr const char* DoorShut = "close";
constexpr const char* DoorOpening = "open1";
constexpr const char* DoorOpen = "open2";

}  // namespace

std::shared_ptr<Door> Door::create(Stage& stage, const DoorRecord& record) {
    const DoorRow* row = engine::the<Tables>().TB_door.find(record.doorId);
    if (!row) {
        engine::log::complain("There is no door " + std::to_string(record.doorId) + ".");
        return nullptr;
    }
    auto door = engine::make<Door>(stage, *row, record.isActive);
    door->init({.armatureRes = row->armatureId, .position = record.position});
    return door;
}

Door::Door(Stage& stage, const DoorRow& row, bool isActive)
    : Entity(stage, ENTITYTYPE::DOOR, row.id), mRow(row), mIsActive(isActive) {
    team = ENTITYTEAM::PEACE;
}

void Door::onEnter() {
    Entity::onEnter();
    showState();
}

void Door::activate() {
    if (mIsActive) return;
    mIsActive = true;
    showState();
}

void Door::showState() {
    playActionInstance.playMovementName(mIsActive ? DoorOpening : DoorShut);
    // A door that enters the stage already open is announced too.
    if (mIsActive) {
        engine::the<NotifyMgr>().push(fight::DoorOpened, engine::Value::table({{"doorId", id}}));
    }
}

void Door::animationCompleteEvent(const std::string& movement) {
    // The opening runs into the open movement, which is started again each time it ends.
    if (movement == DoorOpening || movement == DoorOpen) {
        playActionInstance.playMovementName(DoorOpen);
    }
}

}  // namespace game
