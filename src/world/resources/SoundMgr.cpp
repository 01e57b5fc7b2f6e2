/*
 * Looks up sound rows by id and hands their files to the audio player, after asking the player's
 * settings. Effects go through playerSouncById, which settles chance and delay before play starts
 * them. A looping effect is entered in mLoops under its entity and sound id, so that it can be
 * stopped later, while mLoaded remembers which effects are preloaded.
 */
#include "src/world/resources/SoundMgr.h"

#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/scene/Scheduler.h"
#include "src/base/PlayerSettings.h"
#include "src/base/global.h"
#include "src/tables/Tables.h"

namespace game {

using namespace engine;

void SoundMgr::PlayerSoundByMapId(int mapId) {
    const SceneRow* scene = the<Tables>().TB_scene.find(mapId);
    if (!the<PlayerSettings>().isOpenMusic || scene == nullptr) return;
    if (scene->mark == SceneRow::MarkIs::play) PlayerBackSoundBySoundId(scene->soundId);
    if (scene->mark == SceneRow::MarkIs::stop) the<AudioPlayer>().stopMusic();
}

void SoundMgr::PlayerBackSoundBySoundId(int soundId) {
    const SoundRow* sound = the<Tables>().TB_sound.find(soundId);
    if (!the<PlayerSettings>().isOpenMusic || sound == nullptr) return;
    if (sound->soundType == SoundRow::SoundTypeIs::effect) return;
    // A row without a file means silence here, so it ends the running music instead of leaving it
    // alone.
    if (sound->path.empty()) return the<AudioPlayer>().stopMusic();
    the<AudioPlayer>().playMusic(sound->path, sound->loop);
}

void SoundMgr::playerSouncById(const std::string& entityId, int soundId, double volume,
                               const std::function<bool()>& isStillDue) {
    if (!the<PlayerSettings>().isOpenSound || soundId == 0) return;
    const SoundRow* sound = the<Tables>().TB_sound.find(soundId);
    if (sound == nullptr) return log::debug("没有此音乐" + std::to_string(soundId));
    if (mChance.whole(0, 100) > sound->probability) return;
    if (sound->delayTime <= 0) return play(entityId, soundId, volume);
    // entityId and isStillDue are references, so the closure copies them to still have them when
    // the delay is over.
    const auto playDelayed = [=, this] {
        if (!isStillDue || isStillDue()) play(entityId, soundId, volume);
    };
    // A loop waits under its own entry in mLoops, and erasing that entry drops the delayed start
    // with it. A single effect waits under the manager, so stopping the entity's sounds does not
    // call it off.
    const Owner* owner = sound->loop ? &mLoops[entityId][soundId] : static_cast<Owner*>(this);
    the<Scheduler>().once(whileAlive(owner, playDelayed), sound->delayTime);
}

void SoundMgr::playerSoundByEntityState(const std::string& entityId, const std::vector<int>& sounds,
                                        std::string_view state, double volume) {
    // States count from 1 here and 0 has no sound: state 2 with a list of three takes sounds[1],
    // state 4 takes nothing.
    const auto place = static_cast<std::size_t>(getStateEnum(state));
    if (place > 0 && place <= sounds.size()) playerSouncById(entityId, sounds[place - 1], volume);
}

void SoundMgr::play(const std::string& entityId, int soundId, double volume) {
    const SoundRow* sound = the<Tables>().TB_sound.find(soundId);
    if (sound->path.empty()) return;
    const auto handle = the<AudioPlayer>().playEffect(sound->path, sound->loop, volume);
    if (sound->loop) mLoops[entityId][soundId].handle = handle;
}

void SoundMgr::stopSoundById(const std::string& entityId, int soundId) {
    const auto loops = mLoops.find(entityId);
    if (loops == mLoops.end()) return;
    const auto loop = loops->second.find(soundId);
    if (loop == loops->second.end()) return;
    the<AudioPlayer>().stopEffect(loop->second.handle);
    loops->second.erase(loop);
}

void SoundMgr::stopAllSoundByEntity(const std::string& entityId) {
    const auto loops = mLoops.find(entityId);
    if (loops == mLoops.end()) return;
    for (const auto& [id, loop] : loops->second) the<AudioPlayer>().stopEffect(loop.handle);
    mLoops.erase(loops);
}

void SoundMgr::StopAllSoundByEffect() {
    the<AudioPlayer>().stopAllEffects();
    mLoops.clear();
}

void SoundMgr::StopAllSound() {
    the<AudioPlayer>().stopMusic();
    StopAllSoundByEffect();
    // An empty set wants nothing, so every loaded effect is given up, after all have been stopped.
    removeSoundFile({});
}

void SoundMgr::removeSoundFile(const std::set<int>& wanted) {
    std::erase_if(mLoaded, [&wanted](int id) {
        if (wanted.contains(id)) return false;
        // The row needs no null check, since addSoundFile enters only ids that the table has.
        the<AudioPlayer>().unloadEffect(the<Tables>().TB_sound.find(id)->path);
        return true;
    });
}

void SoundMgr::addSoundFile(const std::set<int>& wanted) {
    for (const int id : wanted) {
        if (the<Tables>().TB_sound.has(id)) {
            mLoaded.insert(id);
        } else {
            log::debug("音效表没找到" + std::to_string(id));
        }
    }
    for (const int id : mLoaded) {
        the<AudioPlayer>().preloadEffect(the<Tables>().TB_sound.find(id)->path);
    }
}

}  // namespace game
