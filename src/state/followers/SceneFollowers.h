#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "src/base/Follower.h"
#include "src/base/global.h"

namespace game {

// What the caches ask and order of the running scene. As with all followers, the floors above
// provide them, and each of them does nothing while the part that it speaks for is not there.

/// A buff that the server has given to a player.
struct ServerBuff {
    int id = 0;
    /// Seconds left.
    double time = 0;
    int count = 0;

    bool operator==(const ServerBuff&) const = default;
};

class RunningScene {
public:
    virtual ~RunningScene() = default;
    /// One of SceneType; below 0 for a scene without a map.
    virtual int getSceneType() const = 0;

    /// Shows the notice of new skills unless it is there. False without a player to show it to.
    virtual bool addSkillRemind() = 0;

    /// Hands buffs on to the figure of that player, if it is here.
    virtual void addBuffs(std::int64_t playerId, const std::vector<ServerBuff>& buffs) = 0;
    virtual void removeBuffs(std::int64_t playerId, const std::vector<int>& buffIds) = 0;
};

inline bool isSceneOfType(SceneType type) {
    const auto* scene = follower<RunningScene>();
    return scene != nullptr && scene->getSceneType() == type;
}

/// The cut-scenes.
class Plots {
public:
    // When one plays: as the scene opens, before its doors open, before its result.
    static constexpr const char* BEGIN = "beginPlot";
    static constexpr const char* PROCESS = "processPlot";
    static constexpr const char* END = "endPlot";

    virtual ~Plots() = default;
    /// Starts the cut-scene of that kind which the scene has for this role, if there is one left.
    /// `onEnd` is called when it is over, and never when none was started.
    virtual bool hasOpenPlot(int sceneId, const std::string& kind,
                             std::function<void()> onEnd = {}) = 0;
    /// Who plays in the cut-scene with which that scene will open, by their rows of TB_npc.
    virtual std::vector<std::string> openingCastOf(int sceneId) const = 0;
    virtual bool isPlayState() const = 0;
    /// At every change of scene and at logout: what plays or waits is dropped.
    virtual void dropPlots() = 0;
};

inline bool isPlotOn() {
    const auto* plots = follower<Plots>();
    return plots != nullptr && plots->isPlayState();
}

}  // namespace game
