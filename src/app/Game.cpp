/*
 * Brings the client up and takes it down. prepareGame registers the services, fills the
 * configuration and routes trapped errors to ErrorReporter; enterGame relies on all that when it
 * sends its first report and shows the logo. leaveGame clears the map before the services it may
 * still use.
 */
#include "src/app/Game.h"

#include "engine/base/Clock.h"
#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/file/Files.h"
#include "engine/file/Storage.h"
#include "engine/net/CurlClient.h"
#include "engine/sound/MixerPlayer.h"
#include "src/app/ErrorReporter.h"
#include "src/app/UILogoShow.h"
#include "src/base/config.h"
#include "src/net/NativeCalls.h"
#include "src/net/NativeEntry.h"
#include "src/net/htHelper.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

void prepareGame(const StartSettings& settings) {
    log::setDebug(settings.debug);
    Services::provide<Files>(std::make_unique<Files>(settings.package, settings.writable));
    Services::provide<Storage>(std::make_unique<Storage>(settings.writable / "storage.json"));
    // With hasOwnClock set, nothing is provided here, so the caller's clock stays in place.
    if (!settings.hasOwnClock) Services::provide<Clock>(std::make_unique<SystemClock>());
    Services::provide<HttpClient>(std::make_unique<CurlClient>());
    if (settings.silent) {
        Services::provide<AudioPlayer>(std::make_unique<SilentPlayer>());
    } else {
        Services::provide<AudioPlayer>(openAudio());
    }

    auto& config = the<Config>();
    config.isDebug = settings.debug;
    config.CONFIG_SKIP_ASSETSMANAGER = settings.skipUpdate;
    // An empty address leaves the configuration's own back office untouched.
    if (!settings.testBackOffice.empty()) {
        config.CONFIG_TEST_SERVER = true;
        config.testBackOfficeRoot = settings.testBackOffice;
    }
    config.PLATFORM_ID = the<NativeCalls>().getPlatformId();
    the<NativeEntry>();
    // Errors trapped before this point do not reach ErrorReporter.
    the<ErrorTrap>().setReport([](const std::string& text, const std::string& trace) {
        the<ErrorReporter>().errorTrap(text, trace);
    });
}

void enterGame() {
    the<htHelper>().sendLoginStepLog(PRESERVE_OPEN);
    UILogoShow::create();
}

void leaveGame() {
    // A map goes first: what stands on it holds rows of the tables, which the director outlives.
    if (Services::has<SceneMgr>() && the<SceneMgr>().getMap() != nullptr) {
        the<SceneMgr>().endFightManagers();
        the<SceneMgr>().runEmptyScene();
    }
    Services::clear();
}

}  // namespace game
