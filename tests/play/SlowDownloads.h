#pragma once

#include "engine/base/Services.h"
#include "engine/net/CurlClient.h"
#include "engine/scene/Scheduler.h"

/// The game's own HTTP client, but a download first stands at 0 % for a second of the game. So a
/// script can act in the middle of one, however fast or busy the machine is.
class SlowDownloads : public engine::CurlClient {
public:
    void download(const std::string& address, const std::string& file,
                  std::function<void(int)> progress, Done done, double connectSeconds) override {
        auto& scheduler = engine::the<engine::Scheduler>();
        if (progress) scheduler.once([progress] { progress(0); }, 0);
        const auto fetch = [=, this] {
            CurlClient::download(address, file, progress, done, connectSeconds);
        };
        scheduler.once(fetch, 1);
    }
};
