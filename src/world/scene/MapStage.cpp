#include "src/world/scene/MapStage.h"

#include "src/base/Screens.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/world/ai/AiMgr.h"
#include "src/world/entity/FightHud.h"
#include "src/world/role/Monster.h"
#include "src/world/role/Player.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneScreens.h"

namespace game {

using namespace engine;

int MapStage::getSceneId() const {
    return mMap.sceneId;
}

SceneType MapStage::getSceneType() const {
    return static_cast<SceneType>(mMap.sceneType);
}

bool MapStage::hasEctypeResult() const {
    return mMap.ectypeResult || openScreen<Node>("UILabyrinthWin") != nullptr;
}

Rect MapStage::view() const {
    return mMap.camera().view();
}

void MapStage::playEffectShack(float x, float y, float seconds) {
    mMap.camera().playEffectShack(x, y, seconds);
}

void MapStage::showForeground(bool isShown) {
    mMap.layers().setShowForeGround(isShown);
    if (auto* hud = follower<FightHud>()) hud->setHudVisible(isShown && !isPlotOn());
}

std::vector<Entity*> MapStage::getEntitiesByType(ENTITYTYPE type) const {
    std::vector<Entity*> entities = getEntities();
    std::erase_if(entities, [type](const Entity* entity) { return entity->entityType != type; });
    return entities;
}

Player* MapStage::getPlayer(std::int64_t id) const {
    return static_cast<Player*>(getEntity(entityIdOf(ENTITYTYPE::PLAYER, id)));
}

Player* MapStage::hero() const {
    return static_cast<Player*>(getCurrentPlayer());
}

void MapStage::applyAutoFight(bool rebind) const {
    if (!isFightType() || getSceneType() == SCENE_TYPE_ARENA) return;
    if (auto* hud = follower<SceneHud>()) hud->autoFight(rebind);
}

void MapStage::wasAdded(Element& element) {
    // What somebody lets loose while a cut-scene hides him is hidden with him.
    const Entity* const owner = element.getBelongEntity();
    if (owner != nullptr && !owner->isVisible()) element.setAllVisible(false);
    const bool isPlayer = element.entityType == ENTITYTYPE::PLAYER;
    // A cut-scene goes on without the map's things, which may come after it has begun, and without
    // a hero who rises meanwhile.
    if (isPlotOn() && (isPlayer || element.entityType == ENTITYTYPE::BARRIER)) {
        element.setAllVisible(false);
    }
    if (!isPlayer) return;
    applyAutoFight(true);
    if (&element != getCurrentPlayer()) return letFight(static_cast<Player&>(element));
    if (!isPlotOn()) mMap.camera().bindView(element.entityId);
    if (auto* hud = follower<SceneHud>()) hud->handOverHero();
}

/// Of what another player does, the server tells only where he is.
void MapStage::letFight(Player& other) const {
    if (!isSharedFight(getSceneType()) || isLocalEntity(other.id) || other.isDead()) return;
    // Until his client says more, he is where he was added.
    other.moveActionInstance.moveToReported(other.position());
    the<AiMgr>().bindMate(other);
}

void MapStage::hasLeft(Element& element) {
    // Minions, of which the server knows nothing, and allies count for no goal; nor does whoever
    // makes room for a newer one of his id.
    const auto* monster = dynamic_cast<const Monster*>(&element);
    if (!monster || isLocalEntity(monster->id) || monster->team != ENTITYTEAM::MONSTER) return;
    if (!monster->isDead()) return;
    if (auto* hud = follower<SceneHud>()) hud->updateMonsterDieCount();
}

}  // namespace game
