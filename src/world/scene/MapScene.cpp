#include "src/world/scene/MapScene.h"

#include "engine/armature/ArmatureCache.h"
#include "src/base/config.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/world/ai/AiMgr.h"
#include "src/world/entity/AnimationBoxMgr.h"
#include "src/world/entity/FlyBloodSprite.h"
#include "src/world/scene/NameTags.h"
#include "src/world/scene/SceneGuests.h"
#include "src/world/scene/SceneScreens.h"
#include "src/world/things/BarrierCreateListener.h"
#include "src/world/things/DropItemMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr int MapRootZ = -10;
constexpr int VictoryZ = 10000;

constexpr int StepsBetweenLoads = 2;
/// Half a second for who reads them, however slowly the fight goes.
constexpr int StepsBetweenNames = 20;
constexpr int StepsOfANameTurn = 80;
constexpr double LowFrequencySeconds = 10 * Director::StepSeconds;
/// A little less, since steps do not add up exactly.
constexpr double GridEventSeconds = 0.5 - 1e-6;

}  // namespace

std::shared_ptr<MapScene> MapScene::create(int sceneId) {
    const SceneRow* row = the<Tables>().TB_scene.find(sceneId);
    const auto* groundRow = the<Tables>().ScenesGridAndDistributeData.find(sceneId);
    if (row == nullptr || groundRow == nullptr) return nullptr;
    const std::optional<MapLayout> layout = MapLayout::read(groundRow->mapId);
    if (!layout) return nullptr;

    auto map = make<MapScene>(*row, *groundRow, *layout);
    the<SceneScreens>().initMain(map.get());
    the<SceneScreens>().initTipsLayer(*map);
    map->startFightManagers();
    return map;
}

MapScene::MapScene(const SceneRow& row, const ScenesGridAndDistributeDataRow& groundRow,
                   const MapLayout& layout)
    : GameScene(row.scene_type),
      sceneId(row.id),
      mGroundRow(groundRow),
      mStage(make<MapStage>(*this, groundRow)),
      mLayers(make<MapLayers>(layout, mStage)),
      mCamera(*mLayers, *mStage, layout.startPoint, layout.beginPoint),
      mDoors(*this, groundRow.doorDistributeData),
      mTileAreas(groundRow) {
    setName(layout.name);
    // What a shake throws about, while the camera stays as it is.
    Node* root = add(make<Node>(), MapRootZ);
    root->setContentSize(Director::DesignSize);
    root->addChild(mLayers);
    addChild(make<BarrierCreateListener>(*mStage));
}

void MapScene::startFightManagers() {
    the<AiMgr>().destroy();
    // A world boss waits for the end of the countdown that the HUD shows.
    if (sceneType != SCENE_TYPE_WORLDBOSS) the<AiMgr>().start();
    the<DropItemMgr>().destroy();
    if (mStage->isFightType()) the<DropItemMgr>().start(*mStage);
}

void MapScene::onEnterFinished() {
    setUpdate([this](float seconds) { updateWithHighFrequency(seconds); });
    mLowFrequency.start([this](double seconds) { updateWithLowFrequency(seconds); },
                        LowFrequencySeconds);
}

void MapScene::onExitBegins() {
    stopUpdate();
    mLowFrequency.stop();
}

void MapScene::updateWithHighFrequency(float seconds) {
    mStage->updateEntities(seconds);
    mCamera.checkBindView(seconds);
    mDoors.update();
    checkLoadEntity();
    auto* arena = follower<ArenaFight>();
    if (arena != nullptr && sceneType == SCENE_TYPE_ARENA) arena->updateRival(seconds);
    // Who watches a cut-scene can't step off a trap, and who has won need not.
    if (!isPlotOn() && !mStage->hasEctypeResult()) mStage->detectHits();
    if (the<Config>().IS_BOXSHOW && mStage->isFightType()) {
        mBoxes.drawBox(*mStage, AnimationBoxMgr::getBoxesToDraw(*mStage));
    }
    // A cut-scene may begin with the last blow, but not with its numbers.
    mStage->moveFlyingNumbers(isPlotOn() ? FlyBloodSprite::FLYTIME : seconds);
    mSlowMotion.update();
    if (++mNameSteps % StepsBetweenNames == 0) {
        settleNames(mStage->getEntities(), mNameSteps / StepsOfANameTurn);
    }
}

