#include "src/app/GameAssetsManager.h"

#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/draw/TextureCache.h"
#include "engine/file/Files.h"
#include "engine/layout/Layouts.h"
#include "engine/text/Glyphs.h"
#include "src/app/GameMain.h"
#include "src/base/GameVersion.h"
#include "src/base/config.h"
#include "src/net/htHelper.h"

namespace game {

using namespace engine;

namespace {

constexpr int MostRetries = 10;
constexpr double RetrySeconds = 3;
/// So that the screen's last text is seen before the game loads.
constexpr double CheckSeconds = 0.05;
constexpr double TimeoutSeconds = 3;

/// What is said of an update, for whoever looks after the program.
const char* reasonOf(AssetUpdater::Failure failure) {
    switch (failure) {
        case AssetUpdater::Failure::BadVersion: return "names no version";
        case AssetUpdater::Failure::CreateFile: return "cannot be written to this disk";
        case AssetUpdater::Failure::Unpack:
            return "cannot be unpacked: it is damaged or the disk full";
        case AssetUpdater::Failure::Untrusted: return "is not signed with the operator's key";
        default: return "has not arrived";
    }
}

/// Logo and progress screen have read files that may be newer by now.
void forgetWhatWasRead() {
    the<Files>().renew();
    the<Layouts>().clear();
    the<TextureCache>().clear();
    the<Glyphs>().openFontsAnew();
}

}  // namespace

void GameAssetsManager::init(UIAssetLoading* screen) {
    layer = screen;
    const std::string before = AssetUpdater::version();
    mUpdater =
        std::make_unique<AssetUpdater>(the<Files>().createDownloadDir(), the<Config>().packageKey);
    // It has finished an update that was cut short.
    if (AssetUpdater::version() != before) forgetWhatWasRead();
    mUpdater->setTimeout(TimeoutSeconds);
    mUpdater->setListener({[this](AssetUpdater::Failure failure) { onError(failure); },
                           [this](int percent) { onProgress(percent); }, [this] { onSuccess(); }});
    checkSoon();
}

void GameAssetsManager::checkSoon() {
    const std::string version = GameVersion::GetCurrentVersion();
    mVersionsMet.insert(version);
    const std::string folder = the<Config>().getCurrentHttpUrl() + version;
    mUpdater->setAddresses(folder + "/res.zip", folder + "/version.txt");
    mCheck.start(
        [this](double) {
            mCheck.stop();
            mUpdater->check();
        },
        CheckSeconds);
}

void GameAssetsManager::onProgress(int percent) {
    if (layer) layer->setProgress(percent);
    if (!isSend) return;
    versionParam = AssetUpdater::version();
    the<htHelper>().sendUpdateLog(versionParam, DownloadBegan);
    isSend = false;
}

void GameAssetsManager::onSuccess() {
    the<htHelper>().sendUpdateLog(versionParam, Installed);
    isSend = true;
    forgetWhatWasRead();
    // Versions that name each other would go round for ever.
    if (mVersionsMet.contains(AssetUpdater::version())) return finish();
    checkSoon();
}

// A package that cannot be unpacked or trusted is tried again like one that did not arrive: the
// start must not hang without a word.
void GameAssetsManager::onError(AssetUpdater::Failure failure) {
    if (failure == AssetUpdater::Failure::NoNewVersion) {
        finish();
    } else {
        log::complain("the update from " + the<Config>().getCurrentHttpUrl() +
                      GameVersion::GetCurrentVersion() + " " + reasonOf(failure));
        retry();
    }
}

void GameAssetsManager::finish() {
    mRetry.stop();
    if (layer) layer->setString(mHasRetried ? "进入游戏中,请稍等..." : "没有新版本,请稍等...");
    retryTimes = 0;
    ChangToServList();
}

void GameAssetsManager::retry() {
    if (++retryTimes > MostRetries) {
        retryTimes = 0;
        if (layer) layer->setString("无法更新游戏, 请退出游戏并检查网络设置后再尝试");
        return;
    }
    mHasRetried = true;
    if (layer) layer->setString("无法更新游戏，自动重试(" + std::to_string(retryTimes) + ")");
    mRetry.start(
        [this](double) {
            mRetry.stop();
            if (layer) init(layer.get());
        },
        RetrySeconds);
}

void GameAssetsManager::ChangToServList() {
    mUpdater.reset();
    mCheck.start(
        [this](double) {
            mCheck.stop();
            the<GameMain>().enterGameMain();
        },
        CheckSeconds);
}

}  // namespace game
