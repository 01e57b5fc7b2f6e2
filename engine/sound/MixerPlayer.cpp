#include "engine/sound/MixerPlayer.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_mixer.h>
#include <fcntl.h>
#include <unistd.h>

#include <array>
#include <unordered_map>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/file/Files.h"

namespace engine {

namespace {

/// As many effects as can be heard at once. One more is left out, a soft one when half are busy:
/// the soft ones of a crowd would leave none for the others.
constexpr int Channels = 32;

/// A fight's blows and its music together come close to full scale; what goes beyond is distorted.
constexpr int Volume = MIX_MAX_VOLUME / 2;

/// In seconds. The same sound twice at once would be one that is twice as loud.
constexpr double ShortestPause = 0.04;

/// A sound that is cut off clicks.
constexpr int FadeMs = 80;

class MixerPlayer : public AudioPlayer {
public:
    ~MixerPlayer() override {
        stopMusic();
        // Frees the sounds while the mixer still stands.
        mEffects.clear();
        Mix_CloseAudio();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }

    void playMusic(const std::string& path, bool loop) override {
        if (path == mTrack && Mix_PlayingMusic() != 0) return;
        stopMusic();
        mTrack = path;
        do mMusic.reset(Mix_LoadMUS(the<Files>().find(path).c_str()));
        while (!mMusic && the<Files>().fallBack(path));
        if (!mMusic)
            log::complain("no such music, or a broken one: " + path);
        else
            Mix_PlayMusic(mMusic.get(), loop ? -1 : 1);
    }

    void stopMusic() override {
        Mix_HaltMusic();
        mMusic.reset();
    }

    Handle playEffect(const std::string& path, bool loop, double volume) override {
        preloadEffect(path);
        Effect& effect = mEffects[path];
        const double now = the<Clock>().processClock();
        const bool isHeardAlready = now < effect.mayBeginAt && volume <= effect.volume;
        if (!effect.sound || (!loop && isHeardAlready)) return 0;
        if (volume < 1 && Mix_Playing(-1) >= Channels / 2) return 0;
        const int channel = Mix_PlayChannel(-1, effect.sound.get(), loop ? -1 : 0);
        if (channel < 0) return 0;
        Mix_Volume(channel, static_cast<int>(Volume * volume));
        effect.mayBeginAt = now + ShortestPause;
        effect.volume = volume;
        return mPlaying[channel] = ++mLast;
    }

    void stopEffect(Handle handle) override {
        for (int channel = 0; channel < Channels; ++channel)
            if (handle != 0 && mPlaying[channel] == handle) Mix_FadeOutChannel(channel, FadeMs);
    }

    void stopAllEffects() override { Mix_HaltChannel(-1); }

    void preloadEffect(const std::string& path) override {
        auto& sound = mEffects[path].sound;
        if (sound) return;
        do sound.reset(Mix_LoadWAV(the<Files>().find(path).c_str()));
        while (!sound && the<Files>().fallBack(path));
        if (!sound) log::complain("no such sound, or a broken one: " + path);
    }

    void unloadEffect(const std::string& path) override { mEffects.erase(path); }

private:
    struct Free {
        void operator()(Mix_Chunk* sound) const { Mix_FreeChunk(sound); }
        void operator()(Mix_Music* music) const { Mix_FreeMusic(music); }
    };

    struct Effect {
        std::unique_ptr<Mix_Chunk, Free> sound;
        double mayBeginAt = 0;
        double volume = 0;
    };

    std::string mTrack;
    std::unique_ptr<Mix_Music, Free> mMusic;
    std::unordered_map<std::string, Effect> mEffects;
    /// The last effect started on each channel.
    std::array<Handle, Channels> mPlaying{};
    Handle mLast = 0;
};

/// While it stands, what libraries write to the console's error stream is lost.
class QuietConsole {
public:
    QuietConsole() : mConsole(::dup(STDERR_FILENO)) {
        const int nowhere = ::open("/dev/null", O_WRONLY | O_CLOEXEC);
        if (mConsole >= 0) ::dup2(nowhere, STDERR_FILENO);
        ::close(nowhere);
    }
    ~QuietConsole() {
        ::dup2(mConsole, STDERR_FILENO);
        ::close(mConsole);
    }
    QuietConsole(const QuietConsole&) = delete;
    QuietConsole& operator=(const QuietConsole&) = delete;

private:
    int mConsole;
};

bool openMixer() {
    // The system's sound libraries tell of every device that they look for in vain.
    const QuietConsole quiet;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    if (Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, 1024) != 0) {
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return false;
    }
    Mix_AllocateChannels(Channels);
    Mix_Volume(-1, Volume);
    Mix_VolumeMusic(Volume);
    return true;
}

}  // namespace

std::unique_ptr<AudioPlayer> openAudio() {
    if (openMixer()) return std::make_unique<MixerPlayer>();
    log::line(std::string("no sound: ") + SDL_GetError());
    return std::make_unique<SilentPlayer>();
}

}  // namespace engine
