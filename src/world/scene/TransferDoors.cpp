/*
 * Watches the hero's way over door tiles and lets a door act after a short fade. `update` looks at
 * the tiles he crossed, `checkTransferDoorEvent` decides by `mState` whether a door may act,
 * `showCurPlayerTransferEffect` starts the fade and a delayed call, and `pass` does what the type
 * of door asks. The delay and the later retry are tagged actions on the map, so they can be found
 * or stopped by tag. The way finder has a say twice, since a guided hero may only be crossing a
 * door or may already have a goal.
 */
#include "src/world/scene/TransferDoors.h"

#include "engine/scene/Actions.h"
#include "src/base/NotifyMgr.h"
#include "src/base/Screens.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/scene/EntityData.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneGuests.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/scene/SceneScreens.h"

namespace game {

using namespace engine;

namespace {

constexpr double SecondsUntilDoorActs = 1.2;
constexpr double SecondsUntilNextTry = 10;
constexpr int PassingTag = 1;
constexpr int NextTryTag = 2;
/// Of the hero's parts.
constexpr int FadingTag = 3;

// Takes a maker of actions instead of an action, so that each part runs one of its own. Parts that
// he lacks are null and passed over. The fade before is stopped first, or two would pull at the
// same opacity.
void fade(Player& hero, const std::function<ActionPtr()>& fading) {
    Node* const parts[] = {&hero.display(), hero.nameLabel(), hero.shadow(),
                           hero.mountEffectInstance.armature(), hero.haloEffectInstance.armature()};
    for (Node* part : parts) {
        if (part == nullptr) continue;
        part->stopAction(FadingTag);
        part->runAction(fading(), FadingTag);
    }
}

// The door acts after 1.2 seconds, in the dark between 0.8 and 1.8. If he stays on this map he is
// back in sight at 2.3 without further help.
void fadeThroughDoor(Player& hero) {
    fade(hero, [] { return act::sequence(act::fadeOut(0.8), act::wait(1), act::fadeIn(0.5)); });
}

bool isOnlyCrossed(const DoorRow& door) {
    const auto* finder = follower<WayFinder>();
    return finder != nullptr && finder->leadsPast(door);
}

}  // namespace

// `mPlaces` refers to the caller's list, which must outlive this object. A tile listed for two
// doors belongs to the later one.
TransferDoors::TransferDoors(MapScene& map, const std::vector<DoorPlace>& places)
    : mMap(map), mPlaces(places) {
    for (const DoorPlace& place : places) {
        for (const Tile tile : place.grids) mDoorOfTile[tile] = place.id;
    }
}

void TransferDoors::addDoors() {
    for (const DoorPlace& place : mPlaces) {
        addEntity(mMap.stage(), DoorRecord{.doorId = place.id, .position = place.pos});
    }
}

// Ids without a door on this map are skipped, so the arrow takes the first door found, in the
// order of the list.
void TransferDoors::activeDoors(const std::vector<int>& doorIds) {
    const Door* first = nullptr;
    for (const int id : doorIds) {
        Door* door = getDoor(id);
        if (door == nullptr) continue;
        door->activate();
        if (first == nullptr) first = door;
    }
    if (first != nullptr) mArrow.leadTo(first->position());
}

Door* TransferDoors::getDoor(int doorId) const {
    return static_cast<Door*>(mMap.stage().getEntity(entityIdOf(ENTITYTYPE::DOOR, doorId)));
}

std::optional<int> TransferDoors::getTransferDoorId(Tile tile) const {
    const auto found = mDoorOfTile.find(tile);
    return found == mDoorOfTile.end() ? std::nullopt : std::optional(found->second);
}

// Blocked tiles are left out, so that the point can be stood on. The choice is the middle of the
// sorted list, not of the area: of five tiles the one at index 2.
std::optional<Point> TransferDoors::getPointByDoorId(int doorId) const {
    const TileHandler& tiles = mMap.stage().ground().tiles();
    std::vector<Tile> own;
    for (const auto& [tile, id] : mDoorOfTile) {
        if (id == doorId && !tiles.isBlockTile(tile)) own.push_back(tile);
    }
    if (own.empty()) return std::nullopt;
    return tiles.getPoint(own[own.size() / 2], POINTTYPE::CENTER);
}

void TransferDoors::update() {
    mArrow.update();
    const Player* hero = mMap.stage().hero();
    // Forgetting the place keeps a hero who reappears elsewhere from being swept over all the
    // doors in between.
    if (hero == nullptr || hero->isDead()) return mLastPlace.reset();
    const TileHandler& tiles = mMap.stage().ground().tiles();
    const Point place = hero->position();
    const Point way = place - mLastPlace.value_or(place);
    mLastPlace = place;
    // Whoever is fast crosses several tiles in a step.
    const int looks = 1 + static_cast<int>(lengthOf(way)) / tiles.tileWidth();
    // Looks run from the oldest point to the present one. With tiles 40 wide and a way of 100
    // there are 3 looks, at 67, 33 and 0 behind him, so the gap stays below a tile's width.
    for (int left = looks - 1; left >= 0; --left) {
        const float share = static_cast<float>(left) / static_cast<float>(looks);
        checkTransferDoorEvent(tiles.getTilePoint(place - way * share));
    }
}

// Leaving door tiles arms the doors again, except after a door to another map, where the first
// line ends everything. Stepping from one door's tile straight onto another's does not arm.
void TransferDoors::checkTransferDoorEvent(Tile tile) {
    if (mState == State::LeadsAway) return;
    const std::optional<int> doorId = getTransferDoorId(tile);
    if (!doorId) {
        mState = State::Armed;
        return;
    }
    const Door* door = getDoor(*doorId);
    if (mState != State::Armed || door == nullptr || !door->isActive()) return;
    // The state stays Armed here, so the door acts in a later step if he is still in it when the
    // screen closes.
    if (isOnlyCrossed(door->row()) || the<Screens>().isAnyOpen()) return;
    if (mMap.action(PassingTag) != nullptr) {
        // He has stepped out and in again while he was fading.
        mState = State::WaitsForHeroToStepOut;
        return;
    }
    const bool leadsAway = door->row().doorType == DoorRow::DoorTypeIs::scene;
    mState = leadsAway ? State::LeadsAway : State::WaitsForHeroToStepOut;
    showCurPlayerTransferEffect(door->row());
}

// Arms the door and leaves the rest to the next `update`. While a passage is under way nothing
// changes, as that one will act anyway.
void TransferDoors::actAgain(int doorId) {
    const Player* hero = mMap.stage().hero();
    if (mState == State::WaitsForHeroToStepOut && hero != nullptr &&
        getTransferDoorId(hero->tilePoint()) == doorId && !mMap.action(PassingTag)) {
        mState = State::Armed;
    }
}

void TransferDoors::onChangeRefused() {
    if (mState != State::LeadsAway) return;
    mState = State::WaitsForHeroToStepOut;
    // A countdown from an earlier refusal would otherwise end too soon and cut the new ten seconds
    // short.
    mMap.stopAction(NextTryTag);
    mMap.runAction(act::sequence(act::wait(SecondsUntilNextTry), act::call([this] {
                                     if (mState == State::WaitsForHeroToStepOut)
                                         mState = State::Armed;
                                 })),
                   NextTryTag);
}

void TransferDoors::showCurPlayerTransferEffect(const DoorRow& door) {
    the<NotifyMgr>().push(fight::DoorEntered);
    if (auto* hud = follower<SceneHud>()) hud->releaseStick();
    if (Player* hero = mMap.stage().hero()) fadeThroughDoor(*hero);
    // Runs 1.2 seconds later, so the hero is looked up afresh, as his figure may have gone. The
    // row is held by reference and has to last that long.
    const auto passAlive = [this, &door] {
        Player* hero = mMap.stage().hero();
        // He may have been sent elsewhere meanwhile, and is to be seen on his way.
        if (isOnlyCrossed(door)) {
            if (hero != nullptr) fade(*hero, [] { return act::fadeIn(0.2); });
            return;
        }
        const bool isReading = the<Screens>().isAnyOpen();
        if (hero != nullptr && !hero->isDead() && !isReading) return pass(door);
        // Dead, gone or reading: the door does not act now, but may try again if he still stands
        // in it.
        mState = State::Armed;
    };
    mMap.runAction(act::sequence(act::wait(SecondsUntilDoorActs), act::call(passAlive)),
                   PassingTag);
}

// The goal of a guided walk spares the player the question: a chapter door lets the finder choose
// from its list, and a world map door switches straight to the goal. If the goal is the present
// scene, the world map opens as it does without one. These two types leave the state waiting for
// him to step out, so closing the screen does not open it again at once.
void TransferDoors::pass(const DoorRow& door) {
    auto* finder = follower<WayFinder>();
    const std::optional<int> goal = finder ? finder->targetSceneId() : std::nullopt;
    switch (door.doorType) {
        case DoorRow::DoorTypeIs::scene: the<SceneMgr>().switchTo(door.targetLevel); break;
        case DoorRow::DoorTypeIs::chapter:
            if (goal) {
                finder->doorToTarget(door.charpterList);
            } else {
                const std::vector<Value> ids(door.charpterList.begin(), door.charpterList.end());
                the<Screens>().openByType("UITollgate",
                                          Value::table({{"chapters", Value::list(ids)}}));
            }
            break;
        case DoorRow::DoorTypeIs::worldMap:
            if (goal && *goal != the<SceneMgr>().getSceneId()) {
                the<SceneMgr>().switchTo(*goal);
            } else {
                the<Screens>().openByType("UIWorldMap");
            }
            break;
    }
}

}  // namespace game
