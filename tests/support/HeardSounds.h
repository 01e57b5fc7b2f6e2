#pragma once

#include <algorithm>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Services.h"
#include "engine/sound/AudioPlayer.h"

/// Notes which effects are played, from `listen` on.
struct HeardSounds : engine::SilentPlayer {
    static HeardSounds& listen() {
        return static_cast<HeardSounds&>(
            engine::Services::provide<engine::AudioPlayer>(std::make_unique<HeardSounds>()));
    }
    Handle playEffect(const std::string& path, bool loop, double volume) override {
        paths.push_back(path);
        volumes.push_back(volume);
        const Handle handle = SilentPlayer::playEffect(path, loop, volume);
        if (loop) looping.insert(handle);
        return handle;
    }
    void stopEffect(Handle handle) override { looping.erase(handle); }
    void stopAllEffects() override { looping.clear(); }
    /// How many begin like this.
    std::ptrdiff_t count(std::string_view beginning) const {
        return std::ranges::count_if(
            paths, [&](const std::string& path) { return path.starts_with(beginning); });
    }
    std::vector<std::string> paths;
    std::vector<double> volumes;
    /// Those that go on until they are stopped, and have not been.
    std::set<Handle> looping;
};
