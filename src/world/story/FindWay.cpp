/*
 * Turns the goal that FindWayMgr holds into a walk. In the goal's own scene the hero goes to a
 * door or a person, and elsewhere to the door of the world map. A walk to a person ends in a talk,
 * which is put off and tried again while other windows are open. The goal itself is stored
 * elsewhere, so it has to be set before toFindTargetAction is called.
 */
#include "src/world/story/FindWay.h"

#include "engine/base/Log.h"
#include "engine/scene/Actions.h"
#include "src/base/GeometryHelpers.h"
#include "src/base/Screens.h"
#include "src/state/copies/CacheFuben.h"
#include "src/world/role/Npc.h"
#include "src/world/role/Player.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/story/FindWayMgr.h"
#include "src/world/things/Door.h"

namespace game {

using namespace engine;

namespace {

/// The hero stops so far before a person's face, where neither hides the other.
constexpr float TalkingDistance = 130;
constexpr double TurnDelay = 0.05;
/// Who has no step left to take talks from where he stands, if that is so near.
constexpr double WithinEarshot = 160;

// The first such door in the scene's list, or null.
const DoorRow* getWorldMapDoor() {
    for (const Entity* entity : the<SceneMgr>().getEntitiesByType(ENTITYTYPE::DOOR)) {
        const DoorRow& door = static_cast<const Door*>(entity)->row();
        if (door.doorType == DoorRow::DoorTypeIs::worldMap) return &door;
    }
    log::debug("--------当前地图没有找到世界地图传送门!!!------");
    return nullptr;
}

void walkToDoor(Player& hero, const DoorRow* door) {
    if (door == nullptr) return;
    const std::optional<Point> point = the<SceneMgr>().getPointByDoorId(door->id);
    if (!point) return log::debug("Error:---------当前场景没有任务副本传送门--------");
    the<SceneMgr>().getMap()->doors().actAgain(door->id);
    hero.moveActionInstance.moveTo(*point);
}

/// Nobody is spoken to while he reads or chooses something. The goal is gone when he steers away.
void tryAgainSoon() {
    // Leads back through walkWithinScene into walkToNpc, so this repeats every tenth of a second
    // until the windows are closed or the goal is cleaned away.
    the<SceneMgr>().getMap()->runAction(
        act::sequence(act::wait(0.1), act::call([] { the<FindWayMgr>().autoCheckFindWay(); })));
}

void walkToNpc(Player& hero, const TaskWayData& way) {
    const Npc* npc = the<SceneMgr>().getNpcById(way.npcId);
    if (npc == nullptr) {
        return log::debug("地图==" + std::to_string(the<SceneMgr>().getSceneId()) +
                          "上找不到该NPC==" + std::to_string(way.npcId));
    }
    const float towardsPerson = npc->facingSign();
    // The goal and the person's side are copied, as this runs on arrival, when the manager may
    // have dropped the goal or the person may have left.
    const auto talk = [&hero, way, towardsPerson] {
        // His last stride still turns him the way that he came.
        hero.runAction(act::sequence(act::wait(TurnDelay), act::call([&hero, towardsPerson] {
                                         hero.setDirection(towardsPerson);
                                     })));
        Screens& screens = the<Screens>();
        // The talk is already open; a second arrival must not open it twice.
        if (screens.getUIByType("UIFindNpc") != nullptr) return;
        // The player may have tapped him, or somebody else, on the way.
        screens.closeIfOpen("UINpcDialogue");
        // Asked after the dialogue has been closed, so that only other windows put the talk off.
        if (screens.isAnyOpen()) return tryAgainSoon();
        screens.openByType("UIFindNpc",
                           Value::table({{"taskId", way.taskId}, {"npcId", way.npcId}}));
    };
    // With a sign of 1 and a person at x 500 the hero stops at 370 and then looks to the right,
    // towards him. A sign of -1 puts him at 630, looking left.
    const Point place = npc->position() - Point{towardsPerson * TalkingDistance, 0};
    // False means that no walk has begun, and then talk is not called on arrival. He may be
    // standing there already: 130 away is within the 160 allowed, so the talk begins on the spot.
    if (hero.moveActionInstance.moveTo(place, talk)) return;
    if (distanceBetween(hero.position(), npc->position()) < WithinEarshot) talk();
}

}  // namespace

void FindWay::toFindTargetAction() {
    const std::optional<TaskWayData>& way = the<FindWayMgr>().getFindWayData();
    Player* hero = the<SceneMgr>().getCurrentPlayer();
    if (!way || hero == nullptr) return;
    if (way->targetSceneId == the<SceneMgr>().getSceneId()) {
        walkWithinScene(*way);
    } else {
        walkToDoor(*hero, getWorldMapDoor());
    }
}

void FindWay::findFuben(int levelId) {
    const GamelevelRow* level = the<Tables>().TB_gamelevel.find(levelId);
    if (level == nullptr) return;
    // The target type stays at its default, Scene, which makes walkWithinScene look for a door and
    // not for a person.
    the<FindWayMgr>().setFindWayData(
        {.targetSceneId = level->belongCityId, .targetFubenId = levelId});
    toFindTargetAction();
}

void FindWay::walkWithinScene(const TaskWayData& way) {
    Player* hero = the<SceneMgr>().getCurrentPlayer();
    if (hero == nullptr) return;
    if (way.targetType == TaskWayData::Type::Npc) {
        walkToNpc(*hero, way);
    } else {
        walkToDoor(*hero, the<CacheFuben>().getDoorDataByFubenID(way.targetFubenId));
    }
}

void FindWay::stop() {
    Player* hero = the<SceneMgr>().getCurrentPlayer();
    // Somebody who stands, fights or lies is left alone; stopping all actions would cut those
    // short.
    if (hero == nullptr || hero->state != ROLESTATE_RUN) return;
    hero->stopAllActions();
    // A steered hero keeps his running state, because his own movement goes on.
    if (!hero->moveActionInstance.isActiveMove()) hero->turnTo(ROLESTATE_STAND);
}

}  // namespace game
