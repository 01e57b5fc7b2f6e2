#pragma once

#include <memory>
#include <set>
#include <string>

#include "engine/net/AssetUpdater.h"
#include "engine/scene/Scheduler.h"
#include "src/app/UIAssetLoading.h"

namespace game {

/// Brings the resources to the newest version. Versions form a chain: the folder of each holds the
/// package that leads to the next one, so packages are fetched until there is nothing newer. Then
/// the game begins.
class GameAssetsManager : public engine::Owner {
public:
    /// Starts, or starts over, and tells `screen` how it goes.
    void init(UIAssetLoading* screen);

private:
    /// What the back office hears of a package.
    enum LogStep { DownloadBegan = 1, Installed = 2 };

    void checkSoon();
    void onError(engine::AssetUpdater::Failure failure);
    void onProgress(int percent);
    void onSuccess();
    void retry();
    void finish();
    void ChangToServList();

    std::unique_ptr<engine::AssetUpdater> mUpdater;
    engine::Weak<UIAssetLoading> layer;
    engine::Timer mCheck;
    engine::Timer mRetry;
    /// The next progress report is the first of its package.
    bool isSend = true;
    std::string versionParam;
    int retryTimes = 0;
    bool mHasRetried = false;
    std::set<std::string> mVersionsMet;
};

}  // namespace game
