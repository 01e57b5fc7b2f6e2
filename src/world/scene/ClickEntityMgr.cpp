/*
 * Follows a touch from the NPC it began on to its end, and starts the talk if it ends on him. The
 * touch lives in selectedEntityId alone: onTouchBegan sets it, onTouchCancelled clears it. The NPC
 * is looked up by that id whenever he is tinted, so he may vanish meanwhile.
 */
#include "src/world/scene/ClickEntityMgr.h"

#include "engine/base/Log.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/world/entity/AnimationBoxMgr.h"
#include "src/world/role/Npc.h"
#include "src/world/scene/SceneGuests.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

Npc* ClickEntityMgr::getEntity(Point point) const {
    for (Entity* npc : the<SceneMgr>().getEntitiesByType(ENTITYTYPE::NPC)) {
        for (const Rect& body : AnimationBoxMgr::getWorldBoxs(*npc)) {
            if (body.contains(point)) return static_cast<Npc*>(npc);
        }
    }
    return nullptr;
}

void ClickEntityMgr::npcDeal(const Npc& npc, bool opensUi) {
    the<ClickEntityMgr>().mIsTalkBehind = !opensUi;
    the<GnetMgr>().send(protocolno::COMMON_SCENE_QUERY_NPC,
                        Value::table({{"npc_id", npc.npcId}, {"open_ui", opensUi ? 1 : 0}}));
}

bool ClickEntityMgr::onTouchBegan(Point point) {
    // Takes the tint off an earlier selection, which could not be found again once its id is
    // overwritten.
    onTouchCancelled();
    const Npc* npc = getEntity(point);
    if (npc == nullptr) return false;
    selectedEntityId = npc->entityId;
    tintSelected(true);
    return true;
}

bool ClickEntityMgr::onTouchMoved(Point point) {
    if (selectedEntityId.empty()) return false;
    tintSelected(isOnSelected(point));
    return true;
}

bool ClickEntityMgr::onTouchEnded(Point point) {
    if (isOnSelected(point)) {
        log::debug("你点击了实体" + selectedEntityId);
        // Never null here, as isOnSelected has just found an NPC at this point.
        const Npc& npc = *getEntity(point);
        auto* finder = follower<WayFinder>();
        // The server is asked directly only if there is no finder or it declines to lead him.
        if (finder == nullptr || !finder->leadToTalk(npc.npcId)) npcDeal(npc);
    }
    // A touch released beside the NPC still counts as taken, because it had begun on one.
    return onTouchCancelled();
}

bool ClickEntityMgr::onTouchCancelled() {
    if (selectedEntityId.empty()) return false;
    tintSelected(false);
    selectedEntityId.clear();
    return true;
}

bool ClickEntityMgr::isOnSelected(Point point) const {
    const Npc* npc = getEntity(point);
    return npc != nullptr && npc->entityId == selectedEntityId;
}

void ClickEntityMgr::tintSelected(bool isTinted) const {
    Entity* npc = the<SceneMgr>().getEntity(selectedEntityId);
    if (npc == nullptr) return;
    if (isTinted) {
        npc->selected();
    } else {
        npc->unselected();
    }
}

}  // namespace game
