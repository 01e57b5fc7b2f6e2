#pragma once

#include <string>

namespace engine {

/// One track of music and any number of effects. A file that is missing is silent.
class AudioPlayer {
public:
    using Handle = int;

    virtual ~AudioPlayer() = default;

    /// Takes the place of the running track, unless that is the same one: then it goes on.
    virtual void playMusic(const std::string& path, bool loop) = 0;
    virtual void stopMusic() = 0;

    /// `volume` is a share of the usual one.
    virtual Handle playEffect(const std::string& path, bool loop = false, double volume = 1) = 0;
    /// Harmless when the effect has ended.
    virtual void stopEffect(Handle handle) = 0;
    virtual void stopAllEffects() = 0;
    virtual void preloadEffect(const std::string& path) = 0;
    virtual void unloadEffect(const std::string& path) = 0;
};

/// Plays nothing and remembers the music that it was asked for.
class SilentPlayer : public AudioPlayer {
public:
    void playMusic(const std::string& path, bool) override { mMusic = path; }
    void stopMusic() override { mMusic.clear(); }
    Handle playEffect(const std::string&, bool, double) override { return ++mLast; }
    void stopEffect(Handle) override {}
    void stopAllEffects() override {}
    void preloadEffect(const std::string&) override {}
    void unloadEffect(const std::string&) override {}

    const std::string& music() const { return mMusic; }

private:
    std::string mMusic;
    Handle mLast = 0;
};

}  // namespace engine
