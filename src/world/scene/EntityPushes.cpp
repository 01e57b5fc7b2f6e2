#include "src/world/scene/EntityPushes.h"

#include "engine/scene/Actions.h"
#include "src/base/NodeHelpers.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Screens.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/state/role/DTRole.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/resources/Figures.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr double SecondsUntilReviveDialog = 1.5;
constexpr const char* RevivalArmature = "13030073";
constexpr int RevivalZ = 10000;

/// The good ones of a list, as `read` gives them.
template <class Reader, class... More>
auto recordsOf(const Value& list, Reader read, const More&... more) {
    std::vector<typename decltype(read(list, more...))::value_type> records;
    for (const auto& [place, slots] : list.entries()) {
        if (auto record = read(slots, more...)) records.push_back(std::move(*record));
    }
    return records;
}

/// None where the server is silent, and then nothing has changed.
template <class Data>
std::optional<Data> toldOf(const Value& fields) {
    return fields.isNothing() ? std::nullopt : std::optional(Data::of(fields));
}

void syncPlayerData(MapScene& map, const Value& data) {
    PlayerQueue& players = map.players();
    const SceneType sceneType = map.stage().getSceneType();
    for (const auto& record : recordsOf(data["add_player"], readPlayerRecord, sceneType)) {
        players.add(record);
    }
    for (const auto& move : recordsOf(data["move_player"], readMoveRecord)) players.move(move);
    for (const auto id : recordsOf(data["del_player"], readServerId)) players.remove(id);
    for (const auto& [place, update] : data["update_player"].entries()) {
        if (const auto id = readServerId(update["player_id"])) {
            players.update(*id, toldOf<HaloData>(update["halo_data"]),
                           toldOf<MountData>(update["mount_data"]));
        }
    }
}

void flashMonsterData(MapScene& map, const Value& wave) {
    const TileHandler& tiles = map.stage().ground().tiles();
    map.monsters().addWave(whole(wave["monster_count"]),
                           recordsOf(wave["monster"], readMonsterRecord, tiles));
}

void flashNpcData(MapScene& map, const Value& list) {
    if (list.isTable()) map.npcs().add(recordsOf(list, readNpcRecord));
}

void flashBarrierData(MapScene& map, const Value& list) {
    MapStage& stage = map.stage();
    for (const auto& record : recordsOf(list, readBarrierRecord, stage.ground().tiles())) {
        addEntity(stage, record);
    }
    if (stage.isFightType()) stage.ground().areas().update();
}

template <ENTITYTYPE Type>
void hpData(MapScene& map, const Value& list) {
    // Nobody dies in a town.
    if (!map.stage().isFightType()) return;
    for (const HpRecord& record : recordsOf(list, readHpRecord)) {
        // The next one of this id may be on his way. A death is his only when nobody stands there.
        const Entity* const former = map.stage().getEntity(entityIdOf(Type, record.id));
        const bool isOfFormer = record.hp <= 0 && former != nullptr && !former->isDead();
        if (Type == ENTITYTYPE::MONSTER && !isOfFormer && map.monsters().updateHp(record)) continue;
        if (map.updateEntityHp(Type, record)) continue;
        if (Type == ENTITYTYPE::PLAYER) map.players().keepHp(record);
    }
}

template <ENTITYTYPE Type>
void showHeals(MapScene& map, const Value& list) {
    for (const HpRecord& heal : recordsOf(list, readHpRecord)) {
        if (Entity* entity = map.stage().getEntity(entityIdOf(Type, heal.id))) {
            entity->showChangeInstance.showLabel(LABELTYPE::ADDHP, heal.hp);
        }
    }
}

void activeDoors(MapScene& map, const Value& list) {
    if (!list.isTable()) return;
    const std::vector<int> doorIds = recordsOf(list, readDoorId);
    auto open = whileAlive(&map, [&map, doorIds] { map.doors().activeDoors(doorIds); });
    auto* plots = follower<Plots>();
    if (plots == nullptr || !plots->hasOpenPlot(map.sceneId, Plots::PROCESS, open)) open();
}

