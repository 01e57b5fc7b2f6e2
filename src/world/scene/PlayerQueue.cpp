/*
 * Keeps a list of the other players and puts them on the stage through loadOne, one per call.
 * Messages about a player go to his list entry, to his figure on the stage, or to both, depending
 * on where he is. On a fight map an entry is dropped once its player is placed; elsewhere it
 * stays, and loadOne uses it again when his figure has been removed.
 */
#include "src/world/scene/PlayerQueue.h"

#include <algorithm>

#include "src/base/NotifyMgr.h"
#include "src/base/PlayerSettings.h"
#include "src/base/Tips.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

namespace {

/// Newcomers stand in one line, whatever their record says.
constexpr float ArrivalDepth = 150;

}  // namespace

void PlayerQueue::add(const Player::Record& record) {
    // A fresh record also clears the move and the hp that were kept with the old one.
    if (Listed* listed = find(record.id)) {
        *listed = {record};
    } else {
        mListed.push_back({record});
    }
}

void PlayerQueue::move(const MoveRecord& move) {
    Listed* listed = find(move.id);
    if (listed != nullptr) listed->move = move.point;
    if (Player* player = mMap.stage().getPlayer(move.id)) {
        if (listed != nullptr) listed->record.position = move.point;
        player->moveActionInstance.moveToReported(move.point);
    }
}

void PlayerQueue::remove(std::int64_t id) {
    forget(id);
    const Player* const player = mMap.stage().getPlayer(id);
    if (player == nullptr) return;
    // His team would wonder where he is; after the victory all go.
    if (mMap.sceneType == SCENE_TYPE_MUTL && !mMap.stage().hasEctypeResult()) {
        the<Tips>().showRoleTips({{player->shownName.value_or(""), colors::Yellow}, {" 已离开"}},
                                 LongTip);
    }
    // Listeners are told before the figure is removed, so they can still find it on the stage.
    const std::string entityId = entityIdOf(ENTITYTYPE::PLAYER, id);
    the<NotifyMgr>().push(fight::PlayerLeft, Value::table({{"entityId", entityId}}));
    mMap.stage().removeEntity(entityId);
}

void PlayerQueue::update(std::int64_t id, const std::optional<HaloData>& halo,
                         const std::optional<MountData>& mounts) {
    if (Player* player = mMap.stage().getPlayer(id)) {
        if (halo) player->setHaloData(*halo);
        // Who gets on or off a mount stops for it.
        if (mounts && player->mountData.cur_mount_id != mounts->cur_mount_id) {
            player->setMountData(*mounts);
        }
    }
    if (Listed* listed = find(id)) {
        if (halo) listed->record.haloData = *halo;
        if (mounts) listed->record.mountData = *mounts;
    }
}

void PlayerQueue::keepHp(const HpRecord& hp) {
    if (Listed* listed = find(hp.id)) listed->hp = hp;
}

void PlayerQueue::loadOne() {
    MapStage& stage = mMap.stage();
    // Skips those who already stand there, as in town they remain listed.
    const auto next = std::ranges::find_if(
        mListed, [&](const Listed& listed) { return !stage.getPlayer(listed.record.id); });
    if (next == mListed.end() || !hasRoom()) return;

    // Off the list first: one who cannot be made must not keep all others waiting.
    Listed taken = std::move(*next);
    // Kept as an index, because the erase invalidates `next`.
    const auto place = next - mListed.begin();
    mListed.erase(next);
    taken.record.position.y = ArrivalDepth;
    if (addEntity(stage, taken.record) == nullptr) return;
    // Goes back to its old place in the line, without move and hp. This has to come before move()
    // below, which writes the target into the new entry for his next arrival.
    if (!stage.isFightType()) mListed.insert(mListed.begin() + place, {taken.record});
    if (taken.move) move({taken.record.id, *taken.move});
    // Only now is there a figure that can take the hp kept while he waited.
    if (taken.hp) mMap.updateEntityHp(ENTITYTYPE::PLAYER, *taken.hp);
}

bool PlayerQueue::hasRoom() const {
    // Nobody walks into a cut-scene.
    if (isPlotOn()) return false;
    if (!isPlayerCountSetValid(mMap.sceneType)) return true;
    // The hero is one of them.
    const auto shown = std::ssize(mMap.stage().getEntitiesByType(ENTITYTYPE::PLAYER));
    // With a setting of 5, a count of 5 is the hero and four others, so one more may come; at 6 it
    // is full.
    return the<SceneMgr>().isShowOtherPlayer && shown <= the<PlayerSettings>().screenPlayerNum;
}

PlayerQueue::Listed* PlayerQueue::find(std::int64_t id) {
    const auto found =
        std::ranges::find(mListed, id, [](const Listed& listed) { return listed.record.id; });
    return found == mListed.end() ? nullptr : &*found;
}

void PlayerQueue::forget(std::int64_t id) {
    std::erase_if(mListed, [id](const Listed& listed) { return listed.record.id == id; });
}

}  // namespace game
