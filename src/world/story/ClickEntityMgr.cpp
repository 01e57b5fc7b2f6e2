/*
 * Follows one touch from its beginning on an NPC to its end, and tints that NPC as long as the
 * finger is on him. A tap that ends on him either sends the hero walking, when a quest waits
 * there, or asks the server at once. The answer comes back later through responsePlot, which
 * decides by the scene, the hero's movement and the open windows whether it is still wanted.
 */
#include "src/world/story/ClickEntityMgr.h"

#include "engine/base/Log.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Screens.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/world/entity/AnimationBoxMgr.h"
#include "src/world/role/Npc.h"
#include "src/world/role/Player.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/story/FindWayMgr.h"

namespace game {

using namespace engine;

void ClickEntityMgr::registerMsg() {
    the<GnetMgr>().reg(protocolno::COMMON_SCENE_NPC_RESULT,
                       callback<&ClickEntityMgr::responsePlot>(this));
}

// Where bodies overlap, the first one in the scene's list is taken.
Npc* ClickEntityMgr::getEntity(Point point) const {
    for (Entity* npc : the<SceneMgr>().getEntitiesByType(ENTITYTYPE::NPC)) {
        for (const Rect& body : AnimationBoxMgr::getWorldBoxs(*npc)) {
            if (body.contains(point)) return static_cast<Npc*>(npc);
        }
    }
    return nullptr;
}

void ClickEntityMgr::npcDeal(const Npc& npc, bool opensUi) {
    // The answer is judged by this flag, which belongs to the latest question: asking again before
    // an answer comes changes how that answer is treated.
    the<ClickEntityMgr>().mIsTalkBehind = !opensUi;
    the<GnetMgr>().send(protocolno::COMMON_SCENE_QUERY_NPC,
                        Value::table({{"npc_id", npc.npcId}, {"open_ui", opensUi ? 1 : 0}}));
}

void ClickEntityMgr::responsePlot(const Value& message) {
    // Nobody in town talks into a fight, or on the way there.
    const SceneMgr& scenes = the<SceneMgr>();
    if (scenes.getSceneType() != SCENE_TYPE_TOWN &&
        !scenes.getNpcById(whole(message["p"]["npc_id"])))
        return;
    // Whoever walks off after a quest's talk has heard enough.
    const Player* hero = scenes.getCurrentPlayer();
    // Led walks don't count here, only those that the player steers himself.
    const bool isSteered = hero != nullptr && hero->moveActionInstance.isActiveMove();
    if (isSteered && mIsTalkBehind) return;
    Screens& screens = the<Screens>();
    // Has to be read before the new window opens below, or it would find that one and close a
    // window after a first answer too.
    const bool isTalking = screens.getUIByType("UINpcDialogue") != nullptr;
    if (message["p"]["functionType"].whole() == 0 && isTalking) {
        return screens.closeIfOpen("PlotDialogue");
    }
    screens.openByType("UINpcDialogue", message["p"]);
    // Whoever didn't wait for a late answer has begun the talk anew, or one with somebody else.
    const std::optional<TaskWayData>& way = the<FindWayMgr>().getFindWayData();
    // Without a goal nobody else can be meant, so the quest's window may close.
    const bool isWithAnother = way && way->npcId != whole(message["p"]["npc_id"]);
    // The goal goes together with the window, so that the hero is not led back to a talk that is
    // over.
    if (mIsTalkBehind && !isWithAnother && screens.getUIByType("UIFindNpc") != nullptr) {
        screens.closeIfOpen("UIFindNpc");
        the<FindWayMgr>().cleanWayData();
    }
    // Somebody who is tapped twice answers twice. This closes the window that was opened first.
    if (isTalking) screens.closeIfOpen("UINpcDialogue");
}

bool ClickEntityMgr::onTouchBegan(Point point) {
    // A touch that never ended would otherwise leave its NPC tinted, since only one id is
    // remembered.
    onTouchCancelled();
    const Npc* npc = getEntity(point);
    if (npc == nullptr) return false;
    selectedEntityId = npc->entityId;
    tintSelected(true);
    return true;
}

bool ClickEntityMgr::onTouchMoved(Point point) {
    // Once begun on an NPC, the touch stays taken even when the finger slides off him; it only
    // loses the tint.
    if (selectedEntityId.empty()) return false;
    tintSelected(isOnSelected(point));
    return true;
}

bool ClickEntityMgr::onTouchEnded(Point point) {
    if (isOnSelected(point)) {
        log::debug("你点击了实体" + selectedEntityId);
        // There is somebody at this point, as isOnSelected has just found him with the same
        // search.
        const Npc& npc = *getEntity(point);
        if (!the<FindWayMgr>().leadToTalk(npc.npcId)) npcDeal(npc);
    }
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
    // Looked up by id each time, because he may have left the scene while the finger was down.
    Entity* npc = the<SceneMgr>().getEntity(selectedEntityId);
    if (npc == nullptr) return;
    if (isTinted) {
        npc->selected();
    } else {
        npc->unselected();
    }
}

}  // namespace game
