/*
 * Carries changes in the caches over to the hero on the running map, and answers what is asked
 * through the RunningScene service. After init has lent the object and registered its callbacks,
 * an event makes the matching handler read the caches afresh and write into the hero whom SceneMgr
 * names at that moment. No hero is remembered here, so a change of map needs no new registration.
 */
#include "src/world/scene/CacheFollower.h"

#include <algorithm>

#include "src/base/NotifyMgr.h"
#include "src/state/attributes/PlayerAttributes.h"
#include "src/state/growth/HeroBookMgr.h"
#include "src/state/growth/UIHaloMgr.h"
#include "src/state/growth/UIMountMgr.h"
#include "src/state/role/DTRole.h"
#include "src/state/skills/CacheSkill.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneGuests.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/scene/SceneScreens.h"

namespace game {

using namespace engine;

namespace {

constexpr int SkillRemindZ = 101;

Entity* playerOnMap(std::int64_t playerId) {
    return the<SceneMgr>().getEntity(entityIdOf(ENTITYTYPE::PLAYER, playerId));
}

}  // namespace

void CacheFollower::init() {
    Services::lend<RunningScene>(*this);
    NotifyMgr& events = the<NotifyMgr>();
    for (const char* event :
         {DTRole::CHANGED, DTRole::STRENGTH_CHANGED, CacheSkill::RAISED, UIHaloMgr::UPDATED,
          UIMountMgr::UPDATED, HeroBookMgr::ACTIVATED, HeroBookMgr::TRAINED}) {
        events.reg(event, callback<&CacheFollower::updateCurrentPlayerAttirubte>(this));
    }
    // The halo's UPDATED thus has two handlers, one for the attributes and one for the look. A
    // mount's attributes follow UPDATED, but its look follows SADDLED.
    events.reg(UIHaloMgr::UPDATED, callback<&CacheFollower::setHaloData>(this));
    events.reg(UIMountMgr::SADDLED, callback<&CacheFollower::setMountData>(this));
}

int CacheFollower::getSceneType() const {
    const MapScene* map = the<SceneMgr>().getMap();
    return map ? map->sceneType : GameScene::NoType;
}

// True means that a notice is there, be it new or from before; false that hero, HUD or notice was
// missing. The hero's skillRemindInstance is what keeps a second one from being added.
bool CacheFollower::addSkillRemind() {
    Player* hero = the<SceneMgr>().getCurrentPlayer();
    auto* hud = follower<SceneHud>();
    if (hero == nullptr || hud == nullptr) return false;
    if (hero->skillRemindInstance) return true;
    const std::shared_ptr<Node> notice = hud->createSkillRemind();
    if (!notice) return false;
    notice->setPosition({Director::DesignSize.width / 2, Director::DesignSize.height / 2});
    hero->skillRemindInstance = the<SceneMgr>().getScene()->add(notice, SkillRemindZ);
    return true;
}

void CacheFollower::addBuffs(std::int64_t playerId, const std::vector<ServerBuff>& buffs) {
    if (Entity* player = playerOnMap(playerId)) player->buffInfoInstance.addServerBuffs(buffs);
}

void CacheFollower::removeBuffs(std::int64_t playerId, const std::vector<int>& buffIds) {
    if (Entity* player = playerOnMap(playerId)) player->buffInfoInstance.removeBuffs(buffIds);
}

void CacheFollower::updateCurrentPlayerAttirubte() {
    Player* hero = the<SceneMgr>().getCurrentPlayer();
    // Without the role's record he stays as the scene has made him. What a login brings piece by
    // piece is no rise.
    const DTRole& role = the<DTRole>();
    // With a hero on the map a known level is enough; without one, mFight must also be other than
    // 0.
    if (role.mLevel <= 0 || (hero == nullptr && role.mFight == 0)) return;
    const OriginAttributeSet origin = getCurrentPlayerStaticOrginAttribute();
    if (hero != nullptr) {
        hero->orginAttribute = origin;
        const std::vector<Attr> changed = the<AttributeMgr>().updateAttribute(
            hero->attribute, hero->professionId, origin, hero->buffAttribute);
        // The hero keeps his speed in a field of its own beside the attribute table, so it is
        // copied over when updateAttribute lists it as changed.
        if (std::ranges::count(changed, Attr::speed) > 0) {
            hero->speed = hero->attribute[Attr::speed];
        }
    }
    // Runs without a hero as well, since it needs nothing but the origin set.
    updateCurrentFighting(origin);
}

void CacheFollower::setHaloData() {
    Player* hero = the<SceneMgr>().getCurrentPlayer();
    if (hero != nullptr) hero->setHaloData(the<UIHaloMgr>().haloData);
}

void CacheFollower::setMountData() {
    Player* hero = the<SceneMgr>().getCurrentPlayer();
    if (hero == nullptr) return;
    // Must be read before setMountData, which ends his run; afterwards his state would no longer
    // tell that he was on his way.
    const bool isOnHisWay =
        hero->state == ROLESTATE_RUN && !hero->moveActionInstance.isActiveMove();
    hero->setMountData(the<UIMountMgr>().mountData);
    // He has stopped for it, maybe on his way to a quest's goal.
    auto* finder = follower<WayFinder>();
    if (isOnHisWay && finder != nullptr) finder->setOutAgain();
}

}  // namespace game
