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
    for (const Monster::Record& record : monsters) {
        if (!mTold.insert(record.id).second) continue;
        mWaiting.push_back({record, tag});
        mExpected.try_emplace(record.id);
    }
}

void MonsterQueue::keepHp(const HpRecord& hp) {
    const auto expected = mExpected.find(hp.id);
    if (expected != mExpected.end()) expected->second = hp;
}

void MonsterQueue::loadOne() {
    if (!isLoadMonster() || mWaiting.empty()) return;
    const Waiting next = mWaiting.front();
    mWaiting.pop_front();
    if (std::ranges::find(mWaiting, next.waveTag, &Waiting::waveTag) == mWaiting.end()) {
        mStagger = 0;
        addMonster(next.record);
        addMonstersCallback(next.waveTag);
    } else if (hasWalkIn(next.record.monsterId)) {
        mMap.runAction(act::sequence(act::wait(++mStagger * StaggerSeconds),
                                     act::call([this, next] { addMonster(next.record); })));
    } else {
        addMonster(next.record);
    }
}

bool MonsterQueue::isLoadMonster() {
    const auto* plots = follower<Plots>();
    if (plots != nullptr && plots->isPlayState()) return false;
    auto* guide = follower<FightGuide>();
    return guide == nullptr || !guide->checkIsloadMonster();
}

void MonsterQueue::addMonster(const Monster::Record& record) {
    const auto kept = mExpected.extract(record.id);
    addEntity(mMap.stage(), record);
    if (kept && kept.mapped()) mMap.updateEntityHp(ENTITYTYPE::MONSTER, *kept.mapped());
}

void MonsterQueue::addMonstersCallback(int waveTag) const {
    if (auto* hud = follower<SceneHud>()) hud->AddCount(waveTag);
    auto* guide = follower<FightGuide>();
    if (guide == nullptr) return;
    if (waveTag == 1) guide->checkWhenSceneGuide(mMap.sceneId);
    if (waveTag == 2) guide->checkSecondMonster();
}

}  // namespace game
