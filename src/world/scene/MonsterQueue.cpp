/*
 * Feeds monsters to the map's stage, each loadOne call taking at most one from the head of the
 * waiting list. That one either goes straight onto the stage or moves to a second list, from which
 * a delayed action on the map brings it in. updateHp writes into the records of both lists, so a
 * monster appears with the latest value. The last waiting member of a wave goes straight in and
 * sets off the wave's callback.
 */
#include "src/world/scene/MonsterQueue.h"

#include <algorithm>

#include "engine/scene/Actions.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/world/role/FightGuide.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneScreens.h"

namespace game {

using namespace engine;

namespace {

constexpr double StaggerSeconds = 1;

bool hasWalkIn(int monsterId) {
    const std::optional<Entrance>& entrance =
        the<Tables>().TB_monster.find(monsterId)->appearAction;
    return entrance && entrance->kind == Entrance::KindIs::walk;
}

}  // namespace

void MonsterQueue::addWave(int tag, const std::vector<Monster::Record>& monsters) {
    for (const Monster::Record& record : monsters) mWaiting.push_back({record, tag});
}

bool MonsterQueue::updateHp(const HpRecord& hp) {
    const auto isMeant = [&hp](const Coming& one) { return one.record.id == hp.id; };
    for (std::list<Coming>* queue : {&mWaiting, &mWalkingIn}) {
        // An id may be listed twice, so the search runs from the back, and through the waiting
        // list first: the newest record gets the hp.
        const auto latest = std::find_if(queue->rbegin(), queue->rend(), isMeant);
        if (latest == queue->rend()) continue;
        latest->record.hp = hp.hp;
        return true;
    }
    return false;
}

void MonsterQueue::loadOne() {
    if (!isLoadMonster() || mWaiting.empty()) return;
    const Coming next = mWaiting.front();
    // Whoever had his id before makes room for him, and not the other way round.
    enter(next.record.id);
    // The count includes `next` itself, so 1 means that nobody of this wave waits behind it.
    // Walkers of the wave may still be on their way then.
    const bool isLast = std::ranges::count(mWaiting, next.waveTag, &Coming::waveTag) == 1;
    if (!isLast && hasWalkIn(next.record.monsterId)) return walkIn();
    mWaiting.pop_front();
    addEntity(mMap.stage(), next.record);
    if (!isLast) return;
    mStagger = 0;
    addMonstersCallback(next.waveTag);
}

void MonsterQueue::walkIn() {
    mWalkingIn.splice(mWalkingIn.end(), mWaiting, mWaiting.begin());
    // Holds the id, not a place in the list: loadOne may have brought him in earlier, and then
    // enter finds nothing.
    const auto arrive = [this, id = mWalkingIn.back().record.id] { enter(id); };
    mMap.runAction(act::sequence(act::wait(++mStagger * StaggerSeconds), act::call(arrive)));
}

void MonsterQueue::enter(std::int64_t id) {
    const auto next =
        std::ranges::find(mWalkingIn, id, [](const Coming& one) { return one.record.id; });
    if (next == mWalkingIn.end()) return;
    addEntity(mMap.stage(), next->record);
    mWalkingIn.erase(next);
}

bool MonsterQueue::isLoadMonster() {
    if (isPlotOn()) return false;
    auto* guide = follower<FightGuide>();
    return guide == nullptr || !guide->checkIsloadMonster();
}

void MonsterQueue::addMonstersCallback(int waveTag) const {
    if (auto* hud = follower<SceneHud>()) hud->AddCount(waveTag);
    auto* guide = follower<FightGuide>();
    if (guide == nullptr) return;
    if (waveTag == 1) guide->checkWhenSceneGuide(mMap.sceneId);
    if (waveTag == 2) guide->checkSecondMonster();
}

}  // namespace game