void MapScene::updateWithLowFrequency(double seconds) {
    checkGridEvent(seconds);
    if (mStage->isFightType()) the<DropItemMgr>().checkIsPlayerPickUpDropItem();
}

void MapScene::checkLoadEntity() {
    if (++mStepsSinceLoad < StepsBetweenLoads) return;
    mStepsSinceLoad = 0;
    mMonsters.loadOne();
    mPlayers.loadOne();
}

void MapScene::checkGridEvent(double seconds) {
    const Player* hero = mStage->hero();
    if (hero == nullptr) return;
    mSecondsSinceGridEvent += seconds;
    if (mSecondsSinceGridEvent < GridEventSeconds) return;
    mSecondsSinceGridEvent = 0;
    const Tile tile = mStage->ground().tiles().getTilePoint(hero->position());
    mTileAreas.checkNormalEvent(tile);
}

void MapScene::addLocalBarriers() {
    for (const auto& [tile, place] : mGroundRow.barrierDistributeData) {
        const BarrierRow* row = the<Tables>().TB_barrier.find(place.id);
        if (row == nullptr || row->isCanBeDestroy) continue;
        addEntity(*mStage,
                  BarrierRecord{getLocalEntityId(), place.id,
                                mStage->ground().tiles().getPoint(tile, POINTTYPE::RIGHTUP),
                                static_cast<ELEMENTDIRE>(place.direc)});
    }
}

bool MapScene::updateEntityHp(ENTITYTYPE type, const HpRecord& record) {
    Entity* entity = mStage->getEntity(entityIdOf(type, record.id));
    if (entity == nullptr) return false;
    if (record.isKill && record.hp <= 0 && !entity->isDead()) mSlowMotion.slowPlay(*entity);
    entity->updateInfoInstance.updateHp(record.hp);
    return true;
}

void MapScene::bindViewToCurrentPlayer(double seconds) {
    const Player* hero = mStage->hero();
    if (hero == nullptr) return;
    if (victioryArmature) return viewVictory(*hero);
    mCamera.bindView(hero->entityId, seconds);
}

void MapScene::viewVictory(const Player& hero) {
    constexpr float BesideResult = 400;
    // After a closing cut-scene the view may have the whole map to cross.
    const double seconds = isPlotOn() ? 0 : 0.4;
    const Point middle = hero.position() + Point{gPlayerCenter.x - BesideResult, 0};
    mCamera.bindViewToPoint(middle, seconds);
    // At the ends of a map the figure does the rest of the way.
    const float place = BesideResult - mCamera.offsetFor(middle.x);
    victioryArmature->stopAllActions();
    victioryArmature->runAction(act::moveTo(seconds, {place, victioryArmature->y()}));
}

Armature* MapScene::addVictoryEntity(const std::string& armature) {
    Player* hero = mStage->hero();
    const auto figure = the<ArmatureCache>().create(armature);
    if (hero == nullptr || !figure) return nullptr;
    figure->play(ROLESTATE_VICTORY);
    figure->setScaleX(hero->facingSign());
    figure->setPosition(hero->position());
    hero->setVisible(false);
    // Whoever has outlived the victory would walk about before it, the hero's own shadow too.
    for (Entity* one : mStage->getEntities()) {
        const bool isInHisWay = one->entityType == ENTITYTYPE::MONSTER || one->iSCloned;
        if (isInHisWay && !one->isDead()) one->setAllVisible(false);
    }
    victioryArmature = mStage->add(figure, VictoryZ);
    // A closing cut-scene shows what it wants, and asks for the hero when it is over.
    if (!isPlotOn()) viewVictory(*hero);
    return figure.get();
}

}  // namespace game
