#include "src/state/copies/CacheLevelClearing.h"

#include "engine/armature/ArmatureCache.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Screens.h"
#include "src/net/GnetMgr.h"
#include "src/net/PushResult.h"
#include "src/net/protocolno.h"
#include "src/rules/items/ItemCatalogue.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/state/role/DTRole.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

namespace {

/// The last blow plays out before the result.
constexpr double ResultDelay = 2;
constexpr int ReturningBoss = 4;
constexpr int Professions = 3;

std::vector<ItemCount> itemsOf(const Value& list) {
    std::vector<ItemCount> items;
    for (const auto& [place, item] : list.entries()) {
        items.push_back({whole(item[1]), whole(item[2])});
    }
    return items;
}

Settlement settlementOf(const Value& record) {
    Settlement settlement{.map_id = whole(record["map_id"]),
                          .money = record["money"].whole(),
                          .expGain = record["expGain"].whole(),
                          .SP = record["SP"].whole(),
                          .rewardsTable = {},
                          .soulTable = itemsOf(record["soulTable"]),
                          .chapter_reward = itemsOf(record["chapter_reward"]),
                          .reward_first = itemsOf(record["reward_first"]),
                          .dieCount = whole(record["dieCount"]),
                          .time = whole(record["time"]),
                          .laster_kill_player_name = record["laster_kill_player_name"].text(),
                          .world_boss_time_over = record["world_boss_time_over"].flag()};
    if (record["rewardsTable"].isTable()) {
        settlement.rewardsTable = itemsOf(record["rewardsTable"]);
    }
    return settlement;
}

/// The number of the world boss that lives on this map; 0 for none.
int bossOf(int mapId) {
    int boss = 0;
    for (const WorldbossRow* row : the<Tables>().TB_worldboss.inOrder()) {
        if (row->mapID == mapId) boss = row->id;
    }
    return boss;
}

std::string gainsText(const Settlement& settlement) {
    std::string text;
    const auto add = [&text](std::int64_t amount, const char* name) {
        if (amount == 0) return;
        if (text.empty()) text = "您获得了";
        text += std::to_string(amount) + name;
    };
    add(settlement.money, "金币");
    add(settlement.expGain, "经验");
    add(settlement.SP, "真气");
    return text;
}

std::string itemsText(const std::vector<ItemCount>& items) {
    std::string text;
    for (const ItemCount& item : items) {
        const std::string name = ItemCatalogue().getName(item.id);
        if (!name.empty()) text += std::to_string(item.count) + name;
    }
    return text;
}

}  // namespace

void CacheLevelClearing::registerMsg() {
    the<GnetMgr>().reg(protocolno::COMMON_ECTYPE_RESULT,
                       callback<&CacheLevelClearing::recvData>(this));
}

void CacheLevelClearing::recvData(const Value& message) {
    if (!isPushGood(message, "CacheLevelClearing请求失败")) return;
    auto* scene = follower<RunningScene>();
    engine::Scene* const root = the<engine::Director>().scene();
    if (scene == nullptr || root == nullptr) return;
    const Settlement settlement = settlementOf(message["p"]);

    scene->setEctypeResult(true);
    the<Screens>().closeConfirm();
    the<NotifyMgr>().push(WON);
    if (isSceneOfType(SCENE_TYPE_WORLDBOSS) && bossOf(settlement.map_id) == ReturningBoss) {
        setData(settlement);
    } else {
        scene->slowPlay();
    }
    // The scene's own time, which the slow motion stretches.
    root->runAction(engine::act::sequence(
        engine::act::wait(ResultDelay), engine::act::call(engine::whileAlive(this, [=, this] {
            // It was told twice.
            if (the<Screens>().getUIByType("UILevelClearing") || mClosingScene.get() == root)
                return;
            setData(settlement);
            if (!isSceneOfType(SCENE_TYPE_WORLDBOSS) && !isSceneOfType(SCENE_TYPE_SOCIATYFIGHT)) {
                showVictory();
            }
        }))));
}

void CacheLevelClearing::showVictory() {
    const int profession = the<DTRole>().profession;
    if (profession < 1 || profession > Professions) return;
    const std::string armature = "victoryaction" + std::to_string(profession);
    const std::string path = "res/role/victory/" + armature + "/" + armature + ".export";
    const engine::Weak<engine::Scene> asked(the<engine::Director>().scene());
    the<engine::ArmatureCache>().addInBackground(
        path, engine::whileAlive(this, [=] {
            // The player may have left meanwhile.
            if (asked && asked.get() == the<engine::Director>().scene()) {
                the<RunningScene>().addVictoryEntity(armature);
            }
            the<engine::ArmatureCache>().remove(path);
        }));
}

void CacheLevelClearing::setData(const Settlement& settlement) {
    mSettlement = settlement;
    // The result is shown once the closing cut-scene is over.
    auto* plots = follower<Plots>();
    if (plots != nullptr && plots->hasOpenPlot(settlement.map_id, Plots::END)) {
        mClosingScene = the<engine::Director>().scene();
    } else {
        showResult();
    }
}

void CacheLevelClearing::showResult() {
    mClosingScene = {};
    if (!isSceneOfType(SCENE_TYPE_WORLDBOSS)) {
        the<Screens>().closeConfirm();
        the<Screens>().openByType("UILevelClearing");
    } else if (mSettlement) {
        tellWorldBoss();
    }
}

void CacheLevelClearing::tellWorldBoss() {
    const std::string killed = "世界boss被" + mSettlement->laster_kill_player_name + "击杀!";
    ConfirmContent content;
    content.isCancelEnabled = false;
    if (bossOf(mSettlement->map_id) != ReturningBoss) {
        content.textContent =
            (mSettlement->world_boss_time_over ? "世界boss未在有效时间内击杀!" : killed) + " " +
            gainsText(*mSettlement);
    } else if (!mSettlement->rewardsTable) {
        content.textContent = "活动已结束,返回主城！";
    } else {
        the<NotifyMgr>().push(BOSS_RETURNS);
        the<RunningScene>().setEctypeResult(false);
        content.textContent = killed + "您获得了" + itemsText(*mSettlement->rewardsTable);
        content.isConfirmEnabled = false;
        content.delayTime = 2;
        the<Screens>().openConfirm("提示", content);
        return;
    }
    the<Screens>().openConfirm("提示", content, callback<&CacheLevelClearing::leave>(this));
}

/// Back to town: that is where the server sends whoever names no map.
void CacheLevelClearing::leave() {
    the<GnetMgr>().send(protocolno::COMMON_SCENE_CHANGE);
}

}  // namespace game
