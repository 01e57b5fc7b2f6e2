/*
 * Leads from a won fight to its result. onWon marks the map as decided and, as a rule after
 * ResultDelay, calls show, which either leaves the result to a closing cut-scene or goes on to
 * showResult. A win that is told before there is a map waits in mIsEarly until onArrival runs
 * onWon again. The texts and the choice of message rest on the settlement in the cache, which must
 * have come before.
 */
#include "src/world/scene/CopyEnd.h"

#include <utility>

#include "engine/scene/Actions.h"
#include "src/base/NotifyMgr.h"
#include "src/base/Screens.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/rules/items/ItemCatalogue.h"
#include "src/state/copies/CacheLevelClearing.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/state/role/DTRole.h"
#include "src/world/resources/Figures.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

namespace {

/// The last blow plays out before the result.
constexpr double ResultDelay = 2;
constexpr int ReturningBoss = 4;
constexpr int Professions = 3;

/// The result that came last.
const Settlement& settlement() {
    return *the<CacheLevelClearing>().getLevelClearingTable();
}

/// Whether the boss of this map, of whom each has his own, comes back again and again.
bool isBossReturning() {
    // Stays 0 when no row names the map, which then counts as one whose boss does not return.
    int boss = 0;
    for (const WorldbossRow* row : the<Tables>().TB_worldboss.inOrder()) {
        if (row->mapID == settlement().map_id) boss = row->id;
    }
    return boss == ReturningBoss;
}

/// Whoever only looked on has gained nothing.
std::string gained(const std::string& what) {
    return what.empty() ? what : "您获得了" + what;
}

// Amounts of 0 are left out: 500 money, 0 experience and 20 SP give "您获得了500金币20真气", and three
// zeros give an empty text.
std::string gainsText() {
    std::string text;
    const auto add = [&text](std::int64_t amount, const char* name) {
        if (amount != 0) text += std::to_string(amount) + name;
    };
    add(settlement().money, "金币");
    add(settlement().expGain, "经验");
    add(settlement().SP, "真气");
    return gained(text);
}

std::string itemsText(const std::vector<ItemCount>& items) {
    std::string text;
    for (const ItemCount& item : items) {
        const std::string name = ItemCatalogue().getName(item.id);
        if (!name.empty()) text += std::to_string(item.count) + name;
    }
    return gained(text);
}

}  // namespace

void CopyEnd::init() {
    the<NotifyMgr>().reg(CacheLevelClearing::WON, callback<&CopyEnd::onWon>(this));
}

void CopyEnd::onArrival() {
    // The exchange clears the flag wherever the player has arrived, so an early win is taken up
    // once at most, and is dropped if this is no fight.
    if (std::exchange(mIsEarly, false) && the<SceneMgr>().isFightType()) onWon();
}

void CopyEnd::onWon() {
    MapScene* const map = the<SceneMgr>().getMap();
    mIsEarly = map == nullptr;
    if (mIsEarly) return;
    map->ectypeResult = true;
    the<Screens>().closeConfirm();
    if (map->sceneType == SCENE_TYPE_WORLDBOSS && isBossReturning()) {
        show(*map);
    } else if (const Player* hero = map->stage().hero()) {
        map->slowMotion().slowPlay(*hero);
    }
    // The map runs this itself, which is why it can hold the map by a bare pointer, while
    // whileAlive guards this object.
    const auto end = [this, map] {
        // It was told twice.
        if (the<Screens>().getUIByType("UILevelClearing") || mClosingScene.get() == map) return;
        show(*map);
        if (map->sceneType != SCENE_TYPE_WORLDBOSS && map->sceneType != SCENE_TYPE_SOCIATYFIGHT) {
            showVictory(*map);
        }
    };
    // The scene's own time, which the slow motion stretches.
    map->runAction(act::sequence(act::wait(ResultDelay), act::call(whileAlive(this, end))));
}

void CopyEnd::show(MapScene& map) {
    auto* plots = follower<Plots>();
    if (plots != nullptr && plots->hasOpenPlot(settlement().map_id, Plots::END)) {
        // Also keeps a second report of the same win from calling show again while the cut-scene
        // is pending; showResult clears it.
        mClosingScene = &map;
    } else {
        showResult();
    }
}

void CopyEnd::showResult() {
    mClosingScene = {};
    if (!isSceneOfType(SCENE_TYPE_WORLDBOSS)) {
        the<Screens>().closeConfirm();
        the<Screens>().openByType("UILevelClearing");
    } else {
        tellWorldBoss();
    }
}

void CopyEnd::showVictory(MapScene& map) {
    const int profession = the<DTRole>().profession;
    // Profession 2 reads res/role/victory/victoryaction2/victoryaction2.export; outside 1 to 3 no
    // path is built and nothing is shown.
    if (profession < 1 || profession > Professions) return;
    const std::string armature = "victoryaction" + std::to_string(profession);
    const std::string path = "res/role/victory/" + armature + "/" + armature + ".export";
    whenFigureIsRead(&map, path, [&map, armature] { map.addVictoryEntity(armature); });
}

// Has three outcomes. A boss who does not return, and one who does but without a rewards table,
// end in a message whose confirmation calls leave. With a rewards table the player stays, so that
// branch returns early and passes no callback.
void CopyEnd::tellWorldBoss() {
    const std::string killed = "世界boss被" + settlement().laster_kill_player_name + "击杀!";
    ConfirmContent content;
    content.isCancelEnabled = false;
    if (!isBossReturning()) {
        content.textContent =
            (settlement().world_boss_time_over ? "世界boss未在有效时间内击杀!" : killed) + " " +
            gainsText();
    } else if (!settlement().rewardsTable) {
        content.textContent = "活动已结束,返回主城！";
    } else {
        the<NotifyMgr>().push(BOSS_RETURNS);
        // Takes back what onWon has set, so the map counts as undecided again and DeadEndWatch
        // goes on judging the fight.
        the<SceneMgr>().getMap()->ectypeResult = false;
        content.textContent = killed + itemsText(*settlement().rewardsTable);
        content.isConfirmEnabled = false;
        content.delayTime = 2;
        the<Screens>().openConfirm("提示", content);
        return;
    }
    the<Screens>().openConfirm("提示", content, callback<&CopyEnd::leave>(this));
}

/// Back to town: that is where the server sends whoever names no map.
void CopyEnd::leave() {
    the<GnetMgr>().send(protocolno::COMMON_SCENE_CHANGE);
}

}  // namespace game
