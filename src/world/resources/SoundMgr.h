#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/Random.h"
#include "engine/sound/AudioPlayer.h"

namespace game {

/// Plays music and effects by their row in the sound table, as far as the player has switched them
/// on. Effects that loop belong to an entity and end with it.
class SoundMgr : public engine::Owner {
public:
    /// What entering this map does to the music: play its own, stop, or let the old one go on.
    void PlayerSoundByMapId(int mapId);
    void PlayerBackSoundBySoundId(int soundId);

    /// An effect of the entity with this id, by the chance and delay of its row. What `isStillDue`
    /// denies when the delay is over is not heard.
    void playerSouncById(const std::string& entityId, int soundId, double volume = 1,
                         const std::function<bool()>& isStillDue = {});
    /// What it sounds like when it comes into this state. `sounds` is the list `sound` of its row,
    /// a profession's or a monster's.
    void playerSoundByEntityState(const std::string& entityId, const std::vector<int>& sounds,
                                  std::string_view state, double volume = 1);
    void stopSoundById(const std::string& entityId, int soundId);
    void stopAllSoundByEntity(const std::string& entityId);

    /// Ends all effects; the music goes on.
    void StopAllSoundByEffect();
    /// Ends everything and lets go of all loaded effects.
    void StopAllSound();

    /// Lets go of every loaded effect that is not wanted.
    void removeSoundFile(const std::set<int>& wanted);
    void addSoundFile(const std::set<int>& wanted);

private:
    /// Owns its delay: one that is stopped before it is heard never begins.
    struct Loop : engine::Owner {
        engine::AudioPlayer::Handle handle = 0;
    };

    void play(const std::string& entityId, int soundId, double volume);

    /// Its own, so that a fight goes the same way whether it is heard or not.
    engine::Random mChance;
    std::set<int> mLoaded;
    std::map<std::string, std::map<int, Loop>> mLoops;
};

}  // namespace game