void onCurrentPlayerDie(MapScene& map, const Value& offer) {
    const auto ask = [&map, offer] {
        // Not over a cut-scene, in which his time to answer would run out.
        if (isPlotOn()) return onCurrentPlayerDie(map, offer);
        // A team mate may have won meanwhile, and the dialog would count him out of his reward. Or
        // all is lost, and he must not pay for nothing. Or he has been asked already, or has risen.
        const Player* const hero = map.stage().hero();
        const bool isUp = hero != nullptr && !hero->isDead();
        const bool isSettled = isUp || map.ectypeResult || SceneMgr::isEndOfFightShown();
        if (isSettled) return;
        // Whoever pays for getting up has answered whether to leave.
        the<Screens>().closeConfirm();
        the<Screens>().openByType("UIResurgence", offer);
    };
    map.runAction(act::sequence(act::wait(SecondsUntilReviveDialog), act::call(ask)));
}

Armature* addRevivalLight(Entity& player, const char* movement, int z) {
    const auto light = createArmature(RevivalArmature);
    if (!light) return nullptr;
    registerRemoveAfterArmaturePlayEnd(light.get());
    player.add(light, z)->play(movement);
    return light.get();
}

void onPlayerResurgenced(const Value& message) {
    MapScene* map = the<SceneMgr>().getMap();
    // He who got up in a fight just left has nothing to do in the town.
    if (map == nullptr || !map->stage().isFightType()) return;
    Stage& stage = map->stage();
    const auto record = readPlayerRecord(message["p"], stage.getSceneType());
    auto* player = record ? static_cast<Player*>(addEntity(stage, *record)) : nullptr;
    if (player == nullptr) return;

    addRevivalLight(*player, "action2", -RevivalZ);
    if (Armature* light = addRevivalLight(*player, "action", RevivalZ)) {
        light->setFrameHandler(
            [&stage](Armature&, const FrameEvent&) { stage.playEffectShack(30, 30, 1); });
    }
    the<NotifyMgr>().push(fight::HpOf + player->entityId);
    const auto energy = energyKeysOf(player->professionId);
    if (!player->isCurrent || !energy) return;
    the<DTRole>().mMp = player->attribute[energy->max];
    player->reviseEnergy();
}

/// On a dungeon's later maps the hero has the energy that he left the last one with.
void fightStar(const Value& message) {
    Player* hero = the<SceneMgr>().getCurrentPlayer();
    if (hero != nullptr && message["p"]["first_map"] == Value(false)) hero->reviseEnergy();
}

using MapHandler = void (*)(MapScene&, const Value& payload);

template <MapHandler Handle>
void tellMap(const Value& message) {
    if (!isCallbackSuccess(message)) return;
    if (MapScene* map = the<SceneMgr>().getMap()) Handle(*map, message["p"]);
}

template <MapHandler Handle>
void listenOnMap(int number) {
    the<GnetMgr>().reg(number, callback<&tellMap<Handle>>());
}

}  // namespace

void registerEntityPushes() {
    using namespace protocolno;
    listenOnMap<syncPlayerData>(COMMON_SYNC_DATA);
    listenOnMap<flashMonsterData>(COMMON_FLASH_MONSTER);
    listenOnMap<flashNpcData>(COMMON_FLASH_NPC);
    listenOnMap<flashBarrierData>(COMMON_FLASH_BARRIER);
    listenOnMap<hpData<ENTITYTYPE::MONSTER>>(COMMON_MONSTER_HP);
    listenOnMap<hpData<ENTITYTYPE::PLAYER>>(COMMON_PLAYER_HP);
    listenOnMap<hpData<ENTITYTYPE::BARRIER>>(COMMON_BARRIER_HP);
    listenOnMap<showHeals<ENTITYTYPE::PLAYER>>(COMMON_SCENE_PLAYER_RETURN_HP);
    listenOnMap<showHeals<ENTITYTYPE::MONSTER>>(COMMON_SCENE_MONSTER_RETURN_HP);
    listenOnMap<activeDoors>(COMMON_ACTIVE_DOOR);
    listenOnMap<onCurrentPlayerDie>(COMMON_SCENE_CAN_RESURGENCE);
    // Whatever their result codes say.
    the<GnetMgr>().reg(COMMON_SCENE_REBIRTH_PLAYER, callback<&onPlayerResurgenced>());
    the<GnetMgr>().reg(COMMON_START_GAME, callback<&fightStar>());
}

}  // namespace game
