#pragma once

#include "src/state/followers/SceneFollowers.h"

namespace game {

/// Does to the running map and to the hero on it what the caches ask for. Without a map, or
/// without a hero, nothing happens.
class CacheFollower : public RunningScene, public CurrentPlayer {
public:
    int getSceneType() const override;
    void setEctypeResult(bool isOver) override;
    void slowPlay() override;
    void addVictoryEntity(const std::string& armature) override;
    bool addSkillRemind() override;
    void addBuffs(std::int64_t playerId, const std::vector<ServerBuff>& buffs) override;
    void removeBuffs(std::int64_t playerId, const std::vector<int>& buffIds) override;

    void updateCurrentPlayerAttirubte() override;
    void setHaloData(const HaloData& halo) override;
    void setMountData(const MountData& mounts) override;
};

}  // namespace game
