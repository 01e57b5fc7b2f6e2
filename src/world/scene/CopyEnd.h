#pragma once

#include "engine/base/Callback.h"
#include "engine/scene/Node.h"

namespace game {

class MapScene;

/// How a won copy ends for the player: the fight stands still, the last blow plays slowly, and then
/// the result and the victory are shown. World bosses have a message in place of that; the last of
/// them comes back, so there the fight goes on.
class CopyEnd : public engine::Owner {
public:
    /// The event when a world boss was felled who comes back.
    static constexpr const char* BOSS_RETURNS = "WorldBossRefTime";

    /// From now on. Whoever else hears of a victory comes after this.
    void init();
    /// A map is there. Others may have won on it while this client was still loading.
    void onArrival();
    /// The player has left the fight, or the game.
    void forget() { mIsEarly = false; }
    /// The result screen, or at a world boss what stands in its place. The closing cut-scene calls
    /// for it when it is over.
    void showResult();

private:
    void onWon();
    void show(MapScene& map);
    void showVictory(MapScene& map);
    void tellWorldBoss();
    void leave();

    /// The result has come ahead of the map.
    bool mIsEarly = false;
    /// Its closing cut-scene is still to be followed by the result.
    engine::Weak<MapScene> mClosingScene;
};

}  // namespace game
