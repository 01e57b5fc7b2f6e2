#pragma once

#include "engine/base/Callback.h"
#include "src/state/followers/SceneFollowers.h"

namespace game {

/// Does to the running map and to the hero on it what the caches ask for or tell of. Without a map,
/// or without a hero, nothing happens.
class CacheFollower : public RunningScene, public engine::Owner {
public:
    /// Serves the caches from now on. Whoever shows what the hero's attributes have become follows
    /// them after this.
    void init();

    int getSceneType() const override;
    bool addSkillRemind() override;
    void addBuffs(std::int64_t playerId, const std::vector<ServerBuff>& buffs) override;
    void removeBuffs(std::int64_t playerId, const std::vector<int>& buffIds) override;

private:
    void updateCurrentPlayerAttirubte();
    void setHaloData();
    void setMountData();
};

}  // namespace game
