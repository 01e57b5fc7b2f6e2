/*
 * Puts townspeople on the stage at once, or holds them during a cut-scene until checkAddNpcs is
 * called.
 */
#include "src/world/scene/NpcQueue.h"

#include <utility>

#include "src/state/followers/SceneFollowers.h"
#include "src/world/scene/EntityData.h"
#include "src/world/scene/SceneGuests.h"

namespace game {

void NpcQueue::add(const std::vector<Npc::Record>& npcs) {
    if (isPlotOn()) {
        mHeld.insert(mHeld.end(), npcs.begin(), npcs.end());
    } else {
        addNpcs(npcs);
    }
}

void NpcQueue::checkAddNpcs() {
    // The list is emptied before anyone is added, so a second call does not add the same people
    // again.
    if (!mHeld.empty()) addNpcs(std::exchange(mHeld, {}));
}

void NpcQueue::addNpcs(const std::vector<Npc::Record>& npcs) {
    for (const Npc::Record& npc : npcs) addEntity(mStage, npc);
    if (auto* finder = follower<WayFinder>()) finder->autoCheckFindWay();
}

}  // namespace game
